// Reports about computer players count only from the client that drives them; those about monsters only where they can
// be true.

#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "character/ai_obj.h"
#include "character/damage_types.h"
#include "data/nano_character_bute.h"
#include "data/weapon_bute.h"
#include "protocol/ai.h"
#include "protocol/damage.h"
#include "protocol/fire.h"
#include "protocol/movement.h"
#include "protocol/nano.h"
#include "protocol/purchase.h"
#include "protocol/round.h"
#include "protocol/skills.h"
#include "protocol/weapon.h"
#include "shell/shell_state.h"
#include "tests/player/life_fixture.h"

#include <utility>

namespace {

// Lets two clients send reports about characters that they don't play themselves, and checks which
// of them the server believes. The fixture puts the host in slot 0, a computer player of his side
// in slot 1 and an enemy player in slot 8, and names slot 0 as the one who drives computer
// players. The tests hand the reports straight to the handlers of the sending player, then look at
// health, ammunition, money and what was sent on. Two tests at the end need an object manager of
// their own and hang it into the global pointer for as long as they run.
constexpr std::uint16_t kRifle = 1, kGrenade = 2, kBomb = 3;

struct AIHost : LifeFixture {
    // A record's place in the list is the weapon's number, with an empty one at 0, so the order
    // must match the constants above. Many expected values come from here: 30 rounds, a price of
    // 500, 60 damage for the grenade.
    AIHost()
        : LifeFixture({"", "(TargetSlot 0) (WeaponClass 3) (WeaponPrice 500) (AmmoPerMagazine 30) (AmmoDamage 25)",
                       "(TargetSlot 3) (WeaponClass 6) (AmmoPerMagazine 1) (NanoAmmoPerMagazine 1) (AmmoDamage 60) "
                       "(Range 5)",
                       "(TargetSlot 6) (WeaponClass 9) (AmmoPerMagazine 1) (AmmoDamage 500) (Range 18)"}) {}

    void SetUp() override {
        StartFight(kGameTypeTeamMatch);
        host = &AddPlayer(0, 0);
        bot = &Add(1, 0);
        bot->m_nCharacterKind = kCharacterComputer;
        victim = &AddPlayer(8, 1);
        victim->m_nMaxHealth = 100;
        // From here on the host's client speaks for the computer players. The victim's client
        // doesn't.
        g_pSShell->m_nAIController = 0;
        RunFrames();
    }

    CPlayerObj* host = nullptr;
    CCharacter* bot = nullptr;
    CPlayerObj* victim = nullptr;
};

}  // namespace

TEST_F(AIHost, OnlyTheHostMovesComputerPlayers) {
    // Returns where the server has the character after the report. A report that is refused leaves
    // him at the origin.
    const auto move = [](CPlayerObj& sender, std::uint8_t whom, LTVector position) {
        sender.OnAIVelAndRot({.m_nPlayer = whom, .m_vPosition = position});
        return g_pCharacterMgr->GetCharacter(whom)->GetPosition();
    };
    EXPECT_EQ(move(*victim, 1, {7, 0, 0}), LTVector());
    EXPECT_EQ(move(*host, 8, {7, 0, 0}), LTVector()) << "somebody else plays him";
    EXPECT_EQ(move(*host, 1, {7, 0, 0}), (LTVector{7, 0, 0}));
}

