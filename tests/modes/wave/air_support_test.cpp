// Air strikes, mounted mortars, bombers and surrender polls.
#include "modes/wave/strikes/air_support.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "equipment/weapon.h"
#include "modes/wave/cards/card_weapon.h"
#include "modes/wave/cards/tech_card_registry.h"
#include "modes/wave/replication.h"
#include "modes/wave/strikes/fighter_bomber.h"
#include "modes/wave/surrender_poll.h"
#include "modes/wave/team_stats.h"
#include "modes/wave/wave_rule.h"
#include "player/player_obj.h"
#include "protocol/damage.h"
#include "protocol/fire.h"
#include "protocol/object_messages.h"
#include "protocol/round.h"
#include "protocol/wave.h"
#include "protocol/weapon.h"
#include "rules/round_mgr.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "tests/support/played_match.h"

#include <algorithm>

namespace {

// The first marker serves the team of players 0 and 1, the second that of 8 and 9. A strike takes
// its height and z from the marker but its x from the target.
constexpr const char* kMarkers = R"(
WayPoint
    Name  AirPlaneGR
    Pos   0 3000 -4000
WayPoint
    Name  AirPlaneBL
    Pos   100 3000 4000
)";

/// Players 0 and 1 against 8 and 9.
struct AirSupport : PlayedMatch {
    void BeginWith(std::string_view objects, std::map<int, host::RoomUser> users = {}) {
        Begin({.gameType = kGameTypeWave, .users = std::move(users)}, objects);
        // The times are in milliseconds. A flight over 8000 units takes 8000 * 0.625 = 5000.
        // Blasts 1000 apart over a damage time of 3000 make four, as both ends count.
        ASSERT_TRUE(RunScriptString(R"(
            FighterBoomberActiveScore <- 3; FighterBoomberActiveScoreEasy <- 3;
            BomberMovingTimeRatioByLength <- 0.625; BomberStartWait <- 1000; BomberDamageTime <- 3000;
            BomberDamageGap <- 1000; BomberEffectTime <- 2500; BomberDamageToAI <- 15; BomberDamageToPlayer <- 20;)"));
        WaveAirSupport::GetInstance().StartMatch();
        Run(4);  // nobody is protected any more
        ForgetMessages();
    }
    // Hands the message straight to the air support's handler. Nothing checks that the struct fits
    // the number, so the caller has to pair them correctly.
    template <class Message>
    static void Ask(const MatchClient& player, MessageNumber number, Message message) {
        WaveAirSupport::GetInstance().OnClientMessage(player.Client(), Pack(number, message));
    }
    static void Target(const MatchClient& player, const LTVector& target) {
        Ask(player, MSC_CS_FIGHTERBOMBER_TARGET_SELECT, GAMEPROTO_CS_FIGHTERBOMBER_TARGET_SELECT{.m_vTarget = target});
    }
    // Team 0 is that of players 0 and 1, team 1 that of 8 and 9. The message goes to the first
    // object of that name, and at(0) throws if there is none.
    static void GiveMortar(const char* name, std::uint32_t team) {
        MessageWriter enable = Pack(kObjectMessageEnable);
        enable.WriteBits(team, 8);
        g_pServer->SendToObject(enable, {}, g_pServer->FindObjects(name).at(0));
    }
    static std::size_t CountOffers(const MatchClient& player) {
        return player.CountHeard(MSC_SC_FIGHTERBOMBER_TARGET_SELECT_ACK);
    }
};

TEST_F(AirSupport, IsOfferedForEachSoManyKills) {
    BeginWith(kMarkers);
    // Marks are checked once after all the kills are added, so a call with several kills is seen
    // as a single jump.
    const auto kill = [&](const MatchClient& player, int times) {
        for (int i = 0; i < times; ++i) WaveTeamStats::GetInstance().AddBomberCall(&player.Character());
        WaveAirSupport::GetInstance().CheckMarks();
    };
    kill(At(0), 2);
    EXPECT_EQ(CountOffers(At(0)), 0u);
    // 2 + 6 = 8 kills pass the marks at 3 and 6 together. The offer goes to the whole team, so
    // player 1 hears it without a kill of his own.
    kill(At(0), 6);
    EXPECT_EQ(CountOffers(At(0)), 1u) << "a jump over several marks is one offer";
    EXPECT_EQ(CountOffers(At(1)), 1u);
    EXPECT_EQ(CountOffers(At(8)), 0u);
    // Player 0 comes to 11 and passes the mark at 9, which makes his team's second offer. Player 8
    // comes to 3 and earns his team its first.
    for (const int slot : {0, 8})
        for (int i = 0; i < 3; ++i) WaveTeamStats::GetInstance().AddBomberCall(&At(slot).Character());
    WaveAirSupport::GetInstance().CheckMarks();
    EXPECT_EQ(CountOffers(At(0)), 2u);
    EXPECT_EQ(CountOffers(At(8)), 1u);

    WaveAirSupport::GetInstance().StartMatch();  // also when a round begins anew, and the kills stay
    // The kills are still 11 and 3. If the new start forgot which marks had been passed, both
    // teams would get another offer here.
    WaveAirSupport::GetInstance().CheckMarks();
    EXPECT_EQ(CountOffers(At(0)), 2u);
    EXPECT_EQ(CountOffers(At(8)), 1u);
}

TEST_F(AirSupport, BombsWhatStandsAtTheTarget) {
    constexpr int kComputer = 10;
    auto users = Users({0, 8, 9, kComputer});
    users[kComputer].isComputer = true;
    BeginWith(kMarkers, std::move(users));
    CCharacter& computer = *GetCharacterInSlot(kComputer);
    g_pServer->SetPosition(computer.m_hObject, {500, 90, 500});
    MatchClient &caller = At(8), &friendly = At(9), &enemy = At(0);
    // The friend stands at the target itself, the computer 500 from it and the enemy 1000 from it.
    // All three are within reach of the blasts.
    friendly.StandAt({500, 0, 0});
    enemy.StandAt({-500, 0, 0});
    caller.StandAt({500, 0, 1900});
    Target(caller, {500, 0, 0});
    Run(0.1f);
    EXPECT_EQ(enemy.CountHeard(MSC_SC_FIGHTERBOMBER_START), 0u) << "nobody has offered him a strike";

    WaveAirSupport::GetInstance().OfferAirStrike(1);
    // One offer pays for one strike, so the second choice of a target changes nothing: a single
    // finish message and a single call on the record.
    Target(caller, {500, 0, 0});
    Target(caller, {500, 0, 0});
    EXPECT_EQ(caller.CountHeard(MSC_SC_FIGHTERBOMBER_TARGET_SELECT_FINISH), 1u);
    EXPECT_EQ(WaveTeamStats::GetInstance().GetStrikeCalls(8), 1);
    // Just past the BomberStartWait of 1000, so the plane has been announced but has done no
    // damage yet.
    Run(1.05f);
    const auto starts = enemy.Heard<GAMEPROTO_SC_FIGHTERBOMBER_START>(MSC_SC_FIGHTERBOMBER_START);
    ASSERT_EQ(starts.size(), 1u);
    EXPECT_EQ(starts[0].m_nOwner, 8);
    // The x of 500 is the target's and not the 100 of the marker. The plane leaves from the
    // marker's z of 4000 and flies to the opposite side at -4000.
    EXPECT_EQ(starts[0].m_vStart, (LTVector{500, 3000, 4000}));
    EXPECT_EQ(starts[0].m_vEnd, (LTVector{500, 3000, -4000}));
    EXPECT_EQ(starts[0].m_nFlightTime, 5000u);
    EXPECT_EQ(enemy.CountHeard(MSC_SC_FIGHTERBOMBER_BOOM), 1u);
    EXPECT_EQ(enemy.Character().m_nHealth, 100);

    // Now 4.25 seconds after the call, three blasts have fallen. The enemy has lost 45 and is at
    // 55; the fourth comes within the next second.
    Run(3.2f);
    EXPECT_EQ(enemy.Character().m_nHealth, 100 - 3 * 15);
    // A person on the caller's side takes 20 / 5 = 4 a blast, 12 in all, while a computer there
    // takes 15 / 5 = 3, 9 in all.
    EXPECT_EQ(friendly.Character().m_nHealth, 100 - 3 * 20 / 5) << "as all blasts of his own side";
    EXPECT_EQ(computer.m_nHealth, 100 - 3 * 15 / 5) << "also of their side, but no person";
    Run(1);
    EXPECT_EQ(enemy.Character().m_nHealth, 100 - 4 * 15);
    // Lets the strike run out before the messages are forgotten, so anything heard in the next two
    // seconds would come from a plane that is still there.
    Run(2);
    ForgetMessages();
    Run(2);
    EXPECT_EQ(enemy.Character().m_nHealth, 100 - 4 * 15);
    EXPECT_EQ(enemy.CountHeard(MSC_SC_FIGHTERBOMBER_START), 0u) << "it is gone";
}

TEST_F(AirSupport, TellsNewcomersWhereAircraftComeFrom) {
    BeginWith(kMarkers);
    At(9).Leave();
    ForgetMessages();
    ASSERT_TRUE(At(9).Enter());
    Run(0.5f);
    std::vector<MessageReader> places = Heard(At(9).Client(), MSG_SC_AIRPLANE_INFO);
    ASSERT_EQ(places.size(), 1u);
    // The first place told is that of the first team's marker, although the newcomer is on the
    // other team.
    EXPECT_EQ(places[0].ReadDirection(), (LTVector{0, 3000, -4000}));
}

TEST_F(AirSupport, EndsWithItsCaller) {
    BeginWith(kMarkers);
    At(0).StandAt({});
    WaveAirSupport::GetInstance().OfferAirStrike(1);
    Target(At(8), {});
    // Long enough for one of the four blasts. The caller leaves before the second, and the health
    // of 85 must then stay as it is.
    Run(2.2f);
    EXPECT_EQ(At(0).Character().m_nHealth, 100 - 15);
    At(8).Leave();
    Run(4);
    EXPECT_EQ(At(0).Character().m_nHealth, 100 - 15);
    EXPECT_EQ(WaveTeamStats::GetInstance().GetStrikeCalls(8), 0) << "the next one in his slot has called none";
}

TEST_F(AirSupport, SendsThreePlanesToTheBoss) {
    BeginWith("");
    // This strike needs no markers, as the map is empty. Each plane has a path of its own, but
    // there is one BOOM for all three, and the score goes to the caller alone.
    FighterBomberManager::GetInstance().CallStrikeEC(&At(0).Character(), {0, 0, 1000}, 500, 7);
    Run(4);
    const auto starts = At(8).Heard<GAMEPROTO_SC_FIGHTERBOMBER_START>(MSC_SC_FIGHTERBOMBER_START);
    ASSERT_EQ(starts.size(), 3u);
    EXPECT_EQ(starts[0].m_vStart, (LTVector{0, 8000, -5000}));
    EXPECT_NEAR(starts[0].m_vEnd.x, 0, 1);
    // The path is 25000 long in z, from -5000 to 20000. The other two planes turn off by 15
    // degrees to either side, whose sine is 0.258819, so they end about 6470 to the left and
    // right.
    EXPECT_NEAR(starts[0].m_vEnd.z, 20000, 1);
    EXPECT_NEAR(starts[1].m_vEnd.x, -25000 * 0.258819f, 5);
    EXPECT_NEAR(starts[2].m_vEnd.x, 25000 * 0.258819f, 5);
    EXPECT_EQ(At(8).CountHeard(MSC_SC_FIGHTERBOMBER_BOOM), 1u);
    EXPECT_EQ(At(0).CountHeard(MSG_SC_AI_BOSS_EVENT_SCORE), 1u);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI_BOSS_EVENT_SCORE), 0u);
}

