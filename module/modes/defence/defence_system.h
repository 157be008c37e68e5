// The defence weapons of one player: what he has chosen, what he holds, and what stands in the level.
#pragma once

#include "engine/types.h"
#include "equipment/weapon_place.h"
#include "modes/aimode/defence_codes.h"
#include "shell/numbers.h"

#include <cstdint>
#include <map>

class CAI2DefenceWeapon;
class CAIModePlayerControllerEx;
struct DefenceWeaponPlace;

class CAI2DefenceSystem {
public:
    using Player = CAIModePlayerControllerEx;

    CAI2DefenceSystem();
    virtual ~CAI2DefenceSystem();
    CAI2DefenceSystem(const CAI2DefenceSystem&) = delete;
    CAI2DefenceSystem& operator=(const CAI2DefenceSystem&) = delete;

    void Init(std::uint8_t slot);
    void SetUpgradeUnlock(bool on);
    void Update();  ///< with the player: removes what is to go

    // What there is.

    CAI2DefenceWeapon* FindByKind(int kind) const;  ///< null for none, as the next one
    CAI2DefenceWeapon* FindPickedUp(int kind) const;
    int CountActive(int kind) const;  ///< neither picked up nor about to go
    int CountOfKind(int kind) const;
    bool IsPlacedActive(int kind) const;
    bool HasActiveWeapon() const;
    int GetHeldKind(const Player& player) const;  ///< kNoItem unless he holds one
    int GetGrade(Player& player, int kind) const;
    int GetPurchaseCategory(Player& player, int kind) const;  ///< of the shop: what the kind is there for him now
    /// For a hit with such an item: the weapon that stands in the level, else the attacker.
    HOBJECT TranslateItemToWeapon(HOBJECT attacker, std::uint16_t itemId) const;

    // Buying, placing, picking up. False when refused.

    bool SelectForPurchase(Player& player, int kind);
    bool UpgradePlaced(Player& player, int kind, int& code);
    bool GiveHeldItem(Player& player);            ///< that of the selected kind, into his hand
    bool UseSelected(Player& player, int& code);  ///< into the level, in front of him
    bool PickUp(Player& player, int kind, HOBJECT weapon, bool forced);
    void ForwardSocket(HOBJECT weapon, int kind, const LTVector& position, const LTRotation& rotation);

    // Their end.

    void RemoveByHandle(HOBJECT weapon);  ///< it has told the clients itself
    void RemoveAllPlaced();
    void ClearAll();     ///< also what he holds, or could hold
    void ResetGrades();  ///< a match begins
    void CarryOver(Player& player);
    void RefundHeld(Player& player);
    void OnOwnerDeath(Player& player);

    // The tower and the canyon, where each player brings his own weapon.

    void SetAI3Selected(int kind);
    bool IsAI3Selected(int kind) const;
    bool CanUseAI3Selection() const;
    int GetAI3Grade(Player& player, int kind) const;
    float GetCoolTime(Player& player, int kind, int grade) const;  ///< seconds
    float GetAI3CoolTime(Player& player, int kind) const;
    bool GiveHeldItemAI3(Player& player);

    std::uint8_t m_nOwner = kNoPlayer;
    int m_nMode = kModeBrokenStation;  ///< a DefenceMode
    int m_nSelectedKind = kDefenceNone;
    int m_nAI3SelectedKind = kDefenceNone;
    bool m_bAI3Charged = false;  ///< his own weapon may be taken now
    bool m_bUpgradeUnlock = false;
    float m_fOccupancyRadius = 0;
    std::map<int, WeaponPlace> m_HeldItems;  ///< by item id; they wait here while he doesn't hold them
    std::multimap<int, HOBJECT> m_Weapons;   ///< by kind: placed or picked up
    std::map<int, int> m_Grades;             ///< by kind: with which the next one is made

private:
    bool GiveHeldItem(Player& player, int kind, int grade);
    bool Create(Player& player, const DefenceWeaponPlace& place);
    template <class Condition>
    int CountWeapons(int kind, Condition&& condition) const;
    void Remove(std::multimap<int, HOBJECT>::iterator weapon);  ///< the clients hear of it
};
