/*
 * Finds whom the explosions of tech cards reach and deals the damage. For a CardBlast this takes
 * two steps: FindBlastHits lists the objects in reach with their share of the damage, whatever
 * their team, and Deal later leaves out friends and those whose card absorbs the blast.
 * DeathExplosion does everything in one pass, after it has checked the client's report against the
 * dead player's own data. Its damage falls with the distance by another formula than that of
 * FindBlastHits.
 */
#include "modes/wave/cards/card_blast.h"

#include "ai/states/state_steps.h"
#include "character/character.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "modes/wave/cards/card_weapon_ids.h"
#include "modes/wave/cards/tech_card.h"
#include "modes/wave/object_sets.h"
#include "modes/wave/replication.h"
#include "modes/wave/soldiers/soldier.h"
#include "modes/wave/target_rules.h"
#include "player/player_obj.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/object_list.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>

namespace {

AIServerObject_Wave* FindSoldier(HOBJECT object) { return FindObject<AIServerObject_Wave>(object); }

// The target's own card decides, knowing where the blast comes from. Somebody without a card
// absorbs nothing.
bool IsAbsorbed(HOBJECT target, const LTVector& source) {
    const TechCard* const card = FindTechCard(target);
    return card && card->AbsorbsBlast(source, FindCharacterById(target));
}

/// For the clients it is a shot that has hit one structure.
void TellOfStructure(HOBJECT attacker, HOBJECT structure, float damage) {
    constexpr int kBlast = 15;
    const CCharacter* const character = FindCharacterById(attacker);
    MessageWriter notice = Pack(MSG_SC_WAVE_PLAYER_ATTACK_WAVEOBJECT_DAMAGE);
    // The attacker may have no character; his index is then kNoPlayer.
    notice.WriteBits(character ? character->tCharacterIndex : kNoPlayer, 8);
    notice.WriteObject(attacker);
    notice.WriteBits(kBlast, 8);
    notice.WriteBits(1, 8);
    notice.WriteObject(structure);
    notice.WriteFloat(damage);
    SendToClient(notice, {});
}

bool IsLevel(HOBJECT object) { return g_pCommon->TypeOf(object) == ObjectType::WorldModel; }

/// Walls are a shelter. What can't be seen stops the line too, and is none.
bool IsSheltered(const LTVector& source, const LTVector& position) {
    // The cast ends at the first object for which this answers true. An invisible object in front
    // of a wall therefore leaves the target exposed, as the wall behind it isn't reached.
    const auto hit = g_pServer->CastSegment(source, position, kCastSight, [](HOBJECT object) {
        return IsLevel(object) || (g_pCommon->Flags(object, FlagWord::Main) & kFlagVisible) == 0;
    });
    return hit && IsLevel(hit->object);
}

// The cheap tests come first, then the cast, and the target's card is asked last, about a blast
// that would otherwise reach him.
bool IsExposedEnemy(HOBJECT target, int team, const LTVector& source, const LTVector& position) {
    const PlayerReplicationInfo* const info = FindPlayerReplicationInfo(target);
    const CCharacter* const character = FindCharacterById(target);
    return info && info->m_TeamIndex != team && character && character->IsAlive() && !IsSheltered(source, position) &&
           !IsAbsorbed(target, source);
}

}  // namespace

std::vector<BlastHit> FindBlastHits(const LTVector& centre, float radius, float damage) {
    std::vector<BlastHit> hits;
    // Turns away NaN too, and keeps the division below from a radius of zero.
    if (!(radius > 0)) return hits;
    for (const HOBJECT object : g_pServer->ObjectsInSphere(centre, radius, kFindWaveTargets)) {
        LTVector position;
        if (!g_pServer->GetPosition(object, position) || !HasClearLineToTarget(centre, position, object)) continue;
        // The middle of a large object may lie further away.
        const float share = std::max(0.0f, 1 - VectorDistance(centre, position) / (2 * radius));
        // With a radius of 300 and a damage of 200, an object 150 away has a share of 0.75 and
        // gets 150. The mark for towers and cores spares them the test for enemies in Deal.
        hits.push_back({object, position, share * damage, IsOneOf(GetObjectKind(object), kTargetTower, kTargetCore)});
    }
    return hits;
}

