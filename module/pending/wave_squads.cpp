/*
 * Weakly lets a squad spawner be built and destroyed with default behaviour while it spawns no
 * squads and counts no living members.
 */
#include "modes/wave/squad_spawner.h"

[[gnu::weak]] WaveSquadSpawner::WaveSquadSpawner() = default;
[[gnu::weak]] WaveSquadSpawner::~WaveSquadSpawner() = default;
[[gnu::weak]] void WaveSquadSpawner::Init(int team) {}
[[gnu::weak]] void WaveSquadSpawner::BeginMatch() {}
[[gnu::weak]] void WaveSquadSpawner::Update() {}
[[gnu::weak]] void WaveSquadSpawner::RaiseAliveCount() {}
[[gnu::weak]] void WaveSquadSpawner::LowerAliveCount() {}
