/*
 * Watches the living players of one team and hurts those who stay too long near a region. Each
 * region enters itself in the manager's list when it is created and leaves it when destroyed, and
 * IsActive answers from that list. While a round is in progress, a region tells the record of each
 * player concerned five times a second whether he is inside, then asks the record for the damage
 * due. The timing of warning and damage lies in the record, the geometry and the team here.
 */
#include "world/camping_region.h"

#include "character/character_mgr.h"
#include "character/damage_types.h"
#include "rules/round_mgr.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/object_list.h"
#include "shell/room_info.h"
#include "world/level_object.h"
#include "world/object_property.h"

namespace {

constexpr PropertyDef kProperties[] = {
    Vector("Dims", {}, kPropertyBox),  // x and z make the radius; it reaches up and down without end
    Text("Team", "TEAM_INDEX_BLACK_LIST", kPropertyChoices),
};

// The place of a name is the team number that IsFor compares, so the order matters.
constexpr const char* kTeams[] = {"TEAM_INDEX_BLACK_LIST", "TEAM_INDEX_GLOBAL_RISK"};
constexpr PropertyChoices kChoices[] = {{"Team", kTeams}};

struct Damage_CampingRegion_Plugin : ChoicePlugin {
    Damage_CampingRegion_Plugin() : ChoicePlugin(kChoices) {}
};

constexpr float kUpdateInterval = 0.2f;

}  // namespace

/// Players of its team mustn't stay in it.
class Damage_CampingRegion : public LevelObject {
public:
    ~Damage_CampingRegion() override { std::erase(Damage_CampingRegionManager::GetInstance().m_Regions, m_hObject); }

private:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        // Comes before the check of the origin, so that regions made during play count for
        // IsActive too.
        Enter(Damage_CampingRegionManager::GetInstance().m_Regions, m_hObject);
        if (!isFromLevel) return;
        LTVector dims;
        info.Read("Dims", dims);
        // The mean of both half sizes: dims of 400 and 200 in x and z give a radius of 300.
        m_fRadius = (dims.x + dims.z) / 2;
        m_nTeam = ReadChoice(info, "Team", kTeams, 1);
    }
    void OnInitialUpdate() override { g_pServer->SetNextUpdate(m_hObject, kUpdateInterval); }
    void OnUpdate() override {
        // The check for null also covers IsFor, which uses g_pRoundMgr without one.
        if (g_pRoundMgr && g_pRoundMgr->GetRoundInProgressFlag()) CheckTeam();
        g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
    }

    /// Other regions of the team look after the same records: who is in one of them only is never there for long.
    void CheckTeam() const {
        for (CCharacter* const character : g_pCharacterMgr->GetSlots()) {
            if (!character || !character->m_bAlive || !character->m_pCampingTracker || !IsFor(*character)) continue;
            Damage_CampingRecord& record = *character->m_pCampingTracker;
            // Squares are compared, which spares a root. The edge itself counts as inside.
            record.SetInside(HorizontalDistanceSqr(GetPosition(), character->GetPosition()) <= m_fRadius * m_fRadius);
            if (const int damage = record.Update(); damage > 0)
                DamageStruct{.m_fDamageAmount = static_cast<float>(damage), .m_eDamageType = kDamageSuicide}.Send(
                    {}, character->m_hObject);
        }
    }

    bool IsFor(const CCharacter& character) const {
        return g_pRoundMgr->m_TeamTable.GetTeamOfPlayer(character.tCharacterIndex) == m_nTeam;
    }

    float m_fRadius = 0;
    int m_nTeam = 0;
};
REGISTER_CLASS(Damage_CampingRegion, kProperties, MakePlugin<Damage_CampingRegion_Plugin>);

Damage_CampingRegionManager& Damage_CampingRegionManager::GetInstance() {
    static Damage_CampingRegionManager manager;
    return manager;
}

bool Damage_CampingRegionManager::IsActive() const { return !m_Regions.empty() && GetGameType() != kGameTypeBigHead; }
