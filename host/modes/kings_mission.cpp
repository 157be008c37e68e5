/*
 * Finds the mission for a kind and holds what missions have in common. Each KingsMissionEntry
 * writes its maker into one table before the match asks for it, and MakeKingsMission reads that
 * table. The helpers draw victims, waits and places at random and keep m_Things in step with the
 * objects in the engine.
 */
#include "host/modes/kings_mission.h"

#include "engine/object.h"
#include "host/headless_engine.h"
#include "protocol/kings.h"

#include <algorithm>
#include <map>

namespace host {

namespace {

/// By kind. Filled while the program starts.
std::map<int, KingsMissionEntry::Make>& Entries() {
    // Made on first use, because entries in other files register during start-up in no fixed
    // order, and a global map might not exist yet.
    static std::map<int, KingsMissionEntry::Make> entries;
    return entries;
}

}  // namespace

KingsMissionEntry::KingsMissionEntry(Make make, std::initializer_list<int> kinds) {
    // If two entries name the same kind, the later one wins.
    for (const int kind : kinds) Entries()[kind] = make;
}

std::unique_ptr<ModePlay> MakeKingsMission(int kind, Playground& ground, const KingsRoles& roles) {
    const auto entry = Entries().find(kind);
    // A kind without an entry gets the plain fight of the commander against his followers.
    return entry == Entries().end() ? std::make_unique<KingsMission>(ground, roles) : entry->second(ground, roles);
}

void KingsMission::HearEverybody(std::uint32_t number, MessageReader message) {
    if (number != MSG_SC_KINGS_OBJECT_CREATE) return;
    const auto thing = Read<GAMEPROTO_SC_KINGS_OBJECT_ADD>(message);
    // An object announced again replaces its old record.
    std::erase_if(m_Things, [&](const Thing& old) { return old.object == thing.m_hObject; });
    m_Things.push_back({thing.m_nObjectId, thing.m_nKind, thing.m_hObject, thing.m_vPosition});
}

const MadeUpPlayer* KingsMission::AnyFollowerBut(const MadeUpPlayer& player) const {
    std::vector<const MadeUpPlayer*> followers;
    for (const auto& other : m_Ground.players)
        if (other.get() != &player && other->IsAlive() && IsFollower(*other)) followers.push_back(other.get());
    return followers.empty() ? nullptr : followers[m_Ground.random() % followers.size()];
}

double KingsMission::Seconds(double least, double most) {
    // Includes least but not most: from 4 to 7, a draw of 500 gives 5.5.
    return least + (most - least) * static_cast<double>(m_Ground.random() % 1000) / 1000;
}

LTVector KingsMission::PlaceBeside(const MadeUpPlayer& player, int distance) {
    const auto offset = [&] { return static_cast<float>(static_cast<int>(m_Ground.random() % 201) - 100) / 100; };
    return player.Middle() + LTVector{offset(), 0, offset()} * static_cast<float>(distance);
}

bool KingsMission::IsThere(HOBJECT object) const {
    const GameObject* const found = m_Ground.engine.objects.Find(object);
    // An object that still exists but is hidden counts as gone.
    return found && found->Has(kFlagVisible);
}

void KingsMission::ForgetWhatIsGone() {
    std::erase_if(m_Things, [this](const Thing& thing) { return !IsThere(thing.object); });
}

}  // namespace host
