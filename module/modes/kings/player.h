// Players of the Kings mode. The rule brings them back to life between its stages, and the mission cards give and take
// their weapons.
#pragma once

#include "character/ai_obj.h"
#include "modes/kings/kings.h"
#include "player/findable_player.h"

class GamePlayer_KingsMode : public FindablePlayer, public KingsMember {
public:
    void OnMessage(HOBJECT sender, MessageReader message) override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
    bool ApplyDamage(HOBJECT attacker, DamageStruct& hit) override;
    const FightSteps& GetFightSteps() const override;
    bool TakesMovement(GAMEPROTO_CS_VELANDROT& report) override;
    bool IsRefilledForPractice() override { return m_bUnlimitedAmmo; }

    void OnUseMountedWeaponReq(const GAMEPROTO_CS_MOUNTED_WEAPON_SITE_REQ& request);
    void OnLaserTrapCreated() { ++m_nLaserTraps; }
    void OnLaserTrapHit(const GAMEPROTO_CS_DAMAGE& report);  ///< he has run into one
    void SendStunNotice(const DamageStruct& hit, HOBJECT attacker);

    // What he wears. For the rule and the cards. Bodies: player_loadout.cpp

    /// A new weapon with full ammunition in place of the old one; kNoWeapon empties the slot. Nothing for an unknown
    /// item. `knife` lets him have his character's own weapon.
    void GiveSlotWeapon(int slot, std::uint16_t item, bool knife);
    void SetWeaponSetupAllowed(bool allowed);  ///< of his character's own weapon, which goes first
    bool TakeSlotInHand(int slot);             ///< false, and nothing happens, for an empty slot
    void TellWeapons();                        ///< his slots, and the ammunition of the weapon in hand
    void RestoreStageLoadout();
    void PrepareStageRespawn(bool throwables);
    void RefillCounters() { m_aStock.ResetCounts(); }
    void SendThrowingKnifeMode(bool on);
    void SuspendRandomKnife(bool suspend);
    void ResumeRandomKnife();

    void OnMsgWearSackReq(const GAMEPROTO_CS_WEAR_SACK_REQ& request) override;
    bool KeepsSlot(int slot) const override;
    std::uint16_t ChooseBagWeapon(std::uint16_t weaponId) const override { return weaponId; }
    void ReequipAfterBagChange() override;
    void SetupWeaponSlots(bool refill) override;
    void PrepareSlotWeaponCharge() override;
    void SendWeaponSlotInfoToClient(int option) override;
    void ActivateLinkedWeapon(std::uint32_t slot, std::uint8_t mode) override;

    bool m_bUnlimitedAmmo = true;    ///< in test rooms the weapon in hand is refilled when it is empty
    bool m_bMateJumpExposed = true;  ///< the commander's hits on him show, in the jump with mates
    int m_nLaserTraps = 0;           ///< that his client has confirmed since the last respawn

    // The rule sets them with its stages.
    bool m_bMayChangeBag = false;
    bool m_bMayUseSecondParts = true;  ///< of his weapons

private:
    void SendRandomKnifeDisabled(bool disabled);

    bool m_bThrowables = true;           ///< a change of bags may bring others
    bool m_bWeaponSetupAllowed = true;   ///< he may have his character's own weapon
    bool m_bArmsRandomKnife = false;     ///< with the next report of his slots
    bool m_bRandomKnifeWaiting = false;  ///< a card has put it away
};

class GameAIObj_KingsMode : public CAIObj, public KingsMember {
public:
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override;
    bool ApplyDamage(HOBJECT attacker, DamageStruct& hit) override;
};
