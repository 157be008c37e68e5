/*
 * Plays short matches of the modes with mutants and checks what a mutant keeps, loses and earns:
 * his lives in a round, his claws after a rope, his points, his armor and the price of a thrown
 * skill. The tests run simulated time until the rule has picked a mutant, look up who he is, and
 * choose other players relative to him. Then they act through client messages or send damage
 * straight from one object to another, and read the character on the server.
 */
#include "character/damage_types.h"
#include "data/host_tables.h"
#include "host/host_tables.h"
#include "player/player_obj.h"
#include "protocol/nano.h"
#include "protocol/purchase.h"
#include "protocol/round.h"
#include "protocol/skills.h"
#include "protocol/throwing.h"
#include "protocol/weapon.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "tests/support/played_match.h"

namespace {

struct LivesOfMutants : PlayedMatch {
    /// Null while there is none.
    MatchClient* FindMutant() const {
        // The first slot in this order wins if several are mutants. Tests that infect somebody
        // therefore keep the client they got before, since asking again could give the new one.
        for (const int slot : {0, 1, 8, 9})
            if (At(slot).Character().m_bNano) return &At(slot);
        return nullptr;
    }
};

TEST_F(LivesOfMutants, AreThoseOfTheRound) {
    // Values follow the names in order, so life_limit is the 1 after the 100 of gauge_max: one
    // return in a round, which the true and then false below stand for.
    engine.SetTable(kNano3SettingsTable,
                    host::ParseHostTable("unused_0:i gauge_step_1..3:i hero_points:i gain:i life_gain:i n_7:i "
                                         "absorb_gain:i regain_delay:f regain:i n_11:i damage_step:i hero_weapon:i "
                                         "gauge_max:i life_limit:i re_entry_factor:f growth:i hero:i\n"
                                         "0 10 20 30 5 1 2 0 3 3 200 0 100 0 100 1 0.7 1 0\n",
                                         "test"));
    Begin({.gameType = kGameTypeNano3, .rounds = 3});
    for (const int round : {1, 2}) {
        SCOPED_TRACE(round);
        RunUntil([&] { return FindMutant() != nullptr; });
        MatchClient& mutant = *FindMutant();
        MatchClient& soldier = &mutant == &At(0) ? At(1) : At(0);
        for (const bool comesBack : {true, false}) {
            Run(5);  // until he isn't protected any more
            mutant.Character().m_nHealth = 10;
            Kill(soldier, mutant);
            // Both deaths get the same wait, so staying dead after the second can't be put down to
            // looking too early.
            Run(5.5f);
            EXPECT_EQ(mutant.Character().m_bAlive, comesBack);
        }
        RunUntil([&] { return !FindMutant(); });  // the next round
    }
}

TEST_F(LivesOfMutants, BeginOnARopeWithClawsAtItsEnd) {
    Begin({.gameType = kGameTypeNano, .rounds = 3}, "CRappelArea\n Name Roof\n Pos 0 90 0\n Dims 3000 3000 3000\n");
    const auto ask = [&](bool start) {
        for (const int slot : {0, 1, 8, 9}) At(slot).AskForRope(start);
    };
    ask(true);
    RunUntil([&] { return FindMutant() != nullptr; });
    MatchClient& mutant = *FindMutant();
    mutant.TakeWeapon(kTargetSlotMelee);  // the rope has his hands yet
    ASSERT_TRUE(mutant.Character().m_bOnRappel);
    ask(false);
    for (const int slot : {0, 1, 8, 9})
        EXPECT_EQ(At(slot).Character().m_nCurrentWeaponSlot,
                  &At(slot) == &mutant ? kTargetSlotMelee : kTargetSlotPrimary);

    MatchClient& soldier = &mutant == &At(0) ? At(1) : At(0);
    ask(true);
    soldier.Say(MSG_CS_WEAR_SACK_REQ, GAMEPROTO_CS_WEAR_SACK_REQ{.m_nBag = 0});  // a gun comes into his hand
    // Damage sent from object to object needs neither aim nor reach, so it infects while both hang
    // on their ropes.
    DamageStruct{.m_fDamageAmount = 50, .m_eDamageType = kDamageMelee}.Send(mutant.Object(), soldier.Object());
    ASSERT_TRUE(soldier.Character().m_bNano);
    ask(false);
    EXPECT_EQ(soldier.Character().m_nCurrentWeaponSlot, kTargetSlotMelee);

    soldier.TakeWeapon(kTargetSlotPrimary);  // as if his client didn't know yet what he is
    ask(true);
    soldier.TakeWeapon(kTargetSlotMelee);
    ask(false);
    EXPECT_EQ(soldier.Character().m_nCurrentWeaponSlot, kTargetSlotMelee);
}

/// Where the rule makes mutants in its own way.
struct FirstMutant : LivesOfMutants, testing::WithParamInterface<int> {};
// Here turning into a mutant itself ends the rope: nobody asks to let go, and yet he must be off
// it with the claws in hand.
TEST_P(FirstMutant, ComesDownFromARopeWithHisClaws) {
    Begin({.gameType = GetParam(), .rounds = 3, .expansion = true},
          "CRappelArea\n Name Roof\n Pos 0 90 0\n Dims 3000 3000 3000\n");
    for (const int slot : {0, 1, 8, 9}) {
        At(slot).AskForRope(true);
        // Without this check the last expectation about the rope would also hold for someone who
        // never hung on one.
        ASSERT_TRUE(At(slot).Character().m_bOnRappel);
    }
    RunUntil([&] { return FindMutant() != nullptr; });
    const CPlayerObj& mutant = FindMutant()->Character();
    EXPECT_FALSE(mutant.m_bOnRappel);
    EXPECT_EQ(mutant.m_nCurrentWeaponSlot, kTargetSlotMelee);
}
INSTANTIATE_TEST_SUITE_P(GameTypes, FirstMutant, testing::Values(kGameTypeVazu6, kGameTypeZeda4Expansion));

TEST_F(LivesOfMutants, AllCountForTheBestPlayerOfTheRound) {
    Begin({.gameType = kGameTypeNano3, .rounds = 3});
    RunUntil([&] { return FindMutant() != nullptr; });
    MatchClient* const mutant = FindMutant();
    CPlayerObj& character = mutant->Character();
    // Takes two players who are neither each other nor the mutant. With the mutant in slot 0 they
    // are 1 and 8, with him in slot 9 they are 0 and 8.
    MatchClient &victim = mutant == &At(0) ? At(1) : At(0), &soldier = mutant == &At(8) ? At(9) : At(8);
    Run(5);
    victim.StandAt(mutant->Feet() + LTVector{0, 0, 80});
    Run(0.2f);
    mutant->TakeWeapon(kTargetSlotMelee);
    Run(1);
    ForgetMessages();
    mutant->Shoot(victim, 50);
    ASSERT_TRUE(victim.Character().m_bNano);
    const auto scores = mutant->Heard<GAMEPROTO_SC_SCORE>(MSG_SC_SCORE);
    ASSERT_FALSE(scores.empty()) << "he sees at once what it was worth";
    EXPECT_EQ(scores.back().m_nPoints, character.m_tScore[kScoreKills]);
    // Kept from before his death, to show that returning as a mutant leaves the count alone and
    // that the next round sets it to 0.
    const std::uint32_t infections = character.m_nLifeNanoScore;
    EXPECT_EQ(infections, 1u);
    character.m_nHealth = 10;
    Kill(soldier, *mutant);
    RunUntil([&] { return character.m_bAlive; });
    EXPECT_TRUE(character.m_bNano);
    EXPECT_EQ(character.m_nLifeNanoScore, infections);
    g_pRoundMgr->m_fRoundTimeLeft = 0;
    RunUntil([&] { return !character.m_bNano; });  // the next round
    EXPECT_EQ(character.m_nLifeNanoScore, 0u);
}

TEST_F(LivesOfMutants, CostAPointForEachThousandHealth) {
    Begin({.gameType = kGameTypeNano3, .rounds = 3});
    RunUntil([&] { return FindMutant() != nullptr; });
    MatchClient* const mutant = FindMutant();
    MatchClient& soldier = mutant == &At(8) ? At(9) : At(8);
    Run(5);
    ForgetMessages();
    // Ten shots of 100 make a thousand if each counts in full. The limit of 25 leaves room for
    // less and ends the loop if no point comes.
    for (int shots = 0; shots < 25 && soldier.Character().m_tScore[kScoreKills] == 0; ++shots)
        soldier.Shoot(*mutant, 100, 2), Run(0.2f);
    ASSERT_EQ(soldier.Character().m_tScore[kScoreKills], 1);
    EXPECT_TRUE(mutant->Character().m_bAlive);
    const auto scores = soldier.Heard<GAMEPROTO_SC_SCORE>(MSG_SC_SCORE);
    ASSERT_EQ(scores.size(), 1u);
    EXPECT_EQ(scores[0].m_nPoints, 1);
}

struct AmongMutants : PlayedMatch, testing::WithParamInterface<int> {
    void BeginRound() {
        host::Room ordered{.gameType = GetParam(), .rounds = 3};
        ordered.users = Users({0, 1, 2, 3, 8, 9, 10, 11});
        Begin(ordered);
    }
    std::vector<MatchClient*> Find(bool mutants) const {
        std::vector<MatchClient*> found;
        // Asks IsInside before touching the character, as a user of the room may be away. Being
        // alive isn't asked, so dead players are listed as well.
        for (const auto& [slot, user] : room.users)
            if (At(slot).IsInside() && At(slot).Character().m_bNano == mutants) found.push_back(&At(slot));
        return found;
    }
};

struct SoldiersGrenade : AmongMutants {};
TEST_P(SoldiersGrenade, HurtsMutantsThoughHeHasBecomeOneMeanwhile) {
    BeginRound();
    RunUntil([&] { return !Find(true).empty(); });
    Run(5);  // until nobody is protected any more
    const std::vector<MatchClient*> soldiers = Find(false);
    MatchClient &mutant = *Find(true)[0], &thrower = *soldiers[0], &mate = *soldiers[1];
    thrower.StandAt(mutant.Feet() + LTVector{200, 0, 0});
    thrower.TakeWeapon(kTargetSlotThrowable1);
    Run(1);
    // Read before the throw, because the explosions below must name the weapon when he may no
    // longer hold it.
    const std::uint16_t grenade = thrower.WeaponIn(kTargetSlotThrowable1);
    thrower.Say(MSG_CS_THROWGRENADE, GAMEPROTO_CS_THROWGRENADE{.m_vPosition = thrower.Eyes(), .m_nWeaponId = grenade});
    DamageStruct{.m_fDamageAmount = 50, .m_eDamageType = kDamageMelee}.Send(mutant.Object(), thrower.Object());
    ASSERT_TRUE(thrower.Character().m_bNano);
    const int health = mutant.Character().m_nHealth;
    mutant.SufferExplosion(mutant.Middle(), grenade, thrower.Slot());
    EXPECT_LT(mutant.Character().m_nHealth, health);
    // He is still a soldier while the thrower is a mutant by now. Going by the thrower's present
    // side would hurt him and spare the mutant, the reverse of what is expected.
    mate.SufferExplosion(mate.Middle(), grenade, thrower.Slot());
    EXPECT_EQ(mate.Character().m_nHealth, 100);
}
INSTANTIATE_TEST_SUITE_P(Modes, SoldiersGrenade,
                         testing::Values(kGameTypeNano, kGameTypeNano3, kGameTypeZeda4Expansion));

struct ArmorOfMutants : LivesOfMutants {};
TEST_F(ArmorOfMutants, IsNotLeftToTheNextWhoWearsIt) {
    constexpr std::uint8_t kBody = 1, kShield = 2;  // places
    constexpr std::uint16_t kBodyArmor = 131;       // an item of the sample
    auto users = Users({0, 1, 8, 9});
    // All have the same item, so whoever becomes the mutant, a soldier can put on the very one
    // that he wore.
    for (auto& [slot, user] : users) user.clothes = {kBodyArmor};
    Begin({.gameType = kGameTypeNano, .rounds = 3, .users = users});
    const auto putOn = [&](int slot, std::uint8_t place) {
        At(slot).Say(MSG_CS_SETARMOR_REQ, GAMEPROTO_CS_SETARMOR_REQ{.m_nSlot = place, .m_nItemId = kBodyArmor});
    };
    for (const int slot : {0, 1, 8, 9}) putOn(slot, kShield);
    RunUntil([&] { return FindMutant() != nullptr; });
    const int mutant = FindMutant()->Slot(), soldier = mutant == 0 ? 1 : 0;
    EXPECT_EQ(At(mutant).Character().GetArmorValue(), 1000);
    At(mutant).Leave();
    Run(1);
    // The same item was worth 1000 on the mutant. If that worth stayed with the item after he
    // left, the soldier would get it instead of 100.
    putOn(soldier, kBody);
    EXPECT_EQ(At(soldier).Character().GetArmorValue(), 100);
}

struct BeforeTheMutants : AmongMutants {};
TEST_P(BeforeTheMutants, WhoeverComesLateAndFallsIsNone) {
    away = {11};
    BeginRound();
    Run(5);
    ASSERT_TRUE(At(11).Enter());
    Run(6);
    ASSERT_TRUE(At(11).Character().m_bAlive);
    // Sent without an attacker and far above the 100 health of a soldier. No time runs before the
    // checks, so he must be alive directly afterwards, and not as a mutant.
    DamageStruct{.m_fDamageAmount = 1000, .m_eDamageType = kDamageLanding}.Send({}, At(11).Object());
    EXPECT_GT(g_pRoundMgr->m_fNanoCountdown, 0);
    EXPECT_TRUE(At(11).Character().m_bAlive);
    EXPECT_TRUE(Find(true).empty());
    Run(g_pRoundMgr->m_fNanoCountdown + 1);
    EXPECT_FALSE(At(11).Character().m_bSuperMode);
}
INSTANTIATE_TEST_SUITE_P(Modes, BeforeTheMutants, testing::Values(kGameTypeZeda4Expansion, kGameTypeZeda4));

struct ThrownSkill : AmongMutants {};
// The client's report of the skill can come before the throw, after it or not at all. Each throw
// must cost 400 once, whichever it is.
TEST_P(ThrownSkill, HasItsPriceOnce) {
    constexpr int kThrower = 23, kPrice = 400;
    enum Report { kBefore, kNever, kAfter };
    constexpr std::uint16_t kWeapon = 18;
    BeginRound();
    RunUntil([&] { return !Find(true).empty(); });
    MatchClient& mutant = *Find(true)[0];
    mutant.Character().BecomeNano(3000, kThrower, kNoPlayer, true, 0);
    // kAfter comes twice, as a late report settled with one throw must not count for the next.
    for (const Report when : {kBefore, kNever, kAfter, kAfter}) {
        SCOPED_TRACE(when);
        const int health = mutant.Character().m_nHealth;
        GAMEPROTO_CS_NANO_REPORT_ACTIVE_SKILL report;
        report.m_nSkill = kThrowSkill;
        if (when == kBefore) mutant.Say(MSG_CS_NANO_REPORT_ACTIVE_SKILL, report);
        MessageWriter change = Pack(MSG_CS_NANO3_CHANGEWEAPON);
        change.WriteBits(mutant.Slot(), 8);
        change.WriteBits(report.m_nSkill, 8);
        change.WriteBits(kThrower, 8);
        Send(mutant.Client(), change);
        Run(1);
        ForgetMessages();
        mutant.Say(MSG_CS_THROWGRENADE,
                   GAMEPROTO_CS_THROWGRENADE{.m_vPosition = mutant.Eyes(), .m_nWeaponId = kWeapon});
        if (when == kAfter) mutant.Say(MSG_CS_NANO_REPORT_ACTIVE_SKILL, report);
        EXPECT_EQ(mutant.CountHeard(MSG_SC_THROWGRENADE), 1u);
        EXPECT_EQ(mutant.Character().m_nHealth, health - kPrice);
        Run(10);
    }
    const int health = mutant.Character().m_nHealth;
    GAMEPROTO_CS_NANO_REPORT_ACTIVE_SKILL report;
    report.m_nSkill = kThrowSkill;
    // With no throw left to belong to, each report is charged for itself: 2 * 400 = 800.
    for (int i = 0; i < 2; ++i) mutant.Say(MSG_CS_NANO_REPORT_ACTIVE_SKILL, report);
    EXPECT_EQ(mutant.Character().m_nHealth, health - 2 * kPrice) << "he has thrown nothing since";
}
INSTANTIATE_TEST_SUITE_P(Modes, ThrownSkill, testing::Values(kGameTypeZeda4));

}  // namespace
