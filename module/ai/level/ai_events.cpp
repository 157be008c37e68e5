/*
 * Sets off the events of a round when something happens in the match or when their time has come.
 * Messages of other objects come in through ObjectMessageFn, while OnUpdate looks at times, deaths
 * and switches once a second. Most of both ends in FireEvent, which starts the event's delay, runs
 * its action and goes on to its next events. When the delay is over, OnUpdate triggers the linked
 * events, which live in a list of their own and become ready again. Delays that outlast their
 * round are still watched, so that lasting effects on the screen come to an end.
 */
#include "ai/level/ai_events.h"

#include "ai/level/burrow_site.h"
#include "ai/level/event_actions.h"
#include "character/character_mgr.h"
#include "character/find_character.h"
#include "modes/arcade/racing.h"
#include "player/function_items.h"
#include "protocol/object_messages.h"
#include "rules/ai_levels.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "shell/room_info.h"

#include <algorithm>

namespace {

constexpr float kUpdateInterval = 1;  // seconds

int GetCurrentRound() { return GetRoomInfo()->nAILevel; }

/// A switch that is on, or a door that isn't closed.
bool IsOn(HOBJECT object) {
    const auto* const levelObject = FindObject<LevelObject>(object);
    return levelObject && levelObject->IsSwitchedOn();
}

bool IsAtBurrow(const AIEventInfo& event, int siteIndex) {
    const auto* const site =
        event.m_vecSources.empty() ? nullptr : FindObject<AIBurrowSite>(event.m_vecSources.front());
    return site && site->GetIndex() == siteIndex;
}

// Call it only for an event that IsAtBurrow has accepted: the first source is taken unchecked, and
// the cast to a reference throws for any other object.
std::uint32_t GetRetryTime(const AIEventInfo& event) {
    return dynamic_cast<const AIBurrowSite&>(*g_pServer->ObjectOf(event.m_vecSources.front())).GetRetryTime();
}

/// Counts the use. False when it has been used often enough, or right before.
bool UseBurrow(AIEventInfo& event) {
    // This is a reference, so the event itself counts down. A value of 2 allows two uses and then
    // none, and a negative one sets no limit. A refused use changes neither the count nor the time
    // of the last one.
    std::int32_t& usesLeft = event.m_vecConditions.front().m_nValue;
    const std::uint32_t now = g_pServer->Milliseconds();
    if (usesLeft == 0 || (event.m_nLastUse && now - *event.m_nLastUse < GetRetryTime(event))) return false;
    if (usesLeft > 0) --usesLeft;
    event.m_nLastUse = now;
    return true;
}

/// Who is dead without a life left never comes; who will be back is waited for.
bool CanCome(int slot) {
    return IsInWorld(slot) &&
           (IsLiving(slot) || !IsOutOfLives(g_pRoundMgr->m_RespawnInfo[static_cast<std::size_t>(slot)]));
}

/// Somebody else may have got the slot of one who has left.
bool HasUsed(const AIEventInfo& event, int slot) {
    const CCharacter* const character = GetCharacterInSlot(slot);
    return character && std::ranges::count(event.m_vecUsers, GetUserKey(*character));
}

/// The condition says how many need not come. Computer players never do.
bool IsUsedByAll(const AIEventInfo& event) {
    int present = 0;
    for (int slot = 0; slot < kMaxPlayers; ++slot) present += CanCome(slot) && HasUsed(event, slot);
    // With a condition of 1 and four people who can come, three who have used it are enough.
    return event.m_vecConditions.front().m_nValue + present >= CountPeople(CanCome);
}

void StartDelay(AIEventInfo& event) {
    event.m_bReady = event.m_bNotFired = false;
    event.m_nFireTime = g_pServer->Milliseconds();
}

/// Without it, something would last for ever.
bool EndsWhatLasts(const AIEventInfo* event) {
    // For each action the value that switches it on. The same action with any other value counts
    // as its end.
    constexpr std::pair<int, int> kLasting[] = {
        {kActionTimeLapse, kSlowMotionOn}, {kActionGrayScreen, kGrayOn}, {kActionOverlay, kOverlayOn}};
    return event && std::ranges::any_of(kLasting, [event](const auto& lasting) {
               return event->m_nActionType == lasting.first && event->m_nParam != lasting.second;
           });
}

}  // namespace

REGISTER_CLASS(AIEventObject);

