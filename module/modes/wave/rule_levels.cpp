// Experience, levels and what they bring: health and ammunition.
#include "modes/wave/wave_rule.h"

#include "character/find_character.h"
#include "character/lookups.h"
#include "data/item_abilities.h"
#include "equipment/weapon.h"
#include "modes/wave/cards/card_weapon.h"
#include "modes/wave/cards/tech_card.h"
#include "modes/wave/cards/tech_card_hooks.h"
#include "modes/wave/mutator.h"
#include "modes/wave/replication.h"
#include "modes/wave/team_stats.h"
#include "player/player_obj.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "rules/rule_selector.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>

namespace {

// Keeps health, card grade and ammunition in step with a player's level, and pays an experience
// bonus at intervals. WaveHook29 brings all of it up to date for one character, ending in
// ApplyLevelUpHP and RefreshAmmoRates. The figures come from script functions: each is called
// first, and its result is then read back from a named script value or from the record it was
// given. Most of the work hangs on the player's replication record, found through the object
// handle.
constexpr float kCeremonyTime = 5;

/// Weapons of the character's own type keep what they have.
bool IsExempt(const CWeapon& weapon, const CCharacter& character) {
    // The first throw ability found decides, and later ones are not looked at. With a value_1 of
    // 100, weapon 100 is exempt and weapon 99 is not.
    for (const int ability : kThrowAbilities)
        if (const HostRow row = GetCharacterAbility(character, ability))
            return row.Real("value_1") <= static_cast<float>(weapon.m_nWeaponId);
    return false;
}

/// What somebody has borrowed holds as much as before: his own gun waits for him.
void RefreshAmmoRates(CCharacter& character) {
    // Empty slots and weapons without a record are passed over here, so the calls below needn't
    // check for them.
    const auto refresh = [&](CWeapon* weapon) {
        if (weapon && weapon->m_pRecord) weapon->SetAmmoRate(GetWaveAmmoRate(*weapon, &character), &character, true);
    };
    const bool isLent = character.m_bLentWeapon;
    CWeapon* const primary =
        GetWeapon(isLent ? character.GetStowedWeaponIfLent() : character.GetWeaponSlotItem(kTargetSlotPrimary));
    refresh(primary);
    // The alternative weapon in hand is a second object beside the primary one. The comparison
    // keeps the same weapon from being refreshed twice.
    if (character.m_bAltWeapon && !isLent && character.GetActiveWeapon() != primary)
        refresh(character.GetActiveWeapon());
    CWeapon* const secondary = GetWeapon(character.GetWeaponSlotItem(kTargetSlotSecondary));
    if (secondary && !IsExempt(*secondary, character)) refresh(secondary);
}

}  // namespace

// --- The bonus that everybody gets from time to time

void WaveGameInfo::StartTimeBonus() {
    m_fTimeBonusGap = m_fTimeBonusExp = 0;
    m_TimeBonusTimer = {};
    CallScriptFunction("GetBonusTime_Gap", std::max(GetCurrentMapKind(), 0));
    GetScriptFloat("TimeGap", m_fTimeBonusGap);
    // Without a positive gap the timer isn't started, and UpdateTimeBonus returns at once, so such
    // a map kind pays no bonus.
    if (m_fTimeBonusGap > 0) m_TimeBonusTimer.Start(ToMilliseconds(m_fTimeBonusGap));
}

void WaveGameInfo::UpdateTimeBonus() {
    // Written as a negation so that a NaN gap ends here too.
    if (!(m_fTimeBonusGap > 0)) return;
    m_TimeBonusTimer.Update(g_pServer->Milliseconds());
    if (!m_TimeBonusTimer.m_bDone) return;
    // One update pays at most one bonus, even if it comes more than one gap late.
    m_TimeBonusTimer.Start(ToMilliseconds(m_fTimeBonusGap));
    // The script gets the last bonus as well, so it can build the next one on it. The first call
    // passes the zero from StartTimeBonus.
    CallScriptFunction("GetTimeBonus_Exp", std::max(GetCurrentMapKind(), 0), m_fTimeBonusExp);
    GetScriptFloat("ExpResult", m_fTimeBonusExp);
    ForEachWavePlayer([this](CCharacter& character, PlayerReplicationInfo& player) {
        // Added as a double and then cut to a whole number: 100 and a bonus of 12.75 make 112.
        player.m_Exp = TruncateToInt32(static_cast<std::uint32_t>(player.m_Exp) + double{m_fTimeBonusExp});
        CheckLevelUp(&character, player);
    });
}

