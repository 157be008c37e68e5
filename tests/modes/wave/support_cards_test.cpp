// Cards that heal, slow down, mark, and strengthen friends. Players use them as their clients would.
#include "data/host_tables.h"
#include "equipment/weapon.h"
#include "host/host_tables.h"
#include "modes/wave/buffs/buff_manager.h"
#include "modes/wave/cards/card_weapon.h"
#include "modes/wave/cards/card_weapon_ids.h"
#include "modes/wave/cards/commander_flag.h"
#include "modes/wave/wave_rule.h"
#include "protocol/fire.h"
#include "protocol/presence.h"
#include "protocol/throwing.h"
#include "protocol/wave.h"
#include "protocol/weapon.h"
#include "rules/round_mgr.h"
#include "tests/modes/wave/cards_fixture.h"
#include "tests/support/gun_field.h"

namespace {

struct SupportCards : CardsFixture {
    // The area reaches 500 around the middle, where the tests ask for a rope.
    static constexpr std::string_view kRope = "CRappelArea\n    Dims  500 500 500\n";

    /// Whoever sits at it has weapon 7 in hand.
    void BeginWithGun(TechCardType type) {
        // The table has to be there before the match begins, as the mounted guns take their weapon
        // from it.
        engine.SetTable(kMountedWeaponTable, host::ParseHostTable("id:i weapon:i angle_1..2:f\n1 7 1 1\n", "mounts"));
        BeginWith(type, kGameTypeWave, 20, GunField::kObjects);
    }
    static bool Has(const MatchClient& player, int kind) {
        return CBuffManager::GetInstance().HasBuff(player.Object(), kind);
    }
    /// Anna does, with what the card has given her.
    void Shoot(const MatchClient& target, int damage) {
        // The weapon is whatever she holds at this moment, so after a card was used it is the
        // card's. The hit is named outright, so the direction needn't point at the target.
        GAMEPROTO_CS_CLIENTFIRE fire{.m_nBulletCount = 1,
                                     .m_nWeaponId = At(0).Character().m_pWeapon->m_nWeaponId,
                                     .m_vPosition = At(0).Eyes(),
                                     .m_vDirection = {1, 0, 0}};
        fire.m_Bullets[0].m_nHitCount = 1;
        fire.m_Bullets[0].m_Hits[0] = {.m_vPoint = target.Middle(),
                                       .m_vDirection = fire.m_vDirection,
                                       .m_hObject = target.Object(),
                                       .m_nDamage = static_cast<std::uint16_t>(damage),
                                       .m_nHitNode = 4};
        At(0).Say(MSG_CS_CLIENTFIRE, fire);
    }
    // The client asks first, naming the card and a wait, and fires with a second message. The type
    // is read from the card she has now, so a stolen launcher works too.
    void FireWarhead() {
        MessageWriter request = Pack(MSG_CS_REQ_FIRE_TECHCARDWARHEAD);
        request.WriteBits(Card().GetCardType(), 16);
        request.WriteFloat(0.5f);
        Send(At(0).Client(), request);
        Send(At(0).Client(), Pack(MSG_CS_FIRE_TECHCARDWARHEAD, GAMEPROTO_SC_TECHCARDWARHEAD_FIRE{}));
    }
    void MakeLastStand(MatchClient& victim, MatchClient& killer) {
        // This buff turns a fatal hit into a last stand. The loop shoots until that happens, with
        // a pause between shots, and gives up after 20. A failed ASSERT leaves only this helper,
        // not the test that called it.
        CFlagImmortal(victim.Object(), 4).Apply({1000001}, victim.Character());
        for (int shots = 0; shots < 20 && !victim.Character().m_bImmortal; ++shots) {
            ASSERT_TRUE(victim.IsAlive());
            killer.Shoot(victim, 90);
            Run(0.3f);
        }
        ASSERT_TRUE(victim.Character().m_bImmortal);
    }
    // The shot and the Joker's hit are separate messages. This one only claims that the pistol's
    // shot met somebody.
    void ReportJokerHit(const MatchClient& target) {
        MessageWriter hit = Pack(MSG_CS_JOKERSKILL_SHOT);
        hit.WriteObject(target.Object());
        At(0).Say(hit);
    }
    void ThrowAmpoule() {
        At(0).Say(MSG_CS_THROWGRENADE,
                  GAMEPROTO_CS_THROWGRENADE{.m_vVelocity = {0, 0, 100}, .m_nWeaponId = kCardWeaponAmpoule});
    }
    // This goes to the card directly and not through a client message. The fields have to stand in
    // the order that OnAmpuleBroken reads them: 8 bits, the place and a direction.
    void BreakAmpoule() {
        MessageWriter place;
        place.WriteBits(0, 8);
        place.WriteDirection({200, 50, 0});
        place.WriteDirection({0, -1, 0});
        Card().OnAmpuleBroken(&At(0).Character(), place);
    }
};

TEST_F(SupportCards, AnAmpouleHealsFriendsAndPoisonsEnemiesOnce) {
    BeginWith(kCardMedic);
    MatchClient &ada = At(1), &ben = At(8);
    ben.Shoot(ada, 80);
    const int hurt = Health(ada), enemy = Health(ben);
    // A client may claim a broken ampoule before any was thrown. It has to do nothing, so the
    // health is compared before the card is used.
    BreakAmpoule();
    Run(0.5f);
    EXPECT_EQ(Health(ada), hurt) << "nobody has thrown one";

    Card().TryActivate();
    ASSERT_TRUE(HoldsCardWeapon(&At(0).Character()));
    ThrowAmpoule();
    EXPECT_FALSE(HoldsCardWeapon(&At(0).Character()));
    EXPECT_TRUE(Card().IsCoolingDown());
    // One throw allows one report, and the other two are ignored. Otherwise Ada would hear of more
    // than two healings.
    for (int report = 0; report < 3; ++report) BreakAmpoule();
    Run(4.5f);
    EXPECT_GT(Health(ada), hurt);
    EXPECT_EQ(ada.CountHeard(MSG_SC_TECHCARD_MEDIC_RECOVERY_HP), 2u) << "both friends, once each";
    EXPECT_LT(Health(ben), enemy);
    EXPECT_TRUE(Has(At(9), kBuffDamageOverTime));
    EXPECT_FALSE(Has(ada, kBuffDamageOverTime));
}

/// There he can't take anything else in hand.
TEST_F(SupportCards, WhoThrowsAnAmpouleAtAMountedGunGoesOnShooting) {
    BeginWithGun(kCardMedic);
    const CPlayerObj& anna = At(0).Character();
    // Use answers with the slot of whoever sits at the gun now, here Anna's 0.
    ASSERT_EQ(GunField{engine}.Use(At(0)), 0);
    Card().TryActivate();
    ASSERT_TRUE(HoldsCardWeapon(&anna));
    ThrowAmpoule();
    ASSERT_TRUE(anna.m_pWeapon);
    // After the throw the hand would usually get her own gun back, but here it has to be the
    // mounted one.
    EXPECT_EQ(anna.m_pWeapon->m_nWeaponId, 7);
}

TEST_F(SupportCards, AShockGunHasSomeShots) {
    BeginWith(kCardShock);
    MatchClient &anna = At(0), &ben = At(8);
    // This is kept so that the end can check that the same gun comes back, and not just any.
    const std::uint16_t rifle = anna.Character().m_pWeapon->m_nWeaponId;
    Card().TryActivate();
    ASSERT_TRUE(HoldsCardWeapon(&anna.Character()));
    EXPECT_GT(Card().GetMoveSpeedRate(), 0);
    const int shots = anna.Character().m_pWeapon->m_nClip;
    ASSERT_EQ(shots, 6);
    // The claim is 1, but at least 40 of his 100 are gone, as the card sets the damage.
    Shoot(ben, 1);
    EXPECT_LE(Health(ben), 60) << "the card says how much, not the client";
    EXPECT_TRUE(Has(ben, kBuffShock));
    // One shot is spent, so five follow. The check stands before each of them: the gun has to last
    // up to the sixth. The pause keeps to its rate of fire.
    for (int shot = 1; shot < shots; ++shot) {
        EXPECT_TRUE(HoldsCardWeapon(&anna.Character())) << shot;
        Run(0.6f);
        Shoot(At(9), 1);
    }
    Run(0.1f);
    // The gun goes with the last shot and not with a clock, and the slower walk ends with it.
    EXPECT_EQ(anna.Character().m_pWeapon->m_nWeaponId, rifle);
    EXPECT_TRUE(Card().IsCoolingDown());
    EXPECT_EQ(Card().GetMoveSpeedRate(), 0);
}

TEST_F(SupportCards, AShockGunIsTakenFromWhoDoesNotShoot) {
    BeginWith(kCardGoldShock);
    MatchClient& anna = At(0);
    Card().TryActivate();
    Shoot(At(8), 1);
    // After 4.8 seconds there is still no warning, after 5.3 there is one, and after 10.5 the gun
    // is gone. The single shot at the start doesn't save it.
    Run(4.8f);
    EXPECT_EQ(anna.CountHeard(MSG_SC_TECHCARD_ACTIVE_CONTINUOUS_ON), 0u);
    Run(0.5f);
    EXPECT_EQ(anna.CountHeard(MSG_SC_TECHCARD_ACTIVE_CONTINUOUS_ON), 1u);
    EXPECT_TRUE(HoldsCardWeapon(&anna.Character()));
    Run(5.2f);
    EXPECT_FALSE(HoldsCardWeapon(&anna.Character()));
}

TEST_F(SupportCards, AHunterMarksWithOneShot) {
    BeginWith(kCardHunter);
    MatchClient &anna = At(0), &ben = At(8);
    Card().TryActivate();
    // Taking the gun up and down without firing mustn't use up the shot.
    Card().OnMountWeapon();
    Card().OnDismount();
    Shoot(ben, 10);
    // The claim of 10 counts as 30, which leaves 70 of 100.
    EXPECT_EQ(Health(ben), 70) << "three times the damage";
    EXPECT_TRUE(Has(ben, kBuffTarget));
    EXPECT_TRUE(Card().IsCoolingDown());
    Card().OnDismount();
    // Even with a fresh round in the clip, the second shot doesn't mark. What counts is the card's
    // own use and not the ammunition.
    anna.Character().m_pWeapon->SetClipAmmo(1);
    Shoot(At(9), 10);
    EXPECT_FALSE(Has(At(9), kBuffTarget)) << "he had one";
    // The gun stays in hand after the shot until its animation has ended.
    Card().OnActiveAnimationEnd(true);
    EXPECT_FALSE(HoldsCardWeapon(&anna.Character()));
}

TEST_F(SupportCards, AHuntersShotEndsWithHisLife) {
    BeginWith(kCardHunter);
    MatchClient &anna = At(0), &ben = At(8);
    Card().TryActivate();
    ASSERT_TRUE(HoldsCardWeapon(&anna.Character()));
    // The first one kills the second. She dies with the shot unused, and it mustn't wait for her
    // next life.
    Kill(ben, anna);
    Run(60);
    ASSERT_TRUE(anna.Character().IsAlive());
    anna.StandAt({100, 0, 0});
    // After coming back she and the others need some seconds until a hit counts again.
    Run(4);
    const int health = Health(ben);
    Shoot(ben, 10);
    EXPECT_LT(Health(ben), health);
    EXPECT_FALSE(Card().IsCoolingDown()) << "it was her rifle";
}

TEST_F(SupportCards, APantherFiresWhatHeHas) {
    BeginWith(kCardPanther);
    CPlayerObj& anna = At(0).Character();
    ASSERT_EQ(Card().GetMaxCharges(), 3);
    // Nothing was active, so this has to leave her weapon alone.
    StopTechCardActive(anna.m_hObject);
    EXPECT_EQ(anna.m_nCurrentWeaponSlot, kTargetSlotPrimary) << "there was nothing to take away";
    // This is long enough to fill all charges, and the number stops at three.
    Run(60);
    EXPECT_EQ(Card().m_nCharges, 3);
    Card().TryActivate();
    ASSERT_TRUE(HoldsCardWeapon(&anna));
    for (int left = 2; left >= 0; --left) {
        FireWarhead();
        EXPECT_EQ(Card().m_nCharges, left);
        // The launcher stays in hand as long as a charge is left and goes with the last one.
        EXPECT_EQ(HoldsCardWeapon(&anna), left > 0);
    }
    EXPECT_EQ(At(8).CountHeard(MSG_SC_FIRE_TECHCARDWARHEAD), 3u);
    // Asking with no charge left mustn't fire, and mustn't bring the count below zero.
    FireWarhead();
    Card().OnActiveAnimationEnd(true);
    EXPECT_EQ(Card().m_nCharges, 0);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_FIRE_TECHCARDWARHEAD), 3u) << "none is left";
    Card().TryActivate();
    EXPECT_FALSE(HoldsCardWeapon(&anna));
    ForgetMessages();
    Run(20);
    const std::vector<MessageReader> begins = Heard(At(0).Client(), MSG_SC_TECHCARD_ACTIVE_BEGIN);
    ASSERT_EQ(begins.size(), 1u);
    // The message starts with the charges in 16 bits. Twenty seconds have brought back one, and it
    // is told once.
    EXPECT_EQ(MessageReader(begins[0]).ReadBits(16), 1u);
}

