// A spot of light on the ground, which follows a player or runs along points of the level.

#include "ai/level/sl_node.h"
#include "ai/server_object.h"
#include "ai/skills/laser_tools.h"
#include "ai/skills/living_players.h"
#include "ai/skills/skill_routines.h"
#include "protocol/boss.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

// Both kinds of laser share these and announce them by number to the clients.
enum Phase : int { kIdle, kWindUp, kLocked, kMoves, kStands, kFades };

constexpr std::uint32_t kWindUpTime = 3000, kFadeTime = 4000;  // ms

/// How far it comes in that time.
float GetStep(std::uint32_t milliseconds, float speed) { return static_cast<float>(milliseconds) * speed * 0.01f; }

/// At a distance that isn't above its speed it is there at once.
void MoveSpot(LTVector& spot, const LTVector& goal, std::uint32_t milliseconds, float speed) {
    const LTVector way = WayOverGround(spot, goal);
    const float distance = VectorLength(way);
    // The speed is the way covered in 100 ms: at 50, a frame of 20 ms moves the spot by 10. From
    // 50 on it jumps to the goal, however short the frame was. The jump gives exactly the goal's
    // coordinates, which AdvanceNode compares for equality, and it keeps a way of no length out of
    // Normalized.
    if (speed >= distance)
        spot = goal;
    else
        spot += Normalized(way) * std::min(GetStep(milliseconds, speed), distance);
}

// ---- After a player

class ServerEyeLaserSkill : public LaserSkill<ServerEyeLaserSkillInfo> {
public:
    using LaserSkill::LaserSkill;

    bool Start(bool announce) override;
    void Update() override;

private:
    void Enter(Phase phase);
    void SendAimPoint() const;
    void Follow(const LTVector& target);

    Phase m_ePhase = kIdle;
    std::uint32_t m_nPhaseStart = 0;  ///< clock, like the next two
    std::uint32_t m_nLastNotice = 0;
    std::uint32_t m_nLastMove = 0;
    HOBJECT m_hTarget;
    LTVector m_vAim;
};

bool ServerEyeLaserSkill::Start(bool /*announce*/) {
    if (!ServerSkill::Start(true)) return false;
    m_ePhase = kWindUp;
    m_nPhaseStart = m_nLastNotice = g_pServer->Milliseconds();
    constexpr int kMostDamage = 1;
    // Asks the owner's own records first and draws a living player only if they yield nobody.
    const CCharacter* target = m_pOwner->PickPlayerInfo(kMostDamage);
    if (!target) target = LivingPlayers().Draw();
    if (!target) {
        End();
        return false;
    }
    m_hTarget = target->m_hObject;
    return true;
}

void ServerEyeLaserSkill::Enter(Phase phase) {
    m_ePhase = phase;
    m_nPhaseStart = g_pServer->Milliseconds();
    AnnouncePhase(m_pOwner, m_nType, phase);
}

void ServerEyeLaserSkill::SendAimPoint() const {
    GAMEPROTO_SC_EYELASER_TARGETING notice{.m_vTarget = m_vAim, .m_nAIIndex = m_pOwner->GetAIIndex()};
    SendToClient(Pack(MSG_SC_EYELASER_TARGETING, notice), {});
}

void ServerEyeLaserSkill::Update() {
    if (!m_bActive || !m_pOwner->m_bAlive) return;
    LTVector target;
    // Asked in each phase, even where the position isn't used, so the skill ends as soon as the
    // target is gone. kIdle is announced first, to let the clients put the light out.
    if (!g_pServer->GetPosition(m_hTarget, target)) {  // he has left
        Enter(kIdle);
        End();
        return;
    }
    const auto isOver = [this](std::int64_t span) { return HasPassed(m_nPhaseStart, span); };
    switch (m_ePhase) {
        case kWindUp:
            if (!isOver(kWindUpTime)) break;
            // The light first appears where the player stands at the end of the wind-up, and stays
            // there while locked.
            m_vAim = target;
            Enter(kLocked);
            SendAimPoint();
            break;
        case kLocked:
            if (!isOver(m_Info.m_nHoldTime)) break;
            Enter(kMoves);
            // Otherwise the first step would cover the time in which the spot stood still.
            m_nLastMove = m_nPhaseStart;
            break;
        case kMoves:
            if (isOver(m_Info.m_nTrackingTime)) Enter(kStands);
            break;
        case kStands:
            // The same hold time serves twice, before the chase and after it.
            if (isOver(m_Info.m_nHoldTime)) Enter(kFades);
            break;
        case kFades:
            if (!isOver(kFadeTime)) break;
            Enter(kIdle);
            End();
            return;
        case kIdle: return;
    }
    // Outside the switch, so the update that enters kMoves already takes a step.
    if (m_ePhase == kMoves) Follow(target);
}

