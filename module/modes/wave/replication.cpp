/*
 * Keeps a live record for each playing character beside a copy of what the clients were last told,
 * and broadcasts the differences. Game code changes the live records through the pointers it gets
 * here; the update then compares each record with the copy at the same index and sends one notice
 * per changed field. Both vectors sit in one registry, so whatever adds or removes a record must
 * do it in both at the same place. A new round replaces the records but carries the copies over,
 * because the clients still show the old values.
 */
#include "modes/wave/replication.h"

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "data/item_bute.h"
#include "rules/player_records.h"
#include "shell/globals.h"
#include "shell/map_kinds.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace {

// Leads every replication message and decides what follows the player's handle: nothing for
// kRemoved, a full record for kWholeRecord, one 16-bit value for the rest. The numbers are part of
// the protocol, so they can't be reordered.
enum Notice : std::uint16_t {
    kTeam = 0,
    kDeaths = 1,
    kLevel = 2,
    kExp = 3,
    kKills = 4,
    kRemoved = 5,
    kHealth = 6,
    kMaxHealth = 7,
    kTechCard = 8,
    kAssists = 9,
    kBombers = 10,
    kTurrets = 11,
    kWholeRecord = 12,
};

struct Registry {
    // Held by pointer so that a record keeps its address when the vector grows. A pointer handed
    // out is good until its player is removed or the registry is cleared or rebuilt.
    std::vector<std::unique_ptr<PlayerReplicationInfo>> m_Players;
    std::vector<PlayerReplicationInfo> m_Told;  // what the clients know of each, in the same order
    bool m_bActive = false;
};

Registry& GetRegistry() {
    static Registry registry;
    return registry;
}

// Gives an index instead of a pointer, because the same index also serves m_Told. An unknown
// player yields m_Players.size(), which callers must test before they use it.
std::size_t FindPlace(HOBJECT player) {
    const auto& players = GetRegistry().m_Players;
    const auto found = std::ranges::find(players, player, [](const auto& info) { return info->m_hPlayer; });
    return static_cast<std::size_t>(found - players.begin());
}

MessageWriter BeginNotice(Notice notice, HOBJECT player) {
    MessageWriter message = Pack(MSG_SC_PLAYER_REPLICATIONINFO);
    message.WriteBits(notice, 16);
    message.WriteObject(player);
    return message;
}

// Compares first and updates the copy together with the sending, so a value goes out once and then
// stays quiet until it changes again. The empty client handle addresses all clients.
template <class Value>
void TellChange(Notice notice, const PlayerReplicationInfo& player, Value now, Value& told) {
    if (now == told) return;
    told = now;
    MessageWriter message = BeginNotice(notice, player.m_hPlayer);
    message.WriteBits(static_cast<std::uint32_t>(now), 16);
    SendToClient(message, {});
}

// Order and widths are a contract with the reader. Team, level, card and turrets take 8 bits here,
// but 16 in their single notices. m_Told stays untouched, since only one client hears this and the
// others know no more than before.
void SendWholeRecord(const PlayerReplicationInfo& player, HCLIENT client) {
    MessageWriter message = BeginNotice(kWholeRecord, player.m_hPlayer);
    const auto write = [&](auto value, int bits) { message.WriteBits(static_cast<std::uint32_t>(value), bits); };
    write(player.m_TeamIndex, 8);
    write(player.m_Health, 16);
    write(player.m_MaxHealth, 16);
    write(player.m_DeathCount, 16);
    write(player.m_Level, 8);
    write(player.m_Exp, 16);
    write(player.m_KillCount, 16);
    write(player.m_TechCardType, 8);
    write(player.m_nAssists, 16);
    write(player.m_nBomberCount, 16);
    write(player.m_nTurrets, 8);
    SendToClient(message, client);
}

bool IsObserver(const CCharacter& character) {
    const UserInfo* const user = GetUserInfoSlot(character.tCharacterIndex);
    return user && user->bObserver;
}

/// Null for somebody who only watches.
PlayerReplicationInfo* AddPlayer(const CCharacter& character, int mapKind) {
    if (IsObserver(character)) return nullptr;
    Registry& registry = GetRegistry();
    // The copy starts with the defaults of the struct, so the next update announces just what
    // differs from them: start level 3 is sent, start level 1 is not. No search for an existing
    // record is made here; callers must know that there is none.
    registry.m_Told.push_back({.m_hPlayer = character.m_hObject});
    registry.m_Players.push_back(std::make_unique<PlayerReplicationInfo>(PlayerReplicationInfo{
        .m_hPlayer = character.m_hObject,
        .m_TeamIndex = static_cast<std::int8_t>(GetTeamRecordOfCharacter(&character)),
        .m_Health = character.m_nHealth,
        .m_MaxHealth = character.m_nHealth,
        .m_Level = GetStartLevel(mapKind),
    }));
    return registry.m_Players.back().get();
}

}  // namespace

PlayerReplicationInfo* FindPlayerReplicationInfo(HOBJECT player) {
    const auto& players = GetRegistry().m_Players;
    const std::size_t place = FindPlace(player);
    return place < players.size() ? players[place].get() : nullptr;
}

std::span<const std::unique_ptr<PlayerReplicationInfo>> GetPlayerReplicationInfos() { return GetRegistry().m_Players; }

