/*
 * Adapts the defence player to a map where he can ride the core's tower. While m_hTower is set he
 * can't be hurt, targeted or change weapons, and in the shop he can only choose the ride. The rule
 * is asked for the state of the match, which also decides whether he can be hurt and whether kills
 * make combos. Where nothing special applies, the calls go on to the base player.
 */
#include "modes/defence/shipyard/player.h"

#include "character/lookups.h"
#include "modes/defence/shipyard/rule.h"
#include "protocol/object_messages.h"
#include "rules/rule_selector.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "world/level_object.h"

REGISTER_CLASS(CShipyard_AI2PlayerController);

namespace {

/// Null only in a match of another mode.
const CShipyard_GameRuleAI2Mode* Rule() { return dynamic_cast<const CShipyard_GameRuleAI2Mode*>(GetGameRule()); }

}  // namespace

CShipyard_AI2PlayerController::CShipyard_AI2PlayerController() { m_DefenceSystem.m_nMode = kModeShipyard; }

// --- The tower

std::uint32_t CShipyard_AI2PlayerController::ObjectMessageFn(HOBJECT sender, MessageReader message) {
    const std::uint32_t answer = CAI2PlayerController::ObjectMessageFn(sender, message);
    // The base received its own copy of the reader, so the number can still be read from the start
    // here. The rule is told only after the base has handled the message.
    if (message.ReadBits(32) == kObjectMessageTakeTower)  // monsters let him go
        TellRule(Pack(kNoticeTowerTaken), m_hObject);
    return answer;
}

void CShipyard_AI2PlayerController::Respawn(bool nano, std::uint32_t option, int respawnCode) {
    // Cleared before the base respawns him, as a handle left over would make both weapon changes
    // refuse.
    m_hTower = {};
    CAI2PlayerController::Respawn(nano, option, respawnCode);
}

void CShipyard_AI2PlayerController::ResetAIMode() {
    // He gets off first, so the base resets a player who no longer rides.
    LeaveDefenceTower();
    CAI2PlayerController::ResetAIMode();
}

bool CShipyard_AI2PlayerController::ChangeWeapon(int slot) {
    return !m_hTower && CAI2PlayerController::ChangeWeapon(slot);
}

bool CShipyard_AI2PlayerController::ChangeWeaponBySwitch(int slot) {
    return !m_hTower && CAI2PlayerController::ChangeWeaponBySwitch(slot);
}

bool CShipyard_AI2PlayerController::CanBeTargeted() { return !m_hTower && CAI2PlayerController::CanBeTargeted(); }

// --- Hits

/// During the change of stage and after the end nobody can defend himself.
bool CShipyard_AI2PlayerController::IsSafe() const {
    const CShipyard_GameRuleAI2Mode* const rule = Rule();
    return m_hTower || (rule && (rule->m_nGameState == kStateStageChange || !rule->m_End.IsPlayed()));
}

bool CShipyard_AI2PlayerController::ApplyDamage(HOBJECT attacker, DamageStruct& hit) {
    return IsSafe() || CAI2PlayerController::ApplyDamage(attacker, hit);
}

bool CShipyard_AI2PlayerController::ApplyDamageFromAI(HOBJECT attacker, DamageStruct& hit, StrikeKills* kills) {
    return !IsSafe() && CAI2PlayerController::ApplyDamageFromAI(attacker, hit, kills);
}

// --- Where he starts

HOBJECT CShipyard_AI2PlayerController::SelectRespawnPoint(LTVector& position, LTRotation& rotation, bool nano,
                                                          std::uint32_t option) {
    // A start point that was never set, or whose object is gone, leads to the usual choice.
    // Otherwise nano and option have no influence.
    if (!g_pServer->ObjectOf(m_hStartPoint))
        return CAI2PlayerController::SelectRespawnPoint(position, rotation, nano, option);
    g_pServer->GetPosition(m_hStartPoint, position);
    g_pServer->GetRotation(m_hStartPoint, rotation);
    return m_hStartPoint;
}

// --- The shop

void CShipyard_AI2PlayerController::OnMessage(HOBJECT player, MessageReader message) {
    // The number is read from a temporary copy, so the base still gets the message from its
    // beginning.
    if (MessageReader(message).ReadBits(16) == MSG_CS_AI2MODE_FUEL_CHARGE) return;  // nothing here takes fuel
    CAI2PlayerController::OnMessage(player, message);
}

/// He pays for what is accepted here.
bool CShipyard_AI2PlayerController::UseDefenceWeapon(int kind, int category, int& result) {
    // The refusal is set first and holds for the early exits that give no other reason.
    result = kChoiceRefused;
    if (m_bOnRappel) return false;
    // Comes before the other categories, so a rider can't buy or upgrade anything; he gets
    // kChoiceRides as the reason.
    if (m_hTower && category != kShopRideTower) {
        result = kChoiceRides;
        return false;
    }
    if (category == kShopRideTower) return true;
    if ((category >= kShopSentryGun && category <= kShopSentryGun + kSentryGrades) ||
        (category >= kShopClaymore && category <= kShopLastShocker) || category == kShopHealingBase)
        return m_DefenceSystem.SelectForPurchase(*this, kind);
    // Upgrades concern something already placed, so they go another way than purchases, and
    // UpgradePlaced gets the result to give its own answer.
    return IsShipyardUpgrade(category) && m_DefenceSystem.UpgradePlaced(*this, kind, result);
}

bool CShipyard_AI2PlayerController::OnComboKill() {
    const CShipyard_GameRuleAI2Mode* const rule = Rule();
    // In the bonus round the kill is answered here, so the base's combo handling doesn't run for
    // it.
    return (rule && rule->IsBonusRoundActive()) || CAI2PlayerController::OnComboKill();
}
