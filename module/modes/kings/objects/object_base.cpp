/*
 * Moves an object by its handle in the server; no member changes, so this also works through the
 * const references with which the manager parks objects.
 */
#include "modes/kings/objects/object_base.h"

#include "shell/class_registration.h"
#include "shell/globals.h"

REGISTER_CLASS(CKingsServerObjectBase);

void CKingsServerObjectBase::SetPosition(const LTVector& position) const {
    g_pServer->SetPosition(m_hObject, position);
}

void CKingsServerObjectBase::SetRotation(const LTRotation& rotation) const {
    g_pServer->SetRotation(m_hObject, rotation);
}
