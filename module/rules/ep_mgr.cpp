// The book of experience points.

#include "rules/ep_mgr.h"

#include "data/ep_bute.h"
#include "data/map_bute.h"
#include "rules/ep_amounts.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "shell/capped_sum.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/room_info.h"
#include "shell/utils.h"

#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <ctime>
#include <fstream>
#include <optional>

namespace {

constexpr const char* kLogFolder = "RURud";
// The path is relative to the process's working directory. It has to stay inside kLogFolder, since
// HasLogFile asks for that folder only.
constexpr const char* kLogFile = "RURud/EPLog.txt";

/// The file is only written where somebody has made its folder. To ask costs less than to try.
bool HasLogFile() { return access(kLogFolder, F_OK) == 0; }

// Returns a pointer into the records, or null for an unknown user. Don't keep it across
// RegisterUser, which may add a record.
template <class Records>
auto Find(Records& records, int userNumber) {
    const auto record = std::ranges::find(records, userNumber, &EPUserRecord::m_nUserNumber);
    return record != records.end() ? &*record : nullptr;
}

// The round's points go into the running total at once, so DiscardRoundEP and CheckAbusingRoundEnd
// have to take them out again. The basic sum is separate, and neither of the two touches it.
void Book(EPUserRecord& record, int ep, int basicEP) {
    record.m_nRoundEP = CappedSum(record.m_nRoundEP, ep);
    record.m_nRunningEP = CappedSum(record.m_nRunningEP, ep);
    record.m_nBasicEP = CappedSum(record.m_nBasicEP, basicEP);
}

/// Matches against monsters: the entry of the table's section that an event pays, -1 for none.
int GetAIEntry(int event) {
    // No event leads to entry 2.
    switch (event) {
        case kEPLevelPlay: return 0;
        case kEPAILevelClear: return 1;
        case kEPKilled: return 3;
        case kEPKillMyself: return 4;
        case kEPTeamKill: return 5;
        case kEPAIEvent57: return 6;
        case kEPLevelWin: return 7;
        default: return -1;
    }
}

void BookAIEvent(CEPMgr& book, int userNumber, int event) {
    const std::int32_t* const section = GetEPSection(EPSection::AIMatch);
    const int entry = GetAIEntry(event);
    // Counted before the table is looked at, so a play counts even where nothing is paid for it.
    if (event == kEPLevelPlay) ++book.m_nLevelPlays;
    if (!section || entry == -1) return;
    const int ep = section[entry];
    if (event == kEPAILevelClear && ep < 1) return;
    // User number -1 means everybody, but only for these two events. For others it is looked up
    // like a normal number.
    const bool isForAll = userNumber == -1 && IsOneOf(event, kEPLevelWin, kEPAILevelClear);
    for (EPUserRecord& record : book.m_Records) {
        // When all are paid, those who are still loading are passed over.
        if (isForAll ? IsLoading(FindUserSlot(record.m_nUserNumber)) : record.m_nUserNumber != userNumber) continue;
        Book(record, ep, ep);
        if (!isForAll) return;
    }
}

int GetBasicEP(int ep, int event) {
    // The tagging match keeps the points of kEPMVP, 63 and 64 in the basic sum, while
    // FilterBasicEP drops them elsewhere. The results of rounds and levels are left out in both.
    if (GetGameType() != kGameTypeTagging) return FilterBasicEP(ep, event);
    return IsOneOf(event, kEPLevelWin, kEPLevelLose, kEPRoundWin, kEPRoundLose) ? 0 : ep;
}

std::string DescribeNow() {
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    // tm_year counts from 1900 and tm_mon from 0, hence the additions.
    return FormatString("+++ %04d-%02d-%02d(%02d:%02d:%02d) +++ \n", local.tm_year + 1900, local.tm_mon + 1,
                        local.tm_mday, local.tm_hour, local.tm_min, local.tm_sec);
}

void PrintShortRound(const EPUserRecord& record, int oldEP) {
    PrintLog(PrintLevel::Information,
             "CEPMgr::CheckAbusingRoundEnd():USERID:%d, iOriginalEPTotal:%d, iEPThisRound:%d, iTempEPTotal:%d\n",
             static_cast<std::uint32_t>(record.m_nUserNumber), oldEP, record.m_nRoundEP, record.m_nRunningEP);
}

std::string DescribeShortRound(const EPUserRecord& record, int oldEP) {
    return FormatLogText(
        "+++ CEPMgr::CheckAbusingRoundEnd() : "
        "USERID : %d ,iOriginalEPTotal : %d ,iEPThisRound : %d ,iTempEPTotal : %d +++ \n",
        {std::int64_t{static_cast<std::uint32_t>(record.m_nUserNumber)}, oldEP, record.m_nRoundEP,
         record.m_nRunningEP});
}

}  // namespace