TEST_F(AirSupport, FiresEachMortarForTheOneWhoSitsAtIt) {
    BeginWith(R"(
CMountedMortar
    Name             Mortar
    Pos              0 50 0
    MountedType      1
    LocationTrigger  Place
    LocationWeapon   Place
WorldModel
    Name  Place
    Pos   0 50 0
    Dims  100 50 100
CMountedMortar
    Name             FarMortar
    Pos              900 50 0
    MountedType      1
    LocationTrigger  FarPlace
    LocationWeapon   FarPlace
WorldModel
    Name  FarPlace
    Pos   900 50 0
    Dims  100 50 100
)");
    MatchClient &gunner = At(0), &other = At(8);
    // Puts the player in place first and then sends the use directly to the mortar object, as if
    // the player had sent it.
    const auto sitDown = [](MatchClient& player, const char* mortar, const LTVector& place) {
        player.StandAt(place);
        MessageWriter use;
        use.WriteBits(5, 32);
        use.WriteBits(1, 1);
        g_pServer->SendToObject(use, player.Object(), g_pServer->FindObjects(mortar).at(0));
    };
    const auto aim = [](const MatchClient& player, std::uint8_t slot) {
        Ask(player, MSG_CS_MORTAR_TARGETTING, GAMEPROTO_SC_MORTAR_FIRE{.m_nPlayer = slot, .m_nValue = 77});
    };
    const auto fire = [](const MatchClient& player) {
        WaveAirSupport::GetInstance().OnClientMessage(player.Client(), Pack(MSG_CS_MORTAR_FIRE_REQ));
    };
    // Aiming is refused twice, first because he doesn't sit at a mortar and then because his team
    // hasn't won it.
    aim(gunner, 0);
    EXPECT_EQ(other.CountHeard(MSG_SC_MORTAR_READY), 0u);
    sitDown(gunner, "Mortar", {});
    aim(gunner, 0);
    EXPECT_EQ(other.CountHeard(MSG_SC_MORTAR_READY), 0u) << "his team hasn't won it";
    GiveMortar("Mortar", 0);
    GiveMortar("FarMortar", 1);
    MatchClient& newcomer = At(9);
    newcomer.Leave();
    // Counted while player 9 is away. He has heard the same enable messages as player 8 before
    // leaving, so entering again adds exactly two, one for each mortar.
    const std::size_t told = other.CountHeard(MSG_SC_ENABLE_MOUNTED_WEAPON);
    ASSERT_TRUE(newcomer.Enter());
    EXPECT_EQ(newcomer.CountHeard(MSG_SC_ENABLE_MOUNTED_WEAPON), told + 2) << "he knows both mortars";
    EXPECT_EQ(other.CountHeard(MSG_SC_ENABLE_MOUNTED_WEAPON), told);
    // He has to sit down again, since his first attempt came before the team had won the mortar.
    sitDown(gunner, "Mortar", {});
    // Player 8 gives slot 0 as his own but sits nowhere. Only one ready message follows from the
    // two calls, so what counts is who sends and not the slot he names.
    aim(other, 0);
    aim(gunner, 0);
    ASSERT_EQ(other.CountHeard(MSG_SC_MORTAR_READY), 1u);
    fire(other);
    // The one who is hit reports the damage himself and names the gunner. The report is accepted
    // only once that gunner has fired, so it leaves the health at 100 at first and takes 10 later.
    const auto reportHit = [&] {
        other.Say(MSG_CS_DAMAGE, GAMEPROTO_CS_DAMAGE{.m_nWeaponId = 101,
                                                     .m_nDamage = 10,
                                                     .m_nDamageType = kDamageMortar,
                                                     .m_nAttacker = gunner.Slot(),
                                                     .m_bSelf = true});
        return other.Character().m_nHealth;
    };
    EXPECT_EQ(reportHit(), 100) << "nobody has fired";
    sitDown(other, "FarMortar", {900, 0, 0});
    aim(other, 8);
    ASSERT_EQ(other.CountHeard(MSG_SC_MORTAR_READY), 2u);
    // The latest aim counts for everybody. Since player 8 has aimed in between, this request is
    // dropped and the gunner must aim anew.
    fire(gunner);
    EXPECT_EQ(other.CountHeard(MSG_SC_MORTAR_FIRE_ACK), 0u) << "the other one has aimed since";
    aim(gunner, 0);
    // Five requests against three shells: the last two come to nothing.
    for (int i = 0; i < 5; ++i) fire(gunner);
    EXPECT_EQ(reportHit(), 90);
    const auto shots = other.Heard<GAMEPROTO_SC_MORTAR_FIRE>(MSG_SC_MORTAR_FIRE_ACK);
    ASSERT_EQ(shots.size(), 3u) << "it has no more";
    EXPECT_EQ(shots[0].m_nValue, 77u);
    // Both counters stand at 3 after three shells, though the one accepted hit has taken just 10
    // health and nobody has died.
    EXPECT_EQ(gunner.Character().m_WaveStats.m_nMortarKill, 3);
    EXPECT_EQ(gunner.Character().m_WaveStats.m_nMortarUse, 3);
    EXPECT_EQ(other.CountHeard(MSG_SC_MORTAR_FIRE_END), 1u);
}

