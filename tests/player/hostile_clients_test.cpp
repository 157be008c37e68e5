// Clients that send whatever they like, in every kind of match. The sanitizers see what it does; here stands only that
// the match goes on and that no message costs much. For a long run, and for one with other messages:
//
//     HOSTILE_MESSAGES=500000 HOSTILE_SEED=7 ./test '*HostileClients*'

#include "character/character_mgr.h"
#include "data/item_bute.h"
#include "host/server_app.h"
#include "player/player_obj.h"
#include "protocol/presence.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/map_kinds.h"
#include "shell/room_info.h"
#include "tests/server/server_fixture.h"
#include "tests/support/hostile_messages.h"
#include "tests/support/settings.h"

namespace {

// The game type and the map's rule together name one run of the test; a map kind of 0 stands for a
// plain map.
struct MatchKind {
    int gameType;
    int mapKind = 0;
};

/// After those of the sample. A client can put any weapon into its slots.
constexpr const char* kWeaponsThatDoMore = R"(
(Weapon (WeaponIndex 16) (WeaponClass 3) (WeaponPrice 1) (AmmoPerMagazine 30) (MaxAmmo 90) (LinkWeaponIndex 17 1 -1 0 0)
    (LinkWeaponModeCheck1 1 17) (WhenFullChargingLinkWeapon 17) (SubWeaponIndex 19))
(Weapon (WeaponIndex 17) (WeaponClass 3) (AmmoPerMagazine 30) (MaxAmmo 90) (LinkWeaponIndex 16 1 -1 0 0))
(Weapon (WeaponIndex 18) (WeaponClass 7) (TargetSlot 2) (SubType 26) (AmmoPerMagazine 1))
(Weapon (WeaponIndex 19) (WeaponClass 6) (SubType 13) (AmmoPerMagazine 9) (MaxAmmo 9))
(Weapon (WeaponIndex 20) (WeaponClass 3) (SubType 19) (SpecialWeaponType 18) (AmmoPerMagazine 99))
(Weapon (WeaponIndex 21) (WeaponClass 12) (TargetSlot 2) (Range 900) (AmmoDamage 20))
(Weapon (WeaponIndex 22) (TargetSlot 1) (SubType 16) (AmmoPerMagazine 3) (MaxAmmo 9) (SubWeaponIndex 19)
    (GunAttributes ReloadAttributes WhenReloadThrowAttack))
)";
// One more than the last index above, 22. Equip draws from 1 to kWeapons - 1, so a weapon added to
// the text needs a higher number here.
constexpr std::uint32_t kWeapons = 23;
// Equip refers to these two items by their indices 20 and 21, so both places must change together.
constexpr const char* kMedicine =
    "(Item (ItemIndex 20) (PeriodCount 1) (CountType 1) (Func4 46) (Func5 20)) (Item (ItemIndex 21) (PeriodCount 1) "
    "(CountType 1) (Func4 45))";

