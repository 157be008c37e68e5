/*
 * Plays matches of the spy mode with simulated clients: how spies are appointed, hidden and
 * exposed, how rounds end, and what the bomb and the final report do. Which slot becomes a spy or
 * gets the bomb is not fixed, so the tests look the players up by team and state after BeginRound.
 * They then act through the clients and compare the messages heard, the reports to the server
 * application and the shared g_pRoundMgr and g_pExplosive. A role that was looked up holds for its
 * round and must be looked up again in the next.
 */
#include "character/damage_types.h"
#include "equipment/explosive.h"
#include "modes/team/spy/player.h"
#include "protocol/game_end.h"
#include "protocol/items.h"
#include "protocol/notices.h"
#include "protocol/player.h"
#include "protocol/presence.h"
#include "protocol/record_image.h"
#include "protocol/round.h"
#include "protocol/spy.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "shell/random.h"
#include "shell/utils.h"
#include "tests/support/played_match.h"
#include "tests/support/reports.h"
#include "world/damage_site.h"

#include <set>

namespace {

// The sample's start points lie far apart, and the bomb can be planted anywhere.
constexpr const char* kLevel =
    "box -2000 -50 -3000 2000 0 3000\nC4AreaObject\n Name Site\n Pos 0 50 0\n Index 0\n Dims 3000 200 3000\n"
    "DamageSite\n Name Acid\n Pos 0 9000 0\n Dimension 1 1 1\n";
constexpr float kRoundTime = 120, kActivityTime = 10;  // of the sample's script

class Spies : public PlayedMatch {
protected:
    // Returns 4 s into the round, which the tests have to count in when they work with the times
    // above.
    void BeginRound(std::initializer_list<int> slots = {0, 1, 2, 8, 9, 10}) {
        host::Room room{.gameType = kGameTypeSpy, .rounds = 2};
        room.users = Users(slots);
        Begin(room, kLevel);
        Run(4);  // at first nothing hurts
    }
    static SpyPlayerCtrlr& Player(const MatchClient& client) {
        return dynamic_cast<SpyPlayerCtrlr&>(client.Character());
    }
    // Skips the dead, so calling it again after a kill yields the next one. Throws when nobody
    // fits, which ends the test at once.
    MatchClient& Find(int team, bool isSpy) const {
        for (const auto& [slot, user] : room.users)
            if (user.team == team && At(slot).IsAlive() && Player(At(slot)).IsSpy() == isSpy) return At(slot);
        throw std::runtime_error("there is none");
    }
    int CountSpies() const {
        int count = 0;
        for (const auto& [slot, user] : room.users) count += Player(At(slot)).IsHiddenSpy();
        return count;
    }
    MatchClient& FindCarrier() const {
        for (const int slot : {0, 1, 2})
            if (At(slot).HasWeapon(kTargetSlotBomb)) return At(slot);
        throw std::runtime_error("nobody has the bomb");
    }
    // Doesn't check that the bomb is planted, because one test plants in the pause and expects it
    // to come to nothing. It takes 4.5 s.
    void Plant(MatchClient& carrier) {
        carrier.TakeWeapon(kTargetSlotBomb);
        Run(1);
        carrier.Animate("M-shoot-c4-upper", MatchClient::kUpperBody);
        Run(3.5f);
    }
    /// With what he has: spies have no ammunition.
    void Stab(MatchClient& killer, MatchClient& victim) {
        killer.TakeWeapon(kTargetSlotMelee);
        Run(1);
        killer.StandAt(victim.Feet() + LTVector{60, 0, 0});
        Run(0.2f);
        killer.Shoot(victim, 20);
        Run(0.2f);
    }
    /// The last one to the server application.
    GAMEPROTO_SC_SPY_CHANGE HearReport() const {
        const auto reports = ReadReports<GAMEPROTO_SC_SPY_CHANGE>(engine, AppNotice::Spies);
        return reports.empty() ? GAMEPROTO_SC_SPY_CHANGE{} : reports.back();
    }
    /// The last one that the client has heard of each player.
    std::map<int, std::string> HearNames(const MatchClient& client, std::uint32_t number) const {
        std::map<int, std::string> names;
        for (const auto& name : client.Heard<GAMEPROTO_SC_SPY_SUBCALLNAME_INFO>(number))
            names[name.m_nPlayer] = std::string_view(name.m_Name);
        return names;
    }
};

TEST_F(Spies, CarryEachOthersNamesAndChangePlaces) {
    BeginRound();
    ASSERT_EQ(CountSpies(), 2);
    MatchClient &first = Find(0, true), &second = Find(1, true), &witness = Find(0, false);
    EXPECT_EQ(Player(first).GetPartnerIndex(), second.Slot());
    // The spies have swapped start points: the one of team 0 starts beyond z 2000, where team 1
    // belongs, and the one of team 1 beyond -2000, like the witness.
    EXPECT_GT(first.Feet().z, 2000) << "team 0 starts at the other side";
    EXPECT_LT(second.Feet().z, -2000);
    EXPECT_LT(witness.Feet().z, -2000);

    MatchClient& guest = Find(1, false);  // he hears all of it again
    guest.Leave();
    ForgetMessages();
    ASSERT_TRUE(guest.Enter());
    Run(1);
    // One message carries each player's own name, the other the name he passes under, which for a
    // spy is his partner's.
    auto names = HearNames(guest, MSG_SC_SPY_SUBCALLNAME), others = HearNames(guest, MSG_SC_THIRD_CALLNAME);
    std::set<std::string> different;
    for (const auto& [slot, name] : names) {
        EXPECT_TRUE(name.starts_with(slot < 8 ? "BlackList" : "GlobalRisk")) << name;
        different.insert(name);
    }
    EXPECT_EQ(different.size(), 6u);
    EXPECT_EQ(others[first.Slot()], names[second.Slot()]);
    EXPECT_EQ(others[second.Slot()], names[first.Slot()]);
    EXPECT_EQ(others[witness.Slot()], "");
    EXPECT_FALSE(guest.IsAlive()) << "he waits for the next round";
    EXPECT_EQ(guest.CountHeard(MSG_SC_SPY_ACTIVITY_INFO), 1u);

    // Nobody dies, so the round runs out its 120 s and goes to team 1, to which both the guest and
    // the second spy belong. The spy must earn more than a player who was out.
    RunUntil([&] { return guest.CountHeard(MSG_SC_ROUNDEND) > 0; }, kRoundTime);
    const auto& records = g_pRoundMgr->m_EPMgr.m_Records;
    const auto getEP = [&](const MatchClient& client) {
        return std::ranges::find(records, client.Character().m_nUsn, &EPUserRecord::m_nUserNumber)->m_nRoundEP;
    };
    EXPECT_GT(getEP(guest), 0) << "his team has won, also without him";
    EXPECT_GT(getEP(second), getEP(guest));
}

TEST_F(Spies, AreSafeUntilTheyAttack) {
    BeginRound();
    MatchClient &spy = Find(0, true), &enemy = Find(1, false);
    enemy.Shoot(spy, 30);
    EXPECT_EQ(spy.Character().m_nHealth, 100);
    DamageStruct{.m_eDamageType = kDamageShot}.Send(spy.Object(), enemy.Object());
    EXPECT_TRUE(Player(spy).IsHiddenSpy()) << "it didn't hurt";
    ForgetMessages();
    Stab(spy, enemy);
    EXPECT_LT(enemy.Character().m_nHealth, 100);
    EXPECT_EQ(Player(spy).m_nSpyState, SpyState::Exposed);
    const GAMEPROTO_SC_SPY_CHANGE report = HearReport();
    // The report holds user numbers, 100 plus the slot, with -1 where a team has no exposed spy.
    // The spy of team 1 stays listed among the spies.
    EXPECT_EQ(report.m_nExposedSpies, (std::array{100 + spy.Slot(), -1}));
    EXPECT_EQ(report.m_nSpies[1], 100 + Find(1, true).Slot());
    EXPECT_EQ(HearNames(enemy, MSG_SC_THIRD_CALLNAME)[spy.Slot()], "SPY");
    enemy.Shoot(spy, 30);
    EXPECT_LT(spy.Character().m_nHealth, 100);
}

TEST_F(Spies, AreKnownWithoutTheirTeamAlsoWhenNoRoundCanEnd) {
    BeginRound();
    MatchClient &spy = Find(0, true), &killer = Find(1, false);
    // Keeps the round from ending when his mates are dead, so the exposure must come from the loss
    // of the team itself.
    g_pRoundMgr->m_bNoForceEnd = true;
    for (int mate = 0; mate < 2; ++mate) Kill(killer, Find(0, false));
    Run(0.2f);
    EXPECT_EQ(Player(spy).m_nSpyState, SpyState::Exposed);
}

TEST_F(Spies, BeginToActAfterAWhile) {
    BeginRound();
    // 4 + 5 = 9 s is short of the 10 s; 2 s more lead past them.
    Run(kActivityTime - 5);
    MatchClient& spy = Find(0, true);
    EXPECT_EQ(spy.CountHeard(MSG_SC_SPY_ACTIVITY_INFO), 0u);
    Run(2);
    const auto activity = spy.Heard<GAMEPROTO_SC_SPY_ACTIVITY_INFO>(MSG_SC_SPY_ACTIVITY_INFO);
    ASSERT_EQ(activity.size(), 1u);
    EXPECT_TRUE(activity[0].m_bBegun);
    EXPECT_EQ(Player(spy).m_nSpyState, SpyState::Active);
}

TEST_F(Spies, KeepTheirNameWhenTheyAskAgain) {
    BeginRound();
    MatchClient& spy = Find(0, true);
    Stab(spy, Find(1, false));
    ASSERT_FALSE(Player(spy).IsHiddenSpy());
    // Both finish loading a second time: the spy first, which must not hide him again, then a
    // listener, to whom the names are sent anew.
    spy.FinishLoading();
    ForgetMessages();
    At(8).FinishLoading();
    EXPECT_EQ(HearNames(At(8), MSG_SC_THIRD_CALLNAME)[spy.Slot()], "SPY");
}

TEST_F(Spies, AreAppointedWhenATeamsLastOneHasLeft) {
    BeginRound({0, 1, 2, 3, 8, 9, 10});
    Find(0, true).Leave();
    // 4 + 130 s is beyond the first round's 120 s, so this sees the second round, for which team 0
    // must have been given a new spy.
    Run(kRoundTime + 10);
    EXPECT_EQ(CountPlayers(
                  IsLiving,
                  [](const CCharacter& player) { return dynamic_cast<const SpyPlayerCtrlr&>(player).IsHiddenSpy(); }),
              2);
}

TEST_F(Spies, AreNotThereWhenFewPlay) {
    // Two on each side are too few; with three, as in the default, each team has a spy. The wait
    // goes past the 10 s, so an announcement would have come.
    BeginRound({0, 1, 8, 9});
    EXPECT_EQ(CountSpies(), 0);
    EXPECT_LT(At(0).Feet().z, -2000);
    Run(kActivityTime);
    EXPECT_EQ(At(0).CountHeard(MSG_SC_SPY_ACTIVITY_INFO), 0u);
}

TEST_F(Spies, ARoundEndsWithATeamAndTheMatchWithTheReport) {
    BeginRound();
    for (int round = 0; round < 2; ++round) {
        SCOPED_TRACE(round);
        ASSERT_EQ(CountSpies(), 2);
        const auto carriesBomb = [&](const auto& user) { return At(user.first).HasWeapon(kTargetSlotBomb); };
        EXPECT_EQ(std::ranges::count_if(room.users, carriesBomb), 1);
        MatchClient &hidden = Find(0, true), &killer = Find(0, false);
        std::vector<MatchClient*> enemies;
        for (const int slot : {8, 9, 10}) enemies.push_back(&At(slot));
        // Puts the enemy spy behind his mates: while they live he is hidden and shots don't hurt
        // him, so the kills work just in this order.
        std::ranges::stable_partition(enemies, [](const MatchClient* enemy) { return !Player(*enemy).IsSpy(); });
        ForgetMessages();
        auto& acid = *FindObject<DamageSite>(FindFirstObject("Acid"));
        EXPECT_FALSE(acid.IsOn()) << "each round begins with the level as it was made";
        // Switched on here so that the next pass can see that the new round has reset it.
        acid.SetOn(true);
        for (MatchClient* const enemy : enemies) {
            EXPECT_EQ(killer.CountHeard(MSG_SC_ROUNDEND), 0u);
            Kill(killer, *enemy);  // the last one is a spy without a team, whom everybody knows
            Run(0.6f);
        }
        Run(0.2f);
        const auto ends = killer.Heard<GAMEPROTO_SC_ROUNDEND>(MSG_SC_ROUNDEND);
        ASSERT_EQ(ends.size(), 1u);
        EXPECT_EQ(ends[0].m_nWinner, 0);
        std::vector<bool> isFirst;
        for (const auto& death : killer.Heard<GAMEPROTO_SC_PLAYERDIE>(MSG_SC_PLAYERDIE))
            isFirst.push_back(death.m_bFirstKill);
        EXPECT_EQ(isFirst, (std::vector{true, false, false}));
        EXPECT_FALSE(Player(hidden).IsSpy());
        EXPECT_EQ(g_pRoundMgr->m_TeamTable.GetRoundWins(0), round + 1);
        if (round == 1) break;
        // 6 s reach over the pause into the new round. The 4 s further down end the buying stop
        // and also the time in which nothing hurts, as BeginRound isn't called again.
        Run(6);
        EXPECT_EQ(killer.CountHeard(MSG_SC_SHOWSTATSUI), 1u);
        EXPECT_EQ(killer.CountHeard(MSG_SC_ROUNDSTART), 1u);
        EXPECT_EQ(killer.CountHeard(MSG_SC_BUYSTOPTIMEEND), 0u);
        for (const auto& [slot, user] : room.users) EXPECT_TRUE(At(slot).IsAlive()) << slot;
        Run(4);
        EXPECT_EQ(killer.CountHeard(MSG_SC_BUYSTOPTIMEEND), 1u);
    }
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nWinner, 0);
    EXPECT_EQ(report.m_nWinnerScore, 2u);
    EXPECT_EQ(report.m_nRoundsToWin, 2);
    EXPECT_EQ(report.m_nUserNumber[8], 108);
    EXPECT_EQ(report.m_nUserNumber[3], -1);
    EXPECT_GT(report.m_nEP[0], 0);
    int firstPlaces = 0;
    for (const auto& totals : report.m_RoundTotals) firstPlaces += totals.m_nCounts2[0];
    EXPECT_EQ(firstPlaces, 2) << "one in each round";
    EXPECT_FALSE(g_pRoundMgr->m_bRoundStarted);
    Run(20);
    EXPECT_FALSE(g_pRoundMgr->m_bRoundStarted) << "it is over";
}

