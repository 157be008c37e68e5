/*
 * Moves the boss arena from level to level. The manager sets m_bBossDied during a hit, and Update
 * later advances the level, once the round is in progress and no boss lives. If another level
 * follows, weapon scaling, special weapons, boxes, breakables and doors are prepared for it.
 */
#include "modes/aimode/arena_rule.h"

#include "ai/level/event_objects.h"
#include "ai/server_object_base.h"
#include "data/weapon_bute.h"
#include "equipment/special_weapons.h"
#include "modes/aimode/arena_manager.h"
#include "modes/aimode/boss_object.h"
#include "modes/wave/round_reset_lists.h"
#include "protocol/object_messages.h"
#include "rules/ai_levels.h"
#include "rules/round_end_ai.h"
#include "rules/round_mgr.h"
#include "rules/rule_object.h"
#include "shell/globals.h"

#include <algorithm>

namespace {

bool LivesABoss() {
    return g_pAIServerObjectManager &&
           std::ranges::any_of(g_pAIServerObjectManager->m_mapAIObjects,
                               [](const auto& entry) { return entry.second->IsAlive() && entry.second->m_bBossHP; });
}

void BeginLevel() {
    SetAIModeWeaponScaling(GetGameType(), FindAIMap().Int("stage_kind"), true);
    g_pSpecialWeaponMgr->EraseReleased();
    RemoveSpecialBoxes();
    CRoundResetLists::GetInstance().ResetBreakables();
    CRoundResetLists::GetInstance().ResetDoors();
}

}  // namespace

template <>
GameRule& RuleObject<BossarenaGameRule>() {
    // The one instance that all callers share, which is how the manager's flag reaches Update.
    static BossarenaGameRule rule;
    return rule;
}

std::unique_ptr<AIServerObjectManager> BossarenaGameRule::CreateAIServerObjectManager() {
    return std::make_unique<BossAIServerObjectManager>();
}

/// The level's objects announce themselves right after.
void BossarenaGameRule::OnPostStartWorld() {
    m_ActObjects.clear();
    CGameRule_AIMode::OnPostStartWorld();
}

void BossarenaGameRule::StartMatch() {
    CGameRule_AIMode::StartMatch();
    CRoundResetLists::GetInstance().SwitchBreakables(true);
    // A death left over from before mustn't end the first level.
    m_bBossDied = false;
}

void BossarenaGameRule::OnRoundMgrMessage(HOBJECT sender, MessageReader message) {
    CGameRule_AIMode::OnRoundMgrMessage(sender, message);
    // The base received its own copy of the reader, so the number is still unread here.
    if (message.ReadBits(32) == kObjectMessageNavigationPoint) m_ActObjects.push_back(sender);
}

/// A boss dies inside a hit; his level ends only here.
void BossarenaGameRule::Update(float seconds) {
    CGameRule_AIMode::Update(seconds);
    // The flag stays set while it waits. With two bosses, the first death raises it but the living
    // one holds the level; after the second, the next update advances once.
    if (!m_bBossDied || !g_pRoundMgr || !g_pRoundMgr->GetRoundInProgressFlag() || LivesABoss()) return;
    m_bBossDied = false;
    RoundEndEventAI& levels = RoundEndEventAI::GetInstance();
    // A true answer means that there is no further level, so nothing is prepared.
    if (levels.AdvanceLevel(0))
        levels.m_bNoLevelLeft = true;
    else
        BeginLevel();
}

void BossarenaGameRule::OnClientExitWorldEx(HCLIENT client, std::uint8_t player) {
    CGameRule_AIMode::OnClientExitWorldEx(client, player);
    TellBossesOfLeaver(client, player);
}
