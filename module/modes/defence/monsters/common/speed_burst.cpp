/*
 * Switches a monster between its burst rate and 1. Start sets the timer going, and Apply has to
 * run on every update, for it both ends the burst and sets the rate.
 */
#include "modes/defence/monsters/common/speed_burst.h"

#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/utils.h"

void SpeedBurst::ReadTuning(const std::string& kind, bool fromStart) {
    // The texts are as scripts know them.
    ReadScriptValues({{kind + "_AccelationTime", &m_fTime, 1}, {kind + "_AccelationRate", &m_fRate, 1}});
    m_bActive = fromStart;
}

void SpeedBurst::Start() {
    m_Timer.Start(ToMilliseconds(m_fTime));
    m_bActive = true;
}

void SpeedBurst::Apply(AIServerObject& monster) {
    m_Timer.Update(g_pServer->Milliseconds());
    if (m_Timer.m_bDone) m_bActive = false;
    monster.SetMoveSpeedRate(m_bActive ? m_fRate : 1);
}

void SpeedBurstMonster::OnUpdate(float seconds) {
    WithLife::OnUpdate(seconds);
    m_Burst.Apply(*this);
}

// A further hit during a burst starts the time again and doesn't raise the rate.
void SpeedBurstMonster::OnHit(const DamageStruct&, bool) { m_Burst.Start(); }
