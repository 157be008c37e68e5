#include "bots/rewards.h"

#include "character/find_character.h"
#include "protocol/game_end.h"
#include "shell/numbers.h"
#include "shell/room_info.h"

void CutBotMatchRewards(GAMEPROTO_SS_GAMEEND& report, double factor) {
    constexpr int kFirstRankCut = 11;  // 1 is the highest
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        const UserInfo* const user = GetUserInfoSlot(slot);
        if (!user || !user->bInUse || user->nRank < kFirstRankCut || !GetCharacterInSlot(slot)) continue;
        for (std::int16_t* const reward : {&report.m_nEP[slot], &report.m_nGP[slot]})
            *reward = static_cast<std::int16_t>(TruncateToInt32(*reward * factor));
    }
}
