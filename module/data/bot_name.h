// Names for bots.
#pragma once

#include "data/record_types.h"

struct BotNameBute {
    FixedText<14> Name;
};
static_assert(sizeof(BotNameBute) == 14);

// Names after the 128th find no place and are left out.
inline constexpr int kMaxBotNames = 128;

bool LoadBotNameTable();
void ClearBotNameTable();
int GetBotNameCount();
const BotNameBute* GetBotName(int index);
