// A killer books his kill in CountKill, as the game type wants it: most by OnKillCredit, in kill_booking.cpp. Streaks,
// and what each weapon has done, are counted here, too.

#include "character/accessory_effects.h"
#include "character/find_character.h"
#include "character/kill_steps.h"
#include "character/nano_steps.h"
#include "data/map_bute.h"
#include "data/tp_bute.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "protocol/player_motion.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"

#include <algorithm>
#include <optional>
#include <utility>

namespace {

// Sorts each kill into the booking that fits the game type and keeps the records of streaks and
// weapons. CountKill is the entry: team kills go first, then the game type chooses, and
// OnKillCredit takes what is left. UpdateKillStreak sets the streak length that the rewards for
// skill read. The weapon records are reached through GetCountedWeapon, which decides whether a
// weapon counts at all, and ChangeUse, which alters its entry.
constexpr int kCountedBags = 2;                // whose weapons have records
constexpr std::uint32_t kAccessoryStep = 100;  // ms

void BookTeamKill(CCharacter& killer) {
    killer.m_nKillsSinceFire = killer.m_nKillsSinceDown = killer.m_nHeadshotStreak = 0;
    if (const TPBute* const money = GetTPBute()) {
        // Reckoned as a signed number, so that a fine above what he owns can't wrap around. With
        // 300 in hand, a fine of 500 and a minimum of 100, this is -200 and he is left with 100.
        const int left = killer.m_nGameMoney - money->TeamKillTP;
        killer.m_nGameMoney = static_cast<std::uint16_t>(std::max(left, money->MinTP));
    }
    const int user = GetUserNumberOfCharacter(&killer);
    if (g_pRoundMgr && user != -1) g_pRoundMgr->m_EPMgr.CalcEventEP(user, kEPTeamKill);
    ++killer.m_tScore[kScoreTeamKills];
}

void BookAIModeKill(CCharacter& killer) {
    // Counted ahead of the test below, so a killer without a user number scores as well.
    ++killer.m_tScore[kScoreKills];
    const int user = GetUserNumberOfCharacter(&killer);
    if (!g_pRoundMgr || user == -1) return;
    g_pRoundMgr->m_EPMgr.CalcEventEP(user, kEPKillNpc);
    GetGPAward(user, kGPEscapeBonus, 1);
}

void BookWaveKill(CCharacter& killer, const KillRecord& kill) {
    ++killer.m_tScore[kScoreKills];
    CountByWeapon(killer, kill);
    // A kill in a Wave match is always paid once; the triple count of OnKillCredit doesn't apply.
    PayKills(killer, kill, 1);
    RewardSkill(killer, kill);
}

/// The score event, or -1 when both are on the same side.
int GetNanoKillEvent(const CCharacter& killer, const KillRecord& kill) {
    // Two mutants or two humans give no event. Past the next line the killer is human and the
    // victim a mutant; only Zeda4 game types go on to tell bosses apart.
    if (killer.m_bNano == kill.m_bVictimNano) return -1;
    if (killer.m_bNano) return kScoresKillsHuman;
    if (!IsZeda4GameType(GetGameType())) return kScoresKillsMutant;
    if (killer.m_bHumanBoss) return kill.m_bVictimSpecialBody ? kScoresHumanBossKillsBoss : kScoresHumanBossKills;
    return kill.m_bVictimSpecialBody ? kScoresKillsBoss : kScoresKillsMutant;
}

void BookNanoKill(CCharacter& killer, const KillRecord& kill) {
    // The counters rise for every kill booked here, even one for which GetNanoKillEvent finds no
    // score.
    ++killer.m_nKillsSinceFire;
    ++killer.m_nLifeKills;
    ++killer.m_nKillsSinceDown;
    CountByWeapon(killer, kill);
    killer.m_nHeadshotDeathRun = killer.m_nDeathRun = 0;
    const int user = GetUserNumberOfCharacter(&killer);
    const int event = GetNanoKillEvent(killer, kill);
    if (user != -1 && event != -1) killer.AddNanoModeScore(event, user);
}

/// A place in the books of a player's own weapons.
struct CountedWeapon {
    int m_nBag;
    int m_nSlot;
    std::uint16_t m_nWeaponId;
};

/// The weapon in hand, if it is a player's and one that he has brought along.
std::optional<CountedWeapon> GetCountedWeapon(const CCharacter& character, std::uint16_t weaponId) {
    const auto* const player = dynamic_cast<const CPlayerObj*>(&character);
    // Only bags 0 and 1 pass, and the tests on the player's object come first because the bag is
    // read from it.
    if (!player || !player->IsPlayingPerson() || player->m_nBag < 0 || player->m_nBag >= kCountedBags) return {};
    const WeaponBute* const record = player->m_pWeapon ? player->m_pWeapon->m_pRecord : nullptr;
    const UserInfo* const user = GetUserInfoSlot(player->tCharacterIndex);
    if (!record || !user || record->TargetSlot < kTargetSlotPrimary || record->TargetSlot > kTargetSlotMelee) return {};
    // The slot is that of the weapon in hand, while the id comes from the caller. If a grenade
    // does the damage while he holds his rifle, the rifle's place doesn't contain the grenade's id
    // and nothing is counted.
    if (user->tBag[player->m_nBag].anWeapon[record->TargetSlot] != weaponId) return {};
    return CountedWeapon{player->m_nBag, record->TargetSlot, weaponId};
}

std::optional<CountedWeapon> GetCountedWeapon(const CCharacter& character) {
    return character.m_pWeapon ? GetCountedWeapon(character, character.m_pWeapon->m_nWeaponId) : std::nullopt;
}

template <class Change>
void ChangeUse(CCharacter& character, const std::optional<CountedWeapon>& weapon, Change change) {
    if (!weapon) return;
    // Works on a copy, so the change lasts only through SetWeaponUse below. The weapon's id is
    // entered at the first use of an empty record and not replaced later.
    WeaponUse use = character.GetWeaponUse(weapon->m_nBag, weapon->m_nSlot);
    if (use.m_nWeaponId == kNoWeapon) use.m_nWeaponId = weapon->m_nWeaponId;
    change(use);
    character.SetWeaponUse(weapon->m_nBag, weapon->m_nSlot, use);
}

}  // namespace

