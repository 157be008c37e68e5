/*
 * Runs the match on the Shipyard map: it sets up doors, start points and drone paths, brings late
 * clients up to date and sells rides on the core's tower. Objects of the level announce themselves
 * by messages, from which the rule collects path points and the next core. The tower passes
 * between rule, player and core: the rule accepts the purchase, marks the tower as taken and tells
 * the core, and the core's switch-off notice frees it again. Messages are read from copies, so the
 * base rule can still handle them from the start.
 */
#include "modes/defence/shipyard/rule.h"

#include "character/find_character.h"
#include "data/item_bute.h"
#include "modes/defence/shipyard/player.h"
#include "protocol/defence_weapons.h"
#include "protocol/game_end.h"
#include "protocol/object_messages.h"
#include "protocol/read_request.h"
#include "rules/participants.h"
#include "rules/rule_object.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/math.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <algorithm>

template <>
GameRule& RuleObject<CShipyard_GameRuleAI2Mode>() {
    // One object, made at the first call, serves all matches. What belongs to a single match must
    // therefore be cleared in OnWorldStarting; the constructor won't run again.
    static CShipyard_GameRuleAI2Mode rule;
    return rule;
}

namespace {

constexpr int kBonusCountdown = 19, kBonusStart = 20;  // states

}  // namespace

CShipyard_GameRuleAI2Mode::CShipyard_GameRuleAI2Mode() {
    SetMap("ShipYard", {.scriptName = "Shipyard",
                        .maxRound = "SHIPYARD_AI2_MAXROUND",
                        .coreLimit = "Shipyard_AI2_NumofGameClearPoint",
                        .gradeName = "Shipyard",
                        .bonusStart = kBonusStart,
                        .bonusCountdown = kBonusCountdown,
                        .kinds = {{"EnergySpeater", 190, 9},
                                  {"KaboomPot", 181, 7},
                                  {"Sprinter", 182, 12},
                                  {"SparkMole", 183, 5},
                                  {"Stagger", 191, 0},
                                  {"AcidPot", 184, 8},
                                  {"StoneLouser", 185, 1},
                                  {"BigCrawler", 186, 11},
                                  {"Crawler", 187},
                                  {"Disaster", 188, 14},
                                  {"Demolisher", 189, 13},
                                  {"WaterSpeedilo", 175, 2},
                                  {"SiceCrab", 176, 10},
                                  {"HarpoonDrone", 177, 3},
                                  {"MachinegunDrone", 178, 4},
                                  {"BonusHarpoonDrone", 192},
                                  {"BonusMachinegunDrone", 193},
                                  {"TriPod", 179, 15},
                                  {"SharkMerMan", 180, 6}}});
}

void CShipyard_GameRuleAI2Mode::CreateSubSystems() {
    CreateSubSystem("CAI2CarePackageManager_Shipyard");
    CreateSubSystem("CAI2BomberSystem");
    CreateSubSystem("CAI2SpecialWeaponSystem");
}

// --- The course of a match

void CShipyard_GameRuleAI2Mode::OnWorldStarting() {
    CGameRuleAI2ModeEx::OnWorldStarting();
    m_hNextCore = {};
    m_Doors = {};
    // AddPathPoint only appends, so points of an earlier world would otherwise stay in the paths.
    m_Paths.clear();
}

void CShipyard_GameRuleAI2Mode::StartMatch() {
    // Goes through empty slots too; SearchExtraItem turns these away itself.
    for (int player = 0; player < kMaxPlayers; ++player) SearchExtraItem(player);
    ReadScriptValues({{"SHIPYARD_AI2_CHANGE_STAGE", &m_nStageRound, 0}});
    AssignStartPoints();
    // OnWorldStarting has emptied m_Doors, so the doors must be found before they can be announced
    // or opened.
    m_Doors.FindDoors();
    m_Doors.SendDoorInfo({});
    m_Doors.OpenFirstDoors();
    CGameRuleAI2ModeEx::StartMatch();
}

