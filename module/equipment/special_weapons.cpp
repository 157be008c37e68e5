/*
 * Keeps special weapons in a list from offer to end. AddSpecialWeapon enters one without an owner,
 * GiveToPlayer assigns it and starts the swap in the player's hands, and Update counts down its
 * time and ammunition until it is over; ReleaseOwnedBy takes it back earlier. A notice also
 * reaches the rule, which may change the list, so an entry is copied, and erased if it is over,
 * before the notices that end it go out.
 */
#include "equipment/special_weapons.h"

#include "character/find_character.h"
#include "data/host_tables.h"
#include "data/weapon_bute.h"
#include "engine/host_table.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "protocol/object_messages.h"
#include "protocol/pickups.h"
#include "protocol/throwing.h"
#include "rules/ai_levels.h"
#include "rules/round_mgr.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "shell/utils.h"
#include "world/level_object.h"

#include <algorithm>
#include <utility>

namespace {

constexpr std::uint8_t kOver = 255;          // in place of the seconds that are left
constexpr std::size_t kPositionLength = 13;  // clients know no longer name

CPlayerObj* GetAIModePlayer(int slot) {
    const bool isPlayer = slot >= kFirstAIModeSlot;
    return isPlayer ? dynamic_cast<CPlayerObj*>(GetCharacterInSlot(slot)) : nullptr;
}

CPlayerObj* GetOwner(const SpecialWeaponInfo& weapon) {
    return dynamic_cast<CPlayerObj*>(GetCharacterInSlot(weapon.m_nOwner));
}

void TellOwner(CSpecialWeaponMgr& manager, const SpecialWeaponInfo& weapon, const CPlayerObj& owner,
               std::uint8_t seconds) {
    if (owner.m_hClient) manager.SendCountdown(weapon.m_hObject, seconds, false, owner.m_hClient, true, weapon.m_nKind);
}

/// Some kinds are never reloaded.
bool IsEmpty(const SpecialWeaponInfo& weapon, const CPlayerObj& owner) {
    const CWeapon* const inHand = owner.GetWeaponChangeWeapon();
    // Empty hands do not count as an empty weapon, so a missing weapon does not end the loan.
    if (!inHand || inHand->HasClipAmmoForShot()) return false;
    // A slot kind is over with its clip, even if there is a reserve. The others are over only when
    // the reserve cannot feed a shot either.
    return IsSpecialWeaponSlotKind(weapon.m_nKind) || !inHand->HasReserveAmmoForShot();
}

}  // namespace

// ---- Offers

std::optional<SpecialWeaponSource> FindSpecialWeaponSource(int id) {
    const HostTable* const table = g_pServer->GetHostTable(kSpecialWeaponTable);
    // A missing table gives an empty row, so that it ends like an unknown id: no source.
    const HostRow row = table ? table->GetRowByKey(id) : HostRow{};
    if (!row) return {};
    return SpecialWeaponSource{.m_nWeaponId = static_cast<std::uint16_t>(row.Int("weapon")),
                               .m_bAmmoLimited = row.Bool("ammo_limited"),
                               .m_fArmTime = row.Real("arm_time"),
                               .m_fHoldTime = row.Real("hold_time")};
}

void CSpecialWeaponMgr::AddSpecialWeapon(int key, const std::string& position, const SpecialWeaponSource& source,
                                         std::uint8_t reservedFor) {
    const WeaponBute* const record = GetWeaponBute(source.m_nWeaponId);
    // The kind comes from the record, so a weapon without one is not offered at all.
    if (!record) return;
    m_Weapons.emplace(key, SpecialWeaponInfo{.m_Source = source,
                                             .m_nKind = record->SpecialWeaponType,
                                             .m_nReservedFor = reservedFor,
                                             .m_sPosition = position.substr(0, kPositionLength),
                                             .m_fArmCountdown = source.m_fArmTime,
                                             .m_fHoldCountdown = source.m_fHoldTime,
                                             .m_nArmSeconds = TruncateToUInt8(source.m_fArmTime),
                                             .m_nHoldSeconds = TruncateToUInt8(source.m_fHoldTime)});
}

