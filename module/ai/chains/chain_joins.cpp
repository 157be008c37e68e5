// Gaps in chains: both sides come together again, and monsters of one kind that meet there die together.

#include "ai/chains/attributes.h"
#include "ai/chains/chain_steps.h"
#include "ai/chains/chains.h"
#include "ai/fight_tools.h"
#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "ai/states/controller.h"
#include "ai/unarmed_hits.h"
#include "character/character_mgr.h"
#include "character/damage_types.h"
#include "character/senders.h"
#include "protocol/boss.h"
#include "rules/ai_levels.h"
#include "rules/participants.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <algorithm>
#include <ranges>

namespace {

constexpr std::uint32_t kJoinEffectFlags = kClientFXPlaced | 0x100;
constexpr int kFirstBarrierKind = 5;  // after the attributes, for the clients

void ShowJoin(const AIServerObject& object) {
    LTVector position;
    LTRotation rotation;
    g_pServer->GetPosition(object.m_hObject, position);
    g_pServer->GetRotation(object.m_hObject, rotation);
    SendClientFXSimple("ai_zuma_magnetic_hit_01", {}, &position, &rotation, kJoinEffectFlags);
}

/// The chains on both sides of a gap.
class Gap {
public:
    // The methods that take a rear place need at least 1, since the chain in front is at rear - 1.
    // CheckGap sees to that.
    Gap(AIServerObjectManager& manager, int groupKey) : m_Manager(manager), m_nKey(groupKey) {}

    /// The one in front comes back.
    void PullFront(std::size_t rear) {
        // The chain behind stands still while the other returns to it; a held chain is passed over
        // by either command.
        StopChain(rear);
        AIChain* const chain = FindFree(rear - 1);
        if (!chain) return;
        chain->moveState = 2;
        // The sound belongs to the monster at the gap: the last one of the chain in front here,
        // the first one of the chain behind in CatchUp.
        StartMoveSound(*chain->links.back().object);
        Chains().ForEachMember(
            m_nKey, rear - 1, [this](AIServerObject& object) { PullBack(m_Manager, object, object.m_fPullSpeedRate); });
    }

    /// The one in front waits.
    void CatchUp(std::size_t rear) {
        StopChain(rear - 1);
        AIChain* const chain = FindFree(rear);
        if (!chain) return;
        chain->moveState = 1;
        StartMoveSound(*chain->links.front().object);
        // Walks at the pull speed instead of resuming the normal pace, so that the gap closes.
        Chains().ForEachMember(m_nKey, rear,
                               [this](AIServerObject& object) { Walk(m_Manager, object, object.m_fPullSpeedRate); });
    }

    void ResumeRear(std::size_t place) {
        const AIChain* const chain = FindFree(place);
        // A chain in state 2 may have just been called back by the gap behind it, which was
        // checked earlier in the same pass, so it isn't sent forward again. The last chain has
        // nobody behind it to call it back and is resumed even then.
        if (chain && (chain->moveState != 2 || place + 1 == Chains().FindGroup(m_nKey)->size())) ResumeChain(place);
    }

    void ResumeChain(std::size_t place) {
        AIChain* const chain = FindFree(place);
        if (!chain) return;
        chain->moveState = 1;
        Chains().ForEachMember(m_nKey, place, [this](AIServerObject& object) {
            Resume(m_Manager, object);
            EndMoveSound(object);
        });
    }

private:
    AIChainGroups& Chains() { return *m_Manager.m_pChains; }
    // Gives null for a missing chain and for a held one. The commands of this class go through it,
    // so a hold by an attribute isn't overruled.
    AIChain* FindFree(std::size_t place) {
        AIChain* const chain = Chains().FindChain(m_nKey, place);
        return chain && !IsHeld(*chain) ? chain : nullptr;
    }
    void StopChain(std::size_t place) {
        AIChain* const chain = FindFree(place);
        if (!chain) return;
        chain->moveState = 0;
        for (const AIChainLink& link : chain->links) {
            Stop(*link.object);
            EndMoveSound(*link.object);
        }
    }

