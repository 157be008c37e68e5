/*
 * Plays whole matches in which a kill moves the killer on to the next level's weapons, and checks
 * what the server holds, what the clients hear and what the final report says. The fixture writes
 * small scripts of its own, in which three kills lead from level 1 to the last level, 4. Its
 * fields go into the scripts and the room while Begin runs, so a test sets them first. After that
 * a test acts through its clients, lets time pass with Run, and calls ForgetMessages where earlier
 * messages would spoil a count.
 */
#include "protocol/weapon_master.h"
#include "character/character_mgr.h"
#include "character/damage_types.h"
#include "equipment/weapon.h"
#include "modes/arcade/master/player.h"
#include "modes/arcade/weapon_master.h"
#include "protocol/round.h"
#include "protocol/throwing.h"
#include "protocol/weapon.h"
#include "tests/support/own_scripts.h"
#include "tests/support/played_match.h"

#include <optional>

namespace {

using Scores = GAMEPROTO_SC_WEAPONMASTER_PLAYER_SCOREDATA;
using End = GAMEPROTO_SC_WEAPONMASTER_WINTEAM_INFO;

// The group list below names the first three as text ("1", "5", "8"), so a number has to change in
// both places.
constexpr std::uint16_t kRifle = 1, kSubmachineGun = 5, kPistol = 8, kKnife = 10;

// Three levels with weapons: a rifle and a pistol; a submachine gun, with places that name no group; a drawn knife.
constexpr const char* kLevels = R"(
WeaponMaster_Max_Level <- 4;
WeaponMaster_KillPoint <- 15;
WeaponMaster_LevelPointInfo <- 0;
function GetWeaponMaster_LevelPointInfo(level) { WeaponMaster_LevelPointInfo = level * 10; }
)";
// The index is the group number: 0 gives the rifle, 1 the submachine gun, 2 the pistol, 3 whatever
// lastWeapon says. Begin puts the definitions of LastWeapon and LastSlot in front of this text.
constexpr const char* kGroups = R"(
WeaponMaster_WeaponListNum <- 4;
WeaponMaster_WeaponGroupListData <- "";
function GetWeaponMaster_WeaponIndexList(group) { WeaponMaster_WeaponGroupListData = ["1", "5,-1", "8", LastWeapon][group]; }
)";
// Levels count from 1, hence level - 1. Level 1 yields "0,2", so groups 0 and 2: rifle and pistol.
// In level 2 the 77 and the -1 lie outside the four groups. LastSlot is defined in the group
// script, so both scripts must run in one script state.
constexpr const char* kWeapons = R"(
WeaponMaster_SelectRandomGroup <- 0;
WeaponMaster_WeaponRandomGroupNum <- 1;
WeaponMaster_WeaponData <- "";
WeaponMaster_WeaponSelectData <- 0;
function GetWeaponMaster_WeaponData(list, level) {
    WeaponMaster_WeaponData = ["0,2", "1,77,-1,3,4,5", "3,99"][level - 1];
    WeaponMaster_WeaponSelectData = level == 3 ? LastSlot : 0;
}
)";

struct WeaponMaster : PlayedMatch {
    // Hides PlayedMatch::Begin and calls it once scripts and room are ready. An empty text for
    // levels empties all three scripts. Tests that use the gunlevel command pass isTest.
    void Begin(std::initializer_list<int> slots, const char* levels = kLevels, bool isTest = false) {
        const std::string folder = "Script_Host/Mode/WeaponMaster/WeaponMaster_";
        m_Scripts.Add(folder + "Level.nut", levels);
        // With the defaults the text starts with LastWeapon <- "10"; LastSlot <- 2; and the groups
        // follow. The weapon is quoted because the group list holds strings, while the slot stays
        // a number.
        m_Scripts.Add(folder + "WeaponGroupList.nut", *levels ? "LastWeapon <- \"" + std::to_string(lastWeapon) +
                                                                    "\"; LastSlot <- " + std::to_string(lastSlot) +
                                                                    ";" + kGroups
                                                              : "");
        m_Scripts.Add(folder + "Weapon.nut", *levels ? kWeapons : "");
        engine.SetDataFolders({m_Scripts.folder, PackedTables(), "sample"});
        host::Room ordered{.gameType = kGameTypeWeaponMaster, .winType = 2, .goal = 1, .respawnTime = 1};
        ordered.startWithAnyPlayer = isTest;
        ordered.users = Users(slots);
        if (computer) ordered.users[*computer].isComputer = true;
        PlayedMatch::Begin(std::move(ordered));
        Run(3);  // nobody is protected any more
    }
    PlayerController_WeaponMaster& Master(int slot) const {
        return dynamic_cast<PlayerController_WeaponMaster&>(At(slot).Character());
    }
    std::uint16_t InHand(int slot) const { return Master(slot).m_pWeapon ? Master(slot).m_pWeapon->m_nWeaponId : 0; }

