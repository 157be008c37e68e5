/*
 * Makes smoke volume creation a weak no-op for any position.
 */
#include "modes/wave/smoke_volume.h"

[[gnu::weak]] void CreateSmokeVolume(const LTVector&, std::uint32_t) {}
