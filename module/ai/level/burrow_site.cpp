#include "ai/level/burrow_site.h"

AIBurrowSite::AIBurrowSite() = default;
AIBurrowSite::~AIBurrowSite() = default;
