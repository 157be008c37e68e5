// A client leaves the world: others learn what he has done and that he is gone, and nothing of him stays behind.

#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "character/ai_controller.h"
#include "character/character_mgr.h"
#include "character/death_steps.h"
#include "equipment/special_weapons.h"
#include "equipment/weapon.h"
#include "modes/wave/buffs/buff_manager.h"
#include "player/player_obj.h"
#include "player/replay_records.h"
#include "player/session.h"
#include "protocol/player.h"
#include "protocol/server_app.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "rules/rule_hooks.h"
#include "server/server_shell.h"
#include "server/user_report.h"
#include "shell/globals.h"
#include "shell/log_messages.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "world/start_point.h"

namespace {

constexpr float kBombTurn = 10;  // radians, so that it doesn't lie as its carrier stood

void DropBomb(CCharacter& character) {
    if (IsAIGameType(GetGameType()) || GetGameType() == kGameTypeLightTeamMatch) return;
    CWeapon* const bomb = GetWeapon(character.GetWeaponSlotItem(kTargetSlotBomb));
    if (!bomb) return;
    LTRotation rotation = character.m_rRotation;
    RotateAroundAxis(rotation, QuaternionUpVector(rotation), kBombTurn);
    bomb->m_nDropper = character.tCharacterIndex;
    bomb->Drop(FindPlaceForBomb(character, *bomb), rotation, true, false);
    character.SetWeaponSlotItem(kTargetSlotBomb, kNoWeapon);
}

void TellPlayerOut(CCharacter& character, std::uint8_t reason) {
    GAMEPROTO_SC_PLAYEROUT notice{.m_nPlayer = character.tCharacterIndex, .m_hObject = character.m_hObject};
    if (KickInfo kick; character.GetKickInfo(kick)) {
        notice.m_nReason = reason;
        notice.m_nKickCode = kick.m_nCode;
        notice.m_nKickSubCode = kick.m_nSubCode;
    }
    character.ClearItemEffectList();  // his items help nobody any more
    g_pCharacterMgr->ApplyItemBonusTotals(notice.m_nBonusTotals);
    SendToClient(Pack(MSG_SC_PLAYEROUT, notice), {});
}

void TellOthers(CCharacter& character, HCLIENT client, std::uint8_t reason) {
    ReportLeavingUser(character);
    TellServerApp(AppNotice::ClientLeft);
    DropBomb(character);
    g_pServer->DropClient(client);
    TellPlayerOut(character, reason);
    const std::uint8_t slot = character.tCharacterIndex;
    if (slot == g_pSShell->m_nAIController) FindAndSetAIControllerIndex(slot);
}

void LeaveRound(const CCharacter& character) {
    if (!g_pRoundMgr) return;
    g_pRoundMgr->RemovePlayer(character.tCharacterIndex);
    if (g_pRoundMgr->m_nAceUser == character.m_nUsn) g_pRoundMgr->SetSyncValue173(-1);
}

/// Its match is over already: CRoundMgr::RemovePlayer has seen to that. Computer players wait for the next order. What
/// the level's objects have entered stays, as the next player may come into the same world.
void ClearEmptyRoom() {
    if (g_pAIServerObjectManager) g_pAIServerObjectManager->Release();
    g_pServer->SetServerState(ServerState::StageLights, 0);
    CBuffManager::GetInstance().Clear();
}

void RemoveLeaver(CCharacter& character, HCLIENT client, std::uint8_t reason) {
    const std::uint8_t slot = character.tCharacterIndex;
    character.ReturnSpecialWeapon();
    if (g_pSpecialWeaponMgr) {
        g_pSpecialWeaponMgr->ReleaseOwnedBy(slot, &character);
        g_pSpecialWeaponMgr->Forget(slot);
    }

    const bool isReported = g_pRoundMgr && g_pRoundMgr->IsGameOver() && g_pRoundMgr->m_bGameEndAlreadySent;
    if (!isReported) TellOthers(character, client, reason);

    LetMonstersForget(character);
    LeaveRound(character);
    RemoveAttachFxRecord(slot);
    if (GameStartPoint* const startPoint = GetGameStartPoint()) startPoint->ReleaseSlot(slot);
    g_pCharacterMgr->DeleteCharacter(slot);
    // After the report nobody was chosen in his place: the next one who comes will be.
    if (g_pSShell->m_nAIController == slot) g_pSShell->m_nAIController = kNoPlayer;
}

}  // namespace

void LetMonstersForget(CCharacter& character) {
    if (!g_pAIServerObjectManager) return;
    for (const auto& [index, object] : g_pAIServerObjectManager->m_mapAIObjects)
        if (auto* const monster = AsMonster(object)) monster->RemovePlayerInfo(&character);
}

void RemoveReplacedComputerPlayer(CCharacter& former) {
    DropBomb(former);
    TellPlayerOut(former, 0);
    RemoveComputerPlayer(former);
}

void RemoveReplacedPlayer(CPlayerObj& former) {
    const HCLIENT client = former.m_hClient;
    if (RespawnInfo* const place = g_pRoundMgr ? g_pRoundMgr->GetRespawnInfo(former.tCharacterIndex) : nullptr) {
        if (!g_pRoundMgr->m_bGameEndAlreadySent) ReportLeavingUser(former);
        place->m_bInUse = false;  // the match goes on, even if he was the last one
    }
    RemoveLeaver(former, client, 0);
    g_pServer->DropClient(client);
}

void CLTServerShell::OnClientExitWorld(HCLIENT client, std::uint8_t reason) {
    PrintLogMsg(kLogClientExits, client, reason);
    if (!m_pManagers) return;  // the server hasn't started
    if (CCharacter* const character = g_pCharacterMgr->GetCharacterByClient(client))
        RemoveLeaver(*character, client, reason);
    else
        PrintLogMsg(kLogLeaverWithoutCharacter, client);

    if (!g_pCharacterMgr->GetFirstHumanCharacter()) {
        ClearEmptyRoom();
        m_bFirstClient = false;  // whoever comes next may start another match in the same world
    }
}
