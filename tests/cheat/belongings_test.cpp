/*
 * Tests what a player may carry, reach and use: bag changes, knife range, weapons on limited maps,
 * sold items, sprays and flashes. Each test activates an option, puts the player or the data
 * tables into a state, and reads the refusal, the offence count or the report flag that the check
 * leaves. Some tests write through const_cast into tables that other tests share, so those entries
 * are put back at the end. Limits are tried on both sides, and not-a-number is tried where a claim
 * is a float.
 */
#include "data/host_tables.h"
#include "data/item_bute.h"
#include "data/map_bute.h"
#include "data/map_rule_types.h"
#include "protocol/cheat.h"
#include "protocol/damage.h"
#include "shell/shell_state.h"
#include "tests/cheat/cheat_fixture.h"

#include <limits>

namespace {

constexpr float kNotANumber = std::numeric_limits<float>::quiet_NaN();

struct Belongings : CheatFixture {
    void SetUp() override {
        StartFight(kGameTypeTeamMatch);
        g_pRoundMgr->m_bGameEnded = false;
        player = &AddPlayer(0, 0);
        engine.SetMilliseconds(100000);
    }
    void Wait(std::uint32_t milliseconds) { engine.SetMilliseconds(g_pServer->Milliseconds() + milliseconds); }

    Fighter* player = nullptr;
};

}  // namespace

TEST_F(Belongings, BagsAreChangedBeforeTheFirstShot) {
    auto& option = Activate<CFullbag>();
    option.m_bCheckFire = option.m_bCheckDropWeapon = option.m_bKickUser = true;
    option.m_nSkipCountFire = 2;
    const auto isRefused = [&] {
        // With kicking on, a refusal may leave this flag set. Clearing it lets every call judge
        // afresh.
        player->m_bHackReported = false;
        return HackFullbag::CheckBag(player);
    };
    const auto shoot = [&](int shots) {
        for (int i = 0; i < shots; ++i) HackFullbag::CountFire(player, false, false);
    };
    HackFullbag::Reset(player);
    HackFullbag::CountFire(player, true, false);
    shoot(3);
    // The skip of 2 still lets three plain shots after the reset go by, and the fourth is held
    // against him.
    EXPECT_FALSE(isRefused()) << "not yet acknowledged, so forgiven";
    shoot(1);
    EXPECT_TRUE(isRefused());
    // Exempting the match type lifts the refusal although the shots remain counted. The list is
    // emptied again so the rest of the test is judged.
    option.m_SkipMatchTypes = {kGameTypeTeamMatch};
    EXPECT_FALSE(isRefused());
    option.m_SkipMatchTypes = {};

    HackFullbag::Reset(player);
    // Withdraws the forgiveness: no shot is still fine, but the first one now counts, where three
    // were free before.
    HackFullbag::SetFireSkip(player, false);
    EXPECT_FALSE(isRefused());
    shoot(1);
    EXPECT_TRUE(isRefused());
    HackFullbag::Reset(player);
    HackFullbag::CountFire(player, false, true);
    EXPECT_TRUE(isRefused()) << "a grenade is never forgiven";
    HackFullbag::Reset(player);
    // A dropped weapon is enough without any shot. The mark stays set below, so it is the nano
    // state alone that lifts the refusal.
    HackFullbag::MarkDropped(player);
    EXPECT_TRUE(isRefused());
    player->m_bNano = true;
    EXPECT_FALSE(isRefused());
}

TEST_F(Belongings, BagsAreChangedAtTheRespawnPoint) {
    auto& option = Activate<CFullbag>();
    option.m_bCheckDist = true;
    option.m_fDistTolerance = 100;
    player->m_vRespawnPos = {};
    int expected = 0;
    for (const float x : {2600.0f, 2601.0f}) {
        g_pServer->SetPosition(player->m_hObject, {x, 0, 0});
        HackFullbag::CheckBag(player);
        // The tolerance of 100 is part of a limit of 2600 from the respawn point, which itself
        // still passes. The increment takes effect after the comparison, so the rows expect 0 and
        // then 1.
        EXPECT_EQ(player->m_FullbagInfo.m_nOffences, expected++);
    }
}

