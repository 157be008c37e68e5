/*
 * Answers no to IsDebugMode, with C linkage so its name stays unmangled.
 */
#include "engine/registry.h"

extern "C" bool IsDebugMode() { return false; }