TEST_F(SupportCards, APantherIsToldTheUsualCoolDown) {
    // On level 5 one shot empties the card.
    BeginWith(kCardPanther, kGameTypeWave, 5);
    Card().TryActivate();
    FireWarhead();
    MessageReader begin = Heard(At(0).Client(), MSG_SC_TECHCARD_ACTIVE_BEGIN).back();
    EXPECT_EQ(begin.ReadBits(16), 0u);
    EXPECT_NE(Card().m_fCoolTime, Card().m_fBaseCoolTime);
    // The client is told what is left of the base time, although the card itself waits for a
    // different one. Both values are checked, since equal times would hide a mix-up.
    EXPECT_FLOAT_EQ(begin.ReadFloat(), Card().m_fBaseCoolTime - Card().m_fCoolElapsed);
}

/// She fires one of three warheads, and still holds the launcher when the Joker's own card comes back.
TEST_F(SupportCards, AStolenLauncherGoesWithItsCard) {
    BeginWith(kCardJoker);
    MatchClient &anna = At(0), &ben = At(8);
    // The victim's level is raised before he gets the card, because the number of warheads depends
    // on it.
    FindPlayerReplicationInfo(ben.Object())->m_Level = 20;
    ASSERT_TRUE(ReplaceTechCard(&ben.Character(), kCardPanther));
    ben.StandAt({100, 0, 500});
    const std::uint16_t rifle = anna.Character().m_pWeapon->m_nWeaponId;
    Send(anna.Client(), Pack(MSG_CS_TECHCARD_ACTIVE_PLAY));
    // The Joker has to hold his pistol for a moment before the shot. Then the shot itself and the
    // report of it follow, and only the report steals the card.
    Run(0.1f);
    anna.Shoot(ben, 1);
    ReportJokerHit(ben);
    ASSERT_EQ(Card().GetCardType(), kCardPanther);
    Send(anna.Client(), Pack(MSG_CS_TECHCARD_ACTIVE_PLAY));
    FireWarhead();
    ASSERT_TRUE(HoldsCardWeapon(&anna.Character()));
    // The theft ends by itself. The launcher is still loaded then, so nothing but the return of
    // the Joker's card takes it away.
    RunUntil([&] { return Card().GetCardType() == kCardJoker; });
    ASSERT_TRUE(anna.Character().m_pWeapon);
    EXPECT_EQ(anna.Character().m_pWeapon->m_nWeaponId, rifle);
}

