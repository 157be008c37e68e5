/*
 * Makes up client messages for random tests of the server's message handlers. GetKnowledge gathers
 * the handles, places and numbers that are real for one slot; Next builds a message from them, and
 * Repeat alters a recorded one. Messages with a class are changed by a visitor that is handed to
 * their field layouts, the others are written value by value. Both ways end in Keep, which puts
 * the bits into a buffer of HostileMessages, and Damage may then spoil them there. The returned
 * reader is built on that buffer, so it has to be used up before the next message is asked for.
 */
#include "tests/support/hostile_messages.h"

#include "ai/manager/object_manager.h"
#include "ai/server_object_base.h"
#include "character/character_mgr.h"
#include "equipment/weapon.h"
#include "modes/aimode/ai_mode_player_ex.h"
#include "modes/aimode/ai_mode_rule.h"
#include "modes/arcade/gathering/sheep_base.h"
#include "modes/tower_canyon/defense_core.h"
#include "protocol/ai.h"
#include "protocol/ai_rounds.h"
#include "protocol/air_strike.h"
#include "protocol/arcade.h"
#include "protocol/boss.h"
#include "protocol/cheat.h"
#include "protocol/combat.h"
#include "protocol/damage.h"
#include "protocol/defence_aid.h"
#include "protocol/defence_weapons.h"
#include "protocol/drones_and_missiles.h"
#include "protocol/fire.h"
#include "protocol/items.h"
#include "protocol/kings.h"
#include "protocol/kings_choice.h"
#include "protocol/kings_missions.h"
#include "protocol/longbill.h"
#include "protocol/monster_notices.h"
#include "protocol/movement.h"
#include "protocol/nano.h"
#include "protocol/pickups.h"
#include "protocol/player.h"
#include "protocol/player_requests.h"
#include "protocol/presence.h"
#include "protocol/purchase.h"
#include "protocol/round.h"
#include "protocol/skills.h"
#include "protocol/throwing.h"
#include "protocol/wave.h"
#include "protocol/weapon.h"
#include "protocol/world_machines.h"
#include "rules/rule_selector.h"
#include "shell/globals.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <tuple>
#include <utility>

namespace {

/// Changes fields into what is likely to find a weak spot: numbers at the edges, players, weapons and objects that
/// exist, places close by, and floats that are no numbers.
class HostileFields : public ListFields<HostileFields> {
public:
    static constexpr bool kReads = false;

    /// So many per cent of the fields stay as they are.
    HostileFields(const HostileSender& sender, HostileMessages& random, std::uint32_t kept)
        : m_Sender(sender), m_Random(random), m_nKept(kept) {}

    // A flag chosen for change still gets its old value in half of the cases, since the new one is
    // drawn freely.
    void Flag(bool& value) {
        if (Changes()) value = m_Random.Below(2) == 1;
    }
    template <BitField T>
    void Bits(T& value, BitWidth width) {
        // The number is written to a scratch message and read back with the field's own width, so
        // enums and narrow types are converted as if they had come from a client. The scratch
        // holds 32 bits, which is the widest field this can serve.
        if (!Changes()) return;
        MessageWriter bits;
        bits.WriteBits(Number(), 32);
        MessageReader reader = bits;
        FieldReader(reader).Bits(value, width);
    }
    void Bits64(auto& value) {
        // Number gives 32 bits, so the upper half becomes zero.
        if (Changes()) value = Number();
    }
    void Float(float& value) {
        constexpr float kInfinity = std::numeric_limits<float>::infinity();
        constexpr float kValues[] = {0, -1, 0.5f, 100, 1e9f, -1e30f, kInfinity, -kInfinity, NAN};
        if (!Changes()) return;
        // The range is twice the table's size, so half of the draws take a value from the table
        // and half a whole number. Of 18 draws, 6 gives infinity, while 9 to 17 lead to a number
        // from -2000 to 1999.
        const std::uint32_t choice = m_Random.Below(2 * std::size(kValues));
        value = choice < std::size(kValues) ? kValues[choice] : static_cast<float>(m_Random.Below(4000)) - 2000;
    }
    void Whole(float& value, BitWidth) {
        // Whole numbers from 0 to 199, whatever width the field has on the wire.
        if (Changes()) value = static_cast<float>(m_Random.Below(200));
    }
    void Player5(std::uint8_t& player) {
        // The 32 values that five bits can hold, so slots without a character come up too.
        if (Changes()) player = static_cast<std::uint8_t>(m_Random.Below(32));
    }
    void Object(HOBJECT& object) {
        if (!Changes()) return;
        // A quarter of the changed handles are mere numbers, half of those below 150, where ids of
        // real objects are likelier. The rest name something the sender knows of, so that handlers
        // find an object and go on. The list of characters must not be empty for this.
        if (m_Random.Below(4) == 0)
            object.id = m_Random.Below(2) == 0 ? Number() : m_Random.Below(150);
        else
            object = m_Random.OneOf(m_Sender.characters).object;
    }
    template <std::size_t kCapacity>
    void Text(MessageText<kCapacity>& text) {
        constexpr std::string_view kLetters = "%s%n /log ..\\\xFF\"'";
        // One character repeated, from no times up to the full capacity: a draw of 3 with '%'
        // gives "%%%". The + 1 lets a text fill its capacity exactly.
        if (Changes()) text = std::string(m_Random.Below(kCapacity + 1), kLetters[m_Random.Below(kLetters.size())]);
    }
    void Position(LTVector& vector) {
        // Half of the vectors are changed component by component, so one can be infinite while the
        // others stay honest. The other half change as a whole and land near something known, with
        // offsets below 100, because handlers that check distances would drop nearly all other
        // places.
        if (m_Random.Below(2) == 0) {
            Float(vector.x), Float(vector.y), Float(vector.z);
        } else if (Changes()) {
            const float offset = static_cast<float>(m_Random.Below(100));
            vector = m_Random.OneOf(m_Sender.characters).position + LTVector{offset, offset, -offset};
        }
    }
    void Direction(LTVector& vector) { Position(vector); }
    void Rotation(LTRotation& rotation) { Float(rotation.x), Float(rotation.y), Float(rotation.z), Float(rotation.w); }
    void Raw(LTVector& vector) { Position(vector); }
    void Raw(LTRotation& rotation) { Rotation(rotation); }
    template <std::size_t kSize>
    void Raw(std::array<std::uint8_t, kSize>& bytes) {
        // Every byte decides for itself whether it changes.
        for (std::uint8_t& byte : bytes) Bits(byte, 8);
    }
    template <class T, std::size_t kCapacity>
    std::uint32_t Count(MessageList<T, kCapacity>& list, BitWidth width) {
        if (!Changes()) return static_cast<std::uint32_t>(list.size());
        // The count must fit both the list and its width on the wire: with a capacity of 10 and a
        // width of 3 bits the most is 7. The shift is done in 64 bits because a width of 32 would
        // overflow a 32-bit one.
        const std::uint64_t most = std::min<std::uint64_t>(kCapacity, (1ull << width.count) - 1);
        return m_Random.Below(static_cast<std::uint32_t>(most) + 1);
    }
    template <class T, std::size_t kCapacity, class Layout>
    void Elements(MessageList<T, kCapacity>& list, std::uint32_t count, const Layout& layout) {
        // A list that grows gets fresh elements, and the layout then runs over old and new ones
        // alike, so their fields can change as well. The limit keeps the size within the capacity.
        list.resize(std::min<std::size_t>(count, kCapacity));
        for (T& element : list) layout(element);
    }

private:
    // With 60 kept, the draws 60 to 99 mean a change, which is 40 of 100; with 0 kept each field
    // changes.
    bool Changes() { return m_Random.Below(100) >= m_nKept; }

