// Cards that blow things up, and those that change shots. Players use them as their clients would.
#include "ai/level/map_tables.h"
#include "character/damage_types.h"
#include "cheat/options.h"
#include "data/host_tables.h"
#include "equipment/weapon.h"
#include "host/host_tables.h"
#include "modes/wave/cards/card_weapon.h"
#include "modes/wave/cards/card_weapon_ids.h"
#include "modes/wave/soldiers/soldier.h"
#include "protocol/damage.h"
#include "protocol/throwing.h"
#include "protocol/wave.h"
#include "protocol/weapon.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/utils.h"
#include "tests/modes/wave/cards_fixture.h"
#include "tests/support/packed_tables.h"

#include <algorithm>

namespace {

// Players 0 and 1 are on one team, 8 and 9 on the other. The helpers send what a client would
// send, for player 0 unless a slot is given, so the server's own checks decide what comes of it.
struct BlastCards : CardsFixture {
    // A failed ASSERT leaves this helper alone, and the test that called it goes on. The short run
    // gives the server a few frames before the next message.
    void Use() {
        Send(At(0).Client(), Pack(MSG_CS_TECHCARD_ACTIVE_PLAY));
        ASSERT_TRUE(HoldsCardWeapon(&At(0).Character()));
        Run(0.1f);
    }
    // What comes of this message depends on the card and its state: with a demolition card the
    // first one throws the charge and the next sets it off.
    void FireWarhead() {
        Send(At(0).Client(), Pack(MSG_CS_FIRE_TECHCARDWARHEAD, GAMEPROTO_SC_TECHCARDWARHEAD_FIRE{.m_nIndex = 0}));
    }
    /// It falls to the ground, 8 m before her.
    void ThrowCharge() {
        Use();
        FireWarhead();
        // The client tells the server where the charge came to rest. The fields carry no names, so
        // their order and widths must be kept. kNoPlayer means that it sticks to nobody, and
        // WriteDirection carries a position here.
        MessageWriter stuck = Pack(MSG_CS_TECHCARD_ACTIVE_DEMOLITION_ADHERE);
        stuck.WriteBits(kNoPlayer, 8);
        stuck.WriteFloat(0.17f);
        stuck.WriteFloat(0.21f);
        stuck.WriteBits(1, 1);
        stuck.WriteDirection({300, 50, 0});
        Send(At(0).Client(), stuck);
    }
    // The player in the slot reports a hit on the charge of player 0. The first byte is 0 whoever
    // sends it, so the sender can be told only by his connection.
    void DamageCharge(int slot, float amount) {
        MessageWriter damage = Pack(MSG_CS_TECHCARD_ACTIVE_DEMOLITION_DAMAGE);
        damage.WriteBits(0, 8);
        damage.WriteFloat(amount);
        damage.WriteBits(1, 16);
        Send(At(slot).Client(), damage);
    }
    // Anna dies, then reports the blast of what she leaves behind. The damage falls evenly to
    // nothing at the edge: at 190 of 400 units, 80 * (1 - 190 / 400) = 42 points are left.
    void DieAndExplode(float height = 0) {
        MatchClient &anna = At(0), &ada = At(1), &ben = At(8);
        anna.StandAt({100, height, 0});
        Kill(ben, anna);  // which brings him some levels
        // Read after the kill and not before, since the levels it brings can change Ben's health
        // and the 42 points are counted from here.
        const int friendly = Health(ada), enemy = Health(ben);
        MessageWriter report = Pack(MSG_CS_TECHCARD_PASSIVE_DESTINY_EXPLOSION);
        report.WriteBits(0, 8);
        report.WriteDirection(ben.Character().GetPosition() + LTVector{-190, 0, 0});
        // Three equal reports must cost Ben 42 points in all, so the second and third have to
        // count for nothing.
        for (int i = 0; i < 3; ++i) Send(anna.Client(), report);
        EXPECT_EQ(Health(ben), enemy - 42) << "80 points within 4 m, 1.9 m away";
        EXPECT_EQ(Health(ada), friendly);
    }
    // Hides the fixture's version, which also takes a slot, and lets some frames pass. A test that
    // looks at the state before the next frame calls ReplaceTechCard itself, as
    // AChargeGoesWithItsCard does.
    void ChangeCard(TechCardType type) {
        CardsFixture::ChangeCard(0, type);
        Run(0.1f);
    }
    // The ids 5, 6 and 7 are those AddSoldier asks for, so both must change together. The tests
    // with soldiers call this before their match begins.
    void SetSoldierTables() {
        engine.SetTable(kAIObjectTypeTable,
                        host::ParseHostTable("id:i ai_kind:i health:i speed:f\n5 1 100 400\n", "types"));
        engine.SetTable(kAIWeaponTable,
                        host::ParseHostTable("id:i weapon:i attack_range:f sight_range:f\n6 1 2000 3000\n", "weapons"));
        engine.SetTable(kAIDataTable, host::ParseHostTable("id:i think_interval:i can_attack:i\n7 100 1\n", "data"));
    }
    // The respawn point is added under the team's number and the soldier is created with the same
    // index, so the point has to come first. The result can be null, which is why callers assert
    // it.
    static AIServerObject_Wave* AddSoldier(int team, float z) {
        g_pAIRespawnPointManager->AddWaveRespawnInfo(team, {.m_nIndex = team, .m_vPosition = {0, 50, z}});
        return WaveCreateAIObject({.index = team, .prototypeId = 5, .pattern = 7, .weaponId = 6, .team = team}, 0, 0,
                                  true);
    }
    // As AFuzzyGrenadeHasSomeBlasts reckons it, kind 0 does 25 points within 3 m and kind 1 does
    // 80 points within 5 m.
    void ReportBoom(int kind, const LTVector& point) {
        MessageWriter boom = Pack(MSG_CS_BOOM_FUZZYATTACH);
        boom.WriteBits(static_cast<std::uint32_t>(kind), 8);
        boom.WriteDirection(point);
        Send(At(0).Client(), boom);
    }
};

TEST_F(BlastCards, AChargeIsThrownAndSetOff) {
    BeginWith(kCardDemolition);
    MatchClient &anna = At(0), &ada = At(1), &ben = At(8);
    const int friendly = Health(ada), enemy = Health(ben);
    // Noted before the card is used, because the card weapon takes the rifle's place in her hands
    // until the charge has gone off.
    const std::uint16_t rifle = anna.Character().m_pWeapon->m_nWeaponId;
    const LTVector landing = LTVector{100, 0, 0} + 800 * GetRotationForward(anna.Character().m_rRotation);
    // The friend stands 1 m from the landing point and the enemy 3 m from it. If distance alone
    // decided, Ada would lose more than Ben, so her unchanged health shows that teams are told
    // apart.
    ada.StandAt(landing + LTVector{100, 0, 0});
    ben.StandAt(landing + LTVector{-300, 0, 0});
    ThrowCharge();
    EXPECT_EQ(ben.CountHeard(MSG_SC_TECHCARD_ACTIVE_DEMOLITION_CREATE), 1u);
    LTVector position;
    ASSERT_TRUE(Card().GetCardObjectPos(position));
    EXPECT_EQ(position, (LTVector{300, 50, 0}));

    // The same message as for the throw. As the charge is already out, it now explodes, the card
    // starts to cool down and the rifle comes back.
    FireWarhead();
    EXPECT_EQ(ben.CountHeard(MSG_SC_TECHCARD_ACTIVE_DEMOLITION_BOOM), 1u);
    EXPECT_LT(Health(ben), enemy);
    EXPECT_EQ(Health(ada), friendly);
    EXPECT_TRUE(Card().IsCoolingDown());
    EXPECT_EQ(anna.Character().m_pWeapon->m_nWeaponId, rifle);
    // With the charge gone a further message must not make a second blast: the count stays at 1,
    // and the card no longer gives a position.
    FireWarhead();
    Run(0.1f);
    EXPECT_EQ(ben.CountHeard(MSG_SC_TECHCARD_ACTIVE_DEMOLITION_BOOM), 1u);
    EXPECT_FALSE(Card().GetCardObjectPos(position));
}

TEST_F(BlastCards, EnemiesDestroyAChargeWithABlast) {
    BeginWith(kCardDemolition);
    ThrowCharge();
    // A friend's report and a negative amount must both leave the charge as it is. The 200 points
    // that follow are an ordinary hit by an enemy.
    DamageCharge(1, 1e30f);
    DamageCharge(8, -1e30f);
    DamageCharge(8, 200);
    // Anna kills Bob, the player in slot 9, so that the nine reports he sends next come from a
    // dead man and count for nothing.
    Kill(At(0), At(9));
    for (int hit = 0; hit < 9; ++hit) DamageCharge(9, 1e30f);
    // One huge report from a living enemy isn't enough either. The amount is held to what his
    // weapon can do, so it takes several of them to destroy the charge.
    DamageCharge(8, 1e30f);
    EXPECT_EQ(At(1).CountHeard(MSG_SC_TECHCARD_ACTIVE_DEMOLITION_BOOM), 0u) << "no weapon of his does that";
    // More reports than are needed. The blast must still be announced just once, and the lost
    // charge sends its owner's card into its cool down.
    for (int hit = 0; hit < 9; ++hit) DamageCharge(8, 1e30f);
    EXPECT_EQ(At(1).CountHeard(MSG_SC_TECHCARD_ACTIVE_DEMOLITION_BOOM), 1u);
    EXPECT_TRUE(Card().IsCoolingDown());
}

TEST_F(BlastCards, AWarheadWhoseCardIsGoneHurtsAChargeAsMuch) {
    BeginWith(kCardDemolition);
    ThrowCharge();
    MatchClient& ben = At(8);
    // Ben needs a warhead that does much more than his gun. The limit must still be that of the
    // warhead he fired when its card has been replaced before the hits are reported.
    FindPlayerReplicationInfo(ben.Object())->m_Level = 20;
    ASSERT_TRUE(ReplaceTechCard(&ben.Character(), kCardBlaster));
    Send(ben.Client(), Pack(MSG_CS_TECHCARD_ACTIVE_PLAY));
    Run(0.1f);
    // Sent through Ben's own client, since FireWarhead speaks for player 0.
    ben.Say(MSG_CS_FIRE_TECHCARDWARHEAD, GAMEPROTO_SC_TECHCARDWARHEAD_FIRE{.m_nIndex = 0});
    ASSERT_TRUE(ReplaceTechCard(&ben.Character(), kCardMedic));
    // Two hits of 240 make 480 points, which must be enough. Were they held to the limit of his
    // gun, the charge would outlast them.
    for (int hit = 0; hit < 2; ++hit) DamageCharge(8, 240);
    EXPECT_EQ(At(1).CountHeard(MSG_SC_TECHCARD_ACTIVE_DEMOLITION_BOOM), 1u);
}

TEST_F(BlastCards, AChargeDoesMoreToStructures) {
    engine.SetTable(kWaveTowerTable, host::ParseHostTable("map:i group:i attack_range:f damage:f ai_damage:f "
                                                          "attack_interval:f health:f recovery:f\n"
                                                          "15 0 600 30 10 500 1000 5",
                                                          "test"));
    BeginWith(kCardDemolition, kGameTypeWave, 20, "WaveTowerFactory\n Name Tower\n");
    MatchClient& anna = At(0);
    // The tower is given no position. Standing 800 units behind the origin, Anna throws her charge
    // 8 m ahead and so back to the origin.
    anna.StandAt(-800 * GetRotationForward(anna.Character().m_rRotation));
    ThrowCharge();
    FireWarhead();
    // The fields are read in the order they were sent, so a check can't be moved or dropped
    // without shifting those after it.
    auto notices = Heard(At(8).Client(), MSG_SC_WAVE_PLAYER_ATTACK_WAVEOBJECT_DAMAGE);
    ASSERT_EQ(notices.size(), 1u);
    EXPECT_EQ(notices[0].ReadBits(8), 0u);
    EXPECT_EQ(notices[0].ReadObject(), anna.Object());
    EXPECT_EQ(notices[0].ReadBits(8), 15u);
    EXPECT_EQ(notices[0].ReadBits(8), 1u);
    EXPECT_TRUE(IsWaveStructure(notices[0].ReadObject()));
    // With the extra half the full damage is 270 * 1.5 = 405. Without it no more than 270 could
    // arrive, so anything above 300 proves the extra, even if distance takes some away.
    EXPECT_GT(notices[0].ReadFloat(), 300) << "270, and half as much more";
}

TEST_F(BlastCards, AChargeGoesWithItsCard) {
    BeginWith(kCardDemolition);
    // Counts the objects in the world and doesn't ask the card, so that a charge whose card has
    // forgotten it would still be found.
    const auto countCharges = [] {
        return std::ranges::count_if(g_pServer->ObjectsInSphere({}, 10000, kFindAnything),
                                     [](HOBJECT object) { return IsObjectOfClass("CDemolitionC4", object); });
    };
    const int enemy = Health(At(8));
    ThrowCharge();
    ASSERT_EQ(countCharges(), 1);
    // Even a new card of the same type takes the old charge away, and at once, as no frame runs
    // before the count. Ben's health shows that it vanishes without a blast.
    ASSERT_TRUE(ReplaceTechCard(&At(0).Character(), kCardDemolition));
    EXPECT_EQ(countCharges(), 0);
    EXPECT_EQ(Health(At(8)), enemy);
    Run(0.1f);
    ThrowCharge();
    ASSERT_EQ(countCharges(), 1);
    // The owner's leaving is the second way to lose the card. Here some frames pass before the
    // charge is counted.
    At(0).Leave();
    Run(0.1f);
    EXPECT_EQ(countCharges(), 0);
    EXPECT_EQ(Health(At(8)), enemy);
}

TEST_F(BlastCards, AnotherCardOfTheKindIsNotReadySooner) {
    BeginWith(kCardDemolition);
    ThrowCharge();
    FireWarhead();
    ASSERT_TRUE(Card().IsCoolingDown());
    // Kept now, because the card object is about to be replaced and the wait further down needs
    // this time.
    const float rest = Card().m_fCoolTime;
    ChangeCard(kCardDemolition);
    EXPECT_TRUE(Card().IsCoolingDown());
    // The cool down belongs to the kind of card: a fuzzy card is ready meanwhile, but going back
    // to demolition finds the old wait still running and the card refuses to be used.
    ChangeCard(kCardFuzzy);
    EXPECT_FALSE(Card().IsCoolingDown());
    ChangeCard(kCardDemolition);
    Send(At(0).Client(), Pack(MSG_CS_TECHCARD_ACTIVE_PLAY));
    EXPECT_FALSE(HoldsCardWeapon(&At(0).Character()));
    Run(rest);
    Use();

    ChangeCard(kCardPanther);
    Use();
    FireWarhead();
    // The throw, the setting off and the panther's shot each sent the same message, and Ben has
    // heard all three.
    EXPECT_EQ(At(8).CountHeard(MSG_SC_FIRE_TECHCARDWARHEAD), 3u);
    ChangeCard(kCardPanther);
    Send(At(0).Client(), Pack(MSG_CS_TECHCARD_ACTIVE_PLAY));
    EXPECT_FALSE(HoldsCardWeapon(&At(0).Character())) << "his only charge is used up";

    ChangeCard(kCardShock);
    Use();
    // One shot out of several doesn't start the cool down. Changing the card does, so a player
    // can't refill his shots by swapping it for another of its kind.
    At(0).Shoot(At(8), 1);
    EXPECT_FALSE(Card().IsCoolingDown());
    ChangeCard(kCardShock);
    EXPECT_TRUE(Card().IsCoolingDown()) << "the rest of the shots is lost";
}

TEST_F(BlastCards, AFuzzyShieldIsNotRenewedWithItsCard) {
    BeginWith(kCardFuzzy);
    MatchClient &anna = At(0), &ben = At(8);
    // Asking changes the answer: a shield that is up is spent by this shot. So each call below
    // tests the shield as the one before it left it.
    const auto isHurt = [&] {
        const int health = Health(anna);
        ben.Shoot(anna, 10);
        Run(0.5f);
        return Health(anna) < health;
    };
    EXPECT_FALSE(isHurt());
    // The first shot used up the shield. A new card of the same kind must not bring another, and
    // neither must the gold one, even after a marksman's card in between.
    ChangeCard(kCardFuzzy);
    EXPECT_TRUE(isHurt());
    ChangeCard(kCardMarksman);
    ChangeCard(kCardGoldFuzzy);
    EXPECT_TRUE(isHurt());
    // The shield does come back with time, so the earlier hits were due to the wait and not to a
    // card that had stopped working.
    Run(30);
    EXPECT_FALSE(isHurt());
}

TEST_F(BlastCards, OnlyAPanthersStrikeIsShown) {
    const auto countShown = [this] {
        // Messages are forgotten first, so each result is for this one strike and doesn't add up
        // over the test.
        ForgetMessages();
        MessageWriter strike = Pack(MSG_CS_WAVE_PANTHER_FIRE_REQ);
        strike.WriteBits(0, 8);
        strike.WriteDirection({500, 0, 0});
        Send(At(0).Client(), strike);
        return At(8).CountHeard(MSG_SC_WAVE_PANTHER_FIRE_ACK);
    };
    BeginWith(kCardDemolition);
    EXPECT_EQ(countShown(), 0u);
    ASSERT_TRUE(ReplaceTechCard(&At(0).Character(), kCardPanther));
    EXPECT_EQ(countShown(), 1u);
    Use();
    // This spends the last charge, yet a strike must still be shown for a short time, since it
    // reaches the server after the shot. By 3.1 s later that time is over.
    FireWarhead();
    EXPECT_EQ(countShown(), 1u) << "the last charge has just gone";
    Run(3.1f);
    EXPECT_EQ(countShown(), 0u);
    RunUntil([this] { return Card().m_nCharges > 0; });
    Use();
    // The end of the animation, with its bit set, spends a charge just as the fired warhead does.
    // This is the second way for a strike to become due.
    MessageWriter end = Pack(MSG_CS_TECHCARD_ACTIVE_PLAY_ANIMATION_END);
    end.WriteBits(1, 1);
    Send(At(0).Client(), end);
    ASSERT_EQ(Card().m_nCharges, 0);
    EXPECT_EQ(countShown(), 1u) << "so has this one";
}

TEST_F(BlastCards, APantherHitsOnceWhicheverWayItIsTold) {
    SetSoldierTables();
    BeginWith(kCardPanther);
    MatchClient& anna = At(0);
    const AIServerObject_Wave* const enemy = AddSoldier(1, 1100);
    ASSERT_TRUE(enemy);
    // Three charges are enough for both rounds below, so the second isn't refused for want of one.
    Card().SetCharges(3);
    Use();
    // The first round tells of the strike by the end of the animation alone, the second by the
    // warhead and then the animation. Two messages about one strike must not allow two hits.
    for (const bool isFired : {false, true}) {
        if (isFired) FireWarhead();
        MessageWriter end = Pack(MSG_CS_TECHCARD_ACTIVE_PLAY_ANIMATION_END);
        end.WriteBits(1, 1);
        Send(anna.Client(), end);
        // The same blast is reported twice. The first report uses up the strike that was
        // announced, so the second must leave the soldier's health alone.
        for (const bool hits : {true, false}) {
            const int health = enemy->m_nHealth;
            GAMEPROTO_CS_DAMAGE_AI blast{.m_nAttacker = anna.Slot(),
                                         .m_nDamageType = kDamageTechCard,
                                         .m_nWeaponId = kCardWeaponPanther,
                                         .m_vSourcePos = {0, 90, 1000}};
            blast.m_Targets.push_back({enemy->m_hObject, 20});
            anna.Say(MSG_CS_DAMAGE_AI, blast);
            EXPECT_EQ(enemy->m_nHealth < health, hits) << isFired;
        }
    }
}

TEST_F(BlastCards, TheDeadFireNothing) {
    BeginWith(kCardDemolition);
    Use();
    // She dies with the card weapon already in her hands, so what stops the throw is her death and
    // not a missing weapon.
    Kill(At(8), At(0));
    FireWarhead();
    EXPECT_EQ(At(8).CountHeard(MSG_SC_TECHCARD_ACTIVE_DEMOLITION_CREATE), 0u);
}

TEST_F(BlastCards, NobodyFiresWhatHeOnlyShows) {
    Begin({.gameType = kGameTypeWave});
    ASSERT_TRUE(ReplaceTechCard(&At(0).Character(), kCardDemolition));
    Run(0.1f);
    // This request puts the card weapon in his hands without playing the card. Holding the weapon
    // is therefore not enough to fire it.
    At(0).Say(MSG_CS_WEAR_SACK_REQ, GAMEPROTO_CS_WEAR_SACK_REQ{});
    ASSERT_TRUE(HoldsCardWeapon(&At(0).Character()));
    FireWarhead();
    EXPECT_EQ(At(8).CountHeard(MSG_SC_TECHCARD_ACTIVE_DEMOLITION_CREATE), 0u);

    // Throws the card's grenade after merely showing it, and tells whether the card was spent by
    // that. The weapon leaves his hands in either case, so only the cool down shows the
    // difference.
    const auto isUsedByThrow = [this](TechCardType type) {
        ReplaceTechCard(&At(0).Character(), type);
        const std::uint16_t grenade = Card().m_wCardWeapon;
        At(0).Say(MSG_CS_WEAR_SACK_REQ, GAMEPROTO_CS_WEAR_SACK_REQ{});
        EXPECT_TRUE(HoldsCardWeapon(&At(0).Character())) << type;
        At(0).Say(MSG_CS_THROWGRENADE, GAMEPROTO_CS_THROWGRENADE{.m_vVelocity = {0, 0, 100}, .m_nWeaponId = grenade});
        EXPECT_FALSE(HoldsCardWeapon(&At(0).Character())) << type;
        return Card().IsCoolingDown();
    };
    for (const TechCardType type : {kCardFuzzy, kCardMedic})
        EXPECT_FALSE(isUsedByThrow(type)) << type << ": it would still do so at the fifth level";
    // The same messages are sent again at level 20, where the throw does use the card. The level
    // alone makes the difference.
    FindPlayerReplicationInfo(At(0).Object())->m_Level = 20;
    for (const TechCardType type : {kCardFuzzy, kCardMedic}) EXPECT_TRUE(isUsedByThrow(type)) << type;
}

TEST_F(BlastCards, TheDeadLeaveAGrenade) {
    BeginWith(kCardDemolition);
    DieAndExplode();
    const auto grenades = At(1).Heard<GAMEPROTO_SC_THROWGRENADE>(MSG_SC_THROWGRENADE);
    // Exactly one grenade is announced to a friend, though DieAndExplode reports its blast three
    // times.
    ASSERT_EQ(grenades.size(), 1u);
    EXPECT_EQ(grenades[0].m_nWeaponId, kCardWeaponDeathGrenade);
}

TEST_F(BlastCards, AJokerExplodesToo) {
    BeginWith(kCardJoker);
    // She dies 2000 units up while the blast is reported beside Ben, so the server has to allow
    // for the fall.
    DieAndExplode(2000);  // his grenade falls down
}

TEST_F(BlastCards, ABlasterGetsStronger) {
    BeginWith(kCardBlaster, kGameTypeSuperSoldierTD);
    MatchClient &anna = At(0), &ben = At(8);
    const float damage = Card().GetShotDamage();
    ASSERT_EQ(damage, 240);
    // Sent straight to Ben on the server, with 1 point each so that he survives all nine. Six that
    // count raise the damage by 30 percent, from 240 to 312, and the last three add nothing.
    for (int hit = 0; hit < 9; ++hit)
        DamageStruct{.m_fDamageAmount = 1, .m_tWeaponType = kCardWeaponBlaster, .m_eDamageType = kDamageExplosion}.Send(
            anna.Object(), ben.Object());
    EXPECT_FLOAT_EQ(Card().GetShotDamage(), damage * 1.3f) << "six of them count";
    Use();
    // The client asks for the figures before it fires. The answer holds the card type, the damage
    // with its bonus and one more number, in this order.
    MessageWriter request = Pack(MSG_CS_REQ_FIRE_TECHCARDWARHEAD);
    request.WriteBits(kCardBlaster, 16);
    Send(anna.Client(), request);
    auto answers = Heard(anna.Client(), MSG_SC_ACK_FIRE_TECHCARDWARHEAD);
    ASSERT_EQ(answers.size(), 1u);
    EXPECT_EQ(answers[0].ReadBits(16), kCardBlaster);
    EXPECT_FLOAT_EQ(answers[0].ReadFloat(), damage * 1.3f);
    EXPECT_EQ(answers[0].ReadFloat(), 600);
    FireWarhead();
    EXPECT_EQ(ben.CountHeard(MSG_SC_FIRE_TECHCARDWARHEAD), 1u);
    EXPECT_FALSE(HoldsCardWeapon(&anna.Character()));
    EXPECT_TRUE(Card().IsCoolingDown());
    // The bonus lasts for one life: after a respawn the damage is 240 again.
    Card().OnOwnerRespawn();
    EXPECT_EQ(Card().GetShotDamage(), damage);
}

/// Also the car of the one-way maps, whose model looks sideways, and while a tower still turns towards him.
TEST_F(BlastCards, AShieldStopsTheFirstShotOfEachTower) {
    // Both groups get the same values, so the two towers below differ in their model and place
    // only. The range of 600 decides where Anna can be shot at.
    engine.SetTable(kWaveTowerTable, host::ParseHostTable("map:i group:i attack_range:f damage:f ai_damage:f "
                                                          "attack_interval:f health:f recovery:f\n"
                                                          "15 0 600 30 10 5000 1000 5\n15 1 600 30 10 5000 1000 5",
                                                          "test"));
    BeginWith(kCardShield, kGameTypeWave, 20, R"(
WaveTowerFactory
    Name      Tower
    Team      1
    Pos       -1500 40 0
WaveTowerFactory
    Name      Car
    Team      1
    Pos       1500 40 0
    TurreType Hummer
    MapKind   OneWay
)");
    MatchClient& anna = At(0);
    for (const float x : {-1500.0f, 1500.0f}) {
        for (const float side : {-0.2f, 0.2f}) {
            // From the origin each tower is 1500 units away, well beyond its range of 600, so none
            // fires while the card is made ready for the next of the four rounds.
            anna.StandAt({0, 0, 0});
            Run(2);
            Card().ResetCoolDown();
            Use();
            LTRotation rotation;  // towards larger z, where the tower is
            RotateAroundAxis(rotation, {0, 1, 0}, side);
            // Now the tower is 500 units ahead and 40 up, about 502 in all, and so within its
            // range. She is turned a little to one side, which the shield must still cover.
            anna.StandAt({x, 0, -500});
            const int health = Health(anna);
            ForgetMessages();
            // Waits up to 100 * 0.05 = 5 s and stops at the first shot, so that no later one is
            // judged. Her rotation is set again at each step to keep the shield towards the tower.
            for (int i = 0; i < 100 && anna.CountHeard(MSG_SC_WAVE_TOWER_FIRE) == 0; ++i) {
                anna.Character().m_rRotation = rotation;
                Run(0.05f);
            }
            EXPECT_EQ(anna.CountHeard(MSG_SC_DAMAGEFAILBYSHIELD), 1u) << x << " " << side;
            EXPECT_EQ(Health(anna), health);
        }
    }
}

TEST_F(BlastCards, AShieldStopsBlastsThenExplodes) {
    BeginWith(kCardShield);
    MatchClient &anna = At(0), &ada = At(1), &ben = At(8);
    ben.StandAt({180, 0, 0});
    const int friendly = Health(ada), enemy = Health(ben);
    CPlayerObj& player = anna.Character();
    const LTVector ahead = 100 * GetRotationForward(player.m_rRotation);
    // Holding the card isn't enough: the shield stops blasts only once it is in use, and then
    // those from ahead but not from behind.
    EXPECT_FALSE(Card().AbsorbsBlast(player.GetPosition() + ahead, &player));
    Use();
    EXPECT_TRUE(Card().AbsorbsBlast(player.GetPosition() + ahead, &player));
    EXPECT_FALSE(Card().AbsorbsBlast(player.GetPosition() - ahead, &player));

    // The end of the animation sets the shield down: it leaves her hands, the others are told of
    // it, and soldiers no longer see her.
    MessageWriter end = Pack(MSG_CS_TECHCARD_ACTIVE_PLAY_ANIMATION_END);
    end.WriteBits(1, 1);
    Send(anna.Client(), end);
    EXPECT_EQ(ben.CountHeard(MSG_SC_TECHCARD_SHIELD_CREATE), 1u);
    EXPECT_TRUE(Card().IsHiddenFromAI());
    EXPECT_FALSE(HoldsCardWeapon(&player));
    // The shield bursts about 5 s after it was set down: nothing has happened after 4.8 s, and by
    // 5.2 s it is over.
    Run(4.8f);
    EXPECT_EQ(Health(ben), enemy);
    Run(0.4f);
    EXPECT_EQ(ben.CountHeard(MSG_SC_TECHCARD_SHIELD_BOOM), 1u);
    EXPECT_LT(Health(ben), enemy);
    EXPECT_EQ(Health(ada), friendly);
    EXPECT_TRUE(Card().IsHiddenFromAI());
    // She is still hidden after the blast. Her own shot ends that, and the others are told once.
    anna.Shoot(ben, 1);
    EXPECT_FALSE(Card().IsHiddenFromAI());
    EXPECT_EQ(ben.CountHeard(MSG_SC_TECHCARD_SHIELD_HIDE_CANCEL), 1u);
}

TEST_F(BlastCards, AFuzzyGrenadeHasSomeBlasts) {
    BeginWith(kCardFuzzy, kGameTypeWave, 5);
    MatchClient &anna = At(0), &ben = At(8), &bob = At(9);
    const int unhurt = Health(anna), enemy = Health(ben), other = Health(bob);
    At(1).Shoot(anna, 30);  // a friend's bullet doesn't count
    ben.Shoot(anna, 30);
    EXPECT_EQ(Health(anna), unhurt);
    Run(0.5f);
    ben.Shoot(anna, 30);
    EXPECT_LT(Health(anna), unhurt);

    const LTVector point = ben.Character().GetPosition() + LTVector{-240, 0, 0};
    ReportBoom(0, point);
    EXPECT_EQ(Health(ben), enemy) << "without a grenade";
    Use();
    anna.Say(MSG_CS_THROWGRENADE,
             GAMEPROTO_CS_THROWGRENADE{.m_vVelocity = {0, 0, 100}, .m_nWeaponId = kCardWeaponFuzzy});
    EXPECT_TRUE(Card().IsCoolingDown());
    // Only the first call may attach the grenade; the next two are refused.
    for (int i = 0; i < 3; ++i) EXPECT_EQ(Card().CreateAttachObject(point, {}), i == 0);
    for (int i = 0; i < 9; ++i) ReportBoom(0, point);
    // At the edge of the blast half the damage is left: 25 * (1 - 240 / 600) = 15 points. Of the
    // nine reports three count, which makes 45.
    EXPECT_EQ(Health(ben), enemy - 3 * 15) << "three times 25 points within 3 m, 2.4 m away";
    Run(2);  // he runs, to whom it sticks
    for (int i = 0; i < 3; ++i) ReportBoom(1, bob.Character().GetPosition() + LTVector{400, 0, 0});
    // Reckoned in the same way, 80 * (1 - 400 / 1000) = 48. The last blast counts once, however
    // often it is reported.
    EXPECT_EQ(Health(bob), other - 48) << "80 points within 5 m, 4 m away";
}

TEST_F(BlastCards, SoldiersAreHurtLikePlayers) {
    SetSoldierTables();
    BeginWith(kCardFuzzy, kGameTypeWave, 5);
    const AIServerObject_Wave *const friendly = AddSoldier(0, 1000), *const enemy = AddSoldier(1, 1100);
    ASSERT_TRUE(friendly && enemy);
    Use();
    At(0).Say(MSG_CS_THROWGRENADE,
              GAMEPROTO_CS_THROWGRENADE{.m_vVelocity = {0, 0, 100}, .m_nWeaponId = kCardWeaponFuzzy});
    const int before = friendly->m_nHealth, enemyBefore = enemy->m_nHealth;
    // A soldier with no health left could lose none, and the comparison at the end would say
    // nothing about the blast.
    ASSERT_GT(enemyBefore, 0);
    // Halfway between the two soldiers, 50 units from each along z, so that only their teams can
    // make the difference.
    ReportBoom(1, {0, 90, 1050});
    EXPECT_EQ(friendly->m_nHealth, before);
    EXPECT_LT(enemy->m_nHealth, enemyBefore);
}

/// It flies on while its owner takes another card, or has his own back.
TEST_F(BlastCards, StrictServersBelieveAWarheadWhoseCardIsGone) {
    constexpr int kDamage = 150;
    SetSoldierTables();
    BeginWith(kCardBlaster);
    CDamageHackOption& option = GetCheckOption<CDamageHackOption>();
    // GetCheckOption gives a reference to a shared object, so these settings outlive the match
    // unless they are put back, as the last line does.
    option.m_bActive = option.m_bKickUser = true;
    option.m_HostCheckMatchType = {kGameTypeWave};
    option.m_fMaxDist = 500;
    MatchClient& anna = At(0);
    // The check is switched on after the match has begun, so her record for it is set up here by
    // hand.
    HackDamageHack::InitPlayer(&anna.Character());
    const AIServerObject_Wave* const enemy = AddSoldier(1, 1100);
    ASSERT_TRUE(enemy);
    // Returns the health the soldier lost, so 0 means that the report was refused.
    const auto report = [&](std::uint16_t damage) {
        const int health = enemy->m_nHealth;
        GAMEPROTO_CS_DAMAGE_AI blast{.m_nAttacker = anna.Slot(),
                                     .m_nDamageType = kDamageTechCard,
                                     .m_nWeaponId = kCardWeaponBlaster,
                                     .m_vSourcePos = {0, 90, 1000}};
        blast.m_Targets.push_back({enemy->m_hObject, damage});
        anna.Say(MSG_CS_DAMAGE_AI, blast);
        return health - enemy->m_nHealth;
    };
    Use();
    FireWarhead();
    // The warhead is in the air when its card goes. The report of 150 points must still be
    // believed, while 1500 is more than the fired warhead can do.
    ChangeCard(kCardMedic);
    EXPECT_GT(report(kDamage), 0);
    EXPECT_FALSE(anna.Character().m_bHackReported);
    EXPECT_EQ(report(10 * kDamage), 0);
    EXPECT_TRUE(anna.Character().m_bHackReported) << "no warhead does that";
    option = {};
}

TEST_F(BlastCards, StrictServersForgiveHitsOnSoldiersWhoAreGone) {
    SetSoldierTables();
    // Set before the match begins, so that it starts with the strict settings from this folder.
    engine.SetDataFolders({"sample/strict", PackedTables(), "sample"});
    Begin({.gameType = kGameTypeWave});
    Run(4);
    MatchClient& anna = At(0);
    const LTVector place = anna.Feet() + LTVector{0, 90, 500};
    const AIServerObject_Wave* const enemy = AddSoldier(1, 0);
    ASSERT_TRUE(enemy);
    const std::uint16_t grenade = anna.WeaponIn(kTargetSlotThrowable1);
    anna.TakeWeapon(kTargetSlotThrowable1);
    anna.Say(MSG_CS_THROWGRENADE, GAMEPROTO_CS_THROWGRENADE{.m_vPosition = anna.Eyes(), .m_nWeaponId = grenade});
    Run(1);
    // The soldier is now 2000 units from the blast, while the report still puts it where he was.
    // He must not be hurt, but an honest client that is a little behind must not be blamed either.
    g_pServer->SetPosition(enemy->m_hObject, place + LTVector{0, 0, 2000});  // her client doesn't know it yet
    GAMEPROTO_CS_DAMAGE_AI blast{
        .m_nAttacker = anna.Slot(), .m_nDamageType = kDamageExplosion, .m_nWeaponId = grenade, .m_vSourcePos = place};
    blast.m_Targets.push_back({enemy->m_hObject, 20});
    const int health = enemy->m_nHealth;
    anna.Say(MSG_CS_DAMAGE_AI, blast);
    EXPECT_EQ(enemy->m_nHealth, health);
    EXPECT_FALSE(anna.Character().m_bHackReported);
    for (ICheckHack* const option : GetCheckOptions()) option->m_bActive = false;  // the tests after this one
}

TEST_F(BlastCards, AMarksmanIsAsAccurateAsHisCard) {
    BeginWith(kCardMarksman);
    MatchClient &anna = At(0), &ben = At(8);
    // Sends the accuracy the client claims for its next shot. The server compares it with what the
    // card allows.
    const auto report = [&](float accuracy) {
        MessageWriter value = Pack(MSG_CS_WAVE_MARKSMAN_FIRE_SECURITY_CHECK);
        value.WriteFloat(accuracy);
        Send(anna.Client(), value);
    };
    // Sent directly, because Use would also demand a card weapon in her hands.
    Send(anna.Client(), Pack(MSG_CS_TECHCARD_ACTIVE_PLAY));
    int health = Health(ben);
    report(0.5f);
    anna.Shoot(ben, 10);
    EXPECT_LT(Health(ben), health);
    health = Health(ben);
    Run(0.5f);
    // A claim of 2 is refused: the shot does nothing and the card's effect is ended, which Ben
    // hears once.
    report(2);
    anna.Shoot(ben, 10);
    EXPECT_EQ(Health(ben), health);
    EXPECT_EQ(ben.CountHeard(MSG_SC_TECHCARD_ACTIVE_CONTINUOUS_OFF), 1u);

    // The script function is replaced first and then read again, as the new value reaches the card
    // only through ReadCardScriptData. Even with an accuracy below zero, a shot without a claim
    // must count.
    RunScriptString("function ActiveData_Marksman(grade, factor) { ::Accuracy_Marksman <- -0.5; }");
    Card().ReadCardScriptData();
    Run(60);
    Send(anna.Client(), Pack(MSG_CS_TECHCARD_ACTIVE_PLAY));
    anna.Shoot(ben, 10);
    EXPECT_LT(Health(ben), health) << "nothing was reported";
}

TEST_F(BlastCards, AJuggernautBearsMore) {
    BeginWith(kCardJuggernaut);
    MatchClient &anna = At(0), &ben = At(8);
    const int health = Health(anna);
    EXPECT_GT(health, Health(At(1)));
    ben.Shoot(anna, 20);
    const int loss = health - Health(anna);
    Use();
    Run(0.5f);
    ben.Shoot(anna, 20);
    // The second shot costs half of the first. If that one took 20 points, both together take 20 +
    // 10 = 30.
    EXPECT_EQ(health - Health(anna), loss + loss / 2);
}

}  // namespace
