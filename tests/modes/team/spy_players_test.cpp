// What players of the spy match do, and what the others hear of it.

#include "character/damage_types.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "modes/team/spy/player.h"
#include "modes/team/spy/quests.h"
#include "protocol/items.h"
#include "protocol/pickups.h"
#include "protocol/presence.h"
#include "protocol/round.h"
#include "protocol/spy.h"
#include "protocol/weapon.h"
#include "rules/round_mgr.h"
#include "tests/support/played_match.h"

#include <functional>
#include <set>

namespace {

// Seconds to run after the round has begun until the spies are Active; the first test checks that
// state right after this wait.
constexpr float kWaitForActivity = 10.5f;
// Both are the indexes that GetWeaponBute and CreateWeapon take, not numbers such as 101 that the
// room's users list as their weapons.
constexpr int kRifle = 1, kBomb = 15;  // of sample/

// Plays a round with four players on each side and sorts them by the role that the match has given
// them. A test calls BeginSpyRound first; only then can Spy and Regular find anybody. Tests then
// speak for a client with Say, Shoot or StandAt, let time pass with Run, and look both at what
// clients have heard and at the server's own player objects, which Of returns.
class SpyPlayers : public PlayedMatch {
protected:
    void BeginSpyRound() {
        host::Room room{.gameType = kGameTypeSpy, .rounds = 2};
        // The first item of clothing equals the slot, so no two users share it and a look can be
        // traced to its owner. The user of slot 3, for example, has character 2 and clothes {3}.
        for (const int slot : {0, 1, 2, 3, 8, 9, 10, 11})
            room.users[slot] = {.character = 1 + slot % 2, .clothes = {slot}, .weapons = {101, 108, 110, 112}};
        Begin(room);
        // Which slots hold the spies is asked of the players after the round has begun, so tests
        // must name people through Spy and Regular and not by fixed slots. Regulars are listed in
        // rising order of slots.
        for (const int slot : {0, 1, 2, 3, 8, 9, 10, 11}) {
            const int team = TeamOfSlot(slot);
            if (Player(slot).IsSpy())
                m_nSpies[team] = slot;
            else
                m_Regulars[team].push_back(slot);
        }
        // Spy uses these values as slots, so the -1 that stands for "none found" must be gone from
        // both teams before a test goes on.
        ASSERT_TRUE(m_nSpies[0] >= 0 && m_nSpies[1] >= 0);
    }
    // The cast is to a reference, so it throws std::bad_cast if the character in that slot is of
    // another class.
    SpyPlayerCtrlr& Player(int slot) const { return dynamic_cast<SpyPlayerCtrlr&>(At(slot).Character()); }
    MatchClient& Spy(int team = 0) const { return At(m_nSpies[team]); }
    // The first argument is the team: Regular(1) is the first regular of team 1, while the second
    // one of team 0 is Regular(0, 1). The index is not checked against the size of the list.
    MatchClient& Regular(int team, int number = 0) const { return At(m_Regulars[team][number]); }
    SpyPlayerCtrlr& Of(const MatchClient& client) const { return Player(client.Slot()); }

    /// All others are far from the first spy.
    void Isolate() {
        // Places everybody in a row 250 apart, from x = -1500 for slot 0 to x = 1250 for slot 11.
        // The first spy is moved out of it afterwards, 3800 away along z. The second spy stays in
        // the row, so he is not alone.
        for (const auto& [slot, user] : room.users) At(slot).StandAt({slot * 250.0f - 1500, 0, 1900});
        Spy().StandAt({0, 0, -1900});
        Run(0.1f);
    }
    // Hides the function of the base class, hence the qualified call, without which this would
    // call itself for ever. The primary weapon is taken first because a test may have left the
    // killer with another one.
    void Kill(MatchClient& killer, MatchClient& victim) {
        killer.TakeWeapon(kTargetSlotPrimary);
        PlayedMatch::Kill(killer, victim);
    }

