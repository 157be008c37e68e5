/*
 * Checks how a client's fire message becomes damage, counters and the message that shows the shot.
 * Most tests take the message of Aim, change it and send it with Shoot through the dispatcher to
 * the shooter's OnMsgClientFire. They then look at the victim's health, the shooter's counters and
 * the MSG_SC_FIRE that went out. A hit of Aim costs 30 of 100 health, so 70 means one hit that
 * counted and 100 means none.
 */
#include "player/shot.h"
#include "player/player_obj.h"
#include "protocol/fire.h"
#include "protocol/object_messages.h"
#include "shell/shell_state.h"
#include "tests/player/combat_fixture.h"
#include "tests/support/allocations.h"

#include <limits>

namespace {

struct Shots : CombatFixture {
    void SetUp() override {
        StartFight(kGameTypeTeamMatch);
        shooter = &AddPlayer(0, 0);
        victim = &AddPlayer(1, 1);
        Arm(*shooter, kRifle);
        // Bag 2 and not the first, so that a shot is seen to be booked in the bag that is worn.
        shooter->m_nBag = 2;
        ForgetMessages();
    }

    /// A rifle's bullet in the middle of the victim.
    GAMEPROTO_CS_CLIENTFIRE Aim() const {
        GAMEPROTO_CS_CLIENTFIRE fire;
        fire.m_nBulletCount = 1;
        fire.m_nWeaponId = kRifle;
        fire.m_vDirection = {1, 0, 0};
        fire.m_Bullets[0].m_nHitCount = 1;
        fire.m_Bullets[0].m_Hits[0] = HitOn(*victim);
        return fire;
    }
    static ClientHit HitOn(CCharacter& target) {
        return {.m_vPoint = target.GetPosition(), .m_hObject = target.m_hObject, .m_nDamage = 30, .m_nHitNode = 4};
    }
    // Request takes the message by value and numbers its copy, so the same one can be fired
    // several times. The answer is true also for a shot that is refused: the refusal shows only in
    // health, counters and messages.
    void Shoot(const GAMEPROTO_CS_CLIENTFIRE& fire) {
        EXPECT_TRUE(Request(*shooter, &CPlayerObj::OnMsgClientFire, fire, kCheckSequence | kOwnNumbers));
    }

    Fighter* shooter = nullptr;
    Fighter* victim = nullptr;
};

}  // namespace

TEST_F(Shots, HurtAndAreBookedAndShown) {
    Shoot(Aim());
    EXPECT_EQ(victim->m_nHealth, 70);
    ASSERT_EQ(shooter->m_Reports.size(), 1u);
    EXPECT_EQ(shooter->m_Reports[0].m_nDamage, 30);
    EXPECT_EQ(shooter->m_Reports[0].m_nHitNode, 4u);
    EXPECT_FALSE(shooter->m_Reports[0].m_bKilled);
    EXPECT_EQ(GetUserInfoSlot(0)->tBag[2].nShotCount, 1u);
    EXPECT_EQ(shooter->m_nShotCount, 1u);
    EXPECT_EQ(shooter->m_nShotHitCount, 1u);
    EXPECT_EQ(shooter->GetShotsFired(), 1);

    auto shown = HeardOnce<GAMEPROTO_SC_FIRE>({}, MSG_SC_FIRE);
    EXPECT_EQ(shown.m_hShooter, shooter->m_hObject);
    EXPECT_EQ(shown.m_nWeaponId, kRifle);
    ASSERT_EQ(shown.Bullets().size(), 1u);
    ASSERT_EQ(shown.m_Bullets[0].Hits().size(), 1u);
    EXPECT_EQ(shown.m_Bullets[0].m_Hits[0].m_hObject, victim->m_hObject);
}

