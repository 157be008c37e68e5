// Requests about the connection, the votes and the other players.

#include "character/achievements.h"
#include "character/character_mgr.h"
#include "character/find_character.h"
#include "cheat/checks.h"
#include "modes/team/spy.h"
#include "player/player_obj.h"
#include "player/replay_records.h"
#include "protocol/cheat.h"
#include "protocol/items.h"
#include "protocol/match_course.h"
#include "protocol/notices.h"
#include "protocol/player_requests.h"
#include "protocol/presence.h"
#include "protocol/round.h"
#include "protocol/skills.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "rules/vote_kick.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/senders.h"

#include <algorithm>
#include <optional>

namespace {

// The empty handle addresses all clients; answers for one player pass m_hClient to SendToClient
// instead.
template <class Message>
void Broadcast(MessageNumber number, Message message) {
    SendToClient(Pack(number, message), {});
}

bool IsRoundPlayed() { return g_pRoundMgr && g_pRoundMgr->m_bRoundStarted && g_pRoundMgr->m_bCountedRound; }

/// In matches where the dead may only watch their own team.
bool WatchesEnemy(const CPlayerObj& player, int watched) {
    if (!IsOneOf(GetGameType(), kGameTypeTeamMatch, kGameTypeGhostMatch) || !player.IsPlayingPerson()) return false;
    const UserInfo* const user = GetPresentUser(player.tCharacterIndex);
    const UserInfo* const other = GetPresentUser(watched);
    return user && other && user->nTeam != other->nTeam;
}

bool HasRadioText(int type) { return HasTrait(type, kHasRadioTexts); }

/// Whether both are on the same side, as the game type has it.
bool SharesRadio(const CCharacter& caller, const CCharacter& listener) {
    const int type = GetGameType();
    if (HasMutants(type)) return caller.m_bNano == listener.m_bNano;
    if (IsGhostGameType(type)) return caller.m_bFuryGhost == listener.m_bFuryGhost;
    // The table of teams belongs to the round manager. Without it no two players count as being on
    // one side, and only calls to all are heard.
    if (!g_pRoundMgr) return false;
    const CRoundTeamTable& teams = g_pRoundMgr->m_TeamTable;
    return teams.GetTeamOfPlayer(caller.tCharacterIndex) == teams.GetTeamOfPlayer(listener.tCharacterIndex);
}

}  // namespace

// ---- Connection

void CPlayerObj::OnChat(const GAMEPROTO_CS_CHAT& request) {
    std::string text(request.m_Text);
    // Only lines that begin with this prefix are handled here; other text is dropped without an
    // answer.
    if (!text.starts_with("/log ")) return;
    // It stays in its line, and says nothing to a terminal.
    std::ranges::replace_if(
        text, [](unsigned char letter) { return letter < ' ' || letter == 0x7F; }, '?');
    PrintLog(PrintLevel::Information, "%s\n", text);
}

bool CPlayerObj::OnRadioMsg(MessageReader message) {
    GAMEPROTO_CS_RADIO_MSG request;
    const bool isRead = request.Read(message);
    // The sequence is checked before the first return after reading, so calls that are not passed
    // on are checked as well.
    CheckMessageSequence(request.m_nSequence);
    if (!request.m_bToAll && !PlaysInMatch(*this)) return isRead;  // who only watches sees both sides

    GAMEPROTO_SC_RADIO_MSG notice{.m_nRadio = request.m_nRadio, .m_nPlayer = tCharacterIndex};
    // In a spy match these values stay at their defaults, so listeners do not get them.
    if (!IsSpyMatch()) notice.m_nValues = request.m_nValues;
    if (HasRadioText(GetGameType())) notice.m_Text = request.m_Text;
    const MessageWriter call = Pack(MSG_SC_RADIO_MSG, notice);
    for (const CCharacter* const listener : g_pCharacterMgr->GetSlots()) {
        // Computer players have no client that could be told.
        if (!listener || listener->IsComputerPlayer()) continue;
        if (request.m_bToAll || SharesRadio(*this, *listener))
            g_pServer->SendToClient(call, GetClientOf(listener), Delivery::Guaranteed);
    }
    // Calls that were turned away above are not counted; a call that found no listener is.
    ++m_tMatchRecord.m_nRadioUses;
    if (g_pServer->IsConnectedSpectatingServer()) g_pServer->SendToSpectatingServer(call);
    return isRead;
}

