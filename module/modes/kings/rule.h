// The rule of the Kings mode: a single round in stages. A fight finds a commander. He picks missions that the others
// have to do, in sets of two. Whoever has enough points then fights to become king.
#pragma once

#include "modes/kings/cards/card_agent.h"
#include "modes/kings/kings.h"
#include "protocol/game_end.h"
#include "protocol/kings_numbers.h"
#include "rules/game_rule.h"

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

class CKingsMode_AirStrikeManager;
class GameStartPoint_KingsMode;
class KingsServerObjectManager;

inline constexpr int kMissionsOfSet = 2;

/// What the report knows of the whole match.
struct KingsStatistics {
    struct Player {
        int m_nFollowed = 0;   ///< missions
        int m_nSucceeded = 0;  ///< of them
        int m_nBlocked = 0;    ///< candidates' fights without a king
    };

    std::uint16_t m_nMissions = 0;
    std::uint16_t m_nCommanders = 0;
    std::array<ReportedKingsMission, 6> m_Missions;  ///< the first ones
    std::array<Player, kMaxPlayers> m_Players;
};

struct KingsMatch {
    int m_nStage = kKingsNoStage;
    int m_nPendingStage = kKingsNoStage;  ///< follows the transition
    int m_nMissionsDone = 0;              ///< of the set
    int m_nChosenOffer = -1;              ///< 0 to 2, -1 for none
    bool m_bEnds = false;                 ///< the round, with this update
    bool m_bCommanderLost = false;        ///< he has left
    std::vector<LTVector> m_JumpSpots;    ///< of the last mission
    KingsStatistics m_Statistics;
};

class GameRule_KingsMode : public RuleOfMatch<GameRule, KingsMatch> {
public:
    GameRule_KingsMode();
    ~GameRule_KingsMode() override;
    static GameRule_KingsMode& GetInstance();

    // Worlds and matches.

    const char* GetPlayerClass() override { return "GamePlayer_KingsMode"; }
    const char* GetAIClass() override { return "GameAIObj_KingsMode"; }
    GameStartPoint* GetGameStartPoint(GameStartPoint* usual) override;
    void OnWorldStarting() override;
    void OnPostStartWorld() override;
    void OnServerTerm() override { OnWorldStarting(); }
    void OnRoomInfoSet(CRoundMgr& roundMgr, std::span<UserInfo> users) override;
    void ReleaseMatchObjects() override;
    void OnRoundStart() override { m_Cards.NotifyRoundStart(); }
    void StartMatch() override;
    void OnRoundEnd(RoundResult& result) override;
    void Update(float seconds) override;

    CMissionCard* GetCurrentCard() const { return m_Cards.GetCurrentCard(); }  ///< null for none
    KingsServerObjectManager* GetObjectManager() const { return m_pObjects.get(); }

    // The stages: how each one begins and ends. Bodies: stages.cpp

    void UpdateRespawn(std::span<RespawnInfo> records, CRoundMgr& roundMgr, float seconds) override;
    void SetStage(int stage);

    // Fights. Bodies: fights.cpp

    bool CanRespawn(CPlayerObj* player) override;  ///< may he walk
    void OnCharacterDamaged(CCharacter* victim, HOBJECT attacker, DamageStruct& hit) override;
    void OnCharacterKilled(HOBJECT killer, CCharacter* victim, DamageStruct& hit) override;

    // Clients: who comes and goes, and what they ask for. Bodies: requests.cpp

    void LogInClient(HCLIENT client, std::uint8_t player) override;
    void LogOutClient(HCLIENT client, std::uint8_t player) override;
    void OnPlayerIn(CPlayerObj* player) override;
    void OnClientMessage(HCLIENT client, MessageReader message) override;

    // The level's weapons and doors. Bodies: level.cpp

    bool CanCommanderUseMountedWeapon(const CCharacter& character);

    // Bodies: statistics.cpp

    void FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) override;

private:
    // rule.cpp

    void ReadScripts();
    void CreateAirStrikes();
    void PrepareMatch();
    CKingsMode_AirStrikeManager* FindAirStrikes() const;  ///< null for none

    // stages.cpp

    void SetStageAfterTransition(int stage);
    void StartStageClock();
    void EnterStage();
    void EnterChoice();
    void EnterPreparation();
    void UpdateStage(const CRoundMgr& roundMgr);
    void EndCommanderFight();
    void EndChoice();
    bool RevealRandomCard();  ///< false unless the chosen offer is one that becomes another
    void EndMission();
    void EndResult();
    void BeginNextFight();  ///< of the candidates, or for a commander
    void EndKingFight();

    // roles.cpp

    void ResetRolesForMatch();
    void MarkKingCandidates();
    bool HasKingCandidate() const;
    void MakeFollowers();
    void MarkBlockers();
    void SelectCommander();
    void SelectKing();
    bool HasGoalPoints(const CCharacter* character) const;

    // requests.cpp

    void OnMissionChoiceRequest(HCLIENT client, MessageReader message);
    void OnMissionChoiceMouseOver(HCLIENT client, MessageReader message);
    void OnAirStrikeFire(HCLIENT client, MessageReader message);
    void SendStageChange(HCLIENT client) const;  ///< null: to all, like the next one
    void SendKingsMatchSyncData(HCLIENT client) const;
    void SendStun(const CCharacter* character) const;

    // placement.cpp

    void RespawnAllForStage(bool throwables);
    void FaceCenterPoint();
    void PlaceKingAndSubjects();
    void UpdateLoadoutPermission();
    void ArmPenaltyStage();

    // level.cpp

    void SetMountedWeapons(bool on, int cardId = -1);
    void MoveDoors(bool isGate, std::uint8_t state) const;  ///< the arena's gate, or all others
    void ResetGate() const;

    // statistics.cpp

    void RecordStageStatistics();
    void RecordMission();

    // Of the world.
    std::unique_ptr<GameStartPoint_KingsMode> m_pStartPoints;
    std::unique_ptr<KingsServerObjectManager> m_pObjects;
    CMissionCardAgent m_Cards;
    HOBJECT m_hAirStrikes;

    /// The scripts say them. Points are numbers of the level's marked places.
    struct Settings {
        int m_nGoalPoints = 0;  ///< for a king
        int m_nCommanderPoint = -1;
        int m_nCenterPoint = -1;
        int m_nKingPoint = -1;
        std::vector<int> m_FollowerPoints;
    } m_Settings;
};
