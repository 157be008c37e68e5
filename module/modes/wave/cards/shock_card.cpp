// A gun that slows down whom it hits, with some shots for each use.

#include "character/character.h"
#include "character/damage_types.h"
#include "equipment/weapon.h"
#include "modes/wave/buffs/buff_manager.h"
#include "modes/wave/cards/card_weapon.h"
#include "modes/wave/cards/tech_card.h"
#include "player/player_obj.h"
#include "protocol/message_numbers.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/timers.h"

#include <cstdint>

namespace {

constexpr std::uint16_t kShockGun = 875, kGoldShockGun = 1146;
constexpr std::uint32_t kLongestPause = 10000;  // ms between two shots
// The warning starts 5 s after the last shot and lasts 5 s more, so it runs out about when
// kLongestPause does. Change these three together.
constexpr std::uint32_t kPauseBeforeWarning = 5000;
constexpr float kWarningTime = 5;

// A use begins when he takes the gun and ends when the shots are used up or he pauses too long. In
// between he may put the gun away and take it again with the shots that are left. The cool-down
// starts only when the use ends, in FinishUse.
class ShockTech : public TechCard {
public:
    explicit ShockTech(CPlayerObj& owner) : ShockTech(owner, kCardShock, kShockGun) {}

    void Init() override {
        m_bArmed = m_bGunInHand = false;
        m_nShotsLeft = 0;
        m_LastShot = m_Warning = {};
        TechCard::Init();
    }
    void Update(float seconds) override;
    void ReadCardScriptData() override;

    void SendActiveBegin() override {
        if (m_nActiveGrade < 1) return;
        TechCard::SendActiveBegin();
        // The shots are refilled when the card is announced as ready, not when the gun is taken.
        // Taking it again in the same use therefore gives no new shots.
        m_nShotsLeft = m_nStack;
    }
    void TryActivate() override {
        // Unlike the base version, this doesn't refuse during the continuous effect, which is only
        // the warning here: he may take the gun back while it runs.
        if (!GetOwner() || !IsActiveUnlocked() || m_bCoolingDown) return;
        m_bActivating = true;
        Activate();
    }
    void Activate() override {
        m_bArmed = m_bGunInHand = true;
        GiveWeapon();
    }
    void EndContinuous(std::uint8_t reason) override {
        // When the warning runs out, FinishUse comes back here through ResetTimers with
        // kEndByCard, which ends the effect and sends the message. The base call below then finds
        // nothing to end.
        if (reason == kEndStopped) FinishUse();
        TechCard::EndContinuous(reason);
    }
    bool PrepareCardWeapon(std::uint16_t handle) override {
        CWeapon* const weapon = GetWeapon(handle);
        if (!weapon) return false;
        weapon->m_nBaseReserve = static_cast<std::int16_t>(m_nStack);
        // With 3 of 5 shots left, the clip gets 3 and the reserve 5.
        weapon->SetClipAmmo(m_nShotsLeft);
        weapon->SetReserveAmmo(m_nStack);
        return true;
    }

    void OnOwnerDeath(CCharacter* character) override;
    void OnWeaponSlotChange(int slot) override {
        if (slot != kTargetSlotThrowableC4) m_bGunInHand = false;
    }
    void OnPickUpWeapon(int slot) override { OnWeaponSlotChange(slot); }
    void OnPlayerFire(CCharacter* player, DamageStruct& hit) override;
    void OnPlayerShot(CCharacter* attacker, DamageStruct& hit, HOBJECT target, const LTVector& point,
                      const LTRotation& rotation, int entry, int index) override;
    void OnDismount() override {
        // If the use ended while he was mounted, the gun is taken from him now; during a use he
        // keeps it.
        if (!m_bArmed) TakeGunBack();
    }
    bool IsPartlyUsed() const override { return m_bArmed && m_LastShot.IsRunning(); }
    float GetMoveSpeedRate() const override { return m_bGunInHand ? m_fIncreaseMoveSpeed : 0; }

protected:
    ShockTech(CPlayerObj& owner, TechCardType type, std::uint16_t gun) : TechCard(owner, type, gun) {}

private:
    void ResetTimers() {
        m_LastShot = m_Warning = {};
        // The reason must not be kEndStopped, or FinishUse and this method would call each other
        // without end.
        EndContinuous(kEndByCard);
    }
    void FinishUse();
    void TakeGunBack();

