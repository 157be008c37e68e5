// What a player's client is told of his own numbers, and the score board with everybody's.

#include "protocol/notices.h"
#include "character/character_mgr.h"
#include "modes/arcade/shown_score.h"
#include "modes/kings/kings.h"
#include "modes/team/captain_match.h"
#include "modes/wave/team_scores.h"
#include "player/player_obj.h"
#include "player/score_board.h"
#include "protocol/roles.h"
#include "protocol/round.h"
#include "protocol/score_board.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <algorithm>
#include <tuple>

namespace {

// The pause counts calls of OnScoreInfoOnOff: after a board the next six only count down, and the
// seventh sends again.
constexpr std::uint8_t kBoardPause = 6;  // updates between two score boards
constexpr int kHighestAIScore = 99999998;

/// What is above the usual health shows half.
int GetShownHealth(int health) {
    const int type = GetGameType();
    // These modes show the real number. Elsewhere 150 shows as 125, half of the 50 above 100;
    // death match leaves everything up to 200 as it is.
    if (HasMutants(type) || IsAIGameType(type) || IsArcadeFreeForAll(type)) return health;
    return health <= (type == kGameTypeDeathMatch ? 200 : 100) ? health : (health - 100) / 2 + 100;
}

bool HasAce(int type) { return !HasTrait(type, kHasNoAce); }

// Death match and kings leave the list empty. The round modes append to it, so the board has to
// come in fresh; transformation modes show a counter of the team table in place of rounds won.
void FillTeamScores(GAMEPROTO_SC_ALLSCORES& board) {
    const int type = GetGameType();
    if (type == kGameTypeDeathMatch || type == kGameTypeKings) return;
    if (type == kGameTypeWave) {
        const WaveTeamScores scores = GetWaveTeamScores();
        board.m_nTeamScores.assign(scores.m_nTeams.begin(), scores.m_nTeams.end());
        board.m_nWaveValue = scores.m_nValue;
        return;
    }
    const CRoundTeamTable& teams = g_pRoundMgr->m_TeamTable;
    for (const std::uint8_t team : {0, 1})
        board.m_nTeamScores.push_back(static_cast<std::uint16_t>(
            IsTransformationGameType(type) ? teams.GetTeamCounterByte(team) : teams.GetRoundWins(team)));
}

// Most numbers are cut to their low 16 bits for the message, so 40000 would arrive as -25536. The
// AI score is capped instead, and m_nScore43 goes uncut.
GAMEPROTO_SC_ALLSCORES::Row MakeRow(const ScoreBoardRecord& record) {
    const ScoreBlock& score = record.m_tScore;
    const auto word = [](int value) { return static_cast<std::int16_t>(value); };
    GAMEPROTO_SC_ALLSCORES::Row row{
        .m_nPlayer = static_cast<std::uint8_t>(GetSlotTeamIndex(record.m_nPlayer)),
        .m_nHealth = word(record.m_nHealth),
        .m_nKills = word(score[kScoreKills]),
        .m_nDeaths = word(score[kScoreDeaths]),
        .m_nModeScore = word(score[kScoreMode]),
        .m_nDamage = word(score[kScoreDamageGiven]),
        .m_nPing = word(record.m_nPing),
        .m_nTeam = static_cast<std::int8_t>(g_pRoundMgr->m_TeamTable.GetTeamOfPlayer(record.m_nPlayer)),
        .m_nUserNumber = record.m_nUserNumber,
        .m_nScore35 = word(score[35]),
        .m_nAIScore = std::min(record.m_nAIScore, kHighestAIScore),
        .m_nScore43 = score[kScoreHumanWins],
        .m_nRunKills = word(score[kScoreRunKills]),
        .m_nCaptainValue = word(score[70]),
        .m_nAssists = word(score[kScoreAssists]),
        .m_nScore117 = word(score[117])};
    const CCharacter* const character = g_pCharacterMgr->GetCharacter(record.m_nPlayer);
    const int type = GetGameType();
    // Replaces the value taken from score[70] above.
    if (type == kGameTypeCaptainMatch) row.m_nCaptainValue = word(GetBattlePoints(character));
    // Clients look for it in the first or in the third place, depending on the mode.
    if (HasTrait(type, kBoardsModeScore)) row.m_nModeValues[0] = row.m_nModeValues[2] = GetShownScore(character);
    // This stands last because it clears columns that the initializer has filled; in kings only
    // the middle mode value carries points.
    if (type == kGameTypeKings) {
        row.m_nModeValues[1] = GetKingsPoints(character);
        row.m_nModeScore = row.m_nScore35 = row.m_nCaptainValue = row.m_nAssists = row.m_nScore117 = 0;
    }
    return row;
}

// The tuple holds references, not copies, so it is good only while the board lives. PackBoard
// compares nothing else: a new board field must be added here, or its change alone won't cause a
// new message.
auto GetValues(const GAMEPROTO_SC_ALLSCORES& board) {
    return std::tie(board.m_nTeamScores, board.m_Rows, board.m_nAceUser, board.m_nRoundValue, board.m_nTeam1Deaths,
                    board.m_nDeathsLeft, board.m_nModeValue, board.m_nWaveValue);
}

// Off builds a board for each asker. Waits lets the next asker build one, which then serves the
// others until Renew or the end of the SharedScoreBoard.
enum class Sharing { Off, Waits, On } s_Sharing = Sharing::Off;  ///< On: the packed board is for everybody

/// Those who look at the board get it all the time, and mostly the same one: that is packed once.
const MessageWriter& PackBoard(CPlayerObj& asker) {
    static GAMEPROTO_SC_ALLSCORES packed;
    // Starts as the packed form of the empty board, so that message and packed agree from the
    // first comparison on. Callers get a reference to it, and a later call may change what it
    // holds.
    static MessageWriter message = Pack(MSG_SC_ALLSCORES, packed);
    if (s_Sharing == Sharing::On) return message;
    // The first asker's board goes to everybody, with the ace that his SelectAceUser chose; the
    // others aren't asked.
    if (s_Sharing == Sharing::Waits) s_Sharing = Sharing::On;
    // A new board each time, since BuildScoreTable appends rows and team scores.
    GAMEPROTO_SC_ALLSCORES board;
    BuildScoreTable(board, &asker);
    if (GetValues(board) != GetValues(packed)) {
        // Both change together; otherwise the next comparison would vouch for an outdated message.
        packed = board;
        message = Pack(MSG_SC_ALLSCORES, packed);
    }
    return message;
}

}  // namespace

