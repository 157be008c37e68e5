/*
 * Runs a vote in each team on whether to give up the match. A request opens a poll and fixes its
 * voters; votes, departures and the passing of time then change it. After each vote Settle asks
 * Evaluate for a verdict, while Update does so when the time is up. A passed poll gives points to
 * the other team and cancels a poll running there. Results have to be sent before End, which wipes
 * the votes they report.
 */
#include "modes/wave/surrender_poll.h"

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "protocol/read_request.h"
#include "protocol/round.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "rules/rule_selector.h"
#include "shell/globals.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>

namespace {

constexpr std::uint32_t kPollMs = 30000;
constexpr std::uint32_t kWaitMs = 60000;  // after a poll of the same team
constexpr float kEarliestTime = 900;      // seconds of the match
constexpr int kPointsForSurrender = 3;

// Milliseconds of the match, not of the server, so differences are only meaningful within one
// match.
std::uint32_t GetMatchMs() { return static_cast<std::uint32_t>(TruncateToInt32(1000.0 * g_pRoundMgr->GetMatchTime())); }

bool TakesPart(const CCharacter& character) { return !GetUserInfoSlot(character.tCharacterIndex)->bObserver; }

/// Calls back for each player of the team who takes part.
template <class Function>
void ForEachPlayerOf(int team, const Function& function) {
    // Passes over empty slots, observers and characters without a client, so none of these can
    // become a voter or hold up a poll.
    for (const CCharacter* const character : g_pCharacterMgr->GetSlots()) {
        if (!character || !TakesPart(*character)) continue;
        const HCLIENT client = GetClientOf(character);
        if (client && GetTeamRecordOfCharacter(character) == team) function(*character, client);
    }
}

}  // namespace

WaveSurrenderPoll& WaveSurrenderPoll::GetInstance() {
    static WaveSurrenderPoll poll;
    return poll;
}

// Also forgets when the last polls ended, so no waiting time is carried into the next match.
// Nobody is told.
void WaveSurrenderPoll::Reset() { m_Polls = {}; }

void WaveSurrenderPoll::Update(float seconds) {
    for (const int team : {0, 1}) {
        TeamPoll& poll = m_Polls[team];
        if (!IsRunning(team)) continue;
        // When the time left equals the step, the poll is decided in this update.
        if (poll.m_fRemaining > seconds) {
            poll.m_fRemaining -= seconds;
            continue;
        }
        // At the end, missing votes work against the poll: of 5 voters, 3 for and 1 against leave
        // one vote open, so it fails.
        if (poll.Evaluate() == Verdict::Passed)
            Pass(team);
        else
            SendResultToTeam(team, SurrenderResult::Failed);
        End(team);
    }
}

void WaveSurrenderPoll::OnClientMessage(HCLIENT client, MessageReader message) {
    switch (message.ReadBits(16)) {
        case MSG_CS_SURRENDER_POLL_REQUEST: OnRequest(client, message); break;
        case MSG_CS_SURRENDER_POLL_SELECT: OnSelect(client, message); break;
        default: break;
    }
}

/// Whatever the message says, it is the sender's own team that votes, and he who has agreed.
void WaveSurrenderPoll::OnRequest(HCLIENT client, MessageReader message) {
    const auto request = ReadRequest<GAMEPROTO_CS_SURRENDER_POLL_REQUEST>(message);
    const CCharacter* const requester = g_pCharacterMgr->GetCharacterByClient(client);
    const std::uint8_t team = GetTeamRecordOfCharacter(requester);
    // The team must be 0 or 1 before it is used as an index, so this check precedes the question
    // whether a poll is running.
    if (!request || team > 1 || IsRunning(team) || !TakesPart(*requester)) return;
    TeamPoll& poll = m_Polls[team];
    if (g_pRoundMgr->GetMatchTime() < kEarliestTime) return SendResult(team, SurrenderResult::TooEarly, client);
    // A value of 0 means that no poll has ended yet. After an end at 1,000,000 ms, a request at
    // 1,040,000 ms is refused, as only 40,000 of the 60,000 ms have passed.
    if (poll.m_nLastEndMs != 0 && GetMatchMs() - poll.m_nLastEndMs < kWaitMs)
        return SendResult(team, SurrenderResult::TooSoon, client);

    poll.m_fRemaining = kPollMs / 1000.0;
    ForEachPlayerOf(team, [&](const CCharacter& player, HCLIENT asked) {
        SendToClient(
            Pack(MSG_SC_SURRENDER_POLL_START,
                 GAMEPROTO_SC_SURRENDER_POLL_START{.m_Text = request->m_Text, .m_nTeam = team, .m_nDuration = kPollMs}),
            asked);
        // The list of voters is fixed here. Who joins the team later isn't on it and can't vote in
        // this poll.
        poll.m_Voters.push_back({player.tCharacterIndex});
    });
    if (Voter* const voter = FindVoter(team, requester->tCharacterIndex)) voter->m_eChoice = Choice::Yes;
    // The requester's vote may be enough already: alone, or with a single team mate, he passes the
    // poll at once.
    Settle(team);
}

