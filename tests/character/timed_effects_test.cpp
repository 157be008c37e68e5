/*
 * Checks the effects on a character that last for a time or change its health: skill modifiers,
 * immortality, the commander's buff, the time without death, rage and weapon buffs. Nothing here
 * waits. A test starts an effect, moves the engine's clock by hand and calls the matching update
 * method, which notices that the time is over and tells the clients. The limits are tried at the
 * exact millisecond, so the clock has to be set before the update is called.
 */
#include "character/damage_types.h"
#include "host/host_tables.h"
#include "protocol/items.h"
#include "protocol/throwing.h"
#include "tests/player/combat_fixture.h"

namespace {

struct Effects : CombatFixture {};

TEST_F(Effects, HealthOfItemsHasLimits) {
    StartFight(kGameTypeTeamMatch);
    CCharacter& character = Add(0, 0);
    // 190 + 30 would be 220 and stops at 200, and 10 - 30 would be -20 and stops at 0.
    for (const auto& [before, change, after] : {std::array{190, 30, 200}, std::array{10, -30, 0}}) {
        character.m_nHealth = before;
        character.AddHealthAndNotify(change);
        EXPECT_EQ(character.m_nHealth, after);
    }
}

TEST_F(Effects, AModifierEndsWithItsTime) {
    StartFight(kGameTypeTeamMatch);
    CCharacter& character = Add(0, 0);
    // Replaces the whole table, so the row passed last is the only skill there is.
    const auto setSkill = [this](const char* row) {
        engine.SetTable(
            32, host::ParseHostTable(std::string("id:i type:i duration:i cool_down:i p_1:f\n") + row, "skills"));
    };
    setSkill("9 1 500 0 0.1\n");
    character.StartTimedModifier(10);
    EXPECT_FALSE(character.UpdateTimedModifier()) << "the table has no such skill";
    setSkill("10 1 500 0 0.5\n");
    character.StartTimedModifier(9);
    EXPECT_FALSE(character.UpdateTimedModifier());
    character.StartTimedModifier(10);
    EXPECT_TRUE(character.UpdateTimedModifier());
    EXPECT_EQ(character.m_tTimedModifier.m_fFactor, 0.5f);
    // The skill lasts 500 milliseconds and is over when exactly that many have passed, not one
    // later. The factor then goes back to 1, which changes nothing when multiplied.
    engine.SetMilliseconds(g_pServer->Milliseconds() + 500);
    EXPECT_FALSE(character.UpdateTimedModifier());
    EXPECT_EQ(character.m_tTimedModifier.m_fFactor, 1);
}

/// The rule makes the dying immortal while their death is on its way.
TEST_F(Effects, AnImmortalDiesWhenHisTimeIsOver) {
    // Notes the death instead of carrying it out. Since the base method isn't called, a second
    // death would be counted too and couldn't hide behind the first.
    struct Commander : CPlayerObj {
        void OnDeath(CCharacter* killer, const DeathBlow& blow) override {
            m_pKiller = killer;
            m_Blow = blow;
            ++m_nDeaths;
        }
        CCharacter* m_pKiller = nullptr;
        DeathBlow m_Blow;
        int m_nDeaths = 0;
    };
    StartFight(kGameTypeWave);
    const HCLIENT client = engine.AddClient();
    auto& commander = Add<Commander>(0, 0);
    CCharacter& killer = Add(1, 1);
    commander.StartImmortal(2.5f);
    EXPECT_EQ(commander.m_tImmortalTimer.m_nDuration, 2500u);
    // Enough to kill at once. The hit is accepted, but the death has to wait, and the killer and
    // the node that was hit have to be kept until then.
    DamageStruct hit{.m_fDamageAmount = 500, .m_eDamageType = kDamageShot, .m_nHitNode = 1};
    EXPECT_TRUE(commander.ApplyDamage(killer.m_hObject, hit));
    EXPECT_EQ(commander.m_nDeaths, 0);

    const std::uint32_t start = commander.m_tImmortalTimer.m_nStart;
    // Counted from the timer's own start, so the limits are exact: at 2499 he still lives, at 2500
    // he dies, and at 2600 he must not die again.
    for (const std::uint32_t after : {2499u, 2500u, 2600u}) {
        engine.SetMilliseconds(start + after);
        commander.UpdateImmortal();
        EXPECT_EQ(commander.m_nDeaths, after < 2500 ? 0 : 1);
    }
    EXPECT_EQ(commander.m_pKiller, &killer);
    EXPECT_EQ(commander.m_Blow.m_nHitNode, 1);
    EXPECT_EQ(Heard(client, MSG_SC_END_IMMORTAL).size(), 1u);
}

TEST_F(Effects, ACommanderHearsWhenHisBuffIsReady) {
    StartFight(kGameTypeWave);
    const HCLIENT client = engine.AddClient();
    auto& commander = Add<CPlayerObj>(0, 0);
    commander.m_hClient = client;
    // Heard gives the notices since the start of the test, so the lists passed here grow: {1},
    // then {1, 0}, then {1, 0, 1}.
    const auto expectHeard = [&](std::vector<std::uint32_t> states) {
        auto notices = Heard(client, MSG_SC_COMMANDER_ADVANCE_BUFF_STATE);
        ASSERT_EQ(notices.size(), states.size());
        for (std::size_t i = 0; i < states.size(); ++i) EXPECT_EQ(notices[i].ReadBits(1), states[i]);
    };
    // Two updates bring one notice, because a state is announced when it changes and not at each
    // update.
    for (int i = 0; i < 2; ++i) commander.UpdateCommanderBuff();
    expectHeard({1});
    commander.StartCommanderBuff(500);
    commander.UpdateCommanderBuff();
    expectHeard({1, 0});
    engine.SetMilliseconds(g_pServer->Milliseconds() + 500);
    commander.UpdateCommanderBuff();
    expectHeard({1, 0, 1});
}

TEST_F(Effects, NobodyIsHurtBeforeTheTimeWithoutDeath) {
    StartFight(kGameTypeTeamMatch);
    // True lets the damage through. The state alone doesn't stop it; the countdown has to be
    // running as well, as it is with 1 second.
    g_pRoundMgr->m_nNoDeathState = CRoundMgr::NoDeathState::Countdown;
    EXPECT_TRUE(CheckTeamMatchDamageGuard({}, {}));
    g_pRoundMgr->m_fNoDeathCountdown = 1;
    EXPECT_FALSE(CheckTeamMatchDamageGuard({}, {}));
}

TEST_F(Effects, RageIsAnnouncedWithItsRates) {
    StartFight(kGameTypeTeamMatch);
    const HCLIENT client = engine.AddClient();
    CCharacter& character = Add(3, 0);
    character.m_fRageStateAttackSpeedRate = 1.5f;
    character.InitRageState();
    const auto notice = HeardOnce<GAMEPROTO_SC_THROWAXE_MATCH>(client, MSG_SC_THROWAXE_MATCH);
    EXPECT_TRUE(notice.m_bOn);
    // Compared with the field as it stands after the call, so the test asks that the clients learn
    // the rate the character really has.
    EXPECT_EQ(notice.m_fAttackSpeedRate, character.m_fRageStateAttackSpeedRate);
    EXPECT_EQ(notice.m_nPlayer, 3);
}

TEST_F(Effects, AWeaponsBuffIsRemovedOnceForEachTime) {
    StartFight(kGameTypeTeamMatch);
    CCharacter& character = Add(0, 0);
    // The same id is kept twice, as two sources may give the same buff. Taking one away must leave
    // the other's in force.
    character.AddBuffId(5);
    character.AddBuffId(5);
    character.RemoveBuffById(5);
    EXPECT_TRUE(character.HasBuffId(5));
    character.RemoveBuffById(5);
    EXPECT_FALSE(character.HasBuffId(5));
}

}  // namespace
