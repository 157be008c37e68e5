/*
 * Registers the penguin's class and sets its type name; StopRunning has no effect.
 */
#include "modes/ai3/monsters/penguin.h"

#include "shell/class_registration.h"

REGISTER_CLASS(Penguin);

Penguin::Penguin() { m_strTypeName = "Penguin"; }

void Penguin::StopRunning() {}
