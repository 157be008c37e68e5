/*
 * Turns each ladder volume into a widened box in a shared table, against which points are tested,
 * and tells clients the volume's own size. Dims come at PreCreate and the position at
 * InitialUpdate, so the entry is made at the latter. Single entries can't be removed: without
 * Reset the ladders of the world before would still count.
 */
#include "ai/level/ladder_area.h"

#include "protocol/world.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "world/level_object.h"

#include <algorithm>

namespace {

constexpr PropertyDef kProperties[] = {
    Text("Target", "", kPropertyObject),  // for the level editor
    Vector("Dims", {}, kPropertyBox),
};

// Added to the half extents, so it counts on both sides: 50 becomes 350 from the centre.
constexpr LTVector kMargin{300, 300, 300};

}  // namespace

class AIVolumeLadder : public BaseClass {
public:
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override {
        if (message == EngineMessage::PreCreate) {
            // The base class goes first, so that the settings of OnPrecreate have the last word.
            BaseClass::EngineMessageFn(message, data, value);
            OnPrecreate(*static_cast<ObjectCreateInfo*>(data), value);
            return 1;
        }
        if (message == EngineMessage::Touch) return 1;
        if (message == EngineMessage::InitialUpdate) Register();
        return BaseClass::EngineMessageFn(message, data, value);
    }

private:
    void OnPrecreate(ObjectCreateInfo& info, float kind) {
        info.objectType = ObjectType::Plain;
        info.flags = kBodilessFlags;
        if (kind != kCreatedFromLevel) return;
        info.modelFile = info.name.substr(0, 127);  // the level keeps its brushes by name
        info.Read("Dims", m_vDims);
    }

    void Register() const {
        // Clients get the plain extents and the rotation; the table gets neither the rotation nor
        // a handle.
        GAMEPROTO_SC_LADDERAREA message{.m_hObject = m_hObject, .m_vHalfExtents = m_vDims};
        g_pServer->GetPosition(m_hObject, message.m_vPosition);
        g_pServer->GetRotation(m_hObject, message.m_rRotation);
        g_pServer->SetCreationMessage(m_hObject, Pack(MSG_SC_LADDERAREA, message));
        g_pLadderAreaTable->Add(message.m_vPosition, m_vDims);
    }

    LTVector m_vDims;
};
REGISTER_CLASS(AIVolumeLadder, kProperties);

void LadderAreaTable::Reset() { m_Areas.clear(); }

void LadderAreaTable::Add(const LTVector& position, const LTVector& halfExtents) {
    m_Areas.push_back(BoxAround(position, halfExtents + kMargin));
}

bool LadderAreaTable::IsInLadderArea(const LTVector& point) const {
    return std::ranges::any_of(m_Areas,
                               [&](const Box& area) { return IsPointInBox(point, area.minimum, area.maximum); });
}
