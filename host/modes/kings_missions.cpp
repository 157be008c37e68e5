/*
 * Decides what made-up players do in each kind of Kings mission. MakeKingsMission picks a class by
 * kind; from then on messages fill the state of that object, and Act, ChooseErrand and AreEnemies
 * answer from it. Mission holds the shared parts: the roles, the objects of the level and the
 * random draws. The roles are a reference to the caller's array, which must outlive the mission.
 * Targets and Boxes also write to the ground's list of monsters, which is shared with others, and
 * empty it when they end.
 */
#include "host/modes/kings_missions.h"

#include "engine/object.h"
#include "host/headless_engine.h"
#include "protocol/damage.h"
#include "protocol/kings_missions.h"
#include "protocol/throwing.h"
#include "protocol/weapon.h"
#include "protocol/world.h"

#include <algorithm>
#include <string>

namespace host {

namespace {

// Slots 0 and 1, the guns, are written as plain numbers below.
constexpr int kBladeSlot = 2, kGrenadeSlot = 3, kChargeSlot = 7;  // of the belt

/// What the level has for the mission.
struct Thing {
    int id = 0;
    int kind = 0;
    HOBJECT object;
    // Where it was when it was announced. For things that move, Barriers asks the ground for the
    // present place instead.
    LTVector place;
};

// Also a mission in its own right: the table uses it for kinds that ask for nothing but a fight
// between the commander and his followers.
class Mission : public ModePlay {
public:
    Mission(Playground& ground, const KingsRoles& roles) : ModePlay(ground), m_Roles(roles) {}

    void HearEverybody(std::uint32_t number, MessageReader message) override {
        if (number != MSG_SC_KINGS_OBJECT_CREATE) return;
        const auto thing = Read<GAMEPROTO_SC_KINGS_OBJECT_ADD>(message);
        // The same object may be announced again. Its old record goes first, so m_Things holds
        // each object once, with the newest at the end.
        std::erase_if(m_Things, [&](const Thing& old) { return old.object == thing.m_hObject; });
        m_Things.push_back({thing.m_nObjectId, thing.m_nKind, thing.m_hObject, thing.m_vPosition});
    }

    // Only the one who attacks is looked at: the commander is after everybody, and nobody else has
    // an enemy.
    bool AreEnemies(const MadeUpPlayer& player, const MadeUpPlayer&) override { return IsCommander(player); }
    int GetEagerness(const MadeUpPlayer&) override { return 100; }

protected:
    bool IsCommander(const MadeUpPlayer& player) const { return m_Roles[player.Slot()] == kKingsCommanderRole; }
    bool IsFollower(const MadeUpPlayer& player) const { return m_Roles[player.Slot()] == kKingsFollowerRole; }
    /// Null when there is nobody else.
    const MadeUpPlayer* AnyFollowerBut(const MadeUpPlayer& player) const {
        std::vector<const MadeUpPlayer*> followers;
        for (const auto& other : m_Ground.players)
            if (other.get() != &player && other->IsAlive() && IsFollower(*other)) followers.push_back(other.get());
        // The check for an empty list also guards the remainder, which can't be taken by zero.
        return followers.empty() ? nullptr : followers[m_Ground.random() % followers.size()];
    }
    double Seconds(double least, double most) {
        // Steps of a thousandth of the span, with most left out: between 4 and 7 a draw of 500
        // gives 5.5, and the highest draw, 999, gives 6.997.
        return least + (most - least) * static_cast<double>(m_Ground.random() % 1000) / 1000;
    }
    LTVector PlaceBeside(const MadeUpPlayer& player, int distance) {
        // From -1 to 1 in hundredths. A draw of 150 gives 0.5, which is 100 units at a distance of
        // 200. The cast to int comes before the subtraction so that draws below 100 turn negative
        // instead of wrapping round.
        const auto offset = [&] { return static_cast<float>(static_cast<int>(m_Ground.random() % 201) - 100) / 100; };
        // Both axes are drawn separately, so the places fill a square around him, and its corners
        // are farther away than distance. The height remains that of his middle.
        return player.Middle() + LTVector{offset(), 0, offset()} * static_cast<float>(distance);
    }
    bool IsThere(HOBJECT object) const {
        const GameObject* const found = m_Ground.engine.objects.Find(object);
        // Hidden objects count as gone even while the engine still has them.
        return found && found->Has(kFlagVisible);
    }
    void ForgetWhatIsGone() {
        // Moves the remaining things forward, so indices and pointers into m_Things from before
        // the call are no longer good.
        std::erase_if(m_Things, [this](const Thing& thing) { return !IsThere(thing.object); });
    }

