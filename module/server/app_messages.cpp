// What the hosting server application orders. Its messages are a number of 8 bits and its fields, nothing else.

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "player/player_obj.h"
#include "protocol/items.h"
#include "protocol/number_check.h"
#include "protocol/round.h"
#include "protocol/running_game.h"
#include "protocol/server_app.h"
#include "rules/resume.h"
#include "rules/round_mgr.h"
#include "server/hand_over.h"
#include "server/server_shell.h"
#include "server/user_report.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/log_messages.h"
#include "shell/random.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "world/start_point.h"

#include <algorithm>
#include <bit>

namespace {

// Why a player is thrown out, for his client.
constexpr std::int32_t kRoomCloses = 1;
constexpr std::int32_t kUserKicked = 3;

constexpr std::uint32_t kMaxDrops = 100;  ///< in a match

/// Only those with a client hear of it; it is dropped a little later.
void KickPlayer(CCharacter& character, std::int32_t reason) {
    // KickUser may hand over any character with the number. For one that is no CPlayerObj the cast
    // gives null, and the test of the client has to stay in front of ArmKickTimer, which would
    // otherwise be called on null.
    auto* const player = dynamic_cast<CPlayerObj*>(&character);
    const HCLIENT client = GetClientOf(player);
    if (!client) return;
    SendToClient(Pack(MSG_SC_SERVER_KICKED, GAMEPROTO_SC_SERVER_KICKED{.m_nMinorCode = reason}), client);
    player->ArmKickTimer(0);
}

/// A user of whom every value is 0, also those that are -1 in a new record.
UserInfo MakeErasedUser() {
    UserInfo user;
    user.nUserNumber = user.nTeamNumber = user.tCharItemInfoIndex = 0;
    user.nTeam = user.nHelmet = user.nBodyArmor = user.nRank = 0;
    user.aDressItemInfoIndex.fill(0);
    user.anWeapon.fill(0);
    user.nScanWeapon = 0;
    user.tTechCard.nType = 0;
    for (WeaponBag& bag : user.tBag) {
        bag.anWeapon.fill(0);
        bag.tTechCard.nType = 0;
    }
    for (auto& bag : user.tWeaponState)
        for (WeaponStateRecord& weapon : bag) weapon.anValue.fill(0);
    user.tAccessory.fill({.nState = 0, .bActive = false, .nMainFunction = 0});
    for (AccessoryRecord& accessory : user.tAccessory) accessory.tEffect.fill({0, 0, 0});
    user.tAchievement.fill({0, 0, 0, 0, 0});
    return user;
}

// Human players are still in their slots when the rest of this runs, as they are merely told and
// timed; computer players have no client to wait for and are deleted at once. The walk asks for
// each slot by number, so deleting a character doesn't disturb it.
void KickAll() {
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        CCharacter* const character = g_pCharacterMgr->GetCharacter(slot);
        if (!character) continue;
        if (!character->IsComputerPlayer())
            KickPlayer(*character, kRoomCloses);
        else
            RemoveComputerPlayer(*character);
    }
    if (g_pRoundMgr) {
        g_pRoundMgr->SetEverybodyReady(false);
        // Takes back what ResumeMatch has set, so that the next match can be ended by force again.
        g_pRoundMgr->m_bNoForceEnd = false;
    }
    SetRoomExtInfo({});  // the next room is no resumed match, unless it is said again

    const auto users = std::make_unique<UserInfos>();
    users->tUser.fill(MakeErasedUser());
    SetUserInfos(*users);
    RoomInfo& room = *GetRoomInfo();
    PrintLogMsg(kLogKickAllOrder, room.nRoundLimit);
    // No field of the room is written here, so InitMatch works from the same room values as
    // before. The notice to the server application comes last, when users and match are already
    // reset.
    if (g_pRoundMgr && !IsOneOf(room.nGameType, kGameTypeAI2, kGameTypeAI3)) g_pRoundMgr->InitMatch(room);
    TellServerApp(AppNotice::AllKicked);
}

// The number is used only after IsCutOrder has passed it. The loop doesn't stop at the first hit,
// since more than one slot may carry the same user number.
void KickUser(MessageReader message) {
    const auto userNumber = static_cast<std::int32_t>(message.ReadBits(32));
    if (IsCutOrder(message, "kick a user")) return;
    for (CCharacter* character : g_pCharacterMgr->GetSlots())
        if (character && GetUserNumberOfCharacter(character) == userNumber) KickPlayer(*character, kUserKicked);
}