/// Only the card's own weapon is taken from him.
TEST_F(SupportCards, WhoseCardIsStolenGoesOnWithWhatHeHasInHand) {
    BeginWith(kCardJoker);
    MatchClient &anna = At(0), &ben = At(8);
    const CPlayerObj& victim = ben.Character();
    FindPlayerReplicationInfo(ben.Object())->m_Level = 20;
    ben.StandAt({100, 0, 500});
    // All six cases run in one match, so each pass gives both players their cards again, ends the
    // waiting, and restores health and weapon. What one case leaves behind would spoil the next.
    for (const TechCardType card : {kCardShock, kCardPanther}) {
        for (const int slot : {kTargetSlotThrowableC4, kTargetSlotSecondary, kTargetSlotMelee}) {
            ASSERT_TRUE(ReplaceTechCard(&anna.Character(), kCardJoker));
            ASSERT_TRUE(ReplaceTechCard(&ben.Character(), card));
            for (const MatchClient* const player : {&anna, &ben}) FindTechCard(player->Object())->ResetCoolDown();
            ben.Character().m_nHealth = 100;
            ben.TakeWeapon(kTargetSlotPrimary);
            ben.Say(MSG_CS_TECHCARD_ACTIVE_PLAY);
            Run(0.1f);
            ASSERT_TRUE(HoldsCardWeapon(&victim));
            // He changes after taking the card's weapon, so the card is active while something
            // else may be in his hand.
            ben.TakeWeapon(slot);
            anna.Say(MSG_CS_TECHCARD_ACTIVE_PLAY);
            Run(0.1f);
            anna.Shoot(ben, 1);
            ReportJokerHit(ben);
            ASSERT_EQ(Card().GetCardType(), card);
            // A card's weapon sits in the C4 slot. Only who holds that one falls back to his
            // primary; the others keep what they chose.
            EXPECT_EQ(victim.m_nCurrentWeaponSlot, slot == kTargetSlotThrowableC4 ? +kTargetSlotPrimary : slot) << card;
        }
    }
}

