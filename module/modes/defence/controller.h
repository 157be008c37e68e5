// What drives the monsters of the defence maps. A kind builds its tree in BuildBehaviorTree, and says in
// CanChangeTarget and HasAttackTarget whom it goes for.
#pragma once

#include "ai/scripted/controller_ex.h"

#include <memory>
#include <string>

class AI2ServerObject;
class CAI2_AISystem_SideStep;
class CCharacter;

class AI2ObjectController : public AIObjectControllerEx {
public:
    explicit AI2ObjectController(AI2ServerObject* owner);
    ~AI2ObjectController() override;

    bool Init() override;  ///< builds the tree; there are no state objects
    void BuildBehaviorTree() override {}
    virtual void OnTreeBuilt() {}
    void Update() override;
    void Reset() override;
    void ClearTarget() override;
    void UpdateTarget(bool dropInvalid) override;

    // Its target: a player, a placed weapon or the core.

    bool SetTarget(HOBJECT target, int kinds) override;             ///< null: none. False when it is refused
    bool CanChangeTarget(HOBJECT present, HOBJECT other) override;  ///< a living player, when he is nearer
    virtual void SetTargetCharacter(CCharacter* character);         ///< null: neither character nor target
    virtual bool HasAttackTarget();                                 ///< a player. Kinds may add placed weapons
    virtual bool TakeAggressorTarget();
    bool IsTargetPlayer() const;
    bool IsTargetPlayerOrWeapon() const;
    bool TargetChanged();                  ///< true once for each new target
    CCharacter* FindPlayerTarget() const;  ///< the nearest living person; null for none

    void SetJump(const LTVector& target, float timeRate, float angle, float launchSpeed) override;  ///< ends its attack
    bool PlanJumpOver(const LTVector& centre, const LTVector& dims);  ///< false for kinds that walk

    virtual void StartFirstAttack() { StartAttack(0); }
    virtual void StartSecondAttack() { StartAttack(1); }

    /// It steps aside under fire, on the BattleShip map only. The prefix is that of its script values.
    void CreateSideStep(const std::string& prefix);
    void AddSideStepDamage(float amount);
    CAI2_AISystem_SideStep* GetSideStep() const { return m_pSideStep.get(); }

    AI2ServerObject& Monster() const;

    HOBJECT m_hTargetCharacter;  ///< the player whom it has turned to since it last had no target

private:
    HOBJECT m_hLastSeenTarget;
    std::unique_ptr<CAI2_AISystem_SideStep> m_pSideStep;
};
