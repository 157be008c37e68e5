/*
 * Builds binary orders for the engine: an eight-bit order number first, then fields known by their
 * position alone. Order, width and presence of each field are therefore part of the protocol, and
 * unused fields still go out as zeros or -1. OrderRoom and OrderLateUser share UserWriter, whose
 * flags decide which optional fields a user's part has. The functions keep no state; each returns
 * a finished message for the caller to pass on.
 */
#include "host/server_app.h"

#include "protocol/server_app.h"

namespace host {

namespace {

// These lists have fixed lengths in the message: missing entries are filled up, and entries beyond
// the count are left out.
constexpr int kItems = 30;
constexpr int kBags = 7;
constexpr int kWeaponsInBag = 6;
constexpr int kGems = 10;

MessageWriter Order(AppOrder number) {
    MessageWriter order;
    order.WriteBits(static_cast<std::uint32_t>(number), 8);
    return order;
}

/// One user, in the message of the room or in that of a late joiner.
class UserWriter {
public:
    UserWriter(MessageWriter& message, const Room& room, bool isLate)
        : m_Out(message),
          m_bLate(isLate),
          m_bHasOptions(room.gameType != kGameTypeTutorial && room.gameType != kGameTypeWeaponTraining &&
                        !room.startWithAnyPlayer),
          m_bTags(room.tags) {}

    // A free slot comes with a null user and is written from a default RoomUser with slot -1. It
    // has to take the same steps as a taken slot, since a skipped field would shift everything
    // behind it.
    void Write(int slot, const RoomUser* user) {
        static const RoomUser kNobody;
        const RoomUser& who = user ? *user : kNobody;
        WriteIdentity(who, user != nullptr);
        WriteSeat(who, user ? slot : -1);
        WriteLook(who);
        WriteItems(who);
        WriteEquipment(who);
        WriteStanding();
        Zeros(8);                      // no accessories
        Zeros(kBags * 3 * (64 + 32));  // kills with each weapon
        Zeros(kBags * 3 * 5 * 64);     // what is mounted on them
        WriteDefenceWeapon(who.defenceWeapon);
    }

private:
    void Number(std::int32_t value, unsigned bits = 32) { m_Out.WriteBits(static_cast<std::uint32_t>(value), bits); }
    void Flag(bool value) { m_Out.WriteBits(value, 1); }
    // Splits a run into pieces of at most 32 bits: 80 goes out as 32, 32 and 16. The count must be
    // above 0, as the last piece is written without a test.
    void Zeros(int bits) {
        for (; bits > 32; bits -= 32) Number(0);
        Number(0, static_cast<unsigned>(bits));
    }

    void WriteIdentity(const RoomUser& user, bool isInUse) {
        Flag(isInUse);
        Number(user.number);
        m_Out.WriteString(user.id);
        // A user without a name of his own is shown by his login name.
        m_Out.WriteString(user.name.empty() ? user.id : user.name);
        Zeros(19 * 5 * 32);     // achievements
        m_Out.WriteString("");  // a second name, and a number with it
        Number(0);
    }

    void WriteSeat(const RoomUser& user, int slot) {
        Number(slot, 8);
        Flag(user.isObserver);
        Flag(user.isComputer);
        Number(user.team, 8);
    }

    void WriteLook(const RoomUser& user) {
        Number(user.character);
        for (std::size_t i = 0; i < 7; ++i) Number(i < user.clothes.size() ? user.clothes[i] : -1);
    }

    void WriteItems(const RoomUser& user) {
        for (std::size_t i = 0; i < kItems; ++i) {
            // A missing entry keeps the default id of -1, but its count has to be set to 0 because
            // a RoomItem starts with 1.
            const RoomItem item = i < user.items.size() ? user.items[i] : RoomItem{.count = 0};
            Number(item.id);
            Number(item.count, 16);
            if (m_bHasOptions || m_bLate) m_Out.WriteBits64(item.serial);
        }
        // The order differs between the messages. With options, the late one has 480 zero bits and
        // then the card of 336 bits, while the room's has the card first and the zeros behind it.
        // Without options there is no card, and only the late message has the zeros.
        if (m_bLate) Zeros(kItems * 16);  // what the cheat checks look at
        if (m_bHasOptions) WriteTechCard({});
        if (m_bHasOptions && !m_bLate) Zeros(kItems * 16);
    }

    void WriteTechCard(const TechCard& card) {
        Number(card.type, 8);
        Number(card.level, 8);
        for (std::size_t i = 0; i < kGems; ++i) Number(i < card.gems.size() ? card.gems[i] : 0);
    }

    void WriteEquipment(const RoomUser& user) {
        for (int i = 0; i < 5; ++i) Number(-1, 8);  // weapons beside the bags
        Number(-1, 8);                              // no helmet, no armour
        Number(-1, 8);
        WriteBag(user.weapons, user.techCard);
        for (int bag = 1; bag < kBags; ++bag) WriteBag({}, {});
    }

