// Turns to and fro around the way that it was placed, and shoots the first monster that it sees until that is dead or
// gone.

#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "character/character.h"
#include "character/damage.h"
#include "character/damage_types.h"
#include "modes/aimode/ai_mode.h"
#include "modes/defence/weapons/repairable_weapon.h"
#include "protocol/defence_weapons.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/level_rays.h"
#include "shell/math.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>
#include <vector>

namespace {

// Radians in a degree: angles from scripts are multiplied by it, and results of AngleBetween are
// divided by it.
constexpr float kDegree = std::numbers::pi_v<float> / 180;
// How often KeepsInSight looks for level geometry between the gun and its target.
constexpr float kSightInterval = 0.1f;  // seconds
constexpr LTVector kUp{0, 1, 0};

/// The level's geometry, seen from either side.
bool IsHidden(const LTVector& from, const LTVector& to) { return IsLevelBetween(from, to) || IsLevelBetween(to, from); }

// Expects a unit vector. Two small gaps are enough, so straight down counts as well: (0, -1, 0)
// differs from kUp by (0, -2, 0), where x and z match. AimAt needs this because a forward parallel
// to the up direction gives no definite rotation.
bool IsNearlyVertical(const LTVector& direction) {
    constexpr float kTolerance = 0.01f;
    const LTVector gap = direction - kUp;
    return (std::abs(gap.x) <= kTolerance) + (std::abs(gap.y) <= kTolerance) + (std::abs(gap.z) <= kTolerance) >= 2;
}

// m_Aim.object decides what an update does: while it is empty the gun sweeps and searches,
// otherwise it follows that monster. SearchTarget fills it, and DropTarget empties it and lets the
// sweep go on from the present direction. Limits, reach and tilt are measured from m_rBase, which
// BeginSweep takes anew whenever the gun is put down.
class CAI2DefenceWeapon_SentryGun : public RepairableWeapon {
public:
    CAI2DefenceWeapon_SentryGun() : RepairableWeapon(kDefenceSentryGun) {}
    // The view object is a separate object of the engine and would outlive the gun.
    ~CAI2DefenceWeapon_SentryGun() override { RemoveViewObject(); }

    void SetPickedUp(bool pickedUp) override {
        // Comes before the base call, so that m_rBase is already the new one when the base
        // refreshes the creation message.
        if (pickedUp)
            RemoveViewObject();
        else
            BeginSweep();
        RepairableWeapon::SetPickedUp(pickedUp);
    }
    void SetRemoveRequested(bool requested) override {
        if (requested) RemoveViewObject();
        RepairableWeapon::SetRemoveRequested(requested);
    }

private:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        info.modelFile = R"(MODELS\WEAPONS\AI2\Sentrygun\QV-SentryGun_BodyBOX.ltb)";
        RepairableWeapon::OnPrecreate(info, isFromLevel);
    }
    void OnAllObjectsCreated() override {
        // DescribeTo writes m_rBase, so it is set before the base goes on.
        BeginSweep();
        RepairableWeapon::OnAllObjectsCreated();
    }
    void OnUpdate() override;
    void LoadTuning() override;
    void ApplyGradeTuning() override;
    void DescribeTo(MessageWriter& message) const override;
    MessageNumber GetHPMessage() const override { return MSG_SC_AI2MODE_DEFENCEWEAPON_SENTRYGUN_HP; }

    // --- Without a target

    void BeginSweep();
    void Sweep(float seconds);
    void ResumeSweep();  ///< from where it looks
    void SearchTarget();
    LTRotation GetLimit(bool second) const;

    // --- With one

    AIServerObject* FindTarget() const { return FindLivingMonster(m_Aim.target); }
    bool AimAt(AIServerObject& target);  ///< false: it can't be aimed at
    bool KeepsInSight(AIServerObject& target, float seconds);
    void DropTarget();
    void Fire(AIServerObject& target);
    void HitOthers(const DamageStruct& hit, HOBJECT attacker, HOBJECT target) const;

    LTVector GetEyePoint() const { return GetDefenceWeaponEyePoint(m_hObject); }
    bool CanShoot(HOBJECT object) const;  ///< a monster that it may hit, and which is before its barrel
    bool IsInReach(AIServerObject& monster) const;

