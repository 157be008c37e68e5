// Whom a monster fights, and what a joining client learns of it.

#include "ai/animation_names.h"
#include "ai/fight_tools.h"
#include "ai/level/map_object_registry.h"
#include "ai/manager/object_manager.h"
#include "ai/path_tools.h"
#include "ai/states/controller.h"
#include "character/character_mgr.h"
#include "character/find_character.h"
#include "character/senders.h"
#include "data/ai_tables.h"
#include "engine/host_table.h"
#include "nav/nav_mesh_manager.h"
#include "protocol/ai.h"
#include "protocol/monster_notices.h"
#include "rules/ai_levels.h"
#include "rules/participants.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

// The result points into m_listPlayerInfo, so adding or removing a record can invalidate it. A
// null character gives null, which lets callers test the result alone.
PlayerInformation* FindRecord(AIServerObject& monster, const CCharacter* character) {
    if (!character) return nullptr;
    const auto record =
        std::ranges::find(monster.m_listPlayerInfo, character->m_hObject, &PlayerInformation::hCharacter);
    return record != monster.m_listPlayerInfo.end() ? &*record : nullptr;
}

/// It turns to whoever hurts it next.
void ForgetAttacker(AIServerObject& monster, HOBJECT attacker) {
    // Each handle is cleared only if it names this attacker, so another remembered attacker
    // survives.
    for (HOBJECT* const remembered : {&monster.m_hFirstAttacker, &monster.m_hTargetRecord})
        if (*remembered == attacker) *remembered = {};
}

/// Null for one that is gone or dead, and for whom monsters leave alone.
CCharacter* GetPossibleTarget(HOBJECT object) {
    auto* const character = FindObject<CCharacter>(object);
    return character && character->IsAlive() && !character->m_bIgnoredByAI ? character : nullptr;
}

// Only values above 0 can win, and on a tie the earlier record stays. The count is raised only
// after the character has passed the target check, so a dead leader doesn't shut out the others:
// with 40, 90 and 90, the third wins if the second is dead.
CCharacter* PickByMost(const std::vector<PlayerInformation>& records, int PlayerInformation::*value) {
    CCharacter* best = nullptr;
    int most = 0;
    for (const PlayerInformation& record : records) {
        if (record.*value <= most) continue;
        CCharacter* const character = GetPossibleTarget(record.hCharacter);
        if (!character) continue;
        best = character;
        most = record.*value;
    }
    return best;
}

/// The lower, the sooner it is struck.
float GetStrikeRank(AIServerObject& monster, CCharacter& character, int rule) {
    // The sign turns "most" into "least", so PickStrikeTarget can look for the lowest rank under
    // every rule. With 300 and 500 health, the weakest rule compares 300 and 500 and takes the
    // first; the strongest compares -300 and -500 and takes the second. Squared distances keep the
    // same order as plain ones.
    const bool byHealth = rule == kPickWeakest || rule == kPickStrongest;
    const float value = byHealth ? static_cast<float>(character.m_nHealth)
                                 : VectorDistanceSqr(monster.GetPosition(), character.GetPosition());
    return rule == kPickNearest || rule == kPickWeakest ? value : -value;
}

/// Somewhere around the marked place, at its own height. Only one that stands still strikes there; it stays where it is
/// when there is no such place.
void ChooseStrikePoint(AIServerObject& monster, int place) {
    constexpr float kSpread = 500;
    if (monster.m_bSpawnFalling || monster.m_bMobile || !g_pAIMapObjectRegistry) return;
    const LTVector centre = g_pAIMapObjectRegistry->GetDropBreakablePosition(place);
    // A zero vector is taken as "no such place", and the former strike target stays.
    if (centre == LTVector{}) return;
    // The two axes are drawn separately, so the points fill a square of 1000 by 1000 around the
    // centre, not a circle.
    const float x = centre.x + GetRandomFloat(-kSpread, kSpread);
    const float z = centre.z + GetRandomFloat(-kSpread, kSpread);
    monster.m_vStrikeTarget = {x, monster.GetPosition().y, z};
}

