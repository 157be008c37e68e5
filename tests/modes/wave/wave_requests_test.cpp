// What clients ask of the Wave rule. It answers only what has happened: a shot, a death, a throw.
#include "equipment/weapon.h"
#include "modes/wave/cards/card_weapon.h"
#include "modes/wave/cards/tech_card_registry.h"
#include "modes/wave/replication.h"
#include "player/player_obj.h"
#include "shell/globals.h"
#include "tests/support/hostile_messages.h"
#include "tests/support/played_match.h"

namespace {

constexpr auto kTestCard = static_cast<TechCardType>(7);

/// Counts what it is told.
class CountingCard : public TechCard {
public:
    explicit CountingCard(CPlayerObj& owner) : TechCard(owner, kTestCard, 1309) {}
    // Holding the card's weapon is what makes the later message about the end of the animation
    // believable to the rule.
    void Activate() override { GiveWeapon(); }
    void OnActiveAnimationEnd(bool) override { ++m_nAnimations; }
    void OnDestinyExplosion(CCharacter*, MessageReader) override { ++m_nExplosions; }

    int m_nAnimations = 0;
    int m_nExplosions = 0;
};

struct WaveRequests : PlayedMatch {
    void BeginWithCards() {
        // The type must be known before ReplaceTechCard can make such a card. Both makers build
        // the same class, so Card can rely on it whichever is used.
        TechCardRegistration(kTestCard, MakeTechCard<CountingCard>, MakeTechCard<CountingCard>);
        Begin({.gameType = kGameTypeWave});
        Run(3.5f);  // nothing hurts them before
        for (const int slot : {0, 1, 8}) {
            FindPlayerReplicationInfo(At(slot).Object())->m_Level = 5;
            ASSERT_TRUE(ReplaceTechCard(&At(slot).Character(), kTestCard));
        }
    }
    // Throws when the player has another card by now, for example after a Joker has been put in.
    CountingCard& Card(int slot) const { return dynamic_cast<CountingCard&>(*FindTechCard(At(slot).Object())); }
    void Say(int slot, MessageNumber number) { Send(At(slot).Client(), Pack(number)); }
    void ReportJokerHit(int shooter, int victim) {
        MessageWriter hit = Pack(MSG_CS_JOKERSKILL_SHOT);
        hit.WriteObject(At(victim).Object());
        Send(At(shooter).Client(), hit);
    }
};

TEST_F(WaveRequests, ACardHearsOnlyOfWhatHasHappened) {
    BeginWithCards();
    // The same message is sent twice, before and after the skill is used. Only the second may
    // reach the card, so the count goes from 0 to 1.
    Say(0, MSG_CS_TECHCARD_ACTIVE_PLAY_ANIMATION_END);
    EXPECT_EQ(Card(0).m_nAnimations, 0) << "he hasn't got its weapon";
    Say(0, MSG_CS_TECHCARD_ACTIVE_PLAY);
    ASSERT_TRUE(HoldsCardWeapon(&At(0).Character()));
    Say(0, MSG_CS_TECHCARD_ACTIVE_PLAY_ANIMATION_END);
    EXPECT_EQ(Card(0).m_nAnimations, 1);

    Say(8, MSG_CS_TECHCARD_PASSIVE_DESTINY_EXPLOSION);
    EXPECT_EQ(Card(8).m_nExplosions, 0) << "he lives";
    Kill(At(1), At(8));
    // Brings him back at once, without waiting for the rule. His death must still be good for one
    // explosion, and of the three requests that follow only the first uses it up.
    At(8).Character().Respawn(false, 0, -1);
    ASSERT_TRUE(At(8).Character().IsAlive());
    for (int i = 0; i < 3; ++i) Say(8, MSG_CS_TECHCARD_PASSIVE_DESTINY_EXPLOSION);
    EXPECT_EQ(Card(8).m_nExplosions, 1) << "one for his death, also when he lives again";
}

TEST_F(WaveRequests, AJokerTakesOneCardWithEachShot) {
    BeginWithCards();
    CPlayerObj& anna = At(0).Character();
    ASSERT_TRUE(ReplaceTechCard(&anna, kCardJoker));
    ReportJokerHit(0, 8);
    // Slot 1 only looks on. What he hears shows that the rule has accepted a hit and told the
    // others.
    EXPECT_EQ(At(1).CountHeard(MSG_SC_JOKERSKILLSHOT_HIT), 0u) << "without a shot";

    Say(0, MSG_CS_TECHCARD_ACTIVE_PLAY);
    ASSERT_TRUE(HoldsCardWeapon(&anna));
    At(8).StandAt({0, 0, 500});
    Run(0.1f);  // his client hears of it
    // One shot stands against two reports, so the second finds nothing left to claim. Anna then
    // holds slot 8's type of card for a time, and her Joker is kept aside for later.
    At(0).Shoot(At(8), 20);
    ReportJokerHit(0, 8);
    ReportJokerHit(0, 8);
    EXPECT_EQ(At(1).CountHeard(MSG_SC_JOKERSKILLSHOT_HIT), 1u);
    EXPECT_EQ(FindTechCard(anna.m_hObject)->GetCardType(), kTestCard);
    EXPECT_TRUE(FindTechCard(anna.m_hObject)->m_bTemporary);
    ASSERT_TRUE(FindSavedTechCard(anna.m_hObject));
    EXPECT_EQ(FindSavedTechCard(anna.m_hObject)->GetCardType(), kCardJoker);
    EXPECT_TRUE(Card(8).m_bCoolingDown) << "an enemy can't use his for a while";
}

// ---- A client that sends everything wrong that he can

struct HostileInWave : PlayedMatch, testing::WithParamInterface<int> {
    // Plays beside slot 8 against slots 0 and 1. The other three do nothing wrong, so what happens
    // to them is his doing or the test's.
    static constexpr int kAttacker = 9;

