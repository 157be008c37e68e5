// The layout of the messages that matter most, byte for byte. Clients that are out there speak it: a class that no
// longer writes these bytes is wrong, even if it reads back what it has written.

#include "protocol/combat.h"
#include "protocol/damage.h"
#include "protocol/fire.h"
#include "protocol/movement.h"
#include "protocol/pickups.h"
#include "protocol/player.h"
#include "protocol/player_motion.h"
#include "protocol/presence.h"
#include "protocol/round.h"
#include "protocol/throwing.h"
#include "protocol/weapon.h"

#include <gtest/gtest.h>
#include <numeric>

namespace {

// Four different bytes, so a changed byte order shows. Handles go out lowest byte first, as 44 33
// 22 11.
constexpr HOBJECT kObject{0x11223344};
// Weapon parts don't go out like a handle: the expected texts hold 11 33 22 44, with the two
// middle bytes swapped, so writing this value as a plain 32-bit number would fail.
constexpr std::uint32_t kPart = 0x44332211;

// Takes eight bits at a time and writes each group as two digits, high half first. A message
// needn't end on a byte: GAMEPROTO_SC_GUNDIRROT has 16 + 5 + 64 = 85 bits, so its last group has
// five, and the missing upper bits show as zeros.
std::string ToHex(MessageReader message) {
    std::string text;
    // Counts down by the size of the group just read. Taking off a flat 8 would wrap the unsigned
    // count past zero on a short last group, and the loop would not end.
    for (std::size_t bits = message.BitCount(); bits > 0; bits -= std::min<std::size_t>(bits, 8)) {
        const std::uint32_t byte = message.ReadBits(static_cast<unsigned>(std::min<std::size_t>(bits, 8)));
        for (const std::uint32_t half : {byte >> 4, byte & 15}) text += "0123456789abcdef"[half];
    }
    return text;
}

// Checks both directions against one text: the packed message must give these bytes, and a fresh
// message that has read them must give them again when packed. Bytes are compared, not members, so
// a value that is clamped on the way out passes. A member that reading drops only shows if it
// differs from its default, so fill in telling values when adding a case.
template <class Message>
void Expect(MessageNumber number, Message message, std::string_view bytes) {
    SCOPED_TRACE(GetMessageName(number));
    // The header is a 5-bit mark followed by the sequence, so 0x21 lies across two bytes: mark
    // 0x15 and the low bits 001 make 35, and the high bits 00100 are the low end of the next byte,
    // seen as 04, 24 or 64.
    if constexpr (std::derived_from<Message, GAMEPROTO_CS_COMMON<Message>>)
        message.m_nSequence = 0x12;  // travels as 21
    const MessageWriter written = Pack(number, message);
    EXPECT_EQ(ToHex(written), bytes);

    Message read;
    MessageReader reader = written;
    // Pack puts the 16-bit number in front, and Read begins behind it.
    reader.ReadBits(16);
    EXPECT_TRUE(read.Read(reader));
    EXPECT_EQ(ToHex(Pack(number, read)), bytes);
}

TEST(MessageBytes, Movement) {
    // The check byte isn't the end here: the reference, the move state and the height follow it.
    // It starts at bit 16 + 13 + 1 + 96 + 96 + 13 = 235 and ends before 243, so 4.0f begins three
    // bits into the byte 03 and shows as 00000402 behind it.
    Expect(MSG_CS_VELANDROT,
           GAMEPROTO_CS_VELANDROT{.m_bHasVelocity = true,
                                  .m_vVelocity = {1, -2, 0.5f},
                                  .m_vPosition = {100, 200, -300},
                                  .m_bRelay = true,
                                  .m_nInterval = 1000,
                                  .m_bSpare = true,
                                  .m_vReference = {4, 5, 6},
                                  .m_bMoveState = true,
                                  .m_fHeight = 7.5f},
           "030035240000e00f000000300000c00f0000b2100000d2100080e570e8770300000402000005020000060a00000f04");
    // Two angles travel, not three: 16 + 13 + 64 + 8 = 101 bits make these 13 bytes, with the
    // check byte last.
    Expect(MSG_CS_GUNDIRROT, GAMEPROTO_CS_GUNDIRROT{.m_vAngles = {0.25f, -3.5f, 0}}, "1b0035040000d00700000c980f");
    // There is no header, so the body starts with the player in five bits. kNoPlayer sets them all
    // and shows as 1f; 0.25f then begins five bits into a byte, as in the message above, and gives
    // the same d007.
    Expect(MSG_SC_GUNDIRROT, GAMEPROTO_SC_GUNDIRROT{.m_nPlayer = kNoPlayer, .m_vAngles = {0.25f, -3.5f, 0}},
           "30001f0000d00700000c18");
    Expect(MSG_SC_VELOCITY,
           GAMEPROTO_SC_VELOCITY{.m_vPosition = {10, 20, 30},
                                 .m_Velocity = LTVector{3000, -3000, 100},
                                 .m_nPlayer = 3,
                                 .m_bSpeedCheck = true},
           "340001004082000040830000e083fe020b865801");
    // The tracker has two bits and knows no 5, so it goes out as 2: the byte 0a ends in binary 10.
    // The rate starts in the upper half of that byte.
    Expect(MSG_SC_ANIM,
           GAMEPROTO_SC_ANIM{.m_nAnimation = 300,
                             .m_nTracker = 5,
                             .m_bLooping = true,
                             .m_fRate = 1.5f,
                             .m_nPlayer = 4,
                             .m_bInZone = true,
                             .m_nClientValue = 8},
           "36002c010a0000fc432200");
}

TEST(MessageBytes, Shots) {
    // The weapon id begins at bit 37, behind the header and the check byte, so its bytes 03 and 02
    // sit five bits up and show as 60 and 40.
    GAMEPROTO_CS_CLIENTFIRE shot{.m_nBulletCount = 1,
                                 .m_nWeaponId = 0x0203,
                                 .m_vPosition = {1, 2, 3},
                                 .m_vDirection = {0, 0, 1},
                                 .m_bKnifeAttack = true,
                                 .m_nAttackVariant = 9,
                                 .m_nClientValue = 10,
                                 .m_bCombo = true,
                                 .m_nFireTime = 11,
                                 .m_nAttackKind = 12,
                                 .m_nBurstCount = 13,
                                 .m_fViewAngles = {0.5f, 0.25f},
                                 .m_fViewChanges = {-0.5f, -0.25f},
                                 .m_bShotFlagA = true,
                                 .m_nDamageSum = 35,
                                 .m_nNodeSum = 0x10001};
    shot.m_Bullets[0].m_nHitCount = 1;
    // The only hit of the only bullet. Its 35 and 0x10001 are the same values as m_nDamageSum and
    // m_nNodeSum above; keep them in step when changing the hit.
    shot.m_Bullets[0].m_Hits[0] = {{4, 5, 6}, {0, 1, 0}, 2, {0xABCD}, 35, 0x10001, 7, 8};
    Expect(MSG_CS_CLIENTFIRE, shot,
           "210035246040000000f007000000080000080800000000000000000000f0270000001008000014080000180800000000"
           "0000f00700000040a0791500600420002000e000000160022c01050000800b00181a0000007e0000007d0000007e0100"
           "007dffff010000000000000000000000faffffff1f010000000000000800080000000000e007");

    GAMEPROTO_SC_FIRE fire{.m_nPlayer = 2,
                           .m_hShooter = kObject,
                           .m_nWeaponId = 205,
                           .m_vDirection = {0, 0, 1},
                           .m_nBulletCount = 1,
                           .m_nItemEffect11 = 11,
                           .m_nItemEffect94 = 94,
                           .m_bBroadcastFlag = true,
                           .m_vPosition = {7, 8, 9},
                           .m_bChargeShot = true,
                           .m_vCharge = {0, 0, -1},
                           .m_bShotFlagB = true};
    fire.m_Bullets[0].m_nHitCount = 2;
    fire.m_Bullets[0].m_Hits[0] = {{1, 2, 3}, {0, 1, 0}, 6, {0xABCD}, 0, 1};
    fire.m_Bullets[0].m_Hits[1] = {{4, 5, 6}, {1, 0, 0}, 0, {}, 0, 17};
    Expect(MSG_SC_FIRE, fire,
           "31000244332211cd0000000000000000000000803f410000007f0000008000008080000000000000007f000000004c68"
           "5e0500000000040200000502000006020000fc01000000000000000011000000c082d77f0000702000008020000088a0"
           "0000000000000000000080bf02");
    // The fields follow the 13 header bits directly and the check byte comes last. 1.0f, which is
    // 0000803f on whole bytes, starts at bit 29 and shows as 0000f007.
    Expect(MSG_CS_THROWGRENADE,
           GAMEPROTO_CS_THROWGRENADE{
               .m_vPosition = {1, 2, 3}, .m_vVelocity = {4, 5, 6}, .m_nWeaponId = 0x0203, .m_bFlag = true},
           "3d0035040000f007000000080000080800001008000014080000186840e022");
    // Position and velocity stand on whole bytes, but m_fRoundTime starts one bit into a byte:
    // 1.5f would be 0000c03f and shows as 0000807f.
    Expect(MSG_SC_THROWGRENADE,
           GAMEPROTO_SC_THROWGRENADE{.m_vPosition = {1, 2, 3},
                                     .m_vVelocity = {4, 5, 6},
                                     .m_nWeaponId = 205,
                                     .m_nPlayer = 2,
                                     .m_fRoundTime = 1.5f,
                                     .m_fValueA = 2.5f,
                                     .m_fValueB = 3.5f,
                                     .m_bFlagB = true,
                                     .m_nCreateTime = 123456,
                                     .m_nBurstIndex = 7},
           "3e000000803f0000004000004040000080400000a0400000c040cd00020000807f000040800000c0800289070038f003");
}

TEST(MessageBytes, LifeAndDeath) {
    // Damage and its type take one byte each, 25 and 01, the weapon id two: 300 is 0x012c and goes
    // out as 2c01.
    Expect(MSG_SC_DAMAGE,
           GAMEPROTO_SC_DAMAGE{
               .m_nAttacker = 4, .m_vSourcePos = {1, 2, 3}, .m_nDamage = 37, .m_nDamageType = 1, .m_nWeaponId = 300},
           "0f00040000803f000000400000404025012c0100");
    // The ff behind the victim's 02 isn't set here. Defaults are part of the expected bytes, so
    // changing one in the class breaks this test.
    Expect(MSG_SC_PLAYERDIE,
           GAMEPROTO_SC_PLAYERDIE{.m_hVictim = kObject,
                                  .m_nVictim = 2,
                                  .m_nDamageType = 4,
                                  .m_nWeaponId = 205,
                                  .m_nHitNode = 1,
                                  .m_nKillStreak = 3,
                                  .m_bFirstKill = true,
                                  .m_bDecisive = true,
                                  .m_bItemHeadshot = true,
                                  .m_fRespawnTime = 5,
                                  .m_bAnnounced = true,
                                  .m_nRewardScore = 700,
                                  .m_nRewardKind = 6,
                                  .m_nRewardValue = -7,
                                  .m_nAchievements = 10,
                                  .m_nKillAnimation = -8,
                                  .m_bSubWeapon = true,
                                  .m_nStageCounts = {11, -12},
                                  .m_nLoadout = 13,
                                  .m_bReportOnDeath = true},
           "38004433221102ff0400cd000103fdf7ffffff1f000014485e01000083fc7f05000000fc1600e8ff1b02");
    // One clear bit stands in front of the body, so the fields behind it show doubled: player 2 as
    // 04, code 3 as 06, the handle as 0x22446688, lowest byte first.
    Expect(MSG_SC_PLAYERRESPAWN,
           GAMEPROTO_SC_PLAYERRESPAWN{.m_nPlayer = 2,
                                      .m_nRespawnCode = 3,
                                      .m_hPlayer = kObject,
                                      .m_vPosition = {1, 2, 3},
                                      .m_nStock = 4,
                                      .m_nTeamSlots = {5, 6},
                                      .m_bRage = true},
           "39000406886644220000007f0000008000008080080000000a0c02");
    // Behind the rotation the fields sit two bits up and show four times their value: 4 lives as
    // 10, the seed 99 as 8c01, 5 extra lives as 14.
    Expect(MSG_SC_RESPAWN,
           GAMEPROTO_SC_RESPAWN{.m_bResumed = true,
                                .m_vPosition = {1, 2, 3},
                                .m_rRotation = {0, 0.5f, 0, 0.75f},
                                .m_nLives = 4,
                                .m_nRevivesLeft = -1,
                                .m_nRecordSlots = {2, 3},
                                .m_nRandomSeed = 99,
                                .m_nExtraLives = 5,
                                .m_bChargeWeapons = true,
                                .m_bItemEffect43 = true},
           "2000020000fe000000000100000101000000000000fc00000000000000fd10000000fcff0b0c8c01000014000000140d");
}

TEST(MessageBytes, Weapons) {
    // Clip 25 sits five bits up and shows as 2003, which is 25 * 32 = 0x0320. The single bit of
    // m_bKnife moves the weapon handle behind it to six bits up.
    Expect(MSG_CS_REQ_CHANGEWEAPON,
           GAMEPROTO_CS_REQ_CHANGEWEAPON{.m_nSlot = kTargetSlotThrowable1,
                                         .m_nClip = 25,
                                         .m_nOldSlot = 1,
                                         .m_nFireBanTime = 600,
                                         .m_bKnife = true,
                                         .m_nWeaponHandle = 0x1234},
           "06003564200320004b0000208d0400801f");
    // Eight slots of 17 bits, an id and its flag, fill exactly 17 bytes. The clear flag of 101
    // moves 102 up by one bit, to cc00. The six slots that aren't set go out as ffff with a clear
    // flag, not as zeros, which gives the long run of ones. Behind it the bag flag and bag 2 share
    // the byte 05.
    Expect(MSG_SC_SET_WEAPONSLOT,
           GAMEPROTO_SC_SET_WEAPONSLOT{.m_nSlot = 1,
                                       .m_Slots = {{{101, false}, {102, true}}},
                                       .m_bBagChanged = true,
                                       .m_nBag = 2,
                                       .m_nOptionFlags = 0x01020304,
                                       .m_fChangeTime = 1.5f,
                                       .m_nValue = 7,
                                       .m_nParts = {kPart},
                                       .m_bLinkMode = true},
           "0e00016500cc00fefffbfff7ffefffdfffbfff7f05080604020000807f0e000000226644880000000000000000000000"
           "0000000000b407");
    Expect(MSG_SC_SHOTINFO,
           GAMEPROTO_SC_SHOTINFO{.m_nWeaponHandle = 0x0102,
                                 .m_nClip = 30,
                                 .m_nMaxClip = 31,
                                 .m_nReserve = 90,
                                 .m_nMaxReserve = 91,
                                 .m_nWeaponId = 205,
                                 .m_bItemBonus = true,
                                 .m_nThrowMagazine = 6},
           "220002011e001f005a005b00cd0019005403");
    // The loadout -3 takes eight bits, from the third bit of f5 into the low end of 47. The first
    // part follows there, so 11 33 22 44 shows shifted up by two bits.
    Expect(MSG_SC_SETCURWEAPON,
           GAMEPROTO_SC_SETCURWEAPON{.m_nPlayer = 2,
                                     .m_hPlayer = kObject,
                                     .m_hWeapon = {0x55667788},
                                     .m_nWeaponId = 205,
                                     .m_bDualMag = true,
                                     .m_afScope = {1.5f, 2.5f},
                                     .m_nLoadout = -3,
                                     .m_anLoadout = {kPart}},
           "5300024433221188776655cd00ffff010000ff00008000f547cc881001000000000000000000000000000000fcffffff"
           "03");
    Expect(MSG_SC_DROPWEAPON,
           GAMEPROTO_SC_DROPWEAPON{.m_hObject = kObject,
                                   .m_nWeaponHandle = 0x0102,
                                   .m_nWeaponId = 205,
                                   .m_vPosition = {1, 2, 3},
                                   .m_rRotation = {0, 0.5f, 0, 0.75f},
                                   .m_nPlayer = 2,
                                   .m_nParts = {kPart}},
           "3a00443322110201cd000000803f0000004000004040000000000000003f000000000000403f01021133224400000000"
           "000000000000000000000000");
    Expect(MSG_SC_PICKUPWEAPON,
           GAMEPROTO_SC_PICKUPWEAPON{.m_nWeaponHandle = 0x0102, .m_vPosition = {1, 2, 3}, .m_nPlayer = 2},
           "3b0002010000803f000000400000404002");
}

TEST(MessageBytes, PlayersAndRounds) {
    // The name goes out with a closing zero, 416e6e00, so its length moves what follows. The
    // ascending numbers filled in below show where a table starts and ends.
    GAMEPROTO_SC_PLAYERIN player{.m_nPlayer = 2,
                                 .m_nTeam = 1,
                                 .m_hPlayer = kObject,
                                 .m_Name = std::string_view("Ann"),
                                 .m_nEcho = 9,
                                 .m_nDefaultItems = {10, 11, 12, 13, 14, 15, 16},
                                 .m_nUserValues = {-3, 4},
                                 .m_nSlotTeam = 0,
                                 .m_nCharacterItem = 77,
                                 .m_nUsn = 1234567,
                                 .m_bDead = false,
                                 .m_bHost = true,
                                 .m_nSniperZoom = 2,
                                 .m_Inventory = {{25, -6, 3}},
                                 .m_bCountdownPassed = true,
                                 .m_nLives = 5,
                                 .m_bUserFlag = true,
                                 .m_EditCheckTargets = {std::string_view("a.dat")},
                                 .m_nDressItem = -1,
                                 .m_nCharacterValue = -2,
                                 .m_bChargeShot = true,
                                 .m_nMoreUserValues = {8, 9},
                                 .m_nCharacterWord = 12,
                                 .m_bTeamMismatch = false};
    std::iota(player.m_nItemBonusTotals.begin(), player.m_nItemBonusTotals.end(), std::int16_t{0});
    // Row by row: i = 20 puts 120 at [6][2]. The bytes run from 100 to 120 (64 to 78) without a
    // jump, which column order wouldn't give.
    for (int i = 0; i < 21; ++i) player.m_nUserTable[i / 3][i % 3] = 100 + i;
    // The last value is 3 * 33 = 99 and fits the byte. On the wire they sit two bits up, so 3, 6
    // and 9 show as 0c, 18 and 24.
    for (int i = 0; i < 34; ++i) player.m_Loadout[i] = static_cast<std::uint8_t>(3 * i);
    Expect(MSG_SC_PLAYERIN, player,
           "2700020144332211416e6e00090a0000000b0000000c0000000d0000000e0000000f00000010000000fd0436004d0000"
           "000ead250024100000009001a0ffffff3f000000b0006040980b59181d000040008000c000000140018001c001000240"
           "028002c002000340038003c003c0ffbfff7f040000800400000064000000650000006600000067000000680000006900"
           "00006a0000006b0000006c0000006d0000006e0000006f00000070000000710000007200000073000000740000007500"
           "00007600000077000000780000000c00fdff030c1824303c4854606c7884909ca8b4c0ccd8e4f0fc0815212d3945515d"
           "6975818d01");

    GAMEPROTO_SC_PLAYEROUT leaver{
        .m_nPlayer = 2, .m_hObject = kObject, .m_nReason = 4, .m_nKickCode = 5, .m_nKickSubCode = 6};
    // Filled from the back, so index 0 holds 16 and the last one 1. The array goes out from its
    // front, hence 1000 first.
    std::iota(leaver.m_nBonusTotals.rbegin(), leaver.m_nBonusTotals.rend(), std::uint16_t{1});
    Expect(MSG_SC_PLAYEROUT, leaver,
           "28000244332211040500060010000f000e000d000c000b000a00090008000700060005000400030002000100");
    // The room values are signed and 32 bits wide: -5 starts five bits into the byte 74, and its
    // ones run on through ffffff into df.
    Expect(MSG_SC_ROUNDSTART,
           GAMEPROTO_SC_ROUNDSTART{.m_bStarts = true,
                                   .m_bTeamChangeRoundStarted = true,
                                   .m_fRoundTime = 180,
                                   .m_bNanoExtraTime = true,
                                   .m_nRoomValues = {-5, 6},
                                   .m_fTimeToRespawn = 2.5f},
           "11000500403374ffffffdf0000000000000408");
    Expect(MSG_SC_ROUNDEND, GAMEPROTO_SC_ROUNDEND{.m_nWinner = 1}, "120001ff");
    // Each value takes 16 bits, lowest byte first: -2 is feff, and 16000 is 0x3e80 and shows as
    // 803e.
    Expect(MSG_SC_SCORE,
           GAMEPROTO_SC_SCORE{.m_nHealth = 100, .m_nArmor = 50, .m_nPoints = -2, .m_nDeaths = 3, .m_nMoney = 16000},
           "1c0064003200feff0300803e");
}

}  // namespace
