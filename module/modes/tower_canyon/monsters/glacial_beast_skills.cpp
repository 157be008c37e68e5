// What it does on the ground: the ball, the breath and the swing, and the ice that it bleeds.

#include "ai/scripted/weapon.h"
#include "modes/tower_canyon/monsters/common/skill_messages.h"
#include "modes/tower_canyon/monsters/glacial_beast.h"
#include "modes/tower_canyon/monsters/spike_ball.h"
#include "modes/tower_canyon/player.h"
#include "nav/flight.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/random.h"
#include "shell/utils.h"

#include <algorithm>

// The names are indexed by the values of Skill, so their order must follow the enum. Only 0 to 4
// have an entry; the callers pass the leap, the ice, the ball and the breath, while the swing gets
// no bonus.
float GlacialBeast::GetBonus(Skill skill) {
    static constexpr const char* kNames[] = {"", "BigLeap", "IceBlood", "SpikeBall", "FrozenBreath"};
    return static_cast<float>(GetNamedValue(kNames[skill]));
}

// Each skill begins at step 1, which the update methods of ball and breath take as the wind-up.
void GlacialBeast::StartSkill(Skill skill, float seconds) {
    m_eSkill = skill;
    m_nStep = 1;
    AnnounceSkill(*this, skill);
    m_StepTimer.Start(ToMilliseconds(seconds));
}

void GlacialBeast::EndSkill() {
    m_eSkill = kNoSkill;
    m_nStep = 0;
}

void GlacialBeast::UpdateSkill() {
    switch (m_eSkill) {
        case kSpikeBall: UpdateSpikeBall(); break;
        case kFrozenBreath: UpdateFrozenBreath(); break;
        // The blow has already been dealt by StartSwing. This only waits until the time is over,
        // frees the beast for other skills and tells the clients.
        case kSwing:
            if (!m_StepTimer.m_bDone) break;
            EndSkill();
            SendSkillInfo(kSwing, 1);
            break;
        default: break;
    }
    // Runs after the switch, so a step whose time is up is handled in the next tick, and a timer
    // started above already advances in this one.
    m_StepTimer.Update(g_pServer->Milliseconds());
}

// --- The ball with spikes

void GlacialBeast::UpdateSpikeBall() {
    constexpr int kWindsUp = 1, kThrows = 3, kRolls = 4;
    constexpr std::uint32_t kThrowTime = 266;  // ms
    // While the ball rolls, nothing happens here. The skill stays active, and the beast stands
    // still, until EndSpikeBall is called.
    if (!m_StepTimer.m_bDone || m_nStep == kRolls) return;
    const bool isReady = m_nStep == kWindsUp;
    m_nStep = isReady ? kThrows : kRolls;
    SendSkillInfo(kSpikeBall, m_nStep);
    if (isReady)
        m_StepTimer.Start(kThrowTime);
    else
        ThrowSpikeBall();
}

void GlacialBeast::ThrowSpikeBall() {
    const LTVector position = GetPosition();
    LTVector way = m_hTarget ? GetTargetPosition() - position : LTVector{};
    way.y = 0;
    // A missing target, or one straight above or below, leaves no horizontal direction, so the
    // ball goes where the beast faces.
    if (way == LTVector{}) way = m_vFacingDirection;
    SpikeBallThrow ball{.owner = m_hObject,
                        .direction = Normalized(way),
                        .bonus = static_cast<int>(GetBonus(kSpikeBall)),
                        .scriptClass = m_strTypeName};
    // The throw data is a local variable passed by address, so it may be read only during this
    // call.
    const BaseClass* const object = g_pServer->CreateObject(g_pServer->FindClass("SpikeBall_Projectile"),
                                                            {.position = position, .userData = &ball});
    if (object)
        m_hBall = object->m_hObject;
    else
        EndSpikeBall();
}

// The pause counts from the end of the ball, not from the throw.
void GlacialBeast::EndSpikeBall() {
    constexpr int kOver = 6;
    EndSkill();
    m_hBall = {};
    SendSkillInfo(kSpikeBall, kOver);
    m_BallPause.Start(ToMilliseconds(m_fBallPause));
}

// --- Breath and swing

void GlacialBeast::UpdateFrozenBreath() {
    constexpr int kWindsUp = 1, kBreathes = 2, kOver = 4;
    if (!m_StepTimer.m_bDone) {
        if (m_nStep == kBreathes) UpdateBreathDamage();
    } else if (m_nStep == kWindsUp) {
        m_nStep = kBreathes;
        m_StepTimer.Start(ToMilliseconds(m_fBreathTime));
        SendSkillInfo(kFrozenBreath, kBreathes);
    } else {
        EndSkill();
        SendSkillInfo(kFrozenBreath, kOver);
        m_BreathPause.Start(ToMilliseconds(m_fBreathPause));
    }
}

void GlacialBeast::UpdateBreathDamage() {
    constexpr std::uint32_t kPause = 1000;  // ms
    const LTVector position = GetPosition();
    const LTRotation rotation = GetRotation();
    StrikePlayers(*this, {.damage = m_fBreathDamage + GetBonus(kFrozenBreath)}, [&](CCharacter& player) {
        return IsBeside(position, player, m_fBreathRange) &&
               IsAhead(rotation, player.GetPosition() - position, m_fBreathAngle) &&
               m_BreathHits.MayHit(player, kPause);
    });
}

