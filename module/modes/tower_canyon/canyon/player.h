// A player of the canyon.
#pragma once

#include "modes/tower_canyon/player.h"

/// What belongs to one match.
struct CanyonPlayerMatch {
    int m_nMapPoint = 0;  ///< how far he has got: where he comes back
    TimeController m_GasTimer;
    bool m_bInGas = false;             ///< stands in a gas cloud
    bool m_bJumpStandFlight = false;   ///< a jump stand carries him
    std::uint32_t m_nFlightBegin = 0;  ///< clock, ms
};

class CAI3DezivIdovur_PlayerController : public CAI3Base_PlayerController, public CanyonPlayerMatch {
public:
    CAI3DezivIdovur_PlayerController();

    void ResetAIMode() override;
    void OnUpdated() override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
    void Respawn(bool nano, std::uint32_t option, int respawnCode) override;
    HOBJECT SelectRespawnPoint(LTVector& position, LTRotation& rotation, bool nano, std::uint32_t option) override;
    bool ApplyDamage(HOBJECT attacker, DamageStruct& hit) override;
    bool IsAboveRoomLimit(int entry) const override;

    void SetMapPoint(int point);  ///< it never falls
    void WarpToMapPoint(int point);
    void BeginFlight();
    /// Slows him for a time, and his client hears of it.
    void SetGasPoison(bool on, std::uint32_t duration, float value);  ///< duration: ms
    bool IsGasPoisoned() const { return m_GasTimer.IsRunning(); }

private:
    HOBJECT FindStartPoint() const;  ///< of his map point; null when the level hasn't got it
    bool IsSafe() const;
};
