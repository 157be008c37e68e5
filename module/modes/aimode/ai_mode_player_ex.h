// A player of the defence, tower and canyon maps: he has fuel, and weapons that he places in the level.
#pragma once

#include "equipment/weapon_place.h"
#include "modes/aimode/ai_mode_player.h"
#include "modes/aimode/player_systems.h"
#include "modes/defence/defence_system.h"
#include "shell/object_list.h"

#include <map>
#include <vector>

/// What the shop answers.
enum DefenceChoiceResult : int {
    kChoiceDone = 0,
    kChoiceRefused = 1,
    kChoiceTooExpensive = 2,
    kChoiceHoldsItem = 4,
    kChoiceWrongCategory = 6,
    kChoiceAtMaximum = 7,
    kChoiceTowerTaken = 8,
    kChoiceRides = 9,
    kChoiceHasSpecialWeapon = 10,
};

class CAIModePlayerControllerEx : public AIModePlayerController {
public:
    CAIModePlayerControllerEx();
    ~CAIModePlayerControllerEx() override;

    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override;
    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override;
    void OnUpdated() override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
    void ResetAIMode() override;
    virtual void OnMatchStart();
    virtual void SetupDefenceWeapon() {}  ///< where players bring their own weapon
    bool CanBeTargeted() override;
    HOBJECT GetRetaliationObject(HOBJECT attacker, const DamageStruct& hit) override;

    // --- His systems, from the moment on when all objects are created

    virtual void CreateSystems();
    void AddSystem(const char* className);

    template <class System>
    System* GetSystem() const {  ///< null when he has none
        for (const HOBJECT object : m_Systems)
            if (auto* const system = FindObject<System>(object)) return system;
        return nullptr;
    }

    int GetFuel() const;
    void AddFuel(int amount);  ///< may be negative

    // --- The shop. A category has a price, a kind is that of a weapon

    int GetCategoryPrice(int category);
    virtual bool ChooseDefenceWeapon(int kind, int category, int& result);  ///< and pays
    virtual bool UseDefenceWeapon(int kind, int category, int& result);     ///< applies what he has chosen
    void CountDefenceWeapon(int kind);                                      ///< for the reports, once he has it
    bool TakeChosenDefenceWeapon();       ///< his own one, without a price, once it is charged
    void OnDefenceWeaponExpired() const;  ///< the charge of his own one begins anew
    void TellCharging(const MessageWriter& notice) const;

    // --- Items that he holds until he places them. Bodies: held_items.cpp

    bool HoldsSpecialItem() const;
    bool HasTakenItem() const;  ///< one that he was given here: his client can put others into his slots
    bool CanHoldItem() const { return m_bAlive && !m_bLentWeapon && !m_bModeWeapon; }
    bool TakeItemInHand(std::uint16_t weaponHandle);      ///< in place of the weapon that he has in hand
    bool PutItemAway();                                   ///< false without one; that weapon comes back
    int GetTakenKind() const;                             ///< like the next two also below a rope or a mounted gun
    void TakeItemBack();                                  ///< and he gets nothing for it
    virtual void GiveItemBack();                          ///< he hasn't placed it, and gets his fuel for it
    WeaponPlace& GetPlaceBehindItem(WeaponPlace& place);  ///< `place` itself when no such item lies there
    CAI2DefenceWeapon* GetPlasmaShocker();                ///< null unless it stands in the level

    bool ChangeWeapon(int slot) override;
    bool ChangeWeaponBySwitch(int slot) override;
    void OnReqDropWeapon(const GAMEPROTO_CS_REQ_DROPWEAPON& request) override;
    void ForceDropWeapon() override;
    void OnMsgWearSackReq(const GAMEPROTO_CS_WEAR_SACK_REQ& request) override;
    bool ChangeToModeWeaponA(std::uint16_t weaponId) override;

    // --- Healing bases. Bodies: healing.cpp

    virtual bool CanBeHealed();                ///< true at most once a second, and the wait begins
    void TellHealing(int gained, int healer);  ///< the healer is a slot
    void AddHealRegistration(int owner, int grade, float rate, const LTVector& position, float range);
    void RemoveHealRegistration(int owner);

    int GetAI3Grade(int choice);  ///< 1 to 7; the choice is the number of a user's own weapon, 0 to 7

    CAI2DefenceSystem m_DefenceSystem;
    int m_nDefenceWeaponUses = 0;  ///< in the match
    int m_nMissionDamage = 0;      ///< to monsters, in the current mission

private:
    /// A base that reaches the player. It says so each second; what it has said first holds.
    struct HealRegistration {
        float m_fRate = 0;  ///< health at a time
        LTVector m_vPosition;
        float m_fRange = 0;
    };

    void BeginSystems();
    void TakeHealing();

    std::vector<HOBJECT> m_Systems;
    WeaponPlace m_nItemInHand, m_nWeaponBeforeItem;
    TimeController m_HealWait;
    std::map<int, HealRegistration> m_HealRegistrations;  ///< by the slot of the base's owner
};
