// The one manager of the monsters of a match. The rule makes it in the game types that have monsters.
#pragma once

#include "ai/records.h"
#include "engine/types.h"

#include <array>
#include <cstdint>
#include <functional>
#include <list>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

class AIBurrowSite;
class AIChainGroups;
class AIObjectGrid;
class AIServerObject;
class AIServerObjectBase;
class AISpawnWork;
class BaseClass;
class CPlayerObj;
struct AIGridCell;
struct GAMEPROTO_CS_GET_EVENT_SOCKET;

using AIControlRows = std::vector<AICreateRecordPtr>;

// When a called monster comes: respawn modes.
inline constexpr int kComesAtOnce = -1, kComesWithinASecond = 1;

class AIServerObjectManager {
public:
    AIServerObjectManager();
    virtual ~AIServerObjectManager();

    virtual bool Init();          ///< at the world's start
    virtual void Clear();         ///< the pools go
    virtual void PrepareMatch();  ///< the first client has come in
    virtual void Release();       ///< the last client has left
    virtual void Update(float seconds);
    virtual void ReturnAIObject(AIServerObjectBase* object);  ///< back into its pool
    virtual void OnAIObjectDied(AIServerObjectBase* object);
    virtual void KillAllAIObjects(BaseClass* attacker, bool includeBoss);
    virtual void QueuePendingAdd(AIServerObjectBase* object);  ///< waits until clients may hear of it
    virtual bool SendAIAdd(AIServerObjectBase* object, HCLIENT client, bool catchUp);  ///< a null client: all
    virtual AIServerObjectBase* FindAIObjectByControlKey(int key);
    virtual void InsertIntoGrid(AIServerObjectBase* object);
    virtual void UpdateGridCell(AIServerObjectBase* object);
    virtual void RemoveFromGrid(AIServerObjectBase* object);
    virtual bool GetGridNeighbours(std::array<AIGridCell*, 9>& out, const LTVector& position);
    virtual void UpdateDeadAIObjects();
    virtual void LoadControlSet(int stageKey);
    virtual void UpdateJoinedPlayers();
    virtual void TellOfMonsters(CPlayerObj& player);  ///< he has joined late
    virtual std::string GetPooledClass(int objectTypeId) const { return "AIServerObject"; }

    AIServerObject* CreateAIObject(const AICreateRecordPtr& row);  ///< null when there is none to have
    /// Also gives it the row's announce group.
    AIServerObject* CreateAIObject(const AICreateRecordPtr& row, int respawnMode, HOBJECT target, bool defer);
    /// From the pool of the AI kind, with the next AI index; null when there is none of that class.
    AIServerObjectBase* CreateFromPool(int aiKind, std::string_view className, bool defer = false);
    void SendAIRemove(const AIServerObjectBase* object);
    void DeleteAIObject(AIServerObjectBase& object);  ///< the clients forget it, and its pool has it back
    /// Takes it out of all that this manager keeps; its destructor does so as well.
    void ForgetAIObject(AIServerObjectBase& object);

    std::vector<int> GetAIIndices() const;         ///< for walks on which monsters may die or go
    AIServerObjectBase* GetAIObject(int aiIndex);  ///< null for none, as all that follow
    AIServerObjectBase* GetAIObjectByHandle(HOBJECT object);
    AIServerObjectBase* FindDeferredAIObjectByHandle(HOBJECT object);
    AIServerObjectBase* FindDeferredAIObjectByControlKey(int key);
    AIServerObject* FindBossAIObject();
    AIServerObject* FindSpecialAIObject();  ///< of kSpecialKind
    AIServerObject* FindPatrolAIObject();
    bool FindAIObjectsInSphere(std::vector<AIServerObjectBase*>& out, const LTVector& centre, float radius,
                               std::uint32_t mask);
    bool IsPendingAdd(const AIServerObjectBase* object) const;

    // Steps of Update, for modes that have an order of their own.

    void UpdateControlRespawn();  ///< the rows of the round
    void UpdateRespawnDelayTimeList();
    void UpdateKillTimer();
    void LaunchEventSpawns();
    void FlushPendingAIAdds();  ///< announces who is ready
    void FlushQueuedKills();

    // Rounds, and who calls monsters.

    void StartRound(int stage);
    void SetRound(int round);
    void ResetSpawnCounters();
    AICreateRecordPtr FindRoundRow(int round, int objectTypeId);  ///< null for none
    AICreateRecordPtr FindEventRow(int objectTypeId);             ///< of the current round
    int SumRoundRowCounts(int round, int objectTypeId);           ///< monsters still to come
    void OnEventStartAIControl(int eventKey, bool defer);
    void OnBurrowStartAIControl(int burrowKey, const AIBurrowSite& site, CPlayerObj* player);
    void OnTriggerStartAIControl(int triggerKey);
    void QueueEventSpawn(int kind, AIServerObjectBase* source, AIServerObject* object, float degrees, float rate,
                         std::string_view name);
    void ToggleDeferredAIObject(HOBJECT object);
    void SetAnnouncedByValue(int group);
    void StartGroupEvent(int dropIndex);
    void StartKillTimer();

