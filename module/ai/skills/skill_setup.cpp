// What the tables and scripts make of a skill.

#include "ai/skills/server_skill.h"
#include "ai/skills/skill_list.h"
#include "ai/skills/skill_routines.h"
#include "data/host_tables.h"
#include "engine/host_table.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/numbers.h"

#include <algorithm>

namespace {

/// A row of host table 32.
struct SkillRow {
    // ConfigureSkill tests it once, before a record is made; the accessors below count on that and
    // don't test it again.
    HostRow row;

    // Value 1 is column 4 and value 6 is column 9, the last before the texts. The range isn't
    // tested, so a value 7 would ask for column 10, the first animation, as a number.
    float Value(int number) const { return row.Real(kFirstValue + number - 1); }  ///< counted from 1
    int Whole(int number) const { return TruncateToInt32(Value(number)); }
    // The table holds degrees: 90 becomes about 1.5708.
    float Radians(int number) const { return static_cast<float>(Value(number) * 0.01745329238474369); }
    const std::string& Animation(int number) const { return row.Text(kFirstAnimation + number - 1); }
    bool IsUsableInAction() const { return row.Bool(kUsableInAction); }
    bool HasExtraFlag() const { return row.Bool(kExtraFlag); }

private:
    // Six values, then four texts in columns 10 to 13, then the two flags. A text number 5 would
    // fall on the first flag.
    static constexpr int kFirstValue = 4, kFirstAnimation = 10, kUsableInAction = 14, kExtraFlag = 15;
};

// Script values.

/// `missing` for one that isn't there or is no number.
template <class T>
void ReadFrom(std::string_view name, T& out, T missing = 0) {
    // The type of the field picks the reader at compile time, and every type but float goes to the
    // integer one. Whoever changes a field from float to int also changes how its script value is
    // read.
    if constexpr (std::is_same_v<T, float>)
        out = GetSkillFloat(name, missing);
    else
        out = GetSkillInt(name, missing);
}

/// In place of the row's value, if there is one.
template <class T>
void ReadOver(std::string_view name, T& out) {
    // The field serves as its own fallback: with 300 from the row and a script value that is no
    // number, it stays 300. ReadFrom takes the fallback by value, so writing to the field can't
    // disturb it.
    if (HasScriptValue(name)) ReadFrom(name, out, out);
}

// What each kind of record takes.

void Fill(SkillInfo&, const SkillRow&) {}

// The compiler picks the overload by the record's type. A record without one of its own takes that
// of its nearest base, in the end the empty one for SkillInfo, and then gets just the common
// fields.
void Fill(SpeedSkillInfo& info, const SkillRow& row) { info.m_fSpeedRate = row.Value(1); }

void Fill(BlowSkillInfo& info, const SkillRow& row) {
    info.m_fReach = row.Value(1);
    info.m_fAngle = row.Radians(2);
}

void Fill(LaserSkillInfo& info, const SkillRow& row) {
    info.m_fValue1 = row.Value(1);
    info.m_fValue2 = row.Value(2);
    info.m_nInterval = 1000;
}

void Fill(MultiLaserSkillInfo& info, const SkillRow& row) {
    info.m_fValue1 = row.Value(1);
    info.m_fValue2 = row.Value(2);
    info.m_nInterval = ToSpan(row.Whole(3));
    // The number in a field's name isn't that of its value in the row: this is value 5, and value
    // 4 isn't read.
    info.m_nValue3 = row.Whole(5);
}

void Fill(RollingLaserSkillInfo& info, const SkillRow& row) {
    info.m_fRolling1 = row.Value(1);
    info.m_fRolling2 = row.Value(2);
    // Only the low eight bits stay, here and in the next line: 256 becomes 0, and -1 becomes 255.
    info.m_nRolling3 = static_cast<std::uint8_t>(row.Whole(3));
    info.m_nRolling4 = static_cast<std::uint8_t>(row.Whole(4));
    info.m_nRolling5 = row.Whole(6);
}

void Fill(TwinLaserSkillInfo& info, const SkillRow& row) { info.m_nTargetCount = row.Whole(2); }

void Fill(LowerLaserSkillInfo& info, const SkillRow& row) {
    info.m_fValue1 = row.Value(1);
    info.m_nAimTime = row.Whole(2);
    info.m_nFireTime = row.Whole(3);
}

void Fill(ServerEyeLaserSkillInfo& info, const SkillRow& row) {
    info.m_nTrackingTime = row.Whole(1);
    info.m_nHoldTime = row.Whole(2);
    info.m_fAimSpeed = row.Value(5);
}

void Fill(EyeSweepSkillInfo& info, const SkillRow& row) {
    info.m_fSweepSpeed = row.Value(1);
    info.m_nFirstNode = row.Whole(2);
    info.m_nLastNode = row.Whole(5);
}

void Fill(CubeLaserSkillInfo& info, const SkillRow& row) { info.m_fDamageRate = row.Value(1); }

void Fill(CubePoisonSkillInfo& info, const SkillRow& row) {
    info.m_nMonsterId = row.Whole(1);
    info.m_nFlightTime = row.Whole(2);
    info.m_fNearest = row.Value(3);
    info.m_fFarthest = row.Value(4);
}

void Fill(FragmentSkillInfo& info, const SkillRow& row) {
    info.m_nBaseKind = row.Whole(1);
    info.m_nPoolSize = row.Whole(2);
    info.m_fDamage = row.Value(3);
    info.m_fRadius = row.Value(4);
}

void Fill(FloorBreathSkillInfo& info, const SkillRow& row) {
    info.m_fHeightBand = row.Value(1);
    info.m_fDamageRate = row.Value(2);
}

void Fill(SpiderDamagerZoneInfo& info, const SkillRow& row) { info.m_fValue = row.Value(2); }

void Fill(WeaknessSkillInfo& info, const SkillRow& row) {
    // In milliseconds, as ServerWeaknessSkill compares it with the frame time multiplied by 1000.
    info.m_fStageDelay = row.Value(1);
    info.m_fValue2 = row.Value(2);
    info.m_fValue3 = row.Value(3);
    info.m_fBreakDamage = row.Value(5);
    info.m_fDamageThreshold = row.Value(4);
}

void Fill(PWeaknessSkillInfo& info, const SkillRow& row) {
    info.m_nPartCount = row.Whole(1);
    info.m_strText = row.Animation(2);
}

void Fill(CatapultSkillInfo& info, const SkillRow& row) {
    info.m_nMonsterKind = row.Whole(1);
    info.m_nShotInterval = row.Whole(2);
    info.m_nShotCount = row.Whole(3);
    info.m_nLaunchAngle = row.Whole(4);
    info.m_nJumpValue = row.Whole(5);
    info.m_nBurstSize = row.Whole(6);
}

void Fill(GrabSkillInfo& info, const SkillRow& row) {
    info.m_fCatchRange = row.Value(1);
    info.m_nCarryTime = row.Whole(3);
    info.m_nCarrySpeed = row.Whole(4);
    info.m_fRiseTime = row.Value(5);
    info.m_fFallTime = row.Value(6);
}

void Fill(ExterminationSkillInfo& info, const SkillRow& row) {
    info.m_fRiseHeight = row.Value(1);
    info.m_fRiseTime = row.Value(2);
    // The values run against the phases: value 3 is the time of phase 4, value 4 that of phase 3.
    info.m_fPhase4Time = row.Value(3);
    info.m_fPhase3Time = row.Value(4);
    info.m_fArrivalTime = row.Value(5);
    info.m_fValue6 = row.Value(6);
}

void Fill(NodeSpinSkillInfo& info, const SkillRow& row) {
    info.m_nHoldTime = row.Whole(1);
    info.m_fValue = row.Value(2);
}

void Fill(SpinAttackSkillInfo& info, const SkillRow& row) {
    info.m_fRange = row.Value(1);
    info.m_fDamage = row.Value(2);
}

void Fill(DashAttackSkillInfo& info, const SkillRow& row) {
    info.m_fSpeed = row.Value(1);
    info.m_fDamage = row.Value(2);
    info.m_fRange = row.Value(3);
    // From here the scripts win over the row, each value by itself: a script that sets just the
    // speed leaves damage and range as the table has them.
    ReadOver("AI_BossDashAttack_Speed", info.m_fSpeed);
    ReadOver("AI_BossDashAttack_Damage", info.m_fDamage);
    ReadOver("AI_BossDashAttack_Range", info.m_fRange);
}

void Fill(FireCannonSkillInfo& info, const SkillRow& row) {
    info.m_fFireSize = row.Value(1);
    info.m_fFireDamage = row.Value(2);
    info.m_nFireLifeTime = row.Whole(3);
    info.m_fBoomDamage = row.Value(4);
    info.m_nShellCount = row.Whole(5);
    ReadOver("AI_BossFireCannon_Fire_Size", info.m_fFireSize);
    ReadOver("AI_BossFireCannon_Fire_Damage", info.m_fFireDamage);
    ReadOver("AI_BossFireCannon_Fire_LifeTime", info.m_nFireLifeTime);
    ReadOver("AI_BossFireCannon_Boom_Damage", info.m_fBoomDamage);
    ReadOver("AI_BossFireCannon_Count_1", info.m_nShellCount);
    // These last four aren't taken from the row, so without a script value they become 0.
    ReadFrom("AI_BossFireCannon_Boom_Size", info.m_fBoomSize);
    ReadFrom("AI_BossFireCannon_Fire_ShotInterval", info.m_fShotInterval);
    ReadFrom("AI_BossFireCannon_ShotCount_1", info.m_nShotCount);
    ReadFrom("AI_BossFireCannon_Fire_Speed", info.m_nFireSpeed);
}

// The row gives this record just the common fields. What the scripts leave out becomes 0, here and
// in the records below that use ReadFrom alone.
void Fill(AssassinInvisibleSkillInfo& info, const SkillRow&) {
    ReadFrom("AI_AssassinInvisible_GainPerTick", info.m_fGainPerTick);
    ReadFrom("AI_AssassinInvisible_PhaseDamage_2", info.m_fPhase2Damage);
    ReadFrom("AI_AssassinInvisible_PhaseDamage_3", info.m_fPhase3Damage);
    ReadFrom("AI_AssassinInvisible_PhaseDamage_4", info.m_fPhase4Damage);
    ReadFrom("AI_AssassinInvisible_PhaseDamage_End", info.m_fEndDamage);
    ReadFrom("AI_AssassinInvisible_TotalGainHP", info.m_fTotalGain);
}

void Fill(AssassinFurySkillInfo& info, const SkillRow&) {
    ReadFrom("AI_AssassinFury_PowerUp", info.m_fPowerUp);
    ReadFrom("AI_AssassinFury_MoveSpeed", info.m_fMoveSpeed);
}

void Fill(AssassinSpinAttackSkillInfo& info, const SkillRow&) {
    ReadFrom("AI_AssassinSpinAttack_Damage", info.m_fDamage);
    ReadFrom("AI_AssassinSpinAttack_Length", info.m_fLength);
    ReadFrom("AI_AssassinSpinAttack_Delay", info.m_fDelay);
    ReadFrom("AI_AssassinSpinAttack_MoveSpeed", info.m_fMoveSpeed);
}

void Fill(AssassinCutNeckInfo& info, const SkillRow& row) {
    // The cast picks the overload for BlowSkillInfo, which sets reach and angle from the row.
    // Without it this function would call itself without end.
    Fill(static_cast<BlowSkillInfo&>(info), row);
    ReadFrom("AI_AssassinCutNeck_Damage", info.m_nDamage);
    ReadFrom("AI_AssassinCutNeck_MoveSpeed", info.m_fMoveSpeed);
}

void Fill(BigBearAmbushSkillInfo& info, const SkillRow&) {
    ReadFrom("Arena_BigBear_Ambush_Speed", info.m_fSpeed);
    ReadFrom("Arena_BigBear_Ambush_Angle", info.m_fAngle);
    ReadFrom("Arena_BigBear_Ambush_FrontRange", info.m_fFrontRange);
    ReadFrom("Arena_BigBear_Ambush_Size", info.m_fSize);
    ReadFrom("Arena_BigBear_Ambush_Damage", info.m_nDamage);
}

void Fill(BigBearRoarSkillInfo& info, const SkillRow&) {
    ReadFrom("Arena_BigBear_Roar_Damage", info.m_fDamage);
    ReadFrom("Arena_BigBear_Roar_Hit_Size", info.m_fHitSize);
    ReadFrom("Arena_BigBear_Roar_ChargeTime", info.m_nChargeTime);
    ReadFrom("Arena_BigBear_Roar_HitDelayTime", info.m_nHitDelayTime);
}

void Fill(BigBearCannonSkillInfo& info, const SkillRow&) {
    ReadFrom("Arena_BigBear_Cannon_Boom_Damage", info.m_fBoomDamage);
    ReadFrom("Arena_BigBear_Cannon_Boom_Size", info.m_fBoomSize);
    ReadFrom("Arena_BigBear_Cannon_Fire_Speed", info.m_fFireSpeed);
    ReadFrom("Arena_BigBear_Cannon_Fire_Angle", info.m_fFireAngle);
}

void Fill(MultiBeamSkillInfo& info, const SkillRow&) {
    ReadFrom("AI_BossMultiBeam_ShotTime", info.m_nShotTime);
    ReadFrom("AI_BossMultiBeam_Speed", info.m_nSpeed);
    ReadFrom("AI_BossMultiBeam_Damage", info.m_nDamage);
}

void Fill(LaserWaveSkillInfo& info, const SkillRow&) {
    ReadFrom("AI_BossLaserWave_ZoneSize", info.m_fZoneSize);
    ReadFrom("AI_BossLaserWave_Speed", info.m_fSpeed);
    ReadFrom("AI_BossLaserWave_Damage", info.m_nDamage);
}

// Makes a record of one type and hands it to the skill. All skills with that record type share the
// one static object, so SetInfo mustn't keep a pointer or reference to it: the next skill
// overwrites it. Nor may SetInfo lead back into Give for the same type.
template <class Info>
void Give(ServerSkill& skill, const SkillRow& row) {
    static const Info kEmpty;
    static Info info;  // keeps the memory of its texts
    // Takes the fields back to their defaults. Without it, a field that Fill doesn't set would
    // carry over what the previous skill left there.
    info = kEmpty;
    info.m_bUsableInAction = row.IsUsableInAction();
    // The index counts from 0 and Animation from 1, so m_Animations[0] comes from column 10. The
    // array must not be longer than the four text columns.
    for (int i = 0; i < std::ssize(info.m_Animations); ++i)
        info.m_Animations[static_cast<std::size_t>(i)] = row.Animation(i + 1);
    info.m_bExtraFlag = row.HasExtraFlag();
    // Comes after the common fields, so that an overload may also replace one of them.
    Fill(info, row);
    skill.SetInfo(info);
}

// Pairs a skill type with the record that its class accepts. CServerSpinAttackTwohandSkill, for
// one, refuses a record that is no SSpinAttackTwohandSkillInfo, so a change here must go with the
// class. Several types can share one record, but of two entries with the same type only the first
// would be found.
constexpr struct {
    std::uint32_t type;
    void (*give)(ServerSkill&, const SkillRow&);
} kRecords[] = {
    {kSkillDash, Give<DashSkillInfo>},
    {kSkillSpeed, Give<SpeedSkillInfo>},
    {kSkillLockOn, Give<LockOnSkillInfo>},
    {kSkillCharge, Give<ChargeSkillInfo>},
    {kSkillBurrowRespawn, Give<BurrowRespawnSkillInfo>},
    {kSkillLaser, Give<LaserSkillInfo>},
    {kSkillSwing, Give<SwingSkillInfo>},
    {kSkillWeakness, Give<WeaknessSkillInfo>},
    {kSkillMultiLaser, Give<MultiLaserSkillInfo>},
    {kSkillRollingLaser, Give<RollingLaserSkillInfo>},
    {kSkillSpiderDamagerZone, Give<SpiderDamagerZoneInfo>},
    {kSkillLowerLaser, Give<LowerLaserSkillInfo>},
    {kSkillPassiveWeakness, Give<PWeaknessSkillInfo>},
    {kSkillRollingLaser2, Give<RollingLaserSkillInfo>},
    {kSkillMultiLaser2, Give<MultiLaserSkillInfo>},
    {kSkillMultiLockOn, Give<MultiLockOnSkillInfo>},
    {kSkillLockOn2, Give<LockOnSkillInfo>},
    {kSkillCharge2, Give<ChargeSkillInfo>},
    {kSkillCatapult, Give<CatapultSkillInfo>},
    {kSkillEyeLaser, Give<ServerEyeLaserSkillInfo>},
    {kSkillTwinLaser, Give<TwinLaserSkillInfo>},
    {kSkillEyeLaserCircle, Give<ServerEyeLaserCircleSkillInfo>},
    {kSkillEyeLaserLine, Give<ServerEyeLaserLineSkillInfo>},
    {kSkillFragmen, Give<FragmentSkillInfo>},
    {kSkillTwinLaser2, Give<TwinLaserSkillInfo>},
    {kSkillGrab, Give<GrabSkillInfo>},
    {kSkillSpinAttackTwohand, Give<SSpinAttackTwohandSkillInfo>},
    {kSkillSpinAttackOnehand, Give<SSpinAttackOnehandSkillInfo>},
    {kSkillExtermination, Give<ExterminationSkillInfo>},
    {kSkillCubeLaser, Give<CubeLaserSkillInfo>},
    {kSkillCubePoison, Give<CubePoisonSkillInfo>},
    {kSkillFloorBreath, Give<FloorBreathSkillInfo>},
    {kSkillFireCannon, Give<FireCannonSkillInfo>},
    {kSkillSpinAttack, Give<SpinAttackSkillInfo>},
    {kSkillDashAttack, Give<DashAttackSkillInfo>},
    {kSkillAssassinInvisible, Give<AssassinInvisibleSkillInfo>},
    {kSkillAssassinFury, Give<AssassinFurySkillInfo>},
    {kSkillAssassinSpinAttack, Give<AssassinSpinAttackSkillInfo>},
    {kSkillAssassinCutNeck, Give<AssassinCutNeckInfo>},
    {kSkillBigBearAmbush, Give<BigBearAmbushSkillInfo>},
    {kSkillBigBearRoar, Give<BigBearRoarSkillInfo>},
    {kSkillMultiBeam, Give<MultiBeamSkillInfo>},
    {kSkillLaserWave, Give<LaserWaveSkillInfo>},
    {kSkillBigBearCannon, Give<BigBearCannonSkillInfo>},
    {kSkillBigBearGatling, Give<BigBearGatlingSkillInfo>},
    {kSkillBigBearLauncher, Give<BigBearLauncherSkillInfo>},
};

/// Cool-downs that only the scripts know.
constexpr struct {
    std::uint32_t type;
    std::string_view name;
} kScriptedCoolDowns[] = {
    {kSkillFireCannon, "AI_BossFireCannon_CoolTime_1"},
    {kSkillSpinAttack, "AI_BossSpinAttack_CoolTime_1"},
    {kSkillDashAttack, "AI_BossDashAttack_CoolTime"},
};

}  // namespace

