#include "world/camping_region.h"

#include "character/character_mgr.h"
#include "rules/round_mgr.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/object_list.h"
#include "shell/room_info.h"
#include "world/object_property.h"

namespace {

constexpr PropertyDef kProperties[] = {
    Vector("Dims", {}, kPropertyBox),  // x and z make the radius; it reaches up and down without end
    Text("Team", "TEAM_INDEX_BLACK_LIST", kPropertyChoices),
};

constexpr const char* kTeams[] = {"TEAM_INDEX_BLACK_LIST", "TEAM_INDEX_GLOBAL_RISK"};
constexpr PropertyChoices kChoices[] = {{"Team", kTeams}};

struct Damage_CampingRegion_Plugin : ChoicePlugin {
    Damage_CampingRegion_Plugin() : ChoicePlugin(kChoices) {}
};

constexpr float kUpdateInterval = 0.2f;

}  // namespace

/// Players of its team mustn't stay in it.
class Damage_CampingRegion : public BaseClass {
public:
    ~Damage_CampingRegion() override { std::erase(Damage_CampingRegionManager::GetInstance().m_Regions, m_hObject); }

    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override {
        if (message == EngineMessage::PreCreate) {
            BaseClass::EngineMessageFn(message, data, value);
            OnPrecreate(*static_cast<ObjectCreateInfo*>(data), value);
            return 1;
        }
        if (message == EngineMessage::InitialUpdate) {
            g_pServer->GetPosition(m_hObject, m_vCentre);
            g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
        } else if (message == EngineMessage::Update) {
            if (g_pRoundMgr && g_pRoundMgr->GetRoundInProgressFlag()) Update();
            g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
        }
        return BaseClass::EngineMessageFn(message, data, value);
    }

private:
    void OnPrecreate(ObjectCreateInfo& info, float kind) {
        Enter(Damage_CampingRegionManager::GetInstance().m_Regions, m_hObject);
        info.objectType = ObjectType::Plain;
        if (kind != kCreatedFromLevel) return;
        LTVector dims;
        info.Read("Dims", dims);
        m_fRadius = (dims.x + dims.z) / 2;
        m_nTeam = ReadChoice(info, "Team", kTeams, 1);
    }

    void Update() const {
        for (CCharacter* const character : g_pCharacterMgr->GetSlots()) {
            if (!character || !character->m_bAlive || !character->m_pCampingTracker ||
                g_pRoundMgr->m_TeamTable.GetTeamOfPlayer(character->tCharacterIndex) != m_nTeam)
                continue;
            Damage_CampingRecord& record = *character->m_pCampingTracker;
            record.SetInside(HorizontalDistanceSqr(m_vCentre, character->GetPosition()) <= m_fRadius * m_fRadius);
            if (const int damage = record.Update(); damage > 0)
                DamageStruct{.m_fDamageAmount = static_cast<float>(damage), .m_eDamageType = kDamageSuicide}.Send(
                    {}, character->m_hObject);
        }
    }

    LTVector m_vCentre;
    float m_fRadius = 0;
    int m_nTeam = 0;
};
REGISTER_CLASS(Damage_CampingRegion, kProperties, MakePlugin<Damage_CampingRegion_Plugin>);

Damage_CampingRegionManager& Damage_CampingRegionManager::GetInstance() {
    static Damage_CampingRegionManager manager;
    return manager;
}

bool Damage_CampingRegionManager::IsActive() const { return !m_Regions.empty() && GetGameType() != kGameTypeBigHead; }
