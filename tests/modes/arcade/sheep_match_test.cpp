/*
 * Plays whole sheep matches on a level with its own spawn points and checks taking, carrying,
 * stealing, curses, special sheep, the two minigames and the final report. Players take sheep by
 * sending a request from a chosen distance, and the tests then read the rule, the players and the
 * messages that were heard. Some states are set directly, such as ranks, scores or the round
 * timer, to reach a case quickly. Time passes only through Run and the helpers that use it, so the
 * order of Run, requests and checks matters.
 */
#include "character/character_mgr.h"
#include "data/item_abilities.h"
#include "data/weapon_bute.h"
#include "data/weapon_ids.h"
#include "equipment/armor.h"
#include "equipment/weapon.h"
#include "modes/arcade/sheep/kinds.h"
#include "modes/arcade/sheep/notices.h"
#include "modes/arcade/sheep/player.h"
#include "modes/arcade/sheep/rule.h"
#include "protocol/arcade.h"
#include "protocol/purchase.h"
#include "protocol/roles.h"
#include "protocol/round.h"
#include "protocol/user_stat.h"
#include "protocol/weapon.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "tests/modes/arcade/gathering_fixture.h"
#include "tests/support/allocations.h"
#include "tests/support/gun_field.h"
#include "tests/support/own_scripts.h"
#include "tests/support/reports.h"

#include <algorithm>
#include <limits>

