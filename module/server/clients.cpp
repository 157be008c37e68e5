// Clients come, and send messages. How they leave stands in client_exit.cpp.

#include "ai/level/map_tables.h"
#include "ai/manager/object_manager.h"
#include "character/ai_controller.h"
#include "character/character_mgr.h"
#include "data/character_type.h"
#include "data/item_bute.h"
#include "data/text_values.h"
#include "player/player_obj.h"
#include "protocol/game_end.h"
#include "protocol/match_course.h"
#include "protocol/match_notices.h"
#include "protocol/server_app.h"
#include "rules/comeback.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "rules/rule_selector.h"
#include "rules/vote_kick.h"
#include "server/server_shell.h"
#include "server/user_look.h"
#include "shell/client_identity.h"
#include "shell/globals.h"
#include "shell/log_messages.h"
#include "shell/map_kinds.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "world/bomb_sites.h"
#include "world/district.h"
#include "world/start_point.h"

#include <algorithm>

namespace {

// Options of test clients, whatever their letter case.
constexpr std::string_view kCharacterOption = "-characterindex=";
constexpr std::string_view kWeaponsOption = "-weapons=";

/// Once the server application has said who plays, it has to name everybody.
bool MayClientsSeatThemselves() {
    return g_pSShell->m_bTestRoom || GetUserCount() == 0 || GetRoomInfo()->bStartWithAnyPlayer;
}

/// Teams have a half of the slots each.
UserInfo* FindFreeUserSlot(std::uint8_t team) {
    const int first = team == 0 ? 0 : kMaxPlayers / 2;
    for (int slot = first; slot < first + kMaxPlayers / 2; ++slot) {
        UserInfo* const user = GetUserInfoSlot(slot);
        if (!user->bComputer && user->szUserID.empty()) return user;
    }
    return nullptr;
}

/// A character type that the tables don't have changes nothing.
void SetLook(UserInfo& user, int characterType) {
    const CharacterTypeBute* const type = GetCharacterTypeBute(characterType);
    const ItemBute* const body = type ? FindItemButeByCode(type->ItemID) : nullptr;
    if (body) SetCharacterItem(user, *body);
}

/// Without more commas the last one fills the remaining places.
void SetWeapons(UserInfo& user, std::string_view list) {
    for (std::size_t place = 0; place < 4; ++place) {
        const std::size_t comma = list.find(',');
        user.tBag[0].anWeapon[place] = static_cast<std::uint16_t>(ParseInt(list.substr(0, comma)));
        if (comma != list.npos) list.remove_prefix(comma + 1);
    }
}

/// Who comes, and where the room has him.
struct Seat {
    std::uint8_t team = kNoTeam;
    bool isObserver = false;
};

/// A test client takes the first free slot of its team's half, and brings its own look and weapons.
Seat SeatTestClient(const ClientIdentity& identity, std::string_view options) {
    UserInfo* const user = FindFreeUserSlot(identity.team);
    if (!user) return {.team = identity.team};
    user->bInUse = true;
    user->szUserID = user->szUserCharname = identity.name;
    user->nTeam = identity.team;
    const std::string line = ToLowerCopy(options);
    SetLook(*user, ParseInt(ReadClientOption(line, kCharacterOption, "1")));
    SetWeapons(*user, ReadClientOption(line, kWeaponsOption, "11,1,5,7"));
    return {.team = identity.team, .isObserver = user->bObserver};
}

/// What the room says about the user; the last slot of that name counts.
Seat FindSeat(const std::string& name) {
    Seat seat;
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        const UserInfo& user = *GetUserInfoSlot(slot);
        if (name.empty() || !user.bInUse || user.szUserID != name) continue;
        seat.team = user.nTeam;
        seat.isObserver |= user.bObserver;
    }
    return seat;
}

/// Nobody can push out a player by his name. But who had the place before him, or is thrown out, goes at once: his line
/// may stay open for a while.
void MakeWay(HCLIENT newcomer, const std::string& name) {
    const int slot = g_pCharacterMgr->FindUserSlotByUserId(name);
    auto* const former = dynamic_cast<CPlayerObj*>(g_pCharacterMgr->GetCharacter(slot));
    if (!former || !former->m_hClient || former->m_hClient == newcomer) return;
    const RespawnInfo* const place = g_pRoundMgr ? g_pRoundMgr->GetRespawnInfo(former->tCharacterIndex) : nullptr;
    const bool hasPlace = former->m_nUsn == GetUserInfoSlot(slot)->nUserNumber && (!place || place->m_bInUse);
    if (!hasPlace || former->IsBeingKicked()) RemoveReplacedPlayer(*former);
}

void PrepareForFirstClient() {
    if (g_pAIServerObjectManager) g_pAIServerObjectManager->PrepareMatch();
    if (g_pAIMapRegionManager) g_pAIMapRegionManager->BuildPointLists();
}

