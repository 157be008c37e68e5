// Every field of the room and of a user, written by hand in the order in which the server application sends them.
#include "rules/round_mgr.h"
#include "server/server_shell.h"
#include "shell/room_info.h"
#include "tests/server/server_fixture.h"

#include <bit>

namespace {

/// Which fields are there.
struct Form {
    const char* name;
    int gameType = kGameTypeTeamMatch;
    bool flag1 = false;
    bool anyPlayer = false;
    bool late = false;
    // User() writes the items whatever this says. It changes only what is expected: with false,
    // the room must drop the items it was sent.
    bool items = true;
    bool serials = true;
    bool options = true;

    // A late joiner's bags carry their cards even when the user's own card is left out, as in
    // "LateJoinInTestRoom".
    bool HasBagOptions() const { return options || late; }
};

// Builds a message piece by piece in "out". Room() calls User() for each slot, and User() calls
// Bag(), TechCard() and Accessory(), so the order of the calls is the order on the wire. Nothing
// marks where a field begins: one write too many or of the wrong width shifts all that follows.
// The values are mostly running numbers, so a shifted field shows up as a wrong number.
class Fields {
public:
    explicit Fields(std::uint32_t number) { Bits(8, {number}); }

    // Negative values go out as two's complement in the given width: -4 in 8 bits is 252, and the
    // reader has to restore the sign.
    void Bits(unsigned width, std::initializer_list<std::int64_t> values) {
        for (const std::int64_t value : values) out.WriteBits(static_cast<std::uint32_t>(value), width);
    }
    /// The first one, and as many more that follow it.
    void Row(unsigned width, int count, std::int64_t first) {
        for (int i = 0; i < count; ++i) Bits(width, {first + i});
    }
    void Text(std::string_view text) { out.WriteString(text); }

    void TechCard(int level) {
        Bits(8, {7, level});
        // Ten gems, 0x10000 + 900 to 0x10000 + 909. The reader is expected to keep the low 16
        // bits, so the last one arrives as 909.
        Row(32, 10, 0x10000 + 900);
    }
    void Bag(const Form& form, int bag) {
        Bits(8, {-4});
        for (int i = 0; i < 6; ++i) {
            Bits(32, {-1});
            Bits(1, {1});
        }
        // The level depends on the bag, so that mixed-up bags are noticed: bag 6 has level 36.
        if (form.HasBagOptions()) TechCard(30 + bag);
        Bits(1, {1});
        Bits(8, {-5, 6});
    }
    void Accessory(int index) {
        // The index comes first and picks the place, so Accessory(1) fills the second one and
        // leaves the first at its defaults.
        Bits(32, {index, 1, 2, 3});
        Bits(8, {0});
        // The main function, 80 + index, then three effects of three values each, so the last
        // value of the third effect is 9.
        Bits(32, {80 + index, 1, 2, 3, 4, 5, 6, 7, 8, 9});
    }

    void User(const Form& form) {
        Bits(1, {1});
        Bits(32, {70001});
        Text("anna");
        Text("Anna's character");
        // Nineteen achievements of five numbers: the last one holds 1800 to 1804.
        for (int i = 0; i < 19; ++i) Row(32, 5, 100 * i);
        Text("a text of sixteen");
        Bits(32, {77});
        Bits(8, {9});
        Bits(1, {1, 0});
        Bits(8, {6});
        // The character, then seven pieces of clothing, the last of which is 5007.
        Row(32, 8, 5000);
        for (int i = 0; i < 30; ++i) {
            Bits(32, {6000 + i});
            Bits(16, {20 + i});
            // Beyond 32 bits, so a serial cut to 32 bits would be noticed.
            if (form.serials) out.WriteBits64((std::uint64_t{1} << 40) + i);
        }
        // The same thirty numbers stand before the user's card for a late joiner, whatever the
        // options say. Otherwise they follow the card, and only if there are options.
        if (form.late) Row(16, 30, 3000);
        if (form.options) TechCard(8);
        if (form.options && !form.late) Row(16, 30, 3000);
        // Five weapons, helmet and armour, a byte each. The weapon 255 stands for none and has to
        // become 65535 in the wider field.
        Bits(8, {11, 12, 13, 14, 255, 21, 22});
        for (int bag = 0; bag < 7; ++bag) Bag(form, bag);
        // The rank is kept in 8 bits: 300 - 256 = 44.
        Bits(32, {300});
        Row(8, 34, 1);
        out.WriteBits64(std::uint64_t{1} << 50);
        Bits(1, {1, 1});
        Bits(8, {35, 41});
        Bits(32, {42000});
        Row(16, 4, 430);
        // A late joiner's message lacks this bit.
        if (!form.late) Bits(1, {1});
        Bits(1, {1, 0, 1});
        // The reader must cap the count and go on after two accessories, or the rest of the
        // message would be read from the wrong place.
        Bits(8, {9});  // counts as 2
        Accessory(1);
        Accessory(5);
        // Three weapons in each of seven bags. The last pair, [6][2], is number 6 * 3 + 2 = 20 and
        // so has serial 1020 and 20 kills.
        for (int i = 0; i < 21; ++i) {
            out.WriteBits64(1000 + i);
            Bits(32, {i});
        }
        // Five parts for each of those 21 weapons: the very last is number 104, with the value
        // 2104.
        for (int i = 0; i < 21 * 5; ++i) out.WriteBits64(2000 + i);
        // The weapon level sent as 4 is expected as 5, one more than on the wire.
        Bits(8, {49, 2, 4});
        Row(8, 11, 52);
    }

