// What a kind of ground sounds like, and what a hit does to it.
#pragma once

#include "data/record_types.h"

/// The fields have the names of their keys in the table.
struct TextureBute {
    std::int32_t TextureType = 0;
    std::int32_t ImpactFXNum = 0;
    std::array<FixedText<127>, 5> ImpactFX;  ///< "ImpactFX1" to "ImpactFX5"
    std::int32_t ScalableImpactFX = 0;
    FixedText<127> BulletMarkFX;
    FixedText<32> LeftFootstepSoundName;
    FixedText<32> RightFootstepSoundName;
    FixedText<32> LandingSoundName;
    FixedText<32> JumpSoundName;
    FixedText<32> HitSoundName1;
    FixedText<32> HitSoundName2;
    FixedText<32> HitSoundName3;
    FixedText<32> NanoLeftFootstepSoundName;
    FixedText<32> NanoRightFootstepSoundName;
    FixedText<32> NanoLandingSoundName;
    FixedText<32> NanoJumpSoundName;
    std::array<FixedText<32>, 8> HostTexts;
    std::int32_t EdgeShotEnabled = 0;
    std::int32_t WallShotEnabled = 0;
    std::int32_t PerfectWallShotEnabled = 0;
    FixedText<32> HostText9;
};
static_assert(sizeof(TextureBute) == 1428);

inline constexpr int kMaxTextureTypes = 64;

bool LoadTextureButeTable();
void ClearTextureButeTable();
const TextureBute* GetTextureBute(int textureType);
