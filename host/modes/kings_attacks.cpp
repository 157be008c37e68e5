// Missions in which the commander attacks, and the followers have to survive.
#include "host/headless_engine.h"
#include "host/modes/kings_mission.h"
#include "protocol/air_strike.h"
#include "protocol/damage.h"
#include "protocol/kings_missions.h"
#include "protocol/throwing.h"
#include "protocol/world.h"

#include <algorithm>
#include <string>

namespace host {

namespace {

// ---- The commander throws axes.

class Axes : public KingsMission {
public:
    using KingsMission::KingsMission;

    // A throw takes two messages: the axe leaves the hand now, and where it lands is reported by a
    // later call. The commander stands still all the while.
    bool Act(MadeUpPlayer& player) override {
        if (!IsCommander(player)) return false;
        // The exchange empties m_Landing while it is sent, so each axe lands once.
        if (m_Landing && player.Time() >= m_fLands)
            player.Say(MSG_CS_KINGS_REQ_THROWINGAXE_BOMB, *std::exchange(m_Landing, {}));
        // The victim is drawn only when a throw is due. With nobody alive to throw at, m_fNext
        // stays as it is and he tries again on the next call.
        const MadeUpPlayer* const victim = player.Time() >= m_fNext ? AnyFollowerBut(player) : nullptr;
        if (!victim) return true;
        player.TakeWeapon(kTargetSlotMelee);
        // The velocity is twice the way to the victim, so the way is covered in half a second,
        // which is what m_fLands waits.
        player.Say(MSG_CS_THROWGRENADE, GAMEPROTO_CS_THROWGRENADE{.m_vPosition = player.Eyes(),
                                                                  .m_vVelocity = (victim->Middle() - player.Eyes()) * 2,
                                                                  .m_nWeaponId = player.WeaponIn(kTargetSlotMelee)});
        // The landing is up to 300 units off on both x and z, so an axe can miss.
        m_Landing = GAMEPROTO_CS_KINGS_REQ_THROWINGAXE_BOMB{.m_nPlayer = player.Slot(),
                                                            .m_vPosition = PlaceBeside(*victim, 300)};
        m_fLands = player.Time() + 0.5;
        // Thrown at 10, an axe lands at 10.5 and the next one flies at 11.5. As landing takes less
        // time than the pause, one slot for a flying axe is enough.
        m_fNext = player.Time() + 1.5;
        return true;
    }

private:
    std::optional<GAMEPROTO_CS_KINGS_REQ_THROWINGAXE_BOMB> m_Landing;  ///< of the one that flies
    double m_fLands = 0, m_fNext = 0;
};
// Puts the class into the table of MakeKingsMission while the program starts; nothing else here
// refers to it.
const KingsMissionFor<Axes> kAxes{kCardThrowAxe};

// ---- A bomb goes from hand to hand.

struct PassedBomb : GAMEPROTO_SC_COMMON<PassedBomb> {
    std::uint8_t m_nTo = kNoPlayer;

    template <class Archive>
    void Fields(Archive& ar) {
        // The slot of the next holder goes out as a single byte.
        ar.Bits(m_nTo, 8);
    }
};

class HotBomb : public KingsMission {
public:
    using KingsMission::KingsMission;

    // Doesn't pass anything on to KingsMission, so m_Things stays empty in this mission.
    void HearEverybody(std::uint32_t number, MessageReader message) override {
        if (number == MSG_SC_KINGS_BOMBER_DEAD) m_nBomber = kNoPlayer;
        if (number != MSG_SC_KINGS_BOMBER_TARGET_CHANGED) return;
        m_nBomber = static_cast<int>(message.ReadBits(8));
        // The new holder draws his own wait instead of taking over what was left of the last one.
        m_Pass.reset();
    }
    bool Act(MadeUpPlayer& player) override {
        if (player.Slot() != m_nBomber) return false;
        // Drawn once per holding, from 1 to just under 4 seconds. Drawing in each call would make
        // him pass it on far too early.
        if (!m_Pass) m_Pass = player.Time() + Seconds(1, 4);
        const MadeUpPlayer* const next = player.Time() >= *m_Pass ? AnyFollowerBut(player) : nullptr;
        // With no other living follower he keeps the bomb, and m_Pass stays in the past, so he
        // passes it as soon as there is somebody.
        if (!next) return false;
        player.Say(MSG_CS_KINGS_REQ_BOMBER_CHANGE, PassedBomb{.m_nTo = next->Slot()});
        // The bomb changes hands only when the host says so. Until then he waits anew instead of
        // asking in each call.
        m_Pass.reset();
        return false;
    }
    // The commander goes only for the one who holds the bomb, and the followers for nobody.
    bool AreEnemies(const MadeUpPlayer& player, const MadeUpPlayer& other) override {
        return IsCommander(player) && other.Slot() == m_nBomber;
    }

private:
    int m_nBomber = kNoPlayer;
    std::optional<double> m_Pass;  ///< when he gets rid of it
};
const KingsMissionFor<HotBomb> kHotBomb{kCardThrowBomb};

// ---- Barriers of light come down a lane, and the commander calls for air strikes.

class Barriers : public KingsMission {
public:
    using KingsMission::KingsMission;

