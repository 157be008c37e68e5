/*
 * Plays matches through the messages clients send, then checks the characters' state and the news
 * the players heard. The first fixture starts a round with a known mutant and sorts the people
 * into mutants and soldiers; its tests throw parasites, report their explosions and let time run,
 * since an infection ends only when it is shot out or its time is up. A throw must come before the
 * explosion that infects, and the message record is cleared wherever a count has to start afresh.
 * The second fixture lets made-up players fight on their own and judges what is told of their
 * matches.
 */
#include "character/character_mgr.h"
#include "character/damage_types.h"
#include "data/host_tables.h"
#include "equipment/weapon.h"
#include "host/host_tables.h"
#include "modes/nano/expansion_fighter.h"
#include "player/launches.h"
#include "player/player_obj.h"
#include "protocol/damage.h"
#include "protocol/fire.h"
#include "protocol/game_end.h"
#include "protocol/nano.h"
#include "protocol/player_requests.h"
#include "protocol/roles.h"
#include "protocol/round.h"
#include "protocol/skills.h"
#include "protocol/throwing.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/random.h"
#include "tests/match/match_player.h"
#include "tests/support/played_match.h"

namespace {

constexpr std::uint16_t kParasite = 18, kBlade = 19;  // weapon ids
// He has no client of his own in these tests, so he is in neither list, and others' messages must
// speak for him.
constexpr int kComputerSlot = 4;

/// Eight people and a computer player, of whom one is a mutant who throws parasites.
class Expansion : public PlayedMatch {
protected:
    void SetUp() override {
        // Both tables are set before Begin, so the match starts with them in place.
        engine.SetTable(kZeda4PlayerCountTable,
                        host::ParseHostTable("min_players:i max_players:i nanos:i heroes:i\n1 16 0 1", "test"));
        // The row makes a boss with 3000 health and weapon 19, which is kBlade. Both stage bounds
        // are 3, and the boss test is refused until three people have been struck.
        engine.SetTable(
            kHumanBossTable,
            host::ParseHostTable("health:i kind:i weapon:i damage:i damage_part_3:i stage_min:i stage_max:i\n"
                                 "3000 1 19 300 600 3 3",
                                 "test"));
        host::Room ordered{.gameType = kGameTypeZeda4Expansion, .rounds = 1, .expansion = true};
        for (const int slot : {0, 1, 2, 3, 8, 9, 10, 11})
            ordered.users[slot] = {.character = 1, .weapons = {101, 108, 110}};
        ordered.users[kComputerSlot].isComputer = true;
        // The area called Roof gives the world a place for ropes, which the test that asks for one
        // relies on.
        Begin(ordered, "CRappelArea\n Name Roof\n Pos 0 90 0\n Dims 3000 3000 3000\n");
        Run(20);
        // Seeding right before the choice makes each run pick the same person, whatever random
        // numbers were used earlier.
        SRand(1);  // chooses a person
        Run(6);    // until nobody is protected any more
        // Sorts by what the characters have become, so that no test depends on which slot was
        // chosen. With eight people and one mutant, soldiers has the indices 0 to 6, in slot
        // order.
        for (const int slot : {0, 1, 2, 3, 8, 9, 10, 11})
            (At(slot).Character().m_bNano ? mutants : soldiers).push_back(&At(slot));
        ASSERT_EQ(mutants.size(), 1u);
        // Drops the news of the start, so that the tests count only what they cause.
        ForgetMessages();
    }

