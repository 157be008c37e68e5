/*
 * Arms a player for his team's show time and undoes it afterwards. EquipAsBigHead takes off his
 * armour, lends him the mode's melee weapon and remembers the slot he had in hand; EndBigHead
 * reverses these steps. A saved slot of -1 means there is nothing to undo. The head level is set
 * apart from this, by SetBigHead and SetHeadLevel.
 */
#include "modes/arcade/big_head/player.h"

#include "character/character_mgr.h"
#include "character/senders.h"
#include "character/weapon_steps.h"
#include "data/weapon_bute.h"
#include "equipment/armor.h"
#include "equipment/weapon.h"
#include "modes/arcade/big_head.h"
#include "modes/arcade/big_head/rule.h"
#include "player/slot_weapon.h"
#include "shell/capped_sum.h"
#include "shell/class_registration.h"
#include "shell/globals.h"

#include <algorithm>
#include <utility>

REGISTER_CLASS(GamePlayer_BigHead);

bool IsBigHead(const CCharacter* character) {
    const auto* const player = dynamic_cast<const GamePlayer_BigHead*>(character);
    return player && player->IsBigHead();
}

float GetBigHeadScale(const CCharacter* character) {
    constexpr float kScales[] = {0.6f, 2, 2.5f, 3, 3.5f, 5};
    const auto* const player = dynamic_cast<const GamePlayer_BigHead*>(character);
    // The level is the index: the normal level 2 gives 2.5, a big head's level 5 gives 5.
    return player ? kScales[player->m_nHeadLevel] : 1;
}

void BigHeadCounter::Add(int amount) {
    m_nCount = CappedSum(m_nCount, amount);
    m_nTime = g_pServer->Milliseconds();
}

// Stops at 4, so kills alone never make a big head; level 5 comes only from SetBigHead.
void GamePlayer_BigHead::SetHeadLevel(int level) { m_nHeadLevel = std::clamp(level, 0, kHighestLevel); }

void GamePlayer_BigHead::WearArmor(bool on) {
    for (const int index : {int{m_anArmorIndex[0]}, int{m_anArmorIndex[1]}, int{m_nExtraArmorIndex}})
        if (CArmor* const armor = GetArmor(index)) armor->m_bEquipped = on;
}

void GamePlayer_BigHead::TellAll() {
    SendPlayerInfoToObservers();
    SendAIScore();
    SendWeapons();
}

/// In place of his knife. It may be there already, or be his own.
void GamePlayer_BigHead::TakeBigHeadWeapon(int weaponId) {
    WeaponPlace& place = SlotsInUse(*this)[kTargetSlotMelee];
    const CWeapon* const old = GetWeapon(place);
    // With the lent weapon already in place nothing may change, or it would be saved as his own
    // and his knife lost.
    if ((old && old->m_nHandle == m_nLentMelee) || weaponId < 0 || weaponId >= kNoWeapon) return;
    m_nLentMelee = m_nSavedMelee = kNoWeapon;
    // His own weapon is the right one. Both handles stay empty, so there is nothing to return
    // later.
    if (old && old->m_nWeaponId == weaponId) return;
    m_nLentMelee = CreateWeapon(static_cast<std::uint16_t>(weaponId), tCharacterIndex);
    CWeapon* const weapon = GetWeapon(m_nLentMelee);
    if (!weapon) return;
    m_nSavedMelee = place;
    place = m_nLentMelee;
    Refill(*this, *weapon);
}

void GamePlayer_BigHead::ReturnBigHeadWeapon() {
    WeaponPlace& place = GetPlaceBelow(*this, kTargetSlotMelee);
    // If the place no longer holds the lent weapon, what is there now stays.
    if (m_nLentMelee != kNoWeapon && place == m_nLentMelee) place = m_nSavedMelee;
    m_nLentMelee = m_nSavedMelee = kNoWeapon;
}

void GamePlayer_BigHead::BecomeBigHead(int weaponId) {
    if (!m_bAlive) return;
    SetHealth(m_nMaxHealth);
    EquipAsBigHead(weaponId);
}

/// He may be one already, and only have changed his bag or come back.
void GamePlayer_BigHead::EquipAsBigHead(int weaponId) {
    if (!m_bAlive) return;
    LeaveGunAndRope(*this);
    m_bRoundFactorActive = true;
    WearArmor(false);
    TakeBigHeadWeapon(weaponId);
    // A repeated call finds the melee slot in hand, put there by the first one, and must not save
    // it over the slot he really came from. If he held melee at the very start, the saved slot is
    // still -1 and melee is saved.
    if (m_nCurrentWeaponSlot != kTargetSlotMelee || m_nSavedSlot < 0) m_nSavedSlot = m_nCurrentWeaponSlot;
    SetCurrentWeapon(kTargetSlotMelee, kNewWeapon);
    ArmFireBan(*this);
    TellAll();
}

void GamePlayer_BigHead::EndBigHead() {
    // Clearing the slot at once makes a second call do nothing.
    const int slot = std::exchange(m_nSavedSlot, -1);
    if (slot < 0) return;
    m_bRoundFactorActive = false;
    WearArmor(true);
    ReturnBigHeadWeapon();
    // The dead get their armour and knife back too, but no weapon is put in hand.
    if (!m_bAlive) return;
    // The saved slot may be empty by now; then the next one is taken.
    SetCurrentWeapon(GetWeapon(GetWeaponSlotItem(slot)) ? slot : GetNextSlot(*this), kNewWeapon);
    ArmFireBan(*this);
    TellAll();
}

/// Who comes back in his team's show time is a big head at once.
void GamePlayer_BigHead::Respawn(bool nano, std::uint32_t option, int respawnCode) {
    // The base goes first, since BecomeBigHead ignores the dead.
    CPlayerObj::Respawn(nano, option, respawnCode);
    if (IsBigHead()) BecomeBigHead(GameRule_BigHead::GetInstance().GetWeapon());
}

/// Clients put it on in each life. It serves him once he is a big head no more.
bool GamePlayer_BigHead::OnSetArmorReq(MessageReader message) {
    const bool isHeard = CPlayerObj::OnSetArmorReq(message);
    if (IsBigHead()) {
        WearArmor(false);
        SendAIScore();
    }
    return isHeard;
}

void GamePlayer_BigHead::SendPlayerInfoToObservers() {
    for (const CCharacter* const other : g_pCharacterMgr->GetSlots())
        if (other && other->IsPlayingPerson()) SendPlayerInfoTo(*other);
    CPlayerObj::SendPlayerInfoToObservers();
}

// ---- A big head keeps his weapon

void GamePlayer_BigHead::OnReqDropWeapon(const GAMEPROTO_CS_REQ_DROPWEAPON& request) {
    if (!IsBigHead()) CPlayerObj::OnReqDropWeapon(request);
}

void GamePlayer_BigHead::OnPickUpWeaponReq(const GAMEPROTO_CS_PICKUPWEAPONREQ& request) {
    if (IsBigHead())
        SendCompletePickWeapon(kNoWeapon);
    else
        CPlayerObj::OnPickUpWeaponReq(request);
}

/// The last two places of a bag stay unused.
bool GamePlayer_BigHead::MayCarry(const WeaponBute& weapon, int place) {
    constexpr int kPlaces = 4;
    return place < kPlaces && CPlayerObj::MayCarry(weapon, place);
}
