/*
 * Defines weak tech card hooks that leave play events without effect.
 */
#include "modes/wave/tech_card_hooks.h"

// Both numeric hooks return 0 without looking at the character, so a null pointer is harmless to
// these two bodies.
[[gnu::weak]] float TechCardHook_GetShotDamage(CCharacter*) { return 0; }
[[gnu::weak]] float TechCardHook_GetMoveSpeedRate(CCharacter*) { return 0; }
// The message is not read, so its content has no effect on the hook.
[[gnu::weak]] void TechCardHook_OnClientMessage(int, HOBJECT, MessageReader) {}
[[gnu::weak]] void TechCardHook_OnMountWeapon(HOBJECT) {}
[[gnu::weak]] void TechCardHook_OnAmmoReload(CPlayerObj*, CWeapon*) {}
[[gnu::weak]] void TechCardHook_OnReloadFinish(CPlayerObj*, CWeapon*) {}
[[gnu::weak]] void TechCardHook_OnReleaseMountedWeapon(HOBJECT) {}
[[gnu::weak]] void TechCardHook_OnRappelInteract(HOBJECT) {}
[[gnu::weak]] void TechCardHook_OnWeaponSlotChange(CCharacter*, int) {}
[[gnu::weak]] void TechCardHook_OnWeaponSlotSelect(CCharacter*, int) {}
[[gnu::weak]] void TechCardHook_OnPickUpWeapon(CCharacter*, int) {}
[[gnu::weak]] void TechCardHook_OnSetCurrentWeapon(CCharacter*, std::uint16_t) {}
[[gnu::weak]] void TechCardHook_OnDamageAI(CCharacter*, const GAMEPROTO_CS_DAMAGE_AI&) {}
