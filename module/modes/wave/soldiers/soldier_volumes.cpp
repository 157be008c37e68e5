// Volumes that guide the soldiers of a level, and its players.

#include "ai/states/state_steps.h"
#include "character/find_character.h"
#include "character/senders.h"
#include "modes/wave/object_sets.h"
#include "modes/wave/replication.h"
#include "modes/wave/soldiers/soldier.h"
#include "modes/wave/squads/squad_ai.h"
#include "protocol/object_messages.h"
#include "shell/choices.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "world/object_property.h"
#include "world/volume.h"

#include <algorithm>
#include <set>

namespace {

// Makes volumes act on those who enter them: one sets the lane of a squad, one tells a fighter in
// which attack area he is, one sends a player a hint. In each class ReadProp takes the settings
// from the level, CanEnter picks who counts and OnEnter does the work. The first two also use
// KeepInside to let go of objects that are no longer valid targets. Choices are turned into
// numbers by their place in a list, so the order of the strings matters.
constexpr PropertyDef kLineProperties[] = {
    Vector("Dims", {}, kPropertyBox),
    Text("LineType", "None", kPropertyChoices),
};
constexpr PropertyDef kAttackProperties[] = {
    Vector("Dims", {}, kPropertyBox),
    Text("ExceptAttackVolum", "", kPropertyObject),  // soldiers in here leave those in there alone
};
constexpr PropertyDef kGuideProperties[] = {
    Text("Team", "GR_TEAM", kPropertyChoices),
    Text("MessageType", "None", kPropertyChoices),
};

// The order must match kTeams in GuideVolume::ReadProp.
constexpr const char* kGuideTeams[] = {"GR_TEAM", "BL_TEAM", "ANY_TEAM"};
// "None" has to stay first: ReadProp takes one off the place, so "None" becomes kNoMessage,
// "FirstTeamTower" 0 and "GetCarePackage" 3.
constexpr const char* kGuideMessages[] = {"None", "FirstTeamTower", "FirstEnemyTower", "GetMortar", "GetCarePackage"};
constexpr PropertyChoices kLineChoices[] = {{"LineType", kLineTypes}};
constexpr PropertyChoices kGuideChoices[] = {{"Team", kGuideTeams}, {"MessageType", kGuideMessages}};

struct AILineVolumePlugIn : ChoicePlugin {
    AILineVolumePlugIn() : ChoicePlugin(kLineChoices) {}
};
struct GuideVolumePlugin : ChoicePlugin {
    GuideVolumePlugin() : ChoicePlugin(kGuideChoices) {}
};

constexpr std::size_t kVolumeNameLength = 255;

}  // namespace

/// Tells squads on which lane they are.
class AILineVolume : public WaveVolume {
    void ReadProp(ObjectCreateInfo& info) override {
        WaveVolume::ReadProp(info);
        std::string line;
        info.Read("LineType", line);
        // A text that isn't in the list counts as the first line type.
        m_nLineType = std::max(FindChoice(kLineTypes, line), 0);
    }
    bool CanEnter(HOBJECT object) override { return IsObjectOfClass("AIServerObject_Wave", object); }
    bool KeepInside(HOBJECT object) override { return WaveObjectSets::GetInstance().IsValidTarget(object); }
    void OnEnter(HOBJECT object, float /*force*/) override {
        const auto* const soldier = FindObject<AIServerObject_Wave>(object);
        // One soldier is enough to set the lane for his whole squad, and the volume entered last
        // wins.
        if (WaveSquadAI* const squad = soldier ? soldier->GetSquad() : nullptr) squad->SetLineType(m_nLineType);
    }

    int m_nLineType = 0;  ///< place in kLineTypes
};
REGISTER_CLASS(AILineVolume, kLineProperties, MakePlugin<AILineVolumePlugIn>);

