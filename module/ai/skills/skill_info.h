// What the tables and scripts say about skills: a record for each kind. Times in milliseconds, lengths in centimetres,
// angles in radians, unless something else is said. A value without a name is carried, and nobody reads it.
#pragma once

#include "ai/skills/skill.h"

#include <array>
#include <cstdint>
#include <string>

// ---- Simple skills, and those that rush at a target: simple_skills.cpp, rush_skills.cpp

struct SpeedSkillInfo : SkillInfo {
    float m_fSpeedRate = 0;
};

struct BlowSkillInfo : SkillInfo {
    float m_fReach = 0;
    float m_fAngle = 0;
};
struct DashSkillInfo : BlowSkillInfo {};
struct ChargeSkillInfo : BlowSkillInfo {};
struct SwingSkillInfo : BlowSkillInfo {};
struct BurrowRespawnSkillInfo : BlowSkillInfo {};

struct LockOnSkillInfo : SkillInfo {};
struct MultiLockOnSkillInfo : SkillInfo {};

// ---- Lasers and beams

struct LaserSkillInfo : SkillInfo {
    float m_fValue1 = 0;
    float m_fValue2 = 0;
    std::uint32_t m_nStartTime = 0;  ///< clock, set by the skill
    std::uint32_t m_nInterval = 0;   ///< before its fourth animation
};
struct MultiLaserSkillInfo : LaserSkillInfo {
    int m_nValue3 = 0;
};
struct RollingLaserSkillInfo : LaserSkillInfo {
    float m_fRolling1 = 0;
    float m_fRolling2 = 0;
    std::uint8_t m_nRolling3 = 0;
    std::uint8_t m_nRolling4 = 0;
    int m_nRolling5 = 0;
};
struct TwinLaserSkillInfo : LaserSkillInfo {
    int m_nTargetCount = 0;
};
struct LowerLaserSkillInfo : SkillInfo {
    float m_fValue1 = 0;
    int m_nAimTime = 0;   ///< seconds
    int m_nFireTime = 0;  ///< seconds, at most
};
struct ServerEyeLaserSkillInfo : SkillInfo {
    int m_nTrackingTime = 0;
    int m_nHoldTime = 0;
    float m_fAimSpeed = 0;
};
struct EyeSweepSkillInfo : SkillInfo {
    float m_fSweepSpeed = 0;
    int m_nFirstNode = 0;
    int m_nLastNode = 0;
};
struct ServerEyeLaserCircleSkillInfo : EyeSweepSkillInfo {};
struct ServerEyeLaserLineSkillInfo : EyeSweepSkillInfo {};
struct CubeLaserSkillInfo : SkillInfo {
    float m_fValue1 = 0;
    float m_fDamageRate = 0;  ///< for each second in the beam
};
struct MultiBeamSkillInfo : SkillInfo {
    int m_nShotTime = 0;
    int m_nSpeed = 0;   ///< cm a second
    int m_nDamage = 0;  ///< for each second in a beam
};
struct LaserWaveSkillInfo : SkillInfo {
    float m_fZoneSize = 0;
    float m_fSpeed = 0;
    int m_nDamage = 0;
};

// ---- Skills that throw monsters, breathe or make zones

struct CubePoisonSkillInfo : SkillInfo {
    int m_nMonsterId = 0;   ///< of its control row
    int m_nFlightTime = 0;  ///< the speed of its flight
    float m_fNearest = 0;   ///< fractions of the way to the arena's middle
    float m_fFarthest = 0;
};
struct FragmentSkillInfo : SkillInfo {
    int m_nBaseKind = 0;  ///< first of eight types of monsters
    int m_nPoolSize = 0;
    float m_fDamage = 0;
    float m_fRadius = 0;
};
struct CatapultSkillInfo : SkillInfo {
    int m_nMonsterKind = 0;
    int m_nShotInterval = 0;
    int m_nShotCount = 0;
    int m_nLaunchAngle = 0;  ///< degrees
    int m_nJumpValue = 0;
    int m_nBurstSize = 0;
};
struct FloorBreathSkillInfo : SkillInfo {
    float m_fHeightBand = 0;
    float m_fDamageRate = 0;  ///< for each second
};
struct SpiderDamagerZoneInfo : SkillInfo {
    float m_fValue = 0;
};