void ClaimStart(CCharacter& character) {
    GameStartPoint* const startPoint = GetGameStartPoint();
    if (!startPoint) return;
    const std::uint8_t slot = character.tCharacterIndex;
    const bool isPerPlayer = startPoint->LoadMapStartPoints() && !startPoint->m_bRandomRespawn;
    character.m_nStartSlot = static_cast<std::int8_t>(startPoint->ClaimStartSlot(slot, isPerPlayer));
    startPoint->LoadNanoStartPoints();
    startPoint->GetStartPoint(slot);  // the place itself is asked for again when he spawns
}

bool HasBombSites(int gameType) {
    return !HasTrait(gameType, kHasNoBombSites) && GetCurrentMapKind() != kMapKindKillsOnly;
}

/// What the level and the room are like.
void DescribeMatch(HCLIENT client) {
    const int gameType = GetGameType();
    if (HasBombSites(gameType)) CBombSites::GetInstance().SendToClient(client);
    CDistrictMgr::GetInstance().SendDistrictInfo(client);
    if (!g_pSShell->m_hWorldProperties) PrintLogMsg(kLogNoWorldProperties);
    SendToClient(
        Pack(MSG_SC_MAPINFO, GAMEPROTO_SC_MAPINFO{.m_nMap = static_cast<std::uint16_t>(g_pSShell->m_nMapIndex)}),
        client);
    if (gameType == kGameTypeGhostMatch || IsGhostGameType(gameType))
        SendToClient(
            Pack(MSG_SC_HIDDEN_TEAM_INDEX, GAMEPROTO_SC_HIDDENTEAMINDEX{.m_nTeam = GetRoomInfo()->nHiddenTeam}),
            client);
}

void Welcome(CCharacter& character, HCLIENT client, const Seat& seat) {
    character.m_nJoinTime = g_pServer->Milliseconds();
    UserInfo& user = *GetUserInfoSlot(character.tCharacterIndex);
    character.m_nUsn = user.nUserNumber;
    user.bAIListSent = false;  // he may have been here before
    if (IsAIGameType(GetGameType())) character.OnEnterAIMode();
    if (g_pRoundMgr) g_pRoundMgr->AddPlayer(character.tCharacterIndex, &character, seat.team, seat.isObserver);
    WelcomeBack(character);
    if (IsGhostGameType(GetGameType())) character.m_bFuryGhost = GetRoomInfo()->nHiddenTeam == seat.team;
    ClaimStart(character);
    DescribeMatch(client);
    if (g_pSShell->m_nAIController == kNoPlayer) FindAndSetAIControllerIndex();
}

/// Who comes after the end sees how the match went. Before its start it counts as over too, but has no report.
void SendGameEndTo(HCLIENT client) {
    if (GetRoomInfo()->bStartWithAnyPlayer || !g_pRoundMgr || !g_pRoundMgr->IsGameOver()) return;
    if (g_pRoundMgr->m_bGameEndAlreadySent && g_pRoundMgr->m_pGameEndReport)
        SendToClient(Pack(MSG_SC_GAMEEND, *g_pRoundMgr->m_pGameEndReport), client);
}

}  // namespace

void CLTServerShell::OnAddClient(HCLIENT client) { PrintLogMsg(kLogClientAdded, client); }
void CLTServerShell::OnRemoveClient(HCLIENT client) { PrintLogMsg(kLogClientRemoved, client); }

BaseClass* CLTServerShell::OnClientEnterWorld(HCLIENT client) {
    PrintLogMsg(kLogClientEnters, client);
    if (!m_pManagers) return nullptr;  // the server hasn't started
    if (g_pRoundMgr) g_pRoundMgr->SendHostKey(client);
    if (!std::exchange(m_bFirstClient, true)) PrepareForFirstClient();

    const ClientIdentity identity = ParseClientUserName(client);
    const Seat seat = identity.hasUserName && MayClientsSeatThemselves()
                          ? SeatTestClient(identity, g_pServer->ClientName(client))
                          : FindSeat(identity.name);
    MakeWay(client, identity.name);
    CCharacter* const character =
        g_pCharacterMgr->CreateCharacter(client, seat.team, seat.isObserver ? kCharacterObserver : kCharacterHuman, 0);
    if (character) Welcome(*character, client, seat);

    SendGameEndTo(client);
    if (g_pVoteKickPoll->m_bActive) SendToClient(Pack(MSG_SC_FORCELEAVE_POLLINPROGRESS), client);
    TellServerApp(AppNotice::ClientEntered);
    if (character) character->SendSpectatorSnapshot();
    SendAllScoresToSpectatingServer();
    return character;
}

void CLTServerShell::OnClientMessage(HCLIENT client, MessageReader message) {
    if (!g_pRoundMgr) return;  // no world runs, for instance because the map has no level
    RuleHook_OnClientMessage(client, message);
    if (CCharacter* const player = g_pCharacterMgr->GetCharacterByClient(client))
        player->OnMessage(player->m_hObject, message);
}
