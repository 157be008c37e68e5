// What the tables say about monsters, one record for each row. They are read anew at each call: keep what you need in
// every frame. Levels, maps and sections stand in rules/ai_levels.h, parts of monsters in character/parts.h.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

class HostRow;

inline constexpr int kStartsOnItsPoint = 8;  ///< AIModelRow::nStartMove: it stands exactly on its respawn point

/// An AI kind: pool and model.
struct AIModelRow {
    int nKind = 0;
    int nStartMove = 0;  ///< GetStartAnimation (ai/animation_names.h), or kStartsOnItsPoint
    std::vector<int> vecParts;
    bool bBossHP = false;
    bool bReportKill = false;
    std::string strDeathEffect;
    std::string strDeathSound;
    bool bStayAirborne = false;
};

/// A type of monster. Times in seconds.
struct AIObjectTypeRow {
    int nId = 0;
    std::string strClassName;
    int nSpawnGuardTime = 0;
    int nHealth = 0;
    std::array<float, 6> afDamageByClass{};  ///< by class of the weapon
    float fMoveSpeed = 0;
    int nAIKind = 0;
    float fKillExperience = 0;
    bool bDeathNotice = false;
    int nSearchFlag = 0;
    std::string strSpawnAnimation;
    float fAnimRate = 0;
    float fAnimRateSaved = 0;
    float fDwellTime = 0;
    bool bDropEffect = false;
    float fLifeTime = 0;
    int nKillReward = 0;
    float fKillRewardValue = 0;
    bool bBoss = false;
    float fDiveDepthB = 0;
    float fDiveDepthA = 0;
    bool bBossAnim = false;
    bool bKillAllOnDeath = false;
    float fKnock = 0;
    float fWeight = 0;
    int nKnockAnimLimit = 0;
    int nDamageMessageId = 0;
    bool bDeathDestruct = false;
    float fKillPoints = 0;
    bool bShowSync = false;
    std::string strDownAnim;
    bool bHitCap = false;
    int nHitCapTime = 0;
    bool bModeA = false;
    int nFlyTime = 0;  ///< ms
    bool bModeB = false;
    bool bItemDrop = false;
    float fCorpseTime = 0;
};

/// Factors on a type's values, by level.
struct AIStrengthRow {
    float fHealthFactor = 0;
    float fMoveFactor = 0;
    float fKillFactor = 0;
    float fDamageScale = 0;
    int nLevelBonus = 0;
};

struct AIWeaponRow {
    std::string strName;
    std::string strName2;
    int nWeaponId = 0;
    int nDamage = 0;
    float fRangeScale = 0;
    float fAttackRange = 0;
    float fChaseRange = 0;
    float fSightRange = 0;
    bool bAura = false;
    float fAuraInterval = 0;
    float fAuraRange = 0;
};

/// How a monster behaves. Times in milliseconds.
struct AIDataRow {
    int nThinkInterval = 0;
    int nStartMove = 0;
    int nPickRule = 0;
    bool bCanAttack = false;
    bool bMoveWhileAttacking = false;
    int nAttackDelay = 0;
    int nAttackDelay2 = 0;
    int nTargetingType = 0;
    int nScanInterval = 0;
    int nTargetingSub = 0;
    int nTargetingParam = 0;
    int nSkillSet = 0;
    int nSkillTime = 0;
    int nStrikeRule = 0;
    std::vector<int> vecStrikes;
    int nBoundMin = 0;
    int nBoundMax = 0;
    int nPhaseTable = 0;
};

struct AIPhaseRow {
    struct Phase {
        int nCondition = 0;
        float fBoundA = 0;
        float fBoundB = 0;
        int nAction = 0;
        int nActionValue = 0;
        int nPhase = 0;
    };
    std::array<Phase, 4> aPhases;
};

/// Values of monsters that walk in chains. Row 0 holds those of the whole rule.
struct AIChainRow {
    float fBaseMoveSpeed = 0;
    float fPhaseValue1 = 0;
    int nMinRunLength = 0;
    float fLinkSpacing = 0;
    float fMagnetRange = 0;
    float fRangeBoomRange = 0;
    float fRangeBoomDamage = 0;
    float fGroupBoomRange = 0;
    float fGroupBoomDamage = 0;
    float fPullSpeedRate = 0;
    float fEndDamage = 0;
    int nReturnPoint = 0;
    int nChainWeaponId = 0;
    std::vector<int> vecAttributeSkills;
    int nEntryBoostTime = 0;  ///< seconds
    float fEntryMoveSpeed = 0;
};

// Nothing where the table or the row is missing.

std::optional<AIModelRow> FindAIModelRow(int aiKind);
std::optional<AIObjectTypeRow> FindAIObjectTypeRow(int id);
/// The same row as it stands in the table, for who needs but a value or two of it.
HostRow FindAIObjectTypeColumns(int id);
std::optional<AIStrengthRow> FindAIStrengthRow(int id);
std::optional<AIWeaponRow> FindAIWeaponRow(int id);
std::optional<AIDataRow> FindAIDataRow(int id);
std::optional<AIPhaseRow> FindAIPhaseRow(int id);
std::optional<AIChainRow> FindAIChainRow(int id);
