// Where monsters of the defence maps walk and appear. The rule of the map hears of each and keeps them.
#pragma once

#include "world/level_object.h"

#include <vector>

class AI2MapWayPoint : public LevelObject {
public:
    int GetGroupType() const { return m_nGroupType; }
    int GetIndex() const { return m_nIndex; }
    int GetNextIndex() const { return m_nNextIndex; }
    using LevelObject::GetPosition;
    using LevelObject::GetRotation;

    // A bag of way points that may follow. Each is drawn as often as its weight says before the bag is full again.

    void AddToBag(int value, int weight);
    void ResetBag();  ///< all are in it again
    void ClearBag() { m_Bag.clear(); }
    int DrawFromBag();  ///< -1 for none

protected:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override;
    void OnAllObjectsCreated() override;

private:
    struct BagEntry {
        int value;
        int weight;
        int remaining;
    };
    std::int64_t CountRemaining() const;

    std::vector<BagEntry> m_Bag;
    std::int32_t m_nGroupType = 0;
    std::int32_t m_nIndex = 0;
    std::int32_t m_nNextIndex = 0;
};

class AI2StartPoint : public AI2MapWayPoint {
public:
    int GetTeamIndex() const { return m_nTeamIndex; }
    int GetStartNumber() const { return m_nStartNumber; }  ///< the one in its name

    // For the rule, which chooses among the points.
    bool m_bSelectable = true;
    bool m_bTaken = false;
    bool m_bMarked = true;

private:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override;
    void OnAllObjectsCreated() override;

    std::int32_t m_nTeamIndex = 0;
    int m_nStartNumber = 0;
};