class HostileClients : public ServerFixture, public testing::WithParamInterface<MatchKind> {
protected:
    // The map, weapon and item tables are written first, because the engine is given their folder
    // before it starts. The map comes before the room, and the clients only get their names here;
    // Player connects each of them when he first has something to say.
    void StartRoom() {
        WriteFile("rez/butes/bf009.ltc",
                  PackLikeSample("(Map (MapIndex 0)) (Map (MapIndex 1) (MapName Arena) (MapFileName Arena.dat)"
                                 " (RevitalizeMap 1) (MaxPlayers 16) (UseWeapons 1 0 0 0 0 0) (HellPosY -500)"
                                 " (MapRuleSubType " +
                                 std::to_string(GetParam().mapKind) + "))"));
        WriteFile("rez/butes/bf005.ltc",
                  PackLikeSample(ReadFile("sample/butes/bf005-weapons.txt") + kWeaponsThatDoMore));
        WriteFile("rez/butes/bf011.ltc", PackLikeSample(ReadFile("sample/butes/bf011-items.txt") + kMedicine));
        engine.SetDataFolders({folder, PackedTables(), "sample", "sample/worlds"});
        engine.SetTableFolder("sample/tables");
        // Nothing here reads what is sent, and over a long run the record would only grow.
        engine.sent.isOn = false;
        ASSERT_EQ(engine.Start(static_cast<std::uint8_t>(GetParam().gameType)), StartResult::Ok);
        // A fixed seed for the game's own chance, so that the same settings give the same match.
        engine.Shell()->SRand(1);

        host::Room room{.gameType = GetParam().gameType, .startWithAnyPlayer = true};
        for (const int slot : {0, 1, 8, 9, 10}) {
            const std::string name = "player" + std::to_string(slot);
            room.users[slot] = {.id = name,
                                .name = name,
                                .number = 100 + slot,
                                .team = static_cast<std::int8_t>(TeamOfSlot(slot)),
                                .character = 1,
                                .weapons = {101, 108, 110, 112}};
            m_Clients.push_back({name});
        }
        // The computer's player is a target for the others. He is not among m_Clients, so no
        // message is sent in his name.
        room.users[11] = {.id = "computer", .name = "computer", .number = 111, .team = 1, .isComputer = true};
        ASSERT_EQ(engine.ReceiveFromServerApp(host::OrderMap(1, static_cast<std::uint8_t>(GetParam().gameType))), 0u)
            << testing::PrintToString(log);
        engine.ReceiveFromServerApp(host::OrderRoom(room));
        g_pRoundMgr->m_bEverybodyReady = true;
    }

    /// The living object of a client, who comes back if he has been thrown out.
    CPlayerObj* Player(std::size_t index) {
        Client& client = m_Clients[index];
        // A client who never came and one who was thrown out take the same way in. A new
        // connection counts its messages from the start, hence the sequence number 1.
        if (!engine.IsConnected(client.handle)) {
            client.handle = engine.AddClient(client.name);
            engine.EnterWorld(client.handle);
            GAMEPROTO_CS_FIRSTUPDATE update;
            update.m_nSequence = 1;
            Send(client.handle, Pack(MSG_CS_FIRSTUPDATE, update));
        }
        // The cast gives null if the client has no object or one of another class, and the test
        // then stops at its check for null.
        auto* const player = dynamic_cast<CPlayerObj*>(g_pServer->ClientObject(client.handle));
        if (player && !player->m_bAlive) {
            // The match may have moved him to another team, so the one that belongs to his slot is
            // restored before he respawns.
            g_pRoundMgr->m_TeamTable.m_Slots[player->tCharacterIndex].m_nTeam = TeamOfSlot(player->tCharacterIndex);
            player->Respawn(false, 0, -1);
            // He gets the weapons of his first bag again, and empty places are passed over.
            for (const std::uint16_t weapon : GetUserInfoSlot(player->tCharacterIndex)->tBag[0].anWeapon)
                if (weapon != kNoWeapon) player->GiveWeapon(weapon);
            player->SetCurrentWeapon(kTargetSlotPrimary, {});
            player->m_nVVIPBuffValue = 1;  // he can kick
        }
        return player;
    }

    /// What a match may have done for him.
    static void Equip(CPlayerObj& player, HostileMessages& random) {
        player.GiveWeapon(static_cast<std::uint16_t>(1 + random.Below(kWeapons - 1)));
        player.m_aInventory[0] = {.nId = 20, .nType = kUseHeal, .nValue = kCapsuleWeapon, .nCount = 100};
        player.m_aInventory[1] = {.nId = 21, .nType = kUseRevive, .nCount = 100};
        player.m_aInventory[2] = {.nId = 5, .nType = kUseKeepBags};
        // The count is 2 or 3, so the third item is within the inventory only about half of the
        // time.
        player.m_nInventoryCount = 2 + static_cast<int>(random.Below(2));
        player.m_nGameMoney = 5000;
        g_pRoundMgr->GetRespawnInfo(player.tCharacterIndex)->m_fBuyTimeLeft = 10;
        // Brings the computer's player back to life, so that the others keep having somebody to
        // hit.
        CCharacter* const computer = g_pCharacterMgr->GetCharacter(11);
        if (computer && !computer->m_bAlive) computer->Respawn(false, 0, -1);
        if (IsAIGameType(GetGameType())) player.m_Boost.m_bActive = true;
        // About one call in four transforms the player, with a number from 1 to 15 that changes
        // from call to call.
        if (IsTransformationGameType(GetGameType()) && random.Below(4) == 0)
            player.BecomeNano(1000, static_cast<int>(1 + random.Below(15)), kNoPlayer, true, GetGameType());
    }

