/*
 * Puts claims on both sides of a limit to the server's checks and looks at the offences counted
 * and at m_bHackReported. One fixture starts a team match among walls with a single player, and a
 * second one adds the wall option and a way to shoot. The tests change options in place, because
 * the checks read the same object, and CheatFixture restores it afterwards. HackWallHack and
 * HackSoccer return true for an acceptable claim, the HackEdit checks for a refused one, so look
 * up the meaning before changing an expectation.
 */
#include "character/damage_types.h"
#include "equipment/weapon_item.h"
#include "protocol/cheat.h"
#include "protocol/damage.h"
#include "protocol/fire.h"
#include "protocol/nano.h"
#include "protocol/weapon.h"
#include "tests/cheat/cheat_fixture.h"
#include "tests/support/allocations.h"

#include <unistd.h>
#include <filesystem>
#include <fstream>
#include <limits>

namespace {

// Every ordered comparison with it is false, so a check written as "distance > maximum" would let
// it through.
constexpr float kNotANumber = std::numeric_limits<float>::quiet_NaN();

// Textures of the sample.
constexpr std::uint32_t kConcrete = 1;  // lets bullets through where it is thin
constexpr std::uint32_t kWood = 2;      // everywhere
constexpr std::uint32_t kMetal = 3;     // nowhere

struct Claims : CheatFixture {
    void SetUp() override {
        StartFight(kGameTypeTeamMatch, Walls());
        player = &AddPlayer(0, 0);
    }
    /// Seen from the middle: two of metal to the east, one of wood to the west, a thin and a thick one of concrete to
    /// the north and south.
    static host::Level Walls() {
        // The two concrete slabs are 19 and 21 cm thick, one on each side of what a bullet still
        // gets through.
        host::Level level;
        level.boxes = {{{500, 0, -50}, {520, 300, 50}, kMetal},
                       {{620, 0, -50}, {640, 300, 50}, kMetal},
                       {{-520, 0, -50}, {-500, 300, 50}, kWood},
                       {{-50, 0, 500}, {50, 300, 519}, kConcrete},
                       {{-50, 0, -521}, {50, 300, -500}, kConcrete}};
        return level;
    }

    Fighter* player = nullptr;
};

struct WallCheck : Claims {
    void SetUp() override {
        Claims::SetUp();
        option = &Activate<CWallHackOption>();
    }
    // True if the shot is accepted. It flies level at a height of 100, inside the 300 of the
    // walls, from the middle to the given point.
    bool Shoot(float x, float z = 0) {
        return HackWallHack::OnReceiveShotPacket(player, kRifle, {0, 100, 0}, {x, 100, z});
    }

    CWallHackOption* option = nullptr;
};

}  // namespace

TEST_F(WallCheck, CountsTheWallsOnTheLine) {
    option->m_HostCheckMatchType = {kGameTypeTeamMatch};
    HackWallHack::InitPlayer(player);
    // With none allowed, 600 lies behind one metal wall and is refused. 700 lies behind both, so
    // it needs an allowance of 2. Wood and the thin concrete don't count at all. The three
    // refusals are the three offences expected below.
    const struct {
        float x, z;
        int allowed;
        bool isFree;
    } cases[] = {{499, 0, 0, true}, {600, 0, 0, false}, {600, 0, 1, true}, {700, 0, 1, false},
                 {700, 0, 2, true}, {-700, 0, 0, true}, {0, 700, 0, true}, {0, -700, 0, false}};
    for (const auto& [x, z, allowed, isFree] : cases) {
        option->m_nMaxSolidWallCount = allowed;
        EXPECT_EQ(Shoot(x, z), isFree) << x << ", " << z << ", allowed " << allowed;
    }
    EXPECT_EQ(player->m_WallHackInfo.m_nOffences, 3);

    option->m_nMaxSolidWallCount = 0;
    option->m_fDistValue = 2;
    // The metal begins at 500. Less 10 cm, a shot to 509 ends at 499 in front of it, and one to
    // 511 ends at 501 inside it.
    EXPECT_TRUE(Shoot(509)) << "10 cm before the end don't count";
    EXPECT_FALSE(Shoot(511));
    EXPECT_EQ(CountAllocations([&] { Shoot(0, 700); }), 0);
}

