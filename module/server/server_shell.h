// The server shell: what the engine drives. Those below it know its state by shell/shell_state.h.
#pragma once

#include "engine/shell.h"
#include "engine/types.h"
#include "shell/shell_state.h"

#include <cstdint>
#include <memory>

class CCharacter;
class CPlayerObj;
struct MapBute;
struct ShellManagers;

/// A clock that runs from 0 while it is on.
struct ShellTimer {
    bool bActive = false;
    float fSeconds = 0;
};

/// Why a map wasn't loaded, as the server application hears it.
enum class MapLoadError { NoRecord = 1, BadIndex = 2, NoLevel = 3, NotStarted = 4 };

class CLTServerShell : public IServerShell, public ShellState {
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

    void SendToSSMInitData();  ///< all that a new spectating server needs

    // The start of the match waits for the players.
    ShellTimer m_StartWait;
    ShellTimer m_ForcedEndHold;  ///< after a match was resumed
    ShellTimer m_OpponentWait;   ///< the only opponent was a computer player, and somebody gets his place
    int m_nMinimumPlayers = -1;

    bool m_bFirstClient = false;  ///< somebody has entered since nobody was there
    bool m_bIsServer = false;
    int m_nManagerGameType = 0;  ///< decides which managers of game modes exist

    std::uint32_t m_nSpectatorCount = 0;
    std::uint32_t m_nSpectatorInterval = 5000;  ///< milliseconds between two reports of the count
    std::uint32_t m_nSpectatorReport = 0;       ///< clock at the last one

private:
    CLTServerShell& operator=(CLTServerShell&&);  ///< gives every member its first value, for another start

    /// The rest of both publishers' starts, once `share` has chosen the way of sharing.
    StartResult PublishTables(void (*share)());
    bool LoadMap(const MapBute& map, bool announce);
    bool RefuseMap(std::int16_t mapIndex, MapLoadError error);  ///< tells the server application; false

    void UpdateForcedEndHold(float seconds);
    void UpdateOpponentWait(float seconds);
    void UpdateStartWait(float seconds);

    std::unique_ptr<ShellManagers> m_pManagers;
};

/// The only one, for the engine to drive. It lives as long as the module; `g_pSShell` is set while a server runs.
CLTServerShell& GetServerShell();

/// Whether an order of the server application has ended too early, which is logged. It changes nothing then, or as much
/// as it says.
bool IsCutOrder(const MessageReader& message, const char* purpose);

void LoadAllScripts();

/// A room to play in before the server application has said anything; at every start of a world.
void LoadDefaultRoom();

/// Before a character goes.
void LetMonstersForget(CCharacter& character);

void RemoveComputerPlayer(CCharacter& character);
/// While the match runs: somebody gets his place. The others hear of it, and a bomb stays in play.
void RemoveReplacedComputerPlayer(CCharacter& former);

/// Somebody else comes into his place. He leaves as if his line had closed.
void RemoveReplacedPlayer(CPlayerObj& former);

// Reports to the spectating server.
void SendAllScoresToSpectatingServer();
void SendSpectatorCountUpdate();
