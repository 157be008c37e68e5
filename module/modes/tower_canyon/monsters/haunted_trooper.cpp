// It strikes at who is near. When that leads to nothing it stands still and fires: the place that its shots hit wanders
// to its target, and hurts whoever stands there.

#include "ai/scripted/weapon.h"
#include "character/damage_types.h"
#include "modes/tower_canyon/monsters/common/skill_messages.h"
#include "modes/tower_canyon/monsters/common/strikes.h"
#include "modes/tower_canyon/monsters/common/troopers.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/random.h"
#include "shell/utils.h"

namespace {

struct HauntedTrooperMind {
    int m_nBlow = 0;  ///< attack 0 or 1
    LTVector m_vAim;  ///< where its shots hit
    // When m_vAim was last moved; MoveAim takes the elapsed time from it.
    std::uint32_t m_nAimClock = 0;
    HitPauses m_Pauses;

    // Of its scripts, in seconds and centimetres.
    float m_fReadyTime = 0;
    float m_fFireTime = 0;
    float m_fHitPause = 0;
    float m_fHitRange = 0;
    float m_fAimSpeed = 0;
};

class HauntedTrooperController : public WithLife<GunmanController, HauntedTrooperMind> {
public:
    using WithLife::WithLife;
    bool Init() override;
    void Reset() override;
    bool CheckSequenceStep(AIWeapon* weapon) override;

private:
    enum State { kFires = kTakesGun + 1 };
    // The blows are 0 and 1, so CheckSequenceStep can tell them from the gun by a lower index.
    static constexpr int kGun = 2;  // attack

