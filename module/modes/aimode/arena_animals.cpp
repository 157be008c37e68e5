// The bear, with weapons that live and fight beside it, and the phoenix.

#include "ai/manager/object_manager.h"
#include "ai/skills/phoenix_tornado.h"
#include "ai/skills/skill_list.h"
#include "modes/aimode/arena_bosses.h"
#include "modes/aimode/boss_object.h"
#include "shell/class_registration.h"
#include "shell/globals.h"

#include <vector>

struct BigBearLife : ArenaBear {
    float m_fAge = 0;  ///< seconds since it came
};

// The bear keeps no list of its weapons. They are separate objects in the manager's map,
// recognised by GetHost() pointing back here, so each question about them searches that map anew.
class BigBear : public WithLife<BossAIServerObject, BigBearLife> {
public:
    BigBear() { m_strTypeName = "BigBear"; }

    void OnUpdate(float seconds) override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
    bool AreWeaponsIdle() const override { return m_bPartsIdle; }

    // The age grows only in updates of a living bear. GetArenaPartHost hands the answer on to the
    // weapons.
    bool IsSettled() const { return m_fAge >= 2.5f; }

private:
    template <class Call>
    void ForEachPart(Call call) const;  ///< those that live; the call changes nothing
    std::vector<int> GetParts() const;  ///< AI indices
};
REGISTER_CLASS(BigBear);

// Walks the manager's own map, so a call that added or removed objects could break the iteration.
// That is why killing goes through GetParts first.
template <class Call>
void BigBear::ForEachPart(Call call) const {
    if (!m_pOwnerManager) return;
    for (const auto& [index, object] : m_pOwnerManager->m_mapAIObjects) {
        const auto* const part = dynamic_cast<const BossAIServerObject*>(object);
        if (part && part != this && part->m_bAlive && part->GetHost() == this) call(*part);
    }
}

// Copies indices, not pointers: one death can affect other objects, and an index can be looked up
// again.
std::vector<int> BigBear::GetParts() const {
    std::vector<int> parts;
    ForEachPart([&](const BossAIServerObject& part) { parts.push_back(part.m_nAIIndex); });
    return parts;
}

/// The bear may be gone by now.
static void KillParts(const std::vector<int>& parts) {
    // Each index is resolved just before its use, and parts that are gone or dead by then are
    // skipped.
    for (const int index : parts) {
        AIServerObjectBase* const object = FindAIObject(index);
        if (auto* const part = dynamic_cast<BossAIServerObject*>(object); part && part->m_bAlive) part->KillSelf();
    }
}

void BigBear::OnUpdate(float seconds) {
    if (!m_bAlive) return KillParts(GetParts());  // those that were still protected
    m_fAge += seconds;
    // Starts from true at each update, and one part with a current skill turns it false. With
    // three parts, one of them busy, the result is false; with no parts it stays true.
    m_bPartsIdle = true;
    ForEachPart([this](const BossAIServerObject& part) { m_bPartsIdle &= !part.m_pCurrentSkill; });
}

/// Its weapons die with it.
void BigBear::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    // Must be collected before the base handles the death, because afterwards this object may not
    // be there to ask. KillParts needs only the indices.
    const std::vector<int> parts = GetParts();
    BossAIServerObject::OnDeath(killer, blow);
    KillParts(parts);
}

// Any BossAIServerObject counts as a part here, even when its host is null. Only a BigBear host
// can be settled: with a bear one second old the flag is false, with one three seconds old it is
// true.
ArenaPartHost GetArenaPartHost(const AIServerObject& part) {
    const auto* const boss = dynamic_cast<const BossAIServerObject*>(&part);
    if (!boss) return {};
    BossAIServerObject* const host = boss->GetHost();
    const auto* const bear = dynamic_cast<const BigBear*>(host);
    return {.m_bIsPart = true, .m_pHost = host, .m_bSettled = bear && bear->IsSettled()};
}

class Phoenix : public BossAIServerObject, public ArenaPhoenix {
public:
    Phoenix() { m_strTypeName = "Phoenix"; }

    void SpawnAt(std::uint16_t weaponId, int spawnNode) override;
    void OnUpdate(float seconds) override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
    void ResetForReuse() override;

private:
    TimeController m_BreathTimer;
};
REGISTER_CLASS(Phoenix);

void Phoenix::SpawnAt(std::uint16_t weaponId, int spawnNode) {
    constexpr std::uint32_t kBeforeBreath = 5000;  // ms
    BossAIServerObject::SpawnAt(weaponId, spawnNode);
    // The object can be used for more than one life, so the flag and the timer of an earlier one
    // are wiped before the five seconds start.
    m_bBreathReady = false;
    m_BreathTimer = {};
    m_BreathTimer.Start(kBeforeBreath);
}

void Phoenix::OnUpdate(float /*seconds*/) {
    // Taken before the skill runs, because its update can end this life; the tornadoes are then
    // left alone.
    const SameLife sameLife(*this);
    if (!m_bAlive) return;
    const std::uint32_t now = g_pServer->Milliseconds();
    m_BreathTimer.Update(now);
    // Latched: once the timer is done, later updates here keep the flag set.
    m_bBreathReady |= m_BreathTimer.m_bDone;
    // Updated whether or not it is the current skill.
    if (Skill* const tornado = m_pSkillList ? m_pSkillList->GetSkill(kSkillBossPhoenixTornado) : nullptr)
        tornado->Update();
    if (sameLife) UpdateTornadoes(now);
}

void Phoenix::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    ClearTornadoes();
    BossAIServerObject::OnDeath(killer, blow);
}

void Phoenix::ResetForReuse() {
    ClearTornadoes();
    BossAIServerObject::ResetForReuse();
}
