// Missions in which the followers have something to do.
#include "host/headless_engine.h"
#include "host/modes/kings_mission.h"
#include "protocol/kings.h"
#include "protocol/kings_choice.h"
#include "protocol/weapon.h"

#include <algorithm>

namespace host {

namespace {

// ---- Followers have to be somewhere: two on each field for mates, and elsewhere as many as there are.

class Places : public KingsMission {
public:
    using KingsMission::KingsMission;

    // Answers true only when the player stands near the place that ChooseErrand picks for him.
    // Both go by the same errand, so a change to who goes where needs to be made only there.
    bool Act(MadeUpPlayer& player) override {
        const std::optional<Errand> errand = ChooseErrand(player);
        return errand && IsNear(player, errand->place);
    }
    std::optional<Errand> ChooseErrand(MadeUpPlayer& player) override {
        // The empty check has to come first: front() and the remainder by size below both need at
        // least one thing.
        if (m_Things.empty() || !IsFollower(player)) return {};
        // The kind of the first thing decides for the whole list.
        const bool isForTwo = IsOneOf(m_Things.front().kind, kKingsObjectMate, kKingsObjectMateJump);
        // Halving the slot pairs neighbours, so slots 4 and 5 both get field 2. Otherwise the
        // remainder spreads the players over what there is: slot 5 among 3 things goes to number
        // 2, as does slot 2.
        const std::size_t place = isForTwo ? player.Slot() / 2 : player.Slot() % m_Things.size();
        // Only the halved slot can run past the end. Slot 9 would need field 4, and with 4 fields
        // he gets no errand.
        if (place >= m_Things.size()) return {};
        return Errand{m_Things[place].place};
    }
};
const KingsMissionFor<Places> kPlaces{kCardMate, kCardGetItem, kCardDeathJump, kCardMateJump};

// ---- The same with three answers, after the commander has given his.

class Answers : public Places {
public:
    using Places::Places;

    void HearEverybody(std::uint32_t number, MessageReader message) override {
        constexpr int kCommanderAnswers = 1;  // stage of the mission
        Places::HearEverybody(number, message);
        // Each change of stage writes the flag anew, so a question the commander never got round
        // to is dropped as soon as another stage begins.
        if (number == MSG_SC_KINGS_MISSIONCARD_STAGE_CHANGE)
            m_bAsked = Read<GAMEPROTO_SC_KINGS_MISSIONCARD_STAGE_CHANGE>(message).m_nStage == kCommanderAnswers;
    }
    bool Act(MadeUpPlayer& player) override {
        // The role is tested before the exchange, so a follower's turn leaves the flag alone. The
        // commander takes it and thus answers once per stage change; on his other turns he is
        // handled like everybody in Places.
        if (!IsCommander(player) || !std::exchange(m_bAsked, false)) return Places::Act(player);
        player.Say(MSG_CS_KINGS_ROCK_PAPER_SCISSORS_COMMANDER_ANSWER,
                   GAMEPROTO_CS_KINGS_ROCK_PAPER_SCISSORS_COMMANDER_ANSWER{
                       .m_nAnswer = static_cast<std::int32_t>(m_Ground.random() % 3), .m_bFinal = m_Ground.Chance(50)});
        return false;
    }

private:
    bool m_bAsked = false;
};
const KingsMissionFor<Answers> kAnswers{kCardRockPaperScissors};

// ---- Everybody shoots at targets.

class Targets : public KingsMission {
public:
    using KingsMission::KingsMission;
    // The targets were entered as monsters on the shared playground, which doesn't belong to the
    // mission. Left there, they would still count as monsters after it.
    ~Targets() override { m_Ground.monsters.clear(); }

