// Weapons that levels of a match against monsters give to players, and the clocks of its last two sections.

#include "character/achievements.h"
#include "character/character_mgr.h"
#include "data/weapon_bute.h"
#include "equipment/special_weapons.h"
#include "player/player_obj.h"
#include "protocol/notices.h"
#include "protocol/pickups.h"
#include "rules/ai_levels.h"
#include "rules/round_end_ai.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "shell/globals.h"
#include "shell/random.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <utility>

namespace {

/// Who can take a weapon: a player whose skill hasn't brought him another one. Null for others.
CPlayerObj* GetReceiver(CCharacter* character) {
    auto* const player = dynamic_cast<CPlayerObj*>(character);
    return player && !player->m_bBossSkillWeapon ? player : nullptr;
}

// The chance is in percent, and its fraction is dropped after the bonus: 12.9 counts as 12 and is
// held against the roll as 1200. Anything below 1 percent becomes 0.
bool IsLucky(const CPlayerObj& player, float chance) {
    if (player.m_pAchieve->GetFlag(kAchieveWeaponChance))
        chance = ApplyStatBonusByType(*player.m_pAchieve, kAchieveWeaponChance, chance);
    return TruncateToInt32(chance) * 100.0 >= Rand() % 10001 + 1;
}

// Both ways of giving a weapon call this before they hand out the new one, so that the release by
// slot can't hit what was just given.
void TakeBackSpecialWeapon(CPlayerObj& player) {
    if (player.HasSpecialWeapon()) g_pSpecialWeaponMgr->ReleaseOwnedBy(player.tCharacterIndex, &player);
}

void CountPlayer(CRoundMgr& rounds, int section) { ++rounds.m_AIStats.m_Sections[section].m_nPlayers; }

template <class Step>
void ForEachCharacter(Step step) {
    for (CCharacter* const character : g_pCharacterMgr->GetSlots())
        if (character) step(*character);
}

// Stops the room's clock of the section and, for each character, the second stopwatch that
// StampSectionTimers started with it.
void StopFirstSection(CRoundMgr& rounds) {
    rounds.StopStopwatchA();
    ForEachCharacter([](CCharacter& character) { character.TouchAction2Time(); });
}

}  // namespace

// The order of the tests matters: the dice are rolled only for somebody who can take the weapon,
// and the statistics count only what was given. A weapon kept for a dead player counts here
// already.
bool RoundEndEventAI::TryGiveLevelWeapon(CCharacter* character, float chance, std::uint16_t weaponId, int seconds) {
    const CPlayerObj* const player = GetReceiver(character);
    if (!player || !IsLucky(*player, chance) || !GiveLevelWeapon(character, weaponId, seconds)) return false;
    if (m_pOwner) ++m_pOwner->m_AIStats.m_nLevelWeapons;
    return true;
}

bool RoundEndEventAI::GiveLevelWeapon(CCharacter* character, std::uint16_t weaponId, int seconds) {
    CPlayerObj* const player = GetReceiver(character);
    if (!player) return false;
    player->m_LevelWeapon.m_nWeaponId = weaponId;
    // Set anew at each gift: a dead player has the weapon noted for later, and a living one loses
    // any older note, so GiveKeptLevelWeapon won't give it twice.
    player->m_LevelWeapon.m_bKeep = !player->IsAlive();
    if (player->m_LevelWeapon.m_bKeep) return true;  // he gets it with the bag of his next life
    TakeBackSpecialWeapon(*player);
    const WeaponBute* const weapon = GetWeaponBute(weaponId);
    // Clients hear of a special weapon only if the table knows the weapon and its type isn't 0.
    // The clock and the swap below follow for the others, too.
    if (weapon && weapon->SpecialWeaponType != 0) SendSpecialWeapon(player->tCharacterIndex, weaponId);
    SendWinFalCustom(player->m_hClient, player->tCharacterIndex);
    player->SendFalCustomTimeLeft(static_cast<float>(seconds), kLevelWeaponClock);
    player->StartLevelWeaponSwap();
    return true;
}

