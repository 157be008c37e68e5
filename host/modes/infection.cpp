// Mutants who grow by the boxes that they find, until one wears armour and roars. A soldier may become the human boss,
// who cuts them down.
#include "host/modes/mutants.h"
#include "protocol/items.h"
#include "protocol/movement.h"
#include "protocol/nano.h"
#include "protocol/pickups.h"
#include "protocol/roles.h"
#include "protocol/throwing.h"
#include "protocol/weapon.h"

#include <algorithm>
#include <map>
#include <utility>

namespace host {

namespace {

// The roar lasts kRoarTime; the other two are the least time between uses of the blade and between
// cuts.
constexpr double kRoarTime = 3, kBladePause = 2, kCutPause = 0.5;  // seconds
// The fuse runs from the moment the throw is heard, the dash from the moment it is confirmed.
constexpr double kFuse = 2.5, kDashTime = 0.5;
constexpr float kDash = 2.5f;  // times as fast
constexpr float kCutDistance = 250;

// Messages set flags and end times by slot, and Act compares them with the player's clock. Roars,
// dashes and bursts thus begin in one call and end in a later one.
class Infection : public Mutants {
public:
    using Mutants::Mutants;

    void HearEverybody(std::uint32_t number, MessageReader message) override {
        // Mutants hears it first, so its own state is up to date before the cases below run.
        Mutants::HearEverybody(number, message);
        switch (number) {
            case MSG_SC_ROUNDSTART:
                // With the flags and levels gone, a new boss or a higher level is told again in
                // this round. Grenades still waiting to burst are dropped.
                m_Boss = {};
                m_Level = {};
                m_Burst = {};
                break;
            case MSG_SC_NANO_LEVEL: HearLevel(Read<GAMEPROTO_SC_NANO_LEVEL>(message)); break;
            case MSG_SC_THROWGRENADE: {
                const auto grenade = Read<GAMEPROTO_SC_THROWGRENADE>(message);
                const MadeUpPlayer* const thrower = m_Ground.InSlot(grenade.m_nPlayer);
                // Only throws by made-up players count, and only weapons that stiffen. The others
                // need no activation from here.
                if (!thrower || !m_Ground.Weapon(grenade.m_nWeaponId).stiffens) break;
                // One second of flight along the ground serves as the place of the burst. Thrown
                // at x 0 with a velocity of 300 along x, it bursts at x 300, at the height from
                // which it was thrown.
                const LTVector way{grenade.m_vVelocity.x, 0, grenade.m_vVelocity.z};
                // There is one entry for each thrower, so a second throw before the burst replaces
                // the first.
                m_Burst[thrower->Slot()] = {thrower->Time() + kFuse, grenade.m_vPosition + way, grenade.m_nWeaponId};
                break;
            }
            case MSG_SC_STIFF: {
                const auto news = Read<GAMEPROTO_SC_STIFF>(message);
                // A message that turns the stiffness off gives null here and is passed over, as is
                // an object that belongs to no known player.
                if (const MadeUpPlayer* const mutant = news.m_bOn ? m_Ground.WithObject(news.m_hMutant) : nullptr)
                    m_Ground.tell(mutant->Who().name + " is stiffened.");
                break;
            }
            case MSG_SC_ZEDA4_HUMANBOSS_INDEX: {
                const auto slot = Read<GAMEPROTO_SC_HUMANBOSS_INDEX>(message).m_nPlayer;
                // The range is tested before the slot is used as an index. The exchange makes
                // repeated messages about the same boss silent.
                if (slot >= kMaxPlayers || std::exchange(m_Boss[slot], true)) break;
                m_Ground.tell(m_Ground.NameOf(slot) + " becomes the human boss.");
                break;
            }
            case MSG_SC_CUTTING_TARGET: {
                // The boss is read in a statement of his own because he comes first in the
                // message. Two reads within one sum would have no fixed order.
                const std::string boss = m_Ground.NameOf(static_cast<int>(message.ReadBits(8)));
                m_Ground.tell(boss + " cuts " + m_Ground.NameOf(static_cast<int>(message.ReadBits(8))) + " down.");
                break;
            }
            case MSG_SC_DISTRIBUTIONBOX_RESPAWN: {
                const auto box = Read<GAMEPROTO_SC_DISTRIBUTIONBOX_RESPAWN>(message);
                // A box that comes back under the same number just gets its new place.
                m_Boxes[box.m_nBoxId] = box.m_vPosition;
                break;
            }
            case MSG_SC_DESTROY_DISTRIBUTIONBOX:
                m_Boxes.erase(Read<GAMEPROTO_SC_DESTROY_DISTRIBUTIONBOX>(message).m_nBoxId);
                break;
        }
    }

