/*
 * Runs a match in which kills carry players up a ladder of levels until one is at the top or the
 * time is over. StartMatch clears the state of the last match and puts the characters into
 * m_Ranking; from then on Update drives the opening count, the phase timer and the players, in
 * this order. Kills arrive in OnCharacterKilled, late players in LogInClient, and both lead to
 * SendScores, which sorts the ranking before it sends it. The front entry is therefore the leader
 * only as of the last sort. Once m_bDecided is set, further kills are ignored; after a win or the
 * end of the time the phase timer ends the game.
 */
#include "modes/arcade/master/rule.h"

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "data/text_values.h"
#include "equipment/weapon.h"
#include "modes/arcade/master/player.h"
#include "modes/kings/start_points.h"
#include "protocol/game_end.h"
#include "protocol/round.h"
#include "protocol/weapon_master.h"
#include "rules/participants.h"
#include "rules/player_records.h"
#include "rules/resume.h"
#include "rules/round_mgr.h"
#include "rules/rule_object.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <algorithm>
#include <functional>
#include <optional>
#include <utility>

namespace {

using Player = PlayerController_WeaponMaster;

// The count sends 9 down to 0 at steps of one second, about ten seconds in all, so this phase ends
// after it.
constexpr std::uint32_t kOpeningTime = 12000;  // ms
constexpr std::uint32_t kResultTime = 5000;    // ms
constexpr float kCatchUpInterval = 30;         // seconds
constexpr int kHighestCatchUpLevel = 7;

template <class Step>
void ForEachMaster(Step&& step) {
    ForEachPerson<Player>(PlaysInMatch, step);
}

// Null for an empty slot and for a computer player, whose class does not derive from Player.
Player* FindPlayer(int slot) { return dynamic_cast<Player*>(g_pCharacterMgr->GetCharacter(slot)); }

GAMEPROTO_SC_WEAPONMASTER_PLAYER_SCOREDATA::Row MakeRow(const WeaponMasterScoreEntry& entry, int place) {
    // The fields are signed bytes: 200 kills go out as 127 instead of wrapping to a negative
    // number.
    const auto toByte = [](int value) { return static_cast<std::int8_t>(std::min(value, 127)); };
    GAMEPROTO_SC_WEAPONMASTER_PLAYER_SCOREDATA::Row row{
        .m_nTeam = static_cast<std::int8_t>(GetTeamOfSlotIndex(entry.m_nPlayer)),
        .m_nPlayer = static_cast<std::int8_t>(entry.m_nPlayer),
        .m_nKills = toByte(entry.m_nKills),
        .m_nDeaths = toByte(entry.m_nDeaths),
        .m_nLevel = toByte(entry.m_nLevel),
        .m_nPoints = static_cast<std::int16_t>(std::min(entry.m_nPoints, 0x7FFF)),
        .m_bNewcomer = entry.m_bNewcomer,
        .m_nPlace = static_cast<std::int8_t>(place)};
    const CCharacter* const character = g_pCharacterMgr->GetCharacter(entry.m_nPlayer);
    // Computer players, and entries whose character is gone, keep the default ping and observer
    // flag.
    if (!character || character->m_nCharacterKind == kCharacterComputer) return row;
    row.m_nPing = static_cast<std::uint16_t>(std::min(character->m_nPing, 0xFFFFu));
    const UserInfo* const user = GetPresentUser(entry.m_nPlayer);
    row.m_bObserver = user && user->bObserver;
    return row;
}

}  // namespace

// ---- The opening count

void GameRule_CommonUIMode::StartMatch() {
    GameRule::StartMatch();
    // Assigning the base part resets the whole count. When GoesOnInRound holds, the count is
    // finished at once, its timer is not started, and OnCountFinished is not called.
    static_cast<OpeningCount&>(*this) = {.m_bCountFinished = GoesOnInRound()};
    if (!m_bCountFinished) m_CountTimer.Start(static_cast<std::uint32_t>(GetCountInterval()));
}

