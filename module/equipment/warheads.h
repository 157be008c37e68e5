// Warheads: shots of special weapons that fly a scripted path and hit monsters when the client reports the impact.
#pragma once

#include "engine/message.h"

#include <cstdint>
#include <map>
#include <memory>

class CCharacter;
class CWarhead;

/// All warheads in flight, by the clock at their shot. The rules of the AI modes pass their calls on to it.
class WarheadRegistry {
public:
    static WarheadRegistry& GetInstance();

    void OnClientFire(HOBJECT sender, MessageReader message);
    void OnClientBoom(HOBJECT sender, MessageReader message);
    void UpdateAll(float seconds);
    void ReleaseAll();

    bool Fire(CCharacter* shooter, int kind, std::uint16_t weaponId);
    CWarhead* Add(std::uint32_t shotKey, int kind);  ///< null for an unknown kind, and for a key that is taken

private:
    std::map<std::uint32_t, std::shared_ptr<CWarhead>> m_Warheads;
};
