/*
 * Runs a race from the loading of the level to the respawns in it. The state of one match lies in
 * RacingMatch, which is replaced as a whole at the start and when the match objects are released,
 * while the list of checkpoints belongs to the level and outlives that. StartMatch enters those
 * who play into m_Racers by slot; the other methods mostly go through FindRacer, which knows
 * nobody who came later. Update keeps gauges, combos and the wait after the finish going, and
 * GameStartPoint_Racing brings racers back at their last checkpoint.
 */
#include "modes/arcade/racing/rule.h"

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "character/lookups.h"
#include "data/item_bute.h"
#include "data/text_values.h"
#include "modes/arcade/racing/course_volumes.h"
#include "player/player_obj.h"
#include "protocol/arcade.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "rules/rule_object.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/object_list.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "world/pass_list.h"

#include <algorithm>

namespace {

/// 0 for none.
std::int32_t FindGoldSnowboard(const UserInfo& user) {
    // Ids of 0 or less are empty places and are not looked up. The first dress item whose fourth
    // Func value is kUseGoldSnowboard decides.
    for (const std::int32_t id : user.aDressItemInfoIndex)
        if (const ItemBute* const item = id > 0 ? GetItemBute(static_cast<std::uint32_t>(id)) : nullptr;
            item && ParseWhole(item->Func[3]) == kUseGoldSnowboard)
            return id;
    return 0;
}

void AnnounceVehicles() {
    GAMEPROTO_SC_RACINGMODE_SPECIALRACINGITEM_SETTING_INFO notice;
    ForEachPerson(PlaysInMatch, [&](const CCharacter& player) {
        const std::uint8_t slot = player.tCharacterIndex;
        const UserInfo& user = *GetUserInfoSlot(slot);
        const Vehicle vehicle = GetVehicle(user);
        if (vehicle == kNoVehicle) return;
        PrintLog(PrintLevel::Information, "[Racing] StartMatch(), RacingStart with %s, %s",
                 vehicle == kBike ? "!Bike!" : "!GoldSnowBoard!", DescribeRacer(slot));
        // Bikes are only logged. The notice lists gold snowboards alone, and isn't sent if there
        // are none.
        if (vehicle == kBike) return;
        notice.m_Items.push_back({slot, kUseGoldSnowboard, FindGoldSnowboard(user)});
    });
    if (!notice.m_Items.empty()) SendToClient(Pack(MSG_SC_RACINGMODE_SPECIALRACINGITEM_SETTING_INFO, notice), {});
}

}  // namespace

template <>
GameRule& RuleObject<CGameRuleAIRacing>() {
    // One object serves every match, so nothing is reset by construction: whatever belongs to a
    // match has to be in RacingMatch or be cleared by hand.
    static CGameRuleAIRacing rule;
    return rule;
}

Vehicle GetVehicle(const UserInfo& user) {
    // The gold snowboard is asked for first, because it is a dress item too and could otherwise be
    // taken for a bike.
    if (FindGoldSnowboard(user) != 0) return kGoldSnowboard;
    return GetDressItemKind(&user) != kNoItem ? kBike : kNoVehicle;
}

// --- The course of a match

void CGameRuleAIRacing::OnWorldStarting() {
    CGameRule_AIMode::OnWorldStarting();
    // The checkpoints are not part of RacingMatch and survive its resets. They have to go before
    // the volumes of the new level report theirs, or handles of the old level would be counted as
    // gates.
    m_Checkpoints.clear();
}

void CGameRuleAIRacing::ReleaseMatchObjects() {
    CGameRule_AIMode::ReleaseMatchObjects();
    static_cast<RacingMatch&>(*this) = RacingMatch();
}

