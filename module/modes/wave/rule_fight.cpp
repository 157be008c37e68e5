// Shots, hits and deaths in a Wave match, and what a fallen tower brings.
#include "modes/wave/wave_rule.h"

#include "character/character.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "modes/wave/buffs/buff_manager.h"
#include "modes/wave/buffs/flag_buffs.h"
#include "modes/wave/cards/tech_card_registry.h"
#include "modes/wave/creeps/creep_mgr.h"
#include "modes/wave/mutator.h"
#include "modes/wave/object_sets.h"
#include "modes/wave/replication.h"
#include "modes/wave/shot_record.h"
#include "rules/round_mgr.h"
#include "rules/rule_selector.h"
#include "shell/globals.h"
#include "shell/map_kinds.h"

#include <cmath>

namespace {

constexpr const char* kLastStand = "M-Laststand-Commander";

/// Computer players count as victims, but nobody is praised for them.
void CountStrikeDeath(int damageType, CCharacter& killer, CCharacter& victim) {
    WaveStats &deaths = victim.m_WaveStats, &kills = killer.m_WaveStats;
    // Only the killer's side depends on this; the victim's death is counted in either case.
    const bool isPraised = victim.m_nCharacterKind == kCharacterHuman;
    if (damageType == kDamageAirStrike) {
        ++deaths.m_nAirStrikeDeath;
        if (isPraised) ++kills.m_nAirStrikeKill;
    } else if (damageType == kDamageMortar) {
        ++deaths.m_nMortarDeath;
        if (isPraised) ++kills.m_nMortarKill;
    }
}

}  // namespace

// --- Shots

void WaveGameInfo::OnPlayerFire(CCharacter* shooter, DamageStruct& hit) {
    // The card comes first, since it may change the hit; the shot record then begins with the
    // result. Begin here, Add for each hit and Flush in OnPlayerFireEnd belong together.
    if (TechCard* const card = FindTechCard(shooter->m_hObject)) card->OnPlayerFire(shooter, hit);
    WaveShotRecord::GetInstance().Begin(shooter, hit);
}

void WaveGameInfo::OnPlayerShot(CCharacter* shooter, DamageStruct& hit, HOBJECT target, const LTVector& point,
                                const LTRotation& rotation, int entry, int index) {
    if (TechCard* const card = FindTechCard(shooter->m_hObject))
        card->OnPlayerShot(shooter, hit, target, point, rotation, entry, index);
    // Card, mutator and flags share one hit by reference, so each sees what those before it have
    // changed. The test for damage and the entry in the shot record therefore come after the card
    // and the mutator.
    m_pMutator->OnPlayerShot(shooter, hit);
    if (hit.m_fDamageAmount > 0)
        if (CBuffBase* const buff = shooter->FindFlagBuff(kBuffFlagHeal))
            HealByFlag(*buff, hit.m_fDamageAmount, target);
    // Unlike healing, this needs no damage, so a shot that hurt nobody can set it off too.
    if (CBuffBase* const buff = shooter->FindFlagBuff(kBuffFlagAdvance)) ExplodeByFlag(*buff, point, *shooter, hit);
    WaveShotRecord::GetInstance().Add(shooter, target, hit.m_fDamageAmount);
}

void WaveGameInfo::OnPlayerFireEnd(CCharacter* shooter) {
    m_pMutator->OnPlayerFireEnd(shooter);
    WaveShotRecord::GetInstance().Flush(shooter);
}

void WaveGameInfo::OnThrowGrenade(CCharacter* thrower, const GAMEPROTO_SC_THROWGRENADE& grenade) {
    if (TechCard* const card = FindTechCard(thrower->m_hObject)) card->OnThrowGrenade(thrower, grenade);
}

// --- Hits

void WaveGameInfo::OnObjectMessage(DamageStruct& hit, HOBJECT receiver, HOBJECT sender) {
    // The mutator hears of the damage before it may be set to 0 below, so it also learns of hits
    // that have no effect.
    m_pMutator->OnObjectDamage(receiver, sender, hit.m_fDamageAmount, hit.m_eDamageType);
    // With the second team the round begins anew and the points are 0 again. What had fallen would be missing then.
    const bool isTooEarly = !g_pRoundMgr->m_bCountedRound && WaveObjectSets::GetInstance().HasStructure(receiver);
    // Changes the caller's hit itself, which is how the damage is called off.
    if (m_bGameOver || isTooEarly) hit.m_fDamageAmount = 0;
}

void WaveGameInfo::OnCharacterDamaged(CCharacter* victim, HOBJECT attacker, DamageStruct& hit) {
    m_pMutator->OnCharacterDamaged(victim, attacker, hit);
    if (TechCard* const card = FindTechCard(attacker)) card->OnDamageDealt(hit, victim);
    if (TechCard* const card = FindTechCard(victim->m_hObject)) card->OnDamaged(attacker, hit);
    // Stands last on purpose: whatever mutator and cards have made of the amount, nobody is hurt
    // once the match is over.
    if (m_bGameOver) hit.m_fDamageAmount = 0;
}

