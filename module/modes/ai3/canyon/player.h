// A player of the canyon.
#pragma once

#include "modes/ai3/player.h"

class CAI3DezivIdovur_PlayerController : public CAI3Base_PlayerController {
public:
    CAI3DezivIdovur_PlayerController();

    void SetMapPoint(int point);  ///< where he comes back; it never falls
    void WarpToMapPoint(int point);
    /// Slows him for a time, and his client hears of it.
    void SetGasPoison(bool on, std::uint32_t duration, float value);  ///< duration: ms
    bool IsGasPoisoned() const;

    bool m_bInGas = false;            ///< stands in a gas cloud
    bool m_bJumpStandFlight = false;  ///< a jump stand carries him
};
