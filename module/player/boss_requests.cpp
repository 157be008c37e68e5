// What a client reports of the bosses and their skills.

#include "ai/level/map_object_registry.h"
#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "ai/skills/reported_skills.h"
#include "ai/skills/skill_manager.h"
#include "ai/states/controller.h"
#include "player/player_obj.h"
#include "protocol/boss.h"
#include "protocol/monster_notices.h"
#include "protocol/skills.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

constexpr int kFirstHardBossObject = 200;
constexpr float kReach = 2000;  // 20 m: bosses are large, and clients see them a little elsewhere

Skill* FindSkill(int type, int aiIndex) {
    return g_pSkillManager
               ? g_pSkillManager->FindActiveSkill(static_cast<std::uint32_t>(type), static_cast<std::uint32_t>(aiIndex))
               : nullptr;
}

/// Null for one that doesn't run, and for those whose end kills the monster.
Skill* FindSkillToEnd(int type, int aiIndex) {
    if (IsOneOf(type, kSkillSelfDestruct, kSkillJumaRangeBoom, kSkillJumaBackStep, kSkillJumaStop, kSkillJumaGroupBoom,
                kSkillJumaNone, kSkillPoisonBoom))
        return nullptr;
    Skill* const skill = FindSkill(type, aiIndex);
    return skill && skill->m_bActive ? skill : nullptr;
}

/// What its clients say may come a little later.
bool HasJustHeld(const AIServerObject& monster) {
    constexpr std::uint32_t kPatience = 1000;  // ms
    // The limit itself still counts: held at 5000 ms, a report at 6000 passes and one at 6001
    // doesn't. Without an m_nLastHold the answer is false.
    return monster.m_nLastHold && g_pServer->Milliseconds() - *monster.m_nLastHold <= kPatience;
}

template <class T>
T* FindSkill(SkillType type, int aiIndex) {
    // T can't be deduced from the arguments, so the inner call goes to the plain overload and
    // doesn't recurse. The cast gives null for a missing skill as well as for one of another
    // class, so callers need a single test.
    return dynamic_cast<T*>(FindSkill(static_cast<int>(type), aiIndex));
}

}  // namespace

// ---- Skills

void CPlayerObj::OnInterruptSkill(const GAMEPROTO_CS_INTERRUPT_SKILL_REQ& request) {
    Skill* const skill = FindSkillToEnd(request.m_nSkillType, request.m_nAIIndex);
    // No skill ended, no ack: a request for one that isn't running stays without an answer.
    if (!skill) return;
    skill->End();
    SendToClient(Pack(MSG_SC_INTERRUPT_SKILL_ACK, GAMEPROTO_SC_INTERRUPT_SKILL_ACK{.m_nSkillType = request.m_nSkillType,
                                                                                   .m_nAIIndex = request.m_nAIIndex,
                                                                                   .m_nValue = request.m_nValue}),
                 {});
}

void CPlayerObj::OnEndSkill(const GAMEPROTO_SC_ENDSKILL_REQ& request) {
    // Ends a skill under the same limits as OnInterruptSkill, but sends no ack from here.
    if (Skill* const skill = FindSkillToEnd(request.m_nSkill, request.m_nAIIndex)) skill->End();
}

void CPlayerObj::OnPassiveWeaknessDestroy(const GAMEPROTO_SC_PASSIVEWEAKNESS_DESTORY_REQ& request) {
    auto* const skill = FindSkill<ServerPassiveWeaknessSkill>(kSkillPassiveWeakness, request.m_nAIIndex);
    if (skill) skill->OnDestroyRequest();
}

void CPlayerObj::OnCatapultSocket(const GAMEPROTO_CS_CATAPULT_SOCKET& report) {
    // The type is fixed here and only the index comes from the report, so an index without an
    // active catapult skill is dropped.
    if (auto* const skill = FindSkill<ServerCatapultSkill>(kSkillCatapult, report.m_nAIIndex))
        skill->SetSockets(report);
}

