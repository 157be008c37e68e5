// The server application sends orders that are damaged, doubled, late or meant for another match. For a long run, and
// one with other orders:
//
//     DAMAGED_ORDERS=2000 DAMAGE_SEED=7 ./test '*DamagedOrders*'

#include "protocol/running_game.h"
#include "tests/match/match_player.h"
#include "tests/support/file_damage.h"
#include "tests/support/trial.h"

namespace {

/// An order as its bytes.
struct SentOrder {
    // The length is kept in bits beside the bytes, because an order can end within a byte: 13 bits
    // take (13 + 7) / 8 = 2 bytes, and the three left over must not be sent as content.
    std::string bytes;
    std::size_t bits = 0;

    // Implicit on purpose, so that a MessageWriter can stand in the braced list of ListOrders and
    // be converted there.
    SentOrder(const MessageWriter& message) : bits(message.BitCount()) {
        bytes.resize((bits + 7) / 8);
        message.Reader().ReadRaw(bytes.data(), bits);
    }
};

// Plays matches of the sample while orders drawn from ListOrders reach the server between frames.
// The choices about orders come from `damage`, so one seed gives the same disturbance again.
struct DamagedOrders : MatchPlayer {
    // A placeholder. Each test puts one made from its own seed here before anything is drawn.
    FileDamage damage{0};

    // Two draws in three take a number from the table, where limits of common types are crossed.
    // The third gives 0 to 199, which is often a plausible value.
    int WildNumber() {
        constexpr int kNumbers[] = {
            -1,    0,     1,           2,  std::numeric_limits<int>::min(), std::numeric_limits<int>::max(), 127, 255,
            32768, 65535, -1000000000, 100};
        return damage.Below(3) ? kNumbers[damage.Below(std::size(kNumbers))] : static_cast<int>(damage.Below(200));
    }
    /// Right in form, with a few numbers that make no sense.
    host::Room MakeWild(host::Room room) {
        // Up to three of these are overwritten. The same one may be drawn twice, and with a count
        // of 0 they all stay as they were.
        int* const numbers[] = {&room.gameType,   &room.winType,  &room.goal,         &room.rounds,
                                &room.weaponMode, &room.botLevel, &room.botWeaponMode};
        for (std::size_t count = damage.Below(4); count > 0; --count)
            *numbers[damage.Below(std::size(numbers))] = WildNumber();
        // Not-a-number fails every ordered comparison, so a range check that only asks whether a
        // time is too small or too large lets it through.
        constexpr float kTimes[] = {
            -1, 0, 1e38f, -1e38f, std::numeric_limits<float>::quiet_NaN(), std::numeric_limits<float>::infinity()};
        if (damage.Below(3) == 0) room.respawnTime = kTimes[damage.Below(std::size(kTimes))];
        for (bool* const flag : {&room.teamDamage, &room.startWithAnyPlayer, &room.decidesMatch, &room.tags,
                                 &room.throwingAxes, &room.wireBomb, &room.expansion})
            if (damage.Below(8) == 0) *flag = !*flag;
        // About a third of the users get one change each. The slots themselves, the keys of the
        // map, stay right, so ListOrders can still use them as indexes.
        for (auto& [slot, user] : room.users) {
            if (damage.Below(3) != 0) continue;
            // The cast keeps the low eight bits: 32768 becomes 0, 65535 becomes 255, and 255 read
            // as a signed team is -1.
            const auto byte = [this] { return static_cast<std::uint8_t>(WildNumber()); };
            switch (damage.Below(8)) {
                case 0: user.team = static_cast<std::int8_t>(byte()); break;
                case 1: user.isComputer = !user.isComputer; break;
                case 2: user.isObserver = !user.isObserver; break;
                case 3: user.character = WildNumber(); break;
                case 4: user.weapons.assign(6, WildNumber()); break;
                case 5:
                    user.items.assign(30, {.id = WildNumber(), .count = static_cast<std::uint16_t>(WildNumber())});
                    break;
                case 6: user.techCard = {static_cast<std::int8_t>(byte()), byte(), {WildNumber()}}; break;
                default: user.defenceWeapon = {byte(), byte()};
            }
        }
        return room;
    }

