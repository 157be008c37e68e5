// What a kill is worth to its killer in most game types, which CountKill sends here, and what a killed monster drops
// for him. In the time without death a character is only knocked down, which counts as much.

#include "character/kill_steps.h"

#include "character/achievements.h"
#include "character/damage_types.h"
#include "character/death_steps.h"
#include "character/find_character.h"
#include "data/item_bute.h"
#include "data/tp_bute.h"
#include "data/weapon_bute.h"
#include "protocol/player.h"
#include "protocol/server_app.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "shell/globals.h"

#include <algorithm>
#include <iterator>

namespace {

/// Counters by "WeaponClass"; -1: none.
constexpr int kWeaponGroups[] = {5, 1, 0, 2, 3, 4, 7, 6, -1, -1, -1, -1, 6};

/// The victim of such a weapon counts three times, unless the killer is in a streak of them.
bool IsTripleKill(const CCharacter& killer, const KillRecord& kill) {
    // With a streak of 1 such a kill counts three times. With 2 it does so only if the kill before
    // was of another kind, and from 3 on it counts once. This relies on m_tLastKillInfo still
    // holding the previous kill, which is why CountKill stores the new one last.
    if (kill.m_nDamageType != kDamageBrokenNeck || killer.m_nKillStreak >= 3) return false;
    return killer.m_nKillStreak != 2 || killer.m_tLastKillInfo.m_nDamageType != kDamageBrokenNeck;
}

void BookEP(const CCharacter& killer, const KillRecord& kill, int event) {
    const int user = GetUserNumberOfCharacter(&killer);
    // Does nothing without a round manager, for a killer without a user number or for a tracked
    // victim, so callers needn't test for these.
    if (g_pRoundMgr && user != -1 && !kill.m_bVictimTracked) g_pRoundMgr->m_EPMgr.CalcEventEP(user, event);
}

void RewardHeadKill(CCharacter& killer, const KillRecord& kill) {
    // Without a user number there is no mission progress either, not just no experience.
    if (GetUserNumberOfCharacter(&killer) == -1) return;
    killer.m_tMissionProgress.OnEvent(kill.m_bMission ? MissionEvent::HeadKillOfRank : MissionEvent::HeadKill);
    BookEP(killer, kill, kEPHeadShot);
}

void RewardStreak(CCharacter& killer, const KillRecord& kill) {
    ++killer.m_nStreakKillCount;
    // A streak of 2 gives kEPDoubleKill itself, 3 the number after it, 4 or more the second after
    // it. The event numbers must therefore follow each other, and the streak must be at least 2,
    // which RewardSkill sees to.
    BookEP(killer, kill, kEPDoubleKill + std::min<int>(killer.m_nKillStreak, 4) - 2);
    if (killer.m_nKillStreak >= 3) ++killer.m_tScore[kScoreLongStreaks];
    // In AI game types experience and long streaks have been counted by now, but the score of
    // streak kills and the achievement are left out.
    if (IsAIGameType(GetGameType())) return;
    ++killer.m_tScore[kScoreStreakKills];
    killer.m_pAchieve->SetFlag(kAchieveStreak, true);
}

// ---- A knock-down

void CountKnockDown(const DeathCase& fall) {
    // Uses the round manager unchecked, like the other knock-down steps. They are reached only
    // after IsInRound() has been true in OnPlayerNoDie.
    if (!g_pRoundMgr->m_bCountedRound) return;
    if (!fall.IsByBomb()) ++fall.m_Victim.m_tScore[kScoreDeaths];
    if (fall.m_Blow.m_pWeapon && fall.IsHeadshot()) ++fall.m_Victim.m_tScore[kScoreHeadDeaths];
}

void BookKnockDownRun(const DeathCase& fall) {
    CCharacter& victim = fall.m_Victim;
    if (fall.IsSuicide()) {
        g_pRoundMgr->m_EPMgr.CalcEventEP(fall.m_nUserNumber, kEPKillMyself);
        // A suicide ends both runs. A fall by an enemy lengthens just one of them and leaves the
        // other as it is; a kill credited in OnKillCredit clears both.
        victim.m_nHeadshotDeathRun = victim.m_nDeathRun = 0;
    } else if (fall.IsByEnemy() && !fall.IsHeadshot()) {
        ++victim.m_nDeathRun;
    } else if (fall.IsByEnemy()) {
        ++victim.m_nHeadshotDeathRun;
        if (IsOneOf(GetGameType(), kGameTypeTeamDeathMatch, kGameTypeBigHead))
            g_pRoundMgr->m_EPMgr.CalcEventEP(fall.m_nUserNumber, kEPHeadShotKilled);
    }
}

/// True when it reaches the goal of the match.
bool BookKnockDown(const DeathCase& fall) {
    CCharacter& victim = fall.m_Victim;
    CountKnockDown(fall);
    const std::uint8_t killer = fall.GetKillerSlot();
    // Kept until the end, because the rest of the booking has to happen even if this already
    // decides the match.
    const bool decisive = g_pRoundMgr->OnNoDeathKill(victim.tCharacterIndex, killer);
    g_pRoundMgr->m_TeamTable.AddDeath(GetTeamRecordOfCharacter(&victim));
    TellKiller(fall, kObjectMessageKnockDown);
    BookKnockDownRun(fall);
    // HasDecided is asked last, when the fall has been booked, and only about an enemy's kill. It
    // is skipped if OnNoDeathKill has already said yes.
    return decisive || (fall.IsByEnemy() && HasDecided(*g_pRoundMgr, killer, true));
}

// ---- Drops

constexpr std::uint32_t kMaxDrops = 100;  // in a round; the same limit holds for the tries

struct Drop {
    std::uint64_t m_nSerial = 0;  ///< of the user's item that made it possible
    std::int32_t m_nPick = 0;
};

std::uint64_t FindDropSerial(const CCharacter& character, const DropCandidate& candidate) {
    // Type, item id and key must all fit, as a user may own several items that make drops
    // possible.
    const auto item = std::ranges::find_if(character.m_aInventory, [&](const OwnedItem& owned) {
        return owned.nType == kUseMonsterDrops && owned.nId == candidate.m_nItemId && owned.nValue == candidate.m_nKey;
    });
    // 0 stands for no such item in the inventory. The drop is reported all the same.
    return item != character.m_aInventory.end() ? item->nSerial : 0;
}

/// One try: the pick from the candidate's table, or -1.
int RollOnce(const DropCandidate& candidate) {
    // Draws run from 1 to 10001, and the chance is in hundredths of a percent. A chance of 25
    // percent is held as 2500, so the draws 1 to 2500 succeed.
    const int draw = Rand() % 10001 + 1;
    return candidate.m_nChance >= draw ? g_pProbabilityTables->Pick(candidate.m_nKey) : -1;
}

std::vector<Drop> RollCandidates(const CCharacter& character) {
    std::vector<Drop> drops;
    for (const DropCandidate& candidate : character.m_lstDropCandidates) {
        // The limit is compared with the drops of all candidates together, not with this one's
        // own. If the first candidate has given 2 drops and the next has a limit of 1, that one
        // gets a single try before the roll ends.
        const int limit = g_pProbabilityTables->GetLimit(candidate.m_nKey);
        // A candidate whose tries are used up stays in the list, and this loop passes over it.
        for (int i = 0; i < candidate.m_nTries; ++i) {
            if (const int pick = RollOnce(candidate); pick != -1)
                drops.push_back({FindDropSerial(character, candidate), pick});
            if (static_cast<int>(drops.size()) >= limit) return drops;
        }
    }
    return drops;
}

void ReportDrops(const CCharacter& character, const std::vector<Drop>& drops) {
    MessageWriter report = Pack(AppNotice::Drops);
    report.WriteBits(static_cast<std::uint32_t>(GetUserNumberOfCharacter(&character)), 32);
    // The count goes ahead of the drops, each of which takes 64 bits for the serial and 32 for the
    // pick. Whoever reads the report needs this order.
    report.WriteBits(static_cast<std::uint32_t>(drops.size()), 32);
    for (const Drop& drop : drops) {
        report.WriteBits64(drop.m_nSerial);
        report.WriteBits(static_cast<std::uint32_t>(drop.m_nPick), 32);
    }
    g_pServer->SendToServerApp(report);
}

}  // namespace