// While such an object lives, one build serves all askers. The state is common to the whole file,
// so the end of any such object turns sharing off.
SharedScoreBoard::SharedScoreBoard() { Renew(); }
SharedScoreBoard::~SharedScoreBoard() { s_Sharing = Sharing::Off; }
// Makes the next PackBoard build anew, for when the scores may have changed within the object's
// life.
void SharedScoreBoard::Renew() { s_Sharing = Sharing::Waits; }

void BuildScoreTable(GAMEPROTO_SC_ALLSCORES& board, CPlayerObj* asker) {
    // Without a round manager the board stays as it came.
    if (!g_pRoundMgr) return;
    std::array<ScoreBoardRecord, kMaxPlayers> records;
    const int count = g_pCharacterMgr->WriteCharacterNames(records);
    FillTeamScores(board);
    // Only the first `count` records are filled; the rest of the array must not become rows.
    for (const ScoreBoardRecord& record : std::span(records).first(count)) board.m_Rows.push_back(MakeRow(record));
    if (asker && HasAce(GetGameType())) board.m_nAceUser = asker->SelectAceUser();

    const RoomInfo& room = *GetRoomInfo();
    const int deaths = g_pRoundMgr->m_TeamTable.GetRoundDeaths(1);
    board.m_nRoundValue = g_pRoundMgr->m_nTopEscapeUser;
    board.m_nTeam1Deaths = static_cast<std::uint32_t>(deaths);
    // Held at 0 because the field is unsigned: with a goal of 50 and 53 deaths, -3 would turn into
    // 4294967293.
    board.m_nDeathsLeft = static_cast<std::uint32_t>(std::max(room.nGoal - deaths, 0));
    board.m_nModeValue = static_cast<std::uint32_t>(room.nAILevel);
}