TEST_F(WallCheck, AnswersCountOnceAShotWasMarked) {
    option->m_ClientCheckMatchType = {kGameTypeTeamMatch};
    option->m_nMinUserCount = 4;
    // The last entry stays null until the fourth player joins, so nobody may answer for it before
    // that.
    std::array<Fighter*, 3> others{};
    for (std::uint8_t slot = 1; slot < 3; ++slot) others[slot - 1] = &AddPlayer(slot, 1);
    HackWallHack::InitPlayer(player);
    // One round: a shot that ends before any wall, its broadcast, then the answers. The result
    // tells whether the broadcast was marked for the other clients to verify.
    const auto shootAndAnswer = [&](std::initializer_list<int> responders) {
        GAMEPROTO_SC_FIRE broadcast;
        Shoot(100);
        HackWallHack::RecordShotPosition(player, broadcast, {0, 100, 0});
        for (const int responder : responders) HackWallHack::OnVerificationAck(others[responder], 0);
        return broadcast.m_bExactPoints;
    };
    EXPECT_FALSE(shootAndAnswer({0, 1})) << "too few players";
    EXPECT_EQ(player->m_WallHackInfo.m_nOffences, 0);
    others[2] = &AddPlayer(3, 0);
    EXPECT_TRUE(shootAndAnswer({0, 0}));
    EXPECT_EQ(player->m_WallHackInfo.m_nOffences, 0) << "one of four, twice";
    // A second player makes it two of four, which is enough. The repeated answer of the first one
    // added nothing.
    HackWallHack::OnVerificationAck(others[1], 0);
    EXPECT_EQ(player->m_WallHackInfo.m_nOffences, 1);
    for (Fighter* const other : others) HackWallHack::OnVerificationAck(other, 0);
    EXPECT_EQ(player->m_WallHackInfo.m_nOffences, 1) << "that shot is dealt with";
}

TEST_F(Claims, TheBallLandsWhereItCan) {
    auto& option = Activate<CSoccerHackOption>();
    option.m_fBallDropDistanceMax = 500;
    EXPECT_TRUE(HackSoccer::CheckDropDistance(player, {9999, 0, 0})) << "nobody has thrown it";
    // The drop is remembered at x = 100, so 600 is exactly the 500 allowed and still passes.
    // Before OnDropBall there is no point to measure from, and any landing is accepted.
    PutAt(*player, {100, 0, 0});
    HackSoccer::OnDropBall(player);
    const struct {
        float x;
        bool isAllowed;
    } cases[] = {{600, true}, {600.1f, false}, {kNotANumber, false}};
    for (const auto& [x, isAllowed] : cases) {
        EXPECT_EQ(HackSoccer::CheckDropDistance(player, {x, 0, 0}), isAllowed) << x;
    }
    EXPECT_EQ(player->m_SoccerHackInfo.m_nOffences, 2);

    option.m_fBallCatchDistanceMax = 50;
    EXPECT_TRUE(HackSoccer::CheckCatchDistance(player, {150, 0, 0}));
    EXPECT_FALSE(HackSoccer::CheckCatchDistance(player, {151, 0, 0}));
    // A goal lifts the catch limit: the same 151 that was just refused now passes.
    player->m_SoccerHackInfo.m_bGoal = true;
    EXPECT_TRUE(HackSoccer::CheckCatchDistance(player, {151, 0, 0}));
}

TEST_F(Claims, WeaponsArePickedUpFromNearby) {
    auto& option = Activate<CEditHackOption>();
    option.m_fDistTolerance = 100;
    option.m_nLimitCountGetWeapon = 2;
    CWeapon& weapon = *GetWeapon(CreateWeapon(kRifle, 0));
    weapon.m_bDropped = true;
    auto& item = dynamic_cast<CWeaponItem&>(*g_pServer->ObjectOf(weapon.m_hWorldObject));
    // The distance is taken from this field: the item itself isn't moved between the two claims,
    // yet the answer changes.
    weapon.m_vDropPosition = {100, 0, 0};
    EXPECT_FALSE(HackEdit::CheckWeaponPickup(player, item));
    weapon.m_vDropPosition = {101, 0, 0};
    // Each pickup from 101 is refused, but a limit of 2 forgives the first two, and the third is
    // reported.
    for (const bool isReported : {false, false, true}) {
        EXPECT_TRUE(HackEdit::CheckWeaponPickup(player, item));
        EXPECT_EQ(player->m_bHackReported, isReported);
    }
}

