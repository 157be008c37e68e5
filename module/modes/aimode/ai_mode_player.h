// A player in a match against monsters.
#pragma once

#include "player/player_obj.h"

struct GAMEPROTO_CS_AIEXCLUSIVEWEAPON_FIRE;

class AIModePlayerController : public CPlayerObj {
public:
    ~AIModePlayerController() override;
    void InitialUpdate(void* data, float value, bool aiObject) override;

    virtual void ResetAIMode();  ///< when a match starts, and when he comes in
    bool OnExclusiveWeaponFire(const GAMEPROTO_CS_AIEXCLUSIVEWEAPON_FIRE& message);

    virtual float GetBoostDamageFactor() { return 10; }
    virtual int GetGrowthBonus(int kind);  ///< percent; 0 is the damage to monsters
    int GetPlasmaKnifeGauge() const { return m_nPlasmaKnifeGauge; }
    void SetPlasmaKnifeGauge(int value) { m_nPlasmaKnifeGauge = value; }

private:
    int m_nPlasmaKnifeGauge = 0;  ///< damage that the knife does beside its own
};
