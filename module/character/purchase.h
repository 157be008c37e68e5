// What becomes of a request for a weapon or for ammunition.
#pragma once

#include <cstdint>

enum PurchaseResult : std::uint8_t {
    kBought = 0,
    kTooLittleMoney = 1,
    kBuyTimeOver = 2,
    kNotOwned = 3,         ///< a weapon that is neither a default one nor in one of the bags
    kNothingToBuy = 3,     ///< ammunition: there is all that the weapon can hold
    kHasThisGrenade = 4,   ///< the same one, loaded, in its slot
    kNoAmmoForSale = 4,    ///< for what is in that slot
    kHasOtherGrenade = 5,  ///< a loaded one in another slot, without the item that allows several
    kPurchaseFailed = 6,
};
