/*
 * Checks the messages of combat, damage, fire, items, movement, purchases, rounds, skills,
 * throwing and weapons as they travel in bits. The lists of types go through a round trip, which
 * finds fields that are written and read differently. What a round trip can't show has tests of
 * its own: exact lengths, the sum in the check byte, limits on counts and texts, and the order of
 * bytes. For the limits, two message types made here are packed under a real number and unpacked
 * as the real request.
 */
#include "protocol/combat.h"
#include "protocol/damage.h"
#include "protocol/fire.h"
#include "protocol/items.h"
#include "protocol/movement.h"
#include "protocol/purchase.h"
#include "protocol/round.h"
#include "protocol/score_board.h"
#include "protocol/skills.h"
#include "protocol/throwing.h"
#include "protocol/weapon.h"
#include "tests/protocol/round_trip.h"

namespace {

TEST(CombatMessages, RoundTrip) {
    // The types are named one by one, so a new message is covered only after it has been added to
    // a list like this.
    ExpectRoundTrips<GAMEPROTO_CS_REQ_ROUNDKICK, GAMEPROTO_CS_REQ_TACKLE, GAMEPROTO_CS_REQ_SPRINT,
                     GAMEPROTO_CS_SUPERJUMP_CHECK, GAMEPROTO_SC_RES_ROUNDKICK, GAMEPROTO_SC_INIT_TACKLE,
                     GAMEPROTO_SC_RES_TACKLE, GAMEPROTO_CS_YAWPITCH, GAMEPROTO_CS_CHANGE_SLIDINGEFFECT,
                     GAMEPROTO_CS_END_SLIDINGWALL, GAMEPROTO_CS_SPECIAL_KICK, GAMEPROTO_SC_SPECIAL_KICK,
                     GAMEPROTO_CS_GAUGE_RCVR_REQ, GAMEPROTO_CS_GHOST_KEY_STATE, GAMEPROTO_SC_GHOSTGAUGEINFO>();
}

TEST(DamageMessages, RoundTrip) {
    ExpectRoundTrips<GAMEPROTO_SC_DAMAGE, GAMEPROTO_CS_DAMAGE, GAMEPROTO_CS_DAMAGE_AI, GAMEPROTO_CS_FLASHBANG_CHECK,
                     GAMEPROTO_SC_YOUDEAD, GAMEPROTO_SC_HITINFO, GAMEPROTO_SC_ASSIST_INFO>();
}

TEST(FireMessages, RoundTrip) {
    ExpectRoundTrips<GAMEPROTO_CS_AI_CLIENTFIRE, GAMEPROTO_SC_FIRE, GAMEPROTO_CS_READY_CHARGE_SHOT,
                     GAMEPROTO_SC_ACK_FIRE_CHARGE_SHOT, GAMEPROTO_SC_VVIP_CHARGESHOT, GAMEPROTO_SC_FIRESUBWEAPON,
                     GAMEPROTO_SC_MORTAR_FIRE, GAMEPROTO_SC_AI_FIRECANNON_OUTFIRE>();
}

TEST(ItemMessages, RoundTrip) {
    ExpectRoundTrips<GAMEPROTO_CS_USEFUNCITEM_REQ, GAMEPROTO_SC_USEFUNCITEM_ACK, GAMEPROTO_CS_APPLY_FUNCITEMEFFECT_REQ,
                     GAMEPROTO_SC_APPLY_FUNCITEMEFFECT_ACK, GAMEPROTO_SC_ADDDROPPEDFUNCITEM,
                     GAMEPROTO_CS_INGAME_ITEMPICKED, GAMEPROTO_CS_TOUCH_DISTRIBUTIONBOX, GAMEPROTO_CS_ATTACH_FX_REQ,
                     GAMEPROTO_SC_ATTACH_FX_ACK, GAMEPROTO_CS_DETACH_FX_REQ, GAMEPROTO_SC_DETACH_FX_ACK,
                     GAMEPROTO_CS_C4HOBJECT_REQ, GAMEPROTO_SC_C4DETECTED, GAMEPROTO_CS_START_SETUP_C4,
                     GAMEPROTO_SC_START_SETUP_C4, GAMEPROTO_CS_CANCEL_SETUP_C4, GAMEPROTO_SC_START_DEFUSE_C4,
                     GAMEPROTO_SC_SENDC4OBJECT, GAMEPROTO_SC_INTRUDED_USER_C4_NOTIFY, GAMEPROTO_CS_REQ_CANDEFUSEC4,
                     GAMEPROTO_SC_EXPLOSIVE_PLANT, GAMEPROTO_SC_C4PLANT_COUNTDOWN, GAMEPROTO_CS_SOCCER_PICKUP_BALL,
                     GAMEPROTO_CS_SOCCER_DROP_BALL, GAMEPROTO_CS_SOCCER_DROP_BALL_LAST_POS,
                     GAMEPROTO_CS_SOCCER_BALLGOAL_IN, GAMEPROTO_SC_SOCCER_DROP_BALL>();
}

TEST(MovementMessages, RoundTrip) {
    ExpectRoundTrips<GAMEPROTO_CS_AI_VELANDROT, GAMEPROTO_CS_AI_GUNDIRROT, GAMEPROTO_CS_RAPPEL_VELANDROT,
                     GAMEPROTO_CS_MOVEAI_TOCAMERA, GAMEPROTO_CS_MOVE_DASH_END, GAMEPROTO_CS_VVIP_THERE,
                     GAMEPROTO_CS_BIKEPLAYER_ROTATION, GAMEPROTO_SC_BIKEPLAYER_ROTATION, GAMEPROTO_SC_RESPAWN,
                     GAMEPROTO_CS_RESPAWN_ACK, GAMEPROTO_SC_DEFAULT_CAMERA, GAMEPROTO_SC_INIT_CAMERA_VOLUME,
                     GAMEPROTO_SC_ELECTRICBOX_ACTIVEZONE, GAMEPROTO_CS_DZBOXSIZE>();
}

TEST(PurchaseMessages, RoundTrip) {
    ExpectRoundTrips<GAMEPROTO_CS_BUYWEAPON, GAMEPROTO_CS_AI_BUYWEAPON, GAMEPROTO_CS_BUYAMMO, GAMEPROTO_CS_SETARMOR_REQ,
                     GAMEPROTO_SC_BUYWEAPON_RESULT, GAMEPROTO_SC_BUYAMMO_RESULT, GAMEPROTO_SC_SETARMOR_RESULT>();
}

TEST(RoundMessages, RoundTrip) {
    ExpectRoundTrips<GAMEPROTO_SC_ROUNDTIMELEFT, GAMEPROTO_SC_ROUNDSTART, GAMEPROTO_SC_ROUNDEND,
                     GAMEPROTO_SC_SHOW_ALLPLAYER_RADAR, GAMEPROTO_SC_CAPTAIN_MATCH_ROUND_INFO,
                     GAMEPROTO_SC_KINGS_DEATH_MATCH_END, GAMEPROTO_SC_AI_BONUS_LEVEL_START, GAMEPROTO_SC_AI_CUT_SCENE,
                     GAMEPROTO_SC_AI_CUT_SCENE_ALLSTOP_FLAG, GAMEPROTO_CS_TUTORIAL_END, GAMEPROTO_SC_SCORE,
                     GAMEPROTO_CS_SCOREINFO_ONOFF, GAMEPROTO_CS_COM_SPEC_SCORE, GAMEPROTO_SC_MISSIONSTATE,
                     GAMEPROTO_SC_PLAYER_LEVELUP, GAMEPROTO_CS_3RDPLAYER_INDEX, GAMEPROTO_CS_FORCELEAVE_REQUEST,
                     GAMEPROTO_SC_FORCELEAVE_REQUEST_RESULT, GAMEPROTO_CS_FORCELEAVE_POLLSELECT,
                     GAMEPROTO_CS_SURRENDER_POLL_REQUEST, GAMEPROTO_SC_NOTIFY_HACKING, GAMEPROTO_SC_SERVER_KICKED,
                     GAMEPROTO_SC_ALLSCORES, GAMEPROTO_CS_GAMERULE_CHECK, GAMEPROTO_CS_CHEAT_CODE>();
}

TEST(SkillMessages, RoundTrip) {
    ExpectRoundTrips<GAMEPROTO_SC_USED_SKILL, GAMEPROTO_CS_NANO_REPORT_ACTIVE_SKILL, GAMEPROTO_CS_NANO_REPORT_END_SKILL,
                     GAMEPROTO_CS_INTERRUPT_SKILL_REQ, GAMEPROTO_SC_INTERRUPT_SKILL_ACK, GAMEPROTO_CS_STUN_PLAYER,
                     GAMEPROTO_CS_NANO_TRANSFORM_REQ, GAMEPROTO_CS_NANO_SPECIALWEAPON_REQ,
                     GAMEPROTO_CS_ABSORB_DEAD_NANO, GAMEPROTO_SC_ABSORBED_DEAD_NANO_INDEX,
                     GAMEPROTO_SC_DEFENSE_NANO_ATTACK, GAMEPROTO_SC_ZUMABOSS_DODIVE, GAMEPROTO_SC_ZUMABOSS_DODIVE_REQ,
                     GAMEPROTO_CS_AI_REQ, GAMEPROTO_CS_ESCAPE_TEAMMATCH_AIVIP_ADD_REQ>();
}

TEST(ThrowingMessages, RoundTrip) {
    ExpectRoundTrips<GAMEPROTO_CS_THROWGRENADE, GAMEPROTO_SC_THROWGRENADE, GAMEPROTO_CS_THROWING_DAMAGE,
                     GAMEPROTO_CS_BOOMPOS, GAMEPROTO_SC_BOMBGRENADE, GAMEPROTO_CS_MESHGUN_BOOM,
                     GAMEPROTO_SC_MESHGUN_BOOM, GAMEPROTO_SC_THROWAXE_MATCH, GAMEPROTO_CS_SUBTYPE_GRENADEWEAPON_FIRE,
                     GAMEPROTO_CS_AIEXCLUSIVEWEAPON_FIRE>();
}

TEST(WeaponMessages, RoundTrip) {
    ExpectRoundTrips<GAMEPROTO_CS_REQ_CHANGEWEAPON, GAMEPROTO_CS_REQ_SUBLINKWEAPON, GAMEPROTO_CS_AI_REQ_CHANGEWEAPON,
                     GAMEPROTO_CS_REQ_SWAPSUBWEAPON, GAMEPROTO_SC_ACK_SWAPSUBWEAPON, GAMEPROTO_CS_SET_RANDOM_KNIFE,
                     GAMEPROTO_CS_MOTION_CHANGE_NOTIFY, GAMEPROTO_CS_JUMA_CHANGEWEAPON, GAMEPROTO_SC_JUMA_WEAPONCHANGE,
                     GAMEPROTO_SC_NANO_WEAPONCHANGE, GAMEPROTO_SC_ATTACH_QVWEAPON_FX, GAMEPROTO_SC_SET_WEAPONSLOT,
                     GAMEPROTO_CS_SET_WEAPONSLOT, GAMEPROTO_CS_WEAR_SACK_REQ, GAMEPROTO_CS_REQ_DROPWEAPON,
                     GAMEPROTO_SC_DROPWEAPON, GAMEPROTO_SC_DRAW_DROPWEAPON_POS, GAMEPROTO_CS_PICKUPWEAPONREQ,
                     GAMEPROTO_SC_SHOTINFO, GAMEPROTO_CS_AMMORELOAD, GAMEPROTO_CS_AI_AMMORELOAD,
                     GAMEPROTO_CS_RELOAD_FINISH, GAMEPROTO_CS_REQ_CHANGEBULLET, GAMEPROTO_CS_REQ_CHANGEDUALMAG,
                     GAMEPROTO_SC_ACK_CHANGEBULLET, GAMEPROTO_SC_ACK_CHANGEDUALMAG, GAMEPROTO_CS_SNIPER_ZOOMIN,
                     GAMEPROTO_CS_SPECIALWEAPON_LASERSIGHT, GAMEPROTO_CS_SPECIALWEAPON_ATTACHSENSOR,
                     GAMEPROTO_CS_INIT_MOUNTED_WEAPON_REQ, GAMEPROTO_CS_MOUNTED_WEAPON_SITE_REQ>();
}

/// Header and check byte are part of what clients expect, and the direction in a name doesn't settle them.
TEST(CombatMessages, HaveTheirLengths) {
    // The lengths below are in bits and leave out the message number. A header takes 5 + 8 = 13
    // bits and a check byte 8, and each sum names them only where the message has them.
    constexpr std::size_t kHeader = 5 + 8, kCheck = 8;
    EXPECT_EQ(BitsAfterNumber<GAMEPROTO_SC_ROUNDTIMELEFT>(), 288u);
    // The 2880 bits are the ten entries of hit statistics at 288 bits, or 36 bytes, each. Three
    // fields of 32 bits come on top.
    EXPECT_EQ(BitsAfterNumber<GAMEPROTO_SC_HITINFO>(), 2880u + 3 * 32);
    EXPECT_EQ(BitsAfterNumber<GAMEPROTO_SC_ZUMABOSS_DODIVE_REQ>(), 16u);
    EXPECT_EQ(BitsAfterNumber<GAMEPROTO_CS_REQ_FORCECHANGEWEAPON>(), 93u);
    EXPECT_EQ(BitsAfterNumber<GAMEPROTO_SC_ADDDROPPEDFUNCITEM>(), 8u + 2 * 8 + 64 + 5 * 16 + 3 * 32);
    // Neither header nor check byte here: 3 * 8 + 32 makes 56 bits, and that is all.
    EXPECT_EQ(BitsAfterNumber<GAMEPROTO_SC_RES_TACKLE>(), 3u * 8 + 32);
    EXPECT_EQ(BitsAfterNumber<GAMEPROTO_CS_SET_WEAPONSLOT>(), 8u + 16 + kCheck);
    EXPECT_EQ(BitsAfterNumber<GAMEPROTO_SC_SHOTINFO>(), 7u * 16 + 2 + kCheck);
    EXPECT_EQ(BitsAfterNumber<GAMEPROTO_SC_YOUDEAD>(), 32u + 16 + 32 + 1 + kCheck);
    EXPECT_EQ(BitsAfterNumber<GAMEPROTO_SC_RESPAWN>(), 2u + 96 + 128 + 32 + 16 + 2 * 8 + 2 * 32 + 3 + kCheck);
    EXPECT_EQ(BitsAfterNumber<GAMEPROTO_SC_SET_WEAPONSLOT>(), 8u + 8 * 17 + 1 + 8 + 3 * 32 + 5 * 32 + 2 + kCheck);
    EXPECT_EQ(BitsAfterNumber<GAMEPROTO_SC_THROWGRENADE>(), 2u * 96 + 16 + 8 + 1 + 3 * 32 + 1 + 32 + 1 + 8 + kCheck);
    // This message from the server has both a header and a check byte, 13 + 1 + 8 + 8 = 30 bits,
    // while GAMEPROTO_SC_SHOTINFO above has the check byte alone.
    EXPECT_EQ(BitsAfterNumber<GAMEPROTO_SC_ACK_CHANGEBULLET>(), kHeader + 1 + 8 + kCheck);
    EXPECT_EQ(BitsAfterNumber<GAMEPROTO_SC_ACK_SWAPSUBWEAPON>(), kHeader + 8 + 1 + 8 + kCheck);
    EXPECT_EQ(BitsAfterNumber<GAMEPROTO_SC_ATTACH_QVWEAPON_FX>(), kHeader + 8 + 2 * 8 + 1 + kCheck);
    EXPECT_EQ(BitsAfterNumber<GAMEPROTO_SC_MESHGUN_BOOM>(), kHeader + 8 + kCheck);
    EXPECT_EQ(BitsAfterNumber<GAMEPROTO_SC_AI_CUT_SCENE>(), kHeader + 32 + kCheck);
}

TEST(CombatMessages, CheckByteCoversChosenFields) {
    // The sum is kept in one byte: 250 + 10 = 260 leaves 4. In the next line the clip of 9 isn't
    // part of the sum, so only the slot's 3 remains.
    EXPECT_EQ(GAMEPROTO_CS_REQ_CHANGEWEAPON({.m_nSlot = 250, .m_nOldSlot = 10}).BodySum(), 4);
    EXPECT_EQ(GAMEPROTO_CS_REQ_DROPWEAPON({.m_nSlot = 3, .m_nClip = 9}).BodySum(), 3);
    // Of a field with 16 bits only the low byte counts, so 0x0123 gives 0x23.
    EXPECT_EQ(GAMEPROTO_CS_BUYWEAPON({.m_nWeaponId = 0x0123}).BodySum(), 0x23);
    EXPECT_EQ(GAMEPROTO_CS_BUYAMMO({.m_nSlot = 1, .m_bFull = true}).BodySum(), 1);
    EXPECT_EQ(GAMEPROTO_CS_SETARMOR_REQ({.m_nSlot = 1, .m_nItemId = 0x0123}).BodySum(), 0x23);
    EXPECT_EQ(GAMEPROTO_CS_SCOREINFO_ONOFF({.m_bOn = true, .m_bOnce = true}).BodySum(), 2);
    EXPECT_EQ(GAMEPROTO_CS_DAMAGE({.m_nWeaponId = 7, .m_nDamage = 0x0123}).BodySum(), 0x23);
    EXPECT_EQ(GAMEPROTO_CS_THROWGRENADE({.m_nWeaponId = 0x0123}).BodySum(), 0x23);
    EXPECT_EQ(GAMEPROTO_CS_SET_RANDOM_KNIFE({.m_nSlot = 200, .m_nOldSlot = 100}).BodySum(), 44);
    EXPECT_EQ(GAMEPROTO_CS_AI_VELANDROT({.m_nPlayer = 12}).BodySum(), 12);
    // Both rules together: 0xF0 and the low byte 0x20 make 0x110, of which 0x10 stays.
    EXPECT_EQ(GAMEPROTO_CS_AI_CLIENTFIRE({.m_nPlayer = 0xF0, .m_nWeaponId = 0x0120}).BodySum(), 0x10);
}

TEST(FireMessages, BroadcastStopsAtEightBulletsOfFourHits) {
    const std::size_t missed = BitsAfterNumber<GAMEPROTO_SC_FIRE>();
    GAMEPROTO_SC_FIRE shot{.m_nBulletCount = 10};
    shot.m_Bullets[0].m_nHitCount = 6;
    // Ten bullets are cut to eight, each with 4 bits for its hit count. The first claims six hits,
    // but four are written, each with 96 + 96 + 5 + 5 + 32 = 234 bits. So the message grows by 32
    // + 936 = 968 bits.
    EXPECT_EQ(BitsAfterNumber(shot), missed + 8 * 4 + 4 * (96 + 96 + 5 + 5 + 32));
}

TEST(FireMessages, HugeCountsOfAClientDoNotShiftTheBroadcast) {
    GAMEPROTO_SC_FIRE shot{.m_nBulletCount = 17, .m_nAttackVariant = 3};
    // A hit count travels in 4 bits, and 16 doesn't fit into them. The counts must be limited
    // before they are written; otherwise the count and the hits behind it disagree, and the reader
    // takes the rest from the wrong place. The variant of 3 and the right check show that it
    // hasn't.
    shot.m_Bullets[0].m_nHitCount = 16;
    bool isRight = false;
    const auto received = Unpack<GAMEPROTO_SC_FIRE>(Pack(MSG_SC_FIRE, shot), isRight);
    EXPECT_TRUE(isRight);
    EXPECT_EQ(received.m_nAttackVariant, 3);
}

/// The requests with lists as a client could send them who knows no limits.
struct HostileSackRequest : GAMEPROTO_CS_COMMON<HostileSackRequest, Check::On> {
    // Has room for more and longer texts than the real request keeps, which is 8 texts of 16
    // characters. The fields have to come in the real request's order, or the test would fail for
    // another reason.
    MessageList<MessageText<30>, 20> m_Checksums;

