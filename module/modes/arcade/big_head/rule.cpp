/*
 * Runs the match of two teams that fill a point bar by kills. OnCharacterKilled changes head
 * levels, counts the kill and passes its points to AddTeamScore, which starts a show time when the
 * bar is full. Update counts the show time down, and EndShowTime, called from there or from
 * OnRoundEnd, stores a summary, turns the players back and empties the bar. While it runs, the
 * damage handlers weaken hits on big heads and strengthen their blows. OnRoundEnd picks the
 * awards, and FillGameEndRecord copies them with the summaries and each player's counters into the
 * report, so it has to come after.
 */
#include "modes/arcade/big_head/rule.h"

#include "character/character_mgr.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "data/weapon_bute.h"
#include "modes/arcade/big_head.h"
#include "modes/arcade/big_head/player.h"
#include "protocol/game_end.h"
#include "rules/participants.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "rules/rule_object.h"
#include "script/script_host.h"
#include "shell/capped_sum.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <algorithm>
#include <functional>
#include <string>

namespace {

using Player = GamePlayer_BigHead;
using Players = std::vector<Player*>;
using Counter = BigHeadCounter BigHeadRecord::*;

constexpr float kLeastDamage = 1;
constexpr int kLeastBlow = 200;
constexpr float kExperienceRate = 0.8f;

// Visits the players of this class who take part in the match, whatever the size of their heads.
template <class Step>
void ForEachBigHead(Step&& step) {
    ForEachPerson<Player>(PlaysInMatch, step);
}

// Anything but record 1 counts as team 0, so the result can index the two teams without a check.
std::uint8_t GetTeam(const CCharacter& character) { return GetTeamRecordOfCharacter(&character) == 1 ? 1 : 0; }

Players FindTeam(std::uint8_t team) {
    Players players;
    ForEachBigHead([&](Player& player) {
        if (GetTeam(player) == team) players.push_back(&player);
    });
    return players;
}

// Any one of these signs is enough. IsBigHeadsBlow is stricter and looks at the damage type alone.
bool IsBlow(const DamageStruct& hit) {
    const WeaponBute* const weapon = GetWeaponBute(hit.m_tWeaponType);
    return hit.m_bKnifeAttack || hit.m_eDamageType == kDamageMelee ||
           (weapon && IsOneOf(weapon->WeaponClass, kWeaponClassKnife, kWeaponClassSpecialKick));
}

/// Who got as far first is the better one.
bool IsBetter(const BigHeadCounter& a, const BigHeadCounter& b) {
    // 6 beats 5 whatever the times; 5 reached at 1000 ms beats 5 reached at 2000 ms.
    return a.m_nCount != b.m_nCount ? a.m_nCount > b.m_nCount : a.m_nTime < b.m_nTime;
}

void Sort(Players& players, Counter counter) {
    std::ranges::stable_sort(
        players, [counter](const Player* a, const Player* b) { return IsBetter(a->*counter, b->*counter); });
}

/// Null while nobody has earned it. Equals of both teams: the one of team 0.
const Player* FindBest(std::array<Players, 2>& teams, Counter counter) {
    // The search sorts the teams it is given, best first, and leaves them so. OnRoundEnd makes use
    // of that.
    const Player* best = nullptr;
    for (Players& team : teams) {
        Sort(team, counter);
        // The front has the highest count, so if it is 0 nobody in this team has earned anything.
        if (team.empty() || (team.front()->*counter).m_nCount <= 0) continue;
        // Only a strictly better one replaces the first, so a tie in both count and time stays
        // with team 0.
        if (!best || IsBetter(team.front()->*counter, best->*counter)) best = team.front();
    }
    return best;
}

std::int8_t SlotOf(const Player* player) {
    return player ? static_cast<std::int8_t>(player->tCharacterIndex) : std::int8_t{-1};
}

template <class Number, class Value>
Number CutTo(Value value) {
    // Cuts instead of wrapping: for 16 unsigned bits 70000 becomes 65535, and -3 becomes 0.
    return static_cast<Number>(std::clamp<std::int64_t>(value, 0, std::numeric_limits<Number>::max()));
}

}  // namespace

