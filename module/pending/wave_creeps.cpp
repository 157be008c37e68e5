// What air strikes and creeps tell the Wave rule's counters and its buffs.
#include "modes/wave/buff_manager.h"
#include "modes/wave/team_stats.h"

[[gnu::weak]] CBuffBase* CBuffManager::AddBuff(int, HOBJECT, HOBJECT, const void*, float, float, bool, float) {
    return nullptr;
}
[[gnu::weak]] bool CBuffManager::StopBuffById(std::uint32_t) { return false; }

[[gnu::weak]] WaveTeamStats& WaveTeamStats::GetInstance() {
    static WaveTeamStats stats;
    return stats;
}
[[gnu::weak]] void WaveTeamStats::AddStrikeCall(const CCharacter*) {}
[[gnu::weak]] int WaveTeamStats::GetBomberCount(int) const { return 0; }
[[gnu::weak]] void WaveTeamStats::AddDominatedCreep(int, int) {}