void CountByWeapon(CCharacter& killer, const KillRecord& kill) {
    const WeaponBute* const weapon = GetWeaponBute(kill.m_nWeaponId);
    // The size is checked before the table is read, so a class of 13 or more has no counter. Class
    // 0 leads to counter 5; classes 7 and 12 share counter 6.
    const int group =
        weapon && weapon->WeaponClass < std::size(kWeaponGroups) ? kWeaponGroups[weapon->WeaponClass] : -1;
    if (group >= 0) ++killer.m_tScore[kScoreGroupKills + group];
    if (weapon && weapon->WeaponClass == kWeaponClassGrenade) killer.m_pAchieve->SetFlag(kAchieveGrenadeKill, true);

    if (!kill.m_bHeadshot) {
        // Any kill that isn't a headshot ends this streak, while the totals of headshots stay.
        killer.m_nHeadshotStreak = 0;
        return;
    }
    ++killer.m_tScore[kScoreHeadKills];
    if (group >= 0) ++killer.m_tScore[kScoreGroupHeadKills + group];
    ++killer.m_nHeadshotStreak;
    ++killer.m_nHeadshotKillCount;
    ++killer.m_tMatchRecord.m_nHeadshots;
    killer.m_pAchieve->SetFlag(kAchieveHeadKill, true);
}