TEST_F(AIHost, ShotsHurtWhomTheyCanReach) {
    CWeapon& weapon = Give(*bot, kRifle, kTargetSlotPrimary);
    bot->m_pWeapon = &weapon;
    GAMEPROTO_CS_AI_CLIENTFIRE fire{.m_nPlayer = 1, .m_nBulletCount = 1, .m_nWeaponId = kRifle};
    fire.m_Bullets[0].m_nHitCount = 3;
    // This hit is 300 away from the victim, who stands at the origin, and so it does nothing. If
    // it counted, he would lose 20 more.
    fire.m_Bullets[0].m_Hits[0] = {.m_vPoint = {0, 300, 0}, .m_hObject = victim->m_hObject, .m_nDamage = 20};
    fire.m_Bullets[0].m_Hits[1] = {.m_vPoint = {0, 100, 0}, .m_hObject = victim->m_hObject, .m_nDamage = 10};
    // The same hit twice in one bullet harms him once: 100 - 10 = 90.
    fire.m_Bullets[0].m_Hits[2] = fire.m_Bullets[0].m_Hits[1];
    host->OnAIClientFire(fire);
    EXPECT_EQ(victim->m_nHealth, 90);
    EXPECT_EQ(weapon.m_nClip, 29);
    const auto shots = Heard<GAMEPROTO_SC_FIRE>(*victim, MSG_SC_FIRE);
    ASSERT_EQ(shots.size(), 1u);
    const auto& hits = shots[0].m_Bullets[0].m_Hits;
    // A refused hit keeps its place in the list and has its point moved far away, so the numbers
    // of the others still fit.
    EXPECT_LT(hits[0].m_vPoint.x, -99000) << "that hit is nowhere";
    EXPECT_GT(hits[2].m_vPoint.x, -99000) << "it harms him once, but is shown";

    // The shot now claims to come from 250 beside the bot, who is at the origin.
    fire.m_vPosition = {250, 0, 0};
    host->OnAIClientFire(fire);
    EXPECT_EQ(victim->m_nHealth, 90) << "too far from the shooter";

    // Puts the position right again, so that the change of sides is the one reason left to refuse
    // the shot.
    fire.m_vPosition = {};
    g_pRoundMgr->m_bTeamChange = true;
    host->OnAIClientFire(fire);
    host->OnAIDamage(
        {.m_nAttacker = 1, .m_nWeaponId = kRifle, .m_nDamage = 10, .m_nDamageType = kDamageShot, .m_nVictim = 8});
    EXPECT_EQ(victim->m_nHealth, 90) << "the sides change";
}

/// Whatever the client says that drives him.
TEST_F(AIHost, ComputerPlayersFightWithWhatTheyHave) {
    bot->m_pWeapon = &Give(*bot, kRifle, kTargetSlotPrimary);
    // Enough health that he survives the whole test, and a loss is never cut short by his death.
    victim->m_nHealth = 1000;
    // Claims 60000 damage each time and returns what he really lost, so the result shows the
    // server's own limit.
    const auto lose = [this](std::uint16_t weapon, int type) {
        const int health = victim->m_nHealth;
        host->OnAIDamage({.m_nAttacker = 1,
                          .m_nWeaponId = weapon,
                          .m_nDamage = 60000,
                          .m_nDamageType = static_cast<std::uint8_t>(type),
                          .m_nVictim = 8});
        return health - victim->m_nHealth;
    };
    // The rifle's record has 25 damage. The exact loss may differ with the place that is hit, but
    // it stays far from the claim.
    EXPECT_LT(lose(kRifle, kDamageShot), 200);
    EXPECT_EQ(lose(kGrenade, kDamageExplosion), 0);
    Give(*bot, kGrenade, kTargetSlotThrowable1);
    // Moves the clock well on, so that the refused try before doesn't matter.
    engine.SetMilliseconds(50000);
    // The grenade does the 60 of its record, even when it is reported as a shot.
    EXPECT_EQ(lose(kGrenade, kDamageShot), 60);
    EXPECT_EQ(lose(kGrenade, kDamageExplosion), 0) << "the same one";
    bot->m_pWeapon = &Give(*bot, kBomb, kTargetSlotBomb);
    EXPECT_EQ(lose(kBomb, kDamageExplosion), 0) << "bombs are planted";
    PutAt(*victim, {90000, 0, 0});
    // Time has passed again, so the refusal comes from the distance and not from the grenade
    // before.
    engine.SetMilliseconds(60000);
    EXPECT_EQ(lose(kGrenade, kDamageExplosion), 0) << "too far away";
}