TEST_F(Shots, AreRefusedWithoutAnyTrace) {
    using Fire = GAMEPROTO_CS_CLIENTFIRE;
    // undo is left empty where change touches only the message, which is new for each case.
    // Anything else outlives the case and has to be undone, or the next one would be refused for
    // the wrong reason.
    struct Case {
        const char* what;
        std::function<void(Fighter&, Fire&)> change;
        std::function<void(Fighter&)> undo;
    };
    const Case cases[] = {
        {"another weapon than in hand", [](auto&, Fire& fire) { fire.m_nWeaponId = kShotgun; }, {}},
        {"more bullets than the weapon has", [](auto&, Fire& fire) { fire.m_nBulletCount = 2; }, {}},
        {"a charge shot that isn't ready", [](auto&, Fire& fire) { fire.m_nChargeShotId = kRifle; }, {}},
        {"a charge shot that the weapon doesn't have",
         [](Fighter& player, Fire& fire) { player.m_bChargeReady = true, fire.m_nChargeShotId = kShotgun; },
         [](Fighter& player) { player.m_bChargeReady = false; }},
        {"voted out", [](Fighter& player, auto&) { player.m_bVoteKicked = true; },
         [](Fighter& player) { player.m_bVoteKicked = false; }},
        {"a scene runs", [](auto&, auto&) { g_pSShell->m_bEventHold = true; },
         [](auto&) { g_pSShell->m_bEventHold = false; }},
        {"the sides change", [](auto&, auto&) { g_pRoundMgr->m_bTeamChange = true; },
         [](auto&) { g_pRoundMgr->m_bTeamChange = false; }},
    };
    for (const Case& test : cases) {
        Fire fire = Aim();
        test.change(*shooter, fire);
        Shoot(fire);
        if (test.undo) test.undo(*shooter);
        EXPECT_EQ(victim->m_nHealth, 100) << test.what;
        EXPECT_TRUE(Heard({}, MSG_SC_FIRE).empty()) << test.what;
        EXPECT_EQ(shooter->m_nShotCount, 0u) << test.what;
    }
    shooter->m_bAlive = false;
    Shoot(Aim());
    EXPECT_TRUE(Heard({}, MSG_SC_FIRE).empty());
    EXPECT_EQ(shooter->m_nShotCount, 1u) << "a shot of the dead is only counted";
}

TEST_F(Shots, CostARoundWhereverTheyComeFrom) {
    Change(kRifle).UnlimitedAmmo = 0;
    CWeapon& rifle = Arm(*shooter, kRifle, true);
    GAMEPROTO_CS_CLIENTFIRE far = Aim();
    // A shot from too far away and one from no place at all still cost a round, 10 to 9 to 8,
    // though neither is shown to anybody.
    far.m_vPosition = {-250, 0, 0};
    Shoot(far);
    EXPECT_EQ(rifle.m_nClip, 9);
    far.m_vPosition.x = std::numeric_limits<float>::quiet_NaN();
    Shoot(far);
    EXPECT_EQ(rifle.m_nClip, 8);
    far.m_nBulletCount = 2;
    Shoot(far);
    EXPECT_EQ(rifle.m_nClip, 8) << "what is refused costs nothing";
    EXPECT_TRUE(Heard({}, MSG_SC_FIRE).empty());

    rifle.m_nClip = 0;
    Shoot(Aim());
    EXPECT_EQ(victim->m_nHealth, 100);
    EXPECT_TRUE(Heard({}, MSG_SC_FIRE).empty());
    GAMEPROTO_CS_CLIENTFIRE blow = Aim();
    // The magazine is still empty: a blow needs no round, only a weapon with HaveKnife.
    blow.m_bKnifeAttack = true;
    Shoot(blow);
    EXPECT_EQ(victim->m_nHealth, 100) << "a rifle without a bayonet";
    Change(kRifle).HaveKnife = 1;
    Shoot(blow);
    EXPECT_EQ(victim->m_nHealth, 70);
}

