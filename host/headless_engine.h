// A game engine without a window, a network or a clock of its own. A test or a hosting program makes one, starts the
// module in it, and drives it frame by frame.
#pragma once

#include "engine/host_table.h"
#include "host/animations.h"
#include "host/bodies.h"
#include "host/data_files.h"
#include "host/level_file.h"
#include "host/message_log.h"
#include "host/model_file.h"
#include "host/module_link.h"
#include "host/object_store.h"
#include "host/shared_blocks.h"

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

/// One match, from the module's start to its end. There is one at a time, and nothing of it is left in the next.
class HeadlessEngine {
public:
    explicit HeadlessEngine(const ModuleLink& module);
    ~HeadlessEngine();  ///< ends the world, says good-bye to the clients and ends the module
    HeadlessEngine(const HeadlessEngine&) = delete;
    HeadlessEngine& operator=(const HeadlessEngine&) = delete;

    // What the match runs on. Names of files may come in any letter case, with any kind of slash.

    void SetDataFolders(std::vector<std::filesystem::path> folders) { m_Files = host::DataFiles(std::move(folders)); }
    void SetTableFolder(std::filesystem::path folder) { m_TableFolder = std::move(folder); }
    void SetTable(int id, HostTable table) { m_Tables.insert_or_assign(id, std::move(table)); }
    /// Servers with the same prefix share memory: a test takes one of its own.
    void SetSharedPrefix(std::string_view prefix) { m_SharedBlocks.SetPrefix(prefix); }
    void SetLevel(std::string_view name, host::Level level);      ///< instead of a file
    void SetModel(std::string_view name, host::ModelData model);  ///< instead of a file

    // The match.

    StartResult Start(std::uint8_t gameType, bool isServer = true, bool loadTables = true, bool keepGameType = false);
    bool LoadWorld(std::string_view file);  ///< false when there is no such level, or a bad one
    bool StartWorld();
    void EndWorld();
    void RunFrame(float seconds = 1.0f / 60);
    void SetMilliseconds(std::uint32_t now) { clock.milliseconds += now - clock.Milliseconds(); }

    // Clients. They act at once, as if at the beginning of the next frame.

    HCLIENT AddClient(std::string_view name = "");
    BaseClass* EnterWorld(HCLIENT client);
    void LeaveWorld(HCLIENT client, std::uint8_t reason = 0);
    void RemoveClient(HCLIENT client, std::uint8_t reason = 0);  ///< leaves the world first
    void ReceiveFromClient(HCLIENT client, MessageReader message);
    void SetPing(HCLIENT client, float milliseconds);
    bool IsConnected(HCLIENT client) const { return m_Clients.contains(client); }
    HOBJECT ObjectOf(HCLIENT client) const;    ///< his player, null before he has entered
    HOBJECT ParentOf(HOBJECT attached) const;  ///< what an object is attached to, null for nothing

    // Others.

    IServerShell* Shell() const { return m_Module.shell; }  ///< for its small questions and orders
    std::uint32_t ReceiveFromServerApp(MessageReader message);
    void ReceiveFromSpectators(MessageReader message);
    void SetSpectatorsConnected(bool connected) { m_bSpectators = connected; }

    MessageLog sent;  ///< switch it on to see what the module sends
    std::function<void(PrintLevel, std::string_view)> onPrint;
    std::function<void(std::string_view)> onConsoleCommand;
    std::function<void(ServerState, int)> onServerState;
    std::function<void(HCLIENT, MessageReader)> onClientMessage;  ///< before the module gets it

    host::MatchClock clock;
    host::ModuleCalls calls;
    host::ObjectStore objects;
    host::Bodies bodies;
    host::Animations animations;

private:
    friend class ServerInterface;

    struct Client {
        std::string name;
        bool isInWorld = false;
        HOBJECT object;
        float ping = 0;
    };
    struct Attachment {
        HOBJECT handle, parent, child;
    };

    void FinishCalls();
    void Report(PrintLevel level, std::string_view text) const;
    std::optional<host::ModelData> ReadModel(const std::string& file) const;
    const host::ModelData* ModelFor(const ObjectCreateInfo& info);
    void CreateWorldObject(const host::Level& level);
    void SetClientObject(HCLIENT client, HOBJECT object);
    bool LoadTables();

    ModuleLink m_Module;
    std::unordered_map<std::string_view, const ClassDef*> m_ClassesByName;
    bool m_bStarted = false;
    host::DataFiles m_Files{{}};
    std::filesystem::path m_TableFolder;
    std::map<int, HostTable> m_Tables;
    host::SharedBlocks m_SharedBlocks;
    bool m_bSharedBlockOn = false, m_bTableMappingOn = false;
    std::map<std::string, host::Level> m_Levels;
    std::map<std::string, std::optional<host::ModelData>> m_Models;  ///< none: there is no such file
    std::optional<host::Level> m_NextLevel;                          ///< loaded, and not started yet
    std::map<HCLIENT, Client> m_Clients;
    std::uint32_t m_nLastClient = 0;
    std::vector<HCLIENT> m_Dropped;
    std::vector<Attachment> m_Attachments;
    std::optional<float> m_TimeScale;
    bool m_bSpectators = false;
};
