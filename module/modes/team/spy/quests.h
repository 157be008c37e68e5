// The secret task that a spy gets when his activity begins.
#pragma once

#include "engine/types.h"

#include <cstdint>
#include <memory>
#include <vector>

class CCharacter;
class CWeapon;
struct DamageStruct;

namespace Quest {

class InGameQuest;

/// What he has to do. Clients know the numbers.
enum QuestKind : int {
    kQuestKill,
    kQuestKillEnemySpy,
    kQuestAlive,
    kQuestTargetKill,
    kQuestPickUpWeapon,
    kQuestSpyUndetected,
    // Around the bomb: only for teams that can, and worth more.
    kQuestC4UserDie,
    kQuestC4Install,
    kQuestC4InstallUserDie,
    kQuestC4Deactivate,
    kQuestC4DeactivateUserDie,
    kQuestKinds,
};

enum class Result : std::int32_t { Running, Completed, Failed };

/// What happens to the bomb.
enum class ObjectiveEvent : std::int32_t { PlantingCancelled, PlantingStarted, Planted, DefuseStarted, Defused };

/// Holds all quests, and tells them what happens. A quest that ends tells `Spy::GameRule_Spy::OnQuestResult`.
class InGameQuestManager {
public:
    static InGameQuestManager& GetInstance();

    InGameQuestManager();
    ~InGameQuestManager();

    /// Nothing when he has had one since `Clear`. `team` is his.
    void StartQuest(HOBJECT player, std::uint8_t team, int kind);
    void Update(float seconds);
    void OnRoundEnd(std::uint8_t winner);
    void OnKill(CCharacter* killer, CCharacter* victim, const DamageStruct& hit);
    void OnObjectiveEvent(HOBJECT player, ObjectiveEvent event);  ///< null: nobody did it
    void OnPickUpWeapon(const CCharacter* player, const CWeapon* weapon);
    void OnExposed(HOBJECT player);
    // Their players' clients show them no more.
    void RemovePlayer(HOBJECT player);
    void Clear();

private:
    template <class Event>
    void Tell(Event event);  ///< all that run, of players who are there

    std::vector<std::unique_ptr<InGameQuest>> m_Quests;
};

}  // namespace Quest