bool IsEventForCurrentRound(const AIEventInfo& event) {
    // The values of the conditions are read as round numbers here. An event without conditions
    // fits every round.
    const auto& rounds = event.m_vecConditions;
    return rounds.empty() ||
           std::ranges::find(rounds, GetCurrentRound(), &AIEventInfo::Condition::m_nValue) != rounds.end();
}

// ---- What happens in the match

void AIEventObject::OnInitialUpdate() { g_pServer->SetNextUpdate(m_hObject, kUpdateInterval); }

std::uint32_t AIEventObject::ObjectMessageFn(HOBJECT sender, MessageReader message) {
    message.Rewind();
    MessageReader body = message;  // the parent gets the message unread
    const std::uint32_t number = body.ReadBits(32);
    const int round = GetCurrentRound();
    switch (number) {
        case kObjectMessageDamage:
            RaiseTrigger(round, kTriggerObjectState, sender, static_cast<std::int32_t>(body.ReadBits(32)));
            break;
        case kObjectMessageAILevel:
            // The round comes from the message here, and not from the room like that of the other
            // triggers.
            RaiseTrigger(Unpack<AILevelMessage>(body).m_nLevel, kTriggerLevelStart);
            std::erase_if(m_LatestEvents, [](const auto& latest) { return latest.first.first == kActionOverlay; });
            // IsDue adds this to its condition, so that only deaths from now on count. With a base
            // of 3 and a condition of 5, the event is due at 8.
            if (g_pRoundMgr) m_nRoundDeathBase = g_pRoundMgr->m_TeamTable.GetRoundDeaths(kPlayerTeam);
            break;
        case kObjectMessageAIDied: RaiseTrigger(round, kTriggerAIDeath); break;
        case kObjectMessagePlayCamera: TriggerEventByID(Unpack<PlayCameraMessage>(body).m_nRecord); break;
        case kObjectMessageDestroyed: RaiseTrigger(round, kTriggerDestroyed, sender); break;
        case kObjectMessageSkillStarted:
            RaiseTrigger(round, kTriggerSkillStart, sender, Unpack<SkillStartedMessage>(body).m_nSkill);
            break;
        case kObjectMessageSkillEnded:
            RaiseTrigger(round, kTriggerSkillEnd, sender, Unpack<SkillEndedMessage>(body).m_nSkill);
            break;
        case kObjectMessageGroupCreated:
            RaiseTrigger(round, kTriggerGroupsCreated, {}, Unpack<GroupCreatedMessage>(body).m_nControlKey);
            break;
        case kObjectMessageAIKindDied:
            RaiseTrigger(round, kTriggerAIKindDeath, {}, Unpack<AIKindDiedMessage>(body).m_nAIKind);
            break;
        case kObjectMessageCheckpoint: OnCheckPointReached(sender); break;
        case kObjectMessageBurrowSite: OnBurrowSiteUsed(Unpack<BurrowSiteMessage>(body).m_nSite, sender); break;
        case kObjectMessageDoorOpens:
        case kObjectMessageDoorCloses: OnDoorMoves(sender, static_cast<std::int32_t>(number)); break;
        default: break;
    }
    return BaseClass::ObjectMessageFn(sender, message);
}

// IsSetOff must stay the last test, because it may mark conditions as met: only events that are
// ready and of this kind may remember the value. Firing takes the readiness away, so the same
// trigger doesn't fire the event again.
void AIEventObject::RaiseTrigger(int roundKey, EventTrigger kind, HOBJECT source, std::optional<std::int32_t> value) {
    EventList* const events = FindRoundList(roundKey);
    if (!events) return;
    for (AIEventInfo& event : *events)
        if (event.m_bReady && event.m_nTriggerType == kind && IsSetOff(event, source, value)) FireEvent(event);
}

bool AIEventObject::IsSetOff(AIEventInfo& event, HOBJECT source, std::optional<std::int32_t> value) const {
    auto& conditions = event.m_vecConditions;
    // An event that names its sources answers only to them, and a value must then equal its first
    // condition.
    if (source && !event.m_vecSources.empty()) {
        const bool isSource = std::ranges::find(event.m_vecSources, source) != event.m_vecSources.end();
        return isSource && (!value || (!conditions.empty() && conditions.front().m_nValue == *value));
    }
    // Without a value, only a trigger without a source sets off an event that names none.
    if (!value) return !source && event.m_vecSources.empty();

    bool isMet = false;
    for (AIEventInfo::Condition& condition : conditions)
        if (condition.m_nValue == *value) isMet = condition.m_bMet = true;
    // Created groups are collected over several messages. With conditions 4 and 7, the message for
    // 4 only marks it, and the one for 7 fires the event and clears both marks for another turn.
    // Without conditions, any group sets it off.
    if (event.m_nTriggerType != kTriggerGroupsCreated) return isMet;
    if (!std::ranges::all_of(conditions, &AIEventInfo::Condition::m_bMet)) return false;
    for (AIEventInfo::Condition& condition : conditions) condition.m_bMet = false;
    return true;
}

