// Surfaces of water, and what makes their waves. The clients simulate both; here it is worked out which cells of a
// surface each modifier moves.
#include "protocol/scenery.h"
#include "shell/choices.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/object_list.h"
#include "shell/utils.h"
#include "world/client_sfx.h"
#include "world/object_property.h"

namespace {

constexpr PropertyDef kGridProperties[] = {
    Vector("Dims", {}, kPropertyBox | 0x10),
    Color("Color1", {255, 255, 255}),
    Color("Color2", {255, 255, 255}),
    Text("SpriteSurfaceName", "Tex\\Water\\Wa01\\Wa0001.dtx", kPropertyFile),
    Text("EnvMapName", "", kPropertyFile),
    Text("DampenImage", "", kPropertyFile),
    LongInt("TextureInfo", 0, 0xE0),
    Real("XScaleMin", 15, 0xC0),
    Real("XScaleMax", 15, 0xC0),
    Real("YScaleMin", 15, 0xC0),
    Real("YScaleMax", 15, 0xC0),
    Real("XScaleDuration", 10, 0xC0),
    Real("YScaleDuration", 10, 0xC0),
    Real("XPan", 10, 0xC0),
    Real("YPan", 10, 0xC0),
    Real("Alpha", 0.7f),
    Bool("Additive"),
    Bool("Multiply"),
    Bool("Fresnel", true),
    Bool("RenderEarly"),
    Bool("BackfaceCull", true),
    Bool("NormalMapSprite"),
    LongInt("NumPoliesX", 16),
    LongInt("NumPoliesY", 16),
    LongInt("SurfaceType", 1),
    Real("BaseReflection", 0.5f),
    Real("VolumeIOR", 1.33f),
    Real("Deep"),
    LongInt("PlasmaInfo", 0, 0x60),
    LongInt("Ring1Rate", 50, 0x40),
    LongInt("Ring2Rate", 10, 0x40),
    LongInt("Ring3Rate", 30, 0x40),
    LongInt("Ring4Rate", 20, 0x40),
    LongInt("WavePropInfo", 0, 0xA0),
    Real("TimeScale", 1, 0x80),
    Real("DampenScale", 0.99f, 0x80),
    Real("SpringCoeff", 40, 0x80),
    Real("ModelDisplace", 10, 0x80),
    Real("MinFrameRate", 10, 0x80),
    LongInt("NumStartupFrames", 0, 0x80),
    Text("Modifier1", "", kPropertyObject | 0x80),
    Text("Modifier2", "", kPropertyObject | 0x80),
    Text("Modifier3", "", kPropertyObject | 0x80),
    Text("Modifier4", "", kPropertyObject | 0x80),
    Text("PolyGridType", "WATER", kPropertyChoices),
};

// The same in the order of the message.
constexpr const char* kColors[] = {"Color1", "Color2"};
// ReadValues puts the property at place i into element i of the matching array in m_Surface, so
// moving a name here changes what clients take the value for. A list whose length differs from its
// array doesn't compile.
constexpr const char* kValues[] = {"XScaleMin",      "XScaleMax",   "YScaleMin",     "YScaleMax",    "XScaleDuration",
                                   "YScaleDuration", "XPan",        "YPan",          "Alpha",        "TimeScale",
                                   "DampenScale",    "SpringCoeff", "ModelDisplace", "MinFrameRate", "BaseReflection",
                                   "VolumeIOR",      "Deep"};
constexpr const char* kTextures[] = {"SpriteSurfaceName", "EnvMapName", "DampenImage"};
constexpr const char* kCounts[] = {"NumPoliesX", "NumPoliesY", "NumStartupFrames"};
constexpr const char* kOptions[] = {"Additive",     "Multiply",    "Fresnel",
                                    "BackfaceCull", "RenderEarly", "NormalMapSprite"};
constexpr const char* kRates[] = {"SurfaceType", "Ring1Rate", "Ring2Rate", "Ring3Rate", "Ring4Rate"};
constexpr const char* kModifiers[] = {"Modifier1", "Modifier2", "Modifier3", "Modifier4"};

// The order counts: OnPrecreate compares the chosen place with 1, which is "SWAMP".
constexpr const char* kGridTypes[] = {"WATER", "SWAMP"};
constexpr PropertyChoices kGridChoices[] = {{"PolyGridType", kGridTypes}};
struct CPolyGridPlugin : ChoicePlugin {
    CPolyGridPlugin() : ChoicePlugin(kGridChoices) {}
};

constexpr PropertyDef kModifierProperties[] = {
    Vector("Dims", {}, kPropertyBox),
    Real("AccelAmount", 15),
    LongInt("NumAccelPoints", 10),
    Bool("StartEnabled", true),
};

constexpr std::uint32_t kMaxCells = 32767;  ///< in a row or column

/// The cells of a row that a modifier covers, without those at its ends.
struct CellRange {
    // Kept as floats so that a modifier far outside the grid leaves first at or above last,
    // instead of a number wrapped into 16 bits. PlaceModifier tests this before it converts them.
    float first, last;