    // --- Shows on a client how the server sees it turned

    void CreateViewObject();
    void RemoveViewObject();

    // What scripts set.
    float m_fAttackRange = 0;  ///< cm
    float m_fDamage = 0;       ///< of a shot
    float m_fLimitAngle = 0;   ///< degrees to each side, like the next one, which is around the barrel
    float m_fAttackAngle = 0;
    float m_fCycleTime = 1;  ///< seconds from one side to the other
    int m_nPassCount = 1;    ///< monsters that a shot hits in the tower and the canyon

    // One struct, so that BeginSweep can reset the whole state with a single assignment.
    struct Aim {
        int target = -1;  ///< AI index; the next two belong to it
        // Empty while the gun sweeps. OnUpdate goes by this, not by whether the monster still
        // lives, so that a dead target passes through DropTarget once.
        HOBJECT object;
        // Clients have heard that this target is being shot at; further shots at it are not
        // announced.
        bool announced = false;
        // False while it turns from the limit at -m_fLimitAngle to the one at +m_fLimitAngle, true
        // on the way back.
        bool sweepsBack = false;
        float sweepTime = 0;  ///< seconds, like the others
        // Not reset when the target changes, so what has built up counts towards the first shot at
        // the next one.
        float fireTime = 0;
        float sightTime = 0;
    };
    Aim m_Aim;
    // Stays fixed while the gun turns, unlike GetRotation.
    LTRotation m_rBase;  ///< as it was placed
    HOBJECT m_hViewObject;
};
REGISTER_CLASS(CAI2DefenceWeapon_SentryGun);

// Time between two shots, and also the factor that turns the scripts' damage into that of one
// shot.
constexpr float kFireInterval = 0.3f;  // seconds

// ---- What it is like

void CAI2DefenceWeapon_SentryGun::LoadTuning() {
    ReadScriptValues(
        {{"AI2_DefenceWeapon_Sentrygun_OneCycleTime", &m_fCycleTime, 1},
         {FormatString("%s_DefenceWeapon_Sentrygun_LimitAngle", IsAI3() ? "AI3" : "AI2"), &m_fLimitAngle, 0},
         {"AI2_DefenceWeapon_Sentrygun_LimitAttackAngle", &m_fAttackAngle, 0},
         {"AI2_DefenceWeapon_Sentrygun_PickupRange", &m_fRange, 0, kCentimetres}});
    // Sweep divides by it. Written this way round, the test also catches a value that is not a
    // number.
    if (!(m_fCycleTime > 0)) m_fCycleTime = 1;
    ApplyGradeTuning();
}

void CAI2DefenceWeapon_SentryGun::ApplyGradeTuning() {
    // Runs first, since the values below depend on the grade that it applies.
    CallGradeFunction();
    float damage = 0;
    // Outside AI3 the range has one name for all grades, while damage and hit points follow the
    // grade.
    ReadScriptValues({{IsAI3() ? GetValueName("SentrygunRange") : "AI2_DefenceWeapon_Sentrygun_Range", &m_fAttackRange,
                       0, kCentimetres},
                      {GetValueName("SentrygunDamage"), &damage, 0},
                      {"Val_AI2DefenceWeaponSentrygunHP", &m_nMaxHP, 0}});
    // Elsewhere the count stays 1, and Fire doesn't call HitOthers there anyway.
    if (IsAI3()) ReadScriptValues({{GetValueName("SentryDamagePassCount"), &m_nPassCount, 1}});
    // The scripts give damage per second: 100 makes 30 a shot, with a shot every 0.3 s.
    m_fDamage = kFireInterval * damage;
}

void CAI2DefenceWeapon_SentryGun::DescribeTo(MessageWriter& message) const {
    // Clients run the sweep themselves from these values, so order and widths have to match what
    // they read. HP has 32 bits here, unlike the shocker's 16.
    for (const float value : {m_fRange, m_fAttackRange, kFireInterval, m_fLimitAngle, m_fCycleTime})
        message.WriteFloat(value);
    message.WriteBits(static_cast<std::uint32_t>(m_nGrade), 8);
    message.WriteBits(static_cast<std::uint32_t>(m_nHP), 32);
    message.WriteRotation(m_rBase);
    message.WriteFloat(m_fLifeTime);
}

