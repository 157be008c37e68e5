// The book of game points, and what each award is worth.

#include "character/character_mgr.h"
#include "data/gp_bute.h"
#include "rules/ep_mgr.h"
#include "rules/round_mgr.h"
#include "shell/capped_sum.h"
#include "shell/globals.h"
#include "shell/room_info.h"

#include <algorithm>

namespace {

// Gives a pointer into the vector, or null for a user who isn't registered. Don't keep it across
// RegisterUser, which may move the records.
template <class Records>
auto Find(Records& records, int userNumber) {
    const auto record = std::ranges::find(records, userNumber, &GPUserRecord::m_nUserNumber);
    return record != records.end() ? &*record : nullptr;
}

/// By the number of players, rounded.
int Scale(int gp) { return g_pCharacterMgr ? (g_pCharacterMgr->GetPlayerCharacterCount() * gp + 8) / 16 : gp; }

/// Of matches whose sides win rounds.
template <class Amounts>
int GetRoundsGP(const Amounts& gp, int levelPlay, int kind) {
    // Wins, losses and RoundPlay are scaled by the number of players, kills and LevelPlay are not.
    // With 10 players an amount of 100 becomes (1000 + 8) / 16 = 63; with 16 players it stays 100.
    // Without a character manager it isn't scaled at all.
    switch (kind) {
        case kGPLevelWin: return Scale(gp.LevelWin);
        case kGPLevelLose: return Scale(gp.LevelLose);
        // Comes as an argument because the ghost match keeps it beside the amounts of each side,
        // not among them.
        case kGPLevelPlay: return levelPlay;
        case kGPRoundWin: return Scale(gp.RoundWin);
        case kGPRoundLose: return Scale(gp.RoundLose);
        case kGPRoundPlay: return Scale(gp.RoundPlay);
        case kGPKillEnemy: return gp.KillEnemy;
        case kGPKilled: return gp.Killed;
        default: return 0;
    }
}

int GetRoundsGP(const GPTeamMatch& gp, int kind) { return GetRoundsGP(gp, gp.LevelPlay, kind); }

int GetGhostGP(const GPGhostMatch& gp, std::uint8_t team, int kind) {
    // Team 1 is paid from GR and team 0 from BL; a higher number earns nothing.
    if (team > 1) return 0;
    return team == 1 ? GetRoundsGP(gp.GR, gp.LevelPlayGR, kind) : GetRoundsGP(gp.BL, gp.LevelPlayBL, kind);
}

/// A win counts from one minute on.
int GetTeamDeathMatchGP(const GPTeamDeathMatch& gp, int kind, int value) {
    constexpr int kShortestRound = 60;
    // The round kinds pay LevelWin and LevelLose here, unscaled, while kGPLevelWin and
    // kGPLevelLose themselves pay nothing. A value of 59 gives 0, one of 60 the full amount.
    switch (kind) {
        case kGPLevelPlay: return gp.LevelPlay;
        case kGPRoundWin: return value >= kShortestRound ? gp.LevelWin : 0;
        case kGPRoundLose: return value >= kShortestRound ? gp.LevelLose : 0;
        case kGPKillEnemy: return gp.KillEnemy;
        case kGPKilled: return gp.Killed;
        default: return 0;
    }
}

int GetDeathMatchGP(const GPDeathMatch& gp, int kind) {
    switch (kind) {
        case kGPLevelPlay: return gp.LevelPlay;
        case kGPKillEnemy: return gp.KillEnemy;
        case kGPKilled: return gp.Killed;
        default: return 0;
    }
}

int GetHeroMatchGP(const GPDeathMatch& gp, int kind) {
    // A weighted kill is multiplied by the points set in the room: with KillEnemy 5 and 3 points
    // it pays 15. A plain kill pays 5.
    return kind == kGPWeightedKill ? gp.KillEnemy * GetRoomInfo()->tNano.nHeroPoints : GetDeathMatchGP(gp, kind);
}

int GetEscapeGP(const GPEscapeTeamMatch& gp, int kind) {
    // The three amounts are handed over by position, so their order here matters.
    return kind == kGPEscapeBonus ? gp.HostValue36 : GetDeathMatchGP({gp.LevelPlay, gp.KillEnemy, gp.Killed}, kind);
}

// Only looks the amount up; GetGPAward books it. What `value` means depends on the game type and
// kind, and many ignore it.
int GetAmount(const GPBute& gp, int kind, std::uint8_t team, int value) {
    const RoomInfo& room = *GetRoomInfo();
    switch (room.nGameType) {
        case kGameTypeTeamMatch:
        case kGameTypeOneWay:
        case kGameTypeMoneyMatch:
        case kGameTypeSuperSoldierTM:
        case kGameTypeTagging:
        case kGameTypeBotTeamMatch: return GetRoundsGP(gp.TeamMatch, kind);
        case kGameTypeLimitedWeapons:
            // The win type decides which table applies: with rounds, wins are scaled by players;
            // otherwise `value` must reach the shortest round.
            return room.nWinType == kWinByRounds ? GetRoundsGP(gp.TeamMatch, kind)
                                                 : GetTeamDeathMatchGP(gp.TeamDeathMatch, kind, value);
        case kGameTypeLightTeamMatch: return GetRoundsGP(gp.LightTeamMatch, kind);
        case kGameTypeCaptainMatch: return GetRoundsGP(gp.CaptainMatch, kind);
        case kGameTypeTeamDeathMatch:
        case kGameTypeEscape:
        case kGameTypeSuperSoldierTD:
        case kGameTypeBotDeathMatch:
        case kGameTypeBotMixedMatch:
        case kGameTypeBigHead: return GetTeamDeathMatchGP(gp.TeamDeathMatch, kind, value);
        case kGameTypeDeathMatch:
        case kGameTypeSheep:
        case kGameTypeCoin: return GetDeathMatchGP(gp.DeathMatch, kind);
        case kGameTypeKings: return GetDeathMatchGP(gp.KingsMode, kind);
        case kGameTypeWeaponMaster: return GetDeathMatchGP(gp.WeaponMaster, kind);
        case kGameTypeEscapeTeamMatch: return GetEscapeGP(gp.EscapeTeamMatch, kind);
        case kGameTypeGhostMatch: return GetGhostGP(gp.GhostMatch, team, kind);
        case kGameTypeGhostElimination:
        case kGameTypeGhostInjection:
            if (room.nWinType == kWinGhostVariant11) return GetGhostGP(gp.GhostMatch, team, kind);
            return room.nWinType == kWinGhostVariant12 ? GetDeathMatchGP(gp.NanoMatch, kind) : 0;
        case kGameTypeNano: return GetDeathMatchGP(gp.NanoMatch, kind);
        case kGameTypeNano3: return GetHeroMatchGP(gp.Nano3Match, kind);
        // The value says what the kill was worth. The second one counts it with the amount of the first.
        case kGameTypeZeda4Expansion: return kind == kGPKillEnemy ? value : GetHeroMatchGP(gp.Zeda4Match, kind);
        case kGameTypeZeda4:
            // One more than the value is counted: with KillEnemy 5, a value of 0 pays 5 and a
            // value of 2 pays 15. From -1 down it pays nothing. The other kinds are paid from
            // Nano5Match.
            return kind == kGPKillEnemy ? gp.Zeda4Match.KillEnemy * std::max(value + 1, 0)
                                        : GetHeroMatchGP(gp.Nano5Match, kind);
        default: return 0;  // matches against monsters among them
    }
}

}  // namespace