    template <class Archive>
    void Fields(Archive& ar) {
        std::uint8_t bag = 2;
        bool keepId = true;
        ar.Bits(bag, 8);
        ar.List(m_Checksums, 8, [&](auto& checksum) { ar.Text(checksum); });
        // Stands for the three flags at the end of the real request, all set. They come after the
        // list, so they are only right if the reader has passed every checksum.
        for (int i = 0; i < 3; ++i) ar.Flag(keepId);
    }
};

TEST(WeaponMessages, SackRequestKeepsEightChecksumsAndTheCount) {
    HostileSackRequest hostile;
    // Nine checksums of 25 characters are one too many and nine characters too long. The reader
    // has to go through all of it but keeps eight texts, cut after the f.
    hostile.m_Checksums.assign(9, "0123456789abcdef and more");
    bool isRight = false;
    const auto received = Unpack<GAMEPROTO_CS_WEAR_SACK_REQ>(Pack(MSG_CS_WEAR_SACK_REQ, hostile), isRight);
    EXPECT_TRUE(isRight) << "the check byte stands behind all of them";
    EXPECT_EQ(received.m_nBag, 2);
    // The count stays as it was sent, so it can be larger than the list. Code that walks the
    // checksums must go by the size of the list.
    EXPECT_EQ(received.m_nChecksumCount, 9);
    ASSERT_EQ(received.m_Checksums.size(), 8u);
    EXPECT_EQ(received.m_Checksums[7], "0123456789abcdef");
    EXPECT_TRUE(received.m_bLinkSlot2 && received.m_bLinkSlot0 && received.m_bKeepId);
}

struct HostileDamageClaim : GAMEPROTO_CS_COMMON<HostileDamageClaim, Check::On> {
    // The announced count and the number of targets really written are separate, so that a message
    // can announce targets that don't follow.
    std::uint8_t m_nCount = 0;
    unsigned m_nSent = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        std::uint8_t attacker = 4;
        std::uint16_t weapon = 99;
        LTVector source;
        ar.Bits(attacker, 8);
        ar.Bits(m_nCount, 8);
        GAMEPROTO_CS_DAMAGE_AI::Target target{.m_hObject = {7}, .m_nDamage = 50};
        for (unsigned i = 0; i < m_nSent; ++i) target.Fields(ar);
        ar.Bits(attacker, 8);
        // The weapon stands behind the targets. Reading 99 there proves that the surplus targets
        // were passed over and not taken for the fields after them.
        ar.Bits(weapon, 16);
        ar.Direction(source);
    }
};