/// He hasn't heard that it is ready, and mustn't hear it any more.
TEST_F(SupportCards, WhoseCardIsStolenAsItGetsReadyWaitsForIt) {
    BeginWith(kCardJoker);
    MatchClient &anna = At(0), &ben = At(8);
    FindPlayerReplicationInfo(ben.Object())->m_Level = 20;
    ASSERT_TRUE(ReplaceTechCard(&ben.Character(), kCardMarksman));
    // The reference stays with the card that Ben loses, so its waiting can be followed through the
    // theft.
    const TechCard& stolen = *FindTechCard(ben.Object());
    anna.StandAt({0, 0, -500});
    ben.Say(MSG_CS_TECHCARD_ACTIVE_PLAY);
    ASSERT_TRUE(stolen.IsCoolingDown());
    // This stops a second early, to leave time for the Joker to take his pistol.
    Run(stolen.m_fCoolTime - 1);
    anna.Say(MSG_CS_TECHCARD_ACTIVE_PLAY);
    // It goes on one frame at a time, so the theft falls right after the frame in which the card
    // became ready. A longer step would let the message go out first. Two seconds are the limit.
    for (int frame = 0; frame < 120 && stolen.IsCoolingDown(); ++frame) Run(1.0f / 60);
    ASSERT_FALSE(stolen.IsCoolingDown());
    ForgetMessages();
    anna.Shoot(ben, 1);
    ReportJokerHit(ben);
    ASSERT_TRUE(stolen.IsCoolingDown());
    Run(0.1f);
    // The theft starts the waiting again, so a message that was about to go out has to be dropped.
    EXPECT_EQ(ben.CountHeard(MSG_SC_TECHCARD_ACTIVE_BEGIN), 0u);
}

