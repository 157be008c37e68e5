// A steady hand for a while. After each reload the shots hurt more.

#include "character/character.h"
#include "character/damage.h"
#include "character/damage_types.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "modes/wave/cards/card_weapon.h"
#include "modes/wave/cards/tech_card.h"
#include "player/player_obj.h"
#include "script/script_host.h"

#include <cstdint>
#include <utility>

namespace {

// Gives its player a set accuracy for a while, and a damage bonus for a short time after a reload.
// The accuracy is sent to clients in WriteContinuousOn, which also stores it as the limit for
// checking shots. A shot passes through OnSecurityCheckValue, OnPlayerFire, OnPlayerShot and
// OnMutatorNotice: the reported value is kept, compared, acted on, and the verdict cleared. The
// bonus is a separate switch with its own clock, set by reloads and cleared by weapon changes,
// death or time.
constexpr std::uint16_t kMarksmanWeapon = 809;

/// A knife, a grenade or a bomb, though he has a gun.
bool ShouldTakeGun(const CPlayerObj& player) {
    const WeaponBute* const weapon = player.m_pWeapon ? player.m_pWeapon->m_pRecord : nullptr;
    const bool hasGun = player.GetWeaponSlotItem(kTargetSlotPrimary) != kNoWeapon ||
                        player.GetWeaponSlotItem(kTargetSlotSecondary) != kNoWeapon;
    // The range test relies on the order of the slot constants, from melee to bomb. Without a
    // weapon in hand the answer is false.
    return weapon && weapon->TargetSlot >= kTargetSlotMelee && weapon->TargetSlot <= kTargetSlotBomb && hasGun;
}

class MarksmanTech : public TechCard {
public:
    explicit MarksmanTech(CPlayerObj& owner) : TechCard(owner, kCardMarksman, kMarksmanWeapon) {}

    void Init() override {
        m_fAccuracyInForce = 0;
        m_bPassiveOn = false;
        TechCard::Init();
    }
    void Update(float seconds) override {
        TechCard::Update(seconds);
        if (!m_bPassiveOn) return;
        // Tested before the time is added, so the bonus lasts a little longer than the set time.
        // With 1 second and updates of 0.5, three updates bring it to 1.5 and the fourth ends it.
        if (m_fPassiveElapsed > m_fPassiveHoldTime)
            SetPassive(false);
        else
            m_fPassiveElapsed += seconds;
    }
    void ReadCardScriptData() override;

    void Activate() override {
        CPlayerObj* const owner = GetOwner();
        if (!owner) return;
        BeginContinuous(m_fActiveHoldTime, true);
        if (ShouldTakeGun(*owner)) RestoreWeaponSlot(owner, kTargetSlotPrimary);
        TechCard::Activate();
    }
    // The holding time is part of the wait: 8 seconds of effect and 20 of cooling make 28.
    void SetCoolTimeAndBase(float seconds) override { TechCard::SetCoolTimeAndBase(m_fActiveHoldTime + seconds); }
    void WriteContinuousOn(MessageWriter& message) override {
        TechCard::WriteContinuousOn(message);
        WriteOwner(message);
        message.WriteFloat(m_fAccuracy);
        // Keeps the number that was sent, so a script read during the effect can't move the limit
        // away from what clients were told.
        m_fAccuracyInForce = m_fAccuracy;
    }
    void WriteContinuousOff(MessageWriter& message, std::uint8_t reason) override {
        TechCard::WriteContinuousOff(message, reason);
        WriteOwner(message);
        m_fAccuracyInForce = 0;
    }

    void OnSecurityCheckValue(float value) override {
        if (m_bContinuous) m_fReportedValue = value;
    }
    /// Whoever shoots more accurately than the card makes him doesn't hit.
    void OnPlayerFire(CCharacter* /*player*/, DamageStruct& /*hit*/) override {
        // The exchange empties the value, so one report serves one shot. Outside the effect the
        // report counts as 0, which is never refused.
        const float reported = m_bContinuous ? std::exchange(m_fReportedValue, 0.0f) : 0;
        // With 0.5 in force, a report of 0.75 is refused and one of 0.5 passes.
        m_bShotRefused = reported != 0 && reported > m_fAccuracyInForce;
        // The verdict is stored before the effect ends, because OnPlayerShot still needs it for
        // this shot.
        if (m_bShotRefused) EndContinuous(kEndByCard);
    }
    void OnPlayerShot(CCharacter* /*attacker*/, DamageStruct& hit, HOBJECT /*target*/, const LTVector& /*point*/,
                      const LTRotation& /*rotation*/, int /*entry*/, int /*index*/) override {
        if (m_bShotRefused) hit.m_fDamageAmount = 0;
    }
    void OnMutatorNotice(CCharacter* /*player*/) override { m_bShotRefused = false; }

    void OnReloadFinish(CPlayerObj* /*player*/, CWeapon* /*weapon*/) override { SetPassive(true); }
    void OnAmmoReload(CPlayerObj* /*player*/, CWeapon* weapon) override {
        // Weapons that load round by round start the bonus with each round, without waiting for
        // the whole reload.
        if (weapon && weapon->m_pRecord && weapon->m_pRecord->ReloadSingleAmmo != 0) SetPassive(true);
    }
    void OnWeaponSlotChange(int /*slot*/) override { SetPassive(false); }
    void OnWeaponSlotSelect(int /*slot*/) override { SetPassive(false); }
    void OnOwnerDeath(CCharacter* character) override {
        // Somebody else's death must not end his bonus or reach the base class.
        if (!character || character->m_hObject != m_hOwner) return;
        SetPassive(false);
        TechCard::OnOwnerDeath(character);
    }
    float GetAttackRate(const DamageStruct& hit) const override {
        // Damage of other types, such as a blast, gets no bonus.
        return m_bPassiveOn && hit.m_eDamageType == kDamageShot ? m_fPassiveAttackRate : 0;
    }

private:
    void SetPassive(bool on) {
        m_bPassiveOn = on;
        // Set to 0 when switching on as well, so a new reload gives the full time again.
        m_fPassiveElapsed = 0;
    }

    float m_fActiveHoldTime = 0;
    float m_fAccuracy = 0;
    float m_fAccuracyInForce = 0;
    float m_fReportedValue = 0;  ///< by his client, for the next shot; 0 for none
    bool m_bShotRefused = false;
    bool m_bPassiveOn = false;
    float m_fPassiveElapsed = 0;
    float m_fPassiveHoldTime = 0;
    float m_fPassiveAttackRate = 0;
};

void MarksmanTech::ReadCardScriptData() {
    ReadActiveData("Marksman", {{"CoolTime_Marksman", &m_fBaseCoolTime},
                                {"Holdingtime_Marksman", &m_fActiveHoldTime},
                                {"Accuracy_Marksman", &m_fAccuracy}});
    // Holdingtime_Marksman occurs in both reads: above it is the time of the steady hand, here
    // that of the damage bonus.
    ReadPassiveData("Marksman",
                    {{"Holdingtime_Marksman", &m_fPassiveHoldTime}, {"Damage_Marksman", &m_fPassiveAttackRate}});
}

REGISTER_TECH_CARD(kCardMarksman, MarksmanTech, MarksmanTech);

}  // namespace
