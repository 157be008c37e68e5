/*
 * Runs a boss who claws, roars, dashes, throws projectiles and follows a player between two
 * floors. Hits feed three things: a clock after which she turns on whoever hurt her most, a sum
 * that makes her throw children, and her phase, which brings a roar at half her health. Her update
 * then moves on the aggro, the skill timers and the pursuit, in this order. The tree reads the
 * results: a roar holds back the fight and the skills, and going below holds back the fight.
 */
#include "modes/defence/monsters/mother_crawler.h"

#include "ai/fight_tools.h"
#include "ai/level/way_point.h"
#include "ai/path_tools.h"
#include "ai/scripted/tree_leaves.h"
#include "ai/skills/skill_routines.h"
#include "character/character_mgr.h"
#include "character/damage.h"
#include "character/damage_types.h"
#include "modes/defence/battleship/rule.h"
#include "modes/defence/monsters/common/boss_hunters.h"
#include "modes/defence/monsters/common/skill_messages.h"
#include "modes/defence/monsters/common/targets.h"
#include "modes/defence/monsters/common/tree.h"
#include "modes/defence/tree_leaves.h"
#include "player/player_obj.h"
#include "rules/participants.h"
#include "rules/rule_selector.h"
#include "script/script_host.h"
#include "shell/capped_sum.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/utils.h"

REGISTER_CLASS(MotherCrawler);
REGISTER_CLASS(MotherCrawlerWeapon);

namespace {

enum Skill : int { kRoar = 0, kDash = 1 };

constexpr int kSecondPhase = 2;

}  // namespace

MotherCrawlerWeapon::MotherCrawlerWeapon()
    : ClawWeapon({.kind = "MotherCrawler",
                  .attacks = {{.animation = "M-combo1", .shown = kAnimAttackStanding, .range = 3},
                              {.animation = "M-combo2", .shown = kAnimAttackStanding2, .range = 3}},
                  .hasOneDelay = true}) {}

MotherCrawler::MotherCrawler() {
    m_strTypeName = "MotherCrawler";
    m_vCenterOffset = {0, 150, 0};
}

std::unique_ptr<AIObjectController> MotherCrawler::CreateController() {
    return std::make_unique<MotherCrawlerController>(this);
}

void MotherCrawler::LoadKindRecord() {
    float firstBombardment = 0;
    WithLife::LoadKindRecord();
    ReadKindValues("MotherCrawler");
    ReadScriptValues({{"MotherCrawler_SearchCharacter", &m_fSearchRange, 0, kCentimetres},
                      {"MotherCrawler_CreateChildDamage", &m_nChildDamageLimit, 100},
                      {"MotherCrawler_DashSkillTime", &m_fDashTime, 7},
                      {"MotherCrawler_DashSkillSpeedRate", &m_fDashRate, 1},
                      {"MotherCrawler_AggroCheckTime", &m_fAggroCheckTime, 3},
                      {"MotherCrawler_ShootingOutSpeed_1", &m_fChildSpeed[0], 500},
                      {"MotherCrawler_RoarCreateCocoonCount", &m_nCocoons, 0},
                      {"MotherCrawler_UpFloorProjectileTime", &m_fBombardmentInterval, 0},
                      {"MotherCrawler_UpFloorProjectileDamage", &m_fBombDamage, 0},
                      {"MotherCrawler_UpFloorProjectileSpeed", &m_fBombSpeed, 0},
                      {"MotherCrawler_UpFloorProjectileRange", &m_fBombRadius, 0},
                      {"MotherCrawler_UpFloorProjectileFirstDelayTimer", &firstBombardment, 20}});
    // Needs a call of its own: its default is the speed just read, and in the list above it would
    // be taken before that read.
    ReadScriptValues({{"MotherCrawler_ShootingOutSpeed_2", &m_fChildSpeed[1], m_fChildSpeed[0]}});
    m_FirstBombardment.Start(ToMilliseconds(firstBombardment));
    ApplyGradeScale();
}

