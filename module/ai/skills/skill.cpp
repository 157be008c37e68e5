/*
 * Gives skills their common core: timers borrowed from a shared manager, and a duration that Start
 * begins and Update answers with End once it is done.
 */
#include "ai/skills/skill.h"

#include <utility>

Skill::~Skill() = default;

void Skill::TakeTimer(TimeController*& timer) {
    if (!m_pTimers) return;
    ReturnTimer(timer);
    timer = m_pTimers->CreateController();
    if (timer) *timer = {};
}

void Skill::ReturnTimer(TimeController*& timer) {
    // The exchange empties the caller's pointer, so a second return does nothing.
    if (m_pTimers && timer) m_pTimers->Remove(std::exchange(timer, nullptr));
}

bool Skill::Reset() {
    TakeTimer(m_pDurationTimer);
    m_bActive = m_bReleasePending = m_bPhaseFlag = false;
    m_nDuration = m_nSkillId = m_nAIIndex = 0;
    m_pInfo = nullptr;
    return true;
}

void Skill::Release() { ReturnTimer(m_pDurationTimer); }

bool Skill::Start(bool announce) {
    // A failed notice leaves the timer and m_bActive untouched.
    if (!m_pDurationTimer || (announce && !SendUsedSkill({}))) return false;
    m_pDurationTimer->Start(m_nDuration);
    return m_bActive = true;
}

void Skill::Update() {
    if (m_bActive && m_pDurationTimer && m_pDurationTimer->m_bDone) End();
}

bool Skill::SetInfo(const SkillInfo& info) {
    m_BaseInfo = info;
    m_pInfo = &m_BaseInfo;
    return true;
}
