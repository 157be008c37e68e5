// How the engine takes up the module, or the classes and the shell of a test.
#pragma once

#include "engine/registry.h"
#include "engine/shell.h"

#include <span>
#include <string>

struct ModuleLink {
    std::span<const ClassDef* const> classes;
    IServerShell* shell = nullptr;  ///< may be missing
};

/// Links the module once in a process, and answers the same ever after. The functions are the library's entry points.
const ModuleLink& LinkModule(decltype(&SetMasterDatabase) setMasterDatabase, decltype(&ObjectDLLSetup) objectSetup);

/// The same for a library, which stays loaded. Throws std::runtime_error.
const ModuleLink& LoadModule(const std::string& path);
