// What the accessories do that players wear. The round manager has the one object for all slots.
#pragma once

#include "engine/types.h"
#include "shell/numbers.h"

#include <array>
#include <cstdint>
#include <map>

struct DamageStruct;

enum AccessoryEffectId : int {
    kAccessoryStreakTime = 2,  ///< more time between two kills of a streak, 100 ms each
    kAccessoryHeal = 3,        ///< health for killing a monster
    kAccessoryReflect = 4,     ///< chance to send damage back, percent
};

class AccessoryEffects {
public:
    void Clear();
    void LoadSlot(int slot);  ///< anew from the user's accessories
    void AddValue(int slot, int effect, int value);
    int GetValue(int slot, int effect) const;  ///< 0 without the effect
    int GetValueByHandle(HOBJECT character, int effect) const;
    /// What an accessory does beside its effects, by kind 0 to 4; off in some game types.
    bool HasMainFunction(int slot, int kind) const;
    bool IsCountedWeapon(HOBJECT attacker, std::uint16_t weaponId) const;

    void NotifyMainFunction2(int slot);  ///< to a wearer who enters the match
    void OnHit(HOBJECT victim, HOBJECT attacker, int damageTaken, const DamageStruct& hit);
    void OnKill(HOBJECT victim, HOBJECT attacker, int damageTaken, const DamageStruct& hit);

private:
    void NotifyHitToAttacker(HOBJECT attacker, int damageTaken);
    void NotifyAttackerToVictim(HOBJECT victim, HOBJECT attacker);
    void Reflect(HOBJECT victim, HOBJECT attacker, int damageTaken);
    void HealOnAIKill(HOBJECT killer);

    std::array<std::map<int, int>, kMaxPlayers> m_Values;  ///< by effect
};
