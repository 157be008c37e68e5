// The character type table: looks and abilities of the characters that players can choose.
#pragma once

#include "data/record_types.h"

#include <span>

class CPrivateItemButeMgr;
struct ItemBute;

/// The fields have the names of their keys in the table; GR and BL are the forms for team 1 and for everybody else.
struct CharacterTypeBute {
    std::int32_t RealCharacterType = 0;
    FixedText<81> GRModelFile;
    FixedText<81> BLModelFile;
    std::array<FixedText<81>, 2> Reserved1;
    FixedText<81> GRTextureFile;
    FixedText<81> BLTextureFile;
    FixedText<81> GRTextureFile2;
    FixedText<81> BLTextureFile2;
    FixedText<81> ChildModelFile;
    std::array<FixedText<81>, 8> RenderStyle;
    FixedText<81> GRPVArmModel;
    FixedText<81> BLPVArmModel;
    FixedText<81> GRPVArmTextureFile;
    FixedText<81> BLPVArmTextureFile;
    FixedText<81> GRPVHandTextureFile;
    FixedText<81> BLPVHandTextureFile;
    FixedText<20> ItemName;
    FixedText<11> ItemID;
    FixedText<6> ItemCode;
    std::int32_t ButeType = 0;
    FixedText<256> ButePath;  ///< the file of this type's item models
    std::int32_t XLSMsgIndex = 0;
    bool IsWoman = false;
    FixedText<256> HUDEffectPath;
    FixedText<256> HUDLinePath;
    FixedText<23> ResourceName;
    std::int32_t ClientBasicPlayerInfoButeType = 0;  ///< row of the basic player info table
    std::array<bool, 7> WearStateDress{};
    std::int32_t ROUNDKICK_BUTEINDEX = 0;  ///< a weapon id
    std::int32_t SLIDING_BUTEINDEX = 0;    ///< a weapon id
    FixedText<81> HUDSlidingGagePath;
    FixedText<81> HUDSlidingGageLinePath;
    std::array<std::uint8_t, 10> VVIPCharBuffFlag{};
};
static_assert(sizeof(CharacterTypeBute) == 2896);

bool LoadCharacterTypeTable();
void ClearCharacterTypeTable();

int GetCharacterTypeCount();
const CharacterTypeBute* GetCharacterTypeBute(int index);  ///< the first type has index 1
const CharacterTypeBute* FindCharacterTypeByButeType(int value);
const CPrivateItemButeMgr* GetPrivateItemTableByButeType(int value);
int FindCharacterTypeIndexByItem(const ItemBute& item);  ///< 0 for none

/// For buff flags of character types and weapons, which are ItemAbility numbers.
bool ContainsByte10(std::span<const std::uint8_t, 10> list, int value);
bool IsVVIPFlagAllowed(std::span<const std::uint8_t, 10> list, int flag, int gameType);
