// What the round manager does in matches against monsters alone: the figures and the result for the report, cut scenes,
// and the end of the level weapons.

#include "character/character.h"
#include "character/find_character.h"
#include "character/lookups.h"
#include "modes/aimode/ai_mode_support.h"
#include "player/function_items.h"
#include "player/player_obj.h"
#include "protocol/match_notices.h"
#include "rules/ai_levels.h"
#include "rules/round_end_ai.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "shell/shell_state.h"
#include "shell/timers.h"
#include "shell/utils.h"

#include <algorithm>

namespace {

/// What a match reports in `m_nAIResultFlags`.
enum AIResultFlag : int { kAIWon = 1, kAISecondPart = 2, kAIInTime = 4, kAILevelMark = 8, kAIHardMark = 16 };

// Both sections stop the same way, from their own start and stop fields, so a section must have
// been started first for its time to mean something.
void Stop(AIMatchStats::Section& section) { StopWatch(section.m_nStart, section.m_nStop); }

}  // namespace

void CRoundMgr::StartStopwatchA() { m_AIStats.m_Sections[0].m_nStart = g_pServer->Milliseconds(); }
void CRoundMgr::StopStopwatchA() { Stop(m_AIStats.m_Sections[0]); }
void CRoundMgr::StartStopwatchB() { m_AIStats.m_Sections[1].m_nStart = g_pServer->Milliseconds(); }
void CRoundMgr::StopStopwatchB() { Stop(m_AIStats.m_Sections[1]); }

// Notes when the boss's health first fell below 70, 40 and 10 percent, and in the fourth field the
// latest percentage.
void CRoundMgr::RecordBossHealthMarks(int percent) {
    constexpr int kMarks[] = {70, 40, 10};
    auto& marks = m_AIStats.m_anBossHealth;
    const std::uint32_t start = m_AIStats.m_Sections[1].m_nStart;  // not in an arena, where the round's start counts
    const std::uint32_t time = start != 0 ? g_pServer->Milliseconds() - start : ToMilliseconds(m_fRoundTotalTime);
    // A mark of 0 means not reached yet, so a time once noted stays. The comparison is strict: 40
    // percent sets only the first mark, while a fall from 75 to 35 sets the first two to the same
    // time.
    for (std::size_t i = 0; i < std::size(kMarks); ++i)
        if (percent < kMarks[i] && marks[i] == 0) marks[i] = time;
    marks[3] = static_cast<std::uint32_t>(percent);
}

void CRoundMgr::RecordBiggestHit(float damage, std::uint16_t weaponId) {
    // Hits without a weapon are left out, and an equal hit doesn't replace the earlier one.
    if (weaponId == 0 || !(m_AIStats.m_nBiggestHit < damage)) return;
    m_AIStats.m_nBiggestHitWeapon = weaponId;
    // Capped before the conversion because the result has 16 bits: 70000 is kept as 65535.
    m_AIStats.m_nBiggestHit = TruncateToUInt16(std::min(damage, 65535.0f));
}

void CRoundMgr::ClearAIStats() { m_AIStats = {}; }

void CRoundMgr::CountFunctionItemUse() {
    ++GetAIStatCounterB();
    // A negative section means that none is running; the use then counts only in the total above.
    if (const int section = GetAISection(); section >= 0) ++m_AIStats.m_Sections[section].m_nFunctionItems;
}