    void Hear(MadeUpPlayer& player, std::uint32_t number, MessageReader) override {
        // Each player answers for himself, as this comes to every one of them singly.
        if (number == MSG_SC_KINGS_CREATE_LASERTRAP) player.Say(MSG_SC_KINGS_CREATE_LASERTRAP_ACK);
    }
    bool Act(MadeUpPlayer& player) override {
        if (IsCommander(player)) return Command(player);
        if (!IsFollower(player)) return false;
        // Has to come before the loop, which it would upset by erasing from the list that is
        // walked.
        ForgetWhatIsGone();
        for (const Thing& barrier : m_Things) {
            const auto place = m_Ground.MiddleOf(barrier.object);
            int& next = m_nNext[player.Slot()];
            // A barrier counts once its z is no longer above that of his feet. With next at 3,
            // barrier 2 is passed over; barrier 3 at z 500 counts for a player at z 600, and next
            // becomes 4.
            if (!place || barrier.id < next || place->z > player.Feet().z) continue;
            // Set whether it hurts him or not, so each barrier gets one chance and not one per
            // call.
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
        m_fNext = player.Time() + 4;
        player.TakeWeapon(kTargetSlotPrimary);
        // Drawn once and kept, because both messages below must name the same place and
        // PlaceBeside gives another one each time.
        const LTVector target = PlaceBeside(*victim, 200);
        player.Say(MSG_CS_KINGS_AIRSTRIKE_INFO_REQ,
                   GAMEPROTO_CS_KINGS_AIRSTRIKE_INFO_REQ{.m_bFlag = true, .m_vVectors = {target}});
        player.Say(MSG_CS_AI2MODE_DEFENCEWEAPON_AIRSTRIKE_FIRE,
                   GAMEPROTO_CS_AI2MODE_DEFENCEWEAPON_AIRSTRIKE_FIRE{.m_vTarget = target, .m_nEndTime = kAimed});
        return true;
    }

    std::array<int, kMaxPlayers> m_nNext{};  ///< the first barrier that can still hit him, by slot
    double m_fNext = 0;
};
const KingsMissionFor<Barriers> kBarriers{kCardLaserTrap};

// ---- Charges are defused, and the commander throws more of them.

class Charges : public KingsMission {
public:
    using KingsMission::KingsMission;

    void HearEverybody(std::uint32_t number, MessageReader message) override {
        // The base fills m_Things; without this call FindOwn would have no charges to hand out.
        KingsMission::HearEverybody(number, message);
        if (number == MSG_SC_KINGS_C4DEFUSE_BOOM) m_Ground.tell("A charge goes off.");
        if (number != MSG_SC_KINGS_OBJECT_INIT_DEFUSEC4) return;
        const auto charge = Read<GAMEPROTO_SC_KINGS_OBJECT_INIT_DEFUSEC4>(message);
        // The host's answer to a request to create a charge. It is only remembered here, since
        // sticking it somewhere needs a player to speak, which Command does on its next turn.
        if (charge.m_bThrown) m_hFlying = charge.m_hObject;
    }
    bool Act(MadeUpPlayer& player) override {
        // First of all, because FindOwn returns a pointer into m_Things, and erasing afterwards
        // would leave it pointing at another charge or past the end.
        ForgetWhatIsGone();
        if (IsCommander(player)) return Command(player);
        const Thing* const charge = FindOwn(player);
        if (!charge || !IsNear(player, charge->place, 200)) return false;
        double& next = m_fNext[player.Slot()];
        // True holds him beside the charge while the defusing runs; walking off is left for later.
        if (player.Time() < next) return true;
        const double needed = Seconds(4, 7);
        // One second longer than the defusing itself. A draw of 5.5 sends 5500 milliseconds and
        // lets him ask again 6.5 seconds from now, if his charge is still there.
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
        // Shares the charges out by slot: with three of them, slot 7 gets index 1. When one
        // disappears the shares shift, and a follower may turn to another charge. The check for an
        // empty list also keeps the remainder from dividing by zero.
        return m_Things.empty() || !IsFollower(player) ? nullptr : &m_Things[player.Slot() % m_Things.size()];
    }
    bool Command(MadeUpPlayer& player) {
        const MadeUpPlayer* const victim = AnyFollowerBut(player);
        if (!victim) return true;
        // The second half of a throw, for a charge that the host has created. The exchange forgets
        // the handle, so it is stuck once, up to 200 units beside the victim on x and z.
        if (m_hFlying)
            player.Say(MSG_CS_KINGS_REQ_ADHERE_THROWABLE_C4,
                       GAMEPROTO_CS_KINGS_REQ_ADHERE_THROWABLE_C4{.m_hCharge = std::exchange(m_hFlying, {}),
                                                                  .m_nPlayer = player.Slot(),
                                                                  .m_vPosition = PlaceBeside(*victim, 200)});
        double& next = m_fNext[player.Slot()];
        // Limits only the creation of new charges to one a second; a flying one has been dealt
        // with above.
        if (player.Time() < next || !player.HasWeapon(kTargetSlotThrowableC4)) return true;
        next = player.Time() + 1;
        player.TakeWeapon(kTargetSlotThrowableC4);
        player.Say(MSG_CS_KINGS_REQ_CREATE_THROWABLE_C4, GAMEPROTO_CS_KINGS_REQ_CREATE_THROWABLE_C4{
                                                             .m_nPlayer = player.Slot(), .m_vPosition = player.Eyes()});
        return true;
    }