    bool CanUseGun() override;
    void ChooseBlow() { m_nBlow = GetRandomUpTo(100) > 50 ? 1 : 0; }
    void Fight();
    bool ThinkOfGun();
    void Aim();
    void LookAtAim();
    void BeginFire();
    void Fire();
    void EndFire();
    void MoveAim();
};

// It fights with blows until ThinkOfGun leads to kTakesGun. From there timers lead on to kFires
// and then back to kDecides; losing its target ends either gun state early.
bool HauntedTrooperController::Init() {
    DefineFirstStates();
    DefineState(kFights, {.begin =
                              [this] {
                                  // The wait for the gun counts from the start of the fight, so an
                                  // old blow cannot make it fire at once.
                                  m_nLastBlow = g_pServer->Milliseconds();
                                  ChooseBlow();
                              },
                          .update = [this] { Fight(); },
                          .event = [this](int, int) { return ThinkOfGun(); }});
    DefineState(kTakesGun, {.begin = [this] { Aim(); },
                            .update = [this] { LookAtAim(); },
                            .end = [this] { Monster().m_bFlatFacing = true; }});
    DefineState(kFires, {.begin = [this] { BeginFire(); },
                         .update = [this] { Fire(); },
                         .end = [this] { EndFire(); },
                         .event =
                             [this](int event, int) {
                                 // Breaks off the fire when it may no longer stand still at its
                                 // target, without waiting for the timer.
                                 return event == kCanyonTick && !MayStopAtTarget() && FSM::ChangeState(kDecides);
                             }});
    DefineState(kDead, {});
    return true;
}

void HauntedTrooperController::Reset() {
    WithLife::Reset();
    // In the pool it neither reads values nor enters a state. Otherwise the values come first,
    // since the states use them.
    if (IsInPool()) return;
    ReadScriptClassValues(Monster().m_strScriptClass, {{"Gun_PrepareDuration", &m_fReadyTime, 0},
                                                       {"Gun_FireDuration", &m_fFireTime, 4},
                                                       {"Gun_HitInterval", &m_fHitPause, 0},
                                                       {"Gun_DamageRange", &m_fHitRange, 0},
                                                       {"Gun_FireTargetSpeed", &m_fAimSpeed, 0}});
    FSM::ChangeState(kAppears);
}

// --- With its claws

void HauntedTrooperController::Fight() {
    if (IsBusy() || !FindsPrey()) return;
    // Chosen anew for each attempt and kept in m_nBlow, because ThinkOfGun needs to know which
    // blow to cancel.
    ChooseBlow();
    SetWeaponAttackIndex(m_nBlow);
    m_Chaser.Update(*this, false);
    AttackIfInRange(m_nBlow);
}

bool HauntedTrooperController::CheckSequenceStep(AIWeapon* weapon) {
    // Noted before the base class runs, because that call may end this life and the weapon with
    // it. Only a blow that succeeds puts off the gun; a shot does not count.
    const bool isBlow = weapon && weapon->GetAttackIndex() < kGun;
    const SameLife sameLife(Monster());
    const bool hits = WithLife::CheckSequenceStep(weapon);
    if (hits && isBlow && sameLife) m_nLastBlow = g_pServer->Milliseconds();
    return hits;
}

// --- With its gun

bool HauntedTrooperController::CanUseGun() { return IsGunReady() && IsTargetInAttackRange(kGun) && MayStopAtTarget(); }

// Only when no blow has succeeded for m_fMeleeTimeOut does it think of the gun. The pending blow
// is cancelled first, even if the gun then turns out not to be usable. The result tells whether
// the state has changed.
bool HauntedTrooperController::ThinkOfGun() {
    if (!HasPassed(m_nLastBlow, m_fMeleeTimeOut)) return false;
    CancelAttack(m_nBlow);
    return CanUseGun() && FSM::ChangeState(kTakesGun);
}

/// It begins to hit right in front of it.
void HauntedTrooperController::Aim() {
    constexpr float kStart = 10;
    StopOwner();
    // The change to kFires is already set here; LookAtAim can forestall it when the target is
    // lost.
    SetTimedNextState(kFires, m_fReadyTime);
    const LTVector position = GetOwnerPosition();
    m_vAim = position + Normalized(GetTargetPosition() - position) * kStart;
}

// May change the state, so a caller that goes on afterwards has to check it, as Fire does.
void HauntedTrooperController::LookAtAim() {
    if (!HasTarget()) {
        FSM::ChangeState(kDecides);
        return;
    }
    Monster().m_bFlatFacing = false;
    TurnToward(m_vAim);
}

void HauntedTrooperController::BeginFire() {
    constexpr int kSweep = 6;
    SetTimedNextState(kDecides, m_fFireTime);
    // Without this the first step would cover all the time since the last fire, and the aim would
    // leap to the target.
    m_nAimClock = g_pServer->Milliseconds();
    m_Pauses.Reset();
    // Clients get the speed, the start and the target once. MoveAim sends nothing, so they have to
    // follow the aim by themselves.
    AnnounceSkillStep(Monster(), kSweep, m_fAimSpeed, m_vAim, GetTargetHandle());
}

void HauntedTrooperController::Fire() {
    LookAtAim();
    // LookAtAim has left the state if the target is gone, and EndFire has then already run.
    if (GetState() != kFires) return;
    MoveAim();
    const AIWeapon* const gun = Monster().GetCurrentWeapon();
    if (!gun) return;
    // The shots hurt every player near m_vAim, not just the target. The distance is tested before
    // the pause, so whoever stands outside is not asked about it.
    StrikePlayers(Monster(), {.damage = static_cast<float>(gun->GetAttackDamage(kGun)), .type = kDamageShot},
                  [this](CCharacter& player) {
                      return VectorDistanceSqr(player.GetPosition(), m_vAim) < m_fHitRange * m_fHitRange &&
                             m_Pauses.MayHit(player, ToMilliseconds(m_fHitPause));
                  });
}

void HauntedTrooperController::MoveAim() {
    const std::uint32_t now = g_pServer->Milliseconds();
    const float step = m_fAimSpeed * static_cast<float>(now - m_nAimClock) / 1000;
    const LTVector way = GetTargetPosition() - m_vAim;
    // A last step shorter than the others keeps the aim from running past the target: at speed
    // 300, 100 ms allow 30 cm, so a target 20 cm away is reached exactly and one 80 cm away comes
    // 30 cm closer.
    m_vAim += VectorLengthSqr(way) < step * step ? way : Normalized(way) * step;
    m_nAimClock = now;
}

void HauntedTrooperController::EndFire() {
    // Taken at the end of the fire, however it came about, so time spent firing does not count as
    // time since the gun.
    m_nLastGun = g_pServer->Milliseconds();
    Monster().m_bFlatFacing = true;
}

}  // namespace

class HauntedTrooper : public LeapingTrooper {
public:
    HauntedTrooper() {
        m_strTypeName = "HauntedTrooper";
        m_fRemovalDelay = 1.2f;
    }
    std::unique_ptr<AIObjectController> CreateController() override {
        return std::make_unique<HauntedTrooperController>(this);
    }
};
REGISTER_CLASS(HauntedTrooper);
