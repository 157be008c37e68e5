/*
 * Runs a match of the escape on the server, from the VIP's spawn to the verdict and the final
 * report. Region callbacks push a round from stage to stage: hunters set the VIP moving, and he
 * either reaches his own region or dies, which starts the helicopter and a new countdown. Update
 * lets the regions collect who stands at the exit and then lets one of them escape. CheckRoundEnd
 * judges the state that these steps leave behind. SendStage keeps the last stage, so a client who
 * logs in later is told the same.
 */
#include "modes/arcade/escape/rule.h"

#include "character/find_character.h"
#include "modes/arcade/escape/player.h"
#include "modes/arcade/escape/vip.h"
#include "modes/arcade/escape/vip_manager.h"
#include "modes/wave/creeps/way_points.h"
#include "nav/nav_mesh_manager.h"
#include "protocol/escape.h"
#include "protocol/game_end.h"
#include "protocol/object_messages.h"
#include "protocol/way_points.h"
#include "rules/participants.h"
#include "rules/player_records.h"
#include "rules/round_end_checker.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "rules/rule_object.h"
#include "script/script_host.h"
#include "shell/log.h"
#include "shell/log_messages.h"
#include "shell/object_list.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "world/door.h"

#include <algorithm>
#include <utility>

namespace {

constexpr std::uint8_t kHunters = 0, kEscorts = 1;  // teams

constexpr int kLoggedReason = 7;  // however a round ends

// The region names are compared letter for letter with the beginnings of the level's names, so
// their spelling must follow the level.
constexpr const char* kAlarmRegion = "Warnning";
constexpr const char* kMovingRegion = "Moving";
constexpr const char* kExitRegion = "EscapeBL";
constexpr const char* kVipRegion = "EscapeVIP";
constexpr const char* kGateRegion = "GateOpen";

/// Looks at the round whenever it may be over, also inside a death.
class EscapeRoundEnd : public Event::RoundEndBase {
    bool Check() override { return GameRule_EscapeTeamMatch::GetInstance().CheckRoundEnd(); }
};

template <class Message>
void TellDoors(const Message& message) {
    // Goes over a copy, so the loop holds even if a message makes an object leave or join the
    // list.
    for (const HOBJECT object : std::vector(g_pRoundMgr->m_RoundStartObjects))
        if (FindObject<Door>(object)) g_pServer->SendToObject(message, {}, object);
}

void OpenDoors() {
    MessageWriter message = Pack(kObjectMessageUse);
    message.WriteBits(Door::kOpening, 8);
    TellDoors(message);
}

void ResetDoors() {
    MessageWriter message = Pack(kObjectMessageSnapDoor);
    message.WriteBits(1, 1);
    TellDoors(message);
}

void SoundAlarm() {
    MessageWriter message = Pack(MSG_SC_ESCAPE_TEAMMATCH_PLAYLOCALSOUND);
    message.WriteString("EscapeAlram");
    SendToClient(message, {});
}

// A time of -1 stands for a round without a limit. It has to be sorted out before comparisons such
// as "time left <= 0", which it would pass.
bool IsTimed(const CRoundMgr& rounds) { return rounds.m_fRoundTimeLeft != -1; }

bool NeedsNoOpponents() { return GetRoomInfo()->bReadyAtOnce || GetRoomInfo()->bStartWithAnyPlayer; }

/// Teams that have living members. The VIP counts for his own while he is on his way.
std::bitset<kMaxPlayers> FindLivingTeams(const CRoundMgr& rounds) {
    std::bitset<kMaxPlayers> teams;
    for (std::uint8_t slot = 0; slot < kMaxPlayers; ++slot) {
        const std::uint8_t team = rounds.m_TeamTable.GetTeamOfPlayer(slot);
        if (rounds.m_RespawnInfo[slot].IsAliveInRound() && team < kMaxPlayers) teams.set(team);
    }
    const AIVipServerObject* const vip = FindVip();
    // A VIP who still waits at the start doesn't keep his team in the round: if all escorts die
    // before he sets off, living hunters are the only team left and win a counted round.
    if (vip && vip->IsAlive() && !vip->IsControllerIdle()) teams.set(kEscorts);
    return teams;
}

}  // namespace

