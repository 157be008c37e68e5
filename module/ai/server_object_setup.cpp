// What the tables make of a monster, before it is placed.

#include "ai/fight_tools.h"
#include "ai/level/map_tables.h"
#include "ai/server_object.h"
#include "ai/skills/skill_list.h"
#include "ai/states/controller.h"
#include "data/ai_tables.h"
#include "data/host_tables.h"
#include "data/table_searches.h"
#include "nav/nav_mesh_manager.h"
#include "rules/ai_levels.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/random.h"
#include "shell/room_info.h"

namespace {

// Fills a monster from its table rows and starts its timers, skills and first state.
// ApplyCreationRecord looks up type, strength and weapon, copies them into m_AIData and the
// monster, and then calls LoadAIControlRow, which depends on those values. The order matters:
// ranges, destination and start state must be in place before the control row is loaded. A missing
// row is logged and answered with false.
constexpr float kWanderInterval = 5;  // seconds

// Returns false in every case, so a caller can log and give up in one statement. The fault is put
// between table and row, as in "host table 5 has no row 12".
bool Refuse(const AICreateRecord& row, int table, int id, const char* fault) {
    PrintLog(PrintLevel::Error, "Host table 25, control row %d: host table %d %s row %d", row.nControlKey, table, fault,
             id);
    return false;
}

void ApplyWeaponRow(AIServerObject& monster, const AIWeaponRow& weapon) {
    TakeWeaponValues(monster.m_AIData, weapon);
    monster.m_fSightRange = weapon.fSightRange;
    monster.m_bAuraAttack = weapon.bAura;
    monster.m_fAuraInterval = weapon.fAuraInterval;
    monster.m_fAuraRange = weapon.fAuraRange;
}

/// Only some maps have more than one navigation mesh.
int GetSearchFlag(const AIObjectTypeRow& type) { return GetCurrentMapRow().Bool("search_flag") ? type.nSearchFlag : 0; }

/// Some begin elsewhere: on a line, or at the first node of their flight.
bool HasSpawnPoint(const AICreateRecord& row) {
    // Only a positive number on an ordinary start is looked up, and either kind of respawn point
    // will do. So 0 passes unchecked, while 12 must exist in the level.
    const int point = row.nSpawnParam;
    if (point <= 0 || WalksInChain(row.eStartState) || row.eStartState == kAIStateWandering ||
        IsOneOf(row.nSpawnMoveMode, kSpecialMoveFlyNodes, kSpecialMoveFlyNodesWithAction))
        return true;
    return g_pAIRespawnPointManager &&
           (g_pAIRespawnPointManager->FindRespawnPoint(point) || g_pAIRespawnPointManager->FindAeroRespawnInfo(point));
}

int GetFirstState(AIServerObject& monster, const AIDataRow& row) {
    // Without a destination the table decides whether the monster starts in its own state or in
    // none.
    if (monster.m_nDestinationKey == -1) return row.nStartMove != 0 ? monster.m_eBehaviorState : kAIStateNone;
    // A side effect to know about: asking for the first state also stops a wanderer that has a
    // destination.
    if (monster.m_eBehaviorState == kAIStateWandering) monster.m_bMoving = false;
    const bool knowsItsWay = IsOneOf(monster.m_eBehaviorState, kAIStateOneWay, kAIStateWandering, kAIStateOneWayInChain,
                                     kAIStateNodePattern);
    // The other states first need the walk to the destination, so they begin with
    // kAIStateStartMove.
    return knowsItsWay ? monster.m_eBehaviorState : kAIStateStartMove;
}

}  // namespace

void TakeWeaponValues(AIStatRecord& data, const AIWeaponRow& weapon) {
    data.strName = weapon.strName;
    data.strName2 = weapon.strName2;
    data.nWeaponId = weapon.nWeaponId;
    data.nAttackDamage = weapon.nDamage;
    data.fRangeScale = weapon.fRangeScale;
    data.fAttackRange = weapon.fAttackRange;
    data.fChaseRange = weapon.fChaseRange;
}

