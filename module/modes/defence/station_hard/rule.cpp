/*
 * Runs the hard station on top of the usual defence rule. A door delays one of the rounds, the
 * core recovers a little after finished rounds, and killed elites bring a random buff and perhaps
 * a hunter box. SendRoundStart sets up a recovery that Update carries out later. An elite's death
 * is sent as a message to the rule and comes back through OnRoundMgrMessage. When a won match ends
 * with enough of the core left, the end is held back so that the heroes can be told before they
 * are paid.
 */
#include "modes/defence/station_hard/rule.h"

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "modes/defence/server_object.h"
#include "modes/defence/station_hard/player.h"
#include "modes/defence/station_hard/rewards.h"
#include "protocol/game_end.h"
#include "protocol/object_messages.h"
#include "rules/participants.h"
#include "rules/rule_object.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/numbers.h"
#include "shell/object_list.h"
#include "shell/random.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "shell/utils.h"
#include "world/door.h"
#include "world/level_object.h"

#include <algorithm>

// There is one rule object, built at the first call and kept until the program ends, so what
// belongs to a match isn't renewed by a constructor.
template <>
GameRule& RuleObject<CGameRuleAI2Mode_BrokenStationHard>() {
    static CGameRuleAI2Mode_BrokenStationHard rule;
    return rule;
}

namespace {

// These go through the same state functions as the base rule's own states, so their numbers must
// differ from those.
enum HardState : int { kStateDoorOpened = 5, kStateDoorOpens = 6 };

constexpr int kDoorRound = 5;           // the door opens before it
constexpr float kHeroThreshold = 0.6f;  // of the core

}  // namespace

const AI2RuleKeys& CGameRuleAI2Mode_BrokenStationHard::GetKeys() const {
    static const AI2RuleKeys keys = {.coreLimit = "AI2BH_NumofGameClearPoint",
                                     .levelBreak = "AI2BH_LevelBreakTime",
                                     .gameEndWait = "AI2BH_WaitGameEndTime",
                                     .wayData = "AI2BrokenHard_MAP_WayData",
                                     .respawnCount = "AI2BH_RespawnCount",
                                     .respawnRow = "AI2BH_RespawnData",
                                     .controlCount = "AI2BH_ControlCount",
                                     .controlRow = "AI2BH_ControlData",
                                     .eventCount = "AI2BH_EventRespawnCount",
                                     .eventRow = "AI2BH_EventRespawnData",
                                     .teamIndex = "_BrokenHard_TeamIndex",
                                     .clearPointFunction = "GetDefenceRoundClearPoint_AI2BH",
                                     .clearPoints = "AI2BH_RoundClearPoint"};
    return keys;
}

const std::map<std::string, int>& CGameRuleAI2Mode_BrokenStationHard::GetKinds() const {
    // Built at the first call and then shared. The elites join the kinds of the base rule, without
    // the one erased here.
    static const std::map<std::string, int> kinds = [this] {
        std::map<std::string, int> all = CGameRuleAI2Mode::GetKinds();
        all.erase("GhostRunner");
        // Insert doesn't overwrite: a name that the base rule already had would keep its number.
        all.insert({{"EliteStagger", 194},
                    {"EliteSparkMole", 195},
                    {"EliteEnergySpeater", 196},
                    {"EliteBigCrawler", 197},
                    {"EliteCrawler", 198},
                    {"EliteDemolisher", 199},
                    {"EliteDisaster", 200}});
        return all;
    }();
    return kinds;
}

// --- The course of a match

void CGameRuleAI2Mode_BrokenStationHard::StartMatch() {
    m_Buff.Read();
    CGameRuleAI2Mode::StartMatch();
    // Goes to everybody at the start; whoever logs in later gets the rates in LogInClient.
    SendRecoveryRates({});
}

void CGameRuleAI2Mode_BrokenStationHard::Update(float seconds) {
    // The core stops recovering once the match is over, but speed boosts are still reported to the
    // clients.
    if (!m_End.IsOver()) UpdateRecovery(seconds);
    m_Replication.Update();
    CGameRuleAI2Mode::Update(seconds);
}