    // Sends slot, skill and kind as three fields of eight bits, in that order. The kind is read
    // from the character at the time of the call, so the request still fits after he has grown.
    void AskForWeapon(MatchClient& mutant, std::uint8_t skill) {
        MessageWriter change = Pack(MSG_CS_NANO3_CHANGEWEAPON);
        change.WriteBits(mutant.Slot(), 8);
        change.WriteBits(skill, 8);
        change.WriteBits(static_cast<std::uint32_t>(mutant.Character().m_nNanoCharacterId), 8);
        Send(mutant.Client(), change);
    }
    // Reports the skill as active first and then asks for its weapon. The short run gives the game
    // time to act before the caller looks at his slots.
    void TakeParasite(MatchClient& mutant) {
        GAMEPROTO_CS_NANO_REPORT_ACTIVE_SKILL skill;
        skill.m_nSkill = kParasiteSkill;
        mutant.Say(MSG_CS_NANO_REPORT_ACTIVE_SKILL, skill);
        AskForWeapon(mutant, kParasiteSkill);
        Run(0.05f);
    }
    // Sends only the throw. Nothing explodes by itself here: a test reports the explosion for each
    // victim with SufferExplosion, or with a damage message for the computer player.
    static void Throw(MatchClient& mutant) {
        mutant.Say(MSG_CS_THROWGRENADE,
                   GAMEPROTO_CS_THROWGRENADE{.m_vPosition = mutant.Eyes(), .m_nWeaponId = kParasite});
    }
    void ThrowParasite(MatchClient& mutant) {
        TakeParasite(mutant);
        Run(0.2f);
        Throw(mutant);
    }
    /// With the knife, claws or blade in his hand.
    void Strike(MatchClient& attacker, MatchClient& victim) {
        // Puts him 100 units from his victim, and the run that follows gives him time to have the
        // weapon in hand.
        attacker.StandAt(victim.Feet() + LTVector{100, 0, 0});
        attacker.TakeWeapon(kTargetSlotMelee);
        Run(0.7f);
        const CWeapon* const weapon = attacker.Character().m_pWeapon;
        // A failed assertion leaves only this helper, not the test that called it, so later checks
        // may fail as a consequence.
        ASSERT_TRUE(weapon);
        GAMEPROTO_CS_CLIENTFIRE blow{.m_nBulletCount = 1, .m_nWeaponId = weapon->m_nWeaponId};
        blow.m_vPosition = attacker.Eyes();
        blow.m_bKnifeAttack = true;
        blow.m_Bullets[0].m_nHitCount = 1;
        blow.m_Bullets[0].m_Hits[0] = {
            .m_vPoint = victim.Middle(), .m_hObject = victim.Object(), .m_nDamage = 50, .m_nHitNode = 4};
        attacker.Say(MSG_CS_CLIENTFIRE, blow);
    }
    /// He has heard what it was worth to him.
    static void ExpectToKnowHisPoints(const MatchClient& player) {
        // Only the latest score message counts, compared with the kill score the character has
        // now. One must have come since the last ForgetMessages.
        const auto scores = player.Heard<GAMEPROTO_SC_SCORE>(MSG_SC_SCORE);
        ASSERT_FALSE(scores.empty());
        EXPECT_EQ(scores.back().m_nPoints, player.Character().m_tScore[kScoreKills]);
    }
    // Listens through the first soldier, whoever is infected. The list holds everything since the
    // last ForgetMessages, the oldest first.
    auto HeardOfParasites() const {
        return soldiers[0]->Heard<GAMEPROTO_SC_ZEDA4EX_PARASITE_INFECTION_INDEX>(
            MSG_SC_ZEDA4EX_PARASITE_INFECTION_INDEX);
    }

