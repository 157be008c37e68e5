/*
 * Checks how a character gets, holds, fires, loads, drops and lends weapons. A slot holds a handle
 * into the table of weapons, while m_pWeapon points to the one in hand, so most tests compare both
 * after a step. Borrowing and hanging on a rope put a weapon aside in m_nStowedWeapon and have to
 * bring it back, whichever came first. Rules that depend on the match are tried by changing the
 * room's settings between calls. Two smaller parts cover a table of stock and the timed items of a
 * match.
 */
#include "character/purchase.h"
#include "data/host_tables.h"
#include "data/item_abilities.h"
#include "data/match_item_bute.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "host/host_tables.h"
#include "protocol/object_messages.h"
#include "protocol/player.h"
#include "protocol/throwing.h"
#include "rules/ai_levels.h"
#include "shell/math.h"
#include "tests/support/fighters.h"
#include "tests/support/sample_tables.h"

#include <numbers>

namespace {

// Of the sample.
constexpr std::uint16_t kRifle = 1;  // 30 rounds, 90 beside them
constexpr std::uint16_t kOtherRifle = 2;
constexpr std::uint16_t kPistol = 8;  // 12 and 36
constexpr std::uint16_t kKnife = 10;
constexpr std::uint16_t kGrenade = 12;

/// Owns what it carries, and has one item ability.
struct ItemOwner : CCharacter {
    // Answers 1 for the one ability under test and 0 for others, so no items have to be set up for
    // the user.
    int GetItemEffectValue(int effect, int) override { return effect == m_nAbility ? 1 : 0; }
    bool OwnsWeaponItem(const CWeapon&) override { return true; }
    int m_nAbility = 0;
};

/// Lends weapons, and hears how much ammunition comes back.
struct Lender : BaseClass {
    std::uint32_t ObjectMessageFn(HOBJECT, MessageReader message) override {
        // The kind of message comes first in 32 bits, then the ammunition in 16. Other messages
        // are let pass, and -1 means that nothing has come back yet.
        if (message.ReadBits(32) == kObjectMessageRelease) m_nAmmo = static_cast<int>(message.ReadBits(16));
        return 0;
    }
    int m_nAmmo = -1;
};

struct FightingWeapons : FightFixture {
    void SetUp() override {
        StartFight(kGameTypeTeamMatch);
        client = engine.AddClient();
        fighter = &Add(0, 0);
    }

    // Lays the weapon in the slot without buying or giving it, so no money is paid and nothing
    // falls. To fire it, a test still has to call SetCurrentWeapon.
    CWeapon& Put(int slot, std::uint16_t weaponId) {
        const std::uint16_t handle = CreateWeapon(weaponId, fighter->tCharacterIndex);
        fighter->SetWeaponSlotItem(slot, handle);
        return *GetWeapon(handle);
    }
    // An empty slot gives kNoWeapon, the same value that stands for a missing handle.
    std::uint16_t IdInSlot(int slot) const {
        const CWeapon* const weapon = GetWeapon(fighter->GetWeaponSlotItem(slot));
        return weapon ? weapon->m_nWeaponId : kNoWeapon;
    }