namespace {

// The tests depend on these amounts: seven and five normal sheep use up all twelve, and one player
// can fill up with seven of the eight gold ones.
constexpr int kNormalPoints = 12, kGoldPoints = 8;

class SheepMatch : public GatheringFixture {
protected:
    void BeginSheep(host::Room room = {.gameType = kGameTypeSheep, .winType = kWinByTime, .goal = 5}) {
        std::string points;
        // The counter lives in the lambda and goes on from call to call, so names stay unique
        // across kinds: normal points get 0 to 11 and the first scary one gets 12. Each kind has a
        // row of its own, 100 apart in x, with z set by the kind.
        auto add = [&, number = 0](int kind, int count) mutable {
            for (int i = 0; i < count; ++i, ++number)
                points += "SheepRespawnPoint\n Name SheepRespawnPoint" + std::to_string(number) + "\n Type " +
                          std::to_string(kind) + "\n Pos " + std::to_string(i * 100 - 600) + " 20 " +
                          std::to_string(kind * 100) + "\n";
        };
        add(kSheepNormal, kNormalPoints);
        for (const int kind : {kSheepScary, kSheepRecovery, kSheepSafeGuard, kSheepStealth}) add(kind, 2);
        add(kSheepGold, kGoldPoints);
        // This replaces whatever respawn time the caller gave, so tests can expect a dead player
        // back after two seconds.
        room.respawnTime = 1;
        Begin(room, points + std::string(GunField::kObjects));
        Run(4);  // at first nobody can be hurt
        ForgetMessages();
    }
    static GameRule_SheepMode& Rule() { return GameRule_SheepMode::GetInstance(); }
    // The cast to a reference throws when the character is of another class, so a wrong mode ends
    // the test instead of giving a bad object.
    static GamePlayer_SheepMode& Of(const MatchClient& player) {
        return dynamic_cast<GamePlayer_SheepMode&>(player.Character());
    }
    // The distance is meant in space, not along the ground. The first StandAt shows how far the
    // character's position is above or below the sheep, and the second moves him sideways by the
    // rest: with a height difference of 60, a distance of 100 needs 80 sideways. A distance
    // smaller than the height difference is cut to no sideways step. A slot other than -1 makes
    // the player ask in another's name.
    static void Ask(MatchClient& player, const CSheepBase& sheep, float distance = 0, int slot = -1) {
        const LTVector place = sheep.m_vSpawnPosition;
        player.StandAt({place.x, 0, place.z});
        const float height = player.Character().GetPosition().y - place.y;
        player.StandAt({place.x + std::sqrt(std::max(distance * distance - height * height, 0.0f)), 0, place.z});
        player.Say(MSG_CS_SHEEP_FOLLOW,
                   GAMEPROTO_CS_SHEEP_FOLLOW{.m_nId = sheep.m_hObject.id,
                                             .m_nPlayer = static_cast<std::uint8_t>(slot < 0 ? player.Slot() : slot)});
    }
    // A free sheep is looked up anew in each round, because the last one now has an owner. A
    // failed ASSERT leaves only this helper, and the calling test goes on.
    static void Take(MatchClient& player, int kind, int count = 1) {
        for (; count > 0; --count) {
            const CSheepBase* const sheep = FindFree(kind);
            ASSERT_NE(sheep, nullptr) << kind;
            Ask(player, *sheep);
            ASSERT_EQ(sheep->GetOwner(), player.Object()) << kind;
        }
    }
    static void AskForUncurse(MatchClient& player) {
        MessageWriter request = Pack(MSG_CS_SHEEP_UNCURSED_INFO);
        request.WriteBits(player.Slot(), 8);
        player.Say(request);
    }
};

TEST_F(SheepMatch, TheyFollowWhoeverTakesThemAndEarnHimPoints) {
    BeginSheep();
    MatchClient &anna = At(0), &ben = At(8);
    const CSheepBase& sheep = *FindFree(kSheepNormal);
    // Together with the 348 further down, this puts the reach between 348 and 352.
    Ask(anna, sheep, 352);
    EXPECT_TRUE(sheep.IsFree()) << "too far away";
    Ask(anna, sheep, 0, ben.Slot());
    EXPECT_TRUE(sheep.IsFree()) << "she asks for somebody else";
    Ask(anna, sheep, 348);
    ASSERT_EQ(sheep.GetOwnerSlot(), anna.Slot());
    Ask(ben, sheep);
    EXPECT_EQ(sheep.GetOwnerSlot(), anna.Slot()) << "it is taken";
    const auto told = ben.Heard<GAMEPROTO_SC_SHEEP_FOLLOW>(MSG_SC_SHEEP_FOLLOW);
    ASSERT_EQ(told.size(), 1u);
    EXPECT_EQ(told[0].m_nPlayer, anna.Slot());
    EXPECT_EQ(told[0].m_nOldPlayer, kNoPlayer);
    // The list has room for seven, and the places not given here are zero, so the message must
    // name this one sheep and nothing else.
    EXPECT_EQ(told[0].m_nIds, (std::array<std::uint32_t, 7>{sheep.m_hObject.id}));

    const int score = Of(anna).m_nScore;
    EXPECT_EQ(score, sheep.m_nTakeBonus);
    // The extra hundredth lets the third full second be counted, so exactly three payments are
    // due.
    Run(3.01f);
    EXPECT_EQ(Of(anna).m_nScore, score + 3 * sheep.m_nPointsPerSecond);
    // One below the limit, the next payment would overflow; the score has to stop at the largest
    // int instead.
    Of(anna).m_nScore = std::numeric_limits<int>::max() - 1;
    Run(2);
    EXPECT_EQ(Of(anna).m_nScore, std::numeric_limits<int>::max()) << "there are no more points";

    // It comes behind her, and the second one behind the first.
    Take(anna, kSheepNormal);
    anna.StandAt({1500, 0, -1500});
    // The list is copied before the measurement, so its own memory isn't counted in the step.
    const std::vector<CSheepBase*> chain = Of(anna).GetCarried();
    const auto step = [&] {
        RuleHook_Update(0);
        for (CSheepBase* const one : chain) one->EngineMessageFn(EngineMessage::Update, nullptr, 0);
    };
    EXPECT_EQ(CountAllocations(engine, step), 0);
    Run(4);
    const auto distance = [](const LTVector& a, const LTVector& b) {
        return std::hypot(a.x - b.x, a.y - b.y, a.z - b.z);
    };
    // The first sheep aims at a point 100 above her position and stays within 100 of it, and the
    // second keeps the same limit to the first. The lower bound of 50 shows that the two don't end
    // up in one place.
    EXPECT_LE(distance(chain[0]->m_vCurrentPosition, anna.Character().GetPosition() + LTVector{0, 100, 0}), 100.1f);
    EXPECT_LE(distance(chain[1]->m_vCurrentPosition, chain[0]->m_vCurrentPosition), 100.1f);
    EXPECT_GT(distance(chain[1]->m_vCurrentPosition, chain[0]->m_vCurrentPosition), 50);

    // Seven are enough, but a better one takes the place of a normal one.
    Take(anna, kSheepNormal, 5);
    // She now has seven, so the message counted below can only come from the refusal, and she
    // alone is told.
    ForgetMessages();
    Ask(anna, *FindFree(kSheepNormal));
    EXPECT_EQ(Of(anna).CountCarried(), 7);
    EXPECT_EQ(anna.CountHeard(MSG_SC_SHEEP_MESSAGE), 1u);
    EXPECT_EQ(ben.CountHeard(MSG_SC_SHEEP_MESSAGE), 0u);
    // The recovery sheep is let in although she is full: one normal sheep goes, and six remain
    // beside it.
    Take(anna, kSheepRecovery);
    EXPECT_EQ(Kinds(Of(anna)), (std::vector<int>{0, 0, 0, 0, 0, 0, kSheepRecovery}));
}

struct Theft {
    const char* what;
    bool hasFought;  ///< the victim has hurt the thief
    bool isMelee;
    // Compared with the victim's rank, which the test sets to 1.
    int thiefRank;
    // Normal sheep only; the victim also carries a stealth one, which the test adds.
    int victims, thiefs;  ///< sheep before
    int stolen;
};
class SheepThefts : public SheepMatch, public testing::WithParamInterface<Theft> {};

TEST_P(SheepThefts, DependOnTheFight) {
    const Theft& theft = GetParam();
    BeginSheep();
    MatchClient &anna = At(0), &ben = At(8);
    Take(anna, kSheepNormal, theft.victims);
    Take(anna, kSheepStealth);
    if (theft.thiefs > 0) Take(ben, kSheepNormal, theft.thiefs);
    if (theft.hasFought) anna.Shoot(ben, 10), Run(0.2f);
    if (theft.isMelee) ben.TakeWeapon(kTargetSlotMelee), Run(1);
    Of(ben).m_nRank = theft.thiefRank;
    Of(anna).m_nRank = 1;
    ForgetMessages();
    // Hits until she dies, with a bound so that a fight without effect can't hang the test. He is
    // put beside her each time, near enough for the knife as well.
    for (int i = 0; i < 15 && anna.Character().m_bAlive; ++i) {
        ben.StandAt(anna.Feet() + LTVector{50, 0, 0});
        // Written again before each shot, so that the deadly one meets the rank of the case
        // whatever the running match has made of it.
        Of(ben).m_nRank = theft.thiefRank;
        ben.Shoot(anna, 40), Run(0.6f);
    }
    ASSERT_FALSE(anna.Character().m_bAlive && Of(anna).m_nLost == 0);
    EXPECT_EQ(Of(ben).m_nStolen, theft.stolen);
    EXPECT_EQ(Of(ben).CountCarried(), theft.thiefs + theft.stolen);
    // The stealth sheep counts as lost although the thief doesn't get it, hence one more than the
    // normal ones.
    EXPECT_EQ(Of(anna).m_nLost, theft.victims + 1);
    EXPECT_EQ(Of(anna).CountCarried(), 0);
    EXPECT_EQ(std::ranges::count(Kinds(Of(ben)), static_cast<int>(kSheepStealth)), 0) << "they are never stolen";
    // The stealth sheep goes free even when all normal ones are stolen. A theft therefore has both
    // sheep that change hands and sheep that are let go, and two messages are expected.
    EXPECT_EQ(anna.CountHeard(MSG_SC_SHEEP_FOLLOW), theft.stolen > 0 ? 2u : 1u);
}

// With four normal sheep, a shot takes two, or one if the victim has hurt the thief. A knife, or a
// thief ranked 4 against 1, takes all four in spite of the fight. In the last case the knife would
// take five, but a thief with four has room for three. The names become test names, so they must
// be unique and made of letters and digits.
INSTANTIATE_TEST_SUITE_P(All, SheepThefts,
                         testing::Values(Theft{"TwoByAShot", false, false, 2, 4, 0, 2},
                                         Theft{"OneFromAFighter", true, false, 2, 4, 0, 1},
                                         Theft{"AllByAKnife", true, true, 2, 4, 0, 4},
                                         Theft{"AllByOneWhoIsBehind", true, false, 4, 4, 0, 4},
                                         Theft{"NoMoreThanSeven", false, true, 2, 5, 4, 3}),
                         [](const auto& info) { return info.param.what; });

TEST_F(SheepMatch, ACurseTakesTheSheepOfAllWhoHaveMore) {
    BeginSheep({.gameType = kGameTypeSheep, .winType = kWinByTime, .goal = 5, .startWithAnyPlayer = true});
    MatchClient &anna = At(0), &ben = At(8), &carla = At(1);
    Take(anna, kSheepNormal, 2);
    Run(1.1f);
    anna.Command("/ct CurseSheep");
    ASSERT_NE(FindFree(kSheepCurse), nullptr);
    // The place is remembered by its number, since the cursed sheep itself will be gone when the
    // test looks there again.
    const int point = FindFree(kSheepCurse)->m_nPoint;
    Take(ben, kSheepCurse);
    EXPECT_TRUE(Of(anna).m_bCursed);
    EXPECT_FALSE(Of(carla).m_bCursed);
    EXPECT_EQ(Of(anna).CountCarried(), 0);
    // Lifting the curse takes time: it still holds two seconds after the request and is over after
    // three.
    AskForUncurse(anna);
    Run(2);
    EXPECT_TRUE(Of(anna).m_bCursed);
    Run(1);
    EXPECT_FALSE(Of(anna).m_bCursed);

    // Who has it loses it for good: a normal one stands there again.
    Kill(anna, ben);
    EXPECT_EQ(FindFree(kSheepCurse), nullptr);
    ASSERT_NE(CSheepManager::FindByPoint(point), nullptr);
    EXPECT_EQ(CSheepManager::FindByPoint(point)->GetKind(), kSheepNormal);
}

TEST_F(SheepMatch, WhoeverLosesACurseLosesItForGood) {
    BeginSheep({.gameType = kGameTypeSheep, .winType = kWinByTime, .goal = 5, .startWithAnyPlayer = true});
    MatchClient &anna = At(0), &ben = At(8), &carla = At(1);
    Take(anna, kSheepNormal, 7);
    // With seven and five taken, no normal sheep is free, so the curse has to replace one that is
    // being carried.
    Take(carla, kSheepNormal, kNormalPoints - 7);
    Run(1.1f);
    anna.Command("/ct CurseSheep");
    Take(ben, kSheepCurse);  // it has taken the place of a sheep that somebody has
    const auto count = [](int kind) {
        return std::ranges::count(LevelList<CSheepBase>::All(), kind,
                                  [](const CSheepBase* sheep) { return sheep->GetKind(); });
    };
    EXPECT_EQ(count(kSheepNormal), kNormalPoints - 1);
    // Leaving must count like dying: the curse vanishes and the twelfth normal sheep comes back,
    // which the others are told.
    ben.Leave();
    Run(0.1f);
    EXPECT_EQ(count(kSheepCurse), 0);
    EXPECT_EQ(count(kSheepNormal), kNormalPoints);
    EXPECT_FALSE(anna.Heard<GAMEPROTO_SC_SHEEP_CREATE>(MSG_SC_SHEEP_CREATE).empty());
}

TEST_F(SheepMatch, WhoIsCursedWhileHeIsDeadGetsNoArmour) {
    constexpr int kBodyArmour = 131;
    host::Room room{.gameType = kGameTypeSheep, .winType = kWinByTime, .goal = 5};
    room.users = Users({0, 1, 8, 9});
    room.users[0].clothes = {kBodyArmour};
    BeginSheep(room);
    MatchClient &anna = At(0), &ben = At(8);
    Kill(ben, anna);
    // Called directly, since she has to be cursed while dead. The curse must outlast her return,
    // which comes within the next two seconds.
    Of(anna).Curse(false);
    Run(2);
    ASSERT_TRUE(Of(anna).m_bCursed);
    anna.Say(MSG_CS_SETARMOR_REQ, GAMEPROTO_CS_SETARMOR_REQ{.m_nSlot = 1, .m_nItemId = kBodyArmour});
    // The armour is still made and kept in its slot, only not worn, so the score shows 0 for it.
    // That is what lets it be put on once the curse is lifted, without another request.
    const CArmor* const armour = GetArmor(anna.Character().m_anArmorIndex[1]);
    ASSERT_NE(armour, nullptr);
    EXPECT_FALSE(armour->m_bEquipped);
    EXPECT_EQ(anna.Heard<GAMEPROTO_SC_SCORE>(MSG_SC_SCORE).back().m_nArmor, 0);
    AskForUncurse(anna);
    Run(3);
    EXPECT_TRUE(armour->m_bEquipped);
}

TEST_F(SheepMatch, TheKnifeIsThatOfTheBag) {
    constexpr std::uint16_t kSpade = 11;
    BeginSheep();
    MatchClient& anna = At(0);
    // Changed in the user's data after the start, so the spade can only reach her through the
    // change to bag 1.
    GetUserInfoSlot(0)->tBag[1].anWeapon[kTargetSlotMelee] = kSpade;
    Take(anna, kSheepScary);
    // The sheep weapon stays in hand, but the knife waiting behind it must become that of the new
    // bag. Otherwise the release would give back the knife of the old one.
    anna.Say(MSG_CS_WEAR_SACK_REQ, GAMEPROTO_CS_WEAR_SACK_REQ{.m_nBag = 1});
    EXPECT_EQ(anna.Character().m_pWeapon->m_nWeaponId, kSheepWeapon);
    Of(anna).ReleaseAllSheep();
    EXPECT_EQ(anna.Character().m_pWeapon->m_nWeaponId, kSpade);
}

TEST_F(SheepMatch, SomeChangeTheFight) {
    BeginSheep();
    MatchClient &anna = At(0), &ben = At(8);
    const auto melee = [&] {
        const CWeapon* const weapon = GetWeapon(anna.Character().GetWeaponSlotItem(kTargetSlotMelee));
        return weapon ? int{weapon->m_nWeaponId} : -1;
    };
    const int knife = melee();
    ASSERT_NE(knife, -1);
    // Two are taken on purpose: the second must not store the sheep weapon as the knife to give
    // back.
    Take(anna, kSheepScary, 2);
    EXPECT_EQ(melee(), kSheepWeapon);
    Of(anna).ReleaseAllSheep();
    EXPECT_EQ(melee(), knife) << "his own one has waited";

    Take(anna, kSheepSafeGuard);  // the sample's keeps 100 points off
    ben.Shoot(anna, 30), Run(0.2f);
    EXPECT_EQ(anna.Character().m_nHealth, 100);
    EXPECT_GE(anna.CountHeard(MSG_SC_SHEEP_MESSAGE), 1u);
    Of(anna).ReleaseAllSheep();
    // The same shot without the protecting sheep costs 30 health, which also leaves something for
    // the recovery sheep to heal.
    ben.Shoot(anna, 30), Run(0.2f);
    EXPECT_EQ(anna.Character().m_nHealth, 70);
    Take(anna, kSheepRecovery);
    EXPECT_EQ(anna.Character().m_nHealth, 100);
    Take(anna, kSheepStealth);
    EXPECT_TRUE(Of(anna).m_fHiddenStart);
    Run(61);
    EXPECT_FALSE(Of(anna).m_fHiddenStart);
}

TEST_F(SheepMatch, InTheLastMinuteThereIsOnlyGold) {
    BeginSheep();
    MatchClient &anna = At(0), &ben = At(8);
    Take(anna, kSheepNormal, 2);
    Run(2);
    ASSERT_EQ(GunField{engine}.Use(ben), ben.Slot());
    // Taken right before the last minute, so that a score earned just now has to be cleared too.
    Take(anna, kSheepNormal);
    // With 61 seconds left, running for 1.5 crosses the mark of one minute, where the gold phase
    // begins.
    g_pRoundMgr->StartRoundTimer(61);
    Run(1.5f);
    const auto scores = FindHeard(engine, anna.Client(), MSG_SC_SHEEP_MINIGAMESCORE);
    ASSERT_FALSE(scores.empty());
    EXPECT_EQ(MessageReader(scores[0]).ReadBits(32), 0u) << "all begin anew, also who has just taken one";
    EXPECT_TRUE(Rule().IsGoldMinigame());
    EXPECT_EQ(FindFree(kSheepNormal), nullptr);
    EXPECT_EQ(Of(anna).CountCarried(), 0);
    for (const MatchClient* const player : {&anna, &ben}) {
        EXPECT_EQ(player->Character().m_pWeapon->m_nWeaponId, kSheepWeapon);
        EXPECT_EQ(player->Character().GetWeaponSlotItem(kTargetSlotPrimary), kNoWeapon);
    }
    EXPECT_EQ(GunField{engine}.Use(ben), kNoPlayer) << "nor has anybody a machine gun";
    const int before = Of(anna).m_nPhaseStartScore;
    Take(anna, kSheepGold, 7);
    // Gold doesn't move the shown score: it stays at what she had when the phase began.
    EXPECT_EQ(GetShownScore(&anna.Character()), before);

    Run(58);
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nPickupScore[0], static_cast<std::uint32_t>(Of(anna).m_nScore));
    // The division by 300 is done in whole numbers before the factor: a score of 899 gives 2, then
    // 1.4, and ends as 1.
    EXPECT_EQ(report.m_nEP[0], static_cast<int>(0.7f * (Of(anna).m_nScore / 300)));
    // Two normal ones, the one taken just before the gold phase, and seven gold ones.
    EXPECT_EQ(report.m_nPickedUp[0], 10);
    EXPECT_EQ(report.m_nMinigame, kMinigameGold);
    EXPECT_EQ(report.m_nFinalPlayers, 4);
    EXPECT_NEAR(report.m_nFinalSeconds, 60, 1);
    EXPECT_EQ(report.m_nFirstKiller, 0) << "who has taken the most";
    EXPECT_EQ(report.m_nDecidingKiller, kNoPlayer) << "nobody has stolen any";
    EXPECT_EQ(report.m_nUserNumber[2], -1);
}

