/*
 * Copies the options file into the blocks of settings, one ReadKeys for each block that has keys
 * of its own. ICheckHack::Load calls ReadKeys after the shared keys, and the getters look in the
 * section that the block's SectionName gives. Fallbacks written out here repeat the initial values
 * in options.h, so a missing key means the same as a missing file; change both together. Most
 * values are stored as read, but some are converted, squared or adjusted to one another.
 * GetCheckOptions at the end gathers all blocks, so that they can be handled through their common
 * base.
 */
#include "cheat/options.h"

#include <algorithm>

// Nothing is checked against a range here, so negative or very large numbers reach the fields as
// they stand in the file.
void CMoveSpeedOption::ReadKeys() {
    m_nMaxDistNormal = GetInt("maxDistNormal");
    m_nMaxDistNano3Normal = GetInt("maxDistNano3Normal");
    m_nMaxDistGhost = GetInt("maxDistGhost");
    m_nMaxDistNanoGhost = GetInt("maxDistNanoGhost");
    m_nSkipCountCheckPacket = GetInt("skipCountCheckPacket");
    m_nSkipCountTimeDiff = GetInt("skipCountTimeDiff");
    m_bCheckTimeDiff = GetBool("checkTimeDiff");
    m_bCheckHostTime = GetBool("checkHostTime");
    m_fHostTimeTolerance = GetFloat("hostTimeTolerance");
    m_nMaxPingForTimeCheck = GetInt("maxPingForTimeCheck");
    // This ratio and the next fall back to 1, while the duck and knockback ratios below name no
    // fallback of their own.
    m_fBoostingSkillRatio = GetFloat("BoostingSkillRatio", 1.0f);
    m_fSubAccelationRate = GetFloat("subAccelationRate", 1.0f);
    m_bCheckMoveSpeedPenalty = GetBool("checkMoveSpeedPenalty");
    m_fMaxDistRatioByDuck = GetFloat("MaxDistRatioByDuck");
    m_fKnockbackRatio = GetFloat("KnockbackRatio");
    m_nNeedDuckCount = GetInt("NeedDuckCount", 20);
    m_fAllowDistance = GetFloat("allowDistance");
    // Both keys matter: the count limits how many numbers of the list are taken. A count of 2 with
    // "3,8,11" gives maps 3 and 8, and a count of 0 gives no map however long the list is.
    m_PassMapIndex = GetMaps("PassMapCount", "PassMapIndex");
    m_nClientZeroTimeCheckCount = GetInt("ClientZeroTimeCheckCount", -1);
    m_nReviselimitCount = GetInt("ReviselimitCount", -1);
    // The field is a float, but the key is read as an int, so only whole seconds arrive: 2 becomes
    // 2.0f, and a missing key -1.0f.
    m_fUnitTimePacketSend = static_cast<float>(GetInt("UnitTimePacketSend", -1));
    m_nMaxCountPacketSendUnitTime = GetInt("maxCountPacketSendUnitTime", -1);
}

void CFullbag::ReadKeys() {
    m_fDistTolerance = GetFloat("distTolerance");
    m_bCheckDist = GetBool("checkDist");
    m_bCheckFire = GetBool("checkFire");
    m_nSkipCountFire = GetInt("skipCountFire");
    m_bCheckDropWeapon = GetBool("checkDropWeapon");
    // The skipping variant cuts "all" to the count as well, so a count of 0 skips no game type
    // even if the text says "all".
    m_SkipMatchTypes = GetSkippedGameTypes("SkipMatchTypeCount", "SkipMatchTypes");
}

void CC4KitAbuse::ReadKeys() { m_fTimeTolerance = GetFloat("timeTolerance"); }

void CKnifeHack::ReadKeys() {
    m_fDistTolerance = GetFloat("distTolerance");
    m_PassMapIndex = GetMaps("PassMapCount", "PassMapIndex");
    // Read as a whole number, unlike the distance tolerance above, which may have a fraction.
    m_nPositionGap = GetInt("PositionGap");
    m_nTwistNeckDetectCount = GetInt("TwistNeckDetectCount", -1);
}

