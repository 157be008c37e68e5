// What monsters fight with. A weapon has numbered attacks, and its script says what each of them is like.
#pragma once

#include "ai/unarmed_hits.h"
#include "engine/object.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

class AIInventory;
class AIServerObjectEx;

/// Something that a monster carries. Inventory and owner are known once it is in the inventory.
class InventoryClass : public BaseClass {
public:
    InventoryClass();
    ~InventoryClass() override;
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override;

    virtual void OnAddedToInventory() {}
    virtual void InitScript() {}

    AIInventory* m_pInventory = nullptr;  ///< holds it
    AIServerObjectEx* m_pOwner = nullptr;
    std::string m_strTypeName = "none";  ///< "weapon" of all weapons
};

/// `ObjectCreateInfo::userData` of an `InventoryClass`.
struct InventoryItemOwner {
    AIInventory* inventory = nullptr;
    AIServerObjectEx* owner = nullptr;
};

class AIWeapon : public InventoryClass {
public:
    /// How an attack is made.
    enum FireType : int { kInstantFire, kProjectileFire, kCustomFire };

    AIWeapon();
    ~AIWeapon() override;

    virtual void StartAttack(int attack);
    virtual void StopAttack(int attack);
    virtual bool IsAttacking() const { return m_bAttacking; }
    virtual void RequestStop();
    virtual bool ResetAttackState();  ///< always false
    virtual void Equip();
    virtual void Stop() { ResetAttackState(); }
    virtual float GetFireRange(int attack) const;
    virtual float GetCurrentFireRange() const { return GetFireRange(m_nAttackIndex); }
    virtual void SetAttackIndex(int attack) { m_nAttackIndex = attack; }
    virtual float GetFloatParam() const { return m_fFloatParam; }
    virtual int GetAttackIndex() const { return m_nAttackIndex; }
    virtual void SetDamageBonus(int damage) { m_nDamageBonus = damage; }
    virtual void ApplyFireRate() {}
    virtual void ResetFireRate() {}
    virtual void SetFireRatePercent(float percent) {}
    virtual void DealDamage(HOBJECT victim, int damageType, float amount, bool flag);
    virtual void QueueAttack(int attack);
    virtual void Fire();
    virtual void PrepareFire(int attack) {}
    virtual void FireFromSocket(int attack);
    virtual void OnRefireCheck();
    virtual float GetFireInterval(int attack) const;  ///< seconds
    virtual bool CanContinueAttack();
    virtual bool CanAttack(int attack) { return true; }
    virtual bool IsAttackQueued(int attack) const;
    virtual LTRotation GetFireRotation(const LTVector& from);
    virtual void HandleFireType0() {}
    virtual void HandleFireType1() {}
    virtual void HandleFireType2() {}

    int GetFireType(int attack) const;      ///< -1 for an attack that it doesn't have
    int GetAttackDamage(int attack) const;  ///< with the scale; 0 for an attack that has none
    int GetDamageType(int attack) const;

    bool FaceTarget();  ///< turns its owner. False when there is no target any more

    // One entry for each attack.
    std::vector<float> m_FireInterval{0, 0};     ///< seconds
    std::vector<std::int32_t> m_FireType{0, 0};  ///< FireType; any other fires nothing
    std::vector<std::string> m_FireModeAnimName{"", ""};
    std::vector<std::int32_t> m_FireAnimIndex{0, 0};
    std::vector<std::int32_t> m_FireDamageAmount{0, 0};
    std::vector<std::int32_t> m_FireDamageType{0, 0};
    std::vector<float> m_FireRange{0, 0};  ///< cm

    int m_nAttackIndex = 0;  ///< under way, or the last one
    bool m_bAttacking = false;
    bool m_bStopRequested = false;
    float m_fFloatParam = 0;
    int m_nDamageBonus = 0;  ///< on every hit
    float m_fDamageScale = 1;
    std::uint16_t m_nHitWeaponId = kFollowUpWeapon;  ///< under which its hits count
};

/// Its hits land some time after the attack has begun.
class AIWeaponEx : public AIWeapon {
public:
    AIWeaponEx();
    ~AIWeaponEx() override;

    void InitScript() override;
    void Equip() override;
    void ResetFireRate() override { SetFireRatePercent(100); }
    void SetFireRatePercent(float percent) override { m_fFireRate = percent / 100; }
    float GetFireInterval(int attack) const override;
    void HandleFireType0() override;
    void HandleFireType1() override { HandleFireType0(); }
    void HandleFireType2() override;

    virtual bool DealDelayedDamage();
    virtual float GetFireAttackDelay(int attack) const;  ///< seconds; 0 for an attack that has none
    virtual float GetCurrentFireAttackDelay() const { return GetFireAttackDelay(m_nAttackIndex); }

    float GetDamageRange(int attack) const;                        ///< cm; 0 for an attack that has none
    bool GetScriptFloat(std::string_view name, float& out) const;  ///< of its script class

    // For scripts. A new attack makes the list longer.

    void SetFireInterval(int attack, float seconds);
    void SetFireType(int attack, int value);
    void SetFireModeAnimName(int attack, const std::string& name);
    void SetFireAnimIndex(int attack, int value);
    void SetFireDamageAmount(int attack, int value);
    void SetFireDamageType(int attack, int value);
    void SetFireRange(int attack, float metres);
    void SetDamageRange(int attack, float metres);
    void SetFireAttackDelay(int attack, float seconds);

    std::string m_strScriptClass;
    std::vector<float> m_FireAttackDelay;  ///< seconds
    std::vector<float> m_DamageRange;      ///< cm
    float m_fFireRate = 1;                 ///< on all intervals
};
