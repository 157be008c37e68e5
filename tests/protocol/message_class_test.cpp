/*
 * Checks the rules that message classes share, with small classes made for the purpose and with
 * real ones. A class like Sample lists its members once, in Fields, and packing, unpacking and
 * describing all go through that list, so its order is the wire order. The tests pack a message
 * and then count its bits, read single fields or unpack it again. A member set behind a list shows
 * whether reading stayed in step. The last test checks the message names.
 */
#include "protocol/fire.h"
#include "protocol/movement.h"
#include "protocol/player.h"
#include "protocol/presence.h"
#include "protocol/weapon.h"
#include "tests/protocol/round_trip.h"

#include <limits>

namespace {

struct Entry {
    std::uint16_t m_nValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nValue, 16);
    }
};

/// One field of each kind.
struct Sample : GAMEPROTO_SC_COMMON<Sample, Check::Off> {
    std::int8_t m_nSigned = 0;
    // 32 bits in memory but eight on the wire, so reading must extend the sign: -3 travels as fd
    // and has to come back as -3.
    std::int32_t m_nNarrow = 0;
    std::uint64_t m_nLong = 0;
    float m_fSeconds = 0;
    LTRotation m_rRotation;
    std::uint8_t m_nPlayer = kNoPlayer;
    MessageText<5> m_Text;
    MessageList<Entry, 3> m_Entries;
    std::uint8_t m_nLast = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nSigned, 8);
        ar.Bits(m_nNarrow, 8);
        ar.Bits64(m_nLong);
        ar.Whole(m_fSeconds, 16);
        ar.Rotation(m_rRotation);
        ar.Player5(m_nPlayer);
        ar.Text(m_Text);
        ar.List(m_Entries, 8);
        ar.Bits(m_nLast, 8);
    }
};

Sample ReadBack(Sample sent) {
    bool isRight = false;
    // The number only fills the 16 bits in front; the body is Sample's own.
    Sample received = Unpack<Sample>(Pack(MSG_SC_SCORE, sent), isRight);
    EXPECT_TRUE(isRight);
    return received;
}

TEST(MessageClass, RoundTrips) {
    ExpectRoundTrips<Sample, GAMEPROTO_SC_ANIM, GAMEPROTO_SC_FROGJUMP, GAMEPROTO_CS_VELANDROT,
                     GAMEPROTO_CS_REQ_LINKWEAPON, GAMEPROTO_CS_REQ_FORCECHANGEWEAPON, GAMEPROTO_CS_CLIENTFIRE,
                     GAMEPROTO_SC_PLAYERIN>();
}

TEST(MessageClass, FieldsKeepSignAndLoseWhatDoesNotFit) {
    const Sample received = ReadBack({.m_nSigned = -1, .m_nNarrow = -3, .m_fSeconds = 7.9f, .m_Text = "abcdefgh"});
    EXPECT_EQ(received.m_nSigned, -1);
    EXPECT_EQ(received.m_nNarrow, -3);
    EXPECT_EQ(received.m_fSeconds, 7);
    EXPECT_EQ(received.m_nPlayer, kNoPlayer);
    EXPECT_EQ(received.m_Text, "abcde");
    // Converting NaN to an integer is undefined in C++, so Whole has to settle on 0 for it.
    EXPECT_EQ(ReadBack({.m_fSeconds = std::numeric_limits<float>::quiet_NaN()}).m_fSeconds, 0);
}

template <std::size_t kCapacity>
struct Listing : GAMEPROTO_SC_COMMON<Listing<kCapacity>, Check::Off> {
    MessageList<std::uint16_t, kCapacity> m_Values;
    std::uint8_t m_nLast = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.List(m_Values, 8, [&](auto& value) { ar.Bits(value, 16); });
        ar.Bits(m_nLast, 8);
    }
};

