/*
 * Checks how the character manager ties seats, clients and characters together. A test fills a
 * seat with Seat, lets a client of that name in with Join or makes a bot with AddComputerPlayer,
 * then looks the result up through PlayerOf or the manager. The seats and the manager are globals
 * that outlast a single call, so a seat has to be filled before the join that reads it. Effects on
 * others are read from the messages that clients and the server application have heard.
 */
#include "character/character_mgr.h"

#include "character/ai_obj.h"
#include "data/item_bute.h"
#include "equipment/armor.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "protocol/ai.h"
#include "protocol/server_app.h"
#include "shell/globals.h"
#include "tests/support/match_fixture.h"

namespace {

constexpr std::uint16_t kKnife = 10;

struct CharacterMgr : MatchFixture {
    void SetUp() override { StartMatch(); }
    // The cast turns a character of another class into null, so null here means that no human
    // plays for this client.
    CPlayerObj* PlayerOf(HCLIENT client) {
        return dynamic_cast<CPlayerObj*>(g_pCharacterMgr->GetCharacterByClient(client));
    }

    // Returns the seat itself, so a test can go on filling it. The user number follows from the
    // slot: slot 4 gets 104. Weapons, items and the observer flag stay as they were.
    static UserInfo& Seat(int slot, const char* id, bool isComputer = false) {
        UserInfo& user = *GetUserInfoSlot(slot);
        user.bInUse = true;
        user.szUserID = user.szUserCharname = id;
        user.nUserNumber = 100 + slot;
        user.bComputer = isComputer;
        return user;
    }
    // The 7 isn't the slot: a bot seated at 15 is made with it too and still reports itself as
    // player 15.
    CAIObj* AddComputerPlayer(int slot) {
        Seat(slot, " BOTS07", true);
        return dynamic_cast<CAIObj*>(g_pCharacterMgr->CreateCharacter({}, 0, kCharacterComputer, 7));
    }
};

TEST_F(CharacterMgr, AUserTakesHisSlotWithWhatHeOwns) {
    UserInfo& user = Seat(5, "anna");
    user.tItem[0] = {.nId = 12, .nType = kUseHeal, .nValue = kOtherItemWeapon};
    user.tItem[2] = {.nId = 13, .nType = kUseHeal, .nValue = kCapsuleWeapon};
    user.tAchievement[0] = {.nMainCode = 1, .nLevel = 4, .nType = 13, .nValue = 9, .nLimitCount = 0};
    const HCLIENT client = Join("anna");
    const CPlayerObj* const player = PlayerOf(client);
    ASSERT_NE(player, nullptr);
    EXPECT_EQ(player->tCharacterIndex, 5);
    EXPECT_EQ(g_pCharacterMgr->GetSlotIndex(player), 5);
    // Items lie at 0 and 2, and the empty place between them counts as well.
    EXPECT_EQ(player->GetInventoryCount(), 3) << "up to the last one";
    EXPECT_EQ(player->m_nItemAmmoKind, kCapsuleWeapon);
    EXPECT_EQ(HeardByServerApp(AppNotice::HumanCount, 1).size(), 1u);

    // Set after the join, so a character has to be made anew to get the knife from the seat.
    user.anWeapon[2] = kKnife;
    for (int i = 0; i < 2; ++i) {  // the second time in place of the first one
        const CCharacter* const again = g_pCharacterMgr->CreateCharacter(client, 0, kCharacterHuman, 0);
        ASSERT_NE(again, nullptr);
        EXPECT_NE(GetWeapon(again->GetWeaponSlotItem(kTargetSlotMelee)), nullptr);
    }
}

TEST_F(CharacterMgr, NobodyPlaysForAUserWhoIsThereOrForAComputerPlayer) {
    Seat(2, "anna");
    AddComputerPlayer(3);
    const HCLIENT anna = Join("anna");
    // One name is already playing, one seat belongs to a bot and one name has no seat. Each of
    // them gets no object and is disconnected, and the count of 2 below shows that none left a
    // character behind.
    for (const char* name : {"anna", " BOTS07", "unknown"}) {
        const HCLIENT stranger = engine.AddClient(name);
        EXPECT_EQ(engine.EnterWorld(stranger), nullptr) << name;
        EXPECT_FALSE(engine.IsConnected(stranger)) << name;
    }
    EXPECT_NE(PlayerOf(anna), nullptr);
    EXPECT_EQ(g_pCharacterMgr->GetCharacterCount(), 2);

    // The seat outlasts the character, so the same name that was refused above gets back into slot
    // 2 once its first client has gone.
    engine.RemoveClient(anna);
    EXPECT_EQ(PlayerOf(Join("anna"))->tCharacterIndex, 2);
}

TEST_F(CharacterMgr, ANewcomerKeepsHisKnifeWhenHisPredecessorGoes) {
    // AddComputerPlayer seats slot 7 again but doesn't touch the weapons, so the knife set here
    // reaches both bots.
    Seat(7, " BOTS07", true).anWeapon[2] = 10;
    // The second bot pushes the first out of slot 7. Both have the same slot and the same knife,
    // so clearing up after the first must not take the weapon that the second already holds.
    for (int i = 0; i < 2; ++i) {
        const CAIObj* const bot = AddComputerPlayer(7);
        EXPECT_TRUE(GetHeldWeapon(bot->GetWeaponSlotItem(kTargetSlotMelee)));
    }
}

TEST_F(CharacterMgr, CountsAreThoseOfTheTakenSlots) {
    AddComputerPlayer(15);
    const HCLIENT first = Join();
    EXPECT_EQ(g_pCharacterMgr->GetCharacterCount(), 2);
    EXPECT_EQ(g_pCharacterMgr->GetPlayerCharacterCount(), 1);

    // Neither an empty slot nor a number beyond the last slot may change the counts.
    g_pCharacterMgr->DeleteCharacter(9);  // nobody is there
    g_pCharacterMgr->DeleteCharacter(99);
    BaseClass* const other = TheServer().CreateObject(TheServer().FindClass("CAIObj"), {});
    // The bot takes the human's slot without a deletion beforehand. The total stays at 2 while the
    // humans go from 1 to 0, and the server application is told the new number.
    g_pCharacterMgr->SetCharacter(dynamic_cast<CAIObj*>(other), PlayerOf(first)->tCharacterIndex);
    EXPECT_EQ(PlayerOf(first), nullptr);
    EXPECT_EQ(g_pCharacterMgr->GetCharacterCount(), 2);
    EXPECT_EQ(g_pCharacterMgr->GetPlayerCharacterCount(), 0);
    EXPECT_EQ(HeardByServerApp(AppNotice::HumanCount, 0).size(), 1u);
}

TEST_F(CharacterMgr, WhoeverLeavesHandsOverThePlayersThatHeChecks) {
    const HCLIENT first = Join(), second = Join(), third = Join();
    // Noted while all three are there, since PlayerOf finds nobody for a client who has left.
    const std::uint8_t slots[] = {PlayerOf(first)->tCharacterIndex, PlayerOf(second)->tCharacterIndex,
                                  PlayerOf(third)->tCharacterIndex};
    // m_nChecker holds the slot of the player who checks this one. When the third leaves, the
    // first passes to the second and the second to the first, as nobody may check himself; the
    // last one left has no checker.
    PlayerOf(first)->m_nChecker = PlayerOf(second)->m_nChecker = slots[2];
    engine.RemoveClient(third);
    EXPECT_EQ(PlayerOf(first)->m_nChecker, slots[1]);
    EXPECT_EQ(PlayerOf(second)->m_nChecker, slots[0]);
    engine.RemoveClient(second);
    EXPECT_EQ(PlayerOf(first)->m_nChecker, kNoPlayer);
}

TEST_F(CharacterMgr, WhoeverLeavesGivesHisArmourBack) {
    const HCLIENT client = Join();
    const int armor = AcquireArmor(130), shield = AcquireArmor(131);
    PlayerOf(client)->SetStateByte(0, static_cast<std::uint8_t>(armor));
    PlayerOf(client)->SetStateByte(2, static_cast<std::uint8_t>(shield));
    engine.RemoveClient(client);
    // Getting the same numbers as before shows that both entries were free again. The player knows
    // them only through his state bytes 0 and 2, so leaving has to read those before they are
    // lost.
    EXPECT_EQ(AcquireArmor(130), armor);
    EXPECT_EQ(AcquireArmor(131), shield);
}

TEST_F(CharacterMgr, ReportsOnceThatEverybodyIsFarAway) {
    HCLIENT clients[4];
    // The assignment inside the call fills the array through the loop's reference.
    for (HCLIENT& client : clients) PlayerOf(client = Join())->m_nPing = 200;
    const int slot = PlayerOf(clients[1])->tCharacterIndex;
    // The 29 is short of the limit. The next call finds one ping at 199 and clears the sum, so the
    // second 29 stands alone and still nothing is sent; without the clearing it would be 29 + 29 =
    // 58.
    g_pCharacterMgr->UpdateReversePing(29, slot);
    PlayerOf(clients[3])->m_nPing = 199;
    g_pCharacterMgr->UpdateReversePing(1, slot);  // starts anew
    PlayerOf(clients[3])->m_nPing = 200;
    g_pCharacterMgr->UpdateReversePing(29, slot);
    EXPECT_TRUE(Heard(clients[1], MSG_SC_REVERSEPING).empty());
    // These steps carry the sum past the limit. One message goes out, not one for each further
    // step, and it goes to the player of the given slot alone.
    for (int i = 0; i < 40; ++i) g_pCharacterMgr->UpdateReversePing(1, slot);
    EXPECT_EQ(Heard(clients[1], MSG_SC_REVERSEPING).size(), 1u);
    EXPECT_TRUE(Heard(clients[0], MSG_SC_REVERSEPING).empty());
}

TEST_F(CharacterMgr, TheScoreBoardHidesObserversAndEqualScoresShareARank) {
    Seat(4, "anna");
    // The flag has to be there before the join, which makes the character an observer by it.
    Seat(6, "guest").bObserver = true;
    Seat(9, "bert");
    CPlayerObj* const anna = PlayerOf(Join("anna"));
    CPlayerObj* const guest = PlayerOf(Join("guest"));
    CPlayerObj* const bert = PlayerOf(Join("bert"));
    EXPECT_EQ(guest->m_nCharacterKind, kCharacterObserver);
    anna->m_tScore[kScoreKills] = bert->m_tScore[kScoreKills] = 3;
    anna->m_tScore[kScoreAIKillScore] = 999;

    std::array<ScoreBoardRecord, kMaxPlayers> records;
    // The observer takes a record too, in slot order between the others, but -2 stands in place of
    // his kills and ping.
    ASSERT_EQ(g_pCharacterMgr->WriteCharacterNames(records), 3);
    EXPECT_EQ(records[0].m_szName, "anna");
    EXPECT_EQ(records[0].m_nAIScore, 99);
    EXPECT_EQ(records[0].m_nUserNumber, 104);
    EXPECT_EQ(records[1].m_tScore[kScoreKills], -2);
    EXPECT_EQ(records[1].m_nPing, -2);
    EXPECT_EQ(records[2].m_nPlayer, 9);
    // A rank is the number of players ahead: bert is level with anna and shares 0, and the guest
    // behind both gets 2, not 1.
    EXPECT_EQ(g_pCharacterMgr->GetScoreRank(9), 0);
    EXPECT_EQ(g_pCharacterMgr->GetScoreRank(6), 2);
}

TEST_F(CharacterMgr, ARoundPutsTheWeaponAwayAndKeepsTheSecondPart) {
    CPlayerObj* const player = PlayerOf(Join());
    CWeapon& rifle = *GetWeapon(CreateWeapon(1, player->tCharacterIndex));
    CWeapon& part = *GetWeapon(CreateWeapon(2, player->tCharacterIndex));
    const HOBJECT model = rifle.m_hWorldObject;
    // Made visible and attached first, so that the checks below can tell that the reset hid and
    // detached the model.
    g_pCommon->SetFlags(model, FlagWord::Main, kFlagVisible, kFlagVisible);
    player->m_pWeapon = &rifle;
    player->m_pAltWeapon = &part;
    player->m_hWeaponModel = TheServer().Attach(player->m_hObject, model, "", {}, {}, false);
    player->m_vecTimeItems = {{0, 3}};
    player->ResetForRound();
    EXPECT_EQ(player->m_pWeapon, nullptr);
    EXPECT_EQ(player->m_pAltWeapon, &part);
    EXPECT_FALSE(engine.ParentOf(model));
    EXPECT_EQ(TheServer().Common()->Flags(model, FlagWord::Main) & kFlagVisible, 0u);
    EXPECT_TRUE(player->m_vecTimeItems.empty());

    // In this mode the second part doesn't outlast the round either.
    GetRoomInfo()->nGameType = kGameTypeNano3;
    player->ResetForRound();
    EXPECT_EQ(player->m_pAltWeapon, nullptr);
}

TEST_F(CharacterMgr, TheDriverOfAComputerPlayerHearsWhatHappensToHim) {
    host::Level level;
    // The floor's top is at y = 50.
    level.boxes = {{{-1000, -100, -1000}, {1000, 50, 1000}, 0}};
    engine.SetLevel("floor", std::move(level));
    ASSERT_TRUE(engine.LoadWorld("floor") && engine.StartWorld());
    const HCLIENT driver = Join(), other = Join();
    CAIObj* const computer = AddComputerPlayer(15);
    ASSERT_NE(computer, nullptr);
    TheServer().SetPosition(computer->m_hObject, {10, 400, 20});
    // Joining sends messages of its own; from here on the counts cover just what the bot does.
    ForgetMessages();

    computer->SendAIScore();  // nobody drives him yet
    EXPECT_TRUE(Heard(driver, MSG_SC_AI_SCORE).empty());
    computer->m_hControllerClient = driver;
    // Respawn sets him down from 400 to 190, which is 140 above the floor. Everybody hears of it,
    // but the score goes to his driver alone.
    computer->Respawn(false, 0, 3);
    EXPECT_EQ(computer->GetPosition(), (LTVector{10, 190, 20}));
    EXPECT_EQ(Heard(other, MSG_SC_AI_RESPAWN).size(), 1u);
    EXPECT_EQ(Heard(driver, MSG_SC_AI_SCORE).size(), 1u);
    EXPECT_TRUE(Heard(other, MSG_SC_AI_SCORE).empty());

    // Spawn protection would swallow the hits, and 1000 health lets him survive both of them.
    computer->m_bSuperMode = false;
    computer->m_nHealth = 1000;
    DamageStruct hit{.m_fDamageAmount = 456.7f};
    EXPECT_TRUE(computer->ApplyDamage({}, hit));
    // The fraction of 456.7 is dropped, and 456 - 256 = 200 is what fits into the notice.
    const auto notice = HeardOnce<GAMEPROTO_SC_AI_DAMAGE>(driver, MSG_SC_AI_DAMAGE);
    EXPECT_EQ(notice.m_nPlayer, 15);
    EXPECT_EQ(notice.m_nDamage, 200);  // 8 bits
    // The messages aren't forgotten in between, so a count that is still 1 means the second hit
    // sent none.
    hit.m_bNoDamageNotice = true;
    computer->ApplyDamage({}, hit);
    EXPECT_EQ(Heard(driver, MSG_SC_AI_DAMAGE).size(), 1u);

    // Centred at y = 100 and reaching 10 up, the bridge has its top at 110. Update lifts him to
    // 110 + 140 = 250.
    const ObjectCreateInfo bridge{.objectType = ObjectType::WorldModel, .flags = kFlagSolid, .position = {10, 100, 20}};
    TheServer().Physics()->SetDims(TheServer().CreateObject(TheServer().FindClass("BaseClass"), bridge)->m_hObject,
                                   {200, 10, 200});
    computer->Update();
    EXPECT_NEAR(computer->GetPosition().y, 250, 0.01) << "a bridge holds him";
}

}  // namespace
