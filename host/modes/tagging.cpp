// Two of each team go for the GPS, and plant it for the bombers. Who is down lies there until somebody of his team has
// helped him up.
#include "host/headless_engine.h"
#include "host/mode_play.h"
#include "protocol/arcade.h"
#include "protocol/items.h"
#include "protocol/match_course.h"
#include "protocol/pickups.h"
#include "protocol/weapon.h"
#include "protocol/world.h"

#include <array>
#include <cmath>
#include <cstdint>
#include <vector>

namespace host {

namespace {

constexpr std::uint32_t kTagTime = 2200;  // ms, as the scripts have it
constexpr float kReach = 150;             // cm
constexpr float kPlantTime = 3;

// Two things go on at once. The GPS is followed from its drop through Grasp to Plant, and m_Down
// holds who lies there and who helps him. HearEverybody and Hear record what the server says,
// ChooseErrand sends a player to the place, and Act does the work when he is near.
class Tagging : public ModePlay {
public:
    using ModePlay::ModePlay;

    void HearEverybody(std::uint32_t number, MessageReader message) override {
        switch (number) {
            // Grasp needs these numbers for its request.
            case MSG_SC_OTP_INFO: m_Keys = Read<GAMEPROTO_SC_OTP_INFO>(message).m_nValues; break;
            case MSG_SC_DROPWEAPON: {
                const auto weapon = Read<GAMEPROTO_SC_DROPWEAPON>(message);
                // Other weapons fall as well, but only the one for the bomb slot is the GPS.
                if (m_Ground.Weapon(weapon.m_nWeaponId).slot != kTargetSlotBomb) break;
                m_nGps = weapon.m_nWeaponHandle;
                m_Gps = weapon.m_vPosition;
                break;
            }
            case MSG_SC_PICKUPWEAPON: {
                const auto weapon = Read<GAMEPROTO_SC_PICKUPWEAPON>(message);
                // Pickups of other weapons must not clear the place of the GPS.
                if (weapon.m_nWeaponHandle != m_nGps || !m_Gps) break;
                m_Gps.reset();
                if (weapon.m_nPlayer != kNoPlayer)  // else it is cleared away
                    m_Ground.tell(m_Ground.NameOf(weapon.m_nPlayer) + " takes the GPS.");
                break;
            }
            case MSG_SC_GROGGY: {
                const auto fall = Read<GroggyNotice>(message);
                // The whole record is replaced, so a rescuer or a time from an earlier fall
                // doesn't linger.
                m_Down[fall.m_nPlayer % kMaxPlayers] = {.isDown = true};
                m_Ground.tell(m_Ground.NameOf(fall.m_nAttacker) + " brings " + m_Ground.NameOf(fall.m_nPlayer) +
                              " down.");
                break;
            }
            case MSG_SC_TAGGING: {
                const auto tag = Read<GAMEPROTO_SC_TAGGING>(message);
                // State 4 gets him up. States 1 and 3 matter to the rescuer alone, and Hear deals
                // with them.
                if (tag.m_nState != 4) break;
                m_Down[tag.m_nPlayer % kMaxPlayers] = {};
                m_Ground.tell(m_Ground.NameOf(tag.m_nRescuer) + " helps " + m_Ground.NameOf(tag.m_nPlayer) + " up.");
                break;
            }
            case MSG_SC_BOMBSCENE_START: m_Ground.tell("The bombers come."); break;
        }
    }

    void Hear(MadeUpPlayer& player, std::uint32_t number, MessageReader message) override {
        if (number == MSG_SC_RESPAWN || number == MSG_SC_YOUDEAD) {
            // A new life or a death ends both the fall and the planting, so he may plant again at
            // once.
            m_Down[player.Slot()] = {};
            m_fPlanted[player.Slot()] = 0;
        }
        if (number == MSG_SC_BOMBSITES) {
            // The list is made anew, and the order of the message is kept because GetSite goes by
            // it.
            m_Sites.clear();
            for (const auto& site : Read<GAMEPROTO_SC_BOMBSITES>(message).m_Sites)
                if (site.m_vDims != LTVector{}) m_Sites.push_back(site.m_vPosition);  // the rest isn't in use
        }
        if (number != MSG_SC_TAGGING) return;
        const auto tag = Read<GAMEPROTO_SC_TAGGING>(message);
        Fallen& fallen = m_Down[tag.m_nPlayer % kMaxPlayers];
        // The message may reach other players too, but the clock of the rescue is set by the
        // rescuer's copy.
        if (tag.m_nRescuer != player.Slot()) return;
        // A rescue that began at 10000 is due at 12200.
        if (tag.m_nState == 1) fallen.done = tag.m_nTime + kTagTime;
        // It was broken off. With zero, Help may ask for a new start.
        if (tag.m_nState == 3) fallen.done = 0;
    }

