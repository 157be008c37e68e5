// The table of a map's events becomes the lists that AIEventObject keeps.

#include "ai/level/ai_events.h"
#include "ai/level/event_actions.h"
#include "ai/level/event_switch.h"
#include "data/host_tables.h"
#include "data/map_bute.h"
#include "data/table_searches.h"
#include "data/text_values.h"
#include "engine/host_table.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/room_info.h"
#include "shell/utils.h"

#include <algorithm>

namespace {

// A row with this stage applies to every stage of its map.
constexpr int kEveryStage = 100;

/// Of a column whose name ends with a number.
HostColumn Numbered(std::string& name, std::string_view prefix, std::size_t number) {
    // The text lives in the caller's string, so `name` must outlive the use of the column, and the
    // next call overwrites it. Prefix "next_" and number 1 give "next_1".
    name.assign(prefix).append(std::to_string(number));
    return name.c_str();
}

std::array<std::int32_t, 10> ReadFollowers(HostRow row, std::string_view prefix) {
    std::array<std::int32_t, 10> ids{};
    std::string name;
    // The columns count from 1, the array from 0. Negative ids become 0, which the rest of the
    // code takes as no follower.
    for (std::size_t i = 0; i < ids.size(); ++i) ids[i] = std::max(row.Int(Numbered(name, prefix, i + 1)), 0);
    return ids;
}

/// The table has values for three difficulties; harder ones have the last.
std::size_t GetDifficultyGroup() {
    constexpr int kLast = 2;
    // The lower of both groupings counts, then it is held within 0 to 2. Groups 1 and 3 give 1,
    // while 3 and 4 give 3 and so 2. The result is a column number as it stands, so these columns
    // count from 0, unlike the texts.
    const int group = std::min(GetDifficultyInGroupOf3(), GetDifficultyInGroupOf5());
    return static_cast<std::size_t>(std::clamp(group, 0, kLast));
}

}  // namespace

// Adds an empty list when the round has none yet. The second argument, the boss key, makes no
// difference here. FindRoundList is the lookup that adds nothing.
AIEventObject::EventList& AIEventObject::GetOrCreateRoundList(int roundKey, int) { return m_RoundLists[roundKey]; }

AIEventObject::EventList* AIEventObject::FindRoundList(int roundKey) {
    const auto found = m_RoundLists.find(roundKey);
    return found != m_RoundLists.end() ? &found->second : nullptr;
}

void AIEventObject::BuildEvents() {
    const HostTable* const table = g_pServer->GetHostTable(kAIEventTable);
    const MapBute* const map = GetMapBute(GetCurrentMapIndex());
    // Filled lists are left alone, so a second call can't add each event twice. To read the table
    // afresh, a new object is needed.
    if (!table || !map || !m_RoundLists.empty() || !m_LinkedEvents.empty()) return;
    const int stage = StageRowKey(map->MapRuleSubType, GetRoomInfo()->nDifficulty);
    for (int i = 0; i < table->GetRowCount(); ++i) {
        const HostRow row = table->GetRowAt(i);
        if (row.Int("map") != GetCurrentMapIndex() || !IsOneOf(row.Int("stage"), kEveryStage, stage)) continue;
        AIEventInfo event = ReadEvent(row);
        // Linked events share one list for all rounds, because others find them by id. The replay
        // checks their round with IsEventForCurrentRound when it reaches them.
        EventList& list = event.m_nTriggerType == kTriggerLink
                              ? m_LinkedEvents
                              : GetOrCreateRoundList(row.Int("round"), event.m_nBossKey);
        // The replay tells events apart by their address, so the lists should stay unchanged once
        // they are built.
        list.push_back(std::move(event));
    }
}

