// Jump stands in a Vazu6 match: their clients fly by themselves, and the others have to hear of it.

#include "character/character_mgr.h"
#include "modes/nano/vazu6/rule.h"
#include "player/player_obj.h"
#include "protocol/object_messages.h"
#include "protocol/read_request.h"
#include "protocol/world_machines.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "world/jump_stand.h"

#include <algorithm>

namespace {

// Writes nothing when no user is present under this index.
void LogRefusal(std::uint8_t player) {
    if (const UserInfo* const user = GetPresentUser(player))
        PrintLog(PrintLevel::Information, "[Vazu6] JumpStandTryUse Fail USN = %s, Name = %s", user->szUserID,
                 user->szUserCharname);
}

}  // namespace

void GameRule_Vazu6::OnRoundMgrMessage(HOBJECT sender, MessageReader message) {
    switch (message.ReadBits(32)) {
        case kObjectMessageScoreTable: {
            const auto* const player = dynamic_cast<const CPlayerObj*>(g_pCharacterMgr->GetCharacterByHandle(sender));
            SendScoreTable(player ? player->m_hClient : HCLIENT{});
            break;
        }
        // The list holds each handle once, and only handles that resolve to a jump stand when they
        // report. OnClientMessage measures every request against it, so a stand that never
        // reported here can't be used.
        case kObjectMessageJumpStandAdded:
            if (FindJumpStand(sender) && !IsJumpStand(sender)) m_JumpStands.push_back(sender);
            break;
        default: break;
    }
}

void GameRule_Vazu6::OnClientMessage(HCLIENT client, MessageReader message) {
    const std::uint32_t number = message.ReadBits(16);
    if (!IsOneOf(number, MSG_CS_JUMPSTAND_TRY_USE, MSG_CS_JUMPSTAND_END)) return;
    auto* const character = dynamic_cast<CPlayerObj*>(g_pCharacterMgr->GetCharacterByClient(client));
    // Both messages are read with the layout of TRY_USE, of which only the stand's handle is used.
    const auto request = ReadRequest<GAMEPROTO_CS_JUMPSTAND_TRY_USE>(message);
    // The handle comes from the client, so it has to be one of this match's stands before anything
    // acts on it.
    if (!character || !request || !IsJumpStand(request->m_hStand)) return;
    if (number == MSG_CS_JUMPSTAND_END) {
        // The end of a flight needs only the listed handle. It asks neither whether the stand
        // still exists nor whether it could throw him.
        EndCarry(*character);
        return SendToClient(Pack(MSG_SC_JUMPSTAND_END, GAMEPROTO_SC_JUMPSTAND_END{.m_hUser = character->m_hObject}),
                            {});
    }

    const JumpStand* const stand = FindJumpStand(request->m_hStand);
    // Handles aren't taken off the list in this method, so a listed one may no longer resolve to a
    // stand; the null check has to come before CanThrow.
    if (!stand || !stand->CanThrow(*character)) return LogRefusal(character->tCharacterIndex);
    stand->Throw(*character);
    SendToClient(Pack(MSG_SC_JUMPSTAND_USE, GAMEPROTO_SC_JUMPSTAND_USE{.m_hUser = character->m_hObject}), {});
}

bool GameRule_Vazu6::IsJumpStand(HOBJECT object) const {
    return std::ranges::find(m_JumpStands, object) != m_JumpStands.end();
}

void GameRule_Vazu6::LeaveJumpStands(std::uint8_t player) const {
    // Goes through every stand, as nothing here records which one he used; handles that no longer
    // resolve are passed over.
    for (const HOBJECT object : m_JumpStands)
        if (JumpStand* const stand = FindJumpStand(object)) stand->RemoveUser(player);
}
