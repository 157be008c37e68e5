// The mutants: abilities and looks of each Nano type.
#pragma once

#include "data/record_types.h"

/// The fields have the names of their keys in the table.
struct NanoCharacterBute {
    std::int32_t NanoType = 0;  ///< 0 marks an unused place
    std::int32_t NanoAbility = 0;
    std::int32_t NanoSkill = 0;
    std::int32_t NanoAddHP = 0;
    std::uint16_t NanoSkillWeaponIndex = 0;
    std::int32_t NextLevelNanoType = 0;
    FixedText<81> ModelFileName;
    FixedText<81> ChildModelFileName;
    FixedText<81> RenderStyleFile;
    FixedText<81> RenderStyleFile1;
    std::array<FixedText<81>, 3> Reserved1;
    FixedText<81> SkinFileName;
    FixedText<81> SkinFileName1;
    FixedText<81> SkinFileName2;
    FixedText<81> SocketModelFileName1;
    FixedText<81> SocketModelFileName2;
    FixedText<81> SocketSkinFileName1;
    FixedText<81> SocketSkinFileName2;
    std::array<FixedText<81>, 2> PVHandArmSkinFiles;
    FixedText<81> AttachEffectName;
    float ModelScale = 0;
    std::int32_t NormalDamage = 0;
    std::int32_t BigShotDamage = 0;
};
static_assert(sizeof(NanoCharacterBute) == 1416);

inline constexpr int kMaxNanoTypes = 34;

bool LoadNanoCharacterButeTable();
void ClearNanoCharacterButeTable();
const NanoCharacterBute* GetNanoCharacterBute(int nanoType);  ///< from 1 on
