// What Uranus brings down on an area, and the earthquake.

#include "ai/level/sl_node.h"
#include "ai/skills/skill_routines.h"
#include "modes/tower_canyon/canyon/player.h"
#include "modes/tower_canyon/monsters/uranus_controller.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/random.h"
#include "shell/room_info.h"
#include "shell/utils.h"

#include <algorithm>
#include <numeric>

// --- Missiles

void Uranus_Missile::Load(const std::string& scripts) {
    // Turns the difficulty into a script suffix from 0 to 3; whatever lies above 4 shares the last
    // one.
    const int difficulty = std::clamp(GetDifficultyInGroupOf5() - 1, 0, 3);
    ReadScriptClassValues(scripts, {{"Missile_Twice_Prob_" + std::to_string(difficulty), &m_nTwicePercent, 0}});
}

void Uranus_Missile::Start(UranusController& boss) {
    ReadScriptClassValues(boss.Monster().m_strScriptClass, {{"Missile_Range", &m_fRange, 200},
                                                            {"Missile_Damage", &m_fDamage, 30},
                                                            {"Missile_MaxTarget", &m_nMaxTarget, 15},
                                                            {"Missile_FlightTime", &m_fFlightTime, 0},
                                                            {"Missile_ChargingTime", &m_fChargingTime, 0}});
    // Targets may be left over if his life ended while missiles were in the air.
    m_Targets.clear();
    // Decided once for the whole attack: a second salvo at most, and none at 0 percent.
    m_nSalvosLeft = m_nTwicePercent > GetRandomUpTo(100) ? 1 : 0;
    SetPhase(boss, kStarts);
}

/// Launch and end lead on before the clients hear of them.
void Uranus_Missile::SetPhase(UranusController& boss, Phase phase) {
    constexpr std::uint32_t kStartTime = 1000;  // ms
    // Set before the switch, because launch and end call this method again. The inner call's phase
    // has to be the one that remains.
    m_ePhase = phase;
    switch (phase) {
        case kStarts: m_Timer.Start(kStartTime); break;
        case kCharges: m_Timer.Start(ToMilliseconds(m_fChargingTime)); break;
        case kLaunches:
            // The list must be ready before kFly, since Update takes an empty list to mean that
            // all have landed.
            PickTargets(boss);
            SetPhase(boss, kFly);
            break;
        case kOver:
            // With a salvo left, the phase is kStarts again when this returns, so Update goes on
            // reporting true. Only without one does kOver remain and end the attack.
            if (m_nSalvosLeft == 0) break;
            --m_nSalvosLeft;
            SetPhase(boss, kStarts);
            break;
        default: break;
    }
    boss.Tell(UranusMind::kMissiles, AsByte(0), phase);
}

void Write(MessageWriter& message, const Uranus_Missile& salvo) {
    // Eight bits are enough, since no area has more than 28 nodes to pick from. Clients get the
    // delay and not the launch time, which is on the server's clock.
    message.WriteBits(static_cast<std::uint32_t>(salvo.m_Targets.size()), 8);
    for (const Uranus_Missile::Target& target : salvo.m_Targets) {
        message.WriteBits(target.delay, 32);
        message.WritePosition(target.place);
    }
}

void Uranus_Missile::PickTargets(const UranusController& boss) {
    constexpr std::uint32_t kInterval = 100;  // ms
    struct {
        int first, count;
    } nodes{};
    // Each area has its own run of nodes: 2000 to 2027, 2028 to 2054 and 2055 to 2064. Any other
    // area yields no targets, and the salvo ends without a hit.
    switch (boss.m_nArea) {
        case UranusMind::kLeftArea: nodes = {2000, 28}; break;
        case UranusMind::kMiddleArea: nodes = {2028, 27}; break;
        case UranusMind::kRightArea: nodes = {2055, 10}; break;
        default: break;
    }
    std::vector<int> candidates(static_cast<std::size_t>(nodes.count));
    std::iota(candidates.begin(), candidates.end(), nodes.first);
    Shuffle(candidates);
    // Cutting a shuffled list picks nodes at random without repeating one. The clamp keeps the cut
    // from growing the list: 15 missiles against the right area become 10.
    candidates.resize(static_cast<std::size_t>(std::clamp(m_nMaxTarget, 0, nodes.count)));
    std::uint32_t delay = 0;
    for (const int candidate : candidates) {
        Target target{.launch = g_pServer->Milliseconds() + delay, .delay = delay};
        // A node that isn't found costs a missile but leaves no pause, as the delay grows only
        // after a target is added.
        if (!g_pServer->GetPosition(FindSkillNode(candidate, kSLNodeRappel), target.place)) continue;
        m_Targets.push_back(target);
        delay += kInterval;
    }
    // Sends the whole list through Write, before the clients hear that the missiles fly.
    boss.Tell(UranusMind::kMissiles, AsByte(1), *this);
}