void RoundEndEventAI::GiveKeptLevelWeapon(CPlayerObj& player) {
    // The time comes from the match as it is now, not from the moment of the gift, as
    // GiveLevelWeapon doesn't store the seconds. Without an owner it is 0.
    const int seconds = m_pOwner ? GetLevelWeaponTime(*m_pOwner) : 0;
    // The exchange stands first so that the note is cleared even when no time is left; the kept
    // weapon is then dropped. If the player is still dead, GiveLevelWeapon sets the note again.
    if (std::exchange(player.m_LevelWeapon.m_bKeep, false) && seconds > 0)
        GiveLevelWeapon(&player, player.m_LevelWeapon.m_nWeaponId, seconds);
}

// Being alive is tested before the roll, because GiveSpecialWeapon keeps nothing for a dead
// player, unlike GiveLevelWeapon.
bool RoundEndEventAI::GiveSpecialWeaponByChance(CCharacter* character, float chance, int key) {
    const CPlayerObj* const player = GetReceiver(character);
    return player && player->IsAlive() && IsLucky(*player, chance) && GiveSpecialWeapon(character, key);
}

bool RoundEndEventAI::GiveSpecialWeapon(CCharacter* character, int key) {
    CPlayerObj* const player = GetReceiver(character);
    if (!player || !player->IsAlive()) return false;
    TakeBackSpecialWeapon(*player);
    const std::optional<SpecialWeaponSource> source = FindSpecialWeaponSource(key);
    // A key without a source still returns true, and by now the player's earlier special weapon
    // has been released.
    if (!source) return true;
    // The manager gets the weapon under its key first, since the next call names it by that key
    // alone.
    g_pSpecialWeaponMgr->AddSpecialWeapon(key, "1", *source);
    g_pSpecialWeaponMgr->GiveToPlayer(key, player->tCharacterIndex);
    return true;
}

void RoundEndEventAI::SendSpecialWeapon(std::uint8_t slot, std::uint16_t weaponId) {
    // These values go out as they are when the table doesn't know the weapon: default kind and
    // code, with limited ammunition. SendEndFALCustomTime calls this with kNoWeapon.
    GAMEPROTO_SC_SPECIALWEAPON notice{.m_nPlayer = slot, .m_bAmmoLimited = true};
    if (const WeaponBute* const weapon = GetWeaponBute(weaponId)) {
        notice.m_nKind = static_cast<std::uint8_t>(weapon->SpecialWeaponType);
        notice.m_nCode = static_cast<std::uint8_t>(weapon->TargetSlot);
        notice.m_bAmmoLimited = false;
    }
    SendToClient(Pack(MSG_SC_SPECIALWEAPON, notice), {});
}

void RoundEndEventAI::SendWinFalCustom(HCLIENT client, std::uint8_t slot) {
    g_pServer->SendToClient(Pack(MSG_SC_WIN_FALCUSTOM, GAMEPROTO_SC_WIN_FALCUSTOM{.m_nPlayer = slot}), client,
                            Delivery::Guaranteed);
}

/// A player's second stopwatch is that of the first section.
void RoundEndEventAI::StampSectionTimers(int level) {
    constexpr int kNormalBossStage = 4;
    if (!m_pOwner) return;
    CRoundMgr& rounds = *m_pOwner;
    const int stage = GetRoomInfo()->nStage;
    // Level 30 starts section 0 and level 31 ends it. In the hard stage level 31 also starts
    // section 1, which ends at level 32.
    if (level == kLevelBeforeBoss) {
        rounds.StartStopwatchA();
        ForEachCharacter([&](CCharacter& character) {
            character.StartAction2();
            // The number is added to, not set: four characters in the slots raise it by 4.
            // ClearAIStats resets it.
            CountPlayer(rounds, 0);
        });
    } else if (level == kBossLevel && IsOneOf(stage, kNormalBossStage, kHardBossStage)) {
        StopFirstSection(rounds);
        // Stage 4 has no timed second section, so its boss level only closes the first one.
        if (stage != kHardBossStage) return;
        rounds.StartStopwatchB();
        ForEachCharacter([&](CCharacter& character) {
            character.StartAction();
            CountPlayer(rounds, 1);
        });
    } else if (level == kBossLevel + 1) {
        // No stage is tested here, so this runs on reaching level 32 in any stage.
        ForEachCharacter([](CCharacter& character) { character.TouchActionTime(); });
        rounds.StopStopwatchB();
    }
}
