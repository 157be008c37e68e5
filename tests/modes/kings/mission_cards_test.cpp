/*
 * Checks which mission cards are offered, what a mission does to points, weapons and places, and
 * how its objects live. SetCards replaces the card table, where the row number is the card's id,
 * and has to come before the match begins and before an agent reads the cards. BeginMission wins
 * the first fight with slot 0 and runs on to the mission. Tests of the choice use an agent of
 * their own, while tests of a mission may set roles by hand to bring about its result.
 */
#include "cheat/options.h"
#include "data/host_tables.h"
#include "equipment/weapon.h"
#include "modes/kings/map_point.h"
#include "modes/kings/objects/object_manager.h"
#include "modes/kings/points.h"
#include "protocol/fire.h"
#include "protocol/game_end.h"
#include "protocol/kings.h"
#include "protocol/weapon.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "tests/modes/kings/kings_match.h"

#include <algorithm>
#include <numbers>
#include <set>

namespace {

// Rows may stop early: "0 0 0" gives kind, level and in_rotation only, and "0 0 0 20 7 2" goes on
// as far as a penalty-free card with fail_points 2.
constexpr const char* kCardColumns = "kind:i level:i in_rotation:i time:i success_points:i fail_points:i penalty:i\n";

class MissionCards : public KingsMatchTest {
protected:
    void SetCards(std::string_view rows) {
        engine.SetTable(kMissionCardTable,
                        host::ParseHostTable(std::string(kCardColumns) + std::string(rows), "cards"));
    }
    void BeginMission() {
        BeginKings();
        RunTo(kKingsCommanderFight);
        WinFight(0);
        RunTo(kKingsMission);
    }
    /// What the commander is offered next, by an agent that only has a table.
    std::array<int, 3> Offer(CMissionCardAgent& agent) {
        agent.PrepareOffer();
        return {agent.GetOfferedCardId(0), agent.GetOfferedCardId(1), agent.GetOfferedCardId(2)};
    }
    // The first count of the four slots become followers and the rest commanders, since count goes
    // down with each slot. With 3, slots 0, 1 and 8 follow and 9 doesn't.
    void MakeFollowers(int count) {
        for (const int slot : {0, 1, 8, 9})
            SetKingsRole(&At(slot).Character(), count-- > 0 ? kKingsFollower : kKingsCommander);
    }
};

// ---- The choice

TEST_F(MissionCards, AreOfferedAnewEachTime) {
    // Ids are 20 and more, because offers are also compared with kinds.
    std::string rows;
    for (int id = 0; id < 20; ++id) rows += "0 0 0\n";
    for (const int kind : {1, 2, 3, 4, 5, 6, 7, 8, 16}) rows += std::to_string(kind) + " 0 1\n";
    SetCards(rows);
    BeginKings();
    RunScriptString("Kings_Probability_MissionCard_RandomCard_Chance <- -1;");
    CMissionCardAgent agent;
    agent.InitCards();
    // Id 20 is kind 1 and id 28 is kind 16. at throws for an id outside the nine, so an offer of
    // one of the filler rows can't pass unseen.
    const auto KindOf = [](int id) {
        return std::array{1, 2, 3, 4, 5, 6, 7, 8, 16}.at(static_cast<std::size_t>(id - 20));
    };

    MakeFollowers(3);
    ForgetMessages();
    std::array<int, 3> last{};
    // At most three of the nine kinds are barred for three followers. Of the six or more that are
    // left, the last offer takes up three, so three new ones can still be found.
    for (int i = 0; i < 8; ++i) {
        const std::array<int, 3> offer = Offer(agent);
        EXPECT_EQ(std::set<int>(offer.begin(), offer.end()).size(), 3u);
        for (const int id : offer) {
            EXPECT_FALSE(IsOneOf(KindOf(id), kCardMate, kCardMateJump, kCardThrowBomb)) << "three can't play it";
            EXPECT_EQ(std::ranges::count(last, id), 0) << "it was offered last time";
        }
        last = offer;
    }
    EXPECT_EQ(At(8).Heard<GAMEPROTO_SC_KINGS_MISSION_CHOICE>(MSG_SC_KINGS_MISSION_CHOICE).back().m_nCards, last);
    EXPECT_EQ(agent.GetOfferedCardId(3), -1);

    MakeFollowers(4);
    std::set<int> kinds;
    for (int i = 0; i < 30; ++i)
        for (const int id : Offer(agent)) kinds.insert(KindOf(id));
    EXPECT_EQ(kinds.size(), 9u);
}

struct HarderCards {
    int normalChance, veryHardChance;
    std::array<int, 3> cards;  ///< at the first, the fourth and the sixth offer
};
struct MissionLevels : MissionCards, testing::WithParamInterface<HarderCards> {};

// One agent makes six offers in a row. Kind 1 is there from the start with id 1, kind 2 joins at
// the fourth offer with id 4, and kind 3 at the sixth with id 5. The chances decide whether kind 1
// is offered in a harder version, which is id 2 or 3.
TEST_P(MissionLevels, RiseWithTheOffers) {
    SetCards("0 0 0\n1 0 1\n1 1 1\n1 2 1\n2 1 1\n3 2 1\n");  // 2 has no easy card, and 3 only a very hard one
    BeginKings();
    MakeFollowers(4);
    const HarderCards& expected = GetParam();
    RunScriptString(
        "Kings_Probability_MissionCard_RandomCard_Chance <- -1;"
        "Kings_Probability_MissionCard_Normal_Chance <- " +
        std::to_string(expected.normalChance) + "; Kings_Probability_MissionCard_VeryHard_Chance <- " +
        std::to_string(expected.veryHardChance) + ";");
    CMissionCardAgent agent;
    agent.InitCards();
    for (int offer = 0; offer < 6; ++offer) {
        std::array<int, 3> cards = Offer(agent);
        std::ranges::sort(cards);
        const int card = expected.cards[offer < 3 ? 0 : offer < 5 ? 1 : 2];
        std::array<int, 3> all{0, 0, card};  // what there is too little of is filled up
        if (offer >= 3) all = {0, card, 4};
        if (offer >= 5) all = {card, 4, 5};
        std::ranges::sort(all);
        EXPECT_EQ(cards, all) << "offer " << offer;
    }
}
// With both chances at -1, kind 1 stays at id 1. A normal chance of 100 makes it id 2 from the
// fourth offer on, and a very hard chance of 100 makes it id 3 at the sixth.
INSTANTIATE_TEST_SUITE_P(Chances, MissionLevels,
                         testing::Values(HarderCards{-1, -1, {1, 1, 1}}, HarderCards{100, -1, {1, 2, 2}},
                                         HarderCards{-1, 100, {1, 1, 3}}));

TEST_F(MissionCards, ARandomCardBecomesAnotherOne) {
    std::string rows = "0 0 0\n15 0 1\n";
    for (int id = 2; id < 20; ++id) rows += "0 0 0\n";
    SetCards(rows + "5 0 1\n6 0 1\n7 0 1\n8 0 1\n");
    BeginKings();
    RunScriptString("Kings_Probability_MissionCard_RandomCard_Chance <- 100;");
    CMissionCardAgent agent;
    agent.InitCards();
    const std::array<int, 3> offer = Offer(agent);
    ASSERT_EQ(std::ranges::count(offer, 1), 1);
    const int place = static_cast<int>(std::ranges::find(offer, 1) - offer.begin());
    // Only the place of the random card can be replaced: its neighbour gives -1. Afterwards the
    // place holds a real card, so a second try gives -1 as well.
    EXPECT_EQ(agent.ReplaceRandomCard((place + 1) % 3), -1);
    EXPECT_GE(agent.ReplaceRandomCard(place), 20);
    EXPECT_GE(agent.GetOfferedCardId(place), 20);
    EXPECT_EQ(agent.ReplaceRandomCard(place), -1);
}

// ---- A mission

TEST_F(MissionCards, PayWhoHasDoneThemAndWhoHasPreventedIt) {
    // The card has a time of 20 and pays 7 for success and 2 for failure. It isn't in rotation,
    // but offers are filled up with it for want of others.
    SetCards("0 0 0 20 7 2\n");
    BeginMission();
    ASSERT_EQ(Role(0), kKingsCommander);
    At(8).Shoot(At(0), 30);
    EXPECT_EQ(At(0).Character().m_nHealth, 100) << "followers can't hurt";
    At(0).Shoot(At(8), 30);
    EXPECT_EQ(At(8).Character().m_nHealth, 70);
    // Roles are set by hand. Once no follower is left who could still succeed or fail, the mission
    // ends long before its time.
    SetKingsRole(&At(1).Character(), kKingsSucceeded);
    for (const int slot : {8, 9}) SetKingsRole(&At(slot).Character(), kKingsFailed);
    ForgetMessages();
    Run(0.6f);
    ASSERT_EQ(Stage(), kKingsResult) << "nobody has anything left to do";
    const auto points = At(1).Heard<GAMEPROTO_SC_KINGS_POINT_CHANGE>(MSG_SC_KINGS_POINT_CHANGE).at(0).m_nPendingPoints;
    EXPECT_EQ(points[1], 7);
    EXPECT_EQ(points[8], 2);
    std::int32_t blocked = 0;
    GetScriptInt("Kings_Point_BlockSuccess", blocked);
    EXPECT_EQ(points[0], 2 * blocked);

    // Slot 8 is left and taken again. Its new player starts with no mission, while slot 9, who
    // stayed, keeps his one.
    At(8).Leave();
    ASSERT_TRUE(At(8).Enter());
    GAMEPROTO_SS_GAMEEND report;
    GameRule_KingsMode::GetInstance().FillGameEndRecord(report);
    EXPECT_EQ(report.m_nMissionsFollowed[9], 1);
    EXPECT_EQ(report.m_nMissionsFollowed[8], 0) << "that was somebody else";
}

TEST_F(MissionCards, LetTheOthersHuntWhoHasFailed) {
    SetCards("0 0 0 20 7 2 1\n");
    BeginMission();
    SetKingsRole(&At(1).Character(), kKingsSucceeded);
    for (const int slot : {8, 9}) SetKingsRole(&At(slot).Character(), kKingsFailed);
    GetUserInfoSlot(0)->tBag[0].anWeapon[kTargetSlotPrimary] = kNoWeapon;  // the rifle in his hand isn't his
    RunTo(kKingsPenalty);
    EXPECT_EQ(At(0).Character().m_nCurrentWeaponSlot, kTargetSlotMelee);
    // Those who failed lose their primary weapon for the hunt and hold the melee one; slot 1, who
    // succeeded, keeps his primary weapon in hand.
    EXPECT_FALSE(At(8).HasWeapon(kTargetSlotPrimary));
    EXPECT_EQ(At(8).Character().m_nCurrentWeaponSlot, kTargetSlotMelee);
    EXPECT_EQ(At(1).Character().m_nCurrentWeaponSlot, kTargetSlotPrimary);
    At(8).Shoot(At(1), 30);
    At(0).Shoot(At(1), 30);
    EXPECT_EQ(At(1).Character().m_nHealth, 100) << "he has done his mission";
    Kill(At(1), At(8));
    std::int32_t reward = 0;
    GetScriptInt("Kings_Point_FreeKill", reward);
    EXPECT_EQ(GetPendingPoints(&At(1).Character()), reward);
    Kill(At(0), At(9));
    RunTo(kKingsPenaltyResult);
    RunTo(kKingsChoice);
    EXPECT_TRUE(At(8).HasWeapon(kTargetSlotPrimary));
}

TEST_F(MissionCards, PutThePlayersInTheirPlaces) {
    BeginKings({0, 1, 8, 9}, Point(7, 100, 0) + Point(8, 100, 300) + Point(2001, 400, 0) + Point(2000, 900, 0));
    EXPECT_TRUE(g_pKingsMapPointRegistry->FindBandPoint(2000));
    EXPECT_FALSE(g_pKingsMapPointRegistry->FindBandPoint(2001));
    // The followers take the list in slot order, and the empty entry is passed over: slot 1 gets
    // point 8, slot 8 gets 2001 and slot 9 gets 2000. As 2000 is a band point, slot 9 stays where
    // it is and no notice is sent for it, which leaves three.
    RunScriptString(
        "Kings_UseMissionCardRespawn_Default <- true; Kings_CommanderRespawnInfo_Default <- 7;"
        "Kings_FollowerRespawnInfo_Default <- \"8,,2001,2000\"");
    RunTo(kKingsCommanderFight);
    WinFight(0);
    RunTo(kKingsRandomReveal);
    ForgetMessages();
    const LTVector left = At(9).Character().GetPosition();
    RunTo(kKingsPreparation);
    EXPECT_EQ(At(0).Character().GetPosition(), (LTVector{100, 90, 0}));
    EXPECT_EQ(At(1).Character().GetPosition(), (LTVector{100, 90, 300}));
    EXPECT_EQ(At(8).Character().GetPosition(), (LTVector{400, 90, 0}));
    EXPECT_EQ(At(9).Character().GetPosition(), left) << "his point is none for players";
    const auto notices = At(9).Heard<GAMEPROTO_SC_KINGS_POSANDROTATION>(MSG_SC_KINGS_POSANDROTATION);
    ASSERT_EQ(notices.size(), 3u);
    // Slot 1 stands at z 300 and the commander at z 0. An angle of 0 looks along +z, so looking
    // back at him takes pi.
    EXPECT_NEAR(notices[1].m_vAngles.y, std::numbers::pi, 0.001) << "he looks at the commander";
}

TEST_F(MissionCards, TurnPlayersWhoShootOnFromThere) {
    auto& option = GetCheckOption<CAutoAimOption>();
    // The option is shared, so it is put back at the end. The checks in between are expectations,
    // which don't leave the test when they fail, so the last line still runs.
    const CAutoAimOption before = option;
    BeginKings();
    RunTo(kKingsCommanderFight);
    option.m_bActive = option.m_bKickUser = true;
    option.m_nCode = 30;
    At(0).StandAt({600, 0, 0});
    // The server turns slot 8 towards +x, where slot 0 stands at 600. The shot below has the
    // matching angle, pi / 2, and must not be reported, as the turn came from the mode.
    PlaceKingsCharacter(At(8).Character(), {0, 90, 0}, {1, 0, 0}, StoreView::No);
    At(8).StandAt({0, 0, 0});
    Run(5);
    GAMEPROTO_CS_CLIENTFIRE fire{.m_nBulletCount = 1,
                                 .m_nWeaponId = At(8).WeaponIn(kTargetSlotPrimary),
                                 .m_vPosition = At(8).Eyes(),
                                 .m_fViewAngles = {std::numbers::pi_v<float> / 2, 0}};
    fire.m_Bullets[0].m_nHitCount = 1;
    fire.m_Bullets[0].m_Hits[0] = {.m_vPoint = At(0).Middle(), .m_hObject = At(0).Object(), .m_nDamage = 10};
    At(8).Say(MSG_CS_CLIENTFIRE, fire);
    EXPECT_FALSE(At(8).Character().m_bHackReported);
    EXPECT_LT(At(0).Character().m_nHealth, 100);
    option = before;
}

// Loadout by weapon slot: the second is emptied, the fourth gets weapon 12, and the others are
// kept. Only the commander's loadout is set, so followers keep theirs.
struct ArmedCard : CMissionCard {
    ArmedCard() {
        m_Commander.m_nItems = {CardLoadout::kKeep, CardLoadout::kEmpty, CardLoadout::kKeep, 12,
                                CardLoadout::kKeep, CardLoadout::kKeep,  CardLoadout::kKeep, CardLoadout::kKeep};
        m_Commander.m_nWeaponSlot = kTargetSlotThrowable1;
    }
};

TEST_F(MissionCards, GiveWeaponsOnlyOnce) {
    BeginMission();
    ArmedCard card;
    GamePlayer_KingsMode& commander = *FindKingsPlayer(&At(0).Character());
    ForgetMessages();
    for (int slot = 0; slot < kMaxPlayers; ++slot) card.ApplyCardWeapons(slot);
    EXPECT_TRUE(GetWeapon(commander.GetWeaponSlotItem(kTargetSlotPrimary)));
    EXPECT_FALSE(GetWeapon(commander.GetWeaponSlotItem(kTargetSlotSecondary)));
    EXPECT_EQ(commander.m_nCurrentWeaponSlot, kTargetSlotThrowable1);
    EXPECT_EQ(At(0).CountHeard(MSG_SC_KINGS_USE_VVIP_THROWINGKNIFE), 1u);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_SET_WEAPONSLOT), 0u) << "the card keeps what followers wear";

    CWeapon& grenade = *GetWeapon(commander.GetWeaponSlotItem(kTargetSlotThrowable1));
    // One shot is used up so that a refilled or replaced grenade would show: both the pointer and
    // the clip have to be the same after the request.
    ASSERT_TRUE(grenade.ConsumeShot());
    const int left = grenade.m_nClip;
    card.OnClientMessage(At(0).Client(), Pack(MSG_CS_WEAR_SACK_REQ));
    EXPECT_EQ(GetWeapon(commander.GetWeaponSlotItem(kTargetSlotThrowable1)), &grenade) << "he may not change his bag";
    EXPECT_EQ(grenade.m_nClip, left);
}