void WaveGameInfo::OnCharacterKilledEx(HOBJECT victim, HOBJECT attacker, float& amount, int health, int damageType) {
    m_pMutator->OnCharacterDamageApplied(victim, attacker, amount, health, damageType);
}

// --- Deaths

void WaveGameInfo::OnCharacterKilled(HOBJECT killer, CCharacter* victim, DamageStruct& hit) {
    m_pMutator->OnCharacterKilled(killer, victim, hit);
    if (PlayerReplicationInfo* const player = FindPlayerReplicationInfo(victim->m_hObject)) {
        // This 0 is also the mark of the last stand: together with the immortal flag it tells
        // SelectAnimation that he is in it.
        player->m_Health = 0;
        // Strike deaths are counted only if the victim has a record and the killer is a character.
        // A killer of another kind leaves both sides' statistics alone.
        if (CCharacter* const character = FindCharacterById(killer))
            CountStrikeDeath(hit.m_eDamageType, *character, *victim);
    }
    // Needs only the flag, not a record. GetImmortalTime takes the length of the last stand from
    // the buff.
    if (const CBuffBase* const buff = victim->FindFlagBuff(kBuffFlagImmortal))
        victim->StartImmortal(GetImmortalTime(*buff));
}

void WaveGameInfo::OnPlayerDie(std::uint8_t victim, std::span<RespawnInfo> records, std::uint8_t killer,
                               int damageType) {
    // The slot number is checked against the list before it is used. A slot out of range, an empty
    // one or a player without a record ends the method, and his time to respawn stays as it was.
    CCharacter* const character = victim < records.size() ? records[victim].GetCharacter() : nullptr;
    PlayerReplicationInfo* const player = character ? FindPlayerReplicationInfo(character->m_hObject) : nullptr;
    if (!player) return;
    player->m_Health = 0;
    records[victim].m_fTimeToRespawn = GetRespawnTime(player->m_Level, victim);
    // Effects that last are ended here and not in OnCharacterKilled, so they aren't cut off when a
    // last stand begins.
    EndTechCardContinuous(character->m_hObject, kEndOwnerDied);

    const auto now = static_cast<std::int32_t>(std::lround(g_pRoundMgr->m_fRoundPlayTime * 1000.0));
    // In both fields 0 means that nobody has died yet, so only the first death is kept, per player
    // and for the match. A death 83.25 seconds into the round is stored as 83250.
    if (character->m_WaveStats.m_nFirstDeathMs == 0)
        character->m_WaveStats.m_nFirstDeathMs = static_cast<std::uint32_t>(now);
    if (m_nFirstDeathMs == 0) m_nFirstDeathMs = now;

    const CCharacter* const killerCharacter = GetCharacterInSlot(killer);
    const PlayerReplicationInfo* const by =
        killerCharacter ? FindPlayerReplicationInfo(killerCharacter->m_hObject) : nullptr;
    // Counts for the killer's team only if the victim was on another one. The test for 0 or 1
    // keeps a team such as the default -1 from being used as an index.
    if (by && by->m_TeamIndex != player->m_TeamIndex && IsOneOf(by->m_TeamIndex, 0, 1)) ++m_nTeamScore[by->m_TeamIndex];
}

/// He fights on for a while.
bool WaveGameInfo::SelectAnimation(CCharacter* character, int animation, std::uint8_t tracker) {
    const PlayerReplicationInfo* const player = FindPlayerReplicationInfo(character->m_hObject);
    const bool isInLastStand = player && player->m_Health <= 0 && character->FindFlagBuff(kBuffFlagImmortal);
    // False in one case only: the animation is the last stand and he isn't in one. A negative
    // index passes without asking the model.
    return isInLastStand || animation < 0 || animation != g_pModel->FindAnimation(character->m_hObject, kLastStand);
}

void WaveGameInfo::WaveHook44(int team, int tier) {
    if (tier < 1 || tier > 3) return;
    ForEachWavePlayer([=](CCharacter& character, const PlayerReplicationInfo& player) {
        // `team` is the side that gets nothing; everybody with another team index is paid, dead or
        // alive. The tier picks the kind of victim: tier 2 gives kWaveVictimTower1 + 1.
        if (player.m_TeamIndex != team)
            WaveMutator::GetInstance().GiveExp(&character, 1, false, kWaveVictimTower1 + tier - 1, 0);
    });
    // The creeps hear only of tiers 1 and 2, and only on the one-way map; tier 3 brings experience
    // and nothing else.
    if (tier <= 2 && GetCurrentMapKind() == kMapKindOneWay) WaveCreepMgr::GetInstance().SetTowerLost(tier);
}
