// The rule of the Kings mode: a single round in stages. A fight finds a commander. He picks missions that the others
// have to do, in sets of two. Whoever has enough points then fights to become king.
#pragma once

#include "modes/kings/cards/card_agent.h"
#include "modes/kings/kings.h"
#include "rules/game_rule.h"

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

class CKingsMode_AirStrikeManager;
class GameStartPoint_KingsMode;
class KingsServerObjectManager;

/// The numbers go to the clients.
enum KingsStage : int {
    kKingsNoStage,
    kKingsOpening,
    kKingsCommanderPreparation,
    kKingsCommanderFight,
    kKingsCommanderAnnouncement,
    kKingsChoice,
    kKingsRandomReveal,
    kKingsChoiceConfirmation,
    kKingsPreparation,
    kKingsMission,
    kKingsResult,
    kKingsSetEnd,
    kKingsPenalty,
    kKingsPenaltyResult,
    kKingsCommanderLost,
    kKingsCandidatePreparation,
    kKingsBlockerFight,
    kKingsBlockerAnnouncement,
    kKingsKingFight,
    kKingsNewCommander,
    kKingsKingAnnouncement,
    kKingsCoronation,
    kKingsTransition,
};

/// For the report.
struct KingsStatistics {
    struct Mission {
        bool m_bPlayed = false;
        int m_nCardId = 0;
        int m_nSucceeded = 0;  ///< followers
        int m_nFailed = 0;
    };
    struct Player {
        int m_nFollowed = 0;   ///< missions
        int m_nSucceeded = 0;  ///< of them
        int m_nBlocked = 0;    ///< candidates' fights without a king
    };

    int m_nMissions = 0;
    int m_nCommanders = 0;
    std::array<Mission, 6> m_Missions;  ///< the first ones
    std::array<Player, kMaxPlayers> m_Players;
};

struct KingsMatch {
    int m_nStage = kKingsNoStage;
    int m_nPendingStage = kKingsNoStage;  ///< follows the transition
    int m_nMissionsDone = 0;              ///< of the set
    int m_nChosenOffer = -1;              ///< 0 to 2, -1 for none
    HOBJECT m_hCommander;
    HOBJECT m_hKing;
    bool m_bEnds = false;           ///< the round, with this update
    bool m_bCommanderLost = false;  ///< he has left
    KingsStatistics m_Statistics;
};

class GameRule_KingsMode : public RuleOfMatch<GameRule, KingsMatch> {
public:
    GameRule_KingsMode();
    ~GameRule_KingsMode() override;
    static GameRule_KingsMode& GetInstance();

    CMissionCard* GetCurrentCard() const { return m_Cards.GetCurrentCard(); }  ///< null for none
    KingsServerObjectManager* GetObjectManager() const { return m_pObjects.get(); }

private:
    // Of the world.
    std::unique_ptr<GameStartPoint_KingsMode> m_pStartPoints;
    std::unique_ptr<KingsServerObjectManager> m_pObjects;
    CMissionCardAgent m_Cards;
    HOBJECT m_hAirStrikes;
};