    std::uint32_t Number() {
        // Three of the eight cases give small numbers below 25, which often are valid kinds or
        // indices. The others are all bits set, one single bit, any 32 bits, and the weapon that
        // the sender really holds.
        switch (m_Random.Below(8)) {
            case 0: return 0xFFFFFFFF;
            case 1: return 0x80000000u >> m_Random.Below(32);
            // Two draws of 16 bits make up the two halves, so any 32-bit number can come out.
            case 2: return m_Random.Below(65536) << 16 | m_Random.Below(65536);
            case 3: return m_Sender.weaponHandle;
            case 4: return m_Sender.weaponId;
            default: return m_Random.Below(25);
        }
    }

    // Both are references: the sender and the generator must outlive the visitor.
    const HostileSender& m_Sender;
    HostileMessages& m_Random;
    std::uint32_t m_nKept;
};

/// Sets one or two numbers of a message to what no honest client has there.
class ExtremeFields : public ListFields<ExtremeFields> {
public:
    static constexpr bool kReads = false;

    // Numbering starts at 0, so the default places of -1 match nothing: such a visitor leaves the
    // message as it is and only counts its numbers. A second one with places from that count then
    // makes the changes.
    explicit ExtremeFields(HostileMessages& random, std::array<int, 2> places = {-1, -1})
        : m_Random(random), m_anPlaces(places) {}

    int Count() const { return m_nCount; }  ///< of the numbers so far

    void Flag(bool& value) {
        if (IsMeant()) value = !value;
    }
    template <BitField T>
    void Bits(T& value, BitWidth width) {
        // The extreme is made for the field's width and then takes the way through a scratch
        // message, as in HostileFields, to suit any field type.
        if (!IsMeant()) return;
        MessageWriter bits;
        bits.WriteBits(Extreme(width.count), 32);
        MessageReader reader = bits;
        FieldReader(reader).Bits(value, width);
    }
    void Bits64(auto& value) {
        // Either all 64 bits are set or only the highest one, which for a signed field are -1 and
        // the lowest value.
        if (IsMeant())
            value = static_cast<std::remove_reference_t<decltype(value)>>(m_Random.Below(2) ? -1ll : 1ll << 63);
    }
    void Float(float& value) {
        using Limits = std::numeric_limits<float>;
        constexpr float kValues[] = {0,
                                     1,
                                     -1,
                                     Limits::max(),
                                     Limits::lowest(),
                                     Limits::denorm_min(),
                                     Limits::infinity(),
                                     -Limits::infinity(),
                                     Limits::quiet_NaN(),
                                     1e9f};
        if (IsMeant()) value = kValues[m_Random.Below(std::size(kValues))];
    }
    void Whole(float& value, BitWidth width) {
        // The extremes are those of the width on the wire: for 8 bits 255, 254, 128 or 127, or one
        // of the indices.
        if (IsMeant()) value = static_cast<float>(Extreme(width.count));
    }
    // Goes through Bits and so counts as one number; with five bits the highest value is 31.
    void Player5(std::uint8_t& player) { Bits(player, 5); }
    void Object(HOBJECT& object) {
        if (IsMeant()) object.id = Extreme(32);
    }
    template <std::size_t kCapacity>
    void Text(MessageText<kCapacity>& text) {
        // Either empty or '%' up to the full capacity.
        if (IsMeant()) text = std::string(m_Random.Below(2) * kCapacity, '%');
    }
    // Counts as three numbers, so one component can become extreme while the other two keep their
    // values.
    void Position(LTVector& vector) { Float(vector.x), Float(vector.y), Float(vector.z); }
    void Direction(LTVector& vector) { Position(vector); }
    void Rotation(LTRotation& rotation) { Float(rotation.x), Float(rotation.y), Float(rotation.z), Float(rotation.w); }
    void Raw(LTVector& vector) { Position(vector); }
    void Raw(LTRotation& rotation) { Rotation(rotation); }
    template <std::size_t kSize>
    void Raw(std::array<std::uint8_t, kSize>& bytes) {
        for (std::uint8_t& byte : bytes) Bits(byte, 8);
    }
    template <class T, std::size_t kCapacity>
    std::uint32_t Count(MessageList<T, kCapacity>& list, BitWidth width) {
        const std::uint64_t most = std::min<std::uint64_t>(kCapacity, (1ull << width.count) - 1);
        // Either no elements or as many as list and width allow. This changes how many numbers
        // follow, so a second chosen place behind it can fall on another field than in the
        // counting pass, or on none.
        return static_cast<std::uint32_t>(IsMeant() ? m_Random.Below(2) * most : list.size());
    }
    template <class T, std::size_t kCapacity, class Layout>
    void Elements(MessageList<T, kCapacity>& list, std::uint32_t count, const Layout& layout) {
        list.resize(std::min<std::size_t>(count, kCapacity));
        for (T& element : list) layout(element);
    }

    // Needs 1 to 32 bits, as the shifts are undefined for 0. For 8 bits, all is 255 and sign is
    // 128, which gives 255, 254, 128 and 127: the limits of unsigned and signed fields. Indices
    // are cut to the width, so 256 becomes 0 there.
    std::uint32_t Extreme(unsigned bits) {
        // The last ones are players, weapon slots and animations, and what comes behind them.
        constexpr std::uint32_t kIndices[] = {0, 1, 7, 8, 9, 15, 16, 17, 31, 32, 255, 256};
        const std::uint32_t all = ~0u >> (32 - bits), sign = 1u << (bits - 1);
        switch (m_Random.Below(6)) {
            case 0: return all;
            case 1: return all - 1;
            case 2: return sign;
            case 3: return sign - 1;
            default: return kIndices[m_Random.Below(std::size(kIndices))] & all;
        }
    }

private:
    // Counts on every call, whether the number is meant or not. Each field method has to call it
    // exactly once per number, or the places drawn after the counting pass would point to other
    // fields. Two equal places simply mean one change.
    bool IsMeant() { return std::ranges::find(m_anPlaces, m_nCount++) != m_anPlaces.end(); }