TEST_F(AIHost, ComputerPlayersThrowOnlyTheGrenadesThatTheyHave) {
    // A CAIObj, unlike the bot of the fixture, which is a plain CCharacter.
    auto& driven = Add<CAIObj>(2, 0);
    RunFrames();
    // One grenade with a single round, in his hand. Each case below begins with a new one, after
    // the last has been used up.
    const auto give = [&] { driven.m_pWeapon = &Give(driven, kGrenade, kTargetSlotThrowable1); };
    // Reports five explosions, three seconds apart, and counts those that hurt. One grenade must
    // give exactly 1, however often it is reported.
    const auto countExplosions = [&] {
        int explosions = 0;
        for (int i = 0; i < 5; ++i) {
            engine.SetMilliseconds(g_pServer->Milliseconds() + 3000);
            victim->m_nHealth = 100;
            host->OnAIDamage({.m_nAttacker = 2,
                              .m_nWeaponId = kGrenade,
                              .m_nDamage = 60,
                              .m_nDamageType = kDamageExplosion,
                              .m_nVictim = 8});
            // He has 100 again before each report, so 40 left means the full 60 of the grenade.
            explosions += victim->m_nHealth == 40;
        }
        return explosions;
    };
    give();
    GAMEPROTO_CS_DAMAGE explosion{
        .m_nWeaponId = kGrenade, .m_nDamage = 10, .m_nDamageType = kDamageExplosion, .m_nAttacker = 2};
    // The victim's client first reports harm to the bot, which it doesn't drive, and then harm to
    // itself. The second counts: 100 - 10 = 90.
    explosion.m_hTarget = bot->m_hObject;
    Request(*victim, &CPlayerObj::OnMsgDamage, explosion);
    EXPECT_EQ(bot->m_nHealth, 100) << "he doesn't drive them";
    explosion.m_bSelf = true;
    Request(*victim, &CPlayerObj::OnMsgDamage, explosion);
    EXPECT_EQ(victim->m_nHealth, 90);
    EXPECT_EQ(countExplosions(), 1) << "nor can he take their grenades away";

    give();
    // The driver says that the hand is empty and another weapon is up before the explosion is
    // reported. The grenade on its way must still count, once.
    host->OnAIChangeWeapon({.m_nPlayer = 2, .m_nSlot = 0, .m_nClip = 0, .m_nOldSlot = kTargetSlotThrowable1});
    EXPECT_EQ(countExplosions(), 1) << "it was in the air when he put his hand down";

    give();
    // The throw takes the round from the clip, so the explosion has to be let through although he
    // has none left.
    host->OnAIClientFire({.m_nPlayer = 2, .m_nWeaponId = kGrenade});
    EXPECT_EQ(countExplosions(), 1) << "that was the throw";

    give();
    // Dying between the throw and the explosion doesn't take the grenade back.
    Hit(*victim, driven, 1000);
    EXPECT_FALSE(driven.m_bAlive);
    EXPECT_EQ(countExplosions(), 1) << "he died as he threw it";
}

TEST_F(AIHost, ComputerPlayersShootNoFasterThanTheirWeapon) {
    auto& driven = Add<CAIObj>(2, 0);
    driven.m_nCharacterKind = kCharacterComputer;
    driven.m_pWeapon = &Give(driven, kRifle, kTargetSlotPrimary);
    RunFrames();
    const auto countHits = [&] {
        int hits = 0;
        for (int i = 0; i < 100; ++i) {
            // Full health before each report, so that any hit shows and he never dies of them.
            victim->m_nHealth = 1000;
            host->OnAIDamage({.m_nAttacker = 2,
                              .m_nWeaponId = kRifle,
                              .m_nDamage = 10,
                              .m_nDamageType = kDamageShot,
                              .m_nVictim = 8});
            hits += victim->m_nHealth < 1000;
        }
        return hits;
    };
    // The clock stands still in the loop, so 23 of the 100 reports is all that had been saved up
    // until then. After 100 ms more it is 4, and not another 23.
    EXPECT_EQ(countHits(), 23) << "a slow line holds back half a second";
    engine.SetMilliseconds(g_pServer->Milliseconds() + 100);
    EXPECT_EQ(countHits(), 4);
}

TEST_F(AIHost, MutantsWeaponsDontHurtMutants) {
    const std::uint16_t kOfKind = kRifle, kOther = kGrenade;
    GetRoomInfo()->nGameType = kGameTypeNano3;
    victim->m_bNano = true;
    host->m_nNanoCharacterId = kNanoUsual;
    auto& kind = const_cast<NanoCharacterBute&>(*GetNanoCharacterBute(kNanoUsual));
    // Makes the rifle the weapon of this kind of mutant. The record is shared, so the old number
    // goes back at the end.
    const std::uint16_t original = std::exchange(kind.NanoSkillWeaponIndex, kOfKind);
    const auto hit = [this](std::uint16_t weapon) {
        host->OnAIDamage(
            {.m_nAttacker = 1, .m_nWeaponId = weapon, .m_nDamage = 10, .m_nDamageType = kDamageShot, .m_nVictim = 8});
        return victim->m_nHealth;
    };
    // He needs both weapons, or a hit could be refused because he doesn't have the weapon.
    Give(*bot, kOfKind, kTargetSlotPrimary);
    Give(*bot, kOther, kTargetSlotThrowable1);
    EXPECT_EQ(hit(kOfKind), 100);
    EXPECT_EQ(hit(kOther), 90);
    kind.NanoSkillWeaponIndex = original;
}

