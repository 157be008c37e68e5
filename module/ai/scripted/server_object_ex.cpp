// A monster that a script describes: its weapons, where it looks, and what it is like.

#include "ai/scripted/server_object_ex.h"

#include "ai/fight_tools.h"
#include "ai/scripted/controller_ex.h"
#include "ai/scripted/inventory.h"
#include "ai/scripted/weapon.h"
#include "equipment/weapon.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/math.h"
#include "shell/numbers.h"
#include "shell/object_list.h"

#include <algorithm>
#include <numbers>

REGISTER_CLASS(AIServerObjectEx);

namespace {

constexpr float kFireHeight = 77;

}  // namespace

// The inventory stores the pointer and calls nothing on the monster, which is still being built.
AIServerObjectEx::AIServerObjectEx() : m_pInventory(std::make_unique<AIInventory>(this)) {}
// Has to happen here, while the members still exist: Clear calls back to take the current weapon
// away.
AIServerObjectEx::~AIServerObjectEx() { m_pInventory->Clear(); }

void AIServerObjectEx::InitialUpdate(void* data, float value, bool aiObject) {
    constexpr std::uint32_t kScriptedMonster = 0xF0000000;
    AIServerObject::InitialUpdate(data, value, aiObject);
    g_pCommon->SetFlags(m_hObject, FlagWord::User, kScriptedMonster, kScriptedMonster);
}

std::unique_ptr<AIObjectController> AIServerObjectEx::CreateController() {
    return std::make_unique<AIObjectControllerEx>(this);
}

// Null also for a controller of another type, so callers have to test the result.
AIObjectControllerEx* AIServerObjectEx::GetController() const {
    return dynamic_cast<AIObjectControllerEx*>(m_pController.get());
}

// --- Where it is and looks

LTVector AIServerObjectEx::GetPosition() { return AIServerObject::GetPosition() + m_vCenterOffset; }

// The height counts from the position with the centre offset: an engine y of 100 and an offset of
// 10 give 187.
LTVector AIServerObjectEx::GetFirePosition() { return GetPosition() + LTVector{0, kFireHeight, 0}; }

void AIServerObjectEx::SetFacing(const LTVector& direction) {
    LTVector facing = direction;
    // Dropping y shortens the vector, hence the new normalising: (0.6, 0.8, 0) becomes (0.6, 0, 0)
    // and then (1, 0, 0).
    if (m_bFlatFacing) {
        facing.y = 0;
        Normalize(facing);
    }
    if (facing == LTVector{}) return;  // what is straight above it has no direction
    m_vFacingDirection = facing;
    m_rFacing = MakeRotationFromForwardUp(facing);
    g_pServer->SetRotation(m_hObject, m_rFacing);
}

// Needs the values as ApplyTuning leaves them. Up to the minimum range the angle doesn't matter,
// so a monster notices what is close behind it; beyond that the point must be within the outer
// range and within half the angle to either side of its facing.
bool AIServerObjectEx::IsInSearchArea(const LTVector& point) {
    const LTVector way = point - GetPosition();
    // Holds the square of the distance, which is why the ranges are squared too and no root is
    // needed.
    const float distance = VectorLengthSqr(way);
    if (distance <= m_fSearchRangeMin * m_fSearchRangeMin) return true;
    if (distance > m_fSearchRange * m_fSearchRange) return false;
    return AngleBetween(Normalized(way), GetRotationForward(m_rFacing)) <= m_fSearchRangeAngle;
}

// --- Its target

bool AIServerObjectEx::IsTargetAlive() {
    // A target that no longer exists, or that is no character, counts as dead.
    const auto* const character = FindObject<CCharacter>(m_hTarget);
    return character && character->m_bAlive;
}

LTVector AIServerObjectEx::GetTargetPosition() {
    LTVector position;
    g_pServer->GetPosition(m_hTarget, position);
    return position;
}

// --- Its weapons

void AIServerObjectEx::AddWeapon(const std::string& weaponClass, const std::string& scriptClass) {
    InventoryClass* const item = m_pInventory->CreateWeapon(weaponClass);
    // Runs after each added weapon, but changes nothing once the first one is in use. When the
    // weapon couldn't be made, this still happens and the cast below gives null.
    m_pInventory->ChangeWeaponByIndex(0);
    // The first weapon has been through Equip by now, so its Equip can't count on this name.
    if (auto* const weapon = dynamic_cast<AIWeaponEx*>(item)) weapon->m_strScriptClass = scriptClass;
}

