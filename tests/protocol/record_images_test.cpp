// The two records that the server application takes byte for byte. Its places, and the order in which the same values
// travel to the clients, are written down here a second time, straight from the image.

#include "protocol/game_end.h"
#include "protocol/user_stat.h"

#include <gtest/gtest.h>
#include <vector>

namespace {

/// `count` values with `step` bytes between them; the next repetition of the group finds them `stride` bytes on.
struct Place {
    std::size_t offset;
    unsigned bits;
    std::size_t stride = 0;
    int count = 1;
    std::size_t step = 0;
    bool isText = false;  ///< then `bits` is the longest that it gets
};
struct Group {
    int repeats;
    std::vector<Place> places;
};

constexpr Place Text(std::size_t offset, unsigned length, std::size_t stride = 0) {
    return {.offset = offset, .bits = length, .stride = stride, .isText = true};
}

template <class Visit>
void VisitPlaces(const std::vector<Group>& groups, const Visit& visit) {
    for (const Group& group : groups)
        for (int i = 0; i < group.repeats; ++i)
            for (const Place& place : group.places)
                for (int k = 0; k < place.count; ++k) visit(place, place.offset + i * place.stride + k * place.step);
}

template <class Image>
using Bytes = std::array<std::uint8_t, sizeof(Image)>;

/// Every byte has another value than its neighbours; what is one bit is 0 or 1.
template <class Image>
Bytes<Image> MakeImage(const std::vector<Group>& groups) {
    Bytes<Image> bytes;
    for (std::size_t i = 0; i < bytes.size(); ++i) bytes[i] = static_cast<std::uint8_t>((i * 40503u) >> 9 & 0x7F);
    VisitPlaces(groups, [&](const Place& place, std::size_t at) {
        if (place.bits == 1) bytes[at] &= 1;
    });
    return bytes;
}

/// Names the first place of the image that the message has otherwise.
template <class Image>
void ExpectPlaces(MessageReader message, const Bytes<Image>& bytes, const std::vector<Group>& groups) {
    bool isSame = true;
    VisitPlaces(groups, [&](const Place& place, std::size_t at) {
        if (!isSame) return;
        MessageWriter expected;
        if (place.isText) {
            const std::string_view field(reinterpret_cast<const char*>(&bytes[at]), place.bits);
            expected.WriteString(field.substr(0, field.find('\0')));
        } else {
            for (unsigned bit = 0; bit < place.bits; ++bit) expected.WriteBits(bytes[at + bit / 8] >> bit % 8 & 1, 1);
        }
        MessageReader bits = expected;
        while (isSame && bits.BitPosition() < bits.BitCount()) isSame = message.ReadBits(1) == bits.ReadBits(1);
        EXPECT_TRUE(isSame) << "byte " << at << " of the record";
    });
    EXPECT_TRUE(!isSame || (message.BitPosition() == message.BitCount() && !message.IsPastEnd()));
}

template <class Message, class Image>
void ExpectOrder(const std::vector<Group>& groups, const Bytes<Image>& bytes) {
    const auto message = std::make_unique<Message>();
    static_cast<Image&>(*message) = std::bit_cast<Image>(bytes);
    MessageWriter written;
    message->Write(written);
    ExpectPlaces<Image>(written, bytes, groups);

    // What is read gives the same message again.
    const auto copy = std::make_unique<Message>();
    MessageReader reader = written;
    EXPECT_TRUE(copy->Read(reader));
    EXPECT_EQ(reader.BitPosition(), reader.BitCount());
    MessageWriter again;
    copy->Write(again);
    ExpectPlaces<Image>(again, bytes, groups);
}

TEST(RecordImages, GameEndTravelsInOrder) {
    const std::vector<Group> groups = {
        {1, {{20, 1}, {21, 8}, {22, 16, 0, 2, 2}, {54, 8}}},
        {16,
         {Text(55, 13, 14),
          {280, 16, 2},
          {312, 16, 2},
          {344, 16, 2},
          {376, 16, 2},
          {408, 16, 2},
          {440, 16, 2},
          {472, 16, 2},
          {504, 8, 1},
          {520, 32, 4},
          {584, 16, 2},
          {616, 16, 2},
          {648, 16, 2}}},
        {1, {{680, 8}, {684, 8}, {688, 8}, {692, 8}, {696, 16}, {698, 16}}},
        {16, {{700, 32, 4}, {764, 8, 4}, {828, 8, 4}, Text(892, 14, 15), {1132, 32, 4}}},
        {1, {{1196, 8, 0, 7, 4}, {1288, 8}, {1289, 1}, {1290, 8}, {1292, 32}, {1296, 8}, {1296, 8}}},
        {16, {{1298, 16, 14, 7, 2}}},
    };
    std::vector<Group> all = groups;

    // The eleven pairs come before the other books of the same player.
    for (std::size_t slot = 0; slot < 16; ++slot) {
        all.push_back({11, {{1522 + 22 * slot, 16, 2}, {1874 + 22 * slot, 16, 2}}});
        all.push_back({1,
                       {{2226 + slot, 8},
                        {2242 + slot, 8},
                        {2258 + slot, 8},
                        {2274 + 2 * slot, 16},
                        {2306 + slot, 8},
                        {2322 + 2 * slot, 16, 0, 6, 32},
                        {2514 + 60 * slot, 16, 0, 30, 2},
                        {13144 + 2 * slot, 16},
                        {13176, 32},
                        {13180 + 2 * slot, 16, 0, 3, 32},
                        Text(13276 + 11 * slot, 11),
                        Text(13276 + 11 * slot + 176, 11),
                        Text(13276 + 11 * slot + 352, 11),
                        {14536 + 4 * slot, 32},
                        {14600 + 2 * slot, 16},
                        {14632 + 4 * slot, 32},
                        {16308 + 4 * slot, 32},
                        {16372 + 2 * slot, 16}}});
    }

    const std::vector<Group> rest = {
        {1,
         {{14484, 32},
          {14513, 8},
          {14525, 8},
          {14488, 8},
          {14520, 8},
          {14532, 8},
          {14516, 32},
          {14528, 32},
          {14490, 16},
          {14492, 16},
          {14494, 8},
          {14496, 32},
          {14500, 32},
          {14504, 32},
          {14508, 8},
          {14476, 16},
          {14478, 16},
          {14480, 16},
          {14482, 16}}},
        {16,
         {{14696, 16, 2},
          {14728, 16, 2},
          {14760, 32, 4},
          {14824, 16, 2},
          {14856, 32, 4},
          {14920, 32, 4},
          {14984, 32, 4},
          {15048, 8, 1},
          {15064, 8, 1}}},
        {1, {{15080, 32}}},
        {2, {{15084, 8, 1}, {15086, 8, 1}, {15088, 8, 1}}},
        {16, {{15092, 32, 4}}},
        {16, {{15292, 32, 32, 5, 4}, {15312, 16, 32, 3, 2}, {15318, 8, 32, 4, 1}}},
        {32, {{15804, 32, 12}, {15808, 8, 12}, {15812, 32, 12}}},
        {16, {{1224, 32, 4}}},
        {1,
         {{16188, 8},
          {16404, 16, 0, 26, 2},
          {16578, 8, 0, 6, 1},
          {16584, 32, 0, 16, 4},
          {16648, 1, 0, 16, 1},
          {16664, 32},
          {16668, 32, 0, 16, 4}}},
        {96, {{16732, 16, 8}, {16734, 16, 8}, {16736, 32, 8}}},
        {1,
         {{17500, 32, 0, 16, 4},
          {17564, 16, 0, 16, 2},
          {17596, 16, 0, 16, 2},
          {17695, 8, 0, 4, 1},
          {17700, 32},
          {17704, 32},
          {17708, 16},
          {17710, 16}}},
        {6, {{17712, 16, 4}, {17714, 8, 4}, {17715, 8, 4}}},
        {16, {{17736, 1, 1}, {17752, 1, 1}, {17768, 16, 2, 5, 32}, {17928, 32, 4}}},
        {1, {{17992, 8}, {17993, 8}}},
        {2, {{22026, 16, 16}, {22028, 8, 16}, {22030, 16, 16}, {22032, 8, 16, 9, 1}}},
        {1, {{22058, 16, 0, 4, 2}, {22066, 8, 0, 48, 1}, {22114, 16, 0, 7, 2}, {22128, 16, 0, 16, 2}, {22160, 16}}},
        {16, {{22162, 16, 2}, {22194, 16, 2}, {22226, 16, 2}, {22258, 8, 6, 6, 1}}},
        {4, {{22354, 8, 7, 7, 1}, {22382, 8, 1}, {22386, 8, 1}, {22390, 8, 1}}},
        {1,
         {{22396, 32, 0, 3, 4},
          {22408, 8, 0, 48, 1},
          {22456, 1, 0, 48, 1},
          {22504, 8, 0, 48, 1},
          {22552, 8, 0, 16, 1},
          {22568, 16, 0, 8, 2}}},
        {16, {{22584, 16, 2, 9, 32}}},
        {1, {{22872, 32}, {22876, 16, 0, 16, 2}, {22908, 16, 0, 16, 2}, {22940, 32, 0, 16, 4}}},
        {16, {{23004, 16, 20, 10, 2}}},
        {16, {{23324, 16, 32, 7, 2}, {23340, 16, 32, 7, 2}}},
        {1, {{23836, 8, 0, 7, 1}}},
        {16, {{23844, 32, 4}, {23908, 32, 4}}},
        {16, {{23972, 32, 4}, {24036, 1, 1}}},
        {1, {{24052, 32}}},
    };
    all.insert(all.end(), rest.begin(), rest.end());

    auto bytes = MakeImage<GameEndImage>(all);
    bytes[21] = 2;  // teams
    ExpectOrder<GAMEPROTO_SS_GAMEEND, GameEndImage>(all, bytes);
}

TEST(RecordImages, UserStatTravelsInOrder) {
    const std::vector<Group> groups = {
        {1,
         {{20, 16, 0, 5, 2}, {32, 32, 0, 3, 4}, {44, 8}, {45, 8}, Text(46, 14), {64, 32}, {68, 8}, {70, 16, 0, 7, 2}}},
        {11, {{84, 16, 2}, {106, 16, 2}}},
        {1, {{128, 8, 0, 3, 1}, {132, 16}, {134, 8}, {136, 16}, {138, 8}}},
        {3, {{140, 32, 4}, {260, 32, 4}}},
        {1, {{868, 1},   {869, 1},           {872, 32, 0, 5, 4}, {892, 16, 0, 5, 2}, {904, 32},     {908, 8},
             {909, 8},   {912, 32, 0, 5, 4}, {932, 16, 0, 3, 2}, {938, 8, 0, 4, 1},  {944, 32},     {948, 8},
             {952, 32},  {956, 32},          {960, 8},           {964, 32},          {968, 8},      {970, 16},
             {972, 16},  {976, 32},          {980, 16},          Text(982, 11),      Text(993, 11), Text(1004, 11),
             {1108, 16}, {1112, 32}}},
        {6, {{1116, 16, 8}, {1118, 16, 8}, {1120, 32, 8}}},
        {1, {{1164, 32}, {1168, 16, 0, 4, 2}, {1176, 8, 0, 3, 1}, {1179, 1, 0, 3, 1}, {1182, 8, 0, 4, 1}}},
    };
    auto bytes = MakeImage<UserStatImage>(groups);
    bytes[138] = 3;  // items
    ExpectOrder<GAMEPROTO_SC_HOST_USER_STAT, UserStatImage>(groups, bytes);
}

/// Values that never travel to the clients.
TEST(RecordImages, ServerApplicationFindsTheRest) {
    EXPECT_EQ(offsetof(GameEndImage, m_nItem), 3476);
    EXPECT_EQ(offsetof(GameEndImage, m_nItemSerial), 5400);
    EXPECT_EQ(offsetof(GameEndImage, m_nItemExtra), 9240);
    EXPECT_EQ(offsetof(GameEndImage, m_nModeValue1), 11160);
    EXPECT_EQ(offsetof(GameEndImage, m_nModeItemValue), 11224);
    EXPECT_EQ(offsetof(GameEndImage, m_nBagCard), 13804);
    EXPECT_EQ(offsetof(GameEndImage, m_nBagKills), 14028);
    EXPECT_EQ(offsetof(GameEndImage, m_nBagDeaths), 14252);
    EXPECT_EQ(offsetof(GameEndImage, m_nFiveKillSurvivals), 15156);
    EXPECT_EQ(offsetof(GameEndImage, m_nGhostKills), 15188);
    EXPECT_EQ(offsetof(GameEndImage, m_nGhostRounds), 15220);
    EXPECT_EQ(offsetof(GameEndImage, m_nGhostKills32), 15228);
    EXPECT_EQ(offsetof(GameEndImage, m_nBossKills), 16189);
    EXPECT_EQ(offsetof(GameEndImage, m_nRevives), 16205);
    EXPECT_EQ(offsetof(GameEndImage, m_ModeBlock1), 16224);
    EXPECT_EQ(offsetof(GameEndImage, m_nRoundsToWin), 16456);
    EXPECT_EQ(offsetof(GameEndImage, m_ModeBlock2), 16482);
    EXPECT_EQ(offsetof(GameEndImage, m_nWolves), 17628);
    EXPECT_EQ(offsetof(GameEndImage, m_nLost), 17660);
    EXPECT_EQ(offsetof(GameEndImage, m_nMinigame), 17692);
    EXPECT_EQ(offsetof(GameEndImage, m_WeaponKills), 17994);

    EXPECT_EQ(offsetof(UserStatImage, m_nItemSerial), 384);
    EXPECT_EQ(offsetof(UserStatImage, m_nItemExtra), 624);
    EXPECT_EQ(offsetof(UserStatImage, m_nScores83), 1024);
}

TEST(RecordImages, ReportBeginsEmpty) {
    const auto report = NewGameEndReport();
    const auto bytes = std::bit_cast<Bytes<GameEndImage>>(report->Image());
    for (std::size_t i = 0; i < bytes.size(); ++i) {
        const bool isNobody = i >= 700 && i < 764;
        const bool isNoItem = (i >= 3476 && i < 5396) || (i >= 5400 && i < 9240);
        ASSERT_EQ(bytes[i], isNobody || isNoItem ? 255 : 0) << "byte " << i;
    }
    const MessageWriter message = PackImage(AppNotice::MatchReport, report->Image());
    EXPECT_EQ(message.BitCount(), 8u + 192448u);
}

TEST(RecordImages, ClientsHearOfNoLoss) {
    GAMEPROTO_SS_GAMEEND report;
    report.m_nEP[0] = -5;
    report.m_nGP[1] = 300;
    report.m_RewardCode[0][2] = std::string_view("1234567890AB");
    const MessageWriter message = Pack(MSG_SC_GAMEEND, report);
    MessageReader reader = message;
    EXPECT_EQ(reader.ReadBits(16), 76u);
    GAMEPROTO_SS_GAMEEND heard;
    EXPECT_TRUE(heard.Read(reader));
    EXPECT_EQ(heard.m_nEP[0], 0);
    EXPECT_EQ(heard.m_nGP[1], 300);
    EXPECT_EQ(report.m_nEP[0], -5);
    EXPECT_EQ(std::string_view(heard.m_RewardCode[0][2]), "1234567890A");
    EXPECT_EQ(std::string_view(heard.m_RewardCode[1][2]), "");
}

}  // namespace
