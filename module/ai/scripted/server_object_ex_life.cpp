// The life of a monster that a script describes: spawn, hits, phases and death.

#include "ai/fight_tools.h"
#include "ai/manager/object_manager.h"
#include "ai/scripted/controller_ex.h"
#include "ai/scripted/inventory.h"
#include "ai/scripted/server_object_ex.h"
#include "ai/scripted/weapon.h"
#include "ai/skills/parked_monsters.h"
#include "ai/unarmed_hits.h"
#include "character/character_mgr.h"
#include "character/damage_types.h"
#include "data/ai_tables.h"
#include "protocol/object_messages.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/math.h"
#include "shell/numbers.h"
#include "shell/senders.h"
#include "world/level_object.h"

#include <algorithm>

namespace {

enum PhaseTrigger : int { kByHealth = 0, kByRoundTime = 2 };

void BeginLifeOf(AIServerObjectEx& monster) {
    monster.BeginLife();
    if (IsParked(monster)) Wake(monster);
    // GetWayStart compares this field with the same product of scale and height, so right after a
    // spawn the two are equal and a path starts at the monster's feet.
    monster.m_fHoverHeight = monster.m_fScale * kMonsterHeight;
    // AnnounceDeath lets one message through until this is cleared, so without the line a reused
    // monster would die unannounced in its next life.
    monster.m_bDeathAnnounced = false;
    monster.m_bStateFlag = false;
    monster.m_hPendingTarget = {};
    monster.m_pInventory->ResetFireRates();  // its weapons are as the script has made them
}

// Health counts downwards and round time upwards, and both comparisons include the threshold
// itself. Without a round manager no time is reached, and a trigger that is neither of the two
// never fires, so CheckPhase takes such a monster no further than from phase 0 to phase 1.
bool IsReached(const AIServerObjectEx& monster, int threshold) {
    switch (monster.m_nPhaseTrigger) {
        case kByHealth: return monster.m_nHealth <= threshold;
        case kByRoundTime: return g_pRoundMgr && static_cast<float>(threshold) <= g_pRoundMgr->m_fRoundPlayTime;
        default: return false;
    }
}

void SendPhaseNotice(const AIServerObjectEx& monster) {
    TellRule(Pack(AIPhaseMessage{.m_nPhase = monster.m_nPhase, .m_nAIKind = monster.GetAIKind()}), monster.m_hObject);
}

/// One at most; the others wait for the next hit.
void CallHPCallback(AIServerObjectEx& monster) {
    // The search goes by the order of the list, not by health. With entries at 500 and 800 added
    // in that order, a hit that leaves 400 calls the one at 500, and the next hit calls the one at
    // 800.
    const auto due = std::ranges::find_if(monster.m_HPCallbacks, [&](const AIServerObjectEx::HPCallback& entry) {
        return entry.health >= monster.m_nHealth;
    });
    if (due == monster.m_HPCallbacks.end()) return;
    // Moved into a local because the erase destroys the entry, and because the callback may add
    // entries to the same list while it is still running.
    const std::function<void()> callback = std::move(due->callback);
    monster.m_HPCallbacks.erase(due);  // before the call, which may hurt the monster again
    callback();
}

/// The first one who hurts it becomes its target.
void TurnOnAttacker(AIServerObjectEx& monster, HOBJECT attacker, const DamageStruct& hit) {
    const HOBJECT blamed = monster.ResolveTarget(attacker, hit);
    if (!blamed) return;
    // A pending target that is already there stays, however many others hit later; OnTargetLost
    // and a new life clear it.
    if (!monster.m_hPendingTarget) monster.m_hPendingTarget = blamed;
    AIObjectControllerEx* const controller = monster.GetController();
    if (!monster.GetTargetHandle() && controller)
        controller->SetTarget(blamed, static_cast<int>(g_pCommon->Flags(blamed, FlagWord::Kind)));
}

void AnnounceDeath(AIServerObjectEx& monster, HOBJECT killer, const DamageStruct& hit) {
    // This runs after every hit, so it has to pass over monsters that are still alive as well as
    // bodies that are hit again.
    if (monster.m_bAlive || monster.m_bDeathAnnounced) return;
    monster.m_bDeathAnnounced = true;
    const bool isSpecial = hit.m_eDamageType == kDamageLineEnd || hit.m_tWeaponType == kScriptedHit;
    TellRule(Pack(MonsterDiedMessage{.m_hKiller = killer,
                                     .m_bAtFinish = monster.HasReachedFinish(),
                                     .m_bSpecialKill = isSpecial,
                                     .m_nAIIndex = monster.GetAIIndex()}),
             monster.m_hObject);
}

}  // namespace

// --- From the pool and back

