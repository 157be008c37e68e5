// Grenades and whatever else a player throws. The clients fly it; the server checks the throw and takes the ammunition.

#include "character/line_time.h"
#include "character/lookups.h"
#include "cheat/checks.h"
#include "data/character_type.h"
#include "data/host_tables.h"
#include "data/item_abilities.h"
#include "data/nano_character_bute.h"
#include "data/weapon_bute.h"
#include "engine/host_table.h"
#include "equipment/special_weapons.h"
#include "equipment/weapon.h"
#include "modes/arcade/tagging.h"
#include "modes/wave/cards/card_weapon_ids.h"
#include "player/attack.h"
#include "player/launches.h"
#include "player/player_obj.h"
#include "player/replay_records.h"
#include "player/slot_weapon.h"
#include "player/sub_zones.h"
#include "player/thrower.h"
#include "protocol/nano.h"
#include "protocol/throwing.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/senders.h"

#include <algorithm>
#include <utility>

namespace {

// Decides whether a reported throw counts, takes its ammunition and passes it on to the clients.
// OnMsgThrowGrenade drops reports with a bad velocity or from players who may not throw, and moves
// a distant start to the player. Then it tries the character type's ability, the throwing axe and
// the throw while reloading, in that order; the first to return true has dealt with the report,
// even if nothing flew. What is left goes to TryGrenade as an ordinary grenade. Rapid and burst
// throws share m_nNextThrow as their lock.
constexpr std::uint32_t kRapidInterval = 150;  // ms
constexpr int kBurstLength = 3;

GAMEPROTO_SC_THROWGRENADE MakeNotice(const CPlayerObj& thrower, const GAMEPROTO_CS_THROWGRENADE& request) {
    return {.m_vPosition = request.m_vPosition,
            .m_vVelocity = request.m_vVelocity,
            .m_nWeaponId = request.m_nWeaponId,
            .m_nPlayer = thrower.tCharacterIndex};
}

std::uint32_t NoteThrow(const CPlayerObj& thrower, const GAMEPROTO_SC_THROWGRENADE& notice) {
    return NoteLaunch(thrower, {.weaponId = notice.m_nWeaponId, .start = notice.m_vPosition});
}

/// The thrower's client may report one hit of it, which it names by the time.
void AnnounceWithTime(const CPlayerObj& thrower, GAMEPROTO_SC_THROWGRENADE notice) {
    // The notice is a copy, so the time can be written into it. It has to be the one NoteThrow
    // returns, since the client's later hit report names the launch by it.
    notice.m_nCreateTime = NoteThrow(thrower, notice);
    SendToClient(Pack(MSG_SC_THROWGRENADE, notice), {});
}

// ---- Throwing weapons of character types

bool HoldsOwnThrower(const CPlayerObj& player, const GAMEPROTO_CS_THROWGRENADE& request) {
    const CWeapon* const weapon = player.m_pWeapon;
    return weapon && weapon->m_nWeaponId == request.m_nWeaponId && IsWeaponType16(weapon->m_nWeaponId);
}

bool IsThrowLocked(const CPlayerObj& player) {
    // The subtraction is unsigned and may wrap. With the next throw at 10150 and the clock at
    // 10100, 50 ms are left and the throw is locked. At 10200 the result wraps to 4294967246,
    // which is above 150, so the throw is free. Comparing the difference instead of the two times
    // also works when the clock itself wraps.
    const std::uint32_t left = player.m_nNextThrow - g_pServer->Milliseconds();
    return left > 0 && left <= kRapidInterval;
}

/// The bag's weapon comes back into its slot once the character type's own is empty.
void FinishOwnThrow(CPlayerObj& player) {
    player.AddBuffId(player.m_pWeapon->m_nWeaponId);
    // This asks about the next throw, because the callers have already taken the round for this
    // one.
    if (player.m_pWeapon->HasClipAmmoForShot()) return;
    player.m_bShowBagWeapon = true;
    player.m_bSlot1Selected = false;
    player.SetWeaponSlotItem(kTargetSlotSecondary, player.m_nBagWeapon);
}

/// Too early for another throw: it is paid for, and nobody sees it.
void WasteThrow(CPlayerObj& player) {
    if (player.m_pWeapon->ConsumeShot()) FinishOwnThrow(player);
}

bool ThrowByAbility(CPlayerObj& player, const GAMEPROTO_CS_THROWGRENADE& request) {
    const CharacterTypeBute* const type = GetCharacterTypeOfUser(GetUserInfoSlot(player.tCharacterIndex));
    if (!type) return false;
    const auto has = [type](int ability) { return ContainsByte10(type->VVIPCharBuffFlag, ability); };
    const int gameType = GetGameType();
    const bool hasBursts = IsAIGameType(gameType) || HasMutants(gameType);
    // The burst ability comes first, and where the game type has no bursts it gives rapid throws
    // instead. False means that the ability doesn't apply, and the caller tries the other ways.
    if (has(kAbilityBurstThrow))
        return hasBursts ? player.ThrowBurstGrenade(request) : player.ThrowRapidGrenade(request);
    return (has(kAbilityRapidThrow2) || has(kAbilityRapidThrow)) && player.ThrowRapidGrenade(request);
}

// ---- Grenades

void ThrowForPractice(const CPlayerObj& thrower, const GAMEPROTO_CS_THROWGRENADE& request) {
    // No round is taken on this path; the weapon is marked as dropped just when it has no
    // ammunition for a shot.
    GAMEPROTO_SC_THROWGRENADE notice = MakeNotice(thrower, request);
    NoteThrow(thrower, notice);
    SendToClient(Pack(MSG_SC_THROWGRENADE, notice), {});
    if (!thrower.m_pWeapon->HasAmmoForShot()) MarkWeaponDropped(thrower.m_pWeapon->m_nHandle);
}

void ThrowGrenade(CPlayerObj& thrower, const GAMEPROTO_CS_THROWGRENADE& request) {
    const CWeapon& weapon = *thrower.m_pWeapon;
    GAMEPROTO_SC_THROWGRENADE notice = MakeNotice(thrower, request);
    if (g_pRoundMgr && GetGameType() != kGameTypeVazu6) notice.m_fRoundTime = g_pRoundMgr->m_fRoundPlayTime;
    PrintLog(PrintLevel::Debug, "****** MSG_CS_THROWGRENADE Received **********\r\n");
    StoreThrowGrenadeRecord(thrower.tCharacterIndex, notice);
    PrintLog(PrintLevel::Debug, "****** Grenade Owner Character's Index %d **********\r\n", thrower.tCharacterIndex);
    PrintLog(PrintLevel::Debug, "************************************\r\n");
    SendToClient(Pack(MSG_SC_THROWGRENADE, notice), {});

    // TryGrenade has already taken the round, so this is true after the last grenade. In
    // kGameTypeOneWay the empty weapon stays in its slot.
    if (!weapon.HasAmmoForShot()) {
        MarkWeaponDropped(weapon.m_nHandle);
        if (GetGameType() != kGameTypeOneWay) thrower.RemoveWeaponFromSlots(weapon.m_nHandle);
    }
    RuleHook_OnThrowGrenade(&thrower, notice);
    thrower.AddBuffId(request.m_nWeaponId);
    // The ampoule gets a second buff entry, one for each explosion.
    if (request.m_nWeaponId != kCardWeaponAmpoule) return;  // which explodes twice
    NoteThrow(thrower, notice);
    thrower.AddBuffId(request.m_nWeaponId);
}

/// One that is used up lies in no slot any more, like those of the dead, though their clients may still throw it.
int GetThrowSlot(CPlayerObj& thrower) {
    // This is asked before ConsumeShot, so the last grenade still has its round and is looked up
    // in the bag by its handle.
    const bool isInSlot = thrower.m_bAlive && thrower.m_pWeapon->HasAmmoForShot();
    return GetGameType() == kGameTypeVazu6 && isInSlot ? HackDamageHack::CheckThrowGrenadeTypeByBag(&thrower)
                                                       : thrower.m_nCurrentWeaponSlot;
}

/// False when a mutant may not throw yet.
bool TryGrenade(CPlayerObj& thrower, const GAMEPROTO_CS_THROWGRENADE& request) {
    // Only a mutant that MayThrowGrenade refuses turns this false. A practice throw, a weapon that
    // doesn't match or an empty one leaves it true.
    bool isReady = true;
    if (GetGameType() == kGameTypeTutorial) {
        ThrowForPractice(thrower, request);
    } else if (HackDamageHack::CheckThrowGrenadeType(&thrower, thrower.m_pWeapon->m_nWeaponId, request.m_nWeaponId,
                                                     GetThrowSlot(thrower))) {
        isReady = thrower.MayThrowGrenade();
        // The permission is asked before the round is taken, so a mutant that must wait keeps its
        // grenade.
        if (isReady && thrower.m_pWeapon->ConsumeShot()) ThrowGrenade(thrower, request);
    }
    HackFullbag::CountFire(&thrower, false, true);
    return isReady;
}

void ReturnLentBomb(const CPlayerObj& player) {
    const CWeapon* const lent = player.GetWeaponChangeWeapon();
    if (lent && lent->m_pRecord && lent->m_pRecord->SpecialWeaponType == kSpecialBomb && g_pSpecialWeaponMgr)
        g_pSpecialWeaponMgr->ClearPlayerSpecialWeapon(player.tCharacterIndex);
}

}  // namespace

