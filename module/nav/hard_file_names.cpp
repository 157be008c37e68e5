/*
 * Rebuilds the whole ending from number and wall flag, then puts the mark before it:
 * a.obj.nav2_wall becomes a_hard.obj.nav2_wall.
 */
#include "nav/hard_file_names.h"

namespace {

void MarkBefore(const std::string& ending, std::string& file) {
    if (file.ends_with(ending)) file.insert(file.size() - ending.size(), "_hard");
}

}  // namespace

void MakeHardDatFileName(std::string& file) { MarkBefore(".dat", file); }

void MakeHardNavFileName(std::string& file, int number, bool wall) {
    MarkBefore(".obj.nav" + (number > 0 ? std::to_string(number) : "") + (wall ? "_wall" : ""), file);
}
