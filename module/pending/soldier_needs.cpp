/*
 * Supplies weak Wave answers with neutral numbers: default growth, 100 AI health, unscaled damage
 * and no super team. Both singletons are built on first use.
 */
#include "modes/wave/object_sets.h"
#include "modes/wave/soldier.h"
#include "modes/wave/target_rules.h"
#include "modes/wave/team_stats.h"
#include "shell/globals.h"

[[gnu::weak]] WaveTeamStats& WaveTeamStats::GetInstance() {
    static WaveTeamStats stats;
    return stats;
}
[[gnu::weak]] bool IsWaveTeamSuper(int) { return false; }
[[gnu::weak]] const WaveGrowth& WaveTeamStats::GetGrowthRecord(int, bool) const { return m_DefaultGrowth; }
[[gnu::weak]] int WaveTeamStats::GetAIHealth(int, bool) const { return 100; }
[[gnu::weak]] float WaveTeamStats::ScaleDamage(float damage, int) const { return damage; }
[[gnu::weak]] void WaveTeamStats::AddBomberCall(CCharacter*) {}
[[gnu::weak]] WaveObjectSets& WaveObjectSets::GetInstance() {
    static WaveObjectSets sets;
    return sets;
}
// A target is valid whenever the server finds an object for its handle; team and kind play no
// part.
[[gnu::weak]] bool WaveObjectSets::IsValidTarget(HOBJECT object) const { return g_pServer->ObjectOf(object); }
// World models are the one object type that blocks sight.
[[gnu::weak]] bool IsWallForSight(HOBJECT object) { return g_pCommon->TypeOf(object) == ObjectType::WorldModel; }
