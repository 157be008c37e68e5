// The hard variant of a map has files of its own: the usual name with "_hard" before its ending. A name that ends in
// another way stays as it is.
#pragma once

#include <string>

void MakeHardDatFileName(std::string& file);                         ///< of a level
void MakeHardNavFileName(std::string& file, int number, bool wall);  ///< of a mesh: number 0 for slot 0, else slot + 1