void MotherCrawler::OnSpawn(const LTVector& position, const LTRotation& rotation, int team) {
    WithLife::OnSpawn(position, rotation, team);
    // Null doesn't leave her without a target: the controller then looks for a player by itself.
    GetAI2Controller()->SetTargetCharacter(nullptr);
}

void MotherCrawler::OnUpdate(float seconds) {
    if (!m_bAlive) return;
    // The exchange sets the flag and returns its old value, so the warning goes out with her first
    // update alive and not again while the flag stays set.
    if (!std::exchange(m_bWarned, true)) monster_skills::Send(MSG_SC_AI2MODE_ACTIVE_AI_RESPAWN_AND_WARNING, *this);
    UpdateAggro(seconds);
    UpdateSkills();
    UpdatePursuit(seconds);
}

// --- Hits

bool MotherCrawler::ApplyDamage(HOBJECT attacker, DamageStruct& hit) {
    // Has to come first, because it changes the hit that the inherited call then applies.
    AddBossHunterBonus(attacker, hit);
    return WithLife::ApplyDamage(attacker, hit);
}

void MotherCrawler::OnHit(const DamageStruct& hit, bool) {
    // Further hits don't set the clock back, so steady fire can't put off the change of target.
    m_bAggroClockRuns = true;
    if (hit.m_eDamageType == kDamageChildCall) OnChildDamage(ToWholeDamage(hit.m_fDamageAmount));
}

/// Some time after a hit she turns on whoever has done most since the last time.
void MotherCrawler::UpdateAggro(float seconds) {
    if (!m_bAggroClockRuns) return;
    m_fAggroTime += seconds;
    // The time must be exceeded: with 3 seconds and updates of 0.5, the sixth reaches 3.0 and the
    // seventh makes the choice.
    if (m_fAggroTime <= m_fAggroCheckTime) return;
    m_fAggroTime = 0;
    m_bAggroClockRuns = false;
    CCharacter* worst = nullptr;
    int most = 0;
    for (PlayerInformation& record : m_listPlayerInfo) {
        CCharacter* const character = g_pCharacterMgr->GetCharacterByHandle(record.hCharacter);
        // Cleared before the checks below, so that the damage of the dead and the departed doesn't
        // count next time, either.
        const int damage = std::exchange(record.nCounter1, 0);
        // Zero damage doesn't qualify, and a tie keeps the earlier record: of 100, 250 and 250 the
        // second wins.
        if (damage <= most || !character || !IsLiving(*character)) continue;
        most = damage;
        worst = character;
    }
    GetAI2Controller()->SetTargetCharacter(worst);
}

void MotherCrawler::OnPhaseReset() {
    constexpr int kHalf = 50;  // percent
    WithLife::OnPhaseReset();
    SetHPTrigger(kSecondPhase, kHalf);
}

void MotherCrawler::OnPhaseChanged(int, int current) {
    // This roar comes straight from the phase change and doesn't wait for the cool time in the
    // tree.
    if (m_bAlive && current == kSecondPhase && !IsRoaring()) Roar();
}

// --- Skills

void MotherCrawler::SendWarning(int skill) const {
    monster_skills::Send(MSG_SC_AI2MODE_ACTIVE_AI_SKILL_AND_WARNING, *this, skill);
}

void MotherCrawler::Roar() {
    constexpr char kAnimation[] = "M-skill2";
    StopMoving();
    PlaySkillAnimation(*this, kAnimation, false);
    // The roar lasts as long as its animation; UpdateSkills then puts her back to idle.
    m_RoarTimer.Start(GetSkillAnimationLength(*this, kAnimation));
    SendWarning(kRoar);
    // Under another rule she still roars, but no cocoons appear.
    if (auto* const rule = dynamic_cast<CGameRule_AI2BattleShip*>(GetGameRule()))
        rule->SpawnAtStartPoints("BossChildCocoon", {}, m_nCocoons);
}

void MotherCrawler::StartDash() {
    m_DashTimer.Start(ToMilliseconds(m_fDashTime));
    SendWarning(kDash);
}

// A speed of 200 and a rate of 1.5 make 300 during a dash. The default rate of 1 changes nothing.
float MotherCrawler::GetMoveSpeed() { return WithLife::GetMoveSpeed() * (IsDashing() ? m_fDashRate : 1); }

