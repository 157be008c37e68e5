// The bear's cannon: one shell, at the place where its target stood when it was fired.

#include "ai/skills/arena_skills.h"
#include "ai/skills/living_players.h"
#include "character/damage_types.h"
#include "nav/flight.h"
#include "protocol/boss.h"
#include "shell/math.h"
#include "shell/numbers.h"
#include "shell/senders.h"

namespace {

// Waits, fires, counts the flight and bursts. Start picks the target and sets the waiting time,
// Update moves through the phases, and the damage falls in Burst. No shell exists as an object
// here: it is a place and a time.
class ServerBigBearCannonSkill : public TunedSkill<BigBearCannonSkillInfo> {
public:
    using TunedSkill::TunedSkill;

    bool Reset() override;
    bool Start(bool announce) override;
    bool End() override;
    void Update() override;

private:
    enum Phase { kWait = 1, kFlight, kAfterBurst, kDone };

    void SetPhase(Phase phase);
    CCharacter* PickTarget() const;  ///< null for nobody
    void Fire(const LTVector& target);
    float GetFlightTime(const LTVector& target) const;  ///< 0 for a place that it can't reach
    void Fly();
    bool Burst();

    Phase m_nPhase = kWait;
    float m_fElapsed = 0;
    float m_fFlightTime = 0;
    // Tells the first update of kFlight, which fires, from the later ones, which count.
    bool m_bInFlight = false;
    TimeController m_PhaseTimer;
    // Fixed when the shell is fired, so a target that walks on can escape it.
    LTVector m_vBlast;
    int m_nTarget = -1;
    int m_nFireStayTime = 0;
};

bool ServerBigBearCannonSkill::Reset() {
    TunedSkill::Reset();
    m_nTarget = -1;
    m_bInFlight = false;
    m_nFireStayTime = GetSkillInt("Arena_BigBear_Cannon_Boom_FireStayTime");
    return true;
}

void ServerBigBearCannonSkill::SetPhase(Phase phase) {
    m_nPhase = phase;
    AnnouncePhase(m_pOwner, m_nType, phase);
}

CCharacter* ServerBigBearCannonSkill::PickTarget() const {
    // A decoy goes before all players, who are drawn only when there is none.
    if (CCharacter* const decoy = FindFirstDecoy(*m_pOwner)) return decoy;
    LivingPlayers players(kLastBearSlot);
    players.Keep([](const CCharacter& player) { return IsEligibleTarget(&player); });
    return players.Draw();
}

bool ServerBigBearCannonSkill::Start(bool /*announce*/) {
    if (!HasOwner() || !PartHostGate(*m_pOwner)) return false;
    // Set directly, so the wait is not announced as a phase.
    m_nPhase = kWait;
    m_bInFlight = false;
    m_PhaseTimer.Start(ToSpan(m_nFireStayTime));
    CCharacter* const target = PickTarget();
    // Elapsed time grows by the frame time multiplied by this speed, so at 0 it would never pass
    // the flight time.
    if (!target || !(m_Info.m_fFireSpeed > 0)) {  // its shell would never come down
        End();
        return false;
    }
    m_nTarget = GetSkillTargetIndex(*target);
    m_pOwner->SetTarget(GetSkillTargetType(*target), target->m_hObject);
    return TunedSkill::Start(true);
}

bool ServerBigBearCannonSkill::End() {
    m_bInFlight = false;
    m_nTarget = -1;
    return TunedSkill::End();
}

void ServerBigBearCannonSkill::Update() {
    if (!m_bActive) return;
    // Looked up in each update and in all phases: when the target is lost, the skill ends, even
    // with the shell in flight.
    CCharacter* const target = FindSkillTarget(*m_pOwner, m_nTarget);
    if (!target || HasWaitedTooLong()) {
        End();
        return;
    }
    // Comes after the checks above, so that a dead owner's skill can still end by a lost target or
    // by its timeout.
    if (!m_pOwner->m_bAlive) return;
    switch (m_nPhase) {
        case kWait:
            if (IsStepTimerDone(m_PhaseTimer)) SetPhase(kFlight);
            return;
        case kFlight:
            // Firing and flying never share an update, so the count starts with the frame after
            // the shot.
            if (m_bInFlight)
                Fly();
            else
                Fire(target->GetPosition());
            return;
        case kAfterBurst:
            if (!IsStepTimerDone(m_PhaseTimer)) return;
            SetPhase(kDone);
            End();
            return;
        case kDone: return;
    }
}

void ServerBigBearCannonSkill::Fire(const LTVector& target) {
    SendToClient(Pack(MSG_SC_BIGBEAR_CANNON_FIRE,
                      GAMEPROTO_SC_AI_BIGBEAR_CANNON_FIRE{.m_nAIIndex = m_pOwner->GetAIIndex(),
                                                          .m_vTarget = target,
                                                          .m_nTargetIndex = static_cast<std::uint8_t>(m_nTarget)}),
                 {});
    m_vBlast = target;
    m_fElapsed = 0;
    // For a place out of reach this is 0, and the shell bursts there as soon as Fly has counted
    // any time.
    m_fFlightTime = GetFlightTime(target);
    m_bInFlight = true;
}

// Works out the arc from a muzzle ahead of the bear and above him. For a target 1500 away on level
// ground the muzzle is 500 ahead and 550 up, which leaves 1000, shortened by kWay to 990, and a
// drop of 550.
float ServerBigBearCannonSkill::GetFlightTime(const LTVector& target) const {
    constexpr float kMuzzleReach = 500, kMuzzleHeight = 550, kWay = 0.99f, kGravity = 9.8f;
    constexpr int kLevelAngle = -90;
    constexpr float kClientPi = 3.1415f;
    const LTVector position = m_pOwner->GetPosition();
    const LTVector direction = Normalized(WayOverGround(position, target));
    const LTVector muzzle = position + direction * kMuzzleReach + LTVector{0, kMuzzleHeight, 0};
    const float distance = HorizontalDistance(muzzle, target) * kWay;
    const int degrees = TruncateToInt32(m_Info.m_fFireAngle);
    // An angle of -90 stands for a level shot. Others are turned into radians, so 45 gives about
    // 0.785.
    const float angle = degrees == kLevelAngle ? 0 : static_cast<float>(degrees) * kClientPi / 180;
    float speed = 0;
    if (!CalcLaunchSpeed(distance, target.y - muzzle.y, kGravity, angle, speed)) return 0;
    return CalcFlightTime(distance, speed, angle);
}

void ServerBigBearCannonSkill::Fly() {
    constexpr std::uint32_t kPause = 1000;
    const HOBJECT object = m_pOwner->m_hObject;
    // With frames of 0.05 s, a fire speed of 2 and a time factor of 1, each frame adds 0.1, so a
    // flight time of 3 takes about 30 frames.
    m_fElapsed += g_pServer->FrameTime(object) * m_Info.m_fFireSpeed * g_pServer->TimeFactor(object);
    // When Burst returns false, a hit has ended the skill, and neither the timer nor the phase may
    // be touched any more.
    if (!(m_fElapsed > m_fFlightTime) || !Burst()) return;
    m_bInFlight = false;
    m_PhaseTimer.Start(kPause);
    SetPhase(kAfterBurst);
}

bool ServerBigBearCannonSkill::Burst() {
    const auto isNear = [&](CCharacter& one) {
        // Height does not count, and exactly at the edge nobody is hit.
        return HorizontalDistance(one.GetPosition(), m_vBlast) < m_Info.m_fBoomSize;
    };
    const float amount = m_Info.m_fBoomDamage;
    // Decoys come first. If hitting them ends the skill, the players are left out.
    return HitArenaDecoys(*this, BlowReach::Everybody, m_pOwner->m_hObject, amount, isNear) &&
           HitArenaPlayers(*this, kLastBearSlot, BlowReach::Everybody, amount, kDamageExplosion, isNear);
}

const SkillRegistration<ServerBigBearCannonSkill> kCannon{kSkillBigBearCannon};

}  // namespace
