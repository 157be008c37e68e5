/*
 * Switches search lights on and off by time and tells the clients at each change. Load fills three
 * tables from the script: lights for a round, for a kind of monster and for the defence core. The
 * Arm methods make a light ready, and Update then takes it from armed to lit and from lit to done.
 * A core light goes on to idle and can start over. SendLitLights repeats what is burning for a
 * single client, so Update needs to send changes only.
 */
#include "modes/defence/battleship/search_lights.h"

#include "protocol/level_events.h"
#include "script/script_host.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

// ArmRound arms its lights from any state, while the other two Arm methods take idle ones only. A
// monster's light that is done therefore stays so until the next Load.
enum State : int { kIdle, kArmed, kLit, kDone };
enum Mode : std::uint8_t { kOff = 0, kAlongPath = 1, kAfterMonster = 4 };

std::int16_t NodeOf(const SearchLight& light) { return static_cast<std::int16_t>(light.nLightNodeIndex); }

void SendProperties(const SearchLight& light, HCLIENT client) {
    constexpr int kRadiiAndColor = 2 | 4 | 8;
    SendToClient(
        Pack(MSG_SC_STAGELIGHT_PROP,
             GAMEPROTO_SC_STAGELIGHT_PROP{.m_nMask = kRadiiAndColor,
                                          .m_nLight = NodeOf(light),
                                          .m_fMinRadius = light.fMinRadius,
                                          .m_fMaxRadius = light.fMaxRadius,
                                          .m_vColor = {static_cast<float>(light.nRed), static_cast<float>(light.nGreen),
                                                       static_cast<float>(light.nBlue)},
                                          .m_bFlag = true}),
        client);
}

template <class Light>
void SendOn(const Light& light, HCLIENT client) {
    MessageWriter clear = Pack(MSG_SC_STAGELIGHT_NODECLEAR);
    clear.WriteBits(static_cast<std::uint16_t>(NodeOf(light)), 16);
    SendToClient(clear, client);
    SendProperties(light, client);
    GAMEPROTO_SC_STAGELIGHT_PLOT plot{.m_nLight = NodeOf(light), .m_nMode = kAlongPath};
    // A path longer than the message can hold is cut off at its capacity.
    for (const std::int32_t point : light.m_Path)
        if (plot.m_Nodes.size() < plot.m_Nodes.capacity()) plot.m_Nodes.push_back(static_cast<std::int16_t>(point));
    SendToClient(Pack(MSG_SC_STAGELIGHT_PLOT, plot), client);
}

// For a monster's light this overload is preferred to the template above. It sends the AI index to
// follow instead of a path.
void SendOn(const SearchLightData_AI& light, HCLIENT client) {
    SendProperties(light, client);
    SendToClient(Pack(MSG_SC_STAGELIGHT_PLOT,
                      GAMEPROTO_SC_STAGELIGHT_PLOT{.m_nLight = NodeOf(light),
                                                   .m_nMode = kAfterMonster,
                                                   .m_nTarget = static_cast<std::int16_t>(light.m_nTarget)}),
                 client);
}

template <class Light>
void SwitchOn(Light& light) {
    light.m_nState = kLit;
    SendOn(light, {});
}

void SwitchOff(SearchLight& light) {
    // A light that was merely armed has never been shown, so there is nothing to tell the clients;
    // marking it done keeps it from coming on later.
    if (light.m_nState == kLit)
        SendToClient(
            Pack(MSG_SC_STAGELIGHT_PLOT, GAMEPROTO_SC_STAGELIGHT_PLOT{.m_nLight = NodeOf(light), .m_nMode = kOff}), {});
    light.m_nState = kDone;
}

}  // namespace

void AI2BattleShip_SearchLightSystem::Load() {
    *this = {};
    CallScriptFunction("AI2BattleShip_SetSearchLightSystem", m_RoundLights);
    CallScriptFunction("AI2BattleShip_SetSearchLightSystem_AI", m_MonsterLights);
    CallScriptFunction("AI2BattleShip_SetSearchLightSystem_DefenceCore", m_CoreLights);
}

