// The server application describes the room and its users: the settings of the match are worked out, its computer
// players are made, and from now on it waits for the others.

#include "ai/level/event_objects.h"
#include "ai/manager/object_manager.h"
#include "bots/bot_data.h"
#include "bots/table_agent.h"
#include "cheat/game_option.h"
#include "data/bot_name.h"
#include "data/character_type.h"
#include "data/item_bute.h"
#include "data/map_bute.h"
#include "data/map_rule_types.h"
#include "equipment/distribution_box.h"
#include "nav/nav_mesh_manager.h"
#include "protocol/record_image.h"
#include "rules/round_end_event.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "rules/rule_hooks.h"
#include "rules/rule_selector.h"
#include "server/managers.h"
#include "server/server_shell.h"
#include "server/user_block.h"
#include "server/user_look.h"
#include "shell/log.h"
#include "shell/log_messages.h"
#include "shell/map_kinds.h"
#include "shell/room_info.h"
#include "shell/utils.h"
#include "world/start_point.h"

#include <algorithm>
#include <numeric>

namespace {

using TableAgent::BotRoomDataAgent;

// Longer names aren't used. With the six characters of "[COM] " before it, a name has at most 12,
// the length to which DressBot cuts its names as well.
constexpr std::size_t kMaxBotName = 6;

/// Names for the computer players, in an order that is another one each time.
std::array<int, kMaxBotNames> ShuffleBotNames() {
    // Only the first `count` places are filled and shuffled, the rest stay 0. With four names in
    // the table, the places 0 to 3 hold 0 to 3 in some order. With none, the loop doesn't run, and
    // no random number is drawn from an empty range.
    std::array<int, kMaxBotNames> order{};
    const int count = std::min(GetBotNameCount(), kMaxBotNames);
    std::iota(order.begin(), order.begin() + count, 0);
    for (int i = 0; i < count; ++i) {
        const int first = GetRandomInt(0, count - 1);
        std::swap(order[first], order[GetRandomInt(0, count - 1)]);
    }
    return order;
}

/// The first bots of a mixed match play beside people.
int GetBotIndex(int slot) { return GetGameType() == kGameTypeBotMixedMatch ? std::max(slot - 4, 0) : slot; }

/// Reads the message, and gives every setting its meaning in the game type.
class RoomMessage {
public:
    explicit RoomMessage(MessageReader message) : m_Message(message), m_Ar(m_Message) {}

    /// False when it is cut. Nothing has changed then.
    bool Read(UserInfos& users) {
        // The calls follow the layout of the message and can't change places. They also build on
        // each other: ReadGoal and ReadRules need the game type and the map kind that are settled
        // here.
        ReadGameType(users);
        ReadGoal();
        m_Ar.Bits(m_nBotLevel, 32);
        m_Ar.Bits(m_nBotWeaponMode, 32);
        for (UserInfo& user : users.tUser) ReadUserBlock(m_Message, UserMessage::Room, m_Room, user);
        ReadRules();
        // Asked once, at the end. Until now everything went into this object and the caller's
        // `users`, so a cut message can be dropped without undoing anything.
        return !IsCutOrder(m_Message, "set up a room");
    }

    void Apply(UserInfos& users) {
        *GetRoomInfo() = m_Room;
        // Runs after the room was stored, as do the steps below. SetUpBots has to come before the
        // seats, because DressBot takes characters and names from what it fills in.
        PrepareMonsters();
        SetUpBots();
        ResetSlotTeamIndices();
        const auto botNames = ShuffleBotNames();
        for (int slot = 0; slot < kMaxPlayers; ++slot) SeatUser(users, slot, botNames[slot]);
    }

private:
    void ReadGameType(UserInfos& users) {
        for (bool* flag :
             {&m_Room.bReadyAtOnce, &m_Room.bFixedStarts, &m_Room.bMayEndEarly, &m_Room.bOnlyReportsLatecomers})
            m_Ar.Flag(*flag);
        m_Ar.Bits(m_Room.bDecideMatch, 32);
        m_Ar.Bits(users.nCount, 32);
        // Kept aside, because the game type that decides whether it counts comes only with the
        // next field. ReadGoal uses it.
        m_Ar.Bits(m_nRoundLimit, 32);
        m_Ar.Bits(m_Room.nGameType, 32);
        m_Room.nMapKind = m_pMap ? m_pMap->MapRuleSubType : 0;
        // A room can leave the game type to its map. Without a map record the placeholder stays as
        // it is.
        if (m_Room.nGameType == kGameTypeOfMap && m_pMap) m_Room.nGameType = MapRuleTypeToGameType(m_pMap->MapRuleType);
        m_Ar.Flag(m_Room.bStartWithAnyPlayer);
    }

