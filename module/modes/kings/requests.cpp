// Clients of a Kings match: who comes and goes, what the commander asks for, and what they are told.

#include "character/character_mgr.h"
#include "data/host_tables.h"
#include "equipment/weapon.h"
#include "modes/kings/air_strike.h"
#include "modes/kings/cards/mission_players.h"
#include "modes/kings/objects/object_manager.h"
#include "modes/kings/points.h"
#include "modes/kings/rule.h"
#include "protocol/air_strike.h"
#include "protocol/kings.h"
#include "protocol/kings_choice.h"
#include "protocol/read_request.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/math.h"
#include "shell/senders.h"
#include "world/mounted_object.h"

#include <algorithm>

namespace {

/// `leaver` is still among the characters.
bool LeavesOneAlone(const CCharacter* leaver) {
    // The leaver has to be left out by hand, or he would count as one who stays. The result is
    // also true when nobody remains.
    return std::ranges::count_if(GetKingsUserCharacters(), [=](const CCharacter* character) {
               return character != leaver && FindKingsMember(character);
           }) <= 1;
}

}  // namespace

// ---- Who comes and goes

/// Who hasn't been in play yet takes part from the next stage on that gives out roles, also if he has got one while he
/// was loading. The others may ask again.
void GameRule_KingsMode::LogInClient(HCLIENT client, std::uint8_t player) {
    GamePlayer_KingsMode* const character = FindKingsPlayer(g_pCharacterMgr->GetCharacterByClient(client));
    const RespawnInfo* const record = GetRespawnRecordOfSlot(player);
    // The role is set before the sync data goes out, because that notice carries the roles. A
    // player whose record says he is in the round keeps his.
    if (character && record && !record->m_bInRound) SetKingsRole(character, kKingsWaiting);
    SendKingsMatchSyncData(client);
    SendStageChange(client);
    const CMountedObjectMgr& mounts = CMountedObjectMgr::GetInstance();
    mounts.SendAllTo(client);
    mounts.SendEnableStateTo(client);
    m_Cards.SendCardStateToClient(client, m_nStage);
}

void GameRule_KingsMode::LogOutClient(HCLIENT client, std::uint8_t player) {
    if (GamePlayer_KingsMode* const character = FindKingsPlayer(g_pCharacterMgr->GetCharacterByClient(client))) {
        // The role must be read before the next line takes it away. The |= keeps a loss that was
        // noted earlier, when somebody else leaves who isn't commander.
        m_bCommanderLost |= character->m_nRole == kKingsCommander;
        SetKingsRole(character, kKingsNoRole);
        m_bEnds |= LeavesOneAlone(character);
        m_Statistics.m_Players[character->tCharacterIndex] = {};  // the next one there has done nothing
    }
    // The card hears of the logout even if no character was found for the client.
    if (CMissionCard* const card = GetCurrentCard()) card->OnClientLogOut(client, player);
}

void GameRule_KingsMode::OnPlayerIn(CPlayerObj* player) {
    // Before the round has started there is nothing to tell, and a player without a client
    // couldn't receive it.
    if (!player || !player->m_hClient || !g_pRoundMgr || !g_pRoundMgr->m_bRoundStarted) return;
    SendKingsMatchSyncData(player->m_hClient);
    SendStageChange(player->m_hClient);
}

// ---- Requests

void GameRule_KingsMode::OnClientMessage(HCLIENT client, MessageReader message) {
    // The number is read from a copy, so the card and the object manager below get the message
    // from its start.
    MessageReader body = message;
    switch (body.ReadBits(16)) {
        case MSG_CS_AI2MODE_DEFENCEWEAPON_AIRSTRIKE_FIRE:
            // The strike is an order of the laser trap mission only. In another stage or with
            // another card the message is dropped here, though the card and the objects still see
            // it.
            if (m_nStage == kKingsMission && GetCurrentCard() && GetCurrentCard()->m_nKind == kCardLaserTrap)
                OnAirStrikeFire(client, body);
            break;
        case MSG_CS_KINGS_REQ_MISSION_CHOICE_CHANGE:
            if (m_nStage == kKingsChoice) OnMissionChoiceRequest(client, body);
            break;
        case MSG_CS_KINGS_REQ_MISSION_CHOICE_MOUSEOVER_CHANGE:
            if (m_nStage == kKingsChoice) OnMissionChoiceMouseOver(client, body);
            break;
        default: break;
    }
    if (CMissionCard* const card = GetCurrentCard()) card->OnClientMessage(client, message);
    if (m_pObjects) m_pObjects->OnClientMessage(client, message);
}

