// The weapons of a monster that a script describes.
#pragma once

#include "ai/scripted/named_timers.h"
#include "engine/types.h"

#include <array>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

class AIServerObjectEx;
class AIWeapon;
class InventoryClass;

class AIInventory {
public:
    explicit AIInventory(AIServerObjectEx* owner);
    ~AIInventory();

    InventoryClass* CreateWeapon(const std::string& weaponClass);  ///< null, and named in the log, for an unknown class
    bool AddItem(InventoryClass* item);
    void ChangeWeaponByIndex(int index);
    void ChangeWeapon(AIWeapon* weapon);
    void FinishWeaponChange();
    void InitScripts();
    void Clear();   ///< the owner has no weapon then
    void EndAll();  ///< attacks, requests and timers; the weapons stay, and what their timers call
    void Update(float seconds);

    // On the weapon in use.

    void StartAttack(int attack);
    void StopAttack(int attack);
    void SetDamageBonus(int damage);

    void ResetFireRates();  ///< of all weapons

    // Attacks that are wanted, 0 to 3.

    void SetAttackRequest(int attack);
    bool IsAttackRequested(int attack) const;
    void ClearAttackRequest(int attack);

    // Timers, also for the weapons.

    void SetTimer(float seconds, bool repeat, std::string_view name);
    bool IsTimerRunning(std::string_view name) const;
    void KillTimer(std::string_view name);
    void KillAllTimers();
    void BindTimerCallback(std::string_view name, std::function<void()> callback);

private:
    static constexpr int kRequests = 4;
    static bool IsRequestable(int attack) { return attack >= 0 && attack < kRequests; }

    AIServerObjectEx* m_pOwner;  ///< owns this inventory
    std::vector<HOBJECT> m_Items;
    HOBJECT m_hWaitingWeapon;  ///< comes into use when the change is done
    NamedTimerTable m_Timers;
    std::array<bool, kRequests> m_abAttackRequests{};
};