void KeepThrowNear(CPlayerObj& thrower, LTVector& start) {
    constexpr float kThrowStartDistance = 560;
    // The dead are measured from where they fell, since a throw may arrive shortly after the
    // death.
    const LTVector position = thrower.m_bAlive ? thrower.GetPosition() : thrower.m_vDeathPlace;
    // A start 500 away is kept; one 600 away is replaced by the player's position itself, not
    // moved to the edge of the range. The negated test treats a distance that isn't a number as
    // too far.
    if (!(VectorDistance(start, position) <= kThrowStartDistance)) start = position;
}

bool MayThrow(const CPlayerObj& player) {
    constexpr std::uint32_t kLastThrow = 1000;  // ms
    // With a line time of 80 ms, a throw that arrives 1050 ms after the death still counts, and
    // one after 1100 ms doesn't. A living but groggy player is held to the same clock.
    return (player.m_bAlive && !IsGroggy(&player)) ||
           g_pServer->Milliseconds() - player.m_nDeathClock <= kLastThrow + GetLineTime(player);
}

bool CarriesPart(const CCharacter& character, int weaponId) {
    // An id fits a weapon in four ways: as the weapon itself, as its attachment, as its mode link,
    // or as the attachment of that link.
    const auto fits = [=](const CWeapon* weapon) {
        if (!weapon) return false;
        const auto isPart = [=](const WeaponBute* record) { return record && record->SubWeaponIndex == weaponId; };
        return weapon->m_nWeaponId == weaponId || isPart(weapon->m_pRecord) || isPart(weapon->m_pModeLinkRecord) ||
               (weapon->m_pModeLinkRecord && weapon->m_pModeLinkRecord->WeaponId == weaponId);
    };
    // Linked weapons are followed one step deep: their own second parts and links aren't looked
    // at.
    const auto hasIt = [&](const CWeapon* weapon) {
        return weapon && (fits(weapon) || fits(weapon->GetSecondPart()) ||
                          std::ranges::any_of(weapon->m_LinkedHandles,
                                              [&](std::uint16_t linked) { return fits(GetWeapon(linked)); }));
    };
    // An id without a record is refused first. Otherwise it could match a SubWeaponIndex that
    // happens to hold the same number.
    if (!GetWeaponBute(weaponId)) return false;
    if (hasIt(character.m_pWeapon) || hasIt(character.m_pAltWeapon) || hasIt(GetWeapon(character.m_nVVIPWeapon)))
        return true;
    for (int slot = 0; slot < kWeaponSlots; ++slot)
        if (hasIt(GetWeapon(character.GetWeaponSlotItem(slot)))) return true;
    return false;
}