// ---- For a client that joins

void SendAnimation(const AIServerObject& monster, int animation, HCLIENT client) {
    SendToClient(
        Pack(MSG_SC_AI_ANIMATION, GAMEPROTO_SC_AI_ANIMATION{.m_nAIIndex = monster.GetAIIndex(),
                                                            .m_nAnimation = static_cast<std::uint16_t>(animation),
                                                            .m_vVector = GetForward(monster)}),
        client);
}

/// On the map where monsters fall from above, it falls again.
void ReplayFall(AIServerObject& monster, HCLIENT client) {
    // This notice goes out before the checks below, so a mobile monster or one without a fall
    // animation still gets it.
    if (monster.m_bDropEffect && g_pAIServerObjectManager && g_pAIServerObjectManager->m_bDropEffectSwitch)
        SendToClient(Pack(MSG_SC_DROP_EFFECT_ENABLE,
                          GAMEPROTO_SC_AI_DROPEFFECT_ENABLE{.m_nAIIndex = monster.GetAIIndex(), .m_bOn = true}),
                     client);
    if (monster.m_bMobile || GetAIAnimationName(kAnimFall, GetWeaponIdInHand(monster), monster.m_nAnimSet).empty())
        return;
    // The fall starts over on the server too, not just in the message to the joining client.
    monster.PlayAnimation(FindAIAnimation(monster, kAnimFall), monster.m_nUpperTracker, false, 1);
    monster.BroadcastAnimation(kAnimFall, GetForward(monster));
    SendAnimation(monster, kAnimFall, client);
}

// Two separate messages for a monster in the middle of a wall jump: the jump with the time already
// flown, and the animation if the monster is in the air and has one for its weapon.
void SendJump(const AIServerObject& monster, HCLIENT client) {
    constexpr int kInFlight = 2;  // phase
    const auto point = static_cast<std::size_t>(monster.m_nPathPointIndex);
    // A leg needs a point before it, so index 0 has none. The test for less than 1 also covers a
    // negative index, which the cast above would have turned into a huge number.
    if (monster.m_nPathPointIndex < 1 || !monster.m_bWallJumping || point >= monster.m_vecPathPolys.size() ||
        point >= monster.m_vecPathPoints.size())
        return;
    if (const std::optional<AIJump> jump = GetNavigationManager() ? FindLegJump(monster) : std::nullopt) {
        GAMEPROTO_SC_AIWALLNAVIJUMP_JOIN notice;
        notice.m_Jump = *jump;
        // The client needs the time flown, but the monster counts down the time left: a flight of
        // 1.5 with 0.6 left gives 0.9.
        notice.m_fElapsed = jump->m_fFlightTime - monster.m_fJumpTimeLeft;
        SendToClient(Pack(MSG_SC_AI_WALL_NAVI_JUMP_JOIN, notice), client);
    }
    if (monster.m_nJumpAnimPhase == kInFlight &&
        !GetAIAnimationName(kAnimJump, GetWeaponIdInHand(monster), monster.m_nAnimSet).empty())
        SendAnimation(monster, kAnimJump, client);
}

}  // namespace

// ---- What each player has done

bool AIServerObject::AddPlayerInfo(CCharacter* character) {
    // There is at most one record for each character object; adding a known one changes nothing
    // and returns false.
    if (!character || FindRecord(*this, character)) return false;
    m_listPlayerInfo.push_back({.hCharacter = character->m_hObject});
    return true;
}

void AIServerObject::AddDamageToPlayerInfo(CCharacter* character, int amount) {
    PlayerInformation* const record = FindRecord(*this, character);
    if (!record) return;
    // The sum is made in double because it could exceed an int: 2,000,000,000 plus 500,000,000 is
    // more than 2,147,483,647. ToWholeDamage brings the result back.
    record->nDamage = ToWholeDamage(double{1} * record->nDamage + amount);
    record->nDamageAll = ToWholeDamage(double{1} * record->nDamageAll + amount);
    ++record->nHitCount;
}

