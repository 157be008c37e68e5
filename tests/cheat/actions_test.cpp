/*
 * Feeds one player's shots, blows, throws, animations, aim and bomb work to the cheat checks,
 * against a clock that the tests move by hand. The base fixture starts a team match with that
 * player at zero ping; a test then activates an option, sets limits and steps up to the last value
 * that passes and the first that doesn't. The checks answer by a returned refusal, by an offence
 * count kept in the player, or by both. That state outlives a call, so the tests either clear it
 * between rows or build on what earlier calls left.
 */
#include "data/basic_player_info.h"
#include "data/item_bute.h"
#include "protocol/fire.h"
#include "tests/cheat/cheat_fixture.h"
#include "tests/support/allocations.h"

#include <limits>

namespace {

// Ordered comparisons with it are false, so a check that only asks whether a deviation exceeds its
// limit would let it pass. The aim test demands a refusal for it.
constexpr float kNotANumber = std::numeric_limits<float>::quiet_NaN();

/// Each check has its last honest value and its first dishonest one.
struct Actions : CheatFixture {
    void SetUp() override {
        StartFight(kGameTypeTeamMatch);
        g_pRoundMgr->m_bGameEnded = false;
        player = &AddPlayer(0, 0);
        // The pace tests below stop being judged at a ping of 1, so anything but zero here would
        // make their expected offences vanish.
        player->m_nPing = 0;
        engine.SetMilliseconds(100000);
    }
    // Counts from the present time, so waits add up: Wait(666) and then Wait(1) end 667 ms after
    // the start.
    void Wait(std::uint32_t milliseconds) { engine.SetMilliseconds(g_pServer->Milliseconds() + milliseconds); }

    Fighter* player = nullptr;
};

// Adds the active option, whose limits each test sets for itself, and builders for fire messages.
// The builders are static because a test of the plain Actions fixture uses them too.
struct AttackSpeed : Actions {
    void SetUp() override {
        Actions::SetUp();
        option = &Activate<CAttackSpeedHackOption>();
    }
    int Offences() const { return player->m_AttackSpeedHackInfo.m_nOffences; }
    // The interval is what the client claims has passed since its last shot, and it is independent
    // of the server's clock. It travels in 16 bits, so 65535 is the largest claim that survives
    // the cast.
    static GAMEPROTO_CS_CLIENTFIRE Shot(std::uint16_t weaponId, int interval) {
        GAMEPROTO_CS_CLIENTFIRE fire;
        fire.m_nWeaponId = weaponId;
        fire.m_nFireInterval = static_cast<std::uint16_t>(interval);
        return fire;
    }
    // A combo blow carries its step in the burst count, the field that marks continuous fire for
    // guns. Step 2 is judged by another limit than steps 0 and 1.
    static GAMEPROTO_CS_CLIENTFIRE Blow(int interval, int step = 0) {
        GAMEPROTO_CS_CLIENTFIRE fire = Shot(kKnife, interval);
        fire.m_bKnifeAttack = fire.m_bCombo = true;
        fire.m_nBurstCount = static_cast<std::uint8_t>(step);
        return fire;
    }

    CAttackSpeedHackOption* option = nullptr;
};

}  // namespace

// ---- Reloads and animations

