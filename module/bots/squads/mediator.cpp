/*
 * Keeps each colleague's pointer and its mediator's list in step, so that either side may be
 * destroyed first.
 */
#include "bots/squads/mediator.h"

void CColleagueClass::SendToMediator(int id, int event) const {
    if (m_pMediator) m_pMediator->Notify(id, event);
}

void CColleagueClass::ClearMediator() {
    if (m_pMediator) m_pMediator->RemoveColleague(*this);
}

CMediatorClass::~CMediatorClass() {
    for (CColleagueClass* const colleague : m_Colleagues) colleague->m_pMediator = nullptr;
}

void CMediatorClass::AddColleague(CColleagueClass& colleague) {
    // It leaves the old mediator first, so a colleague stands in one list, and once even when it
    // joins again.
    colleague.ClearMediator();
    colleague.m_pMediator = this;
    m_Colleagues.push_back(&colleague);
}

void CMediatorClass::RemoveColleague(CColleagueClass& colleague) {
    if (colleague.m_pMediator != this) return;
    colleague.m_pMediator = nullptr;
    std::erase(m_Colleagues, &colleague);
}
