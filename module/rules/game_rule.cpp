/*
 * Gives rules their default steps and passes events on to their sub-systems. BeginWorld and
 * SetRoom both run BeginMatch before the step that derived rules replace, so the match record is
 * new when a rule starts to fill it. Sub-systems are kept in m_SubSystems as engine handles, not
 * pointers, and are looked up again at each use. CreateSubSystem adds to that list;
 * RemoveSubSystems and BeginWorld empty it.
 */
#include "rules/game_rule.h"

#include "ai/manager/object_manager.h"
#include "character/character_mgr.h"
#include "protocol/match_course.h"
#include "rules/participants.h"
#include "rules/round_end_checker.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/random.h"
#include "shell/senders.h"

#include <ctime>

namespace {

/// The list may change while a sub-system is at work: the match may end.
template <class Action>
void ForEachSubSystem(const std::vector<HOBJECT>& subSystems, Action&& action) {
    // Goes by index and reads the size anew at each step, since adding or clearing would
    // invalidate iterators. A handle without an object is skipped.
    for (std::size_t i = 0; i < subSystems.size(); ++i)
        if (auto* const subSystem = static_cast<CGameRuleSubSystem*>(g_pServer->ObjectOf(subSystems[i])))
            action(*subSystem);
}

}  // namespace

GameRuleMutator::~GameRuleMutator() = default;
CGameRuleSubSystem::~CGameRuleSubSystem() = default;
GameRule::~GameRule() = default;

std::unique_ptr<AIServerObjectManager> GameRule::CreateAIServerObjectManager() {
    return std::make_unique<AIServerObjectManager>();
}

std::unique_ptr<Event::RoundEndBase> GameRule::GetRoundEndCondition() { return nullptr; }

void GameRule::BeginWorld() {
    // Before BeginMatch, which would otherwise look up handles of the old world. Nothing is
    // released here, as those objects are gone.
    m_SubSystems.clear();
    BeginMatch();
    OnWorldStarting();
}

void GameRule::SetRoom(CRoundMgr& roundMgr, std::span<UserInfo> users) {
    // Must come before BeginMatch: a RuleOfMatch replaces its record there, and with it whatever
    // the rule noted about objects to remove.
    ReleaseMatchObjects();
    BeginMatch();
    OnRoomInfoSet(roundMgr, users);
}

void GameRule::BeginMatch() {
    ForEachSubSystem(m_SubSystems, [](CGameRuleSubSystem& subSystem) { subSystem.BeginMatch(); });
}

void GameRule::OnStartMatch() {
    SRand(static_cast<std::uint32_t>(std::time(nullptr)));
    GAMEPROTO_SC_OTP_INFO info;
    for (std::int32_t& value : info.m_nValues) value = Rand();
    SendToClient(Pack(MSG_SC_OTP_INFO, info), {});
}

void GameRule::ResumeRound() {
    CRoundMgr& rounds = *g_pRoundMgr;
    RemoveRoundLeftovers();
    PrintLog(PrintLevel::Information, "Resuming Round \r\n");
    ForEachPlayer(IsInWorld, [&](CCharacter& player) {
        const std::uint8_t slot = player.tCharacterIndex;
        rounds.m_RespawnInfo[slot].m_bDead = false;
        player.Respawn(false, 0, -1);
        StartBuyTime(rounds, slot);
        rounds.m_RespawnInfo[slot].m_bInRound = true;
    });
}

void GameRule::UpdateRespawn(std::span<RespawnInfo> records, CRoundMgr& roundMgr, float seconds) {
    roundMgr.UpdateRespawns();
}

int GameRule::GetBonusPerPlayerNum() { return g_pCharacterMgr ? g_pCharacterMgr->GetBonusPerPlayerNum(0) : 0; }

void GameRule::CreateSubSystem(std::string_view className) {
    const ClassDef* objectClass = g_pServer->FindClass(className);
    if (!objectClass) return;
    auto* const subSystem = dynamic_cast<CGameRuleSubSystem*>(g_pServer->CreateObject(objectClass, {}));
    if (!subSystem) return;
    // Listed before OnCreated, so that events raised in there already reach it.
    m_SubSystems.push_back(subSystem->m_hObject);
    subSystem->OnCreated();
}

void GameRule::RemoveSubSystems() {
    ForEachSubSystem(m_SubSystems, [](CGameRuleSubSystem& subSystem) {
        subSystem.Release();
        g_pServer->RemoveObject(subSystem.m_hObject);
    });
    // Only after the loop, which reads this list: clearing it inside would end the loop after the
    // first sub-system.
    m_SubSystems.clear();
}

void GameRule::SubSystemsObjectMessage(HOBJECT sender, MessageReader message) {
    ForEachSubSystem(m_SubSystems, [&](CGameRuleSubSystem& subSystem) { subSystem.ObjectMessageFn(sender, message); });
}

void GameRule::SubSystemsClientMessage(HCLIENT client, MessageReader message) {
    // OnClientMessage takes the reader by value, so each sub-system reads with its own copy.
    ForEachSubSystem(m_SubSystems, [&](CGameRuleSubSystem& subSystem) { subSystem.OnClientMessage(client, message); });
}

void GameRule::SubSystemsLogIn(HCLIENT client, std::uint8_t player) {
    ForEachSubSystem(m_SubSystems, [&](CGameRuleSubSystem& subSystem) { subSystem.OnLogInClient(client, player); });
}

void GameRule::SubSystemsLogOut(HCLIENT client, std::uint8_t player) {
    ForEachSubSystem(m_SubSystems, [&](CGameRuleSubSystem& subSystem) { subSystem.OnLogOutClient(client, player); });
}

void GameRule::SubSystemsSendWeaponSlotInfo(CPlayerObj* player, const GAMEPROTO_SC_SET_WEAPONSLOT& slots) {
    ForEachSubSystem(m_SubSystems,
                     [&](CGameRuleSubSystem& subSystem) { subSystem.OnSendWeaponSlotInfo(player, slots); });
}
