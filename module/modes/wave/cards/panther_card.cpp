// Warheads: each use costs a charge, and charges come back one by one.

#include "character/character.h"
#include "equipment/weapon.h"
#include "modes/wave/cards/card_weapon.h"
#include "modes/wave/cards/card_weapon_ids.h"
#include "modes/wave/cards/tech_card.h"
#include "player/player_obj.h"
#include "protocol/message_numbers.h"
#include "script/script_host.h"
#include "shell/globals.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <optional>
#include <utility>

namespace {

// TechCard::Update calls UpdateCharges here instead of the plain cool-down, because m_bUsesCharges
// is set. Taking the weapon costs nothing; OnWarheadFired spends the charge.
class PantherTechcard : public TechCard {
public:
    explicit PantherTechcard(CPlayerObj& owner) : TechCard(owner, kCardPanther, kCardWeaponPanther) {
        // With m_bInstantRecharge, TechCard::Activate leaves the cool-down off as long as a charge
        // is left.
        m_bUsesCharges = m_bInstantRecharge = true;
        m_nCharges = 1;
    }

    void Init() override {
        m_nCharges = 1;
        m_bUsesCharges = true;
        m_fWarheadExtra = 0;
        TechCard::Init();
    }
    void ReadCardScriptData() override;

    void SendActiveBegin() override;
    void Activate() override { GiveWeapon(); }
    void OnActiveAnimationEnd(bool /*value*/) override {
        // The launch is noted here only if no shot was counted in the last three seconds, since
        // OnFireWarhead notes its own. The test must come before OnWarheadFired, which lowers the
        // charges and sets m_Fired.
        if (m_nCharges > 0 && !HasJustFired() && CanFireCardWeapon(GetOwner())) NoteWarhead();
        OnWarheadFired();
    }
    void OnWarheadFired() override;
    void CancelActive() override;
    // A running recharge blocks him only when he has no charge left.
    bool IsCoolingDown() const override { return m_bCoolingDown && m_nCharges < 1; }
    void SetCoolTime(float seconds) override {
        m_bCoolTimeDirty = true;
        // The longer of the new time and the rest of the old one counts: with 30 s, 10 of them
        // gone, a call with 15 gives max(15, 20) = 20.
        m_fCoolTime = std::max(seconds, m_fCoolTime - m_fCoolElapsed);
        m_fCoolElapsed = 0;
    }
    int GetMaxCharges() const override { return m_nMaxStack; }
    bool PrepareCardWeapon(std::uint16_t handle) override {
        CWeapon* const weapon = GetWeapon(handle);
        if (!weapon) return false;
        weapon->m_nBaseReserve = static_cast<std::int16_t>(m_nMaxStack);
        weapon->SetClipAmmo(m_nCharges);
        weapon->SetReserveAmmo(m_nMaxStack);
        return true;
    }

    float GetShotDamage() const override { return m_fDamage; }
    bool HasJustFired() const override {
        constexpr std::uint32_t kJustFired = 3000;  // ms
        return m_Fired && g_pServer->Milliseconds() - *m_Fired < kJustFired;
    }
    void SetWarheadExtra(float value) override { m_fWarheadExtra = value; }
    // The extra value is handed out once and is 0 afterwards, until SetWarheadExtra sets it again.
    // out[2] stays as the caller passed it.
    void FillWarheadParams(std::array<float, 4>& out) override {
        out[0] = m_fDamage;
        out[1] = m_fRadius;
        out[3] = std::exchange(m_fWarheadExtra, 0.0f);
    }
    void OnOwnerRespawn() override {
        if (!IsActiveUnlocked()) return;
        m_nCharges = 1;
        // The recharge stands at its very end, so if the stack has room, the next updates add a
        // second charge to the one given here.
        m_fCoolElapsed = m_fCoolTime;
    }

private:
    void UpdateCharges(float seconds) override;