TEST_F(SheepMatch, WhoHadARandomKnifeKeepsTheSheepWeaponOfTheLastMinute) {
    BeginSheep();
    MatchClient& anna = At(0);
    // The ability is written into the loaded data of her knife. It takes effect when the bag is
    // put on again, so it must be set before that request.
    auto& flags = const_cast<WeaponBute*>(GetWeaponBute(anna.WeaponIn(kTargetSlotMelee)))->VVIPBuffFlag;
    flags[0] = kAbilityRandomWeapon;
    anna.Say(MSG_CS_WEAR_SACK_REQ, GAMEPROTO_CS_WEAR_SACK_REQ{.m_nBag = 0});
    ASSERT_TRUE(anna.Character().m_bRandomSlot2);
    g_pRoundMgr->StartRoundTimer(60);
    Run(1);
    ASSERT_EQ(anna.Character().m_pWeapon->m_nWeaponId, kSheepWeapon);
    EXPECT_FALSE(anna.Character().m_bRandomSlot2);
}

TEST_F(SheepMatch, WhoLosesAScarySheepStaysAtHisMachineGun) {
    BeginSheep();
    MatchClient& anna = At(0);
    const CPlayerObj& character = anna.Character();
    const std::uint16_t knife = character.GetWeaponSlotItem(kTargetSlotMelee);
    Take(anna, kSheepScary);
    ASSERT_NE(character.GetWeaponSlotItem(kTargetSlotMelee), knife);
    ASSERT_EQ(GunField{engine}.Use(anna), anna.Slot());
    // The curse takes the scary sheep and with it the sheep weapon. Her knife has to return to its
    // slot without becoming the current weapon, or she would be pulled away from the gun.
    Of(anna).Curse(false);
    EXPECT_EQ(Of(anna).CountCarried(), 0);
    EXPECT_EQ(character.m_nCurrentWeaponSlot, kTargetSlotPrimary);
    EXPECT_EQ(character.GetWeaponSlotItem(kTargetSlotMelee), knife);
}

