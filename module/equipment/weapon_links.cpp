// Weapons with further functions, which are weapons of their own; and the rounds that a weapon has from its owner's
// items, which go when somebody else takes it and come back with him.

#include "character/character_mgr.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "shell/globals.h"
#include "shell/room_info.h"

#include <algorithm>

namespace {

CWeapon* FindLink(const std::map<int, std::uint16_t>& links, int weaponId) {
    const auto link = links.find(weaponId);
    return link != links.end() ? GetWeapon(link->second) : nullptr;
}

// Handles that no longer lead to a weapon with a record are passed over. The action mustn't add to
// or clear m_LinkedHandles, as the loop is walking through it.
template <class Action>
void ForEachLinked(const CWeapon& weapon, Action action) {
    for (const std::uint16_t handle : weapon.m_LinkedHandles)
        if (CWeapon* const linked = GetWeapon(handle); linked && linked->m_pRecord) action(*linked);
}

// Stops at 0, so taking off more rounds than are left never makes a count negative.
void Add(std::int16_t& rounds, int change) { rounds = static_cast<std::int16_t>(std::max(rounds + change, 0)); }

}  // namespace

CWeapon* CWeapon::GetLinkWeapon() const { return ::GetWeapon(m_nLinkHandle); }
CWeapon* CWeapon::GetMainWeapon() const { return ::GetWeapon(m_nMainHandle); }
CWeapon* CWeapon::GetChargeLinkWeapon() const { return ::GetWeapon(m_nChargeLinkHandle); }
// The main instance carries its own handle here and so isn't a sub weapon. When this is true,
// GetMainWeapon isn't null, which GetMaxClip and SetAmmoRate rely on.
bool CWeapon::IsLinkedSubWeapon() const { return m_nMainHandle != m_nHandle && GetMainWeapon(); }

CWeapon* CWeapon::GetModeLinkedWeapon() const {
    // Looked up anew at each call, so the answer follows the current game type.
    return FindLink(m_ModeLinks, GetLinkWeaponForMode(m_pModeLinkRecord, GetGameType()));
}

CWeapon* CWeapon::GetFlagLinkedWeapon(int value) const {
    return FindLink(m_FlagLinks, GetLinkWeaponForBuff(m_pFlagLinkRecord, value));
}

CWeapon* CWeapon::GetSecondPart() const { return ::GetWeapon(m_nSecondPart); }

void CWeapon::AddLinkedHandle(std::uint16_t handle) {
    if (std::ranges::find(m_LinkedHandles, handle) == m_LinkedHandles.end()) m_LinkedHandles.push_back(handle);
}

void CWeapon::AddModeLink(std::uint16_t handle, int weaponId, const WeaponBute* record) {
    // The first handle for a weapon id stays, while the record is replaced by that of the latest
    // call.
    m_ModeLinks.try_emplace(weaponId, handle);
    m_pModeLinkRecord = record;
}

void CWeapon::AddFlagLink(std::uint16_t handle, int weaponId, const WeaponBute* record) {
    m_FlagLinks.try_emplace(weaponId, handle);
    m_pFlagLinkRecord = record;
}

// Only forgets the others; it doesn't release them.
void CWeapon::ResetLinks() {
    m_nLinkSource = m_nLinkHandle = m_nMainHandle = m_nChargeLinkHandle = m_nSecondPart = kNoWeapon;
    m_LinkedAmmo.clear();
    m_LinkedHandles.clear();
    m_ModeLinks.clear();
    m_FlagLinks.clear();
    m_pModeLinkRecord = m_pFlagLinkRecord = nullptr;
}

// ---- Ammunition of the group

void CWeapon::RememberLinkedAmmo(const CWeapon& other) {
    m_LinkedAmmo[other.m_nMainHandle] = {other.m_nClip, other.m_nReserve};
}