void CAI2DefenceWeapon_SentryGun::OnUpdate() {
    // Until then the gun neither turns nor shoots, though the base update below still runs.
    if (g_pServer->IsReadyOnClients(m_hObject)) {
        const float seconds = g_pServer->FrameTime(m_hObject);
        if (!m_Aim.object) {
            Sweep(seconds);
            SearchTarget();
        } else {
            AIServerObject* const target = FindTarget();
            // The order matters: a dead target must not be aimed at, and the gun turns before the
            // sight is tested. The first failure drops the target.
            if (!target || !AimAt(*target) || !KeepsInSight(*target, seconds)) DropTarget();
        }
        // Looked up again, because the branch above may have found a target or dropped it. A new
        // one can be shot at in this same update.
        if (AIServerObject* const target = FindTarget()) {
            m_Aim.fireTime += seconds;
            // One shot an update at most; time beyond the interval is not carried over, as Fire
            // sets the count to 0.
            if (m_Aim.fireTime >= kFireInterval) Fire(*target);
        }
        // The shot may have removed the view object, so the handle is tested after it.
        if (m_hViewObject) g_pServer->SetRotation(m_hViewObject, GetRotation());
    }
    // A hit can end the round and request this gun's removal, and then the base update is left
    // out.
    if (!m_bRemoveRequested) RepairableWeapon::OnUpdate();
}

// ---- Without a target

void CAI2DefenceWeapon_SentryGun::BeginSweep() {
    // Forgets any target and starts at the limit on the negative side, with the present rotation
    // as the new middle.
    m_Aim = {};
    m_rBase = GetRotation();
    CreateViewObject();
}

LTRotation CAI2DefenceWeapon_SentryGun::GetLimit(bool second) const {
    LTRotation limit = m_rBase;
    // Turns around the world's vertical, not the gun's own. An m_fLimitAngle of 45 gives limits 90
    // degrees apart.
    RotateAroundAxis(limit, kUp, (second ? m_fLimitAngle : -m_fLimitAngle) * kDegree);
    return limit;
}

void CAI2DefenceWeapon_SentryGun::Sweep(float seconds) {
    m_Aim.sweepTime += seconds;
    const LTRotation from = GetLimit(m_Aim.sweepsBack), to = GetLimit(!m_Aim.sweepsBack);
    // Share of the way between the limits. With 4 s for a way and limits of 45 degrees, 1 s gives
    // 0.25, which is 22.5 degrees short of the middle. The clamp also covers a sweepTime that
    // ResumeSweep set beyond the end.
    const float way = std::clamp(m_Aim.sweepTime / m_fCycleTime, 0.0f, 1.0f);
    if (way >= 1) {
        // The end of the way is still shown in this update; the next one starts back from there.
        // Time left over is dropped.
        m_Aim.sweepTime = 0;
        m_Aim.sweepsBack = !m_Aim.sweepsBack;
    }
    g_pServer->SetRotation(m_hObject, QuaternionSlerp(from, to, way));
}

void CAI2DefenceWeapon_SentryGun::ResumeSweep() {
    // Angle in radians between where the gun looks and the limit that the interrupted sweep came
    // from.
    const float way = AngleBetween(GetRotationForward(GetRotation()), GetRotationForward(GetLimit(m_Aim.sweepsBack)));
    // The inverse of Sweep: finds the time at which a sweep would have come this far. With limits
    // of 45 degrees and 4 s for a way, 30 degrees from the start are a third of 90, so 1.33 s.
    // Without a limit angle there is no way to divide by.
    m_Aim.sweepTime = m_fLimitAngle > 0 ? way / kDegree / (2 * m_fLimitAngle) * m_fCycleTime : 0;
}