    float m_fDamage = 0;
    float m_fRadius = 0;  ///< cm, like the distances
    float m_fChargingTime = 0;
    float m_fMaxDistance = 0;
    float m_fMinDistance = 0;
    int m_nMaxStack = 0;
    float m_fWarheadExtra = 0;
    std::optional<std::uint32_t> m_Fired;  ///< clock, ms
    bool m_bCancelled = false;             ///< the cool-down runs although no charge is missing
};

void PantherTechcard::ReadCardScriptData() {
    ReadActiveData("Panther", {{"CoolTime_Panther", &m_fBaseCoolTime},
                               {"Damage_Panther", &m_fDamage},
                               {"Radius_Panther", &m_fRadius, {}, kCentimetres},
                               {"ChargingTime_Panther", &m_fChargingTime},
                               {"MaxDistance_Panther", &m_fMaxDistance, {}, kCentimetres},
                               {"MinDistance_Panther", &m_fMinDistance, {}, kCentimetres}});
    ReadPassiveData("Panther", {{"MaxStack_Panther", &m_nMaxStack}});
    MessageWriter info = MakeCardInfo();
    for (const float value : {m_fChargingTime, m_fMaxDistance, m_fMinDistance}) info.WriteFloat(value);
    info.WriteBits(static_cast<std::uint32_t>(m_nMaxStack), 32);
    SendCardMessage(info, true);
}

void PantherTechcard::SendActiveBegin() {
    if (m_nActiveGrade < 1) return;
    const float elapsed = m_bActiveBeginSent ? m_fCoolElapsed : 0;
    // A full stack has nothing to wait for. Otherwise, with a base time of 20 s and 5 s elapsed,
    // the client is told 15; before the first announcement the elapsed time counts as 0.
    const float rest = m_nCharges == m_nMaxStack ? 0 : std::max(m_fBaseCoolTime - elapsed, 0.0f);
    MessageWriter message = Pack(MSG_SC_TECHCARD_ACTIVE_BEGIN);
    message.WriteBits(static_cast<std::uint32_t>(m_nCharges), 16);
    message.WriteFloat(rest);
    SendCardMessage(message, false);
}

void PantherTechcard::UpdateCharges(float seconds) {
    const bool isMissing = m_nMaxStack > m_nCharges;
    // The clock stands still while nothing is missing, unless a cancelled use has set it going.
    if (!(m_fCoolElapsed > m_fCoolTime)) {
        if (isMissing || m_nCharges == 0 || m_bCancelled) m_fCoolElapsed += seconds;
        return;
    }
    m_fCoolElapsed = 0;
    if (isMissing) ++m_nCharges;
    m_bCoolingDown = false;
    // A changed cool time is taken over only between two runs, so a running recharge keeps its
    // length.
    if (m_bCoolTimeDirty) RecomputeCoolTime();
    SendActiveBegin();
    // isMissing was taken before the increment. The run that fills the stack, say from 2 to 3 of
    // 3, doesn't come in here; one that began with a full stack does.
    if (!isMissing) {
        m_bCancelled = false;
        m_bActiveFinished = true;
    }
}

/// The client reports it when he fires, or when his animation ends.
void PantherTechcard::OnWarheadFired() {
    if (m_nCharges < 1) return;
    // This must come before the charge is taken off. With the last charge already gone, it would
    // take the cool-down branch and set m_fCoolElapsed to 0, which would lose the progress of a
    // recharge under way.
    TechCard::Activate();
    --m_nCharges;
    m_Fired = g_pServer->Milliseconds();
    m_bActiveFinished = true;
    CPlayerObj* const owner = GetOwner();
    if (m_nCharges < 1) {
        TakeWeaponBack();
        // UpdateCharges counts on without this flag because the charges are 0, and TryActivate
        // refuses by the charges too.
        m_bCoolingDown = false;
    } else if (HoldsCardWeapon(owner)) {
        CWeapon& weapon = *owner->m_pWeapon;
        TechCard::PrepareCardWeapon(weapon.m_nHandle);
        // The base call above uses the weapon's own capacity and FillUp, so the clip gets the
        // number of charges only after it.
        weapon.SetClipAmmo(m_nCharges);
        weapon.SetReserveAmmo(weapon.m_nBaseReserve);
        owner->SendWeaponSlotInfoToClient(0);
        owner->SendAIShotInfo();
    }
    SendActiveBegin();
}

void PantherTechcard::CancelActive() {
    if (!IsActiveUnlocked()) return;
    // No charge is lost. m_bCancelled makes the clock run even with a full stack, while
    // IsCoolingDown stays false as long as he has a charge.
    m_bCoolingDown = m_bCancelled = true;
    SendActiveEnd();
    m_bActivating = false;
    if (CPlayerObj* const owner = GetOwner()) PutCardWeaponAway(*owner);
}

REGISTER_TECH_CARD(kCardPanther, PantherTechcard, PantherTechcard);

}  // namespace
