// What the weapons that take the place of a player's own have in common: the level weapon, the special one, the mode's
// and the skill's. One may come over another; the slot then goes back step by step. Only for these.
#pragma once

#include "player/player_obj.h"

#include <string_view>

struct SwapSteps {
    bool m_bIntoBag = false;  ///< the worn bag has the weapon from now on
    bool m_bRefill = false;
};

struct SwapLogTexts {
    std::string_view m_sNothingToHold;
    std::string_view m_sLostOwn;  ///< empty: none
};

void ForgetSwapsWithoutSlot(CPlayerObj& player);                   ///< a new bag has taken their places
std::uint16_t CreateSwapWeapon(CPlayerObj& player, int weaponId);  ///< kNoWeapon when that can't be
void KeepOwnWeapon(CPlayerObj& player, int slot);                  ///< the slot goes back to it
/// For slots whose swapped weapons have gone in another way. The own one isn't needed if something else is there.
void ReturnOwnWeapons(CPlayerObj& player);
/// Puts a weapon into its slot and into the hand, and tells everybody. Nothing happens when it doesn't exist.
void SwitchTo(CPlayerObj& player, int slot, std::uint16_t weapon, const SwapSteps& steps);
/// The same with the first weapon before kTargetSlotBomb that isn't the excepted one.
void SwitchToOther(CPlayerObj& player, std::uint16_t except, const SwapSteps& steps, std::string_view logText);

void ReleaseSecondPart(CPlayerObj& player);  ///< of the weapon in hand
/// A swap's weapon goes out of the world, and its slot back to what it held before. Nothing happens without one.
void LeaveSlot(CPlayerObj& player, WeaponPlace& weapon, std::string_view logText = {});
/// The same, and then the player has the weapon of `slotInHand` in hand, or another one.
void EndSwap(CPlayerObj& player, WeaponPlace& weapon, int slotInHand, const SwapSteps& steps,
             const SwapLogTexts& logTexts);
