// A barrier of light that comes down the lane. Who runs into it is hurt; his own client says so.
#pragma once

#include "modes/kings/objects/object_base.h"

#include <cstdint>

class CKingsServerObjectLaserTrap : public CKingsServerObjectBase {
public:
    void Launch(const LTVector& start, const LTVector& end, float speed);
    void OnAnnounced(HCLIENT client) override;

private:
    void OnUpdate() override;

    float m_fSpeed = 0;
    LTVector m_vLaneEnd;
    std::uint8_t m_nTrapKind = 1;  ///< 1 to 9: which of its beams there are
};
