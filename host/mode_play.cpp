/*
 * Finds the ModePlay that suits a match and gives the answers that hold where a mode has none of
 * its own. Each ModeEntry puts itself into one common list when it is constructed, and MakeFor
 * searches that list later, so entries must exist before the first match asks.
 */
#include "host/mode_play.h"

#include "host/headless_engine.h"
#include "protocol/player.h"

#include <algorithm>
#include <cmath>

namespace host {

namespace {

/// Filled while the program starts.
std::vector<const ModeEntry*>& Entries() {
    // A static inside the function is made at the first call, so entries in other source files can
    // register whatever the order in which their globals are constructed.
    static std::vector<const ModeEntry*> entries;
    return entries;
}

bool Has(const std::vector<int>& numbers, int number) { return std::ranges::find(numbers, number) != numbers.end(); }

}  // namespace

bool ModePlay::AreEnemies(const MadeUpPlayer& player, const MadeUpPlayer& other) {
    return m_Ground.IsEverybodyForHimself() || player.Who().team != other.Who().team;
}

std::string ModePlay::NameKiller(const GAMEPROTO_SC_PLAYERDIE& death) {
    // Whoever is his own attacker counts as having no killer.
    const bool hasKiller = death.m_nAttacker != kNoPlayer && death.m_nAttacker != death.m_nVictim;
    return hasKiller ? m_Ground.NameOf(death.m_nAttacker) : "";
}

void ModePlay::Explode(const LTVector& place, std::uint16_t weapon, std::uint8_t thrower) {
    for (const auto& player : m_Ground.players) player->SufferExplosion(place, weapon, thrower);
}

bool ModePlay::IsNear(const MadeUpPlayer& player, const LTVector& place, float distance) {
    const LTVector way = place - player.Feet();
    // Height is left out, and the limit itself is too far: 66 along x and 88 along z make exactly
    // 110, which isn't near at a distance of 110.
    return std::hypot(way.x, way.z) < distance;
}

const GameObject* ModePlay::FindObject(std::string_view name) const {
    const auto objects = m_Ground.engine.objects.Named(name);
    // When several objects share the name, the first one listed is taken.
    return objects.empty() ? nullptr : m_Ground.engine.objects.Find(objects.front());
}

std::optional<LTVector> ModePlay::FindPlace(std::string_view name) const {
    const GameObject* const object = FindObject(name);
    return object ? std::optional(object->position) : std::nullopt;
}

ModeEntry::ModeEntry(Make make, std::initializer_list<int> gameTypes, std::initializer_list<int> mapKinds)
    : m_Make(make), m_GameTypes(gameTypes), m_MapKinds(mapKinds) {
    // Only the pointer is kept and never removed, so an entry has to live as long as matches are
    // made.
    Entries().push_back(this);
}

std::unique_ptr<ModePlay> ModeEntry::MakeFor(Playground& ground) {
    // All entries are searched by map kind before any by game type; a single loop would let a game
    // type win just by standing earlier in the list.
    for (const ModeEntry* const entry : Entries())
        if (Has(entry->m_MapKinds, ground.mapKind)) return entry->m_Make(ground);
    for (const ModeEntry* const entry : Entries())
        if (Has(entry->m_GameTypes, ground.gameType)) return entry->m_Make(ground);
    return std::make_unique<ModePlay>(ground);
}

}  // namespace host
