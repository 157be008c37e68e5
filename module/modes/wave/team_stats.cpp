/*
 * Keeps the members, average level, soldier strength and counters of both teams. A change of
 * members leads to a new average level, and UpdateGrowth turns that into health and damage by
 * asking the script, though only when the level differs from the one it has. The rates of team
 * buffs are kept apart and applied when health or damage is asked for, so a buff can end without
 * spoiling the base values. Team numbers from callers pass FindTeam, and for an unknown one
 * nothing changes and the getters answer defaults. Reset has to run before the rest, as it reads
 * the first growth.
 */
#include "modes/wave/team_stats.h"

#include "character/character.h"
#include "modes/wave/replication.h"
#include "modes/wave/soldiers/soldier.h"
#include "modes/wave/strikes/air_support.h"
#include "rules/player_records.h"
#include "rules/rule_selector.h"
#include "script/script_host.h"
#include "shell/map_kinds.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

// Caps the growth only: a team with an average level of 27 gets soldiers of level 20, while
// GetTeamLevel still answers 27.
constexpr int kHighestGrowth = 20;

/// The script's soldiers for a level.
WaveGrowth ReadGrowth(int level) {
    // Has to come before the reads below, which fetch what the script has set for this level.
    CallScriptFunction("SetAIGrowData", level);
    WaveGrowth growth{.m_nLevel = level};
    GetScriptFloat("AIGrowAttackDamage", growth.m_fDamage);
    GetScriptInt("AIGrowHP", growth.m_nHP);
    // Doubles health but not damage. MakeSuper starts from this result, so super soldiers get the
    // doubled health as well.
    if (GetCurrentMapKind() == kMapKindOneWay) growth.m_nHP *= 2;
    return growth;
}

int Scale(int health, float rate) {
    const auto whole = static_cast<double>(health);
    return TruncateToInt32(whole * rate + whole);
}

// Damage of 40 with a rate of 0.5 becomes 60. The level stays 0 here, so only m_Growth can tell
// which level was read last.
WaveGrowth MakeSuper(const WaveGrowth& growth) {
    float healthRate = 0, damageRate = 0;
    GetScriptFloat("SuperAI_HPRate", healthRate);
    GetScriptFloat("SuperAI_DamageRate", damageRate);
    return {.m_nHP = Scale(growth.m_nHP, healthRate), .m_fDamage = growth.m_fDamage * damageRate + growth.m_fDamage};
}

}  // namespace

WaveTeamStats& WaveTeamStats::GetInstance() {
    static WaveTeamStats stats;
    return stats;
}

void WaveTeamStats::Reset() {
    m_Team = {};
    // A fresh team has average level 1 but growth level 0, so both calls read the script. Neither
    // needs m_DefaultGrowth, which is therefore free to come last.
    UpdateGrowth(0);
    UpdateGrowth(1);
    m_byStrikeCalls = {};
    m_DefaultGrowth = ReadGrowth(1);
}

// --- Players

void WaveTeamStats::AddMember(const PlayerReplicationInfo& player) {
    Team* const team = FindTeam(player.m_TeamIndex);
    if (!team) return;
    // A player who is added twice is kept once, or his level would weigh double. The average is
    // worked out again in either case.
    if (!std::ranges::count(team->m_Members, player.m_hPlayer)) team->m_Members.push_back(player.m_hPlayer);
    RecomputeTeamLevel(player.m_TeamIndex);
}

void WaveTeamStats::RemoveMember(const PlayerReplicationInfo& player) {
    // He may have changed sides since he came in.
    for (int team = 0; team < 2; ++team)
        if (std::erase(m_Team[team].m_Members, player.m_hPlayer)) RecomputeTeamLevel(team);
}

void WaveTeamStats::ForgetMembers() {
    // The average level and the growth stay as they are until the next recompute.
    for (Team& team : m_Team) team.m_Members.clear();
}

void WaveTeamStats::RecomputeTeamLevel(int index) {
    Team* const team = FindTeam(index);
    if (!team) return;
    int sum = 0, count = 0;
    for (const HOBJECT member : team->m_Members)
        if (const PlayerReplicationInfo* const player = FindPlayerReplicationInfo(member)) {
            sum += player->m_Level;
            ++count;
        }
    // Members without a record count neither in the sum nor in the number. The division drops the
    // fraction: levels 3, 4 and 4 give 11 / 3, so 3. With nobody to count the level is 1, which
    // also avoids dividing by zero.
    team->m_nAverageLevel = count != 0 ? sum / count : 1;
    UpdateGrowth(index);
}

bool WaveTeamStats::IsTeamEmpty(int index) const {
    const Team* const team = FindTeam(index);
    return team && team->m_Members.empty();
}

int WaveTeamStats::GetTeamLevel(int index) const {
    const Team* const team = FindTeam(index);
    return team ? team->m_nAverageLevel : 0;
}

// --- Soldiers

void WaveTeamStats::UpdateGrowth(int index) {
    Team& team = m_Team[index];
    const int level = std::min(GetTeamLevel(index), kHighestGrowth);
    // An average below 1 has no growth of its own, so the team gets the level 1 values that Reset
    // has stored.
    if (level < 1) {
        team.m_Growth = m_DefaultGrowth;
        return;
    }
    if (team.m_Growth.m_nLevel == level) return;
    team.m_Growth = ReadGrowth(level);
    // Super growth is derived from the normal one and has to be renewed with it.
    if (team.m_bSuper) team.m_SuperGrowth = MakeSuper(team.m_Growth);
}