void GameRule_CommonUIMode::Update(float) {
    if (m_bCountFinished || m_CountTimer.m_nDuration == 0) return;
    m_CountTimer.Update(g_pServer->Milliseconds());
    if (!m_CountTimer.m_bDone) return;
    // With nine steps the first second sends 9 - 0 = 9; the tenth sends 0, m_nStepsSent becomes
    // 10, and the count is over.
    SendCount(GetCountNumber() - m_nStepsSent);
    if (++m_nStepsSent <= GetCountNumber()) {
        m_CountTimer.Start(m_CountTimer.m_nDuration);
        return;
    }
    m_CountTimer = {};
    // Set before the callback, so that whatever it calls finds the count finished.
    m_bCountFinished = true;
    OnCountFinished();
}

void GameRule_CommonUIMode::SendCount(int stepsLeft) const {
    SendToClient(Pack(MSG_SC_COMMON_UI_MODE_COUNT_INFO,
                      GAMEPROTO_SC_COMMON_UI_MODE_COUNT_INFO{.m_nSteps = GetCountNumber(), .m_nStepsLeft = stepsLeft}),
                 {});
}

// ---- Worlds and matches

GameRule_WeaponMaster::GameRule_WeaponMaster() = default;
GameRule_WeaponMaster::~GameRule_WeaponMaster() = default;

GameRule_WeaponMaster& GameRule_WeaponMaster::GetInstance() {
    static GameRule_WeaponMaster rule;
    return rule;
}

template <>
GameRule& RuleObject<GameRule_WeaponMaster>() {
    return GameRule_WeaponMaster::GetInstance();
}

// Falls back to the usual points between OnWorldStarting, which drops the own ones, and
// OnPostStartWorld, which makes new ones.
GameStartPoint* GameRule_WeaponMaster::GetGameStartPoint(GameStartPoint* usual) {
    return m_pStartPoints ? m_pStartPoints.get() : usual;
}

void GameRule_WeaponMaster::OnWorldStarting() { m_pStartPoints.reset(); }
/// Everybody starts anywhere, as in the Kings mode.
void GameRule_WeaponMaster::OnPostStartWorld() { m_pStartPoints = std::make_unique<GameStartPoint_KingsMode>(); }
void GameRule_WeaponMaster::OnRoomInfoSet(CRoundMgr&, std::span<UserInfo>) { m_Levels.Load(); }

void GameRule_WeaponMaster::StartMatch() {
    GameRule_CommonUIMode::StartMatch();
    // Clears ranking, phase and decision, but not m_Levels and m_pStartPoints, which belong to the
    // room and the world.
    static_cast<WeaponMasterMatch&>(*this) = {};
    for (CCharacter* const character : g_pCharacterMgr->GetSlots()) {  // the clients hear who only watches
        if (!character) continue;
        auto* const player = dynamic_cast<Player*>(character);
        if (player) player->BeginMatch();
        m_Ranking.push_back({.m_nPlayer = character->tCharacterIndex});
        if (!player || !m_bCountFinished) continue;
        player->ResumeMatch();
        // The entry has to exist by now, because RefreshEntry ignores players without one.
        player->RefreshRank();
    }
    SendScores(false);
    if (m_bCountFinished)
        SendLogInInfo({});
    else
        EnterPhase(WeaponMasterPhase::Opening);
}

void GameRule_WeaponMaster::OnCountFinished() {
    ForEachMaster([](Player& player) { player.EnsureLevelWeapon(); });
}

void GameRule_WeaponMaster::Update(float seconds) {
    GameRule_CommonUIMode::Update(seconds);
    UpdatePhase();
    ForEachMaster([seconds](Player& player) { player.UpdateFrame(seconds); });
}

