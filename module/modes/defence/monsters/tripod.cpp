/*
 * Runs the boss outside its skills: loading, entrance, phases, hits and death. OnSpawn lowers it
 * to its hidden place, UpdateEntrance waits and then lifts it, and only after that does OnUpdate
 * hand its frames to UpdateSkills. Each phase reloads the cool time and the rates that the choice
 * of a skill draws on. Clients follow by notices, and SyncToClient repeats the present state for
 * one who comes later.
 */
#include "modes/defence/monsters/tripod.h"

#include "ai/manager/object_manager.h"
#include "character/damage.h"
#include "modes/defence/monsters/common/boss_hunters.h"
#include "modes/defence/monsters/common/tree.h"
#include "protocol/message_class.h"
#include "protocol/object_messages.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/senders.h"
#include "world/level_object.h"

#include <string>

REGISTER_CLASS(TriPod);

namespace {

constexpr std::uint32_t kFirstSkillWait = 12000;  // ms

// The head of two layouts: SendPhase adds one bit (65 in all), a laser cut off by death adds two
// numbers (128 in all). The reader must take the same fields in the same order and width.
MessageWriter MakePhaseNotice(int index, int phase) {
    MessageWriter notice = Pack(MSG_SC_AI2MODE_SHIPYARD_CHANGE_CLIENTPHASE);
    notice.WriteBits(static_cast<std::uint32_t>(index), 32);
    notice.WriteBits(static_cast<std::uint32_t>(phase), 32);
    return notice;
}

/// Without a client: to everybody.
void SendPhase(int index, int phase, bool isDead, HCLIENT client = {}) {
    MessageWriter notice = MakePhaseNotice(index, phase);
    notice.WriteBits(isDead, 1);
    SendToClient(notice, client);
}

}  // namespace

/// It looks around, but nothing comes of that.
void TriPodController::BuildBehaviorTree() { MonsterTree(*this).Search(); }

std::unique_ptr<AIObjectController> TriPod::CreateController() { return std::make_unique<TriPodController>(this); }

void TriPod::LoadKindRecord() {
    // Turns script seconds into the milliseconds the fields hold: 3 in a script becomes 3000.
    constexpr float kSeconds = 1000;
    WithLife::LoadKindRecord();
    // Zeroed after the common record, which could otherwise leave it a speed.
    m_fMoveSpeed = 0;
    ReadScriptValues({{"TriPod_HP", &m_nHP, 300},
                      {"TriPod_LaserSkillDamage", &m_nLaserDamage, 20},
                      {"TriPod_LaserSkillDamageRange", &m_fLaserWidth, 7, 2 * kCentimetres},
                      {"TriPod_LaserSkillTime", &m_fLaserTime, 3, kSeconds},
                      {"TriPod_LaserSkillWaitTime", &m_fLaserWaitTime, 3, kSeconds},
                      {"TriPod_LaserSkillReadyTime", &m_fLaserReadyTime, 3, kSeconds},
                      {"TriPod_MissileSkillAimTime", &m_fAimTime, 5, kSeconds},
                      {"TriPod_MissileSkillAimSpeed", &m_fAimSpeed, 30},
                      {"TriPod_MissileSkillAimRange", &m_fLockRange, 500, kCentimetres},
                      {"TriPod_MissileSkillDamage", &m_nMissileDamage, 20},
                      {"TriPod_MissileSkillLockOnTime", &m_fLockTime, 5, kSeconds},
                      {"TriPod_MissileSkillBoomTime", &m_fBoomTime, 1, kSeconds},
                      {"TriPod_MissileSkillDamageRange", &m_fMissileRange, 1000, kCentimetres}});
    ApplyGradeScale();
}

// --- Its entrance

/// Its start point stands high above the place where it ends up.
void TriPod::OnSpawn(const LTVector& position, const LTRotation& rotation, int team) {
    // From a start height of 14500 it waits at 0, and the later rise of 10000 leaves it 4500 under
    // the start point.
    constexpr LTVector kDepth{0, -14500, 0};
    m_vPlace = position + kDepth;
    WithLife::OnSpawn(m_vPlace, rotation, team);
    m_CoolTimer.Start(kFirstSkillWait);
}

// Takes any point for ground as it is, so a caller that looks for a floor can't shift it from the
// heights set here.
LTVector TriPod::FindGroundPoint(const LTVector& point, bool, bool* found) {
    if (found) *found = true;
    return point;
}

void TriPod::PutAt(const LTVector& place) {
    g_pServer->SetPosition(m_hObject, place);
    // The last position and the grid cell have to follow the object, or they would still tell of
    // the place it has left.
    m_vLastPos = place;
    if (m_pOwnerManager) m_pOwnerManager->UpdateGridCell(this);
}