    // Forgets first, since an earlier result message would end the loop at once. It gives up after
    // 80 steps; the check is an EXPECT because an ASSERT can't leave a function that returns a
    // value, and an empty End then spares the caller an index into nothing.
    End RunOut() {
        ForgetMessages();
        for (int i = 0; i < 80 && At(0).CountHeard(MSG_SC_WEAPONMASTER_WINTEAM_INFO) == 0; ++i) Run(1);
        const auto ends = At(0).Heard<End>(MSG_SC_WEAPONMASTER_WINTEAM_INFO);
        EXPECT_EQ(ends.size(), 1u);
        return ends.empty() ? End{} : ends[0];
    }

    int lastWeapon = kKnife, lastSlot = 2;  ///< of the last level
    std::optional<int> computer;            ///< a slot
    const OwnScripts m_Scripts{};
};

TEST_F(WeaponMaster, KillsBringOtherWeaponsAndTheLastOneTheMatch) {
    Begin({0, 1, 8, 9});
    EXPECT_EQ(InHand(0), kRifle);
    EXPECT_EQ(GetWeapon(Master(0).GetWeaponSlotItem(kTargetSlotSecondary))->m_nWeaponId, kPistol);
    EXPECT_EQ(Master(0).GetWeaponSlotItem(kTargetSlotMelee), kNoWeapon) << "the level has none";

    ForgetMessages();
    // A kill is worth 15 points, but level 1 ends at 10, so the other 5 are lost and the way to 20
    // stays as long as before.
    Kill(At(0), At(8));
    EXPECT_EQ(Master(0).GetPoints(), 10) << "one kill brings no more than the next level";
    EXPECT_EQ(InHand(0), kSubmachineGun);
    EXPECT_EQ(Master(0).GetWeaponSlotItem(kTargetSlotSecondary), kNoWeapon);
    const Scores scores = At(1).Heard<Scores>(MSG_SC_WEAPONMASTER_PLAYER_SCOREDATA).back();
    ASSERT_EQ(scores.m_Rows.size(), 4u);
    EXPECT_EQ(scores.m_nLeader, 0);
    EXPECT_EQ(scores.m_Rows[0].m_nLevel, 2);
    EXPECT_EQ(
        At(0).Heard<GAMEPROTO_SC_WEAPONMASTER_NEXTWEAPONDATA>(MSG_SC_WEAPONMASTER_NEXTWEAPONDATA).back().m_nWeaponId,
        GAMEPROTO_SC_WEAPONMASTER_NEXTWEAPONDATA::kDrawn);

    Kill(At(0), At(1));
    EXPECT_EQ(InHand(0), kKnife);
    Run(3);
    EXPECT_EQ(Master(0).m_nKills, 2);
    EXPECT_TRUE(At(8).IsAlive());
    // The third kill lifts slot 0 from level 3 to 4, the script's maximum. That decides the match,
    // so the scripts need weapons for three levels only.
    Kill(At(0), At(9));
    Run(0.1f);
    const auto ends = At(1).Heard<End>(MSG_SC_WEAPONMASTER_WINTEAM_INFO);
    ASSERT_EQ(ends.size(), 1u);
    EXPECT_EQ(ends[0].m_nWinner, 0);
    EXPECT_EQ(ends[0].m_nWeaponId, kKnife);
    EXPECT_TRUE(ends[0].m_bByKill);
    using Points = GAMEPROTO_SC_WEAPONMASTER_PLAYERPOINTDATA;
    EXPECT_EQ(At(0).Heard<Points>(MSG_SC_WEAPONMASTER_PLAYERPOINTDATA).back().m_nNeeded, 10);
    At(8).Shoot(At(0), 90);
    EXPECT_EQ(Master(0).m_nHealth, 100) << "it is over";

    const GameEndImage report = RunToReport();
    // Names the user who made the deciding kill, here the one in slot 0. When time decides
    // instead, the field is 0xFFFFFFFF.
    EXPECT_EQ(report.m_nMaster, 100u);
    EXPECT_EQ(report.m_nMasterLevel[0], 4u);
    EXPECT_EQ(report.m_nMasterLevel[8], 1u);
    EXPECT_TRUE(report.m_bMasterFirst[0]);
    EXPECT_EQ(report.m_nKills[0], 3);
    EXPECT_EQ(report.m_nDeaths[9], 1);
}

