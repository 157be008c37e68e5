#include "character/parts.h"

#include "shell/class_registration.h"

#include <vector>

namespace {

std::vector<CParts*> g_Parts;  // all there are, in the order of their creation

}  // namespace

REGISTER_CLASS(CParts);

CParts::CParts() { g_Parts.push_back(this); }

CParts::~CParts() { std::erase(g_Parts, this); }