    CellRange(float centre, float halfExtent, float gridHalfExtent, std::uint16_t cells) {
        const auto count = static_cast<float>(cells);
        // Maps a place relative to the grid's centre to a cell number from 0 to count. With a half
        // extent of 100 and 16 cells, -25 gives 75 * 16 / 200 = 6, and 25 gives 10. The half
        // extent must not be 0, which PlaceModifier sees to.
        const auto cellAt = [&](float place) { return (place + gridHalfExtent) * count / (2 * gridHalfExtent); };
        // Rounds outwards, so cells that are only touched count too: in that grid a modifier at 0
        // with half extent 30 spans 5.6 to 10.4 and gets 5 to 11. The limits keep the border out,
        // so one as wide as the grid gets 1 to 15.
        first = std::max(std::floor(cellAt(centre - halfExtent)), 1.0f);
        last = std::min(std::ceil(cellAt(centre + halfExtent)), count - 1);
    }
};

}  // namespace

// Settings of one wave maker. It works nothing out itself: a PolyGrid that names it reads these
// public fields and its position once, when all objects exist, so later changes to them don't
// reach the grid.
class PolyGridModifier : public LevelObject {
public:
    LTVector m_vDims;
    // The same defaults as in kModifierProperties, for a modifier that wasn't created from the
    // level.
    float m_fAcceleration = 15;
    std::uint16_t m_nPoints = 10;
    bool m_bOn = true;

    using LevelObject::GetPosition;

private:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        if (!isFromLevel) return;
        info.Read("Dims", m_vDims);
        info.Read("AccelAmount", m_fAcceleration);
        ReadValue(info, "NumAccelPoints", m_nPoints);
        info.Read("StartEnabled", m_bOn);
    }
};
REGISTER_CLASS(PolyGridModifier, kModifierProperties);

// A surface of water. OnPrecreate fills m_Surface from the properties; OnAllObjectsCreated adds
// the modifiers and packs the result for clients. The modifiers have to wait until then, since an
// object named here may be created after the grid.
class PolyGrid : public CClientSFX {
public:
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override {
        // The surface comes before the base class's own data in both directions. Save and Load
        // must keep the same order, or the reader would take one for the other.
        if (message == EngineMessage::Save) m_Surface.Write(*static_cast<MessageWriter*>(data));
        if (message == EngineMessage::Load) m_Surface.Read(*static_cast<MessageReader*>(data));
        return CClientSFX::EngineMessageFn(message, data, value);
    }

private:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override;
    void OnInitialUpdate() override {
        if (m_Surface.m_nCounts[0] >= 2 && m_Surface.m_nCounts[1] >= 2)
            g_pPhysics->SetDims(m_hObject, m_Surface.m_vDims);
    }
    void OnAllObjectsCreated() override;
    void PlaceModifier(std::size_t slot);

    WaterSurface m_Surface;
    // Names by slot. The same slot number picks the entry in m_Modifiers and the bit in
    // m_nModifiersOn.
    std::array<std::string, 4> m_sModifiers;
};
REGISTER_CLASS(PolyGrid, kGridProperties, MakePlugin<CPolyGridPlugin>);

