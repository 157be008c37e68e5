// The server application names a user who joins a running match. His client makes the character when it comes.

#include "character/character_mgr.h"
#include "data/weapon_bute.h"
#include "rules/resume.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "server/server_shell.h"
#include "server/user_block.h"
#include "server/user_look.h"
#include "server/user_report.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/room_info.h"

namespace {

/// The record of this slot is about to go. Who still plays under it, as his line isn't closed yet, is reported before.
void ReportFormerUser(int slot, int nextUser) {
    CCharacter* const character = g_pCharacterMgr->GetCharacter(slot);
    if (!character || character->IsComputerPlayer()) return;
    if (!g_pRoundMgr || !g_pRoundMgr->m_bGameEndAlreadySent) ReportLeavingUser(*character);
    if (character->m_nUsn == nextUser) character->m_nUsn = -1;  // he comes back: that was all of his first stay
}

bool HasOpponents() { return g_pRoundMgr && g_pRoundMgr->m_TeamTable.CountTeamsWithPlayers() > 1; }

/// The others haven't won because the next one there is still on his way.
void ReplaceComputerPlayer(CCharacter& computer) {
    const bool hadOpponents = HasOpponents();
    RemoveReplacedComputerPlayer(computer);
    if (!hadOpponents || HasOpponents() || g_pRoundMgr->m_bNoForceEnd) return;
    g_pRoundMgr->m_bNoForceEnd = true;
    GetServerShell().m_OpponentWait = {.bActive = true};
}

void Seat(UserInfo user, int slot) {
    if (CCharacter* const computer = g_pCharacterMgr->GetCharacter(slot);
        computer && computer->m_nCharacterKind == kCharacterComputer && !user.bComputer)
        ReplaceComputerPlayer(*computer);
    for (int other = 0; other < kMaxPlayers; ++other)
        if (other == slot || GetUserInfoSlot(other)->szUserID == user.szUserID)
            ReportFormerUser(other, user.nUserNumber);
    for (int other = 0; other < kMaxPlayers; ++other)
        if (other != slot && GetUserInfoSlot(other)->szUserID == user.szUserID) GetUserInfoSlot(other)->bInUse = false;

    const int gameType = GetGameType();
    if (IsSlotTeamGameType(gameType)) user.nTeam = static_cast<std::uint8_t>(slot);
    if (IsAIGameType(gameType)) user.nTeam = 1;
    user.bJoinedLate = true;
    user.bAIListSent = false;
    *GetUserInfoSlot(slot) = std::move(user);
}

}  // namespace

void CLTServerShell::OnMsg_ServerApp_InsertCharacter(MessageReader message) {
    const int slot = static_cast<int>(message.ReadBits(8));
    UserInfo user;
    ReadUserBlock(message, UserMessage::LateJoin, *GetRoomInfo(), user);
    if (IsCutOrder(message, "seat a late user")) return;
    PrintLog(PrintLevel::Information, "SERVERAPPMSG_INSERTCHARACTER : %s %s %d\r\n", user.szUserCharname, user.szText3,
             user.nValue7);
    const bool hasSlot = slot < kMaxPlayers;
    if (hasSlot && !user.bComputer && GetUserCount() == 0 && m_StartWait.bActive &&
        g_pRoundMgr) {  // the room was ordered for him
        SetUserCount(1);
        OpenMatch(*g_pRoundMgr);
        g_pRoundMgr->SetEverybodyReady(false);  // computer players alone were
        m_StartWait.fSeconds = 0;
    }
    if (hasSlot) {
        Seat(user, slot);
        SetSlotTeamIndex(slot, GetScoreBoardTeam(GetGameType(), slot));
    } else {
        PrintLog(PrintLevel::Error, "There is no slot %d for the late user %s", slot, user.szUserID);
    }
    ForgetResumedUser(user.nUserNumber);
    if (!hasSlot) return;
    *GetUserInfoSlotCopy(slot) = *GetUserInfoSlot(slot);
    ApplyModeCharacterToSlot(slot);
}
