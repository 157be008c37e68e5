// Stands where it was placed, turns to one monster after the other before it, and hurts those around them, too.

#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "character/character.h"
#include "character/damage.h"
#include "character/damage_types.h"
#include "data/texture_bute.h"
#include "modes/aimode/ai_mode.h"
#include "modes/tower_canyon/weapons/placed_weapon.h"
#include "protocol/drones_and_missiles.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/level_rays.h"
#include "shell/math.h"
#include "shell/random.h"
#include "shell/senders.h"

#include <vector>

namespace {

/// Two kinds of surface let shots through.
bool IsShotBlocked(const LTVector& from, const LTVector& to) {
    // Types 9 and 18 don't stop a shot. A hit on a surface without a texture entry does, and so
    // does every other type; no hit at all means a free way.
    const auto hit = g_pServer->CastSegment(from, to, kCastSight, RayFilterObjectType2);
    const TextureBute* const texture = hit ? GetTextureBute(static_cast<int>(hit->surface)) : nullptr;
    return hit && !(texture && IsOneOf(texture->TextureType, 9, 18));
}

// Each Fight keeps the target as long as CanShoot holds, turns to it and waits for the next shot.
// Once the target is lost, that Fight goes to SearchTarget instead, and turning and waiting begin
// with the next one.
class CAIDefenceWeapon_GradeLauncher : public AI3PlacedWeapon {
public:
    CAIDefenceWeapon_GradeLauncher() : AI3PlacedWeapon(kDefenceGradeLauncher) {}

private:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        info.modelFile = kLauncherModel;
        AI3PlacedWeapon::OnPrecreate(info, isFromLevel);
    }
    void OnAllObjectsCreated() override {
        // Fight turns the object itself, so the rotation it was placed with is kept apart. If
        // angles were measured from the current one, the arc would wander along with each target.
        m_rPlaced = GetRotation();
        AI3PlacedWeapon::OnAllObjectsCreated();
    }
    void ApplyGradeTuning() override;
    void DescribeTo(MessageWriter& message) const override {
        message.WriteBits(static_cast<std::uint32_t>(m_nGrade), 8);
        for (const float value : {m_fLifeTime, m_fLimitAngle, m_fAttackRange}) message.WriteFloat(value);
    }
    void Fight(float seconds) override;

    bool CanShoot(AIServerObject& monster) const;
    void SearchTarget();
    void Fire(AIServerObject& target);
    void ApplySplashDamage(const LTVector& centre, HOBJECT attacker, HOBJECT target, DamageStruct hit) const;

    // What scripts set: cm, seconds, degrees.
    int m_nLeastDamage = 0, m_nMostDamage = 0;
    float m_fAttackRange = 0, m_fBlastRange = 0;
    float m_fAttackInterval = 0;
    float m_fLimitAngle = 0;  ///< to each side, as it was placed

    LTRotation m_rPlaced;
    int m_nTarget = -1, m_nLastTarget = -1;  ///< AI indices; the second one has taken its last shot
    float m_fWaited = 0;                     ///< with a target, since the last shot
};
REGISTER_CLASS(CAIDefenceWeapon_GradeLauncher);

void CAIDefenceWeapon_GradeLauncher::ApplyGradeTuning() {
    // It comes before the reading, so that the values below are those of the grade.
    CallGradeFunction();
    ReadScriptValues({{GetValueName("GradeLauncherMinimumDamage"), &m_nLeastDamage, 0},
                      {GetValueName("GradeLauncherDamage"), &m_nMostDamage, 0},
                      {GetValueName("GradeLauncherRange"), &m_fAttackRange, 0, kCentimetres},
                      {GetValueName("GradeLauncher_Attack_Interval"), &m_fAttackInterval, 0},
                      {GetValueName("GradeLauncher_LimitAngle"), &m_fLimitAngle, 0},
                      {GetValueName("GradeLauncherSplashDamageRange"), &m_fBlastRange, 0, kCentimetres}});
}

void CAIDefenceWeapon_GradeLauncher::Fight(float seconds) {
    AIServerObject* const target = FindLivingMonster(m_nTarget);
    if (!target || !CanShoot(*target)) return SearchTarget();
    const LTVector place = GetPosition(), point = target->GetPosition();
    LTVector way = WayOverGround(place, point);
    g_pServer->SetRotation(m_hObject, MakeRotationFromForwardUp(Normalize(way)));
    // Time counts only while there is a target, and a change of target doesn't reset it. With an
    // interval of 2 seconds and 1.5 already waited, a new target is shot at after another 0.5.
    m_fWaited += seconds;
    // Fire sets the waited time back only when it really shoots. Without an owner the time stays,
    // and the next Fight tries again.
    if (m_fWaited >= m_fAttackInterval) Fire(*target);
}