GameRule_BigHead& GameRule_BigHead::GetInstance() {
    static GameRule_BigHead rule;
    return rule;
}

template <>
GameRule& RuleObject<GameRule_BigHead>() {
    return GameRule_BigHead::GetInstance();
}

bool IsTeamInShowTime(const CPlayerObj* player) {
    return player && GetGameType() == kGameTypeBigHead && GameRule_BigHead::GetInstance().IsInShowTime(*player);
}

float GetShowTimeSpeedFactor() { return GameRule_BigHead::GetInstance().GetSpeedFactor(); }

bool GameRule_BigHead::IsInShowTime(const CCharacter& character) const {
    // The raw record is checked here rather than mapped by GetTeam, so a character outside both
    // teams is in no show time instead of sharing that of team 0.
    const std::uint8_t team = GetTeamRecordOfCharacter(&character);
    return team < m_Teams.size() && m_Teams[team].IsInShowTime();
}

// ---- The match

void GameRule_BigHead::ReadScripts() {
    std::vector<ScriptValue> values{
        {"BHMODE_BIGHEAD_DAMAGE", &m_Settings.m_fDamage},   {"BHMODE_BIGHEAD_KNIFEDAMAGE", &m_Settings.m_fKnifeDamage},
        {"BHMODE_BIGHEAD_SPEED", &m_Settings.m_fSpeed},     {"BHMODE_SHOWTIME_POINT", &m_Settings.m_nShowPoints},
        {"BHMODE_SHOWTIME", &m_Settings.m_nShowTime},       {"BHMODE_WEAPONINDEX", &m_Settings.m_nWeapon},
        {"BHMODE_BONUS_KNIFE", &m_Settings.m_nKnife},       {"BHMODE_BONUS_GRANADE", &m_Settings.m_nGrenade},
        {"BHMODE_BONUS_HEADSHOT", &m_Settings.m_nHeadshot}, {"BHMODE_BONUS_BIGHEADKILL", &m_Settings.m_nBigHead},
        {"BHMODE_BONUS_WALLSHOT", &m_Settings.m_nWallShot}};
    // The script names count from 1 and head levels from 0: BHMODE_POINT_LV1 is for level 0,
    // BHMODE_POINT_LV5 for level 4.
    for (std::size_t level = 0; level < m_Settings.m_nKillPoints.size(); ++level)
        values.push_back({"BHMODE_POINT_LV" + std::to_string(level + 1), &m_Settings.m_nKillPoints[level]});
    ReadScriptValues(values);
}

void GameRule_BigHead::OnPostStartWorld() {
    // Starts from the defaults, so nothing read for an earlier world stays behind.
    m_Settings = {};
    ReadScripts();
}

/// Somebody may have practised alone until now.
void GameRule_BigHead::StartMatch() {
    // Resets only the part that belongs to a match; m_Settings lies outside it and keeps what the
    // scripts gave.
    static_cast<BigHeadMatch&>(*this) = {};
    ForEachBigHead([](Player& player) {
        // Has to come before the record is cleared, because it needs the saved slot and the weapon
        // handles kept there.
        player.EndBigHead();
        static_cast<BigHeadRecord&>(player) = {};
    });
}

void GameRule_BigHead::Update(float seconds) {
    for (const std::uint8_t team : {0, 1}) {
        // A team without a show time is skipped, so the end below is reached once, in the update
        // that brings the time down to 0.
        if (!m_Teams[team].IsInShowTime()) continue;
        m_Teams[team].m_fShowTime = std::max(m_Teams[team].m_fShowTime - seconds, 0.0f);
        if (!m_Teams[team].IsInShowTime()) EndShowTime(team, false);
    }
}

// ---- Show times

