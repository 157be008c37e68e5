#include "script/script_host.h"
#include "shell/log.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "shell/server_shell.h"
#include "shell/utils.h"

// server_shell.h
[[gnu::weak]] std::uint32_t CLTServerShell::ServerAppMessageFn(MessageReader) { return 0; }
[[gnu::weak]] void CLTServerShell::SpectatingServerMessageFn(MessageReader) {}
[[gnu::weak]] void CLTServerShell::OnMsg_ServerApp_SetRoomInfo(MessageReader) {}
[[gnu::weak]] void CLTServerShell::OnMsg_ServerApp_InsertCharacter(MessageReader) {}
[[gnu::weak]] void CLTServerShell::SendToSSMInitData() {}
[[gnu::weak]] void FindAndSetAIControllerIndex() {}
[[gnu::weak]] void SendAllScoresToSpectatingServer() {}
[[gnu::weak]] void SendTeamScoresToSpectatingServer() {}
[[gnu::weak]] void SendSpectatorCountUpdate() {}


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

// senders.h
[[gnu::weak]] void SendMessage51(std::uint8_t, int, float, std::uint8_t) {}
[[gnu::weak]] void SendMessage51Simple(std::uint8_t, float, std::uint8_t) {}
[[gnu::weak]] void SendHPInfo(HOBJECT, int, std::uint8_t, bool, CCharacter*, const DamageStruct*) {}
[[gnu::weak]] void SendPlaySound(std::string_view, HOBJECT, std::uint8_t) {}
[[gnu::weak]] void SendPlaySoundAt(std::string_view, const LTVector&, std::uint8_t) {}
[[gnu::weak]] void SendJumaBackSound(std::string_view, HOBJECT, bool) {}
[[gnu::weak]] void SendJumaElectricAttackEffect(std::int8_t) {}
[[gnu::weak]] void PlayClientFX(std::string_view, HOBJECT, HOBJECT, const LTVector*, const LTRotation*, const LTVector*,
                                std::uint32_t) {}
[[gnu::weak]] void SendClientFXSimple(std::string_view, HOBJECT, const LTVector*, const LTRotation*, std::uint32_t) {}
[[gnu::weak]] void WriteGameEndToMessage(MessageWriter&, GAMEPROTO_SS_GAMEEND&) {}

// utils.h
[[gnu::weak]] void ScaleByRoundLimit(int&) {}
[[gnu::weak]] int GetReplicatedTeamIndex(HOBJECT) { return 0xFFFFFF; }
[[gnu::weak]] void ReportSubZonePosition(CPlayerObj*, const LTVector&) {}
[[gnu::weak]] bool IsSubZoneEntered(const CPlayerObj*) { return false; }
[[gnu::weak]] bool IsOutsideSubZoneProtection(const CPlayerObj*) { return true; }
[[gnu::weak]] bool IsStillInSubZone(CPlayerObj*) { return false; }
[[gnu::weak]] bool UpdatePlayerSubZoneState(CPlayerObj*) { return true; }
[[gnu::weak]] const std::int32_t* GetEPModeBlock() { return nullptr; }
