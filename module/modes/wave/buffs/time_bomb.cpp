/*
 * Lets a buff run down to an explosion that hurts the enemies of one team. SetParams copies the
 * bomb's data, Start tells the clients where it lies and whether it follows, and Update moves it
 * along with a living target before the base class counts the time. End explodes at the last noted
 * place and then reports that place. The position in m_Bomb is what these steps share.
 */
#include "modes/wave/buffs/time_bomb.h"

#include "character/character.h"
#include "character/damage_types.h"
#include "modes/wave/buffs/buff_manager.h"
#include "modes/wave/target_rules.h"
#include "protocol/message_numbers.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/object_list.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace {

class CDebuff_TimeBomb : public CBuffBase {
public:
    using CBuffBase::CBuffBase;
    void SetParams(const void* parameters) override { m_Bomb = *static_cast<const TimeBombParameters*>(parameters); }
    bool Reset() override { return true; }

    bool Update(float seconds) override {
        // Moved before the base class counts, so that a buff which runs out in this step explodes
        // at the target's present place.
        if (m_Bomb.m_bFollow && m_hTarget) Follow();
        return CBuffBase::Update(seconds);
    }
    bool Start() override {
        MessageWriter notice = MakeNoticeHead(MSG_SC_BUFF_START);
        notice.WriteBits(m_Bomb.m_bFollow, 1);
        notice.WriteObject(m_hTarget);
        notice.WritePosition(m_Bomb.m_vPosition);
        notice.WriteRotation(m_Bomb.m_rRotation);
        SendToClient(notice, {});
        return true;
    }
    bool Run() override {
        m_fRunElapsed = 0;
        return true;
    }
    bool End() override {
        Explode();
        MessageWriter notice = MakeNotice(MSG_SC_BUFF_END);
        notice.WritePosition(m_Bomb.m_vPosition);
        SendToClient(notice, {});
        return true;
    }

private:
    // Once the target is gone or dead the position is no longer renewed, and the buff is dispelled
    // with the reason. The bomb keeps the last place where he was seen alive.
    void Follow() {
        CCharacter* const target = GetTargetObject();
        if (!target)
            Dispel(m_hTarget, kDispelTargetGone);
        else if (target->IsAlive() && target->m_nHealth > 0)
            m_Bomb.m_vPosition = target->GetPosition();
        else
            Dispel(m_hTarget, kDispelTargetDied);
    }

    void Explode() const {
        // Written as a negation, so that NaN is turned away along with zero and less. The radius
        // is a divisor below.
        if (!(m_Bomb.m_fRadius > 0) || m_Bomb.m_nTeam < 0) return;
        std::vector<std::pair<HOBJECT, DamageStruct>> hits;
        for (const HOBJECT object : g_pServer->ObjectsInSphere(m_Bomb.m_vPosition, m_Bomb.m_fRadius, kFindAnything)) {
            auto* const victim = FindObject<CCharacter>(object);
            if (!victim || !victim->IsAlive() || !IsEnemyOf(m_Bomb.m_nTeam, *victim)) continue;
            const float distance = VectorDistance(victim->GetPosition(), m_Bomb.m_vPosition);
            // With a radius of 400, a victim 100 away gets 1 - 100 / 800 = 0.875 of the damage,
            // and one at the rim half. The middle of a large object may lie beyond the rim, hence
            // the floor of zero below. The bomb's own target gets the full damage at any distance.
            const float nearness = 1 - distance / (2 * m_Bomb.m_fRadius);
            hits.emplace_back(object, DamageStruct{.m_vSourcePos = m_Bomb.m_vPosition,
                                                   .m_fDamageAmount = object == m_hTarget
                                                                          ? m_Bomb.m_fDamage
                                                                          : m_Bomb.m_fDamage * std::max(0.0f, nearness),
                                                   .m_tWeaponType = m_Bomb.m_nWeaponId,
                                                   .m_eDamageType = kDamageExplosion});
        }
        // Dealt after the search is over, as a hit may change the objects that the search goes
        // through. The owner is looked up again for each hit, because an earlier one may have
        // removed him.
        for (const auto& [object, hit] : hits)
            if (g_pServer->ObjectOf(m_hOwner))
                hit.Send(m_hOwner, object, IsObjectOfClass("AIServerObject_Wave", object));
    }

    TimeBombParameters m_Bomb;
};
REGISTER_BUFF(kBuffTimeBomb, CDebuff_TimeBomb);

}  // namespace