void GameRule_BigHead::AddTeamScore(std::uint8_t team, int points) {
    BigHeadTeam& own = m_Teams[team];
    // Points earned during a show time don't count towards the next one. A bar that is already
    // full takes no more either.
    if (own.IsInShowTime() || own.m_nPoints >= m_Settings.m_nShowPoints) return;
    // With 100 needed, 95 and 10 make 100; the 5 too many are lost. The test for a full bar below
    // relies on this exact value.
    own.m_nPoints = std::min(CappedSum(own.m_nPoints, points), m_Settings.m_nShowPoints);
    // With a show time of 0 seconds the bar just stays full and nothing starts.
    if (own.m_nPoints == m_Settings.m_nShowPoints && m_Settings.m_nShowTime > 0) StartShowTime(team);
    // Sent after the start, so the notice that shows a full bar also carries the whole time, a
    // share of 1.
    SendTime(team, {});
}

std::span<int> GameRule_BigHead::GetShowKills(std::uint8_t team) {
    constexpr std::size_t kSlots = kMaxPlayers / 2;
    // Team 0 has the first half of the slots, team 1 the second. Kills are counted by slot, so a
    // team's counts are found without asking who sits there.
    return std::span(m_nShowKills).subspan(team * kSlots, kSlots);
}

void GameRule_BigHead::StartShowTime(std::uint8_t team) {
    m_Teams[team].m_fShowTime = static_cast<float>(m_Settings.m_nShowTime);
    std::ranges::fill(GetShowKills(team), 0);
    for (Player* const player : FindTeam(team)) {
        // The dead get the level as well, while BecomeBigHead passes them over. Respawn sees the
        // level and equips them then.
        player->SetBigHead();
        player->BecomeBigHead(m_Settings.m_nWeapon);
    }
}

void GameRule_BigHead::EndShowTime(std::uint8_t team, bool atRoundEnd) {
    BigHeadShow& show = m_Shows.emplace_back();
    show.m_nTeam = team;
    // Sorts the slots by their kills: none goes to entry 0, two to entry 2, and nine to the last
    // entry, 6. Free slots are counted among those without a kill.
    for (const int kills : GetShowKills(team))
        ++show.m_nKillers[std::min(static_cast<std::size_t>(kills), show.m_nKillers.size() - 1)];
    for (Player* const player : FindTeam(team)) {
        // EndBigHead gives back weapon and armour but leaves the level alone, so both calls are
        // needed.
        player->SetHeadLevel(Player::kNormalLevel);
        player->EndBigHead();
    }
    for (const std::uint8_t side : {0, 1})
        show.m_nPlayers[side] = static_cast<std::uint8_t>(GetTeamTable()->GetTeamPlayerCount(side));
    m_Teams[team].m_nPoints = 0;
    SendTime(team, {}, atRoundEnd);  // with what the round's end has left of it
    // At a round's end this is what stops the clock. Done before the notice, it would wipe the
    // time left that the notice reports.
    m_Teams[team] = {};
}

void GameRule_BigHead::SendTime(std::uint8_t team, HCLIENT client, bool atRoundEnd) const {
    // At least 1, so that a show time of 0 doesn't make SendTime divide by zero. With 30 seconds
    // set and 12 left, the share sent is 0.4.
    const float length = static_cast<float>(std::max(m_Settings.m_nShowTime, 1));
    SendToClient(
        Pack(MSG_SC_BIGHEAD_TIME, GAMEPROTO_SC_BIGHEAD_TIME{.m_nTeam = team,
                                                            .m_nPoints = CutTo<std::uint16_t>(m_Teams[team].m_nPoints),
                                                            .m_fTimeLeft = m_Teams[team].m_fShowTime / length,
                                                            .m_bRoundEnd = atRoundEnd}),
        client);
}

