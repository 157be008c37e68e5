// Monsters that walk in chains along a line, behind a boss. What others ask of them stands in AIServerObjectManager;
// here is what only the manager and the chains' own files know.
#pragma once

#include "ai/records.h"

#include <cstddef>
#include <cstdint>
#include <map>
#include <vector>

class AIServerObject;
class AIServerObjectManager;

/// One monster in a chain.
struct AIChainLink {
    AIServerObject* object = nullptr;
    int attributeKind = 0;
    int barrierStage = 0;
};

/// What holds a chain.
inline constexpr int kBackStepHold = 2, kStopHold = 3;

/// Monsters that walk behind each other, from the head to the tail.
struct AIChain {
    int moveState = 1;  ///< 0 stands, 1 walks forward, 2 is pulled back
    int hold = 0;       ///< 0: nothing holds it
    std::vector<AIChainLink> links;
    std::uint32_t holdStart = 0;  ///< ms
};

inline bool IsHeld(const AIChain& chain) { return chain.hold != 0; }

/// A chain that an attribute of a dead monster still holds back.
struct HeldChain {
    int groupKey, chainIndex, aiIndex;
};

/// A place where monsters of a pattern appear.
struct AIPatternPoint {
    LTVector position;
    float pathDistance = 0;
};

class AIChainGroups {
public:
    explicit AIChainGroups(AIServerObjectManager& manager);
    ~AIChainGroups();

    // For the manager.

    void LoadRules();    ///< values of the scripts and of host table 58; row 0 also gives the manager its chain weapon
    void ResetRules();   ///< at a match's start and end
    void ClearGroups();  ///< at a round's start, and when the round changes
    void UpdateRules(float seconds);    ///< first step of a frame: head, patterns, joins, the pause
    void UpdateWalking(float seconds);  ///< after the rows of the round: who starts, who waits for whom
    void Insert(AIServerObject& object, const AICreateRecord& row);  ///< a new monster, with the values of its phase
    void Remove(AIServerObject& object);  ///< from all that is kept here: it goes back to its pool
    std::vector<int> GetWaiting() const;  ///< AI indices of those that no client knows yet
    bool HasChains(int groupKey) const;
    AIServerObject* GetTail() const;  ///< null for none

    // For the chains' own files.

    void Split(AIServerObject& object);                           ///< it leaves its chain: chains.cpp
    std::vector<AIChain>* FindGroup(int groupKey);                ///< null for none
    std::vector<AIChain>* GetFirstGroup();                        ///< null for none
    AIChain* FindChain(int groupKey, std::size_t chain);          ///< null for none
    AIServerObject* FindLinked(int groupKey, int aiIndex) const;  ///< null when it is in no chain of the group
    void CallHeadBack();                                          ///< to its start, after the time of the rule
    bool IsHeadBreathing() const;                                 ///< its chain waits while it uses that skill

    /// Who walks may die of it, which splits its chain: whoever has left it by then is left out.
    template <class Act>
    void ForEachMember(int groupKey, std::size_t chain, const Act& act) {
        for (const int index : GetMembers(groupKey, chain))
            if (AIServerObject* const object = FindLinked(groupKey, index)) act(*object);
    }
    std::vector<int> GetMembers(int groupKey, std::size_t chain);  ///< AI indices, like the next one
    std::vector<int> GetMembersOfFirstGroup();

    std::map<int, std::vector<AIChain>> m_mapGroups;  ///< by respawn point
    std::vector<HeldChain> m_vecHeldChains;
    std::vector<int> m_vecAttributeSkillIds;
    int m_nGroupReturnPoint = 0;  ///< respawn point to which chains are pulled back
    int m_nCurrentWave = -1;
    int m_nGroupCursor = 0;  ///< the pass over all groups goes on with this one, or the next after it
    int m_nRoundChainRowCount = 0;

    int m_nRunReward = 0;             ///< for each player, when a monster with an effect on its chain dies
    float m_fJumaRuleDamageRate = 0;  ///< of a broken barrier's health, for the head
    std::map<int, std::vector<int>> m_mapAttributeRuns;  ///< AI indices
    int m_nEntryBoostSeconds = 0;
    float m_fEntryBoostTimer = 0;
    bool m_bEntryBoostActive = false;

    bool m_bGroupPause = false;
    float m_fGroupPauseTimer = 0;
    bool m_bSpecialSpawned = false;

    bool m_bPatternEnabled = false;
    bool m_bPatternPhase = false;
    bool m_bPatternComplete = false;
    bool m_bPatternChoose = false;
    int m_nPatternSpawnCount = 0;
    int m_nPatternEndRow = 0;
    int m_nPatternNextRow = 0;
    int m_nPatternPointIndex = 0;
    std::vector<AIPatternPoint> m_vecPatternPoints;
    int m_nJumaRulePatternNum = 0;
    int m_nJumaRuleNumPerPattern = 0;
    int m_nJumaRuleRefreshAI = 0;
    float m_fJumaRuleStartPatternTime = 0;

    bool m_bHeadPhaseChange = false;
    float m_fHeadRestartTimer = 0;
    bool m_bAfterRestart = false;
    float m_fHeadPaceTimer = 0;
    bool m_bHeadPaced = false;

private:
    void TakePhaseValues(AIServerObject& object, const AICreateRecord& row);
    void KillWalkers();
    void EraseGroup(int groupKey);

    // chain_walk.cpp
    void UpdateStartJumaAI(float seconds);
    void KeepDistances();

    // chain_patterns.cpp
    void UpdatePatterns();
    void RunPattern(int phase);
    bool ChoosePattern(int phase);  ///< false when it has no monsters
    bool SkipUsedRows();            ///< the same for the rest of the chosen one
    void SpawnPatternMonster();
    void PlacePatternMonster(AIServerObject& object);
    bool CompactGroups();  ///< false while some still catch up
    void UpdateHeadRestart(float seconds);
    bool IsHeadForgotten() const;  ///< it is away, and nobody is there to call it back
    void RestartHead();
    void UpdatePause(float seconds);
    void SpawnPauseMonster();
    void UpdateEntryBoost(float seconds);

    // chain_joins.cpp
    void JoinChains();
    bool JoinGroup(int groupKey);  ///< false when nobody has met
    void MergeChains(int groupKey, std::size_t chain, int run);
    void CollectRun(const AIChain& front, const AIChain& rear, bool byBarrier, int run);
    bool ResolveRuns(int groupKey, int minimum);  ///< false when none was long enough

    AIServerObjectManager& m_Manager;
};