    struct Client {
        std::string name;
        HCLIENT handle;
    };
    std::vector<Client> m_Clients;
};

TEST_P(HostileClients, DoNoHarm) {
    StartRoom();
    // The steps reach from a smooth frame to a stall of 2.5 seconds. The short one stands twice
    // and is drawn twice as often.
    constexpr float kFrames[] = {1.0f / 60, 1.0f / 60, 0.1f, 0.5f, 2.5f};
    constexpr double kMostExpensive = 1;  // seconds of a slow build

    // Each kind of match hears something else.
    const int seed = Setting("HOSTILE_SEED", 1) * 100000 + GetParam().gameType * 1000 + GetParam().mapKind % 1000;
    HostileMessages messages(static_cast<unsigned>(seed));
    const int count = Setting("HOSTILE_MESSAGES", 1000);
    // Stops at the first failure. This also covers StartRoom, where a failed ASSERT leaves only
    // that function and not the test.
    for (int i = 0; i < count && !HasFailure(); ++i) {
        // A frame runs before about one message in eight, so many messages arrive within the same
        // frame, as they may from a real client.
        if (messages.Below(8) == 0) engine.RunFrame(kFrames[messages.Below(std::size(kFrames))]);
        // Now and then the round is declared started, so that messages also meet the rules of a
        // running round.
        if (messages.Below(50) == 0) g_pRoundMgr->m_bRoundStarted = g_pRoundMgr->m_bCountedRound = true;
        const std::size_t sender = messages.Below(static_cast<std::uint32_t>(m_Clients.size()));
        CPlayerObj* const player = Player(sender);
        ASSERT_NE(player, nullptr);
        if (messages.Below(30) == 0) Equip(*player, messages);
        // What is known is asked anew for each message, since the one before may have changed the
        // match. The message is made before the clock starts, so its making does not count.
        const MessageReader message = messages.Next(GetKnowledge(player->tCharacterIndex));

        // Processor time instead of time on the clock, so that a busy machine does not make a
        // message look expensive.
        const double start = CpuSeconds();
        Send(m_Clients[sender].handle, message);
        EXPECT_LT(CpuSeconds() - start, kMostExpensive) << GetMessageName(messages.LastNumber());
    }
}

std::vector<MatchKind> AllMatchKinds() {
    std::vector<MatchKind> kinds = {
        {kGameTypeAI, kMapKindRacing},
        {kGameTypeAI, kMapKindBossArena},
        {kGameTypeTeamMatch, kMapKindSoccer},
        {kGameTypeTeamMatch, kMapKindRocketAndKnife},
        {kGameTypeTeamMatch, kMapKindNeckAttack},
        {kGameTypeTeamMatch, kMapKindGrenadeAndKnife},
        {kGameTypeAI2, kMapKindBrokenStation},
        {kGameTypeAI2, kMapKindShipyard},
        {kGameTypeAI2, kMapKindBattleShip},
        {kGameTypeAI3, kMapKindCanyon},
        {kGameTypeSpy, kMapKindSpy},
        {kGameTypeNanoSpecial},
        {kGameTypeTeamDeathMatch, kMapKindNoDeathTime},
    };
    // Adds each type of the range on a plain map. A type that is listed above without a map kind
    // must lie outside the range, or two runs would have the same name, which the test library
    // refuses.
    for (int gameType = kGameTypeTeamMatch; gameType <= kGameTypeWeaponMaster; ++gameType) kinds.push_back({gameType});
    return kinds;
}

// The name is built from both numbers, so a failure tells which match to repeat. It may contain
// only letters, digits and underscores.
INSTANTIATE_TEST_SUITE_P(All, HostileClients, testing::ValuesIn(AllMatchKinds()), [](const auto& info) {
    return "GameType" + std::to_string(info.param.gameType) + "Map" + std::to_string(info.param.mapKind);
});

}  // namespace
