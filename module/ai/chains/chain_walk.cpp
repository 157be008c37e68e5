// How chains walk: who starts when, and who waits for whom.

#include "ai/chains/chain_steps.h"
#include "ai/chains/chains.h"
#include "ai/level/map_tables.h"
#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "ai/states/controller.h"
#include "character/senders.h"
#include "protocol/boss.h"
#include "rules/ai_levels.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <algorithm>
#include <array>

namespace {

// A speed rate at or below this counts as standing. Stop sets the rate to 0, while Walk with 1 or
// 1.5 lies far above it.
constexpr float kStandingRate = 0.0001f;
constexpr float kCatchUpRate = 1.5f;
// In milliseconds, measured from the chain's holdStart.
constexpr std::uint32_t kHoldTime = 5000;
constexpr float kHeadPace = 0.5f;  // seconds
constexpr float kFirstUpdate = 0.1f;

constexpr int kForward = 1, kBackward = 2;

/// The clients hear of a new direction with the monster's next step.
void Turn(AIServerObject& object, int lineIndex, int direction) {
    // The old direction is saved as the one sent only when the line changes. A second call for the
    // same line leaves m_nLineDirSent as it was, so the pending change isn't lost.
    if (object.m_nLineIndex != lineIndex) {
        object.m_nLineIndex = lineIndex;
        object.m_nLineDirSent = object.m_nLineDir;
    }
    object.m_nLineDir = direction;
}

/// How far a monster has come, for one that waits behind it. Small ones need less room.
double GetWay(const AIServerObject& ahead) {
    LTVector scale{1, 1, 1};
    g_pServer->GetScale(ahead.m_hObject, scale);
    // The scale can only lower the progress: 400 counts as 200 at scale 0.5, but stays 400 at
    // scale 2.
    return ahead.m_dLineProgress * std::min(scale.x, 1.0f);
}

// A tenth of the speed is taken off the link spacing: 100 at speed 50 leaves 95.
float GetPlainSpacing(AIServerObject& ahead) { return ahead.m_fLinkSpacing - 0.1f * ahead.GetMoveSpeed(); }

/// The first one of a chain, behind the chain before.
bool MayFollowChain(AIServerObject& ahead, const AIServerObject& first) {
    // Without a destination WalkForward would find no path, so the monster isn't let out. The
    // spacing here leaves out what a boss needs for its phase.
    return g_pAIMapPointManager && g_pAIMapPointManager->Find(first.m_nDestinationKey) &&
           GetPlainSpacing(ahead) <= GetWay(ahead);
}

void Announce(AIServerObjectManager& manager, AIServerObject& object) {
    g_pServer->SetNextUpdate(object.m_hObject, kFirstUpdate);
    // One that holds the group pause isn't queued, yet it counts as announced like the others.
    // KeepDistances moves no follower before that flag is set.
    if (!object.GetHoldsGroupPause()) manager.QueuePendingAdd(&object);
    object.m_bAnnounced = true;
}

}  // namespace

// --- One monster

void AIServerObjectManager::WalkForward(AIServerObject* object) {
    const AIMapPointInfo* const end =
        object && g_pAIMapPointManager ? g_pAIMapPointManager->Find(object->m_nDestinationKey) : nullptr;
    // Without a destination the monster keeps its line, direction and path.
    if (!end) return;
    Turn(*object, 0, kForward);
    object->m_bMoving = object->FollowPath(end->m_vPosition);
}

void AIServerObjectManager::WalkBack(AIServerObject* object) {
    const AIRespawnPointData* const start =
        object && g_pAIRespawnPointManager ? g_pAIRespawnPointManager->FindRespawnPoint(m_pChains->m_nGroupReturnPoint)
                                           : nullptr;
    // The return point comes from LoadRules and is the same for all groups. If it isn't found,
    // line, direction and path stay as they are.
    if (!start) return;
    Turn(*object, 1, kBackward);
    object->m_bMoving = object->FollowPath(start->m_vPosition);
}

void AIServerObjectManager::SendBossToMakeRot(AIServerObject* object) {
    if (!object) return;
    SendToClient(Pack(MSG_SC_BOSSTOMAKEROT, GAMEPROTO_SC_BOSSTOMAKEROT{.m_hObject = object->m_hObject,
                                                                       .m_nAIIndex = object->GetAIIndex(),
                                                                       .m_vVector = object->m_vMakeRotVector}),
                 {});
}

// The path isn't touched here, which is why ResumeFirstGroupIfFree can set the monsters going
// again without looking for a new one.
void Stop(AIServerObject& object) {
    object.SetMoveSpeedRate(0);
    object.m_bMoving = false;
}

