// Places on a map, as files list them:
//
//     (BoxStartPoint (Pos 100 0 200) (Rot 0 1.57 0))
//
// Positions are in centimetres, rotations are pitch, yaw and roll in radians.
#pragma once

#include "data/record_reader.h"

#include <functional>
#include <string>
#include <string_view>

/// Hands over every list with that key, in the order of the file. False when there is no such file.
bool ReadPlaceFile(const std::string& path, std::string_view listKey, const char* failure,
                   const std::function<void(RecordReader&)>& read);

/// What the list doesn't say stays as it was. The offset moves positions of the file only.
void ReadPlace(RecordReader& from, const LTVector& offset, LTVector& position, LTRotation& rotation);
