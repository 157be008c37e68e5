// What Uranus fires from his head, and from the tentacles.

#include "ai/level/event_volume.h"
#include "ai/level/sl_node.h"
#include "ai/skills/skill_routines.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "modes/tower_canyon/canyon/player.h"
#include "modes/tower_canyon/monsters/uranus_controller.h"
#include "modes/tower_canyon/object_manager.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/random.h"
#include "shell/utils.h"

#include <algorithm>
#include <tuple>

// --- The head laser

void Uranus_HeadLaser::Load(const std::string& scripts) {
    ReadScriptClassValues(scripts, {{"Beam_Damage", &m_fDamage, 0}});
}

void Uranus_HeadLaser::Start(UranusController& boss) {
    constexpr int kLeftNode = 3500, kRightNode = 3502;
    // From a side area he sweeps that side; from the middle, chance decides.
    m_bLeft = boss.m_nArea == UranusMind::kMiddleArea ? Rand() % 2 == 0 : boss.m_nArea == UranusMind::kLeftArea;
    const int node = m_bLeft ? kLeftNode : kRightNode;
    LTVector start;
    // The sweep goes from a node to the one with the next number, 3500 to 3501 or 3502 to 3503. If
    // either is missing, the first Update ends the attack.
    const bool isPossible = g_pServer->GetPosition(FindSkillNode(node, kSLNodeRollingLaser), start) &&
                            g_pServer->GetPosition(FindSkillNode(node + 1, kSLNodeRollingLaser), m_vEnd);
    m_eStep = isPossible ? kTurnsToStart : kMissing;
    if (!isPossible) return;
    // A direction as seen from him, not a point in the level. The same goes for all that is put
    // into m_vTarget later.
    m_vTarget = start - boss.GetOwnerPosition();
    m_fTurnRate = boss.GetTurnRate(m_vTarget, m_bLeft);
    m_Hits.Reset();
    TellPlan(boss);
}

void Uranus_HeadLaser::TellPlan(const UranusController& boss) const {
    constexpr int kPlan = 5;
    // Without the height, so that the direction sent is level and still has length 1.
    const LTVector direction{m_vTarget.x, 0, m_vTarget.z};
    boss.Tell(UranusMind::kHeadLaser, kPlan, m_eStep, AsFlag(m_bLeft), Normalized(direction));
}

// Goes through the steps in the order of the enum: he turns to the start, waits, sweeps, waits
// again and turns back. Each turn ends when Turn reports that he is there, each wait when the
// timer is done.
bool Uranus_HeadLaser::Update(UranusController& boss) {
    if (m_eStep == kMissing) return false;
    if (m_eStep == kWaits || m_eStep == kWaitsAgain) {
        m_Timer.Update(g_pServer->Milliseconds());
        if (!m_Timer.m_bDone) return true;
        // This update only changes the step and tells the new plan; the turn itself begins with
        // the next one.
        m_eStep = m_eStep == kWaits ? kSweeps : kTurnsBack;
        TellPlan(boss);
        return true;
    }
    const bool isThere = boss.Turn(m_vTarget, m_fTurnRate);
    boss.Tell(UranusMind::kHeadLaser, m_eStep, boss.Monster().m_vFacingDirection);
    if (isThere && m_eStep == kTurnsBack) return false;
    if (isThere && m_eStep == kTurnsToStart) {
        Wait(boss, m_vEnd - boss.GetOwnerPosition());
    } else if (isThere) {
        // He counts as being in the middle area from here on, before the second wait and the turn
        // back.
        boss.m_nArea = UranusMind::kMiddleArea;
        Wait(boss, boss.GetWayTo(UranusMind::kMiddleArea));
    } else if (m_eStep == kSweeps) {
        // The last thing done with him in this update, as he may be gone after a strike.
        Sweep(boss);
    }
    return true;
}

/// Then he turns the other way.
void Uranus_HeadLaser::Wait(const UranusController& boss, const LTVector& next) {
    constexpr std::uint32_t kTime = 3000;                  // ms
    constexpr float kSweepsLeft = -20, kSweepsRight = 30;  // degrees a second
    // Has to be read before m_eStep is changed: the wait after the first turn leads to the sweep,
    // the other one to the way back.
    const bool sweepsNext = m_eStep == kTurnsToStart;
    m_eStep = sweepsNext ? kWaits : kWaitsAgain;
    m_bLeft = !m_bLeft;
    m_vTarget = next;
    // Negative rates turn left. If he came to the start by turning left, m_bLeft is false by now,
    // and he sweeps to the right at 30 degrees a second.
    m_fTurnRate = sweepsNext ? (m_bLeft ? kSweepsLeft : kSweepsRight) : boss.GetTurnRate(next, m_bLeft);
    m_Timer.Start(kTime);
    boss.Tell(UranusMind::kHeadLaser, m_eStep);
}

