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

// Kinds of stages ("stage_kind"), and their levels, in which more is shown.
constexpr int kStageWithBackground = 6, kStageWithSpecialAI = 7;
constexpr int kMiddleLevel = 8;

/// What they change stays so until the next one of their kind, or for the same effect, sound or light.
constexpr EventActionNumber kLastingActions[] = {
    kActionEffect,  kActionSound,       kActionTimeLapse, kActionGrayScreen, kActionStageLights,
    kActionOverlay, kActionSoundPreset, kActionSkyBox,    kActionBackground, kActionTrackMusic};

constexpr char kVolume[] = "\nvolume", kProperties[] = "\nproperties";

bool IsLastingAction(int action) { return std::ranges::count(kLastingActions, action) > 0; }

/// Whether somebody who comes now can still see or hear it.
bool Lasts(const AIEventInfo& event) {
    if (event.m_nActionType == kActionEffect) return event.m_nParam == kEffectRepeating;
    if (event.m_nActionType == kActionSound) return IsOneOf(event.m_nParam, kSoundLooping, kSoundChangeVolume);
    return true;
}

/// What has been shown to him of an earlier event may be over.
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

std::string GetEventSubject(const AIEventInfo& event) {
    const std::string& name = event.m_strParam.front();
    switch (event.m_nActionType) {
        case kActionEffect: return name;
        case kActionSound: return event.m_nParam == kSoundChangeVolume ? name + kVolume : name;
        case kActionStageLights: {
            if (event.m_nParam != kLightProperties) return name;
            std::string subject = name + kProperties;  // one event can change the speed, and a later one the colour
            for (std::size_t i = 1; i < event.m_strParam.size(); ++i)
                subject += event.m_strParam[i].empty() ? '0' : '1';
            return subject;
        }
        default: return {};
    }
}

/// Of one event and all that follow it: each of them once.
struct AIEventObject::Replay {
    HCLIENT m_hClient;
    std::set<const AIEventInfo*> m_Seen;
};

void AIEventObject::SendEventStateToClient(HCLIENT client) {
    const int round = GetRoomInfo()->nAILevel;
    const HostRow map = FindAIMap();
    if (!client || !g_pRoundMgr || round < 1 || !map) return;
    const int stageKind = map.Int("stage_kind");

    if (stageKind == kStageWithSpecialAI && round == kBossLevel && HasSpecialAIAppeared())
        for (const AIEventInfo& event : m_LinkedEvents)
            if (event.m_nActionType == kActionEffect) {
                Replay replay{.m_hClient = client};
                ReplayEvent(event, replay);
            }
    if (const EventList* const first = stageKind == kStageWithBackground ? FindRoundList(1) : nullptr)
        for (const AIEventInfo& event : *first)
            if (!event.m_bNotFired) {
                Replay replay{.m_hClient = client};
                ReplayEvent(event, replay);
            }

    ReplayRound(round, stageKind == kStageWithBackground && IsOneOf(round, kMiddleLevel, kBossLevel), client);
    for (const auto& [key, event] : m_LatestEvents)
        if (IsLastingAction(key.first) && (Lasts(*event) || EndsEffectOrSound(*event)))
            RunEventAction({.m_Event = *event, .m_hSender = m_hObject, .m_hClient = client, .m_bReplay = true});
}

void AIEventObject::EndShownEvents() {
    constexpr std::pair<int, int> kEnds[] = {{kActionEffect, kEffectOff},      {kActionSound, kSoundStop},
                                             {kActionStageLights, kLightStop}, {kActionOverlay, kOverlayOff},
                                             {kActionGrayScreen, kGrayOff},    {kActionSkyBox, kSkyBoxOff},
                                             {kActionTrackMusic, kTrackStop}};
    for (const auto& [key, event] : m_LatestEvents) {
        const auto* const end = std::ranges::find(kEnds, key.first, &std::pair<int, int>::first);
        if (end == std::end(kEnds) || !Lasts(*event)) continue;
        AIEventInfo last = *event;
        last.m_nParam = end->second;
        RunEventAction({.m_Event = last, .m_hSender = m_hObject});
    }
}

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
            const AIEventInfo* const next = isSpecial && round == kBossLevel ? FindLinkedEvent(id) : nullptr;
            if (!next) continue;
            for (const int linked : next->m_aLinkEventID) ReplayLinkedEvent(linked, replay);
        }
        for (const int id : event.m_aLinkEventID) ReplayLinkedEvent(id, replay);
    }
}

void AIEventObject::ReplayEvent(const AIEventInfo& event, Replay& replay) {
    if (!replay.m_Seen.insert(&event).second) return;
    if (event.m_nActionType != kActionOverlay)  // it ends with its level, and the latest one is shown anyway
        RunEventAction({.m_Event = event, .m_hSender = m_hObject, .m_hClient = replay.m_hClient, .m_bReplay = true});
    for (const int id : event.m_aNextEventID) {
        const AIEventInfo* const next = FindLinkedEvent(id);
        if (!next) continue;
        if (!IsEventForCurrentRound(*next)) return;
        if (next->m_nActionType != kActionDelay && !next->m_bNotFired) ReplayEvent(*next, replay);
    }
}

/// While it lasts.
void AIEventObject::ReplayTimeLapse(int id, Replay& replay) {
    const AIEventInfo* const event = FindLinkedEvent(id);
    if (event && event->m_nActionType == kActionTimeLapse && !event->m_bReady) ReplayEvent(*event, replay);
}

void AIEventObject::ReplayLinkedEvent(int id, Replay& replay) {
    const AIEventInfo* const event = FindLinkedEvent(id);
    if (!event) return;
    PrintLog(PrintLevel::Information, "\tpEventHandlerLink EventID = %d, bReady = %d", event->m_nEventID,
             event->m_bReady);
    if (IsEventForCurrentRound(*event) && event->m_nActionType != kActionDelay && !event->m_bNotFired)
        ReplayEvent(*event, replay);
}
