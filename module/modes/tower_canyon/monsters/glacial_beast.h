// A boss of the tower. It leaps high, throws a ball that leaves spikes, and bleeds ice when it is hit in the belly; on
// hard floors it also breathes cold and swings around itself.
#pragma once

#include "modes/tower_canyon/monsters/common/high_leap.h"
#include "modes/tower_canyon/monsters/common/strikes.h"

#include <vector>

struct GlacialBeastLife {
    enum Skill {  // as the clients hear it
        kNoSkill = 0,
        kBigLeap = 1,
        kIceBlood = 2,
        kSpikeBall = 3,
        kFrozenBreath = 4,
        kWeaponHit = 6,
        kSwing = 7,
        kLandingPoint = 8,
    } m_eSkill = kNoSkill;  ///< beside the leap
    int m_nStep = 0;
    TimeController m_StepTimer;
    TimeController m_SkillDelay;  ///< before the next skill of any kind
    TimeController m_BallPause;
    TimeController m_BreathPause;
    HOBJECT m_hBall;  ///< as long as it rolls
    HitPauses m_BreathHits;

    // While it flies

    LTVector m_vLanding;  ///< where the clients show that it will land
    LTVector m_vLandingDrift;
    std::uint32_t m_nLandingReport = 0;
    int m_nFlightDamage = 0;

    struct IceBlood {  // a lump that lies there for a while
        int id;
        LTVector place;
        float flightTime;
        float flown = 0;
        bool hasLanded = false;
        std::uint32_t landed = 0;
    };
    std::vector<IceBlood> m_IceBloods;
    int m_nNextIceBlood = 0;
    int m_nIceDamage = 0;
    HitPauses m_IceHits;

    // Of its scripts, in seconds, centimetres, degrees and percent.

    float m_fFlightSpeedRate = 1;
    int m_nIceBloodBorn = 0;  ///< damage that makes it bleed
    int m_nIceBloodCount = 0;
    int m_nIceBloodMaxCount = 0;
    float m_fIceBloodLifeTime = 0;
    float m_fIceBloodRange = 0;
    int m_nIceBloodDamage = 0;
    float m_fIceBloodWay = 0;
    int m_nIceBloodSpread = 0;
    float m_fBallPause = 0;
    float m_fBallHealth = 0;  ///< below that it throws
    float m_fBallWait = 0;
    float m_fBreathPause = 0;
    float m_fBreathSearch = 0;
    float m_fBreathTime = 0;
    float m_fBreathAngle = 0;  ///< to each side
    float m_fBreathRange = 0;
    float m_fBreathDamage = 0;
    float m_fSwingPercent = 0;
    float m_fSwingRange = 0;
};

class GlacialBeast : public WithLife<HighLeaper, GlacialBeastLife> {
public:
    GlacialBeast();
    std::unique_ptr<AIObjectController> CreateController() override;
    void OnSpawn(const LTVector& position, const LTRotation& rotation, int value) override;
    void CallScriptRespawn() override;
    void Update() override;
    void OnHurt(HOBJECT attacker, const DamageStruct& hit, int damage) override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
    void ResetForReuse() override;
    void SyncToClient(HCLIENT client) override;
    void StartAttack(int attack) override;
    float GetMoveSpeed() override;
    bool CanMove() override;

    void SendSkillInfo(int code, int value) const;
    void EndSpikeBall();  ///< it has burst

protected:
    bool IsUsingSkill() const override { return m_eSkill != kNoSkill || WithLife::IsUsingSkill(); }
    void TellLeapStep() override { SendSkillInfo(kBigLeap, m_eLeap); }
    void OnFlightBegins() override;
    void OnFlight() override;
    void OnLeapOver() override;
    float GetLandingDamage() override { return m_fLandingDamage + GetBonus(kBigLeap); }

private:
    bool CanChooseSkill();
    void ChooseSkill();
    void TryBigLeap();
    void SendLandingPoint();
    void KnockDown();

    // glacial_beast_skills.cpp

    float GetBonus(Skill skill);  ///< what the match's grade adds to its damage
    void StartSkill(Skill skill, float seconds);
    void EndSkill();
    void UpdateSkill();
    void UpdateSpikeBall();
    void ThrowSpikeBall();
    void UpdateFrozenBreath();
    void UpdateBreathDamage();
    void StartSwing();
    void SpawnIceBloods();
    void UpdateIceBloods();
};
