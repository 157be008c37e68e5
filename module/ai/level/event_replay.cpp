// A player who joins is shown what the events of the level have left on the others' screens. Only he hears of it, and
// nothing happens anew.

#include "ai/level/ai_events.h"
#include "ai/level/event_actions.h"
#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "engine/host_table.h"
#include "rules/ai_levels.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/room_info.h"

#include <algorithm>
#include <set>

namespace {

constexpr int kMiddleLevel = 8;  // of kStageBackground: more is shown there

/// Whether it can still be seen or heard.
bool Lasts(const AIEventInfo& event) {
    // A volume change counts as lasting because it can be the latest event of a sound that still
    // plays. Actions other than effects and sounds last whatever their variant is.
    if (event.m_nActionType == kActionEffect) return event.m_nParam == kEffectRepeating;
    if (event.m_nActionType == kActionSound) return IsOneOf(event.m_nParam, kSoundLooping, kSoundChangeVolume);
    return true;
}

bool EndsEffectOrSound(const AIEventInfo& event) {
    return event.m_nActionType == kActionEffect
               ? event.m_nParam == kEffectOff
               : event.m_nActionType == kActionSound && IsOneOf(event.m_nParam, kSoundStop, kSoundFade);
}

bool HasSpecialAIAppeared() {
    const AIServerObject* const special =
        g_pAIServerObjectManager ? g_pAIServerObjectManager->FindSpecialAIObject() : nullptr;
    return special && special->m_bDeferredAdd;
}

}  // namespace

// Together with the action type this is the key of m_LatestEvents. Effects, sounds and stage
// lights are told apart by their first text. Other actions share the empty subject, so there is
// one entry for each of those types.
std::string GetEventSubject(const AIEventInfo& event) {
    const bool hasSubject = IsOneOf(event.m_nActionType, kActionEffect, kActionSound, kActionStageLights);
    return hasSubject ? event.m_strParam.front() : std::string();
}

/// Of one event and all that follow it: each of them once.
struct AIEventObject::Replay {
    HCLIENT m_hClient;
    // Events can link back to each other. If 5 leads to 7 and 7 to 5, the second visit to 5 stops
    // here instead of recursing forever.
    std::set<const AIEventInfo*> m_Seen;
};

// Makes up to three passes: linked effects of the arena's boss level, the first round of a
// background stage, then the current round. Each starting event gets a Replay of its own, so an
// event reached from two of them can be run twice.
void AIEventObject::SendEventStateToClient(HCLIENT client) {
    const int round = GetRoomInfo()->nAILevel;
    const HostRow map = FindAIMap();
    if (!client || !g_pRoundMgr || round < 1 || !map) return;
    const int stageKind = map.Int("stage_kind");

    if (stageKind == kStageArena && round == kBossLevel && HasSpecialAIAppeared())
        for (const AIEventInfo& event : m_LinkedEvents)
            if (event.m_nActionType == kActionEffect) {
                Replay replay{.m_hClient = client};
                ReplayEvent(event, replay);
            }
    // The first round's events are replayed in later rounds too, as a background stage keeps
    // showing what they set up.
    if (const EventList* const first = stageKind == kStageBackground ? FindRoundList(1) : nullptr)
        for (const AIEventInfo& event : *first)
            if (!event.m_bNotFired) {
                Replay replay{.m_hClient = client};
                ReplayEvent(event, replay);
            }

    ReplayRound(round, stageKind == kStageBackground && IsOneOf(round, kMiddleLevel, kBossLevel), client);
}

void AIEventObject::EndShownEvents() {
    constexpr std::pair<int, int> kEnds[] = {{kActionEffect, kEffectOff},      {kActionSound, kSoundStop},
                                             {kActionStageLights, kLightStop}, {kActionOverlay, kOverlayOff},
                                             {kActionGrayScreen, kGrayOff},    {kActionSkyBox, kSkyBoxOff},
                                             {kActionTrackMusic, kTrackStop}};
    // Each entry that still lasts is run again as a copy with the ending variant. A repeating
    // effect becomes the same effect with kEffectOff. One whose latest event is already kEffectOff
    // fails Lasts and is skipped, as are actions without an entry in kEnds.
    for (const auto& [key, event] : m_LatestEvents) {
        const auto* const end = std::ranges::find(kEnds, key.first, &std::pair<int, int>::first);
        if (end == std::end(kEnds) || !Lasts(*event)) continue;
        // A copy, because the stored event has to keep its own variant.
        AIEventInfo last = *event;
        last.m_nParam = end->second;
        RunEventAction({.m_Event = last, .m_hSender = m_hObject});
    }
}

