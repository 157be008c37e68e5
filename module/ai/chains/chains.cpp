/*
 * Keeps the monsters of each spawn node in an ordered list of chains and cuts or renumbers these
 * as monsters leave. LoadRules must run before Insert, which uses the skill list read there to
 * give each monster its kind. Split and Remove both cut through Unlink, which renumbers the chains
 * from the cut on. They drop a chain without links and a group without chains, and the lookups
 * rely on that when they take front() or back() unchecked. UpdateRules and UpdateWalking are the
 * steps that take the frame time.
 */
#include "ai/chains/chains.h"

#include "ai/chains/attributes.h"
#include "ai/chains/chain_steps.h"
#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "ai/skills/skill_list.h"
#include "ai/states/controller.h"
#include "character/damage_types.h"
#include "data/ai_tables.h"
#include "script/script_host.h"

#include <algorithm>
#include <iterator>

namespace {

// Phases 0 to 2 each pick one entry of a record's anChainTuningIds.
constexpr int kHeadPhases = 3;
// Whether a monster that left from the end of its chain had others in front of it or was alone.
constexpr int kLeftAsLast = 1, kLeftAsOnly = 2;

/// A monster's kind is that of the first skill in the rule's list that it has.
int FindAttributeKind(const AIServerObject& object, const std::vector<int>& skills) {
    // 0 stands for no kind: no skill list, or none of the listed skills. The order of the list
    // decides, so with 7 before 9 a monster that has both gets the kind of 7.
    if (!object.m_pSkillList) return 0;
    for (const int id : skills)
        if (const Skill* const skill = object.m_pSkillList->GetSkill(static_cast<std::uint32_t>(id)))
            return JumaSkillToAttribute(skill->m_nType);
    return 0;
}

void Append(std::vector<AIChain>& chains, std::size_t chain, const AIChainLink& link) {
    AIServerObject& object = *link.object;
    object.m_nChainIndex = static_cast<int>(chain);
    // Taken before push_back, so the size is the new place: the third link gets 2.
    object.m_nLinkIndex = static_cast<int>(chains[chain].links.size());
    chains[chain].links.push_back(link);
}

/// The part behind the link becomes a chain of its own.
void Unlink(std::vector<AIChain>& chains, std::size_t place, std::vector<AIChainLink>::iterator link) {
    // Fetched first, because the erase below makes `link` invalid.
    AIServerObject& object = *link->object;
    AIChain& chain = chains[place];
    const bool isFirst = link == chain.links.begin();
    // The rear takes over state, hold and start time, so a held part stays held for the rest of
    // the same time.
    AIChain rear{.moveState = chain.moveState, .hold = chain.hold, .links = {}, .holdStart = chain.holdStart};
    rear.links.assign(std::next(link), chain.links.end());
    // The link itself ends up in neither part: cutting B out of A B C D leaves A here and C D in
    // the rear.
    chain.links.erase(link, chain.links.end());
    const auto position = chains.begin() + static_cast<std::ptrdiff_t>(place);
    if (rear.links.empty()) {
        object.m_nLeftChainIndex = static_cast<int>(place);
        // There is no rear to point to, so the index becomes -1 and the old place is kept in
        // m_nLeftChainIndex. Split reads both.
        object.m_nChainIndex = -1;
        object.m_eChainLeave = isFirst ? kLeftAsOnly : kLeftAsLast;
        if (isFirst) chains.erase(position);
    } else if (isFirst) {
        // The rear takes the same place, so the object's chain index already names it.
        chain = std::move(rear);
    } else {
        // From here on the index names the rear, although the object is no longer in it. `chain`
        // mustn't be used after the insert, which may move the whole vector.
        object.m_nChainIndex = static_cast<int>(place) + 1;
        chains.insert(position + 1, std::move(rear));
    }
    // Starts at the cut, since chains before it keep their numbers. The object that left is in no
    // chain now, so its marks survive this.
    Renumber(chains, place);
}

}  // namespace