TEST_F(Actions, NoShotHurtsDuringAReload) {
    auto& option = Activate<CAnimHackOption>();
    // A time of 0 passed to the ban setters below falls back on these values for the weapon's
    // class; any other time replaces them.
    option.m_anBanFireTimeByReload[kWeaponClassRifle] = 1000;
    option.m_anBanFireTimeByChange[kWeaponClassRifle] = 300;
    Arm(*player, kRifle);
    const auto reload = [&] { HackAnim::SetReloadBanTime(player, 0); };
    const auto reloadSlowly = [&] { HackAnim::SetReloadBanTime(player, 3000); };
    const auto change = [&] { HackAnim::SetFireBanTime(player, 0, 0); };
    const auto changeFaster = [&] { HackAnim::SetFireBanTime(player, 1200, 1); };
    // The ban covers two thirds of the time: 1000 ms gives a first free shot at 667, 3000 at 2000
    // and 300 at 200. With 1 as the last argument 1200 ms shrink to 400, half of the 800 they
    // would otherwise give.
    const struct {
        std::function<void()> begin;
        std::uint32_t ban;
    } cases[] = {{reload, 666}, {reloadSlowly, 1999}, {change, 199}, {changeFaster, 399}};
    for (const auto& [begin, ban] : cases) {
        HackAnim::Reset(player);
        begin();
        Wait(ban);
        // True means that the shot is refused. One millisecond later the same call has to let it
        // through, which pins the end of the ban exactly.
        EXPECT_TRUE(HackAnim::CheckFireTime(player, 0, false)) << ban;
        Wait(1);
        EXPECT_FALSE(HackAnim::CheckFireTime(player, 0, false)) << ban;
    }
    // No time passes between these calls, so the fresh ban would still refuse a shot. The blow
    // goes first because it both passes and lifts the ban for the shot after it.
    change();
    EXPECT_FALSE(HackAnim::CheckFireTime(player, 0, true)) << "a blow needs no ammunition";
    EXPECT_FALSE(HackAnim::CheckFireTime(player, 0, false)) << "and ends the ban";
    reload();
    // The cancellation names the weapon by its handle. Without it the shot in the same millisecond
    // would be refused, as in the first row above.
    HackAnim::CancelReload(player, player->m_pWeapon->m_nHandle);
    EXPECT_FALSE(HackAnim::CheckFireTime(player, 0, false));
}

TEST_F(Actions, NobodyLiesDownWithoutACause) {
    auto& option = Activate<CAnimHackOption>();
    HackAnim::Init(player);
    animHackInfo_t& info = player->m_AnimHackInfo;
    // The lying animations are 10 to 12, both ends included. Kinds 1 and 2 offend only inside that
    // range, so 9 and 13 pass; kinds 0 and 3 offend even with 13, which lies outside it.
    const struct {
        std::uint16_t animation;
        std::uint8_t kind;
        int offences;
    } cases[] = {{9, 1, 0}, {10, 1, 1}, {12, 2, 1}, {13, 2, 0}, {13, 3, 1}, {13, 0, 1}};
    for (const auto& [animation, kind, offences] : cases) {
        // Starts the respawn grace anew and clears the count, so each row expects 0 or 1 and not a
        // running total.
        HackAnim::Reset(player);
        info.m_anDownStart[0] = 10, info.m_anDownEnd[0] = 12;
        Wait(option.m_nTimeCheckAfterRespawn);
        HackAnim::CheckAnim(player, animation, kind, "");
        EXPECT_EQ(info.m_nOffences, offences) << animation << ", " << int{kind};
    }

    HackAnim::Reset(player);
    // The animation arrives 1 ms before the grace ends, so CheckAnim lets it go and the later
    // Update has to find it. Update still forgives at exactly the end of the grace and counts 1 ms
    // after it, whereas CheckAnim in the loop above already counts at the exact end.
    Wait(option.m_nTimeCheckAfterRespawn - 1);
    HackAnim::CheckAnim(player, 10, 1, "");
    Wait(1);
    HackAnim::Update(player);
    EXPECT_EQ(info.m_nOffences, 0) << "still respawning";
    Wait(1);
    HackAnim::Update(player);
    EXPECT_EQ(info.m_nOffences, 1);
    // Animation 5 is outside the lying range and replaces the one remembered, so the next Update
    // has nothing to count a second time.
    HackAnim::CheckAnim(player, 5, 1, "");
    HackAnim::Update(player);
    EXPECT_EQ(info.m_nOffences, 1) << "has stood up";
}

// ---- Attacks

