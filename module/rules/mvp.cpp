// The most valuable player of a round: who it is by each measure, and the notice about him.
#include "character/character.h"
#include "character/find_character.h"
#include "modes/team/light_team_match.h"
#include "protocol/match_notices.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "shell/log.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

/// Also the one who leads alone, null when nobody has anything or several have as much.
struct Ranking {
    // The first one to reach the best count. He stays here during a tie too, so ask GetSoleLeader
    // instead of reading this.
    CCharacter* m_pLeader = nullptr;
    std::uint32_t m_nBest = 0;
    bool m_bTied = false;

    // A higher count takes the lead and clears a tie: after 3, 5, 5 the lead is shared, and a 7
    // then leads alone. A count of 0 equals the starting best and marks a tie without a leader,
    // which still ends in null.
    void Add(CCharacter& character, std::uint32_t count) {
        if (count > m_nBest) {
            *this = {&character, count, false};
        } else if (count == m_nBest) {
            m_bTied = true;
        }
    }
    CCharacter* GetSoleLeader() const { return m_bTied ? nullptr : m_pLeader; }
};

// `fits` sees the slot and the character, `count` only those who fit. Empty slots are left out
// before either is called, so both may take the character by reference.
template <class Fits, class Count>
Ranking Rank(Fits fits, Count count) {
    Ranking ranking;
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        CCharacter* const character = GetCharacterInSlot(slot);
        if (character && fits(static_cast<std::uint8_t>(slot), *character)) ranking.Add(*character, count(*character));
    }
    return ranking;
}

// The winner is captured by copy, because the returned callable outlives this call.
auto CandidatesOf(std::uint8_t winner) {
    return
        [=](std::uint8_t slot, const CCharacter& character) { return IsRoundMvpCandidate(slot, winner, &character); };
}

// The one way in which a named player is announced: notice, reward and log line go together.
// Places of `values` that a caller leaves out are 0.
void Announce(CRoundMgr& roundMgr, const CCharacter& player, RoundMvpKind kind, std::array<std::uint8_t, 3> values,
              const char* reason) {
    GAMEPROTO_SC_ROUNDMVP message{.m_nKind = kind, .m_nValues = values, .m_nUserNumber = player.m_nUsn};
    // The blocks must be filled before Pack takes the message.
    roundMgr.FillRoundMvpPlayerBlocks(message);
    SendToClient(Pack(MSG_SC_ROUNDMVP, message), {});
    roundMgr.m_EPMgr.ApplyRoundMVP(player.m_nUsn);
    PrintLog(PrintLevel::Information, "USE_ROUND_MVP : Usn %d, GAMEPROTO_SC_ROUNDMVP : %s", player.m_nUsn, reason);
}

// Works on a copy, so the character's own record stays as it is. Health is taken from the
// character at this moment.
MatchRecord Describe(const CCharacter& character) {
    MatchRecord record = character.m_tMatchRecord;
    record.m_nHealth = character.m_nHealth;
    record.m_nUnused = 0;
    return record;
}

}  // namespace

// Outside the transformation modes the user's team must be the winner. In them the body counts
// instead of the team: winner 0 asks for mutants, and another value for those who aren't. With
// winner 1 a human gives false == false, so he fits.
bool IsRoundMvpCandidate(std::uint8_t slot, std::uint8_t winner, const CCharacter* character) {
    const UserInfo* const user = GetUserInfoSlot(slot);
    if (!user || !character) return false;
    if (!IsTransformationGameType(GetGameType())) return user->nTeam == winner;
    const bool isMutant = character->m_bNano || character->IsSpecialBodyType();
    return isMutant == (winner == 0);
}

bool CRoundMgr::IsRoundMvpOn() {
    if (!IsRoundWinType()) {
        PrintLog(PrintLevel::Information, "USE_ROUND_MVP : WinType is not Round Type(OFF)");
        return false;
    }
    // Too many flagged users switch the notice off without a log line, unlike the other two
    // reasons.
    if (CountFlaggedUsers() > kMaxObservers) return false;
    const bool isOn = HasRewardQuorum();
    PrintLog(
        PrintLevel::Information,
        "USE_ROUND_MVP : %s: Start Room user Count (%d), Room Max Connect User (%d), Player Count ( %d ) / max : %d",
        isOn ? "Round MVP!!(ON)" : "be short of Players!(OFF) ", GetUserCount(), m_nRoomMaxConnectUser,
        CountPresentUsers(), kRewardPlayers);
    return isOn;
}

