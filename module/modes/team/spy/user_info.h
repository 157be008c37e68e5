// What the rule of the spy match knows of a player: for a round who he is and what he is called, and for the match the
// tasks that he has done.
#pragma once

#include "modes/team/spy/player.h"
#include "modes/team/spy/quests.h"

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

namespace Spy {

struct SpyScoreInfo {
    HOBJECT m_hCharacter;
    std::array<int, Quest::kQuestKinds> m_nCompleted{};
    std::array<int, Quest::kQuestKinds> m_nFailed{};
};

class SpyUserInfo {
public:
    explicit SpyUserInfo(const CCharacter& character);

    CCharacter* GetCharacter() const;   ///< null once he has left
    SpyPlayerCtrlr* GetPlayer() const;  ///< the same, and for a computer player
    bool HasLiveCharacter() const;

    // At most 13 characters. All clients are told when something has changed.
    void SetCallName(std::string_view name, bool shown);
    void SetSubCallName(std::string_view name, bool shown);  ///< the one that a spy carries besides
    void SendCallNames(HCLIENT client) const;
    const std::string& GetCallName() const { return m_CallName.m_strText; }

    void SetSpyState(SpyState state);  ///< an active spy gets a task
    bool IsSpy() const { return m_nState != SpyState::Regular; }
    bool IsExposed() const { return m_nState == SpyState::Exposed; }

    HOBJECT m_hCharacter;
    std::uint8_t m_nPlayer;
    std::uint8_t m_nTeam;
    std::uint8_t m_nDisguise = kNoPlayer;  ///< whose call name a spy carries

private:
    struct CallName {
        std::string m_strText;
        bool m_bShown = true;
    };

    void Change(CallName& name, std::string_view text, bool shown);
    void Send(const CallName& name, HCLIENT client) const;
    int DrawQuestKind() const;

    CallName m_CallName, m_SubCallName;
    SpyState m_nState = SpyState::Regular;
};

int GetQuestPoints(int kind);
void AddPoints(CCharacter& character, int points);  ///< they count like kills

}  // namespace Spy
