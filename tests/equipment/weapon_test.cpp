/*
 * Checks the table of weapon instances and the life of an instance in it: creation, ammunition,
 * linked parts, dropping, pickup, release and reuse. A handle names a place in the table, and a
 * released instance stays there to be handed out again for the same weapon id. Many tests
 * therefore keep a reference past the release and compare addresses or handles to see whether
 * reuse took place. What creation allows and how long a drop lies depend on the room's game type,
 * so StartFight comes first.
 */
#include "equipment/weapon.h"

#include "data/host_tables.h"
#include "data/item_abilities.h"
#include "data/weapon_bute.h"
#include "host/host_tables.h"
#include "protocol/pickups.h"
#include "protocol/weapon.h"
#include "shell/map_kinds.h"
#include "tests/support/armoury.h"
#include "tests/support/sample_tables.h"

namespace {

// The ids are the positions of the rows below, and the link numbers in those rows are the same
// ids: 5 is kMain, 6 kSecond, 7 kCharged, 8 kDay and 9 kNight. A row put in between would shift
// them all. kWeaponCount is the first id without a row.
enum : std::uint16_t { kRifle, kHeavy, kShotgun, kKnife, kBomb, kMain, kSecond, kCharged, kDay, kNight, kWeaponCount };

/// Has one item, which adds 5 rounds to a magazine and 15 beside it.
struct ItemOwner : CCharacter {
    int GetItemEffectValue(int effect, int) override { return effect == kAbilityClassRounds ? 1 : 0; }
    // He counts as the owner of whatever weapon he is asked about, so the item's rounds apply to
    // each weapon he holds.
    bool OwnsWeaponItem(const CWeapon&) override { return true; }
};

struct WeaponInstances : Armoury {
    WeaponInstances()
        : Armoury({"(WeaponClass 3) (AmmoPerMagazine 30) (MaxAmmo 90)",
                   "(WeaponClass 5) (AmmoPerMagazine 30) (MaxAmmo 90) (ShotMinusAmmo 2)",
                   "(WeaponClass 1) (AmmoPerMagazine 8) (MaxAmmo 32) (ReloadSingleAmmo 1)",
                   "(WeaponClass 7) (TargetSlot 2) (MaxAmmo 90)", "(WeaponClass 9) (TargetSlot 6)",
                   "(AmmoPerMagazine 30) (MaxAmmo 60) (LinkWeaponIndex 6 5 -1 -1 0)",
                   "(AmmoPerMagazine 10) (MaxAmmo 60) (LinkWeaponIndex 5 5 -1 -1 0) (WhenFullChargingLinkWeapon 7)",
                   "(AmmoPerMagazine 1) (LinkWeaponIndex -1 5 -1 -1 0)", "(LinkWeaponModeCheck1 1 9)",
                   "(LinkWeaponModeCheck1 1 8)"}) {}

