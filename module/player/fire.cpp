// What a client says of its player's shots, and what the model's fire key does.

#include "character/item_effects.h"
#include "cheat/checks.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "player/shot.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>

namespace {

// Taken off a weapon's ChargingTime when its charge clock is set anew: a ChargingTime of 10 sets
// the clock to 7.
constexpr float kChargeHeadStart = 3;  // seconds

}  // namespace

// False means only that the message couldn't be read. Without a round manager the shot is dropped,
// but its sequence number has been checked by then.
bool CPlayerObj::OnMsgClientFire(MessageReader message) {
    GAMEPROTO_CS_CLIENTFIRE fire;
    if (!fire.Read(message)) return false;
    CheckMessageSequence(fire.m_nSequence);
    if (g_pRoundMgr) PlayerShot(*this, fire).Handle();
    return true;
}

// A combo shot with a fire time rolls the effect and keeps the result in m_bFireItem; later timed
// shots outside a combo reuse it instead of rolling again. Shots without a time roll for
// themselves and leave the kept result alone.
bool CPlayerObj::CheckFireItem(const GAMEPROTO_CS_CLIENTFIRE& fire) {
    // Only the low byte counts, so a time of 256 is taken as none.
    const bool isTimed = static_cast<std::uint8_t>(fire.m_nFireTime) != 0;
    if (!fire.m_bCombo && isTimed) return m_bFireItem;
    const bool applies = RollItemEffect(*this, kShotEffect, FireMessageHasAITarget(fire));
    if (fire.m_bCombo && isTimed) m_bFireItem = applies;
    return applies;
}

bool FireMessageHasAITarget(const GAMEPROTO_CS_CLIENTFIRE& fire) {
    return std::ranges::any_of(fire.m_Bullets, [](const ClientBullet& bullet) {
        return std::ranges::any_of(
            bullet.m_Hits, [](const ClientHit& hit) { return hit.m_hObject && IsAIServerObject(hit.m_hObject); });
    });
}

// The caller passes the same `shared` for all hits that belong together, so one of them at most
// gets the mark. Critical values of 0, 1, 1 give false, true, false.
void MarkFirstShot(DamageStruct& hit, bool& shared) {
    hit.m_bFirstHit = !shared && hit.m_bVVIPCritical == 1;
    shared |= hit.m_bFirstHit;
}

void CPlayerObj::SendAckFireChargeShot(std::uint16_t weaponId) {
    const WeaponBute* const weapon = GetWeaponBute(weaponId);
    if (!m_bHasChargeWeapons || !IsPlainChargeShotWeapon(weapon)) return;
    const float time = weapon->ChargingTime - kChargeHeadStart;
    if (!m_bCharging) {
        // A weapon that isn't being charged needs a record. Without one neither the player's clock
        // nor the clients change.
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

bool CPlayerObj::OnMsgFire(std::string_view key) {
    if (!m_pWeapon) return false;
    const WeaponBute* const weapon = m_pWeapon->m_pRecord;
    const bool plants = weapon && weapon->TargetSlot == kTargetSlotBomb && !IsAIGameType(GetGameType());
    // Comes before the base class handles the key, so a refused bomb never gets as far as being
    // fired.
    if (plants && HackC4Kit::Check(this)) return false;
    if (!CCharacter::OnMsgFire(key) || !plants) return true;

    PrintLog(PrintLevel::Debug, "CPlayerObj::OnMsgFire() : %s - ", GetName());
    SendWeaponSlotInfoToClient(0);
    SendGetMyWeapon();
    SendAIShotInfo();
    SendAIScore();
    return true;
}
