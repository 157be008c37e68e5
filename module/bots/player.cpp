/*
 * Fits a person's player to matches with bots: steps in the animation become noises, a respawn
 * starts protection, and the room's weapon mode limits the slots. The message and respawn
 * overrides add to the base class, while the weapon ones can take its place.
 */
#include "bots/player.h"

#include "bots/other_bots.h"
#include "bots/table_agent.h"
#include "data/weapon_bute.h"
#include "shell/class_registration.h"

#include <algorithm>
#include <string>
#include <vector>

REGISTER_CLASS(GamePlayer_AIBotMode);

namespace {

constexpr float kLongProtection = 30;  // seconds; the rule ends it sooner

int GetRoomWeaponMode() { return TableAgent::BotRoomDataAgent::GetInstance().GetRoomWeaponMode(); }

}  // namespace

std::uint32_t GamePlayer_AIBotMode::EngineMessageFn(EngineMessage message, void* data, float value) {
    if (message == EngineMessage::ModelKeys) {
        // One message can carry several keys, and each right step is heard by itself: two of them
        // send two noises.
        const auto steps = std::ranges::count(*static_cast<const std::vector<std::string>*>(data), "FootR");
        for (auto i = steps; i > 0; --i) NotifyNoise(m_hObject, BotNoise::Footstep);
    }
    return FindablePlayer::EngineMessageFn(message, data, value);
}

void GamePlayer_AIBotMode::Respawn(bool nano, std::uint32_t option, int respawnCode) {
    FindablePlayer::Respawn(nano, option, respawnCode);
    StartSuperModeFor(kLongProtection);
}

bool GamePlayer_AIBotMode::AllowSlot151(int slot) {
    const int mode = GetRoomWeaponMode();
    if (mode != kBotWeaponsPistols && mode != kBotWeaponsKnives) return true;
    // With pistols the melee and secondary slots stay open, with knives only the melee one. Slots
    // above kTargetSlotThrowable3 are open in both modes.
    return slot > kTargetSlotThrowable3 || slot == kTargetSlotMelee ||
           (slot == kTargetSlotSecondary && mode == kBotWeaponsPistols);
}

void GamePlayer_AIBotMode::SetupWeaponSlots(bool refill) {
    // With knives the base setup is skipped, so refill has no effect.
    if (GetRoomWeaponMode() == kBotWeaponsKnives)
        m_nCharacterWeapon = kNoWeapon;
    else
        FindablePlayer::SetupWeaponSlots(refill);
}