// ---- The objects of a mission

class MissionObjects : public MissionCards {
protected:
    MissionObjects() {
        engine.SetTable(kKingsObjectTable,
                        host::ParseHostTable("class_name:t scale_x:f scale_y:f scale_z:f flags_1:i value:i\n"
                                             "CKingsServerObjectBase 1 1 2 16785409 5\n"
                                             "CPlayerObj 1 1 1 0 0\n",
                                             "objects"));
    }
    static KingsServerObjectManager& Objects() { return *GameRule_KingsMode::GetInstance().GetObjectManager(); }
    using Add = GAMEPROTO_SC_KINGS_OBJECT_ADD;
    using Request = GAMEPROTO_CS_KINGS_OBJECT_ADD_REQ;
};

TEST_F(MissionObjects, AreToldOnceToEverybodyAndAgainToWhoAsks) {
    BeginMission();
    ForgetMessages();
    CKingsServerObjectBase* const object = Objects().GetCreateKingsObject(0);
    ASSERT_TRUE(object);
    EXPECT_EQ(object->m_nTableValue, 5);
    object->SetPosition({10, 20, 30});
    // Created and removed before the next update, so clients never hear of it. The other object
    // gets its position in the same span, which is why its message already carries it.
    CKingsServerObjectBase* const dropped = Objects().GetCreateKingsObject(0);
    Objects().RemoveObject(dropped);
    Run(0.3f);
    const auto added = At(8).Heard<Add>(MSG_SC_KINGS_OBJECT_CREATE);
    ASSERT_EQ(added.size(), 1u);
    EXPECT_EQ(added[0].m_hObject, object->m_hObject);
    EXPECT_EQ(added[0].m_vPosition, (LTVector{10, 20, 30}));
    EXPECT_EQ(added[0].m_vDirection, (LTVector{0, 0, 1}));

    ForgetMessages();
    // Twenty requests for one object are answered together: nothing after 0.45 seconds, one
    // message by 0.55, and only for the one who asked. The unknown id 77 brings no answer.
    for (int i = 0; i < 20; ++i) At(8).Say(MSG_CS_KINGS_OBJECT_CREATE_REQ, Request{.m_nObject = object->m_nObjectId});
    At(8).Say(MSG_CS_KINGS_OBJECT_CREATE_REQ, Request{.m_nObject = 77});
    Run(0.45f);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_KINGS_OBJECT_CREATE), 0u);
    Run(0.1f);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_KINGS_OBJECT_CREATE), 1u);
    EXPECT_EQ(At(9).CountHeard(MSG_SC_KINGS_OBJECT_CREATE), 0u);

    At(9).Leave();
    ForgetMessages();
    ASSERT_TRUE(At(9).Enter());
    Run(0.1f);
    EXPECT_GE(At(9).CountHeard(MSG_SC_KINGS_OBJECT_CREATE), 1u) << "he sees what stands";
    EXPECT_EQ(At(8).CountHeard(MSG_SC_KINGS_OBJECT_CREATE), 0u);
}

