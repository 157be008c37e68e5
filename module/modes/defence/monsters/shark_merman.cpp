/*
 * Runs the shark's leap as a walk through the kLeap table. A hit or the first landing starts it at
 * one of two rows; EnterStep sets speed, animation and strike for a row, and OnUpdate goes to the
 * next row when the animation ends, until a row without one leads to EndSkill. m_nSkillStep holds
 * the row, and anything but 0 means the leap is on: the behaviour tree, StartAttack and the wall
 * jump all ask for it.
 */
#include "modes/defence/monsters/shark_merman.h"

#include "ai/scripted/tree_leaves.h"
#include "ai/skills/living_players.h"
#include "ai/skills/skill_routines.h"
#include "character/damage.h"
#include "character/damage_types.h"
#include "modes/defence/monsters/common/skill_messages.h"
#include "modes/defence/monsters/common/tree.h"
#include "modes/defence/tree_leaves.h"
#include "player/player_obj.h"
#include "shell/class_registration.h"
#include "shell/math.h"
#include "shell/random.h"

REGISTER_CLASS(SharkMerMan);
REGISTER_CLASS(SharkMerManWeapon);

namespace {

/// Of its leap. The next one begins with the end of the animation, and one without an animation is the last.
struct LeapStep {
    const char* animation = nullptr;
    // A pointer to a member, so the table can be constant while each shark brings the rate its
    // scripts gave it.
    float SharkMerManLife::*rate = nullptr;
    float speed = 1;  ///< of its movement
    bool strikes = false;
};

constexpr int kLeapWhenHit = 1, kStrikeFromJump = 6;  // clients know these two

// Rows 1 to 4 are the leap after a hit and row 5 ends it; rows 6 and 7 are the strike on landing
// and row 8 ends that. Row 0 is never entered, since 0 stands for no leap. A row put in between
// shifts the two indices above.
constexpr LeapStep kLeap[] = {
    {},
    {"M-Jump2_Ready", &SharkMerManLife::m_fReadyRate, 0},
    {"M-Jump2", &SharkMerManLife::m_fJumpRate, 1},
    {"M-JumpAttack2", &SharkMerManLife::m_fAttackRate, 3},
    {"M-JumpEnd2", &SharkMerManLife::m_fStandRate, 0, true},
    {},
    {"M-JumpAttack", &SharkMerManLife::m_fAttackRate, 0},
    {"M-JumpEnd", &SharkMerManLife::m_fStandRate, 0, true},
    {},
};

}  // namespace

SharkMerManWeapon::SharkMerManWeapon()
    : ClawWeapon({.kind = "SharkMerMan",
                  .attacks = {{"M-combo1", kAnimAttackStanding, 3}, {"M-combo2", kAnimAttackStanding2, 3}},
                  .hasOneDelay = true}) {}

// --- The monster

std::unique_ptr<AIObjectController> SharkMerMan::CreateController() {
    return std::make_unique<SharkMerManController>(this);
}

void SharkMerMan::LoadKindRecord() {
    WithLife::LoadKindRecord();
    ReadKindValues("SharkMerMan");
    ReadScriptValues({{"SharkMerMan_SearchCharacter", &m_fSearchRange, 0, kCentimetres},
                      {"SharkMerMan_SkillActiveLength", &m_fSkillStartDistance, 10, kCentimetres},
                      {"SharkMerMan_SkillActiveRate", &m_fSkillStartChance, 10},
                      {"SharkMerMan_SkillRange", &m_fStrikeRadius, 3, kCentimetres},
                      {"SharkMerMan_SkillDamage", &m_nStrikeDamage, 0},
                      {"SharkMerMan_Skill_Ready_AnimRate", &m_fReadyRate, 1},
                      {"SharkMerMan_Skill_Jump_AnimRate", &m_fJumpRate, 1},
                      {"SharkMerMan_Skill_Attack_AnimRate", &m_fAttackRate, 1},
                      {"SharkMerMan_Skill_Stand_AnimRate", &m_fStandRate, 1}});
    ApplyGradeScale();
}

void SharkMerMan::OnHit(const DamageStruct& hit, bool isTaken) {
    if (isTaken && hit.m_fDamageAmount > 0 && CanStartSkill()) StartSkill(kLeapWhenHit);
}

void SharkMerMan::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    if (IsInSkill()) SendSkillEnd(*this);
    WithLife::OnDeath(killer, blow);
}

void SharkMerMan::OnLanded() {
    // The controller calls this on every jump update that ends with no flight time left, so the
    // flag lets only the first one strike.
    if (m_bHasLanded || !m_bAlive) return;
    m_bHasLanded = true;
    StartSkill(kStrikeFromJump);
}

/// A leap in the air holds it there: the jump goes on afterwards. Where it has landed already, its strike goes on.
void SharkMerMan::UpdateWallJump() {
    if (!IsInSkill()) return WithLife::UpdateWallJump();
    if (GetController()->m_Jump.pending) return;
    // With no jump pending, the wall jump state is cleared here, because the base class isn't
    // called during a leap.
    m_bWallJumping = false;
    m_nJumpAnimPhase = 0;
}