// False when nobody has a kill or the best count is shared. Nothing has been sent then, so the
// caller can try another measure.
bool CRoundMgr::SendRoundMvpBestKiller(std::uint8_t winner) {
    const Ranking kills =
        Rank(CandidatesOf(winner), [](const CCharacter& character) { return character.m_nLifeKills; });
    const CCharacter* const killer = kills.GetSoleLeader();
    if (!killer) return false;
    Announce(*this, *killer, kMvpKills, {static_cast<std::uint8_t>(kills.m_nBest)}, "bestKiller");
    return true;
}

// The winner plays no part: everybody in a slot is ranked, whichever side he is on. The count goes
// into the third value, where the other notices use the first.
bool CRoundMgr::SendRoundMvpBestInfection(std::uint8_t) {
    const Ranking infections = Rank([](std::uint8_t, const CCharacter&) { return true; },
                                    [](const CCharacter& character) { return character.m_nLifeNanoScore; });
    const CCharacter* const infector = infections.GetSoleLeader();
    if (!infector) return false;
    Announce(*this, *infector, kMvpInfections, {0, 0, static_cast<std::uint8_t>(infections.m_nBest)},
             "BestInfectionUsn");
    return true;
}

bool CRoundMgr::SendRoundMvpLastOneMan(std::uint8_t) {
    if (GetGameType() != kGameTypeLightTeamMatch) return false;
    // There is no ranking here: the first person in slot order who passes the test is announced,
    // and the search ends.
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        const CCharacter* const character = GetCharacterInSlot(slot);
        if (!character || character->IsComputerPlayer() || !IsLastOneManThreeKill(character)) continue;
        Announce(*this, *character, kMvpLastOneStanding, {static_cast<std::uint8_t>(character->m_nLifeKills)},
                 "LastOneMan ThreeKill");
        return true;
    }
    return false;
}

// False doesn't mean silence: unless somebody is named, an empty notice has already gone out. Use
// this as the last try of a chain, or a later one would send a second notice.
bool CRoundMgr::SendRoundMvpBestDamage(std::uint8_t winner) {
    // Goes before the ranking, because it sends its own empty notice when nobody did damage. Going
    // on after it would send another.
    if (SendRoundMvpNothingIfIdle()) return false;
    const Ranking damage =
        Rank(CandidatesOf(winner), [](const CCharacter& character) { return character.m_nLifeDamage; });
    if (const CCharacter* const best = damage.GetSoleLeader()) {
        Announce(*this, *best, kMvpDamage, {static_cast<std::uint8_t>(damage.m_nBest)}, "bestGivenDamage");
        return true;
    }
    // Reached when the best damage is shared, and also when only characters who are no candidates
    // did any.
    SendRoundMvpNothing();
    PrintLog(PrintLevel::Information, "USE_ROUND_MVP : Usn Noting, GAMEPROTO_SC_ROUNDMVP : Nothing, 3rd Test Over!!!");
    return false;
}

// Looks at all slots without regard to the winner, so a single hit by the losing side already
// makes the round count as played. True means that the empty notice was sent.
bool CRoundMgr::SendRoundMvpNothingIfIdle() {
    for (int slot = 0; slot < kMaxPlayers; ++slot)
        if (const CCharacter* const character = GetCharacterInSlot(slot); character && character->m_nLifeDamage != 0)
            return false;
    SendRoundMvpNothing();
    PrintLog(PrintLevel::Information, "USE_ROUND_MVP : Usn Noting, GAMEPROTO_SC_ROUNDMVP : Nothing, Not Playing!!!");
    return true;
}

// The message keeps its defaults: no player blocks are filled in, and nobody is rewarded.
void CRoundMgr::SendRoundMvpNothing() { SendToClient(Pack(MSG_SC_ROUNDMVP, GAMEPROTO_SC_ROUNDMVP{}), {}); }

// A block has the same index as its slot. Slots without a participant in the round get an empty
// record, so the receiver can go on reading by slot.
void CRoundMgr::FillRoundMvpPlayerBlocks(GAMEPROTO_SC_ROUNDMVP& message) {
    for (std::size_t slot = 0; slot < message.m_Players.size(); ++slot) {
        const RespawnInfo& record = m_RespawnInfo[slot];
        const CCharacter* const character =
            record.m_bInRound && PlaysInMatch(static_cast<int>(slot)) ? record.GetCharacter() : nullptr;
        message.m_Players[slot] = character ? Describe(*character) : MatchRecord{};
    }
}

// Damage is ranked only if the kills name nobody. With kills of 3, 3 and 1 the lead is shared, so
// the best damage decides.
bool CRoundMgr::PickRoundMVPDefault(const RoundResult& result) {
    return SendRoundMvpBestKiller(result.m_nRoundWinner) || SendRoundMvpBestDamage(result.m_nRoundWinner);
}