void Uranus_HeadLaser::Sweep(UranusController& boss) {
    constexpr float kWidth = 3;  // degrees to each side
    const LTVector position = boss.GetOwnerPosition();
    boss.Strike({.damage = m_fDamage + boss.GetBonus("Beam"), .type = kDamageMonsterSkill}, [&](CCharacter& player) {
        // Only the angle to where he looks counts, at any distance. MayHit is asked last, so that
        // only players in the beam get that far.
        return std::abs(boss.GetTurnTo(player.GetPosition() - position)) < kWidth && m_Hits.MayHit(player);
    });
}

// --- The overload ray

void Uranus_OverloadRay::Load(const std::string& scripts) {
    ReadScriptClassValues(scripts,
                          {{"OverloadRay_ChageTime", &m_fChargeTime, 0}, {"OverloadRay_ShotTime", &m_fShotTime, 0}});
}

void Uranus_OverloadRay::Start(UranusController& boss) {
    constexpr float kTurnRate = 20;  // degrees a second
    m_eStep = kTurns;
    // The sign is settled once for the whole turn, by the side on which the middle lies at the
    // start.
    m_fTurnRate = boss.GetTurnTo(boss.GetWayTo(UranusMind::kMiddleArea)) < 0 ? -kTurnRate : kTurnRate;
}

void Uranus_OverloadRay::Enter(const UranusController& boss, Step step, float seconds) {
    m_eStep = step;
    m_Timer.Start(ToMilliseconds(seconds));
    boss.Tell(UranusMind::kOverloadRay, step);
}

bool Uranus_OverloadRay::Update(UranusController& boss) {
    if (m_eStep == kTurns) {
        // If he is in the middle area already, he doesn't turn at all and charges with the first
        // update.
        if (boss.m_nArea != UranusMind::kMiddleArea &&
            !boss.Turn(boss.GetWayTo(UranusMind::kMiddleArea), m_fTurnRate)) {
            boss.ShowTurn(m_fTurnRate);
            return true;
        }
        Enter(boss, kCharges, m_fChargeTime);
        return true;
    }
    m_Timer.Update(g_pServer->Milliseconds());
    if (!m_Timer.m_bDone) return true;
    if (m_eStep == kShoots) {
        Enter(boss, kOver, 0);
        return false;
    }
    // Reached only when the charging is over. The shot strikes once, at its begin, so what counts
    // is where a player stands at that moment, not during the rest of the shot time. The step is
    // changed first, since he may be gone after Shoot.
    Enter(boss, kShoots, m_fShotTime);
    Shoot(boss);
    return true;
}

void Uranus_OverloadRay::Shoot(UranusController& boss) {
    constexpr int kFirstShelter = 9, kLastShelter = 24;
    constexpr float kDeadly = 100'000, kBlinding = 100;
    const auto isSheltered = [](CCharacter& player) {
        for (int shelter = kFirstShelter; shelter <= kLastShelter; ++shelter)
            if (UranusController::GetVolumes().IsInsideEventVolume(shelter, player.GetPosition())) return true;
        return false;
    };
    boss.DamageRideTowers("OverloadRay_DamageToRideTower");
    // If a strike answers false, the rest is left out. The flash comes second and makes no
    // difference between those inside and outside the shelters.
    if (!boss.Strike({.damage = kDeadly, .type = kDamageMonsterSkill},
                     [&](CCharacter& player) { return !isSheltered(player); }) ||
        !boss.Strike({.damage = kBlinding, .type = kDamageFlash}, [](CCharacter&) { return true; }))
        return;
    if (AI3ServerObjectManager* const monsters = GetAI3Manager()) monsters->KillAllAIObjects(&boss.Monster(), false);
}

// --- The tentacle laser

void Uranus_TentacleLaser::Load(const std::string& scripts) {
    ReadScriptClassValues(scripts, {{"TentacleLaser_WaitTime", &m_fWaitTime, 0},
                                    {"TentacleLaser_HomingTime", &m_fHomingTime, 0},
                                    {"TentacleLaser_Damage", &m_fDamage, 0},
                                    {"TentacleLaser_Range", &m_fRange, 0},
                                    {"TentacleLaser_Speed", &m_fSpeed, 0}});
}

void Uranus_TentacleLaser::Tell(const UranusController& boss) const {
    // Spreads the array into single arguments, so that all tentacles go out in one call, in the
    // order of their slots.
    std::apply([&](const auto&... tentacles) { boss.Tell(UranusMind::kTentacleLaser, m_nStep, tentacles...); },
               m_Tentacles);
}

void Uranus_TentacleLaser::Tentacle::Enter(State next) {
    state = next;
    // The times in UpdateTentacle count from here, so the state must not be changed without this.
    since = g_pServer->Milliseconds();
}

