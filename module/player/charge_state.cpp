// How far the charge shot of a weapon is that comes into a player's hand.

#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "protocol/fire.h"
#include "shell/senders.h"

// Brings a player's charge state in line with the weapon in a slot and sends out how far its
// charge is. SelectChargeRecord finds the weapon's record, has the state announced if the charge
// weapon changes, and only then takes that charge weapon over. The notice itself goes by
// m_pWeapon, not by the slot, and is built by AnnounceChargeStateOf from the time left in the
// record.
void CPlayerObj::SelectChargeRecord(int slot) {
    const CWeapon* const weapon = GetWeapon(GetWeaponSlotItem(slot));
    const auto charge = weapon ? m_ChargeRecords.find(weapon->m_nWeaponId) : m_ChargeRecords.end();
    if (charge == m_ChargeRecords.end()) return;
    if (m_nChargeWeapon != charge->second.m_nChargeWeapon) AnnounceChargeState();
    m_nChargeWeapon = charge->second.m_nChargeWeapon;
    charge->second.m_bCharged = false;
}

void CPlayerObj::AnnounceChargeState() {
    if (m_pWeapon) AnnounceChargeStateOf(m_pWeapon->m_nWeaponId);
}

void CPlayerObj::AnnounceChargeStateOf(std::uint16_t weaponId) {
    constexpr float kHeadStart = 1;  // second
    const WeaponBute* const weapon = GetWeaponBute(weaponId);
    const auto found = m_ChargeRecords.find(weaponId);
    if (!m_bHasChargeWeapons || !m_pWeapon || !IsPlainChargeShotWeapon(weapon) || found == m_ChargeRecords.end())
        return;
    const ChargeRecord& charge = found->second;
    m_bChargeReady = charge.m_fTime < 0;
    m_fChargeTime = weapon->RespawnChargingTime - kHeadStart;

    GAMEPROTO_SC_ACK_FIRE_CHARGE_SHOT notice{.m_nPlayer = tCharacterIndex,
                                             .m_bReady = charge.m_bPending,
                                             .m_fRespawnChargingTime = weapon->RespawnChargingTime,
                                             .m_fChargingTime = charge.m_fTime};
    if (charge.m_bPending) {
        // With 4 seconds left, a pending charge is announced with a respawn time of 5; one that
        // isn't pending sends those 4 as its charging time.
        notice.m_fRespawnChargingTime = charge.m_fTime + kHeadStart;
        notice.m_fChargingTime = weapon->ChargingTime;
    }
    SendToClient(Pack(MSG_SC_ACK_FIRE_CHARGE_SHOT, notice), {});
}
