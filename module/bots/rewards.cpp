/*
 * Multiplies experience and game points in the end report by a factor where the slot's user has a
 * rank number of 11 or more and a character is present.
 */
#include "bots/rewards.h"

#include "character/find_character.h"
#include "protocol/game_end.h"
#include "shell/numbers.h"
#include "shell/room_info.h"

namespace {

bool IsCutFor(const UserInfo* user) {
    constexpr int kFirstRankCut = 11;  // 1 is the highest
    return user && user->bInUse && user->nRank >= kFirstRankCut;
}

template <class Points>
void Cut(Points& points, double factor) {
    // The fraction is dropped: 99 points at 0.025 give 2.475, so 2 remain.
    points = static_cast<Points>(TruncateToInt32(points * factor));
}

}  // namespace

void CutBotMatchRewards(GAMEPROTO_SS_GAMEEND& report, double factor) {
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        if (!IsCutFor(GetUserInfoSlot(slot)) || !GetCharacterInSlot(slot)) continue;
        Cut(report.m_nEP[slot], factor);
        Cut(report.m_nGP[slot], factor);
    }
}