// For a mutant a grenade is a skill and needs the skill check; other players pass without it.
bool CPlayerObj::MayThrowGrenade() { return !m_bNano || CheckUseNanoSkill(kThrowSkill); }

/// A mutant that throws by skill has its claws back afterwards.
void CPlayerObj::EndThrowSkill(const WeaponBute& thrown) {
    if (!HasMutants(GetGameType()) || !m_bNano) return;
    const NanoCharacterBute* const mutant = GetNanoCharacterBute(m_nNanoCharacterId);
    if (!mutant) return;
    // The claws come back after any throw that gets here, if the mutant's skill is throwing; the
    // health below is taken just for the skill's own weapon.
    if (mutant->NanoSkill == kThrowSkill) ReturnClaws(*this);
    // Who has reported the skill has paid for it. In kGameTypeVazu6 it costs nothing.
    const bool hasPaid = std::exchange(m_nSkillWeaponStart, 0) != 0 && !m_bSkillWeapon;
    // The start time has been cleared above, before this test, so one reported skill pays for one
    // throw at most, even if another weapon was thrown.
    if (thrown.WeaponId != mutant->NanoSkillWeaponIndex) return;
    // At a clock value of 0 this stores 1, so a thrown skill doesn't leave a zero here.
    m_nLastThrownSkill = std::max(g_pServer->Milliseconds(), 1u);
    if (hasPaid || !IsTransformationGameType(GetGameType())) return;
    DrainNanoHealth(kThrowSkill);
    SendAIScore();
}

