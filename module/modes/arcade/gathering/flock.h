// What lies about in a match and follows players, sheep or coins, and the places for it.
#pragma once

#include "modes/arcade/gathering/respawn_points.h"
#include "modes/arcade/gathering/sheep_base.h"

#include <cstdint>
#include <span>

class CCharacter;
class MessageReader;

/// What clients hear of a sheep, also of one that is gone since.
struct KnownSheep {
    explicit KnownSheep(const CSheepBase& sheep) : m_hObject(sheep.m_hObject), m_nKind(sheep.GetKind()) {}

    HOBJECT m_hObject;
    int m_nKind;
};

/// To everybody: they follow somebody else now, or nobody. As many messages as it takes, but at least one.
void SendSheepFollow(std::span<const KnownSheep> sheep, std::uint8_t carrier, std::uint8_t oldCarrier,
                     bool specialKill = false, int gain = 0);

class Flock {
public:
    /// Tells everybody. Null when the engine can't make it.
    CSheepBase* CreateSheep(const SheepPoint& point, const char* className);
    void RemoveSheep(CSheepBase& sheep);  ///< whoever has it loses it; nobody is told
    void RemoveAll();                     ///< the same
    void RemoveAllAnnounced();

    static void SendSheepToClient(HCLIENT client);
    /// What he asks for with MSG_CS_SHEEP_FOLLOW. Null when somebody has it, or when he is dead or too far away.
    static CSheepBase* FindRequested(CCharacter& player, MessageReader message);

    CSheepRespawnPoint m_Points;
};
