// A race: past all flags and tricks to the finish, with monsters in the way.
#include "host/headless_engine.h"
#include "host/modes/monsters.h"
#include "protocol/ai.h"
#include "protocol/arcade.h"
#include "protocol/world.h"
#include "shell/map_kinds.h"

namespace host {

namespace {

// ChooseErrand compares this with the time since the racer's own start, so a start at 20 keeps him
// from the finish until just past 175.
constexpr double kRaceTime = 155;   // seconds before anybody may arrive
constexpr double kBoostTime = 5.9;  // what a full gauge is good for
constexpr double kTrickTime = 0.4, kStormTime = 2;
constexpr float kBoost = 1.4f;
constexpr int kFullGauge = 600;

/// What a racer does on his way, in this order.
struct Station {
    // Place and FindObject both look the object up by this text, so it has to match the level's
    // spelling.
    std::string_view name;  ///< of the level's object
    enum { Gate, Rail, Jump, Flag, Storm } kind;
};
// Racer::next is an index into this table, so the order here is the order of the course. Gates are
// mere waypoints that keep him on the track between the tricks.
constexpr Station kStations[] = {{"Flag1", Station::Flag}, {"Gate1", Station::Gate},  {"Rail", Station::Rail},
                                 {"Flag2", Station::Flag}, {"Gate2", Station::Gate},  {"Flag3", Station::Flag},
                                 {"Jump", Station::Jump},  {"Storm", Station::Storm}, {"Gate3", Station::Gate},
                                 {"Flag4", Station::Flag}, {"Sprint", Station::Gate}};

// Each racer's progress lies in m_Racers under his slot. Hear fills the gauge, Act notes the
// start, spends the gauge and ticks off stations, and ChooseErrand turns the next station into a
// place to run to. What isn't about the race is left to Monsters.
class Racing : public Monsters {
public:
    using Monsters::Monsters;

    // The finish goes on to Monsters as well, so the base class hears every message.
    void HearEverybody(std::uint32_t number, MessageReader message) override {
        if (number == MSG_SC_FINISH_RACING)
            m_Ground.tell(m_Ground.NameOf(Read<GAMEPROTO_SC_FINISH_RACING>(message).m_hPlayer) + " wins the race.");
        Monsters::HearEverybody(number, message);
    }

    void Hear(MadeUpPlayer& player, std::uint32_t number, MessageReader message) override {
        Racer& racer = m_Racers[player.Slot()];
        switch (number) {
            case MSG_SC_RACINGMODE_TRICKGAUGE_ADD:
                // Nothing caps the sum here. Boost sets it to 0 when it starts, so with 580 + 50 =
                // 630 the 30 above a full gauge are lost.
                racer.gauge += Read<GAMEPROTO_SC_RACINGMODE_TRICKGAUGE_ADD>(message).m_nAmount;
                break;
            case MSG_SC_RACINGMODE_TRICKGAUGE_INFINITE: racer.gauge = kFullGauge; break;
            case MSG_SC_RACINGMODE_LOADING_DELAY:
                m_Ground.tell(player.Who().name + " comes too late for the race.");
                // The answer has to go out before he leaves.
                player.Say(MSG_CS_RACINGMODE_LOADING_DELAY_ACK);
                player.Leave();
                break;
            default: Monsters::Hear(player, number, message);
        }
    }

    bool Act(MadeUpPlayer& player) override {
        Racer& racer = m_Racers[player.Slot()];
        // Zero means not started, so the time is taken once, at his first turn in a running round.
        if (racer.start == 0 && m_Ground.isRoundRunning) racer.start = player.Time();
        Boost(player, racer);
        // The bounds check comes first because next equals the table's size after the last
        // station. The station is counted whether or not Do finds its object, and one turn handles
        // one station at most.
        if (racer.next < std::size(kStations) && IsNear(player, Place(kStations[racer.next].name), 60))
            Do(player, kStations[racer.next++]);
        return Monsters::Act(player);
    }

