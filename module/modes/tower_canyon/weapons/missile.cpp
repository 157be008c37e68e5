/*
 * Plans a missile's flight on the server and deals its damage when the owner's client reports the
 * hit. Launch reads the values of the type from the scripts, builds a curved path with its flight
 * time, and lets the type announce it. From then on the server moves nothing and only counts time.
 * The missile is done either when a report is accepted, which makes it explode, or when the time
 * runs out, which does no damage.
 */
#include "modes/tower_canyon/weapons/missile.h"

#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "character/character.h"
#include "character/damage.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "character/lookups.h"
#include "modes/tower_canyon/weapons/placed_weapon.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>
#include <vector>

namespace {

// A flight that runs out is therefore noticed about a tenth of a second late at worst, as long as
// frames are short.
constexpr float kUpdateInterval = 0.1f;  // seconds

// Reads the script values of type 0 and tells clients of the launch, which the base class doesn't
// do.
class CAIMode_Missile_BasicType : public CAIMode_Missile {
public:
    CAIMode_Missile_BasicType() : CAIMode_Missile(0) {}

private:
    void AnnounceLaunch() const override {
        SendToClient(
            Pack(MSG_SC_AIMODE_MISSILE_SHOOT, GAMEPROTO_SC_AIMODE_MISSILE_SHOOT{.m_hMissile = m_hObject,
                                                                                .m_nType = m_nType,
                                                                                .m_nOwner = m_Info.m_nOwner,
                                                                                .m_vStart = m_Info.m_vStart,
                                                                                .m_vTarget = m_Info.m_vTarget,
                                                                                .m_rRotation = m_Info.m_rRotation,
                                                                                .m_Kind = m_Kind}),
            {});
    }
};

}  // namespace

REGISTER_CLASS(CAIMode_Missile);
REGISTER_CLASS(CAIMode_Missile_BasicType);

void CAIMode_Missile::Launch(const MissileLaunchInfo& info) {
    m_Info = info;
    if (const CCharacter* const owner = GetCharacterInSlot(info.m_nOwner)) m_hOwner = owner->m_hObject;
    // The order matters: the path needs the values of the type, and the announcement sends both
    // these and the target as BuildPath has corrected it.
    LoadTypeSettings();
    BuildPath();
    AnnounceLaunch();
}

void CAIMode_Missile::LoadTypeSettings() {
    const std::string type = FormatString("AIModeMIssileType_%d", m_nType);
    int midPoints = 0;
    ReadScriptClassValues(type, {{"Scale", &m_Kind.m_fScale, 0},
                                 {"HeightScale", &m_Kind.m_fHeightScale, 0},
                                 {"TimeLengthControl", &m_Kind.m_fSeconds, 0},
                                 {"MinFlyTime", &m_Kind.m_fLeastSeconds, 0},
                                 {"MaxFlyTime", &m_Kind.m_fMostSeconds, 0},
                                 {"MidPointCount", &midPoints, 0}});
    auto& points = m_Kind.m_MidPoints;
    // The count from the scripts is held between 0 and what the list can take, so -1 gives a path
    // without points between.
    points.resize(static_cast<std::size_t>(std::clamp<int>(midPoints, 0, static_cast<int>(points.capacity()))));
    // Script names count from 1: the first point reads MidPoint_Ratio_1, the second
    // MidPoint_Ratio_2.
    for (int i = 1; MissileMidPoint& point : points) {
        const auto name = [i](const char* value) { return FormatString("MidPoint_%s_%d", value, i); };
        ReadScriptClassValues(type, {{name("Ratio"), &point.m_fRatio, 0},
                                     {name("RightValue"), &point.m_fRight, 0},
                                     {name("UpValue"), &point.m_fUp, 0},
                                     {name("ForwardValue"), &point.m_fForward, 0}});
        ++i;
    }
}

