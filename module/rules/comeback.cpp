#include "rules/comeback.h"

#include "character/character.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/room_info.h"

#include <map>

namespace {

struct LeftUser {
    std::uint32_t m_nConfirmedDrops = 0;
    float m_fUnpaidTime = 0;  ///< seconds that he had played, where only the end of the match pays for them
};

constexpr int kNobody = -1;         ///< several test clients can have this number
std::map<int, LeftUser> s_Leavers;  ///< by user number

}  // namespace

void RememberLeaver(const CCharacter& character) {
    UserInfo* const user = GetUserInfoSlot(character.tCharacterIndex);
    if (!g_pRoundMgr || !user || user->nUserNumber == kNobody) return;
    const float now = g_pRoundMgr->GetMatchTime();
    const int gameType = GetGameType();
    const bool paysAtTheEnd = IsWaveGameType(gameType) || IsOneOf(gameType, kGameTypeSpy, kGameTypeVazu6);
    s_Leavers[user->nUserNumber] = {.m_nConfirmedDrops = character.m_nConfirmedDrops,
                                    .m_fUnpaidTime = paysAtTheEnd ? now - user->fJoinTime : 0};
    if (IsAIGameType(gameType)) user->fJoinTime = now;  // he has been paid for it, also when he is the last to leave
    user->tItem = character.m_aInventory;
    for (OwnedItem& item : user->tItem) item.nUses = 0;  // that much is reported
}

bool HasBeenHere(int userNumber) { return s_Leavers.contains(userNumber); }

void WelcomeBack(CCharacter& character) {
    if (!g_pRoundMgr) return;
    UserInfo& user = *GetUserInfoSlot(character.tCharacterIndex);
    const auto left = s_Leavers.find(user.nUserNumber);
    if (left == s_Leavers.end()) return;
    user.fJoinTime = g_pRoundMgr->GetMatchTime() - left->second.m_fUnpaidTime;
    character.m_nConfirmedDrops = left->second.m_nConfirmedDrops;
}

void ForgetLeavers() { s_Leavers.clear(); }
