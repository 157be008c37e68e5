// What a client is told that enters a spy match, as far as it differs from others.

#include "bots/score_table.h"
#include "character/character_mgr.h"
#include "cheat/checks.h"
#include "modes/team/spy/player.h"
#include "player/join_round.h"
#include "player/life_notices.h"
#include "protocol/player.h"
#include "protocol/presence.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/log_messages.h"

/// Nothing that belongs to other modes, and no supply boxes: those that stand there are for the spies who saw them
/// fall.
bool SpyPlayerCtrlr::OnMsgFirstUpdate(HOBJECT, MessageReader message) {
    GAMEPROTO_CS_FIRSTUPDATE request;
    if (!request.Read(message)) return false;
    CheckMessageSequence(request.m_nSequence);
    PrintLogMsg(kLogFirstUpdate, tCharacterIndex);
    const bool isFirst = !m_bJoined;
    OnMsgFirstUpdate();
    StartConnection(*this);
    SendCheckParameters(this);
    for (CCharacter* const other : g_pCharacterMgr->GetSlots()) {
        if (!other || other == this || !other->m_hObject) continue;
        SendDescription(*this, DescribeForNewcomer(*other));
        SendAnimations(*this, *other);
        if (other->GetWeaponSlotItem(kTargetSlotBomb) != kNoWeapon)
            TellOfBombCarrier(m_hClient, other->tCharacterIndex);
    }
    if (g_pRoundMgr) DescribeRound(*this);
    m_Boost = {};
    DescribeLevel(*this, isFirst);
    m_tTimedModifier = {};
    m_nCompensationReloads = 0;
    PrintLog(PrintLevel::Information, "PlayerObj::OnMessage() MSG_CS_FIRSTUPDATE END, from Character %d",
             tCharacterIndex);
    return true;
}

void SpyPlayerCtrlr::OnScoreInfoOnOff() { RequestScoreTable(this); }
