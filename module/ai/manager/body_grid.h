// Monsters as discs on the ground, by which players and monsters push each other aside, and a grid to find them.
#pragma once

#include "engine/types.h"

#include <array>
#include <vector>

class AIServerObject;
class AIServerObjectBase;
class AIServerObjectManager;
class CPlayerObj;

struct AIBody {
    LTVector vVelocity;  ///< of the push, in cm a second
    LTVector vPosition;
    AIServerObject* pOwner = nullptr;  ///< the monster that holds this record; null for a player
    float fRadius = 60.0f;
    bool bFixed = false;   ///< never moves: the other one takes its share
    bool bPushed = false;  ///< until the manager has moved it; meanwhile the monster does nothing
    float fWeightFactor = 18.0f;
    float fKnockRowValue = 0;  ///< additional reach against players
    bool bKillQueued = false;

    void Advance(float seconds);
};

struct AIGridCell {
    int m_nCellIndex = -1;
    std::vector<AIServerObjectBase*> m_vecObjects;  ///< they leave it themselves
};

/// For a vehicle, which runs monsters over instead of pushing them.
void ResolveTackleKills(AIServerObjectManager& manager, const LTVector& position, const LTVector& direction,
                        float speed, CPlayerObj* player);

/// A square grid over the level with cells of 200.
class AIObjectGrid {
public:
    AIObjectGrid(const LTVector& minimum, const LTVector& maximum);

    void Insert(AIServerObjectBase* object);
    void UpdateCell(AIServerObjectBase* object);
    void Remove(AIServerObjectBase* object);
    /// The cell of a position and those around it, null where there is none. False outside the grid, and in its first
    /// row.
    bool GetNeighbours(std::array<AIGridCell*, 9>& out, const LTVector& position);
    void ResolveTackle(const LTVector& position, const LTVector& direction, float speed, float seconds,
                       CPlayerObj* player);  ///< body_tackle.cpp

private:
    static constexpr int kCellSize = 200;

    int GetCellIndex(const LTVector& position) const;  ///< a number outside the cells for a place outside the grid
    AIGridCell* GetCell(int index);                    ///< null for none
    void Enter(AIGridCell& cell, AIServerObjectBase* object);
    void Leave(AIGridCell& cell, AIServerObjectBase* object);

    std::vector<AIGridCell> m_Cells;                             ///< row after row
    std::vector<std::vector<AIServerObjectBase*>> m_SpareLists;  ///< of cells that were left: a step takes no memory
    std::vector<AIServerObject*> m_Bodies;                       ///< those that a tackle looks at, for the same reason
    int m_nCellsPerRow = 0;
    LTVector m_vOrigin;
};