TEST_F(SheepMatch, TheBestIsHuntedOnRequest) {
    host::Room room{.gameType = kGameTypeSheep, .winType = kWinByTime, .goal = 5, .startWithAnyPlayer = true};
    room.users = Users({0, 1, 2, 8, 9, 10, 11});
    room.users[11].isObserver = true;
    BeginSheep(room);
    MatchClient &anna = At(0), &ben = At(8), &carla = At(1);
    Take(carla, kSheepNormal);
    Take(anna, kSheepNormal, 2);
    Run(1.1f);
    ben.Command("/ct minigame 1");
    // The order is by standing: anna with two sheep comes before carla with one, and the first
    // gets more health.
    EXPECT_EQ(Rule().m_Wanted, (std::vector<std::uint8_t>{0, 1}));
    EXPECT_EQ(anna.Character().m_nHealth, 5000);
    EXPECT_EQ(carla.Character().m_nHealth, 3000);
    AskForUncurse(anna);
    // Three seconds are enough to lift an ordinary curse, so its staying shows that the request
    // has no effect here.
    Run(3);
    EXPECT_TRUE(Of(anna).m_bCursed) << "that ends with the match alone";
    // With thousands of health they would take long to kill.
    for (MatchClient* const wanted : {&anna, &carla}) wanted->Character().SetHealth(20);
    const int score = Of(ben).m_nScore;
    Kill(ben, anna);
    // Longer than the respawn time of one second, so a wanted player who could come back would be
    // alive by now. The match goes on because carla is still wanted.
    Run(3);
    EXPECT_FALSE(anna.Character().m_bAlive) << "she is out";
    EXPECT_EQ(Rule().m_eState, kGatheringPlay);
    Kill(ben, carla);
    // The score was read before the first kill, so the 10,000 covers the whole hunt.
    EXPECT_EQ(Of(ben).m_nScore, score + 10'000);
    EXPECT_EQ(Of(At(11)).m_nScore, 0) << "who watches has hunted nobody";
    EXPECT_NE(Rule().m_eState, kGatheringPlay);
}

TEST_F(SheepMatch, WhoDiesForNothingComesBackAsAWolf) {
    BeginSheep();
    MatchClient &anna = At(0), &ben = At(8);
    // One short of the limit, so the next death makes her a wolf when she returns.
    Of(anna).m_nDeathCount = Rule().m_nWolfDeaths - 1;
    Kill(ben, anna);
    Run(2);
    ASSERT_TRUE(anna.Character().m_bAlive);
    EXPECT_TRUE(Of(anna).m_fWolfStart);
    EXPECT_EQ(ben.CountHeard(MSG_SC_SHEEP_SETWOLFMODE), 1u);
    // The wolf's time runs out by itself within these seconds, without another death.
    Run(21);
    EXPECT_FALSE(Of(anna).m_fWolfStart);
}

TEST_F(SheepMatch, GoesOnWithoutItsScript) {
    const OwnScripts scripts{{"Script/Mode/Sheep/SheepBaseData.nut", ""}};
    // The folders must be set before the match begins, and the test's own comes first in the list.
    engine.SetDataFolders({scripts.folder, PackedTables(), "sample"});
    BeginSheep({.gameType = kGameTypeSheep, .winType = kWinByScore});
    EXPECT_EQ(Rule().m_eState, kGatheringPlay);
}

TEST_F(SheepMatch, EndsWithOneReportWhenTheOthersLeave) {
    BeginSheep();
    MatchClient& anna = At(0);
    Take(anna, kSheepNormal, 2);
    // The reference is kept while its owner leaves, to show that the sheep stays in the level and
    // becomes free.
    const CSheepBase& sheep = *Of(anna).GetCarried().front();
    for (const int slot : {8, 0, 1}) {
        At(slot).Leave();
        Run(0.1f);
    }
    EXPECT_TRUE(sheep.IsFree());
    RunToReport();
    // More time passes after the report to see that the mode comes to rest in its idle state.
    Run(5);
    EXPECT_EQ(Rule().m_eState, kGatheringIdle);
}

TEST_F(SheepMatch, WhatIsTakenAfterTheResultDoesntChangeIt) {
    BeginSheep();
    MatchClient& anna = At(0);
    Take(anna, kSheepNormal);
    Of(anna).m_nScore = 3000;
    g_pRoundMgr->StartRoundTimer(0);
    Run(1);
    ASSERT_EQ(Rule().m_eState, kGatheringWait);
    // Read only once the match waits for its report, since the last second may have added points
    // to the 3000.
    const int score = Of(anna).m_nScore;
    // Her live score still grows, but the report keeps the points she had at the result. The
    // number of sheep taken does go on, from one to five.
    Take(anna, kSheepNormal, 4);
    EXPECT_GT(Of(anna).m_nScore, score);
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nPickupScore[0], static_cast<std::uint32_t>(score));
    EXPECT_EQ(report.m_nEP[0], 7) << "0.7 among four, for each 300";
    EXPECT_EQ(report.m_nPickedUp[0], 5);
}

TEST_F(SheepMatch, WhoWatchesIsNoOpponentButSeesTheResult) {
    host::Room room{.gameType = kGameTypeSheep, .winType = kWinByTime, .goal = 5};
    room.users = Users({0, 1, 8});
    room.users[1].isObserver = true;
    BeginSheep(room);
    // With slot 8 gone only anna plays, as the observer in slot 1 doesn't count. The match
    // therefore ends, and both of them get the final scores once.
    At(8).Leave();
    Run(0.2f);
    EXPECT_EQ(Rule().m_eState, kGatheringWait) << "she plays alone";
    EXPECT_EQ(At(0).CountHeard(MSG_SC_ALLSCORES), 1u);
    EXPECT_EQ(At(1).CountHeard(MSG_SC_ALLSCORES), 1u);
}

}  // namespace
