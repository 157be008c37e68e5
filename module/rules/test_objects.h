// Objects that a client puts into the world to look at them. Only in the test room, where nobody plays for anything.
#pragma once

#include "engine/message.h"

/// Makes one, or removes the newest. All other messages are ignored.
void OnTestObjectMessage(MessageReader message);