void CAIMode_Missile::BuildPath() {
    // A living target is aimed at where it stands now. Otherwise the point from the launch request
    // stays.
    if (const AIServerObjectBase* const target = FindLivingMonster(m_Info.m_nTargetIndex))
        g_pServer->GetPosition(target->m_hObject, m_Info.m_vTarget);
    const LTVector start = m_Info.m_vStart, target = m_Info.m_vTarget;
    const LTRotation& rotation = m_Info.m_rRotation;
    std::vector<LTVector> points{start};
    for (const MissileMidPoint& point : m_Kind.m_MidPoints) {
        // A ratio above 0 sets the point along the line to the target: 0.25 of 400 cm is 100 cm,
        // and the forward value is ignored. Without a ratio, the forward value counts along the
        // launch direction.
        const LTVector way =
            point.m_fRatio > 0 ? (target - start) * point.m_fRatio : GetRotationForward(rotation) * point.m_fForward;
        // Sideways and upward shifts follow the launch rotation, not the line to the target.
        points.push_back(start + way + GetRotationRight(rotation) * point.m_fRight +
                         QuaternionUpVector(rotation) * point.m_fUp);
    }
    points.push_back(target);
    m_Path.m_eMode = SplinePath::Hermite;
    m_Path.Build(points, true, false);
    // The time comes from the straight distance, not from the curve: 2000 cm at 0.001 seconds each
    // make 2 seconds, which a least time of 3 raises to 3. If the bounds cross, the least time
    // wins.
    const float seconds = VectorDistance(start, target) * m_Kind.m_fSeconds;
    m_fFlightTime = std::max(std::min(seconds, m_Kind.m_fMostSeconds), m_Kind.m_fLeastSeconds);
}

void CAIMode_Missile::OnAllObjectsCreated() { g_pServer->SetNextUpdate(m_hObject, kUpdateInterval); }

/// At the end of its flight the report is still on its way.
void CAIMode_Missile::OnUpdate() {
    constexpr float kReportTime = 1;
    m_fElapsed += g_pServer->FrameTime(m_hObject);
    // With a flight of 3 seconds the missile is given up after 4, without exploding.
    if (m_fElapsed >= m_fFlightTime + kReportTime) m_bArrived = true;
    g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
}

void CAIMode_Missile::OnReported(HCLIENT client, const LTVector& point) {
    const CCharacter* const owner = FindCharacterById(m_hOwner);
    // No point of the blast can lie further from the start than this: a path of 1200 cm and a
    // radius of 300 allow 1500.
    const float reach = m_Path.GetLength() + m_Info.m_fRadius;
    if (m_bArrived || !owner || GetClientOf(owner) != client || VectorDistance(m_Info.m_vStart, point) > reach) return;
    // Set before the explosion, so that a second report can't set it off again, whatever the
    // damage leads to.
    m_bArrived = true;
    Explode(owner->m_hObject, point);
}

/// Its damage can end the match.
void CAIMode_Missile::Explode(HOBJECT attacker, const LTVector& point) const {
    if (!g_pAIServerObjectManager) return;
    std::vector<AIServerObjectBase*> found;
    g_pAIServerObjectManager->FindAIObjectsInSphere(found, point, m_Info.m_fRadius, kFindMonsters);
    std::vector<int> targets;
    // Indices are kept instead of pointers, because a hit can take other monsters away; each one
    // is looked up again when its turn comes.
    for (const AIServerObjectBase* const monster : found) targets.push_back(monster->GetAIIndex());
    for (const int index : targets) {
        AIServerObject* const monster = FindLivingMonster(index);
        if (!monster) continue;
        auto damage = static_cast<float>(m_Info.m_nDamage);
        // Damage usually shrinks with distance. A monster with its own blast test takes all of it
        // or nothing.
        if (!monster->m_bBlastTest)
            damage = GetBlastDamage(damage, m_Info.m_fRadius, VectorDistance(point, monster->GetPosition()));
        else if (!monster->IsInBlastRange(point, 0))
            continue;
        if (damage <= 0) continue;
        DamageStruct{.m_vSourcePos = point,
                     .m_fDamageAmount = damage,
                     .m_tWeaponType = static_cast<std::uint16_t>(GetSpecialItemId(kDefenceSpikeMissile, 1)),
                     .m_eDamageType = kDamageExplosion}
            .Send(attacker, monster->m_hObject, true);
    }
}