bool AIServerObject::ApplyCreationRecord(const AICreateRecordPtr& row, int level) {
    // A level above 0 replaces the strength row named in the creation record: level 7 takes row 7,
    // level 0 takes nStatId.
    const int strengthId = level > 0 ? level : row->nStatId;
    const auto type = FindAIObjectTypeRow(row->nObjectTypeId);
    if (!type) return Refuse(*row, kAIObjectTypeTable, row->nObjectTypeId, "has no");
    const auto strength = FindAIStrengthRow(strengthId);
    if (!strength) return Refuse(*row, kAIStrengthTable, strengthId, "has no");
    const auto weapon = FindAIWeaponRow(row->nWeaponId);
    if (!weapon) return Refuse(*row, kAIWeaponTable, row->nWeaponId, "has no");

    // The last check before anything is written. A refusal up to here leaves the monster as it
    // was, while the later ones leave it partly filled.
    if (!HasSpawnPoint(*row)) {
        PrintLog(PrintLevel::Error, "Host table 25, control row %d: the level has no respawn point %d",
                 row->nControlKey, row->nSpawnParam);
        return false;
    }

    m_nOwnerIndex = row->nControlKey;
    m_pCreateInfo = row;
    // Must come before ApplyTypeRow, which copies this value into m_fMoveSpeed. A type speed of
    // 300 with a factor of 1.5 gives 450.
    m_AIData.fMoveSpeed = type->fMoveSpeed * strength->fMoveFactor;
    ApplyTypeRow(*type, *strength);
    if (m_AIData.nMaxHealth < 1) return Refuse(*row, kAIObjectTypeTable, row->nObjectTypeId, "gives no health in");
    ApplyWeaponRow(*this, *weapon);
    // The same column means two things: with a special spawn move it is a curve node, otherwise
    // the destination. In the first case m_nDestinationKey isn't touched.
    if (row->nDestinationKey != -1 && row->nSpawnMoveMode != kSpecialMoveNone)
        m_nNextCurveNodeId = row->nDestinationKey;
    else
        m_nDestinationKey = row->nDestinationKey;
    m_nAITableIndex = row->nAITableIndex;
    m_eBehaviorState = row->eStartState;
    if (!LoadAIControlRow(m_nAITableIndex)) return Refuse(*row, kAIDataTable, m_nAITableIndex, "has no");

    m_nSearchFlag = GetSearchFlag(*type);
    // m_bWallNavi also keeps IsTargetInAttackRange from ever saying yes.
    if (m_nSearchFlag == NavMeshManager::kWallMesh) {
        m_bWallNavi = true;
        const float interval = FindAISection().Real("wander_interval");
        m_fWanderInterval = interval != 0 ? interval : kWanderInterval;
    }
    // Comes last, so a monster that was refused doesn't raise the damage of the whole room.
    if (strength->nLevelBonus > 0) GetRoomInfo()->fAIAttackBonus += static_cast<float>(strength->nLevelBonus);
    return true;
}

