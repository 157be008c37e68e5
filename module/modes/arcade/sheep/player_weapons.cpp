// What a player of the sheep mode fights with. In the last minigame that is the sheep weapon alone.

#include "character/weapon_steps.h"
#include "data/weapon_ids.h"
#include "equipment/weapon.h"
#include "modes/arcade/sheep.h"
#include "modes/arcade/sheep/player.h"
#include "modes/arcade/sheep/rule.h"
#include "player/bag_steps.h"
#include "player/slot_weapon.h"
#include "shell/room_info.h"

#include <utility>

namespace {

bool IsGoldMinigame() { return GameRule_SheepMode::GetInstance().IsGoldMinigame(); }

}  // namespace

// False for null and for players of other modes, because the cast gives null for both; the rule is
// then not asked.
bool HasOnlySheepWeapon(const CCharacter* character) {
    return dynamic_cast<const GamePlayer_SheepMode*>(character) && IsGoldMinigame();
}

void GamePlayer_SheepMode::SetupWeaponSlots(bool refill) {
    if (!IsGoldMinigame()) GatheringPlayer::SetupWeaponSlots(refill);
}

void GamePlayer_SheepMode::OnPickUpWeaponReq(const GAMEPROTO_CS_PICKUPWEAPONREQ& request) {
    // He gets an answer with kNoWeapon instead of silence, and the base class never sees the
    // request.
    if (m_pWeapon && m_pWeapon->m_nWeaponId == kSheepWeapon) return SendCompletePickWeapon(kNoWeapon);
    GatheringPlayer::OnPickUpWeaponReq(request);
}

// ---- Changing the bag

bool GamePlayer_SheepMode::KeepsSlot(int slot) const { return m_bHasSheepWeapon && slot == kTargetSlotMelee; }

bool GamePlayer_SheepMode::MayCarry(const WeaponBute& weapon, int place) {
    // Any melee weapon will do, because ChooseBagWeapon replaces whatever stands there with the
    // sheep weapon.
    if (IsGoldMinigame()) return weapon.TargetSlot == kTargetSlotMelee;
    return GatheringPlayer::MayCarry(weapon, place);
}

std::uint16_t GamePlayer_SheepMode::ChooseBagWeapon(std::uint16_t weaponId) const {
    return IsGoldMinigame() ? kSheepWeapon : GatheringPlayer::ChooseBagWeapon(weaponId);
}

bool GamePlayer_SheepMode::HasLookCheck() const { return !IsGoldMinigame() && GatheringPlayer::HasLookCheck(); }

// ---- Given and taken by the mode

void GamePlayer_SheepMode::TakeMeleeInHand() {
    if (!m_bLentWeapon) SetCurrentWeapon(kTargetSlotMelee, kNewWeapon);  // a machine gun keeps his hands
    SendWeaponSlotInfoToClient(0);
    SendAIShotInfo();
}

void GamePlayer_SheepMode::TakeSheepWeapon() {
    LeaveGunAndRope(*this);
    // If he already has the sheep weapon, a second call only refills it. Saving the slot again
    // would put the sheep weapon into m_nOwnMelee and lose his own.
    if (!m_bHasSheepWeapon) {
        const std::uint16_t handle = CreateWeapon(kSheepWeapon, tCharacterIndex);
        // Nothing has changed yet when the weapon can't be made, so he keeps his own.
        if (!GetWeapon(handle)) return;
        m_nOwnMelee = GetWeaponSlotItem(kTargetSlotMelee);
        m_nMeleeBag = m_nBag;
        SetWeaponSlotItem(kTargetSlotMelee, handle);
        m_bHasSheepWeapon = true;
    }
    if (CWeapon* const weapon = GetWeapon(GetWeaponSlotItem(kTargetSlotMelee))) Refill(*this, *weapon);
    TakeMeleeInHand();
}

/// Of the bag that he wears.
std::uint16_t GamePlayer_SheepMode::MakeBagMelee() {
    // The first melee weapon in the bag counts. It is made anew with the flag of its place;
    // without a bag or such a weapon the result is kNoWeapon.
    const WeaponBag* const bag = GetWornBag(*this);
    for (std::size_t place = 0; bag && place < bag->anWeapon.size(); ++place)
        if (const WeaponBute* const weapon = GetWeaponBute(bag->anWeapon[place]);
            weapon && weapon->TargetSlot == kTargetSlotMelee)
            return CreateWeapon(ChooseBagWeapon(bag->anWeapon[place]), tCharacterIndex, bag->abWeaponFlag[place]);
    return kNoWeapon;
}

void GamePlayer_SheepMode::PutSheepWeaponAway() {
    // Does nothing if he has no sheep weapon, so it can be called at any time. The flag is down
    // before the slot changes, and KeepsSlot no longer holds it.
    if (!std::exchange(m_bHasSheepWeapon, false)) return;
    // He may have changed bags meanwhile. Taken with bag 0 and put away with bag 2, he gets the
    // melee weapon of bag 2; if that has none, the old one comes back.
    if (m_nBag != m_nMeleeBag)
        if (const std::uint16_t melee = MakeBagMelee(); melee != kNoWeapon) m_nOwnMelee = melee;
    GetPlaceBelow(*this, kTargetSlotMelee) = m_nOwnMelee;
    m_nOwnMelee = kNoWeapon;
    // A dead player gets his weapon back in its place but not in his hands.
    if (m_bAlive) TakeMeleeInHand();
}

void GamePlayer_SheepMode::RefillAmmo() {
    // Melee weapons and whatever else he has are left as they are.
    for (const int slot : {kTargetSlotPrimary, kTargetSlotSecondary})
        if (CWeapon* const weapon = GetWeapon(GetWeaponSlotItem(slot))) Refill(*this, *weapon);
    SendAIShotInfo();
}

void GamePlayer_SheepMode::EquipFinalPhaseWeapons() {
    UserInfo* const user = GetUserInfoSlot(tCharacterIndex);
    // Checked before anything changes: the slot needs a user, and m_nBag must lie from 0 to
    // kBagCount - 1.
    if (!user || !user->bInUse || m_nBag < 0 || m_nBag >= kBagCount) return;
    // The order matters: the new weapons must be in their slots before they are charged and one is
    // taken in hand, and the client is told last, when all is settled.
    ChangeWeapons(*this, *user);
    PrepareSlotWeaponCharge();
    TakeFirstWeaponInHand(*this);
    SendWeapons();
}
