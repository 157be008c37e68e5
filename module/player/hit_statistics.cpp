// What a player has done to whom in this life.

#include "data/item_bute.h"
#include "data/nano_character_bute.h"
#include "player/life_notices.h"
#include "player/player_obj.h"
#include "protocol/damage.h"
#include "protocol/items.h"
#include "protocol/nano.h"
#include "rules/round_mgr.h"
#include "shell/capped_sum.h"
#include "shell/globals.h"

#include <algorithm>
#include <limits>

namespace {

// The limit for the total on one victim, not for a single hit; Add compares it after summing.
constexpr int kMarkedDamage = 100;  // more than a life: something has softened the hits
constexpr int kFullHealth = 100;

/// Hits with the weapon of the clawed mutant.
bool IsUncounted(const HitReport& hit) {
    // Every hit counts in the other game types, and also when the table has no row for the mutant.
    if (GetGameType() != kGameTypeNano3) return false;
    const NanoCharacterBute* const nano = GetNanoCharacterBute(kNanoClawed);
    return nano && nano->NanoSkillWeaponIndex == hit.m_nWeaponId;
}

// Takes the victim's record out of the list, or starts a new one, and hands back a copy. RecordHit
// has to insert it again at the front; that keeps the list ordered from the latest victim to the
// one longest left alone.
HitRecord TakeRecord(CPlayerObj& player, const HitReport& hit) {
    auto& records = player.m_HitRecords;
    // At most 13 characters, which leaves the last byte of m_szName for the terminating zero. The
    // cut comes before the search because stored names are cut, too: a longer name would never
    // match its own record.
    const std::string_view name = hit.m_Name.substr(0, sizeof(HitStatistics::m_szName) - 1);
    const auto found = std::ranges::find_if(records, [&](const HitRecord& record) {
        return record.m_nVictimDeaths == hit.m_nVictimDeaths && record.m_Statistics.m_szName == name;
    });
    HitRecord record{.m_nVictimDeaths = hit.m_nVictimDeaths};
    if (found != records.end()) {
        // Copied before the erase, which makes the iterator invalid.
        record = *found;
        records.erase(found);
        return record;
    }
    // A full list gives up its last entry, the victim who has gone longest without a hit, to make
    // room for the insert in RecordHit.
    if (records.size() == records.capacity()) records.pop_back();
    std::ranges::copy(name, record.m_Statistics.m_szName);
    return record;
}

// Damage and kills add up over the record; weapon, node, kill flag and marker describe the latest
// hit only.
void Add(HitStatistics& statistics, const HitReport& hit) {
    // The sum is held at 32767: 32700 and 100 more would otherwise turn negative in 16 bits.
    statistics.m_nDamage = static_cast<std::int16_t>(
        std::min<int>(CappedSum(statistics.m_nDamage, hit.m_nDamage), std::numeric_limits<std::int16_t>::max()));
    statistics.m_bKilled = hit.m_bKilled;
    statistics.m_nWeaponId = hit.m_nWeaponId;
    statistics.m_nHitNode = hit.m_nHitNode;
    statistics.m_nItemMarker = -1;
    if (hit.m_bKilled) ++statistics.m_nKills;
    // Without a victim the rank keeps what an earlier hit has written, and the marker stays at -1.
    if (!hit.m_pVictim) return;
    if (const UserInfo* const user = GetPresentUser(hit.m_pVictim->tCharacterIndex)) statistics.m_nRank = user->nRank;
    // Hits of 60 and 50 make 110 and are looked into, a first hit of 100 is not. Either item
    // yields the same marker.
    if (statistics.m_nDamage > kMarkedDamage &&
        (hit.m_pVictim->FindInventoryEntry(kUseBoost) || hit.m_pVictim->FindInventoryEntry(kUseKillHeal)))
        statistics.m_nItemMarker = kUseBoost;
}

/// With the right item a kill gives back a part of the damage that was done.
void HealForKill(CPlayerObj& player, int damage) {
    // Besides sparing the dead, this keeps the upper bound of the clamp below at 1 or more, as
    // std::clamp needs.
    if (player.m_nHealth <= 0 || player.m_nHealth >= kFullHealth) return;
    const ItemBute* const item = player.GetInventoryItemBute(kUseKillHeal);
    if (!item) return;
    // The effect value is a percentage: 25 of 120 damage gives 30. At 90 health only 10 of these
    // are added, and a share below 1 still heals 1.
    const int share = TruncateToInt32(item->GetEffectValue() / 100.0 * damage);
    const int heal = std::clamp(share, 1, kFullHealth - player.m_nHealth);
    player.m_nHealth += heal;
    player.SendPlayerInfoToObservers();
    player.SendThirdPlayerHpToAll();
    GAMEPROTO_SC_APPLY_FUNCITEMEFFECT_ACK notice{.m_nUseKind = kUseKillHeal, .m_fAmount = static_cast<float>(heal)};
    g_pServer->SendToClient(Pack(MSG_SC_APPLY_FUNCITEMEFFECT_ACK, notice), player.m_hClient, Delivery::Guaranteed);
}

}  // namespace

void CPlayerObj::RecordHit(const HitReport& hit) {
    if (IsUncounted(hit)) return;
    HitRecord record = TakeRecord(*this, hit);
    Add(record.m_Statistics, hit);
    // Needs the sum that Add has just made: the heal is measured by all damage to this victim in
    // his present life, not by the killing hit alone.
    if (hit.m_bKilled) HealForKill(*this, record.m_Statistics.m_nDamage);
    m_HitRecords.insert(m_HitRecords.begin(), record);

    // While he lives in a running round, nothing is sent here. Hits that land after his death,
    // such as from a grenade still in flight, refresh what he already sees.
    if (!m_bAlive || !g_pRoundMgr || !g_pRoundMgr->GetRoundInProgressFlag()) SendHitStatistics(*this);
    m_nDamageDealt = CappedSum(m_nDamageDealt, hit.m_nDamage);
}

// Empties the list only; m_nDamageDealt keeps its sum.
void CPlayerObj::ClearHitRecords() { m_HitRecords.clear(); }

void SendHitStatistics(const CPlayerObj& player) {
    GAMEPROTO_SC_HITINFO notice;
    player.GetResultStats(notice.m_Hits, notice.m_fAccuracy, notice.m_fKillPercentage, notice.m_nCounter);
    g_pServer->SendToClient(Pack(MSG_SC_HITINFO, notice), player.m_hClient, Delivery::Guaranteed);
}

// Copies the records from the latest on, as many as fit into out; entries beyond them keep what
// the caller put there.
void CPlayerObj::GetResultStats(std::span<HitStatistics> out, float& accuracy, float& percentage, int& counter) const {
    const auto percent = [](int part, int whole) {
        // 4 hits with 3 bullets would be 133 percent and are shown as 100. Without any shots or
        // kills the result is 0.
        return whole > 0 ? static_cast<float>(std::min(part * 100.0 / whole, 100.0)) : 0.0f;  // one bullet can hit two
    };
    // A death match counts the head kills of all lives, all others those of one.
    const int kills = GetGameType() == kGameTypeDeathMatch ? m_tScore[kScoreKills] : static_cast<int>(m_nLifeKills);
    accuracy = percent(GetShotsHit(), GetShotsFired());
    percentage = percent(GetMatchCounterE(), kills);
    counter = GetMatchCounterD();
    const std::size_t count = std::min(out.size(), m_HitRecords.size());
    std::transform(m_HitRecords.begin(), m_HitRecords.begin() + count, out.begin(),
                   [](const HitRecord& record) { return record.m_Statistics; });
}