// Starts from the fired events of one round. Most of them only lead on to their followers. The
// event itself is replayed if it sets the sky box or background, or if it is a timed chain in a
// special round.
void AIEventObject::ReplayRound(int round, bool isSpecial, HCLIENT client) {
    const EventList* const events = FindRoundList(round);
    if (!events) return;
    for (const AIEventInfo& event : *events) {
        if (event.m_bNotFired) continue;
        Replay replay{.m_hClient = client};
        const bool isChain = event.m_nTriggerType == kTriggerTime && event.m_nActionType == kActionChain;
        if ((isSpecial && isChain) || IsOneOf(event.m_nActionType, kActionSkyBox, kActionBackground))
            ReplayEvent(event, replay);
        for (const int id : event.m_aNextEventID) {
            ReplayTimeLapse(id, replay);
            // At a special boss level the search goes one step further: the delayed followers of
            // an immediate follower are replayed too.
            const AIEventInfo* const next = isSpecial && round == kBossLevel ? FindLinkedEvent(id) : nullptr;
            if (!next) continue;
            for (const int linked : next->m_aLinkEventID) ReplayLinkedEvent(linked, replay);
        }
        for (const int id : event.m_aLinkEventID) ReplayLinkedEvent(id, replay);
    }
}

/// An overlay also ends with its level.
bool AIEventObject::IsOver(const AIEventInfo& event) const {
    // For an overlay the latest entry must be this very event, so a missing entry also means it is
    // over. Other events are over only if a later one ended their subject. If event 3 loops a
    // sound and event 9 fades the same sound, the latest is 9, and 3 isn't played for the joining
    // player.
    const auto found = m_LatestEvents.find({event.m_nActionType, GetEventSubject(event)});
    const AIEventInfo* const latest = found != m_LatestEvents.end() ? found->second : nullptr;
    return event.m_nActionType == kActionOverlay ? latest != &event : latest && EndsEffectOrSound(*latest);
}

void AIEventObject::ReplayEvent(const AIEventInfo& event, Replay& replay) {
    if (!replay.m_Seen.insert(&event).second) return;
    if (!IsOver(event))
        RunEventAction({.m_Event = event, .m_hSender = m_hObject, .m_hClient = replay.m_hClient, .m_bReplay = true});
    // The followers are visited even if the event itself is over, since what they have started may
    // still last.
    for (const int id : event.m_aNextEventID) {
        const AIEventInfo* const next = FindLinkedEvent(id);
        if (!next) continue;
        if (!IsEventForCurrentRound(*next)) return;
        if (next->m_nActionType != kActionDelay && !next->m_bNotFired) ReplayEvent(*next, replay);
    }
}

/// While it lasts.
void AIEventObject::ReplayTimeLapse(int id, Replay& replay) {
    // An event that isn't ready counts as still running here. Unlike in ReplayLinkedEvent, neither
    // the round nor m_bNotFired is asked.
    const AIEventInfo* const event = FindLinkedEvent(id);
    if (event && event->m_nActionType == kActionTimeLapse && !event->m_bReady) ReplayEvent(*event, replay);
}

void AIEventObject::ReplayLinkedEvent(int id, Replay& replay) {
    const AIEventInfo* const event = FindLinkedEvent(id);
    if (!event) return;
    PrintLog(PrintLevel::Information, "\tpEventHandlerLink EventID = %d, bReady = %d", event->m_nEventID,
             event->m_bReady);
    // A delay has nothing to show, and an event that hasn't fired must not be shown early to the
    // joining player.
    if (IsEventForCurrentRound(*event) && event->m_nActionType != kActionDelay && !event->m_bNotFired)
        ReplayEvent(*event, replay);
}