TEST_F(Belongings, KnivesReachAsFarAsTheyAre) {
    auto& option = Activate<CKnifeHack>();
    option.m_fDistTolerance = 0.5f;
    WeaponBute& knife = Change(kKnife);
    knife.KnifeNormalRange = {100, 200, 0};
    knife.KnifeBigshotRange = {150, 0, 0};
    // The squared distances are 200² + 50² = 42500 and, with one unit of height, 42501, so the
    // limit has to lie between the two. A target that isn't a number must offend and not slip
    // through a comparison.
    const struct {
        LTVector target;
        int offences;
    } cases[] = {{{200, 50, 0}, 0}, {{200, 50, 1}, 1}, {{kNotANumber, 0, 0}, 1}};
    for (const auto& [target, offences] : cases) {
        player->m_KnifeHackInfo.m_nOffences = 0;
        HackKnife::Check(player, {}, kKnife, target, true);
        EXPECT_EQ(player->m_KnifeHackInfo.m_nOffences, offences) << target.z;
    }
    // Both targets are far out of reach, but a rifle isn't judged by knife range, nor is a call
    // whose last argument is false. The count stays at the 1 of the last row.
    HackKnife::Check(player, {}, kRifle, {900, 0, 0}, true);
    HackKnife::Check(player, {}, kKnife, {900, 0, 0}, false);
    EXPECT_EQ(player->m_KnifeHackInfo.m_nOffences, 1);

    option.m_nPositionGap = 400;
    EXPECT_TRUE(HackKnife::IsWithinPositionGap(400));
    EXPECT_FALSE(HackKnife::IsWithinPositionGap(401));
    // Holds only if the distance is asked to be within the gap; asking whether it exceeds the gap
    // and negating the answer would accept this value.
    EXPECT_FALSE(HackKnife::IsWithinPositionGap(kNotANumber));
    // With a count of 0 the first twist is still tolerated, and the second exceeds it and gets the
    // player reported.
    option.m_nTwistNeckDetectCount = 0;
    HackKnife::CountTwistNeck(player);
    EXPECT_FALSE(player->m_bHackReported);
    HackKnife::CountTwistNeck(player);
    EXPECT_TRUE(player->m_bHackReported);
}

TEST_F(Belongings, LimitedMapsHaveLimitedWeapons) {
    Activate<CFullbag>();
    GetRoomInfo()->nGameType = kGameTypeLimitedWeapons;
    const std::uint16_t handle = CreateWeapon(kRifle, 0);
    g_pSShell->m_nMapIndex = kGameTypeLimitedWeapons;
    auto& map = const_cast<MapBute&>(*GetMapBute(kGameTypeLimitedWeapons));
    // Serves as a row of its own below and as the value to put back, so it has to be read before
    // the loop overwrites it.
    const std::int32_t knivesOnly = map.MapRuleType;
    WeaponBute& weapon = Change(kRifle);
    // Rule 0 refuses slots 3 and 6. Without guns slot 1 is refused and slot 2 allowed; without
    // primaries slot 0 is refused and slot 1 allowed. The sniper and shotgun rules want both the
    // class, 4 or 1, and slot 0, so even a shotgun in slot 1 is refused.
    const struct {
        int map, slot, weaponClass, offences;
    } cases[] = {{0, 0, 2, 0},
                 {0, 2, 2, 0},
                 {0, 3, 2, 1},
                 {0, 6, 2, 1},
                 {0, 7, 2, 0},
                 {knivesOnly, 0, 4, 1},
                 {kMapRuleNoGuns, 1, 2, 1},
                 {kMapRuleNoGuns, 2, 2, 0},
                 {kMapRuleNoPrimary, 0, 2, 1},
                 {kMapRuleNoPrimary, 1, 2, 0},
                 {kMapRuleSnipers, 0, 4, 0},
                 {kMapRuleSnipers, 0, 2, 1},
                 {kMapRuleSnipers, 1, 2, 1},
                 {kMapRuleSnipers, 5, 2, 1},
                 {kMapRuleShotguns, 0, 1, 0},
                 {kMapRuleShotguns, 0, 4, 1},
                 {kMapRuleShotguns, 1, 1, 1}};
    for (const auto& [mapRuleType, slot, weaponClass, offences] : cases) {
        map.MapRuleType = mapRuleType;
        // The handle made above refers to this table entry, so one weapon can play every slot and
        // class without being created anew.
        weapon.TargetSlot = slot;
        weapon.WeaponClass = static_cast<std::uint8_t>(weaponClass);
        player->m_FullbagInfo.m_nOffences = 0;
        HackFullbag::CheckPickUp(player, handle);
        EXPECT_EQ(player->m_FullbagInfo.m_nOffences, offences) << mapRuleType << ' ' << slot << ' ' << weaponClass;
    }
    // The map's entry outlives this test, and a leftover rule would change which weapons later
    // tests may pick up.
    map.MapRuleType = knivesOnly;
}

