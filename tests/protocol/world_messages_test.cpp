// The messages about monsters, levels, the course of the match and the checks for cheats.
#include "protocol/ai.h"
#include "protocol/boss.h"
#include "protocol/cheat.h"
#include "protocol/level_events.h"
#include "protocol/match_notices.h"
#include "protocol/notices.h"
#include "protocol/pickups.h"
#include "protocol/player_requests.h"
#include "protocol/world.h"
#include "protocol/world_machines.h"
#include "tests/protocol/round_trip.h"

namespace {

// This group and those below it name types alone and give no values. Lengths, lists that are too
// long and narrowed numbers are tested further down, for chosen messages. A new type has to be
// added to a list by name.
TEST(MessageRoundTrip, Notices) { ExpectRoundTrips<PlayerNotice, ObjectNotice>(); }

TEST(MessageRoundTrip, AI) {
    ExpectRoundTrips<
        GAMEPROTO_SC_AI_SET_WEAPONSLOT, GAMEPROTO_SC_AI_DAMAGE, GAMEPROTO_SC_AI_YOUDEAD, GAMEPROTO_SC_AI_RESPAWN,
        GAMEPROTO_SC_AI_SHOTINFO, GAMEPROTO_SC_AI_SCORE, GAMEPROTO_CS_AI_DAMAGE, GAMEPROTO_SC_AIWALLNAVIJUMP,
        GAMEPROTO_SC_AIWALLNAVIJUMP_JOIN, GAMEPROTO_SC_AIVELOCITY, GAMEPROTO_SC_AI_FORCE_POS, GAMEPROTO_SC_FAST_DROP,
        GAMEPROTO_SC_SET_STRAIGHTFLY, GAMEPROTO_SC_INIT_MOVE_INV_Y, GAMEPROTO_SC_WAVE_AI_POSVEL,
        GAMEPROTO_CS_AI_COLLISION, GAMEPROTO_CS_AI_FLAGOBJ_PASS, GAMEPROTO_CS_AI_DEAD_POS, GAMEPROTO_SC_AI_ADD,
        GAMEPROTO_SC_WAVE_AI_ADD, GAMEPROTO_SC_WAVE_AI_DIE, GAMEPROTO_SC_AI_ANIMATION, GAMEPROTO_SC_AI_DISAPPEAR,
        GAMEPROTO_SC_AI_COMBINEDATA, GAMEPROTO_SC_AI_SLOWTYPE, GAMEPROTO_CS_SET_SLOW_AI, GAMEPROTO_SC_ADD_BOOSTING_GAGE,
        GAMEPROTO_SC_ADD_HP_VVIPBUFF, GAMEPROTO_SC_HPINFO_AI, GAMEPROTO_SC_ADD_PARTS_ACK,
        GAMEPROTO_SC_CHANGE_PROP_PARTS_ACK, GAMEPROTO_SC_DEBUG_PATH, GAMEPROTO_SC_DEBUG_LINE>();
}

TEST(MessageRoundTrip, Boss) {
    ExpectRoundTrips<GAMEPROTO_SC_LOWERLASER_SET, GAMEPROTO_SC_EYELASER_TARGETING, GAMEPROTO_SC_EYELASER_TARGETING_NODE,
                     GAMEPROTO_SC_MULTIBEAM_BEAM, GAMEPROTO_SC_AI_FIRECANNON_FIRE, GAMEPROTO_SC_AI_BIGBEAR_CANNON_FIRE,
                     GAMEPROTO_SC_FRAGMEN_CATAPULT, GAMEPROTO_SC_PLAY_CATAPULT_SOUND, GAMEPROTO_SC_PHOENIX_TARGETINFO,
                     GAMEPROTO_SC_GRAB_LINE, GAMEPROTO_SC_AI_DELAYFIRE, GAMEPROTO_SC_CATAPULT_EFFECT,
                     GAMEPROTO_CS_SPECIALWEAPON_DECOY, GAMEPROTO_SC_SET_EFFECT, GAMEPROTO_CS_CATAPULT_SOCKET,
                     GAMEPROTO_CS_FRAGMEN_SOCKET, GAMEPROTO_CS_GET_EVENT_SOCKET, GAMEPROTO_SC_STOPEFFECT,
                     GAMEPROTO_SC_DIEDISAPPERTIME_SET, GAMEPROTO_SC_BOSSTOMAKEROT, GAMEPROTO_SC_AIBURROWSITE,
                     GAMEPROTO_SC_WALLEFFECTZONE_POS, GAMEPROTO_SC_ZUMABOSS_DESTROYOBJECT_POS,
                     GAMEPROTO_SC_ZUMABOSS_DESTROYOBJECT_ACK>();
}

TEST(MessageRoundTrip, Cheat) {
    ExpectRoundTrips<GAMEPROTO_SC_HACK_PARAMETER, GAMEPROTO_CS_HACK_VERIFICATION_ACK,
                     GAMEPROTO_SC_DAMAGEHACK_VERIFICATION_REQ, GAMEPROTO_CS_DAMAGE_CALCULATION_RESULT,
                     GAMEPROTO_CS_PARA_CHECK, GAMEPROTO_CS_CHECK_TEX, GAMEPROTO_CS_DROPPED_WEAPONHACKCHECK>();
}

TEST(MessageRoundTrip, World) {
    ExpectRoundTrips<GAMEPROTO_SC_BOMBSITES, GAMEPROTO_SC_LADDERAREA, GAMEPROTO_SC_AMMOSUPPLYSITE,
                     GAMEPROTO_SC_DAMAGESITE, GAMEPROTO_SC_MAP_REGION,
                     GAMEPROTO_SC_DAMAGE_CAMPING_REGION_UI_VIEWWARNING, GAMEPROTO_SC_ESCAPE_SUCCESS,
                     GAMEPROTO_SC_DAMAGESITE_STATE, GAMEPROTO_SC_WORLD_END_POINT, GAMEPROTO_SC_ANTISNOWVOLUME,
                     GAMEPROTO_SC_START_CAMERA_VOLUME, GAMEPROTO_SC_BREAKABLE, GAMEPROTO_SC_BREAKABLE_STATE,
                     GAMEPROTO_SC_HPOBJECT_INFO, GAMEPROTO_SC_DOOR_STATE, GAMEPROTO_SC_DOOR, GAMEPROTO_SC_LASER_POINT,
                     GAMEPROTO_SC_LASER_ACTIVE_ZONE>();
}

TEST(MessageRoundTrip, WorldMachines) {
    ExpectRoundTrips<GAMEPROTO_SC_MOUNTED_WEAPON_SITE, GAMEPROTO_SC_INIT_MOUNTED_WEAPON,
                     GAMEPROTO_SC_MOUNTED_WEAPON_SITE_ACK, GAMEPROTO_SC_RELEASE_MOUNTED_WEAPON_ACK,
                     GAMEPROTO_SC_ENABLE_MOUNTED_WEAPON, GAMEPROTO_SC_MOVELOCATION, GAMEPROTO_SC_MOVELOCATION_MOVE,
                     GAMEPROTO_SC_MOVINGSCANNER, GAMEPROTO_CHANGE_MOVINGSCANNER_POINT, GAMEPROTO_SC_INIT_RAPPEL_AREA,
                     GAMEPROTO_SC_RAPPEL_VELANDROT, GAMEPROTO_SC_SLIDINGWALL_NODE, GAMEPROTO_SC_INIT_SOUNDPOINT,
                     GAMEPROTO_SPRINKLER, GAMEPROTO_SC_TRIGGER_INFO, GAMEPROTO_SC_TRIGGER_ONOFF_REPLAY,
                     GAMEPROTO_SC_INIT_TWISTER, GAMEPROTO_SC_SUBGRAVITY_ZONE>();
}

TEST(MessageRoundTrip, LevelEvents) {
    ExpectRoundTrips<GAMEPROTO_SC_AIEVENTMESSAGE, GAMEPROTO_SC_AIEVENT_SOUND, GAMEPROTO_SC_SET_TRACKBGM,
                     GAMEPROTO_SC_TIME_LAPSE, GAMEPROTO_SC_GRAY_SCREEN, GAMEPROTO_SC_AI_EVENT_FLASHBANG,
                     GAMEPROTO_SC_AI_EVENT_CAM_JITTER, GAMEPROTO_SC_EVENT_UI_IMAGE, GAMEPROTO_SC_DSP,
                     GAMEPROTO_SC_EVENT_CAMERA, GAMEPROTO_SC_POINT_DATA, GAMEPROTO_SC_EVENT_EFFECT,
                     GAMEPROTO_SC_INIT_STAGELIGHT, GAMEPROTO_SC_STAGELIGHT_PLOT, GAMEPROTO_SC_STAGELIGHT_PROP,
                     GAMEPROTO_SC_CHANGE_ZONE_PROPS, GAMEPROTO_SC_INIT_NODE, GAMEPROTO_SC_DELAYTRIGGER_INFO,
                     GAMEPROTO_SC_DELAYTRIGGER_SHOWMESSAGE>();
}

TEST(MessageRoundTrip, Pickups) {
    ExpectRoundTrips<GAMEPROTO_SC_PICKUPWEAPON, GAMEPROTO_CS_DROPPEDWEAPON_REQ, GAMEPROTO_SC_INGAME_ITEM_DROPPED,
                     GAMEPROTO_SC_INGAME_ITEM_DISAPPEARED, GAMEPROTO_SC_DISTRIBUTIONBOX_RESPAWN,
                     GAMEPROTO_SC_DESTROY_DISTRIBUTIONBOX, GAMEPROTO_SC_SPECIALWEAPON,
                     GAMEPROTO_SC_SPECIALWEAPON_COUNTDOWN, GAMEPROTO_SC_SPECIALWEAPON_GRENADEPOS>();
}

TEST(MessageRoundTrip, MatchNotices) {
    ExpectRoundTrips<GAMEPROTO_SC_ROUNDMVP, GAMEPROTO_SC_VVIPTEAM_GAMEEND_MSG, GAMEPROTO_SC_HIDDENTEAMINDEX,
                     GAMEPROTO_SC_FORCELEAVE_POLLSTART, GAMEPROTO_SC_FORCELEAVE_POLLRESULT, GAMEPROTO_SC_SET_BASE_LIFFE,
                     GAMEPROTO_SC_NANO3_RESPAWN, GAMEPROTO_SC_NORESPAWN, GAMEPROTO_SC_DEFENSE_SUCCESS,
                     GAMEPROTO_SC_BONUSTIMELEFT, GAMEPROTO_SC_AI_BONUSLEVEL_STOPPOINT, GAMEPROTO_SC_BONUSROUND_BOMBING,
                     GAMEPROTO_SC_CREATE_SOCCERBALL, GAMEPROTO_SC_SOCCER_RESET_BALL, GAMEPROTO_SC_SOCCER_GOAL_IN>();
}

TEST(MessageRoundTrip, PlayerRequests) {
    ExpectRoundTrips<GAMEPROTO_CS_BOMBGRENADE, GAMEPROTO_CS_AMMORELOAD_CANCELED, GAMEPROTO_SC_PINGSET,
                     GAMEPROTO_CS_PING, GAMEPROTO_CS_TRANSFORM_HUMANBOSS, GAMEPROTO_CS_INCREASE_DECIDE_NANO,
                     GAMEPROTO_CS_VVIP_SCAN, GAMEPROTO_SC_VVIP_THERE, GAMEPROTO_CS_SPRAY, GAMEPROTO_SC_SPRAY,
                     GAMEPROTO_CS_UCCSPRAY, GAMEPROTO_SC_UCCSPRAY, GAMEPROTO_CS_SOCCER_DROP_BALL_MOVE_POS>();
}

/// Without the number.
template <class Message>
std::size_t BitsOf(Message message) {
    // Any number would do, since it takes the 16 bits that are subtracted; the one used here says
    // nothing about the type of the message.
    return Pack(MSG_SC_SCORE, message).BitCount() - 16;
}

// The messages keep their default values unless a case sets a field. An empty list can cost no
// more than its count, while an array of fixed size is sent in full: eight sockets take 32 + 8 *
// 96 = 800 bits though none was set. A field that is dropped or widened in both writing and
// reading shows up here, where a round trip would still agree with itself.
TEST(MessageLength, IsWhatTheClientsExpect) {
    // Parts of the sums, in bits. An empty text still takes 8, so the plain door with three of
    // them comes to 24 + 96 + 32 + 16 + 1 + 8 + 16 + 1 = 194.
    constexpr std::size_t kHeader = 5 + 8, kCheck = 8, kObject = 32, kVector = 96, kNoText = 8;
    using Players = MessageList<std::uint8_t, kMaxPlayers>;
    // Some cases show fields that depend on others. A trigger that is off ends after 33 bits, one
    // that is on takes 97. A zone of unknown type sends its object and type, 48 bits, and no
    // value. Fifteen chosen players take 24 + 15 * 8 = 144 bits, but sixteen just 24: then the
    // players themselves are left out.
    const struct {
        const char* name;
        std::size_t bits, expected;
    } cases[] = {
        {"one player", BitsOf(GAMEPROTO_SC_C4_CARRIEDBY{}), 8},
        {"hidden team", BitsOf(GAMEPROTO_SC_HIDDENTEAMINDEX{}), 8 + kCheck},
        {"ping", BitsOf(GAMEPROTO_CS_PING{}), kHeader + 16 + kCheck},
        {"no parameters", BitsOf(GAMEPROTO_SC_HACK_PARAMETER{}), kHeader + 16 + kCheck},
        {"no bomb sites", BitsOf(GAMEPROTO_SC_BOMBSITES{}), 8 + kCheck},
        {"no zones", BitsOf(GAMEPROTO_SC_DROPBOX_DESTROYZONE{}), 8},
        {"no points", BitsOf(GAMEPROTO_SC_POINT_DATA{}), 8},
        {"no monsters", BitsOf(GAMEPROTO_SC_HPINFO_AI{}), 89},
        {"path", BitsOf(GAMEPROTO_SC_DEBUG_PATH{}), 32 + 1920 + 8 + 32},
        {"eight sockets", BitsOf(GAMEPROTO_CS_CATAPULT_SOCKET{}), 32 + 8 * kVector},
        {"two sockets", BitsOf(GAMEPROTO_CS_FRAGMEN_SOCKET{}), 32 + 2 * kVector},
        {"ten sockets", BitsOf(GAMEPROTO_CS_GET_EVENT_SOCKET{}), 32 + 10 * kVector},
        {"grab line", BitsOf(GAMEPROTO_SC_GRAB_LINE{}), 32 + 10 * kVector},
        {"fragments", BitsOf(GAMEPROTO_SC_FRAGMEN_CATAPULT{}), 32 + 8 + 20 * 32},
        {"skill target", BitsOf(GAMEPROTO_SC_PHOENIX_TARGETINFO{}), 32 + 16 + kVector + 10 * 40},
        {"twister", BitsOf(GAMEPROTO_SC_INIT_TWISTER{}), 8 + 32 + 8960 + kNoText},
        {"sprinkler", BitsOf(GAMEPROTO_SPRINKLER{}), kObject + 64 + 6 * kNoText},
        {"trigger that is off", BitsOf(GAMEPROTO_SC_TRIGGER_INFO{}), kObject + 1},
        {"trigger that is on", BitsOf(GAMEPROTO_SC_TRIGGER_INFO{.m_bEnabled = true}), 3 * kObject + 1},
        {"plain breakable", BitsOf(GAMEPROTO_SC_BREAKABLE{}), 32 + 3},
        {"plain door", BitsOf(GAMEPROTO_SC_DOOR{}), 24 + kVector + kObject + 2 * kNoText + 1 + kNoText + 16 + 1},
        {"stage light", BitsOf(GAMEPROTO_SC_STAGELIGHT_PROP{}), 48 + 3 * 32 + kVector + 33},
        {"zone, flag", BitsOf(GAMEPROTO_SC_CHANGE_ZONE_PROPS{.m_nType = GAMEPROTO_SC_CHANGE_ZONE_PROPS::kFlag}),
         kObject + 16 + 1},
        {"zone, unknown type",
         BitsOf(GAMEPROTO_SC_CHANGE_ZONE_PROPS{.m_nType = GAMEPROTO_SC_CHANGE_ZONE_PROPS::Type{4}}), kObject + 16},
        {"award", BitsOf(GAMEPROTO_SC_ROUNDMVP{}), 32 + 32 + 8 + 3 * 65 + 16 * (20 * 32 + 2 * 32 + 7)},
        {"15 chosen players", BitsOf(GAMEPROTO_SC_VVIPTEAM_GAMEEND_MSG{.m_Players = Players(15, 1)}), 24 + 15 * 8},
        {"16 chosen players", BitsOf(GAMEPROTO_SC_VVIPTEAM_GAMEEND_MSG{.m_Players = Players(16, 1)}), 24},
    };
    for (const auto& test : cases) EXPECT_EQ(test.bits, test.expected) << test.name;
}

/// Reads a client's message whose fields `write` puts there by hand. All of it must be taken in.
template <class Message>
Message ReadFromClient(const auto& write) {
    // No Message object is packed here, which makes it possible to announce and send more entries
    // than its lists can hold. The callback has to put the fields in wire order, between the
    // header and the check byte; one bit too many or too few shifts what is read after it.
    MessageWriter message;
    message.WriteBits(MSG_SC_SCORE, 16);
    WriteMessageHeader(message, 0);
    write(message);
    WriteCheckByte(message, 0, 0);
    bool isRight = false;
    Message received = Unpack<Message>(message, isRight);
    EXPECT_TRUE(isRight);
    return received;
}

TEST(ClientLists, SlowedMonstersKeepWhatFits) {
    // A triple holds the count announced, the objects written and the objects kept; the first
    // spells out std::array and so gives its type to the others. Of 60 objects 50 are kept, and
    // the other ten must still be read past, or the weapon and the direction behind them would
    // come out wrong. 0x80 and 0xFF are -128 and -1 as signed bytes and yield an empty list.
    for (const auto& [announced, sent, kept] : {std::array{3, 3, 3}, {60, 60, 50}, {0x80, 0, 0}, {0xFF, 0, 0}}) {
        const auto received = ReadFromClient<GAMEPROTO_CS_SET_SLOW_AI>([&](MessageWriter& message) {
            message.WriteBits(2, 8);
            message.WriteBits(announced, 8);
            for (int i = 0; i < sent; ++i) message.WriteObject({7});
            message.WriteBits(9, 8);
            message.WriteBits(1234, 16);
            message.WriteDirection({1, 2, 3});
        });
        EXPECT_EQ(received.m_Objects.size(), kept) << announced;
        EXPECT_EQ(received.m_nWeaponId, 1234) << announced;
        EXPECT_EQ(received.m_vDirection, (LTVector{1, 2, 3})) << announced;
    }
}

// What is over the limit isn't read at all here, unlike the lists of slowed monsters and of file
// records, where it is read and dropped. Reading all six values of the first entry would take away
// those of the others.
TEST(ClientLists, DamageResultStopsAtEightEntriesOfFourValues) {
    const auto received = ReadFromClient<GAMEPROTO_CS_DAMAGE_CALCULATION_RESULT>([](MessageWriter& message) {
        message.WriteBits(5, 8);
        // Nine entries are announced but only eight lengths follow, because the reader stops at
        // eight.
        message.WriteBits(9, 8);
        // All lengths come first, then the values in one run. The 6 is cut to 4, so the run has 4
        // + 1 + 2 = 7 values: 100 to 103 for the first entry, 104 for the second, none for the
        // next five, 105 and 106 for the last.
        for (const int values : {6, 1, 0, 0, 0, 0, 0, 2}) message.WriteBits(values, 8);
        for (int value = 100; value < 100 + 4 + 1 + 2; ++value) message.WriteBits(value, 16);
    });
    ASSERT_EQ(received.m_Entries.size(), 8u);
    EXPECT_EQ(received.m_Entries[0], (MessageList<std::uint16_t, 4>{100, 101, 102, 103}));
    EXPECT_EQ(received.m_Entries[1], (MessageList<std::uint16_t, 4>{104}));
    EXPECT_EQ(received.m_Entries[7], (MessageList<std::uint16_t, 4>{105, 106}));
}

TEST(ClientLists, FileCheckKeepsWhatFits) {
    // The record count is a signed number of 16 bits, and -1 gives no records. Of 410 records the
    // last is read and dropped.
    for (const auto& [announced, sent, kept] : {std::array{2, 2, 2}, {410, 410, 409}, {-1, 0, 0}}) {
        const auto received = ReadFromClient<GAMEPROTO_CS_CHECK_TEX>([&](MessageWriter& message) {
            message.WriteBits(9, 8);
            message.WriteBits(77, 16);
            // Nine checksums for a list that keeps eight: the ninth has to be read past.
            message.WriteBits(9, 8);
            for (int i = 0; i < 9; ++i) message.WriteString("0123456789abcdef");
            message.WriteBits(31, 8);
            // One run of 38 numbers: 0 to 30 are the 31 items announced, of which 30 are kept, and
            // 31 to 37 are the dress items. The first dress item is 31 only if the surplus item
            // has been read past.
            for (int i = 0; i < 31 + 7; ++i) message.WriteBits(i, 16);
            message.WriteBits(announced, 16);
            for (int i = 0; i < sent * 10; ++i) message.WriteBits(i, 16);
        });
        EXPECT_EQ(received.m_Checksums, (MessageList<MessageText<16>, 8>(8, "0123456789abcdef")));
        EXPECT_EQ(received.m_FuncItems.size(), 30u);
        EXPECT_EQ(received.m_nDressItems[0], 31);
        // The count stays as announced, 410 or -1, so it can differ from the size of the list.
        EXPECT_EQ(received.m_nRecordCount, announced);
        ASSERT_EQ(received.m_Records.size(), kept);
        if (kept > 0) {
            // The last number of the last record kept, 409 * 10 - 1 = 4089: the records at the
            // front are the ones that stay.
            EXPECT_EQ(received.m_Records.back()[9], kept * 10 - 1);
        }
    }
}

TEST(AIMessages, HealedPlayerTravelsWithHisSign) {
    GAMEPROTO_SC_ADD_HP_VVIPBUFF sent;
    const MessageWriter packed = Pack(MSG_SC_ADD_HP_VVIPBUFF, sent);
    MessageReader reader = packed;
    // The 16 bits of the message number and 32 more lie ahead of the player.
    reader.ReadBits(32);
    reader.ReadBits(16);
    // All 16 bits set are -1 as a signed number; a reader that takes the field as unsigned would
    // get 65535.
    EXPECT_EQ(reader.ReadBits(16), 0xFFFFu);
}

TEST(AIMessages, WaveMonsterTellsWholeNumbersAndNoHeight) {
    bool isRight = false;
    // Fractions are cut towards zero and not rounded: -1.9 becomes -1 and 2.9 becomes 2. The
    // height, y, comes back as 0, for 50 as for 1. The speed has 16 bits with a sign, so 40000
    // wraps to 40000 - 65536 = -25536 and points the other way, while -3 arrives as it is.
    GAMEPROTO_SC_WAVE_AI_POSVEL sent{.m_vPosition = {-1.9f, 50, 2.9f}, .m_vVelocity = {40000, 1, -3}};
    const auto received = Unpack<GAMEPROTO_SC_WAVE_AI_POSVEL>(Pack(MSG_SC_WAVE_AI_POSVEL, sent), isRight);
    EXPECT_EQ(received.m_vPosition, (LTVector{-1, 0, 2}));
    EXPECT_EQ(received.m_vVelocity, (LTVector{40000 - 65536, 0, -3}));
}

}  // namespace