    void WriteBag(const std::vector<std::int32_t>& weapons, const TechCard& card) {
        Zeros(8);
        for (std::size_t i = 0; i < kWeaponsInBag; ++i) {
            Number(i < weapons.size() ? weapons[i] : -1);
            Flag(false);
        }
        // Unlike the card behind the items, this one is in every late message, even for a room
        // without options. A bag takes 559 bits with it and 223 without.
        if (m_bHasOptions || m_bLate) WriteTechCard(card);
        Zeros(1 + 2 * 8);  // carried ammunition
    }

    void WriteStanding() {
        Number(54);                  // the lowest rank
        Zeros(272 + 64);             // only passed on
        Zeros(2);                    // can be hurt, no privilege
        Zeros(8 + 8 + 32 + 4 * 16);  // votes; a match against monsters; only passed on
        if (!m_bLate) Flag(m_bTags);
        Zeros(3);  // only passed on
    }

    void WriteDefenceWeapon(const DefenceWeapon& weapon) {
        Zeros(8);
        Number(weapon.type, 8);
        Number(weapon.level, 8);
        Zeros(11 * 8);
    }

    MessageWriter& m_Out;
    const bool m_bLate;
    const bool m_bHasOptions;
    const bool m_bTags;
};

}  // namespace

MessageWriter OrderMap(std::int16_t map, std::uint8_t gameType, const MapOptions& options) {
    MessageWriter order = Order(AppOrder::LoadMap);
    // Narrowing to 16 bits first keeps the sign of a negative number out of the higher bits: -1
    // becomes 65535.
    order.WriteBits(static_cast<std::uint16_t>(map), 16);
    order.WriteBits(gameType, 8);
    order.WriteBits(options.loadWorld, 1);
    order.WriteBits(options.hostSlot, 8);
    order.WriteBits(options.subType, 8);
    return order;
}

MessageWriter OrderRoom(const Room& room) {
    MessageWriter order = Order(AppOrder::SetRoom);
    // It also takes the bool decidesMatch, which thus fills 32 bits, while startWithAnyPlayer gets
    // a single one.
    const auto number = [&](std::int32_t value) { order.WriteBits(static_cast<std::uint32_t>(value), 32); };
    const auto zeros = [&](int count) {
        for (; count > 0; --count) order.WriteBits(0, 1);
    };
    zeros(4);  // options of special rooms
    number(room.decidesMatch);
    // Counts the taken slots, though the loop below writes a part for every slot. A key outside 0
    // to kMaxPlayers - 1 would be counted but not written.
    number(static_cast<std::int32_t>(room.users.size()));
    number(room.rounds);
    number(room.gameType);
    order.WriteBits(room.startWithAnyPlayer, 1);
    number(room.winType);
    number(room.goal);
    zeros(16);  // start money
    number(room.botLevel);
    number(room.botWeaponMode);
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        const auto user = room.users.find(slot);
        UserWriter(order, room, false).Write(slot, user == room.users.end() ? nullptr : &user->second);
    }
    order.WriteFloat(room.respawnTime);
    order.WriteBits(room.teamDamage, 1);
    order.WriteBits(room.throwingAxes ? 1 : 255, 8);
    zeros(1);  // no VIP
    order.WriteBits(static_cast<std::uint32_t>(room.weaponMode), 8);
    zeros(1);           // flash and smoke grenades allowed
    zeros(1 + 2 * 32);  // no handicap
    zeros(15 * 8);      // no prizes
    order.WriteBits(room.wireBomb, 1);
    order.WriteBits(room.expansion, 1);
    zeros(1);  // the usual round time
    return order;
}

MessageWriter OrderLateUser(const Room& room, std::uint8_t slot, const RoomUser& user) {
    MessageWriter order = Order(AppOrder::InsertCharacter);
    // The slot goes ahead of the user's part and once more inside it, where WriteSeat puts it.
    order.WriteBits(slot, 8);
    UserWriter(order, room, true).Write(slot, &user);
    return order;
}

MessageWriter OrderKickAll() { return Order(AppOrder::KickAll); }

MessageWriter OrderKick(std::int32_t userNumber) {
    MessageWriter order = Order(AppOrder::KickUser);
    order.WriteBits(static_cast<std::uint32_t>(userNumber), 32);
    return order;
}

MessageWriter OrderMinimumPlayers(std::int32_t count) {
    MessageWriter order = Order(AppOrder::StartWithMinimum);
    order.WriteBits(static_cast<std::uint32_t>(count), 32);
    return order;
}

MessageWriter OrderHandOver() { return Order(AppOrder::HostExit); }

MessageWriter OrderResumption() { return Order(AppOrder::ResumeMatch); }

}  // namespace host
