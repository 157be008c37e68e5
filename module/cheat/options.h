// The settings of the checks: one block for each section of the game's options file. Without that file all stay as they
// are here, and no check is active. Distances are centimetres.
#pragma once

#include "cheat/checks.h"

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

// Like the other blocks, it names its section for the getters of the base and fills its public
// fields in ReadKeys. The values below apply until a load replaces them.
class CMoveSpeedOption : public ICheckHack {
public:
    const char* SectionName() const override { return "speedhack"; }
    void ReadKeys() override;

    int m_nMaxDistNormal = 0;
    int m_nMaxDistNano3Normal = 0;
    int m_nMaxDistGhost = 0;
    int m_nMaxDistNanoGhost = 0;
    int m_nSkipCountCheckPacket = 0;
    int m_nSkipCountTimeDiff = 0;
    bool m_bCheckTimeDiff = false;
    bool m_bCheckHostTime = false;
    float m_fHostTimeTolerance = 0;  ///< seconds
    int m_nMaxPingForTimeCheck = 0;  ///< ms
    float m_fBoostingSkillRatio = 1.0f;
    float m_fSubAccelationRate = 1.0f;
    bool m_bCheckMoveSpeedPenalty = false;
    float m_fMaxDistRatioByDuck = 0;
    float m_fKnockbackRatio = 0;
    int m_nNeedDuckCount = 20;
    float m_fAllowDistance = 0;
    // At most 256 map numbers in the order of the file; repeated numbers are kept.
    std::vector<int> m_PassMapIndex;
    // Here and in the next field -1 is what a missing key leaves, so it can be told from a 0 in
    // the file.
    int m_nClientZeroTimeCheckCount = -1;
    int m_nReviselimitCount = -1;
    // Holds whole numbers only, because ReadKeys takes the key as an int.
    float m_fUnitTimePacketSend = -1.0f;  ///< seconds
    int m_nMaxCountPacketSendUnitTime = -1;
};

class CFullbag : public ICheckHack {
public:
    const char* SectionName() const override { return "fullbag"; }
    void ReadKeys() override;
    bool IsSkipMatchType(int gameType) const;

    float m_fDistTolerance = 0;
    bool m_bCheckDist = false;
    bool m_bCheckFire = false;
    int m_nSkipCountFire = 0;
    bool m_bCheckDropWeapon = false;
    // Never more entries than the count key allows, and at most 37, even if the file says "all".
    std::vector<int> m_SkipMatchTypes;
};

class CC4KitAbuse : public ICheckHack {
public:
    const char* SectionName() const override { return "c4kit"; }
    void ReadKeys() override;

    float m_fTimeTolerance = 0;  ///< seconds
};

// Has no keys of its own: Load still reads the shared ones, such as the code, the active flag and
// the kick points, from its section.
class CSprayAbuse : public ICheckHack {
public:
    // This spelling is the name looked up in the options file, so changing it here alone would
    // make the block read another section.
    const char* SectionName() const override { return "spary"; }
    void ReadKeys() override {}
};

class CKnifeHack : public ICheckHack {
public:
    const char* SectionName() const override { return "LongRangeKnife"; }
    void ReadKeys() override;

    float m_fDistTolerance = 0;
    std::vector<int> m_PassMapIndex;
    // A whole number, while the tolerance above is a float.
    int m_nPositionGap = 0;
    // Stays -1 if the file does not name it.
    int m_nTwistNeckDetectCount = -1;
};

class CAttackSpeedHackOption : public ICheckHack {
public:
    const char* SectionName() const override { return "AttackSpeed"; }
    void ReadKeys() override;

    int m_nMinKnifeAttackSpeed = 0;
    int m_nTimeDiffTolerance = 0;
    int m_nMaxPingForSkip = 0;
    int m_nMaxNoreactCheckCount = 0;
    int m_nAddAllowTime = 0;
    int m_nMinShotRepeatCount = 0;
    float m_fWeaponShootDelayPercent = 0;
    int m_nSniperShootDelayTime = 0;
    int m_nMinHeroSecondWeaponAniTime = 0;
    int m_nTimeComboDiffTolerance = 0;
    // Its key has an underscore, SniperShootDelayTime_Single, and differs only by that ending from
    // the key of m_nSniperShootDelayTime.
    int m_nSniperShootDelayTimeSingle = 0;
    int m_nShotgunSpeedLimit = -1;
    int m_nThrowAxeIntervalTime = 0;
    int m_nThrowAxePermissionCount = 0;
};

// Keeps separate lists of game types for the checks by the clients and by the host.
class CWallHackOption : public ICheckHack {
public:
    const char* SectionName() const override { return "WallHack"; }
    void ReadKeys() override;

    int m_nMinUserCount = 0;
    int m_nMinIntervalTime = 0;  ///< seconds
    int m_nMaxIntervalTime = 0;  ///< seconds
    int m_nMaxSolidWallCount = 0;
    // Game type numbers: 0 to 36 if the text begins with "a" or "A", followed by the listed ones.
    // A type can therefore occur twice, which does not matter when the list is only searched.
    std::vector<int> m_ClientCheckMatchType;
    std::vector<int> m_HostCheckMatchType;
    // Its fallback in ReadKeys is the same 1.2, so a missing key leaves a rate above 1.
    float m_fMountedWeaponAngleRate = 1.2f;
    float m_fDistValue = 0;
};