    std::array<int, 2> m_nSpies{-1, -1};
    std::array<std::vector<int>, 2> m_Regulars;
};

TEST_F(SpyPlayers, HiddenSpiesWearEachOthersLooksAndOnlyTheyKnowIt) {
    BeginSpyRound();
    Isolate();
    Run(kWaitForActivity);
    EXPECT_EQ(Of(Spy()).m_nSpyState, SpyState::Active);
    const auto own = Spy().Heard<GAMEPROTO_SC_SET_SPYSTATE>(MSG_SC_SET_SPYSTATE);
    ASSERT_EQ(own.size(), 2u);
    // About himself a hidden spy is told state 2, about another player 0, the same that regular
    // players hear of everyone.
    for (const auto& notice : own) EXPECT_EQ(notice.m_nState, notice.m_nPlayer == Spy().Slot() ? 2 : 0);
    EXPECT_EQ(Spy().CountHeard(MSG_SC_INGAME_QUEST), 1u);
    for (const auto& notice : Regular(0).Heard<GAMEPROTO_SC_SET_SPYSTATE>(MSG_SC_SET_SPYSTATE))
        EXPECT_EQ(notice.m_nState, 0);
    EXPECT_EQ(Regular(0).CountHeard(MSG_SC_INGAME_QUEST), 0u);

    Of(Spy()).SendCharacterChange(Regular(0).Client());
    // Drops the looks that were sent just now, so that the single change counted below can only be
    // the one that follows the blow.
    ForgetMessages();
    Spy().TakeWeapon(kTargetSlotMelee);
    Spy().Shoot(Regular(1), 10);
    const auto looks = Regular(0).Heard<GAMEPROTO_SC_CHARACTER_CHANGE>(MSG_SC_CHARACTER_CHANGE);
    ASSERT_EQ(looks.size(), 1u);
    EXPECT_EQ(looks[0].m_nDressItems[0], room.users.at(Spy().Slot()).clothes[0]) << "his own again";
    const auto exposed = Regular(0).Heard<GAMEPROTO_SC_SET_SPYSTATE>(MSG_SC_SET_SPYSTATE);
    ASSERT_EQ(exposed.size(), 1u);
    // Others are told 3 for an exposed spy, where they were told 0 as long as he was hidden.
    EXPECT_EQ(exposed[0].m_nState, 3);
    EXPECT_EQ(exposed[0].m_nReason, static_cast<int>(SpyReason::HasHurt));
    // The whole array is compared, so a counter that rises without cause fails the test too. Here
    // entries 0 and 7 are 1 and the other twelve stay 0.
    EXPECT_EQ(Of(Spy()).m_nSpyStatistics, (std::array<std::uint8_t, 14>{1, 0, 0, 0, 0, 0, 0, 1}));
}

TEST_F(SpyPlayers, DoubtGrowsNearOthersAndExposesHim) {
    BeginSpyRound();
    Isolate();
    Run(kWaitForActivity);
    ForgetMessages();
    Run(2);
    EXPECT_EQ(Spy().CountHeard(MSG_SC_SPYGAUGEINFO), 0u) << "nobody is near";

    // One neighbour from each team, 300 away on either side.
    Regular(0).StandAt(Spy().Feet() + LTVector{300, 0, 0});
    Regular(1).StandAt(Spy().Feet() + LTVector{-300, 0, 0});
    Run(2);
    const auto notices = Spy().Heard<GAMEPROTO_SC_SPYGAUGEINFO>(MSG_SC_SPYGAUGEINFO);
    ASSERT_FALSE(notices.empty());
    // Two seconds at 8 + 4 per second for the two neighbours give 24; the tolerance accepts 20 to
    // 28.
    EXPECT_NEAR(notices.back().m_fGauge, 2 * (8 + 4), 4);
    EXPECT_EQ(notices.back().m_nReasons, 1u);
    EXPECT_EQ(Regular(0).CountHeard(MSG_SC_SPYGAUGEINFO), 0u);

    constexpr int kKnifeBlow = 2;
    // The check comes before each blow, so he must still be hidden after the first and the second,
    // and the third must expose him. The gauge is already at about 24 when the blows begin. They
    // are mere animations that hurt nobody.
    for (int blow = 0; blow < 3; ++blow) {
        EXPECT_TRUE(Of(Spy()).IsHiddenSpy()) << blow;
        Spy().Say(MSG_CS_ANIM, GAMEPROTO_CS_ANIM{.m_nTracker = 1, .m_nAction = kKnifeBlow});
    }
    EXPECT_EQ(Of(Spy()).m_nSpyState, SpyState::Exposed);
    // Exposure by doubt counts in entry 1, which stayed 0 in the test above, where he was exposed
    // by hurting someone.
    EXPECT_EQ(Of(Spy()).m_nSpyStatistics[1], 1);
}

TEST_F(SpyPlayers, SpiesLiveOnWhatRegularPlayersLeave) {
    BeginSpyRound();
    // Adds the loaded rounds and the reserve. Without a gun the result is -1, so an expected 0
    // also proves that he has a gun and that it is empty.
    const auto clip = [&](const MatchClient& client, int slot = 0) {
        const CWeapon* const gun = GetWeapon(Of(client).GetWeaponSlotItem(slot));
        return gun ? gun->m_nClip + gun->m_nReserve : -1;
    };
    EXPECT_EQ(clip(Spy()), 0);
    EXPECT_EQ(clip(Spy(), 1), 0);
    // Coming back to life must not fill his guns, and the last ammunition notice to his client
    // must say so as well.
    Of(Spy()).Respawn(false, 0, -1);
    const auto told = Spy().Heard<GAMEPROTO_SC_SHOTINFO>(MSG_SC_SHOTINFO);
    ASSERT_FALSE(told.empty());
    EXPECT_EQ(told.back().m_nClip + told.back().m_nReserve, 0);
    EXPECT_GT(clip(Regular(0)), 0);

    // Changes the weapon data itself, so it holds for every rifle and has to be done before the
    // kill. The victim then leaves a box, while in the next test, which leaves this setting alone,
    // his gun is dropped.
    const_cast<WeaponBute*>(GetWeaponBute(kRifle))->IsDroppedWhenDie = 0;
    Run(4);  // at first nothing hurts
    ForgetMessages();
    Kill(Regular(0), Regular(1));
    // The dead man belongs to team 1, yet the spies of both teams hear of the box, and the
    // regulars asked here do not.
    for (const int team : {0, 1}) {
        EXPECT_EQ(Spy(team).CountHeard(MSG_SC_DISTRIBUTIONBOX_RESPAWN), 1u);
        EXPECT_EQ(Regular(team, 1).CountHeard(MSG_SC_DISTRIBUTIONBOX_RESPAWN), 0u);
    }
    const auto boxes = Spy().Heard<GAMEPROTO_SC_DISTRIBUTIONBOX_RESPAWN>(MSG_SC_DISTRIBUTIONBOX_RESPAWN);
    ASSERT_EQ(boxes.size(), 1u);
    const GAMEPROTO_CS_TOUCH_DISTRIBUTIONBOX touch{.m_nBoxId = boxes[0].m_nBoxId};
    Regular(0).Say(MSG_CS_TOUCH_DISTRIBUTIONBOX, touch);
    // The other spy serves as the witness, because the end of a box is announced to him too, as
    // the check further down shows.
    EXPECT_EQ(Spy(1).CountHeard(MSG_SC_DESTROY_DISTRIBUTIONBOX), 0u) << "that is nothing for him";
    Spy().TakeWeapon(kTargetSlotPrimary);
    // Two refusals come before the success, each with a single thing wrong: the right box from 500
    // away, then an unknown box from 300. The right box from 300 works, so the reach lies between
    // 300 and 500.
    Spy().StandAt(Regular(1).Feet() + LTVector{500, 0, 0});
    Spy().Say(MSG_CS_TOUCH_DISTRIBUTIONBOX, touch);
    Spy().StandAt(Regular(1).Feet() + LTVector{300, 0, 0});
    Spy().Say(MSG_CS_TOUCH_DISTRIBUTIONBOX, GAMEPROTO_CS_TOUCH_DISTRIBUTIONBOX{.m_nBoxId = 9999});
    EXPECT_EQ(clip(Spy()), 0) << "from afar, or from a box that there isn't";
    Spy().Say(MSG_CS_TOUCH_DISTRIBUTIONBOX, touch);
    EXPECT_EQ(Spy(1).CountHeard(MSG_SC_DESTROY_DISTRIBUTIONBOX), 1u);
    EXPECT_GT(clip(Spy()), 0);
    // The second spy touches the same box after its end has been announced, with no Run in
    // between, and still gets his share.
    Spy(1).TakeWeapon(kTargetSlotPrimary);
    Spy(1).StandAt(Regular(1).Feet());
    Spy(1).Say(MSG_CS_TOUCH_DISTRIBUTIONBOX, touch);
    EXPECT_GT(clip(Spy(1)), 0) << "he was at it at the same time";
}

TEST_F(SpyPlayers, ASpyGivesOnlyAnEmptyGunAway) {
    BeginSpyRound();
    Run(4);
    // The handle is kept from before the exchange, since the slot will hold another gun by the
    // time the old one is looked at.
    const std::uint16_t empty = Of(Spy()).GetWeaponSlotItem(kTargetSlotPrimary);
    for (const int victim : {0, 1}) {
        const std::uint16_t gun = Of(Regular(1, victim)).GetWeaponSlotItem(kTargetSlotPrimary);
        Kill(Regular(0), Regular(1, victim));
        ASSERT_TRUE(GetWeapon(gun)->m_bDropped);
        Spy().StandAt(Regular(1, victim).Feet());
        Spy().Say(MSG_CS_PICKUPWEAPONREQ,
                  GAMEPROTO_CS_PICKUPWEAPONREQ{.m_nWeaponHandle = gun, .m_vPosition = Spy().Middle()});
        // With the first victim the spy's gun is empty and is exchanged, so both sides are true.
        // With the second he holds the full gun of the first and keeps it, so both are false.
        EXPECT_EQ(Of(Spy()).GetWeaponSlotItem(kTargetSlotPrimary) == gun, victim == 0);
        EXPECT_TRUE(GetWeapon(empty)->m_bDropped);
    }
}

TEST_F(SpyPlayers, WhoKillsASpyEarnsAPoint) {
    BeginSpyRound();
    Run(4);
    Regular(0).TakeWeapon(kTargetSlotPrimary);
    Spy(1).TakeWeapon(kTargetSlotMelee);
    // A blow of 10 is enough to expose him, since hurting somebody does that at once. The kills
    // are read after this and just before the shot that matters, so only that one is measured.
    Spy(1).Shoot(Regular(0), 10);
    ASSERT_EQ(Of(Spy(1)).m_nSpyState, SpyState::Exposed);
    const int kills = Of(Regular(0)).m_tScore[kScoreKills];
    Kill(Regular(0), Spy(1));
    EXPECT_EQ(Of(Regular(0)).m_tScore[kScoreKills], kills + 2) << "the kill, and the spy";
    EXPECT_EQ(Of(Spy(1)).m_nSpyStatistics[12], 1);
}

TEST_F(SpyPlayers, TheBombIsForItsTeamAndGivesASpyAway) {
    BeginSpyRound();
    Run(4);
    // Only regulars are searched and the result is dereferenced unchecked, so this relies on the
    // round giving the bomb of team 0 to one of them and not to the spy.
    const int carrier =
        *std::ranges::find_if(m_Regulars[0], [&](int slot) { return At(slot).HasWeapon(kTargetSlotBomb); });
    const std::uint16_t bomb = Player(carrier).GetWeaponSlotItem(kTargetSlotBomb);
    const GAMEPROTO_CS_START_SETUP_C4 plants{.m_fTime = 3, .m_nPlayer = Spy().Slot()};
    // The same message is sent again once he has the bomb. Here it must change nothing, because
    // the server goes by what he carries and not by what his client says.
    Spy().Say(MSG_CS_START_SETUP_C4, plants);
    EXPECT_TRUE(Of(Spy()).IsHiddenSpy()) << "he has no bomb";

    ForgetMessages();
    Kill(Regular(1), At(carrier));
    // Goes to where the carrier stood, asks for the bomb and tells whether it is now in the
    // client's slot. An answer is expected in either case, so a refusal is told as well.
    const auto take = [&](MatchClient& client) {
        client.StandAt(At(carrier).Feet());
        client.Say(MSG_CS_PICKUPWEAPONREQ,
                   GAMEPROTO_CS_PICKUPWEAPONREQ{.m_nWeaponHandle = bomb, .m_vPosition = client.Middle()});
        EXPECT_EQ(client.CountHeard(MSG_SC_COMPLETE_PICK_WEAPON) > 0, true);
        return Of(client).GetWeaponSlotItem(kTargetSlotBomb) == bomb;
    };
    // The enemy has to try first, while the bomb still lies there; after the spy's turn it would
    // be gone for another reason.
    EXPECT_FALSE(take(Regular(1)));
    EXPECT_EQ(Regular(1).CountHeard(MSG_SC_C4_CARRIEDBY), 0u);
    EXPECT_TRUE(take(Spy()));
    Spy().Say(MSG_CS_START_SETUP_C4, plants);
    EXPECT_EQ(Of(Spy()).m_nSpyState, SpyState::Exposed);
    EXPECT_TRUE(Of(Spy()).m_bBombActor);
    Spy().Say(MSG_CS_CANCEL_SETUP_C4, GAMEPROTO_CS_CANCEL_SETUP_C4{.m_nPlayer = Spy().Slot()});
    EXPECT_FALSE(Of(Spy()).m_bBombActor);
}

TEST_F(SpyPlayers, ANewcomerSeesWhatTheOthersSee) {
    BeginSpyRound();
    Isolate();
    Run(kWaitForActivity);
    // The room must know the late user before he joins, and Join uses the id given here.
    engine.ReceiveFromServerApp(host::OrderLateUser(
        room, 12, {.id = "late", .name = "late", .number = 500, .team = 1, .character = 1, .weapons = {101}}));
    ForgetMessages();
    const HCLIENT late = Join("late");
    Send(late, Pack(MSG_CS_FIRSTUPDATE, GAMEPROTO_CS_FIRSTUPDATE{}));
    EXPECT_EQ(MatchFixture::Heard(late, MSG_SC_ROUNDSTART).size(), 1u);
    const auto looks = MatchFixture::Heard(late, MSG_SC_CHARACTER_CHANGE);
    ASSERT_EQ(looks.size(), 2u);
    for (MessageReader look : looks) {
        const auto notice = host::Read<GAMEPROTO_SC_CHARACTER_CHANGE>(look);
        const bool isFirst = notice.m_nPlayer == Spy(0).Slot();
        // The spies wear each other's clothes. With spies in slots 2 and 9, the notice about
        // player 2 carries clothes 9 and the one about player 9 carries clothes 2.
        EXPECT_EQ(notice.m_nDressItems[0], room.users.at(Spy(isFirst ? 1 : 0).Slot()).clothes[0]);
    }
    for (MessageReader state : MatchFixture::Heard(late, MSG_SC_SET_SPYSTATE))
        EXPECT_EQ(host::Read<GAMEPROTO_SC_SET_SPYSTATE>(state).m_nState, 0);

    // The notice of his first quest was dropped by ForgetMessages, so the count stays 0 only if no
    // repeated update hands him a new one.
    for (int again = 0; again < 20; ++again) Spy().Say(MSG_CS_FIRSTUPDATE, GAMEPROTO_CS_FIRSTUPDATE{});
    EXPECT_EQ(Spy().CountHeard(MSG_SC_INGAME_QUEST), 0u) << "he has his task";
}

// ---- Quests

using namespace Quest;

// Drives the quest manager directly, without playing out the fights: a test starts a quest for the
// first spy, reports events to the manager and reads the results that his client hears. The three
// constants are the values of m_nResult in those notices.
struct SpyQuests : SpyPlayers {
    static constexpr int kRunning = 0, kCompleted = 1, kFailed = 2;