TEST_F(Claims, AboutOthersAreNotBelievedOfOneAlone) {
    const std::array others{&AddPlayer(1, 0), &AddPlayer(2, 1)};
    Activate<CEditHackOption>().m_fWeaponPickupDist = 100;
    const GAMEPROTO_CS_DROPPED_WEAPONHACKCHECK accusation{.m_nPlayer = 0, .m_vPickedUp = {5000, 0, 0}};
    // Five accusations from one player weigh as much as one. It takes a second accuser to have the
    // player reported.
    for (int i = 0; i < 5; ++i) HackEdit::OnDroppedWeaponCheck(others[0], accusation);
    EXPECT_FALSE(player->m_bHackReported);
    HackEdit::OnDroppedWeaponCheck(others[1], accusation);
    EXPECT_TRUE(player->m_bHackReported) << "two of three say so";

    auto& option = Activate<CDamageHackOption>();
    option.m_fMaxDist = 100;
    option.m_nMaxHUMANCount = 1;
    // The sender names player 2 as the attacker, with a source far beyond the distance allowed.
    // With a count of 1 the first such message is enough, and it falls back on the sender.
    Request(*others[0], &CPlayerObj::OnMsgDamage,
            GAMEPROTO_CS_DAMAGE{.m_nWeaponId = kGrenade,
                                .m_nDamage = 1,
                                .m_nDamageType = kDamageExplosion,
                                .m_nAttacker = 2,
                                .m_bSelf = true,
                                .m_vSourcePos = {90000, 0, 0}});
    EXPECT_FALSE(others[1]->m_bHackReported);
    EXPECT_TRUE(others[0]->m_bHackReported) << "he answers for what he says";
}

TEST_F(Claims, ValuesOfAClientAreNumbersInTheirRange) {
    auto& option = Activate<CEditHackOption>();
    option.m_nBoostingDamageGap = 500;
    // True means refused here. With a gap of 500 a boost of 9500 passes and 9499 doesn't, while
    // another skill may have 9499.
    EXPECT_FALSE(HackEdit::CheckBoostingDamage(player, kBoostSkill, 9500));
    EXPECT_FALSE(HackEdit::CheckBoostingDamage(player, kThrowSkill, 9499));
    EXPECT_TRUE(HackEdit::CheckBoostingDamage(player, kBoostSkill, 9499));
    player->m_bHackReported = false;
    EXPECT_FALSE(HackEdit::CheckNaNVector(player, {1, 2, 3}));
    EXPECT_FALSE(player->m_bHackReported);
    EXPECT_TRUE(HackEdit::CheckNaNVector(player, {1, kNotANumber, 3}));
    EXPECT_TRUE(player->m_bHackReported);
}

TEST_F(Claims, ResourceListsAreCompared) {
    // The process number keeps test runs that overlap from sharing a folder.
    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("resource-list-" + std::to_string(getpid()));
    std::filesystem::create_directories(folder);
    const std::vector<std::uint16_t> own(100, 7);
    // The stream is a temporary, so the file is closed and complete before anything reads it.
    std::ofstream(folder / "RezList.bin", std::ios::binary)
        .write(reinterpret_cast<const char*>(own.data()), static_cast<std::streamsize>(own.size() * 2));
    engine.SetDataFolders({folder});
    Activate<CEditHackOption>().m_bRezBinaryCheck = true;

    GAMEPROTO_CS_CHECK_TEX message;
    message.m_Records.resize(10);
    for (auto& record : message.m_Records) record.fill(7);
    message.m_Records[9][0] = 8;  // the last two don't matter
    // Sends the records with a count that may differ from how many there are, and starts from a
    // cleared flag each time.
    const auto isReported = [&](int count) {
        player->m_bHackReported = false;
        message.m_nRecordCount = static_cast<std::int16_t>(count);
        HackEdit::CheckRezList(player, message);
        return player->m_bHackReported;
    };
    EXPECT_FALSE(isReported(10));
    EXPECT_TRUE(isReported(11));
    // Of ten records the first eight are compared, so index 7 is the last one where a difference
    // matters.
    message.m_Records[7][9] = 8;
    EXPECT_TRUE(isReported(10));
    // Ten are announced and three are held. Those three match, so nothing is reported.
    message.m_Records.resize(3);
    EXPECT_FALSE(isReported(10)) << "what the message doesn't hold isn't read";
    std::filesystem::remove_all(folder);
}
