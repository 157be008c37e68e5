/*
 * Sets up a picture in the level from its properties and, if it has one, the lens flare that goes
 * with it. OnPrecreate turns properties into object flags, scale and members. OnInitialUpdate
 * applies the colour, attaches the flare's settings as creation message and asks for one update
 * after a short random delay. That update shows the sprite and may move it onto the surface behind
 * it.
 */
#include "protocol/scenery.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/random.h"
#include "world/level_object.h"
#include "world/object_property.h"

namespace {

constexpr PropertyDef kProperties[] = {
    Bool("StartOn", true),
    Text("Filename", "", kPropertyFile),
    Text("DamagedFilename", "", kPropertyFile),
    Text("DestroyedFilename", "", kPropertyFile),
    Vector("Dims", {20, 20, 1}, kPropertyBox | 0x10),
    Color("Color", {255, 255, 255}),
    Real("Alpha", 1),
    Real("ScaleX", 0.5f),
    Real("ScaleY", 0.5f),
    LongInt("AdditionalFlags", 0, 0xA0),
    Bool("FlushWithWorld", false, 0x80),  // lies on the surface behind it
    Bool("Rotatable", false, 0x80),
    Bool("Glow", true, 0x80),
    Bool("ZBias", true, 0x80),
    Bool("Additive", true, 0x80),
    Bool("Multiply", false, 0x80),
    LongInt("LensFlareProps", 0, 0xE0),
    Bool("InSkyBox", false, 0xC1),
    Bool("SpriteOnly", true, 0xC1),
    Bool("CreateSprite", false, 0xC0),  // without it there is no lens flare at all
    Bool("UseObjectAngle", false, 0xC0),
    Real("MinAngle", 18, 0xC0),
    Real("SpriteOffset", 0, 0xC0),
    Real("MinSpriteAlpha", 0, 0xC0),
    Real("MaxSpriteAlpha", 1, 0xC0),
    Real("MinSpriteScale", 1, 0xC0),
    Real("MaxSpriteScale", 1, 0xC0),
    Text("SpriteFile", "", kPropertyFile | 0xC0),
    Bool("BlindingFlare", false, 0xC0),
    Real("BlindObjectAngle", 5, 0xC0),
    Real("BlindCameraAngle", 90, 0xC0),
    Real("MinBlindScale", 1, 0xC0),
    Real("MaxBlindScale", 10, 0xC0),
    Bool("SpriteAdditive", true, 0xC0),
};

// The lens flare's in the order of the message.
constexpr const char* kFlareOptions[] = {"InSkyBox", "CreateSprite", "SpriteOnly", "UseObjectAngle", "SpriteAdditive"};
// The order differs from that of kProperties, where MinAngle comes before SpriteOffset. Sorting
// these names would put the values into the wrong elements of m_fSprite.
constexpr const char* kFlareSprite[] = {"SpriteOffset",   "MinAngle",       "MinSpriteAlpha",
                                        "MaxSpriteAlpha", "MinSpriteScale", "MaxSpriteScale"};
constexpr const char* kFlareBlinding[] = {"BlindObjectAngle", "BlindCameraAngle", "MinBlindScale", "MaxBlindScale"};

/// What a property that is set adds to the object's flags, for the clients.
struct SpriteFlag {
    const char* property;
    std::uint32_t flags;
    std::uint32_t flags2;
};
// Rows may share bits: Additive and Multiply both add 0x80 to flags and differ only in flags2, and
// FlushWithWorld and Rotatable both add 0x8. With just Glow, ZBias and Additive set, flags gains
// 0x20 + 0x4 + 0x80 = 0xA4 and flags2 gains 0x2.
constexpr SpriteFlag kFlags[] = {
    {"Glow", 0x20, 0},       {"ZBias", 0x4, 0},          {"Additive", 0x80, 0x2},
    {"Multiply", 0x80, 0x4}, {"FlushWithWorld", 0x8, 0}, {"Rotatable", 0x8, 0},
};

}  // namespace

/// A picture in the level, which may have a lens flare.
class ScaleSprite : public LevelObject {
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        // Set before the test below, so that an object made outside the level's loading is a
        // sprite too.
        info.objectType = ObjectType::Sprite;
        if (!isFromLevel) return;
        info.flags |= kFlagForClients;
        for (const SpriteFlag& flag : kFlags) {
            bool isSet = false;
            info.Read(flag.property, isSet);
            // Bits are only added, so a row that isn't set can't clear a bit that an earlier row
            // shares with it.
            info.flags |= isSet ? flag.flags : 0;
            info.flags2 |= isSet ? flag.flags2 : 0;
        }
        info.Read("ScaleX", info.scale.x);
        info.Read("ScaleY", info.scale.y);
        info.scale.z = 1;

        info.Read("StartOn", m_bStartOn);
        // Read a second time: the table above used it for a flag, and OnUpdate needs it to decide
        // whether to move the sprite.
        info.Read("FlushWithWorld", m_bFlushWithWorld);
        info.Read("Color", m_vColor);
        info.Read("Alpha", m_fAlpha);
        ReadValues(info, kFlareOptions, m_Flare.m_bOptions);
        ReadValues(info, kFlareSprite, m_Flare.m_fSprite);
        ReadValue(info, "SpriteFile", m_Flare.m_Sprite);
        info.Read("BlindingFlare", m_Flare.m_bBlinding);
        ReadValues(info, kFlareBlinding, m_Flare.m_fBlinding);
    }
    void OnInitialUpdate() override {
        // The random delay spreads the first updates of a level's sprites over several moments.
        g_pServer->SetNextUpdate(m_hObject, GetRandomFloat(0.001f, 0.3f));
        // The property has colours from 0 to 255 and the engine gets them as fractions, so 51
        // becomes 0.2. Alpha is passed on as it is.
        g_pServer->SetColor(m_hObject, m_vColor.x / 255, m_vColor.y / 255, m_vColor.z / 255, m_fAlpha);
        if (m_Flare.m_bOptions[LensFlare::kWithSprite])
            SetCreationMessage(Pack(SceneryKind::LensFlare, m_hObject, m_Flare));
    }
    /// The only one: the sprite appears.
    void OnUpdate() override {
        // A sprite that doesn't start on gets neither flag here, but it is still laid on its
        // surface below.
        if (m_bStartOn) {
            g_pCommon->SetFlags(m_hObject, FlagWord::User, 1, 1);
            g_pCommon->SetFlags(m_hObject, FlagWord::Main, kFlagVisible, kFlagVisible);
        }
        if (m_bFlushWithWorld) LieOnSurface();
    }
    void LieOnSurface() const {
        // The surface is looked for behind the sprite, against the direction in which it faces.
        const LTVector backward = -Normalized(GetRotationForward(GetRotation()));
        const std::optional<CastHit> hit = g_pServer->CastRay(GetPosition(), backward, kCastSight);
        // The normal is added to keep the sprite just in front of the surface instead of in it. If
        // the ray hits nothing, the sprite stays where the level put it.
        if (hit) g_pServer->SetPosition(m_hObject, hit->point + hit->normal);
    }

    bool m_bStartOn = true;
    bool m_bFlushWithWorld = false;
    LTVector m_vColor{255, 255, 255};
    float m_fAlpha = 1;
    LensFlare m_Flare;
};
REGISTER_CLASS(ScaleSprite, kProperties);
