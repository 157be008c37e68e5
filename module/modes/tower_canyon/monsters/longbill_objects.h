// What the canyon's gunman leaves in the level: an explosive that players can break up, and shells that burst into gas.
#pragma once

#include "ai/scripted/projectile.h"
#include "world/level_object.h"

#include <vector>

class AIServerObjectBase;
class CCharacter;

/// Goes off after a while, unless somebody who lives works on it for four seconds.
class WesleyLongbillSettingC4 : public LevelObject {
public:
    struct Charge {
        float m_fDamage = 0;
        float m_fDamageToCore = 0;
        float m_fBoomRange = 0;  ///< cm
        float m_fBoomTime = 0;   ///< seconds
        int m_nOwnerAIIndex = -1;
    };
    void Setup(const Charge& charge);  ///< arms it

    void StartBreakup(const CCharacter& player);  ///< who has to be near, as for the last step
    void StopBreakup(const CCharacter& player);
    void Breakup(const CCharacter& player);  ///< nothing before the four seconds are over
    void Remove();                           ///< with whoever has planted it
    bool IsFinished() const { return m_bFinished; }

protected:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override;
    void OnInitialUpdate() override;
    void OnUpdate() override;

private:
    struct Work {
        HOBJECT player;
        std::uint32_t start = 0;  ///< clock, ms
    };

    bool IsReachedBy(const CCharacter& player) const;
    void Finish(MessageReader notice);
    void Explode();

    Charge m_Charge;
    std::vector<Work> m_BreakupTimes;
    float m_fElapsed = 0;
    int m_nShownSeconds = 0;
    bool m_bFinished = false;
};

/// Does nothing by itself: who has thrown it looks who stands in it.
class WesleyLongbillGasSmoke : public LevelObject {
public:
    void Setup(float range, float lifetime, float height);  ///< cm and seconds; the height counts up and down
    bool IsInside(const LTVector& point) const;
    void Disappear();

protected:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override;
    void OnInitialUpdate() override;
    void OnUpdate() override;

private:
    float m_fElapsed = 0;
    float m_fLifetime = 0;  ///< 0: for ever
    float m_fRange = 0;
    float m_fHeight = 0;
};

/// Tells its thrower where it has come down.
class WesleyLongbillThrowGasShell : public Wind_Projectile {
public:
    WesleyLongbillThrowGasShell();
    void SetOwner(const AIServerObjectBase& owner);
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override;
    void Advance(float seconds) override;
    void Arrive() override;

private:
    int m_nOwnerAIIndex = -1;
    LTVector m_vCurrent;
};