void AIServerObjectEx::LoadKindRecord() {
    constexpr int kFirstThought = 500;                   // ms
    constexpr AIStrengthRow kAsItStands{1, 1, 1, 1, 1};  // scripts have grades of their own
    // The qualified name calls the base version directly and passes by any override in the
    // controller's own class.
    if (m_pController) m_pController->AIObjectController::ChangeState(kAIStateMove);
    RestartOwnTimer(m_pTimer[kThinkTimer], kFirstThought);
    const auto type = FindAIObjectTypeRow(m_nKindId);
    if (!type) PrintLog(PrintLevel::Error, "%s: host table 22 has no row %d", m_strScriptClass, m_nKindId);
    // A missing row is logged but does not stop the load: a default row is applied in its place,
    // so the fields do not keep the values of an earlier kind.
    ApplyTypeRow(type.value_or(AIObjectTypeRow{}), kAsItStands);
    m_AIData.fRangeScale = 1;
    m_bStateFlag = false;
}

void AIServerObjectEx::SpawnAt(std::uint16_t weaponId, int spawnNode) {
    AIServerObject::SpawnAt(weaponId, spawnNode);
    BeginLifeOf(*this);
    m_hTarget = {};
    LTRotation rotation;
    // The facing is read back from the engine object after the base spawn, so it agrees with the
    // rotation the object really has.
    g_pServer->GetRotation(m_hObject, rotation);
    SetFacing(GetRotationForward(rotation));
    OnPhaseReset();
    m_bFlatFacing = false;
    m_vSurfaceNormal = {0, 1, 0};
}

void AIServerObjectEx::OnSpawn(const LTVector& position, const LTRotation& rotation, int value) {
    BeginLifeOf(*this);
    m_pCurrentNode = nullptr;
    m_bFirstSpawn = false;
    SetVelocityToward(position, 0);
    // The ground point serves as respawn place and last position alike, and the engine object is
    // moved to it next, so all three agree when the life begins.
    m_vRespawnPos = m_vLastPos = FindGroundPoint(position, false);
    g_pServer->SetPosition(m_hObject, m_vRespawnPos);
    SetFacing(GetRotationForward(rotation));
    if (m_pOwnerManager) m_pOwnerManager->InsertIntoGrid(this);
    RestartOwnTimer(m_pTimer[kAttackIntervalTimer], m_nAttackInterval);

    const auto model = FindAIModelRow(m_nAIKind);
    const auto type = FindAIObjectTypeRow(m_nKindId);
    // Without both rows the monster is not marked as spawned here, and neither the phase reset,
    // the script's respawn call nor the controller reset takes place.
    if (!model || !type) return;
    ApplySpawnRows(*model, *type);
    SetSpawned(true);
    if (type->bHitCap) StartHitCap(type->nHitCapTime);
    ClearSlowEffects();
    m_nSpawnNodeId = value;
    m_bRuleActive = true;
    m_bRemovedFromMap = false;
    m_bSendMakeRot = false;
    SetHoldsGroupPause(false);

    OnPhaseReset();
    CallScriptRespawn();
    if (m_pController) m_pController->Reset();
    if (m_bBlastTest && m_pOwnerManager) m_pOwnerManager->AddToSphereResults(m_nAIIndex);
    m_eKillCause = 0;
}

void AIServerObjectEx::Reset() {
    constexpr float kUsualRadius = 60;
    WithLife::Reset();
    m_nThinkInterval = 0;  // its state machine and its tree count the time of each update
    m_fBodyRadius = kUsualRadius;
}

/// Its weapons, its phases and what waits for its health belong to the object and stay.
void AIServerObjectEx::ResetForReuse() {
    m_pInventory->EndAll();
    AIServerObject::ResetForReuse();
    if (m_pController) m_pController->Reset();
    if (AIObjectControllerEx* const controller = GetController()) controller->DropPatternStates();
}

void AIServerObjectEx::Update() {
    // Whatever happens may end the round, and then it waits in its pool, or is another one already.
    const SameLife sameLife(*this);
    // Read before the base update, since the steps after it need the length of this frame and the
    // object may have been given back by then.
    const float seconds = g_pServer->FrameTime(m_hObject);
    AIServerObject::Update();
    if (!sameLife || IsParked(*this)) return;
    // One phase at most per update. If a single hit takes the health below two thresholds, the
    // second phase follows in the next update, so the script sees each change and none is skipped.
    if (CheckPhase()) {
        OnPhaseChanged(m_nPreviousPhase, m_nPhase);
        // Stored after the call, which still needs the phase that was left as well as the new one.
        m_nPreviousPhase = m_nPhase;
        SendPhaseNotice(*this);
    }
    if (!sameLife) return;
    OnUpdate(seconds);
    if (sameLife) m_pInventory->Update(seconds);
}

// --- Hits and targets

void AIServerObjectEx::FollowUpHit(HOBJECT attacker, const DamageStruct& hit) {
    const SameLife sameLife(*this);
    // The order matters: the health callback comes first and may end this life, in which case
    // nothing else may touch the monster. The controller hears of the hit even when it was fatal,
    // a dead monster takes no new target, and the death is announced last.
    CallHPCallback(*this);
    if (!sameLife) return;
    if (AIObjectControllerEx* const controller = GetController()) controller->OnDamaged(attacker, &hit);
    if (m_bAlive) TurnOnAttacker(*this, attacker, hit);
    AnnounceDeath(*this, attacker, hit);
}