// ---- Weak points, grab, extermination

struct WeaknessSkillInfo : SkillInfo {
    float m_fStageDelay = 0;
    float m_fValue2 = 0;
    float m_fValue3 = 0;
    float m_fBreakDamage = 0;
    float m_fDamageThreshold = 0;
    float m_fStartHealth = 0;  ///< these two are the skill's own
    float m_fElapsed = 0;
    std::array<std::string, 3> m_IdleAnimations;
    std::string m_strBreakAnimation;
    std::string m_strRecoverAnimation;
};
struct PWeaknessSkillInfo : SkillInfo {
    int m_nPartCount = 0;
    std::string m_strText;
};
struct GrabSkillInfo : SkillInfo {
    float m_fCatchRange = 0;
    int m_nCarryTime = 0;
    int m_nCarrySpeed = 0;
    float m_fRiseTime = 0;
    float m_fFallTime = 0;
};
struct ExterminationSkillInfo : SkillInfo {
    float m_fRiseHeight = 0;
    float m_fRiseTime = 0;
    float m_fPhase4Time = 0;
    float m_fPhase3Time = 0;
    float m_fArrivalTime = 0;
    float m_fValue6 = 0;
};

// ---- Spins; the engineer's and the assassin's skills

struct NodeSpinSkillInfo : SkillInfo {
    int m_nHoldTime = 0;
    float m_fValue = 0;
};
struct SSpinAttackTwohandSkillInfo : NodeSpinSkillInfo {};
struct SSpinAttackOnehandSkillInfo : NodeSpinSkillInfo {};
struct SpinAttackSkillInfo : SkillInfo {
    float m_fRange = 0;
    float m_fDamage = 0;
};
struct DashAttackSkillInfo : SkillInfo {
    float m_fSpeed = 0;  ///< rate on the monster's own
    float m_fDamage = 0;
    float m_fRange = 0;
};
struct FireCannonSkillInfo : SkillInfo {
    float m_fFireSize = 0;
    float m_fFireDamage = 0;  ///< for each second
    int m_nFireLifeTime = 0;
    float m_fBoomDamage = 0;
    int m_nShellCount = 0;  ///< with so many shells around it doesn't start
    float m_fBoomSize = 0;
    float m_fShotInterval = 0;
    int m_nShotCount = 0;
    int m_nFireSpeed = 0;  ///< rate on the clock of the flight
};
struct AssassinInvisibleSkillInfo : SkillInfo {
    float m_fGainPerTick = 0;  ///< this and the following: percent of its full health
    float m_fPhase2Damage = 0;
    float m_fPhase3Damage = 0;
    float m_fPhase4Damage = 0;
    float m_fEndDamage = 0;
    float m_fTotalGain = 0;
};
struct AssassinFurySkillInfo : SkillInfo {
    float m_fPowerUp = 0;
    float m_fMoveSpeed = 0;  ///< rate, like those of the next two
};
struct AssassinSpinAttackSkillInfo : SkillInfo {
    float m_fDamage = 0;
    float m_fLength = 0;
    float m_fDelay = 0;
    float m_fMoveSpeed = 0;
};
struct AssassinCutNeckInfo : BlowSkillInfo {
    int m_nDamage = 0;
    float m_fMoveSpeed = 0;
};

// ---- Arena: the bear's skills. The phoenix reads the scripts itself.

struct BigBearAmbushSkillInfo : SkillInfo {
    float m_fSpeed = 0;
    float m_fAngle = 0;
    float m_fFrontRange = 0;
    float m_fSize = 0;
    int m_nDamage = 0;
};
struct BigBearRoarSkillInfo : SkillInfo {
    float m_fDamage = 0;
    float m_fHitSize = 0;
    int m_nChargeTime = 0;
    int m_nHitDelayTime = 0;
};
struct BigBearCannonSkillInfo : SkillInfo {
    float m_fBoomDamage = 0;
    float m_fBoomSize = 0;
    float m_fFireSpeed = 0;
    float m_fFireAngle = 0;
};
struct BigBearGatlingSkillInfo : SkillInfo {};
struct BigBearLauncherSkillInfo : SkillInfo {};