    /// All that an application says in the life of a match, in a usual order.
    std::vector<SentOrder> ListOrders(host::MatchDescription match, bool isWild = false) {
        // The description is a copy of the caller's, so wild numbers stay in this one list and
        // don't reach the match that is described.
        if (isWild) match.room = MakeWild(std::move(match.room));
        if (isWild && damage.Below(4) == 0) match.map = static_cast<std::int16_t>(WildNumber());
        const host::Room& room = match.room;
        std::vector<SentOrder> orders{
            host::OrderMap(match.map, static_cast<std::uint8_t>(room.gameType), match.mapOptions),
            host::OrderRoom(room), host::OrderMinimumPlayers(2)};
        // Writes an order's number in 8 bits and then values of 32 bits each. Fields of another
        // width have to be appended by the caller, as for the drops below.
        const auto number = [](std::uint32_t order, std::initializer_list<std::uint32_t> values) {
            MessageWriter message;
            message.WriteBits(order, 8);
            for (const std::uint32_t value : values) message.WriteBits(value, 32);
            return message;
        };
        // The resumption is the order's head followed by the state of a running game, in one
        // message. It names the users of this room in their slots, so that it fits the match in
        // form.
        MessageWriter resumption = host::OrderResumption();
        GAMEPROTO_SC_GAME_RUNNING_INFO running;
        running.m_Match.bResumed = true;
        for (const auto& [slot, user] : room.users)
            running.m_Match.tSlot[static_cast<std::size_t>(slot)] = {.bInUse = true, .nUserNumber = user.number};
        running.Write(resumption);
        orders.emplace_back(resumption);
        for (const auto& [slot, user] : room.users) {
            orders.emplace_back(host::OrderLateUser(room, static_cast<std::uint8_t>(slot), user));
            // This latecomer, unlike the one before, gets a slot from 0 to 19 by chance, which may
            // well belong to somebody else. His number stays 500, so he can also turn up in
            // several places.
            orders.emplace_back(
                host::OrderLateUser(room, static_cast<std::uint8_t>(damage.Below(20)),
                                    {.id = "late", .name = "late", .number = 500, .team = 1, .character = 1}));
        }
        orders.emplace_back(number(26, {2, 3, 20, 0, 0x40590000, 0, 0, 0, 0, 0, 0}));
        MessageWriter drops = number(27, {100});  // none were granted
        drops.WriteBits(3, 16);
        drops.WriteBits(1, 32);
        orders.emplace_back(drops);
        // Needs a room with at least one user.
        orders.emplace_back(host::OrderKick(room.users.begin()->second.number));
        orders.emplace_back(host::OrderHandOver());
        orders.emplace_back(host::OrderKickAll());
        return orders;
    }

    void Send(const SentOrder& order) {
        // The reader gets the length in bits and not the size of the bytes, so a shortened order
        // really ends early although its remaining bytes are still in the buffer.
        engine.ReceiveFromServerApp(MessageReader(reinterpret_cast<const std::byte*>(order.bytes.data()), order.bits));
    }
    SentOrder Damage(SentOrder order) {
        // Needs an order of at least one byte. The first byte holds the order's number.
        const char number = order.bytes[0];
        if (damage.Below(2) == 0) {
            constexpr std::string_view kExtremes = "\xFF\x7F\x80\x01";
            for (std::size_t count = 1 + damage.Below(60); count > 0; --count)
                order.bytes[damage.Below(order.bytes.size())] = kExtremes[damage.Below(kExtremes.size())];
        } else {
            order.bytes = damage.Bytes(std::move(order.bytes));
        }
        // Three times in four the number is put back, so that the damage mostly reaches the code
        // that reads this order's content. The bytes may have come back empty, and then there is
        // nothing to restore.
        if (!order.bytes.empty() && damage.Below(4) != 0) order.bytes[0] = number;
        // The size may have changed, so the length is taken anew. It now covers whole bytes: an
        // order of 13 bits goes out with 16.
        order.bits = order.bytes.size() * 8;
        return order;
    }