void GameRule_BigHead::SendShowKills(std::uint8_t team, HCLIENT client) const {
    GAMEPROTO_SC_BIGHEAD_KILL notice{.m_nTeam = team};
    // Players without a kill are listed too, with 0.
    for (const Player* const player : FindTeam(team))
        notice.m_Kills.push_back(
            {.m_nPlayer = SlotOf(player), .m_nValue = CutTo<std::uint8_t>(m_nShowKills[player->tCharacterIndex])});
    SendToClient(Pack(MSG_SC_BIGHEAD_KILL, notice), client);
}

// ---- Players who come and go

void GameRule_BigHead::LogInClient(HCLIENT client, std::uint8_t slot) {
    auto* const player = dynamic_cast<Player*>(g_pCharacterMgr->GetCharacter(slot));
    if (player && PlaysInMatch(slot) && IsInShowTime(*player)) player->SetBigHead();  // he will be one when he lives
    GAMEPROTO_SC_BIGHEAD_INFO info;
    ForEachBigHead([&](const Player& other) {
        info.m_Heads.push_back(
            {.m_nPlayer = SlotOf(&other), .m_nValue = static_cast<std::uint8_t>(other.m_nHeadLevel)});
    });
    SendToClient(Pack(MSG_SC_BIGHEAD_INFO, info), client);
    for (const std::uint8_t team : {1, 0}) SendTime(team, client);
    for (const std::uint8_t team : {1, 0})
        if (m_Teams[team].IsInShowTime()) SendShowKills(team, client);
}

void GameRule_BigHead::LogOutClient(HCLIENT, std::uint8_t slot) {
    // Whoever takes the slot next must not inherit the kills.
    if (slot < m_nShowKills.size()) m_nShowKills[slot] = 0;
}

/// He has other weapons now.
void GameRule_BigHead::OnWearSack(CPlayerObj* player) {
    auto* const bigHead = dynamic_cast<Player*>(player);
    // Equips him without BecomeBigHead, which would also fill up his health each time he changes
    // his bag.
    if (bigHead && bigHead->IsBigHead()) bigHead->EquipAsBigHead(m_Settings.m_nWeapon);
}

// ---- Hits and kills

void GameRule_BigHead::OnCharacterDamaged(CCharacter* victim, HOBJECT attacker, DamageStruct& hit) {
    if (!victim || hit.m_tWeaponType == kNoWeapon) return;
    if (IsInShowTime(*victim)) {
        // The setting is the share taken away: at 0.75 a hit of 40 leaves 10.
        hit.m_fDamageAmount *= 1 - (IsBlow(hit) ? m_Settings.m_fKnifeDamage : m_Settings.m_fDamage);
        // Even a share of 1 leaves some damage. Written as a negation, the test also catches a
        // result that is not a number.
        if (!(hit.m_fDamageAmount > kLeastDamage)) hit.m_fDamageAmount = kLeastDamage;
    }
    // Comes after the reduction and replaces its result, so a big head's blow is not weakened by
    // the victim's own show time. It also makes sure that the attacker is a character, which the
    // next step dereferences.
    if (!IsBigHeadsBlow(attacker, hit.m_eDamageType)) return;
    // Something has to be left of it behind any armour of an enemy.
    const bool isEnemys = GetTeam(*g_pCharacterMgr->GetCharacterByHandle(attacker)) != GetTeam(*victim);
    // An enemy with 100 health takes 200, one with 250 takes 250. A teammate with 100 takes just
    // 100.
    hit.m_fDamageAmount = static_cast<float>(isEnemys ? std::max(victim->m_nHealth, kLeastBlow) : victim->m_nHealth);
}

/// It kills any enemy, whatever he wears.
void GameRule_BigHead::OnCharacterKilledEx(HOBJECT object, HOBJECT attacker, float& amount, int health, int type) {
    const CCharacter* const victim = g_pCharacterMgr->GetCharacterByHandle(object);
    const CCharacter* const bigHead = g_pCharacterMgr->GetCharacterByHandle(attacker);
    // The blow is tested before the teams, because only then is bigHead known not to be null. The
    // amount is raised to the victim's health and never lowered.
    if (victim && IsBigHeadsBlow(attacker, type) && GetTeam(*bigHead) != GetTeam(*victim))
        amount = std::max(amount, static_cast<float>(health));
}