// If `first` is the size of the list, as after the last chain was erased, nothing happens. Link
// numbers start at 0 in each chain.
void Renumber(std::vector<AIChain>& chains, std::size_t first) {
    for (std::size_t chain = first; chain < chains.size(); ++chain)
        for (int place = 0; const AIChainLink& link : chains[chain].links) {
            link.object->m_nChainIndex = static_cast<int>(chain);
            link.object->m_nLinkIndex = place++;
        }
}

AIChainGroups::AIChainGroups(AIServerObjectManager& manager) : m_Manager(manager) {}
AIChainGroups::~AIChainGroups() = default;

// --- The rule

void AIChainGroups::LoadRules() {
    GetScriptInt("JumaRulePatternNum", m_nJumaRulePatternNum);
    GetScriptInt("JumaRuleNumPerPattern", m_nJumaRuleNumPerPattern);
    GetScriptInt("JumaRuleRefreshAI", m_nJumaRuleRefreshAI);
    GetScriptFloat("JumaRuleDamageRate", m_fJumaRuleDamageRate);
    GetScriptFloat("JumaRuleStartPatternTime", m_fJumaRuleStartPatternTime);

    const std::optional<AIChainRow> row = FindAIChainRow(0);
    m_nGroupReturnPoint = row ? row->nReturnPoint : 0;
    // Without row 0 the return point becomes 0, but the weapon and the skill list keep their
    // former values.
    if (!row) return;
    m_Manager.m_nChainWeaponId = row->nChainWeaponId;
    m_vecAttributeSkillIds = row->vecAttributeSkills;
}

// Clears what a running fight has built up. The values read by LoadRules stay, so they needn't be
// loaded again.
void AIChainGroups::ResetRules() {
    m_nRunReward = m_nEntryBoostSeconds = 0;
    m_fEntryBoostTimer = 0;
    m_bEntryBoostActive = false;
    m_bGroupPause = m_bSpecialSpawned = false;
    m_fGroupPauseTimer = 0;
    m_bPatternEnabled = m_bPatternPhase = m_bPatternComplete = m_bPatternChoose = false;
    m_nPatternSpawnCount = 0;
    m_nPatternEndRow = m_nPatternNextRow = m_nPatternPointIndex = 0;
    m_vecPatternPoints.clear();
    m_bHeadPhaseChange = m_bAfterRestart = m_bHeadPaced = false;
    m_fHeadRestartTimer = m_fHeadPaceTimer = 0;
}

/// What was under way with the old chains ends with them, or the next boss would wait for ever.
void AIChainGroups::ClearGroups() {
    m_mapGroups.clear();
    m_vecHeldChains.clear();
    m_mapAttributeRuns.clear();
    ResetRules();
}

void AIChainGroups::UpdateRules(float seconds) {
    UpdateHeadRestart(seconds);
    UpdatePatterns();
    UpdateEntryBoost(seconds);
    // Chains are joined only in frames without a group pause; otherwise the pause itself is moved
    // on.
    if (m_bGroupPause)
        UpdatePause(seconds);
    else
        JoinChains();
}

void AIChainGroups::UpdateWalking(float seconds) {
    // Distances come first, so a monster released by the second call is first checked against its
    // neighbour in the next frame.
    KeepDistances();
    UpdateStartJumaAI(seconds);
}

// --- Who is in a chain

void AIChainGroups::TakePhaseValues(AIServerObject& object, const AICreateRecord& row) {
    // Without a boss at the head the phase is 0, so the first tuning row applies. A phase out of
    // range or a missing row leaves the monster's own values.
    const int phase = m_Manager.GetGroupHeadPhase();
    if (phase < 0 || phase >= kHeadPhases) return;
    const std::optional<AIChainRow> values = FindAIChainRow(row.anChainTuningIds[static_cast<std::size_t>(phase)]);
    if (!values) return;
    object.m_fMoveSpeed = object.m_AIData.fMoveSpeed = values->fEntryMoveSpeed;
    object.m_fBaseMoveSpeed = values->fBaseMoveSpeed;
    object.m_fPullSpeedRate = values->fPullSpeedRate;
    object.m_fPhaseValue1 = values->fPhaseValue1;
    object.m_nMinRunLength = values->nMinRunLength;
    object.m_fMagnetRange = values->fMagnetRange;
    object.m_fLinkSpacing = values->fLinkSpacing;
    object.m_fEndDamage = values->fEndDamage;
    object.m_fAnimRate = 1;
    // This one belongs to all the groups, not to the monster, so the latest inserted with a row
    // sets it.
    m_nEntryBoostSeconds = values->nEntryBoostTime;
}