void CSpecialWeaponMgr::GiveToPlayer(int key, std::uint8_t slot) {
    const auto [first, last] = m_Weapons.equal_range(key);
    // Takes the first offer of the key that is free and open to this slot. Equal keys keep their
    // order of insertion, so the oldest goes first.
    const auto found = std::find_if(first, last, [=](const auto& entry) {
        const SpecialWeaponInfo& weapon = entry.second;
        return weapon.m_nOwner == kNoPlayer && IsOneOf(weapon.m_nReservedFor, kNoPlayer, slot);
    });
    if (found == last) return;
    // Set before the copy is made, because the notice takes the player from it.
    found->second.m_nOwner = slot;
    const SpecialWeaponInfo weapon = found->second;  // the rule hears of it, and may take it back
    SendSpecialWeaponState(weapon);
    CPlayerObj* const player = GetAIModePlayer(slot);
    if (!player) return;
    player->StartSpecialWeaponSwap(weapon.m_Source.m_nWeaponId, weapon.m_Source.m_bAmmoLimited);
    SendGrenadePos(slot, weapon.m_sPosition);
}

void CSpecialWeaponMgr::EraseReleased() {
    // Entries that players hold stay, whatever their key. An offer that was given out leaves
    // through Update, ReleaseOwnedBy or Forget instead.
    std::erase_if(m_Weapons, [](const auto& entry) { return entry.second.m_nOwner == kNoPlayer; });
}

void CSpecialWeaponMgr::EraseReleasedWithKey(int key) {
    std::erase_if(m_Weapons,
                  [=](const auto& entry) { return entry.first == key && entry.second.m_nOwner == kNoPlayer; });
}

// ---- In a player's hands

void CSpecialWeaponMgr::OnWeaponObject(std::uint8_t slot, HOBJECT object, const std::string& position, bool goesOff) {
    for (auto& [key, weapon] : m_Weapons) {
        // Owner and place together identify the weapon. The loop goes on after a match, so two
        // entries with the same owner and place are both changed.
        if (weapon.m_nOwner != slot || weapon.m_sPosition != position.substr(0, kPositionLength)) continue;
        if (goesOff) {
            SendCountdown(object, 0, true, {}, false, weapon.m_nKind);
            // With no fuse left, an armed bomb that is limited by ammunition ends at the next
            // Update, which sends the boom notice.
            weapon.m_fArmCountdown = 0;
            weapon.m_nArmSeconds = 0;
        } else {
            weapon.m_hObject = object;
            // From here on the fuse runs, and ReleaseOwnedBy leaves a bomb alone.
            weapon.m_bArmed = true;
        }
    }
}

void CSpecialWeaponMgr::Update(float seconds) {
    if (!IsAIGameType(GetGameType())) return;
    std::vector<SpecialWeaponInfo> over;  // taking one away can change the list
    for (auto entry = m_Weapons.begin(); entry != m_Weapons.end();) {
        const CPlayerObj* const owner = GetOwner(entry->second);
        // An entry without an owner who is a player does not count down, so an offer keeps its
        // full time until somebody takes it.
        if (owner && CountDown(entry->second, *owner, seconds)) {
            over.push_back(entry->second);
            entry = m_Weapons.erase(entry);
        } else {
            ++entry;
        }
    }
    // Only after the loop, as End can reach the rule through ClearPlayerSpecialWeapon, and a
    // change to the list would spoil the iterator above.
    for (const SpecialWeaponInfo& weapon : over) End(weapon);

    for (int slot = kFirstAIModeSlot; slot < kMaxPlayers; ++slot) {
        CPlayerObj* const player = GetAIModePlayer(slot);
        if (!player) continue;
        player->UpdateTackleGauge(seconds);
        player->EndSkillWeapon();
    }
}

/// True when its time is over, or its ammunition. A bomb only minds its fuse.
bool CSpecialWeaponMgr::CountDown(SpecialWeaponInfo& weapon, const CPlayerObj& owner, float seconds) {
    const bool isBomb = weapon.m_nKind == kSpecialBomb;
    // The hold time stops at 1, not at 0: from 1.5 with updates of 0.25 seconds it goes to 1.25
    // and 1.0, and the next update ends the weapon. One that starts at 1 or less ends at its first
    // update. A bomb goes on to its fuse instead.
    if (weapon.m_fHoldCountdown > 1) {
        weapon.m_fHoldCountdown -= seconds;
        const std::uint8_t left = TruncateToUInt8(weapon.m_fHoldCountdown);
        // The owner hears of it only when the whole second changes, not at each update.
        if (std::exchange(weapon.m_nHoldSeconds, left) != left) TellOwner(*this, weapon, owner, left);
    } else if (!isBomb) {
        return true;
    }
    // Without this limit only the hold time above can end a weapon.
    if (!weapon.m_Source.m_bAmmoLimited) return false;
    if (!isBomb) return IsEmpty(weapon, owner);
    // The fuse stands still until OnWeaponObject arms the bomb. A fuse of 3 seconds with updates
    // of 0.5 is then over at the sixth.
    if (!weapon.m_bArmed) return false;
    weapon.m_fArmCountdown -= seconds;
    return weapon.m_fArmCountdown <= 0;
}