void AIServerObjectEx::ChangeWeaponByIndex(int index) { m_pInventory->ChangeWeaponByIndex(index); }
std::uint16_t AIServerObjectEx::GetWeaponItemId() { return GetWeaponIdInHand(*this); }

void AIServerObjectEx::StartAttack(int attack) { m_pInventory->StartAttack(attack); }
void AIServerObjectEx::StopAttack(int attack) { m_pInventory->StopAttack(attack); }
bool AIServerObjectEx::IsAttacking() { return m_pCurrentWeapon && m_pCurrentWeapon->IsAttacking(); }

void AIServerObjectEx::RequestStopAttack() {
    if (m_pCurrentWeapon) m_pCurrentWeapon->RequestStop();
}

void AIServerObjectEx::StopCurrentAttack() {
    // IsAttacking can be overridden, so the pointer is tested here as well before its attack index
    // is read.
    if (m_pCurrentWeapon && IsAttacking()) StopAttack(m_pCurrentWeapon->GetAttackIndex());
}

void AIServerObjectEx::SetAttackIndex(int attack) {
    if (m_pCurrentWeapon) m_pCurrentWeapon->SetAttackIndex(attack);
}

float AIServerObjectEx::GetFireRange(int attack) {
    return m_pCurrentWeapon ? m_pCurrentWeapon->GetFireRange(attack) : 0;
}

float AIServerObjectEx::GetCurrentFireRange() { return m_pCurrentWeapon ? m_pCurrentWeapon->GetCurrentFireRange() : 0; }

void AIServerObjectEx::DelayedAttack(AIWeapon* weapon) {
    // Without a scripted controller the step is dropped.
    if (AIObjectControllerEx* const controller = GetController()) controller->CheckSequenceStep(weapon);
}

// --- What it is like

void AIServerObjectEx::SetHealth(int health) { m_nHP = m_AIData.nMaxHealth = m_nHealth = m_nMaxHealth = health; }

// Call it once for each set of script values: the ranges and the angle are converted in place, so
// 20 m become 2000 cm, and a second call would make 200000 of them.
void AIServerObjectEx::ApplyTuning() {
    // Corrected before the value is copied into the health fields below, so that the monster
    // doesn't start out with no health.
    if (m_nHP < 1) {
        PrintLog(PrintLevel::Error, "%s: a monster can't have %d HP", m_strScriptClass, m_nHP);
        m_nHP = 1;
    }
    m_AIData.fMoveSpeed = m_fMoveSpeed;
    m_AIData.nMaxHealth = m_nHealth = m_nMaxHealth = m_nHP;
    m_fSearchRange *= kCentimetres;
    m_fSearchRangeMin *= kCentimetres;
    // Half the angle, because the search compares with the deviation from the facing: 90 degrees
    // become about 0.785, which is 45 degrees to each side.
    m_fSearchRangeAngle *= std::numbers::pi_v<float> / 180 / 2;
}

void AIServerObjectEx::InitSkill(int skillSet, float seconds) {
    if (!m_pController) return;  // a script has made it: it is no monster of the match
    // Seconds to whole milliseconds: 2.5 gives 2500, and a negative time gives 0.
    m_nSkillTimerDuration = std::max(TruncateToInt32(seconds * 1000.0), 0);
    SetSkillSet(skillSet);
}

// The running skill is broken off while the old row is still loaded. For a missing row the method
// ends there: the skill is gone and the index is the new one, but the pattern states aren't made
// again.
void AIServerObjectEx::InitPatternState(int tableIndex) {
    AIObjectControllerEx* const controller = GetController();
    if (!controller) return;
    BreakOffSkill(*this);  // the row brings others
    m_nAITableIndex = tableIndex;
    if (!LoadAIControlRow(tableIndex))
        return PrintLog(PrintLevel::Error, "%s: host table 29 has no row %d", m_strScriptClass, tableIndex);
    m_nThinkInterval = 0;
    controller->MakePatternStates();
}

bool AIServerObjectEx::GetScriptValue(std::string_view key, float& out) const {
    return GetScriptClassFloat(m_strScriptClass, key, out);
}
bool AIServerObjectEx::GetScriptInt(std::string_view key, int& out) const {
    return GetScriptClassInt(m_strScriptClass, key, out);
}

float AIServerObjectEx::GetDownAnimLength() {
    const int animation = g_pModel->FindAnimation(m_hObject, "M-Bdown");
    // The engine's length is in milliseconds, so 1500 gives 1.5; a model without this animation
    // gives 0.
    return animation != -1 ? static_cast<float>(g_pModel->AnimationLength(m_hObject, animation)) / 1000 : 0;
}