// The timer is cleared first, so that a new phase counts its full time: 12 s for the opening and 5
// s for both endings. Only the opening sends a notice of its own.
void GameRule_WeaponMaster::EnterPhase(WeaponMasterPhase phase) {
    if (phase == WeaponMasterPhase::Opening) SendLogInInfo({});
    m_nPhase = phase;
    m_PhaseTimer = {};
    m_PhaseTimer.Start(phase == WeaponMasterPhase::Opening ? kOpeningTime : kResultTime);
}

void GameRule_WeaponMaster::UpdatePhase() {
    if (m_nPhase == WeaponMasterPhase::None) return;
    m_PhaseTimer.Update(g_pServer->Milliseconds());
    if (!m_PhaseTimer.m_bDone) return;
    // The phase is cleared before its action, so the action runs once and a phase entered during
    // it is not lost.
    const WeaponMasterPhase phase = std::exchange(m_nPhase, WeaponMasterPhase::None);
    if (phase == WeaponMasterPhase::Opening)
        SendCount(0);
    else if (g_pRoundMgr && !g_pRoundMgr->m_bGameEnded)
        g_pRoundMgr->OnGameEnd();
}

/// One below whoever is last of those who fight.
void GameRule_WeaponMaster::UpdateCatchUpLevel() {
    // Starts at the top, so the value stays there when nobody is in the world; that case then
    // counts as level 1.
    int lowest = m_Levels.GetTop();
    ForEachPerson<Player>(IsInWorld, [&](const Player& player) { lowest = std::min(lowest, player.GetLevel()); });
    if (lowest == m_Levels.GetTop()) lowest = 1;
    // Lowest 5 gives 4, lowest 1 gives 0 and is raised to 1, lowest 10 gives 9 and is cut to 7.
    m_nCatchUpLevel = std::clamp(lowest - 1, 1, kHighestCatchUpLevel);
}

void GameRule_WeaponMaster::UpdateRespawn(std::span<RespawnInfo> records, CRoundMgr& roundMgr, float seconds) {
    GameRule::UpdateRespawn(records, roundMgr, seconds);
    // Latecomers get a level that can be up to 30 seconds old; until the first update it is 1.
    m_fCatchUpTime += seconds;
    if (m_fCatchUpTime < kCatchUpInterval) return;
    m_fCatchUpTime = 0;
    UpdateCatchUpLevel();
}

// ---- Players who come and go

/// Who has loaded since the match began has his place already.
void GameRule_WeaponMaster::LogInClient(HCLIENT client, std::uint8_t slot) {
    // Only a slot without an entry is set up here, so nobody loses the level he already has by
    // logging in.
    if (!FindEntry(slot)) {
        if (Player* const player = FindPlayer(slot)) {
            // Whoever was moved here from another server keeps his state; anybody else begins at
            // the catch-up level.
            const bool wasElsewhere = g_pRoundMgr->m_bResumedRound && FindResumeRecord(slot);
            if (wasElsewhere)
                player->ResumeMatch();
            else
                player->SetLevel(m_nCatchUpLevel);
            m_Ranking.push_back({.m_nPlayer = slot, .m_nLevel = player->GetLevel(), .m_bNewcomer = true});
            if (wasElsewhere) player->RefreshRank();
        }
        SendLogInInfo(client);
    }
    SendScores(m_bLeader);
}

void GameRule_WeaponMaster::LogOutClient(HCLIENT, std::uint8_t slot) {
    std::erase_if(m_Ranking, [slot](const WeaponMasterScoreEntry& entry) { return entry.m_nPlayer == slot; });
    if (g_pRoundMgr && !g_pRoundMgr->m_bGameEnded) SendScores(m_bLeader);
}

