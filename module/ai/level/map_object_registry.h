// What the levels of the AI modes mark for the monsters: breakables, doors and places. The objects enter by themselves
// once all of a level exist; one that is gone doesn't count any more.
#pragma once

#include "ai/records.h"
#include "engine/types.h"
#include "protocol/boss.h"

#include <map>
#include <vector>

class BaseClass;
class Breakable;

/// Whether a monster's target that isn't a character can still be attacked.
bool IsWorldTargetAttackable(int type, HOBJECT object);

class CAIMapObjectRegistry {
public:
    void ClearAll();  ///< at world start

    // What monsters may attack. The kinds are AITargetType.

    void AddAITarget(int kind, BaseClass* object);
    void RemoveAITarget(BaseClass* object);
    AITargetRecord FindNearestAITarget(HOBJECT searcher, float range) const;  ///< of type kAITargetNone for none

    // Drop objects: all break together, and monsters fall out of them.

    void AddDropBreakable(Breakable* breakable);
    void AdvanceDropBreakables();
    bool IsDropBreakableBroken(int dropIndex) const;
    LTVector GetDropBreakablePosition(int index) const;  ///< of drop index 200 + `index`; zero for none

    // Objects that a boss destroys, all of one index at once. Those of the hard level begin with 200.

    void AddBossBreakable(Breakable* breakable);
    bool IsBossBreakableNear(int bossIndex, const LTVector& place, float distance) const;
    void BreakBossBreakables(int bossIndex);  ///< also hurts whoever stands there
    void BreakHardBossBreakables(int bossIndex, bool flag);

    // Bombs that come back in some AI levels.

    void AddBombBreakable(int bombIndex, Breakable* breakable);  ///< the first one of an index stays
    /// With both flags only those that were armed for the level before this one.
    void DetonateBombBreakables(bool fromRegistry, bool pastLevel);
    void ArmBombBreakables(int bombIndex, float minimum, float maximum, int level);  ///< seconds until they come back
    void UpdateBombBreakables();                                                     ///< every frame of a round

    // Places.

    void AddStrikePosition(int index, const LTVector& position);
    LTVector FindStrikePosition(int index) const;  ///< where bombs fall; zero for none
    void AddDropBoxDestroyZone(const LTVector& halfExtents, const LTVector& position);
    void AddWallEffectZone(const LTVector& halfExtents, const LTVector& position);

    // For a player who joins. The last one goes to everybody.

    void SendBossDestroyPositions(HCLIENT client);
    void SendHardBossDestroyPositions(HCLIENT client);
    void SendDropBoxDestroyZones(HCLIENT client);
    void SendWallEffectZones();

private:
    std::vector<AITargetRecord> m_AITargets;
    std::vector<HOBJECT> m_DropBreakables;
    std::vector<HOBJECT> m_BossBreakables, m_HardBossBreakables;
    std::map<int, HOBJECT> m_BombBreakables;
    std::map<int, LTVector> m_StrikePositions;
    GAMEPROTO_SC_DROPBOX_DESTROYZONE m_DropBoxDestroyZones;
    GAMEPROTO_SC_WALLEFFECTZONE_POS m_WallEffectZones;
};

LTVector GetFeet(HOBJECT object);  ///< the middle of its lower side