/// There nobody chooses what he has in hand.
TEST_F(SupportCards, WhoseCardIsStolenAtAMountedGunGoesOnShooting) {
    BeginWithGun(kCardJoker);
    MatchClient &anna = At(0), &ben = At(8);
    const CPlayerObj& victim = ben.Character();
    FindPlayerReplicationInfo(ben.Object())->m_Level = 20;
    ASSERT_TRUE(ReplaceTechCard(&ben.Character(), kCardBlaster));
    anna.StandAt({0, 0, -500});
    // The pistol is thrown away first, so that there is something to pick up later at the gun.
    ben.Say(MSG_CS_REQ_DROPWEAPON, GAMEPROTO_CS_REQ_DROPWEAPON{.m_nSlot = kTargetSlotSecondary});
    ASSERT_EQ(GunField{engine}.Use(ben), 8);
    ben.Say(MSG_CS_TECHCARD_ACTIVE_PLAY);
    // Picking it up fills the slot but doesn't change the hand, where the card's weapon has to
    // stay.
    ben.Say(MSG_CS_PICKUPWEAPONREQ,
            GAMEPROTO_CS_PICKUPWEAPONREQ{.m_nWeaponHandle = GetDroppedWeapons().at(0)->m_nHandle,
                                         .m_vPosition = ben.Middle(),
                                         .m_vWeaponPosition = ben.Middle()});
    EXPECT_TRUE(ben.HasWeapon(kTargetSlotSecondary));
    EXPECT_TRUE(HoldsCardWeapon(&victim)) << "the pistol is for later";

    anna.Say(MSG_CS_TECHCARD_ACTIVE_PLAY);
    Run(0.1f);
    anna.Shoot(ben, 1);
    ReportJokerHit(ben);
    ASSERT_EQ(Card().GetCardType(), kCardBlaster);
    // With the card gone, he goes back to the mounted gun's weapon 7, not to the pistol or his
    // rifle.
    EXPECT_EQ(victim.m_pWeapon->m_nWeaponId, 7);
}

/// He had the flag in hand before he sat down.
TEST_F(SupportCards, WhoPlantsAFlagAtAMountedGunGoesOnShooting) {
    BeginWithGun(kCardCommander);
    MatchClient& anna = At(0);
    anna.TakeWeapon(kTargetSlotSecondary);
    // Her own weapon before the flag was the pistol, and the mounted gun comes in between. Neither
    // the pistol nor the rifle may be in her hand at the end.
    anna.Say(MSG_CS_TECHCARD_ACTIVE_PLAY);
    ASSERT_EQ(GunField{engine}.Use(anna), 0);
    // The first use gave her a flag, and sitting down changed the hand. This brings the flag back.
    anna.Say(MSG_CS_TECHCARD_ACTIVE_PLAY);
    ASSERT_TRUE(HoldsCardWeapon(&anna.Character()));
    // Firing the flag plants it, so the damage is 0.
    Shoot(At(8), 0);
    Run(0.1f);
    EXPECT_TRUE(Card().IsCoolingDown());
    ASSERT_TRUE(anna.Character().m_pWeapon);
    EXPECT_EQ(anna.Character().m_pWeapon->m_nWeaponId, 7);
}

TEST_F(SupportCards, WhoChangesHisCardOnARopeHasHisRifleAfterwards) {
    BeginWith(kCardBlaster, kGameTypeWave, 20, kRope);
    MatchClient& anna = At(0);
    anna.Say(MSG_CS_TECHCARD_ACTIVE_PLAY);
    ASSERT_TRUE(HoldsCardWeapon(&anna.Character()));
    anna.AskForRope(true);
    ASSERT_TRUE(anna.Character().m_bOnRappel);
    // On a rope the hand belongs to the rope, so the card's weapon can't simply be exchanged for
    // her rifle. It still has to leave its slot, and the client has to hear of it.
    ChangeCard(0, kCardMarksman);
    Run(0.1f);
    EXPECT_FALSE(anna.HasWeapon(kTargetSlotThrowableC4)) << "he is told";
    // This card works without a weapon, so it has to start without touching what the rope put into
    // her hand.
    anna.Say(MSG_CS_TECHCARD_ACTIVE_PLAY);
    ASSERT_TRUE(Card().m_bContinuous);
    EXPECT_EQ(anna.Character().m_nCurrentWeaponSlot, kTargetSlotMelee) << "the rope's";
    anna.AskForRope(false);
    // The weapon from before the rope was the old card's and is gone, so she gets her primary.
    EXPECT_EQ(anna.Character().m_nCurrentWeaponSlot, kTargetSlotPrimary);
}