void WaveSurrenderPoll::OnSelect(HCLIENT client, MessageReader message) {
    const auto select = ReadRequest<GAMEPROTO_CS_SURRENDER_POLL_SELECT>(message);
    const CCharacter* const player = g_pCharacterMgr->GetCharacterByClient(client);
    const std::uint8_t team = GetTeamRecordOfCharacter(player);
    if (!select || !IsRunning(team)) return;
    Voter* const voter = FindVoter(team, player->tCharacterIndex);
    // The first choice is final, so a repeated message changes nothing and sends no new result.
    if (voter && voter->m_eChoice != Choice::None) return;
    if (voter) voter->m_eChoice = select->m_bAgrees ? Choice::Yes : Choice::No;
    Settle(team);
}

void WaveSurrenderPoll::OnPlayerLeave(CCharacter* character) {
    for (const int team : {0, 1}) {
        Voter* const voter = character && IsRunning(team) ? FindVoter(team, character->tCharacterIndex) : nullptr;
        if (!voter || voter->m_eChoice != Choice::None) continue;
        // Who leaves without having voted counts as agreeing. He stays among the voters, so the
        // others needn't wait for him.
        voter->m_eChoice = Choice::Yes;
        Settle(team);
    }
}

WaveSurrenderPoll::Voter* WaveSurrenderPoll::FindVoter(int team, std::uint8_t player) {
    std::vector<Voter>& voters = m_Polls[team].m_Voters;
    const auto voter = std::ranges::find(voters, player, &Voter::m_nPlayer);
    return voter != voters.end() ? &*voter : nullptr;
}

// The result message has a byte for each count, hence the narrow type.
std::uint8_t WaveSurrenderPoll::TeamPoll::CountVotes(Choice choice) const {
    return static_cast<std::uint8_t>(std::ranges::count(m_Voters, choice, &Voter::m_eChoice));
}

/// One voter can't stop the others.
WaveSurrenderPoll::Verdict WaveSurrenderPoll::TeamPoll::Evaluate() const {
    const std::size_t yes = CountVotes(Choice::Yes), no = CountVotes(Choice::No);
    if (m_Voters.empty()) return Verdict::NobodyAsked;
    // Passes when all but one agree, without waiting for the last: 4 of 5 are enough, even if the
    // fifth is against. Otherwise everybody must have voted, with more for than against: 3 to 2
    // passes. With 2 to 2 the verdict stays open until the time runs out.
    const bool isPassed = m_Voters.size() == yes + 1 || (m_Voters.size() == yes + no && yes > no);
    return isPassed ? Verdict::Passed : Verdict::Open;
}

void WaveSurrenderPoll::Settle(int team) {
    switch (m_Polls[team].Evaluate()) {
        case Verdict::Passed: Pass(team); break;
        case Verdict::NobodyAsked: SendResultToTeam(team, SurrenderResult::Cancelled); break;
        // Returns instead of breaking, so the poll isn't ended and goes on with the new count.
        case Verdict::Open: return SendResultToTeam(team, SurrenderResult::VoteCounted);
    }
    End(team);
}

void WaveSurrenderPoll::Pass(int team) {
    const int other = 1 - team;
    // Sent while the votes still exist, and without naming a client, unlike the other results.
    SendResult(team, SurrenderResult::Passed, {});
    // If team 0 gives up, team 1 gets the 3 points.
    if (GameRule* const rule = GetGameRule()) rule->AddTeamPoints(other, kPointsForSurrender);
    // The other team's vote has lost its purpose. Its End also starts the waiting time there.
    if (!IsRunning(other)) return;
    SendResultToTeam(other, SurrenderResult::Cancelled);
    End(other);
}

// Replaces the whole poll: voters and remaining time go back to their defaults, and only the time
// of the end is kept for the waiting time.
void WaveSurrenderPoll::End(int team) { m_Polls[team] = {.m_nLastEndMs = GetMatchMs()}; }

void WaveSurrenderPoll::SendResult(int team, SurrenderResult result, HCLIENT client) const {
    const TeamPoll& poll = m_Polls[team];
    SendToClient(Pack(MSG_SC_SURRENDER_POLL_RESULT,
                      GAMEPROTO_SC_SURRENDER_POLL_RESULT{.m_nTeam = static_cast<std::uint8_t>(team),
                                                         .m_nYes = poll.CountVotes(Choice::Yes),
                                                         .m_nNo = poll.CountVotes(Choice::No),
                                                         .m_nResult = result}),
                 client);
}

void WaveSurrenderPoll::SendResultToTeam(int team, SurrenderResult result) const {
    // Goes to those who are in the team now, so players who joined after the start see the result
    // too.
    ForEachPlayerOf(team, [&](const CCharacter&, HCLIENT client) { SendResult(team, result, client); });
}