    const KingsRoles& m_Roles;
    std::vector<Thing> m_Things;
};

// ---- Followers have to be somewhere: two on each field for mates, and elsewhere as many as there are.

class Places : public Mission {
public:
    using Mission::Mission;

    bool Act(MadeUpPlayer& player) override {
        const std::optional<Errand> errand = ChooseErrand(player);
        // True, which keeps him standing, only once he has a place and is near it. Otherwise he
        // goes on with his errand.
        return errand && IsNear(player, errand->place);
    }
    std::optional<Errand> ChooseErrand(MadeUpPlayer& player) override {
        if (m_Things.empty() || !IsFollower(player)) return {};
        constexpr int kMate = 0, kHighMate = 8;  // kinds
        // The first thing speaks for all of them: its kind decides how the whole list is shared
        // out.
        const bool isForTwo = IsOneOf(m_Things.front().kind, kMate, kHighMate);
        // For mates, slots 4 and 5 both get field 2. Otherwise the slots go round: with three
        // places, slot 7 gets index 1.
        const std::size_t place = isForTwo ? player.Slot() / 2 : player.Slot() % m_Things.size();
        // Happens only with mates, when there are more pairs than fields; those left over have no
        // errand.
        if (place >= m_Things.size()) return {};
        return Errand{m_Things[place].place};
    }
};

// ---- Everybody shoots at targets.

class Targets : public Mission {
public:
    using Mission::Mission;
    // The ground's list lives on after the mission, and targets left in it would be shot at in the
    // next one.
    ~Targets() override { m_Ground.monsters.clear(); }

    void HearEverybody(std::uint32_t number, MessageReader message) override {
        // Must come first: the next line takes the last of m_Things for the target just announced,
        // and that holds only after the base has added it.
        Mission::HearEverybody(number, message);
        // A new target counts as up until a state message says otherwise. The number is tested
        // first, so back() isn't called on an empty list.
        if (number == MSG_SC_KINGS_OBJECT_CREATE && !IsToBeLeftAlone(m_Things.back())) Show(m_Things.back(), true);
        if (number != MSG_SC_KINGS_OBJECT_FIXED_TARGET_STATE && number != MSG_SC_KINGS_OBJECT_FLOAT_TARGET_STATE)
            return;
        const int id = static_cast<int>(message.ReadBits(32));
        const bool isUp = message.ReadBits(1) != 0;
        // A state for an id that was never announced is dropped.
        const auto target = std::ranges::find(m_Things, id, &Thing::id);
        if (target != m_Things.end()) Show(*target, isUp);
    }
    void Hear(MadeUpPlayer&, std::uint32_t number, MessageReader message) override {
        if (number != MSG_SC_KINGS_NUMBER_TARGET_IGNOREDAMAGE_INFO) return;
        message.ReadBits(32);  // how long they are shown
        // Each message brings a whole new list, so the numbers of the last one must not linger.
        m_LeftAlone.clear();
        // The count comes from the message itself. Stopping at its end keeps a count that is too
        // large from running on over nothing.
        for (std::uint32_t left = message.ReadBits(32); left > 0 && !message.IsPastEnd(); --left) {
            const int target = static_cast<int>(message.ReadBits(16));
            // The bit is read for each target, listed or not, because the next entry starts right
            // behind it.
            if (message.ReadBits(1)) m_LeftAlone.push_back(target);
        }
    }
    bool Act(MadeUpPlayer&) override {
        // Targets can disappear without a state message, so each turn drops those that are no
        // longer visible.
        std::erase_if(m_Ground.monsters, [this](const Monster& target) { return !IsThere(target.object); });
        return false;
    }
    bool AreEnemies(const MadeUpPlayer&, const MadeUpPlayer&) override { return false; }

private:
    bool IsToBeLeftAlone(const Thing& target) const {
        constexpr int kFirstNumber = 9;  // kind of the target with number 1
        // Turns a kind into the number on the target: kind 12 is number 4.
        return std::ranges::count(m_LeftAlone, target.kind - kFirstNumber + 1) > 0;
    }
    void Show(const Thing& target, bool isUp) {
        // Taken out in both cases, so a target shown twice is listed once and one that goes down
        // is just not put back.
        std::erase_if(m_Ground.monsters, [&](const Monster& old) { return old.object == target.object; });
        if (isUp) m_Ground.monsters.push_back({.object = target.object});
    }