struct Mortars : AirSupport {
    /// She sits at one of her team and has aimed.
    void BeginAtMortar() {
        BeginWith(R"(
CMountedMortar
    Name             Mortar
    MountedType      1
    LocationTrigger  Place
    LocationWeapon   Place
WorldModel
    Name  Place
    Pos   0 50 0
    Dims  100 50 100
)");
        // The order matters: his team must own the mortar before he can sit at it, and he must sit
        // before he can aim.
        GiveMortar("Mortar", 0);
        SitDown(At(0));
        At(0).Say(MSG_CS_MORTAR_TARGETTING, GAMEPROTO_SC_MORTAR_FIRE{.m_nPlayer = 0});
    }
    static void SitDown(MatchClient& player) {
        player.StandAt({});
        player.Say(MSG_CS_USE_MOUNTED_WEAPON_REQ,
                   GAMEPROTO_CS_MOUNTED_WEAPON_SITE_REQ{.m_hUser = player.Object(),
                                                        .m_hWeapon = g_pServer->FindObjects("Mortar").at(0)});
    }
    // Asks for more shots than the three shells allow. The result is what player 1 has heard since
    // the match was set up, so shots fired before the call are included.
    std::size_t FireAll() {
        for (int shots = 0; shots < 5; ++shots) At(0).Say(MSG_CS_MORTAR_FIRE_REQ);
        return At(1).CountHeard(MSG_SC_MORTAR_FIRE_ACK);
    }
};

