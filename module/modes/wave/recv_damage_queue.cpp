/*
 * Remembers the recent hits on its owner and divides the experience for his death among the
 * attackers. AddDamage appends entries with their times; OnOwnerKilled picks the path for a player
 * or a Wave soldier, SumUp drops old hits and merges the others by attacker, and GiveExp hands
 * each share to WaveMutator. The queue is then emptied for the next life. Outside Wave game types
 * nothing is recorded or credited.
 */
#include "modes/wave/recv_damage_queue.h"

#include "character/character_mgr.h"
#include "modes/wave/mutator.h"
#include "modes/wave/replication.h"
#include "modes/wave/soldiers/soldier.h"
#include "player/player_obj.h"
#include "protocol/damage.h"
#include "rules/player_records.h"
#include "rules/rule_hooks.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>
#include <numeric>
#include <utility>

namespace {

/// Seconds in which a hit counts for the death.
float GetWindow(HOBJECT owner) {
    // Stays 0 if the script sets no value; then only hits of the same millisecond count.
    float seconds = 0;
    GetScriptFloat(IsAIServerObject(owner) ? "KillAI_DamageDistribute_Time" : "KillPlayer_DamageDistribute_Time",
                   seconds);
    return seconds;
}

bool IsWithin(float window, std::uint32_t then, std::uint32_t now) {
    // The unsigned difference stays right when the millisecond counter wraps: from 0xFFFFFF00 to
    // 0x00000100 it is 512, or 0.512 seconds.
    return static_cast<double>(now - then) * 0.001 <= window;
}

struct Credit {
    HOBJECT m_hKiller;
    WaveVictim m_Victim = kWaveVictimPlayer;
    int m_nVictimTeam = 0;
    int m_nVictimLevel = 0;
};

template <class Shares>
void GiveExp(const Shares& shares, const Credit& credit) {
    // Adds up all shares, also those of attackers who earn nothing. If a player did 60 and a tower
    // 40, he gets 0.6; the tower's part goes to nobody.
    const int total = std::accumulate(shares.begin(), shares.end(), 0,
                                      [](int sum, const auto& share) { return sum + share.m_nAmount; });
    for (const auto& share : shares) {
        const PlayerReplicationInfo* const player = FindPlayerReplicationInfo(share.m_hAttacker);
        CCharacter* const character = g_pCharacterMgr->GetCharacterByHandle(share.m_hAttacker);
        // Earning takes a record, a character and a team other than the victim's.
        if (!player || !character || player->m_TeamIndex == credit.m_nVictimTeam) continue;
        const float part = total > 0 ? static_cast<float>(share.m_nAmount) / static_cast<float>(total) : 0;
        // The killer is paid only as one of the shares: if he has no hit left within the window,
        // he gets nothing here.
        WaveMutator::GetInstance().GiveExp(character, part, share.m_hAttacker == credit.m_hKiller, credit.m_Victim,
                                           credit.m_nVictimLevel);
    }
}

template <class Shares>
void SendAssists(const Shares& shares, HOBJECT killer, const CCharacter& victim) {
    for (const auto& share : shares) {
        if (share.m_hAttacker == killer) continue;
        const auto* const player = dynamic_cast<CPlayerObj*>(g_pCharacterMgr->GetCharacterByHandle(share.m_hAttacker));
        // Soldiers and players without a client get no message.
        if (!player || !player->m_hClient) continue;
        SendToClient(Pack(MSG_SC_ASSIST_INFO, GAMEPROTO_SC_ASSIST_INFO{.m_nPlayer = player->tCharacterIndex,
                                                                       .m_nVictim = victim.tCharacterIndex}),
                     player->m_hClient);
    }
}

}  // namespace

void WaveRecvDamageQueue::AddDamage(HOBJECT attacker, int amount) {
    if (attacker == m_hOwner || !IsWaveGameType()) return;
    const std::uint32_t now = g_pServer->Milliseconds();
    DropOldEntries(now);
    m_Entries.push_back({attacker, amount, now});
    // A hit without an attacker is still an entry and weighs in the total, but does not displace
    // the last known attacker.
    if (attacker) m_hLastAttacker = attacker;
}

void WaveRecvDamageQueue::DropOldEntries(std::uint32_t now) {
    const float window = GetWindow(m_hOwner);
    // Entries are in order of time, so all before the first one within the window are too old. If
    // none is within it, the search ends at the end and all are erased.
    m_Entries.erase(m_Entries.begin(), std::ranges::find_if(m_Entries, [&](const Entry& entry) {
                        return IsWithin(window, entry.m_nTime, now);
                    }));
}

std::vector<WaveRecvDamageQueue::Share> WaveRecvDamageQueue::SumUp(std::uint32_t now) {
    DropOldEntries(now);
    std::vector<Share> shares;
    for (const Entry& entry : m_Entries) {
        // Joins several hits of one attacker: 30, 20 by another and 10 more by the first become
        // shares of 40 and 20.
        const auto share = std::ranges::find(shares, entry.m_hAttacker, &Share::m_hAttacker);
        if (share != shares.end())
            share->m_nAmount += entry.m_nAmount;
        else
            shares.push_back({entry.m_hAttacker, entry.m_nAmount});
    }
    return shares;
}

bool WaveRecvDamageQueue::OnOwnerKilled(CCharacter* killer, CCharacter* victim) {
    if (!victim || victim->m_hObject != m_hOwner || !IsWaveGameType()) return false;
    if (!victim->m_bAIObject) {
        CreditPlayerKill(killer, *victim);
    } else if (const auto* const soldier = dynamic_cast<AIServerObject_Wave*>(victim)) {
        CreditSoldierKill(killer, soldier->m_nTeam);
    } else {
        // Another kind of AI character earns nobody anything, and its entries stay.
        return false;
    }
    // Also reached after a kill within the team, so these hits cannot count towards a later death.
    m_Entries.clear();
    m_hLastAttacker = {};
    return true;
}

void WaveRecvDamageQueue::CreditPlayerKill(CCharacter* killer, CCharacter& victim) {
    // A death without a killer gives kNoTeam, so those who hurt the victim before are still paid
    // unless he has no team either.
    const std::uint8_t killerTeam = killer ? GetTeamRecordOfCharacter(killer) : kNoTeam;
    if (killerTeam == GetTeamRecordOfCharacter(&victim)) return;  // nobody earns anything
    const std::vector<Share> shares = SumUp(g_pServer->Milliseconds());
    const HOBJECT killerObject = killer ? killer->m_hObject : HOBJECT{};
    SendAssists(shares, killerObject, victim);
    const PlayerReplicationInfo* const player = FindPlayerReplicationInfo(victim.m_hObject);
    GiveExp(shares, {.m_hKiller = killerObject,
                     .m_Victim = kWaveVictimPlayer,
                     .m_nVictimTeam = GetReplicatedTeamIndex(victim.m_hObject),
                     .m_nVictimLevel = player ? player->m_Level : 0});
}

void WaveRecvDamageQueue::CreditSoldierKill(const CCharacter* killer, int team) {
    // Without a killer the last known attacker is taken for him and gets the full value, provided
    // that he still has a hit within the window.
    GiveExp(SumUp(g_pServer->Milliseconds()), {.m_hKiller = killer ? killer->m_hObject : m_hLastAttacker,
                                               .m_Victim = kWaveVictimSoldier,
                                               .m_nVictimTeam = team});
}