/// Nothing beside it or behind it, however wide its angle is.
bool CAIDefenceWeapon_GradeLauncher::CanShoot(AIServerObject& monster) const {
    constexpr float kBeside = 90;
    const LTVector muzzle = GetDefenceWeaponEyePoint(m_hObject), point = monster.GetPosition();
    // The angle is taken from the placed rotation, while range and sight are taken from the eye
    // point.
    const float angle = GetAngleTo(m_rPlaced, muzzle, point);
    // The rays come last, so they are cast only for monsters within range and angle. With a limit
    // of 45 a monster at 50 degrees is out; with a limit of 120 one at 100 is still out, because
    // of kBeside. Sight must be free in both directions.
    return IsAttackableAIKind(monster.GetAIKind()) && VectorDistance(muzzle, point) <= m_fAttackRange &&
           angle < kBeside && angle <= m_fLimitAngle && !IsShotBlocked(muzzle, point) && !IsShotBlocked(point, muzzle);
}

void CAIDefenceWeapon_GradeLauncher::SearchTarget() {
    // Cleared first, so when nothing is found it stays -1 and the next Fight searches again.
    m_nTarget = -1;
    if (!g_pAIServerObjectManager) return;
    std::vector<AIServerObjectBase*> found;
    // The sphere has the same centre and radius as the range test in CanShoot, which then sorts
    // out angle and sight.
    g_pAIServerObjectManager->FindAIObjectsInSphere(found, GetDefenceWeaponEyePoint(m_hObject), m_fAttackRange,
                                                    kFindMonsters);
    for (const AIServerObjectBase* const object : found) {
        AIServerObject* const monster = FindLivingMonster(object->GetAIIndex());
        if (!monster || !CanShoot(*monster)) continue;
        // The first monster that passes is taken, not the nearest one. Clients hear of it once per
        // choice, and m_bAgain tells them when it is the one that took the last shot.
        m_nTarget = monster->GetAIIndex();
        SendToClient(
            Pack(MSG_SC_AIMODE_DEFENCEWEAPON_GRADELAUNCHER_TARGETING,
                 GAMEPROTO_SC_AIMODE_DEFENCEWEAPON_GRADELAUNCHER_TARGETING{.m_hLauncher = m_hObject,
                                                                           .m_nTarget = m_nTarget,
                                                                           .m_bAgain = m_nTarget == m_nLastTarget,
                                                                           .m_fInterval = m_fAttackInterval}),
            {});
        return;
    }
}

/// A hit can end the round, and the launcher with it.
void CAIDefenceWeapon_GradeLauncher::Fire(AIServerObject& target) {
    const CCharacter* const owner = GetOwner();
    if (!owner) return;
    // Handles and position are copied before any damage is sent, as the target may not outlive the
    // hit and the splash still needs them.
    const HOBJECT attacker = owner->m_hObject, object = target.m_hObject;
    const LTVector centre = target.CCharacter::GetPosition();
    // The dice are rolled only if the least damage is below the most. With 80 and 50, or 50 and
    // 50, the first number is the damage.
    const int damage = m_nLeastDamage < m_nMostDamage ? GetRandomInt(m_nLeastDamage, m_nMostDamage) : m_nLeastDamage;
    const DamageStruct hit{.m_vSourcePos = centre,
                           .m_fDamageAmount = static_cast<float>(damage),
                           .m_tWeaponType = static_cast<std::uint16_t>(m_nWeaponId),
                           .m_eDamageType = kDamageShot};
    // The wait and the last target are settled before the hit, so they are right whatever the
    // damage sets off.
    m_fWaited = 0;
    m_nLastTarget = m_nTarget;
    // The target takes the full damage; distance counts only for those around it.
    hit.Send(attacker, object, true);
    SendToClient(Pack(MSG_SC_AIMODE_DEFENCEWEAPON_GRADELAUNCHER_FIRE,
                      GAMEPROTO_SC_AIMODE_DEFENCEWEAPON_GRADELAUNCHER_FIRE{.m_hLauncher = m_hObject,
                                                                           .m_nTarget = m_nLastTarget}),
                 {});
    ApplySplashDamage(centre, attacker, object, hit);
}

void CAIDefenceWeapon_GradeLauncher::ApplySplashDamage(const LTVector& centre, HOBJECT attacker, HOBJECT target,
                                                       DamageStruct hit) const {
    // A range of 0 turns the splash off.
    if (m_fBlastRange <= 0) return;
    // The full damage is kept because the loop overwrites the amount in its own copy of the hit.
    // Otherwise the second monster's share would be worked out from what the first one got.
    const float damage = hit.m_fDamageAmount;
    for (const HOBJECT object : g_pServer->ObjectsInSphere(centre, m_fBlastRange, kFindMonsters)) {
        // Any hit before this one may have ended the round, so the loop stops as soon as the
        // launcher is to be removed.
        if (m_bRemoveRequested) return;
        // The target has had its full hit already and is passed over. The others are looked up
        // anew, as they may have died since the sphere was searched.
        const AIServerObjectBase* const monster = object != target ? FindLivingMonster(object) : nullptr;
        if (!monster) continue;
        // The source is the monster's own position, as in the direct hit, and it also gives the
        // distance for the share below.
        g_pServer->GetPosition(object, hit.m_vSourcePos);
        hit.m_fDamageAmount = GetBlastDamage(damage, m_fBlastRange, VectorDistance(centre, hit.m_vSourcePos));
        if (hit.m_fDamageAmount > 0) hit.Send(attacker, object, true);
    }
}

}  // namespace
