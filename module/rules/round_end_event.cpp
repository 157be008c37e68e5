#include "rules/round_end_event.h"

#include "modes/arcade/weapon_master_event.h"
#include "rules/round_end_ai.h"
#include "rules/round_end_bomb.h"
#include "rules/round_end_events.h"

namespace {

template <class Event>
IRoundEndEvent& TheOnly() {
    static Event event;
    return event;
}

}  // namespace

IRoundEndEvent::IRoundEndEvent() = default;
IRoundEndEvent::~IRoundEndEvent() = default;

IRoundEndEvent& GetRoundEndEvent(RoundEndEventKind kind) {
    switch (kind) {
        case RoundEndEventKind::C4: break;
        case RoundEndEventKind::TeamDeathMatch: return TheOnly<CRoundEndEventTeamDeathMatch>();
        case RoundEndEventKind::DeathMatch: return TheOnly<CRoundEndEventDeathMatch>();
        case RoundEndEventKind::Escape: return TheOnly<RoundEndEventEscape>();
        case RoundEndEventKind::Tutorial: return TheOnly<CRoundEndEventTutorial>();
        case RoundEndEventKind::AI: return RoundEndEventAI::GetInstance();
        case RoundEndEventKind::TrainingWeapon: return TheOnly<CRoundEndEventTrainingWeapon>();
        case RoundEndEventKind::Hidden2Elimination: return TheOnly<CRoundEndEventHidden2Elimination>();
        case RoundEndEventKind::Hidden2Injection: return TheOnly<CRoundEndEventHidden2Injection>();
        case RoundEndEventKind::Boss: return TheOnly<CRoundEndEventBoss>();
        case RoundEndEventKind::TM2: return TheOnly<CRoundEndEventTM2>();
        case RoundEndEventKind::LightTeamMatch: return TheOnly<CRoundEndEventLightTeamMatch>();
        case RoundEndEventKind::WeaponMaster: return TheOnly<CRoundEndEventWeaponMaster>();
    }
    return TheOnly<CRoundEndEventC4>();
}