// A computer player can still die after the third kill has decided the match, and the report must
// stay at 3 kills all the same.
TEST_F(WeaponMaster, NoKillAfterTheDecisionIsReported) {
    lastWeapon = kRifle;
    lastSlot = 0;
    computer = 9;
    Begin({0, 1, 8, 9});
    for (const int victim : {8, 1}) Kill(At(0), At(victim));
    Run(5);
    Kill(At(0), At(8));
    const CCharacter& late = *g_pCharacterMgr->GetCharacter(9);
    // Ends with his death or after ten shots; the ASSERT below tells the two apart.
    for (int shots = 0; shots < 10 && late.m_bAlive; ++shots) At(0).ShootObject(late.m_hObject, 30, 4), Run(0.1f);
    ASSERT_FALSE(late.m_bAlive);
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nKills[0], 3);
    EXPECT_EQ(report.m_nDeaths[8], 2);
}

// Slot 8 is still loading when slot 0 wins, so his one kill has to survive the move without him
// being in play.
TEST_F(WeaponMaster, WhoLoadsAfterAMoveKeepsHisKills) {
    Begin({0, 1, 8, 9});
    Kill(At(8), At(1));
    loading = {8};
    Move();
    Run(3);
    // The pause lets victims respawn, which slot 9 needs because he dies twice.
    for (const int victim : {9, 1, 9}) Kill(At(0), At(victim)), Run(5);
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nKills[0], 3);
    EXPECT_EQ(report.m_nKills[8], 1);
}

// By the time of the report slot 0 is empty, so the winner can't be looked up there any more.
TEST_F(WeaponMaster, TheWinnerMayLeaveBeforeTheReport) {
    Begin({0, 1, 8, 9});
    for (const int victim : {8, 1, 9}) Kill(At(0), At(victim));
    Run(1);
    At(0).Leave();
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nMaster, 100u);
}

// One kill puts slot 8 on level 2 while slot 0 is still on level 1.
TEST_F(WeaponMaster, WhoHasComeFurthestWinsWhenTheTimeIsOver) {
    Begin({0, 8});
    Kill(At(8), At(0));
    const End end = RunOut();
    EXPECT_EQ(end.m_nWinner, 8);
    EXPECT_FALSE(end.m_bByKill);
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nMaster, 0xFFFFFFFF);
    EXPECT_EQ(report.m_nMasterLevel[8], 2u);
}

// The result is sent even so, with -1 for the winner, because 0 would name a real slot.
TEST_F(WeaponMaster, NobodyWinsWithoutAKill) {
    Begin({0, 8});
    EXPECT_EQ(RunOut().m_nWinner, -1);
}

// Slots 0 and 8 are raised to level 3 and slot 1 is still loading on level 1. The newcomer gets 3
// - 1 = 2: the loading player isn't counted as the last, but the dead one is.
TEST_F(WeaponMaster, WhoComesLateIsOneLevelBehindTheLast) {
    away = {9};
    loading = {1};
    Begin({0, 1, 8, 9}, kLevels, true);
    // One command is written in capitals and the later one in small letters; both forms have to
    // work.
    for (const int slot : {0, 8}) At(slot).Command("/CT gunlevel 3");
    EXPECT_EQ(InHand(8), kKnife);
    Run(31);
    Kill(At(0), At(8));  // who is dead has his level all the same
    At(0).Command("/ct gunlevel 99");
    ForgetMessages();
    ASSERT_TRUE(At(9).Enter());
    Run(5);
    EXPECT_EQ(Master(9).GetLevel(), 2);
    EXPECT_EQ(InHand(9), kSubmachineGun);
    const auto info = At(9).Heard<GAMEPROTO_SC_WEAPONMASTER_LOGIN_INFO>(MSG_SC_WEAPONMASTER_LOGIN_INFO);
    ASSERT_EQ(info.size(), 1u);
    EXPECT_EQ(info[0].m_nStep, -1) << "the opening is over";
    EXPECT_EQ(At(8).CountHeard(MSG_SC_WEAPONMASTER_LOGIN_INFO), 0u);
    At(1).FinishLoading();
    Run(5);
    EXPECT_EQ(Master(1).GetLevel(), 1) << "he was there, and has only loaded";
    EXPECT_EQ(At(1).CountHeard(MSG_SC_WEAPONMASTER_LOGIN_INFO), 0u);
}

