// Requests that others get to hear as a short notice: tackles, sprints, radio calls, where the mouse looks.

#include "ai/level/event_objects.h"
#include "ai/server_object.h"
#include "character/character_mgr.h"
#include "equipment/explosive.h"
#include "equipment/weapon.h"
#include "player/attack.h"
#include "player/player_obj.h"
#include "protocol/ai.h"
#include "protocol/combat.h"
#include "protocol/notices.h"
#include "protocol/player_motion.h"
#include "protocol/presence.h"
#include "protocol/weapon.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr float kSprintTime = 2;  // seconds
constexpr float kFullGauge = 100;
constexpr int kDamageSlow = 26;

bool HasRadioText(int type) {
    return IsGhostGameType(type) || IsOneOf(type, kGameTypeTeamMatch, kGameTypeBotTeamMatch, kGameTypeLightTeamMatch,
                                            kGameTypeSpy, kGameTypeEscapeTeamMatch);
}

/// Whether both are on the same side, as the game type has it.
bool SharesRadio(const CCharacter& caller, const CCharacter& listener) {
    const int type = GetGameType();
    if (IsTransformationGameType(type) || type == kGameTypeVazu6) return caller.m_bNano == listener.m_bNano;
    if (IsGhostGameType(type)) return caller.m_bFuryGhost == listener.m_bFuryGhost;
    // Without a round manager there is no team table, so a call for one side reaches nobody, not
    // even the caller.
    if (!g_pRoundMgr) return false;
    const CRoundTeamTable& teams = g_pRoundMgr->m_TeamTable;
    return teams.GetTeamOfPlayer(caller.tCharacterIndex) == teams.GetTeamOfPlayer(listener.tCharacterIndex);
}

void RegainTackle(TackleState& tackle, float seconds) {
    if (!tackle.m_bRegaining || tackle.m_nGauge >= kFullGauge) return;
    tackle.m_fRegainTime += seconds;
    if (tackle.m_fRegainTime < tackle.m_fRegainInterval) return;
    const float steps = tackle.m_fRegainInterval > 0 ? tackle.m_fRegainTime / tackle.m_fRegainInterval : 1;
    tackle.m_fRegainTime = 0;
    tackle.m_fGauge = std::min(tackle.m_fGauge + static_cast<float>(tackle.m_nRegainRate) * steps, kFullGauge);
    // Written as a negation so that a NaN, which fails this comparison, also ends as 0 before it
    // is turned into an integer.
    if (!(tackle.m_fGauge >= 1)) tackle.m_fGauge = 0;
    tackle.m_nGauge = TruncateToUInt8(tackle.m_fGauge);
    // A full gauge switches the regaining off; the next granted tackle switches it on again.
    tackle.m_bRegaining = tackle.m_fGauge < kFullGauge;
}

}  // namespace

// ---- Tackle

void CPlayerObj::OnReqTackle(const GAMEPROTO_CS_REQ_TACKLE& request) {
    if (request.m_nPlayer != tCharacterIndex) return;
    if (!request.m_bStart) {
        m_Tackle.m_fTime = 0;
        m_Tackle.m_bTackling = false;
        // The flag tells the ends apart: true where the client itself asked for the end, false
        // where a dead player wanted to start or where UpdateTackleGauge saw the time run out.
        EndTackle(true);
    } else if (m_bAlive) {
        StartTackle();
    } else {
        EndTackle(false);
    }
}

// The answer goes out whether the tackle is granted or not. A refused one changes neither gauge,
// and its cost and gauge fields keep their defaults.
void CPlayerObj::StartTackle() {
    GAMEPROTO_SC_RES_TACKLE answer{.m_nPlayer = tCharacterIndex, .m_fShownValue = m_Tackle.m_fShownValue};
    // The gauge must cover the cost even with g_bUnlimitedTackle, which only makes the deduction
    // zero. This check also keeps the subtraction below from going under zero: a cost of 30 takes
    // a gauge of 50 to 20, while a gauge of 29 is refused.
    m_Tackle.m_bTackling = m_Tackle.m_nCost <= m_Tackle.m_nGauge;
    if (m_Tackle.m_bTackling) {
        answer.m_nCost = g_bUnlimitedTackle ? 0 : m_Tackle.m_nCost;
        m_Tackle.m_nGauge -= answer.m_nCost;
        // Drops the fraction that was gathered so far, so that both gauges start from the same
        // value.
        m_Tackle.m_fGauge = m_Tackle.m_nGauge;
        m_Tackle.m_bRegaining = m_Tackle.m_bStarted = true;
        answer.m_nGauge = m_Tackle.m_nGauge;
    }
    SendToClient(Pack(MSG_SC_RES_TACKLE, answer), {});
}

void CPlayerObj::EndTackle(bool flag) {
    SendToClient(Pack(MSG_SC_RES_TACKLE_END, GAMEPROTO_SC_RES_TACKLE_END{.m_nPlayer = tCharacterIndex, .m_bOn = flag}),
                 {});
}

void CPlayerObj::UpdateTackleGauge(float seconds) {
    RegainTackle(m_Tackle, seconds);
    // The gauge has been regained by now, also during a tackle. Only the tackle's own time stands
    // still while he slides down a rope.
    if (!m_Tackle.m_bTackling || m_bRappelSlide) return;
    m_Tackle.m_fTime += seconds;
    if (m_Tackle.m_fTime < m_Tackle.m_fDuration) return;
    m_Tackle.m_bTackling = false;
    m_Tackle.m_fTime = 0;
    EndTackle(false);
}