// A request for one showing also ends a lasting one, since m_bScoreBoard becomes true only for
// "on" without "once". It returns before the wait is reset.
void CPlayerObj::OnScoreInfoSwitch(const GAMEPROTO_CS_SCOREINFO_ONOFF& request) {
    m_bScoreBoard = request.m_bOn && !request.m_bOnce;
    if (request.m_bOnce) return SendScoreBoardOnce();
    m_nScoreBoardWait = 0;
    OnScoreInfoOnOff();
}

void CPlayerObj::OnHeartBeatAck(const GAMEPROTO_CS_HEARTBEAT_ACK& answer) {
    HackHidden::OnHeartBeatAck(this, answer.m_nGameType);
    HackAutoAim::AddBase(this, answer.m_fPitchChange, answer.m_fYawChange);
    HackHidden::CheckBute(this, answer);
}

void CPlayerObj::OnPing(const GAMEPROTO_CS_PING& report) {
    // The server's own measurement comes first, with its fraction cut off: 37.8 is stored as 37.
    // What the client reports counts only when the server has no value. A negative report is
    // ignored and the old ping stays, because -1 would become 4294967295 in the unsigned field.
    if (!m_bPingEnabled) return;
    if (const std::optional<float> ping = g_pServer->ClientPing(m_hClient))
        m_nPing = static_cast<std::uint32_t>(TruncateToInt32(*ping));
    else if (report.m_nPing >= 0)
        m_nPing = static_cast<std::uint32_t>(report.m_nPing);
}

// The type picks the check. Reports about items go through two checks, functional items first and
// then dress items, and any type not named here is treated as a report of checksums.
void CPlayerObj::OnEditHackCheck(const GAMEPROTO_CS_CHECK_TEX& report) {
    enum Kind { kDuplicates = 2, kItems = 3, kResources = 9 };
    switch (report.m_nType) {
        case kDuplicates: return HackEdit::OnResourceDuplicate(this, report);
        case kItems: HackEdit::CheckFuncItems(this, report); return HackEdit::CheckDressItems(this, report);
        case kResources: return HackEdit::CheckRezList(this, report);
        default: return HackEdit::CheckTargetChecksums(this, report);
    }
}

// ---- Votes

void CPlayerObj::OnGoDecision(const GAMEPROTO_CS_GO_DECISION&) {
    // Set before the state is gathered, so that the broadcast already includes this player's own
    // decision.
    m_bDecision = true;
    GAMEPROTO_SC_GO_DECISION_STATE state;
    // Fills one entry per slot in slot order, so the position in the list is what tells clients
    // whose decision it is. An empty slot gives false, since a dynamic_cast of null is null, and
    // so does a computer player. The list must have room for as many entries as there are slots.
    std::ranges::transform(g_pCharacterMgr->GetSlots(), state.m_bPlayers.begin(), [](const CCharacter* character) {
        const auto* const player = dynamic_cast<const CPlayerObj*>(character);
        return player && !player->IsComputerPlayer() && player->m_bDecision;
    });
    Broadcast(MSG_SC_GO_DECISION_STATE, state);
    if (g_pRoundMgr) g_pRoundMgr->AddDecisionVote(tCharacterIndex);
}

bool CPlayerObj::OnForceLeaveRequest(MessageReader message) {
    // Such rooms take no requests for a vote: the message is left unread, yet reported as handled.
    if (GetRoomInfo()->bOnlyReportsLatecomers) return true;
    GAMEPROTO_CS_FORCELEAVE_REQUEST request;
    const bool isRead = request.Read(message);
    CheckMessageSequence(request.m_nSequence);
    const VoteKickStart result = g_pVoteKickPoll->Start(this, request);
    // Naming a player of the other team counts as breaking the rules and gets no result message.
    // The other results, refusals included, go back to the asking client only.
    if (result == VoteKickStart::OtherTeam)
        OnHackDetected(kBreaksRule, 5, m_nMessage);
    else
        SendToClient(Pack(MSG_SC_FORCELEAVE_REQUEST_RESULT,
                          GAMEPROTO_SC_FORCELEAVE_REQUEST_RESULT{.m_nResult = static_cast<std::uint8_t>(result)}),
                     m_hClient);
    return isRead;
}

void CPlayerObj::OnForceLeavePollSelect(const GAMEPROTO_CS_FORCELEAVE_POLLSELECT& request) {
    // The poll knows the voter by his name, not by his slot.
    g_pVoteKickPoll->Cast(m_szName, request.m_bAgrees);
}

// ---- The other players