void AIChainGroups::Insert(AIServerObject& object, const AICreateRecord& row) {
    object.m_nChainValue = row.nTimeValue;
    // Must come before the group is created below: it asks for the head of the first group, which
    // takes the front chain and its front link unchecked.
    TakePhaseValues(object, row);

    std::vector<AIChain>& chains = m_mapGroups[object.m_nSpawnNodeId];
    // A new time starts a new chain, unless the record has a barrier stage. Times 10, 10, 20
    // without a stage make chains of two and one; with a stage, the 20 joins the first two.
    // m_nCurrentWave is shared by all groups, so a record of another time in between also starts a
    // new chain.
    if (chains.empty() || (row.nTimeValue != m_nCurrentWave && row.nBarrierStage == 0)) chains.emplace_back();
    object.m_nRuleKey = FindAttributeKind(object, m_vecAttributeSkillIds);
    object.m_nBarrierStage = row.nBarrierStage;
    Append(chains, chains.size() - 1, {&object, object.m_nRuleKey, object.m_nBarrierStage});
    m_nCurrentWave = row.nTimeValue;
}

void AIChainGroups::Split(AIServerObject& object) {
    const auto group = m_mapGroups.find(object.m_nSpawnNodeId);
    if (group == m_mapGroups.end()) return;
    // An index of -1, from a monster that left at the end of a chain, becomes huge here and is
    // turned away by the size check.
    const auto place = static_cast<std::size_t>(object.m_nChainIndex);
    std::vector<AIChain>& chains = group->second;
    if (place >= chains.size()) return;
    const auto link = std::ranges::find(chains[place].links, &object, &AIChainLink::object);
    if (link == chains[place].links.end()) return;  // it has left already
    Unlink(chains, place, link);
    // Remembers the chain these two kinds act on: the rear, or the chain it left if there is no
    // rear. Out of the middle of chain 2 that is 3, off its end 2.
    if (IsOneOf(object.m_nRuleKey, kAttributeBackStep, kAttributeStop))
        m_vecHeldChains.push_back({group->first,
                                   object.m_nChainIndex != -1 ? object.m_nChainIndex : object.m_nLeftChainIndex,
                                   object.GetAIIndex()});
    // Comes after the entry above is added, so that EraseGroup takes that out too when the group
    // is gone.
    if (chains.empty()) EraseGroup(group->first);
}

// The key is taken by value, since callers pass it out of the very entry that is erased.
void AIChainGroups::EraseGroup(int groupKey) {
    m_mapGroups.erase(groupKey);
    std::erase_if(m_vecHeldChains, [=](const HeldChain& held) { return held.groupKey == groupKey; });
    m_nGroupCursor = groupKey;
}

void AIChainGroups::Remove(AIServerObject& object) {
    // Drops the entries this monster left behind when it was split off, even if it is in no chain
    // any more.
    std::erase_if(m_vecHeldChains, [&](const HeldChain& held) { return held.aiIndex == object.m_nAIIndex; });
    for (auto& [key, chains] : m_mapGroups)
        for (std::size_t place = 0; place < chains.size(); ++place) {
            // Searches all groups for the object itself and doesn't rely on its chain index, as
            // Split does.
            const auto link = std::ranges::find(chains[place].links, &object, &AIChainLink::object);
            if (link == chains[place].links.end()) continue;
            Unlink(chains, place, link);
            if (chains.empty()) EraseGroup(key);
            // The loops can't go on: Unlink has changed the list, and EraseGroup may have removed
            // the group that `key` and `chains` refer to.
            return;
        }
}

