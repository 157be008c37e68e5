// Zones of a level with their own gravity, speed or water.
#pragma once

#include "engine/types.h"

#include <map>
#include <span>
#include <string>

struct GAMEPROTO_SC_CHANGE_ZONE_PROPS;

/// What a zone does to those inside. As constructed it says that there is no zone. Rates are factors.
struct SubZoneProps {
    LTVector m_vGravity;
    LTVector m_vAcceleration;
    float m_fMovementSpeedRate = 1;
    float m_fMovementWalkRate = 1;
    float m_fMovementDuckWalkRate = 1;
    float m_fMovementSideMoveRate = 1;
    float m_fMovementAccelerationRate = 1;
    float m_fJumpHeightRate = 1;
    float m_fJumpVelocityRate = 1;
    float m_fDownAddVelocityRate = 1;
    float m_fJumpLandedWaitTimeRate = 1;
    float m_fJumpLandedNoJumpTimeRate = 1;
    float m_fJumpRepeatPenaltyMoveRate = 1;
    float m_fJumpLandedMovePenaltyTimeRate = 1;
    float m_fJumpLandedMovePenaltyMoveRate = 1;
    bool m_bCanMoveInAir = false;
    LTVector m_vObjectGravity;
    float m_fObjectSpeedRate = 1;
    float m_fPriority = -100;  ///< the highest one governs
    std::string m_sName = "None";
    int m_nSoundLoop = 0;
    float m_fSoundStartTime = 0;
    float m_fSoundIntervalTime = 0;
    std::string m_sSoundPath;
    bool m_bNoZone = true;
    bool m_bWater = false;
    bool m_bSurfaceOfWater = false;
    float m_fNonFrictionTime = 0;
    bool m_bWaterAcceleration = false;  ///< as m_bWater, but may change during a match
    std::string m_sFxName;
    LTVector m_vFxPosition;
    LTRotation m_rFxRotation;
};

class CSubZoneMgr {
public:
    static CSubZoneMgr& GetInstance();

    void ReadHostValues();
    void Clear();
    void AddZone(HOBJECT zone, const SubZoneProps& props);

    /// Takes the containers of an object and ignores what is no zone; null when none is.
    HOBJECT PickTopPriorityZone(std::span<const HOBJECT> containers) const;
    bool GetZoneProps(HOBJECT zone, SubZoneProps& props) const;  ///< fills in "no zone" and answers false for others
    bool GetObjectZoneProps(HOBJECT object, SubZoneProps& props) const;
    bool IsInAccelerationZone(HOBJECT object) const;  ///< plain zones and water don't count
    void ChangeZoneProps(HOBJECT zone, const GAMEPROTO_SC_CHANGE_ZONE_PROPS& change, HCLIENT client);
    void SendChanges(HCLIENT client) const;  ///< to who joins
    void ForgetChanges();                    ///< a match begins with the level's own zones, for the clients, too

    bool HasZones() const { return !m_Zones.empty(); }
    bool HasWater() const { return m_bHasWater; }
    // Factors on damage across the surface of water.
    float GetIntoWaterFactor() const { return m_fIntoWaterFactor; }
    float GetOutOfWaterFactor() const { return m_fOutOfWaterFactor; }

private:
    /// What a match can change of a zone.
    struct Changeable {
        float m_fPriority = 0;
        bool m_bWaterAcceleration = false;
    };
    static void SendDifference(HOBJECT zone, const Changeable& before, const Changeable& now, HCLIENT client);

    std::map<HOBJECT, SubZoneProps> m_Zones;
    std::map<HOBJECT, Changeable> m_Originals;  ///< of those that were changed
    bool m_bHasWater = false;
    float m_fIntoWaterFactor = 0;
    float m_fOutOfWaterFactor = 0;
};
