// What a player books of his kills beside what every fighter does.

#include "character/damage_types.h"
#include "player/player_obj.h"
#include "protocol/player_health.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/senders.h"

namespace {

// Keeps several counts of a player's kills. CountKill lets the base class book first, then settles
// energy steals, the team table and the kills per bag from the same record. The ghost match count
// and the weapon records have entries of their own, which it doesn't call itself.
constexpr int kMostEnergySteals = 3;

constexpr float kGhostKillTime = 60;               // seconds
constexpr float kGhostKillDistance = 2320 * 2320;  // squared

}  // namespace

void CPlayerObj::CountKill(const KillRecord& kill) {
    CCharacter::CountKill(kill);
    UpdateEnergyStealCount(kill);
    SendAIScore();
    if (g_pRoundMgr) {
        CRoundTeamTable& teams = g_pRoundMgr->m_TeamTable;
        const std::uint8_t team = teams.GetTeamOfPlayer(tCharacterIndex);
        // The team is the killer's, not the victim's. A kill with points skips the tests for AI
        // modes and team kills.
        if (kill.m_bPoints) {
            teams.AddRoundDeaths(team, kill.m_nPoints);
        } else if (!IsAIGameType(GetGameType()) && !kill.m_bTeamKill) {
            teams.AddRoundDeath(team);
        }
    }
    if (IsOneOf(GetGameType(), kGameTypeSuperSoldierTD, kGameTypeSuperSoldierTM) && m_nBag >= 0 && m_nBag < kBagCount)
        ++m_anBagKills[m_nBag];
}

void CPlayerObj::UpdateEnergyStealCount(const KillRecord& kill) {
    // Read before any change: three buffed kills lead from 0 to 3, a fourth changes nothing, and a
    // kill by energy release then resets to 0. Below 3, a release counts as any other kill.
    const bool isFull = m_nEnergySteals >= kMostEnergySteals;
    if (isFull && (kill.m_nDamageType == kDamageEnergyRelease || kill.m_nAttackKind == kEnergyReleaseAttack)) {
        m_nEnergySteals = 0;
    } else if (!isFull && kill.m_bVVIPBuff) {
        ++m_nEnergySteals;
    } else {
        return;
    }
    BroadcastEnergyStealCount();
}

void CPlayerObj::BroadcastEnergyStealCount() {
    SendToClient(Pack(MSG_SC_SET_ENERGY_STEAL_CNT,
                      GAMEPROTO_SC_SET_ENERGY_STEAL_CNT{.m_nPlayer = tCharacterIndex, .m_nCount = m_nEnergySteals}),
                 {});
}

void CPlayerObj::CountGhostMatchKill(CCharacter* victim) {
    // A fury ghost must kill before 60 seconds of the round have passed; anyone else from farther
    // than 2320, which needs a victim. Exactly 60 or 2320 doesn't count.
    const bool counts = m_bFuryGhost
                            ? g_pRoundMgr && g_pRoundMgr->m_fRoundPlayTime < kGhostKillTime
                            : victim && VectorDistanceSqr(GetPosition(), victim->GetPosition()) > kGhostKillDistance;
    m_nGhostMatchKills += counts;
}

void CPlayerObj::SetWeaponKillRecords(const WeaponKillRecords& records) { m_WeaponKills = records; }

void CPlayerObj::AddWeaponKill(int bag) {
    if (bag >= 0 && bag < kBagCount) ++m_WeaponKills[bag][0].nKills;
}