    // Filled once in SetUp and never sorted again: a soldier who turns into a mutant stays in
    // soldiers, so the indices keep meaning the same people throughout a test.
    std::vector<MatchClient*> mutants, soldiers;
};

TEST_F(Expansion, AMutantWhoTakesAParasiteOnARopeHasHisClawsAgain) {
    MatchClient& mutant = *mutants[0];
    const std::uint16_t claws = mutant.WeaponIn(kTargetSlotMelee);
    mutant.AskForRope(true);
    TakeParasite(mutant);
    ASSERT_EQ(mutant.WeaponIn(kTargetSlotThrowable1), kParasite);
    // Leaves the rope, takes it again and leaves it for good. None of this may move him away from
    // the slot with the parasite.
    for (const bool again : {false, true, false}) mutant.AskForRope(again);
    EXPECT_EQ(mutant.Character().m_nCurrentWeaponSlot, kTargetSlotThrowable1);
    Throw(mutant);
    Run(0.1f);
    EXPECT_EQ(mutant.WeaponIn(kTargetSlotMelee), claws);
    EXPECT_EQ(mutant.WeaponIn(kTargetSlotThrowable1), kNoWeapon);
}

TEST_F(Expansion, AParasiteMakesAMutantUnlessOthersShootItOut) {
    MatchClient &mutant = *mutants[0], &saved = *soldiers[0], &saviour = *soldiers[1], &lost = *soldiers[2];
    EXPECT_EQ(mutant.Character().m_nNanoCharacterId, 23);
    const int health = mutant.Character().m_nHealth;
    // Asks without reporting a skill first; the request must be refused and leave the slot empty.
    AskForWeapon(mutant, 5);
    EXPECT_FALSE(mutant.HasWeapon(kTargetSlotThrowable1)) << "that is no skill of his";
    TakeParasite(mutant);
    EXPECT_EQ(mutant.Character().m_nHealth, health - 100) << "the skill has its price";
    EXPECT_TRUE(mutant.HasWeapon(kTargetSlotThrowable1));
    // The mutant holds the parasite but has not thrown it, so an explosion in his name must infect
    // nobody.
    saved.SufferExplosion(saved.Middle(), kParasite, mutant.Slot());
    EXPECT_TRUE(HeardOfParasites().empty()) << "nothing was thrown";

    ThrowParasite(mutant);
    Run(0.1f);
    EXPECT_FALSE(mutant.HasWeapon(kTargetSlotThrowable1));
    // Four are hit by one grenade but only the first three are infected; soldiers[4] is the one
    // too many.
    for (MatchClient* const victim : {&saved, &lost, soldiers[3], soldiers[4]})
        victim->SufferExplosion(victim->Middle(), kParasite, mutant.Slot());
    auto news = HeardOfParasites();
    ASSERT_EQ(news.size(), 3u) << "a grenade infects so many";
    EXPECT_EQ(news[0].m_nKind, 1);
    EXPECT_EQ(news[0].m_nOther, mutant.Slot());
    EXPECT_EQ(news[0].m_nPlayer, saved.Slot());
    EXPECT_TRUE(news[0].m_bInfected);
    EXPECT_EQ(news[0].m_fTime, 8);
    EXPECT_EQ(saved.Character().m_nHealth, 100);
    ExpectToKnowHisPoints(mutant);

    ForgetMessages();
    // The first 60 leaves the parasite in place and the second removes it. Health stays at 100
    // throughout, so the damage goes to the parasite and not to its carrier.
    saviour.Shoot(saved, 60);
    EXPECT_TRUE(IsParasiteInfected(&saved.Character()));
    saviour.Shoot(saved, 60);
    EXPECT_FALSE(IsParasiteInfected(&saved.Character()));
    EXPECT_EQ(saved.Character().m_nHealth, 100);
    saviour.Shoot(saved, 60);
    EXPECT_EQ(saved.Character().m_nHealth, 100) << "they are on one side again";
    news = HeardOfParasites();
    ASSERT_EQ(news.size(), 1u);
    // Kind 1 told of an infection and named the thrower as the other player; kind 2 tells of a
    // removal and names the one who shot.
    EXPECT_EQ(news[0].m_nKind, 2);
    EXPECT_EQ(news[0].m_nOther, saviour.Slot());
    EXPECT_EQ(saviour.CountHeard(MSG_SC_ZEDA4EX_DEFENCE_PARASITE_BOMB), 1u);
    ExpectToKnowHisPoints(saviour);

    // Two wait for the end, and one of them has a shield.
    soldiers[3]->Character().GiveAntiNanoShield();
    ForgetMessages();
    // Just longer than the 8 announced as the infection's time, so both remaining parasites come
    // to their end.
    Run(8.1f);
    const auto transformed = saved.Heard<GAMEPROTO_SC_ZEDA4EX_NANOGHOST_INDEX>(MSG_SC_ZEDA4EX_NANOGHOST_INDEX);
    ASSERT_EQ(transformed.size(), 1u);
    EXPECT_EQ(transformed[0].m_nPlayer, lost.Slot());
    EXPECT_EQ(transformed[0].m_nInfector, mutant.Slot());
    EXPECT_EQ(transformed[0].m_nNanoId, 2);
    EXPECT_EQ(transformed[0].m_nWeaponId, kParasite);
    EXPECT_EQ(transformed[0].m_nMaxHealth, 2000);
    ExpectToKnowHisPoints(mutant);
    EXPECT_TRUE(lost.Character().m_bNano);
    EXPECT_EQ(HeardOfParasites().at(0).m_nKind, 3);
    EXPECT_FALSE(soldiers[3]->Character().m_bNano);
    EXPECT_EQ(soldiers[3]->Character().m_nAntiNanoShield, 0);

    // The last two parasites of the round.
    for (int thrown = 0; thrown < 3; ++thrown) {
        // Cleared each time round, so that the count is of this throw alone. One parasite was
        // thrown earlier, so the throws at 0 and 1 are the second and third, and the one at 2
        // would be the fourth and is not announced.
        ForgetMessages();
        ThrowParasite(mutant);
        EXPECT_EQ(saved.CountHeard(MSG_SC_THROWGRENADE), thrown < 2 ? 1u : 0u) << thrown;
    }

    Run(150);
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nZeda4Stats, (std::array<std::uint16_t, 7>{3, 1, 3, 1, 1, 0, 0}));
    // The comparison yields 1 for the saviour and 0 for the others, which is the number of
    // removals expected of each.
    for (const MatchClient* const soldier : soldiers)
        EXPECT_EQ(report.m_nParasitesRemoved[soldier->Slot()], soldier == &saviour) << int{soldier->Slot()};
}