    HostileMessages& m_Random;
    const std::array<int, 2> m_anPlaces;
    int m_nCount = 0;
};

/// What an honest client would say here, as far as the names of the fields tell it.
template <class Message>
void FillHonestly(Message& message, const HostileSender& sender, HostileMessages& random) {
    // One target is drawn for the whole message, so its handle, index and hit point belong
    // together and pass checks that compare them. Each assignment below is compiled only for
    // classes that have the field, which lets one template serve them all.
    const HostileSender::Character& target = random.OneOf(sender.characters);
    if constexpr (requires { message.m_nPlayer; }) message.m_nPlayer = sender.slot;
    if constexpr (requires { message.m_nAttacker; }) message.m_nAttacker = sender.slot;
    if constexpr (requires { message.m_nWeaponId; }) message.m_nWeaponId = sender.weaponId;
    if constexpr (requires { message.m_nWeaponHandle; }) message.m_nWeaponHandle = sender.weaponHandle;
    // Half of the time any of the slots 0 to 7, otherwise the slot of the weapon in hand.
    if constexpr (requires { message.m_nSlot; })
        message.m_nSlot = static_cast<std::uint8_t>(random.Below(2) == 0 ? random.Below(8) : sender.weaponSlot);
    if constexpr (requires { message.m_nSkill; }) message.m_nSkill = kWeaponSkill;  // gives a weapon
    if constexpr (requires { message.m_vPosition; }) message.m_vPosition = sender.position;
    if constexpr (requires { message.m_hTarget; }) message.m_hTarget = target.object;
    if constexpr (requires { message.m_nDamage; }) message.m_nDamage = 30;
    if constexpr (
        requires { message.m_nKind; } && requires { message.m_nCategory; }) {
        // Kind and category are drawn as a pair, and only for messages with both fields; two
        // separate draws would seldom meet one of these nine combinations.
        constexpr std::pair<int, int> kOffers[] = {{0, 0},  {0, 7},  {0, 13}, {1, 14}, {2, 15},
                                                   {3, 16}, {4, 22}, {5, 23}, {6, 24}};
        std::tie(message.m_nKind, message.m_nCategory) = kOffers[random.Below(std::size(kOffers))];
    }
    // Any known object may stand here. GetKnowledge lists defence weapons among the characters, so
    // real weapons turn up as well.
    if constexpr (requires { message.m_hWeapon; }) message.m_hWeapon = target.object;
    if constexpr (requires { message.m_nAIIndex; }) message.m_nAIIndex = target.aiIndex;
    if constexpr (requires { message.m_nTarget; }) message.m_nTarget = target.aiIndex;
    if constexpr (requires { message.m_Bullets; }) {
        // One bullet with one hit: the two counts must agree with the entry that is filled in
        // below, or the hit would not belong to the message.
        message.m_nBulletCount = 1;
        message.m_Bullets[0].m_nHitCount = 1;
        message.m_Bullets[0].m_Hits[0] = {.m_vPoint = target.position, .m_hObject = target.object, .m_nDamage = 30};
    }
}

// Begins with an honest message and lets HostileFields change part of it, so that one made-up
// field can meet otherwise fitting ones.
template <class Message>
MessageWriter MakeUp(MessageNumber number, const HostileSender& sender, HostileMessages& random) {
    Message message;
    FillHonestly(message, sender, random);
    // At 0 every field is open to change, at 60 about four in ten, at 95 about one in twenty. The
    // high shares get past the first checks of a handler, the low one tries those checks
    // themselves.
    constexpr std::uint32_t kKept[] = {0, 60, 95};
    HostileFields fields(sender, random, kKept[random.Below(std::size(kKept))]);
    message.BeforeHeader(fields);
    message.Fields(fields);
    message.AfterCheck(fields);
    // Set after the visitor has run, so the number fits except in one of fifty messages, where it
    // is one too high. A wrong number in each message would let a handler that checks it drop them
    // all.
    message.m_nSequence = sender.sequence + (random.Below(50) == 0);
    return Pack(number, message);
}

/// What somebody else has said, as the sender's own: as it was, with his name below it, or with extreme numbers.
template <class Message>
MessageWriter Repeat(MessageNumber number, MessageReader body, const HostileSender& sender, HostileMessages& random) {
    Message message;
    // The body must stand behind the message number already; HostileMessages::Repeat has read
    // those 16 bits.
    message.Read(body);
    if (random.Below(2) == 0) {
        if constexpr (requires { message.m_nPlayer; }) message.m_nPlayer = sender.slot;
        if constexpr (requires { message.m_nAttacker; }) message.m_nAttacker = sender.slot;
    }
    // Runs a visitor over all parts of the message, always in the same order, so that a place
    // means the same number in the counting pass and in the changing one.
    const auto change = [&](ExtremeFields fields) {
        message.BeforeHeader(fields);
        message.Fields(fields);
        message.AfterCheck(fields);
        return fields.Count();
    };
    const std::uint32_t numbers = random.Below(3);
    // None, one or two numbers change, each a third of the time. The first pass only counts; with
    // a count of 12 the places drawn are 0 to 11. A message without numbers is left out, as there
    // would be nothing to draw from.
    if (const int count = numbers > 0 ? change(ExtremeFields(random)) : 0; count > 0) {
        const auto draw = [&] { return static_cast<int>(random.Below(static_cast<std::uint32_t>(count))); };
        change(ExtremeFields(random, {draw(), numbers == 2 ? draw() : -1}));
    }
    // The recorded sequence number belongs to another moment or sender, so it is replaced even if
    // the rest stays as it was.
    message.m_nSequence = sender.sequence + (random.Below(100) == 0);
    return Pack(number, message);
}

/// The same for what has no class: some 8, 16 or 32 bits of it become extreme.
MessageWriter RepeatRaw(MessageNumber number, MessageReader body, const HostileSender&, HostileMessages& random) {
    MessageWriter message = Pack(number);
    while (body.BitPosition() < body.BitCount()) {
        const std::size_t left = body.BitCount() - body.BitPosition();
        // Pieces of 8, 16 or 32 bits, cut to what is left: a body of 21 bits may be split into 16
        // and 5. The copy has thus exactly the length of the original, and Extreme is never asked
        // for 0 bits.
        const auto bits = static_cast<unsigned>(std::min<std::size_t>(8u << random.Below(3), left));
        const std::uint32_t value = body.ReadBits(bits);
        // One piece in eight is replaced. Extreme uses only the generator, so a visitor without
        // places will do.
        message.WriteBits(random.Below(8) == 0 ? ExtremeFields(random).Extreme(bits) : value, bits);
    }
    return message;
}

/// For handlers that read by themselves: an object, a player and two numbers, or less.
MessageWriter MakeUpRaw(MessageNumber number, const HostileSender& sender, HostileMessages& random) {
    MessageWriter message;
    message.WriteBits(number, 16);
    // Half of the bodies are an object with an id below 150. The others are four bytes: the
    // sender's slot, then three numbers below 20.
    if (random.Below(2) == 0) {
        message.WriteObject({random.Below(150)});
    } else {
        message.WriteBits(sender.slot, 8);
        for (int i = 0; i < 3; ++i) message.WriteBits(random.Below(20), 8);
    }
    return message;
}

/// For others, which read numbers of 32 bits: kinds, objects, floats.
MessageWriter MakeUpNumbers(MessageNumber number, const HostileSender& sender, HostileMessages& random) {
    MessageWriter message = Pack(number);
    // From 0 to 9 values, so the body may be empty or end before the handler has read all it
    // wants.
    for (std::uint32_t left = random.Below(10); left > 0; --left) {
        switch (random.Below(8)) {
            case 0: message.WriteFloat(std::numeric_limits<float>::quiet_NaN()); break;
            case 1: message.WriteBits(0xFFFFFFFF, 32); break;
            case 2: message.WriteObject(random.OneOf(sender.characters).object); break;
            // Five draws in eight end here, since small numbers are the ones likely to be valid
            // kinds.
            default: message.WriteBits(random.Below(25), 32);
        }
    }
    return message;
}

MessageWriter MakeUpPoint(MessageNumber number, const HostileSender& sender, HostileMessages& random) {
    MessageWriter message = Pack(number);
    LTVector point = random.OneOf(sender.characters).position;
    // The visitor is used for this one vector only: it starts at a known place and may be moved
    // near another or get odd components.
    HostileFields(sender, random, 50).Position(point);
    message.WritePosition(point);
    return message;
}

/// What tech cards and the Wave rule read by themselves. c, s and i are numbers of 8, 16 and 32 bits, b is a flag, f a
/// float, v a vector, q a rotation, o an object and t a type of card that there is: without a card nothing else would
/// count.
struct CardMessage {
    MessageNumber number;
    std::string_view fields;
};
// The letters stand in the order in which the values are written; one that is missing or misplaced
// shifts everything behind it.
constexpr CardMessage kCardMessages[] = {
    {MSG_CS_WAVE_AI_ADD_REQ, "i"},
    {MSG_CS_WAVE_AIPOSVELOCITY_REQ, "i"},
    {MSG_CS_TECHCARD_CHANGE, "t"},
    {MSG_CS_TECHCARD_ACTIVE_PLAY, ""},
    {MSG_CS_TECHCARD_ACTIVE_PLAY_ANIMATION_END, "b"},
    {MSG_CS_TECHCARD_ACTIVE_STOP, ""},
    {MSG_CS_TECHCARD_ACTIVE_DEMOLITION_ADHERE, "cffbv"},
    {MSG_CS_TECHCARD_ACTIVE_DEMOLITION_DAMAGE, "cfs"},
    {MSG_CS_TECHCARD_PASSIVE_DESTINY_EXPLOSION, "cv"},
    {MSG_CS_TECHCARD_ACTIVE_MEDIC_AMPULE_BROKEN, "cvv"},
    {MSG_CS_REQ_FIRE_TECHCARDWARHEAD, "tf"},
    {MSG_CS_FIRE_TECHCARDWARHEAD, "cvvqfff"},
    {MSG_CS_GRENADEBOOM_INFO, "vsf"},
    {MSG_CS_SENDBOX_CREATE, "oiii"},
    {MSG_CS_WAVE_MARKSMAN_FIRE_SECURITY_CHECK, "f"},
    {MSG_CS_WAVE_PANTHER_TARGGETING_REQ, "cv"},
    {MSG_CS_WAVE_PANTHER_FIRE_REQ, "cv"},
    {MSG_CS_DAMAGEFAILBYSHIELD, "csbv"},
    {MSG_CS_COLLIDE_FUZZY_GRENADE, "vq"},
    {MSG_CS_BOOM_FUZZYATTACH, "cv"},
    {MSG_CS_JOKERSKILL_SHOT, "o"},
};

MessageWriter MakeUpForCards(const HostileSender& sender, HostileMessages& random) {
    const CardMessage& known = kCardMessages[random.Below(std::size(kCardMessages))];
    // Half of the messages have all their fields open to change, the other half keep about nine in
    // ten.
    HostileFields fields(sender, random, random.Below(2) == 0 ? 0 : 90);
    MessageWriter message = Pack(known.number);
    // The number may be replaced by any of 32 bits, whatever its size in the message, and only
    // then goes out in its own width.
    const auto writeNumber = [&](std::uint32_t honest, unsigned bits) {
        fields.Bits(honest, 32);
        message.WriteBits(honest, bits);
    };
    for (const char field : known.fields) {
        // Drawn anew for each field, so an object and a vector in the same message can belong to
        // different characters.
        const HostileSender::Character& target = random.OneOf(sender.characters);
        switch (field) {
            // Drawn directly, as either value of a flag is as good as the other.
            case 'b': message.WriteBits(random.Below(2), 1); break;
            case 'c': writeNumber(sender.slot, 8); break;
            case 's': writeNumber(random.Below(22), 16); break;
            case 'i': writeNumber(random.Below(100), 32); break;
            case 't': {
                constexpr std::uint8_t kTypes[] = {2, 3, 4, 6, 8, 11, 12, 13, 14, 15, 16, 17, 18, 19, 20};
                // Written as drawn, without a pass through the visitor, so the type is always one
                // of the list.
                message.WriteBits(kTypes[random.Below(std::size(kTypes))], 16);
                break;
            }
            case 'f': {
                float value = 0.1f;
                fields.Float(value);
                message.WriteFloat(value);
                break;
            }
            case 'v': {
                LTVector place = target.position;
                fields.Position(place);
                // Vectors go out as directions here, unlike the point in MakeUpPoint, which is
                // written as a position; the two calls must not be exchanged without a look at the
                // reader.
                message.WriteDirection(place);
                break;
            }
            case 'q': {
                LTRotation rotation;
                fields.Rotation(rotation);
                message.WriteRotation(rotation);
                break;
            }
            case 'o': {
                HOBJECT object = target.object;
                fields.Object(object);
                message.WriteObject(object);
                break;
            }
        }
    }
    return message;
}

// How to make up a message of one number and how to alter a recorded one. An entry that names only
// the first function falls back on RepeatRaw, which needs no class.
struct KnownMessage {
    MessageNumber number;
    MessageWriter (*makeUp)(MessageNumber, const HostileSender&, HostileMessages&);
    MessageWriter (*repeat)(MessageNumber, MessageReader, const HostileSender&, HostileMessages&) = RepeatRaw;
};

template <class Message>
constexpr KnownMessage Known(MessageNumber number) {
    // Both functions are made for the same class, so a number must be paired with the class that
    // its handler reads.
    return {number, MakeUp<Message>, Repeat<Message>};
}

// Works where class and number share a name: KNOWN(CHAT) becomes
// Known<GAMEPROTO_CS_CHAT>(MSG_CS_CHAT). Others have to be written out.
#define KNOWN(name) Known<GAMEPROTO_CS_##name>(MSG_CS_##name)
// Next draws entries by index, so one that stands here twice comes up twice as often. Repeat
// searches by number and takes the first match: a recorded MSG_CS_PICKUPWEAPONREQ is read with the
// class of the KNOWN entry, although a later entry makes up the same number with another class.
// Order therefore matters for numbers with two entries.
constexpr KnownMessage kKnownMessages[] = {
    KNOWN(VELANDROT),
    KNOWN(ANIM),
    KNOWN(REQ_CHANGEWEAPON),
    KNOWN(REQ_LINKWEAPON),
    KNOWN(REQ_FORCECHANGEWEAPON),
    KNOWN(REQ_DROPWEAPON),
    KNOWN(FIRSTUPDATE),
    KNOWN(PLAYERNAME),
    KNOWN(CHAT),
    KNOWN(GUNDIRROT),
    KNOWN(SCOREINFO_ONOFF),
    KNOWN(CLIENTFIRE),
    KNOWN(AMMORELOAD),
    KNOWN(LANDINGSTATE),
    KNOWN(REQ_CANDEFUSEC4),
    KNOWN(DEFUSEC4_SUCCESS),
    KNOWN(CANCELDEFUSEC4),
    KNOWN(PLAYERIN_REQ),
    KNOWN(PICKUPWEAPONREQ),
    KNOWN(THROWGRENADE),
    KNOWN(DAMAGE),
    KNOWN(BOOMPOS),
    KNOWN(C4HOBJECT_REQ),
    KNOWN(BUYWEAPON),
    KNOWN(BUYAMMO),
    KNOWN(HEARTBEAT_ACK),
    KNOWN(AI_VELANDROT),
    KNOWN(AI_ANIM),
    KNOWN(AI_REQ_CHANGEWEAPON),
    KNOWN(AI_GUNDIRROT),
    KNOWN(AI_CLIENTFIRE),
    KNOWN(AI_AMMORELOAD),
    KNOWN(AI_DAMAGE),
    KNOWN(AI_BUYWEAPON),
    KNOWN(COM_SPEC_SCORE),
    KNOWN(GO_DECISION),
    KNOWN(ANIM_RATE),
    KNOWN(AMMORELOAD_CANCELED),
    KNOWN(CLIENT_RESUME_INFO),
    KNOWN(WEAR_SACK_REQ),
    KNOWN(RADIO_MSG),
    KNOWN(RESPAWN_ACK),
    KNOWN(DROPPEDWEAPON_REQ),
    KNOWN(FORCELEAVE_REQUEST),
    KNOWN(FORCELEAVE_POLLSELECT),
    KNOWN(SNIPER_ZOOMIN),
    KNOWN(3RDPLAYER_INDEX),
    KNOWN(DAMAGE_CALCULATION_RESULT),
    KNOWN(TUTORIAL_END),
    KNOWN(SPRAY),
    KNOWN(SETARMOR_REQ),
    KNOWN(USEFUNCITEM_REQ),
    KNOWN(APPLY_FUNCITEMEFFECT_REQ),
    KNOWN(RELOAD_FINISH),
    KNOWN(ATTACH_FX_REQ),
    KNOWN(DETACH_FX_REQ),
    KNOWN(NANO_REGAIN_HP_START),
    KNOWN(NANO_REGAIN_HP_CANCEL),
    KNOWN(NANO_TRANSFORM_REQ),
    KNOWN(NANO_REPORT_ACTIVE_SKILL),
    KNOWN(TOUCH_DISTRIBUTIONBOX),
    KNOWN(NANO_SPECIALWEAPON_REQ),
    KNOWN(PV_ANIM),
    KNOWN(NANO_REPORT_END_SKILL),
    KNOWN(GAMERULE_CHECK),
    KNOWN(FLASHBANG_CHECK),
    KNOWN(CHEAT_CODE),
    KNOWN(STUN_PLAYER),
    KNOWN(PING),
    KNOWN(REQ_SWAPSUBWEAPON),
    KNOWN(DAMAGE_AI),
    KNOWN(SET_WEAPONSLOT),
    KNOWN(START_SETUP_C4),
    KNOWN(CANCEL_SETUP_C4),
    KNOWN(INIT_MOUNTED_WEAPON_REQ),
    KNOWN(INTERRUPT_SKILL_REQ),
    KNOWN(KNOCKBACK_ACK),
    KNOWN(RAPPEL_VELANDROT),
    KNOWN(RAPPEL_INTERACTIVE_REQ),
    KNOWN(INCREASE_DECIDE_NANO),
    KNOWN(JUMA_CHANGEWEAPON),
    KNOWN(SUPERJUMP_CHECK),
    KNOWN(UPDATE_MOUSE_REQ),
    KNOWN(SURRENDER_POLL_REQUEST),
    KNOWN(SURRENDER_POLL_SELECT),
    KNOWN(REQ_ROUNDKICK),
    KNOWN(REQ_TACKLE),
    KNOWN(MOVEAI_TOCAMERA),
    KNOWN(CATAPULT_SOCKET),
    KNOWN(FRAGMEN_SOCKET),
    KNOWN(FRAGMEN_CATAPULT_BOOM),
    KNOWN(CHANGE_SLIDINGEFFECT),
    KNOWN(SPECIALWEAPON_LASERSIGHT),
    KNOWN(SPECIALWEAPON_ATTACHSENSOR),
    KNOWN(SET_SLOW_AI),
    KNOWN(MESHGUN_BOOM),
    KNOWN(END_SLIDINGWALL),
    KNOWN(AI_FLAGOBJ_PASS),
    KNOWN(AI_COLLISION),
    KNOWN(SOCCER_PICKUP_BALL),
    KNOWN(SOCCER_DROP_BALL),
    KNOWN(SOCCER_BALLGOAL_IN),
    KNOWN(SOCCER_DROP_BALL_MOVE_POS),
    KNOWN(SOCCER_DROP_BALL_LAST_POS),
    KNOWN(BIKEPLAYER_ROTATION),
    KNOWN(MOVE_DASH),
    KNOWN(MOVE_DASH_END),
    KNOWN(STIFFAREA_ACTIVATE),
    KNOWN(THROWING_DAMAGE),
    KNOWN(SPECIAL_KICK),
    KNOWN(SPECIALWEAPON_DECOY),
    KNOWN(REQ_CHANGEBULLET),
    KNOWN(REQ_CHANGEDUALMAG),
    KNOWN(READY_CHARGE_SHOT),
    KNOWN(REQ_SPRINT),
    KNOWN(KINGS_REQ_MISSION_CHOICE_CHANGE),
    KNOWN(KINGS_REQ_MISSION_CHOICE_MOUSEOVER_CHANGE),
    KNOWN(KINGS_ROCK_PAPER_SCISSORS_COMMANDER_ANSWER),
    KNOWN(KINGS_AIRSTRIKE_INFO_REQ),
    KNOWN(KINGS_REQ_CREATE_THROWABLE_C4),
    KNOWN(KINGS_REQ_ADHERE_THROWABLE_C4),
    KNOWN(KINGS_REQ_C4DEFUSE),
    KNOWN(KINGS_REQ_C4CANCEL),
    KNOWN(CHANGE_VSCOPE),
    KNOWN(SET_RANDOM_KNIFE),
    KNOWN(MOTION_CHANGE_NOTIFY),
    KNOWN(ESCAPE_TEAMMATCH_AIVIP_ADD_REQ),
    // These have a class of another name.
    Known<GAMEPROTO_CS_REQ_SUBLINKWEAPON>(MSG_CS_REQ_SUBLINKCHANGEWEAPON),
    Known<GAMEPROTO_CS_BOMBGRENADE>(MSG_CS_BOOMGRENADE),
    Known<GAMEPROTO_CS_INGAME_ITEMPICKED>(MSG_CS_INGAME_ITEM_PICKED),
    Known<GAMEPROTO_CS_UCCSPRAY>(MSG_CS_UCC_SPRAY),
    Known<GAMEPROTO_CS_ABSORB_DEAD_NANO>(MSG_CS_ABSORB_DEAD_NANO_INDEX),
    Known<GAMEPROTO_CS_HACK_VERIFICATION_ACK>(MSG_CS_WALLHACK_VERIFICATION_ACK),
    Known<GAMEPROTO_CS_HACK_VERIFICATION_ACK>(MSG_CS_DAMAGEHACK_VERIFICATION_ACK),
    Known<GAMEPROTO_CS_HACK_VERIFICATION_ACK>(MSG_CS_NORMAL_JUMP_HACK_ACK),
    Known<GAMEPROTO_CS_HACK_VERIFICATION_ACK>(MSG_CS_WALL_PASS_HACK_ACK),
    Known<GAMEPROTO_CS_HACK_VERIFICATION_ACK>(MSG_CS_EARTHHACK_VERIFICATION_ACK),
    Known<GAMEPROTO_CS_AI_REQ>(MSG_SC_AI_ADD_REQ),
    Known<GAMEPROTO_CS_HACK_VERIFICATION_ACK>(MSG_CS_WARPHACK_VERIFICATION_ACK),
    Known<GAMEPROTO_CS_PARA_CHECK>(MSG_CS_HACK_PARAM),
    Known<GAMEPROTO_CS_TRANSFORM_HUMANBOSS>(MSG_CS_ZEDA4_TRANSFORM_HUMANBOSS),
    Known<GAMEPROTO_CS_SET_CHARATER>(MSG_CS_SET_CHARACTER),
    Known<GAMEPROTO_CS_MOUNTED_WEAPON_SITE_REQ>(MSG_CS_USE_MOUNTED_WEAPON_REQ),
    Known<GAMEPROTO_CS_CHECK_TEX>(MSG_CS_EDITHACK_CHECK),
    Known<GAMEPROTO_CS_HACK_VERIFICATION_ACK>(MSG_CS_DZCC_CLIENT_ACK),
    Known<GAMEPROTO_SC_ZUMABOSS_DESTROYOBJECT_REQ>(MSG_SC_JUMA_BOSSDESTROYOBJECT_REQ),
    Known<GAMEPROTO_SC_ZUMABOSS_DODIVE_REQ>(MSG_SC_ZUMA_BOSS_DODIVE_REQ),
    Known<GAMEPROTO_SC_ENDSKILL_REQ>(MSG_CS_END_SKILL),
    Known<GAMEPROTO_SC_PASSIVEWEAKNESS_DESTORY_REQ>(MSG_CS_PASSIVEWEAK_DESTROY_REQ),
    Known<GAMEPROTO_CS_GAUGE_RCVR_REQ>(MSG_CS_GAUGE_RECOVERY_REQ),
    Known<GAMEPROTO_CS_GHOST_KEY_STATE>(MSG_CS_GHOST_MOVEKEY_INFO),
    Known<GAMEPROTO_CS_DZBOXSIZE>(MSG_CS_DZBOXSIZE_SEND),
    Known<GAMEPROTO_CS_SPEICIAL_KNIFE_WARHEAD_SHOOT>(MSG_CS_SPECIALRPGKNIFE_WARHEAD_SHOOT),
    Known<GAMEPROTO_CS_YAWPITCH>(MSG_CS_MOUSE_YAWPITCH),
    Known<GAMEPROTO_CS_GET_EVENT_SOCKET>(MSG_CS_EVENT_CATAPULT_SOCKET),
    Known<GAMEPROTO_CS_AI_DEAD_POS>(MSG_CS_AI_FORCE_POS),
    Known<GAMEPROTO_SC_AI_CUT_SCENE_ALLSTOP_FLAG>(MSG_CS_AI_CUT_SCENE_ALLSTOP_FLAG),
    Known<GAMEPROTO_CS_DROPPED_WEAPONHACKCHECK>(MSG_CS_DROPPED_WEAPONCHECK),
    Known<GAMEPROTO_CS_SUBTYPE_GRENADEWEAPON_FIRE>(MSG_CS_SUBTYPE_THROWGRENADEWEAPON),
    Known<GAMEPROTO_CS_VVIP_SCAN>(MSG_CS_VVIP_SCAN_REQ),
    Known<GAMEPROTO_CS_VVIP_THERE>(MSG_CS_VVIP_THERE_REQ),
    Known<GAMEPROTO_CS_NANO_TRANSFORM_REQ>(MSG_CS_NANO_TRANSFORM_VVIP_SKILL),
    Known<GAMEPROTO_CS_AIMODE_MISSILE_BOOM>(MSG_CS_AIMODE_MISSILE_BOOM),
    Known<GAMEPROTO_CS_USEFUNCITEM_RESURRECTIONCOIN_REQ>(MSG_CS_AI3_RESURRECTION_REQ),
    Known<GAMEPROTO_CS_AIEXCLUSIVEWEAPON_FIRE>(MSG_CS_AI2MODE_TESLASHOT_FIRE),
    Known<GAMEPROTO_SC_FIRESUBWEAPON>(MSG_CS_FIRESUBWEAPON),
    Known<GAMEPROTO_CS_JUMPSTAND_TRY_USE>(MSG_CS_JUMPSTAND_TRY_USE),
    Known<GAMEPROTO_CS_JUMPSTAND_END>(MSG_CS_JUMPSTAND_END),
    Known<GAMEPROTO_CS_KINGS_OBJECT_ADD_REQ>(MSG_CS_KINGS_OBJECT_CREATE_REQ),
    Known<GAMEPROTO_CS_DAMAGE>(MSG_SC_KINGS_DAMAGE_LASERTRAP),
    Known<TaggingRequest>(MSG_CS_TAGGING),
    Known<GpsRestReport>(MSG_CS_DROPPED_WEAPONPOS_NOTIFY),
    Known<GAMEPROTO_CS_SAFE_PICKUPWEAPONREQ>(MSG_CS_PICKUPWEAPONREQ),
    // These have none.
    {MSG_CS_FROGJUMP, MakeUpRaw},
    {MSG_TRIGGER_ON, MakeUpRaw},
    {MSG_TRIGGER_OFF, MakeUpRaw},
    {MSG_CS_GRENADEHACK_VERIFICATION_ACK, MakeUpRaw},
    {MSG_CS_USEAMMOSUPPLYSITE_REQ, MakeUpRaw},
    {MSG_CS_TRYENDGAME, MakeUpRaw},
    {MSG_CS_REQ_FIRESUBWEAPON, MakeUpRaw},
    {MSG_CS_NANO3_CHANGEWEAPON, MakeUpRaw},
    {MSG_SC_AIBURROWSITE_REQ, MakeUpRaw},
    {MSG_CS_RELEASE_MOUNTED_WEAPON_REQ, MakeUpRaw},
    {MSG_SC_DODGEZONEFIND, MakeUpRaw},
    {MSG_CS_AI_COMPENSATION_RELOAD_REQ, MakeUpRaw},
    {MSG_CS_BONUSROUND_BOMBING_BOOM, MakeUpRaw},
    {MSG_CS_SPECIALBOSS_HOLD_PUNCH_DAMAGE, MakeUpRaw},
    {MSG_SC_RACINGMODE_USER_TRICK_RIDE, MakeUpRaw},
    {MSG_CS_CREATE_SOCCERBALL_REQUEST, MakeUpRaw},
    {MSG_CS_NVS_GHOST_STOPTIME, MakeUpRaw},
    {MSG_CS_USE_CUTTING, MakeUpRaw},
    {MSG_CS_TWISTNECK_ACT, MakeUpRaw},
    {MSG_CS_STANCE_CHANGE_ACTIVATE, MakeUpRaw},
    {MSG_CS_DEFENSE_START, MakeUpRaw},
    {MSG_CS_DEFENSE_END, MakeUpRaw},
    {MSG_CS_ROAR_START, MakeUpRaw},
    {MSG_CS_ROAR_END, MakeUpRaw},
    {MSG_CS_ZEDA4EX_SWITCH_ARCH_DEVIL_TERMINATOR, MakeUpRaw},
    {MSG_SC_AI_COMBINE_ACK, MakeUpRaw},
    {MSG_CS_REQ_SUBTYPE_GRENADEWEAPON, MakeUpRaw},
    {MSG_CS_PARTS_REQ, MakeUpRaw},
    KNOWN(AI2MODE_DEFENCEWEAPON_CHOICE),
    {MSG_CS_AI2MODE_DEFENCEWEAPON_USE, MakeUpNumbers},
    KNOWN(AI2MODE_DEFENCEWEAPON_PICKUP),
    KNOWN(AIMODE_DEFENCEWEAPON_SOCKETINFO),
    {MSG_CS_REQUEST_TAG, MakeUpRaw},
    {MSG_CS_ACCEPT_TAG, MakeUpRaw},
    {MSG_CS_WIRE_C4_PLANT, MakeUpRaw},
    {MSG_CS_WIRE_C4_DEFUSE, MakeUpRaw},
    {MSG_CS_KINGS_REQ_BOMBER_CHANGE, MakeUpRaw},
    {MSG_CS_KINGS_REQ_THROWINGAXE_BOMB, MakeUpRaw},
    {MSG_SC_KINGS_CREATE_LASERTRAP_ACK, MakeUpRaw},
    KNOWN(AI2MODE_DEFENCEWEAPON_AIRSTRIKE_FIRE),
    KNOWN(AI2MODE_ELECTRICCLAW_ATTACK),
    {MSG_CS_AI2MODE_DEFENCETOWER_FIRE_REQ, MakeUpPoint},
    {MSG_SC_AI2MODE_DEFENCETOWER_EQUIPCANCEL_REQ, MakeUpNumbers},
    {MSG_CS_AI2MODE_FUEL_CHARGE, MakeUpNumbers},
    KNOWN(AI2MODE_LIGHTNINGROD_FIRE),
    KNOWN(AI2BATTLESHIP_JETPACKDEMOLISHER_SHIELD_HIT),
    KNOWN(AIMODE_WESLEYLONGBILL_BREAKUP_SETTINGC4),
    KNOWN(AIMODE_WESLEYLONGBILL_BREAKUP_SETTINGC4_START),
    KNOWN(AIMODE_WESLEYLONGBILL_BREAKUP_SETTINGC4_STOP),
    KNOWN(AI_FLAGOBJ_PASS),
    KNOWN(TWISTER_COURSE_START_REQ),
    KNOWN(RACINGMODE_BALANCETRICK_PASS),
    KNOWN(RACINGMODE_SCHANZE_PASS),
    KNOWN(RACINGMODE_TRICKGAUGE_BOOSTING_START),
    {MSG_CS_RACINGMODE_TRICKGAUGE_BOOSTING_END, MakeUpNumbers},
    KNOWN(CLIENT_ERROR_NOTIFY),
    KNOWN(SHEEP_FOLLOW),
};

}  // namespace

