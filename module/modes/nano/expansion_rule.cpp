/*
 * Holds what the whole match shares about the expansion: tuning from the scripts, the flags that
 * admit a terminator, the grenades that can still infect, and the counts for the final report.
 * Players reach it through the singleton. A throw passes from OnThrowGrenade to the thrower, who
 * comes back with AddParasiteGrenade and AddExpansionStat, and Update then runs the clocks of both
 * down. Grenades and parasites end with the round, the terminator's flags at the next StartMatch.
 */
#include "modes/nano/expansion_rule.h"

#include "character/character_mgr.h"
#include "data/host_tables.h"
#include "data/table_searches.h"
#include "modes/nano/expansion.h"
#include "modes/nano/expansion_player.h"
#include "protocol/game_end.h"
#include "protocol/throwing.h"
#include "rules/rule_object.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/room_info.h"

#include <algorithm>

bool IsZeda4ExpansionActive() {
    const RoomInfo& room = *GetRoomInfo();
    // bStartWithAnyPlayer is enough by itself, whatever the game type; otherwise both the type and
    // the room's switch are needed.
    return room.bStartWithAnyPlayer || (room.nGameType == kGameTypeZeda4Expansion && room.bZeda4Expansion);
}

GameRule_Zeda4ModeExpansion& GameRule_Zeda4ModeExpansion::GetInstance() {
    static GameRule_Zeda4ModeExpansion rule;
    return rule;
}

template <>
GameRule& RuleObject<GameRule_Zeda4ModeExpansion>() {
    // Hands out the singleton and no second object, since the players set flags and add grenades
    // through GetInstance and both sides must see the same ones.
    return GameRule_Zeda4ModeExpansion::GetInstance();
}

const char* GameRule_Zeda4ModeExpansion::GetPlayerClass() {
    return IsZeda4ExpansionActive() ? "GamePlayer_Zeda4ModeExpansion" : GameRule::GetPlayerClass();
}

const char* GameRule_Zeda4ModeExpansion::GetAIClass() {
    return IsZeda4ExpansionActive() ? "GameAIObj_Zeda4ModeExpansion" : GameRule::GetAIClass();
}

// ---- The course of a match

void GameRule_Zeda4ModeExpansion::OnRoomInfoSet(CRoundMgr&, std::span<UserInfo>) {
    ReportMissingTables({kHumanBossTable, kZeda4PlayerCountTable, kZeda4HealthTable});
    ReportMissingPlayerCounts(kZeda4PlayerCountTable, &FindRowCovering);
    // Missing tables are reported in other modes too; the scripts are read only for an active
    // expansion.
    if (!IsZeda4ExpansionActive()) return;
    ReadScriptValues({{"Zeda4_Expansion_MaxParasiteInfectionCount", &m_Tuning.m_nMaxInfections},
                      {"Zeda4_Expansion_DecisionNanoAlivePlayerCount", &m_Tuning.m_nTerminatorPlayers},
                      {"Zeda4_Expansion_StartArchDevilTerminatorHP", &m_Tuning.m_nTerminatorHealth},
                      {"Zeda4_Expansion_HumanBossRecoverHP", &m_Tuning.m_nBossRecovery},
                      {"Zeda4_Expansion_ParasiteGrenade_BoomTime", &m_Tuning.m_nGrenadeTime},
                      {"Zeda4_Expansion_ParasiteMaxHelth", &m_Tuning.m_nParasiteHealth},
                      {"Zeda4_Expansion_ParasiteInfectionTime", &m_Tuning.m_fInfectionTime},
                      {"Zeda4_Expansion_MaxParasiteCountPerRound", &m_Tuning.m_nParasitesPerRound},
                      {"Zeda4_Expansion_DecreaseHPByParasiteSkill", &m_Tuning.m_nParasiteSkillHealth}});
}

void GameRule_Zeda4ModeExpansion::StartMatch() {
    GameRule::StartMatch();
    if (!IsZeda4ExpansionActive()) return;
    m_bTerminatorDecided = m_bHumanBoss = false;
    // Stays 0 until OnNanoHPTable counts, so a positive player minimum holds the terminator back
    // until then.
    m_nInPlay = 0;
    for (CCharacter* const character : g_pCharacterMgr->GetSlots())
        if (auto* const player = dynamic_cast<GamePlayer_Zeda4ModeExpansion*>(character)) player->BeginRound();
}

void GameRule_Zeda4ModeExpansion::LogInClient(HCLIENT client, std::uint8_t) {
    // A client who comes in later learns here of parasites that were announced before he was
    // there.
    for (const CCharacter* const character : g_pCharacterMgr->GetSlots())
        if (const auto* const fighter = dynamic_cast<const ExpansionFighter*>(character))
            fighter->TellOfParasite(client);
}

