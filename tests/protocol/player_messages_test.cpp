// The messages about players, what their clients report, and the small notices about match and monsters.
#include "protocol/kings_choice.h"
#include "protocol/match_course.h"
#include "protocol/monster_notices.h"
#include "protocol/notices.h"
#include "protocol/player.h"
#include "protocol/player_health.h"
#include "protocol/player_motion.h"
#include "protocol/presence.h"
#include "protocol/roles.h"
#include "tests/protocol/round_trip.h"

#include <limits>

namespace {

TEST(MessageRoundTrip, Player) {
    ExpectRoundTrips<GAMEPROTO_SC_ANIM, GAMEPROTO_SC_PLAYERIN, GAMEPROTO_SC_PLAYEROUT, GAMEPROTO_SC_PLAYERRESPAWN,
                     GAMEPROTO_SC_PLAYERDIE, GAMEPROTO_SC_SETCURWEAPON, GAMEPROTO_SC_CHECK_FIRSTSLOT_WEAPON>();
}

TEST(MessageRoundTrip, PlayerMotion) {
    ExpectRoundTrips<GAMEPROTO_SC_VELOCITY, GAMEPROTO_SC_GUNDIRROT, GAMEPROTO_SC_ANIM_RATE, GAMEPROTO_SC_YAWPITCH,
                     GAMEPROTO_SC_SNIPER_ZOOMIN, GAMEPROTO_SC_RAPPEL_INTERACTIVE_ACK, GAMEPROTO_SC_CRASHJITTER,
                     GAMEPROTO_SC_CORRECTION_Y, PlayerSwitchNotice, RelayedSwitchNotice>();
}

TEST(MessageRoundTrip, PlayerHealth) {
    ExpectRoundTrips<GAMEPROTO_SC_ADD_HEALTH, GAMEPROTO_SC_ADD_AMMO, GAMEPROTO_SC_ADD_TIME_ITEM,
                     GAMEPROTO_SC_PLAYER_INFO, GAMEPROTO_SC_ACHIEVE_INFO, HealthNotice,
                     GAMEPROTO_SC_PLAYER_GET_DROPBOX_HEAL, GAMEPROTO_SC_SET_ENERGY_STEAL_CNT,
                     GAMEPROTO_SC_SCREEN_OVERLAY>();
}

TEST(MessageRoundTrip, Roles) {
    ExpectRoundTrips<GAMEPROTO_SC_NANOGHOST_INDEX, GAMEPROTO_SC_NANO_TRANSFORM, GAMEPROTO_SC_NANO_ENABLE_ABILITY_SKILL,
                     GAMEPROTO_SC_NANO_SPECIALWEAPON, GAMEPROTO_SC_NANO_NANOPOINT, GAMEPROTO_SC_NANO3_NANOSTEP,
                     GAMEPROTO_SC_NANO3_MAXHP, GAMEPROTO_SC_ANTI_NANO_SHIELD_COUNT, GAMEPROTO_SC_HERO_INDEX,
                     GAMEPROTO_SC_HUMANBOSS_INDEX, GAMEPROTO_SC_HUMANBOSS_TRANSFORM_INFO, GAMEPROTO_SC_FURYGHOST_INDEX,
                     GAMEPROTO_SC_NVS_GHOST_GAUGE_INFO, GAMEPROTO_SC_SHEEP_CURSEDINFO>();
}

TEST(MessageRoundTrip, Presence) {
    ExpectRoundTrips<GAMEPROTO_CS_FIRSTUPDATE, GAMEPROTO_CS_PLAYERIN_REQ, GAMEPROTO_CS_HEARTBEAT_ACK,
                     GAMEPROTO_CS_CLIENT_RESUME_INFO, GAMEPROTO_CS_SET_CHARATER, GAMEPROTO_CS_ANIM,
                     GAMEPROTO_CS_AI_ANIM, GAMEPROTO_CS_ANIM_RATE, GAMEPROTO_CS_PV_ANIM, GAMEPROTO_SC_PV_ANIM,
                     GAMEPROTO_CS_GUNDIRROT, GAMEPROTO_CS_UPDATE_MOUSE_REQ, GAMEPROTO_CS_LANDINGSTATE,
                     GAMEPROTO_CS_RAPPEL_INTERACTIVE_REQ, GAMEPROTO_SC_FROGJUMP, GAMEPROTO_CS_PLAYERNAME,
                     GAMEPROTO_CS_CHAT, GAMEPROTO_CS_RADIO_MSG, GAMEPROTO_SC_RADIO_MSG>();
}

TEST(MessageRoundTrip, MatchCourse) {
    ExpectRoundTrips<GAMEPROTO_SC_MAPINFO, GAMEPROTO_SC_HOSTKEY_BROADCAST, GAMEPROTO_SC_HEARTBEAT_CHECK,
                     GAMEPROTO_SC_PLAYERALIVESTATE, RoundTimeNotice, UserNotice, GAMEPROTO_SC_FALCUSTOMTIMELEFT,
                     GAMEPROTO_SC_VVIP_SCAN, GAMEPROTO_SC_INTRUSION_INFO, GAMEPROTO_SC_INTRUSION_CURRENT_ROUND,
                     GAMEPROTO_SC_AIMOD_HAVE_SCORE_INFO, GAMEPROTO_SC_AI_BONUSLEVELMISSION,
                     GAMEPROTO_SC_BONUSROUND_BOMBING_SCORE, GAMEPROTO_SC_AI2_FUEL_NOTIFY,
                     GAMEPROTO_SC_FIGHTERBOMBER_TARGET_SELECT_ACK, GAMEPROTO_SC_SOCCER_START_COUNT>();
}

TEST(MessageRoundTrip, MonsterNotices) {
    ExpectRoundTrips<MonsterNotice, GAMEPROTO_SC_SKILL_CHANGEPHASE, GAMEPROTO_SC_AI_DIRECTION, GAMEPROTO_SC_CHAGE_AI_HP,
                     GAMEPROTO_SC_WAVE_AI_FIRE, GAMEPROTO_SC_PASSIVEWEAKNESS_DESTORY_REQ,
                     GAMEPROTO_SC_AIBOSS_EVENT_RESPAWN, GAMEPROTO_SC_AIOBJECT_ONDAMAGE_MESG, SkillEndNotice,
                     GAMEPROTO_SC_ENDSKILL_REQ, MonsterSwitchNotice, MonsterPhaseNotice, GAMEPROTO_SC_GRAB_CATCH_PLAYER,
                     GAMEPROTO_SC_AI_BARRIER_EFFECT, GAMEPROTO_SC_END_TEMPEFFECT, GAMEPROTO_CS_FRAGMEN_CATAPULT_BOOM,
                     GAMEPROTO_SC_ZUMABOSS_DESTROYOBJECT_REQ, GAMEPROTO_SC_BREAKABLELINK, GAMEPROTO_SC_ELECTRICBOX>();
}

TEST(MessageRoundTrip, KingsChoice) {
    ExpectRoundTrips<KingsMissionChoice, KingsMissionPointer, GAMEPROTO_CS_KINGS_ROCK_PAPER_SCISSORS_COMMANDER_ANSWER,
                     GAMEPROTO_CS_KINGS_OBJECT_ADD_REQ, GAMEPROTO_SC_KINGS_STUN>();
}

/// Bits behind the message's number.
template <class Message>
std::size_t BodyBits(Message message) {
    return Pack(MSG_SC_BOMBSITES, message).BitCount() - 16;
}

TEST(PlayerMessages, HaveTheLengthThatClientsExpect) {
    constexpr std::size_t kHeader = 5 + 8, kCheck = 8;
    EXPECT_EQ(BodyBits(BareNotice{}), 0u);
    EXPECT_EQ(BodyBits(GAMEPROTO_CS_FIRSTUPDATE{}), kHeader + kCheck);
    EXPECT_EQ(BodyBits(GAMEPROTO_CS_CLIENT_RESUME_INFO{}), kHeader + 16 + 8 * 82 + kCheck);
    EXPECT_EQ(BodyBits(GAMEPROTO_CS_RAPPEL_INTERACTIVE_REQ{}), kHeader + 25 + kCheck);
    EXPECT_EQ(BodyBits(GAMEPROTO_SC_PV_ANIM{}), kHeader + 66 + 5 + kCheck);
    EXPECT_EQ(BodyBits(GAMEPROTO_CS_SET_CHARATER{}), 32 + kCheck) << "no header";
    EXPECT_EQ(BodyBits(GAMEPROTO_SC_PASSIVEWEAKNESS_DESTORY_REQ{}), 32u) << "neither, though a client sends it";
    EXPECT_EQ(BodyBits(GAMEPROTO_SC_ADD_HEALTH{}), 24 + kCheck);
    EXPECT_EQ(BodyBits(GAMEPROTO_SC_ADD_AMMO{}), 4 * 32 + kCheck);
    EXPECT_EQ(BodyBits(GAMEPROTO_SC_PLAYER_INFO{}), 16u * 32);
    EXPECT_EQ(BodyBits(GAMEPROTO_SC_ACHIEVE_INFO{}), 19u * 128);
    EXPECT_EQ(BodyBits(GAMEPROTO_SC_PLAYERDIE{}), 32u + 8 * 8 + 5 * 16 + 4 * 32 + 10);
    EXPECT_EQ(BodyBits(GAMEPROTO_SC_HERO_INDEX{}), 8u + 8 + 16 + 7 * 32 + 1);
}

TEST(PlayerMessages, VelocityTravelsInSteps) {
    const auto read = [](const LTVector& velocity) -> LTVector {
        bool isRight = false;
        const MessageWriter packed = Pack(MSG_SC_VELOCITY, GAMEPROTO_SC_VELOCITY{.m_Velocity = velocity});
        return Unpack<GAMEPROTO_SC_VELOCITY>(packed, isRight).m_Velocity;
    };
    EXPECT_EQ(read({3000, -3000, 100}), (LTVector{2500, -2500, 5 * 2500.0f / 127}));
    EXPECT_EQ(read({19, -19, std::numeric_limits<float>::quiet_NaN()}), (LTVector{0, 0, 0}));

    GAMEPROTO_SC_VELOCITY still{.m_bHasVelocity = false};
    EXPECT_EQ(BodyBits(still) + 24, BodyBits(GAMEPROTO_SC_VELOCITY{}));
}

TEST(PlayerMessages, WeaponInHandMixesTheBytesOfItsLoadout) {
    GAMEPROTO_SC_SETCURWEAPON sent;
    sent.m_anLoadout[0] = 0x99'04030201;
    const MessageWriter packed = Pack(MSG_SC_SETCURWEAPON, sent);
    MessageReader reader = packed;
    reader.ReadBits(16 + 8);
    reader.ReadObject();
    reader.ReadObject();
    for (const int bits : {32, 2, 32, 32, 8}) reader.ReadBits(static_cast<unsigned>(bits));
    for (const std::uint32_t byte : {1, 3, 2, 4}) EXPECT_EQ(reader.ReadBits(8), byte);
}

TEST(PlayerMessages, NobodyTravelsInFiveBits) {
    for (const std::uint8_t player : {kNoPlayer, std::uint8_t{30}}) {
        bool isRight = false;
        const MessageWriter packed = Pack(MSG_SC_FROGJUMP, GAMEPROTO_SC_FROGJUMP{.m_nPlayer = player});
        EXPECT_EQ(packed.BitCount(), 16u + 5);
        EXPECT_EQ(Unpack<GAMEPROTO_SC_FROGJUMP>(packed, isRight).m_nPlayer, player);
    }
}

TEST(PlayerMessages, CheckByteCoversTheWholePartOfAnAngle) {
    const auto sum = [](float angle) { return GAMEPROTO_CS_GUNDIRROT{.m_vAngles = {7, angle, 0}}.BodySum(); };
    EXPECT_EQ(sum(300.7f), 44);
    EXPECT_EQ(sum(-1.5f), 255);
    EXPECT_EQ(sum(std::numeric_limits<float>::infinity()), 0);
    EXPECT_EQ((GAMEPROTO_CS_ANIM{.m_nAnimation = 0x12FF, .m_nTracker = 2}.BodySum()), 1);
}

}  // namespace
