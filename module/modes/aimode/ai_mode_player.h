// A player in a match against monsters.
#pragma once

#include "player/player_obj.h"

struct GAMEPROTO_CS_AIEXCLUSIVEWEAPON_FIRE;

/// A weapon that charges while nobody fires it.
struct CAIExclusiveWeaponSystemBase_Host {
    int m_nKind = -1;  ///< "SpecialWeaponType" of the one last fired, -1 for none
    float m_fCharge = 0;
    std::uint32_t m_nStart = 0;  ///< clock, ms

    void Restart();
};

class AIModePlayerController : public CPlayerObj {
public:
    AIModePlayerController();
    ~AIModePlayerController() override;
    void InitialUpdate(void* data, float value, bool aiObject) override;

    virtual void ResetAIMode();  ///< when a match starts, and when he comes in
    bool OnExclusiveWeaponFire(const GAMEPROTO_CS_AIEXCLUSIVEWEAPON_FIRE& message);
    void ForceDropWeapon() override;
    bool RestoreSlotWeapon() override;

    virtual float GetBoostDamageFactor() { return 10; }
    virtual int GetGrowthBonus(int kind);  ///< percent; 0 is the damage to monsters
    int GetPlasmaKnifeGauge() const { return m_nPlasmaKnifeGauge; }
    void SetPlasmaKnifeGauge(int value) { m_nPlasmaKnifeGauge = value; }

    CAIExclusiveWeaponSystemBase_Host m_ExclusiveWeapon;

private:
    int m_nPlasmaKnifeGauge = 0;  ///< damage that the knife does beside its own
};
