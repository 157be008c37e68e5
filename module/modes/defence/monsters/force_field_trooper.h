// A trooper who dashes at players from afar, and now and then stops to raise a force field.
#pragma once

#include "modes/defence/monsters/trooper.h"

struct ForceFieldLife {
    TimeController m_Dash;
    TimeController m_Charge;  ///< it stands still until the field is up
    TimeController m_Field;
    TimeController m_Reload;  ///< no other field before its end
};

class ForceFieldTrooper : public WithLife<BattleShipTrooper, ForceFieldLife> {
public:
    ForceFieldTrooper() { m_strTypeName = "ForceFieldTrooper"; }
    const char* GetWeaponClass() const override { return "ForceFieldTrooperWeapon"; }
    std::unique_ptr<AIObjectController> CreateController() override;
    void LoadKindRecord() override;
    void OnUpdate(float seconds) override;
    float GetMoveSpeed() override;
    bool ApplyDamage(HOBJECT attacker, DamageStruct& hit) override;
    void OnHit(const DamageStruct& hit, bool isTaken) override;

    bool CanAct() const override { return !m_Charge.IsRunning() && HasLanded(); }

private:
    bool IsFree();  ///< to begin a skill
    bool CanDash();
    void StartDash();
    void UpdateDash();
    bool CanRaiseField();
    void UpdateField();
    void EndField();

    // Of the scripts. Rates in percent, times in seconds, ranges in cm.

    float m_fDashRate = 0, m_fDashSpeedRatio = 1, m_fDashTime = 0;
    float m_fDashMinimumRange = 0, m_fDashMaximumRange = 0, m_fDashFireRange = 0;
    float m_fFieldRate = 0, m_fDefenceRatio = 1, m_fFieldTime = 0, m_fReloadTime = 0;
};
