// Who comes into a Wave match, leaves it and respawns in it.
#include "modes/wave/wave_rule.h"

#include "character/character_mgr.h"
#include "data/weapon_ids.h"
#include "equipment/weapon.h"
#include "modes/wave/buffs/buff_manager.h"
#include "modes/wave/cards/commander_flag.h"
#include "modes/wave/cards/tech_card_registry.h"
#include "modes/wave/creeps/creep_mgr.h"
#include "modes/wave/damage_observers.h"
#include "modes/wave/replication.h"
#include "modes/wave/report.h"
#include "modes/wave/strikes/air_support.h"
#include "modes/wave/surrender_poll.h"
#include "modes/wave/team_stats.h"
#include "protocol/user_stat.h"
#include "rules/participants.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "rules/rule_selector.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "world/mounted_object.h"

#include <algorithm>

namespace {

/// The newcomer learns who sits at the mortars.
void AnnounceMortarUsers() {
    for (const CMountedObject* const mount : CMountedObjectMgr::GetInstance().GetMounts()) {
        const CWeapon* const weapon = mount->GetWeapon();
        if (weapon && weapon->m_nWeaponId == kMortarWeapon && mount->GetUser() != kNoPlayer) mount->AnnounceUser();
    }
}

}  // namespace

// --- Coming in

void WaveGameInfo::LogInClient(HCLIENT client, std::uint8_t slot) {
    CCharacter* const character = g_pCharacterMgr->GetCharacter(slot);
    const int mapKind = GetCurrentMapKind();
    // The newcomer gets the records first, before his own level is set up below.
    SendReplicationSnapshot(client, character, mapKind);
    PlayerReplicationInfo* const player = character ? FindPlayerReplicationInfo(character->m_hObject) : nullptr;
    if (player && !g_pRoundMgr->m_RespawnInfo[slot].m_bInRound) {  // or he plays already, and only asks again
        SetupJoiningPlayer(*character, mapKind);
        // Comes after SetupJoiningPlayer, which sets the level. At level 1 his respawn time is
        // left as it is, above that it follows the level.
        if (player->m_Level > 1)
            g_pRoundMgr->SetTimeToRespawn(slot, GetRespawnTime(player->m_Level, slot), CRoundMgr::kRespawnTimeNano);
        // Added only now, so that SetupStartLevel has read the team level without him.
        WaveTeamStats::GetInstance().AddMember(*player);
    }
    SendTeamScores(client);
    // With him the round can count, and so it begins anew at once; that brings him in.
    const bool beginsAnew = !g_pRoundMgr->m_bCountedRound && g_pRoundMgr->CanPlayCountedRound();
    if (beginsAnew && IsSoleActiveTeamMember(slot)) g_pRoundMgr->m_RespawnInfo[slot].m_bDead = false;
    TellOfMatch(client, slot);
    AnnounceMortarUsers();
    m_pMutator->OnLogIn(*this, slot);
}

// Brings a client up to the present state of the match: bombers, creeps, cards, flags, mounted
// weapons and buffs. Nearly all of it goes to this client alone, so players already there aren't
// told again.
void WaveGameInfo::TellOfMatch(HCLIENT client, std::uint8_t slot) {
    WaveTeamStats::GetInstance().SendBomberCounts(client);
    WaveAirSupport::GetInstance().SendAirplaneInfo(client);
    WaveCreepMgr::GetInstance().OnClientLogIn(client);
    OnTechCardLogIn(client, slot);
    for (const CCommanderFlag* const flag : LevelList<CCommanderFlag>::All()) flag->SendCreate(client);
    for (const CMountedObject* const mount : CMountedObjectMgr::GetInstance().GetMounts()) {
        if (!mount->IsEnabled()) continue;
        // The mount is introduced before its state and user are sent, and disabled ones are left
        // out altogether.
        mount->SendInit(client);
        mount->SendEnableState(client, mount->GetUser());
    }
    CBuffManager::GetInstance().SendStateToPlayer(client, slot);
}

