// Weapons that take the place of a player's own for a while.

#include "data/host_tables.h"
#include "player/player_obj.h"
#include "protocol/nano.h"
#include "protocol/weapon.h"
#include "rules/ai_levels.h"
#include "shell/shell_state.h"
#include "tests/player/life_fixture.h"

#include <functional>

namespace {

// The values are places in the fixture's weapon list, whose entry 0 is empty. Entries 6 to 10 are
// the five kinds of skill weapon, beginning at kSkillWeapon; a new entry in between would shift
// them.
enum : std::uint16_t { kRifle = 1, kPistol, kKnife, kCannon, kChain, kSkillWeapon };

struct SwappedWeapons : LifeFixture {
    SwappedWeapons()
        : LifeFixture({"", "(TargetSlot 0) (AmmoPerMagazine 30) (MaxAmmo 90)",
                       "(TargetSlot 1) (AmmoPerMagazine 7) (MaxAmmo 21)", "(TargetSlot 2)",
                       "(TargetSlot 0) (AmmoPerMagazine 5) (MaxAmmo 5)", "(TargetSlot 2)", "(TargetSlot 0)",
                       "(TargetSlot 0)", "(TargetSlot 0)", "(TargetSlot 0)", "(TargetSlot 0)"}) {}

    void SetUp() override {
        StartFight(kGameTypeAI);
        GetRoomInfo()->fAIAmmoRate = 1;
        GetRoomInfo()->nAILevel = kBossLevel;
        // The row for map 1 names weapon 6, which is kSkillWeapon, as the boss's skill weapon. The
        // map index set below has to match this row.
        engine.SetTable(kAILevelTable,
                        host::ParseHostTable("map:i stage:i level:i boss_skill_weapon:i\n1 0 31 6\n", "27"));
        g_pSShell->m_nMapIndex = 1;
        player = &Arm(8);
    }
    // The bag and the weapons in the slots agree, so a test can tell a weapon that was kept (same
    // handle) from one made anew out of the bag (same id). Arming somebody else moves the rifle
    // pointer to his weapon.
    CPlayerObj& Arm(std::uint8_t slot) {
        CPlayerObj& owner = AddPlayer(slot, 0);
        owner.m_nBag = 0;
        GetUserInfoSlot(slot)->tBag[0].anWeapon = {kRifle, kPistol, kKnife, kNoWeapon, kNoWeapon, kNoWeapon};
        rifle = &Give(owner, kRifle, kTargetSlotPrimary);
        Give(owner, kPistol, kTargetSlotSecondary);
        Give(owner, kKnife, kTargetSlotMelee);
        // The qualified name calls the base class's version directly, without going through the
        // player's own.
        owner.CCharacter::SetCurrentWeapon(kTargetSlotPrimary, {});
        return owner;
    }

    void StartLevelWeapon() {
        player->m_LevelWeapon.m_nWeaponId = kCannon;
        player->StartLevelWeaponSwap();
    }
    // The slot is what the client claims, so a test can also ask in another player's name.
    bool AskForSkillWeapon(std::uint8_t slot = 8) {
        return Request(*player, &CPlayerObj::OnJumaChangeWeaponReq,
                       GAMEPROTO_CS_JUMA_CHANGEWEAPON{.m_nPlayer = slot, .m_nSkill = kWeaponSkill});
    }
    // Goes through the handle, so a slot whose weapon has been released reads as kNoWeapon, just
    // like an empty one.
    std::uint16_t GetIdInSlot(int slot) const {
        const CWeapon* const weapon = GetHeldWeapon(player->GetWeaponSlotItem(slot));
        return weapon ? weapon->m_nWeaponId : kNoWeapon;
    }

    CPlayerObj* player = nullptr;
    CWeapon* rifle = nullptr;  // of the last one who was armed
};

}  // namespace

