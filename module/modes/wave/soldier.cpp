/*
 * Registers the soldier class and marks its objects with AI type 1.
 */
#include "modes/wave/soldier.h"

#include "ai/controller.h"
#include "shell/class_registration.h"

REGISTER_CLASS(AIServerObject_Wave);

AIServerObject_Wave::AIServerObject_Wave() { m_eAIObjectType = 1; }
// Defined here because destroying m_pController needs the complete AIObjectController.
AIServerObject_Wave::~AIServerObject_Wave() = default;
