#include "equipment/explosive.h"

#include "shell/class_registration.h"

REGISTER_CLASS(CExplosive);

CExplosive* g_pExplosive = nullptr;

CExplosive::CExplosive() {
    Reset();
    g_pExplosive = this;
}

CExplosive::~CExplosive() {
    if (g_pExplosive == this) g_pExplosive = nullptr;
}