void CPlayerObj::OnMsgThrowGrenade(const GAMEPROTO_CS_THROWGRENADE& report) {
    if (!IsFinite(report.m_vVelocity) || !MayThrow(*this)) return;
    // The report itself is constant; the copy is there so that KeepThrowNear can change its start.
    GAMEPROTO_CS_THROWGRENADE request = report;
    KeepThrowNear(*this, request.m_vPosition);
    CountBagAttack(*this);
    if (!m_pWeapon) return;
    // The result isn't needed, just the effect: a player who has left the zone loses the state
    // with this throw.
    UpdatePlayerSubZoneState(this);
    if (const WeaponBute* const weapon = m_pWeapon->m_pRecord) {
        // A grenade may still leave the hand of who has just died. Weapons that never run out stay where they are.
        if (m_bAlive &&
            (ThrowByAbility(*this, request) || OnThrowSpecialGrenade(request) || OnThrowGrenadeVariant(request)))
            return;
        const bool isGrenade = m_pWeapon->m_nWeaponId == request.m_nWeaponId && IsThrowableSlot(*weapon);
        const bool isReady = !isGrenade || TryGrenade(*this, request);
        // The record was read before TryGrenade, which may take the last grenade out of its slot;
        // m_pWeapon isn't read again here. A mutant that wasn't ready keeps its skill weapon.
        if (isReady && weapon->TargetSlot == kTargetSlotThrowable1) EndThrowSkill(*weapon);
    }
    ReturnLentBomb(*this);
}

bool CPlayerObj::ThrowRapidGrenade(const GAMEPROTO_CS_THROWGRENADE& request) {
    if (!HoldsOwnThrower(*this, request)) return false;
    // Too early is still answered with true. With false, the same report would go on to be tried
    // as another kind of throw.
    if (IsThrowLocked(*this)) {
        WasteThrow(*this);
        return true;
    }
    m_nNextThrow = g_pServer->Milliseconds() + kRapidInterval;
    if (!m_pWeapon->ConsumeShot()) return false;
    AnnounceWithTime(*this, MakeNotice(*this, request));
    FinishOwnThrow(*this);
    return true;
}

bool CPlayerObj::ThrowBurstGrenade(const GAMEPROTO_CS_THROWGRENADE& request) {
    if (!HoldsOwnThrower(*this, request)) return false;
    // The lock holds after a complete burst, not between the throws of one, so m_nNextThrow alone
    // doesn't decide here.
    if (m_bBurstLock && IsThrowLocked(*this)) {
        WasteThrow(*this);
        return true;
    }
    m_bBurstLock = false;
    // The first two throws of a burst cost nothing but still need a round in the clip, the one
    // that the third will take.
    if (!m_pWeapon->HasClipAmmoForShot()) return false;

    // Only the last throw of a burst costs a round.
    if (++m_nBurstCount >= kBurstLength) {
        if (!m_pWeapon->ConsumeShot()) {
            m_nBurstCount = 0;
            return false;
        }
        // From here the next burst has to wait 150 ms; an earlier throw ends in WasteThrow and
        // costs a round without being shown.
        m_bBurstLock = true;
        m_nNextThrow = g_pServer->Milliseconds() + kRapidInterval;
    }
    GAMEPROTO_SC_THROWGRENADE notice = MakeNotice(*this, request);
    notice.m_bBurst = true;
    // The throws of a burst go out as 1, 2 and 3. The counter goes back to 0 only after the index
    // has been taken, or the third would be sent as 0.
    notice.m_nBurstIndex = static_cast<std::uint8_t>(m_nBurstCount);
    if (m_nBurstCount >= kBurstLength) m_nBurstCount = 0;
    AnnounceWithTime(*this, notice);
    FinishOwnThrow(*this);
    return true;
}

bool CPlayerObj::OnThrowSpecialGrenade(const GAMEPROTO_CS_THROWGRENADE& request) {
    const WeaponBute* const weapon = m_pWeapon ? m_pWeapon->m_pRecord : nullptr;
    if (!weapon || weapon->WeaponId != request.m_nWeaponId) return false;
    if (weapon->WeaponClass != kWeaponClassKnife || weapon->SubType != kThrowingAxe) return false;
    const bool isAllowed = IsThrowingAxeRoom() || GetFightSteps().m_bThrowsAxes;
    // An axe that isn't allowed here, or comes too soon after the last one, is dropped without a
    // notice. The method still returns true, so it isn't tried as a grenade.
    if (isAllowed && !HackAttackSpeed::CheckThrowAxe(this, m_nLastAxeThrow)) {
        AnnounceWithTime(*this, MakeNotice(*this, request));
        AddBuffId(weapon->WeaponId);
    }
    return true;
}

