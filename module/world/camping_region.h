// Regions in which nobody may stay for long: first a warning, then damage.
#pragma once

#include "engine/types.h"

#include <vector>

/// What a character has to fear. Each character owns one on maps that have such regions. All marks are times of
/// CRoundMgr::m_fRoundTimeLeft, which counts down.
class Damage_CampingRecord {
public:
    void Init(HOBJECT character);
    void OnRespawn();  ///< starts the long count
    void Reset();      ///< back to idle, takes a shown warning away; also when the character hurts an enemy
    void SetInside(bool inside);
    int Update();  ///< answers the damage that is due

    HOBJECT m_hCharacter;
    bool m_bInside = true;
    bool m_bLongCount = false;   ///< 20 s after a respawn
    bool m_bShortCount = false;  ///< 5 s after entering
    bool m_bWarning = false;     ///< 10 s
    bool m_bPaused = false;      ///< left during warning or damage
    bool m_bDamaging = false;
    bool m_bIdle = false;
    float m_fStayMark = 0;
    float m_fEntryMark = 0;
    float m_fWarningMark = 0;
    float m_fPauseMark = 0;
    float m_fDamageMark = 0;

private:
    bool IsCounting() const { return m_bLongCount || m_bShortCount; }
    void StartWarning();
    void SendWarning(bool show) const;
    void SendPause(bool show) const;
};

class Damage_CampingRegionManager {
public:
    static Damage_CampingRegionManager& GetInstance();

    bool IsActive() const;  ///< only then characters need a record

    std::vector<HOBJECT> m_Regions;  ///< they enter and leave by themselves
};