// Takes a snapshot: places, handles and the sequence number age as the match goes on, so it should
// be taken again after the server has moved on.
HostileSender GetKnowledge(std::uint8_t slot) {
    HostileSender known{.slot = slot};
    for (CCharacter* const character : g_pCharacterMgr->GetSlots())
        if (character) known.characters.push_back({character->m_hObject, character->GetPosition()});
    // The defence weapons of a player are listed with the place of their owner, so a message that
    // names one also gets a position close to him.
    for (CCharacter* const character : g_pCharacterMgr->GetSlots())
        if (const auto* const owner = dynamic_cast<CAIModePlayerControllerEx*>(character))
            for (const auto& [kind, weapon] : owner->m_DefenceSystem.m_Weapons)
                known.characters.push_back({weapon, character->GetPosition()});
    const auto addObject = [&known](HOBJECT object) {
        // The entry is added first and the server then writes the position straight into it. The
        // reference is used up before the list can grow again and move its entries.
        g_pServer->GetPosition(object, known.characters.emplace_back(object).position);
    };
    LevelList<CSheepBase>::ForEach([&](const CSheepBase& sheep) { addObject(sheep.m_hObject); });
    LevelList<AI3DefenseCore>::ForEach([&](const AI3DefenseCore& core) { addObject(core.m_hObject); });
    if (const auto* const rule = dynamic_cast<const CGameRule_AIMode*>(GetGameRule()))
        std::ranges::for_each(rule->m_JumpStands, addObject);
    // Monsters are the entries with an index, which is kept beside their object so that both can
    // be sent together. The manager does not exist in every match, hence the check.
    if (g_pAIServerObjectManager)
        for (const auto& [index, monster] : g_pAIServerObjectManager->m_mapAIObjects)
            known.characters.push_back({monster->m_hObject, monster->GetPosition(), index});
    auto* const player = dynamic_cast<CPlayerObj*>(g_pCharacterMgr->GetCharacter(slot));
    // Without a player in the slot the lists are still returned, while sequence, weapon and
    // position keep their defaults.
    if (!player) return known;
    // One more than the last sequence number received, in 8 bits: 0 follows 255.
    known.sequence = static_cast<std::uint8_t>(player->m_nLastSequence + 1);
    known.weaponSlot = player->m_nCurrentWeaponSlot;
    known.weaponHandle = player->GetWeaponSlotItem(player->m_nCurrentWeaponSlot);
    // With no weapon in hand the id keeps its default.
    if (player->m_pWeapon) known.weaponId = player->m_pWeapon->m_nWeaponId;
    known.position = player->GetPosition();
    return known;
}