    HCLIENT client;
    CCharacter* fighter = nullptr;
};

TEST_F(FightingWeapons, LieInTheSetInUse) {
    const std::uint16_t rifle = Put(6, kRifle).m_nHandle, pistol = CreateWeapon(kPistol, 0);
    // There is no slot 8: setting it fails and reading it gives kNoWeapon, as a negative slot
    // does.
    EXPECT_FALSE(fighter->SetWeaponSlotItem(8, pistol));
    EXPECT_EQ(fighter->GetWeaponSlotItem(8), kNoWeapon);
    EXPECT_EQ(fighter->GetWeaponSlotItem(-1), kNoWeapon);
    fighter->m_anSpareWeapon[0] = pistol;
    // An exchange, so the rifle must turn up among the spare ones and not get lost.
    fighter->SwapSpareWithSlot6();
    EXPECT_EQ(fighter->GetWeaponSlotItem(kTargetSlotBomb), pistol);
    EXPECT_EQ(fighter->m_anSpareWeapon[0], rifle);
    // Another set has its own slots. The removal below looks through the set in use and must leave
    // the pistol alone that lies in the first one.
    fighter->m_nWeaponSlotSet = 1;
    EXPECT_EQ(fighter->GetWeaponSlotItem(kTargetSlotBomb), kNoWeapon);
    fighter->RemoveWeaponFromSlots(pistol);
    fighter->m_nWeaponSlotSet = 0;
    EXPECT_EQ(fighter->GetWeaponSlotItem(kTargetSlotBomb), pistol);
}

TEST_F(FightingWeapons, AreShownInTheHandOfEverybody) {
    CWeapon& rifle = Put(0, kRifle);
    Put(2, kKnife);
    ForgetMessages();

    EXPECT_TRUE(fighter->SetCurrentWeapon(kTargetSlotPrimary, {}));
    const auto notice = HeardOnce<GAMEPROTO_SC_SETCURWEAPON>(client, MSG_SC_SETCURWEAPON);
    EXPECT_EQ(notice.m_hPlayer, fighter->m_hObject);
    EXPECT_EQ(notice.m_hWeapon, rifle.m_hWorldObject);
    EXPECT_EQ(notice.m_nWeaponId, kRifle);
    EXPECT_EQ(fighter->m_pWeapon, &rifle);

    ForgetMessages();
    EXPECT_FALSE(fighter->SetCurrentWeapon(8, {}));
    EXPECT_TRUE(Heard(client, MSG_SC_CHECK_FIRSTSLOT_WEAPON).empty());
    // False doesn't mean that the hand stayed as it was: the knife is taken, but silently, without
    // telling the clients.
    EXPECT_FALSE(fighter->SetCurrentWeapon(kTargetSlotMelee, {.m_bSilent = true}));
    EXPECT_EQ(fighter->m_pWeapon, GetWeapon(fighter->GetWeaponSlotItem(kTargetSlotMelee)));
    // Choosing an empty slot empties the hand, and the slot before it is remembered all the same.
    EXPECT_FALSE(fighter->SetCurrentWeapon(kTargetSlotSecondary, {.m_bHideOld = true})) << "nothing is there";
    EXPECT_EQ(fighter->m_pWeapon, nullptr);
    EXPECT_EQ(fighter->m_nPrevWeaponSlot, kTargetSlotMelee);
    EXPECT_TRUE(Heard(client, MSG_SC_SETCURWEAPON).empty());
    // One for the silent change and one for the empty slot. The slot that doesn't exist sent none.
    EXPECT_EQ(Heard(client, MSG_SC_CHECK_FIRSTSLOT_WEAPON).size(), 2u);
}

TEST_F(FightingWeapons, ThrowGrenadesForwardsAndUp) {
    g_pServer->SetPosition(fighter->m_hObject, {1000, 0, 0});
    EXPECT_FALSE(fighter->OnMsgFire("Shoot")) << "nothing in hand";
    CWeapon& grenade = Put(3, kGrenade);
    // One grenade has to be in the clip, as an empty clip makes the throw fail at the end of this
    // test.
    grenade.SetClipAmmo(1);
    fighter->SetCurrentWeapon(kTargetSlotThrowable1, {});
    EXPECT_TRUE(fighter->OnMsgFire("Shoot"));

    const auto thrown = HeardOnce<GAMEPROTO_SC_THROWGRENADE>(client, MSG_SC_THROWGRENADE);
    // The throw starts beside and above the character: 22 to the side of its 1000, 100 up and 50
    // ahead.
    EXPECT_LT(VectorDistance(thrown.m_vPosition, {1022, 100, 50}), 0.01f);
    // A sixteenth of pi is 11.25 degrees. Of the speed of 2300 about 449 goes up and 2256 ahead.
    const float angle = std::numbers::pi_v<float> / 16;
    EXPECT_LT(VectorDistance(thrown.m_vVelocity, {0, 2300 * std::sin(angle), 2300 * std::cos(angle)}), 0.1f);

    grenade.SetClipAmmo(0);
    EXPECT_FALSE(fighter->OnMsgFire("Shoot"));
}

TEST_F(FightingWeapons, CostMoneyOnlyWhenTheyCanBeBought) {
    // StartFight began a team match. The rules look at the room at the moment of the call, so the
    // type can be changed afterwards.
    GetRoomInfo()->nGameType = kGameTypeMoneyMatch;
    fighter->m_nGameMoney = 5000;
    Put(0, kRifle);
    EXPECT_FALSE(fighter->BuyWeapon(kKnife, 0)) << "knives aren't sold";
    EXPECT_EQ(fighter->m_nGameMoney, 5000);

    ASSERT_TRUE(fighter->BuyWeapon(kOtherRifle, 0));
    EXPECT_EQ(fighter->m_nGameMoney, 5000 - GetWeaponBute(kOtherRifle)->WeaponPrice);
    ASSERT_EQ(IdInSlot(kTargetSlotPrimary), kOtherRifle);
    EXPECT_EQ(fighter->m_pWeapon->m_nClip, fighter->m_pWeapon->GetMaxClip());
    // Bought weapons come with a full clip and nothing beside it, unlike those from GiveWeapon.
    EXPECT_EQ(fighter->m_pWeapon->m_nReserve, 0);
    EXPECT_FALSE(fighter->BuyWeapon(kRifle, 0)) << "too dear";
}

TEST_F(FightingWeapons, AreLoadedForMoney) {
    GetRoomInfo()->nGameType = kGameTypeMoneyMatch;
    CWeapon& rifle = Put(0, kRifle);
    const int price = GetWeaponBute(kRifle)->AmmoPrice;
    // One magazine adds 30 rounds beside the rifle, up to 90: 10 becomes 40, and 80 becomes 90 at
    // the same price. When 90 are there already, it fills the clip. Filling up from 10/10 lacks 80
    // beside and 20 in the clip, which takes four magazines, because a started one is paid in
    // full. With money for three nothing is bought at all.
    const struct {
        int clip, reserve, money;
        bool full;
        int answer, clipThen, reserveThen, magazinesPaid;
    } cases[] = {
        {10, 10, 10, false, kBought, 10, 40, 1},       {10, 80, 10, false, kBought, 10, 90, 1},
        {10, 90, 10, false, kBought, 30, 90, 1},       {30, 90, 10, true, kNothingToBuy, 30, 90, 0},
        {10, 10, 10, true, kBought, 30, 90, 4},        {30, 10, 3, true, kBought, 30, 90, 3},
        {10, 10, 3, true, kTooLittleMoney, 10, 10, 0},
    };
    for (const auto& expected : cases) {
        rifle.SetClipAmmo(expected.clip);
        rifle.SetReserveAmmo(expected.reserve);
        // Money is counted in magazines here, so the cases hold whatever the table asks for one.
        fighter->m_nGameMoney = static_cast<std::uint16_t>(expected.money * price);
        const std::string what = std::to_string(expected.clip) + "/" + std::to_string(expected.reserve);
        EXPECT_EQ(fighter->BuyAmmo(0, expected.full), expected.answer) << what;
        EXPECT_EQ(rifle.m_nClip, expected.clipThen) << what;
        EXPECT_EQ(rifle.m_nReserve, expected.reserveThen) << what;
        EXPECT_EQ(fighter->m_nGameMoney, (expected.money - expected.magazinesPaid) * price) << what;
    }
    Put(1, kKnife);
    EXPECT_EQ(fighter->BuyAmmo(1, true), kNoAmmoForSale) << "no magazine";
    // The slot is empty, which gives the same answer as a weapon without a magazine.
    EXPECT_EQ(fighter->BuyAmmo(2, true), kNoAmmoForSale);
}

TEST_F(FightingWeapons, TakeThePlaceOfOthers) {
    const CWeapon& old = Put(0, kRifle);
    g_pServer->SetPosition(fighter->m_hObject, {10, 20, 30});
    EXPECT_TRUE(fighter->GiveWeapon(kOtherRifle));
    // The dropped weapon stays in the table of weapons, so the reference is still good after the
    // exchange.
    EXPECT_TRUE(old.m_bDropped);
    EXPECT_EQ(old.m_vDropPosition, (LTVector{10, 20, 30}));
    ASSERT_EQ(IdInSlot(kTargetSlotPrimary), kOtherRifle);
    EXPECT_EQ(fighter->m_pWeapon->m_nClip, 30);
    EXPECT_EQ(fighter->m_pWeapon->m_nReserve, 90);
    EXPECT_EQ(fighter->m_nLastPrimaryId, kOtherRifle);

    GetRoomInfo()->nGameType = kGameTypeAI;
    EXPECT_FALSE(fighter->GiveWeapon(kRifle)) << "one is enough against monsters";
    EXPECT_EQ(IdInSlot(kTargetSlotPrimary), kOtherRifle);
    // Giving no weapon counts as done, even where a real one was just refused.
    EXPECT_TRUE(fighter->GiveWeapon(kNoWeapon));
}

struct OwnWeapons : FightFixture {};

TEST_F(OwnWeapons, HoldMoreRounds) {
    StartFight(kGameTypeTeamMatch);
    engine.SetTable(kItemAbilityTable, MakeTable("061_item_abilities.txt", "6 1 1 -1 0 0 1 5.9 0 0\n"));
    auto& owner = Add<ItemOwner>(1, 0);
    const UserInfo* const user = GetUserInfoSlot(1);
    const WeaponBute empty;
    // Made without CreateWeapon, so the record has to be set by hand. The second one gets an empty
    // record, which has no magazine size to divide by.
    CWeapon rifle, without;
    rifle.m_nWeaponId = kRifle;
    rifle.m_pRecord = GetWeaponBute(kRifle);
    without.m_pRecord = &empty;
    EXPECT_EQ(owner.GetWeaponMaxAmmo(user, &rifle), 90);
    owner.m_nAbility = kAbilityClassRounds;
    // The table's 5.9 is cut to 5 whole rounds.
    EXPECT_EQ(owner.GetItemAmmoBonus(user, rifle, false), 5);
    // 90 rounds beside the rifle are three magazines of 30, with 5 more for each. That makes 90 +
    // 15 = 105 below.
    EXPECT_EQ(owner.GetItemAmmoBonus(user, rifle, true), 15) << "for each of three magazines";
    EXPECT_EQ(owner.GetItemAmmoBonus(user, without, true), 5) << "a weapon without magazines";
    EXPECT_EQ(owner.GetWeaponMaxAmmo(user, &rifle), 105);
    rifle.m_anOwnerClassValue = {0, 10};
    // The ten per cent come on top of the bonus: 105 and 10.5 make 115.5, cut to 115. Ten per cent
    // of the bare 90 would give 114.
    EXPECT_EQ(owner.GetWeaponMaxAmmo(user, &rifle), 115) << "and ten per cent";
    rifle.m_nLentRounds = 200;
    // A lent weapon brings its own rounds, and items add nothing to them.
    EXPECT_EQ(owner.GetItemAmmoBonus(user, rifle, false), 0);
}

TEST_F(FightingWeapons, FallAndLeaveTheHandToTheNextOne) {
    const CWeapon& rifle = Put(0, kRifle);
    const CWeapon& pistol = Put(1, kPistol);
    fighter->SetCurrentWeapon(kTargetSlotPrimary, {});

    fighter->m_bOnRappel = true;
    // While the character hangs on a rope, nothing can be dropped.
    EXPECT_FALSE(fighter->DropWeapon(kTargetSlotPrimary));
    fighter->m_bOnRappel = false;
    // True doesn't mean that something fell. The rifle stays in hand.
    EXPECT_TRUE(fighter->DropWeapon(kTargetSlotMelee));
    EXPECT_EQ(fighter->m_nCurrentWeaponSlot, kTargetSlotPrimary) << "knives stay";

    EXPECT_TRUE(fighter->DropWeapon(kTargetSlotPrimary));
    EXPECT_TRUE(rifle.m_bDropped);
    EXPECT_EQ(rifle.m_nDropper, fighter->tCharacterIndex);
    EXPECT_EQ(fighter->m_pWeapon, &pistol);
    EXPECT_TRUE(fighter->DropWeapon(kTargetSlotSecondary));
    // With neither rifle nor pistol left, the search ends at the melee slot. The slot number is
    // set though nothing lies there, so m_pWeapon has to be checked for null.
    EXPECT_EQ(fighter->m_nCurrentWeaponSlot, kTargetSlotMelee) << "though it is empty";
    EXPECT_EQ(fighter->m_pWeapon, nullptr);
}

TEST_F(FightingWeapons, FallAtDeathWhereTheMatchWantsIt) {
    // The rifle falls in all cases. The pistol's fate depends on the type and the mode together:
    // in a death match it falls with mode 2 unless it breaks, in kGameTypeOneWay with mode 1, and
    // in kGameTypeBigHead with mode 2 even if it breaks.
    const struct {
        int gameType, dropMode;
        bool breaks, pistolFalls;
    } cases[] = {
        {kGameTypeTeamMatch, 2, false, false},  {kGameTypeDeathMatch, 2, true, false},
        {kGameTypeDeathMatch, 1, false, false}, {kGameTypeOneWay, 1, false, true},
        {kGameTypeOneWay, 2, false, false},     {kGameTypeBigHead, 2, true, true},
        {kGameTypeBigHead, 1, false, false},    {kGameTypeDeathMatch, 2, false, true},
    };
    for (const auto& expected : cases) {
        // The record is shared by all pistols, so it is set again for each case, before the pistol
        // is made.
        const_cast<WeaponBute*>(GetWeaponBute(kPistol))->IsDroppedWhenDie = !expected.breaks;
        GetRoomInfo()->nGameType = expected.gameType;
        GetRoomInfo()->nDropMode = expected.dropMode;
        const CWeapon& rifle = Put(0, kRifle);
        const CWeapon& pistol = Put(1, kPistol);
        fighter->DropPrimaryWeapon();
        EXPECT_TRUE(rifle.m_bDropped) << expected.gameType;
        EXPECT_EQ(pistol.m_bDropped, expected.pistolFalls) << expected.gameType;
        EXPECT_EQ(IdInSlot(kTargetSlotPrimary), kNoWeapon);
        // The slot is emptied even where the pistol doesn't fall, so nothing is carried into the
        // next life.
        EXPECT_EQ(IdInSlot(kTargetSlotSecondary), kNoWeapon);
    }
}

TEST_F(FightingWeapons, OfSpecialCharactersLeaveAnotherOneBehind) {
    GetRoomInfo()->bVVIP = true;
    WeaponBute record;
    // Put behind the first places, so that the check has to look through the flags and not just at
    // the first.
    record.VVIPBuffFlag[3] = kAbilityEnergySteal;
    record.VVIPWeaponDropIndex = kRifle;
    const struct {
        std::int16_t clip, bonus;
        int clipThen, reserveThen;
    } cases[] = {{25, 5, 20, 40}, {35, 0, 30, 45}};
    // With 25 rounds, 5 of them a bonus, the bonus is lost and 20 stay. With 35 and no bonus the
    // rifle's clip takes 30, and the other 5 go to the reserve, which grows from 40 to 45.
    for (const auto& expected : cases) {
        CWeapon special;
        special.m_pRecord = &record;
        special.m_nClip = expected.clip;
        special.m_nBonusClip = expected.bonus;
        special.m_nReserve = 40;
        fighter->VVIPReplaceDropWeapon(special);
        // The method doesn't return what it leaves behind, but a new weapon is added at the end of
        // the table. The special one above is a local and not in the table.
        const CWeapon* const left = GetWeapon(static_cast<std::uint16_t>(GetWeaponTableSize() - 1));
        ASSERT_TRUE(left && left->m_bDropped);
        EXPECT_EQ(left->m_nWeaponId, kRifle);
        EXPECT_EQ(left->m_nClip, expected.clipThen);
        EXPECT_EQ(left->m_nReserve, expected.reserveThen);
    }
    EXPECT_TRUE(fighter->HasVVIPBuff(&record));
    GetRoomInfo()->nGameType = kGameTypeAI;
    EXPECT_FALSE(fighter->HasVVIPBuff(&record));
}

TEST_F(FightingWeapons, AreLentWithWhatWasLeftOfTheirAmmunition) {
    auto& lender = Create<Lender>("BaseClass");
    const CWeapon& offered = *GetWeapon(CreateWeapon(kOtherRifle, kNoPlayer));
    Put(0, kRifle);
    Put(2, kKnife);
    Put(3, kGrenade);
    fighter->SetCurrentWeapon(kTargetSlotThrowable1, {});

    fighter->TakeSpecialWeapon(lender.m_hObject, offered);
    ASSERT_EQ(IdInSlot(kTargetSlotPrimary), kOtherRifle);
    // All the rounds lie in the clip. Neither reloading nor filling may cut them to the magazine's
    // 30, or the loan would shrink in use.
    EXPECT_EQ(fighter->m_pWeapon->m_nClip, 90);
    fighter->m_pWeapon->Reload();
    fighter->m_pWeapon->FillClip();
    EXPECT_EQ(fighter->m_pWeapon->m_nClip, 90) << "in a magazine for 30";
    EXPECT_FALSE(fighter->DropWeapon(kTargetSlotPrimary));
    // Leaves 50, which the lender hears of and which the next loan starts with.
    fighter->m_pWeapon->m_nClip -= 40;

    fighter->ReturnSpecialWeapon();
    EXPECT_EQ(IdInSlot(kTargetSlotPrimary), kRifle);
    EXPECT_EQ(fighter->m_nCurrentWeaponSlot, kTargetSlotMelee) << "the grenade is gone";
    EXPECT_EQ(lender.m_nAmmo, 50);
    EXPECT_EQ(fighter->m_nStowedWeapon, kNoWeapon);
    // Put back to -1, so that a second return without a loan would show if it sent anything.
    lender.m_nAmmo = -1;
    fighter->ReturnSpecialWeapon();
    EXPECT_EQ(lender.m_nAmmo, -1);

    fighter->TakeSpecialWeapon(lender.m_hObject, offered);
    // The lender only noted the number and the offered weapon is the same, yet the loan goes on
    // from the 50 rounds that were left.
    EXPECT_EQ(fighter->m_pWeapon->m_nClip, 50);
    fighter->m_pWeapon->m_nClip = 0;
    GetRoomInfo()->nAILevel = kBossLevel;
    fighter->ReturnSpecialWeapon();
    EXPECT_EQ(lender.m_nAmmo, 90) << "this level refills them";

    fighter->TakeSpecialWeapon(lender.m_hObject, offered);
    // Becomes a hero in the middle of a loan. The return that follows must not put the stowed
    // rifle over the new pistol.
    fighter->BecomeHero(100, 1, kPistol);
    fighter->ReturnSpecialWeapon();
    EXPECT_EQ(IdInSlot(kTargetSlotPrimary), kPistol) << "a hero keeps what he gets";
}

TEST_F(FightingWeapons, AreGivenBackBeforeABoxGivesAnother) {
    auto& lender = Create<Lender>("BaseClass");
    Put(0, kRifle);
    fighter->TakeSpecialWeapon(lender.m_hObject, *GetWeapon(CreateWeapon(kOtherRifle, kNoPlayer)));
    // The loan ends first, which is why all 90 rounds come back untouched. If it went on, the
    // later return would replace the given rifle with the stowed one.
    EXPECT_TRUE(fighter->GiveWeapon(kRifle));
    EXPECT_EQ(lender.m_nAmmo, 90);
    const CWeapon* const given = fighter->m_pWeapon;
    fighter->ReturnSpecialWeapon();
    EXPECT_EQ(GetWeapon(fighter->GetWeaponSlotItem(kTargetSlotPrimary)), given);
}

TEST_F(FightingWeapons, WaitWhileTheirOwnerHangsOnARope) {
    Put(0, kRifle);
    const std::uint16_t knife = Put(2, kKnife).m_nHandle;
    fighter->SetCurrentWeapon(kTargetSlotPrimary, {});
    fighter->OnRappelInteractiveReq(4, 2.5f, false);
    EXPECT_TRUE(fighter->m_bOnRappel);
    // On the rope something else takes the place of the knife, which is kept aside until the end.
    EXPECT_NE(fighter->GetWeaponSlotItem(kTargetSlotMelee), knife);
    fighter->EndRappel(4);
    EXPECT_FALSE(fighter->m_bOnRappel);
    // The handle is compared and not the id, so it has to be the same knife and not a new one of
    // its kind.
    EXPECT_EQ(fighter->GetWeaponSlotItem(kTargetSlotMelee), knife);
    EXPECT_EQ(fighter->m_nStowedWeapon, kNoWeapon) << "a death would take it away";
    EXPECT_EQ(fighter->m_nCurrentWeaponSlot, kTargetSlotPrimary);

    fighter->OnRappelInteractiveReq(4, 2.5f, false);
    EXPECT_EQ(IdInSlot(kTargetSlotMelee), 686);
    // Another weapon is laid in the slot during the climb. The end of the rope must then leave it
    // there and not bring the old knife back over it.
    const std::uint16_t ofOtherBag = Put(2, kKnife).m_nHandle;
    fighter->EndRappel(4);
    EXPECT_EQ(fighter->GetWeaponSlotItem(kTargetSlotMelee), ofOtherBag);
}

TEST_F(FightingWeapons, ComeBackWhenARopeFollowsALentWeaponAndTheOtherWayRound) {
    const CWeapon& offered = *GetWeapon(CreateWeapon(kOtherRifle, kNoPlayer));
    const std::uint16_t rifle = Put(0, kRifle).m_nHandle, knife = Put(2, kKnife).m_nHandle;
    fighter->SetCurrentWeapon(kTargetSlotPrimary, {});
    // Climbing takes the melee slot and borrowing the primary one, and both put a weapon aside. If
    // the second overwrote what the first had kept, a weapon would be lost.
    const auto climb = [&] { fighter->OnRappelInteractiveReq(4, 2.5f, false); };
    // Without a lender, so there is nobody to hear of the ammunition that comes back.
    const auto borrow = [&] { fighter->TakeSpecialWeapon({}, offered); };
    for (const std::vector<std::function<void()>>& steps :
         std::vector<std::vector<std::function<void()>>>{{borrow, climb}, {climb, borrow}, {borrow, borrow}}) {
        for (const auto& step : steps) step();
        // Both endings are called after each pair of steps, so after two loans the first of them
        // ends a rope that was never there, and must do no harm.
        fighter->EndRappel(4);
        fighter->ReturnSpecialWeapon();
        EXPECT_EQ(fighter->GetWeaponSlotItem(kTargetSlotPrimary), rifle);
        EXPECT_EQ(fighter->GetWeaponSlotItem(kTargetSlotMelee), knife);
    }
}

TEST(StockTable, KeepsFiveWeapons) {
    StockTable stock;
    // Five entries fit. The sixth is dropped without a sign, and its id then gives 0 like an
    // unknown one.
    for (std::uint16_t id = 1; id <= 6; ++id) stock.AddEntry(id, id * 10, id);
    // The id is there already, so the first counts of 10 and 1 stay.
    stock.AddEntry(1, 99, 99);
    EXPECT_EQ(stock.GetCountA(1), 10);
    EXPECT_EQ(stock.GetCountB(5), 5);
    EXPECT_EQ(stock.GetCountA(6), 0);
    stock.SetCountA(5, 7);
    stock.SetCountA(6, 7);
    EXPECT_EQ(stock.GetCountA(5), 7);
    // Brings back the counts given to AddEntry, here 5 * 10, and not 0.
    stock.ResetCounts();
    EXPECT_EQ(stock.GetCountA(5), 50);
    EXPECT_EQ(stock.GetCountA(6), 0);
}

struct MatchItems : FightFixture {};

TEST_F(MatchItems, AreKeptOnceEach) {
    StartFight(kGameTypeTeamMatch);
    const MatchItemBute* const attack = GetMatchItemBute(6);
    ASSERT_TRUE(attack);
    CCharacter& fighter = Add(0, 0);
    // Five different ids in six uses, of which three are kept as timed items. The second 4 must
    // not add another entry, and the order is that of first use.
    for (const int item : {4, 6, 9, 4, 2, 10}) fighter.UseMatchItem(item);
    ASSERT_EQ(fighter.m_vecTimeItems.size(), 3u);
    EXPECT_EQ(fighter.m_vecTimeItems[0].m_nItem, 4u);
    EXPECT_TRUE(fighter.m_bDamageTenth && fighter.m_bRoundFactorActive);
    // The factor comes from the record of item 6, not from a fixed number.
    EXPECT_EQ(fighter.m_fRoundFactor, attack->ItemValue);

    fighter.Respawn(false, 0, -1);  // for the next round
    EXPECT_TRUE(fighter.m_vecTimeItems.empty());
    // The flags have to go together with the list, or their effect would outlast the items.
    EXPECT_FALSE(fighter.m_bDamageTenth || fighter.m_bRoundFactorActive);
}

}  // namespace
