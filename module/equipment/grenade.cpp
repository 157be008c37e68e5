/*
 * Moves a thrown grenade through its life: it flies and bounces, goes off when the fuse has burnt,
 * and is then hidden. Update drives this by phase and by the time elapsed, while OnTouch works
 * between updates and changes the velocity. Smoke grenades take a longer way: they may wait past
 * the fuse, then stay in place as a cloud that acts on players again at each update until its time
 * is over.
 */
#include "equipment/grenade.h"

#include "character/damage.h"
#include "character/senders.h"
#include "data/weapon_bute.h"
#include "rules/rule_hooks.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/room_info.h"
#include "shell/senders.h"

REGISTER_CLASS(CGrenade);

namespace {

constexpr float kMass = 100;
constexpr float kUpdateInterval = 0.3f;
constexpr float kFuse = 2;
constexpr float kLongestRoll = 10;  // smoke waits until the grenade lies still
constexpr float kRollSpeedSqr = 5000000;
constexpr float kSmokeTime = 5;

constexpr float kBounce = 0.35f;
constexpr float kBounceUp = 0.85f;
constexpr float kAudibleSpeedSqr = 500;

/// What an explosion looks and sounds like, unless the weapon has a sound of its own.
struct Explosion {
    int kind;
    const char* effect;
    const char* sound;
};
constexpr Explosion kExplosions[] = {
    {CGrenade::kPlain, "explode-01", "Explode01"},
    {CGrenade::kFlame, "explode-flameonly", "FlashbangBoom"},
    {CGrenade::kSmoke, "smoke-grenade", "SmokeBoom"},
    {CGrenade::kPlainToo, "explode-01", "Explode01"},
};

void ClearFlags(HOBJECT object, std::uint32_t flags) { g_pCommon->SetFlags(object, FlagWord::Main, 0, flags); }

bool IsLevelGeometry(HOBJECT object) {
    return g_pCommon->TypeOf(object) == ObjectType::WorldModel || g_pPhysics->IsWorldObject(object);
}

/// Players take their damage from what their clients report. With `flash` it only blinds.
RadiusDamage MakeBlast(const CGrenade& grenade, bool flash) {
    const WeaponBute* const weapon = GetWeaponBute(grenade.m_nWeaponId);
    const int gameType = GetGameType();
    RadiusDamage blast{
        // The racing factor scales distances.
        .m_hSender = g_pServer->ObjectOf(grenade.m_hThrower) ? grenade.m_hThrower : HOBJECT{},
        .m_fRadius = GetWeaponDamageValue(weapon, gameType, WeaponValue::Range) * RuleHook_GetRacingFactor63(),
        .m_fDamage = GetWeaponDamageValue(weapon, gameType, WeaponValue::Damage),
        .m_bFlashMode = flash,
        .m_tWeaponType = grenade.m_nWeaponId};
    g_pServer->GetPosition(grenade.m_hObject, blast.m_vCenter);
    return blast;
}

}  // namespace

// The result points against v's own part along the normal, so adding it twice mirrors v. For (300,
// -100, 0) on a floor with normal (0, 1, 0) it is (0, 100, 0), and the mirrored velocity is (300,
// 100, 0). A normal of length 0 gives a zero vector instead of a division by zero.
LTVector ProjectOntoNormal(const LTVector& v, const LTVector& normal) {
    const float lengthSqr = VectorLengthSqr(normal);
    return lengthSqr > 0 ? normal * (-DotProduct3(v, normal) / lengthSqr) : LTVector{};
}

CGrenade::CGrenade() = default;
CGrenade::~CGrenade() = default;

std::uint32_t CGrenade::EngineMessageFn(EngineMessage message, void* data, float value) {
    switch (message) {
        // Goes on to the base class afterwards, unlike Update and Touch, which end here with 1.
        case EngineMessage::InitialUpdate: g_pPhysics->SetMass(m_hObject, kMass); break;
        case EngineMessage::Update: Update(); return 1;
        case EngineMessage::Touch: OnTouch(*static_cast<const Contact*>(data)); return 1;
        default: break;
    }
    return BaseClass::EngineMessageFn(message, data, value);
}

