/*
 * Tells clients which occluders and render groups belong to a volume. OnPrecreate collects both
 * kinds from the level's texts into m_Volume, and OnInitialUpdate packs that into the creation
 * message. The message is packed from m_Volume as it stands then, so the lists must be complete by
 * that time.
 */
#include "data/text_values.h"
#include "protocol/scenery.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "world/level_object.h"
#include "world/object_property.h"

constexpr PropertyDef kProperties[] = {
    Bool("Visible", false, 0x1), Bool("Solid", false, 0x1), Bool("Rayhit", false, 0x1), Bool("Gravity", false, 0x1),
    Text("OccluderName1"),       Text("OccluderName2"),     Text("OccluderName3"),      Text("OccluderName4"),
    Text("OccluderName5"),       Text("OccluderName6"),     Text("OccluderName7"),      Text("OccluderName8"),
    Text("OccluderName9"),       Text("OccluderName10"),    Text("RenderGroup1"),       Text("RenderGroup2"),
    Text("RenderGroup3"),        Text("RenderGroup4"),      Text("RenderGroup5"),       Text("RenderGroup6"),
    Text("RenderGroup7"),        Text("RenderGroup8"),      Text("RenderGroup9"),       Text("RenderGroup10"),
    Text("RenderGroup11"),       Text("RenderGroup12"),     Text("RenderGroup13"),      Text("RenderGroup14"),
    Text("RenderGroup15"),       Text("RenderGroup16"),     Text("RenderGroup17"),      Text("RenderGroup18"),
    Text("RenderGroup19"),       Text("RenderGroup20"),
};

/// Hides render groups from clients that are inside. Gaps and unknown names are left out.
class DynamicOccluderVolume : public LevelObject {
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        SetupVolumeBrushRecord(info);
        // Without level texts both lists stay empty, yet the volume still gets its creation
        // message.
        if (!isFromLevel) return;
        // Goes through the property table itself, so another numbered name added there is read
        // without a change here. The type test skips the Bool entries, and a text whose name
        // doesn't start with RenderGroup is taken for an occluder.
        for (const PropertyDef& property : kProperties) {
            const std::string_view name = property.name;
            std::string value;
            if (property.type != PropertyType::String || !info.Read(name, value) || value.empty()) continue;
            // A group goes out as one byte, so of a larger number only the low 8 bits count: 300
            // would become 44.
            if (name.starts_with("RenderGroup"))
                m_Volume.m_RenderGroups.push_back(static_cast<std::uint8_t>(ParseInt(value)));
            else if (const std::optional<std::uint32_t> occluder = g_pServer->OccluderNumber(value))
                m_Volume.m_Occluders.push_back(*occluder);
        }
    }
    void OnInitialUpdate() override {
        g_pCommon->SetFlags(m_hObject, FlagWord::User, 1, 1);
        SetCreationMessage(Pack(MSG_SC_DYNAMICOCCLUDER_DATA, m_Volume));
    }

    DynamicOccluders m_Volume;
};
REGISTER_CLASS(DynamicOccluderVolume, kProperties);