TEST(DamageMessages, ClaimAgainstMonstersKeepsFiftyTargets) {
    struct Case {
        std::uint8_t count;
        unsigned sent;
        std::size_t kept;
    };
    // Of 60 or 127 targets all are read and 50 kept. Counts from 128 on bring no targets: nothing
    // follows them here, and the weapon must be found directly behind the count. The last case
    // shows that an ordinary claim of 2 arrives whole.
    for (const Case& c : {Case{60, 60, 50}, Case{127, 127, 50}, Case{128, 0, 0}, Case{255, 0, 0}, Case{2, 2, 2}}) {
        bool isRight = false;
        const auto received = Unpack<GAMEPROTO_CS_DAMAGE_AI>(
            Pack(MSG_CS_DAMAGE_AI, HostileDamageClaim{.m_nCount = c.count, .m_nSent = c.sent}), isRight);
        EXPECT_TRUE(isRight) << int{c.count};
        EXPECT_EQ(received.m_Targets.size(), c.kept) << int{c.count};
        EXPECT_EQ(received.m_nWeaponId, 99) << int{c.count};
    }
}

TEST(DamageMessages, HitStatisticsTravelAsTheyLieInMemory) {
    GAMEPROTO_SC_HITINFO sent;
    sent.m_Hits[1] = {
        .m_szName = "somebody", .m_nDamage = 300, .m_bKilled = 1, .m_nWeaponId = 0x1234, .m_nKills = 5, .m_nRank = 9};

    HitStatistics received[10];
    const MessageWriter packed = Pack(MSG_SC_HITINFO, sent);
    MessageReader reader = packed;
    reader.ReadBits(16);
    // After the 16 bits of the number the ten entries are copied as raw memory. So the order, size
    // and padding of HitStatistics are the format itself, and moving a member changes what clients
    // read.
    reader.ReadRaw(received, 2880);
    EXPECT_STREQ(received[1].m_szName, "somebody");
    EXPECT_EQ(received[1].m_nDamage, 300);
    EXPECT_EQ(received[1].m_bKilled, 1);
    EXPECT_EQ(received[1].m_nWeaponId, 0x1234);
    EXPECT_EQ(received[1].m_nKills, 5);
    EXPECT_EQ(received[1].m_nItemMarker, -1);
    EXPECT_EQ(received[1].m_nRank, 9);
    // Entries that nobody filled are sent as well, with their defaults. A weapon of 0 would look
    // like a real id, so the default has to be kNoWeapon.
    EXPECT_EQ(received[9].m_nWeaponId, kNoWeapon);
}

TEST(WeaponMessages, PartsHaveAnOrderOfTheirOwn) {
    GAMEPROTO_SC_SET_WEAPONSLOT slots;
    slots.m_nParts[0] = 0x44332211;
    const MessageWriter packed = Pack(MSG_SC_SET_WEAPONSLOT, slots);
    MessageReader reader = packed;
    // Skips 265 bits to reach the first part: the 16 of the number and the 249 of the fields
    // before it. They don't fit into one read, so they are taken singly.
    for (std::size_t bits = 16 + 8 + 8 * 17 + 1 + 8 + 3 * 32; bits > 0; --bits) reader.ReadBits(1);
    // The two middle bytes change places: 0x44332211 arrives as 0x44223311. A round trip can't
    // notice this, because a reader that swaps them back gives the same number with any order.
    EXPECT_EQ(reader.ReadBits(32), 0x44223311u);
}

}  // namespace