bool WaveGameInfo::IsSoleActiveTeamMember(std::uint8_t slot) const {
    const std::uint8_t team = GetTeamOfSlotIndex(slot);
    // Counts those in the world who are on the team of the slot. Two or more give false, and so
    // does none.
    return CountPlayers(IsInWorld,
                        [=](const CCharacter& player) { return GetTeamRecordOfCharacter(&player) == team; }) == 1;
}

void WaveGameInfo::SetupJoiningPlayer(CCharacter& character, int mapKind) {
    PlayerReplicationInfo* const player = FindPlayerReplicationInfo(character.m_hObject);
    const UserInfo* const user = GetUserInfoSlot(character.tCharacterIndex);
    if (!player || !user) return;
    // Levels are kept by user number, so they are found again even if he returns in another slot.
    // Each entry holds one level for each team, and 0 means none. Who left team 0 at level 7 gets
    // 7 back there, but in team 1 he finds 0 and begins with the start level.
    const auto known = m_RejoinLevels.find(user->nUserNumber);
    int level = 0;
    if (known != m_RejoinLevels.end() && IsOneOf(player->m_TeamIndex, 0, 1)) {
        level = known->second[player->m_TeamIndex];
        ++m_byRejoinCount[player->m_TeamIndex];
    }
    if (level != 0)
        player->m_Level = level;
    else
        SetupStartLevel(*player, mapKind);
}

void WaveGameInfo::SetupStartLevel(PlayerReplicationInfo& player, int mapKind) {
    // One level behind the team, but not below the start level of the map. A team level of 6 gives
    // 5; with team and start level both 1, it gives 1 and not 0.
    player.m_Level =
        std::max(WaveTeamStats::GetInstance().GetTeamLevel(player.m_TeamIndex) - 1, GetStartLevel(mapKind));
}

// --- Leaving

void WaveGameInfo::LogOutClient(HCLIENT client, std::uint8_t slot) {
    // Takes him out of the team first, so that IsTeamEmpty below no longer counts him. The result
    // is -1 if he had no replication record.
    int team = ForgetPlayer(client, slot);
    if (team == -1 && m_bHasCounted && PlaysInMatch(slot)) team = GetTeamOfSlotIndex(slot);  // he was still loading
    if (IsDecided() || !WaveTeamStats::GetInstance().IsTeamEmpty(team)) return;
    // Nor has a team lost for which somebody is about to come in.
    const auto isMate = [=](const CCharacter& player) {
        // His character is still in its slot here, so he has to be left out by number.
        return player.tCharacterIndex != slot && GetTeamRecordOfCharacter(&player) == team;
    };
    // PlaysInMatch also covers mates who are still loading, and one of them is enough to keep the
    // match going.
    if (CountPlayers(PlaysInMatch, isMate) > 0) return;
    m_nWinnerTeam = 1 - team;
    // Filling up the points lets the next CheckGameOver end the match in the ordinary way. If team
    // 0 is empty, 1 - 0 makes team 1 the winner.
    m_nTeamPoints[m_nWinnerTeam] = m_nTargetPoints;
}

int WaveGameInfo::ForgetPlayer(HCLIENT client, std::uint8_t slot) {
    CCharacter* const character = g_pCharacterMgr->GetCharacter(slot);
    int team = -1;
    if (character) {
        WaveSurrenderPoll::GetInstance().OnPlayerLeave(character);
        // Needs the replication record, as RemoveMember does, so both come before
        // RemovePlayerReplicationInfo.
        StoreRejoinLevel(*character);
        if (const PlayerReplicationInfo* const player = FindPlayerReplicationInfo(character->m_hObject)) {
            team = player->m_TeamIndex;
            WaveTeamStats::GetInstance().RemoveMember(*player);
        }
    }
    // These go by slot and have to run even when there is no character any more.
    DamageObserverRegistry::GetInstance().UnregisterPlayer(slot);
    CBuffManager::GetInstance().StopBuffsOfPlayer(slot);
    OnTechCardLogOut(client, slot);
    WaveTeamStats::GetInstance().ForgetStrikeCalls(slot);
    if (!character) return team;
    RemovePlayerReplicationInfo(character);
    WaveCreepMgr::GetInstance().OnClientLogOut(character);
    return team;
}