/// From the middle of the area in which the player is.
void Uranus_TentacleLaser::Start(UranusController& boss) {
    constexpr std::uint32_t kFirstStep = 2400;  // ms
    // Counts along with the array: the first tentacle belongs to this slot, the second to the next
    // one. Update and Burn rely on the same order.
    int slot = kFirstAIModeSlot;
    for (Tentacle& tentacle : m_Tentacles) {
        const int volume = UranusController::GetVolumes().FindEventVolumeAt(GetCharacterInSlot(slot++));
        // Volume 0 means that the player is in none. Such a tentacle stays idle for the whole
        // attack, as no state follows on kIdle.
        tentacle.Enter(volume != 0 ? Tentacle::kFollows : Tentacle::kIdle);
        tentacle.point = UranusController::GetVolumes().GetEventVolumePosition(volume);
    }
    m_Hits.Reset();
    m_nStep = 0;
    m_Timer.Start(kFirstStep);
    Tell(boss);
}

bool Uranus_TentacleLaser::Update(UranusController& boss) {
    constexpr std::uint32_t kSecondStep = 3000, kLastStep = 1000;  // ms
    int slot = kFirstAIModeSlot;
    for (Tentacle& tentacle : m_Tentacles) UpdateTentacle(tentacle, slot++, boss.GetFrameTime());
    m_Timer.Update(g_pServer->Milliseconds());
    // Settled before the line below raises m_nStep; otherwise the last step would be over as soon
    // as it began. The three steps take 2400, 3000 and 1000 ms, about 6.4 seconds together.
    const bool isOver = m_Timer.m_bDone && m_nStep == 2;
    if (m_Timer.m_bDone && !isOver) m_Timer.Start(m_nStep++ == 0 ? kSecondStep : kLastStep);
    // Told before the strike, after which he may be gone.
    Tell(boss);
    if (std::ranges::count(m_Tentacles, Tentacle::kBurns, &Tentacle::state) > 0) Burn(boss);
    return !isOver;
}

void Uranus_TentacleLaser::UpdateTentacle(Tentacle& tentacle, int slot, float seconds) const {
    constexpr std::uint32_t kBurnTime = 1000, kFadeTime = 2400;  // ms
    // Unsigned, so the difference stays right when the millisecond clock wraps around.
    const std::uint32_t time = g_pServer->Milliseconds() - tentacle.since;
    switch (tentacle.state) {
        case Tentacle::kFollows:
            // The homing time runs from Start and includes the first step. With 3 seconds the
            // tentacle stops after 3000 ms, but with 2 seconds it still follows until the first
            // step of 2400 ms is over.
            if (m_nStep != 0 && time > ToMilliseconds(m_fHomingTime))
                tentacle.Enter(Tentacle::kStands);
            else
                Follow(tentacle, slot, seconds);
            break;
        case Tentacle::kStands:
            if (time > ToMilliseconds(m_fWaitTime)) tentacle.Enter(Tentacle::kBurns);
            break;
        case Tentacle::kBurns:
            if (time > kBurnTime) tentacle.Enter(Tentacle::kFades);
            break;
        case Tentacle::kFades:
            if (time > kFadeTime) tentacle.Enter(Tentacle::kIdle);
            break;
        case Tentacle::kIdle: break;
    }
}

/// It stands still below who flies from a jump stand, and as soon as it has reached its player.
void Uranus_TentacleLaser::Follow(Tentacle& tentacle, int slot, float seconds) const {
    CCharacter* const player = IsLiving(slot) ? GetCharacterInSlot(slot) : nullptr;
    const auto* const jumper = dynamic_cast<const CAI3DezivIdovur_PlayerController*>(player);
    const bool isOut = !player || (jumper && jumper->m_bJumpStandFlight);
    const float distance = isOut ? 0 : HorizontalDistance(tentacle.point, player->GetPosition());
    // In the first step a tentacle without a player to follow just stays where it is, and takes up
    // the chase again if he comes back.
    if (m_nStep != 0 && (isOut || distance < m_fRange)) return tentacle.Enter(Tentacle::kStands);
    if (isOut) return;
    LTVector way = player->GetPosition() - tentacle.point;
    // From further away it moves level, by speed times frame time: 500 cm a second and 0.05
    // seconds make 25 cm. From nearer it goes the whole way at once, height included.
    if (distance > m_fSpeed) {
        way.y = 0;
        way = Normalized(way) * (m_fSpeed * seconds);
    }
    tentacle.point += way;
}

/// As soon as one burns, all do.
void Uranus_TentacleLaser::Burn(UranusController& boss) {
    boss.Strike({.damage = m_fDamage + boss.GetBonus("TentacleLaser"), .type = kDamageMonsterSkill},
                [&](CCharacter& player) {
                    const auto place = static_cast<std::size_t>(player.tCharacterIndex - kFirstAIModeSlot);
                    // An index below the first slot turns into a huge number through the cast, and
                    // fails the size check like one that is too high. Each player is measured
                    // against his own tentacle only, which may be in any state but idle.
                    if (place >= m_Tentacles.size() || m_Tentacles[place].state == Tentacle::kIdle) return false;
                    return HorizontalDistance(player.GetPosition(), m_Tentacles[place].point) < m_fRange &&
                           m_Hits.MayHit(player);
                });
}
