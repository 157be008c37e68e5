// The bomb of the bomb rounds, one object for each world. Nobody sees it before it is planted.
#pragma once

#include "engine/object.h"
#include "shell/numbers.h"

#include <cstdint>

enum class BombState : std::int32_t { None, Planted, Defused, Exploded };

class CExplosive : public BaseClass {
public:
    CExplosive();
    ~CExplosive() override;
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override;

    void Reset();
    bool Plant(const LTVector& position, const LTRotation& rotation, std::uint8_t planter, int planterUserNumber,
               bool keepPosition);
    void Update();
    void Explode();                                       ///< can end the round, like the next ones
    bool IsHurtingVictims() const { return m_bInBlast; }  ///< the round isn't over before all of them are booked

    // One at a time defuses it; only he can cancel or finish that, and only while it is planted. -1 is a character
    // without a user.
    bool StartDefuse(int userNumber, const LTVector& position);
    bool CancelDefuse(int userNumber);
    void DefuseSuccess(int userNumber);  ///< can end the round, and the match
    bool IsBeingDefused() const { return m_bDefusing; }
    bool IsBeingDefusedBy(int userNumber) const;
    std::int32_t GetDefuserUserNumber() const { return m_nDefuserUserNumber; }  ///< who has done it, afterwards

    bool IsDefusingUser(std::uint8_t slot) const;
    bool CanStartDefuse(const LTVector& position) const;  ///< planted, free, within 300
    bool IsDefuserOutOfRange(std::uint8_t slot, const LTVector& position) const;
    bool CheckDetected(const LTVector& position);  ///< true once, within 4000 of the planted bomb

    void AnnouncePlanted();
    void AnnounceReset();

    BombState m_nState = BombState::None;
    LTVector m_vPosition;
    LTRotation m_rRotation;
    float m_fTimer = 0;                     ///< seconds until it explodes
    std::uint16_t m_nWeaponId = kNoWeapon;  ///< gives its damage and radius
    std::uint8_t m_nPlanterTeam = kNoTeam;  ///< also when he has left
    std::int32_t m_nPlanterUserNumber = -1;
    std::int16_t m_nSite = -1;  ///< bomb site, -1 outside all of them
    bool m_bDetected = false;

private:
    void TakeAway();  ///< out of the world

    bool m_bInBlast = false;
    bool m_bDefusing = false;
    std::int32_t m_nDefuserUserNumber = -1;
    LTVector m_vDefuserPosition;  ///< where he stood when he began
};

/// It enters and leaves by itself; null while there is none.
extern CExplosive* g_pExplosive;

inline bool IsC4Planted() { return g_pExplosive && g_pExplosive->m_nState == BombState::Planted; }

float GetBombTime();  ///< seconds from planting to the explosion