    float m_fShotDamage = 0;
    float m_fShockDuration = 0;
    float m_fDecreaseMoveSpeed = 0;
    float m_fReShockDelay = 0;
    int m_nStack = 0;  ///< shots of a use
    float m_fIncreaseMoveSpeed = 0;
    bool m_bArmed = false;  ///< a use has begun
    int m_nShotsLeft = 0;
    // Only a shot starts this timer and the next one, so a use without a shot has no time limit.
    TimeController m_LastShot;
    TimeController m_Warning;
    // Apart from m_bArmed, because the use goes on when he changes weapons but the speed bonus
    // doesn't.
    bool m_bGunInHand = false;
};

void ShockTech::ReadCardScriptData() {
    ReadActiveData("Shock", {{"CoolTime_Shock", &m_fBaseCoolTime},
                             {"Duration_Shock", &m_fShockDuration},
                             {"Damage_Shock", &m_fShotDamage},
                             {"ReShockDelayTime_Shock", &m_fReShockDelay},
                             {"DecreaseMoveSpeed_Shock", &m_fDecreaseMoveSpeed},
                             {"Stack_Shock", &m_nStack}});
    ReadPassiveData("Shock", {{"IncreaseMoveSpeed_Shock", &m_fIncreaseMoveSpeed}});
    MessageWriter info = MakeCardInfo();
    info.WriteFloat(m_fIncreaseMoveSpeed);
    SendCardMessage(info, true);
}

void ShockTech::Update(float seconds) {
    const std::uint32_t now = g_pServer->Milliseconds();
    m_LastShot.Update(now);
    m_Warning.Update(now);
    if (m_Warning.m_bDone) {
        // Cleared so that the warning begins once for each pause.
        m_Warning = {};
        BeginContinuous(kWarningTime, false);
    }
    // FinishUse clears m_bArmed, so this can't end the same use twice.
    if (m_bArmed && (m_nShotsLeft <= 0 || m_LastShot.m_bDone)) FinishUse();
    TechCard::Update(seconds);
}

void ShockTech::OnPlayerFire(CCharacter* player, DamageStruct& hit) {
    if (!m_bArmed || !HoldsCardWeapon(player)) return;
    // OnPlayerShot knows the card's hits by this type.
    hit.m_eDamageType = kDamageCardShot;
    --m_nShotsLeft;
    m_LastShot.Start(kLongestPause);
    m_Warning.Start(kPauseBeforeWarning);
    // A new shot calls off the warning, and both timers start again from it.
    EndContinuous(kEndByCard);
}

void ShockTech::OnPlayerShot(CCharacter* attacker, DamageStruct& hit, HOBJECT target, const LTVector& /*point*/,
                             const LTRotation& /*rotation*/, int /*entry*/, int /*index*/) {
    // The type set in OnPlayerFire and the gun in hand are both needed, so hits of other weapons
    // keep their damage and slow nobody down.
    if (!target || hit.m_eDamageType != kDamageCardShot || !HoldsCardWeapon(attacker)) return;
    hit.m_fDamageAmount = m_fShotDamage;
    CBuffManager::GetInstance().AddBuff(kBuffShock, m_hOwner, target, &m_fDecreaseMoveSpeed, m_fShockDuration, 1, false,
                                        m_fReShockDelay);
}

void ShockTech::OnOwnerDeath(CCharacter* character) {
    if (IsActiveUnlocked()) {
        TechCard::Activate();
        m_bArmed = m_bGunInHand = false;
        ResetTimers();
        // The gun is only removed; the dead owner isn't switched back to his saved slot as in
        // TakeWeaponBack.
        RemoveCardWeapon(GetOwner(), m_wCardWeapon);
    }
    // The base resets the cool-down begun above, so the next update announces the card again, and
    // that refills the shots.
    TechCard::OnOwnerDeath(character);
}

void ShockTech::FinishUse() {
    // The base version is named because it starts the cool-down; this class's own Activate would
    // hand out the gun again.
    TechCard::Activate();
    m_bArmed = false;
    ResetTimers();
    TakeGunBack();
}

void ShockTech::TakeGunBack() {
    if (!HoldsCardWeapon(GetOwner())) return;
    m_bGunInHand = false;
    SendCardMessage(Pack(MSG_SC_CHANGE_OLD_WEAPON), false);
    TakeWeaponBack();
}

// Differs only in card type and gun; it reads the same script values as the plain card.
class GoldShockTech : public ShockTech {
public:
    explicit GoldShockTech(CPlayerObj& owner) : ShockTech(owner, kCardGoldShock, kGoldShockGun) {}
};

REGISTER_TECH_CARD(kCardShock, ShockTech, ShockTech);
REGISTER_TECH_CARD(kCardGoldShock, GoldShockTech, GoldShockTech);

}  // namespace
