// A player's client learns how much ammunition he has: after a reload, a purchase or a head kill, and whenever it may
// have miscounted.

#include "character/lookups.h"
#include "data/host_tables.h"
#include "data/item_abilities.h"
#include "data/table_searches.h"
#include "data/weapon_bute.h"
#include "data/weapon_ids.h"
#include "equipment/weapon.h"
#include "modes/arcade/rocket_round.h"
#include "modes/wave/cards/tech_card.h"
#include "player/player_obj.h"
#include "protocol/notices.h"
#include "protocol/weapon.h"
#include "rules/rule_selector.h"
#include "shell/globals.h"
#include "shell/map_kinds.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

// Builds the ammunition notice from the server's own counts and sends it to the player's client.
// Count reads one weapon, and Send adds the weapon id and the bonus flag. RefillAndSendShotInfo
// fills the weapon up before it reports, while SendCounts reports what is there and replaces some
// numbers for charges and rockets. ApplyAmmoItemBonus adds the rounds for a head kill to the clip
// and then reports them the same way.
GAMEPROTO_SC_SHOTINFO Count(const CWeapon& weapon) {
    return {.m_nWeaponHandle = weapon.m_nHandle,
            .m_nClip = static_cast<std::uint16_t>(weapon.m_nClip),
            .m_nMaxClip = static_cast<std::uint16_t>(weapon.GetMaxClip()),
            .m_nReserve = static_cast<std::uint16_t>(weapon.m_nReserve),
            .m_nMaxReserve = static_cast<std::uint16_t>(weapon.GetMaxReserveAmmo())};
}

// The notice is a copy, so the caller's stays unchanged. The bonus flag is judged by the weapon in
// hand, even when the counts are those of the alternative weapon.
void Send(CPlayerObj& player, const WeaponBute& weapon, GAMEPROTO_SC_SHOTINFO notice) {
    notice.m_nWeaponId = weapon.WeaponId;
    notice.m_bItemBonus = player.HasAmmoItemBonus();
    SendToClient(Pack(MSG_SC_SHOTINFO, notice), player.m_hClient);
}

/// Some weapons show something else than their rounds.
void ShowInstead(GAMEPROTO_SC_SHOTINFO& notice, int count) {
    // m_nClip is left alone and still shows the real rounds.
    notice.m_nMaxClip = notice.m_nReserve = notice.m_nMaxReserve = static_cast<std::uint16_t>(count);
}

void SendCounts(CPlayerObj& player, bool isFullNotice) {
    const CWeapon* const weapon = player.m_pWeapon;
    // This may be another weapon than m_pWeapon. The counts then come from the one in use, but
    // weapon id and throw magazine from m_pWeapon.
    const CWeapon* const used = player.GetActiveWeapon();
    if (!weapon || !weapon->m_pRecord || !used) return;

    GAMEPROTO_SC_SHOTINFO notice = Count(*used);
    if (used == weapon) {
        const TechCard* const card = FindTechCard(player.m_hObject);
        if (card && card->m_bUsesCharges && player.m_nCurrentWeaponSlot == kTargetSlotThrowableC4)
            ShowInstead(notice, card->GetMaxCharges());
        // Comes after the card and would overwrite its numbers. With a bonus rocket the maximum
        // and the reserve show 2, otherwise 1.
        if (GetCurrentMapKind() == kMapKindRocketAndKnife && weapon->m_pRecord->WeaponClass == kWeaponClassLauncher)
            ShowInstead(notice, HasBonusRocket(&player) ? 2 : 1);
    }
    notice.m_bFullNotice = isFullNotice;
    notice.m_nThrowMagazine = static_cast<std::uint16_t>(weapon->m_nThrowMagazine);
    Send(player, *weapon->m_pRecord, notice);
}

// Adds up all abilities that apply: 2 rounds from the mutant ability and 3 from a class ability
// make 5. The ability for any class is counted for pistols only. HasAmmoItemBonus just asks
// whether the sum reaches 1.
int GetItemRounds(CPlayerObj& player, int weaponClass) {
    const int type = GetGameType();
    int items = 0;
    if (HasMutants(type)) items += player.GetItemEffectValue(kAbilityNanoRounds, weaponClass);
    if (IsAIGameType(type)) items += player.GetItemEffectValue(kAbilityAIRounds, weaponClass);
    for (const int ability : kClassRoundsAbilities) items += player.GetItemEffectValue(ability, weaponClass);
    if (weaponClass == kWeaponClassPistol) items += player.GetItemEffectValue(kAbilityAllRounds, kAnyWeaponClass);
    return items;
}