TEST_F(AttackSpeed, ShotsKeepTheIntervalOfTheWeapon) {
    option->m_fWeaponShootDelayPercent = 0.5f;
    option->m_nShotgunSpeedLimit = 700;
    option->m_nSniperShootDelayTime = 1500;
    option->m_nSniperShootDelayTimeSingle = 900;
    // Half of 201 is cut down to 100, and a burst takes half of the continuous 120, which is 60. A
    // shotgun uses half of its own 800 and falls back on the limit of 700 only when its interval
    // is 0. Snipers ignore their 100 and take 1500 or 900, depending on whether the zoom locks
    // fire.
    const struct {
        WeaponClass weaponClass;
        float interval;
        int lock;
        int burst;
        int shortest;
    } cases[] = {{kWeaponClassRifle, 201, 0, 0, 100},   {kWeaponClassRifle, 200, 0, 1, 60},
                 {kWeaponClassShotgun, 800, 0, 0, 400}, {kWeaponClassShotgun, 0, 0, 0, 700},
                 {kWeaponClassSniper, 100, 1, 0, 1500}, {kWeaponClassSniper, 100, 0, 0, 900}};
    WeaponBute& weapon = Change(kRifle);
    weapon.ContinuousShotInterval = 120;
    for (const auto& [weaponClass, interval, lock, burst, shortest] : cases) {
        weapon.WeaponClass = weaponClass;
        weapon.ShotInterval = interval;
        weapon.ZoomStatusLockFire = lock;
        // Besides clearing the count this makes the next shot a first one again, so that its claim
        // of 0 goes unjudged.
        player->m_AttackSpeedHackInfo = {};
        for (const int claimed : {0, shortest, shortest - 1}) {  // the first one isn't judged
            GAMEPROTO_CS_CLIENTFIRE fire = Shot(kRifle, claimed);
            fire.m_nBurstCount = static_cast<std::uint8_t>(burst);
            HackAttackSpeed::Check(player, fire);
            EXPECT_EQ(Offences(), claimed == shortest - 1) << shortest << ", " << claimed;
        }
    }
    weapon.TargetSlot = kTargetSlotSecondary;
    // A claim of 0 would be an offence for the classes above. The count stays at the 1 that the
    // last row left.
    HackAttackSpeed::Check(player, Shot(kRifle, 0));
    EXPECT_EQ(Offences(), 1) << "pistols are free";
}

TEST_F(AttackSpeed, WhatComesFasterDoesNoHarm) {
    option->m_fWeaponShootDelayPercent = 0.5f;
    WeaponBute& weapon = Change(kRifle);
    weapon.ShotInterval = 400;
    weapon.ContinuousShotInterval = 0;
    const auto count = [&](int shots) {
        int allowed = 0;
        // Every shot claims an honest 1000 ms while the clock stands still, so only the server's
        // own pacing can refuse it. Check returns true for a refused shot, hence the negation.
        for (int i = 0; i < shots; ++i) allowed += !HackAttackSpeed::Check(player, Shot(kRifle, 1000));
        return allowed;
    };
    // Half of 400 makes 200 ms a shot. With 500 ms of credit, shots due 500, 300 and 100 ms ago
    // pass, and the fourth is due 100 ms ahead. After the wait of 400 ms those due at 100 and 300
    // pass, and the next is due at 500.
    EXPECT_EQ(count(16), 3) << "a slow line holds back half a second";
    Wait(400);
    EXPECT_EQ(count(16), 2);
    EXPECT_FALSE(HackAttackSpeed::Check(player, Shot(kShotgun, 2000))) << "each weapon has its own pace";
    player->m_nPing = 1;
    EXPECT_EQ(count(16), 16) << "the ping is too high to judge";
    player->m_nPing = 0;
    weapon.TargetSlot = kTargetSlotSecondary;
    EXPECT_EQ(count(16), 16) << "pistols are free";
    // A shot that comes too early by the server's clock is refused without being held against the
    // player, since a bad line can bunch honest shots.
    EXPECT_EQ(Offences(), 0);
}

TEST_F(AttackSpeed, BlowsAreJudgedByBothClocks) {
    option->m_nMinKnifeAttackSpeed = 500;
    option->m_nTimeDiffTolerance = 100;
    option->m_nTimeComboDiffTolerance = 150;
    // The server's clock gets the tolerance, 500 - 100 = 400, so 399 offends. The client's claim
    // gets none, so 499 offends although the server saw 400. At step 2 the claim is held against
    // 150 instead, and even a server interval of 0 passes.
    const struct {
        std::uint32_t hostInterval;
        int clientInterval, step, offences;
    } cases[] = {{400, 500, 0, 0}, {399, 500, 0, 1}, {400, 499, 1, 1}, {0, 150, 2, 0}, {0, 149, 2, 1}};
    for (const auto& [hostInterval, clientInterval, step, offences] : cases) {
        player->m_AttackSpeedHackInfo = {};
        // The first blow after clearing isn't judged; it only sets the time from which the next
        // interval is measured.
        HackAttackSpeed::Check(player, Blow(0));
        Wait(hostInterval);
        HackAttackSpeed::Check(player, Blow(clientInterval, step));
        EXPECT_EQ(Offences(), offences) << hostInterval << ", " << clientInterval << ", " << step;
    }
    // 500 - 600 is below zero and has to mean no wait at all. Wrapped around in unsigned
    // arithmetic it would be a huge limit, and this blow, which comes 0 ms after the last one,
    // would offend.
    option->m_nTimeDiffTolerance = 600;
    HackAttackSpeed::Check(player, Blow(500));
    EXPECT_EQ(Offences(), 1) << "more tolerance than needed";
    player->m_nPing = 1;
    HackAttackSpeed::Check(player, Blow(0));
    EXPECT_EQ(Offences(), 1) << "the ping is too high to judge";
}