void Walk(AIServerObjectManager& manager, AIServerObject& object, float speed) {
    manager.WalkForward(&object);
    object.SetMoveSpeedRate(speed);
    // This replaces what FollowPath answered, so the flag alone doesn't prove that there is a
    // path. KeepDistances therefore also looks at the path points of a chain's first monster.
    object.m_bMoving = true;
}

void PullBack(AIServerObjectManager& manager, AIServerObject& object, float speed) {
    manager.WalkBack(&object);
    object.SetMoveSpeedRate(speed);
    object.m_bMoving = true;
}

void StartMoveSound(AIServerObject& object) {
    // The flag lets callers ask again each frame: the clients are told only when the sound goes on
    // or off.
    if (!object.m_bMoveSoundOn) SendJumaBackSound(kMoveSound, object.m_hObject, true);
    object.m_bMoveSoundOn = true;
}

void EndMoveSound(AIServerObject& object) {
    if (object.m_bMoveSoundOn) SendJumaBackSound(kMoveSound, object.m_hObject, false);
    object.m_bMoveSoundOn = false;
}

float GetPhaseSpacing(const AIServerObject& ahead) {
    constexpr std::array kSpacings{760.0f, 830.0f, 840.0f};
    // A negative phase becomes a huge number in this cast and fails the range check below. A boss
    // in phase 1 gets 830, one in phase 3 gets 0.
    const auto phase = static_cast<std::size_t>(ahead.m_nPhaseValue);
    return ahead.m_bBossHP && phase < kSpacings.size() ? kSpacings[phase] : 0;
}

float GetSpacing(AIServerObject& ahead) { return GetPlainSpacing(ahead) + GetPhaseSpacing(ahead); }

// Positive while `ahead` is further along: 500 and 380 give 120. Both must be on the same line for
// this to mean a distance.
double GetGap(const AIServerObject& ahead, const AIServerObject& behind) {
    return ahead.m_dLineProgress - behind.m_dLineProgress;
}

// --- The first group

bool AIServerObjectManager::StopFirstGroup() {
    // True means that nothing of the first group is left walking, also when there is no group.
    // With several chains it answers false and stops none of them.
    std::vector<AIChain>* const chains = m_pChains->GetFirstGroup();
    if (!chains) return true;
    if (chains->size() != 1) return false;
    AIChain& chain = chains->front();
    for (const AIChainLink& link : chain.links) Stop(*link.object);
    // KeepDistances restarts monsters of a chain that isn't held only if moveState is 1, so
    // without this they would walk again in the next frame.
    chain.moveState = chain.hold = 0;
    return true;
}

void AIServerObjectManager::ResumeFirstGroupIfFree() {
    std::vector<AIChain>* const chains = m_pChains->GetFirstGroup();
    // The counterpart of StopFirstGroup. It waits while the group is in several chains or the boss
    // at its head is still using its floor breath.
    if (!chains || chains->size() > 1 || m_pChains->IsHeadBreathing()) return;
    AIChain& chain = chains->front();
    for (const AIChainLink& link : chain.links) {  // they still have their paths
        link.object->SetMoveSpeedRate(1);
        link.object->m_bMoving = true;
        EndMoveSound(*link.object);
    }
    chain.moveState = 1;
    chain.hold = 0;
}

// --- Each frame

void AIChainGroups::KeepDistances() {
    if (m_bPatternPhase) return;
    const auto resumeFirst = [this](AIServerObject& first) {
        // Nobody in the chain is ahead of the first monster, so it needs no distance check. It
        // gets a new path if it stands or has run out of points.
        if (first.m_fMoveSpeedRate <= kStandingRate || first.GetPathPointCount() == 0) Resume(m_Manager, first);
    };
    const auto hasUsedSkill = [](AIServerObject& object) {  // it has stopped for that
        return !object.m_bMoving && !object.m_pCurrentSkill && object.GetPathPointCount() == 0;
    };
    /// False: those behind it don't move either.
    const auto follow = [&](AIServerObject& ahead, AIServerObject& behind) {
        if (ahead.m_nLineDir == kBackward || !behind.m_bAnnounced) return false;
        // With a plain spacing of 95, a gap of 90 stops the follower and a gap of 95 lets it walk.
        // Behind a boss in phase 0 the limit is 855. A stopped one still answers true, since those
        // behind it must be checked against it in turn.
        if (GetGap(ahead, behind) < GetSpacing(ahead)) {
            Stop(behind);
            return true;
        }
        const bool isInChain = behind.m_eBehaviorState == kAIStateOneWayInChain;
        // In a chain it walks at 1.5 to close the gap, and is stopped again above once it comes
        // too near.
        if (behind.m_fMoveSpeedRate <= kStandingRate || hasUsedSkill(behind))
            Walk(m_Manager, behind, isInChain ? kCatchUpRate : 1);
        // This comes after Walk, so that during a group pause the pull rate wins over the catch-up
        // rate.
        if (isInChain && m_bGroupPause) behind.SetMoveSpeedRate(behind.m_fPullSpeedRate);
        return true;
    };
    const std::uint32_t now = g_pServer->Milliseconds();
    // A step can end a monster, and with it a chain or a group.
    for (auto group = m_mapGroups.begin(); group != m_mapGroups.end();) {
        // The key is copied because the group may be gone after the steps below. The loop then
        // goes on with upper_bound, which needs no valid iterator.
        const int key = group->first;
        for (std::size_t place = 0; AIChain* const chain = FindChain(key, place); ++place) {
            if (IsHeld(*chain)) {
                // At 5000 ms the chain still waits, at 5001 it sets off.
                if (now - chain->holdStart <= kHoldTime) continue;
                // Both fields are written before anyone walks, since walking may end the chain
                // that `chain` points to.
                chain->moveState = 1;
                chain->hold = 0;
                ForEachMember(key, place, [this](AIServerObject& object) { Resume(m_Manager, object); });
            } else if (chain->moveState == 1) {
                resumeFirst(*chain->links.front().object);
                for (std::size_t i = 1;; ++i) {
                    // Looked up again for each pair, because the step before may have ended a
                    // monster and shortened or removed the chain. Distances are kept within one
                    // chain here, not to the chain in front.
                    const AIChain* const rest = FindChain(key, place);
                    if (!rest || i >= rest->links.size()) break;
                    if (!follow(*rest->links[i - 1].object, *rest->links[i].object)) break;
                }
            }
        }
        group = m_mapGroups.upper_bound(key);
    }
}