/// A weapon that is thrown while it is reloaded: what flies is its attachment.
bool CPlayerObj::OnThrowGrenadeVariant(const GAMEPROTO_CS_THROWGRENADE& request) {
    const WeaponBute* const weapon = m_pWeapon ? m_pWeapon->m_pRecord : nullptr;
    if (!weapon || weapon->WeaponId != request.m_nWeaponId || !m_bReloadAttachment) return false;
    if (!(weapon->GunAttributes[kReloadFlags] & WeaponFlag::WhenReloadThrowAttack)) return false;
    // Clearing the flag makes one reload good for one throw.
    m_bReloadAttachment = false;
    GAMEPROTO_SC_THROWGRENADE notice = MakeNotice(*this, request);
    // The client names the weapon in hand, but the others are told the attachment's id. The buff
    // entry below goes by the weapon in hand again.
    notice.m_nWeaponId = static_cast<std::uint16_t>(weapon->SubWeaponIndex);
    AnnounceWithTime(*this, notice);
    AddBuffId(weapon->WeaponId);
    return true;
}

bool CPlayerObj::CanUseThrowOption(const WeaponBute& weapon) const {
    const RoomInfo& room = *GetRoomInfo();
    const bool hasThrowOption = room.nGameType == kGameTypeTeamDeathMatch ||
                                (IsTransformationGameType(room.nGameType) && IsHostOptionOn("USE_THROWOPTION_NANO"));
    // Flash and smoke grenades are refused here before the weapon mode is looked at, so even a
    // room that allows all weapons doesn't let them through.
    if (hasThrowOption && room.bThrowOption && weapon.WeaponClass == kWeaponClassGrenade &&
        IsOneOf(weapon.SubType, kFlashGrenade, kSmokeGrenade))
        return false;

    const int slot = weapon.TargetSlot;
    const bool isPrimary = slot == kTargetSlotPrimary, isSecondary = slot == kTargetSlotSecondary;
    const bool hasZoom = !(weapon.GunAttributes[kZoomFlags] & WeaponFlag::NoZoom);
    switch (room.nWeaponMode) {
        // This returns at once and skips the slot test at the end, which would refuse grenades and
        // the bomb.
        case kRoomAllWeapons: return true;
        case kRoomNoGuns:
            if (isPrimary || isSecondary) return false;
            break;
        case kRoomNoPrimary:
            if (isPrimary) return false;
            break;
        case kRoomSnipers:
            // A primary weapon needs both the sniper class and a zoom; a sniper rifle flagged
            // NoZoom is refused.
            if (isSecondary || (isPrimary && !(weapon.WeaponClass == kWeaponClassSniper && hasZoom))) return false;
            break;
        case kRoomShotguns:
            if (isSecondary || (isPrimary && weapon.WeaponClass != kWeaponClassShotgun)) return false;
            break;
    }
    // In the restricted modes everything from the first throwable slot to the bomb is refused, and
    // what passed the switch in another slot is allowed, such as a zoomed sniper rifle in
    // kRoomSnipers. The test relies on the order of the slot constants.
    return slot < kTargetSlotThrowable1 || slot > kTargetSlotBomb;
}

int HackDamageHack::CheckThrowGrenadeTypeByBag(CPlayerObj* player) {
    std::array<std::uint16_t, kWeaponSlots> slots;
    std::ranges::copy(player->m_anWeaponSlot[player->m_nWeaponSlotSet], slots.begin());
    // With an empty hand this is -1, which no 16-bit handle can equal, so the search fails and the
    // method returns -1 as well.
    const int inHand = player->m_pWeapon ? player->m_pWeapon->m_nHandle : -1;
    PrintLog(PrintLevel::Information,
             "HackDamageHack::CheckThrowGrenadeType [ m_eSelectedBagIndex : %d, GetWeaponIndex %d, m_tWeaponIndex[0-7] "
             ": %d %d %d %d %d %d %d %d ]",
             player->m_nWeaponSlotSet, inHand, slots[0], slots[1], slots[2], slots[3], slots[4], slots[5], slots[6],
             slots[7]);
    // The position in the array is the slot number, so the distance from the start is the result.
    const auto slot = std::ranges::find(slots, inHand);
    return slot == slots.end() ? -1 : static_cast<int>(slot - slots.begin());
}
