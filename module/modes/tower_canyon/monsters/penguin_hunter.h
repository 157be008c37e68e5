// What the monsters of the tower's bonus stage have in common: they only go for the penguin, once it is there.
//
//     class BonusRoundFireSpeediloController : public PenguinHunter<AI3ObjectController> { … };
#pragma once

#include "modes/tower_canyon/object_manager.h"
#include "modes/tower_canyon/server_object.h"
#include "modes/tower_canyon/weapon.h"

template <class Base>
class PenguinHunter : public Base {
public:
    explicit PenguinHunter(AI3ServerObject* owner) : Base(owner) { this->m_bRequireLiveTarget = false; }

    void Reset() override {
        m_nPenguin = kNone;
        Base::Reset();
    }
    void Update() override {
        AI3ServerObjectManager* const monsters = m_nPenguin == kNone ? GetAI3Manager() : nullptr;
        if (const AI3ServerObject* const penguin = monsters ? monsters->GetBonusObject() : nullptr) {
            Base::SetTarget(penguin->m_hObject, 0);
            m_nPenguin = penguin->GetAIIndex();
        }
        Base::Update();
    }

    // Nobody turns it away from the penguin, and nobody else takes its place.

    bool SetTarget(HOBJECT, int) override { return false; }
    void ClearTarget() override {
        if (m_nPenguin == kNone) Base::ClearTarget();
    }
    bool HasTarget() const override { return GetTargetCharacter() != nullptr; }
    CCharacter* GetTargetCharacter() const override {
        auto* const penguin = m_nPenguin == kNone ? nullptr : FindAIObject(m_nPenguin);
        return penguin && penguin->m_bAlive ? penguin : nullptr;
    }

private:
    static constexpr int kNone = -1;
    int m_nPenguin = kNone;  ///< AI index
};

/// Its hits also reach who can't be damaged otherwise.
class PenguinWeapon : public AI3Weapon {
public:
    explicit PenguinWeapon(const char* scriptClass) { m_strScriptClass = scriptClass; }
    void DealDamage(HOBJECT victim, int damageType, float amount, bool flag) override;
};