GameRule_EscapeTeamMatch& GameRule_EscapeTeamMatch::GetInstance() {
    static GameRule_EscapeTeamMatch rule;
    return rule;
}

template <>
GameRule& RuleObject<GameRule_EscapeTeamMatch>() {
    return GameRule_EscapeTeamMatch::GetInstance();
}

std::unique_ptr<AIServerObjectManager> GameRule_EscapeTeamMatch::CreateAIServerObjectManager() {
    return std::make_unique<AIVipServerObjectManager>();
}

std::unique_ptr<Event::RoundEndBase> GameRule_EscapeTeamMatch::GetRoundEndCondition() {
    return std::make_unique<EscapeRoundEnd>();
}

// --- The world and the match

void GameRule_EscapeTeamMatch::OnWorldStarting() {
    m_Regions.ClearRegions();
    m_Helicopter = {};
}

void GameRule_EscapeTeamMatch::OnPostStartWorld() {
    AddRegions();
    ReadScriptValues({{"AIVipCharacterType", &m_nVipType, 0},
                      {"AIVipWeaponButeIndex", &m_nVipWeapon, 0},
                      {"BlackListEscaepUsersMax", &m_nEscapesToWin, 1},
                      {"StartMatchRoundPlayTime", &m_fRoundTime, 180},
                      {"BlackListEscapeLimitTime", &m_fEscapeTime, 60},
                      {"BlackListEscapeRemainTime", &m_fExitTime, 30},
                      {"BlackListEscapeIntervalTime", &m_fEscapeInterval, 0}});
}

void GameRule_EscapeTeamMatch::AddRegions() {
    // AddRegion keeps the first entry of a word, so without the clearing a second call would leave
    // the old boxes and triggers in place.
    m_Regions.ClearRegions();
    const auto add = [this](const char* name, RegionTrigger trigger) {
        if (!m_Regions.AddRegion(name, std::move(trigger)))
            PrintLog(PrintLevel::Information, "The level has no region \"%s\", which the escape needs", name);
    };
    add(kAlarmRegion, {.m_nTeam = kHunters, .m_OnEnter = [](std::uint8_t, const LTVector&) { SoundAlarm(); }});
    add(kMovingRegion, {.m_nTeam = kHunters, .m_OnEnter = [this](std::uint8_t player, const LTVector& place) {
                            AIVipServerObject* const vip = FindVip();
                            if (!vip || !vip->IsAlive()) return;
                            vip->RequestReadyState();
                            SendStage(kEscapeVipMoves, player, place);
                        }});
    // Repeats so that m_AtExit is filled afresh with each update: whoever steps out of the region
    // is no longer waiting in the next one.
    add(kExitRegion, {.m_bRepeats = true,
                      .m_nTeam = kHunters,
                      .m_OnEnter = [this](std::uint8_t player, const LTVector&) { m_AtExit.set(player); }});
    add(kVipRegion, {.m_bForVip = true, .m_OnEnter = [this](std::uint8_t, const LTVector&) {
                         AIVipServerObject* const vip = FindVip();
                         if (!vip || !vip->IsAlive()) return;
                         // CheckRoundEnd asks IsEscaped, so he must be marked before the round is
                         // judged.
                         vip->OnEscaped();
                         SendStage(kEscapeVipEscaped);
                         CheckRoundEnd();  // nobody catches him any more
                     }});
    add(kGateRegion, {.m_nTeam = kHunters, .m_OnEnter = [](std::uint8_t, const LTVector&) { OpenDoors(); }});
}

void GameRule_EscapeTeamMatch::OnRoomInfoSet(CRoundMgr& /*roundMgr*/, std::span<UserInfo> /*users*/) {
    LoadMapNavigation();
}

/// The next match of the world needs the regions.
void GameRule_EscapeTeamMatch::ReleaseMatchObjects() {
    m_Regions.ResetRegions();
    m_Helicopter = {};
}

