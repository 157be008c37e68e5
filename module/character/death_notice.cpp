// What all clients are told of a death.

#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "character/achievements.h"
#include "character/death_steps.h"
#include "character/lookups.h"
#include "data/character_type.h"
#include "data/host_tables.h"
#include "data/item_abilities.h"
#include "data/map_bute.h"
#include "data/table_searches.h"
#include "data/weapon_bute.h"
#include "player/player_obj.h"
#include "protocol/player.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/utils.h"

#include <algorithm>

namespace {

// A negative section means that the death belongs to none, and then nothing is counted. The
// victim's own score knows two cases, section 0 and all others, while the round manager counts by
// the section's index.
void DescribeAIMatch(GAMEPROTO_SC_PLAYERDIE& notice, CCharacter& victim) {
    if (const int section = GetAISection(); section >= 0) {
        ++victim.m_tScore[section == 0 ? kScoreAIDeaths30 : kScoreAIDeaths31];
        if (g_pRoundMgr) ++g_pRoundMgr->m_anSectionDeaths[section];
    }
    // The sums are copied after the count above, so the notice already includes this death: with 4
    // earlier deaths in section 0 the clients read 5.
    if (g_pRoundMgr)
        for (int i = 0; i < 2; ++i)
            notice.m_nStageCounts[i] = static_cast<std::int16_t>(g_pRoundMgr->m_anSectionDeaths[i]);
    notice.m_fRespawnTime = GetRoomInfo()->fReviveWait;
}

void MakeMonstersForget(CCharacter& victim) {
    if (!g_pAIServerObjectManager) return;
    for (const auto& [index, object] : g_pAIServerObjectManager->m_mapAIObjects)
        if (auto* const monster = AsMonster(object)) monster->ResetPlayerInfo(&victim);
}

/// Bits that tell which of the killer's achievements the kill has met. They have to be earned anew.
std::uint32_t TakeAchievements(CCharacter& killer, const DeathBlow& blow) {
    // The flags are read first and cleared at the end, whether they matched or not, so a kill of
    // another kind also uses them up. A grenade kill at a head node with both flags set gives 2 |
    // 8 = 10. The streak bit needs a streak of exactly 2; a streak of 3 doesn't set it.
    const CCharAchieve& achieve = *killer.m_pAchieve;
    std::uint32_t met = 0;
    if (IsHeadNode(blow.m_nHitNode) && achieve.GetFlag(kAchieveHeadKill)) met |= 2;
    if (killer.m_nKillStreak == 2 && achieve.GetFlag(kAchieveStreak)) met |= 4;
    const bool byGrenade = blow.m_pWeapon && blow.m_pWeapon->WeaponClass == kWeaponClassGrenade;
    if (byGrenade && achieve.GetFlag(kAchieveGrenadeKill)) met |= 8;
    for (const int key : {kAchieveHeadKill, kAchieveGrenadeKill, kAchieveStreak})
        killer.m_pAchieve->SetFlag(key, false);
    return met;
}

/// Counts kills with a weapon of the bag that the killer wears, and reports which bag.
void CountBagKill(GAMEPROTO_SC_PLAYERDIE& notice, const DeathCase& death) {
    const int type = GetGameType();
    if (IsAIGameType(type) || HasMutants(type)) return;
    auto* const killer = dynamic_cast<CPlayerObj*>(death.m_pKiller);
    const WeaponBute* const weapon = death.m_Blow.m_pWeapon;
    if (!killer || !weapon || !death.m_Victim.IsPlayingPerson() || !death.IsInRound()) return;
    UserInfo* const user = GetUserInfoSlot(killer->tCharacterIndex);
    const int bag = killer->m_nBag;
    if (!user || bag < 0 || bag >= kBagCount || !ContainsByte10(weapon->VVIPBuffFlag, kAbilityCountedKills)) return;

    for (std::size_t place = 0; place < user->tBag[bag].anWeapon.size(); ++place) {
        if (user->tBag[bag].anWeapon[place] != weapon->WeaponId) continue;
        killer->AddWeaponKill(bag);
        const BagBackup& own = user->tBagBackup;
        // Where the valid backup names this very bag and place, the user's tWeaponKill stays as it
        // is, though AddWeaponKill and the notice still count the kill. The size test is made
        // against tWeaponKill itself, since the loop runs to the length of the weapon list.
        const bool isScanned = own.bValid && own.nBag == bag && own.nSlot == static_cast<int>(place);
        if (!isScanned && place < user->tWeaponKill[bag].size()) ++user->tWeaponKill[bag][place].nKills;
        notice.m_bLoadoutKill = true;
        notice.m_nLoadout = static_cast<std::uint8_t>(bag);
    }
}

/// A blow that has a death animation of its own, and the entry of the weapon's "AttackDirection" that stands for it.
struct Blow {
    int attackKind;
    std::string_view name;
    std::string_view key;        ///< of the model
    std::string_view secondKey;  ///< for the attack variant 2; empty when the variant doesn't matter
};
constexpr Blow kBlows[] = {
    {12, "Combo_1", "KnifeAttack", "KnifeAttack2"}, {13, "Combo_2", "KnifeAttack", "KnifeAttack2"},
    {15, "Bigshot", "KnifeAttack", "KnifeAttack2"}, {kKickAttack, "Kick", "KickAttack", ""},
    {56, "LinkAttack", "KnifeAttack", ""},          {57, "bigshot_2", "bigshot_2", ""},
};

// Kind 12 gives KnifeAttack for variant 1 and KnifeAttack2 for variant 2; with variant 3 it gets
// no key and so no animation. Kind 56 has one key and gives it for every variant.
std::string_view KeyOfVariant(const Blow& blow, int variant) {
    if (blow.secondKey.empty() || variant == 1) return blow.key;
    return variant == 2 ? blow.secondKey : "";
}

// The index is taken and set back to 0 before the map is asked, so on a map without the flag it is
// dropped as well and can't show up at a later death.
std::int8_t TakeKillAnimation(CCharacter& victim) {
    const int animation = std::exchange(victim.m_nKillAnimIndex, 0);
    const MapBute* const map = GetMapBute(GetCurrentMapIndex());
    return map && map->HostFlag5 ? static_cast<std::int8_t>(animation) : 0;
}

}  // namespace

