/*
 * Reads the side and team of a cover place from its map properties and answers whether a soldier
 * may take it. The properties arrive with PreCreate; AllObjectsCreated empties the place and marks
 * its kind. Occupancy is judged when asked, by comparing the handles that the point and the
 * soldier hold of each other. A small model class for showing formations is registered here too.
 */
#include "modes/wave/soldiers/attack_point.h"

#include "modes/wave/soldiers/soldier.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "shell/room_info.h"
#include "world/object_property.h"

#include <algorithm>

namespace {

constexpr PropertyDef kProperties[] = {
    Text("AttackSide", "Left", kPropertyChoices),
    Text("Team", "TEAM_INDEX_BLACK_LIST", kPropertyChoices),
};
// The order matters: an index here plus one is the value in AIAttackPoint::Side.
constexpr const char* kSides[] = {"Left", "Right", "Stand"};
// The order matters here too: the index is the team number, and the third entry, index 2, is
// kBothTeams.
constexpr const char* kTeams[] = {"TEAM_INDEX_BLACK_LIST", "TEAM_INDEX_GLOBAL_RISK", "TEAM_INDEX_NONE"};
constexpr PropertyChoices kChoices[] = {{"AttackSide", kSides}, {"Team", kTeams}};
constexpr int kBothTeams = 2;

struct AttackPointPlugin : ChoicePlugin {
    AttackPointPlugin() : ChoicePlugin(kChoices) {}
};

}  // namespace

REGISTER_CLASS(AIAttackPoint, kProperties, MakePlugin<AttackPointPlugin>);

std::uint32_t AIAttackPoint::EngineMessageFn(EngineMessage message, void* data, float value) {
    if (message == EngineMessage::PreCreate) {
        auto& info = *static_cast<ObjectCreateInfo*>(data);
        info.flags = kFlagTouch;
        constexpr int kUnknown = -1;
        // Left has index 0 and becomes kLeft, 1. An unknown text gives -1 and so becomes kNoSide,
        // 0.
        m_eSide = static_cast<Side>(ReadChoice(info, "AttackSide", kSides, kUnknown) + 1);
        m_nTeam = ReadChoice(info, "Team", kTeams, kUnknown);
    } else if (message == EngineMessage::AllObjectsCreated) {
        Release();
        g_pCommon->SetFlags(m_hObject, FlagWord::Kind, kKindAttackPoint, kKindAttackPoint);
    }
    return BaseClass::EngineMessageFn(message, data, value);
}

bool AIAttackPoint::IsFree() const {
    const auto* const soldier = FindObject<AIServerObject_Wave>(m_hOccupant);
    // Both sides must agree. A soldier who has since taken another point no longer blocks this
    // one, even if nobody called Release.
    return !soldier || !soldier->m_bAlive || soldier->m_hAttackPoint != m_hObject;
}

// An unknown team is stored as -1, which matches neither team 0 nor team 1.
bool AIAttackPoint::IsForTeam(int team) const { return m_nTeam == team || m_nTeam == kBothTeams; }

/// A marker that shows where a formation stands. Only a debugger makes one.
class FormationDebug : public BaseClass {
public:
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override {
        if (message == EngineMessage::PreCreate) {
            auto& info = *static_cast<ObjectCreateInfo*>(data);
            info.objectType = ObjectType::Model;
            info.flags = 0x2806001;
            info.flags2 = 0x280;
            info.scale = {5, 5, 5};
            info.modelFile = "Models/weapons/c4-setup.ltb";
            info.skins = {"ModelTextures/weapons/l-c4.dtx", "ModelTextures/weapons/l-c4-disp.dtx"};
        }
        return BaseClass::EngineMessageFn(message, data, value);
    }
};
REGISTER_CLASS(FormationDebug);
