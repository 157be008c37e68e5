/*
 * Runs the function that belongs to an event's action number and turns the event's texts into
 * numbers for it. RunEventAction looks the number up in a table and hands the run on, except where
 * a replay for a late player meets an action that does more than show something. The functions
 * then read their parameters through EventRun and the two list parsers. No state is kept between
 * calls, but the order of the table must match the numbers that events carry.
 */
#include "ai/level/event_actions.h"

#include "data/text_values.h"

#include <cmath>
#include <cstdio>

namespace {

// The place in kActions is the action number, so a new entry goes at the end and an unused number
// keeps its empty braces. Removing one would shift all that follow.
struct Action {
    void (*run)(const EventRun&) = nullptr;
    bool isShown = false;  ///< it only tells clients, so that one who joins later can be told, too
};

/// By their numbers. Without a function: the event has none, or only starts others.
constexpr Action kActions[] = {
    {ResetAIAnimations},        // 0
    {TellTargets},              // 1
    {ControlAI},                // 2
    {ShowEventText, true},      // 3
    {ShowEventText, true},      // 4
    {StartCameraShot},          // 5
    {ShowEffect, true},         // 6
    {PlayEventSound, true},     // 7
    {ChangeTimeScale, true},    // 8
    {ShowGrayScreen, true},     // 9
    {ChangeStageLights, true},  // 10
    {ShowOverlay, true},        // 11
    {},                         // 12
    {TellSwitches},             // 13
    {},                         // 14
    {},                         // 15
    {ChangeZones},              // 16
    {ShowImage, true},          // 17
    {DestroyTargets},           // 18
    {ChangeSoundPreset, true},  // 19
    {},                         // 20
    {Flash, true},              // 21
    {ShakeCamera, true},        // 22
    {SendAIToPoint},            // 23
    {AddAIPath},                // 24
    {ArmBombs},                 // 25
    {RenewBoxes},               // 26
    {OpenTransport},            // 27
    {FreeTackles},              // 28
    {FreeRoundKicks},           // 29
    {ShowSkyBox, true},         // 30
    {ChangeBackground, true},   // 31
    {},                         // 32
    {},                         // 33
    {},                         // 34
    {},                         // 35
    {FlyHelicopter, true},      // 36
    {BoostRacers},              // 37
    {PlayTrackMusic, true},     // 38
    {StartCutScene},            // 39
    {BreakBossObjects},         // 40
    {AddPatrolRoute},           // 41
};

}  // namespace

int EventRun::Number(std::size_t index) const { return ParseInt(Text(index)); }

float EventRun::Real(std::size_t index, float otherwise) const {
    // sscanf leaves the value alone when the text has no number, so the default survives. It also
    // accepts "inf" and "nan", which the check below turns into the default.
    float value = otherwise;
    std::sscanf(Text(index).c_str(), "%f", &value);
    return std::isfinite(value) ? value : otherwise;
}

LTVector EventRun::Vector(std::size_t index) const {
    LTVector vector;
    std::sscanf(Text(index).c_str(), "%f %f %f", &vector.x, &vector.y, &vector.z);
    // Each component is judged by itself: one that isn't finite becomes 0 and the others stay.
    for (float* const value : {&vector.x, &vector.y, &vector.z})
        if (!std::isfinite(*value)) *value = 0;
    return vector;
}

std::vector<std::int32_t> ParseShortList(std::string_view text) {
    constexpr std::size_t kLength = 127;
    return ParseIntList(text.substr(0, kLength));
}

// "5,,7" gives 5, 0, 7, and "5," gives 5, 0. An empty text gives a single 0, so callers can count
// on a first element.
std::vector<std::int32_t> ParseEveryPlace(std::string_view text) {
    std::vector<std::int32_t> numbers;
    for (std::size_t comma = 0; comma != text.npos; text.remove_prefix(comma + 1)) {
        comma = text.find(',');
        numbers.push_back(ParseInt(text.substr(0, comma)));
        if (comma == text.npos) break;
    }
    return numbers;
}

void RunEventAction(const EventRun& run) {
    // A negative number becomes a huge one here, so the one comparison below rejects both ends of
    // the range.
    const auto number = static_cast<std::size_t>(run.m_Event.m_nActionType);
    if (number >= std::size(kActions)) return;
    const Action& action = kActions[number];
    if (action.run && (action.isShown || !run.m_bReplay)) action.run(run);
}