// --- The course of a round

void GameRule_EscapeTeamMatch::OnRoundStart() {
    // Only the EscapeRound part is wiped. The event counts, the kills and escapes of the players
    // and the record of who knows the way points carry over to the next round.
    static_cast<EscapeRound&>(*this) = {};
    SpawnVip();
    ResetDoors();
    SendStage(kEscapeWaiting);
    g_pRoundMgr->StartRoundTimer(m_fRoundTime);
    // Must come before UpdateEscapePhase, because the reset also disarms the regions that it
    // enables.
    m_Regions.ResetRegions();
    UpdateEscapePhase();  // a room may have no freeze time that could end
    m_Helicopter.ResetForRound();
    for (const CCharacter* const character : g_pCharacterMgr->GetSlots()) {  // also who only watches
        const HCLIENT client = GetClientOf(character);
        if (client && !IsLoading(character->tCharacterIndex)) SendWaypoints(client, character->tCharacterIndex);
    }
}

void GameRule_EscapeTeamMatch::SpawnVip() {
    AIVipServerObjectManager* const manager = GetVipManager();
    AIVipServerObject* const vip = manager ? manager->CreateVip(m_nVipType, m_nVipWeapon, kEscorts) : nullptr;
    if (vip) vip->Respawn(false, 0, -1);
}

void GameRule_EscapeTeamMatch::UpdateEscapePhase() {
    // kExitRegion isn't among them, as the VIP's death enables it. A second call in the same round
    // changes nothing: EnableRegion leaves m_bFired alone, so an alarm that has sounded stays
    // silent.
    for (const char* const name : {kAlarmRegion, kMovingRegion, kVipRegion, kGateRegion}) m_Regions.EnableRegion(name);
}

void GameRule_EscapeTeamMatch::Update(float seconds) {
    if (AIVipServerObjectManager* const manager = GetVipManager()) manager->Update(seconds);
    // The order matters: the exit region fills m_AtExit here, and LetEscape empties it in the same
    // update.
    m_Regions.Update();
    LetEscape();
    m_Helicopter.Update();
    m_fEscapePause = std::max(m_fEscapePause - seconds, 0.0f);
    if (m_bExitOpen || !IsExitOpen()) return;
    m_bExitOpen = true;
    SendStage(kEscapeExitOpen);
}

bool GameRule_EscapeTeamMatch::IsExitOpen() const {
    // The exit belongs to the end of the countdown: with 60 seconds from the death on and an
    // m_fExitTime of 30, it stays shut for the first 30. It shuts again once enough hunters are
    // away. IsTimed keeps out -1, which would pass as less than 30.
    return g_pRoundMgr && g_pRoundMgr->m_bRoundStarted && m_bVipDead && m_nEscaped < m_nEscapesToWin &&
           IsTimed(*g_pRoundMgr) && g_pRoundMgr->m_fRoundTimeLeft <= m_fExitTime;
}

/// One at a time. Who is away already makes room for the others, but counts again when he is alone.
void GameRule_EscapeTeamMatch::LetEscape() {
    // Taken out before the checks, so visits while the exit is shut or the pause runs are
    // forgotten rather than saved up.
    const std::bitset<kMaxPlayers> waiting = std::exchange(m_AtExit, {});
    if (waiting.none() || !IsExitOpen() || m_fEscapePause > 0) return;
    m_fEscapePause = m_fEscapeInterval;
    ++m_nEscaped;
    GamePlayer_EscapeTeamMatch* next = nullptr;
    ForEachPerson<GamePlayer_EscapeTeamMatch>(IsLiving, [&](GamePlayer_EscapeTeamMatch& player) {
        // Keeps the first who waits and swaps him only for somebody who hasn't escaped yet. If A
        // has escaped, B and C haven't, and they come in this order, A gives way to B and C
        // changes nothing.
        if (waiting.test(player.tCharacterIndex) && (!next || (next->HasEscaped() && !player.HasEscaped())))
            next = &player;
    });
    if (!next) return;
    next->SetEscaped();
    CountEvent(EscapeEvent::PlayerEscaped, next->tCharacterIndex);
}

