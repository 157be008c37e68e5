// How the human boss fights with his blade: in his stance he can dash, and with the blade before him he turns attacks
// away.
#pragma once

#include "engine/types.h"

#include <cstdint>

class CPlayerObj;

namespace Nano {

class PlayerStanceChanger {
public:
    explicit PlayerStanceChanger(CPlayerObj& owner);
    PlayerStanceChanger(const PlayerStanceChanger&) = delete;
    PlayerStanceChanger& operator=(const PlayerStanceChanger&) = delete;
    ~PlayerStanceChanger();

    void Toggle();
    void Reset();
    void SendStanceTo(HCLIENT client) const;  ///< null: to all
    void Dash(std::int16_t direction, const LTRotation& rotation);
    void EndDash() { m_bDashing = false; }
    bool IsDashing() const;  ///< not for ever, also if his client never says that it is over
    void SetDefending(bool defending) { m_bDefending = defending; }
    bool IsDefending() const { return m_bDefending; }
    bool TryDefend(const LTVector& attackDirection);  ///< true: the blow only pushes him back

private:
    void SendReady(bool ready) const;
    void ChangeWeaponPart();

    CPlayerObj& m_Owner;
    const HOBJECT m_hOwner;  ///< also when he has left
    bool m_bStance = false;
    bool m_bDashing = false;
    std::uint32_t m_nDashBegin = 0;  ///< clock, ms
    bool m_bDefending = false;
};

}  // namespace Nano
