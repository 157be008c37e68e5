/*
 * Links the points of squad paths by name. Names and rates are read from the level's properties
 * while a point is being created; the names become handles only once all objects exist, since a
 * point may name one created after it. Points made outside the level skip the reading and keep the
 * default rates.
 */
#include "modes/wave/squads/ai_path.h"

#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/object_list.h"
#include "shell/utils.h"
#include "world/object_property.h"

namespace {

constexpr PropertyDef kProperties[] = {
    Text("Index", "", kPropertyFile),  // only shown
    Text("NextPath1", "", kPropertyObject),
    Text("NextPath2", "", kPropertyObject),
    Real("Probability1", 0.5f),
    Real("Probability2", 0.5f),
};
constexpr std::size_t kPathNameLength = 259;

}  // namespace

REGISTER_CLASS(WaveAIPath, kProperties);

WaveAIPath* WaveAIPath::Find(std::string_view name) { return FindObject<WaveAIPath>(FindFirstObject(name)); }

WaveAIPath* WaveAIPath::Find(std::string_view name, HOBJECT asker) {
    const HOBJECT object = FindObjectByName(name, asker);
    auto* const point = FindObject<WaveAIPath>(object);
    // Only an object of another class is reported. A name that finds nothing gives null without a
    // message.
    if (object && !point)
        PrintLog(PrintLevel::Error, "%s: \"%s\" is no WaveAIPath", g_pServer->ObjectName(asker), name);
    return point;
}

void WaveAIPath::OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) {
    info.objectType = ObjectType::Plain;
    if (!isFromLevel) return;
    ReadText(info, "NextPath1", m_strNextPoints[0], kPathNameLength);
    ReadText(info, "NextPath2", m_strNextPoints[1], kPathNameLength);
    info.Read("Probability1", m_afRate[0]);
    info.Read("Probability2", m_afRate[1]);
}

void WaveAIPath::OnAllObjectsCreated() {
    // Names that aren't found are left out, so the list can be shorter than two and its first
    // entry can come from NextPath2.
    for (const std::string& name : m_strNextPoints)
        if (const WaveAIPath* const point = Find(name, m_hObject)) m_NextPoints.push_back(point->m_hObject);
}
