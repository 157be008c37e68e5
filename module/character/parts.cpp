#include "character/parts.h"

#include <vector>

namespace {

std::vector<CParts*> g_Parts;  // all there are, in the order of their creation

}  // namespace

CParts::CParts() { g_Parts.push_back(this); }

CParts::~CParts() { std::erase(g_Parts, this); }
