/*
 * Runs a thrown ball on the server, from its creation to its removal. OnPrecreate copies the throw
 * and reads the script values which everything later depends on. OnUpdate works out the place on a
 * straight line from start, direction, speed and clock, and calls Burst when the way ends or a
 * living player is near; OnHit calls it when the health is used up. Burst sets m_bBurst and starts
 * the same clock again, so that later updates let the spikes hurt players until their time is over
 * and Remove takes the object away.
 */
#include "modes/tower_canyon/monsters/spike_ball.h"

#include "ai/unarmed_hits.h"
#include "character/damage.h"
#include "character/damage_types.h"
#include "cheat/checks.h"
#include "modes/tower_canyon/monsters/glacial_beast.h"
#include "protocol/game_objects.h"
#include "protocol/message_class.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/math.h"
#include "shell/numbers.h"
#include "shell/object_list.h"
#include "shell/senders.h"
#include "shell/utils.h"
#include "world/character_box.h"

#include <algorithm>

REGISTER_CLASS(SpikeBall_Projectile);

namespace {

constexpr float kUpdateInterval = 0.1f;

}  // namespace

void SpikeBall_Projectile::OnPrecreate(ObjectCreateInfo& info, bool /*isFromLevel*/) {
    info.objectType = ObjectType::Model;
    info.flags = kFlagSolid | kFlagBoxPhysics | 0x1000;
    info.modelFile = "Models/Character/JumaAI/AI_PoisonDrop.ltb";
    // The start is kept for good, as each later place is worked out from it and not from the place
    // before.
    m_vStart = m_vPosition = info.position;
    if (info.userData) m_Throw = *static_cast<const SpikeBallThrow*>(info.userData);
    // Has to come after the copy above, since it needs the script class and the bonus of the
    // throw.
    LoadValues();
}

void SpikeBall_Projectile::LoadValues() {
    constexpr int kMostSpikes = 100;
    ReadScriptClassValues(m_Throw.scriptClass, {{"SpikeBallSpeed", &m_fSpeed, 300},
                                                {"SpikeBallHP", &m_nHealth, 4000},
                                                {"SpikeBallDamage", &m_fBurstDamage, 50},
                                                {"SpikeBallHitRange", &m_fHitRange, 10, kCentimetres},
                                                {"SpikeBallTCount", &m_nSpikeCount, 10},
                                                {"SpikeBallTTime", &m_fSpikeTime, 5},
                                                {"SpikeBallTRange", &m_fSpikeRange, 1.5, kCentimetres},
                                                {"SpikeBallTDamage", &m_nSpikeDamage, 10}});
    // The hit range must have been read by now: it serves as the burst range unless the script
    // class names another one.
    m_fBurstRange = m_fHitRange;
    ReadScriptClassValues(m_Throw.scriptClass, {{"SpikeBallDamageRange", &m_fBurstRange, {}, kCentimetres}});
    // Added once, here. The spike damage stays as the scripts have it, and gets the bonus in
    // UpdateSpikes.
    m_fBurstDamage += static_cast<float>(m_Throw.bonus);
    // The count drives the loop in Burst that writes one position for each spike. A bad one
    // becomes 0 and not the nearest limit: with 101 the ball still bursts and hurts, but has no
    // spikes.
    if (m_nSpikeCount < 0 || m_nSpikeCount > kMostSpikes) {
        PrintLog(PrintLevel::Error, "%s: there can't be %d spikes", m_Throw.scriptClass, m_nSpikeCount);
        m_nSpikeCount = 0;
    }
}

void SpikeBall_Projectile::OnAllObjectsCreated() {
    g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
    SendCreateMessage();
}

// Start, direction, speed and clock are enough to work out the place at any time, so OnUpdate
// sends no positions while the ball rolls.
void SpikeBall_Projectile::SendCreateMessage() const {
    MessageWriter message = Pack(MSG_SC_GAMEOBJECT_CREATE);
    message.WriteBits(kObjectSpikeBall, 16);
    message.WriteObject(m_hObject);
    message.WriteFloat(m_fSpeed);
    message.WriteFloat(m_fClock);
    message.WritePosition(m_vStart);
    message.WriteDirection(m_Throw.direction);
    SetCreationMessage(message);
}

void SpikeBall_Projectile::OnUpdate() {
    // Asked for first, so that Remove can still take it back further down.
    g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
    m_fClock += g_pServer->FrameTime(m_hObject);
    if (m_bBurst) return m_fClock < m_fSpikeTime ? UpdateSpikes() : Remove();
    // With a speed of 300, the ball is 600 from its start after 2 seconds.
    m_vPosition = m_vStart + m_Throw.direction * (m_fSpeed * m_fClock);
    // A ball that can't move would stay at its start and might never meet anyone, so it bursts
    // with its first update.
    const bool isStopped = !(m_fSpeed > 0) || m_Throw.direction == LTVector{};
    if (isStopped || IsOutsideArena() || HasMetPlayer()) Burst();
}