void CGameRuleAI2Mode_BrokenStationHard::LogInClient(HCLIENT client, std::uint8_t player) {
    CGameRuleAI2Mode::LogInClient(client, player);
    if (GetCharacterInSlot(player)) m_Replication.SendAllTo(client);
    // While the start countdown runs, the guide is left out, because the end of that state sends
    // it to everybody.
    if (m_nGameState != kStateGameStart || !IsGameStateTimerRunning()) SendHeroGuide(client);
    SendRecoveryRates(client);
}

void CGameRuleAI2Mode_BrokenStationHard::LogOutClient(HCLIENT client, std::uint8_t player) {
    // Done before the base class logs him out, while the character can still be found in his slot.
    if (GetCharacterInSlot(player)) m_Replication.RemovePlayer(player);
    CGameRuleAI2Mode::LogOutClient(client, player);
}

void CGameRuleAI2Mode_BrokenStationHard::OnGameStateBegin(int state) {
    CGameRuleAI2Mode::OnGameStateBegin(state);
    // Set after the base class has handled the beginning of the state, so that these times, in
    // milliseconds, are the ones that count.
    if (state == kStateDoorOpens) m_StateTimer.Start(7000);
    if (state == kStateDoorOpened) m_StateTimer.Start(6000);
}

/// The round that the door delays has begun already, but nobody comes before it is open.
void CGameRuleAI2Mode_BrokenStationHard::OnGameStateEnd(int state) {
    CGameRuleAI2Mode::OnGameStateEnd(state);
    switch (state) {
        case kStateLevelBreak:
            // The break before round 5 leads to 7 seconds of kStateDoorOpens, then the door is
            // used, then come 6 seconds of kStateDoorOpened: 13 seconds in all. A match that is
            // already decided doesn't start this.
            if (GetRound() == kDoorRound && !CheckGameOver()) QueueGameState(kStateDoorOpens);
            break;
        case kStateGameStart: SendHeroGuide({}); break;
        case kStateDoorOpens: {
            MessageWriter message = Pack(kObjectMessageUse);
            message.WriteBits(Door::kOpening, 8);
            // In a level without this door the message is left out, but the states go on, so the
            // round isn't held up.
            if (const HOBJECT door = FindFirstObject("e_Door0")) g_pServer->SendToObject(message, {}, door);
            QueueGameState(kStateDoorOpened);
            break;
        }
        default: break;
    }
}

// --- The core recovers

void CGameRuleAI2Mode_BrokenStationHard::ReadMaxRound() {
    constexpr int kMostRounds = 1000;
    ReadScriptValues({{"AI2_MAXROUND_HARD", &m_nMaxRound}});
    // There is one rate fewer than rounds, as nothing follows the last one: 10 rounds read the
    // rates 1 to 9. The clamp keeps a bad script value from asking for a negative or huge size; a
    // single round gives an empty list.
    m_RecoveryRates.assign(static_cast<std::size_t>(std::clamp(m_nMaxRound, 1, kMostRounds) - 1), 0);
    for (std::size_t i = 0; i < m_RecoveryRates.size(); ++i)
        ReadScriptValues({{"AI2BH_RoundRecoveryRate" + std::to_string(i + 1), &m_RecoveryRates[i], 0}});
}

void CGameRuleAI2Mode_BrokenStationHard::SendRecoveryRates(HCLIENT client) const {
    MessageWriter message = Pack(MSG_SC_AI2MODE_BROKENSTATIONHARD_DEFENCECORERECOVERYRATEINFO);
    // The count goes first, so that the reader knows how many rates follow.
    message.WriteBits(static_cast<std::uint32_t>(m_RecoveryRates.size()), 32);
    for (const float rate : m_RecoveryRates) message.WriteFloat(rate);
    SendToClient(message, client);
}

// The rate belongs to the round just finished and is a share of the whole core, not of the damage.
// When round 4 starts, the third rate counts: 0.25 of a limit of 20 gives 5. Before the first
// round, or past the end of the list, the amount is 0, and a negative result becomes 0 too.
int CGameRuleAI2Mode_BrokenStationHard::GetRecoveryAmount() const {
    const int finished = GetRound() - 1;
    const bool hasRate = finished >= 1 && finished <= static_cast<int>(m_RecoveryRates.size());
    const float rate = hasRate ? m_RecoveryRates[finished - 1] : 0;
    return std::max(TruncateToInt32(rate * static_cast<float>(m_nCoreLimit)), 0);
}

