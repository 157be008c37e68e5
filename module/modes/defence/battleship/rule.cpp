/*
 * Steers a match by adding to the steps of the base rule. The start of a round, the arrival of a
 * monster and damage to the core arm search lights, which UpdateRound then moves on. In the last
 * round UpdateRound can also start the bonus round, and BeginStep clears up after it and pays the
 * coins. Deaths put lights out and free start points, which SpawnAtStartPoints uses for the
 * monsters that bosses call. Most overrides run the base class first and then read the state it
 * has left.
 */
#include "modes/defence/battleship/rule.h"

#include "ai/level/event_objects.h"
#include "ai/manager/object_manager.h"
#include "ai/server_object_base.h"
#include "modes/defence/battleship/object_manager.h"
#include "modes/defence/player.h"
#include "modes/defence/server_object.h"
#include "protocol/object_messages.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "rules/rule_object.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "shell/room_info.h"
#include "shell/utils.h"

#include <algorithm>
#include <string_view>

// The one rule object lives from the first call until the process ends. What must not outlast a
// match has to be reset, as OnWorldStarting does for `m_CocoonPoints`, which isn't part of
// BattleShipMatch.
template <>
GameRule& RuleObject<CGameRule_AI2BattleShip>() {
    static CGameRule_AI2BattleShip rule;
    return rule;
}

namespace {

constexpr int kBonusStart = 19, kBonusCountdown = 20;  // states

bool IsKind(const AI2ServerObject& monster, std::initializer_list<std::string_view> kinds) {
    // Whole names are compared: "Cocoon" matches neither "CocoonCrawler" nor "BonusCocoon".
    return std::ranges::find(kinds, std::string_view(monster.m_strTypeName)) != kinds.end();
}

}  // namespace

CGameRule_AI2BattleShip::CGameRule_AI2BattleShip() {
    // The kind names are compared letter for letter in IsKind and OnBonusDeath, and SpawnCocoon
    // asks for "BonusCocoon" by name, so a kind renamed here has to be renamed there as well.
    SetMap("BattleShip", {.scriptName = "BattleShip",
                          .maxRound = "BATTLESHIP_AI2_MAXROUND",
                          .coreLimit = "AI2BattleShip_NumofGameClearPoint",
                          .bonusStart = kBonusStart,
                          .bonusCountdown = kBonusCountdown,
                          .kinds = {{"EnergySpeater", 173, 5},
                                    {"BigCrawler", 168, 7},
                                    {"Crawler", 169},
                                    {"SuicideBoomCrawler", 201, 4},
                                    {"SpeediloHost", 202, 1},
                                    {"BattleShipHarpoonDrone", 203, 3},
                                    {"JetPackDemolisher", 204, 8},
                                    {"MotherCrawler", 205, 10},
                                    {"JetPackTrooper", 206, 2},
                                    {"ForceFieldTrooper", 207, 9},
                                    {"BossChildSuicideBoomCrawler", 208},
                                    {"BossChildCocoon", 209},
                                    {"MortarBot", 210, 6},
                                    {"Cocoon", 211, 0},
                                    {"CocoonSpeedilo", 212},
                                    {"CocoonEnergySpeater", 213},
                                    {"CocoonBigCrawler", 214},
                                    {"BonusCocoon", 215},
                                    {"Behemoth", 216, 11},
                                    {"ReactorBehemoth", 217, 12},
                                    {"NormalJetPackTrooper", 218, 2},
                                    {"CocoonCrawler", 219},
                                    {"CocoonSuicideBoomCrawler", 220}}});
}

std::unique_ptr<AIServerObjectManager> CGameRule_AI2BattleShip::CreateAIServerObjectManager() {
    return std::make_unique<AI2BattleShipServerObjectManager>();
}

void CGameRule_AI2BattleShip::CreateSubSystems() {
    CreateSubSystem("CAI2CarePackageManager_BattleShip");
    CreateSubSystem("CAI2SpecialWeaponSystem");
}

// --- The course of a match

void CGameRule_AI2BattleShip::OnWorldStarting() {
    CGameRuleAI2ModeEx::OnWorldStarting();
    // The points of a level report themselves through OnRoundMgrMessage. Without this, handles
    // from the level before would stay in the list.
    m_CocoonPoints.clear();
}

void CGameRule_AI2BattleShip::StartMatch() {
    // Load throws away every light's state, so it has to come before anything in the start of the
    // match that might arm one.
    m_Lights.Load();
    CGameRuleAI2ModeEx::StartMatch();
}