void TriPod::SendOpening(HCLIENT client) const {
    MessageWriter notice = Pack(MSG_SC_AI2MODE_SHIPYARD_BOSS_OPENING);
    notice.WriteBits(static_cast<std::uint32_t>(m_nAIIndex), 32);
    notice.WritePosition(m_vPlace);
    SendToClient(notice, client);
}

// The first call places it and sends the opening; later ones just watch the clock. Since the
// difference is unsigned, it also holds when the clock wraps: a start of 4294967000 and a now of
// 704 give 1000. At exactly 10000 ms it still waits.
void TriPod::UpdateEntrance() {
    constexpr std::uint32_t kRiseTime = 10000;
    constexpr LTVector kRise{0, 10000, 0};
    const std::uint32_t now = g_pServer->Milliseconds();
    if (m_eEntrance == Entrance::Hidden) {
        m_eEntrance = Entrance::Waiting;
        m_nEntranceStart = now;
        PutAt(m_vPlace);
        SendOpening({});
    } else if (now - m_nEntranceStart > kRiseTime) {
        m_eEntrance = Entrance::Risen;
        m_vPlace = m_vPlace + kRise;
        PutAt(m_vPlace);
        TellRule(Pack(kNoticeAttackBonus), {});
    }
}

void TriPod::OnUpdate(float seconds) {
    // Taken before the common update, which may end this life; the check after it keeps the
    // entrance and the skills from running on.
    const SameLife sameLife(*this);
    WithLife::OnUpdate(seconds);
    if (!sameLife || !m_bAlive) return;
    if (m_eEntrance == Entrance::Risen)
        UpdateSkills();
    else
        UpdateEntrance();
}

// --- Phases and hits

void TriPod::OnPhaseReset() {
    WithLife::OnPhaseReset();
    int second = 0, third = 0;  // percent of its health
    ReadScriptValues({{"AI2_TriPod_Phase_2", &second, 0}, {"AI2_TriPod_Phase_3", &third, 0}});
    SetHPTrigger(2, second);
    SetHPTrigger(3, third);
}

/// A skill that is under way stays as it is.
void TriPod::OnPhaseChanged(int previous, int current) {
    WithLife::OnPhaseChanged(previous, current);
    if (!m_bAlive) return;  // its health would begin all of them
    // Phase 2 reads names such as TriPod_LaserSkillRate_Phase2. What a script lacks falls back to
    // a cool time of 3 seconds and rates of 0.
    const std::string phase = "_Phase" + std::to_string(current);
    ReadScriptValues({{"TriPod_SkillCoolTime" + phase, &m_fSkillCoolTime, 3},
                      {"TriPod_LaserSkillRate" + phase, &m_fLaserRate, 0},
                      {"TriPod_MissileSkillRate" + phase, &m_fMissileRate, 0}});
    SendPhase(m_nAIIndex, current, false);
}

/// Who joins in the middle of the fight sees it as the others do.
void TriPod::SyncToClient(HCLIENT client) {
    WithLife::SyncToClient(client);
    if (!m_bAlive) return;
    // While it is still Hidden nothing is sent, since its first update sends the opening to
    // everybody.
    if (m_eEntrance == Entrance::Waiting) SendOpening(client);
    if (m_nPhase > 0) SendPhase(m_nAIIndex, m_nPhase, false, client);
    if (m_eSkill != kNoSkill) SendSkill(client);
}

bool TriPod::ApplyDamage(HOBJECT attacker, DamageStruct& hit) {
    // Has to come before the common handling, which works with the hit as it then stands.
    AddBossHunterBonus(attacker, hit, kAchieveShipyardBoss);
    return WithLife::ApplyDamage(attacker, hit);
}

/// The clients hear of it even if that has ended the match. A laser that burns goes out from where it is.
void TriPod::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    // All that the notices need is copied first, because after WithLife::OnDeath no member may be
    // relied on.
    const int index = m_nAIIndex, phase = m_nPhase, pattern = m_nLaserPattern;
    // Stages count from 1, so 0 can stand for "no laser under way".
    const int stage = m_eSkill == kLaser ? m_nStage : 0;
    const std::uint32_t stageTime = g_pServer->Milliseconds() - m_StageTimer.m_nStart;
    WithLife::OnDeath(killer, blow);
    SendPhase(index, phase, true);
    if (stage == 0) return;
    MessageWriter notice = MakePhaseNotice(index, stage);
    notice.WriteBits(static_cast<std::uint32_t>(pattern), 32);
    notice.WriteBits(stageTime, 32);
    SendToClient(notice, {});
}