// Fills a skill from its table row and the scripts, and gives it the record of its type. Without a
// table or a row it returns false and has changed nothing in the skill.
bool ConfigureSkill(ServerSkill& skill) {
    constexpr std::uint32_t kBoomDelay = 100;  // ms
    const HostTable* const table = g_pServer->GetHostTable(kSkillTable);
    // A missing table gives an empty row, so the test below covers both failures.
    const SkillRow row{table ? table->FindRowById(static_cast<int>(skill.m_nSkillId)) : HostRow{}};
    if (!row.row) return false;

    for (const auto& [type, name] : kScriptedCoolDowns) {
        if (type != skill.m_nType) continue;
        int coolDown = 0;
        // This is ReadFrom and not ReadOver: a missing script value makes the cool-down 0 rather
        // than leave the former one.
        ReadFrom(name, coolDown);
        skill.m_nCoolDown = ToSpan(coolDown);
    }
    // Added to what is there: 500 becomes 600, and a second call would make it 700. The duration
    // must be set anew before the skill is configured again.
    if (skill.m_nType == kSkillPoisonBoom) skill.m_nDuration += kBoomDelay;

    // A type without an entry, such as kSkillPoisonBoom, gets a plain SkillInfo: flags and
    // animations, but no values.
    const auto* const record = std::ranges::find(kRecords, skill.m_nType, [](const auto& entry) { return entry.type; });
    const auto give = record != std::end(kRecords) ? record->give : Give<SkillInfo>;
    give(skill, row);
    return true;
}