    HOBJECT m_hFlying;
    // By slot. For a follower it is when he may defuse again, for the commander when he may throw
    // again.
    std::array<double, kMaxPlayers> m_fNext{};
};
const KingsMissionFor<Charges> kCharges{kCardC4Defuse};

// ---- The commander breaks the boxes under his followers' feet.

class Boxes : public KingsMission {
public:
    using KingsMission::KingsMission;
    // The list belongs to the ground and outlives the mission, so its boxes would otherwise remain
    // as targets in the next one.
    ~Boxes() override { m_Ground.monsters.clear(); }

    void HearEverybody(std::uint32_t number, MessageReader message) override {
        constexpr int kDestroyed = 3;
        if (number != MSG_SC_BREAKABLE_STATE) return;
        const auto box = Read<GAMEPROTO_SC_BREAKABLE_STATE>(message);
        // Taken out first in any case: a box reported twice isn't listed twice, and one reported
        // with a lower state counts as whole again.
        std::erase(m_Broken, box.m_hObject);
        if (box.m_nState < kDestroyed) return;
        m_Broken.push_back(box.m_hObject);
        // Everybody alive is checked and not only those on this box, since Fall leaves alone
        // whoever still has ground. It must run after the box is listed as broken, or the box
        // would still hold them.
        for (const auto& player : m_Ground.players)
            if (player->IsAlive()) Fall(*player);
        m_Ground.map.reset();  // it had the boxes' tops
    }
    bool Act(MadeUpPlayer& player) override {
        if (!IsCommander(player)) return true;
        // Refreshed in each turn of the commander, so broken boxes drop out of his targets.
        FindBoxes();
        return false;
    }
    std::optional<Errand> ChooseErrand(MadeUpPlayer&) override {
        const auto box = m_Ground.monsters.empty() ? std::nullopt : m_Ground.MiddleOf(m_Ground.monsters.front().object);
        return box ? std::optional(Errand{*box}) : std::nullopt;
    }
    bool AreEnemies(const MadeUpPlayer&, const MadeUpPlayer&) override { return false; }

private:
    // Numbers run on from 1000 until a name isn't found, so they must have no gap. With 1000 to
    // 1002 there and 1001 broken, 1000 and 1002 are listed.
    void FindBoxes() {
        m_Ground.monsters.clear();
        for (int number = 1000;; ++number) {
            const auto boxes = m_Ground.engine.objects.Named("Breakable" + std::to_string(number));
            if (boxes.empty()) return;
            if (!IsBroken(boxes.front())) m_Ground.monsters.push_back({.object = boxes.front()});
        }
    }
    bool IsBroken(HOBJECT box) const { return std::ranges::count(m_Broken, box) > 0; }

    /// Down to the next ground. When the mission is over, the boxes go under those who are left, too.
    void Fall(MadeUpPlayer& player) const {
        // A drop of up to 35 is taken for standing, and beyond 1000 nothing is looked for.
        constexpr float kStep = 35, kDeepest = 1000, kBetweenReports = 250;
        // Broken boxes may still be in the world, and other players are no ground either. A body
        // without a known object does count as ground.
        const auto stops = [this](HOBJECT object) {
            const GameObject* const body = m_Ground.engine.objects.Find(object);
            return !IsBroken(object) && (!body || !body->isClient);
        };
        const auto ground = m_Ground.engine.bodies.Cast(player.Middle(), {0, -kDeepest, 0},
                                                        kCastObjects | kCastIgnoreNonSolid, stops);
        // Measured from the feet although the cast starts at the middle. Without a hit he falls
        // the whole 1000.
        float height = ground ? player.Feet().y - ground->point.y : kDeepest;
        if (height <= kStep) return;
        // A long fall goes in pieces of at most 250: 600 becomes 250, 250 and 100. The feet are
        // read anew for each piece.
        for (; height > 0; height -= kBetweenReports)
            player.StandAt(player.Feet() - LTVector{0, std::min(height, kBetweenReports), 0});
    }

    std::vector<HOBJECT> m_Broken;
};
const KingsMissionFor<Boxes> kBoxes{kCardCubeCube};

}  // namespace

}  // namespace host