TEST_F(Shots, HurtEverybodyOnceWithEachBullet) {
    GAMEPROTO_CS_CLIENTFIRE fire = Aim();
    fire.m_Bullets[0].m_nHitCount = 4;
    // Of the four hits, 0 is moved out of reach and 1 goes to the other man. Hits 2 and 3 are both
    // on the victim and only one may count: 100 - 30 = 70, where both would leave 40.
    fire.m_Bullets[0].m_Hits.fill(HitOn(*victim));
    Fighter& behind = AddPlayer(2, 1);
    fire.m_Bullets[0].m_Hits[1] = HitOn(behind);
    fire.m_Bullets[0].m_Hits[0].m_vPoint.z = 300;  // too far from him
    Shoot(fire);
    EXPECT_EQ(victim->m_nHealth, 70);
    EXPECT_EQ(behind.m_nHealth, 70);
    const ClientBullet shown = HeardOnce<GAMEPROTO_SC_FIRE>({}, MSG_SC_FIRE).m_Bullets[0];
    EXPECT_EQ(shown.m_Hits[3].m_hObject, victim->m_hObject) << "all walls are one object, and each has its mark";

    std::array<HitStatistics, 2> hits;
    float accuracy = 0, headKills = 0;
    int damage = 0;
    shooter->GetResultStats(hits, accuracy, headKills, damage);
    // One bullet that hurt two men is still one hit of one shot, so it is 100 and not 200.
    EXPECT_EQ(accuracy, 100) << "percent of the bullets";
}

/// They hurt by their explosion.
TEST_F(Shots, OfGrenadesHitNobody) {
    Arm(*shooter, kGrenade);
    GAMEPROTO_CS_CLIENTFIRE fire = Aim();
    fire.m_nWeaponId = kGrenade;
    Shoot(fire);
    EXPECT_EQ(victim->m_nHealth, 100);
    EXPECT_LT(HeardOnce<GAMEPROTO_SC_FIRE>({}, MSG_SC_FIRE).m_Bullets[0].m_Hits[0].m_vPoint.x, -99000);
}

TEST_F(Shots, DontReachWhoStandsElsewhere) {
    GAMEPROTO_CS_CLIENTFIRE fire = Aim();
    fire.m_Bullets[0].m_Hits[0].m_vPoint.z = 300;
    fire.m_Bullets[0].m_Hits[0].m_nHitKind = 1;
    Shoot(fire);
    EXPECT_EQ(victim->m_nHealth, 100);
    const ClientHit shown = HeardOnce<GAMEPROTO_SC_FIRE>({}, MSG_SC_FIRE).m_Bullets[0].m_Hits[0];
    EXPECT_EQ(shown.m_vPoint, kInvalidVector);
    EXPECT_EQ(shown.m_nHitKind, 0);
}

TEST_F(Shots, EndABulletAtTheShooterOnly) {
    Arm(*shooter, kShotgun);
    GAMEPROTO_CS_CLIENTFIRE fire = Aim();
    fire.m_nWeaponId = kShotgun;
    fire.m_nBulletCount = 8;
    fire.m_Bullets[0].m_nHitCount = 2;
    fire.m_Bullets[0].m_Hits = {HitOn(*shooter), HitOn(*victim)};
    // The first bullet ends at the shooter and spares the victim behind him, but the last one is
    // judged on its own: one hit, 70.
    fire.m_Bullets[7] = {.m_nHitCount = 1, .m_Hits = {HitOn(*victim)}};
    Shoot(fire);
    EXPECT_EQ(shooter->m_nHealth, 100);
    EXPECT_EQ(victim->m_nHealth, 70);
}

/// Other clients must be able to read what one of them has made up.
TEST_F(Shots, PassOnNothingThatBreaksOtherClients) {
    const float none = std::numeric_limits<float>::quiet_NaN();
    GAMEPROTO_CS_CLIENTFIRE fire = Aim();
    // The count is cut to the 4 hits that a bullet has room for. If 200 were passed on, a client
    // would read past them and take wrong bits for m_nAttackVariant.
    fire.m_Bullets[0].m_nHitCount = 200;
    fire.m_Bullets[0].m_Hits[1] = {.m_vPoint = {none, 0, 0}, .m_vDirection = {0, none, 0}};
    fire.m_vCharge = fire.m_vDirection = {none, none, none};
    fire.m_nAttackVariant = 77;
    Shoot(fire);
    auto shown = HeardOnce<GAMEPROTO_SC_FIRE>({}, MSG_SC_FIRE);
    EXPECT_EQ(shown.m_Bullets[0].m_nHitCount, 4);
    // NaN equals nothing, itself included, so these comparisons hold only if the values were
    // replaced.
    EXPECT_EQ(shown.m_Bullets[0].m_Hits[1].m_vPoint, kInvalidVector);
    EXPECT_EQ(shown.m_nAttackVariant, 77) << "it stands behind the hits";
    EXPECT_EQ(shown.m_vCharge, LTVector{});
    EXPECT_EQ(shown.m_vDirection, LTVector{});
}