// The first condition holds the number of the message itself, so opening and closing are different
// triggers. An event for a door needs at least one condition, as front() is taken unchecked.
void AIEventObject::OnDoorMoves(HOBJECT door, std::int32_t message) {
    EventList* const events = FindRoundList(GetCurrentRound());
    if (!events) return;
    for (AIEventInfo& event : *events)
        if (event.m_bReady && event.m_nTriggerType == kTriggerDoor &&
            std::ranges::find(event.m_vecSources, door) != event.m_vecSources.end() &&
            event.m_vecConditions.front().m_nValue == message)
            FireEvent(event);
}

/// Nobody sets off the same event twice, however often his client says that he is there.
void AIEventObject::OnBurrowSiteUsed(int siteIndex, HOBJECT user) {
    EventList* const events = FindRoundList(GetCurrentRound());
    CCharacter* const character = g_pCharacterMgr->GetCharacterByHandle(user);
    if (!events || !character || !GetPresentUser(character->tCharacterIndex)) return;
    const HCLIENT client = GetClientOf(character);
    // Readiness isn't asked here, unlike in RaiseTrigger. What limits these events is the list of
    // their users and, unless all must come, the count and the retry time.
    for (AIEventInfo& event : *events) {
        const bool isForAll = event.m_nTriggerType == kTriggerBurrowByAll;
        if ((!isForAll && event.m_nTriggerType != kTriggerBurrow) || !IsAtBurrow(event, siteIndex)) continue;
        const bool isNew = !HasUsed(event, character->tCharacterIndex);
        // Those who hadn't come yet may have left the match since.
        if (!isNew && (!isForAll || event.m_bUsedByAll)) return;
        // This already counts the use, so it has to come after all tests that could still refuse
        // the user.
        if (!isForAll && !UseBurrow(event)) continue;
        // The user must be in the list before IsUsedByAll counts, or the last one to come would be
        // missing.
        if (isNew) event.m_vecUsers.push_back(GetUserKey(*character));
        if (isForAll && !IsUsedByAll(event)) continue;
        event.m_bUsedByAll = isForAll;
        // This action runs without FireEvent: no delay starts, the event keeps its readiness, and
        // its next events aren't followed.
        if (event.m_nActionType == kActionControlAI)
            RunAction(event, client);
        else
            FireEvent(event, client);
    }
}

void AIEventObject::OnCheckPointReached(HOBJECT volume) {
    EventList* const events = FindRoundList(GetCurrentRound());
    // A checkpoint only plays the music of its events. They aren't fired, so their delays and
    // followers stay untouched.
    if (!events || !IsFirstCheckPointPass(volume)) return;
    for (const AIEventInfo& event : *events)
        if (event.m_nTriggerType == kTriggerCheckpoint && !event.m_vecSources.empty() &&
            event.m_vecSources.front() == volume)
            PlayTrackMusic({.m_Event = event, .m_hSender = m_hObject});
}

// ---- Once a second

void AIEventObject::OnUpdate() {
    // Asked for before anything can return, or the updates would stop for good while no round
    // runs.
    g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
    const int round = GetCurrentRound();
    if (!g_pRoundMgr || round < 1) return;
    EventList* const events = FindRoundList(round);
    if (events)
        for (AIEventInfo& event : *events) {
            // An event fired in this pass isn't asked for its delay until the next one, so even
            // with a delay of 0 its linked events come about a second later.
            if (event.m_bReady) {
                if (IsDue(event)) FireEvent(event);
            } else if (TakeEndOfDelay(event)) {
                TriggerLinkedEvents(event);
            }
        }
    // The current list has had its turn above. In the others nothing fires any more, and only
    // delays that still run are brought to their end.
    for (auto& [key, past] : m_RoundLists)
        for (AIEventInfo& event : past)
            if (&past != events && TakeEndOfDelay(event)) EndWithPastLevel(event);
    for (AIEventInfo& event : m_LinkedEvents) {
        if (event.m_bReady || !TakeEndOfDelay(event)) continue;
        // It is ready before its links are triggered, so that a chain of events that leads back to
        // it can fire it again.
        event.m_bReady = true;
        TriggerLinkedEvents(event);
        if (!IsEventForCurrentRound(event)) EndWithPastLevel(event);
    }
}

