/*
 * Weak bodies that hand out no weapon and send nothing. The answer is false whatever the chance,
 * even for one that should be certain, so callers must take false as a normal result and not as an
 * error to repeat.
 */
#include "rules/round_end_ai.h"

[[gnu::weak]] bool RoundEndEventAI::TryGiveLevelWeapon(CCharacter* character, float chance, std::uint16_t weaponId,
                                                       int seconds) {
    return false;
}
[[gnu::weak]] bool RoundEndEventAI::GiveLevelWeapon(CCharacter* character, std::uint16_t weaponId, int seconds) {
    return false;
}
[[gnu::weak]] bool RoundEndEventAI::GiveSpecialWeaponByChance(CCharacter* character, float chance, int key) {
    return false;
}
[[gnu::weak]] bool RoundEndEventAI::GiveSpecialWeapon(CCharacter* character, int key) { return false; }
[[gnu::weak]] void RoundEndEventAI::SendSpecialWeapon(std::uint8_t slot, std::uint16_t weaponId) {}
[[gnu::weak]] void RoundEndEventAI::SendWinFalCustom(HCLIENT client, std::uint8_t slot) {}
[[gnu::weak]] void RoundEndEventAI::StampSectionTimers(int level) {}