void CAttackSpeedHackOption::ReadKeys() {
    m_nMinKnifeAttackSpeed = GetInt("minKnifeAttackSpeed");
    m_nTimeDiffTolerance = GetInt("timeDiffTolerance");
    m_nMaxPingForSkip = GetInt("maxPingForSkip");
    m_nMaxNoreactCheckCount = GetInt("MaxNoreactCheckCount");
    m_nAddAllowTime = GetInt("AddAllowTime");
    m_nMinShotRepeatCount = GetInt("MinShotRepeatCount");
    m_fWeaponShootDelayPercent = GetFloat("WeaponShootDelayPercent");
    m_nSniperShootDelayTime = GetInt("SniperShootDelayTime");
    m_nMinHeroSecondWeaponAniTime = GetInt("MinHeroSecondWeaponAniTime");
    m_nTimeComboDiffTolerance = GetInt("timeComboDiffTolerance");
    m_nSniperShootDelayTimeSingle = GetInt("SniperShootDelayTime_Single");
    // The only key of this block with its own fallback, so that a file without it can be told from
    // one that says 0.
    m_nShotgunSpeedLimit = GetInt("ShotgunSpeedLimit", -1);
    m_nThrowAxeIntervalTime = GetInt("ThrowAxeIntervalTime");
    m_nThrowAxePermissionCount = GetInt("ThrowAxePermissionCount");
}

void CWallHackOption::ReadKeys() {
    m_nMinUserCount = GetInt("minUserCount");
    m_nMinIntervalTime = GetInt("minIntervalTime");
    m_nMaxIntervalTime = GetInt("maxIntervalTime");
    m_nMaxSolidWallCount = GetInt("MaxSolidWallCount");
    // The count does not limit "all" here: with a count of 0 it still gives the types 0 to 36. The
    // host's list below is read in the same way from its own two keys, so the two can differ.
    m_ClientCheckMatchType = GetGameTypes("ClientCheckMatchTypeCount", "ClientCheckMatchType");
    m_HostCheckMatchType = GetGameTypes("HostCheckMatchTypeCount", "HostCheckMatchType");
    m_fMountedWeaponAngleRate = GetFloat("MountedWeaponAngleRate", 1.2f);
    m_fDistValue = GetFloat("DistValue");
}

void CDamageHackOption::ReadKeys() {
    m_nMinUserCount = GetInt("minUserCount");
    m_nSendUserCount = GetInt("sendUserCount");
    m_nMinIntervalTime = GetInt("minIntervalTime");
    m_nMaxIntervalTime = GetInt("maxIntervalTime");
    // A missing key gives 20, so a file must say 0 outright to have no addition.
    m_nAddMaxDamage = GetInt("AddMaxDamage", 20);
    m_ClientCheckMatchType = GetGameTypes("ClientCheckMatchTypeCount", "ClientCheckMatchType");
    m_HostCheckMatchType = GetGameTypes("HostCheckMatchTypeCount", "HostCheckMatchType");
    m_nInvalidDmgCount = GetInt("InvalidDmgCount");
    m_bUseOldLogic = GetBool("UseOldLogic");
    m_nMaximumDamage = GetInt("MaximumDamage", -1);
    m_bDamageReportEnable = GetBool("DamageReportEnable");
    m_fMaxDist = GetFloat("MaxDist", -1.0f);
    m_nMaxCount = GetInt("MaxCount");
    m_nMaxHUMANCount = GetInt("MaxHUMANCount", -1);
    // Separate from the two lists of game types above: these are map numbers, at most 256 of them,
    // and "all" has no special meaning here.
    m_CheckDamageHackPassMapIndex = GetMaps("CheckDamageHackPassMapCount", "CheckDamageHackPassMapIndex");
    m_nDamageHitNodetypeCheckCount = GetInt("DamageHitNodetypeCheckCount", -1);
    m_bHitNodeDimsCheck = GetBool("HitNodeDimsCheck");
}