/// He has two shells left when two enemies die of the first.
TEST_F(Mortars, GetNoShellsWithALevel) {
    BeginAtMortar();
    MatchClient& gunner = At(0);
    const CWeapon* const rifle = GetWeapon(gunner.Character().GetStowedWeaponIfLent());
    // Uses the first shell. The two enemies then report deadly hits from it, which lifts the
    // gunner to level 2.
    gunner.Say(MSG_CS_MORTAR_FIRE_REQ);
    for (const int enemy : {8, 9})
        At(enemy).Say(MSG_CS_DAMAGE, GAMEPROTO_CS_DAMAGE{.m_nWeaponId = 822,
                                                         .m_nDamage = 100,
                                                         .m_nDamageType = kDamageMortar,
                                                         .m_nAttacker = gunner.Slot(),
                                                         .m_bSelf = true});
    ASSERT_EQ(FindPlayerReplicationInfo(gunner.Object())->m_Level, 2);
    // One shot before and two now. If the new level refilled the mortar as it does the rifle, more
    // than three would be heard.
    EXPECT_EQ(FireAll(), 3u);
    gunner.Say(MSG_CS_RELEASE_MOUNTED_WEAPON_REQ);
    ASSERT_EQ(gunner.Character().m_pWeapon, rifle);
    EXPECT_GT(rifle->m_fAmmoRate, 0) << "it holds more now";
}

