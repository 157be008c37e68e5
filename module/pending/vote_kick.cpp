/*
 * Weakly handles vote kicks without opening a poll: Start returns a default result, votes are not
 * counted and nobody is kicked.
 */
#include "rules/vote_kick.h"

[[gnu::weak]] VoteKickStart VoteKickPoll::Start(CPlayerObj* requester, const GAMEPROTO_CS_FORCELEAVE_REQUEST& request) {
    return {};
}
[[gnu::weak]] void VoteKickPoll::Cast(std::string_view voter, bool yes) {}
[[gnu::weak]] void VoteKickPoll::Update() {}
[[gnu::weak]] void VoteKickPoll::SendCondition() {}
[[gnu::weak]] void VoteKickPoll::ComputeRequiredVotes() {}
[[gnu::weak]] int VoteKickPoll::GetRequiredVotes() const { return 0; }
[[gnu::weak]] void VoteKickPoll::Finish() {}
[[gnu::weak]] void VoteKickPoll::KickListed() {}
