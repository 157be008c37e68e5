// Clients that send broken messages, lose count of them, or are caught by a cheat check. They are told why, and dropped
// a little later, so that the notice still reaches them.

#include "cheat/checks.h"
#include "cheat/options.h"
#include "player/client_talk.h"
#include "player/player_obj.h"
#include "protocol/round.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/log_messages.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <ctime>
#include <fstream>
#include <string>

namespace {

// The fourth miss has consequences, not the third. CheckMessageSequence never lowers the count;
// StartConnection resets it.
constexpr int kToleratedMisses = 3;
constexpr std::size_t kHistoryLength = 50;
constexpr std::size_t kRecordsPerLine = 10;
constexpr float kKickDelay = 2;       // seconds
constexpr float kCheatKickDelay = 5;  // the same after a cheat check
constexpr float kSoon = 0.01f;

// Writes a line whenever ten records are together and the remainder in the final line: 23 records
// make two full lines and a last one of three. After an exact multiple of ten the final line is
// empty.
void LogHistory(const boost::circular_buffer<MsgSequenceRecord>& history) {
    std::string line;
    for (std::size_t i = 0; i < history.size(); ++i) {
        const MsgSequenceRecord& record = history[i];
        // The casts show sequence numbers as signed bytes, so 255 appears as -1.
        line +=
            FormatString("%d,%d,%d,%d__", record.m_nPlayer, record.m_nMessage,
                         static_cast<std::int8_t>(record.m_nReceived), static_cast<std::int8_t>(record.m_nPrevious));
        if ((i + 1) % kRecordsPerLine != 0) continue;
        PrintLog(PrintLevel::Information, "[2_6]MsgID:%s", line);
        line.clear();
    }
    PrintLog(PrintLevel::Information, "[2_6]Final MsgID:%s", line);
}

}  // namespace

// Compares the number of a message with the last one and counts the misses. Every outcome ends by
// storing the new number, so the next message is measured against this one.
void CPlayerObj::CheckMessageSequence(std::uint8_t sequence) {
    const bool isSkipped = GetCheckOption<CHackMgrOption>().IsSkipMatchType(GetGameType());
    if (!isSkipped)
        m_SequenceHistory.push_back({static_cast<std::int8_t>(tCharacterIndex), m_nMessage, sequence, m_nLastSequence});

    // Not every message's number is checked. Clients that count the others, too, are ahead by those that came since.
    const int ahead = static_cast<std::uint8_t>(sequence - m_nLastSequence);
    // The distance is taken modulo 256: from 254 to 1 it is 3, which passes if at least 3 messages
    // have come. The minimum of 1 lets the plain next number pass when none were counted.
    const int messages = std::max(TakeMessageCount(*this), 1);
    // A distance of 0 is a repeated number. A step backwards wraps to a large distance, 5 after 6
    // to 255, and so is normally a miss as well.
    const bool isMissed = ahead == 0 || ahead > messages;
    // The increment stands before the check of the game type, so misses are counted in skipped
    // types, too, but lead to nothing there.
    if (isMissed && ++m_nSequenceMisses > kToleratedMisses && !isSkipped) {
        if (!IsBeingKicked()) LogHistory(m_SequenceHistory);  // further messages may all miss
        OnHackDetected(kSendsNonsense, 6, 0);
    }
    if (m_SequenceHistory.size() > kHistoryLength) m_SequenceHistory.pop_front();
    // Taken over even after a miss; otherwise one gap would make the following messages miss as
    // well.
    m_nLastSequence = sequence;
}