TEST_F(Shots, ThatKillSeveralTellThem) {
    struct Listener : Fighter {
        std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override {
            // Read from a copy, since the base class gets the same message from its beginning.
            MessageReader body = message;
            if (body.ReadBits(32) == kObjectMessageMultiKill)
                m_hShooter = body.ReadObject(), m_nKills = body.ReadBits(8);
            return Fighter::ObjectMessageFn(sender, message);
        }
        // Counts a kill for the attacker without touching health, so one bullet kills both
        // listeners whatever its damage is. The attacker has to be a character known to
        // g_pCharacterMgr, because the pointer found is used at once.
        bool ApplyDamage(HOBJECT attacker, DamageStruct&) override {
            ++FindKiller(attacker)->m_nKillsSinceFire;
            return true;
        }
        static CCharacter* FindKiller(HOBJECT attacker) { return g_pCharacterMgr->GetCharacterByHandle(attacker); }
        HOBJECT m_hShooter;
        std::uint32_t m_nKills = 0;
    };
    auto& first = Add<Listener>(2, 1);
    auto& second = Add<Listener>(3, 1);
    RunFrames();
    GAMEPROTO_CS_CLIENTFIRE fire = Aim();
    fire.m_Bullets[0].m_nHitCount = 2;
    fire.m_Bullets[0].m_Hits = {HitOn(first), HitOn(second)};
    // The shot has to set this back first: 0 + 2 kills gives the 2 told below, while 7 would mean
    // that the old ones were kept.
    shooter->m_nKillsSinceFire = 5;  // of the shot before
    Shoot(fire);
    EXPECT_EQ(first.m_nKills, 2u);
    EXPECT_EQ(second.m_hShooter, shooter->m_hObject);
}

TEST_F(Shots, CanBeOtherOnesInAMode) {
    struct ModeShot : PlayerShot {
        using PlayerShot::PlayerShot;
        // Decides by the damage alone: the 30 of Aim is refused and 19 passes, 100 - 19 = 81.
        bool IsDamagePlausible(const ClientHit& hit, int) override { return hit.m_nDamage < 20; }
    };
    struct ModePlayer : Fighter {
        // OnMsgClientFire is virtual, so Request reaches this one through the pointer to
        // CPlayerObj's method.
        void OnMsgClientFire(GAMEPROTO_CS_CLIENTFIRE& fire) override { ModeShot(*this, fire).Handle(); }
    };
    shooter = &Add<ModePlayer>(2, 0);
    g_pServer->SetPosition(shooter->m_hObject, {0, 0, 0});
    Arm(*shooter, kRifle);
    GAMEPROTO_CS_CLIENTFIRE fire = Aim();
    Shoot(fire);
    EXPECT_EQ(victim->m_nHealth, 100);
    fire.m_Bullets[0].m_Hits[0].m_nDamage = 19;
    Shoot(fire);
    EXPECT_EQ(victim->m_nHealth, 81);
}

TEST_F(Shots, TakeNoMemory) {
    engine.sent.isOn = false;
    // Room for the reports of both shots, as the list could otherwise grow while allocations are
    // counted.
    shooter->m_Reports.reserve(2);
    MessageWriter message;
    Aim().Write(message);
    // Flags of 0 leave out the sequence check, so the same bytes can be handled twice.
    const auto shoot = [&] { Answer<&CPlayerObj::OnMsgClientFire>(*shooter, message, 0); };
    shoot();                        // a process makes some things at its first shot
    victim->m_setDamagers.reset();  // as in a new life
    EXPECT_EQ(CountAllocations(shoot), 0);
    // Two hits, 100 - 60: the counted shot really went all the way and wasn't refused early.
    EXPECT_EQ(victim->m_nHealth, 40);
}