void ServerEyeLaserSkill::Follow(const LTVector& target) {
    constexpr std::uint32_t kNoticeInterval = 100;
    const std::uint32_t now = g_pServer->Milliseconds();
    // Moves in each update, while the clients hear of it at most about every 100 ms.
    MoveSpot(m_vAim, target, now - m_nLastMove, m_Info.m_fAimSpeed);
    m_nLastMove = now;
    // The last notice dates from Start, so the first step of the chase is reported at once.
    if (!HasPassed(m_nLastNotice, kNoticeInterval)) return;
    m_nLastNotice = now;
    SendAimPoint();
}

// ---- Along points of the level

class EyeSweepSkill : public LaserSkill<EyeSweepSkillInfo> {
public:
    using LaserSkill::LaserSkill;

    bool Start(bool announce) override;
    void Update() override;

protected:
    void SetPhase(Phase phase);
    bool Finish();  ///< the way is over
    // False when the node has no position, which ends the way or refuses the start.
    bool FindNode(int index, LTVector& place) const;

    int m_nNode = -1;  ///< where the present way began
    LTVector m_vSpot;
    LTVector m_vGoal;
    std::uint32_t m_nLastMove = 0;

private:
    virtual unsigned GetNodeType() const = 0;
    /// At the goal it takes the next one. True: it doesn't move in this frame.
    virtual bool AdvanceNode() = 0;
    // Must set m_nLastMove itself, as Update measures the next step from it.
    virtual void Move(std::uint32_t milliseconds) = 0;

    void SendTargetingNode() const;

    Phase m_ePhase = kIdle;
    std::uint32_t m_nPhaseStart = 0;
};

bool EyeSweepSkill::FindNode(int index, LTVector& place) const {
    return g_pServer->GetPosition(FindSkillNode(index, GetNodeType()), place);
}

bool EyeSweepSkill::Start(bool /*announce*/) {
    if (!ServerSkill::Start(true)) return false;
    // Set directly, without SetPhase, so the wind-up itself isn't announced.
    m_ePhase = kWindUp;
    m_nPhaseStart = g_pServer->Milliseconds();
    m_nLastMove = 0;
    m_nNode = m_Info.m_nFirstNode;
    // At least one whole way must exist. Without a speed the spot would never reach its goal, and
    // the skill would stay in kMoves.
    if (m_Info.m_nLastNode > m_nNode && m_Info.m_fSweepSpeed > 0 && FindNode(m_nNode, m_vSpot) &&
        FindNode(m_nNode + 1, m_vGoal))
        return true;
    End();
    return false;
}

void EyeSweepSkill::SetPhase(Phase phase) {
    // The clock restarts even when the phase stays the same; only a change is announced.
    m_nPhaseStart = g_pServer->Milliseconds();
    if (phase == m_ePhase) return;
    m_ePhase = phase;
    AnnouncePhase(m_pOwner, m_nType, phase);
}

// Returns true so that AdvanceNode can pass it on: the spot doesn't move any more.
bool EyeSweepSkill::Finish() {
    SetPhase(kStands);
    return true;
}

// Sent once. With the nodes, the start time and the speed the clients can run the light by
// themselves, so no points follow as they do in the chase.
void EyeSweepSkill::SendTargetingNode() const {
    GAMEPROTO_SC_EYELASER_TARGETING_NODE notice{.m_nAIIndex = m_pOwner->GetAIIndex(),
                                                .m_nSkillType = static_cast<std::int32_t>(m_nType),
                                                .m_nFirstNode = static_cast<std::uint16_t>(m_Info.m_nFirstNode),
                                                .m_nLastNode = static_cast<std::uint16_t>(m_Info.m_nLastNode),
                                                .m_nStartTime = m_nLastMove,
                                                .m_fSpeed = m_Info.m_fSweepSpeed};
    SendToClient(Pack(MSG_SC_EYELASER_TARGETING_NODE, notice), {});
}