// Logs the case, tells the client and arms the timer. Further calls send the notice again but do
// not move the kick, as ArmKickTimer ignores them.
void CPlayerObj::OnHackDetected(DropReason reason, int code, std::uint16_t message) {
    const UserInfo* const user = GetUserInfoSlot(tCharacterIndex);
    // Without a user the log shows 4294967295, which is -1 read as unsigned.
    const std::string userNumber = std::to_string(static_cast<std::uint32_t>(user ? user->nUserNumber : -1));
    PrintLog(PrintLevel::Information, "SPEEDHACK DETECTED : Code %d\r\n", code);
    PrintLogMsg(kLogHackDetected, reason, userNumber, GetName(), code, message);
    PrintLogMsg(kLogHackerNanoState, m_bNano, m_nNanoCharacterId);
    SendToClient(
        Pack(MSG_SC_SERVER_KICKED,
             GAMEPROTO_SC_SERVER_KICKED{.m_nMajorCode = static_cast<std::uint8_t>(reason), .m_nMinorCode = code}),
        m_hClient);
    ArmKickTimer(kKickDelay);
}

void CPlayerObj::NotifyHacking(const ICheckHack& option, int subCode) {
    if (option.m_nCode == 0 && subCode == 0) {  // the options were never loaded
        // The length shows whether the options file was there at all: 0 stands for a missing or an
        // empty one. Nobody is kicked in this case.
        const auto file = g_pServer->OpenDataFile("GameOption.ini");
        PrintLog(PrintLevel::Error, "Hack Code Error, FS:%d", file ? file->Length() : 0);
        return;
    }
    // If a kick is already on its way, its shorter or longer delay stays in force.
    ArmKickTimer(kCheatKickDelay);
    SendToClient(
        Pack(MSG_SC_NOTIFY_HACKING, GAMEPROTO_SC_NOTIFY_HACKING{.m_nCode = option.m_nCode, .m_nSubCode = subCode}),
        m_hClient);
    // Only the first report can fill the kick info, so later ones do not replace its code and
    // points. The client is notified each time.
    if (!m_bHackReported && !option.IsKickoutFiltered(subCode))
        SetKickInfo(true, static_cast<std::uint16_t>(option.m_nCode), static_cast<std::uint16_t>(subCode),
                    static_cast<std::uint16_t>(option.GetKickPoint(subCode)));
    m_bHackReported = true;
}

void CPlayerObj::ArmKickTimer(float seconds) {
    // The first caller sets the time. A client that goes on failing can neither put off its kick
    // nor bring it forward.
    if (m_fKickTimer > 0) return;
    // Zero or less means the usual delay; a timer of 0 would count as not armed.
    m_fKickTimer = seconds > 0 ? seconds : kKickDelay;
    g_pServer->SetNextUpdate(m_hObject, kSoon);  // from now on it is counted often
}

void CPlayerObj::SetKickInfo(bool set, std::uint16_t code, std::uint16_t subCode, std::uint16_t kickPoint) {
    m_KickInfo = {set, code, subCode, kickPoint};
}

// The result is true even if nothing was ever set; whether there is something to act on stands in
// the flag that SetKickInfo stores first.
bool CPlayerObj::GetKickInfo(KickInfo& out) {
    out = m_KickInfo;
    return true;
}

void WriteDamageValidCheckLog(std::string_view text) {
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    // One file for each local day, opened for appending on every call. The offsets are needed
    // because tm counts years from 1900 and months from 0.
    std::ofstream file(
        FormatString("DamageValidCheckLog_%d%02d%02d.txt", local.tm_year + 1900, local.tm_mon + 1, local.tm_mday),
        std::ios::app);
    file << FormatString("[%02d:%02d:%02d]", local.tm_hour, local.tm_min, local.tm_sec) << text << '\n';
}

bool CPlayerObj::QueryRuleForPlayer() { return RuleHook_RacingHook74(this); }  // he is boosting

void CPlayerObj::SetAutoAimRotation(float yaw, float pitch) {
    // SetBase takes the pitch before the yaw, the reverse of this method's own order.
    HackAutoAim::SetBase(this, pitch, yaw);
    ExpectTurn(*this);
}

void CPlayerObj::RunPositionCheck() { HackCheckUserPosition::CheckAfterFreezing(this); }
