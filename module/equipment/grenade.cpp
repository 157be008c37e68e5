#include "equipment/grenade.h"

#include "shell/class_registration.h"

REGISTER_CLASS(CGrenade);

CGrenade::CGrenade() = default;
CGrenade::~CGrenade() = default;