HOBJECT AIServerObjectEx::ResolveTarget(HOBJECT attacker, const DamageStruct& hit) {
    CCharacter* const character = attacker ? g_pCharacterMgr->GetCharacterByHandle(attacker) : nullptr;
    if (!character || !character->m_bAlive) return {};
    const HOBJECT blamed = character->GetRetaliationObject(attacker, hit);
    // Someone who can't be targeted is not blamed in person, but if the character names another
    // object for retaliation, that object is still returned.
    return blamed == attacker && !character->CanBeTargeted() ? HOBJECT{} : blamed;
}

void AIServerObjectEx::OnTargetLost(HOBJECT target, int reason) {
    // For other reasons both the target and the pending target stay as they are.
    if (!IsOneOf(reason, 0, 1, 4, 5, 12, 14)) return;
    if (target == m_hPendingTarget) m_hPendingTarget = {};
    AIObjectControllerEx* const controller = GetController();
    if (target == m_hTarget && controller) controller->ClearTarget();
}

bool AIServerObjectEx::CompareAggro(HOBJECT present, HOBJECT other) {
    const auto find = [this](HOBJECT character) {
        return std::ranges::find(m_listPlayerInfo, character, &PlayerInformation::hCharacter);
    };
    const auto a = find(present), b = find(other);
    // True only if both have an entry and the other has done strictly more damage. At 300 against
    // 300 the present target stays; at 300 against 301 the other one wins.
    return a != m_listPlayerInfo.end() && b != m_listPlayerInfo.end() && a->nDamage < b->nDamage;
}

void AIServerObjectEx::AddAllPlayersAsAggroCandidates() {
    for (CCharacter* const character : g_pCharacterMgr->GetSlots())
        if (character && !character->m_bIgnoredByAI) AddPlayerInfo(character);
}

void AIServerObjectEx::AddHPCallback(int percent, std::function<void()> callback) {
    // The percentage is taken of the health at the time of this call, not of a maximum, and the
    // fraction is dropped: 50 percent of 1999 gives 999. Called on a wounded monster, it gives a
    // lower threshold.
    m_HPCallbacks.push_back({TruncateToInt32(m_nHealth * (percent / 100.0)), std::move(callback)});
}

// --- Phases

bool AIServerObjectEx::CheckPhase() {
    // Phase 0 is left at once, without a threshold. After that the entry of the next phase
    // decides, so entries 0 and 1 are not consulted here. With four entries, phase 3 is the last,
    // because entry 4 doesn't exist.
    if (m_nPhase != 0) {
        const auto next = static_cast<std::size_t>(m_nPhase) + 1;
        if (next >= m_PhaseThresholds.size() || !IsReached(*this, m_PhaseThresholds[next])) return false;
    }
    ++m_nPhase;
    return true;
}

void AIServerObjectEx::SetHPTrigger(int phase, int value) {
    const auto place = static_cast<std::size_t>(phase);  // a negative one is beyond the list
    if (place >= m_PhaseThresholds.size()) return;
    // The trigger has to be chosen before this call, as it decides how the value is read. By
    // health, 25 at a current health of 50000 is stored as 12500; by round time, the value is
    // stored unchanged. The list must have its size already, because a phase beyond it is ignored.
    if (m_nPhaseTrigger == kByHealth) m_PhaseThresholds[place] = TruncateToInt32(m_nHealth * (value / 100.0));
    if (m_nPhaseTrigger == kByRoundTime) m_PhaseThresholds[place] = value;
}

// --- Death

void AIServerObjectEx::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    const SameLife sameLife(*this);
    // The attack is stopped while the weapon is still certain to belong to this life; the base
    // call below may end the round.
    if (m_pCurrentWeapon && m_pCurrentWeapon->IsAttacking())
        m_pCurrentWeapon->StopAttack(m_pCurrentWeapon->GetAttackIndex());
    AIServerObject::OnDeath(killer, blow);
    if (!sameLife) return;  // that has ended the round
    if (AIObjectControllerEx* const controller = GetController()) controller->OnOwnerDeath();
}

void AIServerObjectEx::KillSelf() {
    // There is no killer, and AnnounceDeath counts this damage type as a special kill.
    SendFatalHit(*this, {}, {.m_fDamageAmount = 100000, .m_tWeaponType = 0, .m_eDamageType = kDamageLineEnd});
}

void AIServerObjectEx::SyncToClient(HCLIENT client) {
    AIServerObject::SyncToClient(client);
    if (m_bAlive) return;
    MessageWriter notice = Pack(MSG_SC_AI2MODE_DEADAI);
    // Kind before index, each as 32 bits: the reader has to take them in the same order and width.
    notice.WriteBits(static_cast<std::uint32_t>(GetAIKind()), 32);
    notice.WriteBits(static_cast<std::uint32_t>(GetAIIndex()), 32);
    SendToClient(notice, {});
}