    /// In a test room nobody else does it.
    void PrepareMonsters() const {
        const int gameType = m_Room.nGameType;
        if (!m_Room.bStartWithAnyPlayer ||
            !(IsAIGameType(gameType) || IsWaveGameType(gameType) || IsSoloBotGameType(gameType)))
            return;
        // The map's own game type is asked here, which can differ from that of the room checked
        // above.
        const int mapGameType = m_pMap ? MapRuleTypeToGameType(m_pMap->MapRuleType) : 0;
        if (HasMonsters(mapGameType)) LoadMapNavigation();
        if (g_pAIServerObjectManager) g_pAIServerObjectManager->m_bDropEffectSwitch = false;
    }

    void ReadGoal() {
        const int gameType = m_Room.nGameType;
        const bool hasOneRound = m_Room.nMapKind == kMapKindKillsOnly || HasTrait(gameType, kHasOneRound);
        m_Ar.Bits(m_Room.nWinType, 32);
        // Read into a local first, since the bits must be taken from the message in any case. In
        // the AI game types the value is then dropped, and the goal keeps its initial value.
        std::int32_t goal = 0;
        m_Ar.Bits(goal, 32);
        if (!IsAIGameType(gameType)) m_Room.nGoal = goal;
        // The win type carries the difficulty, counted from 16 in AI3 and from 5 elsewhere: 18 in
        // AI3 and 7 in another game type both give 2.
        m_Room.nDifficulty =
            TruncateToInt32(static_cast<double>(m_Room.nWinType) - (gameType == kGameTypeAI3 ? 16 : 5));

        // A type with one round gets 1 whatever was sent, unless its weapons are limited by
        // rounds; then, as in the other types, the sent limit is taken, cut to 16 bits.
        m_Room.nRoundLimit =
            hasOneRound && !IsLimitedWeaponsByRounds(m_Room) ? 1 : static_cast<std::int16_t>(m_nRoundLimit);
        m_Message.ReadBits(16);  // start money, which the server application doesn't decide any more
    }

    void SetUpBots() {
        if (!IsBotGameType(m_Room.nGameType)) return;
        // A test room doesn't use the level and the weapon mode of the message; these two replace
        // them before the bots are worked out.
        if (m_Room.bStartWithAnyPlayer) m_nBotLevel = 5, m_nBotWeaponMode = -1;
        BotRoomDataAgent::GetInstance().FillRoomBotInfo(m_nBotLevel, m_nBotWeaponMode);
    }

    void SeatUser(UserInfos& users, int slot, int botName) const {
        const int gameType = m_Room.nGameType;
        UserInfo& user = users.tUser[slot];
        // Each slot is a team of its own: slot 3 plays for team 3. Kings is left out and falls to
        // the next case, where an empty slot gets no team.
        if (IsSlotTeamGameType(gameType) && gameType != kGameTypeKings)
            user.nTeam = static_cast<std::uint8_t>(slot);
        else if (!user.bInUse && !IsAIGameType(gameType))
            user.nTeam = kNoTeam;

        // Done before the check for use, so an empty slot marked as a computer gets its name and
        // number too. A name that is missing or too long leaves the one that was sent. A team
        // number of 96 gives the user number 1.
        if (user.bComputer) {
            const BotNameBute* const name = GetBotName(botName);
            if (name && name->Name.View().size() <= kMaxBotName)
                user.szUserCharname = "[COM] " + std::string(name->Name.View());
            user.nUserNumber = user.nTeamNumber - 95;
        }
        if (!user.bInUse) return;
        SetSlotTeamIndex(slot, IsAIGameType(gameType) ? 1 : GetScoreBoardTeam(gameType, user.nTeamNumber));
        if (!user.bComputer) return;
        // From here on the count means people only: 8 users of whom 3 are computers leave 5. It
        // never falls below 0, and PrepareRound hands it on as the number of users.
        if (users.nCount > 0) --users.nCount;
        // The bot's index isn't always the slot: in a mixed match slot 6 is bot 2, and the slots 0
        // to 4 all give bot 0.
        if (IsBotGameType(gameType)) DressBot(user, GetBotIndex(slot));
    }

