/*
 * Runs the spawners of the two teams and the soldiers' share of each frame. Create makes both
 * spawners for a world, BeginMatch sets them back for a match, and Release drops them. The
 * counters reach a spawner through GetSpawner, and the spawner holds back new squads by that
 * count.
 */
#include "modes/wave/squads/squad_pair.h"

#include "ai/manager/object_manager.h"
#include "modes/wave/object_sets.h"
#include "modes/wave/soldiers/soldier.h"
#include "modes/wave/squads/squad_spawner.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/object_list.h"

WaveSquadPair& WaveSquadPair::GetInstance() {
    static WaveSquadPair pair;
    return pair;
}

WaveSquadPair::WaveSquadPair() = default;
WaveSquadPair::~WaveSquadPair() = default;

void WaveSquadPair::Create() {
    for (auto& squad : m_pSquad) squad = std::make_unique<WaveSquadSpawner>();
    m_bGameOver = false;
}

void WaveSquadPair::Release() { m_pSquad = {}; }

void WaveSquadPair::BeginMatch() {
    m_bGameOver = false;
    for (const auto& squad : m_pSquad)
        if (squad) squad->BeginMatch();
}

void WaveSquadPair::RemoveSoldiers() {
    WaveObjectSets::GetInstance().RemoveSquads();
    ForEachWaveSoldier([](AIServerObject_Wave& soldier) { g_pAIServerObjectManager->DeleteAIObject(soldier); });
}

void WaveSquadPair::Update(AIServerObjectManager& manager) {
    manager.ForEachWaveAIObject();
    // After the end of a game only the dead are still dealt with; no squads come and nobody
    // respawns.
    if (m_bGameOver) return manager.UpdateDeadAIObjects();
    // Create and Release treat both spawners alike, so the first one answers for the two.
    if (!m_pSquad[0] || g_pRoundMgr->m_bRoundClockStopped) return;
    for (const auto& squad : m_pSquad) squad->Update();
    manager.UpdateControlRespawn();
    manager.UpdateRespawnDelayTimeList();
    manager.UpdateDeadAIObjects();
    manager.UpdateJoinedPlayers();
    manager.FlushPendingAIAdds();
}

void WaveSquadPair::OnSquadCounter(int team) {
    if (WaveSquadSpawner* const squad = GetSpawner(team != 0)) squad->RaiseAliveCount();
}

void WaveSquadPair::OnSquadMemberEvent(HOBJECT object) {
    const auto* const soldier = FindObject<AIServerObject_Wave>(object);
    // The team is read from the soldier, so he must still be found when he leaves; otherwise the
    // count stays as it is.
    if (WaveSquadSpawner* const squad = soldier ? GetSpawner(soldier->m_nTeam != 0) : nullptr) squad->LowerAliveCount();
}

WaveSquadSpawner* WaveSquadPair::GetSpawner(int team) const {
    return team == 0 || team == 1 ? m_pSquad[team].get() : nullptr;
}
