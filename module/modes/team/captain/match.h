// What a captain match keeps of itself. Each team has a list of fighters. Its first one meets the first one of the
// other list; whoever loses makes room for his next team mate, and the winner fights on with the health that he has
// left. A round is over when a list is used up.
#pragma once

#include "engine/types.h"
#include "rules/round_result.h"
#include "shell/numbers.h"
#include "shell/timers.h"

#include <array>
#include <cstdint>

class CCharacter;

/// What players get battle points for, in the order of the script that says how many.
enum BattleEvent : std::uint8_t {
    kBattleObserver = 1,  ///< has watched a fight
    kBattleLoser,
    kBattleWinner,
    kBattleWinningStreak,       ///< two fights or more in a round
    kBattleGameWinningStreak,   ///< four or more
    kBattleRevenge,             ///< has killed his last killer
    kBattleFastWin,             ///< within 5 s
    kBattleBlockWinningStreak,  ///< has killed somebody who had won fights in this round
    kBattleFinalWin,            ///< has won the round as the last one of his team
    kBattleTeamRoundWin,
    kBattleTagAfterWin,  ///< has come in by a tag, and won
    kBattleTagSuccess,   ///< has handed over his place
    kBattleEnemyTag,     ///< and his enemy has to fight somebody else
};
inline constexpr int kBattleEvents = 13;

enum class CaptainPhase : std::uint8_t {
    Fight,
    Result,
    BattleList,  ///< who comes next is shown
};

struct BattleEntry {
    std::uint8_t m_nPlayer = kNoPlayer;  ///< or kPlayerHasLeft
    bool m_bFought = false;              ///< or does so now
    int m_nHealth = 0;                   ///< left from his last fight, until he begins the next one
    int m_nDamage = 0;                   ///< done in his last fight
};
inline constexpr std::uint8_t kPlayerHasLeft = 157;  ///< after he had fought
inline constexpr int kBattleListLength = 5;

struct CaptainTeam {
    std::array<BattleEntry, kBattleListLength> m_List;
    int m_nCurrent = 0;  ///< who fights now; a place in the list, like the next one
    int m_nNext = 0;     ///< who fights next: the same, until he has lost
    int m_nPlayers = 0;

    int m_nTagsLeft = 0;
    bool m_bTagRequested = false;
    HOBJECT m_hTagRequester;
    TimeController m_TagTimer;

    BattleEntry& GetFighter() { return m_List[static_cast<std::size_t>(m_nCurrent)]; }
    const BattleEntry& GetFighter() const { return m_List[static_cast<std::size_t>(m_nCurrent)]; }
    bool IsFighterAlive() const;
    bool HasFighterLeft() const;               ///< for the next fight
    int FindIndex(std::uint8_t player) const;  ///< his last place, -1 for none: a reserve may come again
    void DropTagRequest();
    void RemovePlayer(int index);  ///< the others move up
};

struct CaptainMatch {
    std::array<CaptainTeam, 2> m_Teams;  ///< of the round
    CaptainPhase m_nPhase = CaptainPhase::BattleList;
    float m_fPhaseTime = 0;  ///< how long the clients are shown it, seconds
    float m_fPhaseStart = 0;
    RoundResult m_Result;  ///< of the round, once it is decided: it stays when the winner leaves then

    // Of the whole match, for its report.

    std::array<std::array<std::int16_t, kBattleEvents>, 2> m_nEvents{};
    int m_nRoundsFinished = 0;
};

/// The entry's player, alive or not; null when he isn't there.
CCharacter* FindFighter(const BattleEntry& entry);