void CShipyard_GameRuleAI2Mode::LogInClient(HCLIENT client, std::uint8_t player) {
    CGameRuleAI2ModeEx::LogInClient(client, player);
    // Who joins late wasn't there for the search in StartMatch.
    SearchExtraItem(player);
    if (!GetPendingCore()) SendToClient(Pack(MSG_SC_AI2MODE_SHIPYARD_CHANGEDEFENCECORE), client);
    m_Doors.SendDoorInfo(client);
    TellCoreOfClient(client);
    if (IsGameStateTimerRunning() && m_nGameState == kBonusCountdown) {
        // A late client gets only the rest of the countdown. The passed time is limited to the
        // duration, because the unsigned difference would otherwise wrap to a huge number. With a
        // duration of 10000 and 4000 passed, 6000 are left and 6 seconds are sent; with 10020
        // passed it is 0.
        const std::uint32_t passed = g_pServer->Milliseconds() - m_StateTimer.m_nStart;
        const std::uint32_t left = m_StateTimer.m_nDuration - std::min(passed, m_StateTimer.m_nDuration);
        SendBonusCountdown(static_cast<float>(left) * 0.001f, client);
    }
    if (IsBonusRoundActive()) SendBonusState({});
    AssignStartPoints();
}

void CShipyard_GameRuleAI2Mode::LogOutClient(HCLIENT client, std::uint8_t player) {
    CGameRuleAI2ModeEx::LogOutClient(client, player);
    TellCoreOfClient(client);
}

// Used for both arrival and departure, with the same message. Without a core there is nobody to
// tell.
void CShipyard_GameRuleAI2Mode::TellCoreOfClient(HCLIENT client) const {
    if (m_hCore) g_pServer->SendToObject(Pack(TowerClientMessage{.m_hClient = client}), {}, m_hCore);
}

void CShipyard_GameRuleAI2Mode::OnRoundMgrMessage(HOBJECT sender, MessageReader message) {
    switch (MessageReader(message).ReadBits(32)) {
        case kObjectMessagePathPointAdded: AddPathPoint(sender); break;
        // The sender itself is the next core; the message needs no further contents.
        case kObjectMessageNextCore: m_hNextCore = sender; break;
        default: break;
    }
    CGameRuleAI2ModeEx::OnRoundMgrMessage(sender, message);
}

void CShipyard_GameRuleAI2Mode::OnAINoticeMessage(HOBJECT sender, MessageReader message) {
    switch (MessageReader(message).ReadBits(32)) {
        case kNoticeSwitchOff:
            // Only the present core can free the tower. A late notice from another one must not
            // release a ride that is going on.
            if (sender == m_hCore) m_bTowerTaken = false;
            break;
        case kNoticeAttackBonus: StartAttackBonus(); break;
        default: break;
    }
    CGameRuleAI2ModeEx::OnAINoticeMessage(sender, message);
}

void CShipyard_GameRuleAI2Mode::AddCoreDamage(HOBJECT sender, MessageReader message) {
    // Once the match is decided, or during the bonus round, monsters that get through cost
    // nothing.
    if (m_End.IsPlayed() && !IsBonusRoundActive()) CGameRuleAI2ModeEx::AddCoreDamage(sender, message);
}

void CShipyard_GameRuleAI2Mode::BeginDefeat() {
    constexpr int kDefeat = 1;
    constexpr float kLength = 5;
    StartEventScene(kDefeat, kLength);
    CGameRuleAI2ModeEx::BeginDefeat();
}

/// What counts here is how long the boss lived.
void CShipyard_GameRuleAI2Mode::FillGameEnd(GAMEPROTO_SS_GAMEEND& report) {
    CGameRuleAI2ModeEx::FillGameEnd(report);
    report.m_nRevives = {};
    // Runs after the base has filled the report. Only entries that already have a time are
    // replaced, so a 0 stays 0 and isn't turned into a clear time.
    for (std::uint32_t& seconds : report.m_nAI2ClearTime)
        if (seconds != 0) seconds = m_nBossTime;
}

// --- The tower

void CShipyard_GameRuleAI2Mode::OnClientMessage(HCLIENT client, MessageReader message) {
    MessageReader body = message;
    const std::uint32_t number = body.ReadBits(16);
    const CCharacter* const player = GetAIModePlayerEx(client);
    if (player && m_hCore && number == MSG_CS_AI2MODE_DEFENCETOWER_FIRE_REQ) {
        const LTVector point = body.ReadPosition();
        // The point comes from the client, so a message that is too short or holds infinite or
        // undefined numbers is dropped before it reaches the core. The player's object goes along
        // as the sender.
        if (IsFinite(point) && !body.IsPastEnd())
            g_pServer->SendToObject(Pack(FireTowerMessage{.m_vPoint = point}), player->m_hObject, m_hCore);
    } else if (player && m_hCore && number == MSG_SC_AI2MODE_DEFENCETOWER_EQUIPCANCEL_REQ) {
        g_pServer->SendToObject(Pack(kObjectMessageLeaveTower), player->m_hObject, m_hCore);
    }
    CGameRuleAI2ModeEx::OnClientMessage(client, message);
}