// The item gives a level, and the table row for that level and weapon class gives the rounds.
// Fractions are cut off: 2.9 gives 2.
int GetHeadKillRounds(CPlayerObj& player, int weaponClass) {
    const int level = player.GetItemEffectValue(kAbilityHeadKillRounds, kAnyWeaponClass);
    if (level <= 0) return 0;
    const HostTable* const abilities = g_pServer->GetHostTable(kItemAbilityTable);
    return TruncateToInt32(
        FindRowMatch(abilities, kAbilityHeadKillRounds, 1, 1, weaponClass, 1, level).Real("value_1"));
}

}  // namespace

bool CPlayerObj::OnReload() {
    if (CWeapon* const weapon = GetActiveWeapon()) {
        // Both counts are noted before the base class handles the reload, so they are those from
        // before it.
        weapon->m_nReloadClip = weapon->m_nClip;
        weapon->m_nReloadReserve = weapon->m_nReserve;
        CCharacter::OnReload();
    }
    // Sent even when no weapon is active.
    SendToClient(Pack(MSG_SC_AMMORELOAD_CERTIFY), m_hClient);
    return true;
}

// Refills as well. To report the counts without changing them, use SendAIShotInfo or
// SendShotInfoEx.
void CPlayerObj::SendShotInfo() { RefillAndSendShotInfo(0); }

// 1 means the alternative weapon, any other value the main one.
void CPlayerObj::RefillAndSendShotInfo(int which) {
    CWeapon* const weapon = which == 1 ? m_pAltWeapon : m_pWeapon;
    if (!weapon || !weapon->m_pRecord) return;
    weapon->SetReserveAmmo(weapon->GetMaxReserveAmmo());
    weapon->FillClip();
    Send(*this, *weapon->m_pRecord, Count(*weapon));
}

void CPlayerObj::SendAIShotInfo() { SendCounts(*this, false); }
void CPlayerObj::SendShotInfoEx() { SendCounts(*this, true); }

bool CPlayerObj::ApplyAmmoItemBonus(std::uint16_t weaponId) {
    const WeaponBute* const record = m_pWeapon ? m_pWeapon->m_pRecord : nullptr;
    if (!record || GetGameType() == kGameTypeWeaponMaster) return false;
    // A weapon with an alternate object must be named by its sub weapon's index, any other by its
    // own id. On a mismatch nothing is changed or sent.
    const int expected = m_pWeapon->m_hAlternateObject ? record->SubWeaponIndex : m_pWeapon->m_nWeaponId;
    if (weaponId != expected) return false;
    // One of the three is enough: a map that shares the bonus, an own weapon, or one picked up.
    if (!IsCurrentMapBonusShared() && !OwnsWeaponInHand() && !HasPickedWeaponId(weaponId)) return false;

    // The clip never exceeds its maximum: 28 rounds and 5 for the kill give 30 in a clip of 30.
    // The reserve isn't touched.
    const int rounds = m_pWeapon->m_nClip + GetHeadKillRounds(*this, record->WeaponClass);
    m_pWeapon->SetClipAmmo(std::min(rounds, m_pWeapon->GetMaxClip()));
    Send(*this, *record, Count(*m_pWeapon));
    return true;
}

bool CPlayerObj::HasAmmoItemBonus() {
    // OwnsWeaponInHand also makes sure that m_pWeapon isn't null, which the lines below rely on.
    if (m_bLentWeapon || !OwnsWeaponInHand() || GetGameType() == kGameTypeWeaponMaster) return false;
    if (m_pWeapon->m_nWeaponId == kHunterGun || !m_pWeapon->m_pRecord) return false;
    if (GetItemRounds(*this, m_pWeapon->m_pRecord->WeaponClass) < 1) return false;
    // Where the bonus is shared, the weapon's owner doesn't matter and only the one-way mode is
    // excluded. Elsewhere the weapon must belong to this player.
    return IsCurrentMapBonusShared() ? GetGameType() != kGameTypeOneWay : m_pWeapon->m_nOwner == tCharacterIndex;
}

bool CPlayerObj::OwnsWeaponInHand() { return m_pWeapon && OwnsWeaponItem(*m_pWeapon); }
