/*
 * Keeps one quest per player and passes the events of the round on to those still running. A quest
 * enters through StartQuest and stays in the list after it has ended, until RemovePlayer or Clear
 * takes it out and off the player's screen. Events go through Tell, which skips ended quests and
 * owners who can't be found; those that concern one player are narrowed down to his quest there.
 */
#include "modes/team/spy/quests.h"

#include "character/character.h"
#include "character/find_character.h"
#include "modes/team/spy/quest_kinds.h"

#include <algorithm>

namespace Quest {

InGameQuestManager& InGameQuestManager::GetInstance() {
    static InGameQuestManager manager;
    return manager;
}

// Defined here and not in the header, where InGameQuest is incomplete and the unique pointers
// couldn't delete it.
InGameQuestManager::InGameQuestManager() = default;
InGameQuestManager::~InGameQuestManager() = default;

void InGameQuestManager::StartQuest(HOBJECT player, std::uint8_t team, int kind) {
    // Ended quests count too, so nobody gets a second one by finishing the first early.
    const bool hasOne =
        std::ranges::any_of(m_Quests, [player](const auto& quest) { return quest->GetOwner() == player; });
    std::unique_ptr<InGameQuest> quest = hasOne ? nullptr : CreateQuest(player, team, kind);
    if (!quest) return;
    quest->Start();
    m_Quests.push_back(std::move(quest));
}

template <class Event>
void InGameQuestManager::Tell(Event event) {
    // Handlers run inside this loop, and one that ends a quest calls the rule from here. Nothing
    // in that call may add or remove quests, or the loop's iterators become invalid.
    for (const auto& quest : m_Quests)
        if (quest->IsRunning() && FindCharacterById(quest->GetOwner())) event(*quest);
}

void InGameQuestManager::Update(float seconds) {
    Tell([=](InGameQuest& quest) { quest.Update(seconds); });
}

void InGameQuestManager::OnRoundEnd(std::uint8_t winner) {
    Tell([=](InGameQuest& quest) { quest.OnRoundEnd(winner); });
}

void InGameQuestManager::OnKill(CCharacter* killer, CCharacter* victim, const DamageStruct& hit) {
    // Quests take the victim by reference, so an event without one stops here. A missing killer is
    // passed on.
    if (victim) Tell([&](InGameQuest& quest) { quest.OnKill(killer, *victim, hit); });
}

void InGameQuestManager::OnObjectiveEvent(HOBJECT player, ObjectiveEvent event) {
    Tell([=](InGameQuest& quest) { quest.OnObjectiveEvent(player, event); });
}

void InGameQuestManager::OnPickUpWeapon(const CCharacter* player, const CWeapon* weapon) {
    if (!player || !weapon) return;
    Tell([=](InGameQuest& quest) {
        if (quest.GetOwner() == player->m_hObject) quest.OnPickUpWeapon(*weapon);
    });
}

void InGameQuestManager::OnExposed(HOBJECT player) {
    Tell([=](InGameQuest& quest) {
        if (quest.GetOwner() == player) quest.OnExposed();
    });
}

void InGameQuestManager::RemovePlayer(HOBJECT player) {
    std::erase_if(m_Quests, [player](const auto& quest) {
        if (quest->GetOwner() != player) return false;
        // Finds the client through the player's character, so RemovePlayer has to be called while
        // that can still be found.
        quest->SendClear();
        return true;
    });
}

void InGameQuestManager::Clear() {
    for (const auto& quest : m_Quests) quest->SendClear();
    m_Quests.clear();
}

}  // namespace Quest