// True means that the order could be read, not that a match goes on: with bResumed unset the
// record is stored as well and the answer is still true. A damaged order is turned away before
// anything is stored.
bool ResumeMatch(MessageReader message) {
    GAMEPROTO_SC_GAME_RUNNING_INFO running;
    if (!running.Read(message) || !HasOnlyNumbers(running)) {
        PrintLog(PrintLevel::Error, "The order to resume a match is cut or damaged: the match begins anew");
        return false;
    }
    for (ResumeRecord& user : running.m_Match.tSlot)
        for (OwnedItem& item : user.tItem) item.nSerial = ~std::uint64_t{0};  // it doesn't travel
    SetRoomExtInfo(running.m_Match);
    if (!running.m_Match.bResumed || !g_pRoundMgr) return true;
    g_pRoundMgr->m_bNoForceEnd = true;
    for (CCharacter* const character : g_pCharacterMgr->GetSlots())  // the computer players are there already
        if (character) RestoreResumedResults(*g_pRoundMgr, *character);
    return true;
}

void SetProbabilityTables(MessageReader message) {
    auto count = static_cast<std::int32_t>(message.ReadBits(32));
    // Each entry takes 320 bits: two numbers of 32 and four of 64. A count of 0 or less sets
    // nothing. If the count is 3 but the message ends within the third entry, the first two tables
    // stay set, the third is left out, and the cut is logged once after the loop.
    for (; !message.IsPastEnd() && count > 0; --count) {
        const auto id = static_cast<std::int32_t>(message.ReadBits(32));
        const auto limit = static_cast<std::int32_t>(message.ReadBits(32));
        std::array<double, 4> percentages;
        // The 64 bits are the double itself, so they are taken over unchanged; a numeric
        // conversion would give another value.
        for (double& percentage : percentages) percentage = std::bit_cast<double>(message.ReadBits64());
        if (!message.IsPastEnd()) g_pProbabilityTables->SetTable(id, percentages, limit);
    }
    IsCutOrder(message, "set chances");
}

/// A slot that he has left may still have his number.
CCharacter* FindCharacterOfUser(std::int32_t userNumber) {
    for (CCharacter* character : g_pCharacterMgr->GetSlots())
        if (character && GetUserNumberOfCharacter(character) == userNumber) return character;
    return nullptr;
}

/// One item that a killed monster has dropped. Answers false when the message has ended before it.
bool TakeDropResult(MessageReader& message, CCharacter& character, std::size_t index, GAMEPROTO_SC_AIITEM_DEC& answer) {
    enum Result : std::uint32_t { kGranted = 0, kLimitReached = 7 };
    // All three fields, 112 bits together, are read before anything is decided, so that the next
    // item starts at the right place whatever becomes of this one.
    const std::uint32_t result = message.ReadBits(32);
    const std::uint64_t serial = message.ReadBits64();
    const auto value = static_cast<std::uint16_t>(message.ReadBits(16));
    if (message.IsPastEnd()) return false;

    // The value stands at the item's place in the message, and refused items leave their place
    // untouched. With known serials and the results 0, 7, 0, places 0 and 2 are filled, m_nCount
    // grows by 2 and m_bLimit is set. Items beyond the array are still booked below.
    if (index < answer.m_nValue.size() && result == kGranted) answer.m_nValue[index] = value;
    const auto item = std::ranges::find(character.m_aInventory, serial, &OwnedItem::nSerial);
    // An unknown serial ends this item only; true lets the caller go on with the next.
    if (item == character.m_aInventory.end()) return true;
    if (result == kGranted) {
        character.ConsumeDropCandidate(item->nValue, item->nId, 1);
        ++answer.m_nCount;
        // The count is raised before it is compared, so the 100th granted drop sets the limit. The
        // |= keeps a limit that an earlier item has set.
        answer.m_bLimit |= ++character.m_nConfirmedDrops >= kMaxDrops;
    } else if (result == kLimitReached) {
        answer.m_bLimit = true;
    } else {
        ++character.m_nDropTotal;  // it may be tried again
    }
    return true;
}

