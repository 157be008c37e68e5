/*
 * Destroys the checks' settings and position records; a record's probe object is removed from the
 * server with it.
 */
#include "cheat/checks.h"

#include "shell/globals.h"

ICheckHack::~ICheckHack() = default;

CheckUserPositionHackInfo_t::~CheckUserPositionHackInfo_t() {
    if (m_hProbe) g_pServer->RemoveObject(m_hProbe);
}