    std::optional<Errand> ChooseErrand(MadeUpPlayer& player) override {
        const Racer& racer = m_Racers[player.Slot()];
        if (racer.next < std::size(kStations)) return Errand{Place(kStations[racer.next].name), m_Ground.Chance(50)};
        if (player.Time() - racer.start > kRaceTime) return Errand{Place("Finish")};
        return Errand{Place("Flag4")};  // where a fight doesn't drive him over the line
    }

private:
    struct Racer {
        double start = 0, boost = 0;  ///< 0: not yet
        std::size_t next = 0;         ///< station
        int gauge = 0;
    };

    // A name that the level lacks gives a default vector, so callers always get a place and
    // needn't check.
    LTVector Place(std::string_view name) const { return FindPlace(name).value_or(LTVector{}); }

    static void Boost(MadeUpPlayer& player, Racer& racer) {
        // A boost that began at 30 ends at the first turn after 35.9. What he gathers meanwhile
        // stays in the gauge for the next boost, which can't begin in the same call that ends this
        // one.
        if (racer.boost == 0 && racer.gauge >= kFullGauge) {
            racer.gauge = 0;
            racer.boost = player.Time();
            player.SetBoost(kBoost);
            player.Say(MSG_CS_RACINGMODE_TRICKGAUGE_BOOSTING_START,
                       GAMEPROTO_CS_RACINGMODE_TRICKGAUGE_BOOSTING_START{});
        } else if (racer.boost != 0 && player.Time() > racer.boost + kBoostTime) {
            racer.boost = 0;
            player.SetBoost(1);
            player.Say(MSG_CS_RACINGMODE_TRICKGAUGE_BOOSTING_END);
        }
    }

    void Do(MadeUpPlayer& player, const Station& station) {
        const GameObject* const found = FindObject(station.name);
        // Without the object there is no handle to report, so the trick is left out.
        if (!found) return;
        const HOBJECT object = found->handle;
        switch (station.kind) {
            case Station::Gate: break;
            case Station::Rail:
                // The trick is reported first, and then he is moved along the two points of the
                // rail.
                player.Say(
                    MSG_CS_RACINGMODE_BALANCETRICK_PASS,
                    GAMEPROTO_CS_RACINGMODE_BALANCETRICK_PASS{.m_hTrick = object, .m_nIndex = 1, .m_bHigh = true});
                return player.Ride({Place("Path1"), Place("Path2")}, kTrickTime);
            case Station::Jump:
                player.Say(MSG_CS_RACINGMODE_SCHANZE_PASS,
                           GAMEPROTO_CS_RACINGMODE_SCHANZE_PASS{.m_hTrick = object, .m_nIndex = 2, .m_bHigh = true});
                return player.Ride({Place("Path3"), Place("Path4")}, kTrickTime);
            case Station::Flag:
                return player.Say(MSG_CS_AI_FLAGOBJ_PASS,
                                  GAMEPROTO_CS_AI_FLAGOBJ_PASS{
                                      .m_hObject = object, .m_nPlayer = player.Slot(), .m_vPosition = player.Middle()});
            case Station::Storm:
                player.Say(MSG_CS_TWISTER_COURSE_START_REQ,
                           GAMEPROTO_CS_TWISTER_COURSE_START_REQ{.m_nCourse = 1,
                                                                 .m_nValue = player.Slot(),
                                                                 .m_hObject = player.Object(),
                                                                 .m_vPosition = player.Middle()});
                // The ride starts 90 above the base in y and ends at StormEnd itself.
                return player.Ride({Place("StormBase") + LTVector{0, 90, 0}, Place("StormEnd")}, kStormTime);
        }
    }

    std::array<Racer, kMaxPlayers> m_Racers;
};

// The race is chosen by the kind of map, so the list of game types stays empty.
const ModeFor<Racing> kRacing({}, {kMapKindRacing});

}  // namespace

}  // namespace host
