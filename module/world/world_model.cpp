// Geometry of a level that is an object of its own.
#include "data/text_values.h"
#include "protocol/message_class.h"
#include "shell/class_registration.h"
#include "world/level_object.h"
#include "world/object_property.h"

namespace {

/// Most of them are for the engine and the level editor.
constexpr PropertyDef kModelProperties[] = {
    Bool("NeverDestroy", true, 0x40),
    Bool("Visible", true),
    Bool("Solid", true),
    Bool("Rayhit", true),
    Bool("Gravity"),
    Text("BlendMode", "None", kPropertyChoices),
    Bool("BlockLight", true),
    Bool("BoxPhysics", true),
    Bool("FogDisable"),
    Bool("IsKeyframed"),
    Bool("StartHidden"),
    Real("Alpha", 1),
    Text("Attachments"),
    Bool("RemoveAttachments", true),
    Vector("AttachDir", {0, 200, 0}),
    LongInt("Disturbances", 0, 0x1A0),
    LongInt("DestroyAlarmLevel", 0, 0x180),
    Real("StimulusRadius", 0, 0x180),
};
// Offers the blend modes as a list in the editor; the name has to match the property in the table
// above.
constexpr PropertyChoices kModelChoices[] = {{"BlendMode", kBlendModes}};
struct CWorldModelPlugin : ChoicePlugin {
    CWorldModelPlugin() : ChoicePlugin(kModelChoices) {}
};

constexpr PropertyDef kTranslucentProperties[] = {
    Bool("BoxPhysics", true),
    Bool("AdditiveBlend"),
};

// A property that can't be read counts as false, even where the table gives true as its default.
bool IsSet(const ObjectCreateInfo& info, std::string_view property) {
    bool value = false;
    return info.Read(property, value) && value;
}

}  // namespace

// Sets itself up from the level's properties before creation. Only objects from the level have
// their rotation cleared and their blend mode and options read; the name and gravity rules hold
// for those created otherwise too.
class WorldModel : public LevelObject {
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        constexpr std::uint32_t kHasNoGravity = 0x200000;
        info.objectType = ObjectType::WorldModel;
        if (isFromLevel) {
            info.rotation = {};  // the geometry has been turned already
            ApplyBlendMode(info);
            if (IsSet(info, "BoxPhysics")) info.flags |= kFlagBoxPhysics;
            if (IsSet(info, "FogDisable")) info.flags |= 0x80;
        }
        info.modelFile = info.name;  // the level keeps its brushes by name
        info.flags |= 0x800100 | kHasNoGravity;
        // The two gravity bits exclude each other: the "none" bit is set for everything first and
        // taken back here if gravity was asked for.
        if (info.flags & kFlagGravity) info.flags &= ~kHasNoGravity;
        // Case doesn't matter: "East_Barricade_02" counts. The result is kept because the message
        // is only set at the initial update.
        m_bBarricade = ToLowerCopy(info.name).find("barricade") != std::string::npos;
    }
    void OnInitialUpdate() override {
        if (m_bBarricade) SetCreationMessage(Pack(MSG_SC_BARRICADE_CREATE));
    }

    bool m_bBarricade = false;  ///< clients treat it as one
};
REGISTER_CLASS(WorldModel, kModelProperties, MakePlugin<CWorldModelPlugin>);

// A simpler kind of level geometry. What isn't from the level gets no model file here and is
// visible but not solid.
class TransWorldmodel : public LevelObject {
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        info.objectType = ObjectType::WorldModel;
        if (isFromLevel) info.modelFile = info.name;
        // Adds to the bits already there: 0 becomes 0x40, or 0x42 with additive blending.
        info.flags2 |= 0x40 | (isFromLevel && IsSet(info, "AdditiveBlend") ? 0x2 : 0);
        // Replaces the flags instead of adding to them, so whatever was set before is lost.
        // BoxPhysics decides about solidity as well, as this class has no property of its own for
        // it.
        info.flags = kFlagVisible | (isFromLevel && IsSet(info, "BoxPhysics") ? kFlagSolid | kFlagBoxPhysics : 0);
    }
};
REGISTER_CLASS(TransWorldmodel, kTranslucentProperties);
