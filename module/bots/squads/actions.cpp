#include "bots/squads/actions.h"

#include "bots/squads/point_actions.h"

ActionStatus CAction_Composite::ProcessSubActions() { return ACTION_COMPLETED; }

CAction_SquadThink::CAction_SquadThink(CSquadAIServerObject& squad) : CAction_Composite(kSquadActionThink, squad) {}
CAction_SquadThink::~CAction_SquadThink() = default;

ActionStatus CAction_SquadThink::Process() {
    ActivateIfInactive();
    ProcessSubActions();
    return m_eStatus;
}

void CAction_SquadThink::EnsureEvaluator() {}
void CAction_SquadThink::Arbitrate() {}

bool CAction_SquadThink::FrontActionIsNot(SquadActionKind kind) const {
    return m_Actions.empty() || m_Actions.front()->GetKind() != kind;
}

void CAction_SquadThink::AddMove(const LTVector& position) {}
void CAction_SquadThink::AddStandBy(const LTVector& position, const LTRotation& rotation, int seconds, bool crouch) {}
void CAction_SquadThink::AddGrenade(const LTVector& position, int seconds) {}
void CAction_SquadThink::AddPlantC4() {}
void CAction_SquadThink::AddReleaseC4() {}
