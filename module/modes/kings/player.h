// Players of the Kings mode. The rule brings them back to life between its stages, and the mission cards give and take
// their weapons.
#pragma once

#include "character/ai_obj.h"
#include "modes/kings/kings.h"
#include "player/player_obj.h"

class GamePlayer_KingsMode : public CPlayerObj, public KingsMember {
public:
    // For the rule and the cards. Bodies: player_loadout.cpp

    /// A new weapon with full ammunition in place of the old one; 0xFFFF empties the slot. Nothing for an unknown item.
    /// `knife` lets him have his character's own weapon.
    void GiveSlotWeapon(int slot, std::uint16_t item, bool knife);
    void SetWeaponSetupAllowed(bool allowed);  ///< of his character's own weapon, which goes first
    bool TakeSlotInHand(int slot);             ///< false, and nothing happens, for an empty slot
    void TellWeapons();                        ///< his slots, and the ammunition of the weapon in hand
    void RestoreStageLoadout();
    void PrepareStageRespawn(bool throwables);
    void RefillCounters();
    void SendThrowingKnifeMode(bool on);
    void SuspendRandomKnife(bool suspend);
    void ResumeRandomKnife();

    void SendStunNotice(const DamageStruct& hit, HOBJECT attacker);

    bool m_bUnlimitedAmmo = true;    ///< the weapon in hand is refilled when it is empty
    bool m_bMateJumpExposed = true;  ///< the commander's hits on him show, in the jump with mates
    int m_nLaserTraps = 0;           ///< that his client has confirmed since the last respawn
};

class GameAIObj_KingsMode : public CAIObj, public KingsMember {};
