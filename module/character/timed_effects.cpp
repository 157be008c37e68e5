// Effects that last for a while, and the items that cause them.

#include "character/find_character.h"
#include "character/weapon_steps.h"
#include "data/host_tables.h"
#include "data/item_bute.h"
#include "data/match_item_bute.h"
#include "data/weapon_bute.h"
#include "engine/host_table.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "player/slot_weapon.h"
#include "protocol/nano.h"
#include "protocol/notices.h"
#include "protocol/player_health.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

// Upper limit for added health. It also keeps the result within the single byte that the notice
// has for it.
constexpr int kMostHealth = 200;
constexpr int kImmortalReserve = 999;

// The slot is passed separately because SendAddTimeItem() may name another one than the
// character's own. The object handle is the character's in either case.
GAMEPROTO_SC_ADD_TIME_ITEM MakeTimeItemNotice(const CCharacter& character, std::uint8_t slot, std::uint32_t item,
                                              float value) {
    return {.m_nPlayer = slot,
            .m_nItem = static_cast<std::uint8_t>(item),
            .m_fValue = value,
            .m_hPlayer = character.m_hObject};
}

// Searches only the first m_nInventoryCount entries; what lies behind them isn't in use. Entries
// with an id of zero or less, or without a record, never reach the test. The first match wins and
// null means none. The result points into the inventory itself, so changes through it are changes
// to the entry.
template <class Test>
OwnedItem* FindItem(CCharacter& character, Test fits) {
    const auto end = character.m_aInventory.begin() + character.m_nInventoryCount;
    const auto found = std::find_if(character.m_aInventory.begin(), end, [&](const OwnedItem& item) {
        const ItemBute* const record = item.nId > 0 ? GetItemBute(static_cast<std::uint32_t>(item.nId)) : nullptr;
        return record && fits(*record);
    });
    return found != end ? &*found : nullptr;
}

/// All that he has but the bomb gives way to one weapon.
void ArmImmortal(CCharacter& character) {
    auto& slots = SlotsInUse(character);
    // The slots are merely emptied: nothing is dropped on the ground here.
    for (int slot = 0; slot < kWeaponSlots; ++slot)
        if (slot != kTargetSlotBomb) slots[slot] = kNoWeapon;
    slots[kTargetSlotSecondary] = CreateWeapon(kImmortalWeapon, character.tCharacterIndex);
    if (CWeapon* const weapon = GetWeapon(slots[kTargetSlotSecondary])) {
        // The base goes first so that the refill finds the raised reserve.
        weapon->m_nBaseReserve = kImmortalReserve;
        weapon->FillUp();
    }
    // The slot must be filled before the switch to it, and the clients hear of the weapons last,
    // when everything is in place.
    character.SetCurrentWeapon(kTargetSlotSecondary, {.m_bHideOld = true});
    TellAboutWeapons(character);
}

// The body is a single bit, written by hand after the header; only the character's own client gets
// it.
void SendCommanderBuff(const CCharacter& character, bool ready) {
    MessageWriter notice = Pack(MSG_SC_COMMANDER_ADVANCE_BUFF_STATE);
    notice.WriteBits(ready, 1);
    g_pServer->SendToClient(notice, GetClientOf(&character), Delivery::Guaranteed);
}

}  // namespace

// ---- Match items and health

void CCharacter::SendTimeItemsTo(HCLIENT client) {
    // One message per item, with number and value taken from the item table. Entries that the
    // table doesn't know are left out.
    for (const TimeItemEntry& entry : m_vecTimeItems)
        if (const MatchItemBute* const item = GetMatchItemBute(static_cast<int>(entry.m_nItem)))
            SendToClient(
                Pack(MSG_SC_ADD_TIME_ITEM, MakeTimeItemNotice(*this, tCharacterIndex, item->Number, item->ItemValue)),
                client);
}

void CCharacter::SendAddTimeItem(int item, float value, std::uint8_t slot) {
    g_pServer->SendToAllClients(
        Pack(MSG_SC_ADD_TIME_ITEM, MakeTimeItemNotice(*this, slot, static_cast<std::uint32_t>(item), value)),
        Delivery::Guaranteed);
}

void CCharacter::AddHealthAndNotify(int health) {
    // The notice carries the amount asked for next to the health that came of it. Adding 50 to 180
    // sends 50 and 200; taking 50 from 20 sends -50 and 0.
    m_nHealth = std::clamp(m_nHealth + health, 0, kMostHealth);
    GAMEPROTO_SC_ADD_HEALTH notice{.m_nPlayer = tCharacterIndex,
                                   .m_nAmount = static_cast<std::int8_t>(health),
                                   .m_nHealth = static_cast<std::uint8_t>(m_nHealth)};
    g_pServer->SendToAllClients(Pack(MSG_SC_ADD_HEALTH, notice), Delivery::Guaranteed);
}

// Both codes must match on the same item. FindInventoryEntryByIds2() compares the use code and the
// effect code instead.
OwnedItem* CCharacter::FindInventoryEntryByIds(int effectCode, int effectValue) {
    return FindItem(*this, [=](const ItemBute& item) {
        return item.GetEffectCode() == effectCode && item.GetEffectValue() == effectValue;
    });
}

