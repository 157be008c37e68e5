/*
 * Hurts, kills and spares players in a running match and checks what they are told and what stays
 * on their objects. Hits are reported straight to the attacker, without a shot, so that damage and
 * kills are exact. Tests that need two players take slot 0 for the one under test and slot 8 for
 * his enemy. Messages are read back from what the engine has recorded for each client.
 */
#include "character/damage_types.h"
#include "data/weapon_bute.h"
#include "protocol/damage.h"
#include "protocol/items.h"
#include "tests/player/life_fixture.h"

namespace {

constexpr std::uint16_t kRifle = 1, kScope = 2, kPistol = 3;

struct PlayerDeath : LifeFixture {
    // The place of a text in the list is the weapon's id: 1 goes into slot 0, 2 names 1 as its
    // main weapon, and 3 goes into slot 1.
    PlayerDeath() : LifeFixture({"", "(TargetSlot 0)", "(TargetSlot 0) (MainWeaponIndex 1)", "(TargetSlot 1)"}) {}

    /// Reports a hit as the attacker's shot does.
    static void Report(CPlayerObj& attacker, CCharacter& victim, int damage, bool killed = false) {
        // The victim's deaths are read at the time of the report and tell his lives apart. A test
        // begins a new life for him by raising that score.
        attacker.RecordHit({.m_Name = victim.GetName(),
                            .m_nDamage = damage,
                            .m_bKilled = killed,
                            .m_nWeaponId = kRifle,
                            .m_nVictimDeaths = static_cast<std::uint32_t>(victim.m_tScore[kScoreDeaths]),
                            .m_pVictim = &victim});
    }
};

TEST_F(PlayerDeath, ShowsThePlayerWhatHeHasDone) {
    StartFight(kGameTypeTeamMatch);
    CPlayerObj& player = AddPlayer(0, 0);
    CPlayerObj& enemy = AddPlayer(8, 1);
    Report(player, enemy, 60);
    Report(player, enemy, 60, true);
    // The two hits of 60 belong to life 0 and share one record of 120 with one kill. From here the
    // victim is in life 1, so the 5 opens a record of its own in front, and the sum is 125.
    enemy.m_tScore[kScoreDeaths] = 1;
    Report(player, enemy, 5);
    player.m_tMatchRecord.m_nShotsFired = 4;
    player.m_tMatchRecord.m_nShotsHit = 3;
    player.m_tMatchRecord.m_nHeadshots = 1;
    // Three hits of four shots make 75 percent, and one headshot in four kills makes 25.
    player.m_nLifeKills = 4;
    // While he lives the hits are only collected; OnDeath sends them.
    EXPECT_EQ(CountHeard(player, MSG_SC_HITINFO), 0u);
    player.OnDeath(nullptr, {});

    const auto death = Heard<GAMEPROTO_SC_YOUDEAD>(player, MSG_SC_YOUDEAD);
    ASSERT_EQ(death.size(), 1u);
    EXPECT_FALSE(death[0].m_hKiller);
    EXPECT_EQ(death[0].m_nRoomTime, 65535);
    EXPECT_FALSE(death[0].m_bWeaponScannable);
    const auto statistics = Heard<GAMEPROTO_SC_HITINFO>(player, MSG_SC_HITINFO);
    ASSERT_EQ(statistics.size(), 1u);
    EXPECT_EQ(statistics[0].m_fAccuracy, 75.0f);
    EXPECT_EQ(statistics[0].m_fKillPercentage, 25.0f) << "of his kills hit the head";
    const auto& hits = statistics[0].m_Hits;
    EXPECT_EQ(hits[0].m_nDamage, 5) << "the newest first; each life for itself";
    EXPECT_EQ(hits[1].m_nDamage, 120);
    EXPECT_EQ(hits[1].m_nKills, 1);
    EXPECT_STREQ(hits[1].m_szName, "player8");
    // The message has more places than there are records, and an unused one is marked by
    // kNoWeapon.
    EXPECT_EQ(hits[2].m_nWeaponId, kNoWeapon);
    EXPECT_EQ(player.m_nDamageDealt, 125);

    Report(player, enemy, 5);
    // One message came with the death, the other with this single hit.
    EXPECT_EQ(CountHeard(player, MSG_SC_HITINFO), 2u) << "a dead player hears of it at once";
}

TEST_F(PlayerDeath, RemembersTheLastTenVictims) {
    StartFight(kGameTypeTeamMatch);
    CPlayerObj& player = AddPlayer(0, 0);
    CPlayerObj& enemy = AddPlayer(8, 1);
    // The victim's deaths run from 0 to 11, so twelve records compete for ten places and those of
    // 0 and 1 fall out; the oldest left is 2. Twice 30000 would be 60000, which does not fit a
    // signed 16-bit number, so the sum stops at 32767.
    for (int i = 0; i < 12; ++i) {
        enemy.m_tScore[kScoreDeaths] = i;
        Report(player, enemy, 30000);
        Report(player, enemy, 30000);
    }
    ASSERT_EQ(player.m_HitRecords.size(), 10u);
    EXPECT_EQ(player.m_HitRecords.back().m_nVictimDeaths, 2u);
    EXPECT_EQ(player.m_HitRecords.front().m_Statistics.m_nDamage, 32767) << "never below zero";
}

TEST_F(PlayerDeath, IsPutOffWhileThePlayerIsImmortal) {
    StartFight(kGameTypeWave);
    CPlayerObj& player = AddPlayer(0, 0);
    CPlayerObj& enemy = AddPlayer(8, 1);
    player.m_bImmortal = true;
    player.OnDeath(&enemy, {.m_nDamage = 44});
    EXPECT_TRUE(player.m_bAlive);
    // Killer and damage are kept for later, while nothing is sent and he stays alive.
    EXPECT_EQ(player.m_hDeferredKiller, enemy.m_hObject);
    EXPECT_EQ(player.m_tDeferredDeath.m_nDamage, 44);
    EXPECT_TRUE(engine.sent.messages.empty());
}

TEST_F(PlayerDeath, OffersTheKillersWeaponOnce) {
    StartFight(kGameTypeTeamMatch);
    CPlayerObj& player = AddPlayer(0, 0);
    CPlayerObj& enemy = AddPlayer(8, 1);
    UserInfo& user = *GetUserInfoSlot(0);
    // Clears the former offer first, so that each call is judged by itself.
    const auto offer = [&](CCharacter* killer, std::uint16_t weaponId) {
        user.nScanWeapon = kNoWeapon;
        return player.OfferKillerWeaponForScan(killer, GetWeaponBute(weaponId));
    };
    EXPECT_FALSE(offer(&enemy, kRifle)) << "nobody has brought it along";
    // The killer must have the weapon in a bag, and a place in bag 4 is enough.
    GetUserInfoSlot(8)->tBag[4].anWeapon[0] = kRifle;
    EXPECT_TRUE(offer(&enemy, kRifle));
    EXPECT_EQ(user.nScanWeapon, kRifle);
    EXPECT_TRUE(offer(&enemy, kScope));
    EXPECT_EQ(user.nScanWeapon, kRifle) << "the main weapon";
    EXPECT_FALSE(offer(&enemy, kPistol));
    EXPECT_FALSE(offer(&player, kRifle)) << "his own";
    EXPECT_FALSE(offer(&enemy, 0xFFFF));
    // Killer and weapon would do as before, so the refusal comes from the game type alone.
    for (const int type : {kGameTypeNano, kGameTypeAI, kGameTypeWave, kGameTypeWeaponMaster}) {
        GetRoomInfo()->nGameType = type;
        EXPECT_FALSE(offer(&enemy, kRifle)) << type;
    }

    GetRoomInfo()->nGameType = kGameTypeTeamMatch;
    const int size = GetWeaponTableSize();
    for (int i = 0; i < 5; ++i) EXPECT_TRUE(offer(&enemy, kRifle));
    EXPECT_EQ(GetWeaponTableSize(), size) << "an offer leaves no weapon behind";

    user.tBag[2].anWeapon[0] = kRifle;
    // The state after a scan: the rifle lies in bag 2, and the backup remembers the pistol that
    // was there. The next offer puts the pistol back and uses up the backup.
    user.tBagBackup = {.bValid = true, .nBag = 2, .nSlot = 0, .tBag = {.anWeapon = {kPistol}}};
    offer(&enemy, kRifle);
    EXPECT_EQ(user.tBag[2].anWeapon[0], kPistol) << "a scan lasts for one life";
    EXPECT_FALSE(user.tBagBackup.bValid);
}

TEST_F(PlayerDeath, LeavesThePlayerTheWeaponOfHisCharacter) {
    StartFight(kGameTypeTeamMatch);
    CPlayerObj& player = AddPlayer(0, 0);
    player.m_nVVIPWeapon = CreateWeapon(kPistol, 0);
    player.m_nCharacterWeapon = CreateWeapon(kPistol, 0);
    // A released place shows in the handle that CreateWeapon returns next. The character's pistol
    // gives its handle back at death; the one in m_nVVIPWeapon keeps its own.
    const std::uint16_t other = player.m_nCharacterWeapon;
    player.OnDeath(nullptr, {});
    EXPECT_EQ(player.m_nCharacterWeapon, kNoWeapon);
    EXPECT_EQ(CreateWeapon(kPistol, 1), other);
    EXPECT_NE(CreateWeapon(kPistol, 1), player.m_nVVIPWeapon) << "nobody else gets it";
}

TEST_F(PlayerDeath, InTheTimeWithoutDeathOnlyWarpsWhoFell) {
    StartFight(kGameTypeTeamMatch);
    const struct {
        std::uint8_t slot;
        int start;
    } cases[] = {{0, 16}, {7, 30}, {9, 19}, {15, 31}};
    for (const auto& expected : cases) {
        CPlayerObj& player = AddPlayer(expected.slot, 0);
        ObjectCreateInfo info;
        info.name = "GameStartPoint" + std::to_string(expected.start);
        // The start's number is also its x coordinate, so the first float of the warp tells which
        // start was chosen.
        info.position = {static_cast<float>(expected.start), 0, 0};
        Create<BaseClass>("BaseClass", info);
        player.m_nHealth = 1;
        player.OnPlayerNoDie(nullptr, {.m_nDamageType = kDamageShot});
        EXPECT_EQ(player.m_nHealth, 100);
        EXPECT_EQ(CountHeard(player, MSG_SC_PLAYER_WARP), 0u);
        player.OnPlayerNoDie(nullptr, {.m_nDamageType = kDamageFall});
        std::vector<MessageReader> warps = Heard(player.m_hClient, MSG_SC_PLAYER_WARP);
        ASSERT_EQ(warps.size(), 1u) << int{expected.slot};
        EXPECT_EQ(warps[0].ReadFloat(), expected.start);
    }
}

}  // namespace