/// His client doesn't get up when his team has lost it.
TEST_F(Mortars, AreFreeForTheTeamThatWinsThemNext) {
    BeginAtMortar();
    MatchClient &gunner = At(0), &winner = At(8);
    gunner.Say(MSG_CS_MORTAR_FIRE_REQ);
    g_pServer->SendToObject(Pack(kObjectMessageDisable), {}, g_pServer->FindObjects("Mortar").at(0));
    GiveMortar("Mortar", 1);
    // The 1 is the shot from before the mortar changed hands; all five new requests fail.
    EXPECT_EQ(FireAll(), 1u) << "it isn't his any more";
    // He walks off without a release message. The mortar must still be free, or the winner could
    // not sit down and be lent the weapon.
    gunner.StandAt({1500, 0, 1000});
    SitDown(winner);
    EXPECT_TRUE(winner.Character().m_bLentWeapon);
}

/// A shock gun has more rounds, a Juggernaut's plate has none.
TEST_F(Mortars, ShootWithTheirOwnShellsWhateverCardIsUsed) {
    BeginAtMortar();
    MatchClient& gunner = At(0);
    const CPlayerObj& character = gunner.Character();
    FindPlayerReplicationInfo(gunner.Object())->m_Level = 20;
    // Each round plays a card, asks for a shot while the card's weapon is in hand and goes back to
    // the mortar. With the five requests below that makes seven, and still no more than three
    // shells.
    for (const TechCardType card : {kCardJuggernaut, kCardShock}) {
        ASSERT_TRUE(ReplaceTechCard(&gunner.Character(), card));
        gunner.Say(MSG_CS_TECHCARD_ACTIVE_PLAY);
        Run(0.1f);
        ASSERT_TRUE(HoldsCardWeapon(&character));
        gunner.Say(MSG_CS_MORTAR_FIRE_REQ);
        gunner.TakeWeapon(kTargetSlotPrimary);
        EXPECT_EQ(character.m_nCurrentWeaponSlot, kTargetSlotPrimary) << "he goes back to the mortar, card " << card;
    }
    EXPECT_EQ(FireAll(), 3u);
    gunner.Say(MSG_CS_RELEASE_MOUNTED_WEAPON_REQ);
    EXPECT_EQ(character.m_nCurrentWeaponSlot, kTargetSlotPrimary);
}