TEST_F(Expansion, TheHumanBossIsAnsweredByATerminator) {
    // The last soldier is the boss because the first three are about to be turned into mutants.
    MatchClient &mutant = *mutants[0], &boss = *soldiers[6];
    for (int i = 0; i < 3; ++i) {
        boss.Say(MSG_CS_ZEDA4_TRANSFORM_HUMANBOSS, GAMEPROTO_CS_TRANSFORM_HUMANBOSS{});
        EXPECT_FALSE(boss.Character().m_bHumanBoss) << "too early";
        Strike(mutant, *soldiers[i]);
        EXPECT_TRUE(soldiers[i]->Character().m_bNano) << i;
        // Messages are not cleared in this loop, so the count grows from 1 to 3 with the victims.
        EXPECT_EQ(boss.Heard<GAMEPROTO_SC_ZEDA4EX_NANOGHOST_INDEX>(MSG_SC_ZEDA4EX_NANOGHOST_INDEX).size(), i + 1u);
    }
    EXPECT_EQ(mutant.Character().m_nNanoCharacterId, 24) << "he has grown";
    const MessageWriter claim = Pack(MSG_CS_ZEDA4EX_SWITCH_ARCH_DEVIL_TERMINATOR);
    Send(mutant.Client(), claim);
    EXPECT_EQ(mutant.Character().m_nNanoCharacterId, 24) << "nobody has offered it";

    boss.Say(MSG_CS_ZEDA4_TRANSFORM_HUMANBOSS, GAMEPROTO_CS_TRANSFORM_HUMANBOSS{});
    ASSERT_TRUE(boss.Character().m_bHumanBoss);
    EXPECT_EQ(boss.Character().m_nHealth, 3000);
    soldiers[5]->Say(MSG_CS_ZEDA4_TRANSFORM_HUMANBOSS, GAMEPROTO_CS_TRANSFORM_HUMANBOSS{});
    EXPECT_TRUE(soldiers[5]->Character().m_bHumanBoss) << "there may be several";
    // Two bosses have appeared by now, yet the offer was made to the mutant only once.
    EXPECT_EQ(mutant.CountHeard(MSG_SC_ZEDA4EX_ACTIVATE_ARCH_DEVIL_TERMINATOR), 1u);
    EXPECT_EQ(boss.CountHeard(MSG_SC_ZEDA4EX_ACTIVATE_ARCH_DEVIL_TERMINATOR), 0u);

    Send(soldiers[0]->Client(), claim);
    EXPECT_EQ(soldiers[0]->Character().m_nNanoCharacterId, kNanoUsual) << "it was another one's offer";
    Send(mutant.Client(), claim);
    // The repeated claim must change nothing: the boss hears of a single appearance.
    Send(mutant.Client(), claim);
    EXPECT_EQ(mutant.Character().m_nNanoCharacterId, kNanoTerminator);
    EXPECT_GE(mutant.Character().m_nHealth, 6000);
    EXPECT_EQ(boss.CountHeard(MSG_SC_ZEDA4EX_APPEAR_ARCH_DEVIL_TERMINATOR), 1u);

    // The boss is hurt by what the mutant's kind does, and recovers by a kill.
    Strike(mutant, boss);
    // The blow reports 50 but costs the boss 150, so the loss is not simply the number the client
    // sent.
    EXPECT_EQ(boss.Character().m_nHealth, 3000 - 150);
    ForgetMessages();
    // Ten blows at most, so a victim who cannot be killed makes the checks below fail instead of
    // looping forever. The kill gives back the 150 just lost, and health stops at 3000.
    for (int blows = 0; blows < 10 && soldiers[0]->Character().m_bAlive; ++blows) Strike(boss, *soldiers[0]);
    EXPECT_EQ(boss.Character().m_pWeapon->m_nWeaponId, kBlade);
    EXPECT_FALSE(soldiers[0]->Character().m_bAlive);
    EXPECT_EQ(mutant.CountHeard(MSG_SC_ZEDA4EX_HUMANBOSS_RECOVER_HP), 1u);
    EXPECT_EQ(boss.Character().m_nHealth, 3000) << "no more than he had";

    // With 30 left, a blow that costs 150 is sure to kill. The messages were cleared before the
    // fight, so the score checked below is a recent one.
    boss.Character().m_nHealth = 30;
    Strike(mutant, boss);
    EXPECT_FALSE(boss.Character().m_bAlive);
    ExpectToKnowHisPoints(mutant);
}

