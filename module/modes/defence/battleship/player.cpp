#include "modes/defence/battleship/player.h"

#include "character/lookups.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "modes/defence/battleship/rule.h"
#include "rules/participants.h"
#include "rules/rule_selector.h"
#include "shell/class_registration.h"

#include <utility>

REGISTER_CLASS(CAI2BattleShip_PlayerController);

namespace {

/// Null while it isn't played.
CGameRule_AI2BattleShip* RuleInBonusRound() {
    auto* const rule = dynamic_cast<CGameRule_AI2BattleShip*>(GetGameRule());
    return rule && rule->IsBonusRoundActive() ? rule : nullptr;
}

CWeapon* GetRodInHand(const CAIModePlayerControllerEx& player) {
    CWeapon* const weapon = player.HasTakenItem() ? player.m_pWeapon : nullptr;
    return weapon && weapon->m_nWeaponId == GetSpecialItemId(kDefenceLightningRod, 1) ? weapon : nullptr;
}

}  // namespace

/// He hasn't paid for the rod of the bonus round, so there is nothing to pay back.
void CAI2BattleShip_PlayerController::GiveItemBack() {
    if (RuleInBonusRound() && GetTakenKind() == kDefenceLightningRod) TakeItemBack();
    CAI2PlayerController::GiveItemBack();
}

void CAI2BattleShip_PlayerController::Respawn(bool nano, std::uint32_t option, int respawnCode) {
    CAI2PlayerController::Respawn(nano, option, respawnCode);
    m_bAwaitsRod = false;
    if (RuleInBonusRound()) m_bRespawnedInBonusRound = true;
}

/// In the bonus round he has the rod of his new life with his first bag.
void CAI2BattleShip_PlayerController::OnMsgWearSackReq(const GAMEPROTO_CS_WEAR_SACK_REQ& request) {
    CAI2PlayerController::OnMsgWearSackReq(request);
    const bool isFirst = std::exchange(m_bRespawnedInBonusRound, false);
    CGameRule_AI2BattleShip* const rule = RuleInBonusRound();
    if (isFirst && rule && IsLiving(*this)) rule->PrepareBonusRoundPlayer(*this);
}

/// A throw that has cost a round lets him say once where the lightning strikes.
void CAI2BattleShip_PlayerController::OnMsgThrowGrenade(const GAMEPROTO_CS_THROWGRENADE& request) {
    CWeapon* const rod = GetRodInHand(*this);
    const int rounds = rod ? rod->m_nClip + rod->m_nReserve : 0;
    CAI2PlayerController::OnMsgThrowGrenade(request);
    if (!rod || GetRodInHand(*this) != rod || rod->m_nClip + rod->m_nReserve >= rounds) return;
    m_bLightningRod = true;
    SetWeaponSlotItem(m_nCurrentWeaponSlot, rod->m_nHandle);  // the last one has left its slot
    if (RuleInBonusRound()) {
        rod->FillUp();
        SendShotInfo();
    } else {
        PutItemAway();
    }
}

bool CAI2BattleShip_PlayerController::UseDefenceWeapon(int kind, int category, int& result) {
    result = kChoiceRefused;
    if (IsShopUpgrade(category)) return m_DefenceSystem.UpgradePlaced(*this, kind, result);
    if (category < kShopSentryGun || category >= kShopNothing || category == kShopRideTower) return false;
    return !m_bOnRappel && m_DefenceSystem.SelectForPurchase(*this, kind);
}

void CAI2BattleShip_PlayerController::NoteShot(std::uint16_t weaponId) {
    const WeaponBute* const weapon = GetWeaponBute(weaponId);
    m_nShotWeapon = weaponId;
    m_nPelletsLeft = weapon ? weapon->ShotsPerAmmo : 0;
}

bool CAI2BattleShip_PlayerController::TakeShieldHit(std::uint16_t weaponId) {
    if (weaponId != m_nShotWeapon || m_nPelletsLeft <= 0) return false;
    --m_nPelletsLeft;
    return true;
}
