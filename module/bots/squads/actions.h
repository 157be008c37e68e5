// A squad's plan: actions that may consist of others. The one at the front is under way.
//
// What an action tells the command may bring a new order within the call. That ends all actions, but the plan frees
// them only in its next step.
#pragma once

#include "engine/types.h"
#include "shell/numbers.h"

#include <list>
#include <memory>

class CPointAction_SquadEvaluator;
class CSquadAIServerObject;

enum ActionStatus : int { ACTION_ACTIVE = 0, ACTION_INACTIVE = 1, ACTION_COMPLETED = 2, ACTION_FAILED = 3 };

/// Parts of an action have its kind.
enum SquadActionKind : int {
    kSquadActionThink = 0,
    kSquadActionMove = 3,
    kSquadActionStandBy = 6,
    kSquadActionGrenade = 7,
    kSquadActionPlantC4 = 8,
    kSquadActionReleaseC4 = 9,
};

class CAction {
public:
    CAction(SquadActionKind kind, CSquadAIServerObject& squad) : m_eKind(kind), m_Squad(squad) {}
    virtual ~CAction() = default;

    ActionStatus Process();  ///< begins it, too
    virtual void Terminate() {}

    SquadActionKind GetKind() const { return m_eKind; }
    bool HasEnded() const { return m_eStatus == ACTION_COMPLETED || m_eStatus == ACTION_FAILED; }
    void End() { m_eStatus = ACTION_COMPLETED; }  ///< it goes with the next step of the whole

protected:
    virtual void Activate() = 0;
    virtual void Step() = 0;  ///< while it is under way

    const SquadActionKind m_eKind;
    CSquadAIServerObject& m_Squad;  ///< has the plan
    ActionStatus m_eStatus = ACTION_INACTIVE;
};

class CAction_Composite : public CAction {
public:
    using CAction::CAction;

    void AddSubAction(std::unique_ptr<CAction> action) { m_Actions.push_front(std::move(action)); }
    /// Nothing is deleted before the next step: this may be called from inside one of them.
    void EndAllSubActions() {
        for (const std::unique_ptr<CAction>& action : m_Actions) action->End();
    }
    bool IsEmpty() const { return m_Actions.empty(); }

protected:
    ActionStatus ProcessSubActions();

    std::list<std::unique_ptr<CAction>> m_Actions;
};

/// The plan itself. A call from inside another one of the same kind does nothing.
class CAction_SquadThink : public CAction_Composite {
public:
    explicit CAction_SquadThink(CSquadAIServerObject& squad);
    ~CAction_SquadThink() override;

    void EnsureEvaluator();  ///< with the squad's first order
    void Arbitrate();        ///< looks at the point that the squad has reached, and plans what to do there
    template <class... Kinds>
    bool Does(Kinds... kinds) const {  ///< its front action is one of these, and hasn't ended
        return !m_Actions.empty() && !m_Actions.front()->HasEnded() && IsOneOf(m_Actions.front()->GetKind(), kinds...);
    }

    // Each but the first only when the front action is of another kind.

    void AddMove(const LTVector& position);
    void AddStandBy(const LTVector& position, const LTRotation& rotation, int seconds, bool crouch);
    void AddGrenade(const LTVector& position, int seconds);
    void AddPlantC4();
    void AddReleaseC4();

private:
    void Activate() override { m_eStatus = ACTION_ACTIVE; }
    void Step() override;

    std::unique_ptr<CPointAction_SquadEvaluator> m_pEvaluator;
    bool m_bSteps = false, m_bArbitrates = false;
};