void MotherCrawler::UpdateSkills() {
    if (HasJustEnded(m_RoarTimer)) PlayOnBothTrackers(*this, "M-idle", true);
    if (HasJustEnded(m_DashTimer)) SendSkillEnd(*this, int{kDash});
}

// --- What she throws lands at the way point next to her

void MotherCrawler::Throw(const char* projectileClass, const LTVector& from, const LTVector& aside, float angle,
                          float speed, float damage, float radius) {
    const AI2MapWayPoint* const point = FindNearestNode();
    LTVector target = from;
    // Takes x and z from the way point and the height from the start: from height 250, a point at
    // {300, 10, 400} and {100, 0, 0} aside give {400, 250, 400}. Without a way point the target is
    // the start itself.
    if (point) target = LTVector{point->GetPosition().x, from.y, point->GetPosition().z} + aside;
    ProjectileLaunch launch{
        .target = target, .angle = angle, .speed = speed, .damage = damage, .radius = radius, .owner = m_hObject};
    // The launch data is a local passed by address, so the new object must have read it before
    // Throw returns.
    g_pServer->CreateObject(g_pServer->FindClass(projectileClass), {.position = from, .userData = &launch});
}

void MotherCrawler::OnChildDamage(int amount) {
    constexpr LTVector kBack{0, 200, 0};
    constexpr float kAngle = 80, kRadius = 100;
    // Hits of 60 and 70 make 130, which passes a limit of 100: both children are thrown and the
    // sum starts at 0 again, without the 30 left over.
    m_nChildDamage = CappedSum(m_nChildDamage, amount);
    if (m_nChildDamage < m_nChildDamageLimit) return;
    m_nChildDamage = 0;
    // The second child lands 100 cm beside the first and has a speed of its own. Neither gets any
    // damage to deal.
    for (const int child : {0, 1})
        Throw("MotherCrawlerChildProjectile", GetEnginePosition(*this) + kBack,
              {100.0f * static_cast<float>(child), 0, 0}, kAngle, m_fChildSpeed[child], 0, kRadius);
}

/// While she waits below she takes no step, but claws whoever is in reach.
bool MotherCrawler::FollowPath(const LTVector& target, bool* reachesTarget) {
    // While she waits, the inherited call is skipped and reachesTarget isn't written.
    return m_ePursuit != kWaitsBelow && WithLife::FollowPath(target, reachesTarget);
}

void MotherCrawler::UpdatePursuit(float seconds) {
    constexpr int kUpperFloor = 10000;  // the way point that marks it
    constexpr float kNearStairs = 2000, kAngle = 70;
    // Stands before the early returns, so the first delay also runs down while he is on her floor.
    m_FirstBombardment.Update(g_pServer->Milliseconds());
    AIObjectControllerEx& controller = *GetController();
    const AI2MapWayPoint* const stairs = m_pNodeGraph ? m_pNodeGraph->Get(kUpperFloor) : nullptr;
    auto* const player = dynamic_cast<const CPlayerObj*>(controller.GetTargetCharacter());
    const LTVector marker = stairs ? stairs->GetPosition() : LTVector{}, target = controller.GetTargetPosition();
    // He is on her floor when he is no higher than the marker and not before it in z. With the
    // marker at height 500 and z 800, a target at 500 and 900 is on it; at 700 and 900, or at 400
    // and 700, it isn't.
    if (!player || (target.y <= marker.y && target.z >= marker.z)) {
        m_ePursuit = kOnHisFloor;
        return;
    }
    // His move state matters for the start alone. Once she is in pursuit it no longer stops her,
    // and a roar leaves the state as it is.
    if (IsRoaring() || (m_ePursuit == kOnHisFloor && player->GetMoveStateFlag())) return;  // he may only have jumped
    const LTVector position = GetEnginePosition(*this);
    if (VectorDistance(marker, position) > kNearStairs) {
        m_ePursuit = kGoesBelow;
        controller.MoveToward(marker, true);
    } else {
        // She is stopped on the change to waiting, not again with each update.
        if (std::exchange(m_ePursuit, kWaitsBelow) != kWaitsBelow) StopMoving();
    }
    // Both branches above lead here, so she can throw on her way to the stairs as well as while
    // waiting.
    if (!m_FirstBombardment.m_bDone) return;
    m_fBombardmentTime += seconds;
    if (m_fBombardmentTime <= m_fBombardmentInterval) return;
    m_fBombardmentTime = 0;
    Throw("MotherCrawlerUpFloorProjectile", position, {}, kAngle, m_fBombSpeed, m_fBombDamage, m_fBombRadius);
}