void CAnimHackOption::ReadKeys() {
    // The file gives seconds and the field holds milliseconds: 2.5 is stored as 2500, and a
    // missing key as 10000.
    m_nTimeCheckAfterRespawn = GetMilliseconds("timeCheckAfterRespawn", 10.0f);
    m_fFireTimeCheckRate = GetFloat("FireTimeCheckRate", 0.666666f);
    // One loop fills both arrays but takes its end from the first, so the two must keep the same
    // length. With 13 classes the key numbers run from 0 to 12, for example BanFireTimeByReload_0.
    for (std::size_t i = 0; i < m_anBanFireTimeByReload.size(); i++) {
        const std::string weaponClass = std::to_string(i);
        m_anBanFireTimeByReload[i] = GetInt(("BanFireTimeByReload_" + weaponClass).c_str());
        m_anBanFireTimeByChange[i] = GetInt(("BanFireTimeByChange_" + weaponClass).c_str());
    }
    m_bUseOnlyReportFunc = GetBool("UseOnlyReportFunc");
    m_bDieAnimChangehack = GetBool("DieAnimChangehack");
}

void CEscapeWarpOption::ReadKeys() {
    m_nSkipPacketCountSinceRespawn = GetInt("skipPacketCountSinceRespawn");
    m_fMaxDistDiff = GetFloat("maxDistDiff");
    m_nPacketCountToCheck = GetInt("packetCountToCheck");
    // Also converted from seconds: 1.5 in the file is stored as 1500.
    m_nMinAccumulatedPacketTime = GetMilliseconds("minAccumulatedPacketTime");
    m_bOnlyCheckEscapeMode = GetBool("onlyCheckEscapeMode");
    m_fSubGravityDistRate = GetFloat("subGravityDistRate");
    m_nMaxSentPacketCount = GetInt("MaxSentPacketCount");
    m_PassMapIndex = GetMaps("PassMapCount", "PassMapIndex");
    const float respawnDist = GetFloat("RespawnDist", -1.0f);
    // Only a distance above 0 is squared. Squaring the fallback of -1 would give 1, which would
    // look like a real limit, while a field below 0 means that the distance is not checked. A
    // distance of 300 is stored as 90000.
    if (respawnDist > 0) m_fRespawnDistSqr = respawnDist * respawnDist;
    m_fRespawnCheckTime = GetFloat("RespawnCheckTime", -1.0f);
    m_fMaxDistUseNanoSkill = GetFloat("maxDistUseNanoSkill", -1.0f);
    m_fMaxNanoSkillTime = GetFloat("maxNanoSkillTime", -1.0f);
    m_RespawnDistSkipMapIndex = GetMaps("RespawnDistSkipMapCount", "RespawnDistSkipMapIndex");
}

// A missing key gives 10 seconds, stored as 10000 like the initial value of the field.
void CFlashBangHackOption::ReadKeys() { m_nMaxFlashBangTime = GetMilliseconds("maxFlashBangTime", 10.0f); }

