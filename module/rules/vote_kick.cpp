/*
 * Runs one poll at a time on removing a player. Start lists the persons present and announces the
 * poll, Cast enters a vote, and Finish decides once all have voted or Update finds the time over.
 * Each change sends the current count to the clients. A passed vote puts the user number into
 * m_KickList, and Update goes through that list on every call, with or without a running poll.
 */
#include "rules/vote_kick.h"

#include "character/character_mgr.h"
#include "data/host_tables.h"
#include "engine/host_table.h"
#include "equipment/explosive.h"
#include "player/player_obj.h"
#include "protocol/match_notices.h"
#include "protocol/round.h"
#include "protocol/server_app.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/log_messages.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

// The requester and the target are among them, so at least one more person must be present. It is
// also the voter count that belongs to the first threshold.
constexpr std::size_t kMinVoters = 3;
constexpr std::uint32_t kPollLength = 15001;  // ms
constexpr int kDefaultRow = -1;

enum Result : std::uint8_t { kRejected = 0, kPassed = 1, kImmune2 = 2, kImmune = 3 };

CPlayerObj* GetPerson(int slot) {
    auto* const player = dynamic_cast<CPlayerObj*>(g_pCharacterMgr->GetCharacter(slot));
    return player && !player->IsComputerPlayer() ? player : nullptr;
}

std::int32_t GetLastRequester() {
    const auto& requesters = GetRoomInfo()->anVoteRequester;
    const auto last = std::find_if(requesters.rbegin(), requesters.rend(), [](int number) { return number != -1; });
    return last != requesters.rend() ? *last : -1;
}

/// Where everybody is his own team, anybody may be voted out by anybody. Elsewhere it takes somebody of his team.
bool CanEnemiesDecide() { return IsSlotTeamGameType(GetGameType()); }

}  // namespace

// ---- The poll

VoteKickStart VoteKickPoll::Start(CPlayerObj* requester, const GAMEPROTO_CS_FORCELEAVE_REQUEST& request) {
    if (m_bActive) return VoteKickStart::PollRuns;
    if (requester->m_nVoteKickRequests > 0 || requester->m_nLifeVoteKickRequests > 0)
        return VoteKickStart::AlreadyAsked;
    const CPlayerObj* const target = GetPerson(FindUserSlot(request.m_nTargetUserNumber));
    if (!target) return VoteKickStart::NoSuchPlayer;
    const UserInfo& user = *GetUserInfoSlot(requester->tCharacterIndex);
    const std::uint8_t team = GetTeamRecordOfCharacter(target);
    // A privileged requester may name somebody of another team. His own yes then doesn't satisfy
    // the demand for a vote from the target's team, which Finish makes.
    if (!CanEnemiesDecide() && team != GetTeamRecordOfCharacter(requester) && !user.bPrivilege)
        return VoteKickStart::OtherTeam;

    m_sTarget = target->GetName();
    m_nTargetUserNumber = request.m_nTargetUserNumber;
    m_Voters.clear();
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        const CPlayerObj* const voter = GetPerson(slot);
        if (!voter) continue;
        const bool asks = voter == requester;
        // The requester starts with a yes. The target is entered as having voted without one, so
        // he counts as a no at once and the poll doesn't wait for him.
        m_Voters.push_back({.m_sName = voter->GetName(),
                            .m_bSameTeam = GetTeamRecordOfCharacter(voter) == team,
                            .m_bYes = asks,
                            .m_bVoted = asks || voter == target});
    }
    // The voters are already filled in here, but m_bActive is still false, so Cast and Update
    // leave them alone. The requester's counters rise further down: a refused start doesn't use up
    // his request.
    if (m_Voters.size() < kMinVoters) return VoteKickStart::TooFewVoters;

    // Turns 0 into 2, keeps 1, and makes 0 of any other value.
    const auto convert = [](std::uint8_t value) { return static_cast<std::uint8_t>(value == 0 ? 2 : value == 1); };
    m_nReason = request.m_nReason;
    m_Report = {.m_nValue1 = request.m_nValueA,
                .m_nValue2 = request.m_nValueB,
                .m_nValue3 = static_cast<std::int16_t>(request.m_nValueC),
                .m_nValue4 = convert(request.m_nValueD),
                .m_nValue5 = convert(request.m_nValueE)};
    m_nYes = 1;
    m_nNo = 0;
    SendToClient(Pack(MSG_SC_FORCELEAVE_POLLSTART,
                      GAMEPROTO_SC_FORCELEAVE_POLLSTART{
                          .m_Requester = requester->GetName(), .m_Target = m_sTarget, .m_nReason = m_nReason}),
                 {});
    SendCondition();
    ++requester->m_nVoteKickRequests;
    ++requester->m_nLifeVoteKickRequests;
    AddRoomUserNumber(user.nUserNumber);
    m_bActive = true;
    m_nStart = g_pServer->Milliseconds();
    return VoteKickStart::Started;
}

void VoteKickPoll::Cast(std::string_view name, bool yes) {
    if (!m_bActive) return;
    const auto voter = std::ranges::find(m_Voters, name, &Voter::m_sName);
    // The list is fixed at the start, so a name that joined later isn't found and changes no vote.
    if (voter != m_Voters.end()) {
        voter->m_bYes = yes;
        voter->m_bVoted = true;
        ++(yes ? m_nYes : m_nNo);
    }
    SendCondition();
    if (std::ranges::all_of(m_Voters, &Voter::m_bVoted)) Finish();
}

void VoteKickPoll::Update() {
    KickListed();
    if (!m_bActive || g_pServer->Milliseconds() - m_nStart < kPollLength) return;
    for (Voter& voter : m_Voters) voter.m_bVoted = true;  // who is silent says no
    SendCondition();
    Finish();
}