TEST_F(Expansion, AMutantChoosesAmongTheKindsOfHisGrade) {
    MatchClient& infected = *soldiers[0];
    CPlayerObj& character = infected.Character();
    Strike(*mutants[0], infected);
    ASSERT_EQ(character.m_nNanoCharacterId, kNanoUsual);
    // Sends the request and returns the kind he has afterwards, so a refusal shows as the old
    // kind.
    const auto ask = [&](std::uint8_t kind) {
        infected.Say(MSG_CS_NANO_TRANSFORM_REQ, GAMEPROTO_CS_NANO_TRANSFORM_REQ{.m_nNanoKind = kind});
        return character.m_nNanoCharacterId;
    };
    // None of these is open to him at his first grade, so he stays kind 2 each time.
    for (const std::uint8_t kind : {1, 3, 24, 28, 33}) EXPECT_EQ(ask(kind), 2);
    character.AdvanceNanoStage();
    ASSERT_EQ(character.m_nNanoCharacterId, kNanoFirst);
    // Lowered to a quarter so that the 2000 expected below can come only from the change of kind
    // filling him up.
    character.m_nHealth = character.m_nHealthCeiling / 4;
    EXPECT_EQ(ask(2), 2);
    EXPECT_EQ(character.m_nHealthCeiling, 2000);
    EXPECT_EQ(character.m_nHealth, 2000);
}

TEST_F(Expansion, ASoldierFreesHimselfWithHisOwnGrenade) {
    MatchClient &mutant = *mutants[0], &victim = *soldiers[0];
    ThrowParasite(mutant);
    victim.SufferExplosion(victim.Middle(), kParasite, mutant.Slot());
    // Takes 99 of his 100 health. With 1 left, even the smallest loss in the explosion below would
    // show.
    victim.Character().OnFallDamage(99);
    EXPECT_TRUE(IsParasiteInfected(&victim.Character())) << "it survives his fall";
    EXPECT_EQ(victim.Character().m_nHealth, 1);
    // He is both target and sender of the damage, as with a grenade of his own. The 60 would kill
    // him if it reached his health, but it is spent on the parasite.
    DamageStruct{.m_fDamageAmount = 60, .m_eDamageType = kDamageExplosion}.Send(victim.Object(), victim.Object());
    EXPECT_FALSE(IsParasiteInfected(&victim.Character()));
    EXPECT_EQ(victim.Character().m_nHealth, 1);
}

TEST_F(Expansion, AParasiteWithoutItsThrowerRaisesNoStage) {
    MatchClient &mutant = *mutants[0], &victim = *soldiers[0];
    // Makes a second mutant, so that one is still in the round after the thrower has left.
    Strike(mutant, *soldiers[1]);
    ThrowParasite(mutant);
    victim.SufferExplosion(victim.Middle(), kParasite, mutant.Slot());
    // Read after the infection and before the thrower leaves, so that the comparison covers only
    // the end of the parasite's time.
    const int steps = g_pRoundMgr->m_TeamTable.m_nStageSteps;
    mutant.Leave();
    Run(8.1f);
    EXPECT_TRUE(victim.Character().m_bNano);
    EXPECT_EQ(g_pRoundMgr->m_TeamTable.m_nStageSteps, steps);
}