    void Hear(MadeUpPlayer& player, std::uint32_t number, MessageReader message) override {
        if (number == MSG_SC_NANOGHOST_INDEX && Read<GAMEPROTO_SC_NANOGHOST_INDEX>(message).m_nPlayer == player.Slot())
            player.Say(MSG_CS_WEAR_SACK_REQ, GAMEPROTO_CS_WEAR_SACK_REQ{.m_nBag = 0});
        if (number == MSG_SC_LESSHP_TARGET) {
            // The remainder keeps the index inside the array, whatever the eight bits hold.
            const std::size_t mutant = message.ReadBits(8) % kMaxPlayers;
            // An empty object means that this mutant is no longer shown as weak.
            m_IsWeak[mutant] = message.ReadObject() != HOBJECT{};
        }
        if (number == MSG_SC_MOVE_DASH && Read<GAMEPROTO_SC_MOVE_DASH>(message).m_hObject == player.Object()) {
            // The speed changes only when the dash is confirmed for his own object, not when
            // UseBlade asks for it. Act takes the boost away again.
            player.SetBoost(kDash);
            m_DashEnd[player.Slot()] = player.Time() + kDashTime;
        }
        if (number != MSG_SC_ROAR_READY) return;
        const auto roar = Read<GAMEPROTO_SC_ROAR_READY>(message);
        // Assigned, not just set, so a later message can also withdraw a roar that he hasn't
        // begun.
        m_CanRoar[player.Slot()] = roar.m_bEnabled && roar.m_bReady;
    }

    bool Act(MadeUpPlayer& player) override {
        // Between rounds nothing is sent and no time is checked; what is due waits for the next
        // call in a running round.
        if (!m_Ground.isRoundRunning) return false;
        TouchBox(player);
        Stiffen(player);
        // Zero means that no dash is running. One confirmed at 20 s ends in the first call from
        // 20.5 s on, and clearing the time makes sure that the end is reported once.
        if (double& end = m_DashEnd[player.Slot()]; end != 0 && player.Time() >= end) {
            end = 0;
            player.SetBoost(1);
            player.Say(MSG_CS_MOVE_DASH_END, GAMEPROTO_CS_MOVE_DASH_END{});
        }
        // Being a mutant goes first: a boss who has become one roars and no longer uses the blade.
        if (IsMutant(player)) {
            Roar(player);
        } else if (m_Boss[player.Slot()]) {
            UseBlade(player);
            Cut(player);
        }
        return false;
    }

    std::optional<Errand> ChooseErrand(MadeUpPlayer& player) override {
        // A quarter of the slots, 0, 4, 8 and so on, fetch boxes, so the rest go on fighting. The
        // boss doesn't go.
        if (m_Boxes.empty() || m_Boss[player.Slot()] || player.Slot() % 4 != 0) return {};
        return Errand{.place = m_Boxes.begin()->second, .isUrgent = false};
    }
    bool OnlyStrikes(const MadeUpPlayer& player) override { return IsMutant(player) || m_Boss[player.Slot()]; }

private:
    struct Burst {
        double time = 0;  ///< when the grenade bursts; 0 for none
        LTVector place;
        std::uint16_t weapon = kNoWeapon;
    };

    void HearLevel(const GAMEPROTO_SC_NANO_LEVEL& news) {
        const MadeUpPlayer* const player = news.m_bNano ? m_Ground.WithObject(news.m_hObject) : nullptr;
        // The level is stored even when it isn't told. From 1 to 2 is told; a repeated 2 and a
        // first level of 1 are not.
        if (player && std::exchange(m_Level[player->Slot()], news.m_nLevel) != news.m_nLevel && news.m_nLevel > 1)
            m_Ground.tell(player->Who().name + " is a mutant of level " + std::to_string(news.m_nLevel) + ".");
    }

