/*
 * Keeps the health of a structure and tells clients and the rule what becomes of it. A hit goes
 * from OnHit through the rule's hook to TakeDamage, which counts the damage for the player, lowers
 * the health and then either reports the new value or calls OnDestroyed. The creation message
 * holds the current health, so it has to be set again whenever the health changes. Two free
 * functions find the ground for a structure and the team of an attacker.
 */
#include "modes/wave/structures/wave_object.h"

#include "ai/states/state_steps.h"
#include "character/accessory_effects.h"
#include "character/character.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "modes/wave/object_sets.h"
#include "modes/wave/soldiers/soldier.h"
#include "protocol/message_class.h"
#include "protocol/object_messages.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/numbers.h"
#include "shell/object_list.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

/// Only players have statistics.
CCharacter* FindPlayer(HOBJECT attacker) {
    // Null also stands for a character run by the AI, so callers need only one check before they
    // touch statistics.
    CCharacter* const character = FindCharacterById(attacker);
    return character && !character->m_bAIObject ? character : nullptr;
}

}  // namespace

void WaveObject::OnAllObjectsCreated() {
    SetCreateMessage();
    WaveObjectSets::GetInstance().AddStructure(m_hObject);
    MessageWriter message = Pack(kObjectMessageStructureAdded);
    message.WriteObject(m_hObject);
    TellRule(message, m_hObject);
}

void WaveObject::OnHit(HOBJECT attacker, const DamageStruct& dealt) {
    DamageStruct hit = dealt;
    // The hook gets a copy, since the caller's damage is const, and TakeDamage works with whatever
    // the hook has left in it.
    RuleHook_OnObjectMessage(hit, m_hObject, attacker);
    if (g_pServer->ObjectOf(attacker)) TakeDamage(attacker, hit);
}

void WaveObject::TakeDamage(HOBJECT attacker, DamageStruct& hit) {
    CCharacter* const player = FindPlayer(attacker);
    // Never more than the health that is left and never negative: with 300 health, a damage of
    // 450.7 takes 300, 45.7 takes 45 and -5 takes 0. The statistics therefore count no damage
    // beyond the fatal point.
    const int taken = std::max(0, TruncateToInt32(std::min(static_cast<float>(m_nHealth), hit.m_fDamageAmount)));
    if (player && m_nKind != kWaveNoStructure) player->m_WaveStats.m_nDmgToBD += static_cast<std::uint32_t>(taken);

    // The check of the health keeps OnDestroyed from running again when more hits reach a
    // structure that is already at 0.
    if (hit.m_fDamageAmount > 0 && m_nHealth > 0) {
        m_nHealth -= taken;
        if (m_nHealth <= 0) {
            OnDestroyed(attacker, hit);
        } else {
            // Two messages for one change: this one brings the new health to clients now, and the
            // creation message is renewed for those who come to know of the object later.
            SendSyncInfo(attacker);
            SetCreateMessage();
        }
    }

    // Accessory effects follow only when a player hits a structure that isn't his own team's. They
    // also follow a fatal hit, and get the damage really taken, which may be 0.
    if (!player || GetTeamRecordOfCharacter(player) == m_nTeam || !g_pRoundMgr || !g_pRoundMgr->m_AccessoryEffects)
        return;
    g_pRoundMgr->m_AccessoryEffects->OnHit(m_hObject, attacker, taken, hit);
}

void WaveObject::OnDestroyed(HOBJECT attacker, const DamageStruct& hit) {
    CCharacter* const player = FindPlayer(attacker);
    // Counts structures that a player finished off with a mortar; earlier mortar damage to the
    // same structure doesn't matter.
    if (player && m_nKind != kWaveNoStructure && hit.m_eDamageType == kDamageMortar)
        ++player->m_WaveStats.m_nMortarBrekDB;
    SendDestroyMessage(attacker, hit);
    TellRule(Pack(kObjectMessageStructureGone), m_hObject);
}

void WaveObject::SetCreateMessage() const {
    MessageWriter message = Pack(MSG_SC_WAVEOBJECT_CREATE);
    message.WriteBits(static_cast<std::uint32_t>(m_nKind), 8);
    message.WriteObject(m_hObject);
    message.WriteBits(static_cast<std::uint32_t>(m_nMaxHealth), 32);
    message.WriteBits(static_cast<std::uint32_t>(m_nHealth), 32);
    message.WriteBits(m_nTeam, 8);
    SetCreationMessage(message);
}

// Carries only what changes with a hit; kind, team and maximum health are left to the creation
// message.
void WaveObject::SendSyncInfo(HOBJECT attacker) const {
    MessageWriter message = Pack(MSG_SC_SYNC_WAVE_OBJECT_INFO);
    message.WriteObject(m_hObject);
    message.WriteBits(static_cast<std::uint32_t>(m_nHealth), 32);
    message.WriteObject(attacker);
    SendToClient(message, {}, Delivery::Unreliable);
}

void WaveObject::SendDestroyMessage(HOBJECT attacker, const DamageStruct& hit) const {
    const CCharacter* const character = FindFighter(attacker);
    MessageWriter message = Pack(MSG_SC_WAVEOBJECT_DESTROY);
    message.WriteObject(m_hObject);
    message.WriteBits(m_nTeam, 8);
    // The attacker need not be a character, and kNoPlayer fills the field then.
    message.WriteBits(character ? character->tCharacterIndex : kNoPlayer, 8);
    message.WriteBits(hit.m_tWeaponType, 16);
    message.WriteBits(static_cast<std::uint32_t>(hit.m_eDamageType), 8);
    SendToClient(message, {}, Delivery::Unreliable);
}

void WaveObject::SendPointsToRoundMgr(int team, int points) const {
    MessageWriter message = Pack(kObjectMessageTeamPoints);
    message.WriteBits(static_cast<std::uint32_t>(team), 8);
    // Both fields have 8 bits, so points must lie between 0 and 255.
    message.WriteBits(static_cast<std::uint32_t>(points), 8);
    TellRule(message, m_hObject);
}

void WaveObject::SetDimsFromAnimation(std::string_view animation, float factor) const {
    LTVector dims;
    const int index = g_pModel->FindAnimation(m_hObject, animation);
    if (index >= 0 && g_pModel->GetAnimationDims(m_hObject, index, dims)) g_pPhysics->SetDims(m_hObject, dims * factor);
}

LTVector FindStructureGround(const LTVector& position) {
    // Starts 50 above the position, so that ground slightly higher than the object is found too,
    // and ends 200 below it. Only the height is taken from the hit: from a height of 100 with
    // ground at 60, the result has the same x and z and a height of 60. Without a hit the position
    // stays as it was.
    const auto hit = g_pServer->CastSegment(position + LTVector{0, 50, 0}, position - LTVector{0, 200, 0},
                                            kCastObjects | kCastIgnoreNonSolid);
    return hit ? LTVector{position.x, hit->point.y, position.z} : position;
}

std::uint8_t GetAttackerTeam(HOBJECT attacker) {
    // Soldiers come first because FindPlayer refuses characters of the AI; without this step their
    // hits would count for no team.
    if (const auto* const soldier = FindObject<AIServerObject_Wave>(attacker))
        return static_cast<std::uint8_t>(soldier->m_nTeam);
    const CCharacter* const player = FindPlayer(attacker);
    return player ? GetTeamRecordOfCharacter(player) : kNoTeam;
}
