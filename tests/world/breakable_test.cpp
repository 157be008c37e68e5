/*
 * Breaks objects in small levels and in the sample level, then compares what the clients were told
 * with the flags the server holds. Damage goes in through Hit and orders through Send, while
 * States and Health read the notices about one object back. A state runs from 0 for whole to 3 for
 * broken. Several tests then start a new round, since that is when broken things have to be whole
 * again.
 */
#include "world/breakable.h"
#include "character/damage_types.h"
#include "host/data_files.h"
#include "protocol/object_messages.h"
#include "protocol/world.h"
#include "tests/world/level_fixture.h"
#include "world/damage_site.h"
#include "world/object_property.h"

namespace {

class Breakables : public LevelFixture {
protected:
    static void Send(HOBJECT object, ObjectMessage number, HOBJECT sender = {}) {
        g_pServer->SendToObject(Pack(number), sender, object);
    }
    // The hits name no attacker, so they belong to nobody.
    static void Hit(HOBJECT object, float amount, int type = kDamageShot) {
        DamageStruct{.m_fDamageAmount = amount, .m_eDamageType = type}.Send({}, object, true);
    }
    static bool IsVisible(HOBJECT object) { return g_pCommon->Flags(object, FlagWord::Main) & kFlagVisible; }

    /// What everybody has heard since the last call, value by value.
    template <class Message, class Value>
    std::vector<int> Values(HOBJECT object, MessageNumber number, Value Message::*value) {
        std::vector<int> values;
        // Notices about different objects arrive in one stream, so those of others are dropped
        // here. The member pointer picks the field, which lets States and Health share the loop.
        for (const Message& notice : Heard<Message>({}, number))
            if (notice.m_hObject == object) values.push_back(notice.*value);
        return values;
    }
    std::vector<int> States(HOBJECT object) {
        return Values(object, MSG_SC_BREAKABLE_STATE, &GAMEPROTO_SC_BREAKABLE_STATE::m_nState);
    }
    std::vector<int> Health(HOBJECT object) {
        return Values(object, MSG_SC_HPOBJECT_INFO, &GAMEPROTO_SC_HPOBJECT_INFO::m_nHealth);
    }