// Registering a user again starts his record anew instead of adding a second one, so Find has one
// record for each number.
void GPAwardTable::RegisterUser(int userNumber) {
    const GPUserRecord fresh{.m_nUserNumber = userNumber};
    if (GPUserRecord* const record = Find(m_Records, userNumber))
        *record = fresh;
    else
        m_Records.push_back(fresh);
}

void GPAwardTable::RestoreUserGP(int userNumber, int runningGP, int committedGP) {
    GPUserRecord* const record = Find(m_Records, userNumber);
    // The user must be registered first, otherwise the amounts are dropped. The round's own sum is
    // left as it is.
    if (!record) return;
    record->m_nRunningGP = runningGP;
    record->m_nCommittedGP = committedGP;
}

void GPAwardTable::BeginRound() {
    // Each record has three sums: awards go to the round's and the running one, and the committed
    // one follows at the end of a round. Starting from 100, an award of 5 makes the running sum
    // 105 while the committed one stays 100 until CommitRoundGP.
    for (GPUserRecord& record : m_Records) {
        record.m_nRoundGP = 0;
        record.m_nCommittedGP = record.m_nRunningGP;  // with what the pause has paid
    }
}

void GPAwardTable::CommitRoundGP() {
    // The round's sum isn't cleared here, so a second call before BeginRound would add it again.
    // Awards paid after this reach the committed sum only at the next BeginRound.
    for (GPUserRecord& record : m_Records) record.m_nCommittedGP = CappedSum(record.m_nCommittedGP, record.m_nRoundGP);
}

void GPAwardTable::DiscardRoundGP() {
    for (GPUserRecord& record : m_Records) {
        record.m_nRoundGP = 0;
        // Takes back whatever was awarded since the last commit or round start: with 100 committed
        // and 105 running, it is 100 again.
        record.m_nRunningGP = record.m_nCommittedGP;
    }
}

int GPAwardTable::Get(int userNumber) const {
    const GPUserRecord* const record = Find(m_Records, userNumber);
    // A negative sum is shown as 0 but kept as it is, so later awards have to make up for it
    // first.
    return record ? std::max(record->m_nRunningGP, 0) : 0;
}

int GPAwardTable::GetCommittedGP(int userNumber) const {
    const GPUserRecord* const record = Find(m_Records, userNumber);
    // Leaves out what has been awarded since the last commit or round start, which Get includes.
    return record ? std::max(record->m_nCommittedGP, 0) : 0;
}

int GetGPAward(int userNumber, int kind, std::uint8_t team, int value) {
    const GPBute* const table = GetGPBute();
    GPUserRecord* const record = g_pRoundMgr ? Find(g_pRoundMgr->m_GPAwardTable.m_Records, userNumber) : nullptr;
    // Without a table or a registered user nothing is booked and the caller gets 0.
    if (!table || !record) return 0;
    const int gp = GetAmount(*table, kind, team, value);
    record->m_nRoundGP = CappedSum(record->m_nRoundGP, gp);
    record->m_nRunningGP = CappedSum(record->m_nRunningGP, gp);
    // The amount of this award alone, also when CappedSum has limited the sums.
    return gp;
}

float GetAcquireGPBLRate() {
    const GPBute* const table = GetGPBute();
    return table ? table->GhostMatch.AcquireGPBLRate : 0;
}