// ---- Notices that pass a request on

void CPlayerObj::OnReqSprint(const GAMEPROTO_CS_REQ_SPRINT& request) {
    m_bSprint = request.m_bStart;
    // Each new start sets the full time again; a stop leaves the remaining time as it is.
    if (m_bSprint) m_fSprintTime = kSprintTime;
    SendSprintState();
}

void CPlayerObj::SendSprintState() {
    SendToClient(Pack(MSG_SC_RES_SPRINT, GAMEPROTO_SC_RES_SPRINT{.m_nPlayer = tCharacterIndex, .m_bOn = m_bSprint}),
                 {});
}

void CPlayerObj::OnYawPitch(const GAMEPROTO_CS_YAWPITCH& request) {
    // An infinite or NaN angle would otherwise be handed on to every client. An index that is not
    // his own is dropped as well.
    if (request.m_nPlayer == tCharacterIndex && std::isfinite(request.m_fYaw) && std::isfinite(request.m_fPitch))
        SendYawPitch(request.m_fYaw, request.m_fPitch);
}

void CPlayerObj::SendYawPitch(float yaw, float pitch) {
    SendToClient(Pack(MSG_SC_MOUSE_YAWPITCH,
                      GAMEPROTO_SC_YAWPITCH{.m_nPlayer = tCharacterIndex, .m_fYaw = yaw, .m_fPitch = pitch}),
                 {});
}

void CPlayerObj::OnChangeSlidingEffect(const GAMEPROTO_CS_CHANGE_SLIDINGEFFECT& request) {
    SendSlidingEffect(request.m_nFirst, request.m_nSecond);
}

void CPlayerObj::SendSlidingEffect(std::uint8_t first, std::uint8_t second) {
    SendToClient(Pack(MSG_SC_CHANGE_SLIDINGEFFECT, GAMEPROTO_SC_CHANGE_SLIDINGEFFECT{.m_nValues = {first, second}}),
                 {});
}

void CPlayerObj::SendLaserSight(const GAMEPROTO_CS_SPECIALWEAPON_LASERSIGHT& request) {
    SendToClient(Pack(MSG_SC_SPECIALWEAPON_LASERSIGHT,
                      GAMEPROTO_SC_SPECIALWEAPON_LASERSIGHT{.m_nValues = {request.m_nFirst, request.m_nSecond}}),
                 {});
}

bool CPlayerObj::OnRadioMsg(MessageReader message) {
    GAMEPROTO_CS_RADIO_MSG request;
    const bool isRead = request.Read(message);
    CheckMessageSequence(request.m_nSequence);

    GAMEPROTO_SC_RADIO_MSG notice{
        .m_nRadio = request.m_nRadio, .m_nPlayer = tCharacterIndex, .m_nValues = request.m_nValues};
    if (HasRadioText(GetGameType())) notice.m_Text = request.m_Text;
    // Packed once before the loop, since each listener and the spectating server get the same
    // message.
    const MessageWriter call = Pack(MSG_SC_RADIO_MSG, notice);
    for (const CCharacter* const listener : g_pCharacterMgr->GetSlots()) {
        if (!listener || listener->m_nCharacterKind == kCharacterComputer) continue;
        if (request.m_bToAll || SharesRadio(*this, *listener))
            g_pServer->SendToClient(call, GetClientOf(listener), Delivery::Guaranteed);
    }
    // Counted once per call, however many listeners there were.
    ++m_tMatchRecord.m_nRadioUses;
    if (g_pServer->IsConnectedSpectatingServer()) g_pServer->SendToSpectatingServer(call);
    return isRead;
}

// ---- Others

void CPlayerObj::ApplySlowToAI(const GAMEPROTO_CS_SET_SLOW_AI& request) {
    if (request.m_nPlayer != tCharacterIndex || !g_pRoundMgr) return;
    // Monsters are slowed only while a counted round is running; at other times the request has no
    // effect.
    if (!g_pRoundMgr->m_bRoundStarted || !g_pRoundMgr->m_bCountedRound) return;
    for (const HOBJECT object : request.m_Objects) {
        AIServerObjectBase* const monster = FindMonster(object);
        if (!monster) continue;
        // Built anew for each monster, so nothing that is changed in one hit can carry over to the
        // next. The hit names the kind of damage and the weapon but sets no amount.
        DamageStruct hit{.m_tWeaponType = request.m_nWeaponId, .m_eDamageType = kDamageSlow, .m_bNoDamageNotice = true};
        monster->ApplyDamage(m_hObject, hit);
    }
}

// Besides the player's own state this releases the explosive: -1 as its defuser means nobody, and
// without that it would go on naming him.
void CPlayerObj::CancelDefuse() {
    OnCancelDefuseC4();
    SendToClient(Pack(MSG_SC_CANCEL_DEFUSE_C4, GAMEPROTO_SC_CANCEL_DEFUSE_C4{.m_nPlayer = tCharacterIndex}), {});
    // Somebody else may be defusing.
    if (g_pExplosive && g_pExplosive->m_nDefuserUserNumber == m_nUsn) g_pExplosive->m_nDefuserUserNumber = -1;
}

// Goes to the player's own client alone, and names the weapon by its object in the world. With
// empty hands nothing is sent.
void CPlayerObj::SendGetMyWeapon() {
    if (m_pWeapon)
        SendToClient(Pack(MSG_SC_GET_MYWEAPON, GAMEPROTO_SC_GET_MYWEAPON{.m_hObject = m_pWeapon->m_hWorldObject}),
                     m_hClient);
}