void VoteKickPoll::SendCondition() {
    const auto voted = std::ranges::count_if(m_Voters, &Voter::m_bVoted);
    const auto agreed =
        std::ranges::count_if(m_Voters, [](const Voter& voter) { return voter.m_bVoted && voter.m_bYes; });
    MessageWriter message = Pack(MSG_SC_FORCELEAVE_POLLCONDITION);
    message.WriteBits(static_cast<std::uint32_t>(agreed), 32);
    message.WriteBits(static_cast<std::uint32_t>(voted - agreed), 32);
    SendToClient(message, {});
}

// ---- The decision

/// Where the table says nothing, more than half must agree.
void VoteKickPoll::ComputeRequiredVotes() {
    if (const HostTable* const table = g_pServer->GetHostTable(kVoteKickTable)) {
        const int count = static_cast<int>(m_anThreshold.size());
        int first = 1;
        HostRow row = table->FindRowById(GetGameType());
        // A row holds two groups of thresholds, one behind the other from column 1. In the row of
        // a game type, a 0 in column 1 means that the second group counts; in the default row the
        // mismatch flag chooses the group.
        if (row) {
            if (row.Int(first) == 0) first += count;
        } else {
            row = table->FindRowById(kDefaultRow);
            if (GetUserTeamMismatchFlag() != 0) first += count;
        }
        for (int i = 0; i < count; ++i) m_anThreshold[i] = row.Int(first + i);
    }
    const int voters = static_cast<int>(m_Voters.size());
    // The first threshold is for 3 voters, so 8 voters read index 5. If that holds 0, they need 8
    // / 2 + 1 = 5 votes, and 7 voters need 4.
    const int required = m_anThreshold[voters - static_cast<int>(kMinVoters)];
    m_nRequiredVotes = required > 0 ? required : voters / 2 + 1;
}

int VoteKickPoll::GetRequiredVotes() const { return m_nRequiredVotes; }

void VoteKickPoll::Finish() {
    // Has to come first, as the comparison below uses the number it sets. Enough votes alone don't
    // suffice in team modes: m_bSameTeam refers to the target's team, and one yes must come from
    // there.
    ComputeRequiredVotes();
    const auto isOfTeam = [](const Voter& voter) { return voter.m_bYes && voter.m_bSameTeam; };
    const bool hasPassed = std::ranges::count_if(m_Voters, &Voter::m_bYes) >= m_nRequiredVotes &&
                           (CanEnemiesDecide() || std::ranges::any_of(m_Voters, isOfTeam));

    const int slot = FindUserSlot(m_nTargetUserNumber);
    UserInfo* const user = GetUserInfoSlot(slot);
    std::uint8_t result = hasPassed ? kPassed : kRejected;
    // Each passed vote uses up one immunity. A value of 2 drops to 1 and gives kImmune2, 1 drops
    // to 0 and gives kImmune, and the next passed vote removes him.
    if (hasPassed && user && user->nVoteImmunity > 0) result = user->nVoteImmunity-- == 2 ? kImmune2 : kImmune;
    SendToClient(Pack(MSG_SC_FORCELEAVE_POLLRESULT,
                      GAMEPROTO_SC_FORCELEAVE_POLLRESULT{.m_Target = m_sTarget,
                                                         .m_nTargetUserNumber = m_nTargetUserNumber,
                                                         .m_nResult = result,
                                                         .m_nRequesterUserNumber = GetLastRequester()}),
                 {});
    // A result above kPassed arises only where `user` was found, so it can be used here. The
    // server app learns the privilege in place of the immunity value that the clients get.
    if (result > kPassed)
        ReportToServerApp(user->bPrivilege ? kImmune2 : kImmune);
    else
        ReportToServerApp(result);

    if (result == kPassed) {
        // Entered by number even if he has left during the poll and GetPerson finds nobody. Should
        // he return, KickListed gets hold of him.
        m_KickList.push_back(m_nTargetUserNumber);
        if (CPlayerObj* const target = GetPerson(slot)) {
            target->m_bVoteKicked = true;
            if (g_pExplosive && g_pExplosive->IsDefusingUser(target->tCharacterIndex)) {
                PrintLogMsg(kLogDefuseCancelled);
                target->CancelDefuse();
            }
            target->ArmKickTimer(0);
        }
    }
    m_bActive = false;
}

void VoteKickPoll::ReportToServerApp(std::uint8_t result) const {
    MessageWriter message = Pack(AppNotice::VoteKick);
    message.WriteBits(static_cast<std::uint32_t>(m_nTargetUserNumber), 32);
    message.WriteBits(m_nReason, 8);
    message.WriteBits(static_cast<std::uint32_t>(m_Report.m_nValue1), 32);
    message.WriteBits(static_cast<std::uint32_t>(m_Report.m_nValue2), 32);
    message.WriteBits(static_cast<std::uint16_t>(m_Report.m_nValue3), 16);
    message.WriteBits(m_Report.m_nValue4, 8);
    message.WriteBits(m_Report.m_nValue5, 8);
    message.WriteBits(result, 8);
    message.WriteBits(m_nYes, 8);
    message.WriteBits(m_nNo, 8);
    // Whoever cast nothing, the silent target included. With five voters, the requester and two
    // others for it and one against, the bytes are 3, 1 and 1.
    message.WriteBits(static_cast<std::uint8_t>(m_Voters.size() - m_nNo - m_nYes), 8);
    g_pServer->SendToServerApp(message);
}

/// Who was voted out may come back as often as he likes.
void VoteKickPoll::KickListed() {
    for (const std::int32_t userNumber : m_KickList)
        if (CPlayerObj* const player = GetPerson(FindUserSlot(userNumber))) player->ArmKickTimer(0);
}
