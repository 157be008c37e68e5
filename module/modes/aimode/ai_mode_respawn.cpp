// How players come back in the defence and tower modes: with lives of their own.
#include "character/character.h"
#include "modes/aimode/ai_mode_rule.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "shell/log_messages.h"
#include "shell/room_info.h"

#include <limits>

namespace {

constexpr int kLivesAboveMaximum = 2;  ///< that items may give

}  // namespace

void CGameRule_AIMode::BringBack(CRoundMgr& roundMgr, std::uint8_t player, RespawnInfo& record) {
    CCharacter* const character = record.GetCharacter();
    if (!character) return;
    record.m_bDead = false;
    // With no life left the respawn timer is set to kNoRespawn, the state in which
    // UpdatePlayerRespawn turns to the revive countdown. A negative count is raised to 0.
    if (character->m_nBaseLife <= 0) {
        roundMgr.SetTimeToRespawn(player, kNoRespawn, CRoundMgr::kRespawnTimeFixed);
        character->m_nBaseLife = 0;
    }
    character->Respawn(false, 0, -1);
    StartBuyTime(roundMgr, player);
    record.m_bInRound = true;
    PrintLogMsg(kLogRespawns, character->GetName());
}

bool CGameRule_AIMode::HasGivenUp(CRoundMgr& roundMgr, std::uint8_t player, RespawnInfo& record) {
    constexpr float kGameIsOver = std::numeric_limits<float>::lowest();  // until the countdown is set anew
    if (record.m_fReviveCountdown > kNoRespawn) return false;
    // The lowest float marks a result already given, so OnPlayerGameEnd runs once. The mark
    // survives the ticking in UpdatePlayerRespawn: taking a frame's seconds from so large a number
    // rounds back to the same number.
    if (record.m_fReviveCountdown != kGameIsOver) {
        record.m_fReviveCountdown = kGameIsOver;
        roundMgr.OnPlayerGameEnd(player);
    }
    return true;
}

void CGameRule_AIMode::OnSecondCountdown(std::span<RespawnInfo> records, CRoundMgr& roundMgr, std::uint8_t player) {
    RespawnInfo& record = records[player];
    // HasGivenUp must come first, because its mark is also below 0 and would otherwise bring him
    // back.
    if (!HasGivenUp(roundMgr, player, record) && record.m_fReviveCountdown <= 0) BringBack(roundMgr, player, record);
}

void CGameRule_AIMode::UpdatePlayerRespawn(std::span<RespawnInfo> records, CRoundMgr& roundMgr, float seconds) {
    for (std::uint8_t slot = 0; slot < records.size(); ++slot) {
        RespawnInfo& record = records[slot];
        if (TickRespawnTime(record, seconds)) BringBack(roundMgr, slot, record);
        // Applies in every update, to the living as well: with a maximum of 5 he can keep at most
        // 7.
        if (CCharacter* const character = record.GetCharacter())
            LimitLives(*character, character->m_nMaxBaseLife + kLivesAboveMaximum);
        // Only a waiting player without a respawn time goes on to the revive countdown; the others
        // depend on TickRespawnTime above.
        if (!record.WaitsForRespawn() || record.m_fTimeToRespawn != kNoRespawn) continue;
        TickSecondCountdown(record.m_fReviveCountdown, seconds);
        OnSecondCountdown(records, roundMgr, slot);
    }
}
