// Bonus rounds of the matches against monsters: their list, bombs, stop points, the time that clients are told.

#include "ai/level/map_object_registry.h"
#include "ai/manager/object_manager.h"
#include "character/character.h"
#include "character/find_character.h"
#include "character/lookups.h"
#include "data/host_tables.h"
#include "data/table_searches.h"
#include "modes/aimode/ai_mode_support.h"
#include "protocol/match_notices.h"
#include "rules/ai_levels.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/random.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>

namespace {

constexpr int kBombingLevel = 16;
constexpr float kUsualBombingInterval = 10;

constexpr int kStopPointLevel = 12;     // its row says what a second is worth
constexpr float kStopPointNotice = 15;  // seconds between two notices
constexpr float kTimeToStopPoint = 2;   // seconds until a player earns again

// Resetting and updating the bombing both ask this, so the clocks run on the same level for which
// they were set. The type of game is tested first, and the room's level is looked at just for
// matches against monsters.
bool IsBombingLevel() {
    return IsAIGameType(GetGameType()) && GetRoomInfo()->nAILevel == kBombingLevel && GetAIStageKind() == kStageArena;
}

/// Also for what the table says in error.
void CorrectInterval(float& seconds) {
    // Written as a negated comparison so that NaN is caught along with zero, negative and too
    // small values: 0.5 becomes 10, while 1 stays. DropBombs() divides by the interval and relies
    // on this.
    if (!(seconds >= 1)) seconds = kUsualBombingInterval;
}

void DropBombs(CRoundMgr& rounds) {
    const auto place = [](int index) {
        // Without a registry, each point is a default vector, and the message is sent all the
        // same.
        return g_pAIMapObjectRegistry ? g_pAIMapObjectRegistry->FindStrikePosition(index) : LTVector{};
    };
    // The two draws are independent and may be equal. The third and fourth bomb then fall on the
    // same point, just as the first two share the point of index 0.
    const int first = GetRandomInt(1, 5), second = GetRandomInt(1, 5);
    // Adding 0.5 before truncating rounds to the nearest number: an interval of 8 seconds gives
    // 7.5 + 0.5 = 8 bombs per minute, and one of 7 gives 8.57 + 0.5, which becomes 9.
    GAMEPROTO_SC_BONUSROUND_BOMBING bombing{
        .m_vPoints = {place(0), place(0), place(first), place(second)},
        .m_nBombsPerMinute = TruncateToUInt16(60.0 / rounds.m_Bombing.m_fInterval + 0.5)};
    if (rounds.m_pAIModeSystem) {
        // Registering comes first, so the count is read after this drop has been entered.
        bombing.m_nBombId = rounds.m_pAIModeSystem->RegisterBombs();
        bombing.m_nBombCount = static_cast<std::uint16_t>(rounds.m_pAIModeSystem->GetBombCount());
    }
    SendToClient(Pack(MSG_SC_BONUSROUND_BOMBING_START, bombing), {});
}

void SendStopPoints(const BonusLevel& bonus, std::size_t player, bool isReset, HCLIENT client) {
    // Just the notice is truncated: 12.9 is shown as 12, while the record keeps the fraction and
    // goes on adding to it.
    GAMEPROTO_SC_AI_BONUSLEVEL_STOPPOINT notice{.m_nPoints = TruncateToInt32(bonus.m_afStopSeconds[player]),
                                                .m_bReset = isReset};
    g_pServer->SendToClient(Pack(MSG_SC_BONUSMISSION_ADDTIMEPOINT, notice), client, Delivery::Guaranteed);
}

// One clock does two jobs. While the player is not yet at the stop point, it measures the 2
// seconds he has to wait; once he is, it measures the 15 seconds between notices. Each use sets it
// back to 0.
void UpdateStopPoint(BonusLevel& bonus, const CCharacter& character, std::size_t player, float seconds, int worth) {
    float& clock = bonus.m_afStopClock[player];
    clock += seconds;
    // The clock has already moved on, so the wait goes on while a player is dead, but he earns
    // nothing and is told nothing.
    if (!character.IsAlive()) return;
    const HCLIENT client = GetClientOf(&character);
    if (clock > kStopPointNotice && client) {
        clock = 0;
        SendStopPoints(bonus, player, false, client);
    }
    if (bonus.m_abAtStopPoint[player]) {
        // Until the mission has started, being at the stop point earns nothing. With a worth of 3,
        // a step of 0.5 seconds adds 1.5.
        if (bonus.m_bStarted) bonus.m_afStopSeconds[player] += static_cast<float>(worth) * seconds;
    } else if (clock >= kTimeToStopPoint) {
        bonus.m_abAtStopPoint[player] = true;
        clock = 0;
    }
}

}  // namespace

