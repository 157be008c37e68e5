// Weapons that a character only has for a while: special and mounted ones as the primary, the rope's as the melee
// weapon. What lay in the slot waits until they are given back.

#include "character/character_mgr.h"
#include "character/nano_steps.h"
#include "character/weapon_steps.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "modes/wave/cards/tech_card.h"
#include "modes/wave/replication.h"
#include "player/player_obj.h"
#include "player/slot_weapon.h"
#include "protocol/object_messages.h"
#include "protocol/player_motion.h"
#include "rules/ai_levels.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <algorithm>
#include <utility>

namespace {

constexpr std::uint16_t kRopeWeapon = 686;

template <class Entries>
auto* FindEntry(Entries& entries, std::uint16_t id) {
    const auto entry = std::ranges::find(entries, id, &StockEntry::m_nId);
    return entry != entries.end() ? &*entry : nullptr;
}

// ---- Taking

/// Answers the new weapon in hand, null when there is none of this kind.
CWeapon* Borrow(CCharacter& character, HOBJECT lender, const CWeapon& offered) {
    LeaveGunAndRope(character);  // only one weapon can wait
    WeaponPlace& slot = SlotsInUse(character)[kTargetSlotPrimary];
    character.m_hLendingObject = lender;
    character.m_nStowedWeapon = slot;
    slot = CreateWeapon(offered.m_nWeaponId, character.tCharacterIndex);
    character.SetCurrentWeapon(kTargetSlotPrimary, kNewWeapon);
    return character.m_pWeapon;
}

/// The whole supply lies in the magazine, however small that is, and stays there.
void Load(CWeapon& weapon, int supply, std::uint16_t clip, std::uint16_t reserve) {
    weapon.m_nLentRounds = static_cast<std::int16_t>(std::max(supply, int{clip}));
    weapon.m_nClip = static_cast<std::int16_t>(clip);
    weapon.m_nReserve = static_cast<std::int16_t>(reserve);
    weapon.NotifyOwnerAmmoChanged();
}

std::uint16_t GetSecondMagazine(const CWeapon& weapon) {
    const int second = weapon.m_pRecord ? weapon.m_pRecord->SubWeaponIndex : -1;
    const WeaponBute* const record = second >= 0 ? GetWeaponBute(second) : nullptr;
    return record ? record->AmmoPerMagazine : std::uint16_t{0};
}

// ---- Giving back

/// Thrown, and nothing left. A defence weapon that waits to be placed has no ammunition.
bool IsSpent(const CWeapon& weapon) {
    return weapon.m_pRecord && IsThrowableSlot(*weapon.m_pRecord) && !weapon.HasAmmoForShot();
}

/// The slot from before the loan, if there is still something to do with it.
int GetSlotToReturnTo(CCharacter& character) {
    int slot = character.m_nPrevWeaponSlot;
    if (IsThrowableSlot(slot)) {
        const CWeapon* const weapon = GetWeapon(character.GetWeaponSlotItem(slot));
        if (!weapon)
            slot = character.m_nPrevWeaponSlot2;
        else if (IsSpent(*weapon))
            slot = kTargetSlotMelee;
    }
    if (slot == kTargetSlotThrowableC4 && character.GetWeaponSlotItem(slot) == kNoWeapon) return GetNextSlot(character);
    if (!GetWeapon(character.GetWeaponSlotItem(slot))) return kTargetSlotMelee;
    const TechCard* const card = slot == kTargetSlotThrowableC4 ? FindTechCard(character.m_hObject) : nullptr;
    return card && !card->m_bActivating ? GetNextSlot(character) : slot;
}

/// A team of a Wave match shares the ammunition of its mounted weapons.
void ShareMountedAmmo(const CCharacter& character, std::int16_t clip) {
    const PlayerReplicationInfo* const own = FindPlayerReplicationInfo(character.m_hObject);
    if (!own) return;
    for (CCharacter* const member : g_pCharacterMgr->GetSlots()) {
        const PlayerReplicationInfo* const info = member ? FindPlayerReplicationInfo(member->m_hObject) : nullptr;
        if (info && info->m_TeamIndex == own->m_TeamIndex)
            member->m_tMountedStock.m_nCountA = static_cast<std::uint16_t>(clip);
    }
}

/// What the lender gets back. In the boss's level an empty one is full again.
std::uint16_t GetAmmoForLender(StockTable& stock, std::uint16_t weaponId) {
    if (stock.GetCountA(weaponId) == 0 && GetRoomInfo()->nAILevel == kBossLevel) stock.ResetCounts();
    return stock.GetCountA(weaponId);
}

/// A mutant has his claws and what his skill throws. The rest is from when he was a soldier.
bool MayHold(const CCharacter& character, const CWeapon& weapon) {
    return !character.m_bNano || IsSkillWeapon(character, weapon.m_nWeaponId);
}

/// What has come into his hand on the rope stays there. A weapon without ammunition isn't worth going back to.
int GetSlotAfterRappel(CCharacter& character) {
    const int current = character.m_nCurrentWeaponSlot;
    const int slot = current == kTargetSlotMelee ? character.m_nPrevWeaponSlot : current;
    const std::uint16_t handle = character.GetWeaponSlotItem(slot);
    const CWeapon* const weapon = GetWeapon(handle);
    if (handle == kNoWeapon || (IsThrowableSlot(slot) && (!weapon || IsSpent(*weapon)))) return kTargetSlotMelee;
    return weapon && !MayHold(character, *weapon) ? int{kTargetSlotMelee} : slot;
}

/// The knife that the user has brought along.
void RenewMelee(CCharacter& character) {
    const WeaponBag* const bag = GetWornBag(character);
    if (!bag) return;
    const std::uint16_t handle =
        CreateWeapon(bag->anWeapon[kTargetSlotMelee], character.tCharacterIndex, bag->nLook != 0);
    character.SetWeaponSlotItem(kTargetSlotMelee, handle);
    if (CWeapon* const weapon = GetWeapon(handle)) FillMagazine(*weapon);
}

/// The rope's weapon goes, and what it has replaced comes back.
void PutRopeAway(CCharacter& character) {
    if (character.m_bLentWeapon) return;  // on a sliding wall: what is stowed is a primary weapon
    WeaponPlace& slot = SlotsInUse(character)[kTargetSlotMelee];
    const CWeapon* const rope = GetWeapon(slot);
    if (rope && rope->m_nWeaponId == kRopeWeapon) slot = kNoWeapon;
    const WeaponPlace stowed = std::exchange(character.m_nStowedWeapon, kNoWeapon);
    if (slot != kNoWeapon) return;  // another bag's, which he has taken meanwhile
    CWeapon* const weapon = GetWeapon(stowed);
    if (!weapon) return;
    slot = stowed;
    weapon->FillClip();
}

void AcknowledgeRappel(const CCharacter& character, int rappelId, float value) {
    const auto slot = static_cast<std::int8_t>(character.tCharacterIndex);
    SendToClient(Pack(MSG_SC_RAPPEL_INTERACTIVE_ACK,
                      GAMEPROTO_SC_RAPPEL_INTERACTIVE_ACK{.m_nPlayer = character.tCharacterIndex,
                                                          .m_nArea = static_cast<std::int8_t>(rappelId),
                                                          .m_nClimber = slot,
                                                          .m_bOnRappel = character.m_bOnRappel,
                                                          .m_fRope = value}),
                 {});
}

}  // namespace

