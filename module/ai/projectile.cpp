/*
 * Registers Wind_Projectile as a class and defines its defaulted constructor and destructor.
 */
#include "ai/projectile.h"

#include "shell/class_registration.h"

REGISTER_CLASS(Wind_Projectile);

Wind_Projectile::Wind_Projectile() = default;
Wind_Projectile::~Wind_Projectile() = default;
