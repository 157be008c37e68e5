// Who is the ace: the best player of the round, whom only somebody better replaces.

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "modes/wave/replication.h"
#include "player/player_obj.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"

namespace {

/// Assists in the Wave modes. They don't count unless both players have a record. In the tagging mode, whom each has
/// brought down or helped up.
int CompareAssists(const CCharacter& a, const CCharacter& b) {
    if (GetGameType() == kGameTypeTagging) return a.m_tScore[kScoreMode] - b.m_tScore[kScoreMode];
    if (!IsWaveGameType(GetGameType())) return 0;
    const PlayerReplicationInfo* const info = FindPlayerReplicationInfo(a.m_hObject);
    const PlayerReplicationInfo* const other = FindPlayerReplicationInfo(b.m_hObject);
    return info && other ? info->m_nAssists - other->m_nAssists : 0;
}

/// In the tagging mode it doesn't count.
int CompareDamage(const CCharacter& a, const CCharacter& b) {
    return GetGameType() == kGameTypeTagging ? 0 : a.m_tScore[kScoreDamageGiven] - b.m_tScore[kScoreDamageGiven];
}

/// The first difference decides; equals aren't better.
bool IsBetter(const CCharacter& a, const CCharacter& b) {
    int difference = a.m_tScore[kScoreKills] - b.m_tScore[kScoreKills];
    if (difference == 0) difference = CompareAssists(a, b);
    if (difference == 0) difference = b.m_tScore[kScoreDeaths] - a.m_tScore[kScoreDeaths];
    if (difference == 0) difference = CompareDamage(a, b);
    if (difference == 0) difference = a.m_nHealth - b.m_nHealth;
    return difference > 0;
}

}  // namespace

int CPlayerObj::SelectAceUser() {
    if (!g_pRoundMgr) return -1;
    const CCharacter* best = nullptr;
    const CCharacter* ace = nullptr;
    for (const CCharacter* const character : g_pCharacterMgr->GetSlots()) {
        if (!character || !PlaysInMatch(character->tCharacterIndex)) continue;
        if (g_pRoundMgr->m_nAceUser != -1 && GetUserNumberOfCharacter(character) == g_pRoundMgr->m_nAceUser)
            ace = character;
        if (!best || IsBetter(*character, *best)) best = character;
    }
    if (best && best->m_tScore[kScoreKills] >= 1 && (!ace || IsBetter(*best, *ace)))
        g_pRoundMgr->SetSyncValue173(GetUserNumberOfCharacter(best));
    return g_pRoundMgr->m_nAceUser;
}
