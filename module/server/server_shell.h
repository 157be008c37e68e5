// The server shell: what the engine drives, and the state of the match that belongs to nobody else.
#pragma once

#include "engine/shell.h"
#include "engine/types.h"
#include "shell/numbers.h"

#include <array>
#include <cstdint>
#include <memory>
#include <string>

class CCharacter;
class GameStartPoint;
class NavMeshManager;
struct MapBute;
struct ShellManagers;

/// A clock that runs from 0 while it is on.
struct ShellTimer {
    bool bActive = false;
    float fSeconds = 0;
};

/// The only one, for the engine to drive. It lives as long as the module; `g_pSShell` is set while a server runs.
IServerShell& GetServerShell();

/// Why a map wasn't loaded, as the server application hears it.
enum class MapLoadError { NoRecord = 1, BadIndex = 2, NoLevel = 3, NotStarted = 4 };

class CLTServerShell : public IServerShell {
public:
    CLTServerShell();
    ~CLTServerShell() override;

    // What the engine calls.
    const char* GetInterfaceClassName() override;
    StartResult OnServerInitialized(std::uint8_t gameType, bool isServer, bool loadTables, bool keepGameType) override;
    StartResult StartTablePublisher() override;
    StartResult StartTablePublisherEx() override;
    void OnServerTerm() override;
    std::uint32_t ServerAppMessageFn(MessageReader message) override;
    void OnAddClient(HCLIENT client) override;
    void OnRemoveClient(HCLIENT client) override;
    void OnWorldStarting() override;
    void OnWorldStarted() override;
    BaseClass* OnClientEnterWorld(HCLIENT client) override;
    void OnClientExitWorld(HCLIENT client, std::uint8_t reason) override;
    void Update(float seconds) override;
    void OnClientMessage(HCLIENT client, MessageReader message) override;
    void SRand(std::uint32_t seed) override;
    void ComputeTableDigests(std::span<std::byte, 2560> digests, std::uint8_t seed, int kind) override;
    bool IsMatchOver() override;
    void ConsolePrint(std::string_view text) override;
    void SpectatingServerMessageFn(MessageReader message) override;

    // Orders of the server application.
    bool OnMsg_ServerApp_Init(MessageReader message);  ///< false when the map could not be loaded
    void OnMsg_ServerApp_SetRoomInfo(MessageReader message);
    void OnMsg_ServerApp_InsertCharacter(MessageReader message);

    void OnAllPlayerReady();  ///< the match starts
    void SendStartGameNotify();
    void SendToSSMInitData();  ///< all that a new spectating server needs

    /// Those of the level, or others that the rule supplies.
    GameStartPoint* GetGameStartPoint();

    /// Where the level's CNullObject stands.
    const LTVector& GetMapOffset() const { return m_MapOffset; }
    void SetMapOffset(const LTVector& offset);

    void SetWorldProperties(HOBJECT object) { m_hWorldProperties = object; }
    void ClearWorldProperties() { m_hWorldProperties = {}; }

    /// Index 0 or 1; -1: the first one that is free, else the second.
    void SetWorldEndPoint(const LTVector& position, int index);

    /// The server application has reported that something is wrong: nothing counts any more.
    bool GetAbnormalState() const { return m_bAbnormalState; }

    std::int16_t m_nMapIndex = -1;             ///< -1: none
    std::uint8_t m_nAIController = kNoPlayer;  ///< slot of the client that drives the bots
    int m_nHostSlot = -1;                      ///< slot of the host player, -1: none

    // The start of the match waits for the players.
    ShellTimer m_StartWait;
    ShellTimer m_ForcedEndHold;  ///< after a match was resumed
    bool m_bStartWithMinimum = false;
    int m_nMinimumPlayers = -1;
    bool m_bAllPlayerReady = false;

    bool m_bAbnormalState = false;
    bool m_bFirstClient = false;  ///< somebody has entered this world
    bool m_bTestRoom = false;     ///< the server application has set no room for this world
    bool m_bEventHold = false;    ///< a scene runs: shots, movement and AI are held
    bool m_bIsServer = false;

    int m_nManagerGameType = 0;  ///< decides which managers of game modes exist

    // Null where the map has none.
    HOBJECT m_hAIEventObject;
    HOBJECT m_hDropBoxHandler;
    HOBJECT m_hCameraEventObject;
    HOBJECT m_hWorldProperties;

    std::array<LTVector, 2> m_WorldEndPoints;

    std::uint32_t m_nSpectatorCount = 0;
    std::uint32_t m_nSpectatorInterval = 5000;  ///< milliseconds between two reports of the count
    std::uint32_t m_nSpectatorReport = 0;       ///< clock at the last one

private:
    CLTServerShell& operator=(CLTServerShell&&);  ///< gives every member its first value, for another start

    /// The rest of both publishers' starts, once `share` has chosen the way of sharing.
    StartResult PublishTables(void (*share)());
    bool LoadMap(const MapBute& map, std::uint8_t ruleSubType);
    bool RefuseMap(std::int16_t mapIndex, MapLoadError error);  ///< tells the server application; false

    void UpdateForcedEndHold(float seconds);
    void UpdateStartWait(float seconds);

    LTVector m_MapOffset;
    std::unique_ptr<ShellManagers> m_pManagers;
};

void LoadAllScripts();

/// Null without a shell.
NavMeshManager* GetNavigationManager();
/// All navigation files of the current map, into empty slots.
void LoadMapNavigation();

/// "MapRuleType" to the game type that is played on such maps, 0 for none.
int MapRuleTypeToGameType(int ruleType);

/// Before a character goes.
void LetMonstersForget(CCharacter& character);

/// Chooses the client that drives the bots, and tells everybody. Also at every round start.
void FindAndSetAIControllerIndex();

// Reports to the spectating server.
void SendAllScoresToSpectatingServer();
void SendTeamScoresToSpectatingServer();
void SendSpectatorCountUpdate();

/// Who a client says it is. Test clients name user and team in a line of options.
struct ClientIdentity {
    std::string name;  ///< at most 12 characters
    bool hasUserName = false;
    std::uint8_t team = kNoTeam;
};
ClientIdentity ParseClientUserName(HCLIENT client);
