// What hurts a monster, what it does about it, and whom it fights.

#include "ai/skills/skill_list.h"
#include "character/damage_types.h"
#include "data/ai_tables.h"
#include "data/weapon_bute.h"
#include "protocol/ai.h"
#include "protocol/damage.h"
#include "protocol/skills.h"
#include "protocol/throwing.h"
#include "tests/ai/monsters_fixture.h"

#include <cmath>

namespace {

// Puts one monster and one player into a small world and checks how the monster's health, speed,
// targets and skills answer to hits. Most tests begin with StartFight, which sets both pointers; a
// test that builds its own rows has to fetch its monsters itself. Hits arrive in two ways: Hurt
// calls ApplyDamage directly, while a client's report goes through the player's OnDamageAI, which
// also looks at his weapon and his throws. Effects that last are driven by hand: a test moves the
// clock or sets the frame length, then calls the update method concerned.
class MonsterFights : public MonstersFixture {
protected:
    // The values are weapon ids and also places in the list handed to MonstersFixture below, so a
    // new weapon has to go to the same place in both.
    enum Weapon : std::uint16_t { kNothing, kRifle, kFlame, kIce, kStun, kPiercing, kCannon, kGrenade };

    MonsterFights()
        : MonstersFixture({"", "(AmmoDamage 10)", "(SubType 22) (DamageOverTime 10.0 0.5 2.0 0.25)",
                           "(SpecialWeaponType 4) (SpecialWeaponEffectTimePerAmmo 3.0) "
                           "(SpecialWeaponSpeedRatePerAmmo 0.5)",
                           "(StunTime 2.0)",
                           "(AttackPenaltyAI 1) (AttackPenalty 0.5 2.0 0.0 0.0) (AttackPenaltyEndDistance 10.0) "
                           "(AttackPenaltyDistanceActive 1) (NewAttackPenalty 1)",
                           "(MountedWeaponType 1) (SpecialAttackTotalDamage 50)",
                           "(TargetSlot 3) (WeaponClass 6) (AmmoPerMagazine 2) (AmmoDamage 10) (Range 5)"}) {}

    /// One monster of 500 health, and the player who fights it.
    void StartFight() {
        StartMonsters(Row("1 1 20 1 2 0"));
        player = &AddPlayer(8, 1);
        // The monster exists only after the manager has run, so Monster(1) can't be asked for
        // earlier. The player joins before that, and so the monster knows him from its first
        // moment.
        RunManager(0.1f);
        monster = &Monster(1);
        // With a scale of 1 a hit of 10 costs 10 health, and the sums in the tests need no further
        // factor.
        monster->m_AIData.fDamageScale = 1;
        ASSERT_EQ(monster->m_nHealth, 500);
        ForgetMessages();
    }
    // Needs no weapon in the player's hands unless ApplyDamage itself asks for one, as it does in
    // wave games. The result tells whether the hit was accepted, not whether health fell: a hit on
    // the barrier returns true and costs nothing.
    bool Hurt(float amount, std::uint16_t weapon = kRifle, int type = kDamageShot) {
        DamageStruct hit{.m_fDamageAmount = amount, .m_tWeaponType = weapon, .m_eDamageType = type};
        return monster->ApplyDamage(player->m_hObject, hit);
    }
    // Runs no frame. What depends on the time happens at the next call of an update or flush
    // method.
    void Wait(double seconds) { engine.clock.now += seconds; }

