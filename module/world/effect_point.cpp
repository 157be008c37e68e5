/*
 * Sorts the effect points of a level and tells clients which effects to start or end. On its first
 * update a point goes by the beginning of its name into the burrow map or the general list, or
 * gets a creation message of its own. Both collections send their points' data to clients, and
 * later messages name a point just by a number.
 */
#include "world/effect_point.h"

#include "ai/level/event_actions.h"
#include "data/text_values.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/senders.h"
#include "world/level_object.h"

namespace {

/// Variants of an event that shows an effect.
enum EffectEvent : std::int32_t { kStart = 2003, kStartRepeating = kEffectRepeating, kEnd = 2005 };

}  // namespace

/// What it is for is said by how its name begins.
class EffectPoint : public LevelObject {
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        info.flags = kBodilessFlags;
        if (isFromLevel) info.modelFile = info.name;  // clients know it by that
    }

    void OnInitialUpdate() override {
        // Lower case makes the tests below work however the level spells the name.
        const std::string name = ToLowerCopy(g_pServer->ObjectName(m_hObject));
        if (name.starts_with("burrow")) {
            const std::size_t separator = name.find('_');
            // The number follows the first underscore: "Burrow_12" registers burrow 12, and a name
            // without an underscore is left out.
            if (separator != std::string::npos)
                g_pBurrowEffectMap->Register(ParseInt(std::string_view(name).substr(separator + 1)), m_hObject);
        } else if (name.starts_with("nodeath")) {
            MessageWriter message = Pack(MSG_SC_NODEATH_EFFECTPOINT);
            message.WriteDirection(GetPosition());
            SetCreationMessage(message);
        } else if (!name.starts_with("door")) {  // doors look for theirs by themselves
            g_pEffectPointList->Register(m_hObject);
        }
    }
};
REGISTER_CLASS(EffectPoint);

void EffectPointList::SendPointData() { m_Points.SendPointData(MSG_SC_EVENT_EFFECT_DATA); }

// False means that there is no event or no point of that name. A variant outside the range sends
// nothing but still gives true, as the point was found.
bool EffectPointList::StartEffect(const AIEventInfo* event, HCLIENT client) {
    const int index = event ? FindIndex(event->m_strParam[0]) : -1;
    if (index < 0) return false;
    if (event->m_nParam < kStart || event->m_nParam > kEnd) return true;
    SendToClient(Pack(MSG_SC_EVENT_START_EFFECT,
                      GAMEPROTO_SC_EVENT_EFFECT{.m_bStart = event->m_nParam != kEnd,
                                                .m_bSecond = event->m_nParam == kStartRepeating,
                                                .m_nIndex = static_cast<std::uint8_t>(index),
                                                .m_nNumber = static_cast<std::uint16_t>(event->m_nEventID)}),
                 client);
    return true;
}

void BurrowEffectMap::Register(int burrow, HOBJECT point) {
    // The first point of a burrow stays; later ones with the same number are ignored.
    if (m_Points.contains(burrow) || !HasRoomForPoint(m_Points.size(), point)) return;
    GAMEPROTO_SC_POINT_DATA::Point& data = m_Points[burrow] = GetMarkedPoint(point);
    // Clients get the number in 8 bits, so burrows have to lie between 0 and 255 to be told apart.
    data.m_nValue = static_cast<std::uint8_t>(burrow);
}

void BurrowEffectMap::SendPointData() {
    if (m_Points.empty()) return;
    GAMEPROTO_SC_POINT_DATA message;
    for (const auto& [burrow, point] : m_Points) message.m_Points.push_back(point);
    SendToClient(Pack(MSG_SC_BURROW_EFFECT_DATA, message), {});
}

// The index is the burrow's number, as in the data sent by SendPointData, and not a place in a
// list.
void SendBurrowStartEffect(bool start, bool second, int burrow, std::uint16_t number) {
    SendToClient(
        Pack(MSG_SC_BURROW_START_EFFECT, GAMEPROTO_SC_EVENT_EFFECT{.m_bStart = start,
                                                                   .m_bSecond = second,
                                                                   .m_nIndex = static_cast<std::uint8_t>(burrow),
                                                                   .m_nNumber = number}),
        {});
}