OwnedItem* CCharacter::FindInventoryEntryByIds2(int code3, int code4) {
    return FindItem(*this,
                    [=](const ItemBute& item) { return item.GetUseCode() == code3 && item.GetEffectCode() == code4; });
}

// ---- Damage

void CCharacter::StartTimedModifier(int kind) {
    // Only hard skin with a row in the skill table starts anything. Any other kind leaves a
    // running modifier as it is, while a valid one replaces its factor and starts the timer again.
    const HostTable* const skills = g_pServer->GetHostTable(kSkillTable);
    const HostRow row = skills && kind == kHardSkin ? skills->FindRowById(kind) : HostRow{};
    if (!row) return;
    m_tTimedModifier.m_bActive = true;
    m_tTimedModifier.m_fFactor = row.Real("p_1");
    m_tTimedModifier.m_Timer.Start(static_cast<std::uint32_t>(row.Int("duration")));
}

// Tells whether the modifier still holds after the update. The call that finds the time over
// clears factor and timer too, and already returns false.
bool CCharacter::UpdateTimedModifier() {
    if (!m_tTimedModifier.m_bActive) return false;
    m_tTimedModifier.m_Timer.Update(g_pServer->Milliseconds());
    if (m_tTimedModifier.m_Timer.m_bDone) m_tTimedModifier = {};
    return m_tTimedModifier.m_bActive;
}

// Depends on what the upper body of this character plays at the moment: its name must stand in the
// weapon's list. The lists run in parallel, so one index must be valid in all of them.
bool CCharacter::RollWeaponAnimBuff(CCharacter& target, const WeaponBute& weapon) {
    const int playing = g_pModel->NowPlaying(m_hObject, m_nUpperTracker).animation;
    const std::optional<std::string> name = g_pModel->AnimationName(m_hObject, playing);
    if (!name) return false;
    for (std::size_t i = 0; i < weapon.XuanYuanBuffName.size(); ++i) {
        if (weapon.XuanYuanBuffName[i] != *name) continue;
        // With a chance of 30, rolls below 30 succeed. A failure goes on to the next entry, and
        // one with the same animation gets a roll of its own.
        if (static_cast<float>(m_tRandom.Next() % 100) >= weapon.XuanYuanBuffValue2[i]) continue;
        target.m_fVVIPCriticalRate = weapon.XuanYuanBuffValue3[i];
        target.m_nVVIPHeal = weapon.XuanYuanBuffValue4[i];
        return true;
    }
    return false;
}

// ---- Wave: immortality and the commander's buff

void CCharacter::StartImmortal(float seconds) {
    // A second start neither extends the time nor hands out the weapon again.
    if (m_bImmortal) return;
    LeaveGunAndRope(*this);
    m_bImmortal = true;
    m_nHealth = std::max(m_nHealth, 0);  // clients are told of it
    // Others than players get just the flag and the health: no notice, weapon or timer.
    if (!dynamic_cast<CPlayerObj*>(this)) return;
    MessageWriter notice = Pack(MSG_SC_START_IMMORTAL, ObjectNotice{.m_hObject = m_hObject});
    notice.WriteFloat(seconds);
    g_pServer->SendToClient(notice, GetClientOf(this), Delivery::Guaranteed);
    ArmImmortal(*this);
    // The timer counts milliseconds: 2.5 seconds become 2500.
    m_tImmortalTimer.Start(static_cast<std::uint32_t>(TruncateToInt32(seconds * 1000.0)));
}

void CCharacter::UpdateImmortal() {
    if (!m_bImmortal) return;
    m_tImmortalTimer.Update(g_pServer->Milliseconds());
    if (!m_tImmortalTimer.m_bDone) return;
    m_tImmortalTimer = {};
    EndImmortal();
}

void CCharacter::EndImmortal() {
    if (!m_bImmortal) return;
    // Lowered before OnDeath(), so that the death put off until now meets a character who is
    // mortal again. The killer is looked up by handle at this moment, since he was noted earlier.
    m_bImmortal = false;
    if (!dynamic_cast<CPlayerObj*>(this)) return;
    OnDeath(FindCharacterById(m_hDeferredKiller), m_tDeferredDeath);
    SendAIScore();
    g_pServer->SendToAllClients(Pack(MSG_SC_END_IMMORTAL, ObjectNotice{.m_hObject = m_hObject}), Delivery::Guaranteed);
}

// The client is told at once that the buff isn't ready; UpdateCommanderBuff() tells it the
// opposite when the time is over.
void CCharacter::StartCommanderBuff(std::uint32_t duration) {
    m_tCommanderBuff.Start(duration);
    m_bCommanderBuffReady = false;
    SendCommanderBuff(*this, false);
}

void CCharacter::UpdateCommanderBuff() {
    // Once ready, nothing more happens until the next start, so the notice goes out once per wait.
    if (m_bCommanderBuffReady) return;
    m_tCommanderBuff.Update(g_pServer->Milliseconds());
    if (!m_tCommanderBuff.m_bDone) return;
    m_bCommanderBuffReady = true;
    SendCommanderBuff(*this, true);
}