TEST_F(Spies, WhoIsStillLoadingCarriesNoBomb) {
    BeginRound({0, 1, 2, 3, 8});
    for (const int slot : {1, 2, 3}) {
        At(slot).Leave();
        // They enter the world but never report that loading is done, so At(0) is the one attacker
        // left who may get the bomb.
        ASSERT_TRUE(engine.EnterWorld(engine.AddClient(room.users.at(slot).id)));  // and says nothing more
    }
    Kill(At(0), At(8));
    SRand(1);
    Run(8);
    ASSERT_TRUE(At(8).IsAlive()) << "the next round runs";
    EXPECT_TRUE(At(0).HasWeapon(kTargetSlotBomb));
}

TEST_F(Spies, APlantedBombDecidesTheRound) {
    BeginRound();
    MatchClient& carrier = FindCarrier();
    EXPECT_FALSE(Player(carrier).IsSpy());
    // 4 + 105 s and 4.5 s of planting leave about 6 s of the round. The next 20 s go well past its
    // 120, so just the planted bomb keeps it open.
    Run(kRoundTime - 15);
    Plant(carrier);
    ASSERT_EQ(g_pExplosive->m_nState, BombState::Planted);
    Run(20);
    EXPECT_EQ(carrier.CountHeard(MSG_SC_ROUNDEND), 0u) << "the time is over";
    MatchClient& spy = Find(1, true);
    spy.StandAt(g_pExplosive->m_vPosition + LTVector{100, -90, 0});
    Run(0.1f);
    // Starting to defuse is enough to expose the spy. His claim follows after 7.1 s, past the full
    // 7 he asked for, and wins the round for team 1.
    spy.Say(MSG_CS_REQ_CANDEFUSEC4, GAMEPROTO_CS_REQ_CANDEFUSEC4{.m_fDefuseTime = 7});
    Run(0.1f);
    EXPECT_EQ(Player(spy).m_nSpyState, SpyState::Exposed);
    EXPECT_TRUE(Player(spy).m_bBombActor);
    Run(7);
    spy.Say(MSG_CS_DEFUSEC4_SUCCESS, GAMEPROTO_CS_DEFUSEC4_SUCCESS{});
    Run(0.2f);
    const auto ends = carrier.Heard<GAMEPROTO_SC_ROUNDEND>(MSG_SC_ROUNDEND);
    ASSERT_EQ(ends.size(), 1u);
    EXPECT_EQ(ends[0].m_nWinner, 1);
}

TEST_F(Spies, NothingCountsBetweenTwoRounds) {
    BeginRound();
    MatchClient &carrier = FindCarrier(), &enemy = Find(1, false);
    RunUntil([&] { return carrier.CountHeard(MSG_SC_ROUNDEND) > 0; }, kRoundTime + 1);
    // Damage is still done in the pause, 100 - 40 = 60, but it is not scored.
    carrier.Shoot(enemy, 40);
    EXPECT_EQ(enemy.Character().m_nHealth, 60);
    Plant(carrier);
    // Planting takes 4.5 s, so this makes sure that the pause hasn't ended meanwhile and that the
    // planting came to nothing because of it.
    ASSERT_EQ(carrier.CountHeard(MSG_SC_ROUNDSTART), 0u);
    EXPECT_EQ(g_pExplosive->m_nState, BombState::None);
    EXPECT_EQ(carrier.Character().m_tScore[kScoreBombsPlanted], 0);
    EXPECT_EQ(carrier.Character().m_tScore[kScoreDamageGiven], 0);
}

}  // namespace