    /// What happens in so many seconds of a match. `disturb` runs before each frame.
    template <class Disturb>
    std::vector<std::string> Play(const std::string& name, int seconds, const Disturb& disturb) {
        engine.clock = {};
        StartServer(0);
        story.clear();
        Describe(name);
        OrderDescribed();
        // Sixty frames make a second, so 25 seconds are 1500 frames. An order may end the match
        // early, hence the look at `match` each time.
        for (std::uint32_t frame = 0; match && frame < static_cast<std::uint32_t>(seconds) * 60; ++frame) {
            // Both generators are seeded anew in each frame. If an order caused an additional
            // draw, it would not shift the random numbers of later frames, and two runs stay
            // comparable.
            SRand(frame);
            SeedRandom(frame);
            disturb(frame);
            RunFrame();
        }
        if (match) match->End();
        match.reset();
        RunFrames();
        ForgetMessages();
        // Hands the story out and leaves an empty one for the next run.
        return std::exchange(story, {});
    }
};

// The same match is played twice, once undisturbed and once with shortened orders, and both must
// tell the same story.
TEST_F(DamagedOrders, ThatAreCutChangeNothing) {
    const std::vector<std::string> matches = ListSample();
    const int trials = Setting("DAMAGED_ORDERS", 1);
    for (int i = 0; i < trials; ++i) {
        const int seed = Setting("DAMAGE_SEED", 1) + i;
        const std::string name = matches[static_cast<std::size_t>(seed * 7) % matches.size()];
        damage = FileDamage(static_cast<unsigned>(seed));
        const std::string result = EndTrial(StartTrial(300, [&] {
            const std::vector<std::string> usual = Play(name, 25, [](std::uint32_t) {});
            int cut = 0;
            const std::vector<std::string> disturbed = Play(name, 25, [&](std::uint32_t frame) {
                // Every tenth frame of 1500 gives at most 150 attempts. The check for more than 50
                // below leaves room for those skipped as too short.
                if (frame % 10 != 0) return;
                const std::vector<SentOrder> orders = ListOrders(description);
                SentOrder order = orders[damage.Below(orders.size())];
                // An order of eight bits is nothing but its number and has no content that could
                // be missing.
                if (order.bits <= 8) return;
                // Gives 0 to bits - 1, so at least one bit is lost. Below eight bits even the
                // number is incomplete.
                order.bits = damage.Below(order.bits);
                // Emptied first, so that the one line counted below belongs to this order.
                log.clear();
                Send(order);
                ++cut;
                EXPECT_EQ(
                    std::ranges::count_if(log, [](const std::string& line) { return line.find(" cut") != line.npos; }),
                    1)
                    << int{order.bytes[0]};
            });
            // Without these two checks a match that hardly ran, or in which hardly anything was
            // sent, would pass for one that nothing could disturb.
            EXPECT_GT(cut, 50);
            EXPECT_GT(usual.size(), 5u);
            ExpectSameStory(disturbed, usual);
        }));
        EXPECT_EQ(result, "") << "DAMAGE_SEED=" << seed << " in a match of " << name;
    }
}

// Here orders may ruin the match. What counts is that the same server, without a new start, can
// play an ordinary match afterwards.
TEST_F(DamagedOrders, LeaveAServerThatGoesOn) {
    const std::vector<std::string> matches = ListSample();
    const int trials = Setting("DAMAGED_ORDERS", 2);
    for (int i = 0; i < trials; ++i) {
        const int seed = Setting("DAMAGE_SEED", 1) + i;
        damage = FileDamage(static_cast<unsigned>(seed));
        const std::string name = matches[damage.Below(matches.size())];
        const std::string other = matches[damage.Below(matches.size())];
        const std::string result = EndTrial(StartTrial(300, [&] {
            // One order every 1 to 60 frames, which is between 1200 and 20 times in the 20
            // seconds.
            const std::size_t pace = 1 + damage.Below(60);
            Play(name, 20, [&](std::uint32_t frame) {
                if (frame % pace != 0) return;
                const std::vector<SentOrder> orders =
                    ListOrders(damage.Below(3) ? description : ReadMatch(other), damage.Below(2) == 0);
                const SentOrder& order = orders[damage.Below(orders.size())];
                // Two in three are damaged. The intact order sometimes follows, which makes it a
                // double if the first was intact as well.
                Send(damage.Below(3) ? Damage(order) : order);
                if (damage.Below(4) == 0) Send(order);
            });
            engine.ReceiveFromServerApp(host::OrderKickAll());
            // Play has let go of its match, so the engine's own frames are run here. They give the
            // server time to carry out the removal before the next match is ordered.
            for (int frame = 0; frame < 300; ++frame) engine.RunFrame();
            Describe(other);
            OrderDescribed();
            // This match is described without wild numbers and gets no disturbance, so whatever
            // goes wrong in it was left behind by the earlier one.
            Run(15);
            EXPECT_TRUE(match && match->WentWell()) << LastLines(story);
        }));
        EXPECT_EQ(result, "") << "DAMAGE_SEED=" << seed << " in matches of " << name << " and " << other;
    }
}

}  // namespace