    std::vector<int> m_LeftAlone;  ///< numbers
};

// ---- Everybody does what he is told, each as fast as he can.

class Orders : public Mission {
public:
    using Mission::Mission;

    // Notes whose dropped weapon lies where. The base isn't called, as this mission has no use for
    // m_Things.
    void HearEverybody(std::uint32_t number, MessageReader message) override {
        if (number != MSG_SC_DROPWEAPON) return;
        const auto weapon = Read<GAMEPROTO_SC_DROPWEAPON>(message);
        // The slot comes from the message and is used as an index, so anything beyond the last
        // player is left out.
        if (weapon.m_nPlayer < kMaxPlayers) m_Work[weapon.m_nPlayer].dropped = weapon.m_hObject;
    }
    void Hear(MadeUpPlayer& player, std::uint32_t number, MessageReader message) override {
        Work& work = m_Work[player.Slot()];
        switch (number) {
            case MSG_SC_KINGS_ACTION_COMMAND_ORDER:
                message.ReadBits(32);  // how many came before
                // A new list replaces what was left of the old one. It always has five orders,
                // which are carried out from the front.
                work.orders.clear();
                for (int i = 0; i < 5; ++i) work.orders.push_back(static_cast<int>(message.ReadBits(32)));
                break;
            case MSG_SC_KINGS_ACTION_COMMAND:
                // The order in front is crossed off here, on word from the host, and not when it
                // is performed. An empty list is let pass, since there is nothing to erase.
                if (!work.orders.empty()) work.orders.erase(work.orders.begin());
                break;
            case MSG_SC_KINGS_SPEED_ACTION_COMMAND:
                // Here a single order replaces the list, and the time before he obeys is drawn at
                // once, so players don't all react together.
                work.orders = {static_cast<int>(message.ReadBits(32))};
                work.next = player.Time() + Seconds(0.5, 3);
                break;
            case MSG_SC_KINGS_SPEED_ACTION_COMMAND_RESULT: work.orders.clear(); break;
        }
    }
    // Performs the front order again every 0.5 to 3 seconds until a message removes it. An attempt
    // that fails is thus repeated by itself.
    bool Act(MadeUpPlayer& player) override {
        Work& work = m_Work[player.Slot()];
        if (work.orders.empty() || player.Time() < work.next) return false;
        work.next = player.Time() + Seconds(0.5, 3);
        Perform(player, work.orders.front());
        return false;
    }
    /// Whoever has had to drop his gun needs it again.
    std::optional<Errand> ChooseErrand(MadeUpPlayer& player) override {
        const HOBJECT dropped = m_Work[player.Slot()].dropped;
        // Only while slot 0 is empty: once he has a gun there, the handle may be stale but is no
        // longer looked at.
        const auto place = dropped && !player.HasWeapon(0) ? m_Ground.MiddleOf(dropped) : std::nullopt;
        return place ? std::optional(Errand{*place}) : std::nullopt;
    }
    bool AreEnemies(const MadeUpPlayer&, const MadeUpPlayer&) override { return false; }

private:
    struct Work {
        std::vector<int> orders;  ///< that he hasn't done yet
        // Zero lets the first order of a list be tried straight away.
        double next = 0;          ///< when he does one
        HOBJECT dropped;
    };
    struct Motion {
        int slot = -1;  ///< of the weapon that he needs in hand
        const char* animation = "";
    };