int FilterBasicEP(int ep, int event) {
    return IsOneOf(event, kEPLevelWin, kEPLevelLose, kEPRoundWin, kEPRoundLose, kEPMVP, 63, 64) ? 0 : ep;
}

void ScaleByRoundLimit(int& value) {
    constexpr double kFullRound = 15;  // seconds
    // Sums of 0 or less stay as they are, so a short round doesn't soften a loss. Rounds of more
    // than 15 seconds pay in full.
    if (!IsSubZoneGameType() || value <= 0 || !g_pRoundMgr || g_pRoundMgr->m_fRoundPlayTime > kFullRound) return;
    // 30 points from a round of 6 seconds become 30 * 6 / 15 = 12.
    value = TruncateToInt32(value * static_cast<double>(g_pRoundMgr->m_fRoundPlayTime) / kFullRound);
}

void AppendEPLog(std::string_view text) {
    // The file is opened and closed on each call, so callers with several lines do better to join
    // them first, as CheckAbusingRoundEnd does.
    if (HasLogFile()) std::ofstream(kLogFile, std::ios::app) << text;
}

void CEPMgr::RegisterUser(int userNumber) {
    const EPUserRecord fresh{.m_nUserNumber = userNumber};
    // Somebody who comes back starts from zero but keeps his position in the book, which settles
    // ties in GetLastRoundEarner.
    if (EPUserRecord* const record = Find(m_Records, userNumber))
        *record = fresh;
    else
        m_Records.push_back(fresh);
    // This count belongs to the whole book, and each registration sets it back, also that of a
    // known user.
    m_nLevelPlays = 0;
}

void CEPMgr::RestoreUserEP(int userNumber, int runningEP, int committedEP) {
    EPUserRecord* const record = Find(m_Records, userNumber);
    // The user has to be registered first, or what was handed over is dropped.
    if (!record) return;
    // The map's rate is in what another server hands over, and comes in again at the end.
    const MapBute* const map = GetMapBute(GetCurrentMapIndex());
    // A rate of 0 or less counts as 1, since the next line divides by it.
    const double rate = map && map->EPRate > 0 ? static_cast<double>(map->EPRate) : 1;
    // Rounding up makes good what LogUserEP cuts off: 5 points at a rate of 1.5 are handed over as
    // 7, 7 / 1.5 is 4.67 and becomes 5, and that gives 7 again at the end.
    record->m_nRunningEP = TruncateToInt32(std::ceil(runningEP / rate));
    record->m_nCommittedEP = committedEP;
}

void CEPMgr::CalcEventEP(int userNumber, int event, int value, unsigned index) {
    // These matches have a way of their own, because one event there may pay everybody and `value`
    // and `index` play no part.
    if (IsAIGameType(GetGameType())) return BookAIEvent(*this, userNumber, event);
    EPUserRecord* const record = Find(m_Records, userNumber);
    if (!record) return;
    const int ep = GetEventEP(event, value, index);
    Book(*record, ep, GetBasicEP(ep, event));
}

void CEPMgr::BeginRound() {
    // After this the running total equals the committed one plus the round's points, and each
    // booking keeps it so.
    for (EPUserRecord& record : m_Records) {
        record.m_nRoundEP = 0;
        record.m_nCommittedEP = record.m_nRunningEP;  // with what the best player got, and what the pause has paid
    }
}

// Belongs before CommitRoundEP, which adds the round's points as they stand. A second call in the
// same round would cut them again.
void CEPMgr::CheckAbusingRoundEnd() {
    std::string date, lines;  // for the file
    std::optional<bool> hasFile;
    for (EPUserRecord& record : m_Records) {
        const int oldEP = record.m_nRunningEP;
        // What he had without this round. With 130 in all, 30 of them from a round of 6 seconds,
        // 100 stay, the 30 become 12, and the new total is 112.
        const int before = oldEP - record.m_nRoundEP;
        ScaleByRoundLimit(record.m_nRoundEP);
        record.m_nRunningEP = CappedSum(before, record.m_nRoundEP);
        if (record.m_nRunningEP == oldEP) continue;
        PrintShortRound(record, oldEP);
        // The folder is asked for once at most, and only when somebody's points have changed.
        if (!hasFile) hasFile = HasLogFile();
        if (!*hasFile) continue;
        if (date.empty()) date = DescribeNow();
        lines += date + DescribeShortRound(record, oldEP);
    }
    if (!lines.empty()) AppendEPLog(lines);
}

