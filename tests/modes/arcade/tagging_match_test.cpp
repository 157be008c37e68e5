/*
 * Plays rounds in which a player shot to the ground lies there until a mate helps him up, his time
 * runs out or the round ends, and in which whoever carries the GPS calls bombers. BeginTagging
 * builds the level, starts the match and keeps the keys and the handle that PickUp needs; it reads
 * observer and teamDamage, so a test must set them before. The tests then send requests through
 * the clients, let time run and compare notices, scores and the state of the rule.
 */
#include "cheat/options.h"
#include "equipment/explosive.h"
#include "equipment/weapon.h"
#include "modes/arcade/tagging.h"
#include "modes/arcade/tagging/rule.h"
#include "player/player_obj.h"
#include "protocol/arcade.h"
#include "protocol/items.h"
#include "protocol/player_health.h"
#include "protocol/player_requests.h"
#include "protocol/presence.h"
#include "protocol/round.h"
#include "protocol/throwing.h"
#include "protocol/wave.h"
#include "rules/round_mgr.h"
#include "tests/support/played_match.h"

namespace {

constexpr std::uint32_t kTagTime = 2200;  // ms, in the scripts of the sample

class Tagging : public PlayedMatch {
protected:
    /// District 0 lies in the west, number 2 in the east. All three places of the GPS are the same.
    void BeginTagging(int rounds = 5, const char* more = "", std::initializer_list<int> slots = {0, 1, 8, 9}) {
        // Dims are half sizes, so district 0 reaches from x -10000 to 0 and district 2 from 1 to
        // 9999. They don't overlap, and the GPS at x 2000 lies in the east.
        std::string level =
            "DistrictObject\n Index 0\n Pos -5000 0 0\n Dims 5000 1000 5000\n"
            "DistrictObject\n Index 2\n Pos 5000 0 0\n Dims 4999 1000 5000\n"
            "WorldEndPoint\n Name WorldEndPoint0\n Pos 0 0 -3000\nWorldEndPoint\n Name WorldEndPoint1\n Pos 0 0 3000\n";
        for (const char* const name : {"GPSSpot1", "GPSSpot2", "GPSSpot3"})
            level += std::string("GameStartPoint\n Name ") + name + "\n Pos 2000 0 0\n";
        host::Room tagging{.gameType = kGameTypeTagging, .rounds = rounds, .users = Users(slots)};
        tagging.teamDamage = teamDamage;
        if (observer) tagging.users[*observer].isObserver = true;
        Begin(std::move(tagging), level + more);
        Run(6);  // at first nobody can be hurt
        // Everybody is put into the west, 20 units apart per slot: slot 8 stands at z 160 and slot
        // 9 at z 180, near enough to help each other.
        for (const int slot : slots) At(slot).StandAt({-100, 0, static_cast<float>(slot * 20)});
        // These are copies, taken once the match runs; a test that moves the match elsewhere has
        // to fetch them again.
        keys = GameRule_TM2::GetInstance().m_anOneTime;
        gps = GameRule_TM2::GetInstance().m_nGps;
        ForgetMessages();
    }
    bool IsDown(int slot) { return IsGroggy(&At(slot).Character()); }
    // The value carries the meaning: 1 asks to begin, 0 gives up, and the time at which the help
    // is due completes it. Sender and rescuer are separate so that a test can ask in another's
    // name.
    void Tag(MatchClient& sender, int player, int rescuer, std::uint32_t value) {
        sender.Say(
            MSG_CS_TAGGING,
            TaggingRequest{.m_hPlayer = At(player).Object(), .m_hRescuer = At(rescuer).Object(), .m_nValue = value});
    }
    /// The player in slot 8, by the one in slot 9.
    void HelpUp() {
        // Works once after the messages were forgotten, because front() takes the oldest notice
        // slot 9 has heard, and an earlier one would give a wrong time. If the help begins at
        // 10000 ms it is due at 12200, which the 2.2 seconds just reach.
        Tag(At(9), 8, 9, 1);
        const std::uint32_t done = At(9).Heard<GAMEPROTO_SC_TAGGING>(MSG_SC_TAGGING).front().m_nTime + kTagTime;
        Run(2.2f);
        Tag(At(9), 8, 9, done);
    }
    std::vector<int> TagStates(int slot) {
        std::vector<int> states;
        for (const auto& tag : At(slot).Heard<GAMEPROTO_SC_TAGGING>(MSG_SC_TAGGING)) states.push_back(tag.m_nState);
        return states;
    }
    // The places travel hidden by the key: rounded to a whole number, XORed with the key as
    // unsigned bits and turned back into a float. With key 5, 2000 becomes 2005. Negative places
    // work too, since the cast to unsigned wraps them around.
    void PickUp(MatchClient& player, std::uint32_t key) {
        const auto hide = [=](float value) {
            return static_cast<float>(static_cast<std::int32_t>(static_cast<std::uint32_t>(std::lround(value)) ^ key));
        };
        const LTVector middle = player.Middle();
        const LTVector hidden{hide(middle.x), hide(middle.y), hide(middle.z)};
        player.Say(MSG_CS_PICKUPWEAPONREQ, GAMEPROTO_CS_SAFE_PICKUPWEAPONREQ{.m_nWeaponHandle = gps,
                                                                             .m_vPlayer = hidden,
                                                                             .m_vWeapon = hidden,
                                                                             .m_nPlayerKey = key,
                                                                             .m_nWeaponKey = key});
    }
    bool HasGps(int slot) { return At(slot).Character().GetWeaponSlotItem(kTargetSlotBomb) == gps; }
    // The player is moved first, because a pick-up away from the GPS is refused. A failed ASSERT
    // leaves only this function, not the test that called it.
    void TakeGps(int slot) {
        At(slot).StandAt({2000, 0, 0});
        At(slot).Say(MSG_CS_DROPPED_WEAPONPOS_NOTIFY, GpsRestReport{.m_vPosition = {2000, 0, 0}});
        PickUp(At(slot), static_cast<std::uint32_t>(keys[0]));
        Run(0.1f);
        ASSERT_TRUE(HasGps(slot));
    }
    /// By the player in slot 0, who needs three seconds.
    void BeginPlanting() {
        BeginTagging(5, "C4AreaObject\n Name Site\n Pos 1500 0 0\n Dims 200 200 200\n");
        MatchClient& player = At(0);
        TakeGps(0);
        player.StandAt({1500, 0, 0});
        player.TakeWeapon(kTargetSlotBomb);
        player.Say(MSG_CS_START_SETUP_C4, GAMEPROTO_CS_START_SETUP_C4{.m_fTime = 3, .m_nPlayer = 0});
        player.Animate("M-shoot-GPS-upper", MatchClient::kUpperBody);
    }

