/*
 * Gives the bearer of a flag a lasting advantage: a time of immortality, healing, or hits that
 * explode. CBuffManager runs these buffs like others, while the bearer's own m_lstFlagBuffs lists
 * those that he has. Healing works by interval and by shots, explosions by shots; the shots come
 * in through HealByFlag and ExplodeByFlag, which take the plain base class and do nothing for
 * other kinds. GetFlagBuffStrength gives one number for a buff, and its meaning depends on the
 * kind: seconds, health per damage or blast damage.
 */
#include "modes/wave/buffs/flag_buffs.h"

#include "character/character.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "character/senders.h"
#include "modes/wave/buffs/buff_manager.h"
#include "modes/wave/recv_damage_queue.h"
#include "modes/wave/replication.h"
#include "modes/wave/soldiers/soldier.h"
#include "protocol/message_numbers.h"
#include "rules/player_records.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "shell/senders.h"

#include <algorithm>
#include <vector>

namespace {

/// It outlives its bearer's death, and goes with the flag. The clients show one of each kind.
class FlagBuffBase : public CBuffBase {
public:
    FlagBuffBase(std::uint32_t id, int kind, HOBJECT owner, HOBJECT target) : CBuffBase(id, kind, owner, target) {
        // Makes Dispel refuse kDispelTargetDied. The other modes still stop the buff.
        m_bDispellable = false;
    }
    // While the bearer still has a flag buff of this kind, the clients are not told of an end, or
    // they would take away what they show for the other one.
    bool End() override {
        CCharacter* const bearer = FindCharacterById(m_hTarget);
        return (bearer && bearer->FindFlagBuff(m_nKind)) || CBuffBase::End();
    }
    // Takes out its own entry by id and leaves others of the same kind. The manager calls this
    // before it deletes the buff, also when there was no End, so the bearer's list doesn't keep a
    // dead one.
    void Release() override {
        if (CCharacter* const bearer = FindCharacterById(m_hTarget))
            std::erase_if(bearer->m_lstFlagBuffs, [this](const FlagBuff& entry) { return entry.m_nBuff == m_nBuffId; });
    }
    virtual float GetStrength() const = 0;
};

class CBuff_FlagImmortal : public FlagBuffBase {
public:
    using FlagBuffBase::FlagBuffBase;
    void SetParams(const void* parameters) override { m_fSeconds = *static_cast<const float*>(parameters); }
    // Nothing happens by interval, and no run notice is sent. The base's Start still announces the
    // buff.
    bool Run() override { return true; }
    float GetStrength() const override { return m_fSeconds; }

private:
    float m_fSeconds = 0;
};
REGISTER_BUFF(kBuffFlagImmortal, CBuff_FlagImmortal);

class CBuff_FlagHeal : public FlagBuffBase {
public:
    using FlagBuffBase::FlagBuffBase;
    void SetParams(const void* parameters) override {
        const auto& heal = *static_cast<const FlagHealParameters*>(parameters);
        // The part for each interval is cut to whole health points, so 2.9 heals 2. The part per
        // damage keeps its fraction until the sum is made.
        m_nPerRun = TruncateToInt32(heal.m_fPerRun);
        m_fPerDamage = heal.m_fPerDamage;
    }
    bool Run() override;
    void OnOwnerShot(float damage, HOBJECT victim) const;
    float GetStrength() const override { return m_fPerDamage; }

private:
    /// Null when nothing may heal him.
    const PlayerReplicationInfo* GetHealedRecord() const {
        // A mark by kBuffTarget on the bearer stops both ways of healing for as long as it lasts.
        const bool isMarked = CBuffManager::GetInstance().HasBuff(m_hTarget, kBuffTarget);
        return isMarked ? nullptr : FindPlayerReplicationInfo(m_hTarget);
    }

    int m_nPerRun = 0;
    float m_fPerDamage = 0;
};
REGISTER_BUFF(kBuffFlagHeal, CBuff_FlagHeal);

// When the bearer has several flag buffs of this kind, the one that FindFlagBuff returns heals and
// the others do nothing, so they don't add up. The early returns leave the interval used up, so
// healing goes on in the first update after the obstacle is gone. No run notice is sent.
bool CBuff_FlagHeal::Run() {
    CCharacter* const bearer = FindCharacterById(m_hTarget);
    if (!bearer || !bearer->IsAlive() || bearer->FindFlagBuff(m_nKind) != this || bearer->m_bImmortal) return false;
    if (FindPlayerReplicationInfo(m_hTarget)) {
        if (!GetHealedRecord()) return false;
        SetCharacterHealth(bearer, std::min(bearer->m_nHealth + m_nPerRun, bearer->m_nMaxHealth));
    }
    m_fRunElapsed = 0;
    return true;
}

// Heals the bearer by a share of the damage done to a living player of another team. The victim
// must have a replication record, as the teams are compared through it.
void CBuff_FlagHeal::OnOwnerShot(float damage, HOBJECT victim) const {
    const PlayerReplicationInfo* const hurt = FindPlayerReplicationInfo(victim);
    CCharacter* const bearer = FindCharacterById(m_hTarget);
    const PlayerReplicationInfo* const info = GetHealedRecord();
    if (!hurt || hurt->m_Health == 0 || !bearer || !bearer->IsAlive() || bearer->m_bImmortal || !info) return;
    if (info->m_TeamIndex == hurt->m_TeamIndex) return;
    const int before = bearer->m_nHealth;
    // The sum is cut, not the share: 0.1 per damage, 35 damage and health 50 make 53.5, so 53.
    // More than the full health is not given.
    SetCharacterHealth(bearer, std::min(TruncateToInt32(double{m_fPerDamage} * damage + before), bearer->m_nMaxHealth));
    // At full health nothing was gained, and the bearer hears nothing.
    if (bearer->m_nHealth > before) SendToPlayer(Pack(MSG_SC_COMMANDER_HIT_HEAL), m_hTarget);
}

/// The shooter's hits explode, one each time that he has new gunpowder.
class CBuff_FlagAdvance : public FlagBuffBase {
public:
    using FlagBuffBase::FlagBuffBase;
    void SetParams(const void* parameters) override {
        m_Gunpowder = *static_cast<const FlagAdvanceParameters*>(parameters);
    }
    // Like the base's Start without its Run, and with the make time as an extra last field.
    bool Start() override {
        MessageWriter notice = MakeNotice(MSG_SC_BUFF_START);
        notice.WriteFloat(m_Gunpowder.m_fMakeTime);
        SendToClient(notice, {});
        return true;
    }
    void OnOwnerShot(const LTVector& point, CCharacter& shooter, const DamageStruct& hit) const;
    float GetStrength() const override { return m_Gunpowder.m_fDamage; }

private:
    std::vector<HOBJECT> FindVictims(const LTVector& point, int team) const;