// Leaves m_nKillAnimIndex as it was when the weapon, the kind of blow, the key or a matching
// direction is missing. A code that is found waits there until TakeKillAnimation picks it up for
// the notice.
void CCharacter::SetKillAnimation(const DamageStruct& hit) {
    const WeaponBute* const weapon = GetWeaponBute(hit.m_tWeaponType);
    const auto* const blow = std::ranges::find(kBlows, hit.m_nAttackKind, &Blow::attackKind);
    if (!weapon || blow == std::end(kBlows)) return;
    const std::string_view key = KeyOfVariant(*blow, hit.m_nAttackVariant);
    if (key.empty()) return;
    const auto found = std::ranges::find_if(weapon->AttackDirection, [&](const WeaponDirection& direction) {
        return direction.m_Text1 == blow->name && direction.m_Text2 == key;
    });
    if (found != weapon->AttackDirection.end()) m_nKillAnimIndex = found->m_nCode;
}

bool EarnsAmmo(CCharacter& killer, const DeathBlow& blow) {
    const WeaponBute* const weapon = blow.m_pWeapon;
    if (!IsHeadNode(blow.m_nHitNode) || !weapon || killer.m_bLentWeapon) return false;
    if (!IsOneOf(weapon->TargetSlot, kTargetSlotPrimary, kTargetSlotSecondary)) return false;
    const HostTable* const abilities = g_pServer->GetHostTable(kItemAbilityTable);
    const int level = killer.GetItemEffectValue(kAbilityHeadKillRounds, kAnyWeaponClass);
    // ApplyAmmoItemBonus has to stand last: it is the step that gives the rounds, and the chain
    // reaches it only when the level is above 0 and the table has a row for this weapon class and
    // level.
    return level > 0 && FindRowMatch(abilities, kAbilityHeadKillRounds, 1, 1, weapon->WeaponClass, 1, level) &&
           killer.ApplyAmmoItemBonus(weapon->WeaponId);
}

// Without a killer, his fields in the notice keep what they held before. In a suicide the victim
// himself is the killer, so they are filled from him.
void DescribeKill(GAMEPROTO_SC_PLAYERDIE& notice, const DeathCase& death, bool decisive) {
    const DeathBlow& blow = death.m_Blow;
    if (CCharacter* const killer = death.m_pKiller) {
        notice.m_nAttacker = killer->tCharacterIndex;
        notice.m_nKillStreak = killer->m_nKillStreak;
        notice.m_nAchievements = TakeAchievements(*killer, blow);
        notice.m_bItemHeadshot = EarnsAmmo(*killer, blow);
    }
    if (blow.m_pWeapon) notice.m_nWeaponId = blow.m_pWeapon->WeaponId;
    notice.m_nHitNode = static_cast<std::uint32_t>(blow.m_nHitNode);
    notice.m_nDamageType = blow.m_nDamageType;
    notice.m_bNoHitEffects = blow.m_bNoHitEffects;
    notice.m_bDecisive = decisive;
    notice.m_bKnifeAttack = blow.m_bKnifeAttack;
}

// Making the notice changes the match: it can raise section deaths, clear achievement flags, give
// rounds and take the kill animation. It belongs to one death and one call, since a second call
// would find flags and animation already used up.
GAMEPROTO_SC_PLAYERDIE MakeDeathNotice(const DeathCase& death, bool decisive) {
    CCharacter& victim = death.m_Victim;
    GAMEPROTO_SC_PLAYERDIE notice{.m_hVictim = victim.m_hObject, .m_nVictim = victim.tCharacterIndex};
    // The hook runs while only the victim is filled in. A field that is set without condition
    // further down, such as m_bDecisive, gets its final value there.
    RuleHook_OnCharacterDeath(&victim, death.m_pKiller, notice);
    if (IsAIGameType(GetGameType())) {
        DescribeAIMatch(notice, victim);
        MakeMonstersForget(victim);
    }
    DescribeKill(notice, death, decisive);
    notice.m_nAttackKind = death.m_Blow.m_nAttackKind;
    notice.m_bFirstKill =
        death.GetKillerSlot() != kNoPlayer && death.IsInRound() && g_pRoundMgr->m_nFirstKillState == 1;
    notice.m_bSubWeapon = death.m_Blow.m_bSubWeaponShot;
    notice.m_nKillAnimation = TakeKillAnimation(victim);
    CountBagKill(notice, death);
    notice.m_bReportOnDeath = victim.TakeReportOnDeathFlag();
    // Comes last, so that it gets the notice with the fields above already filled in.
    victim.DescribeDeath(death.m_pKiller, notice);
    return notice;
}