TEST_F(SupportCards, WhoHasDroppedHisGunsHasHisKnifeAfterACard) {
    BeginWith(kCardJuggernaut);
    MatchClient& anna = At(0);
    // With both guns away, there is neither a primary nor a secondary to fall back to. The knife
    // is what is left when the card's weapon goes.
    for (const std::uint8_t gun : {kTargetSlotPrimary, kTargetSlotSecondary})
        anna.Say(MSG_CS_REQ_DROPWEAPON, GAMEPROTO_CS_REQ_DROPWEAPON{.m_nSlot = gun});
    anna.Say(MSG_CS_TECHCARD_ACTIVE_PLAY);
    ASSERT_TRUE(HoldsCardWeapon(&anna.Character()));
    ChangeCard(0, kCardMedic);
    ASSERT_TRUE(anna.Character().m_pWeapon);
    EXPECT_EQ(anna.Character().m_nCurrentWeaponSlot, kTargetSlotMelee);
}

TEST_F(SupportCards, ALastStandOutlastsItsRound) {
    BeginWith(kCardBlaster, kGameTypeSuperSoldierTM);
    MatchClient &anna = At(0), &ada = At(1), &ben = At(8);
    // With player 9 dead, Ben is the last of his team, and his death will end the round.
    Kill(anna, At(9));
    for (MatchClient* const player : {&ada, &ben}) player->TakeWeapon(kTargetSlotPrimary);
    Run(1.5f);
    MakeLastStand(anna, ben);
    Kill(ada, ben);
    ASSERT_FALSE(g_pRoundMgr->m_bRoundStarted);
    EXPECT_TRUE(anna.IsAlive());
    // A last stand isn't a death yet. Ben gets his kill only when it is over, even though he is
    // dead and the round has ended by then.
    EXPECT_EQ(FindPlayerReplicationInfo(ben.Object())->m_KillCount, 0);
    Run(4);
    EXPECT_FALSE(anna.IsAlive());
    EXPECT_EQ(FindPlayerReplicationInfo(ben.Object())->m_KillCount, 1);
    // The new round has to give her a full life and not one that still counts as a last stand.
    RunUntil([&] { return anna.IsAlive() && g_pRoundMgr->m_bRoundStarted; });
    EXPECT_FALSE(anna.Character().m_bImmortal);
}

/// His client hasn't heard of the fatal hit when he says it.
TEST_F(SupportCards, WhoFightsOnKeepsHisPistol) {
    BeginWith(kCardBlaster);
    MatchClient &anna = At(0), &ben = At(8);
    MakeLastStand(anna, ben);
    // The pistol is compared by address: the same weapon has to stay, not just one of the same
    // kind.
    const CWeapon* const pistol = anna.Character().m_pWeapon;
    // A card, a warhead, another bag and dropping the gun are all asked for, and none may change
    // her hand.
    Send(anna.Client(), Pack(MSG_CS_TECHCARD_ACTIVE_PLAY));
    EXPECT_EQ(anna.Character().m_pWeapon, pistol);
    FireWarhead();
    anna.Say(MSG_CS_WEAR_SACK_REQ, GAMEPROTO_CS_WEAR_SACK_REQ{.m_nBag = 0});
    anna.Say(MSG_CS_REQ_DROPWEAPON, GAMEPROTO_CS_REQ_DROPWEAPON{.m_nSlot = kTargetSlotSecondary});
    EXPECT_EQ(anna.Character().m_pWeapon, pistol);
    // Healing is refused as well, or the last stand could turn back into a life.
    EXPECT_FALSE(anna.Character().AddHealthCapped(20));
}

TEST_F(SupportCards, WhoFightsOnLetsHisRopeGo) {
    BeginWith(kCardBlaster, kGameTypeWave, 20, kRope);
    MatchClient& anna = At(0);
    anna.AskForRope(true);
    ASSERT_TRUE(anna.Character().m_bOnRappel);
    MakeLastStand(anna, At(8));
    const CWeapon* const pistol = anna.Character().m_pWeapon;
    // The rope is gone since the last stand began. A late wish to leave it mustn't bring back the
    // weapon from before the rope, in place of the pistol.
    anna.AskForRope(false);
    EXPECT_EQ(anna.Character().m_pWeapon, pistol);
}