void GameRule_WeaponMaster::SendLogInInfo(HCLIENT client) const {
    // Step -1 tells that the count is over; during the count a client gets the steps sent so far
    // and can join in.
    GAMEPROTO_SC_WEAPONMASTER_LOGIN_INFO notice{.m_bToOne = static_cast<bool>(client), .m_nStep = -1};
    if (!m_bCountFinished) {
        notice.m_nStep = m_nStepsSent;
        if (!m_Ranking.empty()) notice.m_nLeader = static_cast<std::int8_t>(m_Ranking.front().m_nPlayer);
    }
    SendToClient(Pack(MSG_SC_WEAPONMASTER_LOGIN_INFO, notice), client);
}

// ---- The ranking

WeaponMasterScoreEntry* GameRule_WeaponMaster::FindEntry(std::uint8_t player) {
    // Points into m_Ranking, so it must not be kept across a push, an erase or a sort.
    const auto entry = std::ranges::find(m_Ranking, player, &WeaponMasterScoreEntry::m_nPlayer);
    return entry != m_Ranking.end() ? &*entry : nullptr;
}

void GameRule_WeaponMaster::RefreshEntry(const WeaponMasterScoreEntry& entry) {
    WeaponMasterScoreEntry* const old = FindEntry(entry.m_nPlayer);
    if (!old) return;
    *old = entry;
    // Stays set for the rest of the match, so the scores sent at logins and logouts go on naming a
    // leader.
    m_bLeader |= entry.m_nKills > 0;
}

void GameRule_WeaponMaster::SortRanking() {
    // Level counts before kills: level 5 with 2 kills stands above level 4 with 9. Equals keep
    // their former order, so the list doesn't jump.
    std::ranges::stable_sort(m_Ranking, std::ranges::greater(), [](const WeaponMasterScoreEntry& entry) {
        return std::pair(entry.m_nLevel, entry.m_nKills);
    });
}

void GameRule_WeaponMaster::SendScores(bool withLeader) {
    // Nothing is sorted or sent while fewer than two take part.
    if (m_Ranking.size() < 2) return;
    SortRanking();
    GAMEPROTO_SC_WEAPONMASTER_PLAYER_SCOREDATA scores{.m_nLastLevel =
                                                          static_cast<std::int8_t>(m_Levels.GetPoolLevel())};
    for (const WeaponMasterScoreEntry& entry : m_Ranking)
        scores.m_Rows.push_back(MakeRow(entry, static_cast<int>(scores.m_Rows.size())));
    if (withLeader) scores.m_nLeader = scores.m_Rows.front().m_nPlayer;
    SendToClient(Pack(MSG_SC_WEAPONMASTER_PLAYER_SCOREDATA, scores), {});
    const UserInfo* const leader = withLeader ? GetPresentUser(m_Ranking.front().m_nPlayer) : nullptr;
    if (leader && g_pRoundMgr) g_pRoundMgr->SetSyncValue173(leader->nUserNumber);
}

// ---- Kills, and who wins

void GameRule_WeaponMaster::OnCharacterKilled(HOBJECT killer, CCharacter* victim, DamageStruct& hit) {
    if (m_bDecided || !victim) return;
    auto* const player = dynamic_cast<Player*>(g_pCharacterMgr->GetCharacterByHandle(killer));
    // The killer is no person. Then only a dying person's death is counted here, and the scores go
    // out without a leader.
    if (!player) {
        if (auto* const dying = dynamic_cast<Player*>(victim)) {
            ++dying->m_nDeaths;
            dying->RefreshRank();
        }
        return SendScores(false);
    }
    // The victim handles the kill first; the killer is asked afterwards, so that a level gained by
    // it can win.
    victim->OnKilledBy(player, victim->tCharacterIndex, hit.m_tWeaponType);
    if (player->IsAtTop()) {
        Crown(GetUserNumberOfCharacter(player));
        AnnounceWinner(player, static_cast<std::int16_t>(hit.m_tWeaponType), true, false);
    }
    SendScores(true);
}