MessageReader HostileMessages::NextForCards(const HostileSender& sender) { return Keep(MakeUpForCards(sender, *this)); }

// Of ten ways, 0 to 7 take a known message, and 0 damages it afterwards; 8 and 9 send plain random
// bytes. Where the game type is a Wave one, a third of all messages are drawn from those for cards
// before this choice.
MessageReader HostileMessages::Next(const HostileSender& sender) {
    if (IsWaveGameType(GetGameType()) && Below(3) == 0) return NextForCards(sender);
    MessageWriter message;
    const std::uint32_t way = Below(10);
    if (way < 8) {
        // A few kinds for a while: some only do harm together.
        if (Below(100) == 0)
            for (std::uint32_t& subject : m_anSubjects) subject = Below(std::size(kKnownMessages));
        constexpr KnownMessage kShot = KNOWN(CLIENTFIRE);
        // Half of the draws come from the whole table and half from the few current subjects,
        // which are replaced about once in a hundred messages. Messages of the same kinds thus
        // meet often enough to act on each other's state.
        const std::uint32_t subject =
            Below(2) == 0 ? Below(std::size(kKnownMessages)) : m_anSubjects[Below(std::size(m_anSubjects))];
        // One message in eight is a shot, whatever subject was drawn, so that fights go on between
        // the rest.
        const KnownMessage& known = Below(8) == 0 ? kShot : kKnownMessages[subject];
        message = known.makeUp(known.number, sender, *this);
    } else {
        // Any number below 1300, whether or not the table knows it. The body has up to 7 bytes for
        // way 8 and up to 599 for way 9; of each random number 8 bits are written.
        message.WriteBits(Below(1300), 16);
        for (std::uint32_t bytes = Below(way == 8 ? 8 : 600); bytes > 0; --bytes) message.WriteBits(m_Random(), 8);
    }
    const MessageReader whole = Keep(message);
    if (way != 0) return whole;
    Damage();
    // A new reader is needed here: Damage changes the number of bits and may move the buffer, so
    // the one from Keep no longer fits.
    return {m_Bytes.data(), m_nBits};
}

