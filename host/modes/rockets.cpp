// Everybody shoots his rocket at the first enemy whom he sees, and then fights with his knife.
#include "host/headless_engine.h"
#include "host/mode_play.h"
#include "host/vectors.h"
#include "protocol/arcade.h"
#include "shell/map_kinds.h"

#include <algorithm>
#include <array>
#include <map>

namespace host {

namespace {

constexpr float kSpeed = 3000;          // cm/s
// Caps the reckoned flight, which takes effect beyond 60 * 3000 = 180000 cm.
constexpr float kLongestFlight = 60;    // seconds
constexpr std::uint32_t kPause = 1200;  // ms between two shots

// A shot goes through four steps. Act stores the aim and asks to shoot, the server's answer makes
// a Flight under its number, ReportArrivals announces the hit when the time is up, and the
// server's second answer removes the Flight and does the damage.
class Rockets : public ModePlay {
public:
    using ModePlay::ModePlay;

    void HearEverybody(std::uint32_t number, MessageReader message) override {
        if (number == MSG_SC_SPECIALRPGKNIFE_WARHEAD_SHOOT_ACK) {
            const auto shot = Read<GAMEPROTO_SC_SPEICIAL_KNIFE_WARHEAD_SHOOT_ACK>(message);
            // The aim is the one that Act stored before it asked. The remainder keeps a slot
            // number from the message inside the array.
            const LTVector aim = m_Aims[shot.m_Shot.m_nPlayer % kMaxPlayers];
            // An aim 1500 cm away gives 0.5 s, so the arrival is 500 ms from now.
            const float seconds = std::min(vectors::Length(aim - shot.m_Shot.m_vStart) / kSpeed, kLongestFlight);
            m_Flying[shot.m_nTime] = {shot.m_Shot.m_nPlayer, aim, Now() + static_cast<std::uint32_t>(seconds * 1000)};
        } else if (number == MSG_SC_SPECIALRPGKNIFE_WARHEAD_BOOM_ACK) {
            const auto boom = Read<RocketBoomNotice>(message);
            // Taking the entry out ends the repeated reports, and a second notice with the same
            // number finds nothing and does no damage.
            const auto rocket = m_Flying.extract(boom.m_nTime);
            if (!rocket || !boom.m_bHit) return;
            for (const auto& player : m_Ground.players) {
                const MadeUpPlayer* const shooter = m_Ground.InSlot(boom.m_nPlayer);
                // The shooter suffers from his own rocket like his enemies do, but his mates are
                // spared.
                if (shooter && (player.get() == shooter || AreEnemies(*shooter, *player)))
                    player->SufferExplosion(rocket.mapped().aim, m_nLauncher, boom.m_nPlayer);
            }
        }
    }

    bool Act(MadeUpPlayer& player) override {
        // This comes before the checks below, so rockets in the air are seen to even by a player
        // without a launcher or a target.
        ReportArrivals();
        const std::uint16_t weapon = player.WeaponIn(kTargetSlotPrimary);
        if (weapon == kNoWeapon || !player.Target()) return false;
        m_nLauncher = weapon;
        std::uint32_t& next = m_nNextShot[player.Slot()];
        // The signed difference survives the wrap of the 32-bit clock. A shot at 4294967290 sets
        // next to 1194, and the difference is -1200, so he still waits.
        if (static_cast<std::int32_t>(Now() - next) < 0) return true;
        next = Now() + kPause;
        // Only x and z are blurred, by up to 500 cm either way, so the height of the aim stays
        // true.
        m_Aims[player.Slot()] = player.TargetPlace() + LTVector{Error(), 0, Error()};
        // With an empty launcher the server gives him his knife.
        player.Say(
            MSG_CS_SPECIALRPGKNIFE_WARHEAD_SHOOT,
            GAMEPROTO_CS_SPEICIAL_KNIFE_WARHEAD_SHOOT{
                .m_Shot = {.m_nPlayer = player.Slot(), .m_vStart = player.Eyes(), .m_vVector = m_Aims[player.Slot()]}});
        return true;
    }

    int GetEagerness(const MadeUpPlayer& /*player*/) override { return 100; }

private:
    struct Flight {
        std::uint8_t shooter = kNoPlayer;
        LTVector aim;
        std::uint32_t arrival = 0;
    };

    std::uint32_t Now() const { return m_Ground.engine.clock.Milliseconds(); }

    // The remainder is 0 to 1000. It becomes a float before 500 is taken off, so the result can go
    // below zero.
    float Error() { return static_cast<float>(m_Ground.random() % 1001) - 500; }

    void ReportArrivals() {
        for (auto& [time, flight] : m_Flying) {
            if (static_cast<std::int32_t>(Now() - flight.arrival) < 0) continue;
            const auto shooter = std::ranges::find_if(m_Ground.players, [&](const auto& player) {
                return player->IsInside() && player->Slot() == flight.shooter;
            });
            // Without the shooter nobody can report it, so the flight stays and is tried again at
            // the next turn.
            if (shooter == m_Ground.players.end()) continue;
            (*shooter)->Say(MSG_CS_SPECIALRPGKNIFE_WARHEAD_BOOM,
                            RocketBoomReport{.m_nTime = time, .m_nPlayer = flight.shooter, .m_vPosition = flight.aim});
            // The entry isn't erased here. A report at 5010 is repeated from 6210 on, until the
            // server's answer removes the flight.
            flight.arrival = Now() + kPause;  // the server has to say so, too
        }
    }

    std::map<std::uint32_t, Flight> m_Flying;  ///< by the number that the server gives each
    std::array<LTVector, kMaxPlayers> m_Aims;
    std::array<std::uint32_t, kMaxPlayers> m_nNextShot{};
    std::uint16_t m_nLauncher = kNoWeapon;
};

const ModeFor<Rockets> kRockets({}, {kMapKindRocketAndKnife});

}  // namespace

}  // namespace host
