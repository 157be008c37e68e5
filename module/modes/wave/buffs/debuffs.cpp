// What hurts, marks, slows down or binds its target.
#include "modes/wave/buffs/debuffs.h"

#include "character/character.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "modes/wave/cards/card_weapon_ids.h"
#include "modes/wave/replication.h"
#include "modes/wave/soldiers/soldier.h"
#include "protocol/message_numbers.h"
#include "shell/senders.h"

namespace {

class CDebuff_DamageOverTime : public CBuffBase {
public:
    using CBuffBase::CBuffBase;
    // Unlike the shock, it needs a parameter: null would be read through.
    void SetParams(const void* parameters) override { m_fDamage = *static_cast<const float*>(parameters); }

    // Hurts the target once per interval. The interval starts anew only after damage was dealt, so
    // if the target can't be found for a moment, the next update tries again.
    bool Run() override {
        if (!GetCharacterInSlot(m_nOwnerSlot)) {
            m_bStop = true;
            return false;
        }
        CCharacter* target = GetTargetObject();
        if (!target) return false;
        if (!target->IsAlive() || target->m_nHealth <= 0 || target->m_bImmortal) return StopForGood();

        // Kept to see whether the hit took anything. If not, the next hit still counts as the
        // first and no health is sent.
        const int health = target->m_nHealth;
        DamageStruct hit{.m_fDamageAmount = m_fDamage,
                         .m_tWeaponType = kCardWeaponAmpoule,
                         .m_eDamageType = kDamageOverTime,
                         .m_bShowHit = !m_bHitBefore};
        target->ApplyDamage(m_hOwner, hit);

        // The hit may have removed the target, so the old pointer must not be used any further.
        target = GetTargetObject();
        if (!target) return false;
        if (target->m_bImmortal) return StopForGood();
        m_fRunElapsed = 0;
        if (target->m_nHealth == health) return true;
        m_bHitBefore = true;
        if (!m_bTargetIsAI && FindPlayerReplicationInfo(m_hTarget)) target->SendThirdPlayerHpToAll();
        return true;
    }

private:
    bool StopForGood() {
        // Asks as if the target had died, so m_bDispellable would still be respected.
        Dispel(m_hTarget, kDispelTargetDied);
        return false;
    }

    float m_fDamage = 0;
    bool m_bHitBefore = false;
};
REGISTER_BUFF(kBuffDamageOverTime, CDebuff_DamageOverTime);

class CDebuff_Bind : public CBuffBase {
public:
    using CBuffBase::CBuffBase;
    // Leaves the clocks alone, so a refresh doesn't rewind them: a bind of 5 seconds refreshed
    // with 5 after 2 seconds still has 3 to go.
    bool Reset() override { return true; }
    // The lock comes first: when the soldier is gone, no notice is sent.
    bool Start() override { return Bind(true) && CBuffBase::Start(); }
    bool End() override { return Bind(false) && CBuffBase::End(); }

private:
    /// False when its soldier is gone.
    bool Bind(bool bound) {
        // Only soldiers are locked here. For a player the notices are all that happens.
        if (!m_bTargetIsAI) return true;
        auto* const soldier = dynamic_cast<AIServerObject_Wave*>(GetTargetObject());
        if (soldier) soldier->m_bMoveLocked = bound;
        return soldier;
    }
};
REGISTER_BUFF(kBuffBind, CDebuff_Bind);

/// Only a mark: whoever heals asks for it.
class CDebuff_Target : public CBuffBase {
public:
    using CBuffBase::CBuffBase;
    bool Reset() override { return true; }

    // Looks at the target before the base does its step, so a mark whose target has died or gone
    // ends in this same update.
    bool Update(float seconds) override {
        if (m_hTarget) {
            const CCharacter* const target = GetTargetObject();
            if (!target)
                Dispel(m_hTarget, kDispelTargetGone);
            else if (!target->IsAlive() || target->m_nHealth <= 0)
                Dispel(m_hTarget, kDispelTargetDied);
        }
        return CBuffBase::Update(seconds);
    }
    bool Start() override {
        SendToClient(MakeNotice(MSG_SC_BUFF_START), {});
        return true;
    }
    bool Run() override {
        // Without this, Run would be called in each update once the first interval is over.
        m_fRunElapsed = 0;
        return true;
    }
};
REGISTER_BUFF(kBuffTarget, CDebuff_Target);

REGISTER_BUFF(kBuffShock, CDeBuff_Shock);

}  // namespace

void CDeBuff_Shock::SetParams(const void* parameters) {
    // Null keeps the strength as it is, which is 0 for a new shock.
    if (parameters) m_fStrength = *static_cast<const float*>(parameters);
}

bool CDeBuff_Shock::Update(float seconds) {
    // Falls evenly to 0: strength 40 with 1 of 4 seconds gone leaves 30. It is taken before the
    // base adds the time, so the first update still has the full strength.
    m_fCurrentStrength = m_fDuration > 0 ? (m_fDuration - m_fElapsed) / m_fDuration * m_fStrength : 0;
    return CBuffBase::Update(seconds);
}

// Doesn't go on to Run as the base does. The strength follows the target's object as an extra last
// field, and Run adds the elapsed time in the same place.
bool CDeBuff_Shock::Start() {
    MessageWriter notice = MakeNotice(MSG_SC_BUFF_START);
    notice.WriteFloat(m_fStrength);
    SendToClient(notice, {});
    return true;
}

bool CDeBuff_Shock::Run() {
    m_fRunElapsed = 0;
    MessageWriter notice = MakeNotice(MSG_SC_BUFF_RUN);
    notice.WriteFloat(m_fElapsed);
    SendToClient(notice, {});
    return true;
}