void WaveTeamStats::SetSuper(int index) {
    Team* const team = FindTeam(index);
    if (!team) return;
    team->m_bSuper = true;
    // Read even if the level is unchanged. The lower bound of 1 is needed because this path
    // doesn't fall back to the default. Only Reset ends the super state.
    team->m_Growth = ReadGrowth(std::clamp(GetTeamLevel(index), 1, kHighestGrowth));
    team->m_SuperGrowth = MakeSuper(team->m_Growth);
}

bool WaveTeamStats::IsSuper(int index) const {
    const Team* const team = FindTeam(index);
    return team && team->m_bSuper;
}

// Asking for super soldiers of a team that isn't super gives the normal record. The reference
// points into this object, and its values change with the next level.
const WaveGrowth& WaveTeamStats::GetGrowthRecord(int index, bool super) const {
    const Team* const team = FindTeam(index);
    if (!team || GetTeamLevel(index) < 1) return m_DefaultGrowth;
    return super && team->m_bSuper ? team->m_SuperGrowth : team->m_Growth;
}

WaveAIRates WaveTeamStats::GetRates(int index) const {
    const Team* const team = FindTeam(index);
    return team && GetTeamLevel(index) >= 1 ? team->m_Rates : WaveAIRates{};
}

// The buff works on top of the super rate: 1000 with a super rate of 0.5 is 1500, and a buff of
// 0.25 makes it 1875.
int WaveTeamStats::GetAIHealth(int team, bool super) const { return ScaleHP(GetGrowthRecord(team, super).m_nHP, team); }

float WaveTeamStats::ScaleDamage(float damage, int team) const {
    return damage * GetRates(team).m_fDamageRate + damage;
}

int WaveTeamStats::ScaleHP(int health, int team) const { return Scale(health, GetRates(team).m_fHPRate); }

void WaveTeamStats::SetAIRates(int index, const WaveAIRates& rates) {
    Team* const team = FindTeam(index);
    if (!team) return;
    // Stored before the loop, because GetAIHealth reads the rates. New rates replace the old ones
    // and don't add up.
    team->m_Rates = rates;
    ForEachWaveSoldier([&](AIServerObject_Wave& soldier) {
        if (soldier.m_nTeam == index) soldier.ScaleMaxHealth(GetAIHealth(index, soldier.IsSuper()));
    });
}

void WaveTeamStats::ResetAIRates(int index) {
    Team* const team = FindTeam(index);
    if (!team) return;
    team->m_Rates = {};
    ForEachWaveSoldier([&](AIServerObject_Wave& soldier) {
        if (soldier.m_nTeam == index) soldier.SetMaxHealth(GetAIHealth(index, soldier.IsSuper()));
    });
}

// --- Counters

void WaveTeamStats::AddBomberCall(CCharacter* character) {
    PlayerReplicationInfo* const player = character ? FindPlayerReplicationInfo(character->m_hObject) : nullptr;
    Team* const team = player ? FindTeam(GetTeamRecordOfCharacter(character)) : nullptr;
    if (!team) return;
    ++team->m_nBomberCount;
    ++player->m_nBomberCount;
    SendBomberCounts({});
}

void WaveTeamStats::SendBomberCounts(HCLIENT client) const {
    const int mapKind = GetCurrentMapKind();
    if (mapKind == -1 || mapKind == kMapKindOneWay) return;
    MessageWriter message = Pack(MSG_SC_WAVE_BOMBERCOUNT);
    // At least 1, as it divides below. Clients get the progress towards the next strike, not the
    // total: 7 kills with a score of 5 are sent as 2.
    const int limit = std::max(WaveAirSupport::GetInstance().GetActivationScore(), 1);
    for (const Team& each : m_Team) message.WriteBits(static_cast<std::uint32_t>(each.m_nBomberCount % limit), 8);
    SendToClient(message, client);
}

int WaveTeamStats::GetBomberCount(int index) const {
    const Team* const team = FindTeam(index);
    return team ? team->m_nBomberCount : 0;
}

void WaveTeamStats::AddStrikeCall(const CCharacter* character) {
    if (character && character->tCharacterIndex < kMaxPlayers) ++m_byStrikeCalls[character->tCharacterIndex];
}

void WaveTeamStats::ForgetStrikeCalls(int slot) {
    if (slot >= 0 && slot < kMaxPlayers) m_byStrikeCalls[slot] = 0;
}

int WaveTeamStats::GetStrikeCalls(int slot) const {
    return slot >= 0 && slot < kMaxPlayers ? m_byStrikeCalls[slot] : 0;
}

void WaveTeamStats::AddDominatedCreep(int index, int kind) {
    Team* const team = FindTeam(index);
    // The kind is an index into an array of two, so other kinds are dropped.
    if (team && (kind == 0 || kind == 1)) ++team->m_nCreeps[kind];
}

int WaveTeamStats::GetDominatedCreeps(int index, int kind) const {
    const Team* const team = FindTeam(index);
    return team && (kind == 0 || kind == 1) ? team->m_nCreeps[kind] : 0;
}

bool IsWaveTeamSuper(int team) { return WaveTeamStats::GetInstance().IsSuper(team); }