void CCharacter::CountKill(const KillRecord& kill) {
    const int type = GetGameType();
    if (type == kGameTypeEscape && !kill.m_bTeamKill && !kill.m_bPoints) ++m_nGameType9Kills;
    // Has to be the first test, so that a team kill is punished in every game type and never
    // reaches a booking that rewards.
    if (kill.m_bTeamKill)
        BookTeamKill(*this);
    else if (IsAIGameType(type))
        BookAIModeKill(*this);
    else if (type == kGameTypeWave)
        BookWaveKill(*this, kill);
    else if (IsTransformationGameType(type))
        BookNanoKill(*this, kill);
    else
        OnKillCredit(kill);
    // Stored after the booking, because IsTripleKill compares the new kill with the one before.
    m_tLastKillInfo = kill;
}

void CCharacter::UpdateKillStreak(std::uint32_t window) {
    // Each unit of the accessory's value adds 100 ms: a window of 3000 with a value of 5 becomes
    // 3500.
    if (g_pRoundMgr && g_pRoundMgr->m_AccessoryEffects)
        window += kAccessoryStep * static_cast<std::uint32_t>(g_pRoundMgr->m_AccessoryEffects->GetValue(
                                       tCharacterIndex, kAccessoryStreakTime));
    const std::uint32_t now = g_pServer->Milliseconds();
    // Puts in the new time and compares with the old one in a single step. The unsigned difference
    // stays right when the clock wraps around. A kill exactly at the end of the window starts a
    // new streak.
    const bool continues = now - std::exchange(m_nLastKillTime, now) < window;
    m_nKillStreak = continues ? m_nKillStreak + 1 : 1;
    if (m_nKillStreak <= 1) return;

    // Each streak counts once, by its length so far.
    MatchRecord& record = m_tMatchRecord;
    // Rises with each kill from the second on, while the counters below move the streak from one
    // length to the next. After four kills in a row this has gained 3, the quad kills 1 and the
    // triple kills nothing.
    ++record.m_nMultiKills;
    switch (m_nKillStreak) {
        case 2: break;
        case 3: ++record.m_nTripleKills; break;
        case 4: --record.m_nTripleKills, ++record.m_nQuadKills; break;
        case 5: --record.m_nQuadKills, ++record.m_nFiveKills; break;
        case 6: --record.m_nFiveKills, ++record.m_nSixKills; break;
        default: ++record.m_nSixKills; break;
    }
}

void CCharacter::CountWeaponHit(CCharacter* attacker) {
    ChangeUse(*this, GetCountedWeapon(*this), [](WeaponUse& use) { ++use.m_nDeaths; });
    // Both sides are booked on the weapon in hand at this moment. Someone who hits himself gets
    // the entry above but no kill.
    if (attacker && attacker != this)
        ChangeUse(*attacker, GetCountedWeapon(*attacker), [](WeaponUse& use) { ++use.m_nKills; });
}

void CCharacter::CountWeaponDamageToAI(HOBJECT attacker, const DamageStruct& hit) {
    CCharacter* const shooter = FindCharacterById(attacker);
    if (!shooter || shooter->tCharacterIndex == tCharacterIndex) return;
    ChangeUse(*shooter, GetCountedWeapon(*shooter, hit.m_tWeaponType), [&hit](WeaponUse& use) {
        // In this case m_nDeaths adds up damage. The sum is made in floating point and then cut
        // off, so 120 and a hit of 35.7 make 155, and the fraction is lost at each hit.
        use.m_nDeaths = static_cast<std::uint32_t>(TruncateToInt32(1.0 * use.m_nDeaths + hit.m_fDamageAmount));
    });
}

void CCharacter::ResetMatchRecord() { m_tMatchRecord = {}; }

void CCharacter::ResetMatchRecordForLife() {
    // Unlike ResetMatchRecord, this leaves the headshots and the counters of multiple kills
    // standing.
    MatchRecord& record = m_tMatchRecord;
    record.m_nUserNumber = -1;
    record.m_nAssists = record.m_nHealth = record.m_nUnused = record.m_nRadioUses = 0;
    record.m_bTookPart = record.m_bTopScore = record.m_bKilledLast = false;
    record.m_bPlantedBomb = record.m_bDefusedBomb = false;
}
