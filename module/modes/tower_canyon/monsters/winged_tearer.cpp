// It comes flying along the level's fly nodes, from the one that has the number of its respawn point, and goes on by
// foot where they end. It also fights in the air.

#include "ai/level/map_tables.h"
#include "modes/defence/tree_leaves.h"
#include "modes/tower_canyon/controller.h"
#include "modes/tower_canyon/monsters/common/corpse_fall.h"
#include "modes/tower_canyon/monsters/common/tree.h"
#include "modes/tower_canyon/server_object.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/utils.h"

namespace {

struct WingedTearerLife {
    CorpseFall m_CorpseFall;
};

class WingedTearerController : public AI3ObjectController {
public:
    using AI3ObjectController::AI3ObjectController;
    void BuildBehaviorTree() override {
        FightTree tree(*this);
        PriorityNode& hunt = tree.While({});
        hunt.Add<AgroTargetFinder>();
        hunt.Add<BoolCondition>([this] { return m_pOwnerEx->m_bSpawnMoveStarted; });
        hunt.Add<AI2MoveTowardTarget>();
        tree.AttackInReach();
    }
};

}  // namespace

class WingedTearer : public WithLife<AI3ServerObject, WingedTearerLife> {
public:
    WingedTearer() { m_strTypeName = "WingedTearer"; }
    std::unique_ptr<AIObjectController> CreateController() override {
        return std::make_unique<WingedTearerController>(this);
    }
    void OnSpawn(const LTVector& position, const LTRotation& rotation, int value) override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
    void Update() override;
};
REGISTER_CLASS(WingedTearer);

/// Where no way begins, it walks from the start.
void WingedTearer::OnSpawn(const LTVector& position, const LTRotation& rotation, int value) {
    constexpr int kSegmentTime = 2400;  // ms
    WithLife::OnSpawn(position, rotation, value);
    if (!g_pAIFlyNodeManager || !g_pAIFlyNodeManager->Find(value)) return;
    m_eSpecialMove = kSpecialMoveFlyNodes;
    m_nNextCurveNodeId = value;
    m_nFlySegmentTime = kSegmentTime;
}

/// Away from the way that it has flown.
void WingedTearer::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    constexpr float kWay = 1000, kRestHeight = 140;
    const SameLife sameLife(*this);
    const bool flies = m_eSpecialMove != kSpecialMoveNone;
    WithLife::OnDeath(killer, blow);
    if (!sameLife || !flies) return;
    const LTVector position = GetPosition();
    LTVector away = position - m_vCurveP1;
    away.y = 0;
    LTVector ground = position + Normalized(away) * kWay;
    ground.y = GetShellMapOffset().y + kRestHeight;
    m_CorpseFall.Begin(*this, ground);
}

void WingedTearer::Update() {
    const SameLife sameLife(*this);
    WithLife::Update();
    if (sameLife) m_CorpseFall.Update(*this);
}