TEST_F(SwappedWeapons, LeaveThePlayerHisOwn) {
    struct Case {
        const char* m_sName;
        std::function<void()> m_Start;
        std::function<void()> m_End;
        // The default is the 12 rounds that the loop loads before each swap: most swaps hand the
        // rifle back as it was. The end of a level weapon refills it to its magazine of 30.
        int m_nClip = 12;  // of the own weapon afterwards
    };
    const Case cases[] = {
        {"level", [&] { StartLevelWeapon(); }, [&] { player->SendChangeOriginalWeapon(); }, 30},
        {"special", [&] { player->StartSpecialWeaponSwap(kCannon, false); }, [&] { player->SendChangeRealWeapon(); }},
        {"mode", [&] { EXPECT_TRUE(player->ChangeToModeWeaponA(kChain)); },
         [&] { EXPECT_TRUE(player->ChangeToModeWeaponB()); }},
        {"grab", [&] { EXPECT_TRUE(player->ChangeToModeWeaponA(kChain)); },
         [&] {
             // This ends a special weapon although none is running. It must leave the mode
             // weapon's record alone, or ChangeToModeWeaponB would have nothing to give back.
             player->SendChangeRealWeapon();
             EXPECT_TRUE(player->ChangeToModeWeaponB());
         }},
        {"skill",
         [&] {
             // The skill weapon is handed out only while the boost is active.
             player->m_Boost.m_bActive = true;
             EXPECT_TRUE(AskForSkillWeapon());
             EXPECT_TRUE(player->m_bBossSkillWeapon);
         },
         [&] { player->JumaChangeWeapon(); }},
    };
    for (const Case& swap : cases) {
        SCOPED_TRACE(swap.m_sName);
        int size = 0;
        for (int i = 0; i < 12; ++i) {
            ForgetMessages();
            rifle->SetClipAmmo(12);
            swap.m_Start();
            // The handle is noted while the weapon is still in hand, because after the end it is
            // the one means of asking whether the weapon was released.
            const std::uint16_t swapped = player->m_pWeapon->m_nHandle;
            EXPECT_NE(player->m_pWeapon, rifle);
            // The chain goes into the melee slot and the others into the primary one, hence the
            // question for the current slot. It is also why the knife is checked after each end.
            EXPECT_EQ(player->GetWeaponSlotItem(player->GetCurrentWeaponSlot()), swapped);
            EXPECT_EQ(CountHeard(*player, MSG_SC_SETCURWEAPON), 1u);
            swap.m_End();
            EXPECT_EQ(player->m_pWeapon, rifle);
            EXPECT_EQ(player->GetWeaponSlotItem(kTargetSlotPrimary), rifle->m_nHandle);
            EXPECT_EQ(GetIdInSlot(kTargetSlotMelee), kKnife);
            EXPECT_EQ(rifle->m_nClip, swap.m_nClip);
            EXPECT_FALSE(GetHeldWeapon(swapped));
            // The first round may enlarge the table. After it, one of the five skill kinds has
            // been seen, so at most four more can still need a place; a leak in each round would
            // exceed that.
            if (i == 0) size = GetWeaponTableSize();
        }
        EXPECT_LE(GetWeaponTableSize(), size + 4) << "weapons don't pile up (the skill has five kinds)";
    }
}

// Putting on a bag ends a level weapon, but only if the request is granted. A refused one, while
// he is carried or for bag -1, has to leave the cannon in its slot.
TEST_F(SwappedWeapons, EndOnlyWithABagThatHeGets) {
    const auto wear = [&](std::int8_t bag) {
        Request(*player, &CPlayerObj::OnMsgWearSackReq, GAMEPROTO_CS_WEAR_SACK_REQ{.m_nBag = bag});
        return GetIdInSlot(0);
    };
    StartLevelWeapon();
    player->m_bCarriedByGrab = true;
    EXPECT_EQ(wear(0), kCannon);
    player->m_bCarriedByGrab = false;
    EXPECT_EQ(wear(-1), kCannon) << "there is no such bag";
    EXPECT_EQ(wear(0), kRifle);
}

