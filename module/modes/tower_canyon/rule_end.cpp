// The end of a match, and its report.
#include "character/character_mgr.h"
#include "modes/tower_canyon/player.h"
#include "modes/tower_canyon/rule.h"
#include "protocol/game_end.h"
#include "rules/ai_levels.h"
#include "rules/game_end_record.h"
#include "rules/participants.h"
#include "rules/resume.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/room_info.h"

#include <algorithm>
#include <cstring>

namespace {

/// All zero, without the marks that other reports begin with.
std::unique_ptr<GAMEPROTO_SS_GAMEEND> NewEmptyReport() {
    auto report = NewGameEndReport();
    // Only the GameEndImage part is wiped. Whatever the fill functions don't touch goes out as
    // zero.
    std::memset(static_cast<void*>(static_cast<GameEndImage*>(report.get())), 0, sizeof(GameEndImage));
    return report;
}

/// Of what the other modes report, only this.
void CopyPlayer(const GameEndImage& from, GameEndImage& to, int slot) {
    using Image = GameEndImage;
    // A field that isn't named here keeps what the report already has, so a new one must be added
    // to this list to reach it.
    CopySlot(to, from, slot, &Image::m_Name, &Image::m_nKills, &Image::m_nDeaths, &Image::m_nHeadDeaths,
             &Image::m_nHeadKills, &Image::m_nRoundsWon, &Image::m_nRoundsSurvived, &Image::m_nUserNumber,
             &Image::m_Text3, &Image::m_nValue7, &Image::m_nShotCount, &Image::m_nGroupKills, &Image::m_nGroupHeadKills,
             &Image::m_nDamageGiven, &Image::m_nScore35, &Image::m_nStreakKills, &Image::m_nShotsHit,
             &Image::m_nLongStreaks, &Image::m_nResult6, &Image::m_nAccuracy, &Image::m_nClientItem, &Image::m_nItem,
             &Image::m_nItemSerial, &Image::m_nItemExtra, &Image::m_nAIReward, &Image::m_nAIRounds, &Image::m_nRunKills,
             &Image::m_nScore43, &Image::m_nPlayTime, &Image::m_WeaponUse, &Image::m_nEP, &Image::m_nBasicEP,
             &Image::m_nGP);
}

/// What only these modes report.
void FillFinds(GameEndImage& report, int slot) {
    const auto* const player = dynamic_cast<const CAI3Base_PlayerController*>(FindReportedCharacter(slot));
    // Without a character of this class the finds stay as they are, zero in a fresh report.
    if (!player) return;
    report.m_nBossKills[slot] = player->m_nBossKills;
    std::ranges::copy(player->m_anGradedBox, report.m_nGradedBox[slot].begin());
    std::ranges::copy(player->m_anChanceBox, report.m_bChanceBox[slot].begin());
    report.m_nExtraChance[slot] = player->m_anExtraChance;
    if (!player->IsComputerPlayer()) report.m_nRevives[slot] = static_cast<std::uint8_t>(player->m_nFuncItemUses);
    report.m_nDefenceWeaponUses[slot] = static_cast<std::uint8_t>(player->m_nDefenceWeaponUses);
}

void FillSlot(GameEndImage& report, GameEndImage& usual, int slot) {
    // Set before the check, so that an unused slot goes out with -1 and not with the 0 of the
    // wiped report. CopyPlayer() overwrites it for the others.
    report.m_nUserNumber[slot] = -1;
    const UserInfo& user = *GetUserInfoSlot(slot);
    // A slot without a character is still reported as long as there is a resume record for it.
    if (!user.bInUse || (!FindReportedCharacter(slot) && !FindResumeRecord(slot))) return;
    FillReportSlot(usual, slot);
    // FillReportSlot() fills the usual report in full; this takes over only the fields that these
    // modes send.
    CopyPlayer(usual, report, slot);
    report.m_nTeam[slot] = kPlayerTeam;
    FillFinds(report, slot);
}

std::uint16_t CountClearedLevels(int levels) {
    // The counter is one ahead of the level that is played: at 6 of ten levels this gives 5, and
    // after the win, at 11, it gives 10. The inner max keeps the upper bound from falling below 0,
    // which std::clamp doesn't allow.
    return static_cast<std::uint16_t>(std::clamp(GetRoomInfo()->nAILevel - 1, 0, std::max(levels, 0)));
}

}  // namespace

void CAI3Base_GameRule::FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) {
    for (int slot = 0; slot < kMaxPlayers; ++slot)
        if (GetPresentUser(slot)) FillFinds(report, slot);
    // The win is decided only when the next level is asked for. If everybody leaves between the
    // last kill and that moment, IsLastLevelOver() still makes it a win.
    if (!m_End.IsWon() && !IsLastLevelOver()) return;
    report.m_nOutcome = report.m_nAIResultFlags = 1;
    report.m_nAILevel = CountClearedLevels(m_nMaxRound);
}

void CAI3Base_GameRule::EndGame() {
    if (IsLastLevelOver()) m_End.Decide(kPlayerTeam);  // its end may still be waited for
    // An undecided match ends here only while a defeat is waited for; any other call during play
    // has no effect.
    if (m_End.IsOver() || (m_End.IsPlayed() && !m_fDefeatWait) || !g_pRoundMgr) return;
    if (g_pRoundMgr->m_bHostExitReqSent) return;  // another server reports it
    // A win decided before must outlast this call, since the winner is read only afterwards.
    m_End.Decide(kMonsterTeam);                   // who was still waited for hasn't come back
    // Closed before anything is sent, so that the updates stop and a second call goes no further
    // than the check above.
    m_End.Close();
    if (g_pServer->TimeScale()) StopTimeLapse();
    g_pRoundMgr->EndRound({.m_nRoundWinner = m_End.GetWinner()});
    if (m_End.IsWon()) g_pRoundMgr->m_EPMgr.CalcEventEP(-1, kEPLevelWin);  // everybody who is there
    const auto report = NewEmptyReport();
    FillAI3GameEndRecord(*report);
    WritePlayTime(*report);
    SendGameEndToClients(*report);
    SendGameEndToServerApp(*report);
}

void CAI3Base_GameRule::FillAI3GameEndRecord(GAMEPROTO_SS_GAMEEND& report) {
    ForEachPerson<CAI3Base_PlayerController>(PlaysInMatch,
                                             [](CAI3Base_PlayerController& player) { player.SendDamageChart(); });
    report.m_nAILevel = CountClearedLevels(m_nMaxRound);
    report.m_nCharacterCount = static_cast<std::uint8_t>(g_pCharacterMgr->GetCharacterCount());
    // One scratch report serves all slots, as each slot fills and reads only its own place in it.
    const auto usual = NewEmptyReport();
    for (int slot = 0; slot < kMaxPlayers; ++slot) FillSlot(report, *usual, slot);
    // Has to follow the loop, which copies shot counts into the report.
    ClearReportedShots(report);
    report.m_nDefenceWeapons = m_anDefenceWeapons;
    report.m_nOutcome = report.m_nAIResultFlags = m_End.IsWon();
    report.m_nAIStatCounter = g_pRoundMgr->m_anAIStatCounter;
}

/// How long the last level has taken, if they got there.
void CAI3Base_GameRule::WritePlayTime(GAMEPROTO_SS_GAMEEND& report) const {
    report.m_AISection[0].m_nNumber = 0;
    // Without a start the duration stays 0, from the wiped report.
    if (m_nLastLevelStart) report.m_AISection[0].m_nDuration = g_pServer->Milliseconds() - *m_nLastLevelStart;
}
