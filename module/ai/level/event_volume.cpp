/*
 * Notices when living players step into boxes placed in the level, and answers questions about
 * these boxes. Each volume object hands its data to the global registry at its initial update, so
 * the registry must exist by then or the volume stays unknown. UpdateEventVolumes compares the
 * players' positions with what it stored before and tells the rule of new entries. The queries
 * read the same volumes without changing who counts as inside.
 */
#include "ai/level/event_volume.h"

#include "character/character.h"
#include "character/find_character.h"
#include "protocol/object_messages.h"
#include "shell/class_registration.h"
#include "world/level_object.h"

#include <utility>
#include <vector>

namespace {

constexpr PropertyDef kProperties[] = {
    LongInt("Index"),
    LongInt("Type"),
    Vector("Dims", {}, kPropertyBox),
};

/// The one in that slot if he lives, else null.
CCharacter* GetLivingPlayer(int slot) {
    CCharacter* const character = GetCharacterInSlot(slot);
    return character && character->IsAlive() ? character : nullptr;
}

}  // namespace

AI3EventVolumeRegistry* g_pAI3EventVolumeRegistry = nullptr;

class AI3EventVolume : public LevelObject {
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        info.objectType = ObjectType::Plain;
        info.flags = 0;
        // An object that isn't from the level has no properties to read and keeps index and type
        // 0.
        if (!isFromLevel) return;
        info.Read("Index", m_nIndex);
        info.Read("Type", m_nType);
        info.Read("Dims", m_vDims);
    }
    void OnInitialUpdate() override {
        if (g_pAI3EventVolumeRegistry)
            g_pAI3EventVolumeRegistry->AddEventVolume(GetPosition(), m_vDims, m_nIndex, m_nType);
    }

    std::int32_t m_nIndex = 0;
    std::int32_t m_nType = 0;
    LTVector m_vDims;
};
REGISTER_CLASS(AI3EventVolume, kProperties);

void AI3EventVolumeRegistry::AddEventVolume(const LTVector& position, const LTVector& halfExtents, int index,
                                            int type) {
    // The index is the key: a second volume with the same one replaces the first, along with its
    // record of who is inside.
    m_Volumes.insert_or_assign(index,
                               Volume{.position = position, .box = BoxAround(position, halfExtents), .type = type});
}

void AI3EventVolumeRegistry::ForgetPlayers() {
    // A player who stands in a volume now counts as entering it at the next update.
    for (auto& [index, volume] : m_Volumes) volume.inside = {};
}

void AI3EventVolumeRegistry::UpdateEventVolumes() {
    // Entries are collected first and sent after the loop, so nothing the rule does in answer can
    // change the map while it is being walked.
    std::vector<std::pair<int, int>> entered;
    for (auto& [index, volume] : m_Volumes) {
        // Volumes of other types report no entries, but the queries below still cover them.
        if (volume.type != 0) continue;
        for (int slot = kFirstAIModeSlot; slot <= kLastAIModeSlot; ++slot) {
            CCharacter* const player = GetLivingPlayer(slot);
            // Whoever is dead or absent keeps his old flag until he is seen alive again.
            if (!player) continue;
            const bool isInside = IsPointInBox(player->GetPosition(), volume.box.minimum, volume.box.maximum);
            bool& wasInside = volume.inside[static_cast<std::size_t>(slot - kFirstAIModeSlot)];
            // The exchange stores the new state and yields the old one, so only a change from
            // outside to inside is reported. Staying inside sends nothing, and leaving just clears
            // the flag.
            if (!std::exchange(wasInside, isInside) && isInside) entered.emplace_back(index, slot);
        }
    }
    for (const auto& [index, slot] : entered) {
        TellRule(Pack(EventVolumeMessage{.m_nPlayer = slot, .m_nVolume = index}), {});
    }
}

bool AI3EventVolumeRegistry::IsInsideEventVolume(int index, const LTVector& point) const {
    const auto found = m_Volumes.find(index);
    return found != m_Volumes.end() && IsPointInBox(point, found->second.box.minimum, found->second.box.maximum);
}

int AI3EventVolumeRegistry::CountPlayersInEventVolume(int index) const {
    int count = 0;
    for (int slot = kFirstAIModeSlot; slot <= kLastAIModeSlot; ++slot) {
        CCharacter* const player = GetLivingPlayer(slot);
        // Adds 1 or 0. With an unknown index the test is false for everyone, so the count is 0.
        count += player && IsInsideEventVolume(index, player->GetPosition());
    }
    return count;
}

LTVector AI3EventVolumeRegistry::GetEventVolumePosition(int index) const {
    const auto found = m_Volumes.find(index);
    // An unknown index gives a default vector, which the caller can't tell from a real position of
    // that value.
    return found != m_Volumes.end() ? found->second.position : LTVector{};
}

int AI3EventVolumeRegistry::FindEventVolumeAt(CCharacter* character) const {
    if (!character || !character->IsAlive()) return 0;
    // Where volumes overlap, the first in the map's order wins. The result 0 stands for no volume.
    for (const auto& [index, volume] : m_Volumes)
        if (IsPointInBox(character->GetPosition(), volume.box.minimum, volume.box.maximum)) return index;
    return 0;
}
