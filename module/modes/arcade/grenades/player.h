// A player of the match with grenades and knives: nobody hurts his own side, and a grenade falls from a dead hand.
#pragma once

#include "player/player_obj.h"

class GamePlayer_GrenadeKnife : public CPlayerObj {
public:
    bool ApplyDamage(HOBJECT attacker, DamageStruct& hit) override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
    void OnMsgThrowGrenade(const GAMEPROTO_CS_THROWGRENADE& request) override;
    bool KeepsSlot(int slot) const override;

    bool GiveSlot3Weapon(std::uint16_t weaponId, bool takesInHand);  ///< false for what is no grenade

private:
    void DropGrenadeOnDeath();
    void SendSpentOut() const;
};

/// What the boxes hold: a weapon id.
inline constexpr std::uint16_t kBoxGrenade = 1331;