bool Uranus_Missile::Update(UranusController& boss) {
    m_Timer.Update(g_pServer->Milliseconds());
    switch (m_ePhase) {
        case kStarts:
            if (m_Timer.m_bDone) SetPhase(boss, kCharges);
            break;
        case kCharges:
            if (m_Timer.m_bDone) SetPhase(boss, kLaunches);
            break;
        case kFly:
            if (m_Targets.empty())
                SetPhase(boss, kHaveLanded);
            else
                Land(boss);
            break;
        // Lasts a single update, which then either ends the attack or starts the second salvo.
        case kHaveLanded: SetPhase(boss, kOver); break;
        default: break;
    }
    return m_ePhase != kOver;
}

void Uranus_Missile::Land(UranusController& boss) {
    const std::uint32_t now = g_pServer->Milliseconds(), flightTime = ToMilliseconds(m_fFlightTime);
    const auto hasLanded = [=](const Target& target) {
        // The signed difference copes with launches still to come and with a clock that wraps. At
        // 1000, a launch at 1200 with 500 of flight gives -700, not landed; unsigned, it would be
        // a huge number and count as landed.
        return static_cast<std::int32_t>(now - target.launch - flightTime) > 0;
    };
    // Looking at the front is enough: launch times ascend and the flight time is the same for all.
    // One update may land several.
    while (!m_Targets.empty() && hasLanded(m_Targets.front())) {
        const LTVector place = m_Targets.front().place;
        // Removed before the strike, with its place copied, so that it can't land twice and
        // nothing in the list is needed afterwards.
        m_Targets.erase(m_Targets.begin());
        if (!boss.Strike({.damage = m_fDamage + boss.GetBonus("Missile"), .weapon = 0},
                         [&](CCharacter& player) { return VectorDistance(player.GetPosition(), place) < m_fRange; }))
            return;
    }
}

// --- The earthquake

void Uranus_Earthquake::Start(UranusController& boss) {
    ReadScriptClassValues(boss.Monster().m_strScriptClass, {{"Earthquake_MovePenalty", &m_fMovePenalty, 0.3},
                                                            {"Earthquake_Damage", &m_fDamage, 40},
                                                            {"Earthquake_PenaltyTime", &m_fPenaltyTime, 0},
                                                            {"Earthquake_ChargingTime", &m_fChargingTime, 0},
                                                            {"Earthquake_SmashingTime", &m_fSmashingTime, 0},
                                                            {"Earthquake_DamageTime", &m_fDamageTime, 0}});
    // Lets the towers be hit once in each earthquake, although Smash runs in many frames.
    m_bTowersHit = false;
    Enter(boss, kCharges, m_fChargingTime);
}

/// The clients let it shake by themselves.
void Uranus_Earthquake::Enter(const UranusController& boss, Phase phase, float seconds) {
    m_ePhase = phase;
    m_Timer.Start(ToMilliseconds(seconds));
    if (phase != kShakes) boss.Tell(UranusMind::kEarthquake, AsByte(0), phase);
}

bool Uranus_Earthquake::Update(UranusController& boss) {
    constexpr float kShakeTime = 1;  // seconds
    const std::uint32_t now = g_pServer->Milliseconds();
    m_Timer.Update(now);
    if (m_Timer.m_bDone) {
        switch (m_ePhase) {
            case kCharges: Enter(boss, kSmashes, m_fSmashingTime); break;
            case kSmashes: Enter(boss, kShakes, kShakeTime); break;
            // Reached when the shaking is over; tells the clients the end and hands control back
            // to the controller.
            default: Enter(boss, kOver, 0); return false;
        }
    }
    // Strikes in each frame at the start of the shaking. A damage time of 0.3 gives a window of
    // 300 ms, 0 gives none, and more than 1 is cut off by the end of the shaking.
    if (m_ePhase == kShakes && now - m_Timer.m_nStart < ToMilliseconds(m_fDamageTime)) Smash(boss);
    return true;
}

/// Who is slowed already has had his part.
void Uranus_Earthquake::Smash(UranusController& boss) {
    const std::uint32_t penaltyTime = ToMilliseconds(m_fPenaltyTime);
    if (!std::exchange(m_bTowersHit, true)) boss.DamageRideTowers("Earthquake_DamageToRideTower");
    boss.Strike({.damage = m_fDamage + boss.GetBonus("Earthquake"), .weapon = 0}, [=, this](CCharacter& player) {
        auto* const person = dynamic_cast<CAI3DezivIdovur_PlayerController*>(&player);
        // The slowing set below also marks who has been hit, so the next frame passes him over. A
        // player spared for his move state is asked again in each frame while the window lasts.
        if (!person || person->GetMoveStateFlag() || person->IsGasPoisoned()) return false;
        person->SetGasPoison(true, penaltyTime, m_fMovePenalty);
        return true;
    });
}
