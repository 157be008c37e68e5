// What a character tells those who watch: observers, the dead, and the spectating server.

#include "protocol/spectators.h"

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "character/senders.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "protocol/player.h"
#include "protocol/player_health.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

// The connection is checked before packing, but the caller's message is already built by then.
// Senders that must look things up first therefore ask for the connection themselves as well.
template <class Message>
void TellSpectators(MessageNumber number, Message&& message) {
    if (g_pServer->IsConnectedSpectatingServer()) g_pServer->SendToSpectatingServer(Pack(number, message));
}

// Only throwables can be used up: a gun without a single round still counts as carried. A weapon
// without a record is never used up, and testing the record first keeps the slot check from
// reading through null.
bool IsUsedUp(const CWeapon& weapon) {
    return weapon.m_pRecord && IsThrowableSlot(*weapon.m_pRecord) && !weapon.HasClipAmmoForShot() &&
           !weapon.HasReserveAmmoForShot();
}

// Writes one entry for each character slot, in slot order, so the position in the list tells whose
// numbers they are. An empty slot must still produce an entry, or all later ones would move up.
// Kills and deaths travel as one byte each, so 260 would arrive as 4.
GAMEPROTO_SC_PLAYER_INFO DescribePlayers() {
    GAMEPROTO_SC_PLAYER_INFO info;
    std::ranges::transform(g_pCharacterMgr->GetSlots(), info.m_Players.begin(), [](const CCharacter* character) {
        if (!character) return GAMEPROTO_SC_PLAYER_INFO::Player{};
        return GAMEPROTO_SC_PLAYER_INFO::Player{
            .m_nHealth = static_cast<std::int16_t>(character->m_nHealth),
            .m_nKills = static_cast<std::uint8_t>(character->m_tScore[kScoreKills]),
            .m_nDeaths = static_cast<std::uint8_t>(character->m_tScore[kScoreDeaths])};
    });
    return info;
}

// Fills in the health but not whose it is. The caller picks the number: one for an answer to a
// single client, another for news to the dead who watch.
void SendHealthOf(const CCharacter& character, MessageNumber number, HCLIENT client) {
    GAMEPROTO_SC_3RDPLAYER_HP notice{.m_nHealth = static_cast<std::int16_t>(character.m_nHealth)};
    g_pServer->SendToClient(Pack(number, notice), client, Delivery::Guaranteed);
}

}  // namespace

// A character without a client is skipped silently.
void SendPlayerInfoTo(const CCharacter& observer) {
    const HCLIENT client = GetClientOf(&observer);
    if (client) g_pServer->SendToClient(Pack(MSG_SC_PLAYER_INFO, DescribePlayers()), client, Delivery::Guaranteed);
}

// The two parts differ in scope: each observer gets the list of all slots, while the spectating
// server gets the numbers of this character alone.
void CCharacter::SendPlayerInfoToObservers() {
    for (const CCharacter* const observer : g_pCharacterMgr->GetSlots())
        if (observer && observer->m_nCharacterKind == kCharacterObserver) SendPlayerInfoTo(*observer);
    SendSpectatorBasicInfo();
}

void CCharacter::SendSpectatorBasicInfo() {
    TellSpectators(MSG_SBC_SPECTATOR_BASICINFO_SYNC,
                   GAMEPROTO_SBC_SPECTATOR_BASICINFO_SYNC{.m_nPlayer = tCharacterIndex,
                                                          .m_nArmor = GetArmorValue(),
                                                          .m_nHealth = m_nHealth,
                                                          .m_nKills = m_tScore[kScoreKills],
                                                          .m_nDeaths = m_tScore[kScoreDeaths]});
}

// Sends nothing while there is no current weapon; the clip and the reserve are read from the
// weapon itself.
void CCharacter::SendSpectatorAmmoInfo() {
    if (!g_pServer->IsConnectedSpectatingServer()) return;  // every round that is loaded or fired leads here
    if (const CWeapon* const weapon = m_pWeapon)
        TellSpectators(MSG_SBC_SPECTATOR_AMMOINFO_SYNC,
                       GAMEPROTO_SBC_SPECTATOR_AMMOINFO_SYNC{
                           .m_nPlayer = tCharacterIndex, .m_nClip = weapon->m_nClip, .m_nReserve = weapon->m_nReserve});
}

