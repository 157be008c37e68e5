// What the TriPod does to players: its laser and its missiles.
#include "ai/level/sl_node.h"
#include "ai/skills/living_players.h"
#include "ai/skills/skill_routines.h"
#include "ai/unarmed_hits.h"
#include "character/damage.h"
#include "modes/defence/monsters/common/skill_messages.h"
#include "modes/defence/monsters/tripod.h"
#include "protocol/message_class.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/numbers.h"
#include "shell/random.h"

#include <algorithm>
#include <cmath>
#include <span>

namespace {

// Nodes 40 to 45. The laser takes them in pairs, 40 and 41, 42 and 43, or 44 and 45; a missile's
// aim starts at any one.
constexpr int kFirstNode = 40, kNodes = 6;

// If tunedTime is set, it wins over time. As a pointer to a member it lets a constant table refer
// to script values, which are read from the TriPod when the stage begins.
struct Stage {
    float time = 0;  ///< ms
    float TriPodLife::*tunedTime = nullptr;
    int notice = 0;  ///< what clients hear when it begins; 0: nothing
};

// Positions in the tables below, counted from 1 like m_nStage, and also the notices of those
// stages. Whoever moves an entry has to change these as well.
constexpr int kSweep = 3, kAim = 2, kLocked = 3, kExplosion = 5;

// With 3 seconds in each script value a laser lasts 3000 + 500 + 3000 + 3000 = 9500 ms.
constexpr Stage kLaserStages[] = {
    {.tunedTime = &TriPodLife::m_fLaserReadyTime},
    {.time = 500, .notice = 2},
    {.tunedTime = &TriPodLife::m_fLaserTime, .notice = kSweep},
    {.tunedTime = &TriPodLife::m_fLaserWaitTime},
};
// The empty last entry is a sixth stage without time or notice; the end notice follows it.
constexpr Stage kMissileStages[] = {
    {.time = 100},
    {.tunedTime = &TriPodLife::m_fAimTime, .notice = kAim},
    {.tunedTime = &TriPodLife::m_fLockTime, .notice = kLocked},
    {.tunedTime = &TriPodLife::m_fBoomTime, .notice = 4},
    {.time = 1000, .notice = kExplosion},
    {},
};

struct Plan {
    std::span<const Stage> stages;
    int endNotice;
};

// Whatever isn't the laser gets the missiles' plan, even kNoSkill, so it is asked only while a
// skill is on.
Plan GetPlan(TriPodLife::Skill skill) {
    return skill == TriPodLife::kLaser ? Plan{kLaserStages, 5} : Plan{kMissileStages, 6};
}

void StartTimer(TimeController& timer, float milliseconds) {
    // A fresh timer drops what the last run left, such as m_bDone, which would end the new stage
    // at once.
    timer = {};
    timer.Start(ToSpan(TruncateToInt32(milliseconds)));
}

void SendWarning(int skill, int speed) {
    MessageWriter notice = Pack(MSG_SC_AI2MODE_ACTIVE_AI_SKILL_WARNING);
    notice.WriteBits(static_cast<std::uint32_t>(skill), 32);
    notice.WriteBits(static_cast<std::uint32_t>(speed), 32);
    SendToClient(notice, {});
}

// Leaves the position alone when there is no such node.
bool FindNode(int index, LTVector& position) {
    const SLNode* const node = GetSLNodeObject(index);
    if (node) position = node->GetPosition();
    return node != nullptr;
}

}  // namespace

// --- The course of a skill

void TriPod::UpdateSkills() {
    const std::uint32_t now = g_pServer->Milliseconds();
    if (m_eSkill == kNoSkill) {
        m_CoolTimer.Update(now);
        if (m_CoolTimer.m_bDone) ChooseSkill();
        return;
    }
    // Burning players may end this life, and then the stage must not go on.
    const SameLife sameLife(*this);
    m_StageTimer.Update(now);
    if (m_eSkill == kLaser) UpdateLaser();
    // In the frame in which the time runs out the aims rest, and NextStage locks them. UpdateAims
    // may also enter the locked stage itself; the check below then sees the new stage's timer.
    if (m_eSkill == kMissiles && m_nStage == kAim && !m_StageTimer.m_bDone) UpdateAims();
    if (sameLife && m_StageTimer.m_bDone) NextStage();
}

/// One that can't begin is tried again in the next frame.
void TriPod::ChooseSkill() {
    // One draw serves both skills. With rates of 60 and 30, a draw of 45 means the laser, 75 the
    // missiles and 95 neither. A laser that can't begin doesn't give way to missiles in the same
    // draw.
    const double draw = GetRandomClosed() * 100;
    if (m_fLaserRate >= draw && PrepareLaser())
        m_eSkill = kLaser;
    else if (m_fLaserRate < draw && m_fLaserRate + m_fMissileRate >= draw && PrepareMissiles())
        m_eSkill = kMissiles;
    if (m_eSkill == kNoSkill) return;
    m_nStage = 0;
    NextStage();
}

