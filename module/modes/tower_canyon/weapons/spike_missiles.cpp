// A case on the ground that sends volleys of missiles to the monsters around it. They fly and hit on their own.

#include "ai/server_object.h"
#include "modes/aimode/ai_mode.h"
#include "modes/tower_canyon/weapons/missile_agent.h"
#include "modes/tower_canyon/weapons/placed_weapon.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/random.h"

#include <cmath>
#include <numbers>
#include <vector>

namespace {

/// When which missile starts: a few one after the other, then a pause, until the volley is out.
class CAIDefenceWeapon_SpikeMissile_LaunchStand {
public:
    struct Target {
        int aiIndex = -1;
        LTVector place;
    };
    struct Rhythm {
        int volley = 0;      ///< missiles
        int set = 0;         ///< missiles between two pauses; all sets but the first have one more
        float interval = 0;  ///< seconds
        float pause = 0;     ///< seconds
    };

    bool IsCycleDone() const { return m_nNext >= GetVolley() && m_fTime >= m_Rhythm.pause; }
    /// Each gets a missile before anybody gets a second one.
    void BuildLaunchList(std::vector<Target> targets) {
        Shuffle(targets);
        m_Targets = std::move(targets);
        m_fTime = 0;
        m_nInSet = m_nNext = 0;
    }
    /// The target of the missile that starts now, if one does.
    const Target* Update(float seconds) {
        m_fTime += seconds;
        if (m_nNext >= GetVolley()) {
            if (!m_Targets.empty() && IsCycleDone()) BuildLaunchList({});
            return nullptr;
        }
        const bool beginsSet = m_nInSet >= m_Rhythm.set;
        if (m_fTime < (beginsSet ? m_Rhythm.pause : m_Rhythm.interval)) return nullptr;
        m_fTime = 0;
        m_nInSet = beginsSet ? 0 : m_nInSet + 1;
        return &m_Targets[static_cast<std::size_t>(m_nNext++) % m_Targets.size()];
    }

    Rhythm m_Rhythm;

private:
    int GetVolley() const { return m_Targets.empty() ? 0 : m_Rhythm.volley; }

    std::vector<Target> m_Targets;
    int m_nNext = 0, m_nInSet = 0;  ///< missiles
    float m_fTime = 0;              ///< seconds since the last missile, or since the volley began or ended
};

class CAIDefenceWeapon_SpikeMissile_Case1 : public AI3PlacedWeapon {
public:
    CAIDefenceWeapon_SpikeMissile_Case1() : AI3PlacedWeapon(kDefenceSpikeMissile) {}

    /// A client can't have it shoot from elsewhere, nor in a way that no rotation turns it: both would reach further.
    void SetSocket(const LTVector& position, const LTRotation& rotation) override {
        constexpr float kFarthest = 300, kTolerance = 0.01f;
        const auto& [x, y, z, w] = rotation;
        const bool isRotation = std::abs(x * x + y * y + z * z + w * w - 1) <= kTolerance;
        if (!isRotation || VectorDistance(position, GetPosition()) > kFarthest) return;
        m_Missile.m_vStart = position;
        m_Missile.m_rRotation = rotation;
    }

private:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        info.modelFile = kLauncherModel;
        AI3PlacedWeapon::OnPrecreate(info, isFromLevel);
    }
    void OnAllObjectsCreated() override {
        constexpr int kMissile = 1;
        m_rPlaced = GetRotation();
        m_Missile.m_nOwner = static_cast<std::uint8_t>(m_nOwnerIndex);
        m_Missile.m_nKind = kMissile;
        m_Missile.m_vStart = GetPosition();
        m_Missile.m_rRotation = m_rPlaced;
        AI3PlacedWeapon::OnAllObjectsCreated();
    }
    void ApplyGradeTuning() override;
    void DescribeTo(MessageWriter& message) const override {
        constexpr std::uint32_t kCase = 1;
        message.WriteBits(kCase, 32);
        message.WriteBits(static_cast<std::uint32_t>(m_nGrade), 8);
        message.WriteFloat(m_fLifeTime);
    }
    void Fight(float seconds) override;