void CGameRuleAIRacing::StartMatch() {
    // Has to come before everything else here, since it also wipes the start time and the racers
    // that the next steps fill in.
    static_cast<RacingMatch&>(*this) = RacingMatch();
    m_nStartTime = g_pServer->Milliseconds();
    // Passes of an earlier match would make RacerVolume::CanEnter refuse the same racers now.
    PassList::ClearAll();
    for (const HOBJECT gate : m_Checkpoints)
        if (auto* const checkpoint = FindObject<CCheckPointVolume>(gate)) checkpoint->MixStartPoints();
    // Only a note in the log: the race starts all the same, but without that volume nothing
    // reports a finish.
    if (!HasFinishLine()) PrintLog(PrintLevel::Error, "The level has no FinishLineVolume: nobody can win this race");
    ForEachPerson(PlaysInMatch, [this](CCharacter& player) { EnterRace(player); });
    AnnounceVehicles();
}

void CGameRuleAIRacing::Update(float seconds) {
    constexpr float kFinishScene = 5;  // seconds
    CGameRule_AIMode::Update(seconds);
    // The time adds up only after a finish. When EndGame has reset the match, the loop below finds
    // empty slots and does nothing.
    if (m_bIsFinish && (m_fFinishWait += seconds) >= kFinishScene) EndGame();
    for (Racer& racer : m_Racers) {
        if (!racer.m_hPlayer) continue;
        racer.m_Gauge.Update();
        // The time runs only while there is a combo. With 0.05 seconds left, an update of 0.1
        // seconds brings it below zero and the combo back to 0.
        if (racer.m_nCombo > 0 && (racer.m_fComboTime -= seconds) <= 0) racer.m_nCombo = 0;
    }
}

void CGameRuleAIRacing::UpdateRespawn(std::span<RespawnInfo>, CRoundMgr& roundMgr, float seconds) {
    UpdateRespawnCountdowns(roundMgr, seconds);
}

// --- Racers

void CGameRuleAIRacing::EnterRace(CCharacter& player) {
    // Replaces the whole entry: no checkpoints, no last checkpoint, no combo, and a fresh gauge
    // that knows its slot. A handle in m_hPlayer is what makes the slot count as taken.
    m_Racers[player.tCharacterIndex] = {.m_hPlayer = player.m_hObject,
                                        .m_Gauge = CTrickGaugeSystem(player.tCharacterIndex)};
    if (auto* const person = dynamic_cast<CPlayerObj*>(&player)) person->m_Talk.courseSpeed = 1;
}

Racer* CGameRuleAIRacing::FindRacer(HOBJECT player) {
    const CCharacter* const character = FindCharacterById(player);
    if (!character || character->tCharacterIndex >= kMaxPlayers) return nullptr;
    Racer& racer = m_Racers[character->tCharacterIndex];
    // The slot alone is not enough, since somebody else may have taken it over during the race.
    // The handle has to be the one entered at the start. The pointer leads into m_Racers, whose
    // entries a reset of the match overwrites.
    return racer.m_hPlayer == player ? &racer : nullptr;
}

/// Whoever comes into a running race can't catch up: his client says goodbye.
void CGameRuleAIRacing::LogInClient(HCLIENT client, std::uint8_t player) {
    const CCharacter* const character = GetCharacterInSlot(player);
    // FindRacer gives null when the entry belongs to another character. Clearing it keeps the
    // newcomer from inheriting checkpoints in the report.
    if (character && !FindRacer(character->m_hObject)) m_Racers[player] = {};  // of whoever had the place before
    if (!client) return;
    // The server doesn't drop the client here; it only sends the message and logs the user.
    SendToClient(Pack(MSG_SC_RACINGMODE_LOADING_DELAY), client);
    if (const UserInfo* const user = GetPresentUser(player))
        PrintLog(PrintLevel::Information, "RacingMode - DelayLoading KickClient USN = %s, Name = %s",
                 std::to_string(user->nUserNumber), user->szUserCharname);
}