TEST_F(AIHost, BuysWhatTheHostCouldPay) {
    GetRoomInfo()->nGameType = kGameTypeMoneyMatch;
    // Time to buy has to be left, so that money alone decides.
    g_pRoundMgr->GetRespawnInfo(1)->m_fBuyTimeLeft = 5;
    bot->m_nGameMoney = 5000;
    // One short of the price. The bot's own 5000 would be enough, so the refusal shows that the
    // host's money is what counts.
    host->m_nGameMoney = 499;
    host->OnAIBuyWeapon({.m_nPlayer = 1, .m_nWeaponId = kRifle});
    EXPECT_EQ(bot->GetWeaponSlotItem(kTargetSlotPrimary), kNoWeapon);
    host->m_nGameMoney = 500;
    host->OnAIBuyWeapon({.m_nPlayer = 1, .m_nWeaponId = kRifle});
    EXPECT_NE(bot->GetWeaponSlotItem(kTargetSlotPrimary), kNoWeapon);
    // The host must be able to pay, but nothing is taken from him.
    EXPECT_EQ(host->m_nGameMoney, 500);
}

TEST_F(AIHost, MonsterRequestsWaitOnlyWhereTheyAreAnswered) {
    AIServerObjectManager manager;
    g_pAIServerObjectManager = &manager;
    auto& monster = Create<AIServerObject>("CCharacter");
    monster.SetAIIndex(7);
    manager.m_mapAIObjects[7] = &monster;
    host->OnAIAddReq({.m_nAIIndex = 7});
    // In a team match the request for a monster is dropped, though the monster exists.
    EXPECT_TRUE(host->m_PendingAIRequests.empty());
    GetRoomInfo()->nGameType = kGameTypeAI;
    host->OnAIAddReq({.m_nAIIndex = 7});
    host->OnAIAddReq({.m_nAIIndex = 8});
    // Number 7 is known to the manager and waits. Nobody has number 8, so it isn't kept.
    ASSERT_EQ(host->m_PendingAIRequests.size(), 1u);
    EXPECT_EQ(host->m_PendingAIRequests[0].m_hObject, monster.m_hObject);
    // The manager lives on the stack of this test, so the pointer must not outlast it.
    g_pAIServerObjectManager = nullptr;
}

TEST_F(AIHost, ASceneHoldsOnceEverybodyAgrees) {
    AIServerObjectManager manager;
    g_pAIServerObjectManager = &manager;
    manager.m_bSceneAnnounced = true;
    manager.m_SceneViewers = {host->m_hObject, victim->m_hObject};
    // Both viewers are ready, so the agreement of both is needed.
    for (const int slot : {0, 8}) g_pRoundMgr->GetRespawnInfo(slot)->m_bReady = true;
    // Five votes of the host count as one. If votes were just added up, two would be enough for
    // the two viewers.
    for (int i = 0; i < 5; ++i) host->OnCutSceneStop({.m_bAllStop = true});
    EXPECT_FALSE(g_pSShell->m_bEventHold) << "one client says it again and again";
    victim->OnCutSceneStop({.m_bAllStop = false});
    EXPECT_FALSE(g_pSShell->m_bEventHold);
    // The host's vote from before still stands, so this one completes the agreement.
    victim->OnCutSceneStop({.m_bAllStop = true});
    EXPECT_TRUE(g_pSShell->m_bEventHold);
    victim->OnCutSceneStop({.m_bAllStop = false});
    EXPECT_TRUE(g_pSShell->m_bEventHold) << "all start anew";
    g_pSShell->m_bEventHold = false;
    g_pAIServerObjectManager = nullptr;
}