TEST(MessageClass, ListTakesInAllThatIsAnnouncedAndKeepsWhatFits) {
    bool isRight = false;
    // Four values are announced to a list with room for two. The reader must still take in all
    // four: stopping after 11 would leave it in front of 12, and m_nLast would become 12 instead
    // of 99.
    const auto received =
        Unpack<Listing<2>>(Pack(MSG_SC_SCORE, Listing<4>{.m_Values = {10, 11, 12, 13}, .m_nLast = 99}), isRight);
    EXPECT_TRUE(isRight);
    EXPECT_EQ(received.m_Values, (MessageList<std::uint16_t, 2>{10, 11}));
    EXPECT_EQ(received.m_nLast, 99);
}

TEST(MessageClass, HeaderCarriesTheSequenceWithItsHalvesSwapped) {
    GAMEPROTO_CS_REQ_LINKWEAPON sent;
    sent.m_nSequence = 0x12;
    const MessageWriter packed = Pack(MSG_CS_REQ_LINKWEAPON, sent);
    EXPECT_EQ(packed.BitCount(), 16u + 5 + 8 + 8 + 32 + 8);
    MessageReader reader = packed;
    EXPECT_EQ(reader.ReadBits(16), MSG_CS_REQ_LINKWEAPON);
    reader.ReadBits(5);
    EXPECT_EQ(reader.ReadBits(8), 0x21u);

    bool isRight = false;
    EXPECT_EQ(Unpack<GAMEPROTO_CS_REQ_LINKWEAPON>(packed, isRight).m_nSequence, 0x12);
    EXPECT_TRUE(isRight);
}

TEST(MessageClass, CheckByteCoversSequenceLengthAndBodySum) {
    // Flips one bit, counted from the start of the packed message, and tells whether Read still
    // accepts it. Bit 37, for example, is bit 5 of byte 4, the lowest bit of the weapon id.
    const auto isAccepted = [](std::size_t changedBit) {
        GAMEPROTO_CS_CLIENTFIRE sent;
        sent.m_nWeaponId = 0x1234;
        const MessageWriter packed = Pack(MSG_CS_CLIENTFIRE, sent);
        std::vector<std::byte> bytes = BytesOf(packed);
        bytes[changedBit / 8] ^= static_cast<std::byte>(1 << changedBit % 8);
        bool isRight = false;
        GAMEPROTO_CS_CLIENTFIRE received;
        MessageReader reader(bytes.data(), packed.BitCount());
        reader.ReadBits(16);
        isRight = received.Read(reader);
        return isRight;
    };
    EXPECT_TRUE(isAccepted(0)) << "the number isn't covered";
    EXPECT_TRUE(isAccepted(16)) << "nor is the 5-bit mark";
    EXPECT_FALSE(isAccepted(21)) << "the sequence is";
    EXPECT_FALSE(isAccepted(16 + 5 + 8 + 8)) << "and the low byte of the weapon id";
    EXPECT_TRUE(isAccepted(16 + 5 + 8 + 8 + 8)) << "but not the high one";
}

TEST(MessageClass, MovementReportGoesOnBehindTheCheckByte) {
    GAMEPROTO_CS_VELANDROT sent;
    sent.m_fHeight = 1.5f;
    // Without velocity a single clear flag stands in its place. The 8 is the check byte, and the
    // 96 + 1 + 32 + 1 bits after it are the part that goes on behind.
    const std::size_t still = Pack(MSG_CS_VELANDROT, sent).BitCount();
    EXPECT_EQ(still, 16u + 13 + 1 + 96 + 13 + 8 + 96 + 1 + 32 + 1);
    sent.m_bHasVelocity = true;
    EXPECT_EQ(Pack(MSG_CS_VELANDROT, sent).BitCount(), still + 96);
}