void GameRule_KingsMode::OnMissionChoiceRequest(HCLIENT client, MessageReader message) {
    const auto request = ReadRequest<GAMEPROTO_CS_KINGS_REQ_MISSION_CHOICE_CHANGE>(message);
    // Only the commanding player may choose. Anybody else, or a request that can't be read, gets
    // no answer and changes nothing.
    if (!FindCommandingPlayer(client) || !request) return;
    // A number outside the offers becomes -1, which means none: with three offers, 2 stays 2, but
    // 3 turns into -1. A request that isn't final may carry that -1, and the clients then hear
    // that nothing is chosen.
    m_nChosenOffer = request->m_nOffer >= 0 && request->m_nOffer < kKingsOffers ? request->m_nOffer : -1;
    if (!request->m_bFinal) {
        SendToClient(Pack(MSG_SC_KINGS_ACK_MISSION_CHOICE_CHANGE,
                          GAMEPROTO_SC_KINGS_ACK_MISSION_CHOICE_CHANGE{.m_nOffer = m_nChosenOffer}),
                     {});
        return;
    }
    // RevealRandomCard stands last because it acts as well as tests: it must not run without an
    // offer or without the card table. If it returns true, the offer has become another card, and
    // neither the confirmation nor the reset of m_bRandomMission happens here.
    if (m_nChosenOffer == -1 || !g_pServer->GetHostTable(kMissionCardTable) || RevealRandomCard()) return;
    CKingsPointMgr::GetInstance().m_bRandomMission = false;
    SetStage(kKingsChoiceConfirmation);
}

// This only passes on where the commander points. m_nChosenOffer stays as it is, so hovering never
// changes the choice.
void GameRule_KingsMode::OnMissionChoiceMouseOver(HCLIENT client, MessageReader message) {
    const auto request = ReadRequest<GAMEPROTO_CS_KINGS_REQ_MISSION_CHOICE_MOUSEOVER_CHANGE>(message);
    if (!FindCommandingPlayer(client) || !request) return;
    SendToClient(Pack(MSG_SC_KINGS_ACK_MISSION_CHOICE_MOUSEOVER_CHANGE,
                      GAMEPROTO_SC_KINGS_ACK_MISSION_CHOICE_MOUSEOVER_CHANGE{.m_nOffer = request->m_nOffer}),
                 {});
}

void GameRule_KingsMode::OnAirStrikeFire(HCLIENT client, MessageReader message) {
    const auto order = ReadRequest<GAMEPROTO_CS_AI2MODE_DEFENCEWEAPON_AIRSTRIKE_FIRE>(message);
    const GamePlayer_KingsMode* const commander = FindCommandingPlayer(client);
    if (!order || !commander) return;
    const CWeapon* const weapon = commander->m_pWeapon;
    // The order counts only while the designator is the weapon in his hand.
    if (!weapon || weapon->m_nWeaponId != kAirStrikeDesignator) return;
    // A weapon without a clip size needs no ammunition. One with a clip must have enough for a
    // shot.
    if (weapon->GetMaxClip() > 0 && !weapon->HasClipAmmoForShot()) return;
    // The factor turns the difference of the two times into seconds: 2500 becomes 2.5.
    if (CKingsMode_AirStrikeManager* const strikes = FindAirStrikes())
        strikes->Fire(commander, order->m_vTarget,
                      static_cast<float>((order->m_nEndTime - order->m_nStartTime) * 0.001));
    // The weapon is looked up again after Fire instead of using the earlier pointer. The shot is
    // used up even if there is no strike manager.
    if (commander->m_pWeapon) commander->m_pWeapon->ConsumeShot();
}

// ---- Notices

void GameRule_KingsMode::SendStageChange(HCLIENT client) const {
    // The card is looked up through m_nChosenOffer, so the choice has to be settled before a stage
    // change is announced.
    SendToClient(Pack(MSG_SC_KINGS_STAGE_CHANGE,
                      GAMEPROTO_SC_KINGS_STAGE_CHANGE{.m_nStage = static_cast<std::uint16_t>(m_nStage),
                                                      .m_nMissionsDone = static_cast<std::uint8_t>(m_nMissionsDone),
                                                      .m_nMissionCount = kMissionsOfSet,
                                                      .m_nCard = m_Cards.GetOfferedCardId(m_nChosenOffer)}),
                 client);
}

void GameRule_KingsMode::SendKingsMatchSyncData(HCLIENT client) const {
    PrintLog(PrintLevel::Information, "[Kings] _SendKingsMatchSyncData()");
    GAMEPROTO_SC_KINGS_SYNC_DATA notice;
    notice.m_nGoalPoints = m_Settings.m_nGoalPoints;
    notice.m_nMissionCount = kMissionsOfSet;
    notice.m_nMissionsDone = static_cast<std::uint8_t>(m_nMissionsDone);
    notice.m_nStage = static_cast<std::uint16_t>(m_nStage);
    // Each entry holds role and points at the character's index. Places without a character keep
    // the notice's defaults, so a client must not take them for players.
    for (const CCharacter* const character : GetKingsCharacters())
        notice.m_Players[character->tCharacterIndex] = {GetKingsRole(character), GetKingsPoints(character)};
    SendToClient(Pack(MSG_SC_KINGS_SYNC_DATA, notice), client);
}

void GameRule_KingsMode::SendStun(const CCharacter* character) const {
    // The cast gives null for characters that aren't players, and these are skipped like players
    // without a client. The duration is the current card's, or 0 without a card.
    const auto* const player = dynamic_cast<const CPlayerObj*>(character);
    if (!player || !player->m_hClient) return;
    const float seconds = GetCurrentCard() ? GetCurrentCard()->m_fStunTime : 0;
    SendToClient(Pack(MSG_SC_KINGS_STUN, GAMEPROTO_SC_KINGS_STUN{.m_fSeconds = seconds}), player->m_hClient);
}
