// What both bosses attack with: a stamp, a machine gun and a beam out of the chest, which leaves burning ground.
#include "ai/path_tools.h"
#include "ai/unarmed_hits.h"
#include "character/damage.h"
#include "character/find_character.h"
#include "modes/defence/monsters/behemoth.h"
#include "rules/participants.h"
#include "shell/math.h"
#include "shell/random.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

constexpr float kOtherFloor = 1000;  // cm higher or lower

LTVector Level(const LTVector& vector) { return {vector.x, 0, vector.z}; }

bool IsOnOtherFloor(const LTVector& a, const LTVector& b) { return std::abs(a.y - b.y) >= kOtherFloor; }

}  // namespace

// Both the stamp and Pay deal their damage through here, with the boss as the sender.
void BattleShipBoss::HurtPlayer(CCharacter& player, float damage) const {
    DamageStruct{.m_fDamageAmount = damage, .m_tWeaponType = kFollowUpWeapon}.Send(m_hObject, player.m_hObject, true);
}

// The stamp is tried first, so the gun gets only the band between the two ranges. A near target on
// another floor gets neither, because StartDownAttack then returns without beginning anything.
void BattleShipBoss::StartUsualAttack() {
    if (!HasTarget()) return;
    const float distance = VectorDistance(GetTargetPosition(), GetPosition());
    if (distance < m_Tuning.downSearchRange)
        StartDownAttack();
    else if (distance < m_Tuning.gunSearchRange)
        StartMachineGun();
}

// --- The stamp: it comes near, lifts its foot, and hits all in front of it

enum DownAttackStep : int { kComesNear = 1, kLiftsFoot = 2, kStamps = 3 };

void BattleShipBoss::StartDownAttack() {
    const LTVector position = GetPosition(), target = GetTargetPosition();
    if (IsOnOtherFloor(position, target)) return;
    Begin(kBossDownAttack, m_Tuning.downMoveTime);
    // Somebody already within reach needs no approach, so the attack goes straight to lifting the
    // foot.
    if (VectorDistance(position, target) < m_Tuning.downInRange) m_nStep = kLiftsFoot;
    SendSkillStart(*this, m_nAction);
}

void BattleShipBoss::UpdateDownAttack() {
    constexpr float kStampTime = 0.9f;
    if (m_nStep == kComesNear) {
        if (!HasTarget()) return EndAction(m_Tuning.downCool);
        const LTVector position = GetPosition(), target = GetTargetPosition();
        // This comes before the look at the timer, so the approach goes on for as long as the
        // target stays on another floor, and ends only when it comes back or is lost.
        if (IsOnOtherFloor(position, target)) return;
        // When the time for the approach is up, the foot goes up even if the target is still out
        // of reach.
        if (m_StepTimer.m_bDone || VectorDistance(position, target) < m_Tuning.downInRange) m_nStep = kLiftsFoot;
    } else if (m_nStep == kLiftsFoot) {
        SendStep(m_nStep);
        NextStep(kStampTime);
    } else if (m_StepTimer.m_bDone) {
        SendStep(m_nStep);
        ++m_nAttacks;
        EndAction(m_Tuning.downCool);
        // The hit comes last, after the action is closed, because its consequences may end the
        // boss's life and no member may be touched after that.
        DownAttackHit();
    }
}

void BattleShipBoss::DownAttackHit() {
    const SameLife sameLife(*this);
    const LTVector position = GetPosition(), forward = GetRotationForward(GetRotation());
    // The angle counts from straight ahead to either side, so 60 degrees here cover 120 in all.
    const float widest = InRadians(m_Tuning.downAngle);
    ForEachPlayer(IsLiving, [&](CCharacter& player) {
        if (!sameLife || IsOnOtherFloor(position, player.GetPosition())) return;
        const LTVector way = Level(player.GetPosition() - position);
        // Height is left out of this distance. A player exactly at the boss's own spot has no
        // direction to divide out, so he is hit whatever the angle.
        const float distance = VectorLength(way);
        if (distance >= m_Tuning.downOutRange || (distance > 0 && AngleBetween(way / distance, forward) > widest))
            return;
        HurtPlayer(player, distance < m_Tuning.downInRange ? m_Tuning.downInDamage : m_Tuning.downOutDamage);
    });
}

// --- Who stays in the fire is hurt from time to time