bool CAI2DefenceWeapon_SentryGun::CanShoot(HOBJECT object) const {
    AIServerObjectBase* const monster = FindLivingMonster(object);
    // Measured from where the barrel points now, so during a sweep a monster is found when the
    // barrel comes round to it. GetAngleTo gives degrees, like m_fAttackAngle.
    return monster && IsAttackableAIKind(monster->GetAIKind()) &&
           GetAngleTo(GetRotation(), GetEyePoint(), monster->GetPosition()) <= m_fAttackAngle;
}

/// Large monsters are found from everywhere: they know themselves whether it reaches them.
bool CAI2DefenceWeapon_SentryGun::IsInReach(AIServerObject& monster) const {
    constexpr float kFront = 90;  // degrees
    const LTVector eye = GetEyePoint(), place = monster.GetPosition();
    const bool isNear = monster.m_bBlastTest ? monster.IsInBlastRange(eye, m_fAttackRange)
                                             : VectorDistance(eye, place) <= m_fAttackRange;
    // Measured from the placed direction, not the barrel: the gun doesn't follow a monster behind
    // the place where it was set up.
    return isNear && GetAngleTo(m_rBase, eye, place) <= kFront;
}

void CAI2DefenceWeapon_SentryGun::SearchTarget() {
    std::vector<AIServerObjectBase*> found;
    if (!g_pAIServerObjectManager) return;
    const LTVector eye = GetEyePoint();
    g_pAIServerObjectManager->FindAIObjectsInSphere(found, eye, m_fAttackRange, kFindMonsters);
    for (AIServerObjectBase* const object : found) {
        // Takes the first one that passes, in the order of the search. The look through the level
        // comes last, since it casts up to two rays. Large monsters have to be visible here too,
        // although KeepsInSight no longer asks for that later.
        auto* const monster = AsMonster(object);
        if (!monster || !CanShoot(monster->m_hObject) || !IsInReach(*monster) || IsHidden(eye, monster->GetPosition()))
            continue;
        m_Aim.target = monster->GetAIIndex();
        m_Aim.object = monster->m_hObject;
        // The sight was tested just now, so the next test is due a full interval later.
        m_Aim.sightTime = 0;
        return;
    }
}

// ---- With one

bool CAI2DefenceWeapon_SentryGun::AimAt(AIServerObject& target) {
    constexpr float kNearest = 5, kMostTilt = 60, kTurn = 0.1f;  // cm, degrees, share of the way with each update
    LTVector way = target.GetPosition() - GetEyePoint();
    // So close, the direction says little; the gun keeps its target and its rotation.
    if (VectorLength(way) < kNearest) return true;
    const LTRotation present = GetRotation();
    // How far the gun leans from its upright position. Beyond kMostTilt, or with the target almost
    // straight above or below, the caller drops it.
    const float tilt = AngleBetween(QuaternionUpVector(present), QuaternionUpVector(m_rBase)) / kDegree;
    if (tilt > kMostTilt || IsNearlyVertical(Normalize(way))) return false;
    // Takes a tenth of what is left with each update, so it turns fast at first and then ever
    // slower: 40 degrees off become 36, then 32.4. It depends on the number of updates, not on the
    // seconds.
    g_pServer->SetRotation(m_hObject, QuaternionSlerp(present, MakeRotationFromForwardUp(way), kTurn));
    return true;
}

bool CAI2DefenceWeapon_SentryGun::KeepsInSight(AIServerObject& target, float seconds) {
    // Distance and front are tested in every update, the view only once in kSightInterval. In
    // between, a target that has gone behind a wall counts as seen.
    if (!IsInReach(target)) return false;
    m_Aim.sightTime += seconds;
    // A large monster is kept without a look, because its position may be hidden while parts of it
    // are not.
    if (target.m_bBlastTest || m_Aim.sightTime < kSightInterval) return true;
    m_Aim.sightTime = 0;
    return !IsHidden(GetEyePoint(), target.GetPosition());
}

void CAI2DefenceWeapon_SentryGun::DropTarget() {
    m_Aim.target = -1;
    m_Aim.object = {};
    m_Aim.announced = false;
    // Has to come before the message, which carries the sweep time that it works out, so that
    // clients go on from the same place.
    ResumeSweep();
    SendToClient(Pack(MSG_SC_AI2MODE_DEFENCEWEAPON_SENTRYGUN_FIRE_STOP,
                      GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_SENTRYGUN_FIRE_STOP{
                          .m_hWeapon = m_hObject,
                          .m_nOwner = static_cast<std::uint8_t>(m_nOwnerIndex),
                          .m_fSweepElapsed = m_Aim.sweepTime,
                          .m_bSweepsBack = m_Aim.sweepsBack}),
                 {});
}

