/*
 * Brings engine and module together through a registry of interfaces, kept by name with a version.
 * LoadModule opens the library and looks up its two entry points, and LinkModule calls them. The
 * order matters: the server's interface is offered before the module gets the registry, and the
 * shell is looked up after both entry points have run, so that either may have offered it.
 */
#include "host/module_link.h"

#include "host/server_interface.h"

#include <dlfcn.h>
#include <cstdio>
#include <map>
#include <stdexcept>

namespace {

class Registry final : public InterfaceRegistry {
    struct Entry {
        int version = 0;
        void* implementation = nullptr;
    };

    void OfferUntyped(const char* name, int version, void* implementation) override {
        if (implementation) {
            m_Entries[name] = {version, implementation};
        } else {
            // Offering null withdraws the name, whatever version it was entered with.
            m_Entries.erase(name);
        }
    }

    void* FindUntyped(const char* name, int version) override {
        const auto found = m_Entries.find(name);
        if (found == m_Entries.end()) return nullptr;
        // Only the same version will do: if 3 is wanted and 2 is there, the caller gets null as if
        // nothing had been offered, and the message tells the two cases apart.
        if (found->second.version != version) {
            std::fprintf(stderr, "Interface %s: version %d is wanted, %d is there\n", name, version,
                         found->second.version);
            return nullptr;
        }
        return found->second.implementation;
    }

    std::map<std::string, Entry> m_Entries;
};

/// Never destroyed: the module's globals still use it when the process ends.
InterfaceRegistry& TheRegistry() {
    static InterfaceRegistry& registry = *new Registry;
    return registry;
}

template <class Function>
Function FindEntry(void* library, const char* name) {
    void* const entry = dlsym(library, name);
    if (!entry) throw std::runtime_error(std::string("the module has no ") + name);
    return reinterpret_cast<Function>(entry);
}

}  // namespace

const ModuleLink& LinkModule(decltype(&SetMasterDatabase) setMasterDatabase, decltype(&ObjectDLLSetup) objectSetup) {
    // The static runs its initialiser once, so later calls get the first link and their arguments
    // are ignored. If the initialiser throws, nothing is stored and the next call tries again.
    static const ModuleLink link = [&] {
        InterfaceRegistry& registry = TheRegistry();
        registry.Offer(kServerInterface, &TheServer());
        setMasterDatabase(&registry);
        int count = 0, version = 0;
        const ClassDef* const* const classes = objectSetup(&count, &TheServer(), &version);
        if (version != 1) throw std::runtime_error("the module's class list has an unknown version");
        return ModuleLink{{classes, static_cast<std::size_t>(count)}, registry.Find(kServerShellInterface)};
    }();
    return link;
}

const ModuleLink& LoadModule(const std::string& path) {
    // RTLD_NOW makes a function that can't be resolved fail here, where it can be thrown as an
    // error, and not at its first call in a match.
    void* const library = dlopen(path.c_str(), RTLD_NOW | RTLD_LOCAL);
    if (!library) throw std::runtime_error(dlerror());
    return LinkModule(FindEntry<decltype(&SetMasterDatabase)>(library, "SetMasterDatabase"),
                      FindEntry<decltype(&ObjectDLLSetup)>(library, "ObjectDLLSetup"));
}
