// Matches between people and bots: what bots have, what grenades do, and what is reported.
#include "bots/bot.h"
#include "bots/bot_data.h"
#include "bots/controller.h"
#include "bots/rewards.h"
#include "bots/table_agent.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "data/host_tables.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "host/host_tables.h"
#include "player/launches.h"
#include "player/player_obj.h"
#include "protocol/ai.h"
#include "protocol/movement.h"
#include "protocol/throwing.h"
#include "protocol/user_stat.h"
#include "shell/room_info.h"
#include "shell/shell_state.h"
#include "tests/support/played_match.h"
#include "tests/support/reports.h"

namespace {

constexpr std::uint16_t kFrag = 12, kFlash = 13, kAxe = 1379;

class BotMatch : public PlayedMatch {
protected:
    /// The bots are in team 1.
    void BeginWithBots(host::Room room, std::initializer_list<int> people = {0, 1}) {
        room.winType = kWinByKills;
        if (room.goal == 0) room.goal = 10;
        room.respawnTime = 1;
        room.users = Users(people);
        room.users[8].isComputer = room.users[9].isComputer = true;
        Begin(std::move(room));
    }
    // The slot must hold a character; one that is no bot makes the cast throw std::bad_cast.
    static AIServerObject_Bot& Bot(int slot) { return dynamic_cast<AIServerObject_Bot&>(*GetCharacterInSlot(slot)); }
    static int WeaponOf(const CCharacter& character, int slot) {
        const CWeapon* const weapon = GetWeapon(character.GetWeaponSlotItem(slot));
        return weapon ? weapon->m_nWeaponId : -1;
    }
    // Stops after six shots, so a bot that can't be hurt fails the check instead of keeping the
    // test in the loop. Bots that have just come are protected, so callers let that time pass
    // first.
    void KillBot(MatchClient& killer, int slot) {
        for (int shots = 0; shots < 6 && Bot(slot).IsAlive(); ++shots)
            killer.ShootObject(Bot(slot).m_hObject, 30, 4), Run(0.1f);
        EXPECT_FALSE(Bot(slot).IsAlive());
    }

