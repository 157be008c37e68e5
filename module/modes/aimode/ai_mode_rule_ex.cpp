/*
 * Wraps the base match rules for modes that have timed game states between rounds and a shop of
 * defence weapons. Each override passes on to its CGameRule_AIMode counterpart and adds its own
 * work before or after, and that order matters. Game states are forgotten before the base sets up
 * a room or releases a match, so no wait of an old match carries over. Incoming messages are first
 * sorted by number here and then go to the base as well.
 */
#include "modes/aimode/ai_mode_rule_ex.h"

#include "ai/level/event_objects.h"
#include "character/character_mgr.h"
#include "character/find_character.h"
#include "equipment/weapon.h"
#include "modes/aimode/ai_mode_player_ex.h"
#include "modes/aimode/ride_tower.h"
#include "protocol/message_class.h"
#include "protocol/object_messages.h"
#include "rules/participants.h"
#include "rules/round_end_ai.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/room_info.h"

// One null check is enough for callers: the cast gives null for a null character as well as for
// one of another class.
CAIModePlayerControllerEx* GetAIModePlayerEx(HCLIENT client) {
    return dynamic_cast<CAIModePlayerControllerEx*>(g_pCharacterMgr->GetCharacterByClient(client));
}

// --- The course of a match

void CGameRule_AIModeEx::OnPostStartWorld() {
    CGameRule_AIMode::OnPostStartWorld();
    ClearGameStates();
}

void CGameRule_AIModeEx::OnRoomInfoSet(CRoundMgr& roundMgr, std::span<UserInfo> users) {
    ForgetGameStates();
    CGameRule_AIMode::OnRoomInfoSet(roundMgr, users);
}

void CGameRule_AIModeEx::ReleaseMatchObjects() {
    ForgetGameStates();
    CGameRule_AIMode::ReleaseMatchObjects();
}

void CGameRule_AIModeEx::StartMatch() {
    CGameRule_AIMode::StartMatch();
    NotifyRegisteredObjects();
    // The counts by purchase group start from zero before any player's OnMatchStart runs.
    m_anPurchases = {};
    for (std::uint8_t slot = 0; slot < kMaxPlayers; ++slot) {
        const UserInfo* const user = GetPresentUser(slot);
        auto* const player = dynamic_cast<CAIModePlayerControllerEx*>(GetCharacterInSlot(slot));
        // Computer players and characters of another class are passed over; a slot needs both a
        // present user and a character.
        if (user && !user->bComputer && player) player->OnMatchStart();
    }
}

void CGameRule_AIModeEx::LogInClient(HCLIENT client, std::uint8_t player) {
    CGameRule_AIMode::LogInClient(client, player);
    SendSlowMotionTo(client);
}

void CGameRule_AIModeEx::LogOutClient(HCLIENT client, std::uint8_t player) {
    // Comes before the base logout, while the slot can still lead to the leaver's character.
    if (auto* const leaver = dynamic_cast<CAIModePlayerControllerEx*>(GetCharacterInSlot(player)))
        leaver->m_DefenceSystem.ClearAll();
    CGameRule_AIMode::LogOutClient(client, player);
}

// --- Messages

void CGameRule_AIModeEx::OnRoundMgrMessage(HOBJECT sender, MessageReader message) {
    // Reading advances only this copy. The handlers get it positioned behind the message number,
    // while the base below gets the untouched reader and finds the number again.
    MessageReader body = message;
    switch (body.ReadBits(32)) {
        case kObjectMessageMonsterDied: OnAIDeathMessage(sender, body); break;
        case kObjectMessageNotice: OnAINoticeMessage(sender, body); break;
        default: break;
    }
    CGameRule_AIMode::OnRoundMgrMessage(sender, message);
}

void CGameRule_AIModeEx::OnAINoticeMessage(HOBJECT sender, MessageReader message) {
    // The notice's own number must be read first, so that Unpack starts at the payload.
    if (message.ReadBits(32) == kNoticeDamageRideTowers)
        DamageAllRideTowers(Unpack<DamageRideTowersNotice>(message).m_nDamage);
}

/// Chat commands come from the player's object, which knows who may give them.
void CGameRule_AIModeEx::OnClientMessage(HCLIENT client, MessageReader message) {
    MessageReader body = message;
    switch (body.ReadBits(16)) {
        case MSG_CS_AI2MODE_DEFENCEWEAPON_CHOICE: OnDefenceWeaponChoice(client, body); break;
        case MSG_CS_AI2MODE_DEFENCEWEAPON_USE: OnDefenceWeaponUse(client); break;
        case MSG_CS_AI2MODE_DEFENCEWEAPON_PICKUP: OnDefenceWeaponPickUp(client, body); break;
        case MSG_CS_AIMODE_DEFENCEWEAPON_SOCKETINFO: OnDefenceWeaponSocket(client, body); break;
        default: break;
    }
    CGameRule_AIMode::OnClientMessage(client, message);
}

// --- What several modes do between their levels

void CGameRule_AIModeEx::PayRoundClearPoints() {
    // Dividing by 0.1 multiplies by ten, and the truncation then drops any fraction: 20 gives 200
    // points for each person who passes CanEarn.
    const int points = TruncateToInt32(m_nRoundClearPoints / 0.1);
    ForEachPerson(CanEarn, [=](CCharacter& player) { player.AddAIRoundEndPoint(points); });
    SendScoreBoardToAll();
}

void CGameRule_AIModeEx::CleanUpDroppedWeapons() {
    for (CWeapon* const weapon : GetDroppedWeapons())
        if (weapon->m_bDropped && weapon->HasDropTimeElapsed()) ReleaseWeaponWithLinked(weapon->m_nHandle);
}
