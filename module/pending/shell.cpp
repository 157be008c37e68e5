#include "shell/room_info.h"
#include "shell/server_shell.h"

// server_shell.h
[[gnu::weak]] std::uint32_t CLTServerShell::ServerAppMessageFn(MessageReader) { return 0; }
[[gnu::weak]] void CLTServerShell::OnMsg_ServerApp_SetRoomInfo(MessageReader) {}
[[gnu::weak]] void CLTServerShell::OnMsg_ServerApp_InsertCharacter(MessageReader) {}

// room_info.h
[[gnu::weak]] void ApplyModeCharacterToSlot(int) {}
[[gnu::weak]] void LoadDefaultRoom() {
    SetRoomInfo({});
    SetRoomExtInfo({});
    SetUserInfos({});
}
[[gnu::weak]] void StoreAttachFxRecord(int, const GAMEPROTO_CS_ATTACH_FX_REQ&) {}
[[gnu::weak]] void RemoveAttachFxRecord(int) {}
[[gnu::weak]] void ClearAttachFxRecords() {}
[[gnu::weak]] void SendAttachFxListToPlayer(int) {}
[[gnu::weak]] void StoreThrowGrenadeRecord(int, const GAMEPROTO_SC_THROWGRENADE&) {}
[[gnu::weak]] void MarkThrowGrenadeExploded(int, const LTVector&) {}
[[gnu::weak]] void RemoveThrowGrenadeRecord(int) {}
[[gnu::weak]] void ClearThrownGrenadeRecords() {}
[[gnu::weak]] void ExpireThrowGrenadeRecords() {}