bool AIEventObject::IsDue(const AIEventInfo& event) const {
    const std::int32_t condition = event.m_vecConditions.empty() ? 0 : event.m_vecConditions.front().m_nValue;
    // A condition of 30 is due at the first update after more than 30 seconds. Without a
    // condition, any time above 0 will do.
    if (IsOneOf(event.m_nTriggerType, kTriggerTime, kTriggerTimeWithObjects, 16, 17, 18, 19, 23))
        return g_pRoundMgr->m_fRoundPlayTime2 > static_cast<float>(condition);
    switch (event.m_nTriggerType) {
        case kTriggerDeaths:
            return g_pRoundMgr->m_TeamTable.GetRoundDeaths(kPlayerTeam) >= std::int64_t{m_nRoundDeathBase} + condition;
        // All sources must be on at the same update. An event without sources passes at once.
        case kTriggerSwitches: return std::ranges::all_of(event.m_vecSources, IsOn);
        default: return false;
    }
}

bool AIEventObject::TakeEndOfDelay(AIEventInfo& event) const {
    // A delay of 2 needs more than 2000 ms. As this is asked once a second, the end may be noticed
    // up to about a second late.
    if (!event.m_nFireTime || g_pServer->Milliseconds() - *event.m_nFireTime <= double{event.m_fDelay} * 1000)
        return false;
    // Clearing the time lets each delay end just once; without it, the links would be triggered
    // again every second.
    event.m_nFireTime.reset();
    return true;
}

// ---- Events that follow each other

void AIEventObject::RunAction(const AIEventInfo& event, HCLIENT client) {
    // The address of the event is kept, so the lists must not move their events while an entry
    // here points to them.
    m_LatestEvents[{event.m_nActionType, GetEventSubject(event)}] = &event;
    RunEventAction({.m_Event = event, .m_hSender = m_hObject, .m_hClient = client});
}

void AIEventObject::FireEvent(AIEventInfo& event, HCLIENT client) {
    // This comes before the action and the next events: Follow fires only what is ready, so events
    // that name each other in a circle don't run for ever.
    StartDelay(event);
    RunAction(event, client);
    for (const int id : event.m_aNextEventID) {
        AIEventInfo* const next = FindLinkedEvent(id);
        if (!next) continue;
        // An unknown id is skipped, but a next event of another round ends the whole row: those
        // behind it aren't followed either.
        if (!IsEventForCurrentRound(*next)) return;
        Follow(*next, client);
    }
}

void AIEventObject::Follow(AIEventInfo& event, HCLIENT client) {
    // A delay has no action to run. It starts its time whether it is ready or not, so following it
    // again while it runs begins the wait anew.
    if (event.m_nActionType == kActionDelay)
        StartDelay(event);
    else if (event.m_bReady)
        FireEvent(event, client);
}

void AIEventObject::TriggerEventByID(int id, HCLIENT client) {
    AIEventInfo* const event = FindLinkedEvent(id);
    if (event && IsEventForCurrentRound(*event)) Follow(*event, client);
}

void AIEventObject::TriggerLinkedEvents(const AIEventInfo& event) {
    for (const int id : event.m_aLinkEventID) TriggerEventByID(id);
}

/// Its level has ended in the meantime, perhaps with the same death. Only what would last for ever still ends, perhaps
/// after a further delay.
void AIEventObject::EndWithPastLevel(const AIEventInfo& event) {
    const auto leadsToEnd = [this](const AIEventInfo& delay) {
        // This looks just one delay ahead. A delay that leads only to another delay isn't
        // followed.
        return std::ranges::any_of(delay.m_aLinkEventID, [this](int id) { return EndsWhatLasts(FindLinkedEvent(id)); });
    };
    for (const int id : event.m_aLinkEventID) {
        AIEventInfo* const next = FindLinkedEvent(id);
        // Follow is called directly, because TriggerEventByID would refuse an event that belongs
        // to the past round.
        if (EndsWhatLasts(next) || (next && next->m_nActionType == kActionDelay && leadsToEnd(*next)))
            Follow(*next, {});
    }
}

AIEventInfo* AIEventObject::FindLinkedEvent(int id) {
    const auto found = std::ranges::find(m_LinkedEvents, id, &AIEventInfo::m_nEventID);
    // An id of 0 or less finds nothing. The pointer leads into m_LinkedEvents, and holds only as
    // long as that list isn't changed in size.
    return id > 0 && found != m_LinkedEvents.end() ? &*found : nullptr;
}
