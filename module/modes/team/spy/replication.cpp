/*
 * Sends clients the spy state of each recorded player, and sends changes only when Update runs.
 * SetState merely stores a value; Update compares it with what was last published and tells
 * everybody the difference. A client that logs in gets the whole list at once, and a player who
 * logs out is removed from the list and from the clients' copies.
 */
#include "modes/team/spy/replication.h"

#include "shell/senders.h"

#include <algorithm>

namespace {

enum Change { kUpdate = 0, kRemoval = 1 };

MessageWriter Describe(Change change, std::uint8_t player) {
    MessageWriter message = Pack(MSG_SC_PLAYER_REPLICATIONINFO);
    // Both kinds of message begin with two fields of 16 bits, the change and the player. A removal
    // ends there; an update adds the state.
    message.WriteBits(change, 16);
    message.WriteBits(player, 16);
    return message;
}

void SendState(std::uint8_t player, SpyState state, HCLIENT client) {
    MessageWriter message = Describe(kUpdate, player);
    message.WriteBits(static_cast<std::uint32_t>(state), 16);
    SendToClient(message, client);
}

}  // namespace

void SpyReplicationServerAgent::AddRecord(std::uint8_t player) {
    std::erase_if(m_Records, [player](const Record& record) { return record.m_nPlayer == player; });
    // The new record counts as unpublished, so the next Update sends even the state Regular.
    m_Records.push_back({player});
}

void SpyReplicationServerAgent::SetState(std::uint8_t player, SpyState state) {
    // Several changes between two updates are merged: from Regular to Exposed and back, nothing is
    // sent.
    if (const auto record = Find(player); record != m_Records.end()) record->m_nState = state;
}

void SpyReplicationServerAgent::Update() {
    for (Record& record : m_Records) {
        if (record.m_nPublished == record.m_nState) continue;
        record.m_nPublished = record.m_nState;
        SendState(record.m_nPlayer, record.m_nState, {});
    }
}

void SpyReplicationServerAgent::OnClientLogIn(HCLIENT client, const CCharacter&) {
    if (!client) return;  // a message to nobody goes to all
    // Sends the current state, even if the others haven't heard it yet. The published state stays
    // as it is, so the next Update still reaches them.
    for (const Record& record : m_Records) SendState(record.m_nPlayer, record.m_nState, client);
}

void SpyReplicationServerAgent::OnClientLogOut(const CCharacter& character) {
    const auto record = Find(character.tCharacterIndex);
    if (record == m_Records.end()) return;
    // Must precede the erasure, which makes `record` invalid.
    SendToClient(Describe(kRemoval, record->m_nPlayer), {});
    m_Records.erase(record);
}

std::vector<SpyReplicationServerAgent::Record>::iterator SpyReplicationServerAgent::Find(std::uint8_t player) {
    return std::ranges::find(m_Records, player, &Record::m_nPlayer);
}
