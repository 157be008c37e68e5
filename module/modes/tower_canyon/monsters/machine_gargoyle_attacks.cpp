// What it does from where it stands: energy waves and the eye beam.

#include "ai/fight_tools.h"
#include "ai/path_tools.h"
#include "modes/tower_canyon/monsters/common/strikes.h"
#include "modes/tower_canyon/monsters/machine_gargoyle.h"
#include "protocol/message_class.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/numbers.h"
#include "shell/random.h"
#include "shell/senders.h"

#include <algorithm>
#include <utility>

namespace {

constexpr float kBeamDepth = 140;  // cm under its target

// The fraction is dropped, so 850.7 goes out as 850, and the speed has to fit into 16 bits, below
// 65536.
void WriteSpeed(MessageWriter& notice, float speed) {
    notice.WriteBits(static_cast<std::uint32_t>(TruncateToInt32(speed)), 16);
}

}  // namespace

// --- Energy waves, high or low ones

void MachineGargoyle::ChargeEnergyWaves(int count) {
    // Both speeds are needed even for a single wave, since its height is left to chance. Returning
    // before any notice is packed leaves `m_bSkillActive` clear.
    if (!(m_fHighWaveSpeed > 0 && m_fLowWaveSpeed > 0)) return;  // they would never go
    m_nWaveCount = count;
    m_nWavesStarted = 0;
    StopMoving();
    BeginStep("M-skill_01_1");
    MessageWriter notice = PackSkillInfo(kWaveCharge);
    notice.WriteBits(m_nWaveCount > 1, 1);
    // Still the height of the wave before this skill; NextEnergyWave draws the new one.
    notice.WriteBits(m_bLastWaveHigh, 1);
    SendToClient(notice, {});
}

// Follows the charge and each wave. The wave is counted before it is fired, so a series of three
// comes back here with 3 started and goes idle.
void MachineGargoyle::NextEnergyWave() {
    if (m_nWaveCount <= m_nWavesStarted) return ReturnToIdle();
    ++m_nWavesStarted;
    m_bLastWaveHigh = Rand() % 2 == 0;
    // The name chosen here also decides what is fired, as BindSteps ties the one to FireHighWave
    // and the other to FireLowWave.
    BeginStep(m_bLastWaveHigh ? "M-skill_01_2" : "M-skill_02_2");
    SendSkillInfo(kWaveStart);
}

void MachineGargoyle::FireHighWave() {
    BeginStep("M-skill_01_3");
    SendWave({0, 35, 0}, m_fHighWaveSpeed);
}

void MachineGargoyle::FireLowWave() {
    BeginStep("M-skill_02_3");
    SendWave({0, -25, 0}, m_fLowWaveSpeed);
}

void MachineGargoyle::SendWave(const LTVector& offset, float speed) {
    constexpr float kHalfHeight = 20;
    const LTRotation rotation = GetRotation();
    const LTVector forward = GetRotationForward(rotation), start = GetEnginePosition(*this) + offset;
    MessageWriter notice = PackSkillInfo(kWaveFire);
    notice.WriteDirection(forward);
    notice.WritePosition(start);
    WriteSpeed(notice, speed);
    SendToClient(notice, {});
    // The box is kept as the two ends of its diagonal. With a width of 100 and a depth of 50,
    // unrotated, they lie at (100, 20, 50) and (-100, -20, -50) from the start.
    const LTVector corner = RotateVector(rotation, {m_fWaveWidth, kHalfHeight, m_fWaveDepth});
    m_Waves.push_back({.from = start + corner, .to = start - corner, .velocity = forward * speed});
}

/// It goes through walls until it is far away.
bool MachineGargoyle::MoveWaves(float seconds) {
    constexpr float kReach = 6000, kBody = 200;
    const LTVector place = GetEnginePosition(*this);
    // The distance is taken from where the boss is now, not from where the wave began.
    std::erase_if(m_Waves, [&](EnergyWave& wave) {
        wave.from += wave.velocity * seconds;
        wave.to += wave.velocity * seconds;
        return VectorDistance(place, (wave.from + wave.to) * 0.5f) > kReach;
    });
    const float damage = m_fWaveDamage + static_cast<float>(GetNamedValue("EnergyWave"));
    // Waves are looked up by index, and the loop is left as soon as a strike has ended the match,
    // since `m_Waves` belongs to that life.
    for (std::size_t i = 0; i < m_Waves.size(); ++i) {
        const auto isHit = [&](CCharacter& player) {
            EnergyWave& wave = m_Waves[i];
            bool& hit = wave.hit[static_cast<std::size_t>(player.tCharacterIndex)];
            // A cheap test ahead of the cast: half the diagonal and 200 for the body. The box of
            // 100, 20 and 50 gives about 114 + 200 = 314.
            const float reach = VectorDistance(wave.from, wave.to) / 2 + kBody;
            if (hit || VectorDistance(player.GetPosition(), (wave.from + wave.to) * 0.5f) > reach) return false;
            const auto isPlayer = [&](HOBJECT object) { return object == player.m_hObject; };
            // Only a real hit is recorded, so a player whom the diagonal misses is tried again in
            // the next step.
            return hit = g_pServer->CastSegment(wave.from, wave.to, kCastObjects, isPlayer).has_value();
        };
        if (!StrikePlayers(*this, {.damage = damage}, isHit)) return false;
    }
    return true;
}

// --- The eye beam, which runs over the floor after its target

void MachineGargoyle::StartEyeBeam() {
    const LTVector place = GetEnginePosition(*this), target = GetTargetPosition();
    // Refused before anything is changed, so another skill may start instead.
    if (!GetTargetHandle() || VectorDistance(target, place) < m_fBeamRange) return;
    m_bBeamFollows = true;
    StopMoving();
    // Starts below the boss itself, but already at the depth under the target.
    m_vBeamPoint = {place.x, target.y - kBeamDepth, place.z};
    MessageWriter notice = PackSkillInfo(kBeamReady);
    notice.WritePosition(m_vBeamPoint);
    WriteSpeed(notice, m_fBeamSpeed);
    notice.WriteObject(GetTargetHandle());
    SendToClient(notice, {});
    BeginStep("M-skill_06_1");
}

/// It stays where it is when its target is gone.
void MachineGargoyle::MoveBeam(float seconds) {
    LTVector target;
    if (!g_pServer->GetPosition(GetTargetHandle(), target)) return;
    // Both points get the same height, so the beam moves level and its whole speed goes along the
    // floor.
    target.y = m_vBeamPoint.y = target.y - kBeamDepth;
    m_vBeamPoint += Normalized(target - m_vBeamPoint) * (m_fBeamSpeed * seconds);
}

void MachineGargoyle::FireEyeBeam() {
    // Stops the beam first, so that the blow falls on the very point that the clients are told.
    m_bBeamFollows = false;
    MessageWriter notice = PackSkillInfo(kBeamFire);
    notice.WritePosition(m_vBeamPoint);
    SendToClient(notice, {});
    BeginStep("M-skill_06_2");
    HitPlayers hit{};
    // Comes last because it may end the match. The marks are local: each shot may hit every player
    // anew, but once.
    StrikeAround(m_vBeamPoint, m_fBeamRadius, m_fBeamDamage + static_cast<float>(GetNamedValue("EyeBeam")), hit);
}

// The skill still counts as running until this last animation is over.
void MachineGargoyle::EndEyeBeam() { BeginStep("M-skill_06_3"); }