TEST_F(SwappedWeapons, LeaveAMountedGunInTheHand) {
    // The mounted gun has no owner and is in the hand without being in a slot. A special weapon's
    // end therefore has to restore the hand from a record, as the slot would give the rifle.
    player->TakeMountedWeapon({}, *GetWeapon(CreateWeapon(kCannon, kNoPlayer)), 5);
    const CWeapon* const mounted = player->m_pWeapon;
    player->StartSpecialWeaponSwap(kChain, false);
    EXPECT_NE(player->m_pWeapon, mounted);
    player->SendChangeRealWeapon();
    EXPECT_EQ(player->m_pWeapon, mounted);
    player->ReturnSpecialWeapon();
    EXPECT_EQ(player->m_pWeapon, GetHeldWeapon(player->GetWeaponSlotItem(player->GetCurrentWeaponSlot())));
    EXPECT_EQ(GetIdInSlot(kTargetSlotPrimary), kRifle);
    EXPECT_EQ(GetIdInSlot(kTargetSlotMelee), kKnife);
}

// Two swaps may overlap and end in either order. Whichever ends first must not disturb the other,
// and the last end has to bring back the player's own rifle by handle, not a copy.
TEST_F(SwappedWeapons, ComeOverEachOther) {
    const std::uint16_t own = rifle->m_nHandle;
    StartLevelWeapon();
    const std::uint16_t level = player->GetWeaponSlotItem(kTargetSlotPrimary);
    player->StartSpecialWeaponSwap(kCannon, false);
    player->SendChangeRealWeapon();
    EXPECT_EQ(player->GetWeaponSlotItem(kTargetSlotPrimary), level);
    player->SendChangeOriginalWeapon();
    EXPECT_EQ(player->GetWeaponSlotItem(kTargetSlotPrimary), own);

    // Now the level weapon ends while the special one lies over it. The special weapon stays, and
    // its end must skip the level weapon, which is gone by then, and return to the rifle.
    StartLevelWeapon();
    player->StartSpecialWeaponSwap(kCannon, false);
    const std::uint16_t special = player->GetWeaponSlotItem(kTargetSlotPrimary);
    player->SendChangeOriginalWeapon();
    EXPECT_EQ(player->GetWeaponSlotItem(kTargetSlotPrimary), special) << "the one below ends first";
    player->SendChangeRealWeapon();
    EXPECT_EQ(player->GetWeaponSlotItem(kTargetSlotPrimary), own);

    // A level weapon doesn't lie over a skill weapon but replaces it: the skill weapon is released
    // at once, and one end is enough to get back to the rifle.
    player->m_Boost.m_bActive = true;
    EXPECT_TRUE(AskForSkillWeapon());
    const std::uint16_t skillWeapon = player->GetWeaponSlotItem(kTargetSlotPrimary);
    StartLevelWeapon();
    EXPECT_FALSE(GetHeldWeapon(skillWeapon));
    const std::uint16_t lastLevel = player->GetWeaponSlotItem(kTargetSlotPrimary);
    EXPECT_TRUE(AskForSkillWeapon());
    EXPECT_EQ(player->GetWeaponSlotItem(kTargetSlotPrimary), lastLevel)
        << "not in the last level, with its weapon in hand";
    player->SendChangeOriginalWeapon();
    EXPECT_EQ(player->GetWeaponSlotItem(kTargetSlotPrimary), own);
}

// With the rifle released there is no handle to return to, so a new weapon is made from what the
// bag lists for that slot.
TEST_F(SwappedWeapons, AreReplacedByTheBagsWhenTheOwnOneIsLost) {
    StartLevelWeapon();
    ReleaseWeapon(rifle->m_nHandle);
    player->SendChangeOriginalWeapon();
    EXPECT_EQ(GetIdInSlot(kTargetSlotPrimary), kRifle);

    StartLevelWeapon();
    // An empty record is different from a lost weapon: the slot stays empty, although the bag
    // lists a rifle, and the knife comes to hand.
    player->m_anRealWeapon[kTargetSlotPrimary] = kNoWeapon;  // he had none
    player->SendChangeOriginalWeapon();
    EXPECT_EQ(GetIdInSlot(kTargetSlotPrimary), kNoWeapon);
    EXPECT_EQ(player->m_pWeapon->m_nWeaponId, kKnife);
}