/// An area of fights: soldiers only attack each other inside the same one.
class AIMidAttackVolume : public WaveVolume {
    void ReadProp(ObjectCreateInfo& info) override {
        WaveVolume::ReadProp(info);
        // The level name of the volume is the name of the area, and ExceptAttackVolum refers to
        // another one by such a name.
        m_strName = info.name;
        ReadText(info, "ExceptAttackVolum", m_strExcept, kVolumeNameLength);
    }
    bool CanEnter(HOBJECT object) override {
        return HasObjectKindFlags(kKindMonster, object) || HasObjectKindFlags(kKindPlayer, object);
    }
    bool KeepInside(HOBJECT object) override { return WaveObjectSets::GetInstance().IsValidTarget(object); }
    void OnEnter(HOBJECT object, float /*force*/) override {
        MessageWriter message = Pack(kObjectMessageAttackAreaEntered);
        // The receiver has to read the two names in this order.
        message.WriteString(m_strName);
        message.WriteString(m_strExcept);
        g_pServer->SendToObject(message, object, object);
    }
    void OnLeave(HOBJECT object) override {
        // Carries no name, so a fighter who leaves one of two overlapping areas can't tell which
        // one is meant; OnUpdate makes up for that.
        g_pServer->SendToObject(Pack(kObjectMessageAttackAreaLeft), object, object);
    }
    void OnUpdate() override {
        WaveVolume::OnUpdate();
        // Without a name a fighter's area would stay empty, and he would be entered anew in each
        // update.
        if (m_strName.empty()) return;
        for (const HOBJECT object : m_Inside) {  // who has left the area beside this one knows of none
            const CCharacter* const fighter = FindFighter(object);
            // Say he stands in A, enters B and leaves B again: his area is empty then, although A
            // still holds him. The next update of A sends him its names once more.
            if (fighter && fighter->m_strMidAttackVolume.empty()) OnEnter(object, 0);
        }
    }

    std::string m_strName;
    std::string m_strExcept;
};
REGISTER_CLASS(AIMidAttackVolume, kAttackProperties);

/// Gives each player of a team a hint, once.
class GuideVolume : public WaveVolume {
    enum Team : int { kTeam0 = 0, kTeam1 = 1, kAnyTeam = 3 };

    void ReadProp(ObjectCreateInfo& info) override {
        // "GR_TEAM" at place 0 gives 1, "BL_TEAM" gives 0 and "ANY_TEAM" gives 3. These numbers
        // are compared with m_TeamIndex and sent to the client.
        constexpr Team kTeams[] = {kTeam1, kTeam0, kAnyTeam};  // by place in kGuideTeams
        WaveVolume::ReadProp(info);
        m_nTeam = kTeams[ReadChoice(info, "Team", kGuideTeams, 0)];
        m_nMessage = ReadChoice(info, "MessageType", kGuideMessages, 0) - 1;
    }
    bool CanEnter(HOBJECT object) override {
        const PlayerReplicationInfo* const player =
            FindCharacterById(object) ? FindPlayerReplicationInfo(object) : nullptr;
        // Whoever is in m_Guided can't enter again, which is what limits the hint to one per
        // player and volume. A volume without a message lets nobody in.
        return m_nMessage != kNoMessage && player && (m_nTeam == kAnyTeam || player->m_TeamIndex == m_nTeam) &&
               !m_Guided.contains(object);
    }
    void OnEnter(HOBJECT object, float /*force*/) override {
        MessageWriter message = Pack(MSC_SC_GUIDE_MESSAGE);
        message.WriteBits(static_cast<std::uint32_t>(m_nTeam), 32);
        message.WriteBits(static_cast<std::uint32_t>(m_nMessage), 32);
        if (IsPlayerObject(object)) SendToPlayer(message, object, Delivery::Unreliable);
        // Remembered whether or not the unreliable message arrives, so a lost hint isn't repeated.
        m_Guided.insert(object);
    }

    static constexpr int kNoMessage = -1;
    int m_nTeam = kTeam1;
    int m_nMessage = kNoMessage;
    // Nothing here takes a handle out again, so it lasts as long as the volume.
    std::set<HOBJECT> m_Guided;
};
REGISTER_CLASS(GuideVolume, kGuideProperties, MakePlugin<GuideVolumePlugin>);