void GameRule_EscapeTeamMatch::OnCharacterKilled(HOBJECT killer, CCharacter* victim, DamageStruct& /*hit*/) {
    // Only the first death of the VIP in a running round gets past this. The cast also gives null
    // for a null victim.
    if (!g_pRoundMgr || !g_pRoundMgr->m_bRoundStarted || m_bVipDead || !dynamic_cast<AIVipServerObject*>(victim))
        return;
    // Sets m_bVipDead and puts the other EscapeRound fields back to their defaults, so escapes are
    // counted from 0 and the exit can be announced.
    static_cast<EscapeRound&>(*this) = {.m_bVipDead = true};
    m_Regions.EnableRegion(kExitRegion);
    SendStage(kEscapeVipDead);
    m_Helicopter.StartFlight();
    g_pRoundMgr->StartRoundTimer(m_fEscapeTime);
    g_pRoundMgr->SendRoundTime();
    // When no character is found for the killer, the kill isn't counted, not even in the event
    // totals.
    if (const CCharacter* const character = FindCharacterById(killer))
        CountEvent(EscapeEvent::VipKilled, character->tCharacterIndex);
}

// --- How a round ends

bool GameRule_EscapeTeamMatch::CheckRoundEnd() {
    if (!g_pRoundMgr || !g_pRoundMgr->m_bRoundStarted || g_pRoundMgr->m_bNoForceEnd) return false;
    CRoundMgr& rounds = *g_pRoundMgr;
    if (!NeedsNoOpponents() && rounds.m_TeamTable.CountTeamsWithPlayers() <= 1) {
        PrintLogMsg(kLogOneTeamLeft);
        return EndRound(rounds, FindTeamWithPlayers(rounds));
    }
    // Stands before the look at the living, so hunters who have sent enough people out win even if
    // none of them is alive any more.
    if (m_bVipDead && m_nEscaped >= m_nEscapesToWin) return EndRound(rounds, kHunters);
    const AIVipServerObject* const vip = FindVip();
    if (vip && vip->IsAlive() && vip->IsEscaped() && IsTimed(rounds) && rounds.m_fRoundTimeLeft >= 0) {
        CountEvent(EscapeEvent::VipEscaped);
        return EndRound(rounds, kEscorts);
    }

    const std::bitset<kMaxPlayers> living = FindLivingTeams(rounds);
    if (living.none()) return EndRound(rounds, kNoTeam);
    // Outside a counted round a lone living team plays on.
    if (rounds.m_bCountedRound && living.count() == 1) {
        std::uint8_t winner = 0;
        while (!living.test(winner)) ++winner;
        if (winner == kHunters) CountEvent(EscapeEvent::Team0LeftAlone);
        if (winner == kEscorts) CountEvent(EscapeEvent::Team1LeftAlone);
        return EndRound(rounds, winner);
    }
    // Time ends a round only while the VIP still waits or the exit is open. In the other stages,
    // such as with the VIP on his way, 0 seconds left change nothing here.
    if (!IsTimed(rounds) || rounds.m_fRoundTimeLeft > 0 || !IsOneOf(m_nStage, kEscapeWaiting, kEscapeExitOpen))
        return false;
    CountEvent(m_nStage == kEscapeWaiting ? EscapeEvent::TimeOverWaiting : EscapeEvent::TimeOverAtExit);
    // Either the hunters never set the VIP moving, or too few of them got away after his death, so
    // both cases go to the escorts.
    return EndRound(rounds, kEscorts, true);
}

bool GameRule_EscapeTeamMatch::EndRound(CRoundMgr& rounds, std::uint8_t winner, bool timeOver) {
    PrintLogMsg(kLogRoundEndReason, kLoggedReason);
    rounds.EndRound({.m_nRoundWinner = winner, .m_bTimeOver = timeOver});
    return true;
}