    static void Perform(MadeUpPlayer& player, int order) {
        constexpr int kDrop = 8, kTakeSecondGun = 9, kTakeBlade = 10;
        // The index is the number of the order, so entries can't be moved. Orders 8 to 10 have
        // empty ones to keep the count, as they are handled before the table is used. Order 13
        // asks for the blade and then plays "M-combo".
        static constexpr std::array<Motion, 16> kMotions{{{},
                                                          {.animation = "M-run"},
                                                          {.animation = "M-run-bside"},
                                                          {.animation = "M-run-lside"},
                                                          {.animation = "M-run-rside"},
                                                          {.animation = "M-walk"},
                                                          {.animation = "M-c-idle"},
                                                          {.animation = "M-jump"},
                                                          {},
                                                          {},
                                                          {},
                                                          {0, "M-shoot"},
                                                          {0, "M-reload"},
                                                          {kBladeSlot, "M-combo"},
                                                          {kGrenadeSlot, "M-shoot"},
                                                          {1, "M-shoot"}}};
        // The number comes straight from a message and is about to be an index.
        if (order < 0 || order >= static_cast<int>(kMotions.size())) return;
        if (order == kDrop) return player.Say(MSG_CS_REQ_DROPWEAPON, GAMEPROTO_CS_REQ_DROPWEAPON{.m_nSlot = 0});
        if (order == kTakeSecondGun || order == kTakeBlade) {
            const bool isGun = order == kTakeSecondGun;
            // Going through the other weapon makes sure that there is a change to be seen. Order 9
            // takes slot 2 and then 1, order 10 takes 1 and then 2.
            player.TakeWeapon(isGun ? kBladeSlot : 1);  // it may be in his hand already
            return player.TakeWeapon(isGun ? 1 : kBladeSlot);
        }
        const Motion& motion = kMotions[static_cast<std::size_t>(order)];
        // Without the weapon nothing is done. The order stays in front, so he tries again after
        // his next wait. A slot of -1 needs no weapon and passes.
        if (motion.slot >= 0 && !player.HasWeapon(motion.slot)) return;
        if (motion.slot >= 0) player.TakeWeapon(motion.slot);
        player.Animate(motion.animation, MadeUpPlayer::kUpperBody);
    }

    std::array<Work, kMaxPlayers> m_Work;
};

// ---- The commander throws axes.

struct AxeLanding : GAMEPROTO_SC_COMMON<AxeLanding> {
    std::uint8_t m_nThrower = kNoPlayer;
    LTVector m_vPosition;

    template <class Archive>
    void Fields(Archive& ar) {
        // The order of these calls is the layout of the message, so thrower and place can't be
        // swapped.
        ar.Bits(m_nThrower, 8);
        ar.Direction(m_vPosition);
    }
};

class Axes : public Mission {
public:
    using Mission::Mission;

    // An axe is two messages: the throw, and on a later call the place where it came down. All
    // that time he stands still.
    bool Act(MadeUpPlayer& player) override {
        if (!IsCommander(player)) return false;
        // Sent by the first turn at or after m_fLands, and emptied in the same step so that it
        // isn't sent twice.
        if (m_Landing && player.Time() >= m_fLands)
            player.Say(MSG_CS_KINGS_REQ_THROWINGAXE_BOMB, *std::exchange(m_Landing, {}));
        // Looks for a victim only when a throw is due. If nobody is left, the time stays in the
        // past and he looks again next turn.
        const MadeUpPlayer* const victim = player.Time() >= m_fNext ? AnyFollowerBut(player) : nullptr;
        if (!victim) return true;
        player.TakeWeapon(kBladeSlot);
        // Twice the vector to the victim covers the way in half a second, in keeping with m_fLands
        // below.
        player.Say(MSG_CS_THROWGRENADE, GAMEPROTO_CS_THROWGRENADE{.m_vPosition = player.Eyes(),
                                                                  .m_vVelocity = (victim->Middle() - player.Eyes()) * 2,
                                                                  .m_nWeaponId = player.WeaponIn(kBladeSlot)});
        // Chosen at the throw, from where the victim stands then. Up to 300 units off on x and z,
        // it leaves him a way to escape.
        m_Landing = AxeLanding{.m_nThrower = player.Slot(), .m_vPosition = PlaceBeside(*victim, 300)};
        m_fLands = player.Time() + 0.5;
        // Longer than the flight, so the last landing is out before m_Landing is used again:
        // thrown at 10, down at 10.5, next at 11.5.
        m_fNext = player.Time() + 1.5;
        return true;
    }

private:
    std::optional<AxeLanding> m_Landing;  ///< of the one that flies
    double m_fLands = 0, m_fNext = 0;
};

// ---- A bomb goes from hand to hand.

struct PassedBomb : GAMEPROTO_SC_COMMON<PassedBomb> {
    std::uint8_t m_nTo = kNoPlayer;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nTo, 8);
    }
};

class HotBomb : public Mission {
public:
    using Mission::Mission;