    AIServerObjectManager& m_Manager;
    int m_nKey;
};

/// The last chain of a group has nobody to wait for.
void WalkOn(AIServerObjectManager& manager, int groupKey) {
    // Needs a group with at least one chain; CheckGroupGaps has made sure of that.
    AIChain& chain = *manager.m_pChains->FindChain(groupKey, 0);
    // A chain already walking isn't resumed again, and a breathing head keeps its chain waiting.
    if (IsHeld(chain) || chain.moveState == 1 || manager.m_pChains->IsHeadBreathing()) return;
    chain.moveState = 1;
    manager.m_pChains->ForEachMember(groupKey, 0, [&](AIServerObject& object) { Resume(manager, object); });
}

/// What happens at the gap in front of a chain; the first one looks behind itself. False ends the check.
bool CheckGap(AIServerObjectManager& manager, int groupKey, std::size_t place) {
    const std::vector<AIChain>& chains = *manager.m_pChains->FindGroup(groupKey);
    // Places 0 and 1 look at the same gap, the one between the first two chains, but decide
    // differently below.
    const std::size_t rear = std::max<std::size_t>(place, 1);
    if (rear >= chains.size()) return true;
    // Ends the check for the chains farther ahead as well, since CheckGroupGaps returns on false.
    if (IsHeld(chains[rear]) || IsHeld(chains[rear - 1])) return false;

    // The two monsters that face each other across the gap; both chains must have links.
    AIServerObject& behind = *chains[rear].links.front().object;
    AIServerObject& ahead = *chains[rear - 1].links.back().object;
    const AIServerObject::PathQuery path = ahead.QueryPathTo(behind.GetPosition());
    // A path that isn't found counts as length 0 and therefore as near. A monster behind that
    // isn't announced yet doesn't attract.
    const bool isNear = (path.found ? path.length : 0) < ahead.m_fMagnetRange && behind.m_bAnnounced;
    const bool isSameKind = behind.m_nRuleKey == ahead.m_nRuleKey;
    const bool behindCatchesUp = behind.m_eBehaviorState == kAIStateOneWayInChain;
    const bool bothCatchUp = behindCatchesUp && ahead.m_eBehaviorState == kAIStateOneWayInChain;

    Gap gap(manager, groupKey);
    if (!isNear) {
        gap.ResumeRear(place);
    } else if (place == 0 ? behindCatchesUp : isSameKind && bothCatchUp) {
        gap.CatchUp(rear);
    } else if (isSameKind) {
        gap.PullFront(rear);
    } else {
        // Near but of different kinds: nothing draws them together, so both chains walk on unless
        // held.
        gap.ResumeRear(rear);
        gap.ResumeChain(rear - 1);
    }
    return true;
}

}  // namespace

void AIServerObjectManager::CheckGroupGaps(int groupKey, int chain) {
    // Runs from the given chain to the front, so a chain called back by the gap behind it is
    // already marked when its own turn comes.
    for (int place = chain; place >= 0; --place) {
        // Fetched anew for each place, because the commands of the last one may have ended
        // monsters and with them chains.
        const std::vector<AIChain>* const chains = m_pChains->FindGroup(groupKey);
        if (!chains) return;
        if (chains->size() == 1) return WalkOn(*this, groupKey);
        if (!CheckGap(*this, groupKey, static_cast<std::size_t>(place))) return;
    }
}

// --- Chains that touch

void AIChainGroups::JoinChains() {
    if (m_mapGroups.empty()) return;
    m_nGroupCursor = m_mapGroups.begin()->first;
    for (auto group = m_mapGroups.begin(); group != m_mapGroups.end();) {
        const int key = group->first;
        // Touching chains are merged first, which also collects the runs that ResolveRuns then
        // judges.
        if (JoinGroup(key)) {
            const AIChain* const first = FindChain(key, 0);
            if (ResolveRuns(key, first ? first->links.front().object->m_nMinRunLength : 0)) {
                // Deaths may have split or removed groups, so the old iterator is dropped. The
                // search goes on at m_nGroupCursor, or at the next group if that one is gone.
                group = m_mapGroups.lower_bound(m_nGroupCursor);
                continue;
            }
            if (const std::vector<AIChain>* const chains = FindGroup(key))
                m_Manager.CheckGroupGaps(key, static_cast<int>(chains->size()) - 1);
        }
        // Searches by key instead of advancing the iterator, since the group may have been erased
        // meanwhile.
        group = m_mapGroups.upper_bound(key);
    }
}

bool AIChainGroups::JoinGroup(int groupKey) {
    int joins = 0;
    // The place moves on only when nothing was joined: after a merge the longer chain has a new
    // end, which may touch the next chain at once.
    for (std::size_t place = 0; const AIChain* const rear = FindChain(groupKey, place + 1);) {
        const AIServerObject& ahead = *FindChain(groupKey, place)->links.back().object;
        const AIServerObject& behind = *rear->links.front().object;
        const float spacing = behind.m_fLinkSpacing + GetPhaseSpacing(ahead);
        // A held chain behind can't join. A held one in front can, and MergeChains then lets its
        // state win.
        if (IsHeld(*rear) || !behind.m_bAnnounced || GetGap(ahead, behind) >= spacing) {
            ++place;
            continue;
        }
        // Shown before the merge, after which these references into the old chains must not be
        // used.
        ShowJoin(behind);
        ShowJoin(ahead);
        SendPlaySound("ZumaRule_Join", ahead.m_hObject);
        // The number of the join becomes the key of its run; number 0 also clears the runs of the
        // group before.
        MergeChains(groupKey, place, joins++);
    }
    return joins > 0;
}