TEST(MessageClass, ForcedWeaponChangeBeginsBeforeTheHeader) {
    GAMEPROTO_CS_REQ_FORCECHANGEWEAPON sent;
    sent.m_nForceValue = 77;
    const MessageWriter packed = Pack(MSG_CS_REQ_FORCECHANGEWEAPON, sent);
    MessageReader reader = packed;
    reader.ReadBits(16);
    // The value comes straight after the number, ahead of the mark and the sequence.
    EXPECT_EQ(reader.ReadBits(32), 77u);
}

TEST(MessageClass, ShotStopsAtEightBulletsOfFourHits) {
    GAMEPROTO_CS_CLIENTFIRE sent;
    const std::size_t missed = Pack(MSG_CS_CLIENTFIRE, sent).BitCount();
    sent.m_nBulletCount = 9;
    sent.m_Bullets[0].m_nHitCount = 6;
    sent.m_Bullets[0].m_Hits[3].m_nHitNode = 0x50007;
    constexpr std::size_t kHitBits = 96 + 96 + 8 + 32 + 16 + 32 + 16 + 16;
    const MessageWriter packed = Pack(MSG_CS_CLIENTFIRE, sent);
    // Eight bullets bring an 8-bit hit count each, and the first one four hits: 64 + 4 * 312 =
    // 1312 bits more. The counts themselves still arrive as 9 and 6, so code that loops over them
    // needs its own limit.
    EXPECT_EQ(packed.BitCount(), missed + 8 * 8 + 4 * kHitBits);

    bool isRight = false;
    GAMEPROTO_CS_CLIENTFIRE received = Unpack<GAMEPROTO_CS_CLIENTFIRE>(packed, isRight);
    EXPECT_EQ(received.m_nBulletCount, 9);
    EXPECT_EQ(received.m_Bullets[0].m_nHitCount, 6);
    received.WalkHitEntries();
    // Index 3 is the last hit that travels. WalkHitEntries leaves the low half of 0x50007.
    EXPECT_EQ(received.m_Bullets[0].m_Hits[3].m_nHitNode, 7u);
}

TEST(MessageClass, AnimationKnowsThreeTrackers) {
    bool isRight = false;
    const auto received = Unpack<GAMEPROTO_SC_ANIM>(Pack(MSG_SC_ANIM, GAMEPROTO_SC_ANIM{.m_nTracker = 5}), isRight);
    // A plain cut to two bits would turn 5 into 1; the clamp gives 2.
    EXPECT_EQ(received.m_nTracker, 2);
}

TEST(MessageClass, DescribesNameAndValuesInWireOrder) {
    Sample sample{.m_nSigned = -1, .m_fSeconds = 0.5f, .m_nPlayer = 3, .m_Text = "a\nb", .m_nLast = 9};
    sample.m_Entries = {{1}, {2}};
    // These are the members' own values, not their wire form: 0.5 stays, although Whole would send
    // 0. The 0 0 0 1 is the default rotation, and the line break in the text becomes a question
    // mark.
    EXPECT_EQ(Describe(MSG_SC_SCORE, sample), "MSG_SC_SCORE -1 0 0 0.5 0 0 0 1 3 \"a?b\" [ 1 2 ] 9");
}

TEST(MessageNumbers, NamesStandAtTheirNumbers) {
    EXPECT_EQ(MSG_SC_GAMEEND, 76);
    EXPECT_EQ(MSG_SC_HOST_USER_STAT, 127);
    EXPECT_EQ(MSG_SC_AI_INSERTCHARACTER_FLAG, 1267);
    EXPECT_STREQ(GetMessageName(0), "MSG_SC_BOMBSITES");
    EXPECT_STREQ(GetMessageName(1267), "MSG_SC_AI_INSERTCHARACTER_FLAG");
    EXPECT_STREQ(GetMessageName(MESSAGE_ID_NUM), "MESSAGE_ID_NUM");
    // Numbers outside the table give the same answer on either side.
    EXPECT_STREQ(GetMessageName(1269), GetMessageName(-1));
}

}  // namespace
