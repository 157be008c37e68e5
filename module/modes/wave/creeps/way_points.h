// Named points of a level, along which helicopters and other scripted movers go.
#pragma once

#include "world/level_object.h"

#include <string>
#include <string_view>
#include <vector>

enum WayPointType : int { kWayPointNone = 0, kWayPointHelicopter = 1 };

class WayPoint : public LevelObject {
public:
    ~WayPoint() override;

    int m_nIndex = 0;  ///< from 1, by which clients know it
    int m_nType = kWayPointNone;
    std::string m_Name;
    float m_fTime = 0;
    LTVector m_vPosition;

protected:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override;
    void OnAllObjectsCreated() override;

private:
    void SendInfo() const;
};

class WayPointList {
public:
    static WayPointList& GetInstance();

    void Register(WayPoint* point);
    void Remove(const WayPoint* point);  ///< the others keep their indices
    void Clear();                        ///< before a world starts

    // Null for none. The first one that matches.

    const WayPoint* FindByTypeAndName(int type, std::string_view name) const;
    const WayPoint* FindByTypeAndIndex(int type, int index) const;

    int GetCount() const { return m_nCount; }  ///< also the highest index

private:
    std::vector<WayPoint*> m_Points;
    int m_nCount = 0;
};
