#include "ai/server_object_ex.h"

#include "ai/controller.h"

AIServerObjectEx::AIServerObjectEx() = default;
AIServerObjectEx::~AIServerObjectEx() = default;