void StockTable::AddEntry(std::uint16_t id, std::uint16_t countA, std::uint16_t countB) {
    if (FindEntry(m_Entries, id)) return;
    if (StockEntry* const free = FindEntry(m_Entries, kNoWeapon)) *free = {id, countA, countA, countB, countB};
}

std::uint16_t StockTable::GetCountA(std::uint16_t id) const {
    const StockEntry* const entry = FindEntry(m_Entries, id);
    return entry ? entry->m_nCountA : std::uint16_t{0};
}

std::uint16_t StockTable::GetCountB(std::uint16_t id) const {
    const StockEntry* const entry = FindEntry(m_Entries, id);
    return entry ? entry->m_nCountB : std::uint16_t{0};
}

void StockTable::SetCountA(std::uint16_t id, std::uint16_t count) {
    if (StockEntry* const entry = FindEntry(m_Entries, id)) entry->m_nCountA = count;
}

void StockTable::TakeB(std::uint16_t id) {
    if (StockEntry* const entry = FindEntry(m_Entries, id); entry && entry->m_nCountB > 0) --entry->m_nCountB;
}

void StockTable::ResetCounts() {
    for (StockEntry& entry : m_Entries) entry.m_nCountA = entry.m_nStartA, entry.m_nCountB = entry.m_nStartB;
}