    // What players and the level do to them.

    bool ForgetTarget(BaseClass* object);  ///< no monster aims at it any more
    bool RepositionAIObjects();
    void SetClientParams(const GAMEPROTO_CS_GET_EVENT_SOCKET& message);
    void MoveFirstAIObjectTo(const LTVector& position);
    void ApplyWeaponBlastToAIObjects(const LTVector& position);
    void SetDodgeZonePoint(int zone, const LTVector& position, bool flag);
    const LTVector* GetDodgeZonePoint(int zone) const;  ///< null for none
    void UpdateDodgeZoneWeights(int zone);              ///< -1: the pass of each frame
    void StepBodies(float seconds);
    void QueryBodyGrid(const LTVector& position, const LTVector& direction, float speed, float seconds,
                       CPlayerObj* player);
    void ApplyRoundKick(CPlayerObj* player);
    void QueueBodyKill(AIServerObject* object, CPlayerObj* player);
    void AddToSphereResults(int aiIndex) { m_setHitKinds.insert(aiIndex); }
    void RemoveFromSphereResults(int aiIndex) { m_setHitKinds.erase(aiIndex); }

    // The Wave mode.

    void ForEachWaveAIObject();
    void NotifyTowerDestroyed(int team, HOBJECT tower);

    // Chains: chain_*.cpp. The group head is the boss in front of the first one.

    AIServerObject* GetGroupHead();
    int GetGroupHeadPhase();
    void SplitChain(AIServerObject* object);
    void CheckGroupGaps(int groupKey, int chain);
    void ForwardDamageToHead(HOBJECT attacker, int weaponId, int amount, int groupKey);
    void KillBarrierStage(int stage);
    void RecordPatternPoint(const LTVector& position, AIServerObject* object, bool force);
    void OnHeadPhaseChange();
    bool StopFirstGroup();
    void ResumeFirstGroupIfFree();
    void CommandGroupSkill(int skillType);
    void WalkForward(AIServerObject* object);
    void WalkBack(AIServerObject* object);
    void SendBossToMakeRot(AIServerObject* object);

    // Members. What only the manager's own files know stands in ai/manager/spawn_work.h, and the chains in
    // ai/chains/chains.h.

    std::map<int, AIServerObjectBase*> m_mapAIObjects;  ///< those in play, by AI index
    std::vector<AIServerObjectBase*> m_listPendingAdd;  ///< not announced yet
    std::list<AIServerObjectBase*> m_listDeferredAdd;   ///< made, but not in play before an event wants them
    std::vector<AIServerObjectBase*> m_listDeadAI;
    std::list<AIServerObject*> m_listRespawnDelay;
    const std::unique_ptr<AISpawnWork> m_pWork;
    const std::unique_ptr<AIChainGroups> m_pChains;
    std::unique_ptr<AIObjectGrid> m_pBodyGrid;
    int m_nNextAIIndex = 0;

    int m_nStageKey = 0;
    int m_nRound = 1;
    int m_nLiveAICount = 0;
    int m_nBurrowSpawnCount = 0;
    int m_nOffMeshKillCount = 0;          ///< ended themselves because they stood beside the navigation mesh
    bool m_bSceneAnnounced = false;       ///< the clients may hold the match once, while they show it
    std::vector<HOBJECT> m_SceneViewers;  ///< players who were there when it was announced: they hold it and let go
    bool m_bDropEffectSwitch = false;

    /// Control rows of the stage, by what starts them; those of rounds 1 to 50 by round.
    AIControlRows& GetRoundRows(int round);  ///< none for other rounds
    std::array<AIControlRows, 50> m_vecRoundControlRows;
    AIControlRows m_vecEventControlRows;
    AIControlRows m_vecBurrowControlRows;
    AIControlRows m_vecTriggerControlRows;
    AIControlRows m_vecPatternRows;
    AIControlRows m_vecControlRowsType8;

    std::vector<std::vector<int>> m_vecPatrolRoutes;  ///< of map points; the level's events add them
    std::set<int> m_setHitKinds;                      ///< AI indices that every search in a sphere also finds
    float m_fCorrectionY = 0;
    bool m_bCorrectionY = false;
    bool m_bShowPaths = false;  ///< clients draw them
    bool m_bClientParamsSet = false;
    std::array<LTVector, 10> m_avLaunchPoints{};  ///< from a client, for monsters that an event throws

    int m_nChainWeaponId = 0;  ///< row in host table 26: a player's weapon against chains
};

/// Of the one manager; null for none, also where there is no manager.
AIServerObjectBase* FindAIObject(int aiIndex);
/// All monsters in the map, of the one manager. The call may end whatever a monster does.
void ForEachMonster(const std::function<void(AIServerObject&)>& call);