template <class Test>
void BattleShipBoss::Burn(const BossTuning::Gun& gun, float perSecond, float seconds, Test&& isInside) {
    const SameLife sameLife(*this);
    ForEachPlayer(IsLiving, [&](CCharacter& player) {
        if (!sameLife) return;
        Exposure& exposure = m_Exposed[player.tCharacterIndex];
        const bool wasInside = std::exchange(exposure.inside, isInside(player.GetPosition()));
        // Time counts only between two updates that both found the player inside, and stepping out
        // sets it back to zero. Damage not yet paid stays on his account. With a tick of 0.5,
        // updates of 0.2 s and 10 points per second, he enters at 0, goes through 0.2 and 0.4, and
        // pays 6 points at 0.6.
        exposure.seconds = exposure.inside && wasInside ? exposure.seconds + seconds : 0;
        if (exposure.seconds <= gun.tick) return;
        exposure.damage += std::exchange(exposure.seconds, 0.0f) * perSecond;
        Pay(player, exposure);
    });
}

/// The gun hurts by whole points, and keeps the rest.
void BattleShipBoss::Pay(CCharacter& player, Exposure& exposure) const {
    const bool byGun = m_nAction == kBossMachineGun;
    const float damage = byGun ? std::floor(exposure.damage) : exposure.damage;
    // The account is settled before the hit, since it belongs to the boss, whose life the hit may
    // end. From 2.75 points the gun takes 2 and leaves 0.75; the beam takes all.
    exposure.damage -= damage;
    if (damage <= 0) return;
    // The client and the values of the notice are fetched before the hit, so that afterwards only
    // locals are used.
    const HCLIENT client = GetClientOf(&player);
    MessageWriter notice = Pack(MSG_SC_AI2MODE_BATTLESHIP_HITINFO);
    for (const int value : {GetAIKind(), GetAIIndex(), int{kBossMachineGun}}) monster_skills::Write(notice, value);
    HurtPlayer(player, damage);
    if (byGun && client) SendToClient(notice, client);
}

// --- The machine gun

void BattleShipBoss::StartMachineGun() {
    m_vAim = GetTargetPosition();
    // Time and fractions of points from an earlier attack must not count in this one.
    m_Exposed = {};
    Begin(kBossMachineGun, m_Tuning.machineGun.wait);
    SendSkillStart(*this, m_nAction, m_vAim);
}

void BattleShipBoss::UpdateMachineGun(float seconds) {
    if (m_nStep == 1) {
        // The step changes before the aim moves, so the message that TrackTarget sends already
        // carries the firing step.
        if (m_StepTimer.m_bDone) NextStep(m_Tuning.machineGun.fire);
        return TrackTarget(m_Tuning.gunAimSpeed, seconds);
    }
    const SameLife sameLife(*this);
    const bool isOver = m_StepTimer.m_bDone;
    // This is a copy, so that setting the tick to zero in the last update leaves the tuning as it
    // is.
    BossTuning::Gun gun = m_Tuning.machineGun;
    if (isOver)
        gun.tick = 0;  // nobody is left out
    else
        TrackTarget(m_Tuning.gunFireSpeed, seconds);
    Burn(gun, gun.damage, seconds, [&](const LTVector& place) { return VectorDistance(place, m_vAim) < gun.radius; });
    // Burn may have ended this life, and then there is no action left to close.
    if (!isOver || !sameLife) return;
    SendStep(m_nStep + 1);
    ++m_nAttacks;
    EndAction(m_Tuning.machineGun.cool);
}

/// Without a target its fire moves to the origin.
void BattleShipBoss::TrackTarget(float speed, float seconds) {
    const LTVector target = GetTargetPosition();
    const LTVector way = Level(target - m_vAim), direction = Normalized(way);
    const float step = speed * seconds;
    // The aim glides at its own height and takes over the target's height only when it catches up.
    // At speed 300 and 0.1 s a step is 30: from 100 away it moves 30 closer, from 20 away it lands
    // on the target.
    m_vAim = VectorLength(way) < step ? target : m_vAim + direction * step;
    SendStep(m_nStep, m_vAim, direction, speed);
    SetFacing(Normalized(target - GetPosition()));
}

// --- The breast fire

enum BreastFireStep : int { kCharges = 1, kBurns = 2, kLeavesMagma = 3 };

