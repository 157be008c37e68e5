/*
 * Registers AIServerObjectEx as a class and gives it a defaulted constructor and destructor.
 */
#include "ai/server_object_ex.h"

#include "ai/controller.h"
#include "shell/class_registration.h"

REGISTER_CLASS(AIServerObjectEx);

AIServerObjectEx::AIServerObjectEx() = default;
AIServerObjectEx::~AIServerObjectEx() = default;