void PolyGrid::OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) {
    // Assigned rather than added, so flags that were set before are dropped.
    info.flags = kFlagForClients | kFlagVisible;
    info.Read("Dims", m_Surface.m_vDims);
    std::array<LTVector, 2> colors;
    ReadValues(info, kColors, colors);
    // Packed into 16 bits, 5 for red, 6 for green and 5 for blue, so close shades become the same.
    std::ranges::transform(colors, m_Surface.m_nColors.begin(), PackRGB565);
    ReadValues(info, kValues, m_Surface.m_fValues);
    ReadValues(info, kTextures, m_Surface.m_Textures);
    ReadValues(info, kOptions, m_Surface.m_bOptions);
    ReadValues(info, kRates, m_Surface.m_nRates);
    ReadValues(info, kModifiers, m_sModifiers);

    std::array<std::uint32_t, 3> counts{};
    ReadValues(info, kCounts, counts);
    // Limits the two sides before they are narrowed to 16 bits: 40000 by 16 becomes 32767 by 16.
    // The third count, the startup frames, isn't limited and keeps its low 16 bits.
    if (counts[0] >= 2 && counts[1] >= 2) {
        for (std::size_t i = 0; i < 2; ++i) counts[i] = std::min(counts[i], kMaxCells);
    }
    std::ranges::transform(counts, m_Surface.m_nCounts.begin(),
                           [](std::uint32_t count) { return static_cast<std::uint16_t>(count); });

    std::string type;
    info.Read("PolyGridType", type);
    // Any text but "SWAMP", unknown ones included, counts as water.
    m_Surface.m_nType = FindChoice(kGridTypes, type) == 1;
}

void PolyGrid::OnAllObjectsCreated() {
    // Must come before the message is packed, as that takes m_Surface as it stands.
    for (std::size_t slot = 0; slot < m_sModifiers.size(); ++slot) PlaceModifier(slot);
    SetCreationMessage(Pack(SceneryKind::Water, m_hObject, m_Surface));
    SetNextUpdate(0, true);
}

void PolyGrid::PlaceModifier(std::size_t slot) {
    const std::string& name = m_sModifiers[slot];
    const auto* const modifier = name.empty() ? nullptr : FindObject<PolyGridModifier>(FindFirstObject(name));
    const LTVector& dims = m_Surface.m_vDims;
    // Written as a negated test so that NaN is turned away too. It keeps CellRange from dividing
    // by zero.
    if (!modifier || !(dims.x > 0 && dims.z > 0)) return;

    const LTRotation turn = GetRotation();
    // The conjugate of the grid's rotation undoes its turn, which puts the modifier's offset into
    // the grid's own axes: columns along x, rows along z. The modifier's own rotation plays no
    // part, and its size is taken along those same axes.
    const LTVector centre = RotateVector({-turn.x, -turn.y, -turn.z, turn.w}, modifier->GetPosition() - GetPosition());
    const CellRange columns(centre.x, modifier->m_vDims.x, dims.x, m_Surface.m_nCounts[0]);
    const CellRange rows(centre.z, modifier->m_vDims.z, dims.z, m_Surface.m_nCounts[1]);
    // Beside the grid nothing is left: with half extent 100 and 16 cells, a modifier at 150 with
    // half extent 20 gets 18 to 15, and its slot stays as it was.
    if (!(columns.first < columns.last && rows.first < rows.last)) return;

    const auto cell = [](float number) { return static_cast<std::uint16_t>(number); };
    m_Surface.m_Modifiers[slot] = {
        .m_fAcceleration = modifier->m_fAcceleration,
        .m_nPoints = modifier->m_nPoints,
        .m_nCells = {cell(columns.first), cell(rows.first), cell(columns.last), cell(rows.last)}};
    // One bit for each slot, so Modifier3 in slot 2 sets 4. A modifier that starts switched off is
    // still sent with its cells, only without its bit.
    if (modifier->m_bOn) m_Surface.m_nModifiersOn |= static_cast<std::uint8_t>(1u << slot);
}