void CardBlast::Deal(std::span<const BlastHit> hits) const {
    for (const BlastHit& target : hits) {
        // Whether a card absorbs the blast depends on m_Hit.m_vSourcePos, so the caller must have
        // set it to the centre before.
        if (!target.m_bStructure && (!IsEnemy(target.m_hTarget) || IsAbsorbed(target.m_hTarget, m_Hit.m_vSourcePos)))
            continue;
        // A fresh copy for each target, so that nothing done to one hit carries over to the next.
        DamageStruct hit = m_Hit;
        hit.m_fDamageAmount = target.m_fDamage;
        // Asked now and not when the list was made, because an earlier hit may have changed what
        // is a valid target.
        if (WaveObjectSets::GetInstance().IsValidTarget(target.m_hTarget)) hit.Send(m_hSender, target.m_hTarget);
        if (target.m_bStructure && m_bTellOfStructures) TellOfStructure(m_hSender, target.m_hTarget, target.m_fDamage);
    }
}

// With kNoFriends every living fighter is an enemy, the sender included. What is no fighter isn't
// one.
bool CardBlast::IsEnemy(HOBJECT target) const {
    const CCharacter* const fighter = FindFighter(target);
    return fighter && fighter->IsAlive() && (m_nTeam == kNoFriends || IsEnemyOf(m_nTeam, *fighter));
}

std::optional<LTVector> DeathExplosion::Explode(const TechCard& card, const CCharacter* player,
                                                MessageReader message) const {
    const PlayerReplicationInfo* const info = card.GetReplication();
    constexpr float kLongestRoll = 1000;  // cm, from where he has died; it may fall from there
    const auto* const dead = dynamic_cast<const CPlayerObj*>(player);
    // The report must come from the player who owns this card, and his team must be known.
    if (!dead || player->m_hObject != card.m_hOwner || !info) return {};
    // The message holds his index first and then the place, so the reads must keep this order.
    if (message.ReadBits(8) != player->tCharacterIndex) return {};
    const LTVector source = message.ReadDirection();
    // Height counts upwards only. A place 800 to the side and 3000 below gives a way of 800 and
    // passes; one 900 to the side and 600 above gives about 1082 and is refused.
    LTVector way = source - dead->m_vDeathPlace;
    way.y = std::max(way.y, 0.0f);
    if (!IsFinite(source) || VectorLength(way) > kLongestRoll) return {};
    // Without a radius nobody is hurt, but the place is still answered.
    if (!(m_fRadius > 0)) return source;

    const HOBJECT owner = card.m_hOwner;
    const int team = info->m_TeamIndex;
    // With a radius of 500, a damage of 200 and a distance of 400, a ratio of 1 gives 40 and a
    // ratio of 0.5 gives 120. Beyond the radius it is zero, which matters for objects that reach
    // into the sphere while their position lies outside.
    const auto getDamage = [this](float distance, float ratio) {
        if (distance > m_fRadius) return 0.0f;
        return std::max(0.0f, (m_fRadius - ratio * distance) * m_fDamage / m_fRadius);
    };
    for (const HOBJECT object :
         g_pServer->ObjectsInSphere(source, m_fRadius, kFindPlayers | kFindMonsters | kFindBots)) {
        LTVector position;
        if (object == owner || !g_pServer->GetPosition(object, position)) continue;
        const float distance = VectorDistance(source, position);
        DamageStruct hit{
            .m_vSourcePos = source, .m_tWeaponType = kCardWeaponDeathGrenade, .m_eDamageType = kDamageExplosion};
        // Players can be saved by a wall or by their card, and their damage falls with the
        // script's ratio. Soldiers have neither shelter, and for them the ratio is 1.
        if (HasObjectKindFlags(kKindPlayer, object)) {
            if (!IsExposedEnemy(object, team, source, position)) continue;
            hit.m_fDamageAmount = getDamage(distance, m_fReductionRatio);
            hit.Send(owner, object);
        } else if (AIServerObject_Wave* const soldier = FindSoldier(object); soldier && soldier->m_nTeam != team) {
            hit.m_fDamageAmount = getDamage(distance, 1);
            soldier->ApplyDamage(owner, hit);
        }
    }
    return source;
}