// The time is handed in instead of read from the table, because UpdateAims locks with a time of
// its own. The skill must be set already, as it picks the plan.
void TriPod::EnterStage(int stage, float milliseconds) {
    m_nStage = stage;
    StartTimer(m_StageTimer, milliseconds);
    if (const int notice = GetPlan(m_eSkill).stages[static_cast<std::size_t>(stage - 1)].notice)
        monster_skills::Send(MSG_SC_AI2MODE_SHIPYARD_SKILLINFO, *this, m_eSkill, notice);
}

void TriPod::NextStage() {
    const Plan plan = GetPlan(m_eSkill);
    // Counted from 1, the present stage is also the index of the next entry: at stage 2, entry 2
    // is the third stage.
    const auto next = static_cast<std::size_t>(m_nStage);
    if (next < plan.stages.size()) {
        const Stage& stage = plan.stages[next];
        EnterStage(m_nStage + 1, stage.tunedTime ? this->*stage.tunedTime : stage.time);
        // Aims count their first step from here, not from some earlier skill.
        m_nLastAim = g_pServer->Milliseconds();
        // Stands last, as the explosion's damage may end this life and no member is touched after
        // it.
        if (m_eSkill == kMissiles && m_nStage == kExplosion) ExplodeMissiles();
        return;
    }
    monster_skills::Send(MSG_SC_AI2MODE_SHIPYARD_SKILLINFO, *this, m_eSkill, plan.endNotice);
    m_eSkill = kNoSkill;
    m_nLaserPattern = -1;
    // The cool time is kept in seconds, unlike the stage times: 3 becomes 3000 ms.
    StartTimer(m_CoolTimer, m_fSkillCoolTime * 1000);
}

// Repeats the start of the skill and then the notice of the present stage, if it has one. Call it
// only while a skill is on, since the stage before the first has no entry.
void TriPod::SendSkill(HCLIENT client) const {
    if (m_eSkill == kLaser) {
        monster_skills::SendTo(client, MSG_SC_AI2MODE_ACTIVE_AI_SKILL, *this, kLaser, m_nLaserPattern,
                               TruncateToInt32(m_fLaserTime));
    } else {
        monster_skills::SendTo(client, MSG_SC_AI2MODE_ACTIVE_AI_SKILL, *this, kMissiles, TruncateToInt32(m_fAimSpeed));
        SendAims({}, {}, client);
    }
    if (const int notice = GetPlan(m_eSkill).stages[static_cast<std::size_t>(m_nStage - 1)].notice)
        monster_skills::SendTo(client, MSG_SC_AI2MODE_SHIPYARD_SKILLINFO, *this, m_eSkill, notice);
}

// --- Laser

bool TriPod::PrepareLaser() {
    constexpr int kPatterns = 3;
    const int pattern = GetRandomUpTo(100) % kPatterns;
    const int node = kFirstNode + 2 * pattern;
    // Both nodes must be found before anything is sent, so clients don't hear of a laser that
    // doesn't begin.
    if (!FindNode(node, m_vLaserStart) || !FindNode(node + 1, m_vLaserEnd)) return false;
    m_nLaserPattern = pattern;
    m_vLaser = m_vLaserStart;
    // Gives every player the harmless first touch again.
    m_LaserTouch = {};
    SendSkillStart(*this, kLaser, pattern, TruncateToInt32(m_fLaserTime));
    SendWarning(0, TruncateToInt32(m_fAimSpeed));
    return true;
}

void TriPod::UpdateLaser() {
    if (m_nStage == kSweep) {
        // The last frame counts as a full 1, so the wall comes to rest exactly on its end node. A
        // share of 0.25 on a way of 800 puts it at 200.
        const float share = m_StageTimer.m_bDone ? 1 : m_StageTimer.m_fValue;
        m_vLaser = m_vLaserStart + (m_vLaserEnd - m_vLaserStart) * share;
    }
    // The stage after the sweep burns too, with the wall at rest.
    if (m_nStage >= kSweep) BurnPlayers();
}

