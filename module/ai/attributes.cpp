/*
 * Defines the defaulted destructor of AIAttribute out of line.
 */
#include "ai/attributes.h"

AIAttribute::~AIAttribute() = default;