bool BattleShipBoss::IsBreastFireDue() const {
    return m_BreastFireTimer.m_bDone && IsBelow(m_Tuning.breastStartHealth);
}

void BattleShipBoss::StartBreastFire() {
    if (!HasTarget()) {
        m_nAction = kBossIdle;
        return;
    }
    m_vAim = GetTargetPosition();
    // The foot of the beam stays here for the whole attack, and IsInBeam measures from it.
    m_vOrigin = GetPosition();
    m_Exposed = {};
    Begin(kBossBreastFire, m_Tuning.breastFire.wait);
    SendSkillStart(*this, m_nAction, m_vAim);
    SendWarning(m_nAction);
    SetFacing(Normalized(m_vAim - m_vOrigin));
}

// An update that ends a step only announces the next one and neither swings nor burns. Exposure is
// kept from the beam to the magma, and is paid at the rate of the step in which the tick is
// passed.
void BattleShipBoss::UpdateBreastFire(float seconds) {
    if (m_StepTimer.m_bDone) {
        SendStep(m_nStep + 1);
        if (m_nStep == kCharges) return NextStep(m_Tuning.breastFire.fire);
        if (m_nStep == kBurns) return NextStep(m_Tuning.magmaTime);
        EndAction(m_Tuning.breastFire.cool);
        StartTimer(m_BreastFireTimer, IsAboveHalf() ? m_Tuning.breastCoolHealthy : m_Tuning.breastCoolHurt);
        return TurnOnWorstEnemy();
    }
    // In the last step the aim stands still, so the ground burns where the beam came to rest.
    if (m_nStep != kLeavesMagma) SwingBeam(seconds);
    if (m_nStep != kCharges)
        Burn(m_Tuning.breastFire, m_nStep == kBurns ? m_Tuning.breastFire.damage : m_Tuning.magmaDamage, seconds,
             [this](const LTVector& place) { return IsInBeam(place); });
}

/// It follows the target, and may swing past it. Without one it wanders in front of the boss.
void BattleShipBoss::SwingBeam(float seconds) {
    constexpr float kSide = 1;  // radians
    const LTVector position = GetPosition();
    LTVector way;
    if (HasTarget()) {
        way = Level(GetTargetPosition() - m_vAim);
    } else {
        LTRotation rotation = GetRotation();
        RotateAroundAxis(rotation, {0, 1, 0}, GetRandomInt(0, 1) ? kSide : -kSide);
        // The point to go for lies one radian to a side, drawn anew in each update, and as far
        // from the boss as the aim is now.
        way = position + GetRotationForward(rotation) * VectorDistance(m_vAim, position) - m_vAim;
    }
    Normalize(way);
    // The step is never shortened: with a step of 30 and the target 10 away, the aim ends 20
    // beyond it and turns back in the next update.
    m_vAim += way * (m_Tuning.breastSpeed * seconds);
    SendStep(m_nStep, m_vAim, way, m_Tuning.breastSpeed);
    SetFacing(Normalized(m_vAim - position));
}

/// It burns along the whole line, also behind the boss, and whoever stands higher.
bool BattleShipBoss::IsInBeam(const LTVector& place) const {
    constexpr float kLowest = 900;
    // The cross product with a unit vector gives the distance from the line. For a beam along (0,
    // 0, 1), a player at (50, 0, -400) from its foot is 50 away, though he stands behind.
    const LTVector beam = Normalized(Level(m_vAim - m_vOrigin)), way = Level(place - m_vOrigin);
    return VectorLength(CrossProduct(beam, way)) < m_Tuning.breastFire.radius && m_vOrigin.y - place.y < kLowest;
}

void BattleShipBoss::TurnOnWorstEnemy() {
    CCharacter* worst = nullptr;
    int most = 0;
    ForEachPlayer(IsLiving, [&](CCharacter& player) {
        const auto record = std::ranges::find(m_listPlayerInfo, player.m_hObject, &PlayerInformation::hCharacter);
        // Only more damage than the best so far counts, so a tie stays with the first one found.
        // If nobody has done any, the target is left as it was.
        if (record == m_listPlayerInfo.end() || record->nDamage <= most) return;
        most = record->nDamage;
        worst = &player;
    });
    if (worst) GetAI2Controller()->SetTargetCharacter(worst);
}
