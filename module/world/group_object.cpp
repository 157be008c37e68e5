// Groups of level objects: what one receives goes to each of its members, so that one trigger can drive many.
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "world/object_property.h"

#include <array>
#include <string>
#include <utility>
#include <vector>

namespace {

constexpr std::size_t kMaxMembers = 30;
constexpr std::size_t kMemberNameLength = 31;

constexpr const char* kMembers[kMaxMembers] = {"Object1",  "Object2",  "Object3",  "Object4",  "Object5",  "Object6",
                                               "Object7",  "Object8",  "Object9",  "Object10", "Object11", "Object12",
                                               "Object13", "Object14", "Object15", "Object16", "Object17", "Object18",
                                               "Object19", "Object20", "Object21", "Object22", "Object23", "Object24",
                                               "Object25", "Object26", "Object27", "Object28", "Object29", "Object30"};

constexpr auto kProperties = [] {
    std::array<PropertyDef, kMaxMembers> properties;
    for (std::size_t i = 0; i < kMaxMembers; ++i) properties[i] = Text(kMembers[i], "", kPropertyObject);
    return properties;
}();

}  // namespace

class CGroupObject : public BaseClass {
public:
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override {
        const std::uint32_t result = BaseClass::EngineMessageFn(message, data, value);
        if (message == EngineMessage::PreCreate && value == kCreatedFromLevel)
            ReadProp(*static_cast<ObjectCreateInfo*>(data));
        else if (message == EngineMessage::AllObjectsCreated)
            for (const std::string& name : m_Names) m_Members.push_back(FindObjectByName(name, m_hObject));
        return result;
    }

    /// A member may be a group that this one belongs to: a message that comes back goes no further.
    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override {
        if (std::exchange(m_bPassing, true)) return 1;
        for (const HOBJECT member : m_Members) g_pServer->SendToObject(message, sender, member);
        m_bPassing = false;
        return 1;
    }

private:
    /// The list ends at the first property without a name.
    void ReadProp(ObjectCreateInfo& info) {
        info.modelFile = info.name.substr(0, 127);  // the level keeps its brushes by name
        for (const char* const property : kMembers) {
            std::string name;
            ReadText(info, property, name, kMemberNameLength);
            if (name.empty()) break;
            m_Names.push_back(name);
        }
    }

    std::vector<std::string> m_Names;
    std::vector<HOBJECT> m_Members;
    bool m_bPassing = false;
};
REGISTER_CLASS(CGroupObject, kProperties);