    // The reporter and the thrower may be different slots. The radius sent is far too large on
    // purpose: the test of grenades shows that the weapon's own reach decides.
    void Report(MatchClient& reporter, int thrower, std::uint32_t key, const LTVector& point, std::uint32_t kind = 0) {
        reporter.Say(MSG_CS_GRENADEBOOM_INFO,
                     GAMEPROTO_CS_GRENADEBOOM_INFO{.m_nKind = kind,
                                                   .m_nKey = key,
                                                   .m_nThrower = static_cast<std::uint8_t>(thrower),
                                                   .m_vPoint = point,
                                                   .m_fRadius = 100000});
    }
};

TEST_F(BotMatch, BotsHaveWhatTheTablesSay) {
    BeginWithBots({.gameType = kGameTypeBotDeathMatch, .botLevel = 3, .botWeaponMode = 0});
    // The third set of the sample: in slot 8 a beginner with a rifle, in slot 9 a sniper of the highest level.
    EXPECT_TRUE(IsOneOf(WeaponOf(Bot(8), kTargetSlotPrimary), 1, 2, 3));
    EXPECT_EQ(Bot(8).m_nBotLevel, 1u);
    EXPECT_EQ(WeaponOf(Bot(9), kTargetSlotPrimary), 4);
    EXPECT_EQ(WeaponOf(Bot(9), kTargetSlotThrowable1), 14) << "any grenade lies in the first place for them";
    EXPECT_EQ(Bot(9).GetCurrentWeaponSlot(), kTargetSlotPrimary);
    EXPECT_NE(Bot(9).m_anArmorIndex[0], 255);
    EXPECT_EQ(Bot(8).GetName(), "Sergeant");

    // The first shot comes before any time has passed and takes nothing. After 2.3 seconds the
    // protection is over.
    At(0).ShootObject(Bot(9).m_hObject, 30);
    EXPECT_EQ(Bot(9).m_nHealth, 100) << "who has just come is protected";
    Run(2.3f);
    KillBot(At(0), 9);
    // More than the one second until a dead bot comes back, which it does with the same weapon.
    Run(1.6f);
    EXPECT_TRUE(Bot(9).IsAlive());
    EXPECT_EQ(WeaponOf(Bot(9), kTargetSlotPrimary), 4);
}

TEST_F(BotMatch, PeopleHaveNoMoreThanTheRoomAllows) {
    // The pistol mode binds people and bots alike: the primary and the first throwable slot stay
    // empty, the secondary and melee slots are filled.
    BeginWithBots({.gameType = kGameTypeBotMixedMatch, .botLevel = 1, .botWeaponMode = kBotWeaponsPistols});
    Run(1);
    for (const CCharacter* const character : {GetCharacterInSlot(0), GetCharacterInSlot(8)}) {
        EXPECT_EQ(WeaponOf(*character, kTargetSlotPrimary), -1);
        EXPECT_NE(WeaponOf(*character, kTargetSlotSecondary), -1);
        EXPECT_NE(WeaponOf(*character, kTargetSlotMelee), -1);
        EXPECT_EQ(WeaponOf(*character, kTargetSlotThrowable1), -1);
    }
}

TEST_F(BotMatch, AGrenadeGoesOffOnceAndOnlyIfItWasThrown) {
    BeginWithBots({.gameType = kGameTypeBotDeathMatch, .botLevel = 3, .botWeaponMode = 0});
    Run(2.3f);
    const LTVector near = Bot(8).GetPosition() + LTVector{0, 0, 400};
    // Starts from 1000 health so that the bot survives any of these grenades and the loss can be
    // read off.
    const auto lose = [&](auto&& report) {
        const int health = Bot(8).m_nHealth = 1000;
        report();
        return health - Bot(8).m_nHealth;
    };
    // A report is matched against the launches noted for its thrower, and an axe leaves none that
    // could explode.
    NoteLaunch(At(0).Character(), {.weaponId = kAxe});
    EXPECT_EQ(lose([&] { Report(At(0), 0, 1, near); }), 0) << "an axe is none";
    NoteLaunch(At(0).Character(), {.weaponId = kFrag});
    NoteLaunch(At(0).Character(), {.weaponId = kFrag});
    // The grenade belongs to slot 0, so slot 1 can't report it.
    EXPECT_EQ(lose([&] { Report(At(1), 0, 1, near); }), 0) << "it isn't his";
    // This place is 800 from the bot, twice as far as the near one. The radius of 100000 in the
    // report doesn't help.
    EXPECT_EQ(lose([&] { Report(At(0), 0, 1, near + LTVector{0, 0, 400}); }), 0) << "farther than the weapon reaches";
    // Key 1 has been reported already, so the near hit names key 2.
    EXPECT_GT(lose([&] { Report(At(0), 0, 2, near); }), 20);

    // Bots have no client of their own, so people report their grenades. Two are noted, so that
    // the repeated report of key 1 fails because of its key and not for want of another launch.
    NoteLaunch(Bot(9), {.weaponId = kFlash});
    NoteLaunch(Bot(9), {.weaponId = kFlash});
    EXPECT_FALSE(Bot(8).IsBlinded());
    Report(At(1), 9, 1, near, 1);
    EXPECT_TRUE(Bot(8).IsBlinded());
    // Takes the blindness away, so that a second explosion would show.
    Bot(8).SetFlashBlind(0, 0);
    Report(At(0), 9, 1, near, 1);
    EXPECT_FALSE(Bot(8).IsBlinded()) << "another client saw the same one";
}

/// In other matches one client drives the computer players.
TEST_F(BotMatch, NoClientDrivesTheBots) {
    BeginWithBots({.gameType = kGameTypeBotDeathMatch, .botLevel = 3, .botWeaponMode = 0});
    // Lets the protection pass, since otherwise the damage reported below would be without effect
    // anyway.
    Run(2.3f);
    // Asks the client that the shell itself has chosen as controller of the computer players: even
    // its reports neither move a bot nor let it hurt anybody.
    MatchClient& driver = At(g_pSShell->m_nAIController);
    const LTVector place = Bot(8).GetPosition();
    driver.Say(MSG_CS_AI_VELANDROT,
               GAMEPROTO_CS_AI_VELANDROT{.m_nPlayer = 8, .m_vPosition = place + LTVector{0, 1000, 0}});
    EXPECT_EQ(Bot(8).GetPosition(), place);
    driver.Say(MSG_CS_AI_DAMAGE, GAMEPROTO_CS_AI_DAMAGE{.m_nAttacker = 8, .m_nDamage = 50, .m_nVictim = 0});
    EXPECT_EQ(At(0).Character().m_nHealth, 100);
}

TEST_F(BotMatch, TheReportTellsHowPeopleAndBotsHaveFought) {
    BeginWithBots({.gameType = kGameTypeBotMixedMatch, .goal = 2, .botLevel = 1, .botWeaponMode = 0}, {0, 10});
    Run(4.3f);  // beginners leave the others more time
    // A person kills a person, which must not appear among the kills of bots.
    DamageStruct{.m_fDamageAmount = 1000, .m_eDamageType = kDamageShot}.Send(At(0).Character().m_hObject,
                                                                             At(10).Character().m_hObject);
    DamageStruct{.m_fDamageAmount = 1000, .m_eDamageType = kDamageShot}.Send(Bot(8).m_hObject,
                                                                             At(0).Character().m_hObject);
    // Time for slot 0 to come back and for its protection to pass before it shoots again.
    Run(6);
    // The second kill by slot 0 reaches the goal of 2, so the match ends with team 0 as the
    // winner. One of the two victims was a bot, hence one bot kill.
    KillBot(At(0), 9);
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nWinner, 0);
    EXPECT_EQ(report.m_nBotKills[0], 1);
    EXPECT_EQ(report.m_nDeathsByBots[0], 1);
    // Neither the death of slot 10 by a person nor the kill made by bot 8 is counted in these
    // columns.
    EXPECT_EQ(report.m_nBotKills[10] + report.m_nDeathsByBots[10] + report.m_nBotKills[8], 0);
}

