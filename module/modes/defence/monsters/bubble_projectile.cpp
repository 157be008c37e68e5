/*
 * Moves a bubble in a level line until something stops it, then leaves a poison cloud that hurts
 * players at intervals. Advance drives both phases with one clock, which Burst sets back to zero.
 * Burst also puts the poison's damage and radius into the launch data, so HurtAllAround serves the
 * impact and the cloud alike.
 */
#include "character/character_mgr.h"
#include "modes/defence/monsters/sice_crab.h"
#include "protocol/game_objects.h"
#include "protocol/message_class.h"
#include "rules/participants.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>

REGISTER_CLASS(BubbleProjectile);

BubbleProjectile::BubbleProjectile() {
    m_nSearchFilter = kFindPlayers;
    m_nDestroyNotice = MSG_SC_AI2MODE_SHIPYARD_BUBBLE_DESTROY;
}

void BubbleProjectile::OnAllObjectsCreated() {
    constexpr float kSoon = 0.1f;
    ReadScriptValues({{"SiceCrab_Skill_PoisonDamageRange", &m_fPoisonRadius, 0, kCentimetres},
                      {"SiceCrab_Skill_PoisonDamage", &m_fPoisonDamage, 0},
                      {"SiceCrab_Skill_PoisonDamageCooltime", &m_fPoisonInterval, 0}});
    m_vDirection = Normalized(m_Launch.target - m_vStart);
    // The direction isn't normalized again, so a steep shot is slower over the ground. With the
    // target 300 ahead and 400 below, 0.6 of the speed is left.
    m_vDirection.y = 0;
    g_pServer->SetNextUpdate(m_hObject, kSoon);
    SendCreateMessage();
}

void BubbleProjectile::Advance(float seconds) {
    constexpr float kPoisonTime = 3;
    m_fElapsed += seconds;
    if (!m_bBurst) {
        // The place is worked out from the start each time, so no error adds up over the updates.
        m_vEnd = m_vStart + m_vDirection * (m_fElapsed * m_Launch.speed);
        if (IsStopped(m_vEnd)) Burst();
        return;
    }
    if (m_fElapsed >= kPoisonTime) {
        SendDestroyMessage();
        g_pServer->SetNextUpdate(m_hObject, 0);
        g_pServer->RemoveObject(m_hObject);
    } else if (m_fElapsed - m_fLastPoison > m_fPoisonInterval) {
        m_fLastPoison = m_fElapsed;
        HurtAllAround();
    }
}

/// One that doesn't get on bursts at once.
bool BubbleProjectile::IsStopped(const LTVector& position) const {
    constexpr float kReach = 200, kLongestWay = 10;  // cm; times its radius
    const auto isNoMonster = [](HOBJECT object) { return !HasObjectKindFlags(kKindMonster, object); };
    const auto isLiving = [](HOBJECT object) {
        const CCharacter* const player = g_pCharacterMgr->GetCharacterByHandle(object);
        return player && IsLiving(*player);
    };
    // A bubble without speed, or aimed straight up or down, would never get anywhere. Otherwise it
    // ends after ten radii (500 cm for a radius of 50), near a living player, or before an
    // obstacle that isn't a monster.
    return m_Launch.speed <= 0 || m_vDirection == LTVector{} ||
           VectorDistance(m_vStart, position) > kLongestWay * m_Launch.radius ||
           std::ranges::any_of(g_pServer->ObjectsInSphere(position, kReach, m_nSearchFilter), isLiving) ||
           g_pServer->CastSegment(position, position + m_vDirection * kReach, kCastObjects | kCastIgnoreNonSolid,
                                  isNoMonster);
}

void BubbleProjectile::Burst() {
    constexpr LTVector kAboveGround{0, 20, 0};
    m_bBurst = true;
    m_fElapsed = 0;
    // The impact must come before the lines below: it hits at the place of the burst with the
    // launch values, while the poison works from just above the ground.
    HurtAllAround();
    m_vEnd = FindGroundBelow(m_vEnd) + kAboveGround;
    m_Launch.damage = m_fPoisonDamage;  // from now on
    m_Launch.radius = m_fPoisonRadius;
    MessageWriter message = Pack(MSG_SC_AI2MODE_SHIPYARD_BUBBLE_BOOM);
    message.WriteObject(m_hObject);
    message.WritePosition(m_vEnd);
    SendToClient(message, {});
}

void BubbleProjectile::HurtAllAround() {
    for (const HOBJECT object : g_pServer->ObjectsInSphere(m_vEnd, m_Launch.radius, m_nSearchFilter))
        DamageTarget(object);
}

void BubbleProjectile::SendCreateMessage() {
    MessageWriter message = Pack(MSG_SC_GAMEOBJECT_CREATE);
    message.WriteBits(kObjectBubble, 16);
    message.WriteObject(m_hObject);
    message.WriteFloat(m_Launch.speed);
    message.WriteFloat(m_fElapsed);
    message.WritePosition(m_vStart);
    message.WritePosition(m_Launch.target);
    SetCreationMessage(message);
}