MessageReader HostileMessages::Keep(const MessageWriter& message) {
    m_nBits = message.BitCount();
    // Rounded up to whole bytes: 21 bits take 3.
    m_Bytes.resize((m_nBits + 7) / 8);
    message.Reader().ReadRaw(m_Bytes.data(), m_nBits);
    // Reader() is asked again, because the number stands in the first 16 bits and the copy above
    // has used up the other reader. Every message must have at least these 16 bits. Damage leaves
    // them alone, so m_nNumber stays right afterwards.
    m_nNumber = static_cast<int>(message.Reader().ReadBits(16));
    return {m_Bytes.data(), m_nBits};
}

MessageReader HostileMessages::Repeat(MessageReader recorded, const HostileSender& sender) {
    // The recorded message may have been read already. After the rewind and the number, the reader
    // stands at the body, as the repeat functions expect.
    recorded.Rewind();
    const auto number = static_cast<MessageNumber>(recorded.ReadBits(16));
    const auto known = std::ranges::find(kKnownMessages, number, &KnownMessage::number);
    // A number that is not in the table is still repeated, as raw bits.
    const auto repeat = known == std::end(kKnownMessages) ? RepeatRaw : known->repeat;
    const MessageReader whole = Keep(repeat(number, recorded, sender, *this));
    // One repeated message in five is damaged on top of its changes.
    if (Below(5) != 0) return whole;
    Damage();
    return {m_Bytes.data(), m_nBits};
}

