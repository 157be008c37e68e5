// Which handler answers which message of a client, and the handlers of those that take a line or two.

#include "ai/manager/object_manager.h"
#include "cheat/checks.h"
#include "equipment/in_game_item.h"
#include "modes/arcade/racing.h"
#include "modes/wave/cards/tech_card_hooks.h"
#include "player/dispatch.h"
#include "player/join_round.h"
#include "player/replay_records.h"
#include "protocol/ai.h"
#include "protocol/boss.h"
#include "protocol/cheat.h"
#include "protocol/combat.h"
#include "protocol/damage.h"
#include "protocol/fire.h"
#include "protocol/items.h"
#include "protocol/monster_notices.h"
#include "protocol/movement.h"
#include "protocol/object_messages.h"
#include "protocol/pickups.h"
#include "protocol/player.h"
#include "protocol/player_motion.h"
#include "protocol/player_requests.h"
#include "protocol/presence.h"
#include "protocol/purchase.h"
#include "protocol/round.h"
#include "protocol/skills.h"
#include "protocol/throwing.h"
#include "protocol/weapon.h"
#include "rules/participants.h"
#include "rules/practice.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/room_info.h"
#include "world/map_region.h"

#include <cmath>

namespace {

// Takes each message that a client sends to the handler that answers it. CPlayerObj::OnMessage
// reads the number, shows the message to the tech card hook and lets HandleRequest find the row in
// kClientRequests, which pairs the number with a handler and with flags. Longer handlers are
// members of CPlayerObj or belong to the cheat checks; the short ones here test a condition, then
// pass the request on to the player, the round or the rule, or relay it to all clients. What
// HandleRequest doesn't take is noted and logged as unhandled.
template <class Message>
void SendToAll(MessageNumber number, Message message) {
    g_pServer->SendToAllClients(Pack(number, message), Delivery::Guaranteed);
}

// For messages that need a row but no work: without a row they would end up in the log as
// unhandled.
void Ignore(CPlayerObj&) {}

/// Nothing but the checks of the message itself.
template <class Message>
void OnlyRead(CPlayerObj&, const Message&) {}

// --- Moving

void OnMovement(CPlayerObj& player, const GAMEPROTO_CS_VELANDROT& report) {
    // The report goes first, so that the ghost's gauge is reckoned with m_fMoveSpeed as it stands
    // afterwards.
    player.OnMsgVelAndRot(report);
    player.RegainGhostGaugeByMove(player.m_fMoveSpeed);
    player.TickNvsGaugeOnMove();
}

void OnFrogJump(CPlayerObj& player) {
    // Nothing is taken from the message; the index is that of the player object which received it.
    SendToAll(MSG_SC_FROGJUMP, GAMEPROTO_SC_FROGJUMP{.m_nPlayer = player.tCharacterIndex});
}

void OnLanding(CPlayerObj& player, const GAMEPROTO_CS_LANDINGSTATE& landing) {
    // Any state other than zero counts as true.
    player.OnLandingDamage(landing.m_fValue, landing.m_nState != 0);
}

void OnTrickRide(CPlayerObj& player, MessageReader message) {
    // The one bit tells the two cases apart: 0 ends the ride, 1 begins it. The end counts for the
    // dead as well, so that a carry doesn't go on after his death, while only the living can begin
    // one.
    if (message.ReadBits(1) == 0)
        EndCarry(player);
    else if (player.IsAlive())
        RideTrick(player);
}

void OnAnimRate(CPlayerObj& player, const GAMEPROTO_CS_ANIM_RATE& request) {
    // The limit holds in both directions, so a rate may be negative. A rate that is not a number
    // fails this comparison too; keep it this way round.
    if (player.m_bAlive && std::abs(request.m_fRate) <= kMaxAnimationRate)
        player.OnAnimRate(request.m_nTracker, request.m_fRate);
}

void OnPvAnim(CPlayerObj& player, const GAMEPROTO_CS_PV_ANIM& request) {
    if (std::abs(request.m_Animation.m_fRate) > kMaxAnimationRate) return;
    // Relayed to the clients only, with his index added. Unlike OnAnimRate, nothing is handed to
    // the player object, and he needn't be alive.
    SendToAll(MSG_SC_PV_ANIM,
              GAMEPROTO_SC_PV_ANIM{.m_Animation = request.m_Animation, .m_nPlayer = player.tCharacterIndex});
}

// --- Weapons

// The client waits for an answer to the next three, also when it has asked in the life before.

void OnLinkWeapon(CPlayerObj& player, const GAMEPROTO_CS_REQ_LINKWEAPON& request) {
    // The order of the two tests matters: for a request from the former life OnReqLinkWeapon isn't
    // called at all, and the answer carries false. Otherwise its result is the answer.
    player.SendAckLinkWeapon(!SpeaksOfOldLife(player) && player.OnReqLinkWeapon(request));
}

void OnForceChangeWeapon(CPlayerObj& player, const GAMEPROTO_CS_REQ_FORCECHANGEWEAPON& request) {
    // Only the change depends on the life. The answer stands outside the condition and doesn't say
    // whether anything was changed. The rows of these three requests don't name kOfThisLife, since
    // a request dropped before it came here would leave the client waiting.
    if (!SpeaksOfOldLife(player)) player.OnReqForceChangeWeapon(request);
    player.SendAckForceChangeWeapon();
}

void OnSubLinkChangeWeapon(CPlayerObj& player, const GAMEPROTO_CS_REQ_SUBLINKWEAPON& request) {
    // As with the forced change, an outdated request is answered but not carried out.
    if (!SpeaksOfOldLife(player)) player.OnReqSubLinkChangeWeapon(request);
    player.SendAckSubLinkChangeWeapon();
}

void OnDropWeapon(CPlayerObj& player, const GAMEPROTO_CS_REQ_DROPWEAPON& request) {
    // Both hooks must agree, and the second isn't asked once the first has refused. A refused drop
    // gets no answer from here.
    if (RuleHook_AllowClientRequest89(&player, request.m_nSlot) && RuleHook_AllowClientRequest65())
        player.OnReqDropWeapon(request);
}

void OnZoomIn(CPlayerObj& player, const GAMEPROTO_CS_SNIPER_ZOOMIN& request) {
    if (player.m_bAlive) player.OnSniperZoomIn(request.m_nZoom);
}

void OnChangeBullet(CPlayerObj& player, const GAMEPROTO_CS_REQ_CHANGEBULLET& request) {
    // The row of this message and that of the dual magazine ask for kOfPlayers but not for
    // kPlayed, so both handlers test for themselves that he is alive.
    if (player.m_bAlive) player.ChangeSpecialBullet(request.m_bOn);
}

void OnChangeDualMag(CPlayerObj& player, const GAMEPROTO_CS_REQ_CHANGEDUALMAG& request) {
    if (player.m_bAlive) player.ChangeDualMag(request.m_bOn);
}

void OnReadyChargeShot(CPlayerObj& player, const GAMEPROTO_CS_READY_CHARGE_SHOT&) {
    // Just a notice to the clients. The countdown that makes a charge ready runs in
    // UpdateChargeShot and isn't touched here.
    SendToAll(MSG_SC_READY_CHARGE_SHOT, GAMEPROTO_SC_READY_CHARGE_SHOT{.m_nPlayer = player.tCharacterIndex});
}

// The body is left unread here: the reader goes on to the player's method, which takes out what it
// needs. The next handler does the same.
void OnSupplySite(CPlayerObj& player, MessageReader message) { player.OnUseAmmoSupplySiteReq(message, false); }

void OnSpecialNanoWeapon(CPlayerObj& player, MessageReader message) { player.OnNanoSpecialWeaponReq(message); }

void OnGrenadeBoom(CPlayerObj& player, const GAMEPROTO_CS_BOMBGRENADE& request) {
    // The request gives the grenade; whose it is comes from the player object, not from the
    // message.
    SendToAll(MSG_SC_BOOMGRENADE,
              GAMEPROTO_SC_BOMBGRENADE{.m_nPlayer = player.tCharacterIndex, .m_nWeaponId = request.m_nGrenade});
}

void OnBoomPosition(CPlayerObj& player, const GAMEPROTO_CS_BOOMPOS& request) {
    // A position counts only for the sender's own grenade. A report that names another player is
    // dropped without an answer.
    if (request.m_nPlayer == player.tCharacterIndex) MarkThrowGrenadeExploded(request.m_nPlayer, request.m_vPosition);
}

void OnMeshGunBoom(CPlayerObj&, const GAMEPROTO_CS_MESHGUN_BOOM& request) {
    // The value is passed on unchanged, and the notice doesn't say which player it came from.
    SendToAll(MSG_SC_MESHGUN_BOOM, GAMEPROTO_SC_MESHGUN_BOOM{.m_nValue = request.m_nValue});
}

// --- The match and its level

/// Only a player who practises alone decides when the match is over.
void OnTutorialEnd(CPlayerObj&, const GAMEPROTO_CS_TUTORIAL_END&) {
    // Sets a flag for the round manager and ends nothing by itself. The manager is tested first
    // because there may be none, and with two people in the match the request has no effect.
    if (g_pRoundMgr && IsTraining() && CountPeople(PlaysInMatch) <= 1) g_pRoundMgr->m_bTutorialEnded = true;
}

void OnTryEndGame(CPlayerObj& player) {
    RespawnInfo* const record = g_pRoundMgr ? g_pRoundMgr->GetRespawnInfo(player.tCharacterIndex) : nullptr;
    // The length of the countdown is the server's own m_fEndGameCountdown; the client only asks
    // for it to begin. Without a round manager or a record for him, nothing happens.
    if (record) record->m_fReviveCountdown = player.m_fEndGameCountdown;
}

void OnItemPicked(CPlayerObj& player, const GAMEPROTO_CS_INGAME_ITEMPICKED& request) {
    // An index that leads to no item is ignored. What picking it up means is left to the item,
    // which learns only the player's index.
    if (CInGameItem* const item = GetInGameItem(request.m_nIndex)) item->OnPickUp(player.tCharacterIndex);
}

void OnShowAllPlayerRadar(CPlayerObj&) {
    // One player asks but all clients get the answer. It tells the state that the map regions have
    // at the moment; nothing is switched here.
    SendToAll(MSG_SC_SHOW_ALLPLAYER_RADAR,
              GAMEPROTO_SC_SHOW_ALLPLAYER_RADAR{.m_bShowAll = g_pMapRegionMgr->IsAllPlayerRadarShown()});
}

/// Such lines set scores and end matches.
void OnChatCommand(CPlayerObj& player, const GAMEPROTO_CS_CHEAT_CODE& command) {
    // Only a room with bStartWithAnyPlayer passes the line on to the rule. In other rooms it is
    // dropped without an answer or a log entry.
    if (GetRoomInfo()->bStartWithAnyPlayer) RuleHook_OnChatCommand(player.m_hClient, command);
}

void LogUnhandled(const CPlayerObj& player) {
    // Takes the number from m_nMessage, so OnMessage has to store it before any handler runs.
    PrintLog(PrintLevel::Debug, "ERROR!!!! - OBJECT_OnMessage()_Unhandled Message : %s\r\n",
             GetMessageName(player.m_nMessage));
}

/// What the rule knows more about than the player, for whom it counts as unhandled.
template <void (*kHook)(HOBJECT, MessageReader)>
void AskRule(CPlayerObj& player, MessageReader message) {
    // The hook is a template argument, so each row gets its own function of the usual shape, and
    // no wrapper has to be written per message. The entry in the log follows whatever the hook
    // does.
    kHook(player.m_hObject, message);
    LogUnhandled(player);
}

// Use and release share OnTrigger and differ in the last argument. Their rows differ as well: use
// asks for kOfLiving, release for kOfPlayers, so someone who dies in between can still let go.
void OnTriggerOn(CPlayerObj& player, MessageReader message) { player.OnTrigger(message, kObjectMessageUse); }
void OnTriggerOff(CPlayerObj& player, MessageReader message) { player.OnTrigger(message, kObjectMessageRelease); }

void OnFindDodgeZones(CPlayerObj&) {
    // The request gets no answer of its own: the AI objects are placed anew, provided that there
    // is a manager for them.
    if (g_pAIServerObjectManager) g_pAIServerObjectManager->RepositionAIObjects();
}

void OnSlowAI(CPlayerObj& player, const GAMEPROTO_CS_SET_SLOW_AI& request) {
    // With no objects listed the call is left out, so ApplySlowToAI can count on at least one.
    if (!request.m_Objects.empty()) player.ApplySlowToAI(request);
}

void OnBonusBombing(CPlayerObj&, MessageReader message) {
    // The round manager reads the body itself. Without one the message goes no further.
    if (g_pRoundMgr) g_pRoundMgr->OnBonusBombingBoom(message);
}

// --- Answers to the cheat checks

using Verdict = GAMEPROTO_CS_HACK_VERIFICATION_ACK;

// The answers to the checks share one layout. The handlers that take a Verdict only unpack it for
// the check concerned and judge nothing themselves; a new check needs a handler of this kind and a
// row below.
void OnWallVerdict(CPlayerObj& player, const Verdict& verdict) {
    HackWallHack::OnVerificationAck(&player, verdict.m_nPlayer);
}
void OnDamageVerdict(CPlayerObj& player, const Verdict& verdict) {
    HackDamageHack::OnVerificationAck(&player, verdict.m_nPlayer);
}
void OnEarthVerdict(CPlayerObj& player, const Verdict& verdict) {
    HackEarth::OnVerificationAck(&player, verdict.m_nPlayer);
}
// Here it is the arrival that counts: the numbers in the verdict are not passed on to the check.
void OnWarpVerdict(CPlayerObj& player, const Verdict&) { HackEscapeWarp::OnWarpAck(&player); }
void OnPositionVerdict(CPlayerObj& player, const Verdict& verdict) {
    // Five rows share this handler, for jumps and flying with and without changed gravity. The
    // message number goes along because the check couldn't tell them apart otherwise.
    HackCheckUserPosition::OnHackAck(&player, player.m_nMessage, verdict.m_nPlayer);
}
void OnWallPassVerdict(CPlayerObj& player, const Verdict& verdict) {
    // Has a function of its own in the same check, although the arguments are those of
    // OnPositionVerdict.
    HackCheckUserPosition::OnReceiveWallPassPacket(&player, player.m_nMessage, verdict.m_nPlayer);
}
void OnZoneVerdict(CPlayerObj& player, const Verdict& verdict) {
    // The only one of these handlers that also hands on m_nValue. The number of the message goes
    // along with it.
    KickUserPosition(&player, player.m_nMessage, verdict.m_nPlayer, verdict.m_nValue);
}
// Nothing is read from the message. The check gets two constants in place of a reported player and
// value, so one alarm looks like the next to it.
void OnGrenadeAlarm(CPlayerObj& player) { HackGrenadeType::OnVerificationAck(&player, 28, 0); }

// As with the warp, only the arrival matters, and the body isn't used.
void OnKnockBack(CPlayerObj& player, const GAMEPROTO_CS_KNOCKBACK_ACK&) { HackKnockBack::OnAck(&player); }

void OnSuperJump(CPlayerObj& player, const GAMEPROTO_CS_SUPERJUMP_CHECK& jump) {
    // Comes before the assignment, so the check can still see in m_bSuperJump what held before
    // this report. The player named in the message goes to the check only; the flag is set for the
    // sender.
    HackCheckUserPosition::OnSuperJumpCheck(&player, jump.m_nPlayer, jump.m_bStart);
    player.m_bSuperJump = jump.m_bStart;
}

void OnMouse(CPlayerObj& player, const GAMEPROTO_CS_UPDATE_MOUSE_REQ& mouse) {
    // The angles go to the aim check alone; the player's own view isn't changed by this message.
    HackAutoAim::SetBase(&player, mouse.m_fPitch, mouse.m_fYaw);
}

void OnEventScene(CPlayerObj& player, MessageReader message) {
    // One bit is all that is read, so the state is either 0 or 1.
    HackCheckUserPosition::SetEventSceneState(&player, static_cast<std::uint8_t>(message.ReadBits(1)));
}

// The usual pair for messages with a body. Rows that use kReportBroken alone leave the check of
// the sequence out.
constexpr unsigned kReportAndCheck = kReportBroken | kCheckSequence;
// Stricter than kPlayed: for requests that bring something into flight. The row of
// MSG_CS_CLIENTFIRE takes kOfThisLife out of the set again, so that a shot from the former life
// still reaches its handler.
constexpr unsigned kThrown = kPlayed | kSkipBroken | kOwnNumbers | kOfFighters;  ///< or shot

// Each row holds the number, the handler and the flags that HandleRequest gets to go by; a row
// without flags has their default. Answer takes free functions and members alike, with the message
// as a struct, as the raw reader or not at all. A handler may lean on its row: OnDropWeapon
// doesn't ask whether the player is alive, as its row has kPlayed, whereas OnChangeBullet must
// ask, having only kOfPlayers. Whoever loosens the flags of a row has to look at its handler, too.
constexpr ClientRequest kClientRequests[] = {
    {MSG_CS_VELANDROT, Answer<OnMovement>, kReportAndCheck},
    {MSG_CS_FROGJUMP, Answer<OnFrogJump>, kOfPlayers},
    {MSG_CS_ANIM, Answer<&CPlayerObj::OnMsgAnim>, kPlayed},
    {MSG_CS_REQ_CHANGEWEAPON, Answer<&CPlayerObj::OnReqChangeWeapon>, kPlayed},
    {MSG_CS_REQ_LINKWEAPON, Answer<OnLinkWeapon>, kReportAndCheck | kOfPlayers},
    {MSG_CS_REQ_FORCECHANGEWEAPON, Answer<OnForceChangeWeapon>, kReportAndCheck | kOfPlayers},
    {MSG_CS_REQ_SUBLINKCHANGEWEAPON, Answer<OnSubLinkChangeWeapon>, kReportAndCheck | kOfPlayers},
    {MSG_CS_REQ_DROPWEAPON, Answer<OnDropWeapon>, kPlayed | kOfFighters},
    {MSG_CS_FIRSTUPDATE, Answer<OnFirstUpdate>, kReportBroken},
    {MSG_CS_PLAYERNAME, Answer<OnlyRead<GAMEPROTO_CS_PLAYERNAME>>, kReportAndCheck},
    {MSG_CS_CHAT, Answer<&CPlayerObj::OnChat>, kReportAndCheck},
    {MSG_CS_GUNDIRROT, Answer<&CPlayerObj::OnMsgGunDirRot>, kPlayed},
    {MSG_CS_SCOREINFO_ONOFF, Answer<&CPlayerObj::OnScoreInfoSwitch>, kReportAndCheck},
    {MSG_CS_CLIENTFIRE, Answer<&CPlayerObj::OnMsgClientFire>, kThrown & ~kOfThisLife},  // HackHidden judges that
    {MSG_CS_AMMORELOAD, Answer<&CPlayerObj::OnAmmoReload>, kPlayed},
    {MSG_CS_LANDINGSTATE, Answer<OnLanding>, kPlayed},
    {MSG_CS_REQ_CANDEFUSEC4, Answer<&CPlayerObj::OnDefuseStart>, kPlayed},
    {MSG_CS_DEFUSEC4_SUCCESS, Answer<&CPlayerObj::OnDefuseSuccess>, kPlayed},
    {MSG_CS_CANCELDEFUSEC4, Answer<&CPlayerObj::OnDefuseCancel>, kPlayed},
    {MSG_CS_PLAYERIN_REQ, Answer<&CPlayerObj::OnPlayerInReq>, kReportBroken},
    {MSG_CS_PICKUPWEAPONREQ, Answer<&CPlayerObj::OnPickUpWeaponReq>, kPlayed | kSkipBroken | kOfFighters},
    {MSG_CS_THROWGRENADE, Answer<&CPlayerObj::OnMsgThrowGrenade>, kThrown},
    {MSG_CS_BOOMGRENADE, Answer<OnGrenadeBoom>, kReportBroken | kOfPlayers},
    {MSG_CS_DAMAGE, Answer<&CPlayerObj::OnMsgDamage>, kPlayed | kSkipBroken},
    {MSG_CS_BOOMPOS, Answer<OnBoomPosition>, kReportBroken | kOfPlayers},
    {MSG_CS_C4HOBJECT_REQ, Answer<&CPlayerObj::OnBombQuery>, kReportAndCheck},
    {MSG_CS_BUYWEAPON, Answer<&CPlayerObj::OnBuyWeapon>, kReportAndCheck | kOfPlayers},
    {MSG_CS_BUYAMMO, Answer<&CPlayerObj::OnBuyAmmo>, kReportAndCheck | kOfPlayers},
    {MSG_CS_HEARTBEAT_ACK, Answer<&CPlayerObj::OnHeartBeatAck>, kReportAndCheck | kOfThisLife},
    {MSG_CS_AI_VELANDROT, Answer<&CPlayerObj::OnAIVelAndRot>, kReportAndCheck},
    {MSG_CS_AI_ANIM, Answer<&CPlayerObj::OnAIAnim>, kReportAndCheck},
    {MSG_CS_AI_REQ_CHANGEWEAPON, Answer<&CPlayerObj::OnAIChangeWeapon>, kReportAndCheck},
    {MSG_CS_AI_GUNDIRROT, Answer<&CPlayerObj::OnAIGunDirRot>, kReportAndCheck},
    {MSG_CS_AI_CLIENTFIRE, Answer<&CPlayerObj::OnAIClientFire>, kReportAndCheck},
    {MSG_CS_AI_AMMORELOAD, Answer<&CPlayerObj::OnAIAmmoReload>, kReportAndCheck},
    {MSG_CS_AI_DAMAGE, Answer<&CPlayerObj::OnAIDamage>, kReportAndCheck},
    {MSG_CS_AI_BUYWEAPON, Answer<&CPlayerObj::OnAIBuyWeapon>, kReportAndCheck},
    {MSG_CS_COM_SPEC_SCORE, Answer<OnlyRead<GAMEPROTO_CS_COM_SPEC_SCORE>>, kReportAndCheck},
    {MSG_CS_GO_DECISION, Answer<&CPlayerObj::OnGoDecision>, kReportAndCheck | kOfPlayers},
    {MSG_CS_INGAME_ITEM_PICKED, Answer<OnItemPicked>, kReportAndCheck | kOfPlayers},
    {MSG_CS_ANIM_RATE, Answer<OnAnimRate>, kPlayed},
    {MSG_CS_AMMORELOAD_CANCELED, Answer<&CPlayerObj::OnAmmoReloadCanceled>, kPlayed},
    {MSG_CS_CLIENT_RESUME_INFO, Answer<&CPlayerObj::OnClientResumeInfo>, kReportAndCheck},
    {MSG_CS_WEAR_SACK_REQ, Answer<&CPlayerObj::OnMsgWearSackReq>, kReportAndCheck | kSkipBroken | kOfPlayers},
    {MSG_CS_RADIO_MSG, Answer<&CPlayerObj::OnRadioMsg>, kReportBroken},
    {MSG_CS_RESPAWN_ACK, Answer<&CPlayerObj::OnRespawnAck>, kReportAndCheck},
    {MSG_CS_DROPPEDWEAPON_REQ, Answer<&CPlayerObj::OnDroppedWeaponQuery>, kReportAndCheck},
    {MSG_CS_FORCELEAVE_REQUEST, Answer<&CPlayerObj::OnForceLeaveRequest>, kReportBroken},
    {MSG_CS_FORCELEAVE_POLLSELECT, Answer<&CPlayerObj::OnForceLeavePollSelect>, kReportAndCheck},
    {MSG_CS_SNIPER_ZOOMIN, Answer<OnZoomIn>, kPlayed},
    {MSG_CS_3RDPLAYER_INDEX, Answer<&CPlayerObj::On3rdPlayerIndex>, kReportBroken},
    {MSG_CS_DAMAGE_CALCULATION_RESULT, Answer<&CPlayerObj::OnDamageCalculationResult>, kReportAndCheck},
    {MSG_CS_TUTORIAL_END, Answer<OnTutorialEnd>, kReportBroken},
    {MSG_CS_SPRAY, Answer<&CPlayerObj::OnSpray>, kReportAndCheck | kOfPlayers},
    {MSG_CS_UCC_SPRAY, Answer<&CPlayerObj::OnUccSpray>, kReportAndCheck | kOfPlayers},
    {MSG_CS_SETARMOR_REQ, Answer<&CPlayerObj::OnSetArmorReq>, kReportBroken | kOfPlayers},
    {MSG_CS_USEFUNCITEM_REQ, Answer<&CPlayerObj::OnUseFuncItemReq>, kReportBroken | kOfPlayers},
    {MSG_CS_APPLY_FUNCITEMEFFECT_REQ, Answer<&CPlayerObj::OnApplyFuncItemEffect>, kReportAndCheck | kOfPlayers},
    {MSG_CS_RELOAD_FINISH, Answer<&CPlayerObj::OnReloadFinish>, kPlayed},
    {MSG_CS_ATTACH_FX_REQ, Answer<&CPlayerObj::OnAttachFx>, kReportBroken | kOfPlayers},
    {MSG_CS_DETACH_FX_REQ, Answer<&CPlayerObj::OnDetachFx>, kReportBroken | kOfPlayers},
    {MSG_TRIGGER_ON, Answer<OnTriggerOn>, kOfLiving},
    {MSG_TRIGGER_OFF, Answer<OnTriggerOff>, kOfPlayers},
    {MSG_CS_NANO_REGAIN_HP_START, Answer<&CPlayerObj::OnNanoRegainHpStart>, kReportBroken | kOfPlayers},
    {MSG_CS_NANO_REGAIN_HP_CANCEL, Answer<&CPlayerObj::OnNanoRegainHpCancel>, kReportAndCheck},
    {MSG_CS_NANO_TRANSFORM_REQ, Answer<&CPlayerObj::OnNanoTransformReq>, kReportBroken | kOfPlayers},
    {MSG_CS_NANO_REPORT_ACTIVE_SKILL, Answer<&CPlayerObj::OnNanoReportActiveSkill>, kPlayed | kSkipBroken},
    {MSG_CS_TOUCH_DISTRIBUTIONBOX, Answer<&CPlayerObj::OnTouchDistributionBox>, kReportBroken | kOfPlayers},
    {MSG_CS_ABSORB_DEAD_NANO_INDEX, Answer<&CPlayerObj::OnAbsorbDeadNanoReq>, kPlayed},
    {MSG_CS_NANO_SPECIALWEAPON_REQ, Answer<OnSpecialNanoWeapon>, kOfPlayers},
    {MSG_CS_PV_ANIM, Answer<OnPvAnim>, kReportAndCheck | kOfPlayers},
    {MSG_CS_WALLHACK_VERIFICATION_ACK, Answer<OnWallVerdict>},
    {MSG_CS_NANO_REPORT_END_SKILL, Answer<&CPlayerObj::OnNanoReportEndSkill>, kReportBroken | kOfPlayers},
    {MSG_CS_SHOW_ALLPLAYER_RADAR_REQ, Answer<OnShowAllPlayerRadar>},
    {MSG_CS_GAMERULE_CHECK, Answer<&CPlayerObj::OnGameRuleCheck>, kReportAndCheck},
    {MSG_CS_DAMAGEHACK_VERIFICATION_ACK, Answer<OnDamageVerdict>},
    {MSG_CS_FLASHBANG_CHECK, Answer<HackFlashBang::OnFlashBangCheck>, kReportAndCheck | kOfThisLife},
    {MSG_CS_NANO_JUMP_HACK_ACK, Answer<OnPositionVerdict>},
    {MSG_CS_NORMAL_JUMP_HACK_ACK, Answer<OnPositionVerdict>},
    {MSG_CS_FLY_HACK_ACK, Answer<OnPositionVerdict>},
    {MSG_CS_WALL_PASS_HACK_ACK, Answer<OnWallPassVerdict>},
    {MSG_CS_GRENADEHACK_VERIFICATION_ACK, Answer<OnGrenadeAlarm>},
    {MSG_CS_EARTHHACK_VERIFICATION_ACK, Answer<OnEarthVerdict>},
    {MSG_SC_AI_ADD_REQ, Answer<&CPlayerObj::OnAIAddReq>, kReportAndCheck},
    {MSG_CS_USEAMMOSUPPLYSITE_REQ, Answer<OnSupplySite>, kOfPlayers},
    {MSG_CS_CHEAT_CODE, Answer<OnChatCommand>, kReportAndCheck | kSkipBroken},
    {MSG_CS_TRYENDGAME, Answer<OnTryEndGame>},
    {MSG_CS_STUN_PLAYER, Answer<&CPlayerObj::OnStunPlayer>, kReportAndCheck | kOfPlayers},
    {MSG_CS_WARPHACK_VERIFICATION_ACK, Answer<OnWarpVerdict>},
    {MSG_CS_PING, Answer<&CPlayerObj::OnPing>},
    {MSG_CS_REQ_SWAPSUBWEAPON, Answer<&CPlayerObj::OnReqSwapSubWeapon>, kPlayed},
    {MSG_CS_REQ_FIRESUBWEAPON, Answer<&CPlayerObj::OnReqFireSubWeapon>, kOfPlayers},
    {MSG_CS_FIRESUBWEAPON, Answer<&CPlayerObj::OnFireSubWeapon>, kReportBroken | kOfPlayers | kOfFighters},
    {MSG_CS_NANO3_CHANGEWEAPON, Answer<&CPlayerObj::OnNano3ChangeWeapon>, kReportBroken | kOfPlayers},
    {MSG_CS_DAMAGE_AI, Answer<&CPlayerObj::OnDamageAI>, kReportAndCheck | kOfPlayers},  // a grenade outlives him
    {MSG_CS_HACK_PARAM, Answer<HackGacha::Check>, kReportAndCheck | kOfThisLife},
    {MSG_CS_NORMAL_JUMP_HACK_SUB_GRAVITY_ACK, Answer<OnPositionVerdict>},
    {MSG_CS_FLY_HACK_SUB_GRAVITY_ACK, Answer<OnPositionVerdict>},
    {MSG_CS_ZEDA4_TRANSFORM_HUMANBOSS, Answer<&CPlayerObj::OnTransformHumanBoss>, kReportBroken | kOfPlayers},
    {MSG_CS_SET_WEAPONSLOT, Answer<&CPlayerObj::OnSetWeaponSlot>, kReportBroken | kOfLiving | kForPractice},
    {MSG_CS_SET_CHARACTER, Answer<&CPlayerObj::OnSetCharacter>, kReportBroken | kForPractice},
    {MSG_CS_START_SETUP_C4, Answer<&CPlayerObj::OnStartSetupC4>, kPlayed | kSkipBroken},
    {MSG_CS_CANCEL_SETUP_C4, Answer<&CPlayerObj::OnCancelSetupC4>, kReportBroken | kOfPlayers},
    {MSG_SC_AIBURROWSITE_REQ, Answer<&CPlayerObj::OnAIBurrowSiteReq>, kOfLiving},
    {MSG_CS_INIT_MOUNTED_WEAPON_REQ, Answer<&CPlayerObj::OnInitMountedWeapon>},
    {MSG_CS_USE_MOUNTED_WEAPON_REQ, Answer<&CPlayerObj::OnUseMountedWeapon>, kOfThisLife | kOfLiving},
    {MSG_CS_RELEASE_MOUNTED_WEAPON_REQ, Answer<&CPlayerObj::OnReleaseMountedWeapon>},
    {MSG_CS_INTERRUPT_SKILL_REQ, Answer<&CPlayerObj::OnInterruptSkill>, kOfPlayers},
    {MSG_CS_KNOCKBACK_ACK, Answer<OnKnockBack>, kReportAndCheck | kOfThisLife},
    {MSG_CS_EDITHACK_CHECK, Answer<&CPlayerObj::OnEditHackCheck>, kReportAndCheck | kSkipBroken},
    {MSG_CS_RAPPEL_VELANDROT, Answer<&CPlayerObj::OnRappelVelAndRot>, kReportBroken | kOfPlayers},
    {MSG_CS_RAPPEL_INTERACTIVE_REQ, Answer<&CPlayerObj::OnRappelInteractive>, kReportBroken | kOfPlayers | kOfFighters},
    {MSG_SC_DODGEZONEFIND, Answer<OnFindDodgeZones>, kOfPlayers},
    {MSG_CS_DZCC_CLIENT_ACK, Answer<OnZoneVerdict>},
    {MSG_CS_INCREASE_DECIDE_NANO, Answer<&CPlayerObj::OnIncreaseDecideNano>, kReportBroken | kOfPlayers},
    {MSG_CS_JUMA_CHANGEWEAPON, Answer<&CPlayerObj::OnJumaChangeWeaponReq>, kReportBroken | kOfPlayers},
    {MSG_SC_JUMA_BOSSDESTROYOBJECT_REQ, Answer<&CPlayerObj::OnBossDestroyObject>, kReportBroken | kOfPlayers},
    {MSG_SC_ZUMA_BOSS_DODIVE_REQ, Answer<&CPlayerObj::OnBossDive>, kOfPlayers},
    {MSG_CS_END_SKILL, Answer<&CPlayerObj::OnEndSkill>, kReportBroken | kOfPlayers},
    {MSG_CS_PASSIVEWEAK_DESTROY_REQ, Answer<&CPlayerObj::OnPassiveWeaknessDestroy>, kOfPlayers},
    {MSG_CS_AI_COMPENSATION_RELOAD_REQ, Answer<&CPlayerObj::OnAICompensationReload>},
    {MSG_CS_SUPERJUMP_CHECK, Answer<OnSuperJump>, kReportBroken},
    {MSG_CS_UPDATE_MOUSE_REQ, Answer<OnMouse>, kOfThisLife},
    {MSG_CS_TECHCARD_ACTIVE_PLAY, Answer<Ignore>},  // the rule has seen it
    {MSG_CS_SURRENDER_POLL_REQUEST, Answer<Ignore>},
    {MSG_CS_WAVE_MARKSMAN_FIRE_SECURITY_CHECK, Answer<Ignore>},  // the rule has seen it
    {MSG_CS_SPECIALRPGKNIFE_WARHEAD_SHOOT, Answer<AskRule<RuleHook_OnClientRequest59>>},
    {MSG_CS_SPECIALRPGKNIFE_WARHEAD_BOOM, Answer<AskRule<RuleHook_OnClientRequest60>>},
    {MSG_CS_GAUGE_RECOVERY_REQ, Answer<&CPlayerObj::OnGaugeRecoveryReq>},
    {MSG_CS_GHOST_MOVEKEY_INFO, Answer<&CPlayerObj::OnGhostMoveKeyInfo>},
    {MSG_CS_DZBOXSIZE_SEND, Answer<HackCheckUserPosition::OnDamageZoneBox>, kReportAndCheck},
    {MSG_CS_REQ_ROUNDKICK, Answer<&CPlayerObj::OnReqRoundKick>, kPlayed},
    {MSG_CS_REQ_TACKLE, Answer<&CPlayerObj::OnReqTackle>, kPlayed},
    {MSG_CS_MOUSE_YAWPITCH, Answer<&CPlayerObj::OnYawPitch>, kReportAndCheck | kOfPlayers},
    {MSG_CS_MOVEAI_TOCAMERA, Answer<&CPlayerObj::OnMoveAIToCamera>, kForPractice},
    {MSG_CS_CATAPULT_SOCKET, Answer<&CPlayerObj::OnCatapultSocket>},
    {MSG_CS_FRAGMEN_SOCKET, Answer<&CPlayerObj::OnFragmenSocket>},
    {MSG_CS_EVENT_CATAPULT_SOCKET, Answer<&CPlayerObj::OnEventCatapultSocket>},
    {MSG_CS_FRAGMEN_CATAPULT_BOOM, Answer<&CPlayerObj::OnFragmenCatapultBoom>},
    {MSG_CS_CHANGE_SLIDINGEFFECT, Answer<&CPlayerObj::OnChangeSlidingEffect>, kReportBroken | kOfPlayers},
    {MSG_CS_SPECIALWEAPON_LASERSIGHT, Answer<&CPlayerObj::SendLaserSight>, kReportBroken | kOfPlayers},
    {MSG_CS_SPECIALWEAPON_ATTACHSENSOR, Answer<&CPlayerObj::OnAttachSensor>, kReportAndCheck | kOfPlayers},
    {MSG_CS_BONUSROUND_BOMBING_BOOM, Answer<OnBonusBombing>, kOfPlayers},
    {MSG_CS_SET_SLOW_AI, Answer<OnSlowAI>, kOfPlayers},
    {MSG_CS_MESHGUN_BOOM, Answer<OnMeshGunBoom>, kCheckSequence | kOfPlayers},
    {MSG_CS_SPECIALBOSS_HOLD_PUNCH_DAMAGE, Answer<&CPlayerObj::OnHoldPunchDamage>, kOfLiving},
    {MSG_CS_END_SLIDINGWALL, Answer<&CPlayerObj::OnEndSlidingWall>},
    {MSG_SC_RACINGMODE_USER_TRICK_RIDE, Answer<OnTrickRide>},
    {MSG_CS_AI_FORCE_POS, Answer<&CPlayerObj::OnAIForcePos>, kOfPlayers},
    {MSG_CS_AI_COLLISION, Answer<&CPlayerObj::OnAICollision>},
    {MSG_CS_AI_CUT_SCENE_ALLSTOP_FLAG, Answer<&CPlayerObj::OnCutSceneStop>, kOfPlayers},
    {MSG_CS_SOCCER_PICKUP_BALL, Answer<&CPlayerObj::OnSoccerPickUpBall>, kPlayed},
    {MSG_CS_SOCCER_DROP_BALL, Answer<&CPlayerObj::OnSoccerDropBall>, kPlayed},
    {MSG_CS_SOCCER_BALLGOAL_IN, Answer<&CPlayerObj::OnSoccerGoal>, kPlayed},
    {MSG_CS_CREATE_SOCCERBALL_REQUEST, Answer<&CPlayerObj::OnCreateSoccerBall>},
    {MSG_CS_SOCCER_DROP_BALL_MOVE_POS, Answer<&CPlayerObj::OnSoccerMoveBall>, kReportAndCheck | kOfPlayers},
    {MSG_CS_SOCCER_DROP_BALL_LAST_POS, Answer<&CPlayerObj::OnSoccerBallRests>, kReportAndCheck | kOfPlayers},
    {MSG_CS_NVS_GHOST_STOPTIME, Answer<&CPlayerObj::OnNvsGhostStopTime>},
    {MSG_CS_BIKEPLAYER_ROTATION, Answer<RelayBikePlayerRotation>, kOfPlayers},
    {MSG_CS_THROWING_DAMAGE, Answer<&CPlayerObj::OnThrowingDamage>, kOfPlayers},
    {MSG_CS_WARHEADWEAPON_SHOOT, Answer<AskRule<RuleHook_OnClientWarheadFire>>},
    {MSG_CS_WARHEADWEAPON_BOOM, Answer<AskRule<RuleHook_OnClientWarheadRemove>>},
    {MSG_SC_AI_COMBINE_ACK, Answer<&CPlayerObj::OnAICombineAck>},
    {MSG_CS_SPECIAL_KICK, Answer<&CPlayerObj::OnSpecialKick>, kPlayed},
    {MSG_CS_SPECIALWEAPON_DECOY, Answer<&CPlayerObj::Slot162>, kReportBroken | kOfPlayers},
    {MSG_CS_REQ_CHANGEBULLET, Answer<OnChangeBullet>, kReportBroken | kOfPlayers},
    {MSG_CS_REQ_CHANGEDUALMAG, Answer<OnChangeDualMag>, kReportBroken | kOfPlayers},
    {MSG_CS_READY_CHARGE_SHOT, Answer<OnReadyChargeShot>, kReportAndCheck | kOfPlayers},
    {MSG_CS_REQ_SPRINT, Answer<&CPlayerObj::OnReqSprint>, kPlayed},
    {MSG_CS_DROPPED_WEAPONCHECK, Answer<HackEdit::OnDroppedWeaponCheck>},
    {MSG_CS_CHANGE_VSCOPE, Answer<&CPlayerObj::OnChangeVScope>, kOfPlayers},
    {MSG_CS_REQ_SUBTYPE_GRENADEWEAPON, Answer<&CPlayerObj::OnReqSubTypeGrenadeWeapon>, kOfPlayers},
    {MSG_CS_SUBTYPE_THROWGRENADEWEAPON, Answer<&CPlayerObj::OnSubTypeThrowGrenadeWeapon>, kThrown},
    {MSG_CS_SET_RANDOM_KNIFE, Answer<&CPlayerObj::OnSetRandomKnife>, kPlayed},
    {MSG_CS_EVENT_SCENE_STATE, Answer<OnEventScene>},
    {MSG_CS_VVIP_SCAN_REQ, Answer<&CPlayerObj::OnVvipScan>},
    {MSG_CS_VVIP_THERE_REQ, Answer<&CPlayerObj::OnVvipThere>},
    {MSG_CS_MOTION_CHANGE_NOTIFY, Answer<&CPlayerObj::OnMotionChangeNotify>,
     kReportAndCheck | kSkipBroken | kOfPlayers},
    {MSG_CS_NANO_TRANSFORM_VVIP_SKILL, Answer<&CPlayerObj::OnNanoTransformVvipSkill>, kReportBroken | kOfPlayers},
};
// A row in the wrong place stops the build here instead of going unnoticed until its message
// comes. New rows belong where the order puts them, not next to related ones.
static_assert(IsInOrder(kClientRequests));

}  // namespace

void CPlayerObj::OnMessage(HOBJECT /*sender*/, MessageReader message) {
    // Kept in the player, as LogUnhandled and several of the cheat checks read it from there. It
    // must be set before anything below runs. Reading it also moves the reader past the number, so
    // that what follows begins with the body.
    m_nMessage = static_cast<std::uint16_t>(message.ReadBits(16));
    // Stands before the lookup, so the hook also sees messages that have no row or are answered by
    // Ignore. No result of it is asked for, so it cannot keep a message from its handler that way.
    TechCardHook_OnClientMessage(m_nMessage, m_hObject, message);
    // A message that has been taken ends here; the two lines below are only for the rest.
    if (HandleRequest(kClientRequests, *this, m_nMessage, message)) return;
    // Left out, the server's count of this client's messages would fall behind the client's own
    // after each unhandled one.
    NoteMessage(*this);  // the rule may have read it, and his client has counted it
    LogUnhandled(*this);
}
