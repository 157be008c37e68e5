// Supply boxes: they appear at places of the map and give weapons or ammunition to whoever touches them.
#pragma once

#include "engine/types.h"

#include <cstdint>
#include <map>
#include <span>
#include <vector>

struct CDistributionBox {
    int m_nId = 0;
    int m_nDefinition = 0;   ///< row of the table of boxes
    int m_nStartPoint = -1;  ///< -1: the box stands somewhere else
    LTVector m_vPosition;
};

class CCharacter;
bool IsWithinReach(CCharacter& player, const CDistributionBox& box);  ///< whatever his client says

/// What a box gave to the player who took it.
enum class BoxResult { Nothing = 0, Weapon = 1, Ammo = 2, ByCaller = 3 };

class CDistributionBoxMgr {
public:
    static CDistributionBoxMgr& Instance();

    bool LoadBoxStartPoints();  ///< of the current map; false without one
    void Init(bool keepPool);
    void InitVazu6();
    void Update();
    void UpdateVazu6();
    bool SpawnBoxes(int count);  ///< true when the pool of kinds ran out
    /// For some clients only, or for all when there are none in the list.
    void SpawnBoxAt(int definition, const LTVector& position, const LTRotation& rotation,
                    std::span<const HCLIENT> clients = {});
    BoxResult PickUpBox(int id, std::uint8_t slot);
    void SendAllBoxes(HCLIENT client);
    CDistributionBox* FindBox(int id);
    void Reset();

    std::map<int, CDistributionBox> m_Boxes;
    std::vector<int> m_KindPool;  ///< each definition as often as its weight says
    std::vector<int> m_UsedStartPoints, m_FreeStartPoints;
    std::uint32_t m_nSpawnTime = 0;  ///< milliseconds since the last boxes
    std::uint32_t m_nLastClock = 0;
    std::uint32_t m_nSpawnInterval = 50'000;  ///< milliseconds

private:
    void StartAnew();
    void FillKindPool();
    bool SpawnInTime();  ///< true when it was time
    void RestartTimer();
    void SetVazu6Interval(const char* column);  ///< of the rule's table
    const CDistributionBox& AddBox(int definition, int startPoint, const LTVector& position);
};
