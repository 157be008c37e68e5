// Things that followers collect. Each is there again some time after somebody has taken it.
#pragma once

#include "modes/kings/objects/object_base.h"
#include "shell/timers.h"

#include <cstdint>

class MissionItem : public CKingsServerObjectBase {
public:
    void Place(const LTVector& position, std::uint32_t regenTime);  ///< milliseconds
    HOBJECT GiveTaker();  ///< who has taken it since the last call; null for nobody

protected:
    MissionItem(float reach, std::uint32_t shownFlags) : m_fReach(reach), m_nShownFlags(shownFlags) {}

private:
    void OnUpdate() override;
    void Show(bool shown) const;

    float m_fReach;
    std::uint32_t m_nShownFlags;
    bool m_bAvailable = true;
    HOBJECT m_hTaker;
    TimeController m_Regen;
    std::uint32_t m_nRegenTime = 0;
};

class CKingsServerObjectGetItem : public MissionItem {
public:
    CKingsServerObjectGetItem();
};

class CKingsServerObjectDeathJump : public MissionItem {
public:
    CKingsServerObjectDeathJump();
};