    void BeginAtLevel(int level) {
        Begin({.gameType = GetParam(), .respawnTime = 3});
        Run(3.5f);  // nothing hurts them before
        float x = 0;
        for (const int slot : {0, 1, 8, 9}) {
            // Puts them in a row at x = 100, 200, 300 and 400, with the attacker last. They are
            // close enough together for an effect that spreads to reach its neighbours.
            At(slot).StandAt({x += 100, 0, 0});
            FindPlayerReplicationInfo(At(slot).Object())->m_Level = level;
            ASSERT_TRUE(ReplaceTechCard(&At(slot).Character(), kCardDemolition));
        }
    }
    void Attack(HostileMessages& messages) {
        // Twenty messages arrive before each frame of a sixtieth of a second. 600 frames are thus
        // 10 seconds with 12000 messages.
        for (int i = 0; i < 20; ++i)
            engine.ReceiveFromClient(At(kAttacker).Client(), messages.NextForCards(GetKnowledge(kAttacker)));
        Run(1.0f / 60);
    }
    static std::size_t CountObjects() { return g_pServer->ObjectsInSphere({}, 1e7f, kFindAnything).size(); }
};

TEST_P(HostileInWave, WithoutASkillHeHurtsNobody) {
    BeginAtLevel(1);
    HostileMessages messages(1);
    for (int frame = 0; frame < 600; ++frame) Attack(messages);
    // The attacker himself is left out, as he may well hurt himself. His mate must be unharmed
    // too.
    for (const int slot : {0, 1, 8}) {
        EXPECT_TRUE(At(slot).IsAlive());
        EXPECT_EQ(At(slot).Character().m_nHealth, At(slot).Character().m_nMaxHealth) << slot;
    }
}

TEST_P(HostileInWave, LeavesNoEndlessObjects) {
    BeginAtLevel(20);
    HostileMessages messages(2);
    const std::size_t objects = CountObjects();
    for (int frame = 0; frame < 3000; ++frame) {
        Attack(messages);
        // Three times a second he is shot at for 30 points, so that he also dies and comes back in
        // between. Both must be alive for it. Objects that a death or a spawn leaves behind would
        // pile up over the 50 seconds.
        if (frame % 20 == 0 && At(0).IsAlive() && At(kAttacker).IsAlive()) At(0).Shoot(At(kAttacker), 30);
    }
    EXPECT_LT(CountObjects(), objects + 30) << "a weapon of each card, and what lies around";
}
INSTANTIATE_TEST_SUITE_P(Matches, HostileInWave,
                         testing::Values(kGameTypeWave, kGameTypeSuperSoldierTD, kGameTypeSuperSoldierTM));

}  // namespace
