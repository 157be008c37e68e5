// The bomb, as players plant and defuse it, and what the clients are told of it.

#include "character/character_mgr.h"
#include "cheat/checks.h"
#include "data/item_bute.h"
#include "data/weapon_bute.h"
#include "equipment/explosive.h"
#include "equipment/weapon.h"
#include "player/life_notices.h"
#include "player/player_obj.h"
#include "protocol/items.h"
#include "protocol/notices.h"
#include "protocol/pickups.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/log_messages.h"
#include "shell/senders.h"
#include "world/bomb_sites.h"

// ---- Planting
//
// No request plants the bomb: it lies there once the animation of the planter's model reaches its key "Plant"
// (PlantBomb). What his client says when he begins or stops is only told to the others.

bool CPlayerObj::OnMsgFire(std::string_view key) {
    if (!m_pWeapon) return false;
    const WeaponBute* const weapon = m_pWeapon->m_pRecord;
    // Only a bomb outside the AI modes counts as planting. Any other weapon skips the check and
    // the notices below.
    const bool plants = weapon && weapon->TargetSlot == kTargetSlotBomb && !IsAIGameType(GetGameType());
    // Asked before the base class acts on the key, so a refused plant never reaches it.
    if (plants && HackC4Kit::Check(this, BombWork::Plants)) return false;
    // The base class runs for other weapons too, as the left operand. Its answer only decides
    // whether a plant goes on to the notices; the method returns true from here on either way.
    if (!CCharacter::OnMsgFire(key) || !plants) return true;

    PrintLog(PrintLevel::Debug, "CPlayerObj::OnMsgFire() : %s - ", GetName());
    SendWeapons();
    SendAIScore();
    return true;
}

void CPlayerObj::OnStartSetupC4(const GAMEPROTO_CS_START_SETUP_C4& request) {
    if (request.m_nPlayer != kNoPlayer) SendStartSetupC4(request.m_nPlayer, request.m_fTime);
}

void CPlayerObj::SendStartSetupC4(std::uint8_t player, float setupTime) {
    CCharacter* const planter = g_pCharacterMgr->GetCharacter(player);
    if (!planter) return;
    // The site is worked out from where the server has the planter, so a number without a
    // character behind it must be dropped first.
    const int site = CBombSites::GetInstance().GetNearestSiteIndex(planter->GetPosition());
    SendToClient(
        Pack(MSG_SC_START_SETUP_C4, GAMEPROTO_SC_START_SETUP_C4{.m_fTime = setupTime,
                                                                .m_nPlayer = player,
                                                                .m_bKit = FindInventoryEntry(kUseBombKit) != nullptr,
                                                                .m_nSite = static_cast<std::uint16_t>(site)}),
        {});
}

bool CPlayerObj::OnCancelSetupC4(MessageReader message) {
    GAMEPROTO_CS_CANCEL_SETUP_C4 request;
    // An unreadable message ends here with false, before its sequence number is checked; one that
    // names kNoPlayer is still answered with true.
    if (!request.Read(message)) return false;
    CheckMessageSequence(request.m_nSequence);
    if (request.m_nPlayer != kNoPlayer) SendCancelSetupC4(request.m_nPlayer);
    return true;
}

void CPlayerObj::SendCancelSetupC4(std::uint8_t player) {
    SendToClient(Pack(MSG_SC_CANCEL_SETUP_C4, GAMEPROTO_SC_CANCEL_SETUP_C4{.m_nPlayer = player}), {});
}

// ---- Defusing

