// The rounds in a weapon, and how many may be there.

#include "character/character_mgr.h"
#include "character/lookups.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "shell/globals.h"
#include "shell/room_info.h"

#include <algorithm>
#include <utility>

namespace {

// The rate is a fraction on top, not a factor: 30 rounds at 0.25 make 37.5, cut to 37, and a rate
// of 0 leaves the number as it is.
int AddShare(int rounds, float rate) { return TruncateToInt32(rounds + double{rate} * rounds); }

/// Rounds that the items of whoever holds the weapon add to its magazine.
int GetHolderBonus(const CWeapon& weapon) {
    CCharacter* const holder = g_pCharacterMgr->GetCharacter(GetWeaponHolderSlot(weapon.m_nHandle));
    if (!holder || !holder->m_bAlive) return 0;
    // Unless the map shares such bonuses, somebody who has picked up another's weapon adds
    // nothing, though his own items might fit it.
    if (!IsCurrentMapBonusShared() && holder->tCharacterIndex != weapon.m_nOwner) return 0;
    return holder->GetItemAmmoBonus(GetUserInfoSlot(holder->tCharacterIndex), weapon, false);
}

// `maxClip` is the weapon's GetMaxClip, which takes longer than the rest.

void Clamp(CWeapon& weapon, int maxClip) {
    // The inner maximum keeps the upper limit from falling below 0, as std::clamp is undefined
    // when its limits are crossed. The result is never above the old count, or 0 for a negative
    // one, so the cast loses nothing.
    const auto clamp = [](std::int16_t rounds, int maximum) {
        return static_cast<std::int16_t>(std::clamp<int>(rounds, 0, std::max(maximum, 0)));
    };
    weapon.m_nClip = clamp(weapon.m_nClip, maxClip);
    weapon.m_nReserve = clamp(weapon.m_nReserve, weapon.GetMaxReserveAmmo());
    weapon.NotifyOwnerAmmoChanged();
}

// `part` is the clip or the reserve of this same weapon. A number outside 0 to `maximum` leaves it
// alone, yet the reload ends, both counts are clamped and the holder is told all the same.
bool Load(CWeapon& weapon, std::int16_t& part, int rounds, int maximum, int maxClip) {
    const bool fits = rounds >= 0 && rounds <= maximum;
    if (fits) part = static_cast<std::int16_t>(rounds);
    weapon.FinishReload();  // cancelling it would bring the old counts back
    Clamp(weapon, maxClip);
    return fits;
}

}  // namespace

int GetWeaponBaseClip(std::uint16_t weaponId) {
    const WeaponBute* const record = GetWeaponBute(weaponId);
    if (!record) return 0;
    return HasMutants(GetGameType()) ? record->NanoAmmoPerMagazine
                                     : GetWeaponModeValuePair(record, GetGameType()).m_nMagazine;
}

// With mutants `ofGameType` plays no part. In the AI modes the room's rate scales the result, so
// 90 rounds at 1.5 make 135, but a knife keeps its number. The check for usability counts only
// when the game type's own numbers are asked for.
int GetWeaponBaseReserve(const WeaponBute& record, bool ofGameType) {
    const int gameType = GetGameType();
    if (HasMutants(gameType)) return record.NanoMaxAmmo;
    const int rounds = ofGameType ? GetWeaponModeValuePair(&record, gameType).m_nMaximum : record.MaxAmmo;
    if (!IsAIGameType(gameType) || record.WeaponClass == kWeaponClassKnife) return rounds;
    if (ofGameType && !IsWeaponUsableByKind(&record, gameType, 0, 0)) return 0;
    return TruncateToInt32(double{GetRoomInfo()->fAIAmmoRate} * rounds);
}

int CWeapon::GetAmmoPerShot() const {
    const WeaponBute* const record = GetWeaponBute(m_nWeaponId);
    return record ? record->ShotMinusAmmo : 1;
}

int CWeapon::GetThrowAmmoPerMagazine() const {
    const WeaponBute* const record = GetWeaponBute(m_nWeaponId);
    return record ? record->ThrowAmmoPerMagazine : 0;
}

// A lent weapon's limit is its lent rounds, before all else. A linked one adds what the main one
// has gained over its base: with a base of 10, and a main one at 35 instead of 30, it gets 15.
// Passing false keeps the main one from following a link in its turn.
int CWeapon::GetMaxClip(bool applyLink) const {
    if (m_nLentRounds > 0) return m_nLentRounds;
    const int base = GetWeaponBaseClip(m_nWeaponId);
    if (applyLink && IsLinkedSubWeapon()) {
        const CWeapon& main = *GetMainWeapon();
        return base + main.GetMaxClip(false) - GetWeaponBaseClip(main.m_nWeaponId);
    }
    if (!m_pRecord) return base;
    const int rounds = base + GetHolderBonus(*this);
    // The share is taken of base and bonus together, and outside Wave the rate leaves the clip
    // alone.
    return IsWaveGameType(GetGameType()) ? AddShare(rounds, m_fAmmoRate) : rounds;
}

