/*
 * Runs the penguin of the bonus round along ways of level nodes and decides whose hits count.
 * After a short delay its controller draws a pattern, turns its nodes into points on the ground
 * and moves from point to point, then draws another. StopRunning ends this through a flag that the
 * controller asks in every update. Damage passes through ApplyDamage, which tells clients of a
 * monster's hit before the base class deals with it.
 */
#include "modes/tower_canyon/monsters/penguin.h"

#include "ai/level/sl_node.h"
#include "character/damage.h"
#include "modes/tower_canyon/controller.h"
#include "modes/tower_canyon/tower/bonus_patterns.h"
#include "protocol/message_class.h"
#include "protocol/object_messages.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/math.h"
#include "shell/numbers.h"
#include "shell/object_list.h"
#include "shell/random.h"
#include "shell/senders.h"
#include "shell/utils.h"
#include "world/level_object.h"

#include <utility>

REGISTER_CLASS(Penguin);

namespace {

struct PenguinRun {
    std::vector<LTVector> m_Way;
    // Already counts past the point it is heading for, since MoveToNext advances it when it sets
    // out.
    std::size_t m_nNext = 0;  ///< point of the way
    // No draw equals -1, so the first choice is free.
    int m_nPattern = -1;
    float m_fStartTime = 0;  ///< seconds
    bool m_bStopped = false;
    bool m_bLost = false;  ///< the log has named a way without points
};

class PenguinController : public WithLife<AI3ObjectController, PenguinRun> {
public:
    using WithLife::WithLife;

    void BuildBehaviorTree() override {}

    void Update() override {
        constexpr float kStartDelay = 0.1f, kArrival = 130;
        // The base update may end this life of the penguin, and then nothing more is done for it
        // here.
        const SameLife sameLife(*m_pOwner);
        WithLife::Update();
        if (!sameLife || m_bStopped || !m_pOwner->m_bAlive) return;
        // The time stops growing once the delay is over, so this branch only serves the start.
        if (m_fStartTime < kStartDelay) {
            m_fStartTime += GetFrameTime();
            if (m_fStartTime >= kStartDelay) ChooseWay();
        } else if (m_nNext >= m_Way.size()) {
            ChooseWay();
        } else if (VectorDistance(m_vLastMovePoint, m_pOwner->GetPosition()) >= kArrival) {
            // Still 130 cm or more away: it is sent to the same point again.
            MoveToward(m_vLastMovePoint, true);
        } else {
            MoveToNext();
        }
    }

private:
    /// Another one than the last, if there is any.
    void ChooseWay() {
        const int count = GetBonusRoundPatternCount();
        if (count <= 0) return NameLostWay();
        const int draw = Rand() % count;
        // A repeated draw moves on by one and wraps around: of 4 patterns, 2 after 2 becomes 3,
        // and 3 after 3 becomes 0. A single pattern is simply run again.
        m_nPattern = draw == m_nPattern ? (draw + 1) % count : draw;
        m_nNext = 0;
        m_Way.clear();
        // Patterns are asked for by numbers from 1, while m_nPattern counts from 0.
        if (const std::vector<int>* const nodes = GetBonusRoundPattern(m_nPattern + 1))
            for (const int node : *nodes) {
                LTVector point;
                // Nodes that the level lacks are left out, and the way leads past them.
                if (g_pServer->GetPosition(FindSLNodeHandle(static_cast<std::int16_t>(node), kSLNodeTwister), point))
                    m_Way.push_back(FindGroundBelow(point));
            }
        if (m_Way.empty()) return NameLostWay();
        MoveToNext();
    }
    void NameLostWay() {
        if (!std::exchange(m_bLost, true))
            PrintLog(PrintLevel::Error, "The penguin's way %d has no nodes in this level", m_nPattern + 1);
    }
    void MoveToNext() { MoveToward(m_Way[m_nNext++], true); }
};

/// Clients see how much it had left before the hit.
void SendHit(const Penguin& penguin, const AIServerObjectBase& attacker, float amount) {
    // Five values of 32 bits each follow, and their order is part of the message. The amount loses
    // its fraction.
    MessageWriter notice = Pack(MSG_SC_AI3_PENGUIN_RECV_DAMAGE);
    for (const int value :
         {penguin.m_nAIIndex, attacker.m_nAIIndex, TruncateToInt32(amount), penguin.m_nHealth, penguin.m_nMaxHealth})
        notice.WriteBits(static_cast<std::uint32_t>(value), 32);
    SendToClient(notice, {});
}

}  // namespace

Penguin::Penguin() {
    m_strTypeName = "Penguin";
    m_vCenterOffset = {0, -50, 0};
    m_fUsualStuckLifeTime = 0;  // a level doesn't wait for its death
}

std::unique_ptr<AIObjectController> Penguin::CreateController() { return std::make_unique<PenguinController>(this); }

void Penguin::OnSpawn(const LTVector& position, const LTRotation& rotation, int value) {
    WithLife::OnSpawn(position, rotation, value);
    m_bNoKillAll = true;
    TellRule(Pack(PenguinNotice{.m_nAIIndex = m_nAIIndex}), m_hObject);
}

/// Only monsters hurt it.
bool Penguin::ApplyDamage(HOBJECT attacker, DamageStruct& hit) {
    // Written this way round, it also turns away an amount that is not a number.
    if (!(hit.m_fDamageAmount > 0)) return false;
    const auto* const monster = FindObject<AIServerObjectBase>(attacker);
    // While it isn't killable, the attacker must be a living monster. Once it is killable, damage
    // from others passes too, but without a notice to clients.
    if (!m_bKillable && !(monster && monster->m_bAlive)) return false;
    // Must come before the base call, so that the health sent is that from before the hit.
    if (monster) SendHit(*this, *monster, hit.m_fDamageAmount);
    return WithLife::ApplyDamage(attacker, hit);
}

void Penguin::StopRunning() {
    ClearPath();
    // Clearing the path alone would not hold it, for the next update would send it on again.
    if (auto* const controller = dynamic_cast<PenguinController*>(GetAI3Controller())) controller->m_bStopped = true;
}
