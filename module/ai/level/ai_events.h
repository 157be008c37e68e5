// The events of a map: rows of its own table. One happens at a time, with a death, a broken object or a used burrow,
// does one thing in the level or on the players' screens, and others follow it.
#pragma once

#include "ai/level/event_info.h"
#include "world/level_object.h"

#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

/// What sets an event off.
enum EventTrigger : std::int32_t {
    kTriggerLevelStart = 0,
    kTriggerTime = 1,    ///< seconds of the level; so do 16 to 19 and 23
    kTriggerDeaths = 2,  ///< of monsters, since the level began
    kTriggerDoor = 3,
    kTriggerAIDeath = 4,
    kTriggerLink = 5,  ///< only another event
    kTriggerDestroyed = 6,
    kTriggerTimeWithObjects = 7,  ///< which make no difference
    kTriggerSkillStart = 8,
    kTriggerSkillEnd = 9,
    kTriggerGroupsCreated = 10,  ///< all of the control rows that it lists are used up
    kTriggerSwitches = 11,
    kTriggerAIKindDeath = 13,
    kTriggerObjectState = 15,
    kTriggerBurrow = 20,
    kTriggerBurrowByAll = 21,
    kTriggerCheckpoint = 22,
};

/// How the table is read: event_rows.cpp; what a joining player is shown: event_replay.cpp.
class AIEventObject : public LevelObject {
public:
    /// Nothing enters or leaves one once the table has been read.
    using EventList = std::vector<AIEventInfo>;

    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override;
    virtual EventList& GetOrCreateRoundList(int roundKey, int bossKey);
    virtual EventList* FindRoundList(int roundKey);  ///< null for none

    void BuildEvents();  ///< at the first round start
    void SendEventStateToClient(HCLIENT client);
    void EndShownEvents();                 ///< on all screens
    AIEventInfo* FindLinkedEvent(int id);  ///< null for none
    void TriggerEventByID(int id, HCLIENT client = {});
    void RemoveSwitches();  ///< those that it has made

private:
    struct Replay;

    void OnInitialUpdate() override;
    void OnUpdate() override;

    /// A trigger's value is one of the event's conditions.
    void RaiseTrigger(int roundKey, EventTrigger kind, HOBJECT source = {}, std::optional<std::int32_t> value = {});
    bool IsSetOff(AIEventInfo& event, HOBJECT source, std::optional<std::int32_t> value) const;
    void OnDoorMoves(HOBJECT door, std::int32_t message);
    void OnBurrowSiteUsed(int siteIndex, HOBJECT user);
    void OnCheckPointReached(HOBJECT volume);
    bool IsDue(const AIEventInfo& event) const;

    /// Its client is the player who has set it off, if it was one.
    void FireEvent(AIEventInfo& event, HCLIENT client = {});
    void Follow(AIEventInfo& event, HCLIENT client);
    void RunAction(const AIEventInfo& event, HCLIENT client);
    bool TakeEndOfDelay(AIEventInfo& event) const;
    void TriggerLinkedEvents(const AIEventInfo& event);
    void EndWithPastLevel(const AIEventInfo& event);

    AIEventInfo ReadEvent(HostRow row);
    void ReadTrigger(AIEventInfo& event, const std::string& text);
    void ReadTargets(AIEventInfo& event);
    void AddObjects(std::vector<HOBJECT>& objects, const AIEventInfo& event, std::string_view names,
                    bool makesSwitches = false);
    void AddObject(std::vector<HOBJECT>& objects, const AIEventInfo& event, std::string_view name, bool makesSwitch);

    void ReplayRound(int round, bool isSpecial, HCLIENT client);
    bool IsOver(const AIEventInfo& event) const;
    void ReplayEvent(const AIEventInfo& event, Replay& replay);
    void ReplayTimeLapse(int id, Replay& replay);
    void ReplayLinkedEvent(int id, Replay& replay);

    std::map<int, EventList> m_RoundLists;  ///< all but the linked ones, by the level in which they can happen
    EventList m_LinkedEvents;
    /// Of each action; where several effects, sounds or lights can last side by side, of each of them.
    std::map<std::pair<int, std::string>, const AIEventInfo*> m_LatestEvents;
    int m_nRoundDeathBase = 0;  ///< deaths of monsters when the level began
    std::vector<HOBJECT> m_Switches;
};

AIEventObject* GetAIEventObject();  ///< null where the map has none

/// Whether it may follow another event in the current level.
bool IsEventForCurrentRound(const AIEventInfo& event);

/// Slow motion, as an event begins or ends it.
void RunTimeLapseAction(const AIEventInfo& event);
