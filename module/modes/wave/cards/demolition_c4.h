// The charge that a player of the Demolition card throws. It flies on a fixed curve, and sticks where clients see it do
// so. The card removes it: demolition_card.cpp.
#pragma once

#include "engine/message.h"
#include "world/level_object.h"

class TechCard;

class CDemolitionC4 : public LevelObject {
public:
    struct Charge {
        float m_fRadius = 0;  ///< cm
        float m_fDamage = 0;
        int m_nHP = 0;
    };

    void Launch(const TechCard& card, const LTVector& position, const LTRotation& rotation, const Charge& charge);
    void SetFlight(const LTVector& position, const LTVector& velocity);  ///< as long as it flies
    bool Adhere(MessageReader message);                                  ///< false for no place and time of a flight
    bool TakeDamage(HOBJECT attacker, float amount);                     ///< whether it has to explode now
    void Detonate(bool explode);                                         ///< else it only vanishes

    bool IsActive() const { return m_bActive; }
    bool IsStuck() const { return m_bStuck; }
    LTVector GetRestPosition() const;

    const LTRotation& GetLaunchRotation() const { return m_rRotation; }

private:
    LTVector GetFlightPosition(float seconds) const;
    void Explode() const;

    HOBJECT m_hOwner;
    int m_nTeam = -1;
    LTVector m_vLaunchPos;
    LTVector m_vLaunchVel;
    LTRotation m_rRotation;
    bool m_bActive = false;
    bool m_bStuck = false;
    float m_fStickTimeFrom = 0;  ///< seconds of flight just before it struck
    float m_fStickTimeTo = 0;    ///< and when it had
    Charge m_Charge;
    float m_fStructureBonus = 0;  ///< more damage to structures, as a part
};