/// Some bits turn around behind the number, the end is missing, or more follows.
void HostileMessages::Damage() {
    // A message that is nothing but its number has no body to damage, and the draws below need at
    // least one bit.
    if (m_nBits <= 16) return;
    const auto body = static_cast<std::uint32_t>(m_nBits - 16);
    switch (Below(5)) {
        case 0:
        // Two cases in five cut the end: of 48 bits 16 to 47 remain, so at least one is lost. The
        // buffer keeps its size, only the count shrinks.
        case 1: m_nBits = 16 + Below(body); return;
        case 2:
            // One case in five appends 1 to 300 equal bytes. The count then covers whole bytes, so
            // bits that only filled up the last byte become part of the message too.
            m_Bytes.resize(m_Bytes.size() + 1 + Below(300), static_cast<std::byte>(Below(256)));
            m_nBits = m_Bytes.size() * 8;
            return;
    }
    // The remaining two cases turn 1 to 8 bits; a bit that is drawn twice is back at its old
    // value.
    for (std::uint32_t flips = 1 + Below(8); flips > 0; --flips) {
        const std::uint32_t bit = 16 + Below(body);
        // Bit 21 is bit 5 of byte 2. The smallest is 16, the first one behind the number.
        m_Bytes[bit / 8] ^= std::byte{1} << bit % 8;
    }
}