void CPlayerObj::OnDefuseStart(const GAMEPROTO_CS_REQ_CANDEFUSEC4& request) {
    // OnReqCanDefuseC4 decides. If it refuses, no ack is sent from here and HackC4Kit hears of no
    // start.
    if (!OnReqCanDefuseC4()) return;
    SendToClient(Pack(MSG_SC_ACK_CANDEFUSEC4, GAMEPROTO_SC_ACK_CANDEFUSEC4{}), m_hClient);
    // Tells HackC4Kit that the work has begun, ahead of the Check in OnDefuseSuccess.
    HackC4Kit::OnStart(this, BombWork::Defuses, 0);
    // Either kit will do for defusing, whereas SendStartSetupC4 counts only kUseBombKit.
    const bool hasKit = FindInventoryEntry(kUseDefuseKit) || FindInventoryEntry(kUseBombKit);
    // The ack above went to m_hClient; this notice has an empty client handle, as it isn't meant
    // for him alone.
    SendToClient(Pack(MSG_SC_START_DEFUSE_C4,
                      GAMEPROTO_SC_START_DEFUSE_C4{
                          .m_fTime = request.m_fDefuseTime, .m_nPlayer = tCharacterIndex, .m_bKit = hasKit}),
                 {});
}

void CPlayerObj::OnDefuseSuccess(const GAMEPROTO_CS_DEFUSEC4_SUCCESS&) {
    const bool isTimedByMode = GetGameType() == kGameTypeLightTeamMatch;  // where he may just say it again
    // The dead are turned away first. In kGameTypeLightTeamMatch the || stops before
    // HackC4Kit::Check, so the check isn't run there at all.
    if (m_bAlive && (isTimedByMode || !HackC4Kit::Check(this, BombWork::Defuses))) OnDefuseC4Success();
}

void CPlayerObj::OnDefuseCancel(const GAMEPROTO_CS_CANCELDEFUSEC4&) {
    PrintLogMsg(kLogDefuseCancelled);
    CancelDefuse();
}

void CPlayerObj::CancelDefuse() {
    OnCancelDefuseC4();
    SendToClient(Pack(MSG_SC_CANCEL_DEFUSE_C4, GAMEPROTO_SC_CANCEL_DEFUSE_C4{.m_nPlayer = tCharacterIndex}), {});
}

// ---- Where it lies

void CPlayerObj::OnBombQuery(const GAMEPROTO_CS_C4HOBJECT_REQ&) {
    // Answers even when no bomb lies there: the notice then holds its defaults.
    SendToClient(Pack(MSG_SC_SENDC4OBJECT, GetBombNotice()), m_hClient);
}

void CPlayerObj::SendBombInfoToIntruder() {
    if (!IsC4Planted() || IsComputerPlayer()) return;
    SendToClient(Pack(MSG_SC_C4_INFO_FOR_INTRUDER, GetBombTimeNotice()), m_hClient);
}

// Reads g_pExplosive without asking, so callers must know that a bomb is planted, as
// SendBombInfoToIntruder does through IsC4Planted.
GAMEPROTO_SC_INTRUDED_USER_C4_NOTIFY GetBombTimeNotice() {
    return {.m_fTimeLeft = g_pExplosive->m_fTimer,
            .m_nSite = static_cast<std::uint16_t>(g_pExplosive->m_nSite),
            .m_hBomb = g_pExplosive->m_hObject};
}

GAMEPROTO_SC_SENDC4OBJECT GetBombNotice() {
    // An empty notice means no bomb. AnnouncePlantedBomb relies on this and tests m_bPlanted in
    // place of asking again.
    if (!IsC4Planted()) return {};
    return {.m_hBomb = g_pExplosive->m_hObject,
            .m_bPlanted = true,
            .m_nSite = g_pExplosive->m_nSite,
            .m_vPosition = g_pExplosive->m_vPosition};
}

void AnnouncePlantedBomb() {
    GAMEPROTO_SC_SENDC4OBJECT notice = GetBombNotice();
    if (notice.m_bPlanted) g_pServer->SendToAllClients(Pack(MSG_SC_SENDC4OBJECT, notice), Delivery::Guaranteed);
}

void TellOfBombCarrier(HCLIENT client, std::uint8_t carrier) {
    g_pServer->SendToClient(Pack(MSG_SC_C4_CARRIEDBY, GAMEPROTO_SC_C4_CARRIEDBY{.m_nPlayer = carrier}), client,
                            Delivery::Guaranteed);
}
