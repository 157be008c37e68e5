// Turns a character type and a worn item into the models and skins of a character's engine object.
#pragma once

#include <cstdint>

struct ObjectCreateInfo;

class CItemConverterCharacter {
public:
    virtual ~CItemConverterCharacter();

    /// The type comes twice and must be the same. Item keys are "ItemButeType" and "ItemIndexInBute" of the item.
    /// False without a result; the record may be partly filled then.
    bool Convert(int characterType, int sameCharacterType, int ownerKey, int itemIndex, std::uint8_t team, int gameType,
                 ObjectCreateInfo& out, bool secondTextures) const;
};