bool CShipyard_GameRuleAI2Mode::IsBuyingCategory(int category) {
    // Upgrades and the ride are shop choices, but they don't put a new thing on the map.
    return !IsShipyardUpgrade(category) && category != kShopRideTower;
}

void CShipyard_GameRuleAI2Mode::OnDefenceWeaponChoice(HCLIENT client, MessageReader message) {
    const auto request = ReadRequest<GAMEPROTO_CS_AI2MODE_DEFENCEWEAPON_CHOICE>(message);
    CAIModePlayerControllerEx* const player = GetAIModePlayerEx(client);
    // The special weapon is checked first and refuses every choice, the ride included. A request
    // that can't be read goes to the base like an ordinary purchase.
    if (player && player->HasSpecialWeapon())
        AnswerDefenceWeaponChoice(client, kChoiceHasSpecialWeapon);
    else if (!request || request->m_nCategory != kShopRideTower)
        CGameRuleAI2ModeEx::OnDefenceWeaponChoice(client, message);
    else
        MountTower(client, player, static_cast<std::uint8_t>(request->m_nKind));
}

/// He has it once he has paid.
void CShipyard_GameRuleAI2Mode::MountTower(HCLIENT client, CAIModePlayerControllerEx* player, int kind) {
    int type = 0, result = kChoiceRefused;
    ReadScriptValues({{"AI2_ShipyardDefenceTower_Type", &type}});
    if (!player || !IsLiving(*player) || !m_hCore || m_nGameState == kStateStageChange)  // that core is given up
        return AnswerDefenceWeaponChoice(client, kChoiceRefused);
    if (m_bTowerTaken) return AnswerDefenceWeaponChoice(client, kChoiceTowerTaken);
    // With a type of 0 in the script, a held special item doesn't matter.
    if (type != 0 && player->HoldsSpecialItem()) return AnswerDefenceWeaponChoice(client, kChoiceHoldsItem);
    if (player->ChooseDefenceWeapon(kind, kShopRideTower, result)) {
        player->RestoreSlotWeapon();
        // Set before the core is told. If the core answered at once with kNoticeSwitchOff, setting
        // it afterwards would overwrite that and leave the tower taken for good.
        m_bTowerTaken = true;
        g_pServer->SendToObject(Pack(kObjectMessageTakeTower), player->m_hObject, m_hCore);
    }
    AnswerDefenceWeaponChoice(client, result);
}

// --- The golden sentry gun

void CShipyard_GameRuleAI2Mode::SearchExtraItem(int slot) {
    CCharacter* const character = GetCharacterInSlot(slot);
    const UserInfo* const user = GetPresentUser(slot);
    if (!character || !user)
        return PrintLog(PrintLevel::Information,
                        "[Shipyard] SearchExtraItem() Fail. pCharacter = %d, pUserInfo = %d, Index = %d", !!character,
                        !!user, slot);
    if (user->bComputer)
        return PrintLog(PrintLevel::Information, "[Shipyard] SearchExtraItem() Fail. User is Bot, Index = %d", slot);
    PrintLog(PrintLevel::Information,
             "[Shipyard] Try FindFuncItem GoldSentrygun. GoldSentrygun Index = %d, PlayerIndex = %d",
             kUseGoldenSentryGun, slot);
    auto* const player = dynamic_cast<CShipyard_AI2PlayerController*>(character);
    // The cast also turns away characters of another class, who have no such defence system to
    // unlock.
    if (!player || !player->FindInventoryEntry(kUseGoldenSentryGun)) return;
    PrintLog(PrintLevel::Information, "[Shipyard] Search GoldSentrygun. SendToClient.");
    player->m_DefenceSystem.SetUpgradeUnlock(true);
    MessageWriter notice = Pack(MSG_SC_AI2MODE_SHIPYARD_EXTRA_GOLD_SENTRYGUNITEM);
    notice.WriteBits(static_cast<std::uint32_t>(slot), 8);
    // The unlocking above doesn't depend on this: without a client handle only the notice is left
    // out.
    if (player->m_hClient) SendToClient(notice, player->m_hClient);
}