void GameRule_EscapeTeamMatch::OnRoundEnd(RoundResult& /*result*/) {
    m_Regions.ResetRegions();
    SendStage(kEscapeRoundOver);
}

// --- Clients

void GameRule_EscapeTeamMatch::LogInClient(HCLIENT client, std::uint8_t player) {
    // For SendToClient a null client is everybody, so without this check the answer to one login
    // would go to all.
    if (!client) return;
    if (AIVipServerObjectManager* const manager = GetVipManager()) manager->QueueVipForClient(client);
    m_Helicopter.SendStateTo(client);
    SendWaypoints(client, player);
    TellStage(client);
}

void GameRule_EscapeTeamMatch::LogOutClient(HCLIENT client, std::uint8_t player) {
    if (AIVipServerObjectManager* const manager = GetVipManager()) manager->RemoveClientRequests(client);
    // The next client on this slot has to get the way points himself.
    if (player < kMaxPlayers) m_KnowsWayPoints.reset(player);
}

void GameRule_EscapeTeamMatch::SendWaypoints(HCLIENT client, std::uint8_t player) {
    // Login and round start both come here, and the bit makes sure that a client gets the points
    // once.
    if (player >= kMaxPlayers || m_KnowsWayPoints.test(player)) return;
    m_KnowsWayPoints.set(player);
    for (int number = 0; number < kHelicopterPoints; ++number) {
        const WayPoint* const point = FindHelicopterPoint(number);
        if (!point) continue;
        GAMEPROTO_SC_ESCAPE_TEAMMATCH_WAYPOINT notice;
        notice.m_Point = {.m_nIndex = static_cast<std::uint16_t>(point->m_nIndex),
                          .m_nType = static_cast<std::uint8_t>(point->m_nType),
                          .m_Name = point->m_Name,
                          .m_fTime = point->m_fTime};
        notice.m_vPosition = point->m_vPosition;
        SendToClient(Pack(MSG_SC_ESCAPE_TEAMMATCH_WAYPOINT, notice), client);
    }
}

void GameRule_EscapeTeamMatch::SendStage(EscapeStage stage, std::uint8_t player, const LTVector& place) {
    // Stored first, as TellStage sends what is stored: now to all, later to a client who logs in.
    m_nStage = stage;
    m_nStagePlayer = player;
    m_vStagePlace = place;
    TellStage({});
}

void GameRule_EscapeTeamMatch::TellStage(HCLIENT client) const {
    GAMEPROTO_SC_ESCAPE_TEAMMATCH_STAGE notice;
    notice.m_nStage = m_nStage;
    notice.m_nPlayer = m_nStagePlayer;
    notice.m_vPosition = m_vStagePlace;
    SendToClient(Pack(MSG_SC_ESCAPE_TEAMMATCH_STAGE, notice), client);
}

// --- The report

void GameRule_EscapeTeamMatch::SetCountedUser(std::uint8_t player) {
    // A slot can change hands during a match, and the newcomer must not inherit the kills and
    // escapes of the one before him.
    if (m_CountedUsers.IsSomebodyElse(player)) m_anVipKills[player] = m_anEscapes[player] = 0;
}

void GameRule_EscapeTeamMatch::CountEvent(EscapeEvent event, std::uint8_t player) {
    ++m_anEvents[static_cast<std::size_t>(event)];
    if (player >= kMaxPlayers) return;
    SetCountedUser(player);
    if (event == EscapeEvent::VipKilled) ++m_anVipKills[player];
    if (event == EscapeEvent::PlayerEscaped) ++m_anEscapes[player];
}

void GameRule_EscapeTeamMatch::FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) {
    report.m_nRoundEndReasons = {};
    report.m_nEscapeEvents = m_anEvents;
    // Clears the numbers of slots that have changed hands without an event since, before they are
    // copied.
    for (std::uint8_t slot = 0; slot < kMaxPlayers; ++slot) SetCountedUser(slot);
    std::ranges::copy(m_anVipKills, report.m_nVIPKills.begin());
    std::ranges::copy(m_anEscapes, report.m_nEscapes.begin());
}