// --- What drives her

void MotherCrawlerController::BuildBehaviorTree() {
    float roarTime = 0, secondRoarTime = 0, dashTime = 0;
    ReadScriptValues({{"MotherCrawler_RoarSkillCoolTime_Phase1", &roarTime, 0}});
    ReadScriptValues({{"MotherCrawler_RoarSkillCoolTime_Phase2", &secondRoarTime, roarTime}});
    // Three calls, because each default is the value read before it: if the scripts set just the
    // first to 30, all three are 30.
    ReadScriptValues({{"MotherCrawler_DashSkillCoolTime", &dashTime, secondRoarTime}});

    auto& mother = static_cast<MotherCrawler&>(Monster());
    MonsterTree tree(*this);
    // The false says which answer is wanted, so this test passes while she isn't roaring.
    const MonsterTree::Test isCalm{[&mother] { return mother.IsRoaring(); }, false};
    const MonsterTree::Test staysHere{[&mother] { return mother.m_ePursuit == MotherCrawler::kGoesBelow; }, false};
    tree.Jump();
    // The first test does more than ask: when the target is dead or gone, it also picks a new one.
    tree.While({{[this] { return HasLiveTarget(); }, false}, isCalm, tree.OnGround(), tree.HasAttackTarget(false)})
        .Add<CallFunction>([this] { StopOwner(); });
    tree.AddFight<AI2MoveTowardTarget>(tree.While({isCalm, staysHere, tree.OnGround()}), 100, 0, true);

    const auto addSkill = [&](const MonsterTree::Test& when, float coolTime, void (MotherCrawler::*skill)()) {
        auto& steps = tree.While({when, isCalm}).Add<SequentialNode>();
        // The cool time stands before the skill in the sequence, so the skill waits for it.
        steps.Add<CoolDown>(coolTime);
        steps.Add<CallFunction>([&mother, skill] { (mother.*skill)(); });
    };
    // Two branches for one skill, because a branch gets its cool time when the tree is built and
    // the phase changes later.
    addSkill({[&mother] { return mother.IsInSecondPhase(); }, false}, roarTime, &MotherCrawler::Roar);
    addSkill({[&mother] { return mother.IsInSecondPhase(); }}, secondRoarTime, &MotherCrawler::Roar);
    addSkill({[&mother] { return mother.IsDashing(); }, false}, dashTime, &MotherCrawler::StartDash);
}

bool MotherCrawlerController::CanChangeTarget(HOBJECT present, HOBJECT other) {
    return AnyPlayerFirst(present, other, AI2ObjectController::CanChangeTarget(present, other));
}

void MotherCrawlerController::SetTargetCharacter(CCharacter* character) {
    // Being handed somebody makes her stop first; a target she has to find herself doesn't.
    if (character)
        StopOwner();
    else
        character = FindPlayerTarget();
    if (!character) return ClearTarget();
    // The two handles and the owner's copy are set together, so that they name the same character.
    m_hTargetCharacter = m_hTarget = character->m_hObject;
    m_pOwnerEx->SetTargetHandle(m_hTarget);
}

bool MotherCrawlerController::HasLiveTarget() {
    const CCharacter* const character = g_pCharacterMgr->GetCharacterByHandle(m_hTargetCharacter);
    if (character && IsLiving(*character)) return true;
    // The new target doesn't change this answer: it is still false, and the next test sees the new
    // one.
    SetTargetCharacter(nullptr);
    return false;
}