    void HearEverybody(std::uint32_t number, MessageReader message) override {
        KingsMission::HearEverybody(number, message);
        // The base class has to hear the message first, because m_Things.back() is taken to be the
        // object just created. A new target counts as up unless its number is to be left alone.
        if (number == MSG_SC_KINGS_OBJECT_CREATE && !IsToBeLeftAlone(m_Things.back())) Show(m_Things.back(), true);
        if (number != MSG_SC_KINGS_OBJECT_FIXED_TARGET_STATE && number != MSG_SC_KINGS_OBJECT_FLOAT_TARGET_STATE)
            return;
        // Both state messages are read in the same way: 32 bits of object id, then one bit that is
        // set when the target is up. An id that isn't among m_Things is ignored.
        const int id = static_cast<int>(message.ReadBits(32));
        const bool isUp = message.ReadBits(1) != 0;
        const auto target = std::ranges::find(m_Things, id, &Thing::id);
        if (target != m_Things.end()) Show(*target, isUp);
    }
    void Hear(MadeUpPlayer& player, std::uint32_t number, MessageReader message) override {
        if (number != MSG_SC_KINGS_NUMBER_TARGET_IGNOREDAMAGE_INFO) return;
        // The message gives a duration, which is added to this player's own clock. Act compares
        // the sum with the same clock.
        m_fReady[player.Slot()] = player.Time() + message.ReadFloat();
        // The list is shared by all players, so each player's message replaces it instead of
        // adding to it.
        m_LeftAlone.clear();
        // The count comes from the message itself. The test for its end keeps a count that is too
        // large from running on through billions of rounds.
        for (std::uint32_t left = message.ReadBits(32); left > 0 && !message.IsPastEnd(); --left) {
            const int target = static_cast<int>(message.ReadBits(16));
            // The bit is read for each entry, whether the number is kept or not, or the next entry
            // would start at the wrong place.
            if (message.ReadBits(1)) m_LeftAlone.push_back(target);
        }
    }
    bool Act(MadeUpPlayer& player) override {
        // Targets that have vanished are cleared away on any player's turn, since a state message
        // only tells of going up or down.
        std::erase_if(m_Ground.monsters, [this](const Monster& target) { return !IsThere(target.object); });
        // True while he is still looking at the numbers, thus until the time that Hear has noted
        // for his slot.
        return player.Time() < m_fReady[player.Slot()];
    }
    bool AreEnemies(const MadeUpPlayer&, const MadeUpPlayer&) override { return false; }

private:
    bool IsToBeLeftAlone(const Thing& target) const {
        // Kinds of number objects follow one another and the numbers start at 1: the kind 6 after
        // the first is number 7.
        return std::ranges::count(m_LeftAlone, target.kind - kKingsObjectFirstNumber + 1) > 0;
    }
    void Show(const Thing& target, bool isUp) {
        // Forgetting it first keeps a single entry per object, even if the target is reported up
        // twice in a row.
        m_Ground.ForgetMonster(target.object);
        if (isUp) m_Ground.monsters.push_back({.object = target.object});
    }

    std::vector<int> m_LeftAlone;                ///< numbers
    std::array<double, kMaxPlayers> m_fReady{};  ///< when he has seen them, by slot
};
const KingsMissionFor<Targets> kTargets{kCardShootFixedTarget, kCardShootFloatTarget, kCardShootMoveTarget,
                                        kCardShootNumberTarget};

// ---- Everybody does what he is told, each as fast as he can.

class Orders : public KingsMission {
public:
    using KingsMission::KingsMission;

