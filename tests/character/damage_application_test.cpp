/*
 * Sends single hits through a character's damage handling and looks at what is left of him.
 * StartFight sets the game type, Add puts a fighter into a slot and team, and Hit delivers the
 * blow. Where the outcome is a death or an infection, a Fighter takes the victim's place and
 * writes down the arguments, so nothing further happens to him. The room and the seats are globals
 * that the rules read, so a test changes them before the hit.
 */
#include "tests/support/fighters.h"

#include "character/accessory_effects.h"
#include "character/applied_hit.h"
#include "character/damage_types.h"
#include "data/item_bute.h"

#include <functional>

namespace {

/// Notes what happens to it in place of dying or turning into a mutant.
struct Fighter : CCharacter {
    // Doesn't call the base class, so the health stays below zero as the hit left it. The callback
    // runs before m_bAlive is cleared, at a moment when the hit is still being worked on.
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override {
        m_nHealthAtDeath = m_nHealth;
        m_Blow = blow;
        if (m_OnDeath) m_OnDeath();
        m_bAlive = false;
    }
    void BecomeNano(int health, int, std::uint8_t infector, bool, int) override {
        m_nInfectedHealth = health;
        m_nInfector = infector;
    }

    std::function<void()> m_OnDeath;
    // A value that no hit here can leave, so 1000 means that OnDeath wasn't called.
    int m_nHealthAtDeath = 1000;
    DeathBlow m_Blow;
    int m_nInfectedHealth = 0;
    std::uint8_t m_nInfector = kNoPlayer;
};

struct AppliedDamage : FightFixture {};

}  // namespace

TEST_F(AppliedDamage, DependsOnWhoHitsWhomWithWhat) {
    // The victim is in team 0 and begins with 100 health; health is what he has after one hit, and
    // setUp runs just before it.
    struct Case {
        const char* what;
        int gameType;
        int attackerTeam;
        float amount;
        int type;
        int health;
        std::function<void(CCharacter& victim)> setUp = {};
    };
    const int match = kGameTypeTeamMatch, nano = kGameTypeZeda4Expansion;
    // Fractions are dropped: 30.9 takes 30, and a tenth of 99 takes 9. A mate's bullet takes
    // nothing, or 7 of 30 with team damage, and his grenade takes 10 of 50. In the mutant mode the
    // sides follow from who is a mutant, so a human of the other team does no harm.
    const Case cases[] = {
        {"an enemy's bullet", match, 1, 30.9f, kDamageShot, 70},
        {"a team-mate's bullet", match, 0, 30, kDamageShot, 100},
        {"the same with team damage", match, 0, 30, kDamageShot, 93, [](auto&) { GetRoomInfo()->bTeamDamage = true; }},
        {"a team-mate's grenade", match, 0, 50, kDamageExplosion, 90},
        {"the same with an item against it", match, 0, 50, kDamageExplosion, 100,
         [](CCharacter& victim) {
             // The item is at place 1, so the count has to be 2 for the search to get that far.
             GetUserInfoSlot(0)->tItem[1].nType = kUseBlastGuard;
             victim.m_nInventoryCount = 2;
         }},
        {"a tenth", match, 1, 99, kDamageShot, 91, [](CCharacter& victim) { victim.m_bDamageTenth = true; }},
        {"a flash", match, 1, 80, kDamageFlash, 100},
        {"a negative amount", match, 1, -50, kDamageShot, 100},
        {"spawn protection", match, 1, 30, kDamageShot, 100, [](CCharacter& victim) { victim.m_bSuperMode = true; }},
        {"the immortal state", match, 1, 30, kDamageShot, 100, [](CCharacter& victim) { victim.m_bImmortal = true; }},
        {"a user whom nothing hurts", match, 1, 30, kDamageShot, 100,
         [](auto&) { GetUserInfoSlot(0)->bNoDamage = true; }},
        {"a user who is back in another slot", match, 1, 30, kDamageShot, 70,
         [](auto&) { GetUserInfoSlot(0)->bInUse = false; }},
        {"an explosion among mutants", nano, 1, 30, kDamageExplosion, 100},
        {"a human's bullet on another one", nano, 1, 30, kDamageShot, 100},
        {"a human's bullet on a mutant", nano, 1, 30, kDamageShot, 70,
         [](CCharacter& victim) { victim.m_bNano = true; }},
    };
    StartFight(match);
    for (const Case& test : cases) {
        // Cases change the room, and it outlasts them, so it is put back before setUp.
        GetRoomInfo()->nGameType = test.gameType;
        GetRoomInfo()->bTeamDamage = false;
        CCharacter& victim = Add(0, 0);
        const CCharacter& attacker = Add(1, static_cast<std::uint8_t>(test.attackerTeam));
        if (test.setUp) test.setUp(victim);
        Hit(attacker, victim, test.amount, test.type);
        EXPECT_EQ(victim.m_nHealth, test.health) << test.what;
    }

    // The last case left the mutant mode on, in which this explosion would do nothing.
    GetRoomInfo()->nGameType = match;
    const CCharacter& thrower = Add(0, 0);
    Hit(thrower, thrower, 50, kDamageExplosion);
    EXPECT_EQ(thrower.m_nHealth, 50) << "the own grenade does full damage";
}

