// The rows of host table 25: which monsters come in the matches of a map.
#pragma once

#include "ai/records.h"

#include <vector>

/// All rows of a map's control set, in the table's order. Only maps of kMapRuleMonsters have any.
std::vector<AICreateRecordPtr> ReadAIControlRows(int mapIndex, int controlSet);