    // Creation leaves the reserve empty, so both counts are filled here. The handle isn't checked,
    // so use this only where creation is allowed; tests of refusals call CreateWeapon themselves.
    CWeapon& Make(std::uint16_t weaponId, std::uint8_t owner = 0) {
        CWeapon& weapon = *GetWeapon(CreateWeapon(weaponId, owner));
        weapon.SetClipAmmo(weapon.GetMaxClip());
        weapon.SetReserveAmmo(weapon.GetMaxReserveAmmo());
        return weapon;
    }
    // GetWeapon still finds an instance after its release, and so can't tell whether it is in use;
    // GetHeldWeapon can.
    static bool IsInUse(const CWeapon& weapon) { return GetHeldWeapon(weapon.m_nHandle) != nullptr; }
};

TEST_F(WeaponInstances, LoseAndRegainRounds) {
    StartFight(kGameTypeTeamMatch);
    CWeapon& heavy = Make(kHeavy);
    EXPECT_FALSE(heavy.SetClipAmmo(31));
    EXPECT_TRUE(heavy.SetClipAmmo(3));
    EXPECT_TRUE(heavy.ConsumeShot());
    EXPECT_FALSE(heavy.ConsumeShot()) << "a shot takes two";
    EXPECT_EQ(heavy.m_nClip, 1);
    // One round is left and two are asked for. The call reports failure but still uses up the one,
    // unlike ConsumeShot above, which leaves it.
    EXPECT_FALSE(heavy.ConsumeAmmo(2));
    EXPECT_EQ(heavy.m_nClip, 0);

    heavy.SetReserveAmmo(20);
    // CancelReload goes back to these two counts, so they must be noted before Reload moves the
    // rounds.
    heavy.m_nReloadClip = heavy.m_nClip, heavy.m_nReloadReserve = heavy.m_nReserve;
    heavy.Reload();
    EXPECT_EQ(heavy.m_nClip, 20);
    EXPECT_EQ(heavy.m_nReserve, 0);
    heavy.CancelReload();
    // The second call has nothing left to undo. The counts stay at 0 and 20 instead of being
    // changed twice.
    heavy.CancelReload();
    EXPECT_EQ(heavy.m_nClip, 0);
    EXPECT_EQ(heavy.m_nReserve, 20);
    heavy.m_nReloadClip = heavy.m_nClip, heavy.m_nReloadReserve = heavy.m_nReserve;
    heavy.Reload();
    // The clip holds 20 after the reload and the reserve is now 15. Going back to the noted 0 and
    // 20 would lose 15 rounds, so the cancel must do nothing.
    heavy.SetReserveAmmo(15);
    heavy.CancelReload();
    EXPECT_EQ(heavy.m_nClip + heavy.m_nReserve, 35) << "new rounds end the reload";
    // One place is free in the magazine of 30, but a shot of this weapon takes two rounds.
    heavy.SetClipAmmo(29);
    heavy.Reload();
    EXPECT_EQ(heavy.m_nClip, 29) << "no room for a whole shot";

    CWeapon& shotgun = Make(kShotgun);
    shotgun.SetClipAmmo(0);
    shotgun.Reload();
    EXPECT_EQ(shotgun.m_nClip, 1) << "one by one";
}

TEST_F(WeaponInstances, HoldWhatTheMatchAllows) {
    StartFight(kGameTypeWave);
    CWeapon& main = Make(kMain);
    main.SetAmmoRate(0.5f, nullptr, true);
    EXPECT_EQ(main.m_nClip, 45);
    // The main magazine grows by half, from 30 to 45. The linked one gets the same 15 on top of
    // its 10, not half of its own, which would make 15 in all.
    EXPECT_EQ(main.GetLinkWeapon()->GetMaxClip(), 25) << "as many more as the main weapon";

    GetRoomInfo()->nGameType = kGameTypeAI2;
    GetRoomInfo()->fAIAmmoRate = 3;
    // The room's rate turns 90 into 270 for the rifle. The knife below has the same MaxAmmo of 90
    // and keeps it.
    EXPECT_EQ(Make(kRifle).m_nReserve, 270);
    EXPECT_EQ(Make(kKnife).m_nReserve, 90);
}

TEST_F(WeaponInstances, KeepNothingOfTheirLastOwner) {
    StartFight(kGameTypeWave);
    CWeapon& weapon = Make(kRifle, 3);
    weapon.SetAmmoRate(0.5f, nullptr, true);
    weapon.m_nDropper = 3;
    weapon.Drop({}, {}, true, false);
    ReleaseWeapon(weapon.m_nHandle);
    // The same handle means that the reference now shows the new owner's instance. Without this
    // the checks below would say nothing about what reuse clears.
    ASSERT_EQ(CreateWeapon(kRifle, 4), weapon.m_nHandle);
    EXPECT_EQ(weapon.m_nReserve, 0);
    EXPECT_EQ(weapon.GetMaxClip(), 30);
    EXPECT_EQ(weapon.m_nDropper, kNoPlayer);
}

TEST_F(WeaponInstances, AreHandedOutAgain) {
    StartFight(kGameTypeTeamMatch);
    const std::uint16_t first = CreateWeapon(kRifle, 0), second = CreateWeapon(kRifle, 0);
    EXPECT_NE(first, second);
    ReleaseWeapon(second);
    ReleaseWeapon(first);
    // A free instance is reused only for its own weapon id, so the heavy weapon gets another
    // handle although two are free.
    EXPECT_NE(CreateWeapon(kHeavy, 0), first);
    EXPECT_EQ(CreateWeapon(kRifle, 3), first);
    EXPECT_EQ(GetWeaponHolderSlot(first), 3);

    const std::uint16_t monsters = CreateWeapon(kShotgun, kNoPlayer, false, true, false);
    ReleaseWeapon(monsters);
    EXPECT_NE(CreateWeapon(kShotgun, 0), monsters) << "nobody would see it";

    for (const std::uint16_t unknown : {std::uint16_t{kWeaponCount}, std::uint16_t{3072}, kNoWeapon})
        EXPECT_EQ(CreateWeapon(unknown, 0), kNoWeapon);
    // Handles count from 0, so the size of the table is the first handle that names nothing.
    EXPECT_EQ(GetWeapon(static_cast<std::uint16_t>(GetWeaponTableSize())), nullptr);
}

TEST_F(WeaponInstances, RunOutWhenTheTableIsFull) {
    StartFight(kGameTypeTeamMatch);
    // It fills the table with weapons that stay in use. The table is full at kMaxWeaponHandle + 1
    // entries, since the highest handle is itself valid.
    const auto make = [] { return CreateWeapon(kRifle, 0, false, true, false, -1, false); };
    while (GetWeaponTableSize() <= kMaxWeaponHandle) ASSERT_NE(make(), kNoWeapon);
    EXPECT_EQ(make(), kNoWeapon);
    // A full table refuses new entries but still hands out a released one, here the very last.
    ReleaseWeapon(kMaxWeaponHandle);
    EXPECT_EQ(make(), kMaxWeaponHandle);
}

TEST_F(WeaponInstances, WithSeveralFunctionsAreAGroup) {
    StartFight(kGameTypeTeamMatch);
    CWeapon& main = Make(kMain);
    CWeapon& second = *main.GetLinkWeapon();
    CWeapon& charged = *second.GetChargeLinkWeapon();
    EXPECT_EQ(second.m_nWeaponId, kSecond);
    EXPECT_EQ(charged.m_nWeaponId, kCharged);
    EXPECT_EQ(second.GetLinkWeapon(), &main) << "the chain ends where it began";
    // Each of the three lists the other two and not itself, and each finds the same main weapon,
    // whichever part is asked.
    for (CWeapon* const part : {&main, &second, &charged}) {
        EXPECT_EQ(part->GetMainWeapon(), &main);
        EXPECT_EQ(part->m_LinkedHandles.size(), 2u);
        EXPECT_EQ(part->IsLinkedSubWeapon(), part != &main);
    }

    second.m_nClip = 4, second.m_nReserve = 7;
    main.RememberLinkedAmmo(second);
    EXPECT_EQ(charged.TakeOverLinkedAmmo(main, &Add(0, 0)).m_nClip, 30);

    // Releasing one part frees the whole group. The next main weapon gets the same three instances
    // back, so the table doesn't grow.
    ReleaseWeaponWithLinked(charged.m_nHandle);
    const int size = GetWeaponTableSize();
    EXPECT_EQ(&Make(kMain), &main);
    EXPECT_EQ(main.GetLinkWeapon(), &second);
    EXPECT_EQ(GetWeaponTableSize(), size);
}

TEST_F(WeaponInstances, GoWithTheirStandInUntilThatIsInUse) {
    StartFight(kGameTypeAI);
    CCharacter& owner = Add(0, 0);
    CWeapon& day = Give(owner, kDay, 0);
    CWeapon* const night = day.GetModeLinkedWeapon();
    ASSERT_TRUE(night);
    EXPECT_EQ(night->m_nWeaponId, kNight);
    EXPECT_FALSE(night->GetModeLinkedWeapon()) << "two that name each other have an end";

    ReleaseWeaponWithLinked(day.m_nHandle);
    const int size = GetWeaponTableSize();
    EXPECT_EQ(&Give(owner, kDay, 0), &day);
    EXPECT_EQ(GetWeaponTableSize(), size) << "both were free again";

    owner.SetWeaponSlotItem(kTargetSlotPrimary, night->m_nHandle);
    ReleaseWeaponWithLinked(day.m_nHandle);
    EXPECT_EQ(owner.GetWeaponSlotItem(kTargetSlotPrimary), night->m_nHandle);
    Make(kDay, 1);
    EXPECT_NE(day.GetModeLinkedWeapon(), night) << "somebody has it in his hand";

    CWeapon& lost = *day.GetModeLinkedWeapon();
    ReleaseWeaponWithLinked(lost.m_nHandle);
    ASSERT_EQ(&Make(kNight, 1), &lost);
    ReleaseWeaponWithLinked(day.m_nHandle);
    EXPECT_TRUE(GetHeldWeapon(lost.m_nHandle)) << "it is a weapon of its own now";
}

TEST_F(WeaponInstances, BelongToTheirOwnerUntilHisLastPlaceLetsGo) {
    StartFight(kGameTypeTeamMatch);
    Add(0, 0), Add(1, 0);
    CWeapon& rifle = Make(kRifle);
    WeaponInHand hand;
    {
        // Both places hold the rifle and end with this block. The hand took it before that, so it
        // is never without a place.
        const WeaponPlace slot(rifle.m_nHandle), bag = slot;
        hand = &rifle;
    }
    EXPECT_TRUE(hand == &rifle && IsInUse(rifle));
    hand = &Make(kShotgun);
    EXPECT_FALSE(IsInUse(rifle));

    CWeapon& main = Make(kMain);
    WeaponPlace slot(main.m_nHandle);
    // The place moves from one part to another of the same group. Letting go of the old handle
    // must not release the group it still holds.
    slot = main.m_nLinkHandle;
    EXPECT_TRUE(IsInUse(main)) << "they are one weapon";
    main.Drop({}, {}, true, false);
    // A dropped weapon reads as none, although the place is still set. The handle it remembers
    // must not count against the next owner when the place is cleared below.
    EXPECT_EQ(slot, kNoWeapon);
    EXPECT_TRUE(slot.IsSet());
    main.OnPickedUp(1, {});
    const WeaponPlace finder(main.m_nHandle);
    slot = kNoWeapon;
    EXPECT_TRUE(IsInUse(main)) << "it is somebody else's";
    ReleaseWeaponsOf(1);
    EXPECT_EQ(finder, kNoWeapon);
}

TEST_F(WeaponInstances, AreForbiddenToGhosts) {
    StartFight(kGameTypeGhostMatch);
    Add(0, 0), Add(1, 1);
    // Slot 0 is refused the rifle and slot 1 isn't. The knife and the bomb are allowed to both,
    // and a rifle made with the fourth argument true gets past the ban. The map kind set below
    // lifts it altogether.
    EXPECT_EQ(CreateWeapon(kRifle, 0), kNoWeapon);
    EXPECT_NE(CreateWeapon(kRifle, 0, false, true), kNoWeapon);
    EXPECT_NE(CreateWeapon(kKnife, 0), kNoWeapon);
    EXPECT_NE(CreateWeapon(kBomb, 0), kNoWeapon);
    EXPECT_NE(CreateWeapon(kRifle, 1), kNoWeapon);
    GetRoomInfo()->nMapKind = kMapKindRocketAndKnife;
    EXPECT_NE(CreateWeapon(kRifle, 0), kNoWeapon);
}

TEST_F(WeaponInstances, LieOnTheGroundForAsLongAsTheMatchWants) {
    StartFight(kGameTypeTeamMatch);
    const HCLIENT client = engine.AddClient();
    CCharacter& owner = Add(0, 0);
    // The updates count calls of TickDropLifetime up to the one that returns true; -1 stands for a
    // weapon that still lies there after 1000.
    const struct {
        int gameType, updates;
    } cases[] = {{kGameTypeTeamMatch, -1}, {kGameTypeDeathMatch, 20}, {kGameTypeAI, 360}, {kGameTypeCaptainMatch, -1}};
    for (const auto& [gameType, updates] : cases) {
        GetRoomInfo()->nGameType = gameType;
        CWeapon weapon;
        weapon.SetWeaponId(kRifle);
        weapon.m_nDropper = 0;
        weapon.Drop({}, {}, true, false);
        // Starting at 1 makes the count the number of the call that ended the loop, not the number
        // of calls before it.
        int count = 1;
        while (count <= 1000 && !weapon.TickDropLifetime()) ++count;
        EXPECT_EQ(count > 1000 ? -1 : count, updates) << gameType;
        // The end is reported once, so a caller that keeps ticking won't remove the weapon twice.
        EXPECT_FALSE(weapon.TickDropLifetime());
    }

    GetRoomInfo()->nGameType = kGameTypeTeamMatch;
    CWeapon& rifle = Give(owner, kRifle, 0);
    rifle.m_anLoadout[0] = 0x0000000504030201;
    ForgetMessages();
    rifle.Drop({1, 2, 3}, {}, true, true);
    const auto drop = HeardOnce<GAMEPROTO_SC_DROPWEAPON>(client, MSG_SC_DROPWEAPON);
    EXPECT_EQ(drop.m_hObject, rifle.m_hWorldObject);
    EXPECT_EQ(drop.m_vPosition, (LTVector{1, 2, 3}));
    // The message carries the lowest four bytes of the loadout in its first part, so the 05 isn't
    // in it.
    EXPECT_EQ(drop.m_nParts[0], 0x04030201u);

    ReleaseAllDroppedWeapons();
    // Clients learn that a weapon is gone through the pickup message, with kNoPlayer as the one
    // who took it.
    const auto gone = HeardOnce<GAMEPROTO_SC_PICKUPWEAPON>(client, MSG_SC_PICKUPWEAPON);
    EXPECT_EQ(gone.m_nPlayer, kNoPlayer);
    EXPECT_FALSE(rifle.m_bDropped);
    EXPECT_EQ(owner.GetWeaponSlotItem(kTargetSlotPrimary), kNoWeapon);
    EXPECT_EQ(CreateWeapon(kRifle, 1), rifle.m_nHandle);
}

TEST_F(WeaponInstances, AreTakenBackAtTheStartOfARound) {
    StartFight(kGameTypeTeamMatch);
    CWeapon &kept = Make(kRifle), &givenUp = Make(kRifle), &bomb = Make(kBomb);
    kept.m_nGhostState = 2, kept.m_fGhostGauge = 200;
    // The mark takes the weapon out of use at once, even before ReleaseMarkedWeapons is called.
    MarkWeaponDropped(givenUp.m_nHandle);
    EXPECT_TRUE(IsInUse(kept));
    EXPECT_FALSE(IsInUse(givenUp));
    bomb.Drop({7, 0, 0}, {}, true, false);
    LTVector place;
    EXPECT_TRUE(FindDroppedBombPosition(&place));
    EXPECT_EQ(place, (LTVector{7, 0, 0}));

    ReleaseMarkedWeapons();
    ReleaseBombWeapons();
    ResetWeaponRoundCounters();
    EXPECT_TRUE(IsInUse(kept));
    EXPECT_FALSE(IsInUse(givenUp));
    EXPECT_FALSE(IsInUse(bomb));
    EXPECT_FALSE(FindDroppedBombPosition());
    EXPECT_EQ(kept.m_nGhostState, 0);
    EXPECT_EQ(kept.m_fGhostGauge, 0);
    ClearWeaponTable();
    EXPECT_EQ(GetWeaponTableSize(), 0);
}

TEST_F(WeaponInstances, DontFillTheTableWhoeverDropsThem) {
    StartFight(kGameTypeTeamMatch);
    for (int i = 0; i < 6000; ++i) {
        CWeapon* const weapon = GetWeapon(CreateWeapon(kRifle, kNoPlayer));
        // An instance that still carries the dropped state here would have been handed out while
        // it lay on the ground.
        ASSERT_TRUE(weapon && !weapon->m_bDropped) << i;
        weapon->Drop({}, {}, true, false);
    }
    // 6000 weapons are dropped and none is picked up, so the limit holds only if earlier drops are
    // reused.
    EXPECT_LT(GetWeaponTableSize(), 5000);
}

TEST_F(WeaponInstances, KeepTheRoundsOfTheirOwnersItemsForHim) {
    StartFight(kGameTypeTeamMatch);
    engine.SetTable(kItemAbilityTable, MakeTable("061_item_abilities.txt", "6 1 1 -1 0 0 1 5 0 0\n"));
    auto& owner = Add<ItemOwner>(0, 0);
    Add(1, 0), Add(2, 0);
    CWeapon& rifle = Give(owner, kRifle, 0);
    // The base reserve has to include the owner's item before the weapon is filled: 90 + 15 = 105
    // beside a magazine of 30 + 5 = 35.
    rifle.m_nBaseReserve = static_cast<std::int16_t>(owner.GetWeaponAmmoCapacity(GetUserInfoSlot(0), rifle));
    rifle.SetClipAmmo(rifle.GetMaxClip());
    rifle.SetReserveAmmo(rifle.GetMaxReserveAmmo());
    const auto expect = [&](int clip, int reserve, const char* why) {
        EXPECT_EQ(rifle.m_nClip, clip) << why;
        EXPECT_EQ(rifle.m_nReserve, reserve) << why;
    };
    expect(35, 105, "his");
    rifle.Drop({}, {}, true, false);
    rifle.OnPickedUp(1, {});
    // The 5 and 15 extra rounds are put aside for the first owner at the drop. They must survive
    // two other holders and come back only when slot 0 picks the rifle up.
    expect(30, 90, "another one's");
    rifle.Drop({}, {}, true, false);
    rifle.OnPickedUp(2, {});
    expect(30, 90, "a third one's");
    rifle.Drop({}, {}, true, false);
    rifle.OnPickedUp(0, {});
    expect(35, 105, "his again");
}

}  // namespace