class CDamageHackOption : public ICheckHack {
public:
    const char* SectionName() const override { return "DamageHack"; }
    void ReadKeys() override;

    int m_nMinUserCount = 0;
    int m_nSendUserCount = 0;
    int m_nMinIntervalTime = 0;  ///< seconds
    int m_nMaxIntervalTime = 0;  ///< seconds
    // Changing this value alone has no effect once a file is loaded, since ReadKeys has its own
    // fallback of 20.
    int m_nAddMaxDamage = 20;
    std::vector<int> m_ClientCheckMatchType;
    std::vector<int> m_HostCheckMatchType;
    int m_nInvalidDmgCount = 0;
    bool m_bUseOldLogic = false;
    int m_nMaximumDamage = -1;  ///< -1: no limit
    bool m_bDamageReportEnable = false;
    // A missing key leaves it at -1, below any real distance.
    float m_fMaxDist = -1.0f;
    int m_nMaxCount = 0;
    int m_nMaxHUMANCount = -1;
    // Independent of the game type lists above; holds at most 256 maps.
    std::vector<int> m_CheckDamageHackPassMapIndex;
    int m_nDamageHitNodetypeCheckCount = -1;
    bool m_bHitNodeDimsCheck = false;
};

class CAnimHackOption : public ICheckHack {
public:
    const char* SectionName() const override { return "AnimHack"; }
    void ReadKeys() override;

    std::uint32_t m_nTimeCheckAfterRespawn = 10000;  ///< ms; the file has seconds
    float m_fFireTimeCheckRate = 0.666666f;
    // Element 0 comes from the key that ends in _0, element 12 from the one that ends in _12. The
    // array below needs the same length, because one loop fills both.
    std::array<int, 13> m_anBanFireTimeByReload{};  ///< ms, by the weapon's class
    std::array<int, 13> m_anBanFireTimeByChange{};
    bool m_bUseOnlyReportFunc = false;
    bool m_bDieAnimChangehack = false;
};

class CEscapeWarpOption : public ICheckHack {
public:
    const char* SectionName() const override { return "EscapeWarp"; }
    void ReadKeys() override;

    int m_nSkipPacketCountSinceRespawn = 0;
    float m_fMaxDistDiff = 0;
    int m_nPacketCountToCheck = 0;
    // Unsigned, so it must be compared with care against signed times: a negative int would turn
    // into a very large number.
    std::uint32_t m_nMinAccumulatedPacketTime = 0;  ///< ms; the file has seconds
    bool m_bOnlyCheckEscapeMode = false;
    float m_fSubGravityDistRate = 0;
    int m_nMaxSentPacketCount = 0;
    std::vector<int> m_PassMapIndex;
    // In square centimetres, so it must be compared with a squared distance: a limit of 300 cm is
    // held as 90000.
    float m_fRespawnDistSqr = -1.0f;    ///< below 0: not checked
    float m_fRespawnCheckTime = -1.0f;  ///< seconds
    float m_fMaxDistUseNanoSkill = -1.0f;
    float m_fMaxNanoSkillTime = -1.0f;
    // Concerns the respawn distance and is read from its own keys, apart from m_PassMapIndex.
    std::vector<int> m_RespawnDistSkipMapIndex;
};

class CFlashBangHackOption : public ICheckHack {
public:
    const char* SectionName() const override { return "FlashBangHack"; }
    void ReadKeys() override;

    std::uint32_t m_nMaxFlashBangTime = 10000;  ///< ms; the file has seconds
};

// The largest block, with four lists of maps and two of game types. Two of its packet limits
// depend on each other after loading.
class CCheckUserPositionHackOption : public ICheckHack {
public:
    const char* SectionName() const override { return "CheckUserPosition"; }
    void ReadKeys() override;

    float m_fMaxNanoJumpHeight = 0;
    float m_fMaxNormalJumpHeight = 0;
    float m_fMaxStandOnDistance = 0;
    int m_nMaxFlyPacketCount = 0;
    int m_nMaxPassPositionCount = 0;
    float m_fBoxScale = 0;
    float m_fAfterFreezingDistance = 0;
    float m_fSubGravityValue = 0;
    // After loading it is either 0 or at least m_nMaxFlyPacketCount. Code that changes one of the
    // two later has to keep this rule itself.
    int m_nNonGravityZoneMaxFlyPacketCount = 0;
    float m_fStandingOnTopDimsRatio = 0;
    float m_fStandingOnBottomDimsRatio = 0;
    bool m_bWallPallLastCheck = false;
    bool m_bRespawn = false;
    std::vector<int> m_ClientCheckMatchType;
    std::vector<int> m_HostCheckMatchType;
    int m_nDZCrosscheckCount = -1;
    int m_nLevitationCheckCount = -1;
    float m_fVelocityGapLimit = 0;
    float m_fPositionGapLimit = 0;
    int m_nFinalHackCount = 0;
    // The first of four lists of maps in this block. Each is read with its own count, and being in
    // one does not put a map in another.
    std::vector<int> m_PassMapIndex;
    int m_nLimitCountOfAFD = -1;
    int m_nDZBoxInCheckCount = -1;
    std::vector<int> m_WallPassSkipMapIndex;
    std::vector<int> m_CheckUserPosPassMapIndex;
    int m_nDZCheckPacketSkipCount = 0;
    bool m_bDZInfoHackCheck = false;
    std::vector<int> m_DZCrossCheckSkipMapIndex;
};

