// A weapon that a player has placed in the level, and the base of all kinds of them. His system creates, finds and
// removes it.
#pragma once

#include "modes/defence/defence_system.h"
#include "world/level_object.h"

#include <cstdint>
#include <string>
#include <string_view>

class AIServerObject;
class AIServerObjectBase;
class CCharacter;

class CAI2DefenceWeapon : public LevelObject {
public:
    /// Right after its creation, before it learns that all objects exist.
    virtual void Init(HOBJECT owner, int slot, int grade, int mode);
    /// To the next grade. One of the highest grade is repaired; `code` says why not.
    virtual bool Upgrade(int& code) { return false; }
    virtual void SetPickedUp(bool pickedUp);
    virtual void SetRemoveRequested(bool requested) { m_bRemoveRequested = requested; }
    /// Where its owner's client has seen its muzzle.
    virtual void SetSocket(const LTVector& position, const LTRotation& rotation) {}
    virtual void OnOwnerDeath();

    bool IsActive() const { return !m_bPickedUp && !m_bRemoveRequested; }
    bool IsWithinReach(const LTVector& point) const;  ///< to pick it up

    // To all clients.

    virtual void SendRecreate(const LTVector& position, const LTRotation& rotation) const;
    void SendRemove(bool destroyed) const;

    bool m_bRemoveRequested = false;  ///< its owner's system takes it away with the next update
    bool m_bPickedUp = false;         ///< lifted, and hidden meanwhile
    HOBJECT m_hOwner;
    int m_nOwnerIndex = -1;  ///< slot
    int m_nKind = kDefenceNone;
    int m_nWeaponId = kNoWeapon;  ///< of grade 1
    int m_nHP = 0;
    int m_nMaxHP = 0;
    float m_fRange = 0;  ///< cm
    int m_nMaxGrade = 1;
    int m_nGrade = 1;
    float m_fLifeTime = 0;  ///< seconds, 0 for no end
    float m_fElapsed = 0;
    int m_nMode = kModeBrokenStation;  ///< that of its owner

protected:
    explicit CAI2DefenceWeapon(int kind, float range = 0);

    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override;
    void OnAllObjectsCreated() override;
    void OnUpdate() override;  ///< its life time

    virtual void LoadTuning() { ApplyGradeTuning(); }
    virtual void ApplyGradeTuning() {}
    virtual void TakeDamage(float amount);
    /// What clients learn of it beside kind and owner.
    virtual void DescribeTo(MessageWriter& message) const {}

    void Destroy();  ///< its owner hears of it, and removes it inside the call
    void NotifyOwnerExpired() const;
    void RefreshCreationMessage() const;
    void SendUpgrade() const;

    CCharacter* GetOwner() const;  ///< null once he is gone
    bool IsAI3() const { return m_nMode >= kModeTower; }
    /// The script sets the values of its grade.
    void CallGradeFunction() const;
    std::string GetValueName(std::string_view value) const;  ///< in the script, without the kind

private:
    void OnHit(HOBJECT attacker, const DamageStruct& hit) override;
};

/// Where it looks and shoots from.
LTVector GetDefenceWeaponEyePoint(HOBJECT weapon);

/// A living one that the manager of the monsters knows, else null.
AIServerObjectBase* FindLivingMonster(HOBJECT object);
/// By its AI index, which no other life in the same object has.
AIServerObject* FindLivingMonster(int aiIndex);

/// Degrees between where a rotation looks and the way to a point, height aside.
float GetAngleTo(const LTRotation& rotation, const LTVector& from, const LTVector& to);

// Names in scripts, by kind and by the mode of the owner's class. Empty for what has none.

std::string BuildDefenceWeaponDataFunctionName(int kind, int mode);
std::string BuildDefenceWeaponValueName(int kind, int mode, std::string_view value);  ///< "CoolTime", "AutoDieTime"