/// Four against two, long after the start.
struct SurrenderPolls : PlayedMatch {
    // Slots 0 to 3 are one team, 8 and 9 the other. The play time is set after Begin and counts
    // upwards: at 900 a poll may be asked for, at 800 it is still too early.
    void BeginLate(int gameType = kGameTypeWave, int observer = kNoPlayer) {
        host::Room room{.gameType = gameType};
        for (const int slot : {0, 1, 2, 3, 8, 9}) room.users[slot] = {.character = 1, .weapons = {101, 108, 110, 112}};
        if (observer != kNoPlayer) room.users[observer].isObserver = true;
        Begin(room);
        g_pRoundMgr->m_fRoundPlayTime = 900;
    }
    static void Request(const MatchClient& player, std::uint8_t team) {
        WaveSurrenderPoll::GetInstance().OnClientMessage(
            player.Client(), Pack(MSG_CS_SURRENDER_POLL_REQUEST,
                                  GAMEPROTO_CS_SURRENDER_POLL_REQUEST{.m_Text = "Anna", .m_nTeam = team}));
    }
    // The slot claimed in the message can differ from that of the sender, which lets a test show
    // that a player can't vote for somebody else.
    static void Vote(const MatchClient& player, bool agrees, std::uint8_t claimed) {
        WaveSurrenderPoll::GetInstance().OnClientMessage(
            player.Client(),
            Pack(MSG_CS_SURRENDER_POLL_SELECT,
                 GAMEPROTO_CS_SURRENDER_POLL_SELECT{.m_nTeam = 0, .m_nPlayer = claimed, .m_bAgrees = agrees}));
    }
    std::vector<SurrenderResult> Results(const MatchClient& player) const {
        std::vector<SurrenderResult> results;
        for (const auto& result :
             Heard<GAMEPROTO_SC_SURRENDER_POLL_RESULT>(player.Client(), MSG_SC_SURRENDER_POLL_RESULT))
            results.push_back(result.m_nResult);
        return results;
    }
};

