// What a soldier is like: his rows in the host's tables, and the strength that his team gives him.

#include "ai/fight_tools.h"
#include "ai/states/controller.h"
#include "data/ai_tables.h"
#include "data/weapon_bute.h"
#include "modes/wave/soldiers/soldier.h"
#include "modes/wave/team_stats.h"
#include "shell/log.h"
#include "shell/numbers.h"

#include <algorithm>

// Fills a soldier from the host's tables and then fits his strength to his team. SetCreateData
// puts him to idle while his values change, copies his type and weapon into m_AIData and calls
// SetAttackData, which starts his timers and enters his first state. If the type or the weapon is
// missing, he stays idle with his old values. ApplyTeamGrowth replaces the maximum health from the
// table, so it has to run after SetCreateData.
void AIServerObject_Wave::SetCreateData(const AICreateRecordPtr& row) {
    if (m_pController) m_pController->ChangeState(kAIStateIdle);
    const std::optional<AIObjectTypeRow> type = FindAIObjectTypeRow(row->nObjectTypeId);
    const std::optional<AIWeaponRow> weapon = FindAIWeaponRow(row->nWeaponId);
    if (!type || !weapon) return;  // whoever makes soldiers has looked for both
    m_nOwnerIndex = row->nControlKey;
    m_nCreateValue = row->nSpawnParam;

    m_AIData.nTypeId = type->nId;
    m_AIData.nAIType = type->nAIKind;
    m_AIData.nSpawnGuardTime = type->nSpawnGuardTime;
    m_AIData.nMaxHealth = type->nHealth;
    m_AIData.fMoveSpeed = type->fMoveSpeed;
    m_AIData.fKillExperience = type->fKillExperience;
    m_AIData.fKillPoints = type->fKillPoints;
    m_afDamageByClass = type->afDamageByClass;
    TakeWeaponValues(m_AIData, *weapon);
    m_fStateRange = weapon->fSightRange;

    m_nAITableIndex = row->nAITableIndex;
    // Must be set before SetAttackData, which enters this state. If the row is missing, that call
    // starts no timers and he stays idle.
    m_eBehaviorState = row->eStartState;
    if (!SetAttackData(m_nAITableIndex))
        PrintLog(PrintLevel::Error, "Wave respawn point %d: host table 29 has no row %d", row->nControlKey,
                 m_nAITableIndex);
    m_fMoveSpeed = type->fMoveSpeed;
    m_nNavSlot = 0;
}

bool AIServerObject_Wave::SetAttackData(int tableIndex) {
    const std::optional<AIDataRow> row = FindAIDataRow(tableIndex);
    if (!row) return false;
    // A negative interval would become a huge unsigned one in the timer below.
    m_nThinkInterval = std::max(row->nThinkInterval, 0);
    m_bCanAttack = row->bCanAttack;
    m_bMoveAndFire = row->bMoveWhileAttacking;
    // Taken from m_AIData, so the weapon's values must be in there before this call.
    m_fChaseRange = m_AIData.fAttackRange;
    m_nRangeMode = row->nTargetingSub;
    m_nRangeValue = row->nTargetingParam;
    m_Timers.think.Start(static_cast<std::uint32_t>(m_nThinkInterval));
    m_Timers.selfKill.Start(kSelfKillInterval);
    // Entered last, so that the state finds ranges, flags and timers ready.
    if (m_pController) m_pController->ChangeState(m_eBehaviorState);
    return true;
}

void AIServerObject_Wave::SetTeamFromRecord(const CWaveAIControlTable::TableData& row) {
    m_nTeam = row.team;
    m_nGrowthGrade = 0;
    // Until this is set again, his death adds nothing to a player's wave kills.
    m_bCountPlayerKills = false;
}

void AIServerObject_Wave::ApplyTeamGrowth() {
    const int health = WaveTeamStats::GetInstance().GetAIHealth(m_nTeam, IsSuper());
    // At least 1, as ScaleMaxHealth divides by the maximum. His present health isn't changed here.
    m_AIData.nMaxHealth = m_nMaxHealth = std::max(health, 1);
    RefreshAttackPower();
}

void AIServerObject_Wave::RefreshAttackPower() {
    const WaveGrowth& growth = WaveTeamStats::GetInstance().GetGrowthRecord(m_nTeam, IsSuper());
    m_AIData.nAttackDamage = TruncateToInt32(growth.m_fDamage);
}

int AIServerObject_Wave::ApplyWeaponClassMultiplier(std::uint16_t weaponId, int amount) const {
    const WeaponBute* const weapon = GetWeaponBute(weaponId);
    // An unknown weapon gets a class just past the table, so its amount comes back unchanged. With
    // a factor of 0.5, 41 becomes 20 and 1 becomes 0.
    const std::size_t weaponClass = weapon ? weapon->WeaponClass : m_afDamageByClass.size();
    return weaponClass < m_afDamageByClass.size() ? TruncateToInt32(double{m_afDamageByClass[weaponClass]} * amount)
                                                  : amount;
}

void AIServerObject_Wave::ScaleMaxHealth(int maxHealth) {
    if (maxHealth <= 0) return;
    // Keeps the share of health: 50 of 200 becomes 75 of 300. The leading double keeps the product
    // from overflowing an int, and the old maximum is needed here, before SetMaxHealth replaces
    // it.
    if (m_nMaxHealth > 0) m_nHealth = TruncateToInt32(double{1} * maxHealth * m_nHealth / m_nMaxHealth);
    SetMaxHealth(maxHealth);
}

void AIServerObject_Wave::SetMaxHealth(int maxHealth) {
    if (maxHealth <= 0) return;
    m_nMaxHealth = maxHealth;
    // A lower maximum cuts the health, a higher one doesn't heal.
    m_nHealth = std::min(m_nHealth, maxHealth);
}

bool IsWaveSoldierOfTeam(const AIServerObjectBase& object, std::uint8_t team) {
    const auto* const soldier = dynamic_cast<const AIServerObject_Wave*>(&object);
    return soldier && soldier->m_nTeam == team;
}
