// The weapons of the big bear are monsters of their own. While one of them is at work, the bear stands still.

#include "ai/level/sl_node.h"
#include "ai/object_manager.h"
#include "ai/skills/arena_skills.h"
#include "character/damage.h"
#include "nav/flight.h"
#include "protocol/boss.h"
#include "shell/math.h"
#include "shell/numbers.h"
#include "shell/random.h"
#include "shell/senders.h"

#include <vector>

namespace {

// Runs three weapons as separate skills, each registered at the end under its own skill number.
// Every Start has to pass PartHostGate; after that Update moves the skill on by timers or clock
// stamps until it calls End. The cannon fixes its blast point when it fires, the gatling drags a
// damage zone after its target, and the launcher spreads missiles over level nodes. All three deal
// damage through HitArenaPlayers and HitArenaDecoys, and a false from these cuts the update short.
// This helper gives the cannon and the gatling the kind of target to set on their owner.
int GetTargetType(const CCharacter& target) { return target.m_bAIObject ? kAITargetMonster : kAITargetCharacter; }

// ---- Cannon: one shell, at the place where its target stood

class ServerBigBearCannonSkill : public TunedSkill<BigBearCannonSkillInfo> {
public:
    using TunedSkill::TunedSkill;

    bool Reset() override;
    bool Start(bool announce) override;
    bool End() override;
    void Update() override;

private:
    // Start sets kWait without announcing it. The other phases go out through SetPhase as 2, 3 and
    // 4.
    enum Phase { kWait = 1, kFlight, kAfterBurst, kDone };

    void SetPhase(Phase phase);
    CCharacter* PickTarget() const;  ///< null for nobody
    void Fire(const LTVector& target);
    float GetFlightTime(const LTVector& target) const;  ///< 0 for a place that it can't reach
    void Fly();
    bool Burst();