TEST_F(AppliedDamage, KillsOnceAndTellsWhatWasTaken) {
    StartFight(kGameTypeTeamMatch);
    auto& victim = Add<Fighter>(0, 0);
    const CCharacter& attacker = Add(1, 1);
    // With 20 health left a hit of 30 takes just 20, which is what counts as damage taken. The
    // blow still carries the full 30, and the health falls to 20 - 30 = -10.
    victim.m_nHealth = 20;
    Hit(attacker, victim, 30);
    EXPECT_EQ(victim.m_nLastDamageTaken, 20);
    EXPECT_EQ(victim.m_nHealthAtDeath, -10);
    EXPECT_EQ(victim.m_Blow.m_nDamage, 30);

    // Back to the mark, so that a second call of OnDeath would show.
    victim.m_nHealthAtDeath = 1000;
    Hit(attacker, victim, 30);
    EXPECT_EQ(victim.m_nHealthAtDeath, 1000) << "the dead take no hits";
}

TEST_F(AppliedDamage, MayRemoveEverybodyOnTheWay) {
    StartFight(kGameTypeTeamMatch);
    auto& victim = Add<Fighter>(0, 0);
    const CCharacter& attacker = Add(1, 1);
    g_pRoundMgr->m_AccessoryEffects = std::make_unique<AccessoryEffects>();
    // Both sides of the hit lose their slots while it is still being applied, so the steps after
    // the death can't count on finding either of them there.
    victim.m_OnDeath = [] {
        g_pCharacterMgr->DeleteCharacter(0);
        g_pCharacterMgr->DeleteCharacter(1);
    };
    Hit(attacker, victim, 100);
    EXPECT_FALSE(g_pServer->ObjectOf(attacker.m_hObject));
    // Lets whatever was put off to a later frame run without the two.
    RunFrames();
}

TEST_F(AppliedDamage, OfAMutantInfectsUnlessAShieldWardsItOff) {
    StartFight(kGameTypeNano3);
    auto& human = Add<Fighter>(0, 0);
    CCharacter& mutant = Add(1, 1);
    mutant.m_bNano = true;
    mutant.m_nHealth = 901;
    // One shield wards off one hit: it is used up by the first, and the second infects.
    human.m_nAntiNanoShield = 1;

    Hit(mutant, human, 50, kDamageMelee);
    EXPECT_EQ(human.m_nAntiNanoShield, 0);
    EXPECT_EQ(human.m_nInfector, kNoPlayer);

    Hit(mutant, human, 50, kDamageMelee);
    EXPECT_EQ(human.m_nInfector, 1);
    // Half of the mutant's 901, rounded down.
    EXPECT_EQ(human.m_nInfectedHealth, 450);
    EXPECT_EQ(human.m_nHealth, 100) << "its claws only infect";
}

TEST_F(AppliedDamage, PassesTheStepsOfAMode) {
    /// A soldier with something in him that takes the bullets of his own side.
    struct Infected : CCharacter {
        // While something is left in him he counts as an enemy of everybody. Without this the
        // bullet of another human would be dropped in this mode before it got to DivertHit.
        bool IsOnSideOf(const CCharacter& attacker) const override {
            return !m_nParasite && CCharacter::IsOnSideOf(attacker);
        }
        bool DivertHit(AppliedHit& applied) override {
            // Returning true keeps the damage away from his own health.
            if (!m_nParasite) return false;
            m_nParasite = std::max(m_nParasite - applied.m_nDamage, 0);
            return true;
        }
        bool RefusesHit(HOBJECT, const DamageStruct& hit) override { return hit.m_eDamageType == kDamageFall; }
        int m_nParasite = 40;
    };
    StartFight(kGameTypeZeda4Expansion);
    auto& victim = Add<Infected>(0, 0);
    const CCharacter& attacker = Add(8, 1);
    // The 40 goes down to 10, then to 0 instead of -20. The third hit comes from his own side
    // again and does nothing.
    for (const auto [parasite, health] : {std::pair{10, 100}, {0, 100}, {0, 100}}) {
        Hit(attacker, victim, 30);
        EXPECT_EQ(victim.m_nParasite, parasite);
        EXPECT_EQ(victim.m_nHealth, health) << "afterwards they are on one side again";
    }
    // RefusesHit turns a fall away, and ApplyDamage reports that as false.
    DamageStruct fall{.m_fDamageAmount = 30, .m_eDamageType = kDamageFall};
    EXPECT_FALSE(victim.ApplyDamage({}, fall));
}