    InGameQuestManager& manager = InGameQuestManager::GetInstance();
    CCharacter *owner = nullptr, *ally = nullptr, *enemy = nullptr, *enemySpy = nullptr;

    // Fills the pointers, which are null until then, so it has to come before Try and Die.
    void BeginQuests() {
        BeginSpyRound();
        owner = &Of(Spy(0)), ally = &Of(Regular(0)), enemy = &Of(Regular(1)), enemySpy = &Of(Spy(1));
    }
    /// What his client has heard last, after it had begun.
    int Try(int kind, const std::function<void()>& happens) {
        // Starts from an empty manager and an empty list of messages. StartQuest causes the first
        // notice and the end of the quest a second one, so kRunning means that no second has come.
        // More than two would be a quest that ends twice, which fails the check.
        manager.Clear();
        ForgetMessages();
        manager.StartQuest(owner->m_hObject, 0, kind);
        happens();
        const auto notices = Spy().Heard<GAMEPROTO_SC_INGAME_QUEST>(MSG_SC_INGAME_QUEST);
        EXPECT_TRUE(notices.size() == 1 || notices.size() == 2) << kind;
        return notices.empty() ? -1 : notices.back().m_nResult;
    }
    // Only reports a death to the manager and hurts nobody, so the same characters can die again
    // in case after case.
    void Die(CCharacter* killer, CCharacter* victim, int type = kDamageShot, bool knife = false) {
        DamageStruct hit;
        hit.m_eDamageType = static_cast<DamageType>(type);
        hit.m_bKnifeAttack = knife;
        manager.OnKill(killer, victim, hit);
    }
};

TEST_F(SpyQuests, EndAsTheirKindSays) {
    BeginQuests();
    const HOBJECT me = owner->m_hObject, other = enemy->m_hObject;
    const auto happens = [&](ObjectiveEvent event, HOBJECT actor) { manager.OnObjectiveEvent(actor, event); };
    const auto giveBomb = [&] {
        enemy->SetWeaponSlotItem(kTargetSlotBomb, CreateWeapon(kBomb, enemy->tCharacterIndex));
    };
    // The order counts for kQuestC4UserDie: the bomb that giveBomb hands over stays with the
    // enemy. The same melee kill therefore leaves the quest running in the first of its cases and
    // completes it in the third, while a shot in between does not. For kQuestSpyUndetected, 64
    // seconds are too few and 64 + 2 = 66 are enough. Exposure after that no longer matters, but
    // before it the quest fails.
    const struct {
        int kind;
        int result;
        std::function<void()> happens;
    } kCases[] = {
        {kQuestKillEnemySpy, kCompleted, [&] { Die(owner, enemySpy); }},
        {kQuestKillEnemySpy, kFailed, [&] { Die(ally, enemySpy); }},
        {kQuestKillEnemySpy, kRunning, [&] { Die(owner, enemy); }},
        {kQuestKillEnemySpy, kFailed, [&] { Die(enemy, owner); }},
        {kQuestAlive, kCompleted, [&] { manager.OnRoundEnd(0); }},
        {kQuestAlive, kFailed, [&] { manager.OnRoundEnd(1); }},
        {kQuestAlive, kFailed, [&] { Die(nullptr, owner), manager.OnRoundEnd(0); }},
        {kQuestSpyUndetected, kRunning, [&] { manager.Update(64); }},
        {kQuestSpyUndetected, kCompleted, [&] { manager.Update(64), manager.Update(2), manager.OnExposed(me); }},
        {kQuestSpyUndetected, kFailed, [&] { manager.OnExposed(me), manager.Update(66); }},
        {kQuestC4UserDie, kRunning, [&] { Die(owner, enemy, kDamageMelee); }},
        {kQuestC4UserDie, kRunning, [&] { giveBomb(), Die(owner, enemy); }},
        {kQuestC4UserDie, kCompleted, [&] { Die(owner, enemy, kDamageMelee); }},
        {kQuestC4Install, kRunning,
         [&] { happens(ObjectiveEvent::Planted, other), happens(ObjectiveEvent::Defused, me); }},
        {kQuestC4Install, kCompleted, [&] { happens(ObjectiveEvent::Planted, me), Die(enemy, owner); }},
        {kQuestC4InstallUserDie, kCompleted,
         [&] { happens(ObjectiveEvent::PlantingStarted, other), Die(owner, enemy); }},
        {kQuestC4InstallUserDie, kRunning,
         [&] {
             // Planting that was cancelled no longer counts, so the same kill that completes the
             // case above leaves this one running.
             happens(ObjectiveEvent::PlantingStarted, other), happens(ObjectiveEvent::PlantingCancelled, other);
             Die(owner, enemy);
         }},
        {kQuestC4Deactivate, kCompleted, [&] { happens(ObjectiveEvent::Defused, me); }},
        {kQuestC4DeactivateUserDie, kCompleted,
         [&] { happens(ObjectiveEvent::DefuseStarted, other), Die(owner, enemy); }},
        {kQuestC4DeactivateUserDie, kFailed,
         [&] { happens(ObjectiveEvent::DefuseStarted, other), manager.OnRoundEnd(0); }},
    };
    // On failure the difference of the pointers prints the index of the case, counted from 0.
    for (const auto& test : kCases) EXPECT_EQ(Try(test.kind, test.happens), test.result) << &test - kCases;
}

TEST_F(SpyQuests, PayAtOnce) {
    BeginQuests();
    // Away from the others no doubt grows; being exposed would fail this quest before its time is
    // up.
    Isolate();
    manager.Clear();
    manager.StartQuest(owner->m_hObject, 0, kQuestSpyUndetected);
    ForgetMessages();
    // This time the match itself passes the seconds on to the manager. 66 is the length that was
    // enough in the cases above.
    Run(66);
    const auto scores = Spy().Heard<GAMEPROTO_SC_SCORE>(MSG_SC_SCORE);
    ASSERT_FALSE(scores.empty());
    EXPECT_EQ(scores.back().m_nPoints, 1);
}

TEST_F(SpyQuests, DrawWhatTheyAskFor) {
    BeginQuests();
    std::set<std::pair<int, int>> seen;
    // The parameter is drawn at random, so many draws are needed to see each value. If the four
    // targets are equally likely, a given one is missed in 30 draws with a chance of 0.75 to the
    // 30th, about 1 in 5600.
    for (int draw = 0; draw < 30; ++draw) {
        for (const int kind : {kQuestKill, kQuestTargetKill, kQuestPickUpWeapon}) {
            manager.Clear();
            ForgetMessages();
            manager.StartQuest(owner->m_hObject, 0, kind);
            const int parameter = Spy().Heard<GAMEPROTO_SC_INGAME_QUEST>(MSG_SC_INGAME_QUEST).at(0).m_nParameter;
            seen.emplace(kind, parameter);
            const bool knife = parameter == 2;
            // The wrong way of killing comes first and must not fail the quest. Parameter 2 asks
            // for the knife, so a plain shot is followed by a knife attack; for 1 it is the other
            // way round. Only the flag differs, the damage type is the same.
            if (kind == kQuestKill) Die(owner, enemy, kDamageShot, !knife), Die(owner, enemy, kDamageShot, knife);
            // Here the parameter is the slot of the player who has to die.
            if (kind == kQuestTargetKill) Die(owner, &Player(parameter));
            if (kind == kQuestPickUpWeapon) {
                const CWeapon* const gun = GetWeapon(enemy->GetWeaponSlotItem(kTargetSlotPrimary));
                manager.OnPickUpWeapon(owner, gun);
                // With parameter 0 the first pick-up is enough. With 1 it comes too early: he has
                // to kill with the knife first and then pick up the gun.
                if (parameter == 1) Die(owner, enemy, kDamageMelee, true), manager.OnPickUpWeapon(owner, gun);
            }
            const auto notices = Spy().Heard<GAMEPROTO_SC_INGAME_QUEST>(MSG_SC_INGAME_QUEST);
            ASSERT_EQ(notices.size(), 2u) << kind;
            EXPECT_EQ(notices[1].m_nResult, kCompleted) << kind;
        }
    }
    // The sets must be equal, so a value outside these fails as well. Targets are the slots 8 to
    // 11, the whole other team with its spy.
    EXPECT_EQ(seen, (std::set<std::pair<int, int>>{{kQuestKill, 1},
                                                   {kQuestKill, 2},
                                                   {kQuestTargetKill, 8},
                                                   {kQuestTargetKill, 9},
                                                   {kQuestTargetKill, 10},
                                                   {kQuestTargetKill, 11},
                                                   {kQuestPickUpWeapon, 0},
                                                   {kQuestPickUpWeapon, 1}}));
}

}  // namespace
