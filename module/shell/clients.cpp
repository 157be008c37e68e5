// Clients come, send messages and go.

#include "character/character.h"
#include "character/character_mgr.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "shell/server_shell.h"

#include <algorithm>
#include <cstdlib>

namespace {

constexpr std::size_t kMaxNameLength = 12;

// To the server application: somebody has come, somebody has gone.
constexpr std::uint32_t kClientEntered = 1;
constexpr std::uint32_t kClientLeft = 2;

// The notice is a single number of 8 bits.
void TellServerApp(std::uint32_t number) {
    MessageWriter notice;
    notice.WriteBits(number, 8);
    g_pServer->SendToServerApp(notice);
}

/// The text behind a key, up to the next blank. False when the key is missing.
bool FindOption(std::string_view line, std::string_view key, std::string& value) {
    const std::size_t place = line.find(key);
    if (place == line.npos) return false;
    line.remove_prefix(place + key.size());
    value = line.substr(0, line.find(' '));
    return true;
}

/// The slot that a test client takes: teams have a half of the slots each.
UserInfo* FindFreeUserSlot(std::uint8_t team) {
    // Any team but 0, even kNoTeam, searches the upper half. With 32 slots that would be 16 to 31.
    const int first = team == 0 ? 0 : kMaxPlayers / 2;
    for (int slot = first; slot < first + kMaxPlayers / 2; ++slot) {
        UserInfo* const user = GetUserInfoSlot(slot);
        // Slots with a user ID are taken even if not in use. Null means that this half is full.
        if (!user->bComputer && user->szUserID.empty()) return user;
    }
    return nullptr;
}

// Enters the test client as if the room had named him, so that FindSeat finds him like any other
// user. Without a free slot he stays unseated.
void SeatTestClient(const ClientIdentity& client) {
    UserInfo* const user = FindFreeUserSlot(client.team);
    if (!user) return;
    user->bInUse = true;
    user->szUserID = user->szUserCharname = client.name;
    user->nTeam = client.team;
}

struct Seat {
    std::uint8_t team = kNoTeam;
    bool isObserver = false;
};

/// What the room says about the user; the last slot of that name counts.
Seat FindSeat(const std::string& name) {
    Seat seat;
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        const UserInfo& user = *GetUserInfoSlot(slot);
        // An empty name matches nobody, or it would find slots in use that have no ID.
        if (name.empty() || !user.bInUse || user.szUserID != name) continue;
        seat.team = user.nTeam;
        // Unlike the team, this adds up: one observer slot of that name is enough.
        seat.isObserver |= user.bObserver;
    }
    return seat;
}

}  // namespace

ClientIdentity ParseClientUserName(HCLIENT client) {
    const std::string line = g_pServer->ClientName(client);
    ClientIdentity identity;
    identity.hasUserName = FindOption(line, "-UserName=", identity.name);
    if (!identity.hasUserName) identity.name = line;
    // The cut comes before the name is used, so SeatTestClient and FindSeat work with the same 12
    // characters.
    identity.name.resize(std::min(identity.name.size(), kMaxNameLength));
    if (std::string team; identity.hasUserName && FindOption(line, "-Team=", team))
        identity.team = static_cast<std::uint8_t>(std::atoi(team.c_str()));
    return identity;
}

void CLTServerShell::OnAddClient(HCLIENT client) { PrintLogMsg(155, client); }
void CLTServerShell::OnRemoveClient(HCLIENT client) { PrintLogMsg(156, client); }

// Seats the client, makes his character and enters it in the round. The character is returned as
// the client's object; without a round manager there is none, and the server application isn't
// told.
BaseClass* CLTServerShell::OnClientEnterWorld(HCLIENT client) {
    PrintLogMsg(150, client);
    if (!g_pRoundMgr) return nullptr;
    g_pRoundMgr->SendHostKey(client);
    m_bFirstClient = true;

    const ClientIdentity identity = ParseClientUserName(client);
    // Must come before FindSeat, which reads the slot that is filled here.
    if (identity.hasUserName) SeatTestClient(identity);
    const Seat seat = FindSeat(identity.name);
    CCharacter* const character =
        g_pCharacterMgr->CreateCharacter(client, seat.team, seat.isObserver ? kCharacterObserver : kCharacterHuman, 0);
    if (character) {
        g_pRoundMgr->AddPlayer(g_pCharacterMgr->GetSlotIndex(character), character, seat.team, seat.isObserver);
        // Only when nobody has the task yet; a later client doesn't take it over.
        if (m_nAIController == kNoPlayer) FindAndSetAIControllerIndex();
    }
    TellServerApp(kClientEntered);
    return character;
}

// The rule's hook gets the message first, even when the client's object is no character.
void CLTServerShell::OnClientMessage(HCLIENT client, MessageReader message) {
    RuleHook_OnClientMessage(client, message);
    auto* const player = dynamic_cast<CCharacter*>(g_pServer->ClientObject(client));
    if (player) player->OnMessage(player->m_hObject, message);
}

void CLTServerShell::OnClientExitWorld(HCLIENT client, std::uint8_t reason) {
    PrintLogMsg(152, client, reason);
    CCharacter* const character = g_pCharacterMgr->GetCharacterByClient(client);
    if (!character) {
        PrintLogMsg(181, client);
        return;
    }
    // Read while the character exists; the steps below need the slot after it is deleted.
    const std::uint8_t slot = g_pCharacterMgr->GetSlotIndex(character);
    TellServerApp(kClientLeft);
    // Before the deletion, so that the round manager lets go of the player while his character is
    // still there.
    if (g_pRoundMgr) g_pRoundMgr->RemovePlayer(slot);
    RemoveAttachFxRecord(slot);
    g_pCharacterMgr->DeleteCharacter(slot);
    // Chosen after the deletion, so that the one who leaves is no longer among the characters.
    if (slot == m_nAIController) FindAndSetAIControllerIndex();
    m_WorldEndPoints = {};
}