int CWeapon::GetMaxReserveAmmo() const {
    return IsLinkedSubWeapon() ? m_nBaseReserve : AddShare(m_nBaseReserve, m_fAmmoRate);
}

bool CWeapon::SetClipAmmo(int rounds) {
    const int maxClip = GetMaxClip();
    return Load(*this, m_nClip, rounds, maxClip, maxClip);
}

bool CWeapon::SetReserveAmmo(int rounds) { return Load(*this, m_nReserve, rounds, GetMaxReserveAmmo(), GetMaxClip()); }

// Asking for exactly the maximum makes Load accept it, and also ends a reload that is going on.
void CWeapon::FillClip() {
    const int maxClip = GetMaxClip();
    Load(*this, m_nClip, maxClip, maxClip, maxClip);
}

void CWeapon::FillUp() {
    const int maxClip = GetMaxClip(), maxReserve = GetMaxReserveAmmo();
    Load(*this, m_nClip, maxClip, maxClip, maxClip);
    Load(*this, m_nReserve, maxReserve, maxReserve, maxClip);
}

void CWeapon::ClampAmmo() { Clamp(*this, GetMaxClip()); }

bool CWeapon::ConsumeShot() {
    // At least one round goes, even when the record's cost is 0 or less.
    const int cost = std::max(GetAmmoPerShot(), 1);
    // Too few rounds for a shot stay in the clip, whereas ConsumeAmmo empties it when it falls
    // short.
    if (m_nClip < cost) {
        ClampAmmo();
        return false;
    }
    m_nClip = static_cast<std::int16_t>(m_nClip - cost);
    // Cancelling a reload brings back what was there before it, but not this shot.
    if (m_nReloadClip >= cost)
        m_nReloadClip = static_cast<std::int16_t>(m_nReloadClip - cost);
    else
        FinishReload();
    NotifyOwnerAmmoChanged();
    return true;
}

bool CWeapon::ConsumeAmmo(int rounds) {
    if (m_nClip < rounds) {
        m_nClip = 0;
        ClampAmmo();
        return false;
    }
    m_nClip = static_cast<std::int16_t>(m_nClip - rounds);
    NotifyOwnerAmmoChanged();
    return true;
}

void CWeapon::Reload() {
    // With 7 of 30 in the clip and 12 in reserve, the space is 23 but only 12 move, which leaves
    // 19 and 0. Nothing moves when the reserve or the space is smaller than the cost of one shot.
    const int space = GetMaxClip() - m_nClip;
    if (HasReserveAmmoForShot() && space > 0 && GetAmmoPerShot() <= space) {
        const bool oneByOne = m_pRecord && m_pRecord->ReloadSingleAmmo != 0;
        const int added = std::min<int>(oneByOne ? 1 : space, m_nReserve);
        m_nClip = static_cast<std::int16_t>(m_nClip + added);
        m_nReserve = static_cast<std::int16_t>(m_nReserve - added);
    }
    // The models change places even when no rounds have moved.
    if (m_hAlternateObject) std::swap(m_hWorldObject, m_hAlternateObject);
    ClampAmmo();
}

// Each count comes back only if it was recorded. Clearing the records afterwards keeps a second
// call from undoing later changes.
void CWeapon::CancelReload() {
    if (m_nReloadClip >= 0) m_nClip = m_nReloadClip;
    if (m_nReloadReserve >= 0) m_nReserve = m_nReloadReserve;
    FinishReload();
    NotifyOwnerAmmoChanged();
}

void CWeapon::FinishReload() { m_nReloadClip = m_nReloadReserve = -1; }

void CWeapon::SetAmmoRate(float rate, CCharacter* character, bool fill) {
    m_fAmmoRate = rate;
    if (character && IsLinkedSubWeapon()) {
        // GetMaxClip of a linked weapon reads the main one, so that needs the rate too. Without a
        // character and without `fill`, its base reserve and clip stay as they are.
        GetMainWeapon()->SetAmmoRate(rate, nullptr, false);
        m_nBaseReserve = static_cast<std::int16_t>(
            character->GetWeaponAmmoCapacity(GetUserInfoSlot(character->tCharacterIndex), *this));
    }
    if (fill) FillClip();
}

void CWeapon::NotifyOwnerAmmoChanged() {
    if (CCharacter* const holder = g_pCharacterMgr->GetCharacter(GetWeaponHolderSlot(m_nHandle)))
        holder->SendSpectatorAmmoInfo();
}