// --- Its leap

bool SharkMerMan::CanStartSkill() {
    // A slowed shark doesn't leap. The leap sets the speed rate itself and EndSkill puts it back
    // to 1, which would wipe out the slowing.
    if (IsInSkill() || m_fMoveSpeedRate < 1) return false;
    if (VectorDistance(GetPosition(), GetTargetPosition()) > m_fSkillStartDistance) return false;
    return GetRandomClosed() * 100 <= m_fSkillStartChance;
}

void SharkMerMan::StartSkill(int firstStep) {
    // Running claw attacks are cancelled first; the controller's StartAttack refuses new ones
    // until the leap ends.
    if (AIObjectControllerEx* const controller = GetController())
        for (const int attack : {0, 1}) controller->CancelAttack(attack);
    SendSkillStart(*this, firstStep, m_fReadyRate, m_fJumpRate, m_fAttackRate, m_fStandRate);
    EnterStep(firstStep);
}

void SharkMerMan::EnterStep(int step) {
    const LeapStep& leap = kLeap[step];
    m_nSkillStep = step;
    SetMoveSpeedRate(leap.speed);
    if (leap.animation)
        PlayAnimation(g_pModel->FindAnimation(m_hObject, leap.animation), m_nUpperTracker, false, this->*leap.rate);
    if (leap.strikes) Strike();
}

void SharkMerMan::OnUpdate(float seconds) {
    const SameLife sameLife(*this);
    WithLife::OnUpdate(seconds);
    if (!sameLife || !m_bAlive || !IsInSkill()) return;
    const LeapStep& leap = kLeap[m_nSkillStep];
    if (!leap.animation) return EndSkill();
    const ILTModel::Playing playing = g_pModel->NowPlaying(m_hObject, m_nUpperTracker);
    // Whatever else plays, or a model without that animation, doesn't hold it up.
    if (playing.animation != g_pModel->FindAnimation(m_hObject, leap.animation) || playing.time >= playing.length)
        return EnterStep(m_nSkillStep + 1);
    constexpr float kRunUp = 3;
    // The speed grows with the animation: halfway through it is 3 * 0.5 = 1.5. The test above has
    // returned if the time reached the length, so the length can't be 0 here.
    if (m_nSkillStep == kLeapWhenHit)
        SetMoveSpeedRate(kRunUp * static_cast<float>(playing.time) / static_cast<float>(playing.length));
}

void SharkMerMan::EndSkill() {
    m_nSkillStep = 0;
    PlayOnBothTrackers(*this, "M-idle", true);
    SetMoveSpeedRate(1);
    SendSkillEnd(*this);
}

/// One victim at most.
void SharkMerMan::Strike() {
    const LTVector position = GetPosition();
    LivingPlayers players;
    // The distance is tested from the shark's own position, and players whose move state flag is
    // set are passed over. The first one left is hit, not the nearest.
    players.Keep([&](CCharacter& character) {
        const auto* const player = dynamic_cast<const CPlayerObj*>(&character);
        return player && !player->GetMoveStateFlag() &&
               VectorDistance(position, character.GetPosition()) < m_fStrikeRadius;
    });
    if (!players.IsEmpty())
        ApplyArenaHit(m_hObject, players.Get().front()->m_hObject, static_cast<float>(m_nStrikeDamage),
                      kDamageExplosion);
}

// --- What it does otherwise

SharkMerMan& SharkMerManController::GetShark() const { return static_cast<SharkMerMan&>(*m_pOwnerEx); }

void SharkMerManController::BuildBehaviorTree() {
    MonsterTree tree(*this);
    // The second value is the result the test wants: this one holds while IsInSkill is false, and
    // so keeps each branch below closed during a leap.
    const MonsterTree::Test isFree{[this] { return GetShark().IsInSkill(); }, false};
    tree.While({tree.InJump(), isFree}).Add<SequentialNode>().Add<MoveJumpPath>();
    auto& walk = tree.While({{[this] { return TakeAggressorTarget(); }, false}, isFree});
    walk.Add<AI2SearchToTarget>();
    walk.Add<BoolCondition>([this] { return IsBusy() || HasAttackTarget(); });
    walk.Add<SequentialNode>().Add<MoveTowardPath>(kWayPointReach);
    tree.AddFight<AI2MoveTowardTarget>(tree.While({tree.OnGround(), isFree}), 50, 50, true);
}

void SharkMerManController::UpdateJump() {
    BigCrawlerController::UpdateJump();
    if (m_Jump.flightTime == 0) GetShark().OnLanded();
}

void SharkMerManController::StartAttack(int attack) {
    if (!GetShark().IsInSkill()) BigCrawlerController::StartAttack(attack);
}
