// What holds for a level as a whole: its view and sky, its ends, its offset, and the borders of its lights.
#include "nav/nav_mesh_manager.h"
#include "protocol/scenery.h"
#include "protocol/world.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/shell_state.h"
#include "world/level_object.h"
#include "world/object_property.h"

namespace {

/// The clients read them in the level itself.
constexpr PropertyDef kWorldProperties[] = {
    LongInt("FarZ", 15000, 0x100000),
    Color("BackgroundColor"),
    LongInt("FogProps", 0, 0x60),
    Bool("FogEnable", false, 0x40),
    Color("FogColor", {1, 1, 1}, 0x40),
    LongInt("FogNearZ", 0, 0x100040),
    LongInt("FogFarZ", 2000, 0x100040),
    Bool("SkyFogEnable", false, 0x40),
    LongInt("SkyFogNearZ", 0, 0x100040),
    LongInt("SkyFogFarZ", 2000, 0x100040),
    LongInt("SkyPanProps", 0, 0xA0),
    Bool("SkyPanEnable", false, 0x80),
    Text("SkyPanTexture", "", kPropertyFile | 0x80),
    LongInt("SkyPanAutoPanX", 0, 0x100080),
    LongInt("SkyPanAutoPanZ", 0, 0x100080),
    Real("SkyPanScaleX", 1, 0x80),
    Real("SkyPanScaleZ", 1, 0x80),
    Real("SkyScale", 1),
};
// The names have to match the strings that VolumeLightBorder::OnPrecreate reads. Inner starts out
// as true.
constexpr PropertyDef kBorderProperties[] = {
    Bool("Inner", true),
    Vector("Dims", {}, kPropertyBox),
};
constexpr PropertyDef kNullObjectProperties[] = {Bool("Visible", false, 0x1), Bool("Solid", false, 0x1),
                                                 Bool("Rayhit", false, 0x1), Bool("Gravity", false, 0x1)};

}  // namespace

/// The shell only wants to know that there is one.
class WorldProperties : public LevelObject {
public:
    // The object may be destroyed when the shell pointer is already null, hence the check.
    // Clearing the handle keeps the shell from pointing at an object that is gone.
    ~WorldProperties() override {
        if (g_pSShell) g_pSShell->m_hWorldProperties = {};
    }

private:
    // The name is copied into the model file for objects out of the level; one created during play
    // keeps the model file it was given.
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        info.flags = kFlagForClients;
        if (isFromLevel) info.modelFile = info.name;  // clients know it by that
    }
    // The handle is stored here and taken back by the destructor, so the shell's view of it
    // follows the life of this object.
    void OnInitialUpdate() override { g_pSShell->m_hWorldProperties = m_hObject; }
};
REGISTER_CLASS(WorldProperties, kWorldProperties);

// Gathers its border in two steps: size and side from the level's properties, the position once
// the object exists. An object created during play has no properties to read and keeps the
// defaults of LightBorder.
class VolumeLightBorder : public LevelObject {
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        info.flags = kBodilessFlags;
        if (!isFromLevel) return;
        info.Read("Dims", m_Border.m_vDims);
        info.Read("Inner", m_Border.m_bInner);
    }
    // The position has to be filled in before packing, as the creation message carries the border
    // as it is at that moment.
    void OnInitialUpdate() override {
        m_Border.m_vPosition = GetPosition();
        SetCreationMessage(Pack(SceneryKind::LightBorder, m_hObject, m_Border));
    }

    LightBorder m_Border;
};
REGISTER_CLASS(VolumeLightBorder, kBorderProperties);

class WorldEndPoint : public LevelObject {
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override { info.flags = kFlagForClients; }
    void OnInitialUpdate() override {
        const LTVector position = GetPosition();
        SetCreationMessage(Pack(MSG_SC_WORLD_END_POINT, GAMEPROTO_SC_WORLD_END_POINT{.m_vPosition = position}));
        // The pair fills in the order in which the points appear, and a zero vector marks the
        // first place as free. With points at x 100 and then x 500, the first takes 100 and the
        // second 500; a third point would replace the 500.
        auto& [first, second] = g_pSShell->m_WorldEndPoints;
        (first == LTVector{} ? first : second) = position;
    }
};
REGISTER_CLASS(WorldEndPoint);

/// Where it stands, the level's own tables have their origin.
class CNullObject : public LevelObject {
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override { SetupVolumeBrushRecord(info); }
    // The offset is stored in the shell first, and the navigation mesh then gets that stored
    // value, so both work with the same one. The mesh manager is optional and is passed over when
    // null.
    void OnInitialUpdate() override {
        g_pCommon->SetFlags(m_hObject, FlagWord::User, 1, 1);
        SetCreationMessage(Pack(MSG_SC_NULLOBJECT));
        g_pSShell->m_vMapOffset = GetPosition();
        if (g_pNavMeshManager) g_pNavMeshManager->SetWorldOffset(g_pSShell->m_vMapOffset);
    }
};
REGISTER_CLASS(CNullObject, kNullObjectProperties);
