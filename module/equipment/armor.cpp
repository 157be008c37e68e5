#include "equipment/armor.h"

CArmor::CArmor() = default;
CArmor::~CArmor() = default;