void CGameRuleAI2Mode_BrokenStationHard::SendRoundStart() {
    constexpr float kDelay = 1.5f;  // seconds
    CGameRuleAI2Mode::SendRoundStart();
    // The amount is fixed now, while the round number is fresh, and paid out by UpdateRecovery
    // after the delay.
    m_nRecoveryAmount = GetRecoveryAmount();
    m_fRecoveryCountdown = kDelay;
}

void CGameRuleAI2Mode_BrokenStationHard::UpdateRecovery(float seconds) {
    // The countdown moves only while an amount is waiting, and nothing happens until it has
    // dropped below zero.
    if (m_nRecoveryAmount == 0 || (m_fRecoveryCountdown -= seconds) >= 0) return;
    if (m_nCoreDamage > 0) RecoverCore(m_nRecoveryAmount);  // unlike rewards, it isn't shown on a whole core
    // Cleared even if the core was whole, so that damage taken later in the round isn't repaired
    // by it.
    m_nRecoveryAmount = 0;
}

// --- Killed elites

void EliteKillRandomBuff::Read() {
    const std::string name = "AI2_BrokenStationHard_EliteAIKilled_RandomBuff_";
    int fuel = 0, speed = 0, ammunition = 0;
    ReadScriptValues({{name + "AddFuelRate", &fuel, 0},
                      {name + "AddFuelAmount", &m_nFuel, 0},
                      {name + "SpeedRate", &speed, 0},
                      {name + "SpeedTime", &m_fSpeedTime, 0},
                      {name + "RecoveryAmmoRate", &ammunition, 0}});
    // The rates are stacked into thresholds for a single draw: 20, 30 and 10 become 20, 50 and 60.
    // A draw of 35 then gives speed, and one of 60 or more gives nothing.
    m_nFuelThreshold = fuel;
    m_nSpeedThreshold = m_nFuelThreshold + speed;
    m_nAmmunitionThreshold = m_nSpeedThreshold + ammunition;
}

EliteKillRandomBuff::Type EliteKillRandomBuff::Draw() const {
    // Truncation gives whole numbers from 0 to 99, and 100 when the draw is exactly 1. Rates that
    // add up to 100 or more therefore leave next to no room for kNone.
    const int drawn = TruncateToInt32(GetRandomClosed() * 100);
    return drawn < m_nFuelThreshold         ? kFuel
           : drawn < m_nSpeedThreshold      ? kSpeed
           : drawn < m_nAmmunitionThreshold ? kAmmunition
                                            : kNone;
}

// An elite that vanishes at the finish, or dies without a killer, brings neither buff nor box.
void CGameRuleAI2Mode_BrokenStationHard::SendEliteKilledNotice(const AI2ServerObject& elite, const CCharacter* killer) {
    if (killer && !elite.HasReachedFinish())
        TellRule(Pack(EliteKilledMessage{.m_hKiller = killer->m_hObject}), elite.m_hObject);
}

void CGameRuleAI2Mode_BrokenStationHard::OnRoundMgrMessage(HOBJECT sender, MessageReader message) {
    // The message is taken by value, so the base class reads its own copy and the type can still
    // be read from the start below.
    CGameRuleAI2Mode::OnRoundMgrMessage(sender, message);
    if (message.ReadBits(32) == kObjectMessageEliteKilled)
        OnEliteKilled(sender, Unpack<EliteKilledMessage>(message).m_hKiller);
}

// The killer is first traced to the owner of the hit, and without a character for him nothing is
// given. The buff is for all living players, the hunter box for the killer alone, and not if the
// computer plays him.
void CGameRuleAI2Mode_BrokenStationHard::OnEliteKilled(HOBJECT elite, HOBJECT killer) {
    CCharacter* const character = FindCharacterById(GetHitOwner(killer));
    if (!character) return;
    GiveBuff(m_Buff.Draw());
    auto* const player = dynamic_cast<CPlayerObj*>(character);
    if (m_pFarming && player && !player->IsComputerPlayer()) m_pFarming->OnEliteKilled(player);
    // The elite is needed just for the chat notice, so it is looked up after the rewards, which
    // don't depend on it.
    const auto* const monster = FindObject<AI2ServerObject>(elite);
    if (!monster) return;
    MessageWriter notice = Pack(MSG_SC_AI2MODE_CHATTING_MESSAGE_ELITEKILLED);
    notice.WriteBits(character->tCharacterIndex, 8);
    notice.WriteBits(static_cast<std::uint32_t>(monster->GetAIKind()), 32);
    SendToClient(notice, {});
}