LoadedAmmo CWeapon::TakeOverLinkedAmmo(const CWeapon& other, CCharacter* character) {
    // The other weapon's memory is copied first and its present counts last, so that the fresh
    // numbers win over older ones for the same main handle.
    for (const auto& [main, ammo] : other.m_LinkedAmmo) m_LinkedAmmo[main] = ammo;
    if (other.m_nMainHandle != kNoWeapon) RememberLinkedAmmo(other);
    if (m_nMainHandle == kNoWeapon) return {};
    // A group that was used before gets back what it had left, say 5 and 40, rather than a full
    // load. The counts are returned, not put into the weapon.
    if (const auto known = m_LinkedAmmo.find(m_nMainHandle); known != m_LinkedAmmo.end()) return known->second;

    const UserInfo* const user = character ? GetUserInfoSlot(character->tCharacterIndex) : nullptr;
    if (!user) return {};
    // Must come before GetMaxReserveAmmo, which works from this number.
    m_nBaseReserve = static_cast<std::int16_t>(character->GetWeaponAmmoCapacity(user, *this));
    return {static_cast<std::int16_t>(GetMaxClip()), static_cast<std::int16_t>(GetMaxReserveAmmo())};
}

// ---- Rounds from the owner's items

void CWeapon::RecordOwnerBonus(bool skipDead) {
    CCharacter* const holder = g_pCharacterMgr->GetCharacter(GetWeaponHolderSlot(m_nHandle));
    // The bonus can be recorded only while the owner himself still holds the weapon, so this has
    // to run before the table names another holder.
    if (!holder || holder->tCharacterIndex != m_nOwner || holder->m_bLentWeapon) return;
    if (skipDead && !holder->m_bAlive) return;
    const UserInfo* const user = GetUserInfoSlot(m_nOwner);
    const auto getPart = [&](std::int16_t rounds, bool ofReserve) {
        // No more than is left counts as bonus: with 3 rounds in the clip and a bonus of 5, it
        // records 3.
        return static_cast<std::int16_t>(std::min(int{rounds}, holder->GetItemAmmoBonus(user, *this, ofReserve)));
    };
    m_nBonusClip = getPart(m_nClip, false);
    m_nBonusReserve = getPart(m_nReserve, true);
}

void CWeapon::RecordOwnerBonusWithLinked(bool skipDead) {
    RecordOwnerBonus(skipDead);
    ForEachLinked(*this, [=](CWeapon& linked) { linked.RecordOwnerBonus(skipDead); });
}

void CWeapon::AdjustOwnerBonus(std::uint8_t newOwner, CWeapon& main) {
    if (newOwner == kNoPlayer) return SetOwner(kNoPlayer);
    const bool isRemoved = newOwner != m_nOwner;
    // Rounds move only when the weapon leaves its owner or returns to him. From A to B takes them
    // off, from B to C changes nothing, and from C to A puts them back.
    if (isRemoved == m_bBonusRemoved) return;
    m_bBonusRemoved = isRemoved;
    if (!m_pRecord || !IsWeaponUsableByKind(m_pRecord, GetGameType(), 0, 0)) return;

    const int sign = isRemoved ? -1 : 1;
    Add(m_nClip, sign * m_nBonusClip);
    Add(m_nReserve, sign * m_nBonusReserve);
    // The base reserve moves along, so that the limit changes with the rounds and the next clamp
    // fits the new holder.
    Add(m_nBaseReserve, sign * m_nBonusReserve);
    // The remembered counts are filed under main handles, so only an instance that is its own main
    // one has an entry to correct. Left as it was, that entry would bring the old rounds back at
    // the next takeover.
    if (m_nMainHandle != m_nHandle) return;
    if (const auto known = main.m_LinkedAmmo.find(m_nHandle); known != main.m_LinkedAmmo.end()) {
        Add(known->second.m_nClip, sign * m_nBonusClip);
        Add(known->second.m_nReserve, sign * m_nBonusReserve);
    }
}

void CWeapon::AdjustOwnerBonusWithLinked(std::uint8_t newOwner) {
    AdjustOwnerBonus(newOwner, *this);
    // The linked ones get this weapon as `main`, since its memory is the one to be corrected.
    ForEachLinked(*this, [&](CWeapon& linked) { linked.AdjustOwnerBonus(newOwner, *this); });
}