TEST_F(AttackSpeed, OneBlowHitsSeveral) {
    option->m_nMinKnifeAttackSpeed = 500;
    Arm(*player, kKnife);
    // One message with one bullet and two hits is a single blow. If each hit were paced like a
    // blow of its own, the second victim would keep his health.
    GAMEPROTO_CS_CLIENTFIRE fire = Blow(500);
    fire.m_nBulletCount = 1;
    fire.m_Bullets[0].m_nHitCount = 2;
    std::array<Fighter*, 2> victims{};
    for (std::uint8_t i = 0; i < 2; ++i) {
        victims[i] = &AddPlayer(i + 1, 1);
        g_pServer->SetPosition(victims[i]->m_hObject, {100, 0, 0});
        fire.m_Bullets[0].m_Hits[i] = {
            .m_vPoint = {100, 0, 0}, .m_hObject = victims[i]->m_hObject, .m_nDamage = 30, .m_nHitNode = 4};
    }
    for (const int health : {70, 40}) {
        // Matches the 500 ms claimed in the message, so both clocks agree and no offence can come
        // from the pace.
        Wait(500);
        Request(*player, &CPlayerObj::OnMsgClientFire, fire);
        for (const Fighter* const victim : victims) EXPECT_EQ(victim->m_nHealth, health);
    }
    EXPECT_EQ(Offences(), 0);
}

/// Whatever the client calls them.
TEST_F(AttackSpeed, BlowsTakeTheirTime) {
    Arm(*player, kKnife);
    Fighter& victim = AddPlayer(1, 1);
    g_pServer->SetPosition(victim.m_hObject, {100, 0, 0});
    GAMEPROTO_CS_CLIENTFIRE fire = Shot(kKnife, 1000);
    fire.m_nBulletCount = 1;
    fire.m_Bullets[0].m_nHitCount = 1;
    fire.m_Bullets[0].m_Hits[0] = {
        .m_vPoint = {100, 0, 0}, .m_hObject = victim.m_hObject, .m_nDamage = 10, .m_nHitNode = 4};
    const auto count = [&] {
        // High enough to survive all 16 blows, which could take 160 at most. The health lost,
        // divided by the damage of 10, is then the number of blows that went through.
        victim.m_nHealth = 1000;
        for (int i = 0; i < 16; ++i) Request(*player, &CPlayerObj::OnMsgClientFire, fire);
        return (1000 - victim.m_nHealth) / 10;
    };
    // The same numbers are expected with and without the flag, so the pace can't depend on what
    // the client calls the attack.
    for (const bool isCalledBlow : {true, false}) {
        fire.m_bKnifeAttack = isCalledBlow;
        EXPECT_EQ(count(), 3) << "a slow line holds back half a second";
        Wait(200);
        EXPECT_EQ(count(), 1);
        // Lets the credit of half a second fill up again, so the second round also begins with
        // three blows.
        Wait(2000);
    }
    EXPECT_EQ(Offences(), 0);
}

