// The vote by which players remove one of them.
#pragma once

#include "shell/numbers.h"

#include <array>
#include <boost/container/static_vector.hpp>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

class CPlayerObj;
struct GAMEPROTO_CS_FORCELEAVE_REQUEST;

/// The answer to a request, as the client gets it.
enum class VoteKickStart : std::uint8_t {
    Started = 0,
    NoSuchPlayer = 1,
    PollRuns = 3,
    TooFewVoters = 4,
    AlreadyAsked = 5,
    OtherTeam = 6,  ///< or he only watches. An honest client never asks for that
};

class VoteKickPoll {
public:
    VoteKickStart Start(CPlayerObj* requester, const GAMEPROTO_CS_FORCELEAVE_REQUEST& request);
    void Cast(std::string_view voter, bool yes);
    void Update();  ///< every frame
    void SendCondition();
    void ComputeRequiredVotes();
    int GetRequiredVotes() const;
    void Finish();
    void Abandon() { m_bActive = false; }  ///< without a result: the match is over
    void KickListed();

    struct Voter {
        std::string m_sName;
        bool m_bSameTeam = false;
        bool m_bYes = false;
        bool m_bVoted = false;
    };

    /// What the server application hears beside the result, as the request had it.
    struct Report {
        std::int32_t m_nValue1 = -1;
        std::int32_t m_nValue2 = 0;
        std::int16_t m_nValue3 = -1;
        std::uint8_t m_nValue4 = 0;
        std::uint8_t m_nValue5 = 0;
    };

    bool m_bActive = false;
    std::uint32_t m_nStart = 0;  ///< milliseconds
    std::string m_sTarget;
    std::int32_t m_nTargetUserNumber = 0;
    std::uint8_t m_nReason = 0;
    Report m_Report;
    boost::container::static_vector<Voter, kMaxPlayers> m_Voters;
    std::uint8_t m_nYes = 0;  ///< the request counts as one
    std::uint8_t m_nNo = 0;
    int m_nRequiredVotes = 0;
    std::array<std::int32_t, 14> m_anThreshold{};  ///< required votes for 3 to 16 voters
    std::vector<std::int32_t> m_KickList;          ///< user numbers of those voted out, as long as the server runs

private:
    void ReportToServerApp(std::uint8_t result) const;
};