// The character keeps its record and its nDamageAll total, while the other values go back to their
// defaults. Since PickPlayerInfo reads nDamage and nHitCount, not the total, the choice starts
// afresh for this character.
void AIServerObject::ResetPlayerInfo(CCharacter* character) {
    PlayerInformation* const record = FindRecord(*this, character);
    if (!record) return;
    *record = {.hCharacter = record->hCharacter, .nDamageAll = record->nDamageAll};
    ForgetAttacker(*this, record->hCharacter);
}

// Mode 0 relies on the remembered handle and needs no record. Modes 1 and 2 return null when
// nobody with a count above 0 is a possible target.
CCharacter* AIServerObject::PickPlayerInfo(int mode) {
    switch (mode) {
        case 0: return GetPossibleTarget(m_hFirstAttacker);
        case 1: return PickByMost(m_listPlayerInfo, &PlayerInformation::nDamage);
        case 2: return PickByMost(m_listPlayerInfo, &PlayerInformation::nHitCount);
        default: return nullptr;
    }
}

void AIServerObject::RemovePlayerInfo(CCharacter* character) {
    // Poison is kept by slot index, not by object, and is cleared before the record check so that
    // it also goes for a character without a record.
    if (character && m_aPoison.player == character->tCharacterIndex)
        m_aPoison.player = -1;  // the slot gets another one
    if (!FindRecord(*this, character)) return;
    const HOBJECT object = character->m_hObject;
    // The targets are cleared directly, not through SetTarget, which could refuse in the middle of
    // a jump and would also drop the path.
    for (AITargetRecord* const target : {&m_Target, &m_SecondTarget})
        if (target->m_eType == kAITargetCharacter && target->m_hObject == object) target->Clear();
    ForgetAttacker(*this, object);
    std::erase_if(m_listPlayerInfo, [object](const PlayerInformation& record) { return record.hCharacter == object; });
}

// ---- The target

void AIServerObject::SetTarget(int type, HOBJECT target) {
    // Setting the same object again changes nothing, not even the type, so repeated calls don't
    // restart m_nTargetTime or lose the second target. A new object does both.
    if (type != kAITargetNone) {
        if (target == m_Target.m_hObject) return;
        m_SecondTarget.Clear();
        m_Target.Set(type, target);
        m_nTargetTime = g_pServer->Milliseconds();
        return;
    }
    // Letting go can be refused: if the path point before the current one isn't usable, the method
    // returns with target, path and attackers unchanged, and the caller has to try again later.
    // Without a target, only the attacker handles and the empty record are cleared.
    if (m_Target.m_hObject) {
        // It can't stop in the middle of a jump.
        if (!m_vecPathPoints.empty() && m_nPathPointIndex > 0 && !IsPathPointUsable(m_nPathPointIndex - 1)) return;
        m_bMoving = false;
        ClearPath();
    }
    // Both handles go with the target, or mode 0 of PickPlayerInfo could bring the old attacker
    // straight back.
    m_hFirstAttacker = m_hTargetRecord = {};
    m_Target.Clear();
}

bool IsReachableOnMesh(const LTVector& from, const LTVector& to, unsigned slot) {
    // Without a mesh manager nothing counts as reachable.
    NavMeshManager* const navigation = GetNavigationManager();
    return navigation && navigation->HasPath(from, to, slot) && navigation->GetSearchFlagA(slot) &&
           navigation->FindNearestPoly(to, slot);
}

bool AIServerObject::IsReachable(const LTVector& from, const LTVector& to, bool check) {
    // With check off, each place counts as reachable and the mesh isn't asked.
    return !check || IsReachableOnMesh(from, to, static_cast<unsigned>(m_nSearchFlag));
}

bool AIServerObject::IsWallNavi(bool force) {
    // Force overrides only m_bWallNavi; the wall mesh is required either way.
    return m_nSearchFlag == NavMeshManager::kWallMesh && (force || m_bWallNavi);
}