    void Stiffen(MadeUpPlayer& player) {
        Burst& burst = m_Burst[player.Slot()];
        // The zero has to be tested by itself, since any clock is past it and an empty entry would
        // be sent.
        if (burst.time == 0 || player.Time() < burst.time) return;
        player.Say(
            MSG_CS_STIFFAREA_ACTIVATE,
            GAMEPROTO_CS_STIFFAREA_ACTIVATE{
                .m_bOn = true, .m_vPosition = burst.place, .m_nWeaponId = burst.weapon, .m_nPlayer = player.Slot()});
        // Back to no grenade, so that the area is activated once.
        burst = {};
    }

    void TouchBox(MadeUpPlayer& player) {
        const auto box = std::ranges::find_if(m_Boxes, [&](const auto& entry) { return IsNear(player, entry.second); });
        // The box stays in the map until its destruction is heard, so without this pause he would
        // ask on each call while he stands there.
        if (box == m_Boxes.end() || player.Time() < m_NextTouch[player.Slot()]) return;
        m_NextTouch[player.Slot()] = player.Time() + 1;
        player.Say(MSG_CS_TOUCH_DISTRIBUTIONBOX, GAMEPROTO_CS_TOUCH_DISTRIBUTIONBOX{.m_nBoxId = box->first});
    }

    void Roar(MadeUpPlayer& player) {
        double& end = m_RoarEnd[player.Slot()];
        if (m_CanRoar[player.Slot()]) {
            // Used up at once: another roar needs another message that he is ready.
            m_CanRoar[player.Slot()] = false;
            // A roar begun at 50 s is ended by the branch below from 53 s on.
            end = player.Time() + kRoarTime;
            m_Ground.tell(player.Who().name + " roars.");
            player.Say(MSG_CS_ROAR_START);
        } else if (end != 0 && player.Time() >= end) {
            end = 0;
            player.Say(MSG_CS_ROAR_END);
        }
    }

    /// He draws it and puts it away in turn, dashes, and holds it before him.
    void UseBlade(MadeUpPlayer& player) {
        double& next = m_NextBlade[player.Slot()];
        if (player.Time() < next) return;
        next = player.Time() + kBladePause;
        // The same message draws the blade and puts it away, so sending it each time does both in
        // turn.
        player.Say(MSG_CS_STANCE_CHANGE_ACTIVATE);
        player.Say(MSG_CS_MOVE_DASH, GAMEPROTO_CS_MOVE_DASH{});
        player.Say(m_Ground.Chance(50) ? MSG_CS_DEFENSE_START : MSG_CS_DEFENSE_END);
    }

    /// Whoever is near and shown to him as weak.
    void Cut(MadeUpPlayer& player) {
        double& next = m_NextCut[player.Slot()];
        if (player.Time() < next) return;
        for (const auto& other : m_Ground.players) {
            if (!other->IsAlive() || !m_IsWeak[other->Slot()] || !IsNear(player, other->Feet(), kCutDistance)) continue;
            // Set only when somebody is cut. As long as there is nobody, he looks again on each
            // call.
            next = player.Time() + kCutPause;
            MessageWriter cut = Pack(MSG_CS_USE_CUTTING);
            cut.WriteObject(other->Object());
            // Ends the loop with the first who fits, in the order of the players and not by
            // distance.
            return player.Say(cut);
        }
    }

    std::array<bool, kMaxPlayers> m_Boss{}, m_CanRoar{};
    std::array<bool, kMaxPlayers> m_IsWeak{};  ///< mutants, as the human boss is shown them
    // Two kinds of time that both start at 0: for those named End it means that nothing is
    // running, for those named Next that he may act at once.
    std::array<double, kMaxPlayers> m_RoarEnd{}, m_NextBlade{}, m_NextCut{}, m_NextTouch{}, m_DashEnd{};
    std::array<int, kMaxPlayers> m_Level{};    ///< of mutants
    std::array<Burst, kMaxPlayers> m_Burst{};  ///< of who has thrown it
    // By the number of the box. All players share it, and TouchBox and ChooseErrand go through it
    // in that order.
    std::map<int, LTVector> m_Boxes;
};

const ModeFor<Infection> kInfection({kGameTypeVazu6});

}  // namespace

}  // namespace host