TEST_F(AttackSpeed, AFewAxesMayComeTooEarly) {
    option->m_nThrowAxeIntervalTime = 1000;
    option->m_nThrowAxePermissionCount = 2;
    player->m_nLastAxeThrow = g_pServer->Milliseconds();
    // An accepted throw moves the last throw to now, a refused one leaves it alone. Two throws
    // after 999 ms use up the two permissions and the third is refused; 1 ms more then makes 1000
    // since the last accepted throw.
    const struct {
        std::uint32_t wait;
        bool isRefused;
    } cases[] = {{1000, false}, {999, false}, {999, false}, {999, true}, {1, false}};
    for (const auto& [wait, isRefused] : cases) {
        Wait(wait);
        EXPECT_EQ(HackAttackSpeed::CheckThrowAxe(player, player->m_nLastAxeThrow), isRefused);
    }
    // A rate of 2 halves the interval to 500 ms. Both permissions are spent and the punctual
    // throws since then gave none back, so 499 ms is refused at once.
    player->m_bRageState = true;
    player->m_fRageStateAttackSpeedRate = 2;
    Wait(500);
    EXPECT_FALSE(HackAttackSpeed::CheckThrowAxe(player, player->m_nLastAxeThrow));
    Wait(499);
    EXPECT_TRUE(HackAttackSpeed::CheckThrowAxe(player, player->m_nLastAxeThrow));
    // If the ping were added to the elapsed 499 ms, the throw would pass.
    player->m_nPing = 500;
    EXPECT_TRUE(HackAttackSpeed::CheckThrowAxe(player, player->m_nLastAxeThrow)) << "a slow line makes nobody faster";
}

// ---- Aim and knock-back

TEST_F(Actions, PlayersHitWhereTheyLook) {
    Activate<CAutoAimOption>();
    const auto isWrong = [&](float pitch, float yaw) { return HackAutoAim::Check(player, pitch, yaw, 0.5f, -1); };
    // The base adds up to (-0.5, 2), and the 0.5 and -1 passed with each shot bring it to (0, 1).
    // Deviations of 0.1 to either side pass, 0.11 doesn't.
    HackAutoAim::SetBase(player, 0, 1);
    HackAutoAim::AddBase(player, -0.5f, 1);
    EXPECT_FALSE(isWrong(0.1f, 1.1f));
    // This lies 0.2 from the shot before it, so an accepted shot can't have moved the base. Only a
    // wrong one does, as the repeated 1.11 shows.
    EXPECT_FALSE(isWrong(-0.1f, 0.9f));
    EXPECT_TRUE(isWrong(0, 1.11f));
    EXPECT_FALSE(isWrong(0, 1.11f)) << "from then on he looks there";
    EXPECT_TRUE(isWrong(kNotANumber, 1.11f));
    EXPECT_EQ(player->m_AutoAimInfo.m_nOffences, 2);
    HackAutoAim::SetBase(player, 0, 1);
    g_pRoundMgr->m_bRoundStarted = false;
    EXPECT_FALSE(isWrong(3, 3)) << "between rounds nobody is judged";
}

TEST_F(Actions, HitsAreAcknowledgedInTime) {
    Activate<CKnockBackHackOption>();
    const auto waitsTooLong = [&](std::uint32_t milliseconds) {
        Wait(milliseconds);
        return HackKnockBack::Detect(player);
    };
    HackKnockBack::OnHit(player);
    EXPECT_FALSE(waitsTooLong(600));
    // The second hit restarts the limit of 1000 ms. Counted from the first hit, the 999 ms below
    // would already make 1599.
    HackKnockBack::OnHit(player);
    EXPECT_FALSE(waitsTooLong(999)) << "since the last hit";
    EXPECT_TRUE(waitsTooLong(1));
    // A hit that is never acknowledged counts once, however often Detect asks afterwards.
    EXPECT_FALSE(waitsTooLong(5000));
    HackKnockBack::OnAck(player);
    HackKnockBack::OnHit(player);
    HackKnockBack::OnAck(player);
    EXPECT_FALSE(waitsTooLong(5000));
    EXPECT_EQ(player->m_KnockBackInfo.m_nOffences, 1);
}

// ---- The bomb

