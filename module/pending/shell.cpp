/*
 * Provides weak helpers for sub-zones, round-limit scaling and team lookup. They ignore the
 * objects passed in and return fixed answers.
 */
#include "script/script_host.h"
#include "shell/log.h"
#include "shell/room_info.h"
#include "shell/server_shell.h"
#include "shell/utils.h"

// utils.h
[[gnu::weak]] void ScaleByRoundLimit(int&) {}
// Yields 16777215 rather than 0 or -1, so a test for a negative index will not catch it.
[[gnu::weak]] int GetReplicatedTeamIndex(HOBJECT) { return 0xFFFFFF; }
[[gnu::weak]] void ReportSubZonePosition(CPlayerObj*, const LTVector&) {}
[[gnu::weak]] bool IsSubZoneEntered(const CPlayerObj*) { return false; }
[[gnu::weak]] bool IsOutsideSubZoneProtection(const CPlayerObj*) { return true; }
[[gnu::weak]] bool IsStillInSubZone(CPlayerObj*) { return false; }
// True does not mean the player's state changed; nothing is updated.
[[gnu::weak]] bool UpdatePlayerSubZoneState(CPlayerObj*) { return true; }
[[gnu::weak]] const std::int32_t* GetEPModeBlock() { return nullptr; }