/// The hit can end the round, and this gun with it.
void CAI2DefenceWeapon_SentryGun::Fire(AIServerObject& target) {
    const CCharacter* const owner = GetOwner();
    // Without an owner there is nobody to credit with the hit. fireTime is left as it is, so the
    // shot comes as soon as there is one.
    if (!owner) return;
    // Everything that is needed later is copied before the hit, which can do away with the target
    // and the gun.
    const HOBJECT attacker = owner->m_hObject, object = target.m_hObject;
    GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_SENTRYGUN_FIRE notice{.m_hWeapon = m_hObject,
                                                             .m_nOwner = static_cast<std::uint8_t>(m_nOwnerIndex),
                                                             .m_nTarget = m_Aim.target,
                                                             .m_fTargetHeight = target.GetPosition().y};
    const DamageStruct hit{.m_vSourcePos = GetPosition(),
                           .m_fDamageAmount = m_fDamage,
                           .m_tWeaponType = static_cast<std::uint16_t>(m_nWeaponId),
                           .m_eDamageType = kDamageShot};
    // The state is brought up to date before the hit, so that nothing has to be written to m_Aim
    // after it.
    m_Aim.fireTime = 0;
    const bool isNew = !std::exchange(m_Aim.announced, true);
    hit.Send(attacker, object, true);
    // Sent once for a target; DropTarget sends the matching end.
    if (isNew) SendToClient(Pack(MSG_SC_AI2MODE_DEFENCEWEAPON_SENTRYGUN_FIRE, notice), {});
    if (IsAI3()) HitOthers(hit, attacker, object);
}

void CAI2DefenceWeapon_SentryGun::HitOthers(const DamageStruct& hit, HOBJECT attacker, HOBJECT target) const {
    // The target itself counts as the first, so a count of 3 leaves two others.
    int left = m_nPassCount - 1;
    if (left <= 0) return;
    for (const HOBJECT other : g_pServer->ObjectsInSphere(GetEyePoint(), m_fAttackRange, kFindMonsters)) {
        // Each hit can remove the gun, so its object is looked up before the next one.
        if (left == 0 || !g_pServer->ObjectOf(m_hObject)) return;
        // Others need to be within range and before the barrel; whether the level hides them is
        // not asked.
        if (other == target || !CanShoot(other)) continue;
        hit.Send(attacker, other, true);
        --left;
    }
}

// ---- Its display

void CAI2DefenceWeapon_SentryGun::CreateViewObject() {
    int isWanted = 0;
    const char* const name = "AI2_DefenceWeapon_Sentrygun_ViewHostRot";
    // An object that exists is kept, so calling this twice makes no second one. The script value
    // is a switch: absent, 0 or negative means no display.
    if (m_hViewObject || !HasScriptValue(name) || !GetScriptInt(name, isWanted) || isWanted <= 0) return;
    // Placed 100 cm above the gun, so that the two don't overlap.
    ObjectCreateInfo info{.position = GetPosition() + LTVector{0, 100, 0}, .rotation = GetRotation()};
    info.modelFile = "Models/WEAPONS/Turret/TurretCar_Gun.ltb";
    info.skins = {R"(MODELTEXTURES\ITEM\ITEM_SUPPLYBOX_GREN.dtx)"};
    // If the object can't be created the handle stays empty, and the gun works without its
    // display.
    if (const auto* const view = g_pServer->CreateObject(g_pServer->FindClass("CDemolitionC4"), info))
        m_hViewObject = view->m_hObject;
}

void CAI2DefenceWeapon_SentryGun::RemoveViewObject() {
    // The handle is emptied along with the removal, so that a later call, such as the one from the
    // destructor, does nothing.
    if (m_hViewObject) g_pServer->RemoveObject(std::exchange(m_hViewObject, {}));
}

}  // namespace