void CGrenade::Update() {
    ++m_nUpdates;
    const float seconds = g_pServer->FrameTime(m_hObject);
    // The time of this update is added only below. With steps of 0.3 seconds the eighth update is
    // the first to see more than 2, namely 2.1.
    if (m_nPhase == Phase::Flying && m_fElapsed > kFuse)
        BurnDown();
    else if (m_nPhase == Phase::Smoking)
        Smoke();
    m_fElapsed += seconds;
    g_pServer->SetNextUpdate(m_hObject, m_bAlive ? kUpdateInterval : 0);
}

void CGrenade::BurnDown() {
    if (m_nKind != kSmoke) {
        Explode();
        // Explode must come first, as it reads the object's position and ties effect and sound to
        // it.
        return Hide();
    }
    LTVector velocity;
    g_pPhysics->GetVelocity(m_hObject, velocity);
    // A smoke grenade that is still too fast tries again at the next update, but after 10 seconds
    // it goes off anyway.
    if (VectorLengthSqr(velocity) >= kRollSpeedSqr && m_fElapsed <= kLongestRoll) return;
    // Without gravity, touch and velocity the grenade stays where the cloud is.
    ClearFlags(m_hObject, kFlagGravity | kFlagTouch);
    g_pPhysics->SetVelocity(m_hObject, {});
    Explode();
    // Smoke counts its 5 seconds from here.
    m_fElapsed = 0;
    m_nPhase = Phase::Smoking;
}

void CGrenade::Smoke() {
    if (m_fElapsed > kSmokeTime) return Hide();
    const RadiusDamage blast = MakeBlast(*this, true);
    // A weapon without damage gives a cloud that only shows.
    if (blast.m_fDamage > 0) blast.Apply();
}

void CGrenade::Hide() {
    ClearFlags(m_hObject, kFlagVisible | kFlagGravity | kFlagTouch);
    g_pServer->SetActive(m_hObject, false);
    m_bAlive = false;
}

void CGrenade::OnTouch(const Contact& contact) {
    // Bounces only off the level, and once per update at most: several contacts in one step would
    // otherwise mirror the velocity back and forth.
    if (!IsLevelGeometry(contact.object) || m_nLastBounce == m_nUpdates) return;
    m_nLastBounce = m_nUpdates;

    LTVector before;
    g_pPhysics->GetVelocity(m_hObject, before);
    // Mirrors and slows it: (300, -100, 0) on a flat floor becomes (105, 35, 0), and the upward
    // part then drops to 29.75.
    LTVector after = kBounce * (before + 2 * ProjectOntoNormal(before, contact.normal));
    if (before.y < 0 && after.y > 0) {
        after.y *= kBounceUp;
        m_bGrounded = true;
    }
    // The speed before the bounce decides; below about 22 units a second it is silent.
    if (VectorLengthSqr(before) > kAudibleSpeedSqr) {
        const WeaponBute* const weapon = GetWeaponBute(m_nWeaponId);
        const bool hasSound = weapon && !weapon->SubBounceSoundName.empty();
        SendPlaySound(hasSound ? weapon->SubBounceSoundName.View() : "GrenadeBounce", m_hObject);
    }
    g_pPhysics->SetVelocity(m_hObject, after - contact.stopVelocity);  // the engine adds that again
}

void CGrenade::Explode() {
    const auto* const explosion = std::ranges::find(kExplosions, m_nKind, &Explosion::kind);
    // A kind outside the table has neither effect nor damage.
    if (explosion == std::end(kExplosions)) return;
    const RadiusDamage blast = MakeBlast(*this, m_nKind == kFlame);
    if (m_nKind != kSmoke) blast.Apply();

    if (m_nKind == kSmoke) {
        // The cloud is placed in the world, 50 above the grenade, while the other effects are tied
        // to the object.
        const LTVector above = blast.m_vCenter + LTVector{0, 50, 0};
        LTRotation rotation;
        g_pServer->GetRotation(m_hObject, rotation);
        SendClientFXSimple(explosion->effect, {}, &above, &rotation, 0);
    } else {
        SendClientFXSimple(explosion->effect, m_hObject, nullptr, nullptr, 0);
    }
    const WeaponBute* const weapon = GetWeaponBute(m_nWeaponId);
    const bool hasSound = weapon && !weapon->SubExplosionSoundName.empty();
    SendPlaySound(hasSound ? weapon->SubExplosionSoundName.View() : explosion->sound, m_hObject);
}