/// What he has passed stays in the report of a match that everybody leaves.
void CGameRuleAIRacing::LogOutClient(HCLIENT client, std::uint8_t player) {
    CGameRule_AIMode::LogOutClient(client, player);
    // Only the gauge goes. The checkpoints have to stay, because FillGameEndRecord looks for the
    // highest count among all slots.
    if (player < kMaxPlayers) m_Racers[player].m_Gauge = {};
}

// A death touches the gauge and the pass lists, but not m_nCheckpoints or m_hLastCheckpoint, so
// the racer keeps his progress and GetStartPoint can bring him back there.
void CGameRuleAIRacing::OnPlayerDie(std::uint8_t victim, std::span<RespawnInfo>, std::uint8_t, int) {
    if (victim >= kMaxPlayers || !g_pRoundMgr) return;
    if (m_Racers[victim].m_hPlayer) m_Racers[victim].m_Gauge.OnDeath();
    PassList::EndLife(m_Racers[victim].m_hPlayer);
    // Everybody comes back, and waits as long as the others, also without a life.
    if (g_pRoundMgr->GetTimeToRespawn(victim) == kNoRespawn) SetRespawnTime(*g_pRoundMgr, victim, true);
}

void CGameRuleAIRacing::RacingHook73(HOBJECT player, int amount, int kind) {
    if (Racer* const racer = FindRacer(player)) racer->m_Gauge.Add(amount, kind);
}

bool CGameRuleAIRacing::RacingHook74(CCharacter* character) {
    const Racer* const racer = character ? FindRacer(character->m_hObject) : nullptr;
    return racer && racer->m_Gauge.IsBoosting();
}

int CGameRuleAIRacing::RacingHook75(CCharacter* character) {
    const Racer* const racer = character ? FindRacer(character->m_hObject) : nullptr;
    return racer ? racer->m_Gauge.GetValue() : 0;
}

void CGameRuleAIRacing::RacingHook76(HCLIENT client, bool start, bool everybody, bool argument) {
    // The client has to have a character even if everybody is meant: without one, no gauge
    // changes.
    const CCharacter* const character = client ? g_pCharacterMgr->GetCharacterByClient(client) : nullptr;
    if (!character) return;
    for (Racer& racer : m_Racers) {
        // Empty slots are passed over. Without everybody, only the slot of the client's own
        // character is left.
        if (!racer.m_hPlayer || (!everybody && racer.m_hPlayer != character->m_hObject)) continue;
        if (start)
            racer.m_Gauge.StartUnlimited(argument);
        else
            racer.m_Gauge.EndUnlimited();
    }
}

/// Per cent.
int CGameRuleAIRacing::GetBonusPerPlayerNum() {
    // Two players and one refused early finish make 3, so 20 per cent. Seven players are cut to 4
    // and get 25, and somebody alone gets the 5 of the default.
    switch (std::min(g_pCharacterMgr->GetPlayerCharacterCount() + m_nEarlyFinishes, 4)) {
        case 2: return 10;
        case 3: return 20;
        case 4: return 25;
        default: return 5;
    }
}

std::optional<StartPlace> GameStartPoint_Racing::GetStartPoint(std::uint8_t slot, const StartPointQuery& query) {
    const CCharacter* const character = GetCharacterInSlot(slot);
    auto& rule = static_cast<CGameRuleAIRacing&>(RuleObject<CGameRuleAIRacing>());
    const Racer* const racer = character ? rule.FindRacer(character->m_hObject) : nullptr;
    auto* const checkpoint = racer ? FindObject<CCheckPointVolume>(racer->m_hLastCheckpoint) : nullptr;
    StartPlace place;
    const HOBJECT point = checkpoint ? checkpoint->PickStartPoint() : HOBJECT{};
    // The usual start point serves whoever has not passed a checkpoint or came late, and also a
    // checkpoint without start points or a point whose position can't be read.
    if (!point || !g_pServer->GetPosition(point, place.m_vPosition)) return GameStartPoint::GetStartPoint(slot, query);
    g_pServer->GetRotation(point, place.m_rRotation);
    return place;
}
