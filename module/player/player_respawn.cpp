// A player comes back into the round, as a fighter or as an observer, and his client learns how he stands.

#include "character/character_mgr.h"
#include "character/lookups.h"
#include "character/weapon_steps.h"
#include "cheat/checks.h"
#include "data/item_abilities.h"
#include "data/item_bute.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "modes/arcade/soccer.h"
#include "player/client_talk.h"
#include "player/life_notices.h"
#include "player/player_obj.h"
#include "player/slot_weapon.h"
#include "player/sub_zones.h"
#include "protocol/match_notices.h"
#include "protocol/movement.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "rules/rule_selector.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/log_messages.h"
#include "shell/map_kinds.h"
#include "shell/senders.h"

#include <algorithm>
#include <utility>

namespace {

constexpr int kFreeRespawnPhase = 5;  // of a soccer match: users who have just entered stay exempt

// Sets only the observer flag, so place, lives and seed keep the notice's defaults. The wait
// started here is for the observer's ack, separate from the one TellPlace starts for a fighter.
void WatchTheRound(CPlayerObj& player) {
    GAMEPROTO_SC_RESPAWN notice{.m_bObserver = true};
    g_pServer->SendToClient(Pack(MSG_SC_RESPAWN, notice), player.m_hClient, Delivery::Guaranteed);
    ExpectObserverAck(player);
    PrintLog(PrintLevel::Information, "Sended MSG_SC_RESPAWN in Observer Respawn() : %d\r\n", player.tCharacterIndex);
}

/// A mutant's claws took the place of the knife.
void GiveKnifeBack(CPlayerObj& player) {
    const UserInfo* const user = GetPresentUser(player.tCharacterIndex);
    // The bag number must lie in 0 to kBagCount - 1 before it indexes tBag. A player who is no
    // mutant, or has no present user, keeps his melee slot as it is.
    if (!player.m_bNano || !user || player.m_nBag < 0 || player.m_nBag >= kBagCount) return;
    const WeaponBag& bag = user->tBag[player.m_nBag];
    player.SetWeaponSlotItem(kTargetSlotMelee,
                             CreateWeapon(bag.anWeapon[kTargetSlotMelee], player.tCharacterIndex, bag.nLook != 0));
}

bool RidesInARace(const CPlayerObj& player) {
    const UserInfo* const user = GetPresentUser(player.tCharacterIndex);
    return GetCurrentMapKind() == kMapKindRacing && user && GetDressItemKind(user) != kNoItem;
}

void TellPlace(CPlayerObj& player, const RespawnInfo& info, std::uint32_t seed, const LTVector& position,
               const LTRotation& rotation) {
    // The result is stored as well as sent, because ResetLife reads the flag later to decide on
    // refilling charge records. A player without a client never gets here and keeps the earlier
    // value.
    player.m_bHasChargeWeapons = player.CountBagWeaponsWithFlags(WeaponFlag::ChargeShot) > 0 && !RidesInARace(player);
    // Lives are the sum of both pools, so 100 base and 50 second go out as 150. Revives left are
    // the room's limit less the uses so far: a limit of 3 with 1 used sends 2.
    GAMEPROTO_SC_RESPAWN notice{
        .m_vPosition = position,
        .m_rRotation = rotation,
        .m_nLives = player.m_nBaseLife + player.m_nSecondLife,
        .m_nRevivesLeft = static_cast<std::int16_t>(GetRoomInfo()->nReviveLimit - player.m_nFuncItemUses),
        .m_nRecordSlots = {info.m_nReviver, info.m_nRevived},
        .m_nRandomSeed = seed,
        .m_nExtraLives = player.m_nExtraLife,
        .m_bChargeWeapons = player.m_bHasChargeWeapons,
        .m_bRage = player.m_bRageState,
        .m_bItemEffect43 = player.GetItemEffectValue(kAbilityOfClient, kAnyWeaponClass) > 0};
    g_pRoundMgr->SetRespawnSlotState(player.tCharacterIndex, player.tCharacterIndex);
    g_pServer->SendToClient(Pack(MSG_SC_RESPAWN, notice), player.m_hClient, Delivery::Guaranteed);
    ExpectRespawnAck(player);
    PrintLog(PrintLevel::Information, "Sended MSG_SC_RESPAWN in Respawn() : %d\r\n", player.tCharacterIndex);
}

void TellBelongings(CPlayerObj& player, bool nano) {
    player.SendBuyTimeEnd();
    player.SendAIScore();
    if (nano) player.SendWeaponSlotInfoToClient(0);
    player.SendGetMyWeapon();
    player.SendAIShotInfo();
}

void TellOfBombAndWeapons(CPlayerObj& player) {
    AnnouncePlantedBomb();
    if (!IsAIGameType(GetGameType())) TellOfDroppedWeapons(player);
    const CWeapon* const weapon = GetWeapon(player.GetWeaponSlotItem(kTargetSlotBomb));
    // The slot may yield no weapon, or one without a record, so both pointers are tested before
    // the class is read.
    if (weapon && weapon->m_pRecord && weapon->m_pRecord->WeaponClass == kWeaponClassBomb)
        TellOfBombCarrier(player.m_hClient, player.tCharacterIndex);
}

void BeginFirstLife(CPlayerObj& player) {
    // The exchange lowers the flag while reading it, so the rest is skipped on later respawns
    // until something raises it again.
    if (!std::exchange(player.m_bFirstRespawn, false)) return;
    SendRoundTimeTo(player.m_hClient);
    if (const ItemBute* const item = player.GetInventoryItemBute(kUseBoost))
        player.m_fFuncItemDuration = (item->FuncItemDelayTime + item->FuncItemCoolTime) / 2;
}

// ---- What ends with each life

void EndSkills(CPlayerObj& player) {
    if (player.m_tNanoTimer.m_bRunning) player.EndNanoRegainHp();
    if (player.m_Boost.m_bActive) player.m_Boost = {};
}

void EndSoccerEntry(const CPlayerObj& player) {
    UserInfo* const user = GetUserInfoSlot(player.tCharacterIndex);
    // On a soccer map the entry mark survives a respawn only while the hook returns
    // kFreeRespawnPhase.
    if (IsSoccerMap() && user && RuleHook_GetRespawnPointIndex() != kFreeRespawnPhase) user->bSoccerEntry = false;
}

void ResetGhost(CPlayerObj& player) {
    player.ResetGhostGauge();
    // The gauge restarts only once the freeze time has run out; during the freeze it stays as the
    // reset above left it.
    if (IsGhostMatchVariant12() && player.m_bFuryGhost && g_pRoundMgr->m_fFreezeTimeLeft <= 0) player.StartGhostGauge();
}

void ArmRandomWeapon(CPlayerObj& player) {
    if (!player.m_bRandomSlot2) return;
    const bool hasNoGun = player.GetWeaponSlotItem(kTargetSlotPrimary) == kNoWeapon &&
                          player.GetWeaponSlotItem(kTargetSlotSecondary) == kNoWeapon;
    // False only when the bag was changed and both gun slots are empty. A changed bag with a
    // secondary still in its slot gives true.
    player.m_bRandomRearm = !(player.m_bBagChanged && hasNoGun);
}

void ResetLife(CPlayerObj& player, std::uint8_t checker) {
    ResetPlayerChecks(&player, checker);
    EndSoccerEntry(player);
    EndSkills(player);
    player.ResetItemGridState();
    player.EndRappel(player.m_nRappelId);
    player.m_bRappelSlide = false;
    ResetGhost(player);
    // Assigning through the base reference resets the PlayerLife part alone; the player's other
    // members are untouched. A cast by value would only clear a temporary copy.
    static_cast<PlayerLife&>(player) = {};
    player.InitSlidingAndRoundKick();
    player.ClearBuffIds();
    if (player.m_bHasChargeWeapons) player.RefillChargeRecords();
    ArmRandomWeapon(player);
}

}  // namespace

