/*
 * Tells the clients which players have a speed boost. Update compares each player with what was
 * last sent for his slot and sends the changes to everybody, while SendAllTo gives a single client
 * the whole state. Slots index m_abSent directly, so they must be below kMaxPlayers.
 */
#include "modes/defence/station_hard/replication.h"

#include "modes/defence/station_hard/player.h"
#include "rules/participants.h"
#include "shell/senders.h"

namespace {

enum Notice { kValue = 0, kRemoved = 1 };

// Both notices begin with their kind and the slot, 16 bits each; for kValue the caller appends the
// value.
MessageWriter PackNotice(Notice notice, int slot) {
    MessageWriter message = Pack(MSG_SC_PLAYER_REPLICATIONINFO);
    message.WriteBits(notice, 16);
    message.WriteBits(static_cast<std::uint32_t>(slot), 16);
    return message;
}

template <class Step>
void ForEachRunner(Step&& step) {
    ForEachPlayer(PlaysInMatch, [&](CCharacter& character) {
        if (auto* const player = dynamic_cast<CAI2PlayerController_BrokenStationHard*>(&character)) step(*player);
    });
}

}  // namespace

void AI2ModeReplicationServerAgent::Update() {
    ForEachRunner([this](const CAI2PlayerController_BrokenStationHard& player) {
        bool& sent = m_abSent[player.tCharacterIndex];
        if (sent == player.HasSpeedBoost()) return;
        // The two differ, so flipping the flag makes it equal to the player's state, and nothing
        // more is sent until that changes.
        sent = !sent;
        MessageWriter message = PackNotice(kValue, player.tCharacterIndex);
        message.WriteBits(sent, 32);
        SendToClient(message, {});
    });
}

/// Here the value is a single bit.
void AI2ModeReplicationServerAgent::SendAllTo(HCLIENT client) const {
    // m_abSent stays untouched, as the other clients may still have to hear of a change from the
    // next Update.
    ForEachRunner([client](const CAI2PlayerController_BrokenStationHard& player) {
        MessageWriter message = PackNotice(kValue, player.tCharacterIndex);
        message.WriteBits(player.HasSpeedBoost(), 1);
        SendToClient(message, client);
    });
}

void AI2ModeReplicationServerAgent::RemovePlayer(int slot) {
    // The next player in this slot starts from false, so a boost of his is sent as a change.
    m_abSent[slot] = false;
    SendToClient(PackNotice(kRemoved, slot), {});
}
