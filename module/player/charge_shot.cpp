// Weapons whose special shot must be charged first. Each life begins with some of it done.

#include "character/weapon_steps.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "protocol/fire.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

// Seconds that a charge is shorter than the weapon's record says.
constexpr float kFirstHeadStart = 1;
// Taken off ChargingTime after each shot. With a ChargingTime of 10 the server counts 7 seconds,
// while the clients are told the full 10.
constexpr float kHeadStart = 3;

// The countdown at the start of a life: a RespawnChargingTime of 20 begins at 19.
float GetFirstTime(const WeaponBute& weapon) { return weapon.RespawnChargingTime - kFirstHeadStart; }

// The charged shot is a weapon of its own, the one that SubWeaponIndex names in the record of the
// weapon being charged.
WeaponPlace CreateChargeWeapon(const CPlayerObj& player, const WeaponBute& weapon) {
    return WeaponPlace(CreateWeapon(static_cast<std::uint16_t>(weapon.SubWeaponIndex), player.tCharacterIndex));
}

// An empty slot and a weapon without a charge both give end(), so callers need just one test.
auto FindRecord(CPlayerObj& player, int slot) {
    const CWeapon* const weapon = GetWeapon(player.GetWeaponSlotItem(slot));
    return weapon ? player.m_ChargeRecords.find(weapon->m_nWeaponId) : player.m_ChargeRecords.end();
}

}  // namespace

// ---- The player's weapons

int CPlayerObj::CountBagWeaponsWithFlags(std::uint32_t mask) const {
    const UserInfo* const user = GetPresentUser(tCharacterIndex);
    if (!user) return 0;
    int count = 0;
    for (const WeaponBag& bag : user->tBag)
        count += static_cast<int>(std::ranges::count_if(bag.anWeapon, [mask](std::uint16_t weaponId) {
            // One common bit with the mask is enough. A weapon that lies in two bags counts twice.
            return weaponId != kNoWeapon && (GetWeaponFlags(1, weaponId) & mask) != 0;
        }));
    return count;
}

// Restarts the charges he already has but keeps their m_nChargeWeapon, so no second one is created
// for them. The bags come afterwards: AddPickedWeapon then adds only what has no record yet.
void CPlayerObj::RefillChargeRecords() {
    for (auto& [weaponId, charge] : m_ChargeRecords)
        if (const WeaponBute* const weapon = GetWeaponBute(weaponId))
            charge = {.m_nChargeWeapon = charge.m_nChargeWeapon, .m_fTime = GetFirstTime(*weapon)};
    if (const UserInfo* const user = GetPresentUser(tCharacterIndex))
        for (const WeaponBag& bag : user->tBag)
            std::ranges::for_each(bag.anWeapon, [this](std::uint16_t weaponId) { AddPickedWeapon(weaponId); });
}

void CPlayerObj::AddPickedWeapon(std::uint16_t weaponId) {
    const WeaponBute* const weapon = GetWeaponBute(weaponId);
    // Picking up a known weapon again must not restart its countdown or replace its charge weapon.
    if (!IsPlainChargeShotWeapon(weapon) || m_ChargeRecords.contains(weaponId)) return;
    m_ChargeRecords[weaponId] = {.m_nChargeWeapon = CreateChargeWeapon(*this, *weapon),
                                 .m_fTime = GetFirstTime(*weapon)};
}

void CPlayerObj::ArmScanChargeWeapon() {
    const WeaponBute* const weapon = GetWeaponBute(m_ScannedWeapon.m_nWeaponId);
    // Assigned in both cases, so scanning a weapon without a charge shot also stops the countdown
    // of an earlier scan.
    m_bCharging = IsPlainChargeShotWeapon(weapon);
    if (!m_bCharging) return;
    // A scanned weapon counts in the player's own m_fChargeTime, not in m_ChargeRecords.
    m_fChargeTime = GetFirstTime(*weapon);
    m_nChargeWeapon = CreateChargeWeapon(*this, *weapon);
    m_ScannedWeapon.m_nChargeWeapon = m_nChargeWeapon;
    m_bHasChargeWeapons = true;
    SendToClient(
        Pack(MSG_SC_VVIP_CHARGESHOT, GAMEPROTO_SC_VVIP_CHARGESHOT{.m_bCharge = true,
                                                                  .m_fRespawnChargingTime = weapon->RespawnChargingTime,
                                                                  .m_fChargingTime = weapon->ChargingTime}),
        m_hClient);
}

// ---- Charging