    /// A bot whose character isn't in the tables stays as it was sent.
    static void DressBot(UserInfo& user, int bot) {
        const BotRoomDataAgent& bots = BotRoomDataAgent::GetInstance();
        const CharacterTypeBute* const type = GetCharacterTypeBute(bots.PickSlotCharacter(bot));
        const ItemBute* const character = type ? FindItemButeByCode(type->ItemID) : nullptr;
        if (!character) return;
        SetCharacterItem(user, *character);
        // Replaces the "[COM] " name that SeatUser has just given. The rank comes from the same
        // bot data.
        user.szUserCharname = bots.GetRoomBotName().substr(0, 12);
        user.nRank = static_cast<std::uint8_t>(bots.GetRoomBotNameValue());
    }

    void ReadRules() {
        m_Ar.Float(m_Room.fRespawnTime);
        m_Ar.Flag(m_Room.bTeamDamage);
        m_Ar.Bits(m_Room.nThrowAxe, 8);
        m_Ar.Flag(m_Room.bVVIP);
        m_Ar.Bits(m_Room.nWeaponMode, 8);
        CheckWeaponMode();
        m_Ar.Flag(m_Room.bThrowOption);
        m_Ar.Flag(m_Room.bHandicap);
        AllBits(m_Ar, m_Room.anTeamHandicap, 32);
        for (auto& row : m_Room.szRewardCode)
            for (std::string& code : row) code = m_Message.ReadString(11);
        m_Ar.Flag(m_Room.bWireBomb);
        m_Ar.Flag(m_Room.bZeda4Expansion);
        m_Ar.Flag(m_Room.bFixedRoundTime);
        // Overrides the value read further up. It can only be done here, as the flag is the last
        // field of the message.
        if (m_Room.bFixedRoundTime) m_Room.nThrowAxe = 255;
    }

    /// In most game types the map decides: by the first group of weapons that it allows.
    void CheckWeaponMode() {
        if (!m_pMap || HasTrait(m_Room.nGameType, kChoosesWeapons)) return;
        const auto& groups = m_pMap->UseWeapons;
        // The mode is the position of the first allowed group: with only the third one allowed it
        // is 2. If none is, all weapons are. A differing mode from the room is logged and
        // replaced, not refused.
        const auto first = std::ranges::find(groups, true);
        const int mapMode = first == groups.end() ? kRoomAllWeapons : static_cast<int>(first - groups.begin());
        if (m_Room.nWeaponMode == mapMode) return;
        PrintLog(PrintLevel::Information, "WeaponType is not correct. %d,%d", m_Room.nWeaponMode, mapMode);
        m_Room.nWeaponMode = mapMode;
    }

