// Ropes on which players slide down.
#pragma once

#include "engine/object.h"

#include <cstdint>

struct GAMEPROTO_CS_RAPPEL_VELANDROT;

/// An area and its ropes, or a wall that players slide down.
class CRappelArea : public BaseClass {
public:
    CRappelArea();
    ~CRappelArea() override;

    bool IsPlayerInside(HOBJECT player) const;
    void TakeRope(std::uint8_t player);
    void ReleaseRope(std::uint8_t player);  ///< every one that he holds
    void RelayVelAndRot(const GAMEPROTO_CS_RAPPEL_VELANDROT& movement);

    bool m_bSlidingWall = false;
    float m_fRopeValue = 0;  ///< only for the client that starts to slide
};

CRappelArea* FindRappelArea(int index);  ///< null for none

/// Tells a joining client of the sliding walls.
void SendAllSlidingWallNodes(HCLIENT client);