// --- Levels

void WaveGameInfo::WaveHook29(CCharacter* character) {
    PlayerReplicationInfo* const player = character ? FindPlayerReplicationInfo(character->m_hObject) : nullptr;
    if (!player) return;
    WaveTeamStats::GetInstance().RecomputeTeamLevel(player->m_TeamIndex);
    // The grade is renewed before ApplyLevelUpHP asks the same card for its share of the health.
    if (TechCard* const card = FindTechCard(character->m_hObject)) card->UpdateGrade();
    ApplyLevelUpHP(*player);
    RefreshAmmoRates(*character);
    if (CWeapon* const weapon = character->GetActiveWeapon())
        weapon->m_nBaseReserve = static_cast<std::int16_t>(
            character->GetWeaponAmmoCapacity(GetUserInfoSlot(character->tCharacterIndex), *weapon));
    character->SendAIShotInfo();
}

void WaveGameInfo::ApplyLevelUpHP(PlayerReplicationInfo& player) {
    FollowHealth(player);
    const bool isDead = player.m_Health == 0;
    CallScriptFunction("SetHP_LevelUP", player);
    // Taken after the script has set the values of the level. If it leaves 900 of 1000, the wounds
    // are 100; should the card then raise the maximum to 1200, he ends with 1100.
    const int wounds = player.m_MaxHealth - player.m_Health;
    const int healthOfLevel = player.m_MaxHealth;
    // The dead stay at 0, and the living keep at least 1. The inner max holds the upper bound at 1
    // or more, since std::clamp needs ordered bounds.
    player.m_Health = isDead ? 0 : std::clamp(player.m_Health, 1, std::max(player.m_MaxHealth, 1));
    CCharacter* const character = FindCharacterById(player.m_hPlayer);
    TechCard* const card = FindTechCard(player.m_hPlayer);
    if (!card) {
        SetCharacterMaxHealth(character, player.m_MaxHealth);
        return SetCharacterHealth(character, player.m_Health);
    }
    card->ApplyLevelHP(character);
    if (isDead || !character || player.m_MaxHealth == healthOfLevel) return;
    // The script reckons without what the card adds.
    player.m_Health = std::clamp(player.m_MaxHealth - wounds, 1, std::max(player.m_MaxHealth, 1));
    SetCharacterHealth(character, player.m_Health);
}

// Gives the full health of a level, which OnRespawned uses to fill up a character. ApplyLevelUpHP
// keeps his wounds instead.
int WaveGameInfo::GetMaxHPForLevel(int level) {
    CallScriptFunction("GetHP", level);
    std::int32_t health = 0;
    GetScriptInt("CurHP", health);
    return health;
}

void WaveGameInfo::SetCardEnchantLevel(HOBJECT player, int level) {
    TechCard* const card = FindTechCard(player);
    if (!card) return;
    card->SetEnchantLevel(level);
    if (card->GetCardType() != kCardPanther) return;
    // Follows SetEnchantLevel, so the maximum is asked for at the new level and the card starts
    // full.
    card->SetCharges(card->GetMaxCharges());
    card->m_bInstantRecharge = false;
    card->SendActiveBegin();
}

// --- Bags

void WaveGameInfo::OnSackChanged(CCharacter* character, int slot) {
    if (IsOneOf(slot, -1, 0, 1)) RefreshAmmoRates(*character);
}

void WaveGameInfo::OnWearSack(CPlayerObj* player) { WaveHook51(player); }

void WaveGameInfo::WaveHook51(CPlayerObj* player) {
    const TechCard* const card = player ? FindTechCard(player->m_hObject) : nullptr;
    // A sack put on at 5 seconds into the round still brings the card weapon, one at 5.1 doesn't.
    if (!card || card->m_wCardWeapon == kNoWeapon || g_pRoundMgr->m_fRoundPlayTime > kCeremonyTime) return;
    GiveCardWeapon(player, card->m_wCardWeapon);
    player->m_SubZone.m_bSkipNext = true;
    if (player->m_hClient) SendToClient(Pack(MSG_SC_WAVE_BEGIN_CEREMONY), player->m_hClient);
    // Set even for a player without a client, who gets no message. StartMatch clears it.
    m_bCeremonySent = true;
}