    MessageReader m_Message;
    // Reads through m_Message, so both share one position and can be used in turn. It must be
    // declared after m_Message, which has to exist when this is built.
    FieldReader m_Ar;
    /// The map's order has set these two.
    RoomInfo m_Room{.nBombTeam = GetRoomInfo()->nBombTeam, .nHiddenTeam = GetRoomInfo()->nHiddenTeam};
    const MapBute* const m_pMap = GetMapBute(GetCurrentMapIndex());
    std::int32_t m_nRoundLimit = 0, m_nBotLevel = 0, m_nBotWeaponMode = 0;
};

/// One round of training, whatever the room says.
void ApplyTrainingSettings(RoomInfo& room) {
    if (!IsOneOf(room.nGameType, kGameTypeTutorial, kGameTypeWeaponTraining)) return;
    room.bFixedStarts = room.bMayEndEarly = room.bOnlyReportsLatecomers = false;
    room.nRoundLimit = room.nGoal = 1;
    if (room.nGameType == kGameTypeTutorial) room.nWinType = kWinByRounds;
}

/// The last room may have been played in the same world.
void ForgetLastRoom() {
    for (int slot = 0; slot < kMaxPlayers; ++slot)
        if (CCharacter* const character = g_pCharacterMgr->GetCharacter(slot);
            character && character->m_nCharacterKind == kCharacterComputer)
            RemoveComputerPlayer(*character);
    CDistributionBoxMgr::Instance().Reset();
    // Without a round manager there is nothing to unlink. Otherwise the tie is cut at both ends:
    // the manager loses its event, and the event its owner, before the next match chooses again.
    if (!g_pRoundMgr) return;
    // Some game types have no event.
    if (IRoundEndEvent* const event = std::exchange(g_pRoundMgr->m_pRoundEndEvent, nullptr)) event->m_pOwner = nullptr;
}

void StartSupplyBoxes(int gameType) {
    // The transformation types apart from Zeda4, and Vazu6 besides. The start points are loaded
    // before Init.
    const bool hasBoxes =
        (IsTransformationGameType(gameType) && gameType != kGameTypeZeda4) || gameType == kGameTypeVazu6;
    if (!hasBoxes) return;
    CDistributionBoxMgr::Instance().LoadBoxStartPoints();
    CDistributionBoxMgr::Instance().Init(false);
}

void PrepareRound(RoomInfo& room, UserInfos& users) {
    SetUserCount(users.nCount);  // a match without users counts as over
    if (g_pRoundMgr) g_pRoundMgr->InitMatch(room);
    // After InitMatch, which still gets the room's own figures; the choice of the event below
    // already sees those of the training.
    ApplyTrainingSettings(room);
    StartSupplyBoxes(room.nGameType);
    if (!g_pRoundMgr) return;
    // Chosen before the rule's hook runs, so the hook finds an event in place. On a map for kills
    // only, the last step replaces it again, whatever the hook did.
    g_pRoundMgr->SetRoundEndEvent(ChooseRoundEndEvent(room));
    RuleHook_OnRoomInfoSet(*g_pRoundMgr, users.tUser);
    if (room.nMapKind == kMapKindKillsOnly)
        g_pRoundMgr->SetRoundEndEvent(&GetRoundEndEvent(RoundEndEventKind::TeamDeathMatch));
}

void NameComputerPlayers(UserInfos& users, int gameType) {
    int bots = 0;
    for (UserInfo& user : users.tUser) {
        if (!user.bInUse) continue;
        // Counted apart from the slots: computers in slots 1 and 4 become " BOTS00" and " BOTS01".
        // CreateComputerPlayers counts in the same order, so these numbers agree with the bot
        // numbers there.
        if (user.bComputer) user.szUserID = FormatString(" BOTS%02d", bots++);
        if (IsAIGameType(gameType)) user.nTeam = 1;
    }
}

void SetUpBot(BotDataContainer& data, int bot) {
    const BotRoomDataAgent& bots = BotRoomDataAgent::GetInstance();
    const int level = bots.GetSlotBotLevel(bot);
    // Level and weapon are set before the table values are loaded; the variants for each weapon
    // class come last, on top of those.
    data.SetLevel(level);
    data.SetWeapon(bots.GetSlotBotWeapon(bot));
    data.LoadBotTableValues();
    for (int weaponClass = 0; weaponClass < BotDataContainer::kWeaponClasses; ++weaponClass)
        data.SetValue(weaponClass, bots.PickTableVariant(level, weaponClass));
}

void CreateComputerPlayer(int slot, std::uint8_t team, int botNumber) {
    CCharacter* const character = g_pCharacterMgr->CreateCharacter({}, team, kCharacterComputer, botNumber);
    if (!character) return;
    character->m_nJoinTime = g_pServer->Milliseconds();
    // A character of a class without bot data is still created and seated, only without these
    // settings.
    if (auto* const data = dynamic_cast<BotDataContainer*>(character)) SetUpBot(*data, GetBotIndex(slot));
    // The slot that the character manager gave, which is the one that counts for the round and the
    // start place; `slot` only tells which user is meant.
    const std::uint8_t index = g_pCharacterMgr->GetSlotIndex(character);
    if (g_pRoundMgr) g_pRoundMgr->AddPlayer(index, character, team, false);
    if (GameStartPoint* const startPoint = GetGameStartPoint())
        character->m_nStartSlot = static_cast<std::int8_t>(startPoint->ClaimStartSlot(index, false));
    character->OnMsgFirstUpdate();
}

void CreateComputerPlayers() {
    int bots = 0;
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        // Read from the stored users, so SetUserInfos must have run before.
        const UserInfo& user = *GetUserInfoSlot(slot);
        if (user.bInUse && user.bComputer) CreateComputerPlayer(slot, user.nTeam, bots++);
        PrintLogMsg(kLogUserOfRoom, user.szUserID, user.bInUse);
    }
}