/// The wall has no ends: it also burns who stands behind the nodes.
void TriPod::BurnPlayers() {
    constexpr std::uint32_t kPause = 1000;
    const LTVector way = Normalized(WayOverGround(m_vLaserStart, m_vLaser));
    // Before the wall has left its start there is no direction to measure against.
    if (way == LTVector{}) return;
    // At right angles to the way and flat, so height doesn't count. For a way along x, the
    // distance is how far a player is off in z.
    const LTVector side{way.z, 0, -way.x};
    const std::uint32_t now = g_pServer->Milliseconds();
    const SameLife sameLife(*this);
    const LivingPlayers players;
    for (const CCharacter* const player : players.Get()) {
        LTVector position;
        if (!g_pServer->GetPosition(player->m_hObject, position)) continue;
        if (std::abs(DotProduct3(position - m_vLaserStart, side)) >= m_fLaserWidth) continue;
        // The slot has to lie within the array's five; at() throws for one outside instead of
        // writing elsewhere.
        std::uint32_t& touch = m_LaserTouch.at(static_cast<std::size_t>(player->tCharacterIndex - kFirstAIModeSlot));
        if (touch != 0 && now - touch <= kPause) continue;
        // The first touch only notes the time. Touches at 5000, 5500 and 6001 ms are noted, passed
        // over and burned, as 1001 is more than the pause.
        const bool isFirst = touch == 0;
        touch = now;
        if (isFirst) continue;
        DamageStruct{.m_fDamageAmount = static_cast<float>(m_nLaserDamage), .m_tWeaponType = kFollowUpWeapon}.Send(
            m_hObject, player->m_hObject, true);
        // The damage just sent may have ended this life, and the next round would read its
        // members.
        if (!sameLife) return;
    }
}

// --- Missiles

bool TriPod::PrepareMissiles() {
    LivingPlayers players;
    if (players.IsEmpty()) return false;
    for (Missile& missile : m_Missiles) {
        const CCharacter* const target = players.Draw();
        missile.m_hTarget = target ? target->m_hObject : HOBJECT{};
    }
    // Each aim draws for itself, so both may start at the same node. This is the last step that
    // can fail, and the first message comes after it.
    for (Missile& missile : m_Missiles)
        if (!FindNode(kFirstNode + Rand() % kNodes, missile.m_vAim)) return false;
    const int speed = TruncateToInt32(m_fAimSpeed);
    SendSkillStart(*this, kMissiles, speed);
    SendAims({}, {});
    SendWarning(1, speed);
    return true;
}

void TriPod::SendAims(const LTVector& first, const LTVector& second, HCLIENT client) const {
    monster_skills::SendTo(client, MSG_SC_AI2MODE_SHIPYARD_SKILL_MISSILEINFO, *this, m_Missiles[0].m_vAim, first,
                           m_Missiles[1].m_vAim, second);
}

/// As soon as one has reached its target, both are there.
void TriPod::UpdateAims() {
    constexpr float kQuickLock = 2000;  // ms
    const std::uint32_t now = g_pServer->Milliseconds();
    // At 30 cm a second, a frame of 50 ms gives 1.5 cm.
    const float step = m_fAimSpeed * static_cast<float>(now - m_nLastAim) / 1000;
    m_nLastAim = now;

    // Two passes, because the first has to look at both aims before the second knows whether to
    // step or to jump onto the targets.
    std::array<LTVector, 2> targets, directions;
    bool isThere = false;
    for (std::size_t i = 0; i < m_Missiles.size(); ++i) {
        const Missile& missile = m_Missiles[i];
        if (!missile.m_hTarget || !g_pServer->GetPosition(missile.m_hTarget, targets[i])) targets[i] = missile.m_vAim;
        const LTVector way = WayOverGround(missile.m_vAim, targets[i]);
        directions[i] = Normalized(way);
        isThere |= VectorLength(way) < step;
    }
    // Aims that jump take x and z from their targets but keep to this height, not the players'.
    const float height = m_Missiles[0].m_vAim.y;
    bool locks = false;
    for (std::size_t i = 0; i < m_Missiles.size(); ++i) {
        LTVector& aim = m_Missiles[i].m_vAim;
        aim = isThere ? LTVector{targets[i].x, height, targets[i].z} : aim + directions[i] * step;
        locks |= HorizontalDistance(aim, targets[i]) < m_fLockRange;
    }
    // Goes out before the lock, so that clients have the final aims when the stage changes.
    SendAims(directions[0], directions[1]);
    if (locks) EnterStage(kLocked, kQuickLock);
}

/// Nobody is hurt twice.
void TriPod::ExplodeMissiles() {
    const SameLife sameLife(*this);
    const LivingPlayers players;
    for (const CCharacter* const player : players.Get()) {
        LTVector position;
        // The life is asked first: once a hit has ended it, the remaining players are passed over
        // without a look at m_Missiles.
        if (!sameLife || !g_pServer->GetPosition(player->m_hObject, position)) continue;
        // Being near either aim is enough, and it leads to one Send: with a range of 1000, a
        // player 900 from both is hurt once. Height counts in this distance.
        if (std::ranges::none_of(m_Missiles, [&](const Missile& missile) {
                return VectorDistance(position, missile.m_vAim) < m_fMissileRange;
            }))
            continue;
        DamageStruct{.m_fDamageAmount = static_cast<float>(m_nMissileDamage), .m_tWeaponType = kFollowUpWeapon}.Send(
            {}, player->m_hObject, true);
    }
}