    void HearEverybody(std::uint32_t number, MessageReader message) override {
        if (number == MSG_SC_KINGS_BOMBER_DEAD) m_nBomber = kNoPlayer;
        // A dead bomber leaves nobody with the bomb; it takes this other message to name the next
        // one.
        if (number != MSG_SC_KINGS_BOMBER_TARGET_CHANGED) return;
        m_nBomber = static_cast<int>(message.ReadBits(8));
        // Forgets the wait of the last holder, or the new one might pass the bomb on at once.
        m_Pass.reset();
    }
    bool Act(MadeUpPlayer& player) override {
        if (player.Slot() != m_nBomber) return false;
        // Set once per holding. Received at 20 with a draw of 2.5, the bomb goes on at 22.5.
        if (!m_Pass) m_Pass = player.Time() + Seconds(1, 4);
        const MadeUpPlayer* const next = player.Time() >= *m_Pass ? AnyFollowerBut(player) : nullptr;
        // The holder himself is left out, so he can't pass it to himself. With nobody else alive
        // he keeps it and looks again each turn.
        if (!next) return false;
        player.Say(MSG_CS_KINGS_REQ_BOMBER_CHANGE, PassedBomb{.m_nTo = next->Slot()});
        // Asking doesn't change m_nBomber; the host does that. If it doesn't answer, he asks again
        // after a new wait.
        m_Pass.reset();
        return false;
    }
    bool AreEnemies(const MadeUpPlayer& player, const MadeUpPlayer& other) override {
        // Followers don't fight at all, and the commander leaves everybody alone who doesn't hold
        // the bomb.
        return IsCommander(player) && other.Slot() == m_nBomber;
    }

private:
    int m_nBomber = kNoPlayer;
    std::optional<double> m_Pass;  ///< when he gets rid of it
};

// ---- Barriers of light come down a lane, and the commander calls for air strikes.

struct AirStrikeCall : GAMEPROTO_SC_COMMON<AirStrikeCall> {
    LTVector m_vTarget;
    std::uint32_t m_nAimed = 0, m_nFired = 0;  ///< milliseconds

    template <class Archive>
    void Fields(Archive& ar) {
        // The layout of the message: the place, then both times with 32 bits each.
        ar.Raw(m_vTarget);
        ar.Bits(m_nAimed, 32);
        ar.Bits(m_nFired, 32);
    }
};

class Barriers : public Mission {
public:
    using Mission::Mission;

    void Hear(MadeUpPlayer& player, std::uint32_t number, MessageReader) override {
        // Every player confirms for himself, with a message that has no content.
        if (number == MSG_SC_KINGS_CREATE_LASERTRAP) player.Say(MSG_SC_KINGS_CREATE_LASERTRAP_ACK);
    }
    bool Act(MadeUpPlayer& player) override {
        if (IsCommander(player)) return Command(player);
        if (!IsFollower(player)) return false;
        // Before the loop and not in it, since erasing would break the walk through m_Things.
        ForgetWhatIsGone();
        for (const Thing& barrier : m_Things) {
            const auto place = m_Ground.MiddleOf(barrier.object);
            int& next = m_nNext[player.Slot()];
            // Skips barriers that can't be found, that he is done with, or that are still at a
            // higher z than his feet. They come down along z, so equal or lower means that one has
            // reached him.
            if (!place || barrier.id < next || place->z > player.Feet().z) continue;
            // Done with it, hit or not. This relies on barriers arriving in the order of their
            // ids: after barrier 5, number 4 no longer counts for him.
            next = barrier.id + 1;
            if (m_Ground.Chance(10)) player.Say(MSG_SC_KINGS_DAMAGE_LASERTRAP, GAMEPROTO_CS_DAMAGE{.m_bSelf = true});
        }
        return false;
    }

private:
    bool Command(MadeUpPlayer& player) {
        constexpr std::uint32_t kAimed = 1000;
        const MadeUpPlayer* const victim = player.Time() >= m_fNext ? AnyFollowerBut(player) : nullptr;
        if (!victim) return true;
        // Set only when there is a victim, so a turn without one doesn't cost him the four
        // seconds.
        m_fNext = player.Time() + 4;
        player.TakeWeapon(0);
        // One draw for both messages; a second call would give another place, and the strike
        // wouldn't match its announcement.
        const LTVector target = PlaceBeside(*victim, 200);
        player.Say(MSG_CS_KINGS_AIRSTRIKE_INFO_REQ,
                   GAMEPROTO_CS_KINGS_AIRSTRIKE_INFO_REQ{.m_bFlag = true, .m_vVectors = {target}});
        player.Say(MSG_CS_AI2MODE_DEFENCEWEAPON_AIRSTRIKE_FIRE, AirStrikeCall{.m_vTarget = target, .m_nFired = kAimed});
        return true;
    }