void AIChainGroups::MergeChains(int groupKey, std::size_t chain, int run) {
    std::vector<AIChain>& chains = *FindGroup(groupKey);
    AIChain& front = chains[chain];
    // Taken out of the list first, so its links survive the erase below.
    const AIChain rear = std::move(chains[chain + 1]);
    const bool byBarrier = front.links.back().object->m_eBehaviorState == kAIStateOneWayInChain;
    const bool isLocked = byBarrier && IsHeadBreathing();
    // Says whose state the joined chain takes. Normally the front adopts that of the rear; a held
    // front keeps its own and the rear adapts. With a held front at 0 and a rear at 1, the new
    // state is 0 and the rear's monsters are stopped.
    const bool frontStays = !byBarrier && IsHeld(front);
    const int oldState = frontStays ? rear.moveState : front.moveState;
    const int newState = frontStays ? front.moveState : rear.moveState;
    if (byBarrier) SendJumaBackSound(kMoveSound, rear.links.front().object->m_hObject, false);

    if (run == 0) m_mapAttributeRuns.clear();
    // Must run while both sides are still apart, since it reads outwards from the joint.
    CollectRun(front, rear, byBarrier, run);

    // The walking comes last: it may end a monster, and split the new chain.
    std::vector<int> movers;
    // Remembers indices instead of pointers, because a monster may be gone by the time its turn
    // comes.
    for (const AIChainLink& link : frontStays ? rear.links : front.links) movers.push_back(link.object->GetAIIndex());
    front.moveState = isLocked ? 0 : newState;
    front.links.insert(front.links.end(), rear.links.begin(), rear.links.end());
    // The erased element lies behind front, so that reference stays valid.
    chains.erase(chains.begin() + static_cast<std::ptrdiff_t>(chain) + 1);
    Renumber(chains, chain);

    if (isLocked)
        for (const AIChainLink& link : front.links) Stop(*link.object);
    // If the state doesn't change, the monsters already do the right thing, except after a barrier
    // join, where they are resumed in any case.
    if (isLocked || (!byBarrier && newState == oldState)) return;
    for (const int index : movers) {
        // Finds nothing for a monster that an earlier command has ended or taken out of the group.
        AIServerObject* const object = FindLinked(groupKey, index);
        if (!object) continue;
        if (byBarrier || newState == 1)
            Resume(m_Manager, *object);
        else if (newState == 2)
            PullBack(m_Manager, *object, object->m_fPullSpeedRate);
        else
            Stop(*object);
    }
}

/// Those of one kind on both sides of the joint.
void AIChainGroups::CollectRun(const AIChain& front, const AIChain& rear, bool byBarrier, int run) {
    const AIChainLink& first = rear.links.front();
    const int kind = byBarrier ? first.barrierStage : first.attributeKind;
    // Stage 0 means no barrier, so there is nothing to match.
    if (byBarrier && kind == 0) return;
    const auto isOther = [&](const AIChainLink& link) {
        const AIServerObject& object = *link.object;
        // A monster that isn't announced yet breaks the run even if its kind fits.
        return (byBarrier ? object.m_nBarrierStage : object.m_nRuleKey) != kind || !object.m_bAnnounced;
    };
    std::vector<int> members;
    const auto collect = [&](const auto& links) {
        for (const AIChainLink& link : links) {
            if (isOther(link)) break;
            members.push_back(link.object->GetAIIndex());
        }
    };
    collect(rear.links);
    // The kind is that of the first monster behind the joint; if that one doesn't count, there is
    // no run at all.
    if (members.empty()) return;
    // Reads the front from the joint backwards. With kinds 1, 2, 2 in front and 2, 2, 3 behind,
    // the run has four members; if the front ended in 3, it would have two.
    collect(std::views::reverse(front.links));
    m_mapAttributeRuns[run] = std::move(members);
}

// --- Those of one kind that have met