TEST_F(SupportCards, ACommanderPlantsAFlagForHisTeam) {
    BeginWith(kCardCommander);
    MatchClient &anna = At(0), &ada = At(1), &ben = At(8);
    Card().TryActivate();
    // Each further use takes the next kind of flag, without planting any.
    Card().TryActivate();
    ASSERT_EQ(anna.Character().m_pWeapon->m_nWeaponId, 1144) << "the second flag heals";
    ben.Shoot(ada, 60);
    const int hurt = Health(ada);
    Shoot(ben, 0);
    Run(0.3f);
    EXPECT_EQ(ada.CountHeard(MSG_SC_COMMANDER_FLAG_CREATE), 1u);
    EXPECT_FALSE(HoldsCardWeapon(&anna.Character()));
    EXPECT_TRUE(Has(anna, kBuffFlagHeal));
    EXPECT_TRUE(Has(ada, kBuffFlagHeal));
    EXPECT_FALSE(Has(ben, kBuffFlagHeal));
    Run(1.2f);
    // After 1.5 seconds in all, the flag has given 3 health.
    EXPECT_EQ(Health(ada), hurt + 3);

    ada.StandAt({1900, 0, 1900});
    // The effect belongs to the place. It ends soon after somebody leaves, while the flag still
    // stands.
    Run(0.4f);
    EXPECT_FALSE(Has(ada, kBuffFlagHeal));
    Run(25);
    EXPECT_EQ(ada.CountHeard(MSG_SC_COMMANDER_FLAG_DESTORY), 1u);
    EXPECT_FALSE(Has(anna, kBuffFlagHeal));

    Card().TryActivate();
    Shoot(ben, 0);
    // This flag is fresh, so its end can only come from the release of the match's objects.
    GetWaveRule()->ReleaseMatchObjects();
    Run(0.3f);
    EXPECT_EQ(ada.CountHeard(MSG_SC_COMMANDER_FLAG_DESTORY), 2u) << "it doesn't outlive the match";
}

TEST_F(SupportCards, ACommanderHasOneFlagHoweverOftenHeChangesCards) {
    BeginWith(kCardCommander);
    MatchClient& ada = At(1);
    constexpr std::size_t kTimes = 5;
    for (std::size_t i = 0; i < kTimes; ++i) {
        ChangeCard(0, kCardCommander);
        Send(At(0).Client(), Pack(MSG_CS_TECHCARD_ACTIVE_PLAY));
        Shoot(At(8), 0);
    }
    // Each new flag removes the one before. Five are planted, so four end and the last still
    // stands.
    EXPECT_EQ(ada.CountHeard(MSG_SC_COMMANDER_FLAG_CREATE), kTimes);
    EXPECT_EQ(ada.CountHeard(MSG_SC_COMMANDER_FLAG_DESTORY), kTimes - 1);
}

TEST_F(SupportCards, EverybodyMayTakeAnyCard) {
    BeginWith(kCardMedic);
    MatchClient &anna = At(0), &ada = At(1);
    // Ada has come without a card and is given one here, so the change that follows rests on the
    // card she has now.
    ASSERT_TRUE(ReplaceTechCard(&ada.Character(), kCardMedic));
    ChangeCard(1, kCardGoldBlaster);
    EXPECT_EQ(FindTechCard(ada.Object())->GetCardType(), kCardGoldBlaster) << "she has brought none";
    anna.Say(MSG_CS_WEAR_SACK_REQ, GAMEPROTO_CS_WEAR_SACK_REQ{.m_nBag = 0});
    ASSERT_TRUE(HoldsCardWeapon(&anna.Character())) << "she shows it as the match begins";
    ChangeCard(0, kCardMedic);
    // Asking for the card that she already has does nothing, so its weapon stays in hand.
    EXPECT_TRUE(HoldsCardWeapon(&anna.Character()));
    ChangeCard(0, kCardShock);
    ASSERT_EQ(Card().GetCardType(), kCardShock);
    Send(anna.Client(), Pack(MSG_CS_TECHCARD_ACTIVE_PLAY));
    ASSERT_TRUE(HoldsCardWeapon(&anna.Character()));
    // Another card does take the weapon away, even though it is in use.
    ChangeCard(0, kCardMedic);
    EXPECT_EQ(Card().GetCardType(), kCardMedic);
    EXPECT_EQ(anna.Character().m_nCurrentWeaponSlot, kTargetSlotPrimary) << "the gun belongs to the other card";

    // Type 0 puts the card away. The slot is then empty, but a later change still has to fill it.
    constexpr auto kNoCard = static_cast<TechCardType>(0);
    ChangeCard(0, kNoCard);
    EXPECT_FALSE(FindTechCard(anna.Object()));
    ChangeCard(0, kCardMedic);
    EXPECT_TRUE(FindTechCard(anna.Object())) << "who has put his away may take one again";
}