    FlagAdvanceParameters m_Gunpowder;
};
REGISTER_BUFF(kBuffFlagAdvance, CBuff_FlagAdvance);

// Collects living enemies of the given team. Soldiers carry their team themselves, while for
// players it comes from their slot, and those who aren't playing are left out. It returns handles
// and not pointers, because a hit on one victim may remove another.
std::vector<HOBJECT> CBuff_FlagAdvance::FindVictims(const LTVector& point, int team) const {
    std::vector<HOBJECT> objects =
        g_pServer->ObjectsInSphere(point, m_Gunpowder.m_fRadius, kFindMonsters | kFindPlayers | kFindBots);
    std::erase_if(objects, [team](HOBJECT object) {
        const auto* const victim = FindObject<CCharacter>(object);
        if (!victim || !victim->IsAlive()) return true;
        if (const auto* const soldier = dynamic_cast<const AIServerObject_Wave*>(victim))
            return soldier->m_nTeam == team;
        return !victim->IsPlayingPerson() || GetTeamOfSlotIndex(victim->tCharacterIndex) == team;
    });
    return objects;
}

void CBuff_FlagAdvance::OnOwnerShot(const LTVector& point, CCharacter& shooter, const DamageStruct& hit) const {
    // Kicks and melee hits don't use up the gunpowder.
    if (!shooter.m_bCommanderBuffReady || IsOneOf(hit.m_eDamageType, kDamageKick, kDamageMelee)) return;
    // The next make time starts, and the clients hear of the explosion, before the owner is looked
    // up: without him it is seen but hurts nobody. A negative time counts as 0, since the cast
    // would turn it into a huge one.
    shooter.StartCommanderBuff(static_cast<std::uint32_t>(std::max(0, TruncateToInt32(m_Gunpowder.m_fMakeTime))));
    MessageWriter notice = Pack(MSG_SC_BOOM_GUNPOWDER);
    notice.WriteObject(shooter.m_hObject);
    notice.WriteDirection(point);
    SendToClient(notice, {});

    const CCharacter* const owner = FindCharacterById(m_hOwner);
    if (!owner) return;
    // A hit can end the match, and this buff with it.
    const HOBJECT by = m_hOwner, attacker = shooter.m_hObject;
    // Built before the loop for the same reason: the loop must not read members of this buff.
    const DamageStruct blast{
        .m_fDamageAmount = m_Gunpowder.m_fDamage, .m_tWeaponType = hit.m_tWeaponType, .m_eDamageType = kDamageUnbooked};
    // The owner's team decides who is spared, not the shooter's. Distance doesn't matter within
    // the radius: each victim takes the full damage.
    for (const HOBJECT object : FindVictims(point, GetTeamOfSlotIndex(owner->tCharacterIndex))) {
        // Looked up again, as an earlier hit in this loop may have removed him.
        auto* const victim = FindObject<CCharacter>(object);
        if (!victim) continue;
        // The damage is noted for the buff's owner, while the hit itself names the shooter as the
        // attacker.
        victim->m_RecvDamageQueue->AddDamage(by, TruncateToInt32(blast.m_fDamageAmount));
        blast.Send(attacker, object);
    }
}

}  // namespace

// For an immortality buff the strength is its seconds. Other flag buffs would give their own
// number here, so the caller must know the kind.
float GetImmortalTime(const CBuffBase& buff) { return GetFlagBuffStrength(buff); }

// A buff that doesn't come from a flag gives 0.
float GetFlagBuffStrength(const CBuffBase& buff) {
    const auto* const flagBuff = dynamic_cast<const FlagBuffBase*>(&buff);
    return flagBuff ? flagBuff->GetStrength() : 0;
}

void HealByFlag(CBuffBase& buff, float damage, HOBJECT victim) {
    if (const auto* const heal = dynamic_cast<const CBuff_FlagHeal*>(&buff)) heal->OnOwnerShot(damage, victim);
}

void ExplodeByFlag(CBuffBase& buff, const LTVector& point, CCharacter& shooter, const DamageStruct& hit) {
    if (const auto* const advance = dynamic_cast<const CBuff_FlagAdvance*>(&buff))
        advance->OnOwnerShot(point, shooter, hit);
}
