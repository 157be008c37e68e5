/*
 * Reads the weapon master's levels from the scripts and answers which level a number of points
 * means. Load sets everything anew: first the limits, then the points at which levels end, then
 * the weapon groups, from which LoadWeapons draws. The groups are used up across the levels, so
 * the order in which levels are filled shapes what later ones get. Levels count from 1 and the
 * vectors from 0.
 */
#include "modes/arcade/master/levels.h"

#include "data/text_values.h"
#include "data/weapon_bute.h"
#include "script/script_host.h"
#include "shell/log.h"
#include "shell/random.h"

#include <algorithm>
#include <limits>
#include <string>

namespace {

constexpr int kHighestLevel = 127;  // that clients can be told
constexpr int kMostGroups = 1000;
constexpr int kChoices = 10;  // drawn for a match without a choice of its own

std::uint16_t ToWeaponId(int number) {
    // Without the check a number such as 65537 would be cut down to 16 bits and become weapon 1.
    return number >= 0 && number < kNoWeapon ? static_cast<std::uint16_t>(number) : kNoWeapon;
}

std::map<int, std::vector<std::uint16_t>> ReadGroups() {
    std::map<int, std::vector<std::uint16_t>> groups;
    std::int32_t count = 1;
    ReadScriptValues({{"WeaponMaster_WeaponListNum", &count, 1}});
    for (int group = 0; group < std::min(count, kMostGroups); ++group) {
        std::string weapons;
        CallScriptFunction("GetWeaponMaster_WeaponIndexList", group);
        // The first group without a list ends the reading, even if the count promises more.
        if (!GetScriptString("WeaponMaster_WeaponGroupListData", weapons)) break;
        for (const int weapon : ParseIntList(weapons)) {
            if (weapon == -1) continue;
            groups[group].push_back(ToWeaponId(weapon));
            if (!GetWeaponBute(weapon))
                PrintLog(PrintLevel::Error, "WeaponMaster_WeaponGroupList.nut: there is no weapon %d of group %d",
                         weapon, group);
        }
    }
    return groups;
}

/// No weapon comes twice, as long as there are others.
std::uint16_t Draw(std::vector<std::uint16_t>& group) {
    if (group.empty()) return kNoWeapon;
    const auto drawn = group.begin() + GetRandomUpTo(static_cast<int>(group.size()) - 1);
    const std::uint16_t weapon = *drawn;
    // The last weapon stays, so a group never runs dry: of 5 and 7, drawing 7 first leaves 5 for
    // every later draw.
    if (group.size() > 1) group.erase(drawn);
    return weapon;
}

}  // namespace

void MasterLevels::Load() {
    *this = {};
    std::int32_t choice = 0, choices = 1;
    ReadScriptValues({{"WeaponMaster_SelectRandomGroup", &choice, 0},
                      {"WeaponMaster_WeaponRandomGroupNum", &choices, 1},
                      {"WeaponMaster_Max_Level", &m_nTop, 1},
                      {"WeaponMaster_KillPoint", &m_nKillPoints, 0}});
    // With 3 choices, the numbers 0 to 9 fall on 0, 1 and 2 by their remainder. At least 1 is
    // taken as the divisor, so a count of 0 can't divide by zero.
    if (choice == -1) choice = GetRandomUpTo(kChoices - 1) % std::max(choices, 1);
    m_nTop = std::clamp(m_nTop, 1, kHighestLevel);
    // With a top of 1 there are no levels to play; IsTopAt then says no for any points.
    if (m_nTop == 1) return;
    LoadPoints();
    Groups groups = ReadGroups();
    LoadWeapons(choice, groups);
}

/// Nobody gets beyond a level of which the scripts don't say when it ends. The top has an end for the clients' gauges.
void MasterLevels::LoadPoints() {
    for (int level = 1; level <= m_nTop; ++level) {
        std::int32_t end = std::numeric_limits<std::int32_t>::max();
        CallScriptFunction("GetWeaponMaster_LevelPointInfo", level);
        const bool isThere = GetScriptInt("WeaponMaster_LevelPointInfo", end);
        // Stored before the loop may stop, so a level without an end of its own gets the highest
        // number there is and holds players back.
        m_Ends.push_back(end);
        if (!isThere) break;
    }
}

void MasterLevels::LoadWeapons(int choice, Groups& groups) {
    for (int number = 1; number <= GetPoolLevel(); ++number) {
        std::string text;
        CallScriptFunction("GetWeaponMaster_WeaponData", choice, number);
        if (!GetScriptString("WeaponMaster_WeaponData", text)) break;
        const std::vector<std::int32_t> named = ParseIntList(text);
        MasterLevel& level = m_Levels.emplace_back();
        GetScriptInt("WeaponMaster_WeaponSelectData", level.m_nSelected);
        level.m_nSelected = std::clamp(level.m_nSelected, 0, kMasterSlots - 1);
        // The pool takes its groups as they are after the draws for lower levels, so a weapon
        // drawn there is missing here unless it was its group's last. The level's own slots stay
        // at kNoWeapon; only the selected slot matters.
        if (number == GetPoolLevel()) {
            for (const int group : named)
                if (const auto found = groups.find(group); found != groups.end())
                    m_Pool.insert(m_Pool.end(), found->second.begin(), found->second.end());
        } else {
            for (std::size_t slot = 0; slot < std::min(named.size(), level.m_Weapons.size()); ++slot)
                if (const auto found = groups.find(named[slot]); found != groups.end())
                    level.m_Weapons[slot] = Draw(found->second);
        }
    }
}

const MasterLevel* MasterLevels::Find(int level) const {
    // The top itself has no entry, because weapons are loaded only up to the pool level.
    return level >= 1 && level <= std::ssize(m_Levels) ? &m_Levels[static_cast<std::size_t>(level - 1)] : nullptr;
}

int MasterLevels::GetLevelAt(int points) const {
    // An end already belongs to the next level: with ends 5 and 12, 4 points are level 1, 5 are
    // level 2 and 12 are level 3. Points beyond all ends would give one level too many, hence the
    // limit to the top.
    const auto end = std::ranges::find_if(m_Ends, [points](int needed) { return points < needed; });
    return std::min(static_cast<int>(end - m_Ends.begin()) + 1, m_nTop);
}

int MasterLevels::GetStart(int level) const { return level > 1 ? GetEnd(level - 1) : 0; }

int MasterLevels::GetEnd(int level) const {
    return level >= 1 && level <= std::ssize(m_Ends) ? m_Ends[static_cast<std::size_t>(level - 1)] : 0;
}