/// Those that wait come into the world one by one, as soon as there is room behind the one before.
void AIChainGroups::UpdateStartJumaAI(float seconds) {
    if (!m_mapGroups.empty() && GetRoomInfo()->nAILevel == kBossLevel && !m_bHeadPaced) m_fHeadPaceTimer += seconds;
    // Without a round manager the time stays 0, so monsters with a later start time don't come
    // out.
    const float now = g_pRoundMgr ? g_pRoundMgr->m_fRoundPlayTime : 0;
    const bool hasHead = m_Manager.GetGroupHead() != nullptr;

    const auto waitsForPace = [this](const AIServerObject& object) {
        if (!object.m_bBossHP || object.m_eBehaviorState != kAIStateOneWayInChain) return false;
        if (m_fHeadPaceTimer < kHeadPace) return true;
        // The timer goes back to 0 and doesn't count while m_bHeadPaced is set, so the boss is let
        // through here once.
        m_bHeadPaced = true;
        m_fHeadPaceTimer = 0;
        return false;
    };
    /// Until the head has come, they needn't keep a distance.
    const auto mayFollow = [&](AIServerObject& ahead) {
        return (hasHead && !m_bHeadPaced) || GetSpacing(ahead) <= GetWay(ahead);
    };
    /// One of a chain at most. Answers the last one of the group that is on its way.
    const auto release = [&](const AIChain& chain, AIServerObject* last) {
        for (std::size_t i = 0; i < chain.links.size(); ++i) {
            AIServerObject& object = *chain.links[i].object;
            // Stops at the first whose time hasn't come, even if one behind it were due, so the
            // order of the chain is kept.
            if (now < static_cast<float>(object.m_nChainValue)) break;
            if (waitsForPace(object)) continue;
            if (object.m_bAnnounced) {
                last = &object;
                continue;
            }
            if (chain.hold == kBackStepHold) break;
            // Nobody of the group is out yet, so there is no distance to check. KeepDistances has
            // already run in this frame and gives this one its path in the next.
            if (i == 0 && !last) {  // it sets off with the next frame
                Announce(m_Manager, object);
                m_bEntryBoostActive = true;
                return &object;
            }
            // The first of a chain is measured against the last one out of the chains before, the
            // others against their neighbour in front.
            const bool mayStart = i == 0 ? MayFollowChain(*last, object) : mayFollow(*chain.links[i - 1].object);
            if (!mayStart) break;
            Announce(m_Manager, object);
            Resume(m_Manager, object);
            // Leaves at once, since Resume may have ended the monster and with it the chain this
            // loop runs over.
            return &object;
        }
        return last;
    };
    for (auto group = m_mapGroups.begin(); group != m_mapGroups.end();) {
        const int key = group->first;
        AIServerObject* last = nullptr;
        for (std::size_t place = 0; const AIChain* const chain = FindChain(key, place); ++place) {
            const std::vector<AIChainLink>& links = chain->links;
            const bool isOut = links.front().object->m_bAnnounced && links.back().object->m_bAnnounced;
            // The last chain has nobody left to release once both its ends are out, and no chain
            // behind it needs `last`.
            if (place + 1 == FindGroup(key)->size() && isOut) break;
            last = release(*chain, last);
        }
        group = m_mapGroups.upper_bound(key);
    }
}
