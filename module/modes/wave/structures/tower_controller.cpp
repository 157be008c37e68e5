/*
 * Decides what a tower does in each round: which phase it is in, whom it aims at and when it
 * shoots. The controller keeps one state object for each phase, and ChangeState moves a pointer
 * from one to the next. Update drives the current state, which calls back to set a target, shoot
 * or change phase. The target is a handle, looked up again when used, because a fighter can vanish
 * between rounds.
 */
#include "modes/wave/structures/tower_controller.h"

#include "ai/states/state_steps.h"
#include "character/character.h"
#include "modes/wave/object_sets.h"
#include "modes/wave/replication.h"
#include "modes/wave/structures/tower.h"
#include "modes/wave/structures/tower_states.h"
#include "modes/wave/target_rules.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/utils.h"

#include <numbers>

namespace {

/// A soldier is aimed at as if it stood as high as the muzzle.
LTVector GetAimPoint(CCharacter& character, const LTVector& muzzle) {
    LTVector point = character.GetPosition();
    // With the muzzle at a height of 400 and a soldier at 50, range and sight are measured at 400,
    // so a low wall doesn't hide him.
    if (GetObjectKind(character.m_hObject) == kTargetMonster) point.y = muzzle.y;
    return point;
}

}  // namespace

TowerContoller::TowerContoller(Wave_Tower& owner) : m_Owner(owner) {
    // Phases start at 1 and array places at 0. All four must exist before the first ChangeState.
    for (const TowerPhase phase : {TowerPhase::Idle, TowerPhase::Ready, TowerPhase::Attack, TowerPhase::Down})
        m_States[static_cast<std::size_t>(phase) - 1] = MakeTowerState(phase, *this);
    ChangeState(TowerPhase::Idle);
}

TowerContoller::~TowerContoller() = default;

void TowerContoller::ChangeState(TowerPhase phase) {
    if (m_pState) m_pState->End();
    m_pState = m_States[static_cast<std::size_t>(phase) - 1].get();
    m_Owner.SetTowerState(phase);
    m_pState->Begin();
}

void TowerContoller::Update() {
    m_pState->Update();
    if (!g_pServer->ObjectOf(m_Owner.m_hObject)) return;  // its own shot has come back
    // FindTarget can change the phase, so m_pState is read anew for each call. The second Update
    // lets a target found in this round be shot at now; a shot already fired has started the
    // cooldown, which stops another one.
    m_pState->FindTarget();
    CheckTarget();
    m_pState->Update();
    Turn();
}

void TowerContoller::CheckTarget() {
    CCharacter* const target = GetTarget();
    if (target && target->IsAlive()) {
        if (CanAttack(*target)) return;
        m_nTargetReason = kNoReason;
    }
    m_hTarget = {};
}

void TowerContoller::Turn() {
    CCharacter* const target = GetTarget();
    const LTRotation rotation = target ? AimRotation(target->GetPosition()) : m_Owner.GetInitialRotation();
    if (rotation != m_Owner.GetRotation()) g_pServer->SetRotation(m_Owner.m_hObject, rotation);
}

LTRotation TowerContoller::AimRotation(const LTVector& target) const {
    LTVector direction = target - m_Owner.GetPosition();
    // Only the heading counts, so the tower stays upright: a way of (300, -200, 400) gives (0.6,
    // 0, 0.8). A target straight above or below leaves a zero vector, which can't be normalised.
    direction.y = 0;
    return MakeRotationFromForwardUp(direction == LTVector{} ? LTVector{0, 0, 1} : Normalized(direction));
}

LTRotation HummerTowerController::AimRotation(const LTVector& target) const {
    LTRotation rotation = TowerContoller::AimRotation(target);
    if (m_bQuarterTurn) RotateAroundAxis(rotation, {0, 1, 0}, std::numbers::pi_v<float> / 2);
    return rotation;
}

CCharacter* TowerContoller::GetTarget() const { return FindFighter(m_hTarget); }

bool TowerContoller::IsAttackable(CCharacter& character) const {
    if (character.m_bImmortal || !WaveObjectSets::GetInstance().IsValidTarget(character.m_hObject)) return false;
    const LTVector muzzle = m_Owner.GetFirePosition();
    const LTVector point = GetAimPoint(character, muzzle);
    return VectorDistanceSqr(m_Owner.GetPosition(), point) <= m_fRange * m_fRange && !IsWallBetween(muzzle, point);
}

bool TowerContoller::CanAttack(CCharacter& target) const {
    if (!target.m_bAIObject && !FindPlayerReplicationInfo(target.m_hObject)) return false;
    if (!IsAttackable(target)) return false;
    const LTVector muzzle = m_Owner.GetFirePosition();
    // IsAttackable looks from the muzzle to the target, this looks back; both ways must be clear.
    return !IsWallBetween(GetAimPoint(target, muzzle), muzzle);
}

void TowerContoller::FireAtTarget() {
    constexpr int kRetests = 5;
    constexpr float kStep = 5;  // cm behind what was hit
    CCharacter* const target = GetTarget();
    if (!target || m_Owner.IsCoolingDown()) return;

    const LTVector from = m_Owner.GetFirePosition(), to = target->GetPosition();
    const LTVector step = Normalized(to - from) * kStep;
    auto hit = g_pServer->CastSegment(from, to, kCastSight);
    // Up to five things in front of the target are passed over: with a soldier at 1000 cm and the
    // target at 2000 cm, the second cast starts at 1005 cm. If the fifth retest still finds
    // something else, that gets shot. When the first cast hits nothing, there is no shot and no
    // cooldown.
    for (int i = 0; i < kRetests && hit && hit->object != m_hTarget; ++i) {
        const auto next = g_pServer->CastSegment(hit->point + step, to, kCastSight);
        if (!next) break;  // the target stands in the same place
        hit = next;
    }
    if (hit) m_Owner.Fire(hit->object);
}

void TowerContoller::FilterDamage(DamageStruct& hit) const {
    if (!m_pState->IsHurtBy(hit)) hit.m_fDamageAmount = 0;
}

void TowerContoller::OnAllyDamaged(HOBJECT ally, HOBJECT attacker, const DamageStruct& hit) {
    m_pState->OnAllyDamaged(ally, attacker, hit);
}
