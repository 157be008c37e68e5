#include "modes/wave/tech_card_hooks.h"

[[gnu::weak]] void TechCardHook_OnWeaponSlotChange(CCharacter*, int) {}
