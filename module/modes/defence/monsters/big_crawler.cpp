/*
 * Sets up a crawling claw fighter, its weapon and its controller. The values are loaded from the
 * general to the particular, and the grade is applied last so that it works on the final numbers.
 * A death by a player's hand leads from OnDeath to Split, which puts two children beside the body.
 * The controller accepts a target character only while it has none.
 */
#include "modes/defence/monsters/big_crawler.h"

#include "modes/defence/monsters/common/targets.h"
#include "modes/defence/monsters/common/tree.h"
#include "modes/defence/tree_leaves.h"
#include "rules/rule_hooks.h"
#include "shell/class_registration.h"
#include "shell/math.h"
#include "shell/utils.h"

#include <string>

REGISTER_CLASS(BigCrawler);
REGISTER_CLASS(BigCrawlerWeapon);

BigCrawlerWeapon::BigCrawlerWeapon()
    : ClawWeapon({.kind = "BigCrawler",
                  .attacks = {{"M-combo1", kAnimAttackStanding, 3}, {"M-combo1_nano", kAnimAttack, 3}},
                  .hasOneDelay = true}) {}

std::unique_ptr<AIObjectController> BigCrawler::CreateController() {
    return std::make_unique<BigCrawlerController>(this);
}

void BigCrawler::LoadKindRecord() {
    Avenger::LoadKindRecord();
    ReadKindValues("BigCrawler");
    ReadScriptValues({{"BigCrawler_SearchCharacter", &m_fSearchRange, 0, kCentimetres}});
    ApplyGradeScale();
}

void BigCrawler::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    // This is settled first, because the killer and m_bFinished are not looked at again once the
    // base class has handled the death.
    const bool splits = !m_bFinished && killer && HasObjectKindFlags(kKindPlayer, killer->m_hObject);
    const SameLife sameLife(*this);
    Avenger::OnDeath(killer, blow);
    if (splits && sameLife) Split();
}

/// One to each side. The first one may end the match.
void BigCrawler::Split() const {
    constexpr float kToTheSide = 100;
    constexpr int kNearestWayPoint = -1;
    const LTVector forward = GetRotationForward(GetRotation());
    // A quarter turn on the ground: facing (0, 0, 1) gives (100, 0, 0), so the children appear 100
    // to the right and left.
    const LTVector side = Normalized({forward.z, 0, -forward.x}) * kToTheSide;
    const LTRotation rotation = MakeRotationFromForwardUp(forward);
    // The loop works on locals alone, so the second child needs nothing from this object.
    const HOBJECT aggressor = m_hAggressor;
    const std::string child = GetChildClass();
    LTVector position;
    g_pServer->GetPosition(m_hObject, position);
    for (const LTVector& place : {position + side, position - side})
        RuleHook_CreateAIObject(child, place, rotation, aggressor, false, kNearestWayPoint);
}

void BigCrawlerController::BuildBehaviorTree() {
    MonsterTree tree(*this);
    tree.Jump();
    tree.HuntOnTheWay({tree.OnGround()});
    tree.AddFight<AI2MoveTowardTarget>(tree.While({tree.OnGround()}), 50, 50, true);
}

bool BigCrawlerController::CanChangeTarget(HOBJECT present, HOBJECT other) {
    return AnyPlayerFirst(present, other, AI2ObjectController::CanChangeTarget(present, other));
}

void BigCrawlerController::SetTargetCharacter(CCharacter* character) {
    // A null character is ignored too, so the target can't be cleared through this call.
    if (character && !m_hTargetCharacter) AI2ObjectController::SetTargetCharacter(character);
}
