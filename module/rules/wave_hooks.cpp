// Hooks that also keep the books of the Wave modes: who hurt whom, tech cards, and how long the dead wait.
#include "character/character.h"
#include "character/damage.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "data/weapon_bute.h"
#include "data/weapon_ids.h"
#include "modes/wave/buffs/buff_manager.h"
#include "modes/wave/cards/tech_card.h"
#include "modes/wave/damage_observers.h"
#include "modes/wave/recv_damage_queue.h"
#include "modes/wave/replication.h"
#include "protocol/player.h"
#include "rules/rule_hooks.h"
#include "rules/rule_selector.h"
#include "shell/numbers.h"
#include "shell/room_info.h"
#include "shell/utils.h"

#include <algorithm>

// The order is rule, queue, observers. Without a rule the other two still hear of the hit; a null
// victim ends it before any of them.
void RuleHook_OnCharacterDamaged(CCharacter* victim, HOBJECT attacker, DamageStruct& hit) {
    if (!victim) return;
    if (GameRule* const rule = GetGameRule()) rule->OnCharacterDamaged(victim, attacker, hit);
    if (hit.m_eDamageType != kDamageUnbooked) {
        // No more is booked than the health the victim has at this point: with 30 left, a hit of
        // 100 books 30.
        const float taken = std::min(static_cast<float>(victim->m_nHealth), hit.m_fDamageAmount);
        victim->m_RecvDamageQueue->AddDamage(attacker, TruncateToInt32(taken));
    }
    // Observers get the whole hit, not the capped amount, and unbooked hits as well.
    DamageObserverRegistry::GetInstance().NotifyDamage(victim->m_hObject, attacker, hit);
}

// With a rule running, the character must not be null. Without a replication entry or a card, only
// the rule's own part is done.
void RuleHook_OnRespawnLoadout(CCharacter* character) {
    GameRule* const rule = GetGameRule();
    if (!rule) return;
    rule->OnRespawnLoadout(character);
    if (!FindPlayerReplicationInfo(character->m_hObject)) return;
    TechCard* const card = FindTechCard(character->m_hObject);
    if (!card) return;
    card->OnOwnerRespawn();
    RestoreSavedTechCard(character);
}

// The victim must not be null; the killer is only handed on. A victim without a replication entry
// leaves the respawn time in the notice as the caller set it.
void RuleHook_OnCharacterDeath(CCharacter* victim, CCharacter* killer, GAMEPROTO_SC_PLAYERDIE& notice) {
    if (TechCard* const card = FindTechCard(victim->m_hObject)) card->OnOwnerDeath(victim);
    constexpr int kTargetDied = 1;
    CBuffManager::GetInstance().DispelAll(victim->m_hObject, kTargetDied);
    victim->m_RecvDamageQueue->OnOwnerKilled(killer, victim);
    const PlayerReplicationInfo* const info = FindPlayerReplicationInfo(victim->m_hObject);
    if (!info) return;
    GameRule* const rule = GetGameRule();
    notice.m_fRespawnTime = rule ? rule->GetRespawnTime(info->m_Level, victim->tCharacterIndex) : 0;
}

bool IsWaveGameType() { return IsWaveGameType(GetGameType()); }

bool IsWaveSpecialWeapon(const WeaponBute& weapon) {
    return IsWaveGameType() && IsOneOf(weapon.WeaponId, 687, 688, kMortarWeapon);
}

void RecordWaveDamageStats(CCharacter* victim, HOBJECT attacker, int amount) {
    // The health is copied as it stands at the call; the amount is not taken off here.
    if (PlayerReplicationInfo* const info = FindPlayerReplicationInfo(victim->m_hObject))
        info->m_Health = victim->m_nHealth;

    const auto damage = static_cast<std::uint32_t>(amount);
    const bool isByPlayer = HasObjectKindFlags(kKindPlayer, attacker);
    CCharacter* const player = isByPlayer ? FindCharacterById(attacker) : nullptr;
    // Damage to an AI counts only for a player who dealt it, so monsters that hurt each other
    // change no statistics.
    if (victim->m_bAIObject) {
        if (player) player->m_WaveStats.m_nDmgToNPC += damage;
    } else if (isByPlayer) {
        // Counts even when the attacking player's character can't be found, so the two sides need
        // not add up to the same.
        victim->m_WaveStats.m_nDmgFromPlayer += damage;
        if (player) player->m_WaveStats.m_nDmgToPlayer += damage;
    } else if (HasObjectKindFlags(kKindMonster, attacker)) {
        victim->m_WaveStats.m_nDmgFromNPC += damage;
    }
}
