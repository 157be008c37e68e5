// A team votes whether to give up. If it does, the other team gets the points that win the match.
#pragma once

#include "engine/message.h"
#include "engine/types.h"
#include "protocol/wave.h"

#include <array>
#include <cstdint>
#include <vector>

class CCharacter;

class WaveSurrenderPoll {
public:
    static WaveSurrenderPoll& GetInstance();

    void Reset();
    void Update(float seconds);
    void OnClientMessage(HCLIENT client, MessageReader message);  ///< about the poll; others it ignores
    void OnPlayerLeave(CCharacter* character);                    ///< who hasn't voted agrees
    bool IsRunning(int team) const { return (team == 0 || team == 1) && m_Polls[team].m_fRemaining > 0; }

private:
    enum class Choice : std::uint8_t { None, Yes, No };
    enum class Verdict : std::uint8_t { Passed, NobodyAsked, Open };

    struct Voter {
        std::uint8_t m_nPlayer = kNoPlayer;
        Choice m_eChoice = Choice::None;
    };

    struct TeamPoll {
        double m_fRemaining = 0;         ///< seconds; 0: no poll is running
        std::uint32_t m_nLastEndMs = 0;  ///< clock of the match, 0 before the first end
        std::vector<Voter> m_Voters;     ///< those who were asked, also when they have left since

        std::uint8_t CountVotes(Choice choice) const;
        Verdict Evaluate() const;
    };

    void OnRequest(HCLIENT client, MessageReader message);
    void OnSelect(HCLIENT client, MessageReader message);
    Voter* FindVoter(int team, std::uint8_t player);  ///< null for somebody who wasn't asked
    void Settle(int team);                            ///< ends the poll if it is decided
    void Pass(int team);
    void End(int team);
    void SendResult(int team, SurrenderResult result, HCLIENT client) const;  ///< to all for a null client
    void SendResultToTeam(int team, SurrenderResult result) const;

    std::array<TeamPoll, 2> m_Polls;
};