void AI2BattleShip_SearchLightSystem::ArmRound(int round) {
    // All round lights share this clock, so their times count from the start of the round.
    m_fClock = 0;
    for (SearchLightData& light : m_RoundLights)
        if (light.nRoundNum == round) light.m_nState = kArmed;
}

void AI2BattleShip_SearchLightSystem::ArmForMonster(int round, int aiKind, int aiIndex) {
    for (SearchLightData_AI& light : m_MonsterLights) {
        // Every idle light that fits takes the same monster. A second one of its kind in that
        // round finds them armed already and gets none.
        if (light.nRoundNum != round || light.m_nState != kIdle || light.nAITableIndex != aiKind) continue;
        light.m_nState = kArmed;
        light.m_nTarget = aiIndex;
    }
}

void AI2BattleShip_SearchLightSystem::OnMonsterDied(int aiIndex) {
    for (SearchLightData_AI& light : m_MonsterLights) {
        if (light.m_nTarget != aiIndex) continue;
        // Forgetting the index keeps a later death with the same number from touching this light
        // again.
        light.m_nTarget = -1;
        SwitchOff(light);
    }
}

void AI2BattleShip_SearchLightSystem::ArmCore() {
    for (SearchLightData_DefenceCore& light : m_CoreLights) {
        // Further hits neither restart the wait nor prolong a light that is burning or cooling
        // down.
        if (light.m_nState != kIdle) continue;
        light.m_nState = kArmed;
        light.m_fCountdown = light.fElapsedTime;
    }
}

void AI2BattleShip_SearchLightSystem::AllOff() {
    m_fClock = 0;
    for (SearchLightData& light : m_RoundLights)
        if (light.m_nState != kIdle) SwitchOff(light);  // whoever still waits would come on in the next round
    for (SearchLightData_AI& light : m_MonsterLights)
        if (light.m_nState == kLit) SwitchOff(light);
    for (SearchLightData_DefenceCore& light : m_CoreLights) {
        if (light.m_nState != kLit) continue;
        SwitchOff(light);
        // The light is done now, and with nothing left to wait for, the next Update makes it idle
        // without the cool time.
        light.m_fCountdown = 0;
    }
}

void AI2BattleShip_SearchLightSystem::Update(float seconds) {
    m_fClock += seconds;
    for (SearchLightData& light : m_RoundLights) {
        // With an `fElapsedTime` of 5 and an `fDulationTime` of 10, a light comes on just after
        // second 5 and goes out just after second 15.
        if (light.m_nState == kArmed && light.fElapsedTime < m_fClock)
            SwitchOn(light);
        else if (light.m_nState == kLit && light.fElapsedTime + light.fDulationTime < m_fClock)
            SwitchOff(light);
    }
    for (SearchLightData_AI& light : m_MonsterLights) {
        // These lights have no common clock: each counts down its own table values from the moment
        // it is armed. That uses the values up, and only Load brings them back.
        if (light.m_nState == kArmed && (light.fElapsedTime -= seconds) < 0)
            SwitchOn(light);
        else if (light.m_nState == kLit && (light.fDulationTime -= seconds) < 0)
            SwitchOff(light);
    }
    for (SearchLightData_DefenceCore& light : m_CoreLights) {
        // One countdown serves every phase, and an idle light doesn't run it. With a wait of 2, a
        // duration of 10 and a cool time of 30, a hit starts a cycle of about 42 seconds before
        // the next hit can arm the light again.
        if (light.m_nState == kIdle || (light.m_fCountdown -= seconds) >= 0) continue;
        if (light.m_nState == kArmed) {
            SwitchOn(light);
            light.m_fCountdown = light.fDulationTime;
        } else if (light.m_nState == kLit) {
            SwitchOff(light);
            light.m_fCountdown = light.fCoolTime;
        } else {
            light.m_nState = kIdle;
        }
    }
}

void AI2BattleShip_SearchLightSystem::SendLitLights(HCLIENT client) const {
    const auto send = [client](const auto& lights) {
        for (const auto& light : lights)
            if (light.m_nState == kLit) SendOn(light, client);
    };
    send(m_RoundLights);
    send(m_CoreLights);
    send(m_MonsterLights);
}