// Works out the flags and the value from the winner and the level reached. Both are overwritten at
// each call, so nothing is left from an earlier result.
void CRoundMgr::RecordAIResult() {
    const int level = GetRoomInfo()->nAILevel;
    m_nAIResultValue = 0;
    if (RoundEndEventAI::GetInstance().GetResult().m_nRoundWinner == kPlayerTeam) {
        m_nAIResultFlags = kAIWon;
        // A win at any level but 32 reports just kAIWon, with the value 0.
        if (level != kBossLevel + 1) return;
        const bool isInTime = m_fRoundTimeLeft > static_cast<float>(m_nSectionLimit);
        // With time to spare and m_bDropGoal set, the flags are 1 + 2 + 4 + 8 = 15 and the value
        // is 2. With neither they are 3 and the value is 1.
        m_nAIResultFlags |= kAISecondPart | (isInTime ? kAIInTime : 0) | (m_bDropGoal ? kAILevelMark : 0);
        m_nAIResultValue = isInTime || m_bDropGoal ? 2 : 1;
        return;
    }
    m_nAIResultFlags = level == kBossLevel ? kAISecondPart : 0;
    // In a timed boss level the flags of a loss are replaced: 3 with the value 0, or 19 with the
    // value 1 if m_bDropGoal is set.
    if (!IsAIGameType(GetGameType()) || !IsTimedBossLevel()) return;
    m_nAIResultFlags = kAIWon | kAISecondPart | (m_bDropGoal ? kAIHardMark : 0);
    m_nAIResultValue = m_bDropGoal ? 1 : 0;
}

void CRoundMgr::ForwardToAIModeEvent(CCharacter* owner, int bossDamage, int score) {
    if (m_pAIModeSystem) m_pAIModeSystem->StartAirStrike(owner, bossDamage, score);
}

// A scene that is still running is replaced without its end being sent. Kind 0 stands for no
// scene, so starting with it does nothing.
void CRoundMgr::StartCutSceneTimer(std::uint8_t kind, float seconds) {
    m_CutScene = {.m_nKind = kind, .m_fLength = seconds, .m_fElapsed = 0, .m_fLastTime = g_pServer->GameTime()};
}

void CRoundMgr::UpdateCutSceneTimer() {
    if (m_CutScene.m_nKind == 0) return;
    const float now = g_pServer->GameTime();
    // Adds the time since the last call, so the scene's length doesn't depend on how often this
    // runs.
    m_CutScene.m_fElapsed += now - m_CutScene.m_fLastTime;
    m_CutScene.m_fLastTime = now;
    if (m_CutScene.m_fElapsed < m_CutScene.m_fLength) return;
    // Cleared at the end so that later updates return at the top and the hold is lifted and the
    // clients told only once.
    m_CutScene.m_nKind = 0;
    if (g_pSShell) g_pSShell->m_bEventHold = false;
    MessageWriter goesOn = Pack(MSG_SC_AI_CUT_SCENE_ALLSTOP_FLAG);
    goesOn.WriteBits(0, 1);
    SendToClient(goesOn, {});
}

void EndCutScene(CRoundMgr& rounds) {
    // With a length of 0 the elapsed time is no longer below it, so the update ends the scene at
    // once. If none is running, the update does nothing.
    rounds.m_CutScene.m_fLength = 0;
    rounds.UpdateCutSceneTimer();
}

// Tells one client about the players who are dead and out of lives, in whole seconds with the
// fraction cut off.
void CRoundMgr::SendReviveCountdowns(HCLIENT client) {
    for (int slot = kFirstAIModeSlot; slot <= kLastAIModeSlot; ++slot) {
        const RespawnInfo& record = m_RespawnInfo[slot];
        CCharacter* const character = record.GetCharacter();
        if (character && !character->IsAlive() && IsOutOfLives(record))
            character->SendReviveCountdown(TruncateToInt32(record.m_fReviveCountdown), client);
    }
}

void CRoundMgr::SendEndFALCustomTime() {
    for (std::uint8_t slot = kFirstAIModeSlot; slot <= kLastAIModeSlot; ++slot) {
        auto* const player = dynamic_cast<CPlayerObj*>(GetCharacterInSlot(slot));
        if (!player) continue;
        if (!player->m_LevelWeapon.m_bActive) {
            PrintLog(PrintLevel::Information, "[SendEndFALCustomTime][IsSpecialRoundChangedWeapon == FALSE]");
            continue;
        }
        // The clients are told of the end of the clock and of the special weapon before the
        // player's original weapon is brought back.
        RoundEndEventAI::SendWinFalCustom(player->m_hClient, slot);
        RoundEndEventAI::GetInstance().SendSpecialWeapon(slot, kNoWeapon);
        player->SendChangeOriginalWeapon();
    }
}
