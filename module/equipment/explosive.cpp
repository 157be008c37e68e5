#include "equipment/explosive.h"

CExplosive* g_pExplosive = nullptr;

CExplosive::CExplosive() {
    Reset();
    g_pExplosive = this;
}

CExplosive::~CExplosive() {
    if (g_pExplosive == this) g_pExplosive = nullptr;
}