// Does nothing without a round manager or a respawn record for this slot. Observers leave early,
// before the base respawn and ResetLife; fighters go through both, with or without a client.
void CPlayerObj::Respawn(bool nano, std::uint32_t option, int respawnCode) {
    const RespawnInfo* const info = g_pRoundMgr ? g_pRoundMgr->GetRespawnInfo(tCharacterIndex) : nullptr;
    if (!info) return;
    const auto seed = static_cast<std::uint32_t>(Rand());
    // TellPlace sends this same seed to the client, so both sides can start from one value.
    m_tRandom.SetSeed(seed);
    if (info->m_bObserver) return WatchTheRound(*this);

    GiveKnifeBack(*this);
    ReturnSpecialWeapon();
    // The code is cut to 8 bits, so 259 becomes 3. If the result is kNoPlayer, the next human slot
    // is chosen and also kept in m_nChecker; otherwise m_nChecker is not written here.
    auto checker = static_cast<std::uint8_t>(respawnCode);
    if (checker == kNoPlayer) checker = m_nChecker = g_pCharacterMgr->FindNextHumanSlot(tCharacterIndex);
    UpdateThrowAxeRage();
    CCharacter::Respawn(nano, option, checker);

    if (m_hClient) {
        LTVector position;
        LTRotation rotation;
        // Read after CCharacter::Respawn, so the client and the aim check below both get the place
        // and rotation that hold once it has run.
        g_pServer->GetPosition(m_hObject, position);
        g_pServer->GetRotation(m_hObject, rotation);
        SendWaveRespawn();
        TellPlace(*this, *info, seed, position, rotation);
        HackAutoAim::SetBaseFromRotation(this, rotation);
        TellBelongings(*this, nano);
        TellOfBombAndWeapons(*this);
        // Hit records are kept only in the escape mode with a nonzero option.
        if (GetGameType() != kGameTypeEscape || option == 0) ClearHitRecords();
        BeginFirstLife(*this);
    } else {
        PrintLogMsg(kLogNoClientToRespawn, tCharacterIndex);
    }
    // Comes after the notices, so TellPlace reports lives and rage as they stood before this
    // reset.
    ResetLife(*this, checker);
}