    Phase m_nPhase = kWait;
    // Flight progress, already scaled by the fire speed and the time factor; compared with
    // m_fFlightTime.
    float m_fElapsed = 0;
    float m_fFlightTime = 0;
    // Splits kFlight in two: false means that the shell is still to be fired, true that it is on
    // its way.
    bool m_bInFlight = false;
    TimeController m_PhaseTimer;
    // Fixed by Fire. The target can walk out of the blast while the shell flies.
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
    if (CCharacter* const decoy = FindFirstDecoy(*m_pOwner)) return decoy;
    // One place for each slot from first to last inclusive, so the loop below can't overrun it.
    CCharacter* players[kLastBearSlot - kFirstArenaSlot + 1];
    int count = 0;
    for (int slot = kFirstArenaSlot; slot <= kLastBearSlot; ++slot)
        if (CCharacter* const character = GetCharacterInSlot(slot); IsEligibleTarget(character))
            players[count++] = character;
    // The test for an empty list also keeps the remainder from dividing by zero.
    return count > 0 ? players[Rand() % count] : nullptr;
}

bool ServerBigBearCannonSkill::Start(bool /*announce*/) {
    if (!HasOwner() || !PartHostGate(*m_pOwner)) return false;
    m_nPhase = kWait;
    m_bInFlight = false;
    // The wait before the shot starts now; Update turns to kFlight when it is over.
    m_PhaseTimer.Start(ToSpan(m_nFireStayTime));
    CCharacter* const target = PickTarget();
    // Written as a negated comparison so that a speed that is not a number is refused too, along
    // with zero and below.
    if (!target || !(m_Info.m_fFireSpeed > 0)) {  // its shell would never come down
        End();
        return false;
    }
    m_nTarget = GetSkillTargetIndex(*target);
    m_pOwner->SetTarget(GetTargetType(*target), target->m_hObject);
    return TunedSkill::Start(true);
}

bool ServerBigBearCannonSkill::End() {
    m_bInFlight = false;
    m_nTarget = -1;
    return TunedSkill::End();
}

void ServerBigBearCannonSkill::Update() {
    if (!m_bActive) return;
    // The target is needed in every phase, even after the shot: if it is gone, the skill ends and
    // a shell in flight never bursts. This comes before the test of the owner's life, so a dead
    // bear's skill can still end here.
    CCharacter* const target = FindSkillTarget(*m_pOwner, m_nTarget);
    if (!target || HasWaitedTooLong()) {
        End();
        return;
    }
    if (!m_pOwner->m_bAlive) return;
    switch (m_nPhase) {
        case kWait:
            if (IsStepTimerDone(m_PhaseTimer)) SetPhase(kFlight);
            return;
        case kFlight:
            // The first update in kFlight fires, the later ones fly. The position is read at the
            // shot, not at Start, so the target can move during the wait.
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
        case kDone:
            return;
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
    // Zero for a place out of reach. The shell then bursts on the first Fly that adds any time.
    m_fFlightTime = GetFlightTime(target);
    m_bInFlight = true;
}

float ServerBigBearCannonSkill::GetFlightTime(const LTVector& target) const {
    constexpr float kMuzzleReach = 500, kMuzzleHeight = 550, kWay = 0.99f, kGravity = 9.8f;
    constexpr int kLevelAngle = -90;
    constexpr float kClientPi = 3.1415f;
    const LTVector position = m_pOwner->GetPosition();
    // The height is left out, so the muzzle lies level in front of the bear whatever the target's
    // height.
    const LTVector direction = Normalized({target.x - position.x, 0, target.z - position.z});
    const LTVector muzzle = position + direction * kMuzzleReach + LTVector{0, kMuzzleHeight, 0};
    // For a target 2500 ahead on the flat, the muzzle at 500 leaves 2000, and the factor makes it
    // 1980.
    const float distance = HorizontalDistance(muzzle, target) * kWay;
    const int degrees = TruncateToInt32(m_Info.m_fFireAngle);
    // Whole degrees only: 45.7 counts as 45 and gives 0.785375 with this short pi. An angle of -90
    // is taken as level fire, 0.
    const float angle = degrees == kLevelAngle ? 0 : static_cast<float>(degrees) * kClientPi / 180;
    float speed = 0;
    // Height is measured from the muzzle, so a target on the bear's own level lies at -550.
    if (!CalcLaunchSpeed(distance, target.y - muzzle.y, kGravity, angle, speed)) return 0;
    return CalcFlightTime(distance, speed, angle);
}

void ServerBigBearCannonSkill::Fly() {
    constexpr std::uint32_t kPause = 1000;
    const HOBJECT object = m_pOwner->m_hObject;
    // The fire speed shortens the flight instead of entering the launch formula. At a speed of 2
    // and a time factor of 1, a flight time of 3 is used up after 1.5 of frame time.
    m_fElapsed += g_pServer->FrameTime(object) * m_Info.m_fFireSpeed * g_pServer->TimeFactor(object);
    // Burst strikes when it is called, so the time test must stand first. If Burst returns false,
    // the phase is left as it is.
    if (!(m_fElapsed > m_fFlightTime) || !Burst()) return;
    m_bInFlight = false;
    m_PhaseTimer.Start(kPause);
    SetPhase(kAfterBurst);
}

// Decoys are struck before players, the other way round from the gatling and the launcher.
bool ServerBigBearCannonSkill::Burst() {
    const auto isNear = [&](CCharacter& one) {
        return HorizontalDistance(one.GetPosition(), m_vBlast) < m_Info.m_fBoomSize;
    };
    const float amount = m_Info.m_fBoomDamage;
    return HitArenaDecoys(*this, BlowReach::Everybody, m_pOwner->m_hObject, amount, isNear) &&
           HitArenaPlayers(*this, kLastBearSlot, BlowReach::Everybody, amount, kDamageExplosion, isNear);
}

// ---- Gatling: its bullets follow somebody over the ground

class ServerBigBearGatlingSkill : public TunedSkill<BigBearGatlingSkillInfo> {
public:
    using TunedSkill::TunedSkill;

    bool Reset() override;
    bool Start(bool announce) override;
    bool End() override;
    void Update() override;

private:
    // Damage falls in every phase but kIdle; the aim moves only in kChase.
    enum Phase { kIdle, kStay, kChase, kWindDown };

    void SetPhase(Phase phase);
    CCharacter* FindTarget() const;  ///< null once he has left
    CCharacter* PickTarget() const;
    void SendTargetInfo(const CCharacter& target) const;
    void ChaseAim(CCharacter& target);
    bool BulletZoneDamage();

    // Milliseconds spent in kChase, kept as a float and truncated when compared.
    float m_fFireTime = 0;
    float m_fMoveSpeed = 0;  ///< cm a millisecond
    float m_fZoneDamage = 0;
    float m_fZoneRange = 0;
    int m_nZoneGapTime = 0;
    int m_nMoveStartStayTime = 0;

    Phase m_nPhase = kIdle;
    std::uint32_t m_nPhaseStart = 0;
    std::uint32_t m_nLastChase = 0;
    std::uint32_t m_nLastBullets = 0;
    // A handle and not a pointer, since the target may leave the game between two updates.
    // FindTarget resolves it each time.
    HOBJECT m_hTarget;
    LTVector m_vAim;
};

bool ServerBigBearGatlingSkill::Reset() {
    TunedSkill::Reset();
    m_nPhase = kIdle;
    m_hTarget = {};
    m_fFireTime = GetSkillFloat("Arena_BigBear_Gatling_FireTime");
    m_fMoveSpeed = GetSkillFloat("Arena_BigBear_Gatling_MoveSpeed");
    m_fZoneDamage = GetSkillFloat("Arena_BigBear_Gatling_BulletZoneDamage");
    m_fZoneRange = GetSkillFloat("Arena_BigBear_Gatling_BulletZoneRange");
    m_nZoneGapTime = GetSkillInt("Arena_BigBear_Gatling_BulletZoneGapTime");
    m_nMoveStartStayTime = GetSkillInt("Arena_BigBear_Gatling_MoveStartStayTime");
    return true;
}

void ServerBigBearGatlingSkill::SetPhase(Phase phase) {
    m_nPhase = phase;
    m_nPhaseStart = g_pServer->Milliseconds();
    AnnouncePhase(m_pOwner, m_nType, phase);
}

// The cast also gives null when the handle leads to an object that isn't a CCharacter.
CCharacter* ServerBigBearGatlingSkill::FindTarget() const {
    return dynamic_cast<CCharacter*>(g_pServer->ObjectOf(m_hTarget));
}

// Looks through slots 0 to 15. A decoy goes before everybody; otherwise the farthest wins, which
// makes the zone travel.
CCharacter* ServerBigBearGatlingSkill::PickTarget() const {
    if (CCharacter* const decoy = FindFirstDecoy(*m_pOwner)) return decoy;
    constexpr int kSlots = 16;
    CCharacter* found = nullptr;
    float farthest = 0;
    for (int slot = 0; slot < kSlots; ++slot) {
        CCharacter* const character = GetCharacterInSlot(slot);
        if (!IsEligibleTarget(character)) continue;
        const float distance = VectorDistanceSqr(m_pOwner->GetPosition(), character->GetPosition());
        // The first eligible fighter is taken whatever the distance, so one standing at the bear's
        // own position can still be picked.
        if (!found || distance > farthest) farthest = distance, found = character;
    }
    return found;
}

bool ServerBigBearGatlingSkill::Start(bool /*announce*/) {
    if (!HasOwner() || !PartHostGate(*m_pOwner)) return false;
    m_nPhase = kStay;
    m_nPhaseStart = g_pServer->Milliseconds();
    // BulletZoneDamage measures its gap from this stamp.
    m_nLastBullets = GetStampOfDue(m_nZoneGapTime);
    CCharacter* const target = PickTarget();
    if (!target) {
        End();
        return false;
    }
    m_hTarget = target->m_hObject;
    m_pOwner->SetTarget(GetTargetType(*target), m_hTarget);
    if (!TunedSkill::Start(true)) return false;

    const LTVector from = m_pOwner->GetPosition(), to = target->GetPosition();
    // The direction is flat but the length isn't. For a target 300 along x and 400 up, the
    // distance is 500, so the aim starts 250 along x before it is put on the floor.
    m_vAim = from + Normalized({to.x - from.x, 0, to.z - from.z}) * (VectorDistance(from, to) / 2);
    PutOnArenaFloor(m_vAim);
    // Sent once the aim is final, because the message carries it together with the move speed.
    SendTargetInfo(*target);
    return true;
}

void ServerBigBearGatlingSkill::SendTargetInfo(const CCharacter& target) const {
    MessageWriter message = Pack(MSG_SC_BIGBEAR_GATLING_TARGETINFO);
    message.WriteBits(static_cast<std::uint32_t>(m_pOwner->GetAIIndex()), 32);
    message.WriteBits(m_nType, 8);
    message.WritePosition(m_vAim);
    message.WriteBits(static_cast<std::uint32_t>(GetSkillTargetIndex(target)), 8);
    message.WriteFloat(m_fMoveSpeed);
    SendToClient(message, {});
}

// Clears the handle and then announces kIdle, also when Start gives up for want of a target.
bool ServerBigBearGatlingSkill::End() {
    TunedSkill::End();
    m_hTarget = {};
    SetPhase(kIdle);
    return true;
}

void ServerBigBearGatlingSkill::Update() {
    constexpr int kWindDownTime = 1000;
    if (!m_bActive || !m_pOwner->m_bAlive) return;
    if (!FindTarget()) {
        End();
        return;
    }
    // Damage comes before the phase change, so the zone strikes where the aim stood after the last
    // update.
    if (!BulletZoneDamage()) return;
    if (m_nPhase == kStay && HasPassed(m_nPhaseStart, m_nMoveStartStayTime)) {
        SetPhase(kChase);
        // Lets the chase count from its own beginning; an older stamp would move the aim by time
        // that passed before it.
        m_nLastChase = m_nPhaseStart;
    } else if (m_nPhase == kChase && HasPassed(m_nPhaseStart, TruncateToInt32(m_fFireTime))) {
        SetPhase(kWindDown);
    } else if (m_nPhase == kWindDown && HasPassed(m_nPhaseStart, kWindDownTime)) {
        End();
        return;
    }
    CCharacter* const target = FindTarget();  // its bullets may have driven him out
    if (m_nPhase == kChase && IsAliveTarget(target)) ChaseAim(*target);
}

void ServerBigBearGatlingSkill::ChaseAim(CCharacter& target) {
    const std::uint32_t now = g_pServer->Milliseconds();
    // Passes the real time since the last move, so the pace doesn't hang on the update rate: 50 ms
    // at a speed of 0.3 allow 15 cm.
    ChasePoint(m_vAim, target.GetPosition(), now - m_nLastChase, m_fMoveSpeed);
    m_nLastChase = now;
}

bool ServerBigBearGatlingSkill::BulletZoneDamage() {
    const std::uint32_t now = g_pServer->Milliseconds();
    if (now - m_nLastBullets < ToSpan(m_nZoneGapTime)) return true;
    // Stamped with now and not with the time when it was due. With a gap of 200, a hit at 230 puts
    // the next at 430 or later, and a late update brings no extra hits.
    m_nLastBullets = now;
    const auto isInZone = [&](CCharacter& one) { return VectorDistance(one.GetPosition(), m_vAim) < m_fZoneRange; };
    return HitArenaPlayers(*this, kLastArenaSlot, BlowReach::First, m_fZoneDamage, kDamageExplosion, isInZone) &&
           HitArenaDecoys(*this, BlowReach::First, m_pOwner->m_hObject, m_fZoneDamage, isInZone);
}

// ---- Launcher: a salvo, each missile in its own time at a node of its own

class ServerBigBearLauncherSkill : public TunedSkill<BigBearLauncherSkillInfo> {
public:
    using TunedSkill::TunedSkill;

    bool Reset() override;
    bool Start(bool announce) override;
    bool End() override;
    void Update() override;

private:
    // Each missile goes through these on its own. Only kFlying and kDone are announced by Advance.
    enum State { kWaiting = 1, kFlying, kLanded, kDone };
    struct LauncherTarget {
        int m_nNode = 0;
        std::uint32_t m_nFlyTime = 0;
        std::uint32_t m_nTargetTime = 0;  ///< until it starts
        TimeController m_Timer;
        State m_eState = kWaiting;
    };

    void ReadScripts();
    bool BuildTargets();  ///< false when a node is missing: the salvo ends with the one before
    void SendTargetInfo() const;
    bool Advance(LauncherTarget& target);  ///< false once the skill is over
    bool Explode(int node);

    int m_nTargetCount = 0;
    int m_nRange = 0;
    float m_fDamage = 0;
    int m_nFireStayTime = 0;
    int m_nTargetTimeMin = 0, m_nTargetTimeMax = 0;
    int m_nFlyTimeMin = 0, m_nFlyTimeMax = 0;
    std::vector<LauncherTarget> m_Targets;
    std::vector<int> m_Nodes;
};

// Drops the salvo but reads no tuning values; Start does that through ReadScripts.
bool ServerBigBearLauncherSkill::Reset() {
    TunedSkill::Reset();
    m_Targets.clear();
    return true;
}

void ServerBigBearLauncherSkill::ReadScripts() {
    constexpr int kUsualCount = 6;
    m_nTargetCount = GetSkillInt("Arena_BigBear_Launcher_TargetCount", kUsualCount);
    m_nRange = GetSkillInt("Arena_BigBear_Launcher_Range");
    m_fDamage = GetSkillFloat("Arena_BigBear_Launcher_Damage");
    m_nFireStayTime = GetSkillInt("Arena_BigBear_Launcher_Fire_StayTime");
    m_nTargetTimeMin = GetSkillInt("Arena_BigBear_Launcher_TargetTime_Min");
    m_nTargetTimeMax = GetSkillInt("Arena_BigBear_Launcher_TargetTime_Max");
    m_nFlyTimeMin = GetSkillInt("Arena_BigBear_Launcher_FlyTime_Min");
    m_nFlyTimeMax = GetSkillInt("Arena_BigBear_Launcher_FlyTime_Max");
}

bool ServerBigBearLauncherSkill::Start(bool announce) {
    constexpr int kBegun = 1;
    if (!HasOwner() || !PartHostGate(*m_pOwner) || !TunedSkill::Start(announce)) return false;
    // BuildTargets draws from these ranges, so they must be fresh before it runs.
    ReadScripts();
    AnnouncePhase(m_pOwner, m_nType, kBegun);
    BuildTargets();
    return true;
}

// The end message goes out before the base class closes the skill.
bool ServerBigBearLauncherSkill::End() {
    SendEndSkill();
    return TunedSkill::End();
}

bool ServerBigBearLauncherSkill::BuildTargets() {
    constexpr int kFirstNode = 13, kNodes = 21;
    m_Targets.clear();
    m_Nodes.clear();
    for (int i = 0; i < kNodes; ++i) m_Nodes.push_back(kFirstNode + i);
    Shuffle(m_Nodes);
    // The list holds 21 numbers, 13 to 33, and the clamp means that resize can only shorten it.
    // Shuffled first, it yields a random choice with no node twice.
    m_Nodes.resize(static_cast<std::size_t>(std::clamp(m_nTargetCount, 0, kNodes)));
    for (const int node : m_Nodes) {
        if (!GetSLNodeObject(node)) return false;
        LauncherTarget target{.m_nNode = node};
        target.m_nFlyTime = ToSpan(GetRandomInt(m_nFlyTimeMin, m_nFlyTimeMax));
        // The stay is added to every draw: 700 drawn and a stay of 300 make 1000 ms until the
        // launch.
        target.m_nTargetTime = ToSpan(GetRandomInt(m_nTargetTimeMin, m_nTargetTimeMax)) + ToSpan(m_nFireStayTime);
        target.m_Timer.Start(target.m_nTargetTime);
        m_Targets.push_back(target);
    }
    SendTargetInfo();
    return true;
}

void ServerBigBearLauncherSkill::SendTargetInfo() const {
    MessageWriter message = Pack(MSG_SC_BIGBEAR_TARGETINFO);
    message.WriteBits(static_cast<std::uint32_t>(m_pOwner->GetAIIndex()), 32);
    message.WriteBits(m_nType, 8);
    // The count goes first, so that a reader knows how many entries follow. At most 21 targets and
    // nodes up to 33 both fit in 8 bits.
    message.WriteBits(static_cast<std::uint32_t>(m_Targets.size()), 8);
    for (const LauncherTarget& target : m_Targets) {
        message.WriteBits(static_cast<std::uint32_t>(target.m_nNode), 8);
        message.WriteBits(target.m_nTargetTime + target.m_nFlyTime, 32);
        message.WriteBits(target.m_nFlyTime, 32);
        message.WriteBits(target.m_nTargetTime, 32);
    }
    SendToClient(message, {});
}

void ServerBigBearLauncherSkill::Update() {
    if (!m_bActive || !m_pOwner->m_bAlive) return;
    for (LauncherTarget& target : m_Targets)
        if (IsStepTimerDone(target.m_Timer) && !Advance(target)) return;
    // Looks at the states and not at the timers. An empty salvo passes as well and ends the skill
    // at once.
    if (std::ranges::all_of(m_Targets, [](const LauncherTarget& target) { return target.m_eState == kDone; })) End();
}

bool ServerBigBearLauncherSkill::Advance(LauncherTarget& target) {
    constexpr std::uint32_t kPause = 1000;
    switch (target.m_eState) {
        case kWaiting:
            target.m_Timer.Start(target.m_nFlyTime);
            target.m_eState = kFlying;
            AnnouncePhase(m_pOwner, m_nType, kFlying);
            break;
        case kFlying:
            // Only the state changes here; the blast comes with a later update, because Advance
            // takes one step for each call.
            target.m_eState = kLanded;
            break;
        case kLanded:
            // Marked done before the blast, so a false from Explode can't lead to a second one at
            // this node.
            target.m_eState = kDone;
            if (!Explode(target.m_nNode)) return false;
            AnnouncePhase(m_pOwner, m_nType, kDone);
            target.m_Timer.Start(kPause);
            break;
        case kDone:
            break;
    }
    return true;
}

bool ServerBigBearLauncherSkill::Explode(int number) {
    const SLNode* const node = GetSLNodeObject(number);
    // True although nothing was hit, since false would stop the update for the missiles after this
    // one.
    if (!node) return true;
    const LTVector centre = node->GetPosition();
    const auto isNear = [&](CCharacter& one) {
        // Height counts here, unlike in the cannon's blast, and a fighter exactly m_nRange away is
        // spared.
        return VectorDistance(one.GetPosition(), centre) < static_cast<float>(m_nRange);
    };
    return HitArenaPlayers(*this, kLastArenaSlot, BlowReach::First, m_fDamage, kDamageExplosion, isNear) &&
           HitArenaDecoys(*this, BlowReach::First, {}, m_fDamage, isNear);
}

const SkillRegistration<ServerBigBearCannonSkill> kCannon{kSkillBigBearCannon};
const SkillRegistration<ServerBigBearGatlingSkill> kGatling{kSkillBigBearGatling};
const SkillRegistration<ServerBigBearLauncherSkill> kLauncher{kSkillBigBearLauncher};

}  // namespace