/// The speed is up to the caller: those of scripts have one of their own.
void AIServerObject::ApplyTypeRow(const AIObjectTypeRow& type, const AIStrengthRow& strength) {
    m_AIData.nTypeId = type.nId;
    m_AIData.nAIType = type.nAIKind;
    m_AIData.nSpawnGuardTime = type.nSpawnGuardTime;
    m_AIData.fKillExperience = type.fKillExperience * strength.fKillFactor;
    m_AIData.fKillPoints = type.fKillPoints * strength.fKillFactor;
    // Fractions are cut off, so a health of 1 with a factor of 0.5 becomes 0, which
    // ApplyCreationRecord refuses.
    m_AIData.nMaxHealth = TruncateToInt32(double{strength.fHealthFactor} * type.nHealth);
    m_AIData.fFallSpeed = AIStatRecord().fFallSpeed;
    m_AIData.fAnimRate = type.fAnimRate;
    m_AIData.fAnimRateSaved = type.fAnimRateSaved;
    m_AIData.fDamageScale = strength.fDamageScale;
    m_AIData.nLevelBonus = strength.nLevelBonus;

    m_fMoveSpeed = m_AIData.fMoveSpeed;
    m_nPathRetryDelay = 3000;
    m_nAttackInterval = 3000;
    // From seconds to milliseconds: 2.5 becomes 2500.
    m_nDwellTime = TruncateToInt32(type.fDwellTime * 1000.0);
    m_strSpawnAnim = type.strSpawnAnimation;
    // RestoreAnimRate reads both rates from m_AIData, so they have to be filled in above.
    if (g_pServer->TimeScale())  // slow motion
        RestoreAnimRate();
    else
        ResetAnimRate();
}

// Can be called again with another row: lists, bounds, timers and skills are replaced, not added
// to. An unknown row changes nothing.
bool AIServerObject::LoadAIControlRow(int tableIndex) {
    const auto row = FindAIDataRow(tableIndex);
    if (!row) return false;
    m_nThinkInterval = row->nThinkInterval;
    m_nScanInterval = row->nScanInterval;
    ApplyStartMove(*row);
    m_bCanAttack = row->bCanAttack;
    m_bMoveWhileAttacking = row->bMoveWhileAttacking;
    m_nAttackDelay = row->nAttackDelay;
    m_nAttackDelay2 = row->nAttackDelay2;
    m_fChaseRange = m_AIData.fChaseRange;
    m_fAttackRange = m_AIData.fAttackRange;
    // Chooses between the two ranges just set, so it can't move above them.
    UseWeaponRange();
    ApplyTargetingSettings(*row);

    m_eStrikePickRule = row->nStrikeRule;
    m_vecStrikeCandidates = row->vecStrikes;
    m_anStrikePickBounds = {};
    if (m_eStrikePickRule == kPickListed) m_anStrikePickBounds = {row->nBoundMin, row->nBoundMax};
    // The two bounds serve here as limits of a random interval, whatever the strike rule is.
    m_fRetargetInterval = GetRandomFloat(static_cast<float>(row->nBoundMin), static_cast<float>(row->nBoundMax));

    RestartOwnTimer(m_pTimer[kThinkTimer], m_nThinkInterval);
    RestartOwnTimer(m_pTimer[kRangeTimer], 0);
    RestartOwnTimer(m_pTimer[kScanTimer], m_nScanInterval);

    m_nCurrentSkillId = row->nSkillSet;
    m_nSkillTimerDuration = row->nSkillTime;
    // The list is emptied before Init fills it for the skill set chosen above.
    m_pSkillList->Clear();
    m_pSkillList->Init(this);
    RestartOwnTimer(m_pTimer[kSkillTimer], m_nSkillTimerDuration);

    // Comes after timers and skills, so a state that looks at them as it begins finds the new
    // ones.
    m_pController->ChangeState(GetFirstState(*this, *row));

    const auto phases = row->nPhaseTable != 0 ? FindAIPhaseRow(row->nPhaseTable) : std::nullopt;
    // The monster holds its own copy of the row. Row number 0 and an unknown row both leave it
    // without phases.
    m_pPhaseTable = phases ? std::make_shared<const AIPhaseRow>(*phases) : nullptr;
    return true;
}

void AIServerObject::LoadDropFlag() {
    // A monster without a creation record is looked up by the type in its stats. An unknown type
    // leaves the flag as it is.
    const auto type = FindAIObjectTypeRow(m_pCreateInfo ? m_pCreateInfo->nObjectTypeId : m_AIData.nTypeId);
    if (type) m_bDropEffect = type->bDropEffect;
}
