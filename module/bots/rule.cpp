/*
 * Runs two kinds of matches with bots, from the loading of their map to the end report. Once the
 * room is known, the bots' map is loaded and then checked for routes; it is released with the
 * match's objects. During the match the rule counts down protection by slot, tells bots of
 * gunshots and takes the damage out of hits while no round is in progress. The mixed kind collects
 * deaths in its own counts, from which its leave and end reports are filled.
 */
#include "bots/rule.h"

#include "bots/bot_map.h"
#include "bots/bot_path_script.h"
#include "bots/other_bots.h"
#include "bots/rewards.h"
#include "bots/table_agent.h"
#include "bots/weapon_models.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "rules/ep_mgr.h"
#include "rules/participants.h"
#include "rules/round_end_checker.h"
#include "rules/round_end_event.h"
#include "rules/round_mgr.h"
#include "rules/rule_object.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/room_info.h"
#include "shell/utils.h"

using TableAgent::BotRoomDataAgent;

template <>
GameRule& RuleObject<GameRule_AIBotTeamDeathMatch>() {
    // Made at the first call; each later one gives the same object with its state.
    static GameRule_AIBotTeamDeathMatch rule;
    return rule;
}

template <>
GameRule& RuleObject<GameRule_AIBot_TDMix>() {
    static GameRule_AIBot_TDMix rule;
    return rule;
}

namespace {

/// Seconds without harm after a respawn. The weakest bots leave their enemies more time.
float GetProtectionTime() { return BotRoomDataAgent::GetInstance().GetRoomBotLevel() == 1 ? 4.0f : 2.0f; }

double GetRewardRate() {
    const int level = BotRoomDataAgent::GetInstance().GetRoomBotLevel();
    // Level 1 gives 0.025 and level 5 gives 0.125. A level outside this range gives 0, which takes
    // all points from those whom the cut concerns.
    return level >= 1 && level <= 5 ? level * 0.025 : 0;
}

/// Without any, bots stay where they come into play.
void ReportMissingRoutes() {
    const AIBotPathScript* const script = AIBotPathScriptManager::GetScript();
    // A missing script is reported for both teams. The match goes on in either case, as this only
    // writes to the log.
    for (const int team : {0, 1})
        if (!script || script->CountWeaponRoutes(team, AIBotPathScript::kCommonClass) == 0)
            PrintLog(PrintLevel::Error, "The scripts have no common routes for bots of team %d on map %d.", team,
                     GetCurrentMapIndex());
}

}  // namespace

// ---- Worlds and matches

void GameRule_AIBotTeamDeathMatch::OnWorldStarting() { ForgetWeaponModels(); }

void GameRule_AIBotTeamDeathMatch::OnPostStartWorld() { TableAgent::BotTableHostAgent::GetInstance().LoadHostTables(); }

void GameRule_AIBotTeamDeathMatch::OnRoomInfoSet(CRoundMgr& roundMgr, std::span<UserInfo> /*users*/) {
    constexpr float kTestRespawnTime = 4;
    LoadBotMap();
    ReportMissingRoutes();
    RoomInfo& room = *GetRoomInfo();
    room.nRoundLimit = 1;
    if (room.bStartWithAnyPlayer) room.fRespawnTime = kTestRespawnTime;
    roundMgr.SetRoundEndEvent(&GetRoundEndEvent(RoundEndEventKind::TeamDeathMatch));
}

void GameRule_AIBotTeamDeathMatch::ReleaseMatchObjects() {
    ReleaseBotMap();
    RemoveWeaponModels();
}

void GameRule_AIBotTeamDeathMatch::StartMatch() {
    GameRule::StartMatch();
    const BotRoomDataAgent& room = BotRoomDataAgent::GetInstance();
    PrintLog(PrintLevel::Information, "[BOT MATCH] Round Start!! : Level=%d, Weapon=%d", room.GetRoomBotLevel(),
             room.GetRoomWeaponMode());
}

