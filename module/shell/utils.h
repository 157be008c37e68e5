// Small questions that many ask: game types, classes of objects, texts.
#pragma once

#include "engine/server.h"
#include "shell/numbers.h"

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>

// The room's game type.

bool IsSubZoneGameType();
/// 0 or 1 where players have no teams (its slot's half of the sixteen), else the value itself.
std::uint8_t GetTeamOfSlot(int gameType, std::uint8_t team);

// Classes of objects. Derived classes count.

bool IsObjectOfClass(std::string_view className, HOBJECT object);
bool IsDoorObject(HOBJECT object);
bool IsBreakableObject(HOBJECT object);
bool IsCharacterObject(HOBJECT object);
bool IsPlayerObject(HOBJECT object);
bool IsAIServerObject(HOBJECT object);
bool IsAIFlyNode(HOBJECT object);
bool IsWaveStructure(HOBJECT object);

/// Whether all of these kinds (ObjectKind) are set.
bool HasObjectKindFlags(std::uint32_t mask, HOBJECT object);

enum TargetKind : int {
    kTargetPlayer = 0,
    kTargetMonster = 1,
    kTargetTower = 5,
    kTargetCore = 6,  ///< or a camp
    kTargetOther = 9,
};
TargetKind GetObjectKind(HOBJECT object);

// The map.

HOBJECT FindFirstObject(std::string_view name);  ///< of the level's objects of that name; null for none
int GetCurrentMapIndex();                        ///< -1 for none
LTVector GetShellMapOffset();

// Weapons and points.

bool IsSpecialFireType(int fireType);
bool IsSpecialWeaponSlotKind(int kind);
/// Experience for matches against monsters; the third number is the bonus factor. Null without the table.
const std::int32_t* GetEPModeBlock();

// Times, places, colours, texts.

std::uint32_t ToMilliseconds(double seconds);  ///< cut; 0 for less than none

/// What a ray of CastFlag bits meets straight below the point, from so far above it on.
std::optional<CastHit> CastDown(const LTVector& point, float height, std::uint32_t flags,
                                const ObjectFilter& stops = {});
/// Level geometry under the point, which may lie a little below the ground; nothing where there is none.
std::optional<LTVector> FindGround(const LTVector& point);
/// The same, or the point itself.
LTVector FindGroundBelow(const LTVector& point);

std::uint16_t PackRGB565(const LTVector& color);  ///< red, green and blue from 0 to 255
LTVector UnpackRGB565(std::uint16_t color);

/// At most 511 characters.
[[gnu::format(printf, 1, 2)]] std::string FormatString(const char* format, ...);

// Blanks, tabs and line feeds. A text of nothing else comes back as it is.
std::string_view TrimLeft(std::string_view text);
std::string_view TrimRight(std::string_view text);
std::string_view Trim(std::string_view text);

/// A name that is found by its hash, whatever its letter case.
struct HashedName {
    std::uint32_t m_nHash = 0;
    std::string m_Text;

    void ComputeHash();
};

/// CRC-16 with the polynomial 0x8005, highest bit first.
std::uint16_t UpdateCrc16(std::uint16_t crc, std::span<const std::byte> bytes);
