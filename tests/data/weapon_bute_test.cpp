/*
 * Loads the weapon table from lists and checks how fields are converted, cut and counted, then how
 * weapons are found, shared between servers and adjusted to the game type. The tests of the
 * Weapons fixture write a file, load it into a running server and read the records through
 * GetWeaponBute. The WeaponModes tests fill a WeaponBute by hand and need no server. AI scaling is
 * kept outside the records and outlives a test, so the test that uses it resets it.
 */
#include "data/weapon_bute.h"

#include "data/host_tables.h"
#include "shell/globals.h"
#include "shell/numbers.h"
#include "tests/support/packed_tables.h"
#include "tests/support/table_fixture.h"

#include <numbers>

namespace {

constexpr float kPi = std::numbers::pi_v<float>;

struct Weapons : TableFixture {
    void Load(std::string_view lists) {
        WriteTable("bf005.ltc", lists);
        ASSERT_TRUE(LoadWeaponButeTable());
    }
    /// A weapon with these fields and the number 0.
    const WeaponBute& LoadOne(const std::string& fields) {
        Load("(Weapon (WeaponIndex 0) " + fields + ")");
        // The reference leads into the table itself, so don't read through it after another load.
        return *GetWeaponBute(0);
    }

    TableServer server = Start();
};

TEST_F(Weapons, BeginWithTheirStartValues) {
    // These values stand for fields a list leaves out. Many aren't zero: -1 means no linked
    // weapon, and a 0 there would name weapon 0.
    const WeaponBute& weapon = LoadOne("");
    EXPECT_EQ(weapon.IsDroppedWhenDie, 1);
    EXPECT_EQ(weapon.ShotsPerAmmo, 1);
    EXPECT_EQ(weapon.SubWeaponIndex, -1);
    EXPECT_EQ(weapon.LinkWeaponIndex, (std::array{-1, -1, -1, -1}));
    EXPECT_EQ(weapon.ExpansionAmmoAllow, (std::array{1, 1, 1, 1}));
    EXPECT_EQ(weapon.GrenadeDecalName, "grenade_decal");
    EXPECT_EQ(weapon.IsLoopEffect, (std::array{1, 1, 1, 1, 1, 1, 1}));
    EXPECT_EQ(weapon.DamageOverTime, (std::array{-1.0f, -1.0f, -1.0f, 1.0f}));
    EXPECT_EQ(weapon.CameraYawAndPitch[0].m_nValue, 255);
    EXPECT_EQ(weapon.SmokeAlpha, 1);
    EXPECT_EQ(weapon.ShotInterval, 0);
    EXPECT_EQ(weapon.DependentRoundType, 0u);
}

TEST_F(Weapons, ReadFieldsThatNeedMoreThanACopy) {
    const WeaponBute& weapon = LoadOne(R"(
(Range 12.5) (GviewModelRotation 180 0 90) (LeftHandGviewModelRotation 180 0) (SubType 3 4) (SmokeAlpha 1.7)
(ShotsPerMinute 700) (ZoomInFireAnimMultiplier 600) (ZoomAction 3 0.5 0.8 9 2 4) (LowerAnimRate 2 3 4 5 6 7)
(KnifeNormalRange 1 2) (KnifeNormalRange2 3) (LinkWeaponIndex 11 12 13 14 5) (LinkWeaponModeCheck2 1 77)
(RandomSelectWeaponIndex3 0 2.5) (RandomSelectWeaponIndex4 9 1) (XuanYuanBuff0 strong 0.5 1.5 7)
(ArmorDamageRatioPerNode2 0.1 0.2) (EffectGunFire One TWO) (DependentRoundType 5,0,,7,40,-3)
(EffectIndicatorName first/second single) (IsLoopEffect 2 9) (ShotReactYaw2_13 4 0.5 1.5) (CameraYawAndPitch2 1 2 3)
(AttackDirection1 a b 9) (AttackDirection2 c d 2) (AttackDirection5 e f 0) (KnifeDecalEffect4 x y z 5 0.5 2)
(AttackPenalty 1 2 3 4) (PVPosAndRotAndFovDefaultWoman 1 2 3 4 5 6 7))");
    // Ranges are multiplied by 100: 12.5 becomes 1250.
    EXPECT_EQ(weapon.Range, 1250);
    // Degrees turn into radians, so 180 is pi and 90 is half of it.
    EXPECT_EQ(weapon.GviewModelRotation, (std::array{kPi, 0.0f, kPi / 2}));
    // Two angles out of three leave the whole rotation at zero.
    EXPECT_EQ(weapon.LeftHandGviewModelRotation, (std::array{0.0f, 0.0f, 0.0f}));
    EXPECT_EQ(weapon.SubType, 3);
    // The second value of SubType goes to a field of its own.
    EXPECT_EQ(weapon.SubType2, 4);
    // 1.7 doesn't get past 1.
    EXPECT_EQ(weapon.SmokeAlpha, 1);
    // The time between shots in milliseconds: 60000 / 700 = 85.71428..., rounded to three
    // decimals. The comparison is tight enough to fail for the unrounded quotient.
    EXPECT_FLOAT_EQ(weapon.ShotInterval, 85.714f);
    // The same conversion, 60000 / 600 = 100.
    EXPECT_EQ(weapon.ZoomInFireInterval, 100);
    EXPECT_EQ(weapon.ZoomFactorCount, 3);
    // The list ends in 9 2 4, but the first factor is 1 and the 9 isn't kept.
    EXPECT_EQ(weapon.ZoomFactors, (std::array<float, 10>{1, 2, 4}));
    // The six values follow a leading 1, which isn't in the list.
    EXPECT_EQ(weapon.LowerAnimRate, (std::array<float, 7>{1, 2, 3, 4, 5, 6, 7}));
    // Two fields meet here, both times 100: the 3 of KnifeNormalRange2 in front, then the second
    // value of KnifeNormalRange, 2.
    EXPECT_EQ(weapon.KnifeNormalRange2, (std::array{300.0f, 200.0f, 0.0f}));
    EXPECT_EQ(weapon.KnifeNormalRangeCount, 2);
    EXPECT_EQ(weapon.LinkWeaponIndex, (std::array{11, 12, 13, 14}));
    // The fifth value of LinkWeaponIndex isn't an index but sets this flag.
    EXPECT_TRUE(weapon.LinkWeaponFlag);
    // The 2 at the end of the field's name means place 1, as such numbers count from 1 here.
    EXPECT_EQ(weapon.LinkWeaponModeIndex, (std::array{-1, 77, -1}));
    // Index 0 is turned into -1, for no weapon, while its weight is still stored.
    EXPECT_EQ(weapon.RandomSelectWeaponIndex[2], -1);
    EXPECT_EQ(weapon.RandomSelectWeaponWeight[2], 2.5f);
    EXPECT_EQ(weapon.RandomSelectWeaponIndex[3], 9);
    EXPECT_EQ(weapon.XuanYuanBuffName[0], "strong");
    EXPECT_EQ(weapon.XuanYuanBuffValue4[0], 7);
    // In this field and in XuanYuanBuff the number at the end of the name counts from 0, so it is
    // the place itself.
    EXPECT_EQ(weapon.ArmorDamageRatioPerNode[2][1], 0.2f);
    EXPECT_EQ(weapon.EffectGunFireCount, 2);
    // Effect names are turned into small letters.
    EXPECT_EQ(weapon.EffectGunFire[1], "two");
    // Of 5,0,,7,40,-3 just the 7 leaves a bit. 40 and -3 have no place in 32 bits and must not be
    // shifted by.
    EXPECT_EQ(weapon.DependentRoundType, 1u << 7);
    EXPECT_EQ(weapon.EffectIndicatorName[0], "first");
    // A slash splits the name into a first and a second one; without it the second stays empty.
    EXPECT_EQ(weapon.EffectIndicatorSecondName[0], "second");
    EXPECT_EQ(weapon.EffectIndicatorName[1], "single");
    EXPECT_TRUE(weapon.EffectIndicatorSecondName[1].empty());
    // A given list clears the starting ones in the later places instead of leaving them there.
    EXPECT_EQ(weapon.IsLoopEffect, (std::array{6, 0, 0, 0, 0, 0, 0}));
    // Both numbers in ShotReactYaw2_13 count from 1, which gives places 1 and 12.
    EXPECT_EQ(weapon.ShotReactYaw[1][12].m_fMaximum, 1.5f);
    EXPECT_EQ(weapon.CameraYawAndPitch[1].m_nValue, 1);
    // AttackDirection1 is dropped for its 9 and the others move up: "c d 2" comes to place 0 and
    // "e f 0" to place 1. The number in the list is translated, 2 to code 5 and 0 to code 1.
    EXPECT_EQ(weapon.AttackDirection[0].m_Text1, "c");
    EXPECT_EQ(weapon.AttackDirection[0].m_nCode, 5);
    EXPECT_EQ(weapon.AttackDirection[1].m_nCode, 1);
    // The count tells how many effects were given, not how far they reach: the one effect stands
    // at place 3, so a loop up to the count would miss it.
    EXPECT_EQ(weapon.KnifeDecalEffectCount, 1);
    EXPECT_EQ(weapon.KnifeDecalEffect[3].m_Texts[2], "z");
    EXPECT_TRUE(weapon.KnifeDecalEffect[3].m_bFlag);
    EXPECT_EQ(weapon.AttackPenalty2, 2);
    EXPECT_TRUE(weapon.HasPVPosAndRotAndFovDefaultWoman);
}

TEST_F(Weapons, SpreadMotionsOverTheShotsOfContinuousFire) {
    const WeaponBute& weapon = LoadOne(R"((ContinuousFireMotionData1 2 prefirea 0 1 "" 0 0)
                                          (ContinuousFireMotionData2 4 prefireb 1.5 0 end 2 0))");
    const WeaponBute::Motions& motions = weapon.ContinuousFireMotionData;
    // The 2 and the 4 are the shots up to which each motion reaches, not lengths. Shots 0 and 1
    // belong to the first and 2 and 3 to the second; the fifth place holds the closing motion
    // "end".
    ASSERT_EQ(weapon.ContinuousFireMotionCount, 5);
    EXPECT_EQ(motions[0].m_Name, "prefirea");
    // A rate of 0 is read as 1.
    EXPECT_EQ(motions[0].m_fRate, 1);
    // Every other shot uses the left version of the motion, with _L put before the last letter.
    EXPECT_EQ(motions[1].m_Name, "prefire_La");
    EXPECT_EQ(motions[3].m_Name, "prefire_Lb");
    EXPECT_EQ(motions[3].m_fRate, 1.5f);
    EXPECT_TRUE(motions[4].m_bSecondOnly);
    EXPECT_EQ(motions[4].m_SecondName, "end");

    // The count stops at 50 places, however many shots the list asks for.
    EXPECT_EQ(LoadOne("(ContinuousFireMotionData1 2000000000 a 1 1 b 1 1)").ContinuousFireMotionCount, 50);
    EXPECT_EQ(GetWeaponBute(0)->ContinuousFireMotionData[49].m_Name, "a_L");
}

TEST_F(Weapons, KeepWhatDoesNotFitOutOfTheirRecord) {
    // Much longer than the name field, so a copy without a limit would run over its neighbours.
    const std::string text(600, 'x');
    std::string values;
    for (int i = 0; i < 40; ++i) values += " 70";
    Load(
        "(Weapon (WeaponIndex -1)) (Weapon (WeaponIndex 3072)) (Weapon (WeaponIndex 65536))"
        "(Weapon (WeaponIndex 0) (WeaponName " +
        text + ") (EffectGunFire a b c d e f g) (ZoomAction" + values + ") (DamageRatioPerNode" + values +
        ") (VVIPBuffFlag" + values + ") (AccessoryHideSocket" + values + ") (AttackPenalty 5))");
    // The numbers -1, 3072 and 65536 are refused. 65536 cut to 16 bits would be 0 and would hit
    // the good weapon.
    EXPECT_EQ(GetWeaponButeCount(), 1);
    const WeaponBute& weapon = *GetWeaponBute(0);
    EXPECT_EQ(weapon.WeaponName.View(), text.substr(0, 31));
    // The fields checked from here to GunKnife are ones that too long a text or list could spill
    // into.
    EXPECT_TRUE(weapon.StandardName.empty());
    EXPECT_EQ(weapon.EffectGunFireCount, 5);
    EXPECT_EQ(weapon.ZoomFactorCount, 10);
    EXPECT_EQ(weapon.GunKnifeDamageRatioPerNode[0], 0);
    EXPECT_EQ(weapon.IsGunKnifeJitter, 0);
    // Too few values bring a complaint, but unlike a rotation this field keeps the one it got.
    EXPECT_EQ(weapon.AttackPenalty1, 5);
    for (const char* error :
         {"no place for this \"Weapon\"", "\"WeaponName\" can't hold", "\"AttackPenalty\" needs 4"}) {
        EXPECT_NE(server.errors.find(error), std::string::npos) << error << " is missing in:\n" << server.errors;
    }
}

TEST_F(Weapons, AreFoundByTheirNumber) {
    Load(R"(
(Weapon (WeaponIndex 0) (WeaponName "DummyWeapon"))
(Weapon (WeaponIndex 1) (WeaponName old) (MaxAmmo 5))
(Weapon (WeaponIndex 1) (WeaponName new))
(Weapon (WeaponIndex 2) (WeaponName DummyWeapon) (SubType 16)) (Weapon (WeaponIndex 3) (WeaponName DummyWeapon))
(Weapon (WeaponIndex 3) (SubType 16))
(Weapon (WeaponIndex 9)))");
    // The count is that of the lists read, repeated numbers included, and weapons are found below
    // it. Seven lists were read, so number 9 is stored but out of reach.
    EXPECT_EQ(GetWeaponButeCount(), 7);
    EXPECT_NE(server.errors.find(":7: this \"Weapon\" can't be found"), std::string::npos) << server.errors;
    EXPECT_EQ(GetWeaponBute(1)->WeaponName, "new");
    // A later list replaces the whole weapon: MaxAmmo falls back to 0 instead of staying 5.
    EXPECT_EQ(GetWeaponBute(1)->MaxAmmo, 0);
    EXPECT_TRUE(IsWeaponType16(3));
    EXPECT_EQ(GetWeaponBute(3)->SubWeaponIndex, -1) << "its place was empty before";
    // Null comes back for places named DummyWeapon (0 and 2), places without a list (4 and 6) and
    // numbers out of reach.
    for (const int id : {0, 2, 4, 6, 9, 3072, -1, -999, int{kNoWeapon}}) {
        EXPECT_EQ(GetWeaponBute(id), nullptr) << id;
        EXPECT_FALSE(IsWeaponType16(id)) << id;
    }
    ClearWeaponButeTable();
    EXPECT_EQ(GetWeaponBute(1), nullptr);
}

TEST_F(Weapons, TellTheirAttributes) {
    Load(R"(
(Weapon (WeaponIndex 0)
    (GunAttributes (RightClickAttributes (LinkWeaponMode) (Stab)) (ReloadAttributes (WhenReloadThrowAttack))
        (ZoomAttributes (FullZoom) (FulZoom)))
    (KnifeAttributes (LeftClickAttributes) (RightClickAttributes (KnifeLinkAttack-UnAvailable))))
(Weapon (WeaponIndex 1) (WeaponName DummyWeapon)))");
    EXPECT_EQ(GetWeaponFlags(kLeftClickFlags, 0), 0u);
    // Two attributes of the list make two bits, 0x40 and 0x01.
    EXPECT_EQ(GetWeaponFlags(kRightClickFlags, 0), 0x41u);
    EXPECT_EQ(GetWeaponFlags(kZoomFlags, 0), 0x2u);
    EXPECT_EQ(GetWeaponFlags(kReloadFlags, 0), 0x400u);
    EXPECT_EQ(GetWeaponKnifeFlags(0, 0), 0u);
    EXPECT_EQ(GetWeaponKnifeFlags(1, 0), 0x20u);
    // An unknown attribute is reported with its line and sets no bit; the FullZoom beside it still
    // counts.
    EXPECT_NE(server.errors.find(":4: \"ZoomAttributes\" can't hold \"FulZoom\""), std::string::npos) << server.errors;

    // A number out of reach answers with all bits set, so testing it for 0x40 gives 0x40. Callers
    // have to check the weapon first.
    EXPECT_EQ(TestWeaponFlags(kRightClickFlags, -1, 0x40), 0x40u);
    EXPECT_EQ(GetWeaponFlags(4, 0), ~0u);
    EXPECT_EQ(GetWeaponKnifeFlags(2, 0), ~0u);
    EXPECT_EQ(GetWeaponFlags(kLeftClickFlags, 2), ~0u);
    // Weapon 1 lies below the count but is a DummyWeapon, which gives no bits instead of all of
    // them.
    EXPECT_EQ(GetWeaponFlags(kRightClickFlags, 1), 0u);  // there is no weapon
}

TEST_F(Weapons, AreTheSameInSharedMemory) {
    WriteTable("bf005.ltc",
               "(Weapon (WeaponIndex 0) (WeaponName DummyWeapon)) (Weapon (WeaponIndex 1) (WeaponName gun))"
               "(Weapon (WeaponIndex 3071) (WeaponName lost))");
    for (const bool inBlocks : {true, false}) {
        const auto load = [&](TableServer& from) {
            // Just weapon 1 can take its value. The other rows name an empty place, a missing
            // weapon or a number outside the table, and must neither bring a weapon to life nor
            // write past the end.
            from->SetTable(kWeaponValueTable,
                           host::ParseHostTable("weapon:i value:f\n1 2.5\n0 7\n2 7\n-1 7\n99999 7", "values"));
            inBlocks ? g_pServer->SetSharedBlockOn(true) : g_pServer->SetTableMappingOn();
            ASSERT_TRUE(LoadWeaponButeTable());
            // Three lists were read, so weapon 3071 is stored but can't be found.
            EXPECT_EQ(GetWeaponButeCount(), 3);
            EXPECT_EQ(GetWeaponBute(0), nullptr);
            EXPECT_EQ(GetWeaponBute(1)->WeaponName, "gun");
            EXPECT_EQ(GetWeaponBute(1)->HostValue, 2.5f);
            EXPECT_EQ(GetWeaponBute(2), nullptr);
        };
        host::SharedBlocks other(m_Name);  // keeps the memory while the servers come and go
        {
            TableServer first = Start();
            load(first);
            // Asks for the names of both ways of sharing, so that whichever blocks exist are held
            // once the first server ends.
            for (const char* name : {"", ".info", "Mapping"}) other.Find(std::string("CWeaponButeMgr") + name);
        }
        // Without the file the second server has to live on the shared memory; the file comes back
        // below for the next round.
        std::filesystem::rename(m_Folder / "rez/butes/bf005.ltc", m_Folder / "away");
        {
            TableServer second = Start();
            load(second);
        }
        std::filesystem::rename(m_Folder / "away", m_Folder / "rez/butes/bf005.ltc");
    }
}

TEST(WeaponModes, ScaleGunsInSomeAILevels) {
    WeaponBute gun;
    gun.WeaponClass = kWeaponClassSubmachineGun;
    gun.AmmoDamage = 30;
    gun.Range = 5000;
    gun.AIModeRange = 6000;
    gun.DamageFactorByDistance = 0.5f;
    // Reads the gun anew at each call, so later changes of its class take effect.
    const auto show = [&](int gameType) {
        return std::array{GetWeaponDamageValue(&gun, gameType, WeaponValue::Damage),
                          GetWeaponDamageValue(&gun, gameType, WeaponValue::Range),
                          GetWeaponDamageValue(&gun, gameType, WeaponValue::DistanceFactor)};
    };
    // Unscaled values in AI mode: the range comes from AIModeRange, 6000, and not from Range.
    const std::array inAIMode{30.0f, 6000.0f, 0.5f};
    SetAIModeWeaponMultipliers(kGameTypeAI, 7);
    // Neither this call nor the next fits the multipliers, which were set for kGameTypeAI at level
    // 7, so nothing is scaled yet.
    SetAIModeWeaponScaling(kGameTypeDeathMatch, 7, true);
    SetAIModeWeaponScaling(kGameTypeAI, 8, true);
    EXPECT_EQ(show(kGameTypeAI), inAIMode);
    SetAIModeWeaponScaling(kGameTypeAI, 7, true);
    // The range is tripled, 3 * 6000 = 18000, and the loss over distance is gone; the damage stays
    // 30.
    EXPECT_EQ(show(kGameTypeAI), (std::array{30.0f, 18000.0f, 0.0f}));
    EXPECT_EQ(show(kGameTypeDeathMatch), (std::array{30.0f, 5000.0f, 0.5f}));
    // Scaling is still on, but grenades are left out of it.
    gun.WeaponClass = kWeaponClassGrenade;
    EXPECT_EQ(show(kGameTypeAI), inAIMode);
    gun.WeaponClass = kWeaponClassRifle;
    // Switching off works even when the game type isn't the one the scaling was set for.
    SetAIModeWeaponScaling(kGameTypeDeathMatch, 7, false);
    EXPECT_EQ(show(kGameTypeAI), inAIMode);
    SetAIModeWeaponMultipliers(kGameTypeAI2, 8);
    SetAIModeWeaponScaling(kGameTypeAI2, 9, true);
    EXPECT_EQ(show(kGameTypeAI2), inAIMode);
    // These settings belong to the program, not to the gun, and would carry over into later tests.
    ResetAIModeWeaponScaling();
    EXPECT_EQ(GetWeaponDamageValue(nullptr, kGameTypeAI, WeaponValue::Damage), 0);
}

TEST(WeaponModes, ChooseByGameType) {
    WeaponBute weapon;
    // No bits at all means that the weapon has no restriction.
    EXPECT_TRUE(IsWeaponAllowedInMode(&weapon, kGameTypeNanoSpecial));
    weapon.DependentRoundType = 1u << kGameTypeAI;
    EXPECT_TRUE(IsWeaponAllowedInMode(&weapon, kGameTypeAI));
    EXPECT_FALSE(IsWeaponAllowedInMode(&weapon, kGameTypeNano3));
    // 32 more would be the same bit if the shift wrapped around, so types beyond 31 must be turned
    // down before shifting.
    EXPECT_FALSE(IsWeaponAllowedInMode(&weapon, kGameTypeAI + 32));
    EXPECT_FALSE(IsWeaponAllowedInMode(nullptr, kGameTypeAI));

    weapon.MaxAmmo = 90;
    weapon.AmmoPerMagazine = 30;
    weapon.GameModeByDifferentAmmoIndex = {0, 1};
    weapon.GameModeMaxAmmo = {1, 200};
    weapon.GameModeAmmoPerMagazine = {2, 100};
    EXPECT_EQ(GetWeaponModeValuePair(&weapon, kGameTypeDeathMatch).m_nMaximum, 90);
    // Place 1 of the mode arrays supplies 200 and 100 here; death match above keeps the weapon's
    // own values.
    EXPECT_EQ(GetWeaponModeValuePair(&weapon, kGameTypeAI3).m_nMaximum, 200);
    EXPECT_EQ(GetWeaponModeValuePair(&weapon, kGameTypeAI3).m_nMagazine, 100);

    weapon.LinkWeaponModeCheck = {2, 1, 1};
    weapon.LinkWeaponModeIndex = {50, 51, 52};
    weapon.VVIPBuffFlag = {0, 8};
    // The first place with check 1 wins, so 51 is found and not 52.
    EXPECT_EQ(GetLinkWeaponForMode(&weapon, kGameTypeAI), 51);
    EXPECT_EQ(GetLinkWeaponForMode(&weapon, kGameTypeDeathMatch), -1);
    // Check 2 ties a link to a buff: place 0 has it, and 8 is among the weapon's buff flags while
    // 9 is not.
    EXPECT_EQ(GetLinkWeaponForBuff(&weapon, 8), 50);
    EXPECT_EQ(GetLinkWeaponForBuff(&weapon, 9), -1);
    EXPECT_EQ(GetAIModeLinkWeaponForBuff(&weapon, kGameTypeAI, 5, 8), 50);
    EXPECT_EQ(GetAIModeLinkWeaponForBuff(&weapon, kGameTypeAI, 9, 8), -1);
    EXPECT_EQ(GetAIModeLinkWeaponForBuff(&weapon, kGameTypeDeathMatch, 5, 8), -1);

    weapon.ExpansionAmmoUseKind = {1, 2, 2, 3};
    weapon.ExpansionAmmoAllow = {1, 5, 0, 0};
    EXPECT_TRUE(IsWeaponUsableByKind(&weapon, kGameTypeAI, 0, 0));
    EXPECT_FALSE(IsWeaponUsableByKind(&weapon, kGameTypeAI, 1, 0));
    EXPECT_FALSE(IsWeaponUsableByKind(&weapon, kGameTypeAI, 0, 1));
    EXPECT_TRUE(IsWeaponUsableByKind(&weapon, kGameTypeDeathMatch, 0, 0));
    // Without a weapon the answer is yes, the opposite of IsWeaponAllowedInMode above.
    EXPECT_TRUE(IsWeaponUsableByKind(nullptr, kGameTypeAI, 1, 0));
}

TEST(SampleWeapons, AreEnoughToPlay) {
    TableServer server(PackedTables(), "sample-weapons-test");
    ASSERT_TRUE(LoadWeaponButeTable());
    std::set<int> classes, places;
    // Numbers below the count may be empty, hence the test for null in the loop.
    for (int id = 1; id < GetWeaponButeCount(); ++id) {
        const WeaponBute* const weapon = GetWeaponBute(id);
        if (!weapon) continue;
        classes.insert(weapon->WeaponClass);
        places.insert(weapon->TargetSlot);
    }
    EXPECT_EQ(classes, (std::set{0, 1, 2, 3, 4, 5, 6, 7, 9, 10}));
    EXPECT_EQ(places, (std::set{0, 1, 2, 3, 4, 5, 6, 7}));
    EXPECT_EQ(server.errors, "");
}

}  // namespace