TEST_F(WeaponMaster, WhoLoadsLongComesIntoPlay) {
    loading = {9};
    Begin({0, 8, 9}, kLevels, true);
    EXPECT_FALSE(At(9).IsAlive());
    At(9).FinishLoading();
    Run(5);
    EXPECT_TRUE(At(9).IsAlive());
}

TEST_F(WeaponMaster, NobodyChoosesHisWeapons) {
    Begin({0, 8});
    MatchClient& anna = At(0);
    anna.Say(MSG_CS_WEAR_SACK_REQ, GAMEPROTO_CS_WEAR_SACK_REQ{.m_nBag = 0});
    // Five equal wishes without a Run between them: they must neither change a weapon nor get the
    // player thrown out.
    for (int i = 0; i < 5; ++i)
        anna.Say(MSG_CS_SET_WEAPONSLOT, GAMEPROTO_CS_SET_WEAPONSLOT{.m_nSlot = kTargetSlotPrimary, .m_nWeaponId = 4});
    anna.Say(MSG_CS_WEAPONMASTER_PLAYER_WEAPONCHANGE_REQ);
    anna.Say(MSG_CS_REQ_DROPWEAPON, GAMEPROTO_CS_REQ_DROPWEAPON{.m_nSlot = kTargetSlotPrimary});
    ForgetMessages();
    anna.Say(MSG_CS_THROWGRENADE, GAMEPROTO_CS_THROWGRENADE{.m_nWeaponId = kRifle});
    Run(0.1f);
    EXPECT_EQ(InHand(0), kRifle);
    EXPECT_EQ(GetWeapon(Master(0).GetWeaponSlotItem(kTargetSlotSecondary))->m_nWeaponId, kPistol);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_THROWGRENADE), 0u);

    DamageStruct{.m_fDamageAmount = 50, .m_eDamageType = kDamageExplosion}.Send(anna.Object(), anna.Object());
    EXPECT_EQ(Master(0).m_nHealth, 100) << "his own explosion";
    Run(3);
    EXPECT_FALSE(anna.WasThrownOut()) << "his wishes have no sequence numbers";
}

TEST_F(WeaponMaster, TheMalletComesWithALargeHead) {
    lastWeapon = 1972;
    Begin({0, 8}, kLevels, true);
    At(0).Command("/ct gunlevel 3");
    EXPECT_EQ(InHand(0), 1972);
    EXPECT_TRUE(HasBigHeadMark(&Master(0)));
    EXPECT_FALSE(HasBigHeadMark(&Master(8)));
}

TEST_F(WeaponMaster, PiesNeedTheirTime) {
    lastWeapon = 2014;
    lastSlot = 3;
    Begin({0, 8}, kLevels, true);
    At(0).Command("/ct gunlevel 3");
    ForgetMessages();
    const GAMEPROTO_CS_THROWGRENADE pie{.m_nWeaponId = 2014};
    // Each round asks twice. The first pair comes right after the weapon change and yields
    // nothing; each later pair, 1.3 after the one before, yields one throw, so the totals read 0,
    // 1, 2.
    for (const int thrown : {0, 1, 2}) {
        At(0).Say(MSG_CS_THROWGRENADE, pie);
        At(0).Say(MSG_CS_THROWGRENADE, pie);
        EXPECT_EQ(At(8).CountHeard(MSG_SC_THROWGRENADE), static_cast<std::size_t>(thrown));
        Run(1.3f);
    }
    ForgetMessages();
    // Asked at 0, 0.8 and 1.6: the second comes too soon, the third passes. A refused throw
    // therefore doesn't start the wait anew, or 1.6 would be too soon as well.
    for (const std::size_t thrown : {1, 1, 2}) {
        At(0).Say(MSG_CS_THROWGRENADE, pie);
        EXPECT_EQ(At(8).CountHeard(MSG_SC_THROWGRENADE), thrown);
        Run(0.8f);
    }
}

TEST_F(WeaponMaster, IsPlayedWithoutScripts) {
    Begin({0, 8}, "");
    EXPECT_NE(InHand(0), 0) << "everybody has his own weapons";
    Kill(At(0), At(8));
    Run(3);
    EXPECT_TRUE(At(8).IsAlive());
    EXPECT_EQ(At(0).CountHeard(MSG_SC_WEAPONMASTER_WINTEAM_INFO), 0u) << "there is no last level";
}

}  // namespace
