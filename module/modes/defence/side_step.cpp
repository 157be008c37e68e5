/*
 * Adds up the damage a monster takes and, once there is enough, may start a step to the side that
 * lasts a set time. AddDamage starts the step, Update runs down its time and then the cool time,
 * and Shift replaces the goal while the step lasts. During both times new damage isn't counted.
 */
#include "modes/defence/side_step.h"

#include "script/script_host.h"
#include "shell/capped_sum.h"
#include "shell/math.h"
#include "shell/random.h"

#include <algorithm>

CAI2_AISystem_SideStep::CAI2_AISystem_SideStep(const std::string& prefix) {
    // The last key has no underscore before its final word: the prefix X gives
    // X_SideStep_CoolTime, but X_SideStepTime.
    const std::string name = prefix + "_SideStep";
    ReadScriptValues({{name + "_ActiveSumDamage", &m_nActiveDamage},
                      {name + "_ActiveMinimumLength", &m_fMinimumLength},
                      {name + "_ActiveProbability", &m_nProbability},
                      {name + "_SpeedRate", &m_fSpeedRate},
                      {name + "_MoveValue", &m_fMoveValue},
                      {name + "_CoolTime", &m_fCoolTime},
                      {name + "Time", &m_fStepTime}});
}

void CAI2_AISystem_SideStep::Reset() {
    m_nDamage = 0;
    m_fTimeLeft = m_fCoolTimeLeft = 0;
}

void CAI2_AISystem_SideStep::AddDamage(int amount, const LTVector& position, const LTVector& target) {
    // A damage limit of zero or less turns side steps off.
    if (IsActive() || m_fCoolTimeLeft > 0 || m_nActiveDamage <= 0) return;
    m_nDamage = CappedSum(m_nDamage, std::max(amount, 0));
    // When the target is too near, the sum is kept. With a limit of 100, hits of 60 and 50 at
    // close range start nothing, but the next hit from farther away goes on to the draw at once.
    if (m_nDamage < m_nActiveDamage || VectorDistanceSqr(position, target) <= m_fMinimumLength * m_fMinimumLength)
        return;
    // Spent before the draw, so a failed draw costs the whole sum and the damage must build up
    // again.
    m_nDamage = 0;
    // The draw gives 0 to 99: a probability of 30 passes for 0 to 29, one of 0 never, one of 100
    // always.
    if (GetRandomInt(0, 99) >= m_nProbability) return;
    m_fTimeLeft = m_fStepTime;
    m_fCoolTimeLeft = m_fCoolTime;
    m_fSide = GetRandomInt(0, 1) == 0 ? -1.0f : 1.0f;
}

// The cool time is set when the step starts but waits until it is over: a step of 1 second and a
// cool time of 5 keep the next one away for about 6.
void CAI2_AISystem_SideStep::Update(float seconds) {
    if (IsActive())
        m_fTimeLeft -= seconds;
    else
        m_fCoolTimeLeft = std::max(m_fCoolTimeLeft - seconds, 0.0f);
}

LTVector CAI2_AISystem_SideStep::Shift(const LTVector& position, const LTVector& goal) const {
    if (!IsActive()) return goal;
    LTVector way = goal - position;
    way.y = 0;
    Normalize(way);
    // Swapping x and z with one sign changed gives the level direction at right angles to the way:
    // for a way along +z it is +x. The new goal is measured from the monster's own position, not
    // from the old goal.
    return position + LTVector{way.z, 0, -way.x} * (m_fMoveValue * m_fSide);
}