TEST_F(SurrenderPolls, PassOnceOnlyOneHasNotAgreed) {
    BeginLate();
    Request(At(0), 1);  // whatever he says, he asks his own team
    EXPECT_EQ(At(3).CountHeard(MSG_SC_SURRENDER_POLL_START), 1u);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_SURRENDER_POLL_START), 0u);
    // A vote from the other team that claims slot 1 has no effect.
    Vote(At(8), true, 1);
    // Claims slot 2. Were it counted for that player, three of four would agree after the next
    // vote and the poll would pass too soon.
    Vote(At(0), true, 2);
    Vote(At(1), true, 1);
    EXPECT_EQ(Results(At(2)), (std::vector{SurrenderResult::VoteCounted, SurrenderResult::VoteCounted}));
    EXPECT_EQ(GetWaveRule()->m_nTeamPoints[1], 0);
    // With two of four agreed, two are missing. Once player 2 is gone it is two of three, so the
    // poll passes without a further vote and the other team gets 3 points.
    At(2).Leave();
    EXPECT_EQ(Results(At(8)), std::vector{SurrenderResult::Passed});
    EXPECT_EQ(GetWaveRule()->m_nTeamPoints[1], 3);
}

TEST_F(SurrenderPolls, WaitForTheirTimeAndFailAfterIt) {
    BeginLate();
    g_pRoundMgr->m_fRoundPlayTime = 800;
    Request(At(0), 0);
    EXPECT_EQ(Results(At(0)), std::vector{SurrenderResult::TooEarly});
    g_pRoundMgr->m_fRoundPlayTime = 900;
    Request(At(0), 0);
    // Two of four refuse, which rules out a pass, yet the poll goes on until its time is up.
    Vote(At(1), false, 1);
    Vote(At(2), true, 2);
    Vote(At(3), false, 3);
    EXPECT_TRUE(WaveSurrenderPoll::GetInstance().IsRunning(0));
    ForgetMessages();
    // Just over the 30 seconds that a poll may take. Asking again right after the failure gives
    // TooSoon, which is about the last poll, while TooEarly is about the match.
    Run(30.2f);
    EXPECT_EQ(Results(At(1)), std::vector{SurrenderResult::Failed});
    Request(At(1), 0);
    EXPECT_EQ(Results(At(1)).back(), SurrenderResult::TooSoon);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_SURRENDER_POLL_RESULT), 0u);
}

TEST_F(SurrenderPolls, AreNotForObservers) {
    BeginLate(kGameTypeWave, 9);
    // If the observer could ask, his team of two would lack just one vote and surrender at once.
    // The points of the other team show that it hasn't.
    Request(At(9), 1);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_SURRENDER_POLL_START), 0u);
    EXPECT_EQ(GetWaveRule()->m_nTeamPoints[0], 0);
}

struct Surrenders : SurrenderPolls, testing::WithParamInterface<int> {};

TEST_P(Surrenders, EndTheMatchForGood) {
    // Counts the leaver reports among the messages to the server app, known by their first 8 bits.
    // It looks at all messages kept so far, so the number adds up over the test.
    const auto countLeavers = [&] {
        constexpr std::uint32_t kLeaverReport = 11;
        return std::ranges::count_if(engine.sent.messages, [](const SentMessage& message) {
            return message.to == SentMessage::To::ServerApp && message.Reader().ReadBits(8) == kLeaverReport;
        });
    };
    BeginLate(GetParam());
    At(3).Leave();
    Run(1);
    // The request alone is enough, as the one who asks counts as agreeing and only one of the two
    // is left.
    Request(At(8), 1);  // one of two is enough
    Run(1);
    ASSERT_TRUE(GetWaveRule()->m_bGameOver);
    // All three who remain on the winning side try to surrender after the end. The result must
    // stay 3 to 0 for them.
    Request(At(0), 0);
    Vote(At(1), true, 1);
    Vote(At(2), true, 2);
    // He leaves after the surrender but before the report, and still counts as a leaver. With
    // player 3 that makes two, while player 2, who goes after the report, adds none.
    At(9).Leave();
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nWinner, 0);
    EXPECT_EQ(report.m_nWinnerScore, 3u);
    EXPECT_EQ(report.m_nLoserScore, 0u);
    EXPECT_EQ(report.m_nUserNumber[3], -1);
    EXPECT_EQ(countLeavers(), 2);
    At(2).Leave();
    EXPECT_EQ(countLeavers(), 2) << "he stands in the other one";
}

INSTANTIATE_TEST_SUITE_P(Wave, Surrenders,
                         testing::Values(kGameTypeWave, kGameTypeSuperSoldierTD, kGameTypeSuperSoldierTM));

}  // namespace
