// A team votes whether to give up. If it does, the other team gets the points that win the match.
#pragma once

#include "engine/message.h"
#include "engine/types.h"
#include "protocol/wave.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

class CCharacter;

class WaveSurrenderPoll {
public:
    static WaveSurrenderPoll& GetInstance();

    void Reset();
    void Update(float seconds);
    void OnClientMessage(HCLIENT client, MessageReader message);  ///< 542 and 543; others it ignores
    void OnPlayerLeave(CCharacter* character);                    ///< who hasn't voted agrees
    bool IsRunning(int team) const { return (team == 0 || team == 1) && m_Polls[team].m_nRemainingMs != 0; }

private:
    enum class Choice : std::uint8_t { None, Yes, No };
    enum class Verdict : std::uint8_t { Passed, NobodyAsked, Open };

    struct Voter {
        std::uint8_t m_nPlayer = kNoPlayer;
        Choice m_eChoice = Choice::None;
    };

    struct TeamPoll {
        std::string m_szRequester;
        std::uint8_t m_byYes = 0;
        std::uint8_t m_byNo = 0;
        std::uint32_t m_nRemainingMs = 0;  ///< 0: no poll is running
        std::uint32_t m_nLastEndMs = 0;    ///< clock of the match, 0 before the first end
        std::vector<Voter> m_Voters;       ///< those who were asked

        Verdict Evaluate() const;
        Voter* FindVoter(int player);
        void Vote(Voter& voter, bool agrees);
    };

    void OnRequest(HCLIENT client, MessageReader message);
    void OnSelect(HCLIENT client, MessageReader message);
    void Select(int team, int player, bool agrees);
    void Settle(int team);  ///< ends the poll if it is decided
    void Pass(int team);
    void Cancel(int team);
    void End(int team);
    void SendResult(int team, SurrenderResult result, HCLIENT client) const;  ///< to all for a null client
    void SendResultToTeam(int team, SurrenderResult result) const;

    std::array<TeamPoll, 2> m_Polls;
};