void CPlayerObj::On3rdPlayerIndex(const GAMEPROTO_CS_3RDPLAYER_INDEX& request) {
    // Watching an enemy is reported, but the choice is still stored and answered below.
    if (WatchesEnemy(*this, request.m_nPlayer)) OnHackDetected(kBreaksRule, 11, m_nMessage);
    // Limited before it is narrowed: cut to eight bits, an index of 300 would name player 44,
    // while here it becomes kNoPlayer.
    Set3rdPlayerIndex(static_cast<std::uint8_t>(std::min<int>(request.m_nPlayer, kNoPlayer)));
    Send3rdPlayerHpTo(m_hClient);
}

void CPlayerObj::OnStunPlayer(const GAMEPROTO_CS_STUN_PLAYER& request) {
    // A client may stun its own player or a character that FindDriven returns for the index. For
    // others nothing happens and nobody is told.
    CCharacter* const stunned = request.m_nPlayer == tCharacterIndex ? this : FindDriven(request.m_nPlayer);
    if (!stunned) return;
    stunned->RestoreSlotWeapon();
    Broadcast(MSG_SC_STUN_PLAYER, GAMEPROTO_SC_STUN_PLAYER{.m_nPlayer = request.m_nPlayer});
}

// ---- Sprays and effects

void CPlayerObj::OnSpray(const GAMEPROTO_CS_SPRAY& request) {
    // When the check objects, the spray is dropped before anybody hears of it.
    if (HackItemAbuse::CheckSpray(this, 0, request.m_Spray.m_nItemId)) return;
    const UserInfo* const user = GetUserInfoSlot(tCharacterIndex);
    GAMEPROTO_SC_SPRAY notice{.m_Spray = request.m_Spray, .m_bHasAchievement = m_pAchieve->GetFlag(kAchieveSpray)};
    // The value is filled in only together with its flag, so without the achievement it stays at
    // its default.
    if (notice.m_bHasAchievement) notice.m_nAchievement = TruncateToUInt16(m_pAchieve->GetValue(kAchieveSpray));
    // Without user data the spray is still shown, only with the default flag and value.
    if (user) {
        notice.m_bUserFlag = user->bPrivilege;
        notice.m_nUserValue = user->nRank;
    }
    Broadcast(MSG_SC_SPRAY, notice);
}

void CPlayerObj::OnUccSpray(const GAMEPROTO_CS_UCCSPRAY& request) {
    if (HackItemAbuse::CheckSpray(this, 1, 0)) return;
    Broadcast(MSG_SC_UCC_SPRAY, GAMEPROTO_SC_UCCSPRAY{.m_Spray = request.m_Spray,
                                                      .m_nValue = request.m_nValue,
                                                      .m_Text1 = std::string_view(request.m_Text1),
                                                      .m_Text2 = std::string_view(request.m_Text2)});
}

void CPlayerObj::OnAttachFx(const GAMEPROTO_CS_ATTACH_FX_REQ& request) {
    enum Kind { kOfBombTeam = 1, kOfEverybody = 2 };
    const UserInfo* const user = GetPresentUser(request.m_nPlayer);
    if (!IsRoundPlayed() || !user) return;
    // Effects of the first kind are allowed only for a player of the bomb team, those of the
    // second for any present player. Other kinds are dropped without an answer.
    const bool isOfTeam = request.m_nKind == kOfBombTeam && user->nTeam == GetRoomInfo()->nBombTeam;
    if (!isOfTeam && request.m_nKind != kOfEverybody) return;
    Broadcast(MSG_SC_ATTACH_FX_ACK, GAMEPROTO_SC_ATTACH_FX_ACK{.m_nKind = request.m_nKind,
                                                               .m_nValue = request.m_nValue,
                                                               .m_nPlayer = request.m_nPlayer,
                                                               .m_nEffect = request.m_nEffect,
                                                               .m_Name = request.m_Name});
    // Recorded under the player who wears the effect, who may be another than the sender.
    // OnDetachFx removes the record by the same index.
    StoreAttachFxRecord(request.m_nPlayer, request);
}

void CPlayerObj::OnDetachFx(const GAMEPROTO_CS_DETACH_FX_REQ& request) {
    // Unlike attaching, this asks neither for a present user nor for a certain kind, so the effect
    // of a player who has left can still be taken off.
    if (!IsRoundPlayed()) return;
    Broadcast(
        MSG_SC_DETACH_FX_ACK,
        GAMEPROTO_SC_DETACH_FX_ACK{.m_nKind = request.m_nKind, .m_nValue = request.m_nValue, .m_Name = request.m_Name});
    RemoveAttachFxRecord(request.m_nPlayer);
}