/// The report follows, also if he leaves before it.
void GameRule_WeaponMaster::Crown(int userNumber) {
    m_bDecided = true;
    // FillGameEndRecord falls back on this number when no player at the top is left.
    m_nMaster = userNumber;
    EnterPhase(WeaponMasterPhase::Won);
}

void GameRule_WeaponMaster::AnnounceWinner(const CCharacter* winner, int weaponId, bool byKill, bool lastOne) {
    m_bDecided = true;
    SendToClient(Pack(MSG_SC_WEAPONMASTER_WINTEAM_INFO,
                      GAMEPROTO_SC_WEAPONMASTER_WINTEAM_INFO{
                          .m_nWinner = winner ? static_cast<std::int8_t>(winner->tCharacterIndex) : std::int8_t{-1},
                          .m_nWeaponId = static_cast<std::int16_t>(weaponId),
                          .m_bByKill = byKill,
                          .m_bLastOne = lastOne}),
                 {});
}

void GameRule_WeaponMaster::OnRoundEnd(RoundResult& result) {
    if (!result.m_bTimeOver || m_bDecided) return;
    EnterPhase(WeaponMasterPhase::TimeOver);
    SortRanking();
    bool hasKills = false;
    // Without any kill the first entry leads only by level or order, so nobody is named: winner
    // and weapon are both -1.
    ForEachMaster([&](const Player& player) { hasKills |= player.m_nKills > 0; });
    const CCharacter* const best =
        hasKills && !m_Ranking.empty() ? g_pCharacterMgr->GetCharacter(m_Ranking.front().m_nPlayer) : nullptr;
    AnnounceWinner(best, best && best->m_pWeapon ? best->m_pWeapon->m_nWeaponId : -1, false, false);
}

void GameRule_WeaponMaster::FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) {
    // -1 for no winner becomes 0xFFFFFFFF in the report.
    report.m_nMaster = static_cast<std::uint32_t>(m_nMaster);
    ForEachMaster([&](const Player& player) {
        const int slot = player.tCharacterIndex;
        report.m_nMasterLevel[slot] = static_cast<std::uint32_t>(player.GetLevel());
        report.m_bMasterFirst[slot] = !m_Ranking.empty() && m_Ranking.front().m_nPlayer == slot;
        if (player.IsAtTop()) report.m_nMaster = static_cast<std::uint32_t>(GetUserNumberOfCharacter(&player));
        if (!FindEntry(player.tCharacterIndex)) return;                       // he still loads after a move
        report.m_nKills[slot] = static_cast<std::uint16_t>(player.m_nKills);  // none after the decision
        report.m_nDeaths[slot] = static_cast<std::uint16_t>(player.m_nDeaths);
    });
}

// ---- Commands of test rooms

void GameRule_WeaponMaster::OnChatCommand(HCLIENT client, const GAMEPROTO_CS_CHEAT_CODE& command) {
    auto* const player = dynamic_cast<Player*>(g_pCharacterMgr->GetCharacterByClient(client));
    const std::string text = ToLowerCopy(command.m_Command);
    // Prefixes are compared in lower case: "/CT GunLevel 5" gives 5, another command gives
    // nothing.
    const auto readNumber = [&](std::string_view name) -> std::optional<int> {
        if (!text.starts_with(name)) return {};
        return ParseInt(std::string_view(text).substr(name.size()));
    };
    if (const auto seconds = readNumber("/ct rt "); seconds && g_pRoundMgr) {
        g_pRoundMgr->StartRoundTimer(static_cast<float>(*seconds));
        return g_pRoundMgr->SendRoundTime();
    }
    const auto level = readNumber("/ct gunlevel "), points = readNumber("/ct gunpoint ");
    if (!player || (!level && !points)) return;
    if (level) player->SetLevel(*level);
    if (points) player->SetPoints(std::max(*points, 0));
    player->ApplyLevelWeapons();
    player->RefreshRank();
    SendScores(true);
    player->SendPoints(level.has_value());
}
