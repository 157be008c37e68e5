// The server application wants a map: its level, its navigation meshes, and the start of its world.

#include "cheat/checks.h"
#include "cheat/game_option.h"
#include "data/map_bute.h"
#include "data/map_rule_types.h"
#include "modes/wave/wave_rule.h"
#include "nav/nav_mesh_manager.h"
#include "protocol/server_app.h"
#include "rules/rule_selector.h"
#include "server/managers.h"
#include "server/server_shell.h"
#include "shell/room_info.h"

// Tells the server application and forgets the map. It returns false in every case, so that
// callers can return its result directly. The index -1 makes the next order find no rule of a
// former world.
bool CLTServerShell::RefuseMap(std::int16_t mapIndex, MapLoadError error) {
    MessageWriter notice = Pack(AppNotice::MapLoadFailed);
    // The index travels as 16 unsigned bits, so a refused -1 arrives as 65535.
    notice.WriteBits(static_cast<std::uint16_t>(mapIndex), 16);
    notice.WriteBits(static_cast<std::uint32_t>(error), 8);
    g_pServer->SendToServerApp(notice);
    m_nMapIndex = -1;
    return false;
}

bool CLTServerShell::OnMsg_ServerApp_Init(MessageReader message) {
    if (!m_pManagers) return false;  // the server hasn't started
    PROTO_SERVERAPPMSG_INIT order;
    order.Read(message);
    if (IsCutOrder(message, "load a map")) return false;
    g_pServer->SetServerState(ServerState::LoadingMap, 0);
    m_nManagerGameType = order.m_nGameType;
    m_nSpectatorCount = 0;
    // The order may leave the game type to the map. The index hasn't been checked against the
    // number of maps yet, so the record may be missing; then the type stays as ordered and the
    // checks below decide.
    if (order.m_nGameType == kGameTypeOfMap && order.m_nMapIndex > 0) {
        if (const MapBute* const map = GetMapBute(order.m_nMapIndex))
            m_nManagerGameType = MapRuleTypeToGameType(map->MapRuleType);
    }
    m_nHostSlot = static_cast<std::int8_t>(order.m_nHostSlot);

    // Must be read before the index and the selector change, as GetGameRule answers for the new
    // rule afterwards.
    const GameRule* const ruleOfWorld = m_nMapIndex != -1 ? GetGameRule() : nullptr;
    if (order.m_nMapIndex < 0 || order.m_nMapIndex >= std::min(GetMapButeCount(), kMaxMaps))
        return RefuseMap(order.m_nMapIndex, MapLoadError::BadIndex);
    m_nMapIndex = order.m_nMapIndex;
    const MapBute* const map = GetMapBute(m_nMapIndex);
    if (!map) return RefuseMap(order.m_nMapIndex, MapLoadError::NoRecord);
    SetMatchMapType(map->MapRuleType);
    GameRuleSelector& selector = GameRuleSelector::GetInstance();
    selector.SetGameType(m_nManagerGameType);
    selector.SetSubType(order.m_nRuleSubType);

    // A world has the managers and event objects of the rule that it was started for.
    const bool isForeignWorld = ruleOfWorld && GetGameRule() != ruleOfWorld;
    // If none of the three holds, the running world is kept and LoadMap isn't called. A load that
    // the order didn't ask for passes false as announce, so its success isn't reported.
    const bool mustLoad = order.m_bLoadWorld || IsWaveLevelUsedUp() || isForeignWorld;
    if (mustLoad && !LoadMap(*map, order.m_bLoadWorld)) return false;
    GetRoomInfo()->nBombTeam = map->TeamToGiveExplosive;
    GetRoomInfo()->nHiddenTeam = 0;
    return true;
}

// The flag silences only the notice of success; a failure is sent through RefuseMap either way.
bool CLTServerShell::LoadMap(const MapBute& map, bool announce) {
    HackMoveSpeed::ResetZoneFactors();
    HackEscapeWarp::ResetZoneFactors();
    const int mapGameType = MapRuleTypeToGameType(map.MapRuleType);
    if (IsAIGameType(mapGameType) || IsBotGameType(mapGameType)) g_pServer->SetServerState(ServerState::Other, 1);

    // A copy, because the selector may change the name for the hard variant of the map.
    std::string file(map.MapFileName.View());
    GameRuleSelector::GetInstance().ApplyHardMapFileName(file, map.MapRuleSubType);

    // The result is checked only after the navigation meshes, so those of the former map are
    // replaced or released even when the level fails to load.
    const bool isLoaded = g_pServer->LoadWorld(file);
    if (HasMonsters(mapGameType))
        LoadMapNavigation();
    else
        g_pNavMeshManager->ReleaseAll();
    if (!isLoaded || !map.RevitalizeMap) return RefuseMap(m_nMapIndex, MapLoadError::NoLevel);
    if (!g_pServer->StartWorld()) return RefuseMap(m_nMapIndex, MapLoadError::NotStarted);

    CGameOption::GetInstance().Load();
    if (!announce) return true;
    MessageWriter notice = Pack(AppNotice::MapLoaded);
    notice.WriteBits(static_cast<std::uint16_t>(m_nMapIndex), 16);
    g_pServer->SendToServerApp(notice);
    return true;
}