TEST_F(MissionObjects, AreUsedAgain) {
    BeginMission();
    EXPECT_FALSE(Objects().GetCreateKingsObject(-1));
    EXPECT_FALSE(Objects().GetCreateKingsObject(1)) << "the table names a class of something else";
    EXPECT_FALSE(Objects().GetCreateKingsObject(2));
    const CKingsServerObjectBase* const first = Objects().GetCreateKingsObject(0);
    const CKingsServerObjectBase* const second = Objects().GetCreateKingsObject(0);
    ASSERT_TRUE(first && second && first != second);
    EXPECT_EQ(second->m_nObjectId, first->m_nObjectId + 1);
    const HOBJECT handle = first->m_hObject;
    Run(0.1f);
    ForgetMessages();
    RunTo(kKingsResult);
    EXPECT_EQ(At(8).Heard<GAMEPROTO_SC_KINGS_OBJECT_REMOVE>(MSG_SC_KINGS_OBJECT_DESTROY).size(), 2u);
    EXPECT_TRUE(Objects().GetObjects().empty());
    EXPECT_FALSE(g_pServer->IsActive(handle));
    // The end of the mission only put the object aside, so the same one comes back. Ids aren't
    // used again: 0 and 1 are gone, so it gets 2. It becomes active with the next update.
    EXPECT_EQ(Objects().GetCreateKingsObject(0), first);
    EXPECT_EQ(first->m_nObjectId, 2);
    Run(0.1f);
    EXPECT_TRUE(g_pServer->IsActive(handle));

    // Unlike the end of a mission, this gives the objects up for good: the handle finds none any
    // more, so first must not be used after it.
    GameRule_KingsMode::GetInstance().ReleaseMatchObjects();
    EXPECT_FALSE(g_pServer->ObjectOf(handle));
}

}  // namespace
