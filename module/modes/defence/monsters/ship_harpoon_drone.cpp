/*
 * Lets the drone run only some time after its landing. UpdateWallJump starts a short wait when the
 * ship jump is over; while it runs, OnUpdate stops the drone and IsReady keeps the path branch of
 * the tree closed. Death goes through a blast built from script values before the base class sees
 * it.
 */
#include "modes/defence/monsters/ship_harpoon_drone.h"

#include "ai/unarmed_hits.h"
#include "modes/defence/controller.h"
#include "modes/defence/monsters/common/ship_jumper.h"
#include "modes/defence/monsters/common/ship_landing.h"
#include "modes/defence/monsters/common/tree.h"
#include "modes/defence/tree_leaves.h"
#include "script/script_host.h"
#include "shell/class_registration.h"

REGISTER_CLASS(BattleShipHarpoonDrone);

namespace {

class BattleShipHarpoonDroneController : public ShipJumper<AI2ObjectController> {
public:
    using ShipJumper::ShipJumper;

    void BuildBehaviorTree() override {
        MonsterTree tree(*this);
        tree.Jump();
        const auto isReady = [this] { return static_cast<BattleShipHarpoonDrone&>(Monster()).IsReady(); };
        tree.While({{isReady}, tree.OnGround()}).Add<SequentialNode>().Add<MoveTowardPath>(kWayPointReach);
    }
    bool CanChangeTarget(HOBJECT, HOBJECT) override { return false; }
};

}  // namespace

std::unique_ptr<AIObjectController> BattleShipHarpoonDrone::CreateController() {
    return std::make_unique<BattleShipHarpoonDroneController>(this);
}

void BattleShipHarpoonDrone::LoadKindRecord() {
    const std::string kind = "BattleShipHarpoonDrone";
    WithLife::LoadKindRecord();
    m_fSearchRange = 0;
    m_Blast.players.weapon = kFollowUpWeapon;
    ReadScriptValues({{kind + "_BoomRange", &m_Blast.radius, 1000, kCentimetres},
                      {kind + "_BoomDamage_ToPlayer", &m_Blast.players.damage, 50},
                      {kind + "_BoomDamage_ToAI", &m_Blast.monsters.damage, 50},
                      {kind + "_BoomDamage_ToDefenceWeapon", &m_Blast.weapons.damage, 50}});
    ApplyGradeScale();
}

void BattleShipHarpoonDrone::UpdateWallJump() {
    constexpr std::uint32_t kWait = 250;  // ms
    if (!UpdateShipJump(*this, {}, {})) return;
    m_LandingWait.Start(kWait);
    ReanchorToNode();
}

void BattleShipHarpoonDrone::OnUpdate(float) {
    // IsReady is asked first, so the wait is looked at only while it runs, and on the update that
    // ends it the drone isn't stopped any more.
    if (!IsReady() && !HasJustEnded(m_LandingWait)) StopMoving();
}

void BattleShipHarpoonDrone::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    // A finished drone skips the blast. For any other, the base class handles the death only if
    // Burst returns true; on false it goes no further here.
    if (m_bFinished || Burst(*this, GetPosition(), m_Blast, killer)) WithLife::OnDeath(killer, blow);
}
