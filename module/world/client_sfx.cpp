/*
 * Schedules the updates of an effect and, unless told otherwise, ties its active state to them.
 */
#include "world/client_sfx.h"

#include "shell/class_registration.h"
#include "shell/globals.h"

#include <algorithm>

REGISTER_CLASS(CClientSFX);

void CClientSFX::SetNextUpdate(float seconds, bool keepState) {
    g_pServer->SetNextUpdate(m_hObject, std::max(seconds, 0.0f));
    if (!keepState) g_pServer->SetActive(m_hObject, seconds > 0);
}