void CCharacter::TakeSpecialWeapon(HOBJECT lender, const CWeapon& offered) {
    if (m_pAltWeapon) {
        m_bAltWeapon = false;
        SendAckSwapSubWeapon();
    }
    m_nPrevWeaponSlot2 = m_nPrevWeaponSlot;
    CWeapon* const weapon = Borrow(*this, lender, offered);
    m_aStock.AddEntry(offered.m_nWeaponId, static_cast<std::uint16_t>(offered.GetMaxReserveAmmo()),
                      GetSecondMagazine(offered));
    m_bLentWeapon = true;
    if (weapon) Load(*weapon, offered.GetMaxReserveAmmo(), m_aStock.GetCountA(offered.m_nWeaponId), 0);
    TellAboutWeapons(*this);
}

void CCharacter::TakeMountedWeapon(HOBJECT lender, const CWeapon& offered, std::uint16_t ammo) {
    CWeapon* const weapon = Borrow(*this, lender, offered);
    if (m_tMountedStock.m_nId == kNoWeapon) {
        const auto reserve = static_cast<std::uint16_t>(offered.GetMaxReserveAmmo());
        m_tMountedStock = {offered.m_nWeaponId, reserve, reserve, 0, 0};
    }
    if (weapon) {
        Load(*weapon, offered.GetMaxReserveAmmo(), ammo, ammo);
        g_pCommon->SetFlags(weapon->m_hWorldObject, FlagWord::Main, 0, kFlagVisible);
    }
    TellAboutWeapons(*this);
    m_bLentWeapon = true;
}

void CCharacter::ReturnSpecialWeapon() {
    if (!m_bLentWeapon) return;
    m_bLentWeapon = false;
    m_bAltWeapon = false;
    const bool isWave = IsWaveGameType(GetGameType());
    WeaponPlace& slot = SlotsInUse(*this)[kTargetSlotPrimary];
    const WeaponPlace lent = slot;
    const CWeapon* const weapon = GetWeapon(lent);
    const bool isCounted = weapon && !(weapon->m_pRecord && IsWaveSpecialWeapon(*weapon->m_pRecord));
    if (isCounted && isWave) ShareMountedAmmo(*this, weapon->m_nClip);
    if (isCounted && !isWave) m_aStock.SetCountA(weapon->m_nWeaponId, static_cast<std::uint16_t>(weapon->m_nClip));

    slot = m_nStowedWeapon;
    m_nStowedWeapon = kNoWeapon;
    SetCurrentWeapon(GetSlotToReturnTo(*this), kNewWeapon);
    TellAboutWeapons(*this);

    MessageWriter release = Pack(kObjectMessageRelease);
    release.WriteBits(isCounted && !isWave ? GetAmmoForLender(m_aStock, weapon->m_nWeaponId) : 0, 16);
    g_pServer->SendToObject(release, m_hObject, std::exchange(m_hLendingObject, {}));
    m_pAltWeapon = nullptr;
}

void CCharacter::OnRappelInteractiveReq(int rappelId, float value, bool statusOnly) {
    m_nRappelId = rappelId;
    if (!statusOnly) {
        ReturnSpecialWeapon();  // only one weapon can wait
        m_bOnRappel = true;
        m_nStowedWeapon = SlotsInUse(*this)[kTargetSlotMelee];
        SlotsInUse(*this)[kTargetSlotMelee] = CreateWeapon(kRopeWeapon, tCharacterIndex);
        SetCurrentWeapon(kTargetSlotMelee, kNewWeapon);
        SendWeaponSlotInfoToClient(0);
    }
    AcknowledgeRappel(*this, rappelId, value);
}

void CCharacter::EndRappel(int rappelId) {
    m_bOnRappel = false;
    if (std::exchange(m_nRappelId, -1) != -1) {
        PutRopeAway(*this);
        const int slot = GetSlotAfterRappel(*this);
        if (GetWeaponSlotItem(slot) == kNoWeapon) RenewMelee(*this);
        SetCurrentWeapon(slot, kNewWeapon);
        if (GetWeaponSlotItem(m_nCurrentWeaponSlot) != kNoWeapon) TellAboutWeapons(*this);
    }
    AcknowledgeRappel(*this, rappelId, 0);
}