void PayKills(const CCharacter& killer, const KillRecord& kill, int count) {
    const int user = GetUserNumberOfCharacter(&killer);
    if (user == -1) return;
    for (int i = 0; i < count; ++i) {
        // A kill that counts three times is paid as three separate events. A tracked victim brings
        // no experience, since BookEP refuses it, but the game points below are still given.
        BookEP(killer, kill, kEPKillEnemy);
        GetGPAward(user, kGPKillEnemy, GetTeamRecordOfCharacter(&killer));
    }
}

void RewardSkill(CCharacter& killer, const KillRecord& kill) {
    // These rewards add up: one kill can earn the headshot, the streak and one of the two weapon
    // bonuses.
    if (kill.m_bHeadshot) RewardHeadKill(killer, kill);
    if (killer.m_nKillStreak > 1) RewardStreak(killer, kill);
    if (kill.m_nTargetSlot == kTargetSlotMelee || kill.m_bKnifeAttack)
        BookEP(killer, kill, kEPKnifeKill);
    else if (kill.m_nTargetSlot >= kTargetSlotThrowable1 && kill.m_nTargetSlot <= kTargetSlotThrowable3)
        BookEP(killer, kill, kEPGrenadeKill);
}

void CCharacter::OnKillCredit(const KillRecord& kill) {
    const int kills = IsTripleKill(*this, kill) ? 3 : 1;
    // Goes up by one even when the kill counts three times; the counters below take the full
    // number.
    ++m_nKillsSinceFire;
    m_nKillsSinceDown += static_cast<std::uint32_t>(kills);
    m_nLifeKills += static_cast<std::uint32_t>(kills);
    m_tScore[kScoreKills] += kills;
    if (kills > 1) {
        ++m_tScore[kScoreTripleKills];
        // Adds only the kills beyond the first, so 2 for a triple kill, and nothing where the
        // match is won by rounds.
        if (g_pRoundMgr && GetRoomInfo()->nWinType != kWinByRounds)
            g_pRoundMgr->m_TeamTable.AddRoundWins(GetTeamRecordOfCharacter(this), kills - 1);
    }
    if (IsThrowingAxeRoom()) CountThrowAxeRage();
    CountByWeapon(*this, kill);
    m_nHeadshotDeathRun = m_nDeathRun = 0;
    // Paid once per kill, also when it counts three times.
    if (const TPBute* const money = GetTPBute()) AddGameMoney(static_cast<std::uint16_t>(money->KillTP));

    const CCharacter* const victim = FindCharacterById(kill.m_hVictim);
    // Comes after the score, the weapon counters and the money, which a bot's death does bring.
    // Experience, game points and the rewards for skill are what it leaves out.
    if (GetGameType() == kGameTypeBotMixedMatch && victim && victim->IsComputerPlayer()) return;  // bots pay nothing
    PayKills(*this, kill, kills);
    RewardSkill(*this, kill);
}