    using Ints = std::vector<int>;
};

TEST_F(Breakables, GoThroughTheirStages) {
    StartLevel(R"(
Breakable
    Name      Wall
    Damage1   100
    Damage2   100
    Damage3   100
    HPObject  1
Breakable
    Name      Paper
)");
    const HOBJECT wall = Find("Wall");
    // The wall has 300 points, one stage for each 100. 99.9 leaves 200.1, told as 201, so health
    // is rounded up. 250 passes two stages and leaves 50, told three times. 1000 breaks it and
    // stops at 0 instead of going below. Flash, negative and NaN amounts change nothing and aren't
    // announced.
    const struct {
        float amount;
        int type;
        Ints states, health;
    } cases[] = {
        {99.9f, kDamageShot, {}, {201}},
        {250, kDamageShot, {1, 2}, {50, 50, 50}},
        {1000, kDamageShot, {1, 2, 3}, {0, 0}},
        {1000, kDamageFlash, {}, {}},
        {-1, kDamageShot, {}, {}},
        {NAN, kDamageShot, {}, {}},
    };
    for (const auto& [amount, type, states, health] : cases) {
        SCOPED_TRACE(amount);
        ForgetMessages();
        // The reset makes the cases independent of each other. It announces state 0 but no health,
        // even for an object that reports its health when hit.
        Send(wall, kObjectMessageReset);
        EXPECT_EQ(States(wall), Ints{0});
        EXPECT_EQ(Health(wall), Ints{});
        ForgetMessages();
        Hit(wall, amount, type);
        EXPECT_EQ(States(wall), states);
        EXPECT_EQ(Health(wall), health);
    }
    // Paper has no Damage values, so even a hit of 0 takes it through its three stages.
    Hit(Find("Paper"), 0);
    EXPECT_EQ(States(Find("Paper")), (Ints{1, 2, 3}));
}

TEST_F(Breakables, OfTheSampleLevelFreeWhatTheyHide) {
    StartLevel(host::DataFiles({"sample"}).ReadText("worlds/arena.txt").value());
    const HOBJECT generator = Find("Generator"), wreck = Find("GeneratorWreck");
    CCharacter& player = Add(0, 0);
    // The player stands in the gas, so his health tells whether it still flows.
    g_pServer->SetPosition(player.m_hObject, {1900, 90, 1450});
    g_pRoundMgr->NotifyRegisteredObjectsRoundStart();
    EXPECT_FALSE(IsVisible(wreck));
    RunFor(2.5f);
    EXPECT_EQ(player.m_nHealth, 90) << "gas, every second";

    Hit(generator, 100);
    // The first hit has stopped the gas: two more seconds cost him nothing. The generator itself
    // gives way after 100 + 200, and the wreck takes its place in state 0, ready to be broken in
    // turn.
    RunFor(2);
    EXPECT_EQ(player.m_nHealth, 90);
    EXPECT_FALSE(IsVisible(wreck));
    Hit(generator, 200);
    EXPECT_FALSE(IsVisible(generator));
    EXPECT_TRUE(IsVisible(wreck));
    EXPECT_EQ(States(wreck).back(), 0);

    const HOBJECT shelf = Find("Shelf"), planks = Find("Planks"), winch = Find("Winch");
    EXPECT_TRUE(IsVisible(shelf));
    // Damage adds up: 79 is one short of what the planks bear, and a single point more breaks
    // them. They take the shelf with them.
    Hit(planks, 79);
    EXPECT_TRUE(IsVisible(planks));
    Hit(planks, 1);
    EXPECT_FALSE(IsVisible(planks));
    EXPECT_FALSE(IsVisible(shelf));
    // The winch does the opposite of the planks: breaking it brings the hidden shelf back.
    Hit(winch, 80);
    EXPECT_FALSE(IsVisible(winch));
    EXPECT_TRUE(IsVisible(shelf));

    ForgetMessages();
    // Even 1000 points don't move the lamp out of its state, so nothing is sent.
    Hit(Find("Lamp"), 1000);
    EXPECT_EQ(States(Find("Lamp")), Ints{});

    // A new round has to bring back both broken links along with the shelf, and turn on the gas
    // that the first hit on the generator stopped.
    g_pRoundMgr->NotifyRegisteredObjectsRoundStart();
    for (const HOBJECT link : {planks, winch, shelf}) EXPECT_TRUE(IsVisible(link));
    EXPECT_TRUE(Find<DamageSite>("GasLeak").IsOn());
}

TEST_F(Breakables, AreSolidWhileTheyStand) {
    StartLevel(R"(
Breakable
    Name              Wall
    Damage1           100
    LinkChangeObject  Rubble
Breakable
    Name              Rubble
    Damage1           100
)");
    const HOBJECT wall = Find("Wall"), rubble = Find("Rubble");
    // The pair names the wall first and the rubble second, as do the pairs it is compared with.
    const auto areSolid = [=] {
        const auto isSolid = [](HOBJECT object) {
            return (g_pCommon->Flags(object, FlagWord::Main) & kFlagSolid) != 0;
        };
        return std::pair(isSolid(wall), isSolid(rubble));
    };
    const std::pair stands{true, false}, isBroken{false, true};
    const auto areVisible = [=] { return std::pair(IsVisible(wall), IsVisible(rubble)); };
    EXPECT_EQ(areSolid(), stands);
    Hit(wall, 100);
    EXPECT_EQ(areSolid(), isBroken);
    EXPECT_EQ(areVisible(), isBroken);
    // The round start restores what can be bumped into but leaves the visible flags as the break
    // set them, so the two checks below differ on purpose.
    g_pRoundMgr->NotifyRegisteredObjectsRoundStart();
    EXPECT_EQ(areSolid(), stands);
    EXPECT_EQ(areVisible(), isBroken) << "the clients go by its state";

    // Destroyed by an order, the wall goes without putting the rubble in its place, unlike after a
    // break by damage.
    Send(wall, kObjectMessageDestroyed);  // an event does it
    EXPECT_EQ(areSolid(), std::pair(false, false));
    const HCLIENT late = Join();
    ForgetMessages();
    // Who joins late has missed the break and asks for the state. His own object is the sender,
    // which tells the wall whom to answer.
    Send(wall, kObjectMessageStateRequest, g_pServer->ClientObject(late)->m_hObject);
    EXPECT_EQ(HeardOnce<GAMEPROTO_SC_BREAKABLE_STATE>(late, MSG_SC_BREAKABLE_STATE).m_nState, 3)
        << "broken for who comes late, too";
}

// First and Second hide each other, and First is also its own effect. Neither a break nor a round
// start may chase that ring for ever, so the last line needs no check: returning is the result. A
// missing target is logged, and the level runs all the same.
TEST_F(Breakables, LinksInARingEnd) {
    StartLevel(R"(
BreakableLink
    Name          First
    Armor         10
    HideObject    Second
    EffectObject  First
BreakableLink
    Name          Second
    Armor         10
    HideObject    First
    ResetObject   Nothing
)");
    EXPECT_NE(m_Log.find("Second: there is no object \"Nothing\""), std::string::npos) << m_Log;
    Hit(Find("First"), 10);
    EXPECT_FALSE(IsVisible(Find("Second")));
    g_pRoundMgr->NotifyRegisteredObjectsRoundStart();
}

TEST_F(Breakables, LinksEndTheirEffectWhenTheyAreWholeAgain) {
    StartLevel(R"(
BreakableLink
    Name          Pipe
    Armor         10
    EffectObject  Steam
SpecialFX
    Name          Steam
    FxName        steam
    StartOn       0
)");
    // The effect is switched by kFlagForClients, not by the visible flag that the pipe uses.
    const auto isShown = [] { return (g_pCommon->Flags(Find("Steam"), FlagWord::Main) & kFlagForClients) != 0; };
    Hit(Find("Pipe"), 10);
    EXPECT_TRUE(isShown());
    g_pRoundMgr->NotifyRegisteredObjectsRoundStart();
    EXPECT_TRUE(IsVisible(Find("Pipe")));
    EXPECT_FALSE(isShown());
}

TEST_F(Breakables, CanBeMadeSafeTwiceAndAreAsBefore) {
    StartLevel(R"(
Breakable
    Name            Wall
    DamageableFlag  "Damageable Player"
    Damage1         100
Breakable
    Name            Rock
    DamageableFlag  "Damageable None"
)");
    const auto &wall = Find<Breakable>("Wall"), &rock = Find<Breakable>("Rock");
    Send(wall.m_hObject, kObjectMessageDamageableOff);
    // If the second order stored the current setting again, it would store "nobody", and switching
    // on could no longer bring back players without AI.
    Send(wall.m_hObject, kObjectMessageDamageableOff);
    EXPECT_FALSE(wall.IsDamageableBy(kDamageableByPlayers));
    Hit(wall.m_hObject, 500);
    EXPECT_TRUE(wall.IsActive());
    Send(wall.m_hObject, kObjectMessageDamageableOn);
    EXPECT_TRUE(wall.IsDamageableBy(kDamageableByPlayers));
    EXPECT_FALSE(wall.IsDamageableBy(kDamageableByAI));

    Send(rock.m_hObject, kObjectMessageMatchStart);
    EXPECT_FALSE(rock.IsDamageableBy(kDamageableByAI));
    // There is no stored setting to return to, so the order makes the rock damageable although its
    // level text says None.
    Send(rock.m_hObject, kObjectMessageDamageableOn);
    EXPECT_TRUE(rock.IsDamageableBy(kDamageableByAI)) << "it was never switched off";
}

TEST_F(Breakables, FallWhenTheyBreak) {
    StartLevel(R"(
Breakable
    Name        Chandelier
    FallObject  1
)");
    const HOBJECT chandelier = Find("Chandelier");
    Hit(chandelier, 1);
    // Breaking turns gravity on and leaves the fall to the following frames, hence the RunFor
    // before its place is looked at.
    EXPECT_TRUE(g_pCommon->Flags(chandelier, FlagWord::Main) & kFlagGravity);
    RunFor(1);
    EXPECT_LT(PlaceOf(chandelier).y, -10);

    Send(chandelier, kObjectMessageReset);
    RunFor(1);
    EXPECT_LT(PlaceOf(chandelier).y, -10) << "no round hangs it up again";
}

}  // namespace