TEST_F(SupportCards, AJokerOnlyShowsHisPistolAtTheStart) {
    host::Room ordered{.gameType = kGameTypeWave, .users = Users({0, 8})};
    // The fixture's usual start isn't used here: the Joker comes with an item that Anna brings
    // into the room.
    ordered.users[0].items = {{.id = 164}};
    Begin(std::move(ordered));
    MatchClient &anna = At(0), &ben = At(8);
    ASSERT_EQ(Card().GetCardType(), kCardJoker);
    anna.Say(MSG_CS_WEAR_SACK_REQ, GAMEPROTO_CS_WEAR_SACK_REQ{.m_nBag = 0});
    // It is his card already, so the change mustn't take the pistol away or start the waiting.
    ChangeCard(0, kCardJoker);
    EXPECT_TRUE(HoldsCardWeapon(&anna.Character()));
    EXPECT_FALSE(Card().IsCoolingDown());

    ben.StandAt(anna.Feet() + LTVector{0, 0, 500});
    Run(0.1f);
    Shoot(ben, 1);
    // The pistol was only shown and never activated, so the claimed hit steals nothing.
    ReportJokerHit(ben);
    EXPECT_EQ(ben.CountHeard(MSG_SC_JOKERSKILLSHOT_HIT), 0u);
}

TEST_F(SupportCards, AJokerMayTakeAnotherWeaponInstead) {
    BeginWith(kCardJoker);
    MatchClient& anna = At(0);
    anna.Say(MSG_CS_TECHCARD_ACTIVE_PLAY);
    Run(0.1f);
    ASSERT_TRUE(HoldsCardWeapon(&anna.Character()));
    anna.TakeWeapon(kTargetSlotSecondary);
    // The client's stop comes after she has changed. It mustn't give her back the weapon from
    // before the pistol.
    anna.Say(MSG_CS_TECHCARD_ACTIVE_STOP);
    EXPECT_EQ(anna.Character().m_nCurrentWeaponSlot, kTargetSlotSecondary);
}

TEST_F(SupportCards, AJokerGetsHisSkillWithTheFifthLevel) {
    BeginWith(kCardJoker, kGameTypeWave, 4);
    EXPECT_EQ(Card().GetJokerDuration(), 0);
    // The level is written straight into her record, so the card has to be told with UpdateGrade
    // to work out its values again.
    FindPlayerReplicationInfo(At(0).Object())->m_Level = 5;
    Card().UpdateGrade();
    EXPECT_GT(Card().GetJokerDuration(), 0);
}

TEST_F(SupportCards, NoFlagStandsWhileItsCommanderWaitsForHisRound) {
    BeginWith(kCardCommander, kGameTypeSuperSoldierTM);
    // The commander is dead until the next round. His new card would plant its flag at once, but
    // it has to wait for him.
    Kill(At(8), At(0));
    ForgetMessages();
    ASSERT_TRUE(ReplaceTechCard(&At(0).Character(), kCardCommander));
    Run(0.5f);
    EXPECT_EQ(At(1).CountHeard(MSG_SC_COMMANDER_FLAG_CREATE), 0u);
}

TEST_F(SupportCards, AFlagFollowsItsCommanderInRounds) {
    BeginWith(kCardCommander, kGameTypeSuperSoldierTM);
    MatchClient &anna = At(0), &ada = At(1);
    // In rounds the flag is there from the start, and nobody has to plant it.
    EXPECT_TRUE(Has(ada, kBuffFlagAdvance));
    // The flag goes with her to the corner, out of Ada's reach, so Ada loses the effect without
    // having moved.
    anna.StandAt({-1900, 0, -1900});
    Run(0.5f);
    EXPECT_TRUE(Has(anna, kBuffFlagAdvance));
    EXPECT_FALSE(Has(ada, kBuffFlagAdvance));
    // Here a use changes the kind of flag at once. The old effect has to end as the new one
    // begins.
    Card().TryActivate();
    Run(0.3f);
    EXPECT_FALSE(Has(anna, kBuffFlagAdvance));
    EXPECT_TRUE(Has(anna, kBuffFlagHeal));

    ForgetMessages();
    Card().OnOwnerRespawn();
    Run(0.5f);
    // The kind chosen before is kept over her death.
    EXPECT_TRUE(Has(anna, kBuffFlagHeal));
    EXPECT_EQ(ada.CountHeard(MSG_SC_COMMANDER_FLAG_CREATE), 1u) << "a new life, a new flag";
    ForgetMessages();
    anna.Leave();
    // The flag goes as she leaves, with no time passing in between.
    EXPECT_EQ(ada.CountHeard(MSG_SC_COMMANDER_FLAG_DESTORY), 1u);
}

}  // namespace
