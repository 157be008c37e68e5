// The secret task that a spy gets when his activity begins.
#pragma once

#include "engine/types.h"

#include <cstdint>

class CCharacter;
class CWeapon;
struct DamageStruct;

namespace Quest {

inline constexpr int kQuestKinds = 11;

enum class Result : std::int32_t { Running, Completed, Failed };

/// What happens to the bomb.
enum class ObjectiveEvent : std::int32_t { PlantingCancelled, PlantingStarted, Planted, DefuseStarted, Defused };

/// Holds all quests, and tells them what happens. A quest that ends tells `Spy::GameRule_Spy::OnQuestResult`.
class InGameQuestManager {
public:
    static InGameQuestManager& GetInstance();

    /// Nothing when he has one of that kind. `team` is his.
    void StartQuest(HOBJECT player, std::uint8_t team, int kind);
    void Update(float seconds);
    void OnRoundEnd(std::uint8_t winner);
    void OnKill(CCharacter* killer, CCharacter* victim, const DamageStruct& hit);
    void OnObjectiveEvent(HOBJECT player, ObjectiveEvent event);  ///< null: nobody did it
    void OnPickUpWeapon(const CCharacter* player, const CWeapon* weapon);
    void OnExposed(HOBJECT player);
    void RemovePlayer(HOBJECT player);
    void Clear();
};

}  // namespace Quest