    bool Act(MadeUpPlayer& player) override {
        // Who is down can do nothing, not even help others.
        if (m_Down[player.Slot()].isDown) return true;
        // IsCarrier has to come first, as it makes sure that there is a site for GetSite. Planting
        // goes before helping.
        if (IsCarrier(player) && IsNear(player, GetSite(player))) {
            Plant(player);
            return true;
        }
        // He stays with his mate even while Help has nothing to say and just waits for the time to
        // pass.
        if (MadeUpPlayer* const mate = FindFallen(player, kReach)) {
            Help(player, *mate);
            return true;
        }
        // The pause of a second keeps him from asking at every turn while the server's answer is
        // on its way.
        if (m_Gps && IsNear(player, *m_Gps) && player.Time() >= m_fNextGrasp[player.Slot()]) Grasp(player);
        return false;
    }

    std::optional<Errand> ChooseErrand(MadeUpPlayer& player) override {
        // He notices a fallen mate from 1500 cm but has to come within 150 to help. A mate goes
        // before the GPS.
        if (const MadeUpPlayer* const mate = FindFallen(player, 1500)) return Errand{mate->Feet()};
        if (IsCarrier(player)) return Errand{GetSite(player)};
        // Slots 0, 4, 8 and so on go for it.
        if (m_Gps && player.Slot() % 4 == 0) return Errand{*m_Gps, false};  // the others look around
        return {};
    }

    int GetEagerness(const MadeUpPlayer& /*player*/) override { return 10; }

    /// Nobody wastes a shot on somebody who is down.
    bool AreEnemies(const MadeUpPlayer& player, const MadeUpPlayer& other) override {
        return ModePlay::AreEnemies(player, other) && !m_Down[other.Slot()].isDown;
    }

private:
    struct Fallen {
        bool isDown = false;
        std::uint32_t done = 0;  ///< clock, when his rescuer will have helped him up; 0: nobody does
        std::uint8_t rescuer = kNoPlayer;
        double next = 0;  ///< when somebody else may try
    };

    bool IsCarrier(const MadeUpPlayer& player) const {
        return m_Ground.isRoundRunning && !m_Sites.empty() && player.HasWeapon(kTargetSlotBomb);
    }

    /// That of the other side: the first one is team 0's.
    const LTVector& GetSite(const MadeUpPlayer& player) const {
        // The list must not be empty. Of two sites team 0 gets the second and the other team the
        // first, and a single site serves both.
        return player.Who().team == 0 ? m_Sites.back() : m_Sites.front();
    }

    void Plant(MadeUpPlayer& player) {
        double& planted = m_fPlanted[player.Slot()];
        // Act calls this at every turn near the site. Planting begun at 40 blocks another start
        // until 43.5, half a second more than it takes.
        if (player.Time() < planted) return;
        planted = player.Time() + kPlantTime + 0.5;
        m_Ground.tell(player.Who().name + " begins to plant the GPS.");
        // The GPS has to be in his hand before he asks to set it up.
        player.TakeWeapon(kTargetSlotBomb);
        player.Say(MSG_CS_START_SETUP_C4,
                   GAMEPROTO_CS_START_SETUP_C4{.m_fTime = kPlantTime, .m_nPlayer = player.Slot()});
        player.Animate("M-shoot-GPS-upper", MadeUpPlayer::kUpperBody);
    }