// The order matters: ReadTrigger may replace the condition set just before it, and ReadTargets
// takes its names from the first text, which must have been read by then.
AIEventInfo AIEventObject::ReadEvent(HostRow row) {
    AIEventInfo event{.m_nEventID = row.Int("event"),
                      .m_fDelay = row.Real("delay"),
                      .m_nParam = row.Int("param"),
                      .m_nActionType = row.Int("action"),
                      .m_aNextEventID = ReadFollowers(row, "next_"),
                      .m_aLinkEventID = ReadFollowers(row, "linked_"),
                      .m_nBossKey = row.Int("boss_key"),
                      .m_nTriggerType = row.Int("trigger")};
    std::string name;
    event.m_nLevelValue = row.Int(Numbered(name, "level_value_", GetDifficultyGroup()));
    for (std::size_t i = 0; i < event.m_strParam.size(); ++i)
        event.m_strParam[i] = row.Text(Numbered(name, "text_", i + 1));
    event.m_vecConditions.front().m_nValue = row.Int("condition");
    ReadTrigger(event, row.Text("trigger_text"));
    ReadTargets(event);
    return event;
}

void AIEventObject::ReadTrigger(AIEventInfo& event, const std::string& text) {
    // Relies on the one condition that a new AIEventInfo starts with.
    std::int32_t& condition = event.m_vecConditions.front().m_nValue;
    switch (event.m_nTriggerType) {
        case kTriggerLevelStart:
        case kTriggerAIDeath: condition = 0; break;
        case kTriggerDoor:
        case kTriggerDestroyed:
        case kTriggerTimeWithObjects:
        case kTriggerObjectState: AddObjects(event.m_vecSources, event, text); break;
        case kTriggerSwitches: AddObjects(event.m_vecSources, event, text, true); break;
        case kTriggerLink:
        case kTriggerGroupsCreated:
            // Here the conditions come from the text instead of the column: values 3 and 5 give
            // two conditions, both unmet. Once the list is cleared, `condition` refers to nothing
            // and must not be used in this case.
            event.m_vecConditions.clear();
            for (const std::int32_t value : ParseIntList(text)) event.m_vecConditions.push_back({value});
            break;
        case kTriggerBurrow:
            // A column value of 0 is stored as -1 for this trigger alone. The shared step below
            // then reads the burrow's name.
            if (condition == 0) condition = -1;
            [[fallthrough]];
        case kTriggerBurrowByAll:
        // The whole text is one name here, neither split nor trimmed.
        case kTriggerCheckpoint: AddObject(event.m_vecSources, event, text, false); break;
        default: break;
    }
}

void AIEventObject::ReadTargets(AIEventInfo& event) {
    const std::string& text = event.m_strParam.front();
    switch (event.m_nActionType) {
        case kActionControlAI:
            // For kCallAI a text may be a number instead of names. "12" adds no target unless the
            // level has an object called "12", and a text that isn't a number is always looked up
            // as names.
            if (event.m_nParam == kPlaceAI ||
                (event.m_nParam == kCallAI && !(IsNumber(text) && !FindFirstObject(text))))
                AddObjects(event.m_vecTargets, event, text);
            break;
        case kActionTellTargets:
        case kActionZones:
        case kActionDestroy: AddObjects(event.m_vecTargets, event, text); break;
        case kActionSwitches: AddObjects(event.m_vecTargets, event, text, true); break;
        case kActionBoxes: event.m_vecValues = ParseIntList(text); break;
        default: break;
    }
}

void AIEventObject::AddObjects(std::vector<HOBJECT>& objects, const AIEventInfo& event, std::string_view names,
                               bool makesSwitches) {
    for (const std::string_view name : SplitList(names)) AddObject(objects, event, Trim(name), makesSwitches);
}

void AIEventObject::AddObject(std::vector<HOBJECT>& objects, const AIEventInfo& event, std::string_view name,
                              bool makesSwitch) {
    // An object that exists wins over a new switch. Only switches made here enter m_Switches, so
    // RemoveSwitches never takes away one that belongs to the level. A name that isn't found is
    // logged and left out, so the list can be shorter than the text.
    if (const HOBJECT object = FindFirstObject(name))
        objects.push_back(object);
    else if (makesSwitch)
        objects.push_back(m_Switches.emplace_back(CreateEventSwitch(name)));
    else if (!name.empty())
        PrintLog(PrintLevel::Error, "Host table %d, event %d: the level has no object \"%s\"", int{kAIEventTable},
                 event.m_nEventID, name);
}

void AIEventObject::RemoveSwitches() {
    // The list is emptied before the removal begins, so a second call finds nothing to remove.
    for (const HOBJECT object : std::exchange(m_Switches, {})) g_pServer->RemoveObject(object);
}
