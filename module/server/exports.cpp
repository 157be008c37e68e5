/*
 * Links the module to the engine: SetMasterDatabase exchanges interfaces through the registry, and
 * ObjectDLLSetup hands over the class list and its length. Both set g_pServer, so the later call
 * decides which server the module uses.
 */
#include "engine/registry.h"
#include "server/server_shell.h"
#include "shell/class_list.h"
#include "shell/globals.h"

namespace {

/// Engine and module know each other's interfaces from here on, until the library is closed.
class Link {
public:
    explicit Link(InterfaceRegistry& registry) : m_Registry(registry) {
        g_pServer = registry.Find(kServerInterface);
        registry.Offer(kServerShellInterface, &GetServerShell());
        registry.Offer(kInstanceHandleInterface, &m_InstanceHandle);
    }
    ~Link() {
        m_Registry.Offer(kServerShellInterface, nullptr);
        m_Registry.Offer(kInstanceHandleInterface, nullptr);
    }
    Link(const Link&) = delete;
    Link& operator=(const Link&) = delete;

private:
    InterfaceRegistry& m_Registry;
    IInstanceHandleServer m_InstanceHandle;
};

}  // namespace

extern "C" {

void SetMasterDatabase(InterfaceRegistry* master) {
    if (!master) return;
    // Built by the first call with a registry; later calls change nothing. Its destructor
    // withdraws both offers, so the registry must outlive it.
    static const Link link(*master);
}

const ClassDef* const* ObjectDLLSetup(int* classCount, ILTServer* server, int* version) {
    g_pServer = server;
    *version = 1;
    *classCount = static_cast<int>(kClassCount);
    return GetClassList().data();
}

bool IsDebugMode() { return false; }
}