void CPlayerObj::ResetItemGridState() { m_BagCache = {}; }

void CPlayerObj::ReleaseItemGridWeapons() {
    // ResetLife clears the bag cache unconditionally; this path does so only for players who keep
    // their bags.
    if (KeepsBags(*this)) ResetItemGridState();
}

void CPlayerObj::OnRespawnAck(const GAMEPROTO_CS_RESPAWN_ACK& request) {
    // An ack that TakeRespawnAck turns down changes nothing below.
    if (!TakeRespawnAck(*this)) return;
    SendVelocity(request.m_vPosition, {}, true, false, true);
    // The exchange returns the old value, so transforming is allowed on the first ack after the
    // flag was down, and a repeat does not set it again.
    if (!std::exchange(m_bRespawnAck, true)) m_bTransformAllowed = true;
    HackFullbag::SetFireSkip(this, false);
    HackCheckUserPosition::SetRespawnPosition(this, request.m_vPosition);
    HackCheckUserPosition::Reset(this);
    ReportSubZonePosition(this, request.m_vPosition);
}

// Respawn calls this ahead of TellPlace, so in wave modes this message is sent before the respawn
// notice.
void CPlayerObj::SendWaveRespawn() {
    if (!IsWaveGameType(GetGameType())) return;
    MessageWriter message = Pack(MSG_SC_WAVE_RESPAWN);
    message.WriteObject(m_hObject);
    g_pServer->SendToClient(message, m_hClient, Delivery::Guaranteed);
}

void CPlayerObj::StartSuperMode(std::uint8_t slot) {
    CCharacter::StartSuperMode(slot);
    // The slot travels as m_nValue, and the last argument is left empty where the other sends here
    // name m_hClient.
    SendToClient(Pack(MSG_SC_NORESPAWN, GAMEPROTO_SC_NORESPAWN{.m_hPlayer = m_hObject, .m_nValue = slot}), {});
}