/// Somebody else comes into the slot of one who has left.
TEST_F(BotMatch, NobodyInheritsWhatAnotherHasDone) {
    // A goal of 50 keeps the match running through all the kills below.
    BeginWithBots({.gameType = kGameTypeBotMixedMatch, .goal = 50, .botLevel = 3, .botWeaponMode = 0}, {0, 1, 10});
    for (const int slot : {8, 9}) Bot(slot).GetController()->ClearStates();  // they stand still
    Run(2.3f);
    // Reports key 1 each time, whatever number the new launch has. The first call therefore hits,
    // and a later one by the same player repeats a used key. The health is put back to 100 at the
    // end, so that KillBot's few shots suffice.
    const auto loseByGrenade = [&] {
        NoteLaunch(At(0).Character(), {.weaponId = kFrag});
        Bot(8).m_nHealth = 1000;
        Report(At(0), 0, 1, Bot(8).GetPosition() + LTVector{0, 0, 400});
        return 1000 - std::exchange(Bot(8).m_nHealth, 100);
    };
    // Messages are forgotten first, so the one report read is that of this leaver; -1 tells that
    // there was none or more than one.
    const auto leave = [&] {
        ForgetMessages();
        At(0).Leave();
        const auto reports = ReadReports<UserStatImage>(engine, AppNotice::UserReport);
        return reports.size() == 1 ? reports[0].m_nBotKills : -1;
    };
    EXPECT_GT(loseByGrenade(), 20);
    EXPECT_EQ(loseByGrenade(), 0) << "it has gone off already";
    KillBot(At(0), 8);
    EXPECT_EQ(leave(), 2) << "the grenade has killed the other one";

    // Another user with the number 300 takes slot 0. He is ordered from the server app before his
    // client enters.
    host::RoomUser next = room.users.at(0);
    next.number = 300;
    engine.ReceiveFromServerApp(host::OrderLateUser(room, 0, next));
    ASSERT_TRUE(At(0).Enter());
    // Time for the dead bots to come back and for everybody's protection to pass.
    Run(5);
    EXPECT_GT(loseByGrenade(), 20) << "the next one's are numbered from 1 again";
    KillBot(At(0), 8);
    // Two again, one by the grenade and one by shots; counts left over from the one before would
    // make four.
    EXPECT_EQ(leave(), 2);
}