void CCheckUserPositionHackOption::ReadKeys() {
    m_fMaxNanoJumpHeight = GetFloat("MaxNanoJumpHeight");
    m_fMaxNormalJumpHeight = GetFloat("MaxNormalJumpHeight");
    m_fMaxStandOnDistance = GetFloat("MaxStandOnDistance");
    m_nMaxFlyPacketCount = GetInt("MaxFlyPacketCount");
    m_nMaxPassPositionCount = GetInt("MaxPassPositionCount");
    m_fBoxScale = GetFloat("BoxScale");
    m_fAfterFreezingDistance = GetFloat("AfterFreezingDistance");
    m_fSubGravityValue = GetFloat("SubGravityValue");
    m_nNonGravityZoneMaxFlyPacketCount = GetInt("NonGravityZoneMaxFlyPacketCount");
    m_fStandingOnTopDimsRatio = GetFloat("StandingOnTopDimsRatio");
    m_fStandingOnBottomDimsRatio = GetFloat("StandingOnBottomDimsRatio");
    m_bWallPallLastCheck = GetBool("WallPallLastCheck");
    m_bRespawn = GetBool("Respawn");
    // As in the other blocks with these two lists, "all" is not cut to the count.
    m_ClientCheckMatchType = GetGameTypes("ClientCheckMatchTypeCount", "ClientCheckMatchType");
    m_HostCheckMatchType = GetGameTypes("HostCheckMatchTypeCount", "HostCheckMatchType");
    m_nDZCrosscheckCount = GetInt("DZCrosscheckCount", -1);
    m_nLevitationCheckCount = GetInt("LevitationCheckCount", -1);
    m_fVelocityGapLimit = GetFloat("VelocityGapLimit");
    m_fPositionGapLimit = GetFloat("PositionGapLimit");
    m_nFinalHackCount = GetInt("FinalHackCount");
    m_PassMapIndex = GetMaps("PassMapCount", "PassMapIndex");
    m_nLimitCountOfAFD = GetInt("LimitCountOfAFD", -1);
    m_nDZBoxInCheckCount = GetInt("DZBoxInCheckCount", -1);
    // Each list of maps in this block has its own count key, so a map listed for one is not
    // excused by the others.
    m_WallPassSkipMapIndex = GetMaps("WallPassSkipMapCount", "WallPassSkipMapIndex");
    m_CheckUserPosPassMapIndex = GetMaps("CheckUserPosPassMapCount", "CheckUserPosPassMapIndex");
    m_nDZCheckPacketSkipCount = GetInt("DZCheckPacketSkipCount");
    m_bDZInfoHackCheck = GetBool("DZInfoHackCheck");
    m_DZCrossCheckSkipMapIndex = GetMaps("DZCrossCheckSkipMapCount", "DZCrossCheckSkipMapIndex");
    // This must stay after both counts have been read. A limit other than 0 is raised to at least
    // the ordinary one, while 0 is kept as a value of its own. With an ordinary limit of 8, 5
    // becomes 8, 12 stays 12 and 0 stays 0.
    if (m_nNonGravityZoneMaxFlyPacketCount != 0)
        m_nNonGravityZoneMaxFlyPacketCount = std::max(m_nNonGravityZoneMaxFlyPacketCount, m_nMaxFlyPacketCount);
}

void CEarthHackOption::ReadKeys() {
    m_fMaxYOffset = GetFloat("maxYOffset");
    // With a missing key the block asks for 20 packets, not 0.
    m_nMinMovePacketCount = GetInt("minMovePacketCount", 20);
    m_PassMapIndex = GetMaps("PassMapCount", "PassMapIndex");
}

void CItemAbuseOption::ReadKeys() {
    // The entries are the keys CashWeapon1, CashWeapon2 and so on up to the total, each with two
    // numbers: "5,12" makes GetCashWeapon(5) return 12. Entries past the total are not read.
    m_CashWeapon = GetPairs("TotalCashWeaponCount", "CashWeapon");
    m_NanoCharactor = GetPairs("TotalNanoCharactorCount", "NanoCharactor");
    m_nHeroWeaponIndex = GetInt("HeroWeaponIndex");
    m_nMaxNanoSkillTime = GetInt("MaxNanoSkillTime");
}

void CHiddenHackOption::ReadKeys() {
    m_nMaxSkipCount = GetInt("MaxSkipCount");
    m_fHeartBeatIntervalTime = GetFloat("HeartBeatIntervalTime");
    m_nHeartBeatCheckMaxCount = GetInt("HeartBeatCheckMaxCount");
    // A missing key gives 5, whereas the two other counts of this block name no fallback.
    m_nButeCheckMaxCount = GetInt("ButeCheckMaxCount", 5);
    m_bCheckBute = GetBool("CheckBute");
}

void CGachaCharacterOption::ReadKeys() {
    m_nFlashBangGap = GetInt("FlashBangGap");
    m_nSmokeAlphaGap = GetInt("SmokeAlphaGap");
}

void CAutoAimOption::ReadKeys() { m_fMouseRotGap = GetFloat("MouseRotGap", 0.1f); }