/// It rolls past the dead, and past those who only watch.
bool SpikeBall_Projectile::HasMetPlayer() const {
    return std::ranges::any_of(g_pServer->ObjectsInSphere(m_vPosition, m_fHitRange, kFindPlayers), [](HOBJECT object) {
        const CCharacter* const character = g_pCharacterMgr->GetCharacterByHandle(object);
        return character && IsLiving(*character);
    });
}

// Height doesn't count. From the middle and with a speed of 300, a ball is outside after about
// 11.7 seconds.
bool SpikeBall_Projectile::IsOutsideArena() const {
    constexpr float kArena = 3500;
    return HorizontalDistance(m_vPosition, GetShellMapOffset()) > kArena;
}

void SpikeBall_Projectile::OnHit(HOBJECT attacker, const DamageStruct& hit) {
    if (m_bBurst || m_nHealth <= 0) return;
    const float damage =
        HackDamageHack::ClampAIDamage(g_pCharacterMgr->GetCharacterByHandle(attacker), hit.m_tWeaponType,
                                      hit.m_fDamageAmount, hit.m_bVVIPCritical == 1);
    // Fractions are cut off in favour of the shooter: 4000 less 0.5 leaves 3999.
    m_nHealth = TruncateToInt32(static_cast<float>(m_nHealth) - damage);
    if (m_nHealth <= 0) Burst();
}

/// A hit may end the match, and the ball with it.
template <class Fits>
void SpikeBall_Projectile::Hurt(float damage, Fits fits) const {
    // Copied, because the members may be gone after a hit. For each player the copy is checked
    // before fits is called, which reads members.
    const HOBJECT ball = m_hObject;
    ForEachPlayer(IsLiving, [&](CCharacter& player) {
        if (!g_pServer->ObjectOf(ball) || !fits(player)) return;
        DamageStruct{.m_fDamageAmount = damage, .m_tWeaponType = kFollowUpWeapon, .m_eDamageType = kDamageMonsterSkill}
            .Send(ball, player.m_hObject, true);
    });
}

void SpikeBall_Projectile::Burst() {
    if (m_bBurst) return;
    // Set before anybody is hurt, so that a hit or a second call that comes in meanwhile does
    // nothing.
    m_bBurst = true;
    m_fClock = 0;
    const HOBJECT ball = m_hObject;
    Hurt(m_fBurstDamage,
         [this](CCharacter& player) { return IsObjectInSphere(player.m_hObject, m_vPosition, m_fBurstRange); });
    // Everything below reads members, which is only possible while the object exists.
    if (!g_pServer->ObjectOf(ball)) return;
    MessageWriter notice = Pack(MSG_SC_AI3MODE_BOOM_PROJECTILE);
    notice.WriteObject(ball);
    notice.WriteBits(static_cast<std::uint32_t>(m_nSpikeCount), 32);
    for (int i = 0; i < m_nSpikeCount; ++i) notice.WritePosition(m_vPosition);
    SendToClient(notice, {});
    // The owner is looked up by its handle as it may be gone by now, and is told only if this is
    // still the ball it waits for.
    auto* const owner = FindObject<GlacialBeast>(m_Throw.owner);
    if (owner && owner->m_hBall == ball) owner->EndSpikeBall();
}

/// They come out of the ground in the first second.
void SpikeBall_Projectile::UpdateSpikes() {
    // The entries of m_SpikeHits start at 0, so nobody is hurt until the clock is past 1. After
    // that each player has more than a second between two hits.
    constexpr float kPause = 1;
    if (m_nSpikeCount == 0) return;
    Hurt(static_cast<float>(m_nSpikeDamage) + static_cast<float>(m_Throw.bonus), [this](CCharacter& player) {
        float& last = m_SpikeHits[static_cast<std::size_t>(player.tCharacterIndex)];
        if (!IsBeside(m_vPosition, player, m_fSpikeRange) || m_fClock - last <= kPause) return false;
        // The test itself notes the hit, so it must run once for each player and update, and true
        // must lead to damage.
        last = m_fClock;
        return true;
    });
}

void SpikeBall_Projectile::Remove() {
    MessageWriter notice = Pack(MSG_SC_AI3MODE_DESTROY_PROJECTILE);
    notice.WriteObject(m_hObject);
    SendToClient(notice, {});
    g_pServer->SetNextUpdate(m_hObject, 0);
    g_pServer->RemoveObject(m_hObject);
}