bool GameRule_BigHead::IsBigHeadsBlow(HOBJECT attacker, int damageType) const {
    const CCharacter* const bigHead = g_pCharacterMgr->GetCharacterByHandle(attacker);
    return bigHead && damageType == kDamageMelee && IsInShowTime(*bigHead);
}

int GameRule_BigHead::GetKillPoints(const Player& killer, const CCharacter& victim, const DamageStruct& hit) const {
    // Covers suicides as well, where both are the same.
    if (GetTeam(killer) == GetTeam(victim)) return 0;
    int points = 0;
    // A big head's level 5 lies beyond the table of five entries, so he gets no base points, only
    // what is added below.
    if (!killer.IsBigHead()) points = m_Settings.m_nKillPoints[static_cast<std::size_t>(killer.m_nHeadLevel)];
    // The extras add up: a base of 10 with 3 for a blow and 5 for the head makes 18.
    const auto add = [&](bool applies, int bonus) {
        if (applies) points = CappedSum(points, bonus);
    };
    add(IsBlow(hit), m_Settings.m_nKnife);
    add(hit.m_eDamageType == kDamageExplosion, m_Settings.m_nGrenade);
    add(IsHeadNode(hit.m_nHitNode), m_Settings.m_nHeadshot);
    add(IsInShowTime(victim), m_Settings.m_nBigHead);
    add(hit.m_bNoHitEffects, m_Settings.m_nWallShot);  // it went through something
    return points;
}

/// A suicide lets his head grow and shrink again. In a show time it is a death without a killer.
void GameRule_BigHead::OnCharacterKilled(HOBJECT killerObject, CCharacter* victim, DamageStruct& hit) {
    if (!victim || !g_pRoundMgr || !g_pRoundMgr->IsRoundInProgressForRule()) return;
    CCharacter* const character = g_pCharacterMgr->GetCharacterByHandle(killerObject);
    auto* killer = dynamic_cast<Player*>(character);
    // No character at all is different: killer stays null and the victim's death still counts.
    if (character && !killer) return;  // computer players change nothing
    if (killer == victim && killer->IsBigHead()) killer = nullptr;

    // Taken before the killer's head grows, so a kill at level 2 is paid by the entry of level 2,
    // not 3.
    const int points = killer ? GetKillPoints(*killer, *victim, hit) : 0;
    if (killer && !killer->IsBigHead()) {
        killer->SetHeadLevel(killer->m_nHeadLevel + 1);
        killer->m_Points.Add(points);
    } else if (killer) {
        killer->m_BigHeadKills.Add(1);
    }
    if (auto* const dying = dynamic_cast<Player*>(victim)) {
        // Before the head shrinks, since the death is counted under the level he has now. In a
        // suicide the head has already grown by then: from level 2 he dies at 3 and is back at 2.
        // At level 4 growth is capped, so he ends at 3.
        dying->CountDeath();
        if (!dying->IsBigHead())
            dying->SetHeadLevel(dying->m_nHeadLevel - 1);
        else if (killer)
            killer->CountBigHeadHunt();
    }
    if (!killer) return;
    const std::uint8_t team = GetTeam(*killer);
    if (m_Teams[team].IsInShowTime()) ++m_nShowKills[killer->tCharacterIndex];
    if (m_Teams[0].IsInShowTime() || m_Teams[1].IsInShowTime()) SendShowKills(team, {});
    // Comes last because it may start a show time, which sets the team's counts to 0. The kill
    // that fills the bar is therefore not part of the show time it starts.
    AddTeamScore(team, points);
}

// ---- Results