TEST_F(Belongings, OnlyOwnersUseWhatIsSold) {
    auto& option = Activate<CItemAbuseOption>();
    // Pairs an id with the item that has to be owned for it: weapon 500 needs item 7001. Weapon
    // 501 isn't listed and is free to all; of the two nano ids, 3 passes without the item and 4
    // doesn't.
    option.m_CashWeapon = {{500, 7001}};
    option.m_NanoCharactor = {{3, 7001}, {4, 7001}};
    const struct {
        ItemClaim claim;
        int id;
        bool isRefused;
    } cases[] = {{ItemClaim::Weapon, 500, true},
                 {ItemClaim::Weapon, 501, false},
                 {ItemClaim::Nano, 3, false},
                 {ItemClaim::Nano, 4, true}};
    for (const auto& [claim, id, isRefused] : cases)
        EXPECT_EQ(HackItemAbuse::Check(player, claim, id), isRefused) << id;
    // The item sits deep in the list, so a search that stops early would miss it. The count of 2
    // comes from the two refused rows; claims that pass add nothing.
    GetUserInfoSlot(0)->tItem[29].nId = 7001;
    EXPECT_FALSE(HackItemAbuse::Check(player, ItemClaim::Weapon, 500));
    EXPECT_EQ(player->m_ItemAbuseInfo.m_nOffences, 2);

    GetRoomInfo()->nGameType = kGameTypeNano3;
    option.m_nHeroWeaponIndex = kRifle;
    EXPECT_TRUE(HackItemAbuse::DetectHeroWeapon(player, kRifle));
    EXPECT_FALSE(HackItemAbuse::DetectHeroWeapon(player, kShotgun));
    // The same rifle was refused a moment ago, so being the hero is what makes it allowed.
    player->m_bHero = true;
    EXPECT_FALSE(HackItemAbuse::DetectHeroWeapon(player, kRifle));
}

TEST_F(Belongings, SpraysNeedTheirItem) {
    Activate<CItemAbuseOption>();
    auto& owned = GetUserInfoSlot(0)->anCheckItem;
    owned.fill(kNoItem);
    constexpr std::uint16_t kFirstAid = 140;
    auto* const item = const_cast<ItemBute*>(GetItemBute(kFirstAid));
    // Copied before the first change, because the item belongs to the shared table and is restored
    // whole at the end.
    const ItemBute original = *item;
    item->Func4Number = kUsePictureSpray;
    item->Func5Number = 7;
    // The item already has the right function and number, but the player doesn't own it yet, so
    // ownership alone decides here.
    EXPECT_TRUE(HackItemAbuse::CheckSpray(player, 0, 7));
    owned[3] = kFirstAid;
    EXPECT_FALSE(HackItemAbuse::CheckSpray(player, 0, 7));
    EXPECT_TRUE(HackItemAbuse::CheckSpray(player, 0, 8));
    // A text spray isn't covered by a picture item. Once the item is one for text it passes with
    // number 0 although its own is 7, so the number counts only for pictures.
    EXPECT_TRUE(HackItemAbuse::CheckSpray(player, 1, 0));
    item->Func4Number = kUseTextSpray;
    EXPECT_FALSE(HackItemAbuse::CheckSpray(player, 1, 0));
    *item = original;
}

TEST_F(Belongings, FlashesEndAndBlind) {
    Activate<CFlashBangHackOption>();
    // A reference, so each expectation reads the present count.
    const int& offences = player->m_FlashBangHackInfo.m_nOffences;
    HackFlashBang::OnFlashBangCheck(player, {.m_bEnded = false});
    // A flash that never reports its end offends after exactly 10000 ms. One reported as ended is
    // forgotten, even after 20 s.
    Wait(9999);
    HackFlashBang::Update(player);
    EXPECT_EQ(offences, 0);
    Wait(1);
    HackFlashBang::Update(player);
    EXPECT_EQ(offences, 1);
    HackFlashBang::Reset(player);
    HackFlashBang::OnFlashBangCheck(player, {.m_bEnded = false});
    HackFlashBang::OnFlashBangCheck(player, {.m_bEnded = true});
    Wait(20000);
    HackFlashBang::Update(player);
    EXPECT_EQ(offences, 0);

    Activate<CGachaCharacterOption>().m_nFlashBangGap = 10;
    Change(kRifle).MagicOptionFlag = 1;
    // The row's flag matches the rifle's, which gives that weapon a flash reduction of 40 percent.
    // The lambda is called on the spot to fill the table before it is handed over.
    engine.SetTable(kMagicOptionTable, [] {
        HostTable table({"flags", "flash_reduction"});
        table.AddRow({1, 40.0f});
        return table;
    }());
    // The claimed opacity may stray 0.1 from the expected one to either side. Without a reduction
    // 1 is expected, so 0.95 passes and 0.89 doesn't; the rifle expects 0.6, so 0.65 passes and
    // 0.75 is too much. Weapon values that fit no id count as no reduction, and they have to be
    // sorted out before the conversion, since turning such a float into an integer is undefined.
    const struct {
        float opacity, weapon;
        int offences;
    } cases[] = {{0.95f, 65535, 0}, {0.89f, 65535, 1}, {0.65f, kRifle, 0},  {0.75f, kRifle, 1},
                 {1, -1, 0},        {1, 1e20f, 0},     {1, kNotANumber, 0}, {kNotANumber, 65535, 1}};
    for (const auto& [opacity, weapon, offences] : cases) {
        player->m_GachaInfo.m_nOffences = 0;
        HackGacha::Check(player, {.m_nKind = 2, .m_fFirst = opacity, .m_fSecond = weapon});
        EXPECT_EQ(player->m_GachaInfo.m_nOffences, offences) << opacity << ", " << weapon;
    }
}
