/*
 * Runs a demolisher who arrives by a ship jump, stands still for a moment and fights differently
 * once his pack is gone. The landing and the loss of the pack start one timer each; IsReady reads
 * both, and the behaviour tree lets him rest until it is true. The flag for the pack also chooses
 * his first attack and decides what is cleaned up at his death.
 */
#include "modes/defence/monsters/jet_pack_demolisher.h"

#include "character/parts.h"
#include "modes/defence/monsters/common/ship_landing.h"
#include "modes/defence/monsters/common/targets.h"
#include "modes/defence/monsters/common/tree.h"
#include "modes/defence/tree_leaves.h"
#include "protocol/message_class.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/senders.h"
#include "shell/utils.h"

struct JetPackDemolisherWeapon : DemolisherWeapon {
    JetPackDemolisherWeapon() : DemolisherWeapon("JetPackDemolisher") {}
};
REGISTER_CLASS(JetPackDemolisher);
REGISTER_CLASS(JetPackDemolisherWeapon);

JetPackDemolisher::JetPackDemolisher() {
    m_strTypeName = "JetPackDemolisher";
    m_vCenterOffset = {0, 100, 0};
}

std::unique_ptr<AIObjectController> JetPackDemolisher::CreateController() {
    return std::make_unique<JetPackDemolisherController>(this);
}

void JetPackDemolisher::LoadKindRecord() {
    WithLife::LoadKindRecord();
    ReadKindValues("JetPackDemolisher");
    ApplyGradeScale();
}

/// The scripts of the map don't change how far he sees.
void JetPackDemolisher::AfterPostLoadTuning() { m_fSearchRange = 3000; }

void JetPackDemolisher::OnSpawn(const LTVector& position, const LTRotation& rotation, int team) {
    WithLife::OnSpawn(position, rotation, team);
    CParts::SetPartsState(m_hObject, kPartShown);
}

void JetPackDemolisher::UpdateWallJump() {
    constexpr std::uint32_t kAfterLanding = 100;  // ms
    constexpr std::string_view kLanding = "M-Rezen02";
    if (!UpdateShipJump(*this, "M-Rezen01-shield", kLanding)) return;
    const int animation = g_pModel->FindAnimation(m_hObject, kLanding);
    // The wait is the landing animation plus 100 ms: 1500 ms of animation make 1600. Without that
    // animation the index is -1 and 100 ms remain.
    m_LandingWait.Start(kAfterLanding + (animation == -1 ? 0 : g_pModel->AnimationLength(m_hObject, animation)));
    ReanchorToNode();
}

void JetPackDemolisher::OnUpdate(float) {
    // The result isn't needed here; the call is for the timer itself, which IsReady reads.
    HasJustEnded(m_PackLost);
    if (m_LandingWait.IsRunning() && !HasJustEnded(m_LandingWait)) Halt(*this);
}

void JetPackDemolisher::OnPartDestroyed(int aiIndex, int part) {
    constexpr std::uint32_t kMoment = 1000;  // ms
    // Drops notices for another monster and any further one after the pack is gone, so the wait
    // and the message come once.
    if (aiIndex != m_nAIIndex || !m_bPackOn) return;
    m_bPackOn = false;
    m_PackLost.Start(kMoment);
    Halt(*this);
    MessageWriter notice = Pack(MSG_SC_AI2_PARTS_DESTROY);
    // Three fields of 32 bits in this order: index, kind, part. The reader has to take them in the
    // same order.
    for (const int value : {m_nAIIndex, m_nAIKind, part}) notice.WriteBits(static_cast<std::uint32_t>(value), 32);
    SendToClient(notice, {});
}

HOBJECT JetPackDemolisher::ResolveTarget(HOBJECT attacker, const DamageStruct& hit) {
    return StrikeBackOnlyAtWeapons(*this, attacker, hit);
}

void JetPackDemolisher::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    // Taken before the inherited death handling, which may end this life. Without the check the
    // flag and the handle of another life could be used below.
    const SameLife sameLife(*this);
    WithLife::OnDeath(killer, blow);
    if (sameLife && m_bPackOn) CParts::RemovePartsOfOwner(m_hObject);
}

// --- What drives him

void JetPackDemolisherController::BuildBehaviorTree() {
    MonsterTree tree(*this);
    tree.While({tree.HasAttackTarget(false)}).Add<AI2SearchToTarget>();
    tree.StrikeBack();
    tree.Jump();
    // Stands before walking and fighting, so that both wait for the two timers.
    tree.RestUnless({[this] { return static_cast<JetPackDemolisher&>(Monster()).IsReady(); }});
    tree.WalkPath();
    tree.Fight(50, 50);
}

/// He looks for players, and for placed weapons only when they hurt him.
bool JetPackDemolisherController::CanChangeTarget(HOBJECT present, HOBJECT other) {
    // A placed weapon goes past the rule of ShipJumper straight to the general one.
    if (HasObjectKindFlags(kKindPlacedWeapon, other)) return AI2ObjectController::CanChangeTarget(present, other);
    return ShipJumper::CanChangeTarget(present, other);
}

void JetPackDemolisherController::StartFirstAttack() {
    // Attack 1 belongs to the time with the pack, attack 0 to the time after it.
    StartAttack(static_cast<JetPackDemolisher&>(Monster()).m_bPackOn ? 1 : 0);
}