void GameRule_BigHead::OnRoundEnd(RoundResult& result) {
    // Show times cut short are closed first, so that their summaries are stored as well.
    for (const std::uint8_t team : {0, 1})
        if (m_Teams[team].IsInShowTime()) EndShowTime(team, true);

    std::array<Players, 2> teams{FindTeam(0), FindTeam(1)};
    const Player* const killer = FindBest(teams, &BigHeadRecord::m_BigHeadKills);
    const Player* const hunter = FindBest(teams, &BigHeadRecord::m_BigHeadsKilled);
    // Must stay the last of the three searches: it leaves both teams sorted by points, and the
    // list of scorers below is filled in that order.
    const Player* const scorer = FindBest(teams, &BigHeadRecord::m_Points);
    // The order scorer, killer, hunter is that of m_nAwards. An award nobody has earned is -1.
    std::ranges::transform(std::array{scorer, killer, hunter}, m_nAwards.begin(),
                           [](const Player* player) { return player ? GetUserNumberOfCharacter(player) : -1; });

    GAMEPROTO_SC_BIGHEAD_RESULT notice{.m_nBestKiller = SlotOf(killer),
                                       .m_nBestHunter = SlotOf(hunter),
                                       .m_nBestScorer = SlotOf(scorer),
                                       .m_nWinner = static_cast<std::int8_t>(result.m_nRoundWinner)};
    for (const std::uint8_t team : {1, 0}) {
        // The notice has the teams the other way round: team 1 is entry 0 and team 0 is entry 1.
        auto& scorers = notice.m_Scorers[1 - team];
        // When the list is full the rest is left out, which, after the sorting, are those with the
        // fewest points.
        for (const Player* const player : teams[team])
            if (scorers.size() < scorers.capacity())
                scorers.push_back(
                    {.m_nPlayer = SlotOf(player), .m_nPoints = CutTo<std::uint16_t>(player->m_Points.m_nCount)});
    }
    SendToClient(Pack(MSG_SC_BIGHEAD_RESULT, notice), {});
}

void GameRule_BigHead::FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) {
    CEPMgr& book = *GetRoundRecordBlock();
    ForEachBigHead([&](Player& player) {
        // The report is indexed by slot, the experience book by user number, so both are needed.
        const int slot = player.tCharacterIndex, user = GetUserNumberOfCharacter(&player);
        report.m_nBigHeadKills[slot] = CutTo<std::uint16_t>(player.m_BigHeadKills.m_nCount);
        report.m_nBigHeadsKilled[slot] = CutTo<std::uint16_t>(player.m_BigHeadsKilled.m_nCount);
        report.m_nBigHeadPoints[slot] = CutTo<std::uint16_t>(player.m_Points.m_nCount);
        std::ranges::transform(player.m_nDeaths, report.m_nBigHeadDeaths[slot].begin(), CutTo<std::uint8_t, int>);
        // The mode grants 0.8 of the experience: 50 becomes 40.
        report.m_nEP[slot] = TruncateToInt16(book.LogUserEP(user) * double{kExperienceRate});
        report.m_nBasicEP[slot] = TruncateToInt16(book.GetUserBasicEP(user) * double{kExperienceRate});
    });

    // Those with the most players count.
    std::ranges::stable_sort(m_Shows, std::greater(),
                             [](const BigHeadShow& show) { return show.m_nPlayers[0] + show.m_nPlayers[1]; });
    // The report has a fixed number of places. If there were more show times, those with fewer
    // players, now at the back, are dropped.
    for (std::size_t i = 0; i < std::min(m_Shows.size(), report.m_nShowTime.size()); ++i) {
        report.m_nShowTime[i] = m_Shows[i].m_nKillers;
        report.m_nShowTimeTeam[i] = m_Shows[i].m_nTeam;
        for (const std::size_t team : {0, 1}) report.m_nShowTimePlayers[team][i] = m_Shows[i].m_nPlayers[team];
    }
    std::ranges::copy(m_nAwards, report.m_nBigHeadAward.begin());
    report.m_nDecidingKiller = report.m_nFirstKiller = kNoPlayer;
    report.m_nFirstKillState = -1;
}