void WaveGameInfo::StoreRejoinLevel(const CCharacter& character) {
    const UserInfo* const user = GetUserInfoSlot(character.tCharacterIndex);
    const PlayerReplicationInfo* const player = FindPlayerReplicationInfo(character.m_hObject);
    // Overwrites the level of this team alone, so one earned earlier in the other team stays
    // known.
    if (user && player && IsOneOf(player->m_TeamIndex, 0, 1))
        m_RejoinLevels[user->nUserNumber][player->m_TeamIndex] = player->m_Level;
}

void WaveGameInfo::OnClientExitWorld(GAMEPROTO_SC_HOST_USER_STAT& report, CCharacter* character) {
    const PlayerReplicationInfo* const info = character ? FindPlayerReplicationInfo(character->m_hObject) : nullptr;
    // Without a record the Wave fields of the report are left untouched.
    if (!info) return;
    report.m_nWaveAssists = static_cast<std::uint16_t>(info->m_nAssists);
    report.m_nWaveLevel = static_cast<std::uint16_t>(std::max(info->m_Level, 1));
    // The bomber count is split into two 16-bit halves, the lower one first: 70000 becomes 4464
    // and 1. The third value is the turrets.
    report.m_nWaveValue = {static_cast<std::uint16_t>(info->m_nBomberCount),
                           static_cast<std::uint16_t>(info->m_nBomberCount >> 16),
                           static_cast<std::uint16_t>(info->m_nTurrets)};
    report.m_nTechCardType = static_cast<std::uint8_t>(info->m_TechCardType);
    report.m_nAirStrikeCalls =
        static_cast<std::uint8_t>(WaveTeamStats::GetInstance().GetStrikeCalls(character->tCharacterIndex));
    report.m_nWaveFirstDeath = character->m_WaveStats.m_nFirstDeathMs;
    report.m_WaveStats = MakeWaveStats(*character);
}

// --- Respawns

void WaveGameInfo::OnRespawnLoadout(CCharacter* character) {
    // Computer characters get neither the player flags nor a record here.
    if (character->m_nCharacterKind == kCharacterComputer) return;
    g_pCommon->SetFlags(character->m_hObject, FlagWord::Kind, kKindPlayer, kKindPlayer);
    // The record outlives a death, so level and experience are kept. It is created only if there
    // is none yet.
    if (FindPlayerReplicationInfo(character->m_hObject))
        RefreshReplicationHealth(character);
    else
        CreatePlayerReplicationInfo(character, GetCurrentMapKind());
}

void WaveGameInfo::OnRespawned(CCharacter* character) {
    PlayerReplicationInfo* const player = FindPlayerReplicationInfo(character->m_hObject);
    if (!player) return;
    const int health = GetMaxHPForLevel(player->m_Level);
    SetCharacterHealth(character, health);
    SetCharacterMaxHealth(character, health);
    // Read back from the character, so the record agrees with what the setters have left there.
    player->m_Health = player->m_MaxHealth = character->m_nHealth;
    // Comes last, since the card works from the bare health of the level.
    if (TechCard* const card = FindTechCard(character->m_hObject)) card->ApplyLevelHP(character, health);
}

float WaveGameInfo::GetRespawnTime(int level, std::uint8_t slot) {
    // The script decides from the level and from the difficulty chosen by ChooseDifficulty, which
    // is 0 in a room that starts with any player.
    CallScriptFunction("GetRespawnTime", level, m_nRespawnRoomValue);
    float seconds = 0;
    GetScriptFloat("CurRespawnTime", seconds);
    return seconds;
}