void CPlayerObj::UpdateChargeShot(float seconds) {
    if (!m_pWeapon || !m_bHasChargeWeapons) return;
    const CWeapon* const inSlot = GetWeapon(GetWeaponSlotItem(m_nCurrentWeaponSlot));
    // The records of weapons that he doesn't hold count down too, so a charge goes on while he
    // uses another one. Only the weapon in the current slot can make the shot ready.
    for (auto& [weaponId, charge] : m_ChargeRecords) {
        if (!charge.m_bCharged) {
            charge.m_fTime -= seconds;
            charge.m_bCharged = charge.m_fTime <= 0;
        }
        if (!charge.m_bCharged || !inSlot || inSlot->m_nWeaponId != weaponId) continue;
        charge.m_bPending = false;
        SetChargeReady();
    }
    if (!m_bCharging) return;
    m_fChargeTime -= seconds;
    // SetChargeReady leaves the time at zero, so this holds again on each update until a shot sets
    // a new time.
    if (m_fChargeTime <= 0) SetChargeReady();
}

void CPlayerObj::SetChargeReady() {
    if (!m_bHasChargeWeapons) return;
    m_bChargeReady = true;
    m_fChargeTime = 0;
}

void CPlayerObj::SendAckFireChargeShot(std::uint16_t weaponId) {
    const WeaponBute* const weapon = GetWeaponBute(weaponId);
    if (!m_bHasChargeWeapons || !IsPlainChargeShotWeapon(weapon)) return;
    const float time = weapon->ChargingTime - kHeadStart;
    // A scanned weapon has no need of a record, as its time is the player's own, set below.
    // Otherwise the record starts anew, and a weapon without one gets no answer.
    if (!m_bCharging) {
        const auto record = m_ChargeRecords.find(weaponId);
        if (record == m_ChargeRecords.end()) return;
        record->second.m_bCharged = false;
        record->second.m_fTime = time;
    }
    m_bChargeReady = false;
    m_fChargeTime = time;
    SendToClient(Pack(MSG_SC_ACK_FIRE_CHARGE_SHOT,
                      GAMEPROTO_SC_ACK_FIRE_CHARGE_SHOT{.m_nPlayer = tCharacterIndex,
                                                        .m_fRespawnChargingTime = weapon->RespawnChargingTime,
                                                        .m_fChargingTime = weapon->ChargingTime}),
                 {});
}

// ---- The weapon that comes into his hand

void CPlayerObj::SelectChargeRecord(int slot) {
    const auto charge = FindRecord(*this, slot);
    if (charge == m_ChargeRecords.end()) return;
    // Has to come before the assignment, which would make both sides equal and the notice would
    // never go out.
    if (m_nChargeWeapon != charge->second.m_nChargeWeapon) AnnounceChargeState();
    m_nChargeWeapon = charge->second.m_nChargeWeapon;
    // A finished charge isn't lost by this: its time is already at zero or below, so the next
    // UpdateChargeShot marks it as charged again.
    charge->second.m_bCharged = false;
}

void CPlayerObj::RefreshBagChargeState() {
    const auto charge = FindRecord(*this, kTargetSlotPrimary);
    if (charge == m_ChargeRecords.end()) return;
    // Unlike SelectChargeRecord, this announces even if the charge weapon stays the same, and it
    // leaves m_bCharged alone.
    AnnounceChargeStateOf(charge->first);
    m_nChargeWeapon = charge->second.m_nChargeWeapon;
}

void CPlayerObj::AnnounceChargeState() {
    if (m_pWeapon) AnnounceChargeStateOf(m_pWeapon->m_nWeaponId);
}

void CPlayerObj::AnnounceChargeStateOf(std::uint16_t weaponId) {
    const WeaponBute* const weapon = GetWeaponBute(weaponId);
    const auto found = m_ChargeRecords.find(weaponId);
    if (!m_bHasChargeWeapons || !m_pWeapon || !IsPlainChargeShotWeapon(weapon) || found == m_ChargeRecords.end())
        return;
    const ChargeRecord& charge = found->second;
    m_bChargeReady = charge.m_fTime < 0;
    m_fChargeTime = GetFirstTime(*weapon);

    GAMEPROTO_SC_ACK_FIRE_CHARGE_SHOT notice{.m_nPlayer = tCharacterIndex,
                                             .m_bReady = charge.m_bPending,
                                             .m_fRespawnChargingTime = weapon->RespawnChargingTime,
                                             .m_fChargingTime = charge.m_fTime};
    // For a pending charge the time left goes out as the respawn time, with the head start added
    // back: 12 seconds left are sent as 13. The charging time is then the full one of the weapon's
    // record.
    if (charge.m_bPending) {
        notice.m_fRespawnChargingTime = charge.m_fTime + kFirstHeadStart;
        notice.m_fChargingTime = weapon->ChargingTime;
    }
    SendToClient(Pack(MSG_SC_ACK_FIRE_CHARGE_SHOT, notice), {});
}
