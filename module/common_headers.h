// What most source files of the module need. It is precompiled; files include what they use all the same.
#pragma once

#include "engine/common_headers.h"

#include "character/character_mgr.h"
#include "data/weapon_bute.h"
#include "protocol/message_class.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/room_info.h"
#include "shell/senders.h"