void ForEachWavePlayer(const std::function<void(CCharacter&, PlayerReplicationInfo&)>& step) {
    for (CCharacter* const character : g_pCharacterMgr->GetSlots())
        if (PlayerReplicationInfo* const player = character ? FindPlayerReplicationInfo(character->m_hObject) : nullptr)
            step(*character, *player);
}

int GetStartLevel(int mapKind) { return mapKind == kMapKindOneWay ? 3 : 1; }

void RebuildReplicationRegistry(int mapKind) {
    // Taken out before the clearing, which would destroy the copies together with the records.
    const std::vector<PlayerReplicationInfo> known = std::move(GetRegistry().m_Told);
    ClearReplicationRegistry();
    // Has to follow the clearing, which also switches the registry off.
    GetRegistry().m_bActive = true;
    for (CCharacter* const character : g_pCharacterMgr->GetSlots()) {
        if (!character) continue;
        PlayerReplicationInfo* const player = AddPlayer(*character, mapKind);
        const OwnedItem* const card = character->FindInventoryEntry(kUseTechCard);
        if (player && card) player->m_TechCardType = static_cast<std::uint16_t>(card->nId);
        const auto told = std::ranges::find(known, character->m_hObject, &PlayerReplicationInfo::m_hPlayer);
        // Puts back what the clients still believe. Somebody who had 7 kills gets a new record
        // with 0; with 7 in the copy, the next update sends the 0. A default copy would hold 0 as
        // well, and the clients would go on showing 7. The test of `player` matters: for an
        // observer nothing was added, and back() would be another player's copy.
        if (player && told != known.end()) GetRegistry().m_Told.back() = *told;
    }
}

void CreatePlayerReplicationInfo(CCharacter* character, int mapKind) {
    // Before the first rebuild and after a clearing there is no match to follow, so no record is
    // made.
    if (character && GetRegistry().m_bActive) AddPlayer(*character, mapKind);
}

void RefreshReplicationHealth(CCharacter* character) {
    // The current health becomes the maximum too, so this belongs right after a spawn, before any
    // damage.
    if (PlayerReplicationInfo* const player = FindPlayerReplicationInfo(character->m_hObject))
        player->m_Health = player->m_MaxHealth = character->m_nHealth;
}

void SendReplicationSnapshot(HCLIENT client, CCharacter* character, int mapKind) {
    if (!character) return;
    // Goes first, so a record made below is not in this batch; the regular updates announce it.
    // The values are the live ones and may be newer than the copies, in which case the next update
    // merely repeats them to this client.
    for (const auto& player : GetRegistry().m_Players) SendWholeRecord(*player, client);
    PlayerReplicationInfo* player = FindPlayerReplicationInfo(character->m_hObject);
    if (!player) player = AddPlayer(*character, mapKind);
    if (!player) return;
    // The loop doesn't stop at the first card, so with several in the inventory the last one
    // counts.
    for (const OwnedItem& item : character->m_aInventory)
        if (item.nType == kUseTechCard) player->m_TechCardType = static_cast<std::uint16_t>(item.nId);
}

void RemovePlayerReplicationInfo(CCharacter* character) {
    if (!character) return;
    Registry& registry = GetRegistry();
    const std::size_t place = FindPlace(character->m_hObject);
    if (place == registry.m_Players.size()) return;
    SendToClient(BeginNotice(kRemoved, character->m_hObject), {});
    // Both erasures must hit the same place. With only one of them, every later player would be
    // compared with his neighbour's copy.
    registry.m_Players.erase(registry.m_Players.begin() + static_cast<std::ptrdiff_t>(place));
    registry.m_Told.erase(registry.m_Told.begin() + static_cast<std::ptrdiff_t>(place));
}

void FollowHealth(PlayerReplicationInfo& player) {
    const CCharacter* const character = FindCharacterById(player.m_hPlayer);
    // An immortal character keeps his recorded value, so the 0 that OnCharacterKilled writes
    // survives the whole last stand.
    if (character && character->IsAlive() && !character->m_bImmortal) player.m_Health = character->m_nHealth;
}

void ClearReplicationRegistry() { GetRegistry() = {}; }

void UpdatePlayerReplication() {
    Registry& registry = GetRegistry();
    for (std::size_t i = 0; i < registry.m_Players.size(); ++i) {
        PlayerReplicationInfo& now = *registry.m_Players[i];
        // Comes before the comparisons, so that a change of health goes out in this frame and not
        // in the next.
        FollowHealth(now);
        PlayerReplicationInfo& told = registry.m_Told[i];
        TellChange(kTeam, now, now.m_TeamIndex, told.m_TeamIndex);
        TellChange(kLevel, now, now.m_Level, told.m_Level);
        TellChange(kKills, now, now.m_KillCount, told.m_KillCount);
        TellChange(kDeaths, now, now.m_DeathCount, told.m_DeathCount);
        TellChange(kExp, now, now.m_Exp, told.m_Exp);
        TellChange(kHealth, now, now.m_Health, told.m_Health);
        TellChange(kMaxHealth, now, now.m_MaxHealth, told.m_MaxHealth);
        TellChange(kTechCard, now, now.m_TechCardType, told.m_TechCardType);
        TellChange(kAssists, now, now.m_nAssists, told.m_nAssists);
        TellChange(kBombers, now, now.m_nBomberCount, told.m_nBomberCount);
        TellChange(kTurrets, now, now.m_nTurrets, told.m_nTurrets);
    }
}
