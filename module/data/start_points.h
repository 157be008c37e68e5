// Start points that a map's file names. There are two sets: one for the match, and one for mutants.
#pragma once

#include "engine/types.h"

#include <string>
#include <string_view>

struct StartPointInfo {
    std::string m_Name;  ///< in lower case
    LTVector m_vPosition;
    LTRotation m_rRotation;
};

/// Take the lists with that key from a file in "rez\butes", in place of all earlier points. They answer how many lists
/// there were.
int LoadStartPointTable(std::string_view fileName, std::string_view listKey, const LTVector& offset);
int LoadNanoStartPointTable(std::string_view fileName, std::string_view listKey, const LTVector& offset);

// Letter case doesn't matter. Null for none.
const StartPointInfo* FindStartPointInfo(std::string_view name);
const StartPointInfo* GetNanoStartPointInfo(std::string_view name);