// True means that a place or victim was chosen. ChooseStrikePoint may still leave m_vStrikeTarget
// as it was, for instance for a mobile monster.
bool AIServerObject::PickStrikeTarget() {
    if (m_eStrikePickRule == kPickListed) {
        if (m_vecStrikeCandidates.empty()) return false;
        const int last = static_cast<int>(m_vecStrikeCandidates.size()) - 1;
        ChooseStrikePoint(*this, m_vecStrikeCandidates[static_cast<std::size_t>(GetRandomInt(0, last))]);
        return true;
    }
    // The range test relies on the pick rules from nearest to strongest being consecutive values.
    if (m_eStrikePickRule < kPickNearest || m_eStrikePickRule > kPickStrongest) return false;
    CCharacter* victim = nullptr;
    float best = 0;
    for (int slot = kFirstAIModeSlot; slot <= kLastAIModeSlot; ++slot) {
        CCharacter* const character = GetCharacterInSlot(slot);
        if (!character || !IsLiving(slot)) continue;
        const float rank = GetStrikeRank(*this, *character, m_eStrikePickRule);
        // The first living character is taken whatever its rank, because ranks can be negative and
        // the starting 0 means nothing. After that only a lower rank wins, so a tie goes to the
        // earlier slot.
        if (victim && !(rank < best)) continue;
        victim = character;
        best = rank;
    }
    if (!victim) return false;
    // The strike is aimed at the victim's dodge zone, not at the victim's own position.
    ChooseStrikePoint(*this, victim->FindDodgeZone());
    return true;
}

void AIServerObject::ApplyStartMove(const AIDataRow& row) {
    // The table has one more.
    if (!IsOneOf(row.nStartMove, kMoveStateHuntsAttackers + 1, kMoveStateHuntsMonsters + 1)) return;
    // The table value is one higher than the state, so it is lowered here. Rows with other values
    // have already returned, leaving both the state and the pick rule unchanged.
    m_eMoveState = row.nStartMove - 1;
    m_eTargetPickRule = row.nPickRule;
}

void AIServerObject::ApplyTargetingSettings(const AIDataRow& row) {
    m_eTargetingType = row.nTargetingType;
    m_eTargetingSub = row.nTargetingSub;
    m_nTargetingParam = row.nTargetingParam;
}

// ---- Rounds, and clients that join

void AIServerObject::ResetForRound() {
    CCharacter::ResetForRound();
    m_vecWanderPoints.clear();
}

// Health is sent first and needs no map; without a map row nothing else follows. The fall is
// replayed only for a given client, while the last two messages are sent with an empty client
// handle instead of this one.
void AIServerObject::SyncToClient(HCLIENT client) {
    constexpr int kFallingLevel = 16;
    if (m_bAlive) SendHPInfo(m_hObject, m_nHealth, kNoPlayer, false, nullptr, nullptr);
    const HostRow map = FindAIMap();
    if (!map) return;
    if (client && map.Int("stage_kind") == kStageFalling && GetRoomInfo()->nAILevel == kFallingLevel)
        ReplayFall(*this, client);
    SendJump(*this, client);
    if (m_eBehaviorState == kAIStateWandering && m_pCurrentSkill)
        SendToClient(Pack(MSG_SC_AIPOSVELOCITY, GAMEPROTO_SC_AIVELOCITY{.m_vPosition = GetPosition(),
                                                                        .m_vVelocity = m_vVelocity,
                                                                        .m_vDirection = m_vMoveDir,
                                                                        .m_nAIIndex = GetAIIndex()}),
                     {});
    // Without creation data the row is empty, which fails the test below, so no disappearance is
    // sent.
    const HostRow type = m_pCreateInfo ? FindAIObjectTypeColumns(m_pCreateInfo->nObjectTypeId) : HostRow();
    if (type && !type.Bool("show_sync") && !m_bCubePoisonActive)
        SendToClient(Pack(MSG_SC_AIOBJECT_DISAPPEAR,
                          GAMEPROTO_SC_AI_DISAPPEAR{
                              .m_hObject = m_hObject, .m_vPosition = GetPosition(), .m_nAIIndex = GetAIIndex()}),
                     {});
}
