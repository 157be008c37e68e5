// A rocket that flies along a path for a while, and explodes at the first thing that it meets. Whoever fires it fills
// it in.
#pragma once

#include "shell/spline.h"
#include "shell/timers.h"
#include "world/level_object.h"

#include <cstdint>

class WaveWarHead : public LevelObject {
public:
    SplinePath m_Path;
    TimeController m_Life;
    HOBJECT m_hOwner;  ///< none: it does no damage
    std::uint16_t m_nWeaponId = 0;
    float m_fDamage = 0;
    float m_fRadius = 0;
    std::int32_t m_nTeam = 0;  ///< whom it spares

private:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override;
    void OnInitialUpdate() override;
    void OnUpdate() override;
    void Explode();
    void Hurt(HOBJECT object) const;
};