void CSpecialWeaponMgr::End(const SpecialWeaponInfo& weapon) {
    // A bomb is announced to all clients and leaves its owner's hands as they are; any other kind
    // is taken out of them.
    if (weapon.m_nKind == kSpecialBomb) {
        SendToClient(Pack(MSG_SC_BOOMGRENADE, GAMEPROTO_SC_BOMBGRENADE{.m_nPlayer = weapon.m_nOwner,
                                                                       .m_nWeaponId = weapon.m_Source.m_nWeaponId}),
                     {});
        return;
    }
    if (const CPlayerObj* const owner = GetOwner(weapon)) TellOwner(*this, weapon, *owner, kOver);
    ClearPlayerSpecialWeapon(weapon.m_nOwner);
}

void CSpecialWeaponMgr::ReleaseOwnedBy(std::uint8_t slot, CCharacter* character) {
    // An armed bomb has already left the hands, so it stays in the list and its fuse runs on.
    const auto found = std::ranges::find_if(m_Weapons, [=](const auto& entry) {
        const SpecialWeaponInfo& weapon = entry.second;
        return weapon.m_nOwner == slot && !(weapon.m_nKind == kSpecialBomb && weapon.m_bArmed);
    });
    // Offers that nobody holds have kNoPlayer as owner, so without the first test a call for that
    // slot would take one of them.
    if (slot == kNoPlayer || found == m_Weapons.end()) return;
    const SpecialWeaponInfo weapon = found->second;
    m_Weapons.erase(found);
    // The caller passes the character for this notice. With null it is left out, but the hands are
    // still emptied by slot.
    if (const auto* const player = dynamic_cast<const CPlayerObj*>(character)) TellOwner(*this, weapon, *player, kOver);
    ClearPlayerSpecialWeapon(slot);
}

void CSpecialWeaponMgr::Forget(std::uint8_t slot) {
    std::erase_if(m_Weapons, [=](const auto& entry) { return entry.second.m_nOwner == slot; });
}

void CSpecialWeaponMgr::ClearPlayerSpecialWeapon(std::uint8_t slot) {
    auto* const player = dynamic_cast<CPlayerObj*>(GetCharacterInSlot(slot));
    // A player without a special weapon gets no swap and causes no notice, so a repeated call does
    // no harm.
    if (!player || !player->HasSpecialWeapon()) return;
    player->SendChangeRealWeapon();
    // Only the owner is filled in; the defaults, kNoWeapon and kind 0, say that he has none.
    SendSpecialWeaponState({.m_nOwner = slot});
}

// ---- Notices

void CSpecialWeaponMgr::SendSpecialWeaponState(const SpecialWeaponInfo& weapon) {
    const WeaponBute* const record = GetWeaponBute(weapon.m_Source.m_nWeaponId);
    GAMEPROTO_SC_SPECIALWEAPON state{.m_nPlayer = weapon.m_nOwner,
                                     .m_nKind = static_cast<std::uint8_t>(weapon.m_nKind),
                                     .m_nCode = static_cast<std::uint8_t>(record ? record->TargetSlot : 255),
                                     .m_bAmmoLimited = weapon.m_Source.m_bAmmoLimited};
    SendToClient(Pack(MSG_SC_SPECIALWEAPON, state), {});
    // The rule gets the same values as the clients and may act on them at once, so callers hold no
    // reference into the list across this call.
    TellRule(Pack(SpecialWeaponNotice{.m_nPlayer = state.m_nPlayer,
                                      .m_nKind = state.m_nKind,
                                      .m_nCode = state.m_nCode,
                                      .m_bAmmoLimited = state.m_bAmmoLimited}),
             {});
}

void CSpecialWeaponMgr::SendCountdown(HOBJECT object, std::uint8_t seconds, bool first, HCLIENT client, bool second,
                                      int kind) {
    SendToClient(Pack(MSG_SC_SPECIALWEAPON_COUNTDOWN,
                      GAMEPROTO_SC_SPECIALWEAPON_COUNTDOWN{.m_hObject = object,
                                                           .m_nSeconds = seconds,
                                                           .m_bFirst = first,
                                                           .m_bSecond = second,
                                                           .m_nKind = static_cast<std::uint16_t>(kind)}),
                 client);
}

void CSpecialWeaponMgr::SendGrenadePos(std::uint8_t slot, const std::string& position) {
    SendToClient(Pack(MSG_SC_SPECIALWEAPON_GRENADEPOS,
                      GAMEPROTO_SC_SPECIALWEAPON_GRENADEPOS{.m_Position = position, .m_nPlayer = slot}),
                 {});
}