    std::vector<CAIDefenceWeapon_SpikeMissile_LaunchStand::Target> CollectTargets() const;
    bool IsWithinLimitAngles(const LTVector& point) const;

    // What scripts set: cm, seconds, degrees.
    float m_fMinRange = 0, m_fAttackRange = 0;
    float m_fStartDelay = 0;
    float m_fSideAngle = 0, m_fHeightAngle = 0;  ///< 0 for either: no limits

    CAIDefenceWeapon_SpikeMissile_LaunchStand m_Stand;
    MissileLaunchInfo m_Missile;  ///< but for its target
    LTRotation m_rPlaced;
};
REGISTER_CLASS(CAIDefenceWeapon_SpikeMissile_Case1);

void CAIDefenceWeapon_SpikeMissile_Case1::ApplyGradeTuning() {
    const auto name = [this](const char* value) { return GetValueName(std::string("SpikeMissile") + value); };
    CallGradeFunction();
    ReadScriptValues({{name("Range"), &m_fAttackRange, 0, kCentimetres},
                      {name("_MinRange_1"), &m_fMinRange, 0, kCentimetres},
                      {name("_StartCycleDelay_1"), &m_fStartDelay, 0},
                      {name("_MissileCountPerCycle_1"), &m_Stand.m_Rhythm.volley, 0},
                      {name("_MissileCountPerSet_1"), &m_Stand.m_Rhythm.set, 0},
                      {name("_ShootInterval_1"), &m_Stand.m_Rhythm.interval, 0},
                      {name("_SetDelay_1"), &m_Stand.m_Rhythm.pause, 0},
                      {name("_LimitSideAngle_1"), &m_fSideAngle, 0},
                      {name("_LimitHeightAngle_1"), &m_fHeightAngle, 0},
                      {name("Damage"), &m_Missile.m_nDamage, 0},
                      {name("SplashDamageRange"), &m_Missile.m_fRadius, 0, kCentimetres}});
}

void CAIDefenceWeapon_SpikeMissile_Case1::Fight(float seconds) {
    if (m_fStartDelay > 0) {
        m_fStartDelay -= seconds;
        return;
    }
    if (m_Stand.IsCycleDone() && m_Stand.m_Rhythm.volley > 0) m_Stand.BuildLaunchList(CollectTargets());
    const auto* const target = m_Stand.Update(seconds);
    if (!target) return;
    m_Missile.m_nTargetIndex = target->aiIndex;
    m_Missile.m_vTarget = target->place;
    TellRule(Pack(m_Missile), m_hObject);
}

std::vector<CAIDefenceWeapon_SpikeMissile_LaunchStand::Target> CAIDefenceWeapon_SpikeMissile_Case1::CollectTargets()
    const {
    std::vector<CAIDefenceWeapon_SpikeMissile_LaunchStand::Target> targets;
    for (const HOBJECT object : g_pServer->ObjectsInSphere(m_Missile.m_vStart, m_fAttackRange, kFindMonsters)) {
        const AIServerObjectBase* const monster = FindLivingMonster(object);
        LTVector place;
        if (!monster || !IsAttackableAIKind(monster->GetAIKind()) || !g_pServer->GetPosition(object, place)) continue;
        if (VectorDistance(place, m_Missile.m_vStart) >= m_fMinRange && IsWithinLimitAngles(place))
            targets.push_back({monster->GetAIIndex(), place});
    }
    return targets;
}

/// The height is measured against the whole way, not against the ground.
bool CAIDefenceWeapon_SpikeMissile_Case1::IsWithinLimitAngles(const LTVector& point) const {
    if (m_fSideAngle == 0 || m_fHeightAngle == 0) return true;
    const LTVector place = GetPosition();
    const float height = std::atan2(std::abs(point.y - place.y), VectorDistance(point, place));
    return GetAngleTo(m_rPlaced, place, point) <= m_fSideAngle &&
           height * 180 / std::numbers::pi_v<float> <= m_fHeightAngle;
}

}  // namespace