void CCharacter::SendSpectatorSlotInfo() {
    if (!g_pServer->IsConnectedSpectatingServer()) return;
    GAMEPROTO_SBC_SPECTATOR_SACKINFO_SYNC notice{.m_nPlayer = tCharacterIndex, .m_nSlot = m_nCurrentWeaponSlot};
    // A slot that is empty or holds a spent throwable keeps the default id of the message, so such
    // a grenade vanishes from the list although its weapon still exists.
    for (int slot = 0; slot < kWeaponSlots; ++slot)
        if (const CWeapon* const weapon = GetWeapon(GetWeaponSlotItem(slot)); weapon && !IsUsedUp(*weapon))
            notice.m_nWeaponIds[slot] = weapon->m_nWeaponId;
    TellSpectators(MSG_SBC_SPECTATOR_SACKINFO_SYNC, notice);
}

// Sent only in modes whose fight steps ask for it, whether or not a server is connected;
// TellSpectators() checks that part.
void CCharacter::SendSpectatorShotInfo() {
    if (!GetFightSteps().m_bForSpectators) return;
    TellSpectators(MSG_SBC_SPECTATOR_SHOTINFO_SYNC,
                   GAMEPROTO_SBC_SPECTATOR_SHOTINFO_SYNC{.m_nPlayer = tCharacterIndex,
                                                         .m_nShots = m_nShotCount,
                                                         .m_nHits = m_nShotHitCount,
                                                         .m_nHeadKills = m_nHeadshotKillCount,
                                                         .m_nStreakKills = m_nStreakKillCount});
}

// The angles are those of the aim, not of the upright body that SetGunDirection() gives to the
// object.
void CCharacter::SendSpectatorPosRot() {
    if (!GetFightSteps().m_bForSpectators) return;
    TellSpectators(
        MSG_SBC_SPECTATOR_POS_ROT,
        GAMEPROTO_SBC_SPECTATOR_POS_ROT{.m_nPlayer = tCharacterIndex,
                                        .m_vPosition = GetPosition(),
                                        .m_vAngles = {m_GunDirection.pitch, m_GunDirection.yaw, m_GunDirection.roll}});
}

// Repeats the last notices that StartAnimation() kept for the upper and lower body. Both are
// dereferenced unchecked, so they must exist before the first call.
void CCharacter::SendAnimsToSpectator() {
    TellSpectators(MSG_SC_ANIM, *m_msgUpperAnim);
    TellSpectators(MSG_SC_ANIM, *m_msgLowerAnim);
}

void CCharacter::SendTotalDamageToSpectator() {
    if (!GetFightSteps().m_bForSpectators) return;
    TellSpectators(MSG_SBC_SPECTATOR_UPDATETOTALDAMAGE,
                   GAMEPROTO_SBC_SPECTATOR_UPDATETOTALDAMAGE{.m_nPlayer = tCharacterIndex,
                                                             .m_nDamage = m_tScore[kScoreDamageGiven]});
}

// Each part applies its own conditions, so a snapshot may lack the ammunition, the shots or the
// total damage. The position isn't among the parts; SendSpectatorPosRot() sends it.
void CCharacter::SendSpectatorSnapshot() {
    SendSpectatorBasicInfo();
    SendSpectatorAmmoInfo();
    SendSpectatorSlotInfo();
    SendAnimsToSpectator();
    SendSpectatorShotInfo();
    SendTotalDamageToSpectator();
}

// Sends the health of the one whom this character watches. An index that leads to nobody sends
// nothing.
void CCharacter::Send3rdPlayerHpTo(HCLIENT client) {
    if (const CCharacter* const watched = g_pCharacterMgr->GetCharacter(m_n3rdPlayerIndex))
        SendHealthOf(*watched, MSG_SC_3RDPLAYER_INDEX_HP, client);
}

void CCharacter::SendThirdPlayerHpToAll() {
    if (tCharacterIndex == kNoPlayer) return;  // a monster: the index also stands for "watches nobody"
    for (const CCharacter* const other : g_pCharacterMgr->GetSlots()) {
        // Only dead people are told: the living, computer players and the character itself are
        // passed over before the watched index is compared.
        if (!other || other == this || other->m_bAlive || other->m_nCharacterKind == kCharacterComputer) continue;
        if (other->m_n3rdPlayerIndex == tCharacterIndex) SendHealthOf(*this, MSG_SC_3RDPLAYER_HP, GetClientOf(other));
    }
}