TEST_F(Actions, TheBombTakesItsTime) {
    auto& option = Activate<CC4KitAbuse>();
    c4kitAbuseInfo_t& info = player->m_C4KitAbuseInfo;
    GetUserInfoSlot(0)->tCharItemInfoIndex = 1;
    // OnStart takes a plant as begun only with this animation; the 4 near the end of the test
    // leaves nothing recorded.
    info.m_nPlantAnimation = 5;
    const BasicPlayerInfoBute& body = *GetBasicPlayerInfoBute(0);
    const struct {
        BombWork work;
        float seconds, tolerance;
    } cases[] = {{BombWork::Plants, body.C4PlantTime, 0},
                 {BombWork::Defuses, body.C4DefuseTime, 0},
                 {BombWork::Plants, body.C4PlantTime, 0.5f}};
    for (const auto& [work, seconds, tolerance] : cases) {
        option.m_fTimeTolerance = tolerance;
        // The tolerance shortens the time needed: a plant of 3 s with 0.5 s of tolerance would
        // need 2500 ms. The cast drops fractions of a millisecond.
        const auto needed = static_cast<std::uint32_t>((seconds - tolerance) * 1000);
        for (const bool isTooFast : {false, true}) {
            info.m_nOffences = 0;
            HackC4Kit::OnStart(player, work, 5);
            // The flag counts as 0 or 1, so the second pass stops 1 ms short.
            Wait(needed - isTooFast);
            HackC4Kit::Check(player, work);
            EXPECT_EQ(info.m_nOffences, isTooFast) << seconds << ", " << tolerance;
        }
    }
    info.m_nOffences = 0;
    HackC4Kit::OnStart(player, BombWork::Defuses, 5);
    // Both works begin in the same millisecond and only the plant's time passes. The defusal has
    // to be measured by its own, longer time, even less the tolerance of 0.5 s left from the last
    // row.
    HackC4Kit::OnStart(player, BombWork::Plants, 5);
    Wait(static_cast<std::uint32_t>(body.C4PlantTime * 1000));
    HackC4Kit::Check(player, BombWork::Defuses);
    EXPECT_EQ(info.m_nOffences, 1) << "a played plant doesn't make a defusal shorter";

    HackC4Kit::Reset(player);
    HackC4Kit::OnStart(player, BombWork::Plants, 4);
    EXPECT_TRUE(HackC4Kit::Check(player, BombWork::Plants)) << "he has never begun";
    EXPECT_EQ(info.m_nOffences, 1);
}

TEST_F(Actions, KitsMakeTheBombFaster) {
    Activate<CC4KitAbuse>();
    GetUserInfoSlot(0)->tCharItemInfoIndex = 1;
    player->m_C4KitAbuseInfo.m_nPlantAnimation = 5;
    // Spelling out the tuple in the first row gives the list its type; bare braces alone couldn't
    // be deduced. One second is enough only with a kit that fits the work, and the defuse kit
    // doesn't help a plant.
    for (const auto& [kit, work, isTooFast] : {std::tuple(kUseBombKit, BombWork::Plants, false),
                                               {kUseBombKit, BombWork::Defuses, false},
                                               {kUseDefuseKit, BombWork::Plants, true},
                                               {kUseDefuseKit, BombWork::Defuses, false}}) {
        player->m_aInventory[0] = {.nType = kit};
        player->m_C4KitAbuseInfo.m_nOffences = 0;
        HackC4Kit::OnStart(player, work, 5);
        Wait(1000);
        HackC4Kit::Check(player, work);
        EXPECT_EQ(player->m_C4KitAbuseInfo.m_nOffences, isTooFast) << kit << ", " << static_cast<int>(work);
    }
}

TEST_F(Actions, ShotsAreJudgedWithoutMemory) {
    Activate<CAttackSpeedHackOption>();
    Activate<CAnimHackOption>();
    Activate<CAutoAimOption>();
    Activate<CKnifeHack>();
    Activate<CHiddenHackOption>();
    player->m_bRespawnAck = true;
    Arm(*player, kRifle);
    HackAttackSpeed::Check(player, AttackSpeed::Shot(kRifle, 600));  // from then on the weapon is known
    // The answers are dropped because only the allocations count. The rifle's first shot has to
    // stay outside, since meeting a new weapon may take memory.
    EXPECT_EQ(CountAllocations([&] {
                  HackAttackSpeed::Check(player, AttackSpeed::Shot(kRifle, 600));
                  HackAnim::CheckFireTime(player, 600, false);
                  HackAutoAim::Check(player, 0, 0, 0, 0);
                  HackKnife::Check(player, {}, kKnife, {}, true);
                  HackHidden::CheckOnFire(player, true);
              }),
              0);
}
