// A spectating server can join a running match. It asks for the match's state, and tells how many watch.

#include "protocol/spectators.h"

#include "character/character_mgr.h"
#include "equipment/explosive.h"
#include "equipment/weapon.h"
#include "player/life_notices.h"
#include "player/player_obj.h"
#include "protocol/items.h"
#include "protocol/score_board.h"
#include "protocol/weapon.h"
#include "rules/round_mgr.h"
#include "server/server_shell.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

// Inventory entries go out in slot order. Without a weapon in hand, the handle and the weapon id
// keep the defaults of CharacterInformation.
void AddBelongings(CharacterInformation& info, const CCharacter& character) {
    for (int i = 0; i < character.GetInventoryCount(); ++i)
        info.m_Items.push_back(
            {.m_nType = character.m_aInventory[i].nType, .m_nValue = character.m_aInventory[i].nValue});
    if (const CWeapon* const weapon = character.m_pWeapon) {
        info.m_hWeapon = weapon->m_hWorldObject;
        info.m_nWeaponId = weapon->m_nWeaponId;
    }
}

void AddUser(CharacterInformation& info, const UserInfo& user) {
    info.m_nTeam = user.nTeam;
    info.m_nCharacterItem = user.tCharItemInfoIndex;
    info.m_bComputer = user.bComputer;
    // Empty places hold -1 and are left out, so each entry names its place. Dress of {-1, 40, -1}
    // gives the single entry of place 1 with item 40.
    for (std::uint8_t place = 0; place < user.aDressItemInfoIndex.size(); ++place)
        if (const std::int32_t item = user.aDressItemInfoIndex[place]; item != -1)
            info.m_Dress.push_back({.m_nPlace = place, .m_nItem = item});
    info.m_nUserNumber = user.nUserNumber;
    info.m_Name = user.szUserCharname;
    // Only the third value of each accessory is passed on, in the order of the user's accessory
    // slots.
    for (std::size_t i = 0; i < user.tAccessory.size(); ++i) info.m_nAccessoryValue[i] = user.tAccessory[i].anValue[2];
    info.m_nRank = user.nRank;
    info.m_ClientBlock = user.tClientBlock;
}

// Collects everything in one record first and then lets its Fields method write it, so the layout
// of a character is decided there and not here.
void WriteCharacterInformation(MessageWriter& message, CCharacter& character) {
    const EulerAngles angles = NormalizeEulerAngles(character.m_GunDirection);
    CharacterInformation info{.m_nPlayer = character.tCharacterIndex,
                              .m_hObject = character.m_hObject,
                              .m_bAlive = character.IsAlive(),
                              .m_vPosition = character.GetPosition(),
                              .m_vAngles = {angles.pitch, angles.yaw, angles.roll},
                              .m_nSniperZoom = character.m_nSniperZoom};
    // A character without a user record is still written, with the user's part left at its
    // defaults. SendMatch has counted him already, so leaving him out here would break the
    // message.
    if (const UserInfo* const user = GetUserInfoSlot(character.tCharacterIndex)) AddUser(info, *user);
    AddBelongings(info, character);

    FieldWriter ar(message);
    info.Fields(ar);
    // The cast gives the id a sign for the log: 65535 is printed as -1.
    PrintLog(PrintLevel::Information, "WriteCharacterInformation() - CharIdx = %d WeaponType = %d\n", info.m_nPlayer,
             static_cast<std::int16_t>(info.m_nWeaponId));
}

// Builds one message: 16 bits of message id, 16 bits of map index, 8 bits of count, then one block
// for each character counted.
void SendMatch(std::int16_t mapIndex) {
    // The same test picks the characters for the count and for the blocks. If the two differed,
    // the reader would expect more or fewer blocks than follow. Empty slots and observers are left
    // out.
    const auto isShown = [](const CCharacter* character) {
        return character && character->m_nCharacterKind != kCharacterObserver;
    };
    const auto characters = g_pCharacterMgr->GetSlots();
    const auto count = std::ranges::count_if(characters, isShown);
    MessageWriter message;
    message.WriteBits(kSpectatorsGetMatch, 16);
    // Narrowed before it is widened to the parameter, so a negative index doesn't spread its sign
    // beyond the 16 bits: -1 goes out as 65535.
    message.WriteBits(static_cast<std::uint16_t>(mapIndex), 16);
    message.WriteBits(static_cast<std::uint32_t>(count), 8);
    PrintLog(PrintLevel::Information, "SendToSSMInitData() - MapIndex = %d UserCount = %d\n", mapIndex, count);
    for (CCharacter* character : characters)
        if (isShown(character)) WriteCharacterInformation(message, *character);
    g_pServer->SendToSpectatingServer(message);
}