void GlacialBeast::StartSwing() {
    constexpr float kTime = 2;  // seconds; the blow lands at once
    StartSkill(kSwing, kTime);
    const AIWeapon* const weapon = GetCurrentWeapon();
    // Without a weapon the swing still runs, but with 0 damage. It takes the strength of attack 0,
    // whichever attack it replaces.
    const int damage = weapon ? weapon->m_nDamageBonus + weapon->GetAttackDamage(0) : 0;
    StrikePlayers(*this, {.damage = static_cast<float>(damage)},
                  [this](CCharacter& player) { return IsBeside(GetPosition(), player, m_fSwingRange); });
}

// --- Ice

void GlacialBeast::SpawnIceBloods() {
    constexpr int kThrown = 1;
    constexpr float kGravity = 9.8f, kRise = 100;
    const LTVector position = GetPosition();
    // Both limits hold: with a count of 3, a maximum of 20 and 19 lumps present, just one is
    // added. A throw that fails below uses up its turn.
    for (int i = 0; i < m_nIceBloodCount && std::ssize(m_IceBloods) < m_nIceBloodMaxCount; ++i) {
        const float share = static_cast<float>(Rand() % 100) / 100;
        const float side = Rand() % 2 != 0 ? -1.0f : 1.0f;
        // The test keeps a spread of 0 from becoming a division by zero.
        const auto spread = static_cast<float>(m_nIceBloodSpread > 0 ? Rand() % m_nIceBloodSpread : 0);
        // Splits the way between x and z: a share of 0.25 with a way of 300 and a spread of 100
        // gives (100, 0, 300). The shares add up to 1 but the vector is shorter than that, so the
        // real distance is measured below.
        const LTVector place = position + LTVector{share, 0, 1 - share} * (side * (m_fIceBloodWay + spread));
        // Between 60 and 79 degrees, in radians.
        const float angle = static_cast<float>(Rand() % 20 + 60) * 3.1415f / 180;
        const float distance = VectorDistance(position, place);
        float speed = 0;
        // Places that no throw can reach are skipped before an id is taken, so clients hear only
        // of lumps that really fly.
        if (!CalcLaunchSpeed(distance, kRise, kGravity, angle, speed)) continue;
        const float time = CalcFlightTime(distance, speed, angle);
        if (time == 0) continue;
        const int id = m_nNextIceBlood++;
        m_IceBloods.push_back({.id = id, .place = place, .flightTime = time});
        AnnounceSkillStep(*this, kIceBlood, kThrown, position, place, id, time, speed, angle);
    }
}

void GlacialBeast::UpdateIceBloods() {
    constexpr int kLanded = 2, kGone = 3;
    constexpr float kTimeRate = 30;
    constexpr std::uint32_t kPause = 300;  // ms
    if (m_IceBloods.empty()) return;
    const std::uint32_t now = g_pServer->Milliseconds();
    // Flight times are compared in these scaled units: a frame time of 0.05 at factor 1 adds 1.5.
    const float time = kTimeRate * g_pServer->FrameTime(m_hObject) * g_pServer->TimeFactor(m_hObject);
    const std::uint32_t lifeTime = ToMilliseconds(m_fIceBloodLifeTime);
    // The predicate also moves the lumps on. One that lands now falls through to the age test with
    // age 0 and stays. With a life of 5 s it is still there after 5000 ms and goes at the first
    // tick beyond.
    std::erase_if(m_IceBloods, [&](IceBlood& lump) {
        if (!lump.hasLanded) {
            lump.flown += time;
            if (lump.flown <= lump.flightTime) return false;
            lump.hasLanded = true;
            lump.landed = now;
            AnnounceSkillStep(*this, kIceBlood, kLanded, lump.id);
        }
        if (now - lump.landed <= lifeTime) return false;
        AnnounceSkillStep(*this, kIceBlood, kGone, lump.id);
        return true;
    });

    const auto isInIce = [&](CCharacter& player) {
        return std::ranges::any_of(m_IceBloods, [&](const IceBlood& lump) {
            // A lump does no harm in the tick in which it lands.
            return lump.hasLanded && lump.landed != now && IsBeside(lump.place, player, m_fIceBloodRange);
        });
    };
    // However many lumps overlap, a player is struck once, since any one of them is enough.
    StrikePlayers(*this, {.damage = static_cast<float>(m_nIceBloodDamage) + GetBonus(kIceBlood)},
                  [&](CCharacter& player) {
                      constexpr int kEffect = 1000, kIce = 3;
                      if (!isInIce(player)) return false;
                      // The effect is sent in every tick spent in the ice, while damage comes only
                      // as often as the pause allows.
                      if (const auto* const person = dynamic_cast<const CAI3Base_PlayerController*>(&player))
                          person->SendDamageSiteEffect(kEffect, kIce);
                      return m_IceHits.MayHit(player, kPause);
                  });
}