// Handles are used again after a release, so the player's old handle now names a weapon of slot 9.
// The end of his swap has to check the owner before it releases anything.
TEST_F(SwappedWeapons, OfOthersStayWhereTheyAre) {
    StartLevelWeapon();
    const std::uint16_t lost = player->GetWeaponSlotItem(kTargetSlotPrimary);
    ReleaseWeapon(lost);  // he has died
    CPlayerObj& other = Arm(9);
    const std::uint16_t reused = CreateWeapon(kCannon, 9);
    // Without the same handle the rest would pass without testing anything, so this stops the
    // test.
    ASSERT_EQ(reused, lost);
    other.SetWeaponSlotItem(kTargetSlotPrimary, reused);
    player->SendChangeOriginalWeapon();
    EXPECT_TRUE(GetHeldWeapon(reused));
    EXPECT_EQ(other.GetWeaponSlotItem(kTargetSlotPrimary), reused);
}

// A lent weapon keeps the slot and the hand while a level weapon starts and ends beneath it. The
// stowed handle must still be the rifle's afterwards, or giving the lent one back would restore
// the wrong weapon.
TEST_F(SwappedWeapons, WaitBehindALentOne) {
    const CWeapon& offered = *GetWeapon(CreateWeapon(kCannon, kNoPlayer));
    player->TakeSpecialWeapon({}, offered);
    const std::uint16_t lent = player->GetWeaponSlotItem(kTargetSlotPrimary);
    StartLevelWeapon();
    EXPECT_EQ(player->GetWeaponSlotItem(kTargetSlotPrimary), lent);
    player->SendChangeOriginalWeapon();
    EXPECT_EQ(player->GetWeaponSlotItem(kTargetSlotPrimary), lent);
    EXPECT_EQ(player->m_nStowedWeapon, rifle->m_nHandle);
    EXPECT_EQ(player->m_pWeapon->m_nHandle, lent);
}

TEST_F(SwappedWeapons, OfASkillComeToWhoHasEarnedThem) {
    // The request returns true even when it is refused, so the flag is what tells whether the
    // weapon was given.
    EXPECT_TRUE(AskForSkillWeapon());
    EXPECT_FALSE(player->m_bBossSkillWeapon) << "the skill doesn't run";
    player->m_Boost.m_bActive = true;
    EXPECT_TRUE(AskForSkillWeapon(9));
    EXPECT_FALSE(player->m_bBossSkillWeapon) << "for somebody else";

    player->m_Boost.m_Timer.Start(1000);
    EXPECT_TRUE(AskForSkillWeapon());
    // Any of the kinds may come, so the test asks for an id from kSkillWeapon upwards.
    EXPECT_GE(GetIdInSlot(kTargetSlotPrimary), kSkillWeapon);
    EXPECT_TRUE(AskForSkillWeapon());
    EXPECT_EQ(player->m_pWeapon->m_nWeaponId, kPistol) << "the second request puts it away";
    // One effect for taking the weapon and one for putting it away. The two refused requests above
    // have sent none.
    const auto effects = Heard<GAMEPROTO_SC_ATTACH_QVWEAPON_FX>(*player, MSG_SC_ATTACH_QVWEAPON_FX);
    EXPECT_EQ(effects.size(), 2u);

    // Before the boost's 1000 milliseconds are over this changes nothing, even though the pistol
    // is in hand. Once they are over, it ends both weapon and boost and puts the rifle back into
    // its slot.
    player->EndSkillWeapon();
    EXPECT_TRUE(player->m_bBossSkillWeapon);
    engine.SetMilliseconds(g_pServer->Milliseconds() + 1000);
    player->EndSkillWeapon();
    EXPECT_FALSE(player->m_bBossSkillWeapon);
    EXPECT_FALSE(player->m_Boost.m_bActive);
    EXPECT_EQ(GetIdInSlot(kTargetSlotPrimary), kRifle);
}
