// Tornadoes of the phoenix. They stand on nodes, outlive the skill that raises them, and catch players:
//
//     class Phoenix : public BossAIServerObject, public ArenaPhoenix { … UpdateTornadoes(now) in its update
#pragma once

#include "engine/types.h"

#include <cstdint>
#include <vector>

class CPlayerObj;

inline constexpr int kPhoenixNodes = 13;  ///< plain nodes from 0 on, for tornadoes and feathers

struct PhoenixTornadoRecord {
    void Init(int node, const LTVector& position);
    void Update(std::uint32_t now);
    void SendInfo(bool finished, bool holding, bool warning) const;
    bool TryCatch();  ///< the first player who has run into it
    void Release();   ///< the player is free again
    void DropDamage();

    int m_nNode = -1;
    std::uint32_t m_nTimeStamp = 0;  ///< when it rose; when it has somebody, since when
    LTVector m_vPosition;
    int m_nCaptive = -1;  ///< slot, -1 for nobody
    HOBJECT m_hCaptive;   ///< somebody else may have his slot by now
    bool m_bWarned = false;
    int m_nCaptiveWeapon = 0;
    bool m_bFinished = false;

    // Milliseconds, cm.
    int m_nRange = 0, m_nFlyTime = 0, m_nHoldBase = 0, m_nStartTime = 0, m_nActivateTime = 0, m_nDamage = 0;
    int m_nPhoenix = -1;  ///< its AI index
    HOBJECT m_hPhoenix;

private:
    CPlayerObj* GetCaptive() const;  ///< null once he has left
    std::uint32_t GetHoldTime() const;
};

/// What the phoenix has beside its skills: it inherits this.
class ArenaPhoenix {
public:
    virtual ~ArenaPhoenix() = default;

    void AddTornado(const PhoenixTornadoRecord& tornado);
    void UpdateTornadoes(std::uint32_t now);
    void ClearTornadoes();
    bool HasTornadoOnNode(int node) const;
    void ReleaseTornadoOfCaptive(int slot);

    bool m_bBreathReady = false;

private:
    void DiscardFinished();

    std::vector<PhoenixTornadoRecord> m_Tornadoes;
    bool m_bUpdating = false;  ///< a drop can kill, and then they are released from inside
};