void CEditHackOption::ReadKeys() {
    // These keys count from 0, TARGET0 to TARGET3, unlike the numbered pairs, which begin at 1. A
    // name longer than kTargetLength becomes empty instead of being cut, so no shortened name can
    // stand for a different file.
    for (std::size_t i = 0; i < m_Target.size(); i++)
        m_Target[i] = GetString(("TARGET" + std::to_string(i)).c_str(), kTargetLength);
    // Also takes -1 and 0 as special values, which IsFuncItemTarget interprets.
    m_nFuncItemTargetCount = GetInt("FuncItemTargetCount");
    m_bEnabledCheckRezDupl = GetBool("EnabledCheckRezDupl");
    m_nBoostingDamageGap = GetInt("BoostingDamageGap", -1);
    m_fDistTolerance = GetFloat("distTolerance", -1.0f);
    m_nLimitCountGetWeapon = GetInt("limitCountGetWeapon");
    // This list of skipped types uses the plain reader, so "all" skips the types 0 to 36 even with
    // a count of 0. In CFullbag and CHackMgrOption the count would cut it.
    m_SkipMatchType = GetGameTypes("SkipMatchTypeCount", "SkipMatchType");
    m_fClientToHostDist = GetFloat("ClientToHostDist", -1.0f);
    m_fWeaponPickupDist = GetFloat("WeaponPickupDist", -1.0f);
    m_nWeaponPickupCount = GetInt("WeaponPickupCount");
    m_bDressItemAbuseCheck = GetBool("DressItemAbuseCheck");
    m_bRezBinaryCheck = GetBool("RezBinaryCheck");
}

void CKnockBackHackOption::ReadKeys() { m_fWaitTime = GetFloat("WaitTime", 1.0f); }

void CHackMgrOption::ReadKeys() {
    // Cut to the count like the list of CFullbag: "all" with a count of 3 skips only the types 0,
    // 1 and 2.
    m_SkipMatchTypes = GetSkippedGameTypes("SkipMatchTypeCount", "SkipMatchTypes");
    m_nCountForExitSkip = GetInt("CountForExitSkip", 4);
}

void CSoccerHackOption::ReadKeys() {
    m_fBallDropDistanceMax = GetFloat("BallDropDistanceMax", -1.0f);
    m_fBallCatchDistanceMax = GetFloat("BallCatchDistanceMax", -1.0f);
    // This is state of the running game and not a setting, so no key belongs to it. Clearing it
    // here keeps a position from before the load from being used after it.
    m_vThrowPosition = {};
}

// Gives every block through its base class, in a fixed order. A new block has to be added here
// too, or code that walks this list will pass it over.
std::span<ICheckHack* const> GetCheckOptions() {
    // Built at the first call and kept until the program ends, so the returned span stays valid.
    // The pointers are constant, but the blocks behind them can be changed, as loading requires.
    static ICheckHack* const options[] = {
        &GetCheckOption<CMoveSpeedOption>(),
        &GetCheckOption<CFullbag>(),
        &GetCheckOption<CC4KitAbuse>(),
        &GetCheckOption<CSprayAbuse>(),
        &GetCheckOption<CKnifeHack>(),
        &GetCheckOption<CAttackSpeedHackOption>(),
        &GetCheckOption<CWallHackOption>(),
        &GetCheckOption<CDamageHackOption>(),
        &GetCheckOption<CAnimHackOption>(),
        &GetCheckOption<CEscapeWarpOption>(),
        &GetCheckOption<CFlashBangHackOption>(),
        &GetCheckOption<CCheckUserPositionHackOption>(),
        &GetCheckOption<CGrenadeTypeHackOption>(),
        &GetCheckOption<CEarthHackOption>(),
        &GetCheckOption<CItemAbuseOption>(),
        &GetCheckOption<CHiddenHackOption>(),
        &GetCheckOption<CGachaCharacterOption>(),
        &GetCheckOption<CAutoAimOption>(),
        &GetCheckOption<CEditHackOption>(),
        &GetCheckOption<CKnockBackHackOption>(),
        &GetCheckOption<CHackMgrOption>(),
        &GetCheckOption<CSoccerHackOption>(),
    };
    return options;
}
