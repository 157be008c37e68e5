// What several checks need. FindMountOf: mounted_weapon.cpp
#pragma once

#include "cheat/checks.h"
#include "shell/random.h"

#include <algorithm>
#include <cstdint>
#include <initializer_list>
#include <string_view>
#include <vector>

class CMountedObject;
struct BasicPlayerInfoBute;
struct CharacterTypeBute;

inline constexpr float kUsualGravity = 1700;

/// Lists of game types and maps in the options.
inline bool Lists(const std::vector<int>& list, int value) { return std::ranges::find(list, value) != list.end(); }

/// Both ends count. Nothing is near to what is no number.
inline bool IsNear(float value, float expected, float tolerance) {
    return expected - tolerance <= value && value <= expected + tolerance;
}

/// Seconds until a check looks again: drawn between the two that its option names.
template <class Option>
float DrawInterval(const Option& option) {
    return static_cast<float>(GetRandomInt(option.m_nMinIntervalTime, option.m_nMaxIntervalTime));
}

void PrintPoint(std::string_view format, const LTVector& point);  ///< its three numbers, into the log

/// Kinds of MSG_SC_HACK_PARAMETER.
enum HackParameterType : std::uint8_t {
    kParameterJump = 1,
    kParameterWallPass = 2,
    kParameterEarth = 3,
    kParameterWall = 4,
    kParameterWarp = 5,
    kParameterStanding = 6,
    kParameterSuperJump = 7,
};
void SendHackParameter(const CPlayerObj& player, HackParameterType type, std::initializer_list<float> values);

CPlayerObj* GetPlayerInSlot(int slot);                              ///< null for nobody and for computer players
const BasicPlayerInfoBute* GetBody(const CharacterTypeBute* type);  ///< how fast it is at what it does; null for none
/// The player is alive and not yet reported, and a round of the match is running.
bool IsFighting(const CPlayerObj& player);
bool IsRoundRunning();
bool IsInPlay(const CPlayerObj& player);   ///< alive, and doesn't only watch, as those do who wait for a fight
bool TakesPart(const CPlayerObj& player);  ///< in the round; the cameras of the dead and of observers fly about
bool IsBoosting(CPlayerObj& player);

/// How much faster than usual the mode, the room and his belongings make him.
float AdjustSpeedToMode(CPlayerObj& player, float ratio, std::uint16_t weaponId);
/// Speed limit of a dashing human boss, 0 for everybody else.
float GetDashSpeedLimit(const CPlayerObj& player);
LTVector GetDims(const CPlayerObj& player);  ///< half extents of his body

CMountedObject* FindMountOf(const CPlayerObj& player);  ///< the mounted weapon that he uses, or null
