/*
 * Carries hits to their victims as object messages and works out what an explosion or a flash does
 * to the objects around it. One list of fields serves both writing and reading, so the two sides
 * of the message agree. A blast first measures its victims and then passes each hit to
 * DamageStruct::Send, which fills in the sender's position on a copy and may refuse the victim.
 * The guard for the round's start isn't part of sending; it is asked when a character takes the
 * hit.
 */
#include "character/damage.h"

#include "character/character.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "protocol/message_fields.h"
#include "protocol/object_messages.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/room_info.h"
#include "shell/utils.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr float kEyeHeight = 47;  // cm above a character's position

/// The low byte of a number that is never negative for the receiver.
template <class Archive>
void Byte(Archive& ar, std::int32_t& number) {
    // The detour through a byte serves both directions: a writer cuts the number to 0 to 255, and
    // a reader's byte is stored back in the wider field. A value of 256 would arrive as 0.
    auto byte = static_cast<std::uint8_t>(number);
    ar.Bits(byte, 8);
    number = byte;
}

template <class Archive>
void Fields(Archive& ar, DamageStruct& hit) {
    // Order and widths are the message format. A new field belongs here once, and both sides then
    // have it.
    ar.Raw(hit.m_vSourcePos);
    ar.Float(hit.m_fDamageAmount);
    Byte(ar, hit.m_eDamageType);
    Byte(ar, hit.m_nHitNode);
    ar.Bits(hit.m_tWeaponType, 16);
    ar.Flag(hit.m_bNoDamageNotice);
    ar.Flag(hit.m_bNoHitEffects);
    ar.Flag(hit.m_bKnifeAttack);
    Byte(ar, hit.m_nAttackKind);
    ar.Bits(hit.m_bVVIPCritical, 8);
    ar.Flag(hit.m_bFirstHit);
    ar.Flag(hit.m_bSubWeaponShot);
    ar.Bits(hit.m_nAttackVariant, 8);
    ar.Bits(hit.m_nBurstCount, 8);
    ar.Flag(hit.m_bReportOnDeath);
}

bool IsPlayersCharacter(HOBJECT object) {
    const CCharacter* const character = FindCharacterById(object);
    return character && character->IsPlayingPerson();
}

/// Only what isn't a character hides one from a flash.
bool IsInSight(const LTVector& from, const LTVector& eyes) {
    return !g_pServer->CastSegment(from, eyes, kCastSight, [](HOBJECT object) { return !IsCharacterObject(object); });
}

/// 1.75 for someone who looks straight into the flash, 0.5 with the back to it.
float GetFlashFactor(HOBJECT object, const LTVector& directionFromFlash) {
    LTRotation rotation;
    g_pServer->GetRotation(object, rotation);
    // The cosine between the line of sight and the way the light travels: -1 facing the flash,
    // which gives 1.75, and 1 with the back to it, which gives 0.5. Sideways it is 0, and both
    // formulas meet at 0.75.
    const float away = DotProduct3(Normalized(GetRotationForward(rotation)), directionFromFlash);
    return away < 0 ? 0.75f - away : 0.75f - 0.25f * away;
}

}  // namespace

bool DamageStruct::Send(HOBJECT sender, HOBJECT victim, bool forced) const {
    if (!victim) return false;
    if (!forced && !IsWaveGameType(GetGameType()) && !IsDamageableTarget(victim)) return false;

    // The method is const and one hit may be sent to several victims, so the position goes into a
    // copy.
    DamageStruct hit = *this;
    g_pServer->GetPosition(sender, hit.m_vSourcePos);
    MessageWriter message = Pack(kObjectMessageDamage);
    FieldWriter ar(message);
    Fields(ar, hit);
    g_pServer->SendToObject(message, sender, victim);
    return true;
}

void DamageStruct::ReadFromMessage(MessageReader message) {
    FieldReader ar(message);
    Fields(ar, *this);
}

// Objects that aren't characters always pass. A character object without a CCharacter behind it is
// refused, and computer players needn't be ready on the clients.
bool IsDamageableTarget(HOBJECT victim) {
    if (!IsCharacterObject(victim)) return true;
    const CCharacter* const character = FindCharacterById(victim);
    return character && (!character->IsPlayingPerson() || g_pServer->IsReadyOnClients(victim));
}

bool RadiusDamage::Apply() const {
    // Put this way, the test also turns away a NaN, and it keeps the division by the radius below
    // from dividing by zero.
    if (!(m_fRadius > 0)) return false;
    const std::vector<HOBJECT> objects = g_pServer->ObjectsInSphere(m_vCenter, m_fRadius, kFindAnything);

    // A hit can end a round, which moves and removes objects: all are measured first.
    std::vector<std::pair<HOBJECT, DamageStruct>> hits;
    for (const HOBJECT object : objects) {
        LTVector position;
        if (!g_pServer->GetPosition(object, position)) continue;
        if (!m_bIncludePlayers && IsPlayersCharacter(object)) continue;

        // The edge of a large object may lie in the sphere while its middle is outside.
        const float nearness = std::max(0.0f, (m_fRadius - VectorDistance(position, m_vCenter)) / m_fRadius);
        DamageStruct hit{.m_vSourcePos = m_vCenter, .m_tWeaponType = m_tWeaponType};
        if (m_bFlashMode) {
            const LTVector eyes = position + LTVector{0, kEyeHeight, 0};
            if (!IsCharacterObject(object) || !IsInSight(m_vCenter, eyes)) continue;
            hit.m_eDamageType = kDamageFlash;
            // Half way out, someone who looks straight into it gets 50 * 1.75 = 87.5 percent;
            // closer in, the limit of 100 takes over.
            hit.m_fDamageAmount =
                std::min(100.0f, nearness * 100 * GetFlashFactor(object, Normalized(eyes - m_vCenter)));
        } else {
            hit.m_eDamageType = kDamageExplosion;
            // Falls off in a straight line: 200 points with a radius of 400 leave 50 at a distance
            // of 300.
            hit.m_fDamageAmount = m_fDamage * nearness;
        }
        hits.emplace_back(object, hit);
    }
    // These hits aren't forced, so Send may still refuse a victim.
    for (const auto& [object, hit] : hits) hit.Send(m_hSender, object);
    // Tells of the sphere and not of the hits: it is true even when every object in it was
    // skipped.
    return !objects.empty();
}

bool CheckTeamMatchDamageGuard(HOBJECT sender, const DamageStruct& hit) {
    // Only a running countdown in the Countdown state refuses a hit. Without a round manager every
    // hit passes.
    if (!g_pRoundMgr || g_pRoundMgr->m_nNoDeathState != CRoundMgr::NoDeathState::Countdown) return true;
    if (g_pRoundMgr->m_fNoDeathCountdown <= 0) return true;
    PrintLog(PrintLevel::Error,
             "TEAM_MACTH DAMAGE_CHECK [RoundPassedTime : %f, hSender : %p, m_eDamageType: %d, m_fDamageAmount : %f]",
             g_pRoundMgr->m_fRoundPlayTime, sender, hit.m_eDamageType, hit.m_fDamageAmount);
    return false;
}
