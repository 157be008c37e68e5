/*
 * A monster with two clocks against it: a life time from the scripts, started when its record is
 * loaded, and an idle time that kills it after two seconds without a target. Its tree prefers the
 * aggressor and, if there is none during a jump, draws a random living player. The drawn player is
 * stored as the aggressor, so later passes can take him the same way.
 */
#include "modes/defence/monsters/crawler.h"

#include "ai/scripted/tree_leaves.h"
#include "modes/defence/monsters/common/tree.h"
#include "modes/defence/tree_leaves.h"
#include "rules/participants.h"
#include "shell/class_registration.h"
#include "shell/random.h"
#include "shell/utils.h"

#include <algorithm>

REGISTER_CLASS(Crawler);
REGISTER_CLASS(CrawlerWeapon);

CrawlerWeapon::CrawlerWeapon()
    : ClawWeapon({.kind = "Crawler",
                  .attacks = {{"M-combo1", kAnimAttackStanding}, {"M-combo2", kAnimAttackStanding2}},
                  .hasOneDelay = true}) {}

std::unique_ptr<AIObjectController> Crawler::CreateController() { return std::make_unique<CrawlerController>(this); }

void Crawler::LoadKindRecord() {
    constexpr int kLongestLife = 1'000'000;
    int lifeTime = 0;  // seconds
    AI2ServerObject::LoadKindRecord();
    ReadKindValues("Crawler");
    ReadScriptValues(
        {{"Crawler_SearchCharacter", &m_fSearchRange, 0, kCentimetres}, {"Crawler_LifeTime", &lifeTime, 10}});
    // The clamp turns a negative time into 0 and keeps the product within 32 bits: at most
    // 1,000,000 s, or 1,000,000,000 ms. The default of 10 gives 10,000 ms.
    StartDespawnTimer(static_cast<std::uint32_t>(std::clamp(lifeTime, 0, kLongestLife)) * 1000);
    ApplyGradeScale();
}

void CrawlerController::BuildBehaviorTree() {
    MonsterTree tree(*this);
    // The test does work as well: it takes the aggressor as target. Only when that fails do the
    // leaves below get their turn.
    auto& targets = tree.While({{[this] { return TakeAggressorTarget(); }, false}});
    auto& landing = targets.Add<SequentialNode>();
    landing.Add<BoolCondition>([this] { return IsBusy(); });
    landing.Add<CallFunction>([this] { PickRandomPlayerTarget(); });
    tree.Jump();
    // Unlike MonsterTree::Fight, this doesn't ask for HasAttackTarget, so it also approaches
    // targets that are neither player nor weapon.
    tree.AddFight<AI2MoveTowardTarget>(tree.While({tree.OnGround()}), 50, 50, true);
}

void CrawlerController::Update() {
    constexpr float kPatience = 2;  // seconds
    // Taken before the base's update, which may end this life; after that the idle time must not
    // be counted on.
    const SameLife sameLife(*m_pOwnerEx);
    WithLife::Update();
    if (!sameLife || !m_pOwnerEx->IsAlive()) return;
    // A target sets the clock back to 0, so only two seconds without a break are deadly.
    m_fIdleTime = HasTarget() ? 0 : m_fIdleTime + GetFrameTime();
    if (m_fIdleTime >= kPatience) m_pOwnerEx->KillSelf();
}

/// It never leaves a core for a player.
bool CrawlerController::CanChangeTarget(HOBJECT present, HOBJECT other) {
    if (HasObjectKindFlags(kKindCore, other)) return true;
    if (HasObjectKindFlags(kKindPlayer, other)) return !present || !HasObjectKindFlags(kKindCore, present);
    return WithLife::CanChangeTarget(present, other);
}

/// It doesn't stop for him.
void CrawlerController::SetTargetCharacter(CCharacter* character) {
    // Someone who can't be targeted leaves the present target as it was. Null clears the character
    // but not the owner's target handle.
    if (character && !character->CanBeTargeted()) return;
    m_hTargetCharacter = character ? character->m_hObject : HOBJECT{};
    if (character) m_pOwnerEx->SetTargetHandle(character->m_hObject);
}

void CrawlerController::PickRandomPlayerTarget() {
    if (TakeAggressorTarget()) return;
    CCharacter* chosen = nullptr;
    int count = 0;
    ForEachPerson(IsLiving, [&](CCharacter& player) {
        if (!player.CanBeTargeted()) return;
        // The first is always chosen, the second replaces him with a chance of 1/2, the third with
        // 1/3. Of three, the first thus stays with 1/2 * 2/3 = 1/3. Those who can't be targeted
        // mustn't raise the count.
        if (GetRandomInt(0, count++) == 0) chosen = &player;  // each with the same chance in the end
    });
    if (!chosen) return;
    Monster().m_hAggressor = m_hTarget = chosen->m_hObject;
    SetTargetCharacter(chosen);
}