    std::array<int, kMaxPlayers> m_nNext{};  ///< the first barrier that can still hit him, by slot
    double m_fNext = 0;
};

// ---- Charges are defused, and the commander throws more of them.

class Charges : public Mission {
public:
    using Mission::Mission;

    void HearEverybody(std::uint32_t number, MessageReader message) override {
        // Keeps the list of charges, which the followers share out among themselves.
        Mission::HearEverybody(number, message);
        if (number == MSG_SC_KINGS_C4DEFUSE_BOOM) m_Ground.tell("A charge goes off.");
        if (number != MSG_SC_KINGS_OBJECT_INIT_DEFUSEC4) return;
        const auto charge = Read<GAMEPROTO_SC_KINGS_OBJECT_INIT_DEFUSEC4>(message);
        // Those that the commander threw are kept apart until Command sticks them. There is room
        // for one, so a newer charge takes the place of an older.
        if (charge.m_bThrown) m_hFlying = charge.m_hObject;
    }
    bool Act(MadeUpPlayer& player) override {
        // Comes before FindOwn, whose pointer into m_Things wouldn't survive the erasing.
        ForgetWhatIsGone();
        if (IsCommander(player)) return Command(player);
        const Thing* const charge = FindOwn(player);
        if (!charge || !IsNear(player, charge->place, 200)) return false;
        double& next = m_fNext[player.Slot()];
        // He is still busy with the last attempt and stays beside the charge.
        if (player.Time() < next) return true;
        const double needed = Seconds(4, 7);
        // The time sent plus a second for the host to remove the charge. With 4.5 drawn, 4500 goes
        // out and he is free after 5.5 seconds.
        next = player.Time() + needed + 1;
        player.Say(MSG_CS_KINGS_REQ_C4DEFUSE,
                   GAMEPROTO_CS_KINGS_REQ_C4DEFUSE{.m_nObjectId = charge->id,
                                                   .m_nPlayer = player.Slot(),
                                                   .m_nTime = static_cast<std::uint32_t>(needed * 1000)});
        return true;
    }
    std::optional<Errand> ChooseErrand(MadeUpPlayer& player) override {
        const Thing* const charge = FindOwn(player);
        return charge ? std::optional(Errand{charge->place}) : std::nullopt;
    }

private:
    const Thing* FindOwn(const MadeUpPlayer& player) const {
        // Slot modulo count: with four charges, slots 1 and 5 share index 1. Act and ChooseErrand
        // both ask here, so he defuses the charge that he walks to.
        return m_Things.empty() || !IsFollower(player) ? nullptr : &m_Things[player.Slot() % m_Things.size()];
    }
    // A throw goes round by way of the host: he asks for a charge, the host announces it,
    // HearEverybody keeps its handle, and a later turn sticks it beside a victim.
    bool Command(MadeUpPlayer& player) {
        const MadeUpPlayer* const victim = AnyFollowerBut(player);
        if (!victim) return true;
        // Runs before the check of the time, so a charge in the air doesn't wait for the next
        // throw. Emptying the handle keeps it from being stuck twice.
        if (m_hFlying)
            player.Say(MSG_CS_KINGS_REQ_ADHERE_THROWABLE_C4,
                       GAMEPROTO_CS_KINGS_REQ_ADHERE_THROWABLE_C4{.m_hCharge = std::exchange(m_hFlying, {}),
                                                                  .m_nPlayer = player.Slot(),
                                                                  .m_vPosition = PlaceBeside(*victim, 200)});
        double& next = m_fNext[player.Slot()];
        if (player.Time() < next || !player.HasWeapon(kChargeSlot)) return true;
        next = player.Time() + 1;
        player.TakeWeapon(kChargeSlot);
        player.Say(MSG_CS_KINGS_REQ_CREATE_THROWABLE_C4, GAMEPROTO_CS_KINGS_REQ_CREATE_THROWABLE_C4{
                                                             .m_nPlayer = player.Slot(), .m_vPosition = player.Eyes()});
        return true;
    }

    HOBJECT m_hFlying;
    // One array serves both sides, each by his own slot: followers for defusing, the commander for
    // throwing.
    std::array<double, kMaxPlayers> m_fNext{};
};

// ---- The commander breaks the boxes under his followers' feet.