void CPlayerObj::OnFragmenSocket(const GAMEPROTO_CS_FRAGMEN_SOCKET& report) {
    if (auto* const skill = FindSkill<ServerFragmenSkill>(kSkillFragmen, report.m_nAIIndex))
        skill->OnSocketReport(report);
}

void CPlayerObj::OnFragmenCatapultBoom(const GAMEPROTO_CS_FRAGMEN_CATAPULT_BOOM& report) {
    if (auto* const skill = FindSkill<ServerFragmenSkill>(kSkillFragmen, report.m_nAIIndex))
        skill->OnFragmentBoom(static_cast<std::uint32_t>(report.m_nFragment));
}

// ---- Bosses and what they break

void CPlayerObj::OnEventCatapultSocket(const GAMEPROTO_CS_GET_EVENT_SOCKET& report) {
    if (g_pAIServerObjectManager && IsAIGameType(GetGameType())) g_pAIServerObjectManager->SetClientParams(report);
}

void CPlayerObj::OnBossDive(const GAMEPROTO_SC_ZUMABOSS_DODIVE_REQ& request) {
    AIServerObject* const boss = g_pAIServerObjectManager ? g_pAIServerObjectManager->FindBossAIObject() : nullptr;
    // Both the behaviour state and the phase have to fit, so a report that comes before or after
    // the boss may dive is dropped.
    if (!boss || boss->m_eBehaviorState != kAIStateLineMoveY) return;
    if (boss->m_eSkillPhase != kLineMayDive) return;  // clients have been told to report it; it costs him health
    boss->OnZumaDiveRequest(request.m_nKind == 1 ? kLineDivesDeep : kLineDives);
}

void CPlayerObj::OnBossDestroyObject(const GAMEPROTO_SC_ZUMABOSS_DESTROYOBJECT_REQ& request) {
    bool isNear = false;
    ForEachMonster([&](AIServerObject& monster) {
        // One living monster with m_bBossHP within kReach of the object is enough. The |= keeps an
        // earlier hit when later monsters are too far away.
        isNear |= monster.m_bBossHP && monster.m_bAlive &&
                  g_pAIMapObjectRegistry->IsBossBreakableNear(request.m_nIndex, monster.GetPosition(), kReach);
    });
    if (!isNear) return;
    // Index 199 still goes to BreakBossBreakables, 200 to BreakHardBossBreakables.
    if (request.m_nIndex >= kFirstHardBossObject)
        g_pAIMapObjectRegistry->BreakHardBossBreakables(request.m_nIndex, true);
    else
        g_pAIMapObjectRegistry->BreakBossBreakables(request.m_nIndex);
}

/// The special monster is struck by those around it while it holds somebody: not more often than it can be.
void CPlayerObj::OnHoldPunchDamage(MessageReader message) {
    constexpr float kInterval = 0.2f;  // seconds
    AIServerObject* const monster =
        g_pAIServerObjectManager ? g_pAIServerObjectManager->FindSpecialAIObject() : nullptr;
    const HOBJECT attacker = message.ReadObject();
    // The striker must be this player himself. The order matters: monster is tested before
    // anything is read through it.
    if (!monster || attacker != m_hObject || !HasJustHeld(*monster) ||
        VectorDistance(GetPosition(), monster->GetPosition()) > kReach)
        return;
    const float now = g_pServer->GameTime();
    // exchange stores the present time and gives back the last one, so each accepted report adds
    // the time since the one before. With reports 0.08 s apart the sum goes 0.08, 0.16, 0.24: the
    // third strikes and sets it back to 0. Both fields are the monster's, so all players share one
    // limit.
    monster->m_fHoldElapsed += now - std::exchange(monster->m_fHoldLastTime, now);
    if (monster->m_fHoldElapsed <= kInterval) return;
    monster->m_fHoldElapsed = 0;
    // The amount is fixed here and not taken from the message.
    DamageStruct punch{.m_fDamageAmount = 500, .m_tWeaponType = 0};
    monster->ApplyDamage(attacker, punch);
}