/// In the escape match the teams begin with what they are said to have won before.
void SetEscapeScore(RoomInfo& room) {
    room.bTeamChange = room.nGameType == kGameTypeEscape;
    if (!room.bTeamChange || !g_pRoundMgr) return;
    CRoundTeamTable& teams = g_pRoundMgr->m_TeamTable;
    // Every team gets the room's goal as the first value of its record and 0 for the others: a
    // goal of 3 lets each start with 3.
    for (int team = 0; team < teams.m_nTeamCount; ++team)
        teams.SetTeamRecord(static_cast<std::uint8_t>(team), room.nGoal, 0, 0, 0);
}

}  // namespace

void CLTServerShell::OnMsg_ServerApp_SetRoomInfo(MessageReader message) {
    const auto users = std::make_unique<UserInfos>();
    RoomMessage order(message);
    if (!order.Read(*users)) return;
    // Only once the order was read completely, so that a cut one leaves the last room and its
    // computer players untouched. It must come before Apply, which overwrites the room.
    ForgetLastRoom();
    if (!std::exchange(m_bTestRoom, false)) CGameOption::GetInstance().Load();  // else the level has just done so
    order.Apply(*users);
    RoomInfo& room = *GetRoomInfo();
    PrintLogMsg(kLogRoomOrder, room.nRoundLimit);
    if (g_pRoundMgr) {  // each match has its own, of the classes that its rule wants
        CreateAIEventObject();
        CreateDropBoxHandler();
    }
    // Only logged: the setup goes on without a rule.
    if (!GetGameRule())
        PrintLog(PrintLevel::Error, "Map %d isn't made for game type %d: its MapRuleSubType is %d",
                 GetCurrentMapIndex(), room.nGameType, GetCurrentMapKind());
    PrepareRound(room, *users);
    // Before CreateComputerPlayers, which claims start places; a later reset would come after
    // those claims.
    if (GameStartPoint* const startPoint = GetGameStartPoint()) startPoint->Reset();

    PrintLogMsg(kLogUserCount, users->nCount);
    // The count has no computers in it any more, so a room with nobody else in it is logged here
    // as well. The setup continues all the same.
    if (users->nCount <= 0 || users->nCount > kMaxPlayers)
        PrintLog(PrintLevel::Error, "!err: CLTServerShell::ServerAppMessageFn(), line_1828\nsRoomInfo.iMaxUserNum : %d",
                 users->nCount);
    // Names and teams have to be final before the users are stored, because the computer players
    // are created from the stored ones.
    NameComputerPlayers(*users, room.nGameType);
    SetUserInfos(*users);
    CreateComputerPlayers();

    // Assigns the whole timer, so the seconds begin at 0 again even if an earlier order had
    // started it.
    m_StartWait = {.bActive = true};
    m_bAllPlayerReady = false;  // until then a spectating server has to ask again
    m_nAIController = kNoPlayer;
    SetEscapeScore(room);
    for (int slot = 0; slot < kMaxPlayers; ++slot) ApplyModeCharacterToSlot(slot);
}