void CCharacter::OnPlayerNoDie(CCharacter* killer, const DeathBlow& blow) {
    m_hLastAttacker = killer ? killer->m_hObject : HOBJECT{};
    m_nKillsSinceDown = 0;

    const DeathCase fall{*this, killer, blow, GetUserNumberOfCharacter(this)};
    // Asked once and kept, so that the booking and the check for the round's end below go by the
    // same answer.
    const bool counts = fall.IsInRound();
    const bool decisive = counts && BookKnockDown(fall);
    GAMEPROTO_SC_PLAYERDIE notice{.m_hVictim = m_hObject, .m_nVictim = tCharacterIndex};
    DescribeKill(notice, fall, decisive);
    g_pServer->SendToAllClients(Pack(MSG_SC_PLAYERNODIE, notice), Delivery::Guaranteed);
    // Stands behind the notice, so the clients are sent the knock-down before anything that the
    // end of the round sends.
    if (counts) g_pRoundMgr->CheckRoundEnd();
    m_bIgnoredByAI = false;
    m_bOnRappel = false;
}

void CCharacter::AddDropCandidate(std::int32_t key, std::int32_t itemId, std::int32_t tries, float chance) {
    const int limit = g_pProbabilityTables->GetLimit(key);
    // Finds the first candidate whose limit is no higher, which keeps the list in falling order of
    // limits. RollCandidates depends on it: with limits 1 and 3 in rising order, a single drop
    // from the first would end the roll before the second had a try.
    const auto place = std::ranges::find_if(m_lstDropCandidates, [limit](const DropCandidate& candidate) {
        return g_pProbabilityTables->GetLimit(candidate.m_nKey) <= limit;
    });
    // From percent to hundredths, cut off: 2.5 becomes 250, the scale on which RollOnce draws.
    m_lstDropCandidates.insert(place, {key, itemId, tries, TruncateToInt32(chance * 100.0)});
    // Only the total is capped: 90 and 20 more tries make 100, but the candidate keeps its 20.
    m_nDropTotal = std::min(m_nDropTotal + tries, static_cast<int>(kMaxDrops));
}

bool CCharacter::RollKillDrops() {
    if (m_nConfirmedDrops >= kMaxDrops || m_nDropTotal <= 0) return false;
    const std::vector<Drop> drops = RollCandidates(*this);
    if (drops.empty()) return false;
    ReportDrops(*this, drops);
    // Falls by the drops made, not by the tries, and stops at 0. The candidates' own tries are
    // untouched here; ConsumeDropCandidate takes them off.
    m_nDropTotal = std::max(m_nDropTotal - static_cast<int>(drops.size()), 0);
    return true;
}

void CCharacter::ConsumeDropCandidate(std::int32_t key, std::int32_t itemId, std::int32_t count) {
    const auto candidate = std::ranges::find_if(
        m_lstDropCandidates, [=](const DropCandidate& held) { return held.m_nKey == key && held.m_nItemId == itemId; });
    // An unknown pair of key and item is ignored. m_nDropTotal isn't changed, as RollKillDrops has
    // already lowered it.
    if (candidate != m_lstDropCandidates.end()) candidate->m_nTries -= count;
}