TEST_F(Expansion, ComputerPlayersCarryParasitesToo) {
    MatchClient &mutant = *mutants[0], &driver = *soldiers[0];
    const CCharacter& computer = *g_pCharacterMgr->GetCharacter(kComputerSlot);
    ASSERT_TRUE(computer.m_bAlive && !computer.m_bNano);
    ThrowParasite(mutant);
    // A person's client reports the damage for the computer player: the target is named by its
    // object and the thrower by his slot.
    driver.Say(MSG_CS_DAMAGE, GAMEPROTO_CS_DAMAGE{.m_nWeaponId = kParasite,
                                                  .m_nDamage = 40,
                                                  .m_nDamageType = kDamageExplosion,
                                                  .m_nAttacker = mutant.Slot(),
                                                  .m_hTarget = computer.m_hObject,
                                                  .m_vSourcePos = computer.m_vRespawnPos});
    EXPECT_TRUE(IsParasiteInfected(&computer));
    Run(8.1f);
    EXPECT_TRUE(computer.m_bNano);
    EXPECT_EQ(computer.m_nNanoCharacterId, kNanoUsual);

    // What a soldier does to him counts as it does to a person.
    engine.SetTable(kHumanBossStageTable, host::ParseHostTable("unused_0..3:i value:i\n0 0 0 0 50", "test"));
    const int health = computer.m_nHealth;
    constexpr std::uint16_t kFrag = 12;
    // No throw message is sent for this grenade, so its launch is noted directly before the damage
    // is reported.
    NoteLaunch(soldiers[1]->Character(), {.weaponId = kFrag});
    driver.Say(MSG_CS_DAMAGE, GAMEPROTO_CS_DAMAGE{.m_nWeaponId = kFrag,
                                                  .m_nDamage = 100,
                                                  .m_nDamageType = kDamageExplosion,
                                                  .m_nAttacker = soldiers[1]->Slot(),
                                                  .m_hTarget = computer.m_hObject,
                                                  .m_vSourcePos = computer.m_vRespawnPos});
    EXPECT_EQ(computer.m_nHealth, health - 50);
}

struct Parasites : MatchPlayer {};

/// The next ones go like the first, also in the same world.
TEST_F(Parasites, BringWholeMatchesToTheirEnd) {
    const Kind kind{.gameType = kGameTypeZeda4Expansion, .rounds = 2, .expansion = true};
    Begin(kind, 16);
    for (int played = 0; played < 3; ++played) {
        SCOPED_TRACE(played);
        ASSERT_TRUE(RunToEnd(600)) << LastLines(story);
        EXPECT_TRUE(match->WentWell()) << LastLines(story);
        for (const char* const news :
             {" becomes a mutant", " throws a Parasite grenade", " with the ", "s have won the round"})
            EXPECT_TRUE(WasTold(news)) << news << LastLines(story);
        match->End();
        // Emptied after the match has ended, so that WasTold cannot find the news of an earlier
        // match in the next.
        story.clear();
        // False after the first match and true after the second: the second is played in the same
        // world, the third in one loaded anew.
        description.mapOptions.loadWorld = played % 2 == 1;
        Order(kind, 16);
    }
}

/// Many of them had another grenade as soldiers.
TEST_F(Parasites, AreThrownByMadeUpMutantsWhoElseOnlyStrike) {
    BeginSample("parasites");
    Run(45);
    int mutants = 0;
    for (const auto& player : match->Ground().players) {
        // Passes over those who are not inside before their character is looked up and read.
        if (!player->IsInside() || !g_pCharacterMgr->GetCharacter(player->Slot())->m_bNano) continue;
        ++mutants;
        // A mutant still holding an ordinary grenade from his time as a soldier fails here, unless
        // his mode lets him only strike.
        EXPECT_TRUE(match->Ground().mode->OnlyStrikes(*player) || player->WeaponIn(kTargetSlotThrowable1) == kParasite)
            << player->Who().name;
    }
    // Without enough mutants the loop would have checked little or nothing and still passed.
    EXPECT_GT(mutants, 3);
}

}  // namespace