void TakeDropResults(MessageReader message) {
    CCharacter* const character = FindCharacterOfUser(static_cast<std::int32_t>(message.ReadBits(32)));
    const std::uint32_t count = message.ReadBits(16);
    const bool isRefused = message.ReadBits(32) != 0;
    // The cut is tested first, so it is logged even if nobody has that user number.
    if (IsCutOrder(message, "book dropped items") || !character) return;
    if (isRefused) {  // none was granted
        // Gives back the whole count at once, as TakeDropResult does one by one for an item that
        // has failed.
        character->m_nDropTotal += static_cast<int>(count);
        return;
    }
    GAMEPROTO_SC_AIITEM_DEC answer;
    // The work is done in the condition. A cut message stops the loop, but items booked before it
    // stay booked and the answer still goes out.
    for (std::size_t i = 0; i < count && TakeDropResult(message, *character, i, answer); ++i) {
    }
    IsCutOrder(message, "book dropped items");
    // Without a client it would go to everybody.
    if (const HCLIENT client = GetClientOf(character)) SendToClient(Pack(MSG_SC_AIITEM_DEC, answer), client);
}

void SetMinimumPlayers(CLTServerShell& shell, MessageReader message) {
    const auto count = static_cast<std::int32_t>(message.ReadBits(32));
    if (IsCutOrder(message, "start with fewer players")) return;
    // Tested before either field is set, so a refused order leaves both as they were. A count of
    // exactly kMaxPlayers is accepted.
    if (count > kMaxPlayers)
        return PrintLog(PrintLevel::Error, "A match can't wait for %d players: the order changes nothing", count);
    shell.m_bStartWithMinimum = true;
    shell.m_nMinimumPlayers = count;
}

}  // namespace

// To be called after the fields are read and before they are used, as it tells whether a read has
// gone past the end.
bool IsCutOrder(const MessageReader& message, const char* purpose) {
    if (message.IsPastEnd()) PrintLog(PrintLevel::Error, "The order to %s is cut", purpose);
    return message.IsPastEnd();
}

void RemoveComputerPlayer(CCharacter& character) {
    // Copied because the character is gone after DeleteCharacter, while its slot has to be freed
    // in the round and at the start points. Callers must not touch the character afterwards.
    const std::uint8_t slot = character.tCharacterIndex;
    LetMonstersForget(character);  // while it exists
    if (g_pRoundMgr) g_pRoundMgr->RemovePlayer(slot);
    if (GameStartPoint* const startPoint = GetGameStartPoint()) startPoint->ReleaseSlot(slot);
    g_pCharacterMgr->DeleteCharacter(slot);
}

// Answers 1 if the server hasn't started, the order's number is missing or a map can't be loaded.
// Other orders answer 0, even if their handler has refused them.
std::uint32_t CLTServerShell::ServerAppMessageFn(MessageReader message) {
    if (!m_pManagers) return 1;  // the server hasn't started
    message.Rewind();
    const auto order = static_cast<AppOrder>(message.ReadBits(8));
    if (IsCutOrder(message, "do something")) return 1;
    switch (order) {
        case AppOrder::LoadMap: return OnMsg_ServerApp_Init(message) ? 0 : 1;
        case AppOrder::SetRoom: OnMsg_ServerApp_SetRoomInfo(message); break;
        case AppOrder::KickAll:
            m_StartWait = m_ForcedEndHold = m_OpponentWait = {};
            KickAll();
            break;
        case AppOrder::InsertCharacter: OnMsg_ServerApp_InsertCharacter(message); break;
        case AppOrder::KickUser: KickUser(message); break;
        case AppOrder::HostExit: HandOverMatch(); break;
        case AppOrder::ResumeMatch:
            // After a damaged order both waits stay as they are.
            if (!ResumeMatch(message)) break;
            m_ForcedEndHold = {.bActive = true};
            m_OpponentWait = {};
            break;
        case AppOrder::AbnormalState: m_bAbnormalState = true; break;
        case AppOrder::ProbabilityTables: SetProbabilityTables(message); break;
        case AppOrder::DropResult: TakeDropResults(message); break;
        case AppOrder::Nothing: break;
        case AppOrder::StartWithMinimum: SetMinimumPlayers(*this, message); break;
        default: g_pServer->SetServerState(ServerState::Other, 1);
    }
    return 0;
}
