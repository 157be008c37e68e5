// The sheep of a match, and the places at which they are laid.
#pragma once

#include "modes/arcade/sheep/respawn_points.h"
#include "modes/arcade/sheep/sheep_base.h"

#include <cstdint>
#include <span>
#include <vector>

class GamePlayer_SheepMode;

inline constexpr int kMostSheep = 7;  ///< that a player can take

/// What clients hear of a sheep, also of one that is gone since.
struct KnownSheep {
    explicit KnownSheep(const CSheepBase& sheep) : m_hObject(sheep.m_hObject), m_nKind(sheep.GetKind()) {}

    HOBJECT m_hObject;
    int m_nKind;
};

/// To everybody: they follow somebody else now, or nobody. As many messages as it takes, but at least one.
void SendSheepFollow(std::span<const KnownSheep> sheep, std::uint8_t carrier, std::uint8_t oldCarrier,
                     bool specialKill = false);

class CSheepManager {
public:
    /// Tells everybody. Null when the engine can't make it.
    CSheepBase* CreateSheep(const SheepPoint& point, int kind);
    void Lay(int kind);                     ///< at all free points of that kind
    void LayAtPoint(int number, int kind);  ///< if it is free, and of that kind
    void RemoveSheep(CSheepBase& sheep);    ///< whoever has it loses it; nobody is told
    void RemoveAll();                       ///< the same
    void RemoveAllAnnounced();
    static CSheepBase* FindByPoint(int number);

    void LayCurse();  ///< in place of a normal one
    /// They have just been let go. Normal ones come back where they stood.
    void RestoreCursePoints(std::span<const HOBJECT> curses);

    static void SendSheepToClient(HCLIENT client);
    bool OnFollowRequest(HOBJECT object, GamePlayer_SheepMode& player);  ///< whether he has it now

    CSheepRespawnPoint m_Points;
};