    void Room(const Form& form) {
        Bits(1, {form.flag1, 1, 0, 1});
        Bits(32, {5, 16, 65535, form.gameType});
        Bits(1, {form.anyPlayer});
        Bits(32, {kWinByTime, 13});
        Bits(16, {17});
        Bits(32, {1, 2});
        for (int slot = 0; slot < 16; ++slot) User(form);
        // 20.5 has an exact binary form, so the test can compare it for equality.
        out.WriteFloat(20.5f);
        Bits(1, {1});
        Bits(8, {25});
        Bits(1, {1});
        Bits(8, {-3});
        Bits(1, {0, 1});
        Bits(32, {351, -352});
        // Three rows of five codes, filled row by row: [2][4] is number 2 * 5 + 4 = 14.
        for (int i = 0; i < 15; ++i) Text("code" + std::to_string(i));
        Bits(1, {0, 1, 0});
    }

    MessageWriter out;
};

// A card that wasn't sent must show the values of an empty one, with type -1 and the rest zero.
void ExpectTechCard(const TechCardRecord& card, bool isThere, int level) {
    EXPECT_EQ(card.nType, isThere ? 7 : -1);
    EXPECT_EQ(card.nLevel, isThere ? level : 0);
    EXPECT_EQ(card.anGem[9], isThere ? 909 : 0);
}

void ExpectUser(const UserInfo& user, const Form& form) {
    EXPECT_TRUE(user.bInUse);
    EXPECT_EQ(user.nUserNumber, 70001);
    EXPECT_EQ(user.szUserID, "anna");
    // The 16 characters sent are cut to 13.
    EXPECT_EQ(user.szUserCharname, "Anna's charac");
    EXPECT_EQ(user.tAchievement[18].nMainCode, 1800);
    EXPECT_EQ(user.tAchievement[18].nLimitCount, 1804);
    // The 17 characters sent are cut to 15, or to 14 for a late joiner.
    EXPECT_EQ(user.szText3, form.late ? "a text of sixt" : "a text of sixte");
    EXPECT_EQ(user.nValue7, 77);
    EXPECT_EQ(user.nTeamNumber, 9);
    EXPECT_TRUE(user.bObserver);
    EXPECT_FALSE(user.bComputer);
    EXPECT_EQ(user.nTeam, 6);
    EXPECT_EQ(user.tCharItemInfoIndex, 5000);
    EXPECT_EQ(user.aDressItemInfoIndex[6], 5007);
    EXPECT_EQ(user.tItem[29].nId, form.items ? 6029 : -1);
    EXPECT_EQ(user.tItem[29].nCount, form.items ? 49 : 0);
    EXPECT_EQ(user.tItem[29].nSerial, form.serials ? (std::uint64_t{1} << 40) + 29 : 0);
    EXPECT_EQ(user.anCheckItem[29], form.options || form.late ? 3029 : 0);
    ExpectTechCard(user.tTechCard, form.options, 8);
    EXPECT_EQ(user.anWeapon, (std::array<std::uint16_t, 5>{11, 12, 13, 14, 65535}));
    EXPECT_EQ(user.nHelmet, 21);
    EXPECT_EQ(user.nBodyArmor, 22);
    const WeaponBag& bag = user.tBag[6];
    EXPECT_EQ(bag.nLook, -4);
    EXPECT_EQ(bag.anWeapon[5], kNoWeapon);
    ExpectTechCard(bag.tTechCard, form.HasBagOptions(), 36);
    EXPECT_TRUE(bag.bCarriedAmmo);
    EXPECT_EQ(bag.anCarriedAmmo, (std::array<std::int32_t, 2>{-5, 6}));
    EXPECT_EQ(user.nRank, 44);
    EXPECT_EQ(user.tClientBlock[33], 34);
    EXPECT_EQ(user.nSerial, std::uint64_t{1} << 50);
    EXPECT_TRUE(user.bNoDamage);
    EXPECT_EQ(user.anItemBonus[5], 1);  // of the privilege
    EXPECT_EQ(user.anItemBonus[6], 0);
    EXPECT_EQ(user.nVoteImmunity, 35u);
    EXPECT_EQ(user.nEntryLevel, 41);
    EXPECT_EQ(user.nSavedAIScore, 42000);
    EXPECT_EQ(user.anClientValue[3], 433);
    EXPECT_EQ(user.abClientFlag, (std::array<bool, 3>{true, false, true}));
    EXPECT_EQ(user.tAccessory[0].nState, -1);
    EXPECT_EQ(user.tAccessory[1].nMainFunction, 81);
    EXPECT_FALSE(user.tAccessory[1].bActive);
    EXPECT_EQ(user.tAccessory[1].tEffect[2].nValue, 9u);
    EXPECT_EQ(user.tWeaponKill[6][2].nSerial, 1020u);
    EXPECT_EQ(user.tWeaponKill[6][2].nKills, 20u);
    EXPECT_EQ(user.tWeaponState[6][2].tParts[4], 2104u);
    EXPECT_EQ(user.nPVLevel, 49);
    EXPECT_EQ(user.nDefenceWeaponType, 2);
    EXPECT_EQ(user.nDefenceWeaponLevel, 5);
    EXPECT_EQ(user.anDefenceWeapon[10], 62);
}

class RoomMessage : public ServerFixture, public testing::WithParamInterface<Form> {};

TEST_P(RoomMessage, EveryFieldArrives) {
    const Form& form = GetParam();
    StartMatch();
    // Message 14 brings a single user who joins late, message 7 the whole room.
    Fields fields(form.late ? 14 : 7);
    if (form.late) {
        // The late joiner's message has no such field, so the room is told beforehand.
        GetRoomInfo()->bStartWithAnyPlayer = form.anyPlayer;
        fields.Bits(8, {15});
        fields.User(form);
        engine.ReceiveFromServerApp(fields.out);
        ExpectUser(*GetUserInfoSlot(15), form);
        EXPECT_TRUE(GetUserInfoSlot(15)->bJoinedLate);
        return;
    }

    fields.Room(form);
    engine.ReceiveFromServerApp(fields.out);
    ExpectUser(*GetUserInfoSlot(0), form);
    // The last slot is right only if all users before it were read with exactly the right length.
    ExpectUser(*GetUserInfoSlot(15), form);
    EXPECT_EQ(GetUserCount(), 16);
    const RoomInfo& room = *GetRoomInfo();
    EXPECT_TRUE(room.bDecideMatch);
    EXPECT_EQ(room.nGameType, form.gameType);
    EXPECT_EQ(room.nStartMoney, 0);
    EXPECT_EQ(room.fRespawnTime, 20.5f);
    EXPECT_TRUE(room.bTagOption);
    EXPECT_TRUE(room.bTeamDamage);
    EXPECT_EQ(room.nThrowAxe, 25);
    EXPECT_TRUE(room.bVVIP);
    EXPECT_FALSE(room.bThrowOption);
    EXPECT_TRUE(room.bHandicap);
    EXPECT_EQ(room.anTeamHandicap, (std::array<std::int32_t, 2>{351, -352}));
    EXPECT_EQ(room.szRewardCode[2][4], "code14");
    EXPECT_FALSE(room.bWireBomb);
    EXPECT_TRUE(room.bZeda4Expansion);
    EXPECT_TRUE(GetServerShell().m_StartWait.bActive);
    // One line for each of the sixteen users, who all have the same name.
    EXPECT_EQ(CountLogged("[ACHIEVE_LOG][SERVERAPPMSG_SETROOMINFO] Achieve Info UserID:anna "), 16);
}

// The game type decides too: with flag1 set, the items are dropped in a team match but kept in one
// with bots. The names become part of the test names.
INSTANTIATE_TEST_SUITE_P(
    , RoomMessage,
    testing::Values(Form{"Plain"},
                    Form{.name = "Flag1", .flag1 = true, .items = false, .serials = false, .options = false},
                    Form{.name = "Flag1WithBots",
                         .gameType = kGameTypeBotTeamMatch,
                         .flag1 = true,
                         .serials = false,
                         .options = false},
                    Form{.name = "Training",
                         .gameType = kGameTypeWeaponTraining,
                         .items = false,
                         .serials = false,
                         .options = false},
                    Form{.name = "TestRoom", .anyPlayer = true, .items = false, .serials = false, .options = false},
                    Form{.name = "LateJoin", .late = true},
                    Form{.name = "LateJoinInTestRoom", .anyPlayer = true, .late = true, .options = false}),
    [](const auto& test) { return test.param.name; });

}  // namespace