class Boxes : public Mission {
public:
    using Mission::Mission;
    // Empties what FindBoxes has put there, so the next mission doesn't start with boxes as
    // targets.
    ~Boxes() override { m_Ground.monsters.clear(); }

    void HearEverybody(std::uint32_t number, MessageReader message) override {
        constexpr int kDestroyed = 3;
        if (number != MSG_SC_BREAKABLE_STATE) return;
        const auto box = Read<GAMEPROTO_SC_BREAKABLE_STATE>(message);
        // Erased before it is judged: repeated reports don't pile up, and a lower state makes a
        // box whole again.
        std::erase(m_Broken, box.m_hObject);
        if (box.m_nState >= kDestroyed) m_Broken.push_back(box.m_hObject);
    }
    // The commander only gets fresh targets and stays free to move. Followers stand still and sink
    // by 300 each turn for as long as nothing is under them.
    bool Act(MadeUpPlayer& player) override {
        if (IsCommander(player)) {
            FindBoxes();

            return false;
        }
        if (IsFollower(player) && !HasGround(player)) player.StandAt(player.Feet() - LTVector{0, 300, 0});
        return true;
    }
    std::optional<Errand> ChooseErrand(MadeUpPlayer&) override {
        // He heads for the first box that isn't broken, by number, as FindBoxes lists them in that
        // order.
        const auto box = m_Ground.monsters.empty() ? std::nullopt : m_Ground.MiddleOf(m_Ground.monsters.front().object);
        return box ? std::optional(Errand{*box}) : std::nullopt;
    }
    bool AreEnemies(const MadeUpPlayer&, const MadeUpPlayer&) override { return false; }

private:
    void FindBoxes() {
        m_Ground.monsters.clear();
        // The first name that isn't found ends the search, so the numbers have to follow each
        // other without a gap. Broken boxes that still have their name are left out but don't end
        // it.
        for (int number = 1000;; ++number) {
            const auto boxes = m_Ground.engine.objects.Named("Breakable" + std::to_string(number));
            if (boxes.empty()) return;
            if (!IsBroken(boxes.front())) m_Ground.monsters.push_back({.object = boxes.front()});
        }
    }
    bool IsBroken(HOBJECT box) const { return std::ranges::count(m_Broken, box) > 0; }
    bool HasGround(const MadeUpPlayer& player) const {
        // What can hold a player up: neither a broken box nor another player's body. Something
        // solid that has no known object does.
        const auto stops = [this](HOBJECT object) {
            const GameObject* const body = m_Ground.engine.objects.Find(object);
            return !IsBroken(object) && (!body || !body->isClient);
        };
        // Looks 150 units down from his middle, not from his feet, so ground a little below him
        // still counts.
        return m_Ground.engine.bodies.Cast(player.Middle(), {0, -150, 0}, kCastObjects | kCastIgnoreNonSolid, stops)
            .has_value();
    }

    std::vector<HOBJECT> m_Broken;
};

template <class Kind>
std::unique_ptr<ModePlay> Make(Playground& ground, const KingsRoles& roles) {
    // Gives the makers of all classes the same signature, so that they fit into one table.
    return std::make_unique<Kind>(ground, roles);
}

}  // namespace

// The place in the table is the kind: 5 makes Charges, 18 makes Barriers. A new kind goes at the
// end, and the size has to grow with it.
std::unique_ptr<ModePlay> MakeKingsMission(int kind, Playground& ground, const KingsRoles& roles) {
    using Maker = std::unique_ptr<ModePlay> (*)(Playground&, const KingsRoles&);
    // Kind 0 stands between the missions, and 15 becomes another one.
    static constexpr std::array<Maker, 19> kMakers{
        Make<Mission>, Make<Mission>, Make<HotBomb>, Make<Orders>,  Make<Places>,  Make<Charges>, Make<Axes>,
        Make<Places>,  Make<Targets>, Make<Targets>, Make<Places>,  Make<Places>,  Make<Orders>,  Make<Targets>,
        Make<Boxes>,   Make<Mission>, Make<Places>,  Make<Targets>, Make<Barriers>};
    // Kinds outside the table get the plain Mission, so the caller always has an object. The lower
    // bound matters too, since a negative kind would become a huge index.
    const bool isKnown = kind >= 0 && kind < static_cast<int>(kMakers.size());
    return isKnown ? kMakers[static_cast<std::size_t>(kind)](ground, roles) : Make<Mission>(ground, roles);
}

}  // namespace host