    std::optional<int> observer;
    bool teamDamage = false;
    std::array<std::int32_t, 3> keys{};
    std::uint16_t gps = kNoWeapon;
};

TEST_F(Tagging, ElsewhereTheGpsLiesWhereItLay) {
    BeginTagging();
    Move();
    const GameRule_TM2& rule = GameRule_TM2::GetInstance();
    Run(1);
    const CWeapon* const lying = GetWeapon(rule.m_nGps);
    ASSERT_TRUE(lying && lying->m_bDropped);
    EXPECT_EQ(GetDroppedWeapons().size(), 1u);
    EXPECT_TRUE(rule.GetGpsSpot());
    EXPECT_FALSE(rule.m_bGpsActive);
    keys = rule.m_anOneTime;
    gps = rule.m_nGps;
    TakeGps(0);
    EXPECT_TRUE(rule.m_bGpsActive);
}

TEST_F(Tagging, ElsewhereWhoHasTheGpsKeepsIt) {
    BeginTagging();
    TakeGps(0);
    Move();
    Run(1);
    const GameRule_TM2& rule = GameRule_TM2::GetInstance();
    const CWeapon* const carried = GetWeapon(At(0).Character().GetWeaponSlotItem(kTargetSlotBomb));
    ASSERT_TRUE(carried);
    EXPECT_EQ(carried->m_nHandle, rule.m_nGps);
    EXPECT_TRUE(rule.m_bGpsActive);
    EXPECT_EQ(rule.m_anPickUps[0], 0) << "that was counted before";
}

TEST_F(Tagging, WhoIsShotDownCanBeHelpedUp) {
    BeginTagging();
    MatchClient &anna = At(0), &ben = At(8), &dan = At(9);
    anna.Shoot(ben, 100);
    ASSERT_TRUE(IsDown(8));
    EXPECT_EQ(anna.CountHeard(MSG_SC_GROGGY), 1u);
    anna.Shoot(ben, 100);
    EXPECT_TRUE(IsDown(8)) << "but not twice";
    ben.Shoot(anna, 50);
    EXPECT_EQ(anna.Character().m_nHealth, 100) << "he can't shoot";

    Tag(anna, 8, 9, 1);
    Tag(ben, 8, 0, 1);
    EXPECT_TRUE(TagStates(8).empty()) << "it is none of her business, and he can't choose who has to help him";
    Tag(dan, 8, 9, 1);
    Tag(anna, 8, 0, 1);
    EXPECT_EQ(TagStates(9), std::vector{1});
    EXPECT_EQ(TagStates(0), std::vector{2}) << "somebody is at it";
    // To complete the help, its time must have passed and the value must be exactly the start plus
    // kTagTime. After one second the right value comes too early, and after 2.2 seconds a value
    // that is 5 ms off is refused.
    const std::uint32_t done = dan.Heard<GAMEPROTO_SC_TAGGING>(MSG_SC_TAGGING).front().m_nTime + kTagTime;
    Run(1);
    Tag(dan, 8, 9, done);
    EXPECT_TRUE(IsDown(8)) << "too early";
    Run(1.2f);
    Tag(dan, 8, 9, done + 5);
    EXPECT_TRUE(IsDown(8));
    Tag(dan, 8, 9, done);
    EXPECT_FALSE(IsDown(8));
    EXPECT_EQ(ben.Character().m_nHealth, 50);
    EXPECT_EQ(dan.Character().m_tScore[kScoreMode], 1);
    EXPECT_EQ(anna.Character().m_tScore[kScoreMode], 1);

    anna.Shoot(ben, 20);
    EXPECT_EQ(ben.Character().m_nHealth, 50) << "he has only just got up";
    Run(1.1f);
    anna.Shoot(ben, 20);
    EXPECT_EQ(ben.Character().m_nHealth, 30);
    // The third argument, 2, hits the head, and that kills at once instead of bringing the player
    // down.
    ben.Shoot(anna, 100, 2);
    EXPECT_FALSE(anna.Character().m_bAlive) << "in the head";
}

TEST_F(Tagging, WhoIsDownMayLieThere) {
    auto& option = GetCheckOption<CAnimHackOption>();
    // The option outlives the test, so its old value is kept here and put back at the end.
    const CAnimHackOption before = std::exchange(option, {});
    BeginTagging();
    option.m_bActive = option.m_bKickUser = option.m_bDieAnimChangehack = true;
    option.m_nCode = 19;
    Run(10);
    At(0).Animate("Die", MatchClient::kLegs);
    EXPECT_TRUE(At(0).Character().m_bHackReported) << "nothing has brought her down";
    At(0).Shoot(At(8), 100);
    ASSERT_TRUE(IsDown(8));
    At(8).Animate("Die", MatchClient::kLegs);
    EXPECT_FALSE(At(8).Character().m_bHackReported);

    HelpUp();
    ASSERT_FALSE(IsDown(8));
    At(8).Animate("Die", MatchClient::kLegs);
    EXPECT_FALSE(At(8).Character().m_bHackReported) << "he hasn't heard of it yet";
    option = before;
}

TEST_F(Tagging, OnlyAnEnemyBroughtDownIsPaid) {
    teamDamage = true;
    BeginTagging();
    MatchClient& anna = At(0);
    // Shoots until the victim is down, at most eight times, so the test needn't know how much of a
    // shot counts among mates.
    const auto bringDown = [&](int slot) {
        for (int i = 0; i < 8 && !IsDown(slot); ++i) anna.Shoot(At(slot), 100), Run(0.2f);
        return IsDown(slot);
    };
    ASSERT_TRUE(bringDown(1));
    EXPECT_EQ(anna.Character().m_tScore[kScoreMode], 0) << "her mate";
    ASSERT_TRUE(bringDown(8));
    EXPECT_EQ(anna.Character().m_tScore[kScoreMode], 1);
}

TEST_F(Tagging, NobodysHelpMeansDeath) {
    BeginTagging();
    MatchClient &anna = At(0), &ben = At(8), &dan = At(9);
    anna.Shoot(ben, 100);
    // The help begins at 9 seconds and still goes on at 10.5, when the time on the ground is over.
    // It holds death back while it lasts: once the helper is 900 units off, state 3 ends it and
    // ben dies at once.
    Run(9);
    Tag(dan, 8, 9, 1);
    Run(1.5f);
    EXPECT_TRUE(ben.Character().m_bAlive) << "as long as somebody is at it";
    dan.StandAt({-1000, 0, 0});
    Run(0.1f);
    EXPECT_EQ(TagStates(9), (std::vector{1, 3}));
    EXPECT_FALSE(ben.Character().m_bAlive);
    EXPECT_EQ(anna.Character().m_tScore[kScoreKills], 1);
    EXPECT_EQ(ben.Heard<GAMEPROTO_SC_SCORE>(MSG_SC_SCORE).back().m_nDeaths, 1);
    anna.Shoot(dan, 100);
    Run(1);
    EXPECT_FALSE(g_pRoundMgr->m_bRoundStarted) << "nobody of them stands";
    EXPECT_FALSE(dan.Character().m_bAlive);
    EXPECT_EQ(g_pRoundMgr->m_TeamTable.GetRoundWins(0), 1);
}

TEST_F(Tagging, WhoDiesOfHisWoundsAddsToNoStreak) {
    // Slot 11 stays on his feet. Without him the round would end once slot 10 is down, and whoever
    // lies there then dies without a kill for anyone.
    BeginTagging(5, "", {0, 1, 8, 9, 10, 11});
    MatchClient& anna = At(0);
    const CPlayerObj& killer = anna.Character();
    for (const int slot : {8, 9}) anna.Shoot(At(slot), 100, 2), Run(1);
    ASSERT_EQ(killer.m_nKillStreak, 2);
    anna.Shoot(At(10), 100);
    Run(11);
    EXPECT_FALSE(At(10).Character().m_bAlive);
    EXPECT_EQ(killer.m_tScore[kScoreKills], 3);
    EXPECT_EQ(killer.m_nKillStreak, 2) << "nor ends one";
}

TEST_F(Tagging, WhoIsDownWhenTheRoundEndsDiesUnbooked) {
    BeginTagging();
    MatchClient &anna = At(0), &ben = At(8), &dan = At(9);
    // The team has lost as soon as nobody stands, though both are still alive on the ground. They
    // die with the round, but neither a kill nor a death is booked.
    anna.Shoot(ben, 100), Run(0.2f), anna.Shoot(dan, 100);
    Run(1);
    ASSERT_FALSE(g_pRoundMgr->m_bRoundStarted) << "nobody of them stands";
    EXPECT_EQ(anna.Character().m_tScore[kScoreKills], 0);
    for (const MatchClient* const player : {&ben, &dan}) {
        EXPECT_FALSE(player->Character().m_bAlive);
        EXPECT_EQ(player->Character().m_tScore[kScoreDeaths], 0);
    }
    EXPECT_EQ(anna.CountHeard(MSG_SC_ROUNDEND), 1u);
    RunUntil([] { return g_pRoundMgr->m_bRoundStarted; });
    Run(1);
    EXPECT_TRUE(ben.IsAlive() && dan.IsAlive());
}

TEST_F(Tagging, WhoLeavesWhileHeIsDownHasntDied) {
    BeginTagging();
    MatchClient &anna = At(0), &ben = At(8);
    anna.Shoot(ben, 100);
    Tag(At(9), 8, 9, 1);
    ben.Leave();
    Run(1);
    EXPECT_EQ(anna.Character().m_tScore[kScoreKills], 0);
    EXPECT_EQ(anna.CountHeard(MSG_SC_PLAYERDIE), 0u);
    EXPECT_TRUE(g_pRoundMgr->m_bRoundStarted);
}

TEST_F(Tagging, TheDeadSeeHowTheirMateIsAfterHelp) {
    BeginTagging(5, "", {0, 1, 8, 9, 10});
    MatchClient &anna = At(0), &eve = At(10);
    anna.Shoot(eve, 100, 2);
    ASSERT_FALSE(eve.Character().m_bAlive);
    eve.Say(MSG_CS_3RDPLAYER_INDEX, GAMEPROTO_CS_3RDPLAYER_INDEX{.m_nPlayer = 8});
    Run(0.2f);
    anna.Shoot(At(8), 100);
    const auto getSeenHealth = [&] {
        return int{eve.Heard<GAMEPROTO_SC_3RDPLAYER_HP>(MSG_SC_3RDPLAYER_HP).back().m_nHealth};
    };
    EXPECT_EQ(getSeenHealth(), 1);
    HelpUp();
    EXPECT_EQ(getSeenHealth(), 50);
}

TEST_F(Tagging, HelpThatCameInTimeIsNotTooLate) {
    BeginTagging();
    MatchClient &anna = At(0), &ben = At(8), &dan = At(9);
    anna.Shoot(ben, 100);
    Run(9);
    Tag(dan, 8, 9, 1);
    const std::uint32_t done = dan.Heard<GAMEPROTO_SC_TAGGING>(MSG_SC_TAGGING).front().m_nTime + kTagTime;
    // Help begun at 9 seconds is due at 11.2. At 10.5 the time on the ground has run out, but the
    // running help keeps him alive until it can be completed.
    Run(1.5f);
    EXPECT_TRUE(IsDown(8));
    ben.Shoot(anna, 50);
    EXPECT_EQ(anna.Character().m_nHealth, 100) << "he still can't shoot";
    Run(0.7f);
    Tag(dan, 8, 9, done);
    EXPECT_FALSE(IsDown(8));
    EXPECT_EQ(ben.Character().m_nHealth, 50);
}

TEST_F(Tagging, WhoseTimeIsOverGetsNoOther) {
    BeginTagging();
    MatchClient &anna = At(0), &ben = At(8), &dan = At(9);
    anna.Shoot(ben, 100);
    Run(9);
    Tag(dan, 8, 9, 1);
    Run(1.5f);
    // Giving up with 0 after his time is over neither raises him nor starts a new wait: he is
    // still down right after it and dead 0.2 seconds later.
    Tag(dan, 8, 9, 0);
    EXPECT_TRUE(IsDown(8)) << "he doesn't stand";
    anna.Shoot(ben, 100);
    Run(0.2f);
    EXPECT_FALSE(ben.Character().m_bAlive);

    // No killer is passed here, so the rule must cope without one.
    dan.Character().OnDeath(nullptr, {});
    EXPECT_TRUE(IsDown(9)) << "also when nobody has hit him";
}

TEST_F(Tagging, NobodyStandsUpWithoutHealth) {
    BeginTagging();
    GameRule_TM2::GetInstance().m_Settings.m_nTagHP = 0;  // the scripts lack it
    At(0).Shoot(At(8), 100);
    HelpUp();
    EXPECT_FALSE(IsDown(8));
    EXPECT_EQ(At(8).Character().m_nHealth, 1);
}

TEST_F(Tagging, NobodyFarAwayKeepsOthersFromHelping) {
    BeginTagging();
    At(0).Shoot(At(8), 100);
    At(1).StandAt({-1900, 0, 0});
    // Slot 1 is 1800 units away. His six requests, five here and one right before dan's, must each
    // fail with state 3 and not take the helper's place.
    for (int i = 0; i < 5; ++i) Tag(At(1), 8, 1, 1), Run(0.05f);
    Tag(At(1), 8, 1, 1);
    Tag(At(9), 8, 9, 1);
    EXPECT_EQ(TagStates(9), std::vector{1});
    EXPECT_EQ(TagStates(1), std::vector(6, 3));
}

TEST_F(Tagging, WhoIsDownTakesNoRope) {
    BeginTagging(5, "CRappelArea\n Name Roof\n Pos 0 90 0\n Dims 300 300 300\n");
    const auto takesRope = [&] {
        At(8).AskForRope(true);
        return At(8).Character().m_bOnRappel;
    };
    // Shows that he can reach the rope from there. The flag set here must also be gone after the
    // fall, because the second call reads it again.
    EXPECT_TRUE(takesRope());
    At(0).Shoot(At(8), 100);
    ASSERT_TRUE(IsDown(8));
    EXPECT_FALSE(takesRope());
}

TEST_F(Tagging, WhoIsDownPlantsNothing) {
    BeginPlanting();
    Run(1);
    At(8).Shoot(At(0), 100);
    ASSERT_TRUE(IsDown(0));
    Run(4);
    EXPECT_EQ(g_pExplosive->m_nState, BombState::None);
}

TEST_F(Tagging, WhoIsDownDefusesNothing) {
    BeginPlanting();
    RunUntil([] { return g_pExplosive->m_nState == BombState::Planted; });
    // Tells whether this slot is the one defusing. The fall of slot 8 must free that place, or
    // slot 9 could not take over.
    const auto defuse = [&](int slot) {
        At(slot).StandAt({1500, 0, 0});
        At(slot).Say(MSG_CS_REQ_CANDEFUSEC4, GAMEPROTO_CS_REQ_CANDEFUSEC4{});
        return g_pExplosive->IsDefusingUser(static_cast<std::uint8_t>(slot));
    };
    ASSERT_TRUE(defuse(8));
    EXPECT_FALSE(defuse(9)) << "somebody is at it";
    At(0).Shoot(At(8), 100);
    ASSERT_TRUE(IsDown(8));
    EXPECT_FALSE(defuse(8));
    EXPECT_TRUE(defuse(9));
}

TEST_F(Tagging, WhatWasThrownBeforeTheFallStillFlies) {
    BeginTagging();
    MatchClient &anna = At(0), &ben = At(8);
    ben.TakeWeapon(kTargetSlotThrowable1);
    Run(1);
    // Made before the fall and sent 0.2 seconds after it, like a throw whose message was still on
    // its way. The next test sends one after three seconds, when it is refused.
    const GAMEPROTO_CS_THROWGRENADE late{.m_vPosition = ben.Eyes(), .m_nWeaponId = ben.WeaponIn(kTargetSlotThrowable1)};
    anna.Shoot(ben, 100);
    ASSERT_TRUE(IsDown(8));
    Run(0.2f);
    ben.Say(MSG_CS_THROWGRENADE, late);
    EXPECT_EQ(anna.CountHeard(MSG_SC_THROWGRENADE), 1u);
}

TEST_F(Tagging, WhoIsDownThrowsNoMore) {
    BeginTagging();
    MatchClient &anna = At(0), &ben = At(8);
    ben.TakeWeapon(kTargetSlotThrowable1);
    Run(1);
    const std::uint16_t grenade = ben.WeaponIn(kTargetSlotThrowable1);
    anna.Shoot(ben, 100);
    ASSERT_TRUE(IsDown(8));
    Run(3);
    const auto countThrows = [&] {
        ben.Say(MSG_CS_THROWGRENADE, GAMEPROTO_CS_THROWGRENADE{.m_vPosition = ben.Eyes(), .m_nWeaponId = grenade});
        return anna.CountHeard(MSG_SC_THROWGRENADE);
    };
    EXPECT_EQ(countThrows(), 0u);
    HelpUp();
    ASSERT_FALSE(IsDown(8));
    ben.TakeWeapon(kTargetSlotThrowable1);
    Run(1);
    EXPECT_EQ(countThrows(), 1u);
}

TEST_F(Tagging, BombersComeAlsoWhenThePlanterHasLeft) {
    BeginPlanting();
    // Goes frame by frame, for at most 300 / 60 = 5 seconds, and stops in the frame that plants
    // the bomb, so that the planter leaves right afterwards.
    for (int i = 0; i < 300 && g_pExplosive->m_nState != BombState::Planted; ++i) Run(1.0f / 60);
    At(0).Leave();
    Run(1);
    EXPECT_EQ(At(9).CountHeard(MSG_SC_BOMBSCENE_START), 1u);
    EXPECT_FALSE(g_pRoundMgr->m_bRoundStarted);
}

TEST_F(Tagging, TheGpsCallsBombersToWhereItIs) {
    BeginTagging(1);
    MatchClient& anna = At(0);
    // She reports the GPS at her own place, 2100 units from where it lies; that must not bring it
    // within her reach.
    anna.Say(MSG_CS_DROPPED_WEAPONPOS_NOTIFY, GpsRestReport{.m_vPosition = anna.Middle()});
    PickUp(anna, static_cast<std::uint32_t>(keys[0]));
    EXPECT_FALSE(HasGps(0)) << "it isn't there";
    anna.StandAt({2000, 0, 0});
    anna.Say(MSG_CS_DROPPED_WEAPONPOS_NOTIFY, GpsRestReport{.m_vPosition = {2000, 0, 0}});
    PickUp(anna, 99999);
    EXPECT_FALSE(HasGps(0)) << "without a key";
    const auto key = static_cast<std::uint32_t>(keys[0]);
    // 1e10 doesn't fit into the 32-bit integers that hidden places are made of, which end near
    // 2.1e9.
    anna.Say(MSG_CS_PICKUPWEAPONREQ,
             GAMEPROTO_CS_SAFE_PICKUPWEAPONREQ{
                 .m_nWeaponHandle = gps, .m_vPlayer = {1e10f, 0, 0}, .m_nPlayerKey = key, .m_nWeaponKey = key});
    EXPECT_FALSE(HasGps(0)) << "from a place that can't be";
    TakeGps(0);
    ASSERT_EQ(anna.CountHeard(MSG_SC_GPS_ACTIVATE), 1u);
    anna.StandAt({-2000, 0, 0});
    // The bombers come about 90 seconds after the GPS was taken. Here 89.1 have passed, then 89.2
    // when slot 9 is back and hears of less than 1100 ms left, and 90.4 at the check that finds
    // the bombers.
    Run(89);
    EXPECT_EQ(anna.CountHeard(MSG_SC_BOMBSCENE_START), 0u);
    At(9).Leave();
    ASSERT_TRUE(At(9).Enter());
    Run(0.1f);
    const auto late = At(9).Heard<GpsActivateNotice>(MSG_SC_GPS_ACTIVATE);
    ASSERT_FALSE(late.empty());
    EXPECT_LT(late.back().m_nLeft, 1100u);
    Run(1.2f);
    EXPECT_EQ(anna.CountHeard(MSG_SC_BOMBSCENE_START), 1u);
    EXPECT_FALSE(g_pRoundMgr->m_bRoundStarted);
    EXPECT_EQ(g_pRoundMgr->m_TeamTable.GetRoundWins(1), 1) << "the west is the other team's";
    const GameEndImage report = RunToReport();
    Run(5);
    EXPECT_GE(anna.CountHeard(MSC_SC_FIGHTERBOMBER_START), 1u);
    EXPECT_EQ(anna.CountHeard(MSC_SC_FIGHTERBOMBER_BOOM), 3u) << "one each second, for three seconds";
    EXPECT_EQ(anna.CountHeard(MSG_SC_BOMBSCENE_END), 1u);
    EXPECT_EQ(report.m_TaggingTeam[0].m_nRounds[0], 1) << "she had it first";
    EXPECT_EQ(report.m_TaggingTeam[1].m_nRounds[2], 1);
    EXPECT_EQ(report.m_nGPSPickUps[0], 1);
    EXPECT_EQ(report.m_nTaggingRounds, 1);
}

TEST_F(Tagging, TheGpsAlsoCallsBombersBetweenTwoRounds) {
    BeginTagging();
    TakeGps(0);
    // The shots end the round after about 0.1 + 88 + 0.4 = 88.5 seconds with the GPS. Two more
    // seconds pass the 90 while the next round hasn't begun.
    Run(88);
    for (const int slot : {8, 9}) At(1).Shoot(At(slot), 100, 2), Run(0.2f);
    ASSERT_FALSE(g_pRoundMgr->m_bRoundStarted);
    EXPECT_EQ(At(0).CountHeard(MSG_SC_BOMBSCENE_START), 0u);
    Run(2);
    ASSERT_FALSE(g_pRoundMgr->m_bRoundStarted);
    EXPECT_EQ(At(0).CountHeard(MSG_SC_BOMBSCENE_START), 1u);
}

TEST_F(Tagging, WhoOnlyWatchesLeavesTheGpsWhereItLies) {
    observer = 1;
    BeginTagging();
    MatchClient& watcher = At(1);
    watcher.StandAt({2000, 0, 0});
    watcher.Say(MSG_CS_DROPPED_WEAPONPOS_NOTIFY, GpsRestReport{.m_vPosition = {2000, 0, 0}});
    // Drops the notices so far, so the empty list below means that the watcher gets no answer at
    // all, not even a refusal.
    ForgetMessages();
    PickUp(watcher, static_cast<std::uint32_t>(keys[0]));
    EXPECT_FALSE(HasGps(1));
    EXPECT_TRUE(engine.sent.messages.empty());
    watcher.Say(MSG_CS_REQ_CANDEFUSEC4, GAMEPROTO_CS_REQ_CANDEFUSEC4{});
    EXPECT_TRUE(engine.sent.messages.empty());
    TakeGps(0);
}

TEST_F(Tagging, SomebodySeesThePlaceOfTheGps) {
    BeginTagging();
    EXPECT_EQ(At(9).CountHeard(MSG_SC_GPSSPOTTED), 0u);
    // A yaw of -1.57 turns her a quarter to the west, while the GPS lies in the east at x 2000;
    // +1.57 faces it.
    At(0).Say(MSG_CS_GUNDIRROT, GAMEPROTO_CS_GUNDIRROT{.m_vAngles = {0, -1.57f, 0}});
    At(0).StandAt({-500, 0, 0});
    EXPECT_EQ(At(9).CountHeard(MSG_SC_GPSSPOTTED), 0u) << "it lies behind her";
    At(0).Say(MSG_CS_GUNDIRROT, GAMEPROTO_CS_GUNDIRROT{.m_vAngles = {0, 1.57f, 0}});
    At(0).StandAt({-500, 0, 0});
    At(0).StandAt({-500, 0, 0});
    EXPECT_EQ(At(9).CountHeard(MSG_SC_GPSSPOTTED), 1u);
}

}  // namespace
