#include "world/volume.h"

WaveVolume::WaveVolume() = default;
WaveVolume::~WaveVolume() = default;