void GameRule_Zeda4ModeExpansion::Update(float seconds) {
    if (!IsZeda4ExpansionActive()) return;
    // The predicate also does the counting down, once for each grenade. One with 0.05 s left goes
    // at a step of 0.1 s; one that lands exactly on 0 stays until the next update.
    std::erase_if(m_Grenades, [=](Grenade& grenade) { return (grenade.m_fTimeLeft -= seconds) < 0; });
    // A closed window must not go on, or each further update would count another miss.
    if (m_fWindowLeft <= 0) return;
    m_fWindowLeft -= seconds;
    if (m_fWindowLeft <= 0) AddExpansionStat(ExpansionStat::WindowsMissed);
}

void GameRule_Zeda4ModeExpansion::OnRoundEnd(RoundResult&) {
    if (!IsZeda4ExpansionActive()) return;
    m_Grenades.clear();
    for (CCharacter* const character : g_pCharacterMgr->GetSlots())
        if (auto* const fighter = dynamic_cast<ExpansionFighter*>(character)) fighter->ClearParasite();
}

void GameRule_Zeda4ModeExpansion::FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) {
    if (!IsZeda4ExpansionActive()) return;
    report.m_nZeda4Stats = m_anStat;
    for (std::uint8_t slot = 0; slot < kMaxPlayers; ++slot)
        if (const auto* player = dynamic_cast<GamePlayer_Zeda4ModeExpansion*>(g_pCharacterMgr->GetCharacter(slot)))
            report.m_nParasitesRemoved[slot] = player->GetParasitesRemoved();
}

void GameRule_Zeda4ModeExpansion::OnNanoHPTable() {
    // Kept as a number: players who leave later do not lower it for the terminator's condition.
    if (IsZeda4ExpansionActive()) m_nInPlay = g_pCharacterMgr->CountCharactersInPlay();
}

// ---- Parasites and the terminator

void GameRule_Zeda4ModeExpansion::OnThrowGrenade(CCharacter* thrower, const GAMEPROTO_SC_THROWGRENADE& grenade) {
    if (auto* const player = dynamic_cast<GamePlayer_Zeda4ModeExpansion*>(thrower))
        player->OnGrenadeThrown(grenade.m_nWeaponId);
}

bool GameRule_Zeda4ModeExpansion::CanActivateArchDevilTerminator() const {
    // With a minimum of 12, a match that began with 10 in play gets no terminator, boss or not.
    return !m_bTerminatorDecided && m_bHumanBoss && m_nInPlay >= m_Tuning.m_nTerminatorPlayers;
}

void GameRule_Zeda4ModeExpansion::AddExpansionStat(ExpansionStat stat) {
    ++m_anStat[static_cast<int>(stat)];
    // There is one window for everybody, and each throw starts it anew. A throw while it is open
    // replaces it, without a miss being counted for the earlier one.
    if (stat == ExpansionStat::GrenadesThrown) m_fWindowLeft = static_cast<float>(m_Tuning.m_nGrenadeTime);
    if (stat != ExpansionStat::InfectionsStarted || m_fWindowLeft <= 0) return;
    // Closed before counting, so only the first infection of a window is in time. With a grenade
    // time of 10 and an infection after 4 s, the remaining 6 become 0 and Update finds no miss.
    // The call below ends at the check above, as its stat is not InfectionsStarted.
    m_fWindowLeft = 0;
    AddExpansionStat(ExpansionStat::InfectionsInTime);
}

void GameRule_Zeda4ModeExpansion::AddParasiteGrenade(std::uint8_t thrower) {
    // While his earlier grenade is listed, a new one adds neither time nor infections. That holds
    // even if the earlier one has no infections left, until its time is up.
    if (std::ranges::find(m_Grenades, thrower, &Grenade::m_nThrower) != m_Grenades.end()) return;
    m_Grenades.push_back({thrower, m_Tuning.m_nMaxInfections, static_cast<float>(m_Tuning.m_nGrenadeTime)});
}

bool GameRule_Zeda4ModeExpansion::UseParasiteGrenadeInfection(std::uint8_t thrower) {
    const auto grenade = std::ranges::find(m_Grenades, thrower, &Grenade::m_nThrower);
    // Each call that returns true spends one infection: with a maximum of 2 the answers are true,
    // true, false. Ask only when the infection is to happen.
    if (grenade == m_Grenades.end() || grenade->m_nInfectionsLeft <= 0) return false;
    --grenade->m_nInfectionsLeft;
    return true;
}
