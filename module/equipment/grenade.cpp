#include "equipment/grenade.h"

CGrenade::CGrenade() = default;
CGrenade::~CGrenade() = default;