// Has only the shared keys of its section, so ReadKeys has nothing to do.
class CGrenadeTypeHackOption : public ICheckHack {
public:
    const char* SectionName() const override { return "GrenadeTypeHack"; }
    void ReadKeys() override {}
};

class CEarthHackOption : public ICheckHack {
public:
    const char* SectionName() const override { return "EarthHack"; }
    void ReadKeys() override;
    // False for map -1 whatever the list holds.
    bool IsPassMap(int map) const;

    float m_fMaxYOffset = 0;
    int m_nMinMovePacketCount = 20;
    std::vector<int> m_PassMapIndex;
};

class CItemAbuseOption : public ICheckHack {
public:
    const char* SectionName() const override { return "Itemabuse"; }
    void ReadKeys() override;
    int GetCashWeapon(int weapon) const;  ///< -1 without an entry, like the next one
    int GetNanoCharacter(int character) const;

    // From the first number of an entry to the second. Each first number occurs once, and of two
    // entries with the same one the earlier is kept.
    std::map<int, int> m_CashWeapon;
    // Filled from the keys NanoCharactor1 and onwards; the spelling is part of the key.
    std::map<int, int> m_NanoCharactor;
    int m_nHeroWeaponIndex = 0;
    int m_nMaxNanoSkillTime = 0;  ///< ms
};

class CHiddenHackOption : public ICheckHack {
public:
    const char* SectionName() const override { return "HiddenHack"; }
    void ReadKeys() override;

    int m_nMaxSkipCount = 0;
    float m_fHeartBeatIntervalTime = 0;  ///< seconds
    int m_nHeartBeatCheckMaxCount = 0;
    // Also 5 when the file is loaded but lacks the key.
    int m_nButeCheckMaxCount = 5;
    bool m_bCheckBute = false;
};

class CGachaCharacterOption : public ICheckHack {
public:
    const char* SectionName() const override { return "GachaCharacter"; }
    void ReadKeys() override;

    int m_nFlashBangGap = 0;
    int m_nSmokeAlphaGap = 0;
};

class CAutoAimOption : public ICheckHack {
public:
    const char* SectionName() const override { return "AutoAim"; }
    void ReadKeys() override;

    float m_fMouseRotGap = 0.1f;
};

class CEditHackOption : public ICheckHack {
public:
    const char* SectionName() const override { return "EditHack"; }
    void ReadKeys() override;
    bool IsFuncItemTarget(int item) const;

    // The longest name accepted: 79 characters are kept, while 80 leave the entry empty.
    static constexpr std::size_t kTargetLength = 79;
    // The position is the number in the key, so m_Target[2] comes from TARGET2. An entry may be
    // empty.
    std::array<std::string, 4> m_Target;  ///< files whose checksums the clients report
    // At -1 every item is a target and at 0 none; any other value selects the fixed list in
    // IsFuncItemTarget, whatever its size.
    int m_nFuncItemTargetCount = 0;
    bool m_bEnabledCheckRezDupl = false;
    int m_nBoostingDamageGap = -1;
    float m_fDistTolerance = -1.0f;
    int m_nLimitCountGetWeapon = 0;
    // Unlike the lists of CFullbag and CHackMgrOption it is not cut to the count when the file
    // says "all".
    std::vector<int> m_SkipMatchType;
    float m_fClientToHostDist = -1.0f;
    float m_fWeaponPickupDist = -1.0f;
    int m_nWeaponPickupCount = 0;
    bool m_bDressItemAbuseCheck = false;
    bool m_bRezBinaryCheck = false;
};

class CKnockBackHackOption : public ICheckHack {
public:
    const char* SectionName() const override { return "KnockBack"; }
    void ReadKeys() override;

    float m_fWaitTime = 1.0f;  ///< seconds
};

class CHackMgrOption : public ICheckHack {
public:
    const char* SectionName() const override { return "HackManager"; }
    void ReadKeys() override;
    bool IsSkipMatchType(int gameType) const;  ///< no message-sequence reports

    // Limited by its count key, even for "all".
    std::vector<int> m_SkipMatchTypes;
    int m_nCountForExitSkip = 4;
};

class CSoccerHackOption : public ICheckHack {
public:
    const char* SectionName() const override { return "SoccerHack"; }
    void ReadKeys() override;

    float m_fBallDropDistanceMax = -1.0f;
    float m_fBallCatchDistanceMax = -1.0f;
    // Sits in the one shared block, so a position written for one player is seen in the checks of
    // all others.
    LTVector m_vThrowPosition;  ///< of the ball, for all players; each load clears it
};
