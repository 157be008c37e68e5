#include "shell/log.h"

#include <iterator>

namespace {

struct LogMessage {
    PrintLevel level;
    const char* format;
};

constexpr int kFirstLogMessage = 100;
constexpr LogMessage kMessages[] = {
    {PrintLevel::Information, "ackDamageHack::OnReceiveShotPacket [ Index : %d Weapon : %d fMaxDamage : %f damage : %d Boosting : %d ]"},
    {PrintLevel::Information, "HackDamageHack::CheckDamagePacket [ Index : %d Weapon : %d fMaxDamage : %d damage : %d Boosting : %d ]"},
    {PrintLevel::Information, "HackItemAbuse::DetectHeroWeapon [ Index : %d Weapon : %d ]"},
    {PrintLevel::Information, "HackMoveSpeed::Detect [ Index : %d compensatedDist : %f positiveNum : %d Boosting : %d ]"},
    {PrintLevel::Information, "HackWallHack::OnReceiveShotPacket [ Index : %d ]"},
    {PrintLevel::Information, "--------------SuperMode Ended!!!"},
    {PrintLevel::Information, "CAiObj::Respawn:%f %f %f"},
    {PrintLevel::Information, "--RELOADING ENDED--"},
    {PrintLevel::Information, "Calling OnMsgFirstUpdate() in InitialUpdate()"},
    {PrintLevel::Information, "[AI Mission] %s StartRound:%d"},
    {PrintLevel::Information, "CCharacter::Respawn:%f %f %f"},
    {PrintLevel::Information, "--------------SuperMode Started!!!"},
    {PrintLevel::Information, "CCharacter::SendNanoAbilityAndSkill skill was -1 type:%d index:%d"},
    {PrintLevel::Information, "[Set AI_MaxBaseLife] UserID : %s, BaseLife : %d"},
    {PrintLevel::Information, "KICKING CLIENT : %d"},
    {PrintLevel::Information, "Recved MSG_CS_FIRSTUPDATE from Character %d"},
    {PrintLevel::Information, "PLAYERINREQ : %d %d %d"},
    {PrintLevel::Information, "CancelDefuseC4"},
    {PrintLevel::Information, "PICKUPWEAPON : CharID:%d WeaponType:%d"},
    {PrintLevel::Information, "  UNACCEPTABLE ATTACKEE DATA"},
    {PrintLevel::Information, "MSG_CS_CLIENT_RESUME_INFO : %d %d"},
    {PrintLevel::Information, "OnHackDetected(Reason:%d) : USN : %s ; NAME : %s : CODE : %d MESSAGEID : %d"},
    {PrintLevel::Information, "IsNano:%d - NanoType:%d"},
    {PrintLevel::Information, "!hack: Jump Hack"},
    {PrintLevel::Information, "!hack: %d:%d:%d: USN:%s NAME:%s CharIndex:%d"},
    {PrintLevel::Information, "!hack: FlyCount : %d ; P1 : %f P2 : %f"},
    {PrintLevel::Information, "!hack: JumpY : %f "},
    {PrintLevel::Information, "CPlayerObj::OnNanoReportEndSkill [ Name : %s skillID %d ]"},
    {PrintLevel::Information, "CPlayerObj::SetBoostingDamageAI Not match [ Name : %s BoostingDamageAI : %d ]"},
    {PrintLevel::Information, "CPlayerObj::AddBoostingDamageAI IsEndTime true [ Name : %s ]"},
    {PrintLevel::Information, "Giving Explosive to Terrorist %d, %s"},
    {PrintLevel::Information, "Giving Explosive to Terrorist %d, NULL"},
    {PrintLevel::Information, "CHARACTERINDEX : %d"},
    {PrintLevel::Information, "TEAMINDEX : %d"},
    {PrintLevel::Information, "CharacterOwner: %d"},
    {PrintLevel::Information, "iNumPlayers: %d"},
    {PrintLevel::Information, "Trying to respawn player %d - %d"},
    {PrintLevel::Information, "ROUNDEND :::: ACTIVE TEAM NUM <= 1"},
    {PrintLevel::Information, "--------------------------\nGAMEENDTYPE : %d\n------------------------\n"},
    {PrintLevel::Information, "Round Starting!!!!!"},
    {PrintLevel::Information, "Respawning : %s"},
    {PrintLevel::Information, "[Check Over AI_MaxBaseLife] UserID : %s, BaseLife : %d"},
    {PrintLevel::Information, "[Change AI_MaxBaseLife] UserID : %s, BaseLife : %d"},
    {PrintLevel::Information, "GameEnd_RoundMgr_Update : %d"},
    {PrintLevel::Information, "LEVEL END!!!!!!!!!!!!!!!!!!!!!!!"},
    {PrintLevel::Information, "SetEverybodyReady() Called"},
    {PrintLevel::Information, "[AI Mission][GameEnd] %s StartRound:%d, EndRound:%d, PlayRound:%d"},
    {PrintLevel::Information, "!hack: USN: %s, NAME: %s, CODE: %d_%d"},
    {PrintLevel::Information, "CLTServerShell::OnServerInitialized()"},
    {PrintLevel::Information, "CLTServerShell::OnServerTerm()"},
    {PrintLevel::Information, "CLTServerShell::OnClientEnterWorld(HCLIENT: %p)"},
    {PrintLevel::Information, "WARNING: Invalid WorldProps object, can't send world props"},
    {PrintLevel::Information, "CLTServerShell::OnClientExitWorld(HCLIENT: %p, EDisconnectReason : %d)"},
    {PrintLevel::Information, "[AI CalcEP] OnClientExitWorld User : %s / KillScore : %d / Total : %d / Final : %d"},
    {PrintLevel::Information, "[AI Mission][SERVERAPPMSG_CHARACTERSTAT] %s StartRound:%d, EndRound:%d, PlayRound:%d"},
    {PrintLevel::Information, "OnAddClient(%p)"},
    {PrintLevel::Information, "OnRemoveClient(%p)"},
    {PrintLevel::Information, "Object Type %d : %d"},
    {PrintLevel::Information, "ServerAppMessageFn - SETROOMINFO, %d"},
    {PrintLevel::Information, "SetRoomInfo - MaxUserNum : %d"},
    {PrintLevel::Information, "SetRoomInfo : %s %d"},
    {PrintLevel::Information, "ServerAppMessageFn - KickClients, %d"},
    {PrintLevel::Information, "FindAndSetAIControllerIndex() Started"},
    {PrintLevel::Information, "FindAndSetAIControllerIndex() End : %d %s %s"},
    {PrintLevel::Information, "FindAndSetAIControllerIndex() End : %d"},
    {PrintLevel::Information, "FindAndSetAIControllerIndex() End : NONE - %d players"},
    {PrintLevel::Information, "FindAndSetAIControllerIndex() End : NONE - 0 players"},
    {PrintLevel::Information, "TurnON!!!"},
    {PrintLevel::Information, "TurnOFF!!!"},
    {PrintLevel::Information, "CTrigger::IsObjectInSite [ Sender's Distance is over. ]"},
    {PrintLevel::Error, "Error creating attachment!!"},
    {PrintLevel::Error, "ERROR!!! hClient is NULL when trying to respawn player %d"},
    {PrintLevel::Error, "CCharacter::ResumedRespawn() Failed"},
    {PrintLevel::Information, "Fail Result - CheckHashValue(type:%d) : Index : %d\n"},
    {PrintLevel::Error, "CPlayerObj::SendRechargeAllWeapon [ Name : %s IsObjectInAmmoSupplySite false ]"},
    {PrintLevel::Error, "CPlayerObj::OnFireSubWeapon [ Name : %s bAckFireSubWeapon false ]"},
    {PrintLevel::Information, "CPlayerObj::OnFireSubWeapon [ Name : %s dwElapsedTime : %d ]"},
    {PrintLevel::Error, "CPlayerObj::CheckUseNanoSkill Not match [ Name : %s ROUNDTYPE_NANO-%d-%d ]"},
    {PrintLevel::Error, "CPlayerObj::CheckUseNanoSkill Not match [ Name : %s ROUNDTYPE_NANO3-%d-%d ]"},
    {PrintLevel::Error, "CPlayerObj::CheckUseNanoSkill [ Name : %s IsEndTime-%d-%d ]"},
    {PrintLevel::Error, "Failed to respawn player %d - %d %d"},
    {PrintLevel::Error, "Could not find pCharacter of hClient %d!!!\n"},
    {PrintLevel::Error, "ERROR in PlayClientFX()!  Invalid position specified for FX: %s!"},
    {PrintLevel::Error, "Could not find Startpoint %d"},
    {PrintLevel::Information, "!hack %d_%d Checksum Diff. WID: %d WS: %d CS: %s FN: %s"},
    {PrintLevel::Information, "!hack %d_%d NumofChecksums error : %d"},
    {PrintLevel::Information, "!hack Not held Item IINDEX: %d ICODE: %s IID: %s"},
    {PrintLevel::Information, "<SharedMemory>Load Start"},
    {PrintLevel::Information, "<SharedMemory><Load Success>"},
    {PrintLevel::Information, "<SharedMemory><Load Fail>"},
    {PrintLevel::Information, "<SharedMemory>Load End"},
    {PrintLevel::Error, "Game Ended :: MAX_TIME_PASSED_SINCE_SET_ROOM_INFO is passed"},
};

const LogMessage& FindMessage(int number) {
    static constexpr LogMessage kNone{PrintLevel::Information, ""};
    const int index = number - kFirstLogMessage;
    return index >= 0 && index < static_cast<int>(std::size(kMessages)) ? kMessages[index] : kNone;
}

}  // namespace

const char* GetLogMsgFormat(int number) { return FindMessage(number).format; }
PrintLevel GetLogMsgLevel(int number) { return FindMessage(number).level; }