void CPlayerObj::OnScoreInfoOnOff() {
    // The wait stands still while the board is closed.
    if (!m_bScoreBoard) return;
    if (m_nScoreBoardWait > 0) {
        --m_nScoreBoardWait;
        return;
    }
    SendToClient(PackBoard(*this), m_hClient);
    m_nScoreBoardWait = kBoardPause;
    // Reached only after a board was sent, so it keeps the board's pace and needs an open board.
    RuleHook_WaveHook56();  // offers the air strikes that are due
}

// Only the notice gets the converted health; m_nHealth stays as it is. The points are the kills.
void CPlayerObj::SendAIScore() {
    SendToClient(
        Pack(MSG_SC_SCORE, GAMEPROTO_SC_SCORE{.m_nHealth = static_cast<std::uint16_t>(GetShownHealth(m_nHealth)),
                                              .m_nArmor = static_cast<std::uint16_t>(GetArmorValue()),
                                              .m_nPoints = static_cast<std::int16_t>(m_tScore[kScoreKills]),
                                              .m_nDeaths = static_cast<std::int16_t>(m_tScore[kScoreDeaths]),
                                              .m_nMoney = m_nGameMoney}),
        m_hClient);
    SendSpectatorBasicInfo();
}

void CPlayerObj::SendMissionState() {
    const auto progress = [this](int index) { return static_cast<std::int8_t>(m_tMissionProgress.GetProgress(index)); };
    SendToClient(Pack(MSG_SC_MISSIONSTATE,
                      GAMEPROTO_SC_MISSIONSTATE{.m_nProgress = {progress(0), progress(1)},
                                                .m_nLevel = static_cast<std::uint8_t>(m_tMissionProgress.m_nRank)}),
                 m_hClient);
}

void CPlayerObj::SendPlayerLevelUp() {
    // The handle at the end names no client, so the message says by slot whose level it is.
    SendToClient(Pack(MSG_SC_PLAYER_LEVELUP,
                      GAMEPROTO_SC_PLAYER_LEVELUP{.m_nPlayer = tCharacterIndex,
                                                  .m_nLevel = static_cast<std::uint8_t>(m_tMissionProgress.m_nRank)}),
                 {});
}

void CPlayerObj::SendAntiNanoShieldCount() {
    if (!IsPlayingPerson()) return;
    SendToClient(
        Pack(MSG_SC_ANTI_NANO_SHIELD_COUNT, GAMEPROTO_SC_ANTI_NANO_SHIELD_COUNT{.m_nCount = m_nAntiNanoShield}),
        m_hClient);
}

void CPlayerObj::SendNano3NanoStep() {
    SendToClient(
        Pack(MSG_SC_NANO3_NANOSTEP, GAMEPROTO_SC_NANO3_NANOSTEP{.m_nStep = static_cast<std::uint8_t>(m_nNanoParamB),
                                                                .m_nPlayer = tCharacterIndex}),
        m_hClient);
}

void CPlayerObj::SendNanoMaxHp() {
    SendToClient(
        Pack(MSG_SC_NANO3_MAXHP, GAMEPROTO_SC_NANO3_MAXHP{.m_nPlayer = tCharacterIndex,
                                                          .m_nMaxHealth = static_cast<std::int16_t>(m_nHealthCeiling)}),
        m_hClient);
}

void CPlayerObj::SendBuyTimeEnd() {
    // Asks only about this moment: a call during the freeze time sends nothing, and nothing is
    // kept for later.
    if (g_pRoundMgr && !(g_pRoundMgr->m_fFreezeTimeLeft > 0))
        SendToClient(Pack(MSG_SC_BUYSTOPTIMEEND, GAMEPROTO_SC_BUYTIMEEND{}), m_hClient);
}

// Fractions are dropped, 7.9 gives 7. TellDeath puts it into the death notice in AI modes when no
// base life is left.
int CPlayerObj::GetRoomTimeValue() const { return TruncateToInt32(GetRoomInfo()->fReviveWait); }
