#include "rules/comeback.h"

#include "character/character.h"
#include "player/function_items.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/room_info.h"

#include <map>
#include <optional>

namespace {

/// Of matches against monsters.
struct LeftLives {
    int m_nBaseLife = 0, m_nSecondLife = 0, m_nExtraLife = 0, m_nBaseLivesUsed = 0;
    bool m_bOver = false;          ///< he was dead for good, unless somebody revives him:
    float m_fReviveCountdown = 0;  ///< seconds that are left for it
};

struct LeftUser {
    std::optional<LeftLives> m_Lives;
    std::uint16_t m_nGameMoney = 0;
    std::uint32_t m_nConfirmedDrops = 0;
    float m_fUnpaidTime = 0;  ///< seconds that he had played, where only the end of the match pays for them
};

constexpr int kNobody = -1;         ///< several test clients can have this number
std::map<int, LeftUser> s_Leavers;  ///< by user number

/// `wasOver` when he had come back without a life. Who hasn't lived yet may wait with none in stock.
LeftLives DescribeLives(const CCharacter& character, bool wasOver) {
    const RespawnInfo& record = g_pRoundMgr->m_RespawnInfo[character.tCharacterIndex];
    return {.m_nBaseLife = character.m_nBaseLife,
            .m_nSecondLife = character.m_nSecondLife,
            .m_nExtraLife = character.m_nExtraLife,
            .m_nBaseLivesUsed = character.m_nBaseLivesUsed,
            .m_bOver = !character.m_bAlive && IsOutOfLives(record) && (record.m_bInRound || wasOver),
            .m_fReviveCountdown = record.m_fReviveCountdown};
}

void GiveBackLives(CCharacter& character, const LeftLives& lives) {
    character.m_nBaseLife = lives.m_nBaseLife;
    character.m_nSecondLife = lives.m_nSecondLife;
    character.m_nExtraLife = lives.m_nExtraLife;
    character.m_nBaseLivesUsed = lives.m_nBaseLivesUsed;
    if (!lives.m_bOver) return;
    g_pRoundMgr->SetTimeToRespawn(character.tCharacterIndex, kNoRespawn, CRoundMgr::kRespawnTimeFixed);
    g_pRoundMgr->m_RespawnInfo[character.tCharacterIndex].m_fReviveCountdown = lives.m_fReviveCountdown;
}

}  // namespace

void RememberLeaver(const CCharacter& character) {
    UserInfo* const user = GetUserInfoSlot(character.tCharacterIndex);
    if (!g_pRoundMgr || !user || user->nUserNumber == kNobody) return;
    const float now = g_pRoundMgr->GetMatchTime();
    const int gameType = GetGameType();
    const bool paysAtTheEnd = IsWaveGameType(gameType) || IsOneOf(gameType, kGameTypeSpy, kGameTypeVazu6);
    const bool wasOver = HasDiedForGood(user->nUserNumber);
    LeftUser& left = s_Leavers[user->nUserNumber];
    left = {.m_nGameMoney = character.m_nGameMoney,
            .m_nConfirmedDrops = character.m_nConfirmedDrops,
            .m_fUnpaidTime = paysAtTheEnd ? now - user->fJoinTime : 0};
    if (IsAIGameType(gameType)) {
        left.m_Lives = DescribeLives(character, wasOver);
        user->fJoinTime = now;  // he has been paid for it, also when he is the last to leave
    }
    user->tItem = character.m_aInventory;
    for (OwnedItem& item : user->tItem) item.nUses = 0;  // that much is reported
}

bool HasBeenHere(int userNumber) { return s_Leavers.contains(userNumber); }

bool HasDiedForGood(int userNumber) {
    const auto left = s_Leavers.find(userNumber);
    return left != s_Leavers.end() && left->second.m_Lives && left->second.m_Lives->m_bOver;
}

void WelcomeBack(CCharacter& character) {
    if (!g_pRoundMgr) return;
    UserInfo& user = *GetUserInfoSlot(character.tCharacterIndex);
    const auto left = s_Leavers.find(user.nUserNumber);
    if (left == s_Leavers.end()) return;
    user.fJoinTime = g_pRoundMgr->GetMatchTime() - left->second.m_fUnpaidTime;
    character.m_nGameMoney = left->second.m_nGameMoney;
    character.m_nConfirmedDrops = left->second.m_nConfirmedDrops;
    if (left->second.m_Lives) GiveBackLives(character, *left->second.m_Lives);
}

void ForgetLeavers() { s_Leavers.clear(); }

void RenewLivesOfLeavers() {
    for (auto& [number, left] : s_Leavers) left.m_Lives.reset();
}
