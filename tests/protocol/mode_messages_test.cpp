// The messages of single modes.
#include "protocol/ai_rounds.h"
#include "protocol/arcade.h"
#include "protocol/captain_match.h"
#include "protocol/escape.h"
#include "protocol/kings.h"
#include "protocol/nano.h"
#include "protocol/spy.h"
#include "protocol/throwing.h"
#include "protocol/wave.h"
#include "protocol/way_points.h"
#include "tests/protocol/round_trip.h"

namespace {

TEST(WaveMessages, RoundTrip) {
    ExpectRoundTrips<GAMEPROTO_CS_FIGHTERBOMBER_TARGET_SELECT, GAMEPROTO_SC_FIGHTERBOMBER_START,
                     GAMEPROTO_SC_FIGHTERBOMBER_BOOM, GAMEPROTO_CS_SURRENDER_POLL_SELECT,
                     GAMEPROTO_SC_SURRENDER_POLL_START, GAMEPROTO_SC_SURRENDER_POLL_RESULT,
                     GAMEPROTO_SC_ACK_TECHCARDWARHEAD_FIRE, GAMEPROTO_SC_TECHCARDWARHEAD_FIRE,
                     GAMEPROTO_SC_WAVE_TECHCARD_DEMOLITION_CREATE, GAMEPROTO_CS_RADAR_PING_COMMAND,
                     GAMEPROTO_SC_RADAR_PING_COMMAND, GAMEPROTO_SC_CREATE_TANGO, GAMEPROTO_SC_START_TANGO_DOMINATION,
                     GAMEPROTO_SC_PAUSE_TANGO_DOMINATION, GAMEPROTO_SC_DOMINATED_TANGO>();
}

TEST(WayPointMessages, RoundTrip) {
    ExpectRoundTrips<GAMEPROTO_SC_WAYPOINT, GAMEPROTO_SC_ESCAPE_TEAMMATCH_WAYPOINT, GAMEPROTO_SC_NJ_CARGO_HELICOPTER,
                     GAMEPROTO_SC_ESCAPE_TEAMMATCH_HELICOPTER>();
}

TEST(EscapeMessages, RoundTrip) {
    ExpectRoundTrips<GAMEPROTO_SC_ESCAPE_TEAMMATCH_STAGE, GAMEPROTO_SC_ESCAPE_TEAMMATCH_AIVIP_HP_INFO,
                     GAMEPROTO_SC_ESCAPE_TEAMMATCH_AIVIP_ANIMATION, GAMEPROTO_SC_ESCAPE_TEAMMATCH_AIVIP_FIRE,
                     GAMEPROTO_SC_ESCAPE_TEAMMATCH_AIVIP_DIE>();
}

TEST(NanoMessages, RoundTrip) {
    ExpectRoundTrips<GAMEPROTO_CS_MOVE_DASH, GAMEPROTO_SC_MOVE_DASH, GAMEPROTO_SC_ROAR_READY,
                     GAMEPROTO_SC_STANCE_CHANGE_READY, GAMEPROTO_SC_STANCE_CHANGE_ACTIVATE,
                     GAMEPROTO_CS_STIFFAREA_ACTIVATE, GAMEPROTO_SC_STIFFAREA_ACTIVATE, GAMEPROTO_SC_STIFF,
                     GAMEPROTO_SC_NANO_LEVEL, GAMEPROTO_SC_ZEDA4EX_PARASITE_INFECTION_INDEX,
                     GAMEPROTO_SC_ZEDA4EX_NANOGHOST_INDEX, GAMEPROTO_SC_FIRSTKILL>();
}

TEST(AIRoundMessages, RoundTrip) {
    ExpectRoundTrips<GAMEPROTO_SC_LEVELEND, GAMEPROTO_SC_AI2ROUNDSTART, GAMEPROTO_SC_AI2SHIPYARDROUNDSTART,
                     GAMEPROTO_SC_AI2_DEFENCESTRUCTURE_STATE, GAMEPROTO_CS_USEFUNCITEM_RESURRECTIONCOIN_REQ,
                     GAMEPROTO_SC_DECREASE_ALLBASELIFE, GAMEPROTO_SC_AI3_DAMAGE_CHART>();
}

TEST(SpyMessages, RoundTrip) {
    ExpectRoundTrips<GAMEPROTO_SC_SET_SPYSTATE, GAMEPROTO_SC_SPYGAUGEINFO, GAMEPROTO_SC_SPY_ACTIVITY_INFO,
                     GAMEPROTO_SC_SPY_SUBCALLNAME_INFO, GAMEPROTO_SC_CHARACTER_CHANGE, GAMEPROTO_SC_INGAME_QUEST>();
}

TEST(CaptainMatchMessages, RoundTrip) {
    ExpectRoundTrips<GAMEPROTO_SC_CAPTAIN_MATCH_START_INFO, GAMEPROTO_SC_CAPTAIN_MATCH_END_INFO,
                     GAMEPROTO_SC_CAPTAIN_MATCH_BATTLE_SLOT, GAMEPROTO_SC_CAPTAIN_MATCH_SYNC_DATA>();
}

TEST(KingsMessages, RoundTrip) {
    ExpectRoundTrips<GAMEPROTO_SC_KINGS_STAGE_CHANGE, GAMEPROTO_SC_KINGS_POINT_CHANGE, GAMEPROTO_SC_KINGS_SYNC_DATA,
                     GAMEPROTO_SC_KINGS_POSANDROTATION, GAMEPROTO_SC_KINGS_PLAY_FMOD_EVENT,
                     GAMEPROTO_SC_KINGS_MISSION_CHOICE, GAMEPROTO_SC_KINGS_RANDOM_MISSION_CHOICE,
                     GAMEPROTO_SC_KINGS_MISSIONCARD_CHANGE, GAMEPROTO_SC_KINGS_MISSIONCARD_STAGE_CHANGE,
                     GAMEPROTO_SC_KIGNS_MISSIONCARD_SCORE_INFO, GAMEPROTO_CS_KINGS_AIRSTRIKE_INFO_REQ,
                     GAMEPROTO_SC_KINGS_OBJECT_ADD, GAMEPROTO_SC_KINGS_OBJECT_DESTROY, GAMEPROTO_SC_KINGS_OBJECT_REMOVE,
                     GAMEPROTO_SC_KINGS_OBJECT_MSG_MATE_SYNC, GAMEPROTO_SC_KINGS_OBJECT_INIT_DEFUSEC4,
                     GAMEPROTO_SC_KINGS_OBJECT_CREATE_ROCK_PAPER_SCISSORS,
                     GAMEPROTO_SC_KINGS_ROCK_PAPER_SCISSORS_CHANGE_ANSWER>();
}

TEST(ArcadeMessages, RoundTrip) {
    ExpectRoundTrips<GAMEPROTO_SC_CREATE_GRENADE_KNIFE_DROPBOX, GAMEPROTO_SC_DESTROY_GRENADE_KNIFE_DROPBOX,
                     GAMEPROTO_SC_GRENADEKNIFE_CHEAT_RESPAWN_TIME, GAMEPROTO_SC_TAGGING,
                     GAMEPROTO_CS_SAFE_PICKUPWEAPONREQ, GAMEPROTO_SC_BOMBSCENE,
                     GAMEPROTO_CS_SPEICIAL_KNIFE_WARHEAD_SHOOT, GAMEPROTO_SC_SPEICIAL_KNIFE_WARHEAD_SHOOT_ACK,
                     GAMEPROTO_SC_RACINGBALANCETRICK_CREATE, GAMEPROTO_SC_RACINGSCHANZE_CREATE,
                     GAMEPROTO_SC_SHEEP_CREATE, GAMEPROTO_SC_SHEEP_FOLLOW, GAMEPROTO_SC_COIN_RESPAWN>();
}

/// The direction in a name doesn't settle whether there are header and check byte.
TEST(ModeMessages, HaveTheirLengths) {
    constexpr std::size_t kHeader = 5 + 8, kCheck = 8;
    EXPECT_EQ(BitsAfterNumber<GAMEPROTO_CS_FIGHTERBOMBER_TARGET_SELECT>(), 96u);
    EXPECT_EQ(BitsAfterNumber<GAMEPROTO_CS_KINGS_AIRSTRIKE_INFO_REQ>(), 1u + 2 * 32 + 4 * 96);
    EXPECT_EQ(BitsAfterNumber<GAMEPROTO_CS_SPEICIAL_KNIFE_WARHEAD_SHOOT>(), 8u + 2 * 96 + 128);
    EXPECT_EQ(BitsAfterNumber<GAMEPROTO_CS_USEFUNCITEM_RESURRECTIONCOIN_REQ>(), kHeader + 2 * 16 + kCheck);
    EXPECT_EQ(BitsAfterNumber<GAMEPROTO_CS_MOVE_DASH>(), kHeader + 16 + 128 + kCheck);
    EXPECT_EQ(BitsAfterNumber<GAMEPROTO_SC_SURRENDER_POLL_RESULT>(), kHeader + 4 * 8 + kCheck);
    EXPECT_EQ(BitsAfterNumber<GAMEPROTO_SC_LEVELEND>(), kHeader + 8 + 2 * 16 + 8 + 32 + kCheck);
    EXPECT_EQ(BitsAfterNumber<GAMEPROTO_SC_AI2ROUNDSTART>(), kHeader + 13 * 8 + kCheck);
    EXPECT_EQ(BitsAfterNumber<GAMEPROTO_SC_AI2SHIPYARDROUNDSTART>(), kHeader + 21 * 8 + 1 + 32 + kCheck);
    EXPECT_EQ(BitsAfterNumber<GAMEPROTO_SC_ESCAPE_TEAMMATCH_STAGE>(), kHeader + 16 + 8 + 96 + kCheck);
    EXPECT_EQ(BitsAfterNumber<GAMEPROTO_SC_NJ_CARGO_HELICOPTER>(), 16u + 10 * 8 + 8 + 3 * 32 + 8);
    EXPECT_EQ(BitsAfterNumber<GAMEPROTO_SC_CAPTAIN_MATCH_END_INFO>(), 3u * 32 + 4 * 8 + 20 * 8 + 2 * 8 + 1);
    EXPECT_EQ(BitsAfterNumber<GAMEPROTO_SC_CAPTAIN_MATCH_BATTLE_SLOT>(), 1u + 3 * 32 + 10 * 10);
    EXPECT_EQ(BitsAfterNumber<GAMEPROTO_SC_CAPTAIN_MATCH_SYNC_DATA>(), 16u * 80 + 2 * 8);
    EXPECT_EQ(BitsAfterNumber<GAMEPROTO_SC_KINGS_SYNC_DATA>(), 32u + 2 * 8 + 16 + 16 * 40);
    EXPECT_EQ(BitsAfterNumber<GAMEPROTO_SC_SHEEP_FOLLOW>(), 2u * 8 + 7 * 40 + 1 + 16);
    EXPECT_EQ(BitsAfterNumber<GAMEPROTO_SC_COIN_RESPAWN>(), 8u + 5 * (32 + 32 + 96 + 8) + 1);
}

TEST(ThrowingMessages, SpecialWeaponsCheckByteCoversTheWeapon) {
    EXPECT_EQ(GAMEPROTO_CS_SUBTYPE_GRENADEWEAPON_FIRE({.m_nWeaponId = 0x0123}).BodySum(), 0x23);
}

TEST(CaptainMatchMessages, TheFightersEventsTakeTurns) {
    GAMEPROTO_SC_CAPTAIN_MATCH_END_INFO sent;
    sent.m_nEvents[0] = {1, 2};
    sent.m_nEvents[1] = {11, 12};
    const MessageWriter packed = Pack(MSG_SC_CAPTAIN_MATCH_END_INFO, sent);
    MessageReader reader = packed;
    for (std::size_t bits = 16 + 3 * 32 + 4 * 8; bits > 0; --bits) reader.ReadBits(1);
    for (const std::uint32_t event : {1u, 11u, 2u, 12u, 0u}) EXPECT_EQ(reader.ReadBits(8), event);
}

/// A shot that announces more than any list holds.
struct BoastfulShot : GAMEPROTO_SC_COMMON<BoastfulShot, Check::Off> {
    std::uint8_t m_nBullets = 0;
    std::uint8_t m_nHits = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        std::int32_t number = 77;
        bool flag = false;
        ar.Bits(number, 32);
        ar.Bits(number, 16);
        for (int i = 0; i < 3; ++i) ar.Flag(flag);
        ar.Bits(m_nBullets, 8);
        for (int i = 0; i < std::min<int>(m_nBullets, 8); ++i) {
            ar.Bits(m_nHits, 8);
            for (int j = 0; j < std::min<int>(m_nHits, 4); ++j) {
                ar.Bits(number, 32);
                ar.Bits(number, 8);
            }
        }
    }
};

TEST(EscapeMessages, ShotsCarryNoMoreThanEightBulletsOfFourHits) {
    using Shot = GAMEPROTO_SC_ESCAPE_TEAMMATCH_AIVIP_FIRE;
    Shot shot;
    EXPECT_EQ(BitsAfterNumber(shot), 32u + 16 + 3 + 8);
    shot.m_Bullets.assign(2, Shot::Bullet(1));
    EXPECT_EQ(BitsAfterNumber(shot), 155u);

    bool isRight = false;
    const auto received =
        Unpack<Shot>(Pack(MSG_SC_ESCAPE_TEAMMATCH_AIVIP_FIRE, BoastfulShot{.m_nBullets = 9, .m_nHits = 6}), isRight);
    EXPECT_TRUE(isRight);
    ASSERT_EQ(received.m_Bullets.size(), 8u);
    for (const Shot::Bullet& bullet : received.m_Bullets) {
        ASSERT_EQ(bullet.size(), 4u);
        EXPECT_EQ(bullet[3].m_nVictim, 77);
    }
}

}  // namespace
