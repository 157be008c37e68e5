// How players come back in the defence and tower modes: with lives of their own.
#include "character/character.h"
#include "rules/ai_mode_rule.h"
#include "rules/resume.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "shell/log.h"
#include "shell/room_info.h"

namespace {

constexpr int kLivesAboveMaximum = 2;  ///< that items may give

void BringBack(CRoundMgr& rounds, std::uint8_t slot, RespawnInfo& record, CCharacter& character) {
    record.m_bDead = false;
    // Without base lives the character still comes back this time. His timer is set to kNoRespawn,
    // which CountRespawnTime doesn't count down, and a negative number of lives becomes 0.
    if (character.m_nBaseLife <= 0) {
        rounds.SetTimeToRespawn(slot, kNoRespawn, CRoundMgr::kRespawnTimeFixed);
        character.m_nBaseLife = 0;
    }
    character.Respawn(false, 0, -1);
    StartBuyTime(rounds, slot);
    record.m_bInRound = true;
    PrintLogMsg(140, character.GetName());
}

void CountRespawnTime(CRoundMgr& rounds, std::uint8_t slot, RespawnInfo& record, float seconds) {
    // kNoRespawn is a marker, not a time, and must not have seconds taken off it.
    if (!record.WaitsForRespawn() || record.m_fTimeToRespawn == kNoRespawn) return;
    record.m_fTimeToRespawn -= seconds;
    if (record.m_fTimeToRespawn > 0) return;
    // A player with a resume record gets his earlier state back through ResumePlayer; BringBack is
    // for the others.
    if (ResumeRecord* const resumed = FindResumeRecord(slot))
        ResumePlayer(record, *resumed);
    else if (CCharacter* const character = record.GetCharacter())
        BringBack(rounds, slot, record, *character);
}

// With a maximum of 3, a count of 7 is cut to 5, while 5 stays. The log gets the number before and
// after.
void LimitLives(CCharacter* character) {
    if (!character || character->m_nBaseLife <= character->m_nMaxBaseLife + kLivesAboveMaximum) return;
    PrintLogMsg(141, character->GetName(), character->m_nBaseLife);
    character->m_nBaseLife = character->m_nMaxBaseLife + kLivesAboveMaximum;
    PrintLogMsg(142, character->GetName(), character->m_nBaseLife);
}

}  // namespace

void CGameRule_AIMode::UpdatePlayerRespawn(std::span<RespawnInfo> records, CRoundMgr& roundMgr, float seconds) {
    for (std::uint8_t slot = 0; slot < records.size(); ++slot) {
        RespawnInfo& record = records[slot];
        CountRespawnTime(roundMgr, slot, record, seconds);
        // Checked at each update for living and dead alike, wherever the lives came from.
        LimitLives(record.GetCharacter());
        // The revive countdown is only for those who wait without a respawn time; the others are
        // served by CountRespawnTime above.
        if (!record.WaitsForRespawn() || record.m_fTimeToRespawn != kNoRespawn) continue;
        TickSecondCountdown(record.m_fReviveCountdown, seconds);
        OnSecondCountdown(records, roundMgr, slot);
    }
}