    MadeUpPlayer* FindFallen(const MadeUpPlayer& player, float distance) {
        for (const auto& other : m_Ground.players) {
            if (other.get() == &player || !other->IsAlive() || other->Who().team != player.Who().team) continue;
            const Fallen& fallen = m_Down[other->Slot()];
            // Help enters the rescuer, so a second mate doesn't come to one who is being helped,
            // while the same rescuer still finds him.
            const bool isFree = fallen.rescuer == kNoPlayer || fallen.rescuer == player.Slot();
            // The first match in the order of the players is taken, not the nearest.
            if (fallen.isDown && isFree && IsNear(player, other->Feet(), distance)) return other.get();
        }
        return nullptr;
    }

    // The rescue takes two requests. The first has the value 1, and the server's state 1 then sets
    // done, say to 12200. Until then he waits. From 12200 on he sends that time as the value, and
    // state 4 gets the mate up.
    void Help(MadeUpPlayer& player, const MadeUpPlayer& mate) {
        Fallen& fallen = m_Down[mate.Slot()];
        const bool isDone = fallen.done != 0 && m_Ground.engine.clock.Milliseconds() >= fallen.done;
        // He keeps quiet while the time runs, and for a second after his last request when no
        // rescue has begun.
        if (!isDone && (fallen.done != 0 || player.Time() < fallen.next)) return;
        fallen.rescuer = player.Slot();
        fallen.next = player.Time() + 1;
        const TaggingRequest request{
            .m_hPlayer = mate.Object(), .m_hRescuer = player.Object(), .m_nValue = isDone ? fallen.done : 1};
        player.Say(MSG_CS_TAGGING, request);
        // The finishing request goes out once. If no answer comes, he begins again after the
        // second that next holds.
        if (isDone) fallen.done = 0;
    }

    /// It has fallen from the air, and only clients know where it lies.
    void Grasp(MadeUpPlayer& player) {
        m_fNextGrasp[player.Slot()] = player.Time() + 1;
        // Only x and z of the drop hold for where it landed. The height is that of his own feet,
        // since he stands near it.
        const LTVector place{m_Gps->x, player.Feet().y, m_Gps->z};
        // The place of rest has to be told before he asks to pick it up.
        player.Say(MSG_CS_DROPPED_WEAPONPOS_NOTIFY, GpsRestReport{.m_vPosition = place});
        // The numbers are kept signed, but Hide works on their bits.
        const auto key = [this](int i) { return static_cast<std::uint32_t>(m_Keys[i]); };
        player.Say(MSG_CS_PICKUPWEAPONREQ, GAMEPROTO_CS_SAFE_PICKUPWEAPONREQ{.m_nWeaponHandle = m_nGps,
                                                                             .m_vPlayer = Hide(player.Middle(), key(0)),
                                                                             .m_vWeapon = Hide(place, key(1)),
                                                                             .m_nPlayerKey = key(0),
                                                                             .m_nWeaponKey = key(1)});
    }

    // Each coordinate is rounded to a whole number and mixed with the key by exclusive or: 100.4
    // with the key 5 gives 100 ^ 5 = 97. The same key turns 97 back into 100, which is why the
    // request carries both keys. The casts let negative coordinates take part with their bits
    // unchanged.
    static LTVector Hide(const LTVector& place, std::uint32_t key) {
        const auto hide = [key](float value) {
            return static_cast<float>(static_cast<std::int32_t>(static_cast<std::uint32_t>(std::lround(value)) ^ key));
        };
        return {hide(place.x), hide(place.y), hide(place.z)};
    }

    std::array<std::int32_t, 3> m_Keys{};
    // The handle outlives the pickup, but it counts only while m_Gps holds a place.
    std::uint16_t m_nGps = kNoWeapon;
    std::optional<LTVector> m_Gps;  ///< where it lies
    std::array<Fallen, kMaxPlayers> m_Down;
    std::array<double, kMaxPlayers> m_fNextGrasp{};
    std::vector<LTVector> m_Sites;
    std::array<double, kMaxPlayers> m_fPlanted{};  ///< when he will have finished it
};

const ModeFor<Tagging> kTagging({kGameTypeTagging});

}  // namespace

}  // namespace host