void CGameRule_AI2BattleShip::Update(float seconds) {
    CGameRuleAI2ModeEx::Update(seconds);
    if (!m_BulletTime.IsRunning()) return;
    // The slow motion is timed by the server's clock in milliseconds, not by adding up `seconds`.
    m_BulletTime.Update(g_pServer->Milliseconds());
    if (m_BulletTime.m_bDone) EndSlowMotion();
}

void CGameRule_AI2BattleShip::UpdateRound(float seconds) {
    constexpr int kNormal = 1;
    constexpr float kBonusWait = 20;  // seconds
    // The lights' times stand still while a state timer runs and during the bonus round.
    if (!IsGameStateTimerRunning() && !IsBonusRoundActive()) {
        m_Lights.Update(seconds);
        // All three must hold: the last round, normal difficulty and more than 20 seconds of play
        // in the round.
        if (GetRound() == m_nMaxRound && GetRoomInfo()->nDifficulty == kNormal &&
            g_pRoundMgr->m_fRoundPlayTime2 > kBonusWait)
            StartAttackBonus();
    }
    CGameRuleAI2ModeEx::UpdateRound(seconds);
}

void CGameRule_AI2BattleShip::LogInClient(HCLIENT client, std::uint8_t player) {
    CGameRuleAI2ModeEx::LogInClient(client, player);
    // A newcomer has missed what was sent earlier, so he gets the bonus state and the burning
    // lights on his own. One more person also changes the coin rate for everybody.
    if (IsBonusRoundActive()) {
        SendBonusState(client);
        UpdateCoinRate();
    }
    m_Lights.SendLitLights(client);
}

void CGameRule_AI2BattleShip::LogOutClient(HCLIENT client, std::uint8_t player) {
    CGameRuleAI2ModeEx::LogOutClient(client, player);
    if (IsBonusRoundActive()) UpdateCoinRate(player);
}

void CGameRule_AI2BattleShip::OnRoundMgrMessage(HOBJECT sender, MessageReader message) {
    CGameRuleAI2ModeEx::OnRoundMgrMessage(sender, message);
    // The base class was given its own copy of the message, so the type is still unread here.
    switch (message.ReadBits(32)) {
        case kObjectMessageMonsterAnnounced:
            OnMonsterAnnounced(Unpack<MonsterAnnouncedMessage>(message).m_nAIIndex);
            break;
        case kObjectMessagePathPointAdded:
            // A point that reports twice is kept once; a second entry would double its chance in
            // SpawnCocoon's draw.
            if (std::ranges::find(m_CocoonPoints, sender) == m_CocoonPoints.end()) m_CocoonPoints.push_back(sender);
            break;
        default: break;
    }
}

void CGameRule_AI2BattleShip::OnMonsterAnnounced(int aiIndex) {
    const AIServerObjectBase* const monster = FindAIObject(aiIndex);
    // The monster's kind and the current round choose the lights, and the index tells them whom to
    // follow.
    if (monster) m_Lights.ArmForMonster(GetRound(), monster->GetAIKind(), aiIndex);
}

void CGameRule_AI2BattleShip::AddCoreDamage(HOBJECT sender, MessageReader message) {
    CGameRuleAI2ModeEx::AddCoreDamage(sender, message);
    // This may run at every hit, because ArmCore passes over lights that are already in their
    // cycle. Once the damage has reached the limit, no more are armed.
    if (m_nCoreDamage < m_nCoreLimit) m_Lights.ArmCore();
}

float CGameRule_AI2BattleShip::BeginStep(int state) {
    constexpr float kPayoutWait = 4;
    const float seconds = CGameRuleAI2ModeEx::BeginStep(state);
    if (state == kStateBonusEnd) {
        ForEachPerson<CAI2PlayerController>(PlaysInMatch, [](CAI2PlayerController& player) {
            // The rod belongs to the bonus round only. The flag below goes as well, or a player
            // who had just thrown could still name a place for the lightning afterwards.
            if (player.GetTakenKind() == kDefenceLightningRod) player.TakeItemBack();
            player.m_bLightningRod = false;
        });
        m_Lights.AllOff();
    }
    // For the payout the base class's time is replaced by 4 seconds; every other state keeps it.
    if (state != kStateCoinPayout) return seconds;
    PayCoins();
    return kPayoutWait;
}

/// The values that BrokenStation has, too, come before the map's own.
void CGameRule_AI2BattleShip::ReadMaxRound() {
    CGameRuleAI2ModeEx::ReadMaxRound();
    // Naming the class calls its own version directly instead of coming back to this override.
    CGameRuleAI2Mode::ReadMaxRound();
}

void CGameRule_AI2BattleShip::ClearRound() {
    CGameRuleAI2ModeEx::ClearRound();
    m_Lights.AllOff();
}