void EyeSweepSkill::Update() {
    constexpr std::uint32_t kLockTime = 50, kStandTime = 300;  // ms
    if (!m_bActive || !m_pOwner->m_bAlive) return;
    const auto isOver = [this](std::uint32_t span) { return HasPassed(m_nPhaseStart, span); };
    switch (m_ePhase) {
        case kWindUp:
            if (!isOver(kWindUpTime)) break;
            SetPhase(kLocked);
            // Must precede the message, which carries it as the start time. The 50 ms of the lock
            // thus count as movement: the first step makes up for them, and the server keeps to
            // the time it has sent.
            m_nLastMove = m_nPhaseStart;
            SendTargetingNode();
            break;
        case kLocked:
            if (isOver(kLockTime)) SetPhase(kMoves);
            break;
        case kMoves: break;
        case kStands:
            if (isOver(kStandTime)) SetPhase(kFades);
            break;
        case kFades:
            if (!isOver(kFadeTime)) break;
            SetPhase(kIdle);
            End();
            return;
        case kIdle: return;
    }
    // AdvanceNode comes first, since the spot may have reached its goal in the last frame.
    if (m_ePhase == kMoves && !AdvanceNode()) Move(g_pServer->Milliseconds() - m_nLastMove);
}

/// From each one to the next.
class ServerEyeLaserCircleSkill : public EyeSweepSkill {
public:
    using EyeSweepSkill::EyeSweepSkill;

    bool SetInfo(const SkillInfo& info) override {
        // Both sweeps share one base of settings; the cast refuses those of the other one before
        // anything is taken over.
        return dynamic_cast<const ServerEyeLaserCircleSkillInfo*>(&info) && EyeSweepSkill::SetInfo(info);
    }
    // Goes straight to ServerSkill, past the classes between.
    bool End() override { return ServerSkill::End(); }

private:
    unsigned GetNodeType() const override { return kSLNodeBreathStrip; }
    bool AdvanceNode() override;
    void Move(std::uint32_t milliseconds) override;
};

// With nodes 5 to 7 the spot starts at 5 with goal 6. At 6 it first finds 6 again, a way of no
// length, and m_nNode becomes 6; the next call sets goal 7 and m_nNode 7. On reaching 7 the way is
// over.
bool ServerEyeLaserCircleSkill::AdvanceNode() {
    if (m_vSpot != m_vGoal) return false;
    if (m_nNode >= m_Info.m_nLastNode || !FindNode(m_nNode + 1, m_vGoal)) return Finish();
    ++m_nNode;
    return false;
}

void ServerEyeLaserCircleSkill::Move(std::uint32_t milliseconds) {
    // What is left of a step goes into the next way, so corners cost no time. With a speed of 10,
    // 200 ms make 20: 8 to the goal and 12 beyond it.
    for (float rest = GetStep(milliseconds, m_Info.m_fSweepSpeed); rest > 0;) {
        const LTVector way = WayOverGround(m_vSpot, m_vGoal);
        const float distance = VectorLength(way);
        // A way of no length fails this test, so nothing is divided by zero.
        if (rest < distance) {
            m_vSpot += way * (rest / distance);
            break;
        }
        rest -= distance;
        m_vSpot = m_vGoal;
        if (AdvanceNode()) break;
    }
    m_nLastMove = g_pServer->Milliseconds();
}

/// From the first to the second, then from the third to the fourth, and so on.
class ServerEyeLaserLineSkill : public EyeSweepSkill {
public:
    using EyeSweepSkill::EyeSweepSkill;

    bool SetInfo(const SkillInfo& info) override {
        return dynamic_cast<const ServerEyeLaserLineSkillInfo*>(&info) && EyeSweepSkill::SetInfo(info);
    }

private:
    unsigned GetNodeType() const override { return kSLNodeBreathLine; }
    bool AdvanceNode() override;
    void Move(std::uint32_t milliseconds) override {
        // Unlike the circle, it stops at the goal and drops the rest of the step.
        MoveSpot(m_vSpot, m_vGoal, milliseconds, m_Info.m_fSweepSpeed);
        m_nLastMove = g_pServer->Milliseconds();
    }
};

bool ServerEyeLaserLineSkill::AdvanceNode() {
    if (m_vSpot != m_vGoal) return false;
    // With nodes 0 to 3 the spot runs from 0 to 1, jumps to 2 and runs to 3. There 2 + 1 reaches
    // the last node, and it finishes.
    if (m_nNode + 1 >= m_Info.m_nLastNode || !FindNode(m_nNode + 2, m_vSpot) || !FindNode(m_nNode + 3, m_vGoal))
        return Finish();
    m_nNode += 2;
    // The spot shows at its new beginning for one frame. m_nLastMove stays as it was, so the next
    // step covers this frame, too.
    return true;
}

// Only the finished kinds are registered; EyeSweepSkill has pure virtual methods and can't be
// created.
const SkillRegistration<ServerEyeLaserSkill> kEyeLaser{kSkillEyeLaser};
const SkillRegistration<ServerEyeLaserCircleSkill> kCircle{kSkillEyeLaserCircle};
const SkillRegistration<ServerEyeLaserLineSkill> kLine{kSkillEyeLaserLine};

}  // namespace