bool AIChainGroups::ResolveRuns(int groupKey, int minimum) {
    if (!FindGroup(groupKey)) return false;
    bool hasResolved = false;
    const std::map<int, std::vector<int>> runs = m_mapAttributeRuns;  // a death may end the round, and them with it
    for (const auto& [run, members] : runs) {
        const int count = static_cast<int>(members.size());
        // Too short a run does nothing, and its members live on.
        if (count < minimum) continue;
        int reward = 0, kind = 0;
        bool isFirst = true;
        std::vector<int> sorted = members;
        // They die in the order of their AI indices, not in that of the chain.
        std::ranges::sort(sorted);
        for (const int index : sorted) {
            AIServerObject* const object = FindLinked(groupKey, index);
            if (!object) continue;
            object->m_bRestrictDamage = true;
            // The first one still there sets the kind for the clients and starts the stop effect.
            if (std::exchange(isFirst, false)) {
                if (object->m_nRuleKey == kAttributeStop)
                    SendToClient(Pack(MSG_SC_JUMA_STOPEFFECT,
                                      GAMEPROTO_SC_STOPEFFECT{.m_bFlag = true, .m_hObject = object->m_hObject}),
                                 {});
                // Barrier kinds follow the attributes: stage 2 becomes 7 and is sent as 6, as the
                // message counts from 0.
                kind = object->m_nBarrierStage != 0 ? object->m_nBarrierStage + kFirstBarrierKind : object->m_nRuleKey;
            }
            // Overwritten in each round, so the last member found sets the reward for the whole
            // run.
            reward = TruncateToInt32(object->GetAIData().fKillExperience);
            if (object->m_nRuleKey == kAttributeBackStep) object->m_bSlowedByRun = true;
            LetDie(*object, kDamageChainRun);
            if (object->m_nHealth > 0) object->m_bRestrictDamage = false;  // something has protected it
        }
        // The tenth is cut to a whole number before it is multiplied: a reward of 55, a bonus of 2
        // and 4 members give 5 * 2 * 4 = 40, while the run reward below is 4 * 55 = 220.
        const int score =
            TruncateToInt32(1.0 * g_pCharacterMgr->GetBonusPerPlayerNum(0) * TruncateToInt32(reward * 0.1) * count);
        m_nRunReward = TruncateToInt32(1.0 * count * reward);
        SendToClient(Pack(MSG_SC_JUMASCORE_INFO, GAMEPROTO_SC_JUMASCORE{.m_nCount = static_cast<std::uint8_t>(count),
                                                                        .m_nScore = score,
                                                                        .m_nKind = static_cast<std::int8_t>(kind - 1)}),
                     {});
        // Every player who can earn gets the full count; it isn't shared out.
        for (int slot = kFirstAIModeSlot; slot <= kLastAIModeSlot; ++slot)
            if (CCharacter* const player = g_pCharacterMgr->GetCharacter(slot); player && CanEarn(slot))
                player->m_tScore[kScoreRunKills] += count;
        hasResolved = true;
    }
    return hasResolved;
}

// --- Barriers

void AIServerObjectManager::ForwardDamageToHead(HOBJECT attacker, int, int amount, int groupKey) {
    // The damage goes to the first monster of the group's first chain; without a chain it is
    // dropped.
    const AIChain* const first = m_pChains->FindChain(groupKey, 0);
    if (!first) return;
    DamageStruct hit{.m_fDamageAmount = static_cast<float>(amount),
                     .m_tWeaponType = kScriptedHit,
                     .m_eDamageType = kDamageExplosion,
                     .m_bNoDamageNotice = true};
    first->links.front().object->ApplyDamage(attacker, hit);
}

void AIServerObjectManager::KillBarrierStage(int stage) {
    if (m_pChains->m_mapGroups.empty()) return;
    const int key = m_pChains->m_mapGroups.begin()->first;
    bool hasHit = false;
    for (const int index : m_pChains->GetMembersOfFirstGroup()) {
        // Looked up one by one, since an earlier kill may have removed others from the group.
        AIServerObject* const object = m_pChains->FindLinked(key, index);
        if (!object || object->m_nBarrierStage != stage) continue;
        Slay(*object, kDamageBarrierStage);
        hasHit = true;
    }
    // The head is fetched after the kills, as it may have been among them. Without a hit the gaps
    // haven't changed and aren't checked.
    const AIServerObject* const head = hasHit ? GetGroupHead() : nullptr;
    if (head) CheckGroupGaps(head->m_nSpawnNodeId, static_cast<int>(m_pChains->GetFirstGroup()->size()) - 1);
}

// --- How they die

void Slay(AIServerObjectBase& object, std::int32_t damageType) {
    // Kills directly, without a hit that something could ward off, unlike LetDie.
    object.Kill(kKilledByLevel, nullptr, damageType, kScriptedHit);
}

void LetDie(AIServerObject& object, std::int32_t damageType) {
    // Sends a hit that matches the monster's health, so it takes the usual way of damage and may
    // be survived; ResolveRuns checks the health afterwards.
    SendFatalHit(object, object.m_hObject,
                 {.m_fDamageAmount = GetFatalDamage(object.m_nHealth),
                  .m_tWeaponType = GetWeaponIdInHand(object),
                  .m_eDamageType = damageType});
}