TEST_F(BotMatch, WhatALeaverHasReachedIsntReportedAgain) {
    // Bot 8 is the sole bot, and its two kills below reach the goal of 2.
    host::Room mixed{.gameType = kGameTypeBotMixedMatch, .winType = kWinByKills, .goal = 2, .respawnTime = 1};
    mixed.botLevel = 1;
    mixed.users = Users({0, 1, 10});
    mixed.users[8].isComputer = true;
    Begin(std::move(mixed));
    Run(4.3f);
    const auto die = [](const MatchClient& victim) {
        DamageStruct{.m_fDamageAmount = 1000, .m_eDamageType = kDamageShot}.Send(Bot(8).m_hObject,
                                                                                 victim.Character().m_hObject);
    };
    die(At(0));
    // The leaver's death by a bot goes out with his own report at once, and the slot's count must
    // start anew.
    At(0).Leave();
    Run(0.1f);
    const auto leavers = ReadReports<UserStatImage>(engine, AppNotice::UserReport);
    ASSERT_EQ(leavers.size(), 1u);
    EXPECT_EQ(leavers[0].m_nDeathsByBots, 1);
    ASSERT_TRUE(At(0).Enter());  // or somebody else in his slot
    die(At(1));
    const GameEndImage report = RunToReport();
    // The death in slot 0 was already reported with the leaver, so the final report has just that
    // of slot 1.
    EXPECT_EQ(report.m_nDeathsByBots[0], 0);
    EXPECT_EQ(report.m_nDeathsByBots[1], 1);
}

TEST_F(BotMatch, TheBestPlayersEarnAllAndTheOthersAShare) {
    BeginWithBots({.gameType = kGameTypeBotDeathMatch, .botLevel = 3, .botWeaponMode = 0});
    GetUserInfoSlot(0)->nRank = 10;
    GetUserInfoSlot(1)->nRank = 11;
    GAMEPROTO_SS_GAMEEND report;
    report.m_nEP[0] = report.m_nEP[1] = report.m_nGP[1] = 100;
    // Rank 10 keeps its full 100 points. Rank 11 gets 100 * 0.075 = 7.5, of which the fraction is
    // cut off.
    CutBotMatchRewards(report, 0.075);
    EXPECT_EQ(report.m_nEP[0], 100);
    EXPECT_EQ(report.m_nEP[1], 7);
    EXPECT_EQ(report.m_nGP[1], 7);
}

struct StyledBot : BotDataContainer {
    // Answers with a set class, so a row can be chosen without giving the bot a weapon.
    int GetWeaponClassType() const override { return m_nWeaponClass; }
    int m_nWeaponClass = kWeaponClassRifle;
};

TEST_F(BotMatch, TablesSayHowABotPlaysWithEachWeapon) {
    BeginWithBots({.gameType = kGameTypeBotDeathMatch, .botLevel = 3, .botWeaponMode = 0});
    auto& tables = TableAgent::BotTableHostAgent::GetInstance();
    StyledBot bot;
    // No row names the rifle for this level, so the one for any weapon serves; the knife below has
    // its own.
    EXPECT_FLOAT_EQ(tables.GetTuning(bot).m_fAttackRange, 4500) << "the row for any weapon";
    bot.m_nWeaponClass = kWeaponClassKnife;
    EXPECT_FLOAT_EQ(tables.GetTuning(bot).m_fAttackRange, 220);
    // The part is drawn at random, so twenty draws are checked against the parts that may come up.
    for (int i = 0; i < 20; ++i) EXPECT_TRUE(IsOneOf(tables.PickHitPart(bot), 2, 3, 5));
    // The tables have no rows for level 9: tuning values and picks are then 0, and a missing item
    // is -1.
    bot.SetLevel(9);
    EXPECT_EQ(tables.GetTuning(bot).m_fAttackRange, 0);
    EXPECT_EQ(tables.PickHitPart(bot), 0);
    EXPECT_EQ(tables.PickAttackKind(bot), 0);
    EXPECT_EQ(tables.PickWeaponItem(0, 9, 1), -1);
    EXPECT_EQ(tables.PickWeaponItem(2, 9, 1), 5);
    EXPECT_EQ(tables.GetArmourKey(5, 1, 2), -1);

    // The -1 in weapon_class fits any weapon, so this row serves the bot of level 9 that still has
    // the knife class. Filling the room's bot info afterwards brings the new table into use.
    engine.SetTable(kBotTuningTable,
                    host::ParseHostTable("level:i weapon_class:i variant:i attack_range_value:f\n9 -1 4 70\n", ""));
    TableAgent::BotRoomDataAgent::GetInstance().FillRoomBotInfo(3, 0);
    EXPECT_EQ(tables.GetTuning(bot).m_fAttackRange, 70) << "each room reads them, with any variant";
}

}  // namespace