    void HearEverybody(std::uint32_t number, MessageReader message) override {
        if (number != MSG_SC_DROPWEAPON) return;
        const auto weapon = Read<GAMEPROTO_SC_DROPWEAPON>(message);
        // The slot comes from the message and is checked before it serves as an index. The object
        // is never cleared later; ChooseErrand looks at whether the gun is back instead.
        if (weapon.m_nPlayer < kMaxPlayers) m_Work[weapon.m_nPlayer].dropped = weapon.m_hObject;
    }
    void Hear(MadeUpPlayer& player, std::uint32_t number, MessageReader message) override {
        Work& work = m_Work[player.Slot()];
        switch (number) {
            case MSG_SC_KINGS_ACTION_COMMAND_ORDER:
                // The value isn't used, but it has to be read to get to the five orders behind it.
                message.ReadBits(32);  // how many came before
                work.orders.clear();
                for (int i = 0; i < 5; ++i) work.orders.push_back(static_cast<int>(message.ReadBits(32)));
                break;
            case MSG_SC_KINGS_ACTION_COMMAND:
                // An order leaves the list only here, not when it is performed. Until this message
                // comes, Act repeats the first one after each pause.
                if (!work.orders.empty()) work.orders.erase(work.orders.begin());
                break;
            case MSG_SC_KINGS_SPEED_ACTION_COMMAND:
                // A speed order stands alone and replaces whatever was left. The pause set below
                // also delays the first try.
                work.orders = {static_cast<int>(message.ReadBits(32))};
                work.next = player.Time() + Seconds(0.5, 3);
                break;
            case MSG_SC_KINGS_SPEED_ACTION_COMMAND_RESULT: work.orders.clear(); break;
        }
    }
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
        // He goes only if he dropped something, has no primary weapon now and the object still has
        // a position.
        const auto place = dropped && !player.HasWeapon(kTargetSlotPrimary) ? m_Ground.MiddleOf(dropped) : std::nullopt;
        return place ? std::optional(Errand{*place}) : std::nullopt;
    }
    bool AreEnemies(const MadeUpPlayer&, const MadeUpPlayer&) override { return false; }

private:
    struct Work {
        std::vector<int> orders;  ///< that he hasn't done yet
        double next = 0;          ///< when he does one
        HOBJECT dropped;
    };
    struct Motion {
        int slot = -1;  ///< of the weapon that he needs in hand
        const char* animation = "";
    };

    static void Perform(MadeUpPlayer& player, int order) {
        // The order's number is the index, so entries must keep their places and the empty ones
        // must stay. Order 12, for example, is "M-reload" with the primary weapon in hand.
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
                                                          {kTargetSlotPrimary, "M-shoot"},
                                                          {kTargetSlotPrimary, "M-reload"},
                                                          {kTargetSlotMelee, "M-combo"},
                                                          {kTargetSlotThrowable1, "M-shoot"},
                                                          {kTargetSlotSecondary, "M-shoot"}}};
        // Orders arrive as 32 bits and are cast to int, so a large value can turn up negative.
        // Both ends are checked before the table is used.
        if (order < 0 || order >= static_cast<int>(kMotions.size())) return;
        if (order == kMotionDropGun)
            return player.Say(MSG_CS_REQ_DROPWEAPON, GAMEPROTO_CS_REQ_DROPWEAPON{.m_nSlot = kTargetSlotPrimary});
        // The other weapon is taken first so that the wanted one is really changed to. The second
        // call decides what he ends up holding, so the two can't be swapped.
        if (order == kMotionTakeSecondGun || order == kMotionTakeBlade) {
            const bool isGun = order == kMotionTakeSecondGun;
            player.TakeWeapon(isGun ? kTargetSlotMelee : kTargetSlotSecondary);  // it may be in his hand already
            return player.TakeWeapon(isGun ? kTargetSlotSecondary : kTargetSlotMelee);
        }
        const Motion& motion = kMotions[static_cast<std::size_t>(order)];
        // Without the weapon nothing is done and the order stays first in the list. If it's the
        // dropped gun that he lacks, ChooseErrand can send him for it and a later turn succeeds.
        if (motion.slot >= 0 && !player.HasWeapon(motion.slot)) return;
        // "M-shoot" serves orders 11, 14 and 15 alike; only the weapon in hand tells them apart,
        // so it is taken before the animation.
        if (motion.slot >= 0) player.TakeWeapon(motion.slot);
        player.Animate(motion.animation, MadeUpPlayer::kUpperBody);
    }

    std::array<Work, kMaxPlayers> m_Work;
};
const KingsMissionFor<Orders> kOrders{kCardSpecialAction, kCardSpeedSpecialAction};

}  // namespace

}  // namespace host
