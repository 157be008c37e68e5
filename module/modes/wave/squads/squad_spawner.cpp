/*
 * Sends one team's squads by the round's clock. AddRecord fills the table and sets the times;
 * Update then waits for the next time and for room in the team before Spawn makes a squad from
 * each record that has a respawn point. The count of living soldiers is kept from outside.
 */
#include "modes/wave/squads/squad_spawner.h"

#include "ai/level/map_tables.h"
#include "modes/wave/squads/ai_path.h"
#include "modes/wave/squads/squad_ai.h"
#include "rules/round_mgr.h"
#include "shell/capped_sum.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/numbers.h"

#include <limits>

namespace {

// Asked before a batch, not for each soldier: with 36 alive a whole batch still comes.
constexpr std::uint8_t kMostSoldiers = 37;  // of a team; then it waits

}  // namespace

void WaveSquadSpawner::AddRecord(const CWaveAIControlTable::TableData& record) {
    m_Records.push_back(record);
    m_nFirstSpawn = m_nNextSpawn = record.startValue;
    m_nInterval = TruncateToInt32(record.respawnTime);
}

void WaveSquadSpawner::BeginMatch() { m_nNextSpawn = m_nFirstSpawn; }

void WaveSquadSpawner::RaiseAliveCount() {
    if (m_nAlive < std::numeric_limits<std::uint8_t>::max()) ++m_nAlive;
}

void WaveSquadSpawner::LowerAliveCount() {
    // Below 0 the byte would wrap to 255, and the team would look full.
    if (m_nAlive > 0) --m_nAlive;
}

bool WaveSquadSpawner::CanSpawn() const { return m_nAlive < kMostSoldiers; }

void WaveSquadSpawner::Update() {
    const int now = TruncateToInt32(g_pRoundMgr->m_fRoundPlayTime);
    if (now < m_nNextSpawn || !CanSpawn()) return;
    Spawn();
    // Counted from now, not from the time that was planned. If squads were due at 35 but had room
    // only at 50, an interval of 30 brings the next at 80.
    m_nNextSpawn = CappedSum(now, m_nInterval);
}

void WaveSquadSpawner::Spawn() {
    struct NewSquad {
        WaveSquadAI* squad;
        const CWaveAIControlTable::TableData& record;
    };
    std::vector<NewSquad> squads;
    for (const CWaveAIControlTable::TableData& record : m_Records) {
        const WaveRespawnInfo* const point =
            g_pAIRespawnPointManager ? g_pAIRespawnPointManager->FindWaveRespawnInfo(record.index) : nullptr;
        if (!point) continue;
        const WaveAIPath* const path = WaveAIPath::Find(record.path);
        WaveSquadAI* const squad = WaveSquadAI::Create(
            point->m_vPosition, point->m_rRotation,
            {.team = record.team, .pathPoint = path ? path->m_hObject : HOBJECT{}, .size = point->m_nMemberCount});
        if (squad) squads.push_back({squad, record});
    }
    // The soldiers come after all squads of the batch have been made. One that fails is logged and
    // left out.
    for (const auto& [squad, record] : squads) {
        const int size = squad->m_nFormationSize;
        for (int member = 0; member < size; ++member) {
            if (auto* const soldier = WaveCreateAIObject(record, record.groupIndex, member, m_bCountPlayerKills))
                squad->AddMember(*soldier);
            else
                PrintLog(PrintLevel::Error, "[WAVE] AI Create Object NULL!");
        }
        squad->RemoveIfEmpty();
    }
    // Flips after the whole batch, so its soldiers share one value, and only if a squad came at
    // all.
    if (!squads.empty()) m_bCountPlayerKills = !m_bCountPlayerKills;
}
