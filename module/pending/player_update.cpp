/*
 * Delegates CPlayerObj::Update to CCharacter; the helpers beside it are empty, and Update does not
 * call them directly.
 */
#include "player/player_obj.h"

[[gnu::weak]] void CPlayerObj::Update() { CCharacter::Update(); }
[[gnu::weak]] void CPlayerObj::UpdateChargeShot(float) {}
[[gnu::weak]] void CPlayerObj::UpdateSprint(float) {}
[[gnu::weak]] void CPlayerObj::CheckSkillWeaponTime() {}
[[gnu::weak]] void CPlayerObj::UpdateGrab() {}
