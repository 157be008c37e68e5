// The troops of the BattleShip map: each fights with all it has, dies, and comes back as new.
#include "ai/weapon.h"
#include "character/damage.h"
#include "modes/ai2/controller.h"
#include "modes/ai2/monsters/force_field_trooper.h"
#include "modes/ai2/monsters/jet_pack_trooper.h"
#include "shell/math.h"
#include "shell/random.h"
#include "tests/support/defence_match.h"

#include <set>

namespace {

// Lets each kind of trooper fight on a small map, shoots it dead and spawns another to see that
// nothing of the first is left. A Kind lists the skills and blows that clients must hear of and
// says whether the death hurts. Player 8 serves as target, listener and shooter: At(8) reaches his
// client, Player(8) his character.
constexpr std::string_view kShip = R"(
AI2MapWayPoint
    Index 1
    Pos -1500 90 -2500
    NextIndex 2
AI2MapWayPoint
    Index 2
    Pos 1500 90 -2500
    NextIndex 2
SLNode
    Pos -500 0 600
    Type TwisterWayPoint
    Index 1
SLNode
    Pos 2500 0 2500
    Type TwisterWayPoint
    Index 2
)";

struct Kind {
    const char* name;
    int row;                     ///< of host table 22
    // Compared exactly: a skill that isn't listed fails the test just as a missing one does.
    std::set<int> skills = {};   ///< that clients hear of
    // Only these are gathered from the animations, so others don't matter.
    std::set<int> attacks = {};  ///< animations of its blows
    bool bursts = false;         ///< hurts when it dies
};

class ShipTroops : public DefenceMatch, public testing::WithParamInterface<Kind> {
protected:
    // The default is evaluated at each call and gives the kind of the running test.
    AI2ServerObject& Spawn(const LTVector& place, const Kind& kind = GetParam()) {
        return AddMonster(place, 500, kind.name, kind.row);
    }
    /// The first numbers of the notices about it, behind its kind and index.
    std::vector<int> HeardSkills(MessageNumber number) const {
        std::vector<int> skills;
        for (MessageReader notice : Heard(At(8).Client(), number)) {
            notice.ReadBits(32);
            notice.ReadBits(32);
            skills.push_back(static_cast<int>(notice.ReadBits(32)));
        }
        return skills;
    }
    static LTVector PlaceOf(const AI2ServerObject& monster) {
        LTVector place;
        g_pServer->GetPosition(monster.m_hObject, place);
        return place;
    }
};

TEST_P(ShipTroops, FightWithAllTheyHaveAndComeBackAsNew) {
    const Kind& kind = GetParam();
    SeedRandom(5);
    BeginDefence(kShip);
    AI2ServerObject& monster = Spawn({-500, 90, 1400});
    // Kept as a number, because the second monster will be the same object, and asking monster
    // then would give the new index.
    const int index = monster.GetAIIndex();
    std::set<int> skills, attacks;
    bool hurts = false;
    // At most 600 steps of 0.1, a minute of play, and fewer once everything has been seen. A
    // bursting kind without skills and attacks fulfils this at once and goes straight to the
    // shooting.
    for (int i = 0; i < 600 && !(skills == kind.skills && attacks == kind.attacks && hurts == !kind.bursts); ++i) {
        Run(0.1f);
        hurts |= Player(8).m_nHealth < Player(8).m_nMaxHealth;
        // Filled up after each step, so he outlives the fight and any loss in the next step shows
        // again.
        Player(8).m_nHealth = Player(8).m_nMaxHealth;
        for (const int skill : HeardSkills(MSG_SC_AI2MODE_ACTIVE_AI_SKILL)) skills.insert(skill);
        for (const auto& notice : At(8).Heard<GAMEPROTO_SC_AI_ANIMATION>(MSG_SC_AI_ANIMATION))
            if (kind.attacks.contains(notice.m_nAnimation)) attacks.insert(notice.m_nAnimation);
        ForgetMessages();
    }
    EXPECT_EQ(skills, kind.skills);
    EXPECT_EQ(attacks, kind.attacks);
    EXPECT_EQ(hurts, !kind.bursts);

    // From z 1400 it is brought to 300, as its death has to reach the player.
    if (kind.bursts) g_pServer->SetPosition(monster.m_hObject, {-500, 90, 300});
    const int fuel = Player(8).GetFuel(), health = Player(8).m_nHealth;
    // Ten shots of 50 would use up its 500 health; the hundred leave room for shots that do less.
    for (int i = 0; i < 100 && monster.m_bAlive; ++i) At(8).ShootObject(monster.m_hObject, 50);
    EXPECT_FALSE(monster.m_bAlive);
    EXPECT_GE(Player(8).GetFuel(), fuel);
    // His health may drop during the shooting only if the kind bursts.
    EXPECT_EQ(Player(8).m_nHealth < health, kind.bursts);

    Run(12);
    ForgetMessages();
    AI2ServerObject& second = Spawn({-500, 90, 1400});
    // The dead one's object is used again. Without that the checks below would say nothing about
    // leftovers, so the test stops here if it isn't.
    ASSERT_EQ(&second, &monster);
    EXPECT_NE(second.GetAIIndex(), index);
    EXPECT_EQ(second.m_nHealth, 500);
    EXPECT_FALSE(second.m_hPendingTarget || second.m_hAggressor);
    EXPECT_FALSE(second.GetController()->IsBusy());
    const LTVector place = PlaceOf(second);
    Run(5);
    EXPECT_GT(VectorDistance(PlaceOf(second), place), 100) << "it goes on";
}

INSTANTIATE_TEST_SUITE_P(
    All, ShipTroops,
    testing::Values(Kind{.name = "ForceFieldTrooper", .row = 207, .skills = {0, 1}, .attacks = {8}},
                    Kind{.name = "JetPackTrooper", .row = 206, .skills = {1, 2, 3}, .attacks = {8}},
                    Kind{.name = "NormalJetPackTrooper", .row = 218, .attacks = {8}},
                    Kind{.name = "BattleShipHarpoonDrone", .row = 203, .bursts = true},
                    Kind{.name = "SuicideBoomCrawler", .row = 201, .bursts = true}),
    [](const auto& info) { return std::string(info.param.name); });

}  // namespace
