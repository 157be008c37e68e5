/*
 * Runs a monster that walks its path, jumps where needed and explodes on death. Its controller has
 * no branch for fighting, so all its harm comes from the blast, whose radius and three damages are
 * read from the scripts.
 */
#include "modes/defence/monsters/boom_crawler.h"

#include "ai/unarmed_hits.h"
#include "modes/defence/monsters/common/tree.h"
#include "script/script_host.h"
#include "shell/class_registration.h"

REGISTER_CLASS(SuicideBoomCrawler);

std::unique_ptr<AIObjectController> SuicideBoomCrawler::CreateController() {
    return std::make_unique<SuicideBoomCrawlerController>(this);
}

void SuicideBoomCrawler::LoadKindRecord() {
    const std::string kind = "SuicideBoomCrawler";
    AI2ServerObject::LoadKindRecord();
    ReadKindValues(kind);
    m_Blast.players.weapon = kFollowUpWeapon;
    ReadScriptValues({{kind + "_SearchCharacter", &m_fSearchRange, 0, kCentimetres},
                      {kind + "_BoomRange", &m_Blast.radius, 0, kCentimetres},
                      {kind + "_BoomDamage_To_Player", &m_Blast.players.damage, 0},
                      {kind + "_BoomDamage_To_AI", &m_Blast.monsters.damage, 0},
                      {kind + "_BoomDamage_To_DefenceWeapon", &m_Blast.weapons.damage, 0}});
    ApplyGradeScale();
}

void SuicideBoomCrawler::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    // The blast goes off before the usual handling of the death. If it has ended this life
    // already, that handling is left out, as it would work on an object that is gone.
    if (Burst(*this, GetPosition(), m_Blast, killer)) AI2ServerObject::OnDeath(killer, blow);
}

void SuicideBoomCrawlerController::BuildBehaviorTree() {
    MonsterTree tree(*this);
    tree.WalkPath();
    tree.Jump();
}