    AIServerObject* monster = nullptr;
    CPlayerObj* player = nullptr;
};

TEST_F(MonsterFights, AreReportedByTheClientsOfThePlayers) {
    StartFight();
    ASSERT_NE(Manager().FindBossAIObject(), nullptr);
    // The attacker's number has to be that of the player added in StartFight.
    GAMEPROTO_CS_DAMAGE_AI report{.m_nAttacker = 8, .m_nDamageType = 1, .m_nWeaponId = kGrenade};
    report.m_Targets.resize(1);
    // The client claims 400, far above the 10 of the grenade, so that the result shows whose
    // number counts.
    report.m_Targets[0] = {monster->m_hObject, 400};
    ASSERT_TRUE(Request(*player, &CPlayerObj::OnDamageAI, report));
    EXPECT_EQ(monster->m_nHealth, 500) << "he has no such weapon";
    Give(*player, kGrenade, kTargetSlotThrowable1);
    ASSERT_TRUE(Request(*player, &CPlayerObj::OnDamageAI, report));
    EXPECT_EQ(monster->m_nHealth, 500) << "it is still in his belt";
    player->ChangeWeapon(kTargetSlotThrowable1);
    // A throw pays for one report. The test needs it again before the second explosion can count.
    const auto throwIt = [&] {
        Request(*player, &CPlayerObj::OnMsgThrowGrenade, GAMEPROTO_CS_THROWGRENADE{.m_nWeaponId = kGrenade});
    };
    throwIt();
    // Giving, changing and throwing may have sent messages too; only those caused by the hit are
    // to be counted.
    ForgetMessages();
    ASSERT_TRUE(Request(*player, &CPlayerObj::OnDamageAI, report));
    EXPECT_EQ(monster->m_nHealth, 490) << "no more than the weapon does";
    EXPECT_EQ(player->m_tScore[kScoreDamageGiven], 10);
    EXPECT_EQ(monster->PickPlayerInfo(1), player);
    const auto told = Heard<GAMEPROTO_SC_HPINFO_AI>(*player, MSG_SC_HP_INFO_AI);
    ASSERT_EQ(told.size(), 1u);
    EXPECT_EQ(told[0].m_Targets[0].m_nHealth, 490);

    // Leaves 490 - 489 = 1 health, so that the repeated report would kill if it were accepted.
    Hurt(489);
    ASSERT_TRUE(Request(*player, &CPlayerObj::OnDamageAI, report));
    EXPECT_TRUE(monster->m_bAlive) << "that one has exploded";
    throwIt();
    ASSERT_TRUE(Request(*player, &CPlayerObj::OnDamageAI, report));
    EXPECT_FALSE(monster->m_bAlive);
    // The three hits book 10, 489 and 1: the last explosion could do 10 but finds a single point
    // left.
    EXPECT_EQ(player->m_tScore[kScoreDamageGiven], 500) << "no more than there was";
    EXPECT_FALSE(Hurt(10));
    EXPECT_EQ(monster->m_nLastDamageTaken, 0) << "whoever books the hit doesn't book the last one again";
}

TEST_F(MonsterFights, HaveRulesForKindsOfDamage) {
    StartFight();
    monster->m_bRestrictDamage = true;
    EXPECT_FALSE(Hurt(10));
    // The restriction goes by the type of damage: the same weapon and amount pass as soon as the
    // type is kDamageChainRun. Health is 490 from here.
    EXPECT_TRUE(Hurt(10, kRifle, kDamageChainRun));
    monster->m_bRestrictDamage = false;

    monster->m_eBehaviorState = 24;
    // The bound itself is still protected: at 800 the hit is refused, at 800.1 it costs 10 and
    // leaves 480.
    monster->m_dLineProgress = 800;
    EXPECT_FALSE(Hurt(10));
    monster->m_dLineProgress = 800.1;
    EXPECT_TRUE(Hurt(10));
    // State 24 would go on judging hits by the progress, so the monster leaves it before the other
    // rules are tried.
    monster->m_eBehaviorState = 52;

    EXPECT_TRUE(Hurt(10, kRifle, kDamageFromPart));
    EXPECT_EQ(monster->m_nHealth, 480) << "parts don't pass on what hits them";
    // Such a hit is accepted and shown to the clients, but it stops at the barrier and health
    // stays at 480.
    EXPECT_TRUE(Hurt(10, kRifle, kDamageFirstBarrier));
    EXPECT_EQ(CountHeard(*player, MSG_SC_AI_BARRIER_EFFECT), 1u);
    EXPECT_EQ(monster->m_nHealth, 480);

    monster->SetAIKind(89);
    // The amount is far more than the 480 health left, so a hit that got through could not go
    // unnoticed.
    EXPECT_FALSE(Hurt(99998));
    monster->SetAIKind(2);
    // The rifle hits above counted without a rifle in the player's hands. The kind of game alone
    // makes the difference, and giving him the weapon is enough to be heard again.
    GetRoomInfo()->nGameType = kGameTypeWave;
    EXPECT_FALSE(Hurt(10)) << "he has no such weapon";
    Give(*player, kRifle, 0);
    EXPECT_TRUE(Hurt(10));
    EXPECT_EQ(monster->m_nHealth, 470);
}

// Health of 0 with m_bAlive still true is a valid state while a last skill runs. Ordinary hits are
// refused in state 24, so the damage that the monster sends to itself has to be let through, and
// it has to kill although there is no health left to take.
TEST_F(MonsterFights, DieWhenTheirLastSkillEndsThemWhereTheyAreSafe) {
    StartFight();
    monster->m_eBehaviorState = 24;
    monster->m_nHealth = 0;  // as the hit left it that has started the skill
    DamageStruct{.m_fDamageAmount = 1, .m_eDamageType = kDamagePassedOn}.Send(monster->m_hObject, monster->m_hObject,
                                                                              true);
    EXPECT_FALSE(monster->m_bAlive);
}

TEST_F(MonsterFights, AreCountedWhenAStrikeKillsThem) {
    StartFight();
    monster->m_nDamageMultiplier = 3;  // for aimed hits
    monster->m_AIData.fKillPoints = 7.5f;
    // One counter is handed to both strikes, as it would be for a strike with several victims, so
    // it must grow only by those who die.
    StrikeKills kills;
    for (const float amount : {10.0f, 490.0f}) {
        // On the second pass this shows that the strike of 10, which the monster survived, has
        // booked nothing.
        EXPECT_EQ(kills.m_nKills, 0);
        DamageStruct strike{.m_fDamageAmount = amount, .m_tWeaponType = kRifle, .m_eDamageType = kDamageMortar};
        EXPECT_TRUE(monster->ApplyDamageFromAI(player->m_hObject, strike, &kills));
    }
    EXPECT_FALSE(monster->m_bAlive);
    // The 7.5 points of the kill are cut to 7, not rounded up.
    EXPECT_EQ(std::pair(kills.m_nKills, kills.m_nPoints), std::pair(1, 7));
}

TEST_F(MonsterFights, PassDamageOnToWhomTheyAreLinkedTo) {
    StartMonsters(Row("1 1 20 1 2 0") + Row("2 1 20 1 2 0"));
    RunManager(0.1f);
    AIServerObject &one = Monster(1), &other = Monster(2);
    one.m_AIData.fDamageScale = other.m_AIData.fDamageScale = 1;
    // The links form a circle, so passing damage on has to stop by itself or the two would hit
    // each other without end.
    one.m_hDamageLink = other.m_hObject;
    other.m_hDamageLink = one.m_hObject;
    one.m_nDamageMultiplier = 3;
    DamageStruct hit{.m_fDamageAmount = 10, .m_tWeaponType = kRifle};
    one.ApplyDamage({}, hit);
    // The other gets the plain 10. The factor of 3 belongs to the one that is hit and is applied
    // by each receiver for itself.
    EXPECT_EQ(other.m_nHealth, 490);
    EXPECT_EQ(one.m_nHealth, 440) << "30, and 10 times 3 that come back once";
    // The link has to survive the hit, or the next one would not be shared.
    EXPECT_EQ(one.m_hDamageLink, other.m_hObject);
}

TEST_F(MonsterFights, CanCollectTheDamageOfASecond) {
    StartFight();
    monster->m_bDotMode = true;
    monster->m_nDotMaxHit = 80;
    monster->m_nDotMaxHitNext = 30;
    // Flushing before the first hit makes sure that no earlier time counts towards the second that
    // is measured.
    monster->FlushDamagePerSecond();
    Hurt(40);
    Hurt(60);
    // The clock hasn't moved since the last flush, so the 40 + 60 are only collected and health
    // stays as it is.
    monster->FlushDamagePerSecond();
    EXPECT_EQ(monster->m_nHealth, 500);
    Wait(1);
    monster->FlushDamagePerSecond();
    // Of the 100 collected 80 are taken; the rest is dropped and not carried into the next second.
    // From now on m_nDotMaxHitNext sets the limit.
    EXPECT_EQ(monster->m_nHealth, 420) << "no more than 80";
    Hurt(90, kCannon);
    Wait(1);
    monster->FlushDamagePerSecond();
    EXPECT_EQ(monster->m_nHealth, 370) << "a mounted weapon may do more than the 30, up to its own 50";

    // Zero switches the limit off; it doesn't mean that nothing may be taken.
    monster->m_nDotMaxHit = 0;
    Hurt(1000);
    Wait(1);
    monster->FlushDamagePerSecond();
    EXPECT_FALSE(monster->m_bAlive) << "there is no limit then";
}

TEST_F(MonsterFights, DieBesideABossWhoseMiddleIsFarAway) {
    StartMonsters(Row("1 1 20 1 2 0") + Row("2 1 10 1 2 0") + Row("3 1 10 1 2 0"));
    player = &AddPlayer(8, 1);
    RunManager(0.1f);
    GAMEPROTO_CS_DAMAGE_AI report{.m_nAttacker = 8, .m_nDamageType = 1, .m_nWeaponId = kGrenade};
    for (const int key : {1, 2, 3}) {
        // The middles lie at 4000, 8000 and 12000, so neighbours are equally far apart. The
        // distance from the boss to the second is excused because of the boss, while the same
        // distance from the second to the third is not.
        g_pServer->SetPosition(Monster(key).m_hObject, {0, 0, key * 4000.0f});
        report.m_Targets.push_back({Monster(key).m_hObject, 10});
    }
    Give(*player, kGrenade, kTargetSlotThrowable1);
    player->ChangeWeapon(kTargetSlotThrowable1);
    Request(*player, &CPlayerObj::OnMsgThrowGrenade, GAMEPROTO_CS_THROWGRENADE{.m_nWeaponId = kGrenade});
    ASSERT_TRUE(Request(*player, &CPlayerObj::OnDamageAI, report));
    EXPECT_EQ(Monster(1).m_nHealth, 490);
    EXPECT_EQ(Monster(2).m_nHealth, 90);
    EXPECT_EQ(Monster(3).m_nHealth, 100) << "it explodes in one place";
}

TEST_F(MonsterFights, BurnAndWalkSlower) {
    StartFight();
    monster->ApplySlowEffect(player, GetWeaponBute(kFlame));
    EXPECT_FLOAT_EQ(monster->m_fSlowFactor, 0.75f);
    // Thirty steps of 0.1 make 3 seconds, longer than the 2 seconds of the burning. Three ticks of
    // 10 take 30 health, and the walking speed must be back at 1 afterwards.
    for (int i = 0; i < 30; ++i) {
        Wait(0.1);
        monster->UpdateDamageOverTime();
    }
    EXPECT_EQ(monster->m_nHealth, 470) << "three ticks; the last one falls together with the end";
    EXPECT_FLOAT_EQ(monster->m_fSlowFactor, 1);

    Hurt(1, kIce);
    EXPECT_FLOAT_EQ(monster->m_fMoveSpeedRate, 0.5f);
    EXPECT_EQ(CountHeard(*player, MSG_SC_AI_SLOWTYPE), 1u);
    // This effect counts down by the length of the frame and not by the clock that Wait moves. Of
    // its 3 seconds 1 is left after the first update, and the second update ends it.
    engine.clock.frameSeconds = 2;
    monster->UpdateSlowEffects();
    EXPECT_FLOAT_EQ(monster->m_fMoveSpeedRate, 0.5f);
    monster->UpdateSlowEffects();
    EXPECT_FLOAT_EQ(monster->m_fMoveSpeedRate, 1);

    // The points of several hits add up: 50 leave a factor of 0.6, the next 50 bring it to 0.
    Hurt(50, kStun);
    EXPECT_FLOAT_EQ(monster->m_fHitSlowFactor, 0.6f);
    Hurt(50, kStun);
    EXPECT_FLOAT_EQ(monster->m_fHitSlowFactor, 0) << "a hundred points let it stand";
}

/// Notes how a hit slows it.
struct SlowedMonster : AIServerObject {
    void SetTimedSpeedFactor(float time, float rate) override { seconds = time, factor = rate; }
    // No real slowing gives -1, so a pair of -1 means that the method wasn't called at all.
    float seconds = -1, factor = -1;
};

TEST_F(MonsterFights, AreSlowedByNearHits) {
    StartFight();
    auto& slowed = Create<SlowedMonster>("AIServerObject");
    const LTVector position = slowed.GetPosition();
    // One metre is 100 units. The notes are reset before each hit, or a hit without effect would
    // show the values of the one before.
    const auto hit = [&](float metres, int type) {
        slowed.seconds = slowed.factor = -1;
        slowed.ApplyHitSlow({.m_vSourcePos = position + LTVector{100 * metres, 0, 0},
                             .m_tWeaponType = kPiercing,
                             .m_eDamageType = type});
        return std::pair(slowed.seconds, slowed.factor);
    };
    EXPECT_EQ(hit(0, kDamageShot), std::pair(2.0f, 0.5f));
    // Both values fade in a straight line over the 10 metres. Halfway the time is 2 * 0.5 = 1
    // second, and the factor has gone half the way from 0.5 to 1, which is 0.75.
    EXPECT_EQ(hit(5, kDamageShot), std::pair(1.0f, 0.75f));
    // The end distance still belongs to the effect: the call is made, with no time and full speed.
    // Just beyond it there is no call.
    EXPECT_EQ(hit(10, kDamageShot), std::pair(0.0f, 1.0f));
    EXPECT_EQ(hit(10.1f, kDamageShot), std::pair(-1.0f, -1.0f));
    EXPECT_EQ(hit(0, kDamagePassedOn), std::pair(-1.0f, -1.0f));
    // The minimum lifts the factor from 0.5 to 0.9 and leaves the time alone.
    slowed.m_fHitSlowMin = 0.9f;
    EXPECT_EQ(hit(0, kDamageShot), std::pair(2.0f, 0.9f));
}

TEST_F(MonsterFights, ThrowThemThroughTheAir) {
    StartFight();
    for (const float angle : {0.8f, 0.0f}) {
        SCOPED_TRACE(angle);
        ForgetMessages();
        // The first pass has moved the monster to 600, so both need their places back for the same
        // sum to hold. It flies 500 from 100, more than the player's 300, because of its low
        // weight.
        g_pServer->SetPosition(player->m_hObject, {0, 0, 0});
        g_pServer->SetPosition(monster->m_hObject, {100, 0, 0});
        monster->m_fKnockWeight = 80;
        player->m_fKnockDistance = 300;
        player->m_fKnockAngle = angle;
        player->m_fKnockHeight = 980;
        Hurt(1, 0, kDamageRoundKick);
        EXPECT_EQ(monster->GetPosition(), (LTVector{600, 0, 0})) << "two classes lighter than usual";
        EXPECT_EQ(monster->m_eMoveState, 3);
        const auto flights = Heard<GAMEPROTO_SC_AIR_ROUNDKICK>(*player, MSG_SC_AIR_ROUNDKICK);
        EXPECT_EQ(flights.size(), angle > 0 ? 1u : 0u) << "straight ahead it leads nowhere";
        for (const auto& flight : flights) {
            EXPECT_GT(flight.m_Jump.m_fFlightTime, 0);
            EXPECT_EQ(flight.m_Jump.m_fClockRate, 8);
        }
        // A hundred frames of 0.1 are 10 seconds, enough for lying and getting up.
        engine.clock.frameSeconds = 0.1f;
        for (int i = 0; i < 100; ++i) monster->UpdateKnockRecovery();
        EXPECT_EQ(monster->m_eKnockState, 0);
        EXPECT_EQ(monster->m_eMoveState, 1) << "it fights again";
    }
    // Killed in the middle of its recovery, it has to drop the rest; otherwise the updates would
    // make the corpse stand up.
    Hurt(1, 0, kDamageRoundKick);
    Slay(*monster);
    ForgetMessages();
    for (int i = 0; i < 100; ++i) monster->UpdateKnockRecovery();
    EXPECT_EQ(CountHeard(*player, MSG_SC_AI_ANIMATION), 0u) << "the dead stay down";
}

TEST_F(MonsterFights, GoOnWithWhoHurtsThemMost) {
    StartFight();
    CPlayerObj& second = AddPlayer(9, 1);
    CPlayerObj& third = AddPlayer(10, 1);
    for (CPlayerObj* const late : {&second, &third}) EXPECT_TRUE(monster->AddPlayerInfo(late));
    EXPECT_FALSE(monster->AddPlayerInfo(player)) << "he was there when it came";
    // Being known isn't enough for this choice: nobody has done damage yet.
    EXPECT_EQ(monster->PickPlayerInfo(1), nullptr);
    monster->AddDamageToPlayerInfo(&second, 20);
    monster->AddDamageToPlayerInfo(&third, 10);
    // Damage is summed for each player, 10 + 10 = 20, which makes the tie with the second.
    monster->AddDamageToPlayerInfo(&third, 10);
    EXPECT_EQ(monster->PickPlayerInfo(1), &second) << "the first of equals";
    EXPECT_EQ(monster->PickPlayerInfo(2), &third);
    second.m_bIgnoredByAI = true;
    EXPECT_EQ(monster->PickPlayerInfo(1), &third);
    Hurt(1);
    // One point is enough here although the third has 20, so this choice doesn't go by the amount.
    EXPECT_EQ(monster->PickPlayerInfo(0), player);
    DamageStruct{.m_fDamageAmount = 10000, .m_eDamageType = kDamageFall}.Send({}, player->m_hObject, true);
    ASSERT_FALSE(player->m_bAlive);
    EXPECT_EQ(monster->PickPlayerInfo(0), nullptr) << "it doesn't wait for the dead";
    // Being ignored has only hidden him. His 20 points are still on the list and he leads again.
    second.m_bIgnoredByAI = false;
    EXPECT_EQ(monster->PickPlayerInfo(1), &second);
    DamageStruct{.m_fDamageAmount = 10000, .m_eDamageType = kDamageFall}.Send({}, second.m_hObject, true);
    ASSERT_FALSE(second.m_bAlive);
    EXPECT_EQ(monster->PickPlayerInfo(1), &third) << "whatever he has left behind goes on hurting it";

    monster->SetTarget(kAITargetCharacter, third.m_hObject);
    monster->m_SecondTarget.Set(kAITargetCharacter, player->m_hObject);
    // Setting the same target again must leave the second target alone, since the monster may do
    // so at any moment of the fight.
    monster->SetTarget(kAITargetCharacter, third.m_hObject);
    EXPECT_EQ(monster->m_SecondTarget.m_hObject, player->m_hObject) << "nothing has changed";
    // Taking a player off the list has to clear the target as well, or the monster would go on
    // with someone it no longer knows.
    monster->RemovePlayerInfo(&third);
    EXPECT_EQ(monster->m_Target.m_eType, kAITargetNone);
    EXPECT_EQ(monster->PickPlayerInfo(2), nullptr);
    // With this type the object isn't kept even though one is passed.
    monster->SetTarget(8, second.m_hObject);
    EXPECT_FALSE(monster->m_Target.m_hObject || monster->m_SecondTarget.m_hObject);
}

struct RunningSkill : Skill {
    bool End() override { return hasEnded = true; }
    bool hasEnded = false;
};

TEST_F(MonsterFights, GoThroughThePhasesOfABoss) {
    StartFight();
    auto phases = std::make_shared<AIPhaseRow>();
    // Rows left with condition 9 don't fire in this test. The four below are replaced as a whole,
    // so a row that names no condition gets the default, which here goes by health in percent.
    for (AIPhaseRow::Phase& phase : phases->aPhases) phase.nCondition = 9;
    phases->aPhases[0] = {.fBoundA = 30, .fBoundB = 60, .nActionValue = 5, .nPhase = 2};
    phases->aPhases[1] = {.nCondition = 1, .fBoundA = -1, .fBoundB = 7, .nPhase = 3};
    phases->aPhases[2] = {.fBoundA = 0, .fBoundB = 30, .nActionValue = 6, .nPhase = 4};
    phases->aPhases[3] = {.fBoundA = 0, .fBoundB = 1, .nActionValue = 7, .nPhase = 5};
    monster->m_pPhaseTable = phases;
    const auto getPhase = [&](int health) {
        monster->m_nHealth = health;
        monster->UpdatePhases();
        return std::tuple(monster->m_nPhaseValue, monster->m_nPrevPhaseValue, monster->m_nCurrentSkillId);
    };
    // A value that no row contains, so that a change of skill can be seen.
    monster->m_nCurrentSkillId = 1;
    EXPECT_EQ(getPhase(300), std::tuple(0, 0, 1)) << "60 percent are too many, and part 7 is whole";
    RunningSkill skill;
    // The skill lives on the stack of this test, so the monster has to let go of it before the
    // test ends.
    monster->m_pCurrentSkill = &skill;
    skill.m_nType = kSkillLaser;
    EXPECT_EQ(getPhase(299), std::tuple(0, 0, 1)) << "not in the middle of a skill";
    skill.m_nType = kSkillCubeLaserControl;
    // 299 of 500 is 59.8 percent. The upper bound of 60 is excluded, which is why 300 did nothing.
    EXPECT_EQ(getPhase(299), std::tuple(2, 0, 5));
    EXPECT_TRUE(skill.hasEnded && !monster->m_pCurrentSkill) << "it belongs to the old set";
    EXPECT_EQ(getPhase(150), std::tuple(2, 0, 5)) << "once only";
    // 150 is exactly 30 percent and outside the row from 0 to 30; 149 is 29.8 percent and inside
    // it. The phase before it moves to the second value.
    EXPECT_EQ(getPhase(149), std::tuple(4, 2, 6));
    Hurt(149);
    ASSERT_FALSE(monster->m_bAlive);
    EXPECT_EQ(getPhase(0), std::tuple(5, 4, 6)) << "the dead learn no new skills";
}

TEST_F(MonsterFights, SendABossDownOnceInAWhile) {
    StartFight();
    monster->m_eBehaviorState = 4;
    monster->m_AIData.nMaxHealth = monster->m_nHealth = 10000;
    Hurt(2999);
    EXPECT_EQ(CountHeard(*player, MSG_SC_ZUMA_BOSS_DODIVE), 0u);
    // The two hits make 3000 together, 30 percent of his health. One point less wasn't enough.
    Hurt(1);
    EXPECT_EQ(CountHeard(*player, MSG_SC_ZUMA_BOSS_DODIVE), 1u);
    EXPECT_EQ(monster->m_eSkillPhase, 5);

    for (int i = 0; i < 5; ++i)
        EXPECT_TRUE(Request(*player, &CPlayerObj::OnBossDive, GAMEPROTO_SC_ZUMABOSS_DODIVE_REQ{.m_nKind = 0}));
    // The dive began with 7000 left, and the first of the five requests takes 1000. The others are
    // answered as well but change nothing.
    EXPECT_EQ(monster->m_nHealth, 6000) << "only the first request costs him health";
    // The hits above have put the player on record. Without wiping that, the choice below would
    // find him and prove nothing about the dive.
    monster->ResetPlayerInfo(player);
    monster->OnZumaDiveRequest(3);
    EXPECT_EQ(monster->PickPlayerInfo(0), nullptr) << "he doesn't turn on himself";
}

TEST_F(MonsterFights, StayWhereNoPlaceToStrikeIsMarked) {
    StartFight();
    monster->m_bMobile = false;
    // Having no marked place counts as success, with the zero vector as target.
    EXPECT_TRUE(monster->PickStrikeTarget());
    EXPECT_EQ(monster->m_vStrikeTarget, LTVector{});
}

TEST_F(MonsterFights, AreShownToWhoJoinsLate) {
    StartFight();
    GetRoomInfo()->nAILevel = 16;
    // Both switches are on for both stages, so the stage alone decides whether the message is
    // sent.
    monster->m_bDropEffect = Manager().m_bDropEffectSwitch = true;
    for (const int stage : {4, 5}) {
        SCOPED_TRACE(stage);
        SetAIMap(stage);
        ForgetMessages();
        monster->SyncToClient(player->m_hClient);
        EXPECT_EQ(CountHeard(*player, MSG_SC_HP_INFO), 1u);
        EXPECT_EQ(CountHeard(*player, MSG_SC_DROP_EFFECT_ENABLE), stage == 5 ? 1u : 0u) << "there they fall";
        EXPECT_EQ(CountHeard(*player, MSG_SC_AIOBJECT_DISAPPEAR), 1u);
    }
}

TEST_F(MonsterFights, EndWithTheOrderToDie) {
    StartFight();
    // A float can't hold this number: near two billion its steps are 128 wide, and it becomes
    // 2,000,000,000. Taking that away would leave 7 health, so killing can't be done by a float
    // amount alone.
    constexpr int kHuge = 2'000'000'007;
    monster->m_bBossHP = true;
    monster->m_AIData.nMaxHealth = monster->m_nHealth = kHuge;
    monster->m_AIData.fDamageScale = 0.5f;
    monster->StartHitCap(1);
    monster->Kill(3, nullptr, kDamageUnscaled, -999);
    // The hit of 8 is halved by the scale and costs 4. That the sum is exact also shows that the
    // refused order to die took nothing.
    Hurt(8);
    EXPECT_EQ(monster->m_nHealth, kHuge - 4) << "protected from death, and from no other hit";
    monster->m_bDeathGuard = false;
    // Full health again, so that the order has to take all of it, past the scale of 0.5.
    monster->m_nHealth = kHuge;
    EXPECT_TRUE(monster->Kill(3, nullptr, kDamageUnscaled, -999));
    EXPECT_FALSE(monster->m_bAlive);
    EXPECT_EQ(monster->m_nHealth, 0);

    StartWorld();
    RunManager(0.1f);
    // Damage halved by the scale would leave it alive, so destroying itself must not be scaled
    // either.
    Monster(1).m_AIData.fDamageScale = 0.5f;
    Monster(1).SelfDestruct(nullptr);
    EXPECT_FALSE(Monster(1).m_bAlive);
}

TEST_F(MonsterFights, EndWhereAClientSawTheCorpseFall) {
    StartFight();
    // Gives back where the monster stands after the report, whether the report was followed or
    // not.
    const auto tell = [this](const LTVector& place) {
        player->OnAIForcePos({.m_hObject = monster->m_hObject, .m_vPosition = place});
        return monster->GetPosition();
    };
    const LTVector place = monster->GetPosition();
    EXPECT_EQ(tell({300, 0, 0}), place) << "it lives";
    Slay(*monster);
    EXPECT_EQ(tell({300, 0, 0}).x, 300);
    // A place that is not a number is dropped and the last good one stays.
    EXPECT_EQ(tell({NAN, 0, 0}).x, 300) << "who joins late hears of it as well";
}

}  // namespace