// Two messages, the bomb itself and then its time, and neither unless a bomb is planted.
void SendPlantedBomb() {
    if (!IsC4Planted()) return;
    g_pServer->SendToSpectatingServer(Pack(MSG_SC_SENDC4OBJECT, GetBombNotice()));
    g_pServer->SendToSpectatingServer(Pack(MSG_SC_C4_INFO_FOR_INTRUDER, GetBombTimeNotice()));
}

// One message for each weapon on the ground. In AI modes nothing is sent.
void SendDroppedWeapons() {
    if (IsAIGameType(GetGameType())) return;
    for (const CWeapon* const weapon : GetDroppedWeapons())
        g_pServer->SendToSpectatingServer(Pack(MSG_SC_DROPWEAPON, weapon->GetDropNotice()));
}

}  // namespace

void CLTServerShell::SpectatingServerMessageFn(MessageReader message) {
    // Reading starts again at the front, where the message id stands. A message with another id
    // than these two has no effect.
    message.Rewind();
    switch (message.ReadBits(16)) {
        case kSpectatorsAskForMatch: SendToSSMInitData(); break;
        // Only stored here. SendSpectatorCountUpdate passes it on to the clients when its interval
        // is over.
        case kSpectatorsReportCount: m_nSpectatorCount = message.ReadBits(32); break;
    }
}

// Answers a request with the whole state of the match, as a series of messages. A request that
// comes too early is logged and dropped, not kept for later, so the other side has to ask again.
void CLTServerShell::SendToSSMInitData() {
    const bool isConnected = g_pServer->IsConnectedSpectatingServer();
    if (!isConnected || !m_bAllPlayerReady) {
        PrintLog(PrintLevel::Information,
                 "SendToSSMInitData() Failed!!! - IsConnectedSpectatingServer = %s, MapIndex = %d, "
                 "m_bAllPlayerReady = %d ",
                 isConnected ? "true" : "false", m_nMapIndex, m_bAllPlayerReady);
        return;
    }
    // Counting starts anew with each request that is granted, until the spectating server reports
    // a number.
    m_nSpectatorCount = 0;
    SendMatch(m_nMapIndex);
    SendAllScoresToSpectatingServer();
    // Goes through all filled slots, so observers, whom SendMatch leaves out, send their snapshot
    // too.
    for (CCharacter* character : g_pCharacterMgr->GetSlots())
        if (character) character->SendSpectatorSnapshot();
    SendPlantedBomb();
    SendDroppedWeapons();
    g_pServer->PublishObjectsToSpectators();
}

// Tests the connection itself, so it doesn't depend on the test in SendToSSMInitData.
void SendAllScoresToSpectatingServer() {
    if (!g_pServer->IsConnectedSpectatingServer()) return;
    GAMEPROTO_SC_ALLSCORES board;
    BuildScoreTable(board, nullptr);
    g_pServer->SendToSpectatingServer(Pack(MSG_SC_ALLSCORES, board));
}

void SendSpectatorCountUpdate() {
    if (!g_pServer->IsConnectedSpectatingServer()) return;
    CLTServerShell& shell = GetServerShell();
    const std::uint32_t now = g_pServer->Milliseconds();
    // The interval must be exceeded, not just reached: with an interval of 5000, a call after 5000
    // milliseconds returns and one after 5001 sends.
    if (now - shell.m_nSpectatorReport <= shell.m_nSpectatorInterval) return;
    MessageWriter message = Pack(MSG_SC_UPDATE_SPECTATOR_COUNT);
    message.WriteBits(shell.m_nSpectatorCount, 32);
    SendToClient(message, {});
    // Set only after sending, so calls that return early don't push the next report further away.
    shell.m_nSpectatorReport = now;
}