void CGameRuleAI2Mode_BrokenStationHard::GiveBuff(EliteKillRandomBuff::Type type) const {
    if (type == EliteKillRandomBuff::kNone) return;
    MessageWriter notice = Pack(MSG_SC_AI2MODE_BROKENSTATIONHARD_RANDOMBUFF);
    notice.WriteBits(static_cast<std::uint32_t>(type), 32);
    using Player = CAI2PlayerController_BrokenStationHard;
    ForEachPerson<Player>(IsLiving, [&](Player& player) {
        // Without a client a player gets no buff either, not just no notice.
        if (!player.m_hClient) return;
        SendToClient(notice, player.m_hClient);
        switch (type) {
            case EliteKillRandomBuff::kFuel: player.AddFuel(m_Buff.m_nFuel); break;
            case EliteKillRandomBuff::kSpeed: player.StartSpeedBoost(m_Buff.m_fSpeedTime); break;
            // This is ammunition, as kNone has returned at the top.
            default: player.SendRechargeAllWeapon(true); break;
        }
    });
}

// --- The end

std::unique_ptr<AI2FarmingManager> CGameRuleAI2Mode_BrokenStationHard::CreateFarmingManager() {
    constexpr int kTableSize = 1000;
    return std::make_unique<AI2FarmingManager_HardMode>(kTableSize, AI2HitTable::kRandomEntry);
}

std::unique_ptr<AI2ClearRewardManager> CGameRuleAI2Mode_BrokenStationHard::CreateClearRewardManager() {
    constexpr int kBoxes = 4;
    return std::make_unique<AI2ClearRewardManager_AdditionalHeroClear>(kBoxes);
}

void CGameRuleAI2Mode_BrokenStationHard::SendHeroGuide(HCLIENT client) const {
    MessageWriter message = Pack(MSG_SC_AI2MODE_BROKENSTATIONHARD_NOTIFYHEROCLEARINFOGUIDE);
    message.WriteFloat(kHeroThreshold);
    SendToClient(message, client);
}

/// Heroes hear of it before they are paid.
bool CGameRuleAI2Mode_BrokenStationHard::UpdateLevelEnd(float seconds) {
    constexpr float kNotice = 6, kHeroWait = 8;  // seconds
    auto* const rewards = dynamic_cast<AI2ClearRewardManager_AdditionalHeroClear*>(m_pClearReward.get());
    // Worked out anew at each call. Of a core of 20, a damage of 7 leaves 0.65 and makes heroes; a
    // damage of 8 leaves exactly 0.6, which isn't enough. The check of the limit keeps the
    // division from a zero.
    m_bHeroClear = m_End.IsWon() && rewards && m_nCoreLimit > 0 &&
                   static_cast<float>(m_nCoreLimit - m_nCoreDamage) / static_cast<float>(m_nCoreLimit) > kHeroThreshold;
    // True at each call from 6 seconds on, but SendHeroClear acts just the first time.
    if (m_bHeroClear && seconds >= kNotice) rewards->SendHeroClear();
    // For heroes the base class sees a clock that is 8 seconds behind: at 10 seconds it is told 2,
    // and before 8 a negative time. Its payment thus comes after the notice, and PayPlayer finds
    // the flag set that it needs for the hero code.
    return CGameRuleAI2Mode::UpdateLevelEnd(m_bHeroClear ? seconds - kHeroWait : seconds);
}

void CGameRuleAI2Mode_BrokenStationHard::FillGameEnd(GAMEPROTO_SS_GAMEEND& report) {
    constexpr std::uint32_t kClearedByHeroes = 33;
    CGameRuleAI2Mode::FillGameEnd(report);
    // Written after the base class has filled the report, so that it replaces its flags.
    // m_bHeroClear is what the last UpdateLevelEnd found.
    if (m_End.IsWon() && m_bHeroClear) report.m_nAIResultFlags = kClearedByHeroes;
}