void CEPMgr::CommitRoundEP() {
    // The round's points aren't cleared here, so a second call before BeginRound would add them
    // twice.
    for (EPUserRecord& record : m_Records) record.m_nCommittedEP = CappedSum(record.m_nCommittedEP, record.m_nRoundEP);
}

// The running total falls back to the last committed state, so a bonus from ApplyRoundMVP that
// BeginRound hasn't taken over yet goes too.
void CEPMgr::DiscardRoundEP() {
    for (EPUserRecord& record : m_Records) {
        record.m_nRoundEP = 0;
        record.m_nRunningEP = record.m_nCommittedEP;
    }
}

void CEPMgr::ApplyRoundMVP(int userNumber) {
    const int players = static_cast<int>(m_Records.size());
    for (EPUserRecord& record : m_Records) {
        const bool isBest = record.m_nUserNumber == userNumber;
        // The best player gets his round's points again, less one for each record short of
        // kMaxPlayers: 40 points with 6 missing give 34. The bonus goes into the running total
        // alone, so m_nRoundEP still shows what he earned.
        const int bonus = isBest ? CappedSum(record.m_nRoundEP, players - kMaxPlayers) : 0;
        record.m_nRunningEP = CappedSum(record.m_nRunningEP, bonus);
        PrintLog(PrintLevel::Information,
                 isBest ? "USE_ROUND_MVP : Usn(%d),  This Round EP(%d), ROUND MVP EP(%d), Total EP(%d) <== ROUND MVP!!"
                        : "USE_ROUND_MVP : Usn(%d),  This Round EP(%d), ROUND MVP EP(%d), Total EP(%d)",
                 record.m_nUserNumber, record.m_nRoundEP, bonus, record.m_nRunningEP);
    }
}

int CEPMgr::GetLastRoundEarner() const {
    // The search runs backwards and keeps the first maximum it meets, so among equals the one
    // furthest back in the book wins.
    const auto best = std::ranges::max_element(m_Records.rbegin(), m_Records.rend(), {}, &EPUserRecord::m_nRoundEP);
    // A best result below 1 gives -1, as an empty book does.
    return best != m_Records.rend() && best->m_nRoundEP >= 1 ? best->m_nUserNumber : -1;
}

void CEPMgr::LogRoundEP() const {
    for (const EPUserRecord& record : m_Records)
        PrintLog(PrintLevel::Information, "USE_ROUND_MVP_EX : Usn(%d), This Round EP(%d), Total EP(%d)",
                 record.m_nUserNumber, record.m_nRoundEP, record.m_nRunningEP);
}

int CEPMgr::GetCommittedEP(int userNumber) const {
    const EPUserRecord* const record = Find(m_Records, userNumber);
    // The stored total may be negative after losses. The floor of 0 applies only to what is handed
    // out.
    return record ? std::max(record->m_nCommittedEP, 0) : 0;
}

int CEPMgr::GetUserBasicEP(int userNumber) const {
    const EPUserRecord* const record = Find(m_Records, userNumber);
    if (!record) return 0;
    const MapBute* const map = GetMapBute(GetCurrentMapIndex());
    const double rate = map ? map->EPRate : 1;
    return std::max(TruncateToInt32(record->m_nBasicEP * rate), 0);
}

// Besides writing the log this works out the final result: the running total times the map's rate,
// cut to a whole number. Without a map the total is returned without a rate, and nothing is
// logged.
int CEPMgr::LogUserEP(int userNumber) {
    const EPUserRecord* const record = Find(m_Records, userNumber);
    if (!record) return 0;
    const MapBute* const map = GetMapBute(GetCurrentMapIndex());
    if (!map) return std::max(record->m_nRunningEP, 0);
    const int ep = TruncateToInt32(record->m_nRunningEP * static_cast<double>(map->EPRate));
    const std::string line = FormatString("User : %d, Total Basic EP %d, Rate : %f, Final EP %d\n", userNumber,
                                          record->m_nRunningEP, static_cast<double>(map->EPRate), ep);
    AppendEPLog(line);
    g_pServer->Print(PrintLevel::Information, line);
    // The log shows the amount as calculated, even below 0, while the caller gets at least 0.
    return std::max(ep, 0);
}
