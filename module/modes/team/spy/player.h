// A player of the spy match: what he is, and what the others may know of it.
#pragma once

#include "player/player_obj.h"

#include <array>
#include <cstdint>

enum class SpyState : std::int32_t {
    Regular,
    Hidden,  ///< his activity hasn't begun
    Active,  ///< still hidden
    Exposed,
};

/// Why a spy's state has changed. The clients hear it.
enum class SpyReason : std::int32_t {
    None,
    NoTeamMates,  ///< no regular player of his team is alive
    Doubt,        ///< his doubt gauge was full
    HasHurt,
    Plants,
    Defuses,
    RoundEnd,
    Died,
    OneEnemyLeft,
};

class SpyPlayerCtrlr : public CPlayerObj {
public:
    void ChangeSpyState(SpyState state, SpyReason reason);  ///< the rule hears of it, and whoever may know
    void StartActivity();                                   ///< of a hidden spy
    void ResetSpyState() { m_nSpyState = SpyState::Regular; }
    bool IsSpy() const { return m_nSpyState != SpyState::Regular; }
    bool IsHiddenSpy() const { return m_nSpyState == SpyState::Hidden || m_nSpyState == SpyState::Active; }

    /// The other team's spy, whose looks he wears. Null for none. All clients are told.
    void SetPartner(const SpyPlayerCtrlr* partner);
    std::uint8_t GetPartnerIndex() const;  ///< kNoPlayer for none

    // To a client, null for all of them.
    void SendSpyState(HCLIENT client, SpyReason reason) const;
    void SendCharacterChange(HCLIENT client) const;

    SpyState m_nSpyState = SpyState::Regular;
    bool m_bBombActor = false;                       ///< is busy with the bomb
    std::array<std::uint8_t, 14> m_nSpyStatistics{};  ///< of the match, as they are reported

    // Of the match, counted by the rule. Rounds at whose end he was a living, hidden spy.
    int m_nHiddenRoundsWon = 0;
    int m_nHiddenRounds = 0;
};