int GetBonusRowRatio(int level) {
    const HostRow row = FindAIBonusMission(level);
    const int baseTime = row.Int("base_time");
    // Whole-number division: 150 / 60 gives 2, and a stop_time smaller than base_time gives 0, so
    // that nothing is earned. A base_time of 0 is caught before the division.
    return baseTime != 0 ? row.Int("stop_time") / baseTime : 0;
}

void CRoundMgr::ResetBonusTimers() {
    if (!IsAIGameType(GetGameType())) return;
    const float now = g_pServer->GameTime();
    // Without this, the first update would count all the time since the last one as time at the
    // stop point.
    m_fStopPointTime = now;
    if (!IsBombingLevel()) return;
    m_Bombing.m_fAccumulated = 0;
    m_Bombing.m_fLastTime = now;
    const HostRow section = FindAISection();
    if (!section) return;
    // Taken as the table gives it. UpdateBonusRoundBombing() corrects it before each use.
    m_Bombing.m_fInterval = section.Real("bombing_interval");
    m_Bombing.m_fFirstDelay = section.Real("first_bombing");
    m_Bombing.m_nDone = 0;
}

// The early return leaves m_fLastTime alone, so the time from the reset until the bonus level
// becomes active counts towards the first bombing.
void CRoundMgr::UpdateBonusRoundBombing() {
    if (!m_pBonusLevel || !m_pBonusLevel->m_bActive || !IsBombingLevel()) return;
    CorrectInterval(m_Bombing.m_fInterval);
    const float now = g_pServer->GameTime();
    m_Bombing.m_fAccumulated += now - m_Bombing.m_fLastTime;
    m_Bombing.m_fLastTime = now;
    if (!(m_Bombing.m_fAccumulated > (m_Bombing.m_nDone == 0 ? m_Bombing.m_fFirstDelay : m_Bombing.m_fInterval)))
        return;
    ++m_Bombing.m_nDone;
    // Set to 0 and not reduced by the interval: at 10.2 seconds with an interval of 10, the 0.2 is
    // dropped. A long pause between updates therefore leads to one drop, not to several in a row.
    m_Bombing.m_fAccumulated = 0;
    DropBombs(*this);
}

void CRoundMgr::OnBonusBombingBoom(MessageReader message) {
    const auto bomb = static_cast<std::uint16_t>(message.ReadBits(16));
    // The end is checked after reading, because the read is what can run past it. A message that
    // is too short is ignored.
    if (m_pAIModeSystem && !message.IsPastEnd()) m_pAIModeSystem->OnBombExploded(bomb);
}

void CRoundMgr::UpdateBonusStopPoints() {
    if (!m_pBonusLevel || m_pBonusLevel->m_nKind != BonusLevel::StopPoints || !(m_pBonusLevel->m_fCountdown > 0))
        return;
    const int worth = GetBonusRowRatio(kStopPointLevel);
    const float now = g_pServer->GameTime();
    // Slots count from kFirstAIModeSlot, the record's arrays from 0. They must have an entry for
    // each slot up to kLastAIModeSlot, and that one must be below 255 or the 8-bit counter would
    // never pass it.
    for (std::uint8_t slot = kFirstAIModeSlot; slot <= kLastAIModeSlot; ++slot)
        if (const CCharacter* const character = GetCharacterInSlot(slot))
            UpdateStopPoint(*m_pBonusLevel, *character, slot - kFirstAIModeSlot, now - m_fStopPointTime, worth);
    // Moved on after the loop, so that all players get the same step. Inside it, players after the
    // first would get 0 seconds.
    m_fStopPointTime = now;
}

