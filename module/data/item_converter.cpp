/*
 * Fills the create record of a character's engine object from the character type, the team, the
 * game type and a worn item. Convert first sets what all characters have in common. Ghosts, which
 * are team 0 in the ghost modes, then get a look of their own and return early; the others get the
 * model of their team and two skins, the second from the item or from the type itself. The type
 * and item tables must be loaded before.
 */
#include "data/item_converter.h"

#include "data/character_type.h"
#include "data/item_model_bute.h"
#include "engine/object.h"
#include "shell/globals.h"
#include "shell/numbers.h"

namespace {

constexpr std::uint32_t kCharacterFlags = 0x010C2A03;
constexpr std::uint32_t kServerModeFlag = 0x200;
constexpr std::uint32_t kCharacterFlags2 = 8;
constexpr std::uint8_t kTeamGR = 1;
constexpr const char* kMotionModel = "Models\\Character\\M-Motion.ltb";

struct GhostLook {
    const char *model, *skin, *motion;
};
constexpr GhostLook kGhostMan{"Models\\Character\\M_GHOST.ltb", "ModelTextures\\Character\\Public\\Ghost_Body.dtx",
                              kMotionModel};
constexpr GhostLook kGhostWoman{"Models\\Character\\ghost_woman.ltb",
                                "ModelTextures\\Character\\Public\\ghost_woman.dtx",
                                "Models\\Character\\M_MOTION_BLUE.LTB"};

void TakeGhostLook(bool isWoman, ObjectCreateInfo& out) {
    const GhostLook& look = isWoman ? kGhostWoman : kGhostMan;
    out.renderStyles = {"Models\\Character\\NinjaTranslucent.ltb"};
    out.modelFile = look.model;
    // Other characters have two skins, so the ghost's one texture fills both places.
    out.skins = {look.skin, look.skin};
    out.childModels = {look.motion};
}

/// Character types of their own say how the ghosts of the newer ghost matches look.
bool TakeFuryGhostLook(bool isWoman, ObjectCreateInfo& out) {
    // Types 32 and 33 are the man and the woman. If the table lacks them there is no other look to
    // fall back on, and Convert fails.
    const CharacterTypeBute* const ghost = FindCharacterTypeByButeType(isWoman ? 33 : 32);
    if (!ghost) return false;
    out.renderStyles = {ghost->RenderStyle[0].c_str()};
    out.modelFile = ghost->BLModelFile;
    out.skins = {ghost->BLTextureFile.c_str(), "\\MODELTEXTURES\\CHARACTER\\FURYGHOST\\Fire.dtx",
                 "\\MODELTEXTURES\\CHARACTER\\FURYGHOST\\Water.dtx"};
    out.childModels = {ghost->ChildModelFile.c_str()};
    return true;
}

/// Public items have a texture for each character type.
std::string GetItemTexture(const ItemModelBute& item, bool isGR, int characterType) {
    // The texture of a private item is a complete file name and is returned as it is. That of a
    // public item is only the beginning: "cap" becomes "cap_X.dtx" for a type whose ResourceName
    // is "X". Types are numbered from 1, the first null ends the search, and the first match
    // counts.
    std::string texture(isGR ? item.GRTexFile : item.BLTexFile);
    if (!item.IsPublicItem) return texture;
    texture += '_';
    for (int i = 1; const CharacterTypeBute* type = GetCharacterTypeBute(i); ++i) {
        if (type->RealCharacterType != characterType) continue;
        texture += type->ResourceName;
        break;
    }
    return texture + ".dtx";
}

}  // namespace

CItemConverterCharacter::~CItemConverterCharacter() = default;

bool CItemConverterCharacter::Convert(int characterType, int sameCharacterType, int ownerKey, int itemIndex,
                                      std::uint8_t team, int gameType, ObjectCreateInfo& out,
                                      bool secondTextures) const {
    const CharacterTypeBute* const type = GetCharacterTypeBute(characterType);
    // On this failure the caller's record is still untouched; the later ones leave it partly
    // filled.
    if (characterType != sameCharacterType || !type) return false;
    out = {};
    out.objectType = ObjectType::Model;
    // With the server mode flag set, bit 0x200 is taken out, which leaves 0x010C2803.
    out.flags = g_pServer->IsServerModeFlagSet() ? kCharacterFlags & ~kServerModeFlag : kCharacterFlags;
    out.flags2 = kCharacterFlags2;
    // Asked before IsGhostGameType, so this mode has the fixed look whether or not that function
    // covers it too.
    if (gameType == kGameTypeGhostMatch && team == 0) {
        TakeGhostLook(type->IsWoman, out);
        return true;
    }
    if (IsGhostGameType(gameType) && team == 0) return TakeFuryGhostLook(type->IsWoman, out);

    const bool isGR = team == kTeamGR;
    out.renderStyles.assign(type->RenderStyle.begin(), type->RenderStyle.end());
    out.modelFile = isGR ? type->GRModelFile : type->BLModelFile;
    const bool hasPlainMotion = IsSoloBotGameType(gameType);
    out.childModels = {hasPlainMotion ? kMotionModel : type->ChildModelFile.c_str()};
    out.skins = {isGR ? type->GRTextureFile.c_str() : type->BLTextureFile.c_str()};
    // The second skin comes from the type here, so the item keys are not looked at and may be
    // invalid.
    if (secondTextures) {
        out.skins.emplace_back(isGR ? type->GRTextureFile2 : type->BLTextureFile2);
        return true;
    }
    const ItemModelBute* const item = GetCharacterItemBute(ownerKey, itemIndex);
    if (!item) return false;
    out.skins.push_back(GetItemTexture(*item, isGR, characterType));
    return true;
}