void GameRule_AIBotTeamDeathMatch::OnClientMessage(HCLIENT client, MessageReader message) {
    // Reading the number moves the reader on, so the handler starts behind those 16 bits. Other
    // messages are ignored here.
    if (message.ReadBits(16) == MSG_CS_GRENADEBOOM_INFO) m_Grenades.HandleGrenadeBoom(client, message);
}

// ---- Protection after a respawn

void GameRule_AIBotTeamDeathMatch::OnRespawned(CCharacter* character) {
    // The index goes straight into the array below, so one that is no slot has to be turned away
    // first.
    if (!IsSlot(character->tCharacterIndex)) return;
    float& left = m_afProtection[character->tCharacterIndex];
    // Another respawn while time is left doesn't lengthen it: 1.5 seconds stay 1.5.
    if (left <= 0) left = GetProtectionTime();
}

void GameRule_AIBotTeamDeathMatch::Update(float seconds) {
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        float& left = m_afProtection[static_cast<std::size_t>(slot)];
        // A slot at 0 or below is idle, so the end comes just once, in the update that crosses 0.
        // With 0.01 left, 0.03 seconds lead to -0.02, and the next update passes over the slot.
        if (left <= 0) continue;
        left -= seconds;
        // The slot may have no character by the time its protection runs out.
        CCharacter* const character = left <= 0 ? GetCharacterInSlot(slot) : nullptr;
        if (character) character->StartSuperModeFor(0);
    }
}

void GameRule_AIBotTeamDeathMatch::LogOutClient(HCLIENT /*client*/, std::uint8_t player) {
    // OnRespawned keeps whatever is left, so the next player in this slot would otherwise start
    // with the leaver's remaining time.
    if (IsSlot(player)) m_afProtection[player] = 0;
}

// ---- Shots, hits and kills

void GameRule_AIBotTeamDeathMatch::OnPlayerFire(CCharacter* shooter, DamageStruct& /*hit*/) {
    // Shots by bots are not passed on, so they draw no other bots from here.
    if (shooter->IsPlayingPerson()) NotifyNoise(shooter->m_hObject, BotNoise::Gunshot);
}

void GameRule_AIBotTeamDeathMatch::OnCharacterDamaged(CCharacter* /*victim*/, HOBJECT /*attacker*/, DamageStruct& hit) {
    // The hit is changed in place, so the caller goes on with a damage of 0. A missing round
    // manager counts as no round.
    if (!g_pRoundMgr || !g_pRoundMgr->GetRoundInProgressFlag()) hit.m_fDamageAmount = 0;
}

void GameRule_AIBotTeamDeathMatch::OnCharacterKilled(HOBJECT killer, CCharacter* /*victim*/, DamageStruct& hit) {
    if (!g_pRoundMgr || !g_pRoundMgr->GetRoundInProgressFlag()) return;
    const CCharacter* const character = FindCharacterById(killer);
    // A killer that is no character earns nothing, and neither does a kill by another type of
    // damage.
    if (character && IsOneOf(hit.m_eDamageType, kDamageShot, kDamageMelee))
        g_pRoundMgr->m_EPMgr.CalcEventEP(GetUserNumberOfCharacter(character), kEPHeadShotKilled);
}

// ---- Reports

void GameRule_AIBotTeamDeathMatch::FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) {
    CutBotMatchRewards(report, GetRewardRate());
}

std::unique_ptr<Event::RoundEndBase> GameRule_AIBot_TDMix::GetRoundEndCondition() {
    return std::make_unique<Event::RoundEnd_AIBotMix>();
}

void GameRule_AIBot_TDMix::OnPlayerDie(std::uint8_t victim, std::span<RespawnInfo> /*records*/, std::uint8_t killer,
                                       int /*damageType*/) {
    // Each death is passed on as it comes, since CountDeath itself picks out those between a
    // person and a bot.
    m_Infos.CountDeath(victim, killer);
}

void GameRule_AIBot_TDMix::OnClientExitWorld(GAMEPROTO_SC_HOST_USER_STAT& report, CCharacter* character) {
    m_Infos.FillLeaveReport(report, character);
}

// This covers the people still present; leavers had their counts put into the exit report and
// reset.
void GameRule_AIBot_TDMix::FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) { m_Infos.FillGameEndRecord(report); }