// The player has to wait 2 seconds again before he earns, but what he has earned stays and goes
// out with the notice. The slot is checked first, since the subtraction below would give a huge
// index for a slot that is too low.
void CRoundMgr::ResetBonusStopPoint(std::uint8_t slot, HCLIENT client) {
    if (!m_pBonusLevel || m_pBonusLevel->m_nKind != BonusLevel::StopPoints || slot < kFirstAIModeSlot ||
        slot > kLastAIModeSlot)
        return;
    const std::size_t player = slot - kFirstAIModeSlot;
    m_pBonusLevel->m_abAtStopPoint[player] = false;
    m_pBonusLevel->m_afStopClock[player] = 0;
    SendStopPoints(*m_pBonusLevel, player, true, client);
}

void CRoundMgr::SendBonusTimeLeft(bool flagA, bool flagB, bool flagC) {
    if (!m_pBonusLevel) return;
    // The countdown can begin above the base time because of the mission's extension. With a base
    // of 60 and an extension of 5 it starts at 65, and clients are told 60 until the extra time is
    // gone.
    GAMEPROTO_SC_BONUSTIMELEFT notice{.m_fSeconds = std::min(m_pBonusLevel->m_fCountdown, m_pBonusLevel->m_fBaseTime),
                                      .m_bFlags = {flagA, flagB, flagC}};
    SendToClient(Pack(MSG_SC_AI_BONUS_STAGE_TIME, notice), {});
}

void CRoundMgr::LoadBonusLevels() {
    // Cleared before the list, because it points to a record that the list owns.
    m_pBonusLevel = nullptr;
    m_BonusLevels.clear();
    const HostTable* const missions = g_pServer->GetHostTable(kAIBonusMissionTable);
    if (!missions) return;
    for (int i = 0; i < missions->GetRowCount(); ++i) {
        const HostRow row = GetRowAtIfKeys(missions, i, GetCurrentMapIndex(), GetRoomInfo()->nStage);
        const int kind = row.Int("kind");
        if (kind == 0 || kind == -1) continue;
        auto bonus = std::make_unique<BonusLevel>();
        // Counts table rows, including those skipped above. If rows 0 and 3 are kept, their
        // numbers are 1 and 4.
        bonus->m_nSequence = i + 1;
        bonus->m_nLevel = row.Int("level");
        bonus->m_fBaseTime = row.Real("base_time");
        bonus->m_nKind = kind;
        bonus->m_nValue = row.Int("value");
        bonus->m_nTargetId = row.Int("target_type");
        bonus->m_nTimerMode = row.Int("timer_mode");
        if (g_pAIServerObjectManager)
            bonus->m_nTargetsLeft = g_pAIServerObjectManager->SumRoundRowCounts(bonus->m_nLevel, bonus->m_nTargetId);
        // The list holds pointers, so records stay where they are when it grows, and m_pBonusLevel
        // may point to one.
        m_BonusLevels.push_back(std::move(bonus));
    }
}

// Not just a search: the record found also becomes the current one. If several match, the first in
// table order is taken; if none does, the current one stays as it was.
BonusLevel* CRoundMgr::FindPendingBonusLevel(int level) {
    for (const auto& bonus : m_BonusLevels)
        if (!bonus->m_bActive && bonus->m_nLevel == level) return m_pBonusLevel = bonus.get();
    return nullptr;
}

bool CRoundMgr::IsBonusLevelDone(int level) const {
    // Goes by m_bActive, which RoundEndEventAI sets when it prepares a record and clears when it
    // decides the mission.
    return std::ranges::any_of(m_BonusLevels,
                               [=](const auto& bonus) { return bonus->m_bActive && bonus->m_nLevel == level; });
}