void CGameRule_AI2BattleShip::OnNextRound() {
    ForEachPerson(PlaysInMatch, [](CCharacter& player) { player.SendScoreBoardOnce(); });
}

void CGameRule_AI2BattleShip::StartRound() {
    CGameRuleAI2ModeEx::StartRound();
    m_Lights.ArmRound(GetRound());
}

// --- Deaths

void CGameRule_AI2BattleShip::OnAIDeathMessage(HOBJECT sender, MessageReader message) {
    CGameRuleAI2ModeEx::OnAIDeathMessage(sender, message);
    const auto* const monster = FindObject<AI2ServerObject>(sender);
    // Deaths in the bonus round touch neither lights nor start points here.
    if (!monster || IsBonusRoundActive()) return;
    m_Lights.OnMonsterDied(monster->GetAIIndex());
    // The dead cocoon's start point is marked again, so that SpawnAtStartPoints can pick it for a
    // later monster.
    if (IsKind(*monster, {"BossChildCocoon"}))
        m_StartPoints.MarkStartPoints(monster->m_nTeamIndex, monster->m_nStartPoint);
}

/// In the first boss's round only its own death counts.
bool CGameRule_AI2BattleShip::CountsAsKill(AI2ServerObject& monster) {
    constexpr int kFirstBossRound = 5, kLastBossRound = 15;
    // Monsters that the rule itself is clearing away are no one's kill.
    if (m_bRemovingAll || !monster.m_bCounted) return false;
    if (IsKind(monster, {"Crawler", "BossChildSuicideBoomCrawler", "BossChildCocoon"})) return false;
    // A harpoon drone can count in round 14 but not in round 15.
    if (IsKind(monster, {"BattleShipHarpoonDrone"}) && GetRound() == kLastBossRound) return false;
    // In round 5 every monster that gets this far is refused, whatever its kind.
    return GetRound() != kFirstBossRound;
}

bool CGameRule_AI2BattleShip::PaysFarming(AI2ServerObject& monster) {
    // This list is longer than the one in CountsAsKill: a CocoonCrawler, for example, can count as
    // a kill and still pays nothing.
    return !m_bRemovingAll &&
           !IsKind(monster, {"Crawler", "BossChildSuicideBoomCrawler", "BossChildCocoon", "CocoonSpeedilo",
                             "CocoonEnergySpeater", "CocoonBigCrawler", "CocoonCrawler"});
}

/// Only the last round's boss wins the match.
void CGameRule_AI2BattleShip::OnBossKilled() {
    if (GetRound() >= m_nMaxRound) return CGameRuleAI2ModeEx::OnBossKilled();
    // After an earlier boss the remaining monsters go, and the queued state ends the round. It
    // can't wait for kills, since those don't count in the first boss's round.
    RemoveAllMonsters();
    QueueGameState(kStateRoundClear);
}

// --- What its bosses ask for

void CGameRule_AI2BattleShip::SpawnAtStartPoints(const std::string& kind, HOBJECT leader, int count) {
    constexpr int kMost = 20;
    if (!m_Kinds.contains(kind)) return;
    const int team = GetTeamIndex(kind);
    // A count of 0 or less still gives one monster, and 50 gives 20. The loop ends early when no
    // marked start point is left.
    for (int i = 0; i < std::clamp(count, 1, kMost); ++i) {
        MonsterPlace place;
        if (!m_StartPoints.PickMarkedStartPoint(team, place)) return;
        AI2ServerObject* const monster = PrepareMonster(kind, true);
        // The point has been picked but nobody will stand on it, so it is marked again for the
        // next call.
        if (!monster) return m_StartPoints.MarkStartPoints(team, place.number);
        PlaceMonster(*monster, place, team);
        // The leader is set before the monster is queued, so it is known by the time the monster
        // comes in.
        monster->m_hLeader = leader;
        QueueMonster(*monster);
    }
}

void CGameRule_AI2BattleShip::StartBulletTime() {
    float length = 0;
    std::array<float, 3> factors{};
    ReadScriptValues({{"RB_BulletTime_TimeAugment", &length, 0},
                      {"RB_BulletTime_GlobalFactor", &factors[0], 0},
                      {"RB_BulletTime_PlayerFactor", &factors[1], 0},
                      {"RB_BulletTime_SoundFactor", &factors[2], 0}});
    // The factors default to 0, so a script without these values starts no slow motion. Written
    // this way, the test refuses a NaN, too.
    if (!(factors[0] > 0)) return;  // the world would stand still
    StartSlowMotion(factors);
    // The clock starts only along with the slow motion; Update watches it and calls EndSlowMotion
    // when it is done.
    m_BulletTime.Start(ToMilliseconds(length));
}