std::vector<int> AIChainGroups::GetWaiting() const {
    std::vector<int> waiting;
    for (const auto& [key, chains] : m_mapGroups)
        for (const AIChain& chain : chains)
            for (const AIChainLink& link : chain.links)
                if (!link.object->m_bAnnounced) waiting.push_back(link.object->GetAIIndex());
    return waiting;
}

bool AIChainGroups::HasChains(int groupKey) const { return m_mapGroups.contains(groupKey); }

AIServerObject* AIChainGroups::GetTail() const {
    // The last link of the last chain in the group with the lowest key.
    return m_mapGroups.empty() ? nullptr : m_mapGroups.begin()->second.back().links.back().object;
}

std::vector<AIChain>* AIChainGroups::FindGroup(int groupKey) {
    const auto group = m_mapGroups.find(groupKey);
    return group != m_mapGroups.end() ? &group->second : nullptr;
}

std::vector<AIChain>* AIChainGroups::GetFirstGroup() {
    return m_mapGroups.empty() ? nullptr : &m_mapGroups.begin()->second;
}

AIChain* AIChainGroups::FindChain(int groupKey, std::size_t chain) {
    std::vector<AIChain>* const chains = FindGroup(groupKey);
    // The pointer holds only until chains are added or removed, so callers that let monsters walk
    // look it up again.
    return chains && chain < chains->size() ? &(*chains)[chain] : nullptr;
}

AIServerObject* AIChainGroups::FindLinked(int groupKey, int aiIndex) const {
    const auto group = m_mapGroups.find(groupKey);
    if (group == m_mapGroups.end()) return nullptr;
    for (const AIChain& chain : group->second)
        for (const AIChainLink& link : chain.links)
            if (link.object->GetAIIndex() == aiIndex) return link.object;
    return nullptr;
}

std::vector<int> AIChainGroups::GetMembers(int groupKey, std::size_t chain) {
    // Gives indices, not pointers, so the list stays usable while members die or change chains. It
    // is empty if there is no such chain.
    std::vector<int> members;
    if (const AIChain* const found = FindChain(groupKey, chain))
        for (const AIChainLink& link : found->links) members.push_back(link.object->GetAIIndex());
    return members;
}

std::vector<int> AIChainGroups::GetMembersOfFirstGroup() {
    std::vector<int> members;
    if (const std::vector<AIChain>* const chains = GetFirstGroup())
        for (const AIChain& chain : *chains)
            for (const AIChainLink& link : chain.links) members.push_back(link.object->GetAIIndex());
    return members;
}

bool AIChainGroups::IsHeadBreathing() const {
    const AIServerObject* const head = m_Manager.GetGroupHead();
    // ResumeFirstGroupIfFree waits for this to end.
    return head && head->m_pCurrentSkill && head->m_pCurrentSkill->m_nType == kSkillFloorBreath;
}

void AIChainGroups::KillWalkers() {
    for (const int index : m_Manager.GetAIIndices()) {
        // Looked up by index each time, as a death may have changed what is there.
        auto* const monster = AsMonster(m_Manager.GetAIObject(index));
        if (!monster || monster->m_bBossHP || monster->m_eBehaviorState != kAIStateOneWayInChain) continue;
        // Set before the kill, so that it already applies when the monster dies.
        monster->m_bRemoveCorpseAtOnce = true;
        Slay(*monster, kDamageChain);
    }
}

// --- What others ask of the manager

AIServerObject* AIServerObjectManager::GetGroupHead() {
    // Only the very first link of the first group can be the head; a boss further back doesn't
    // count.
    const std::vector<AIChain>* const chains = m_pChains->GetFirstGroup();
    AIServerObject* const first = chains ? chains->front().links.front().object : nullptr;
    return first && first->m_bBossHP ? first : nullptr;
}

int AIServerObjectManager::GetGroupHeadPhase() {
    const AIServerObject* const head = GetGroupHead();
    // 0 stands both for no head and for a boss in its first phase.
    return head ? head->m_nPhaseValue : 0;
}

void AIServerObjectManager::SplitChain(AIServerObject* object) {
    if (object) m_pChains->Split(*object);
}
