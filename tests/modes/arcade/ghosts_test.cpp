/*
 * Plays ghost matches with clients that send and hear real messages. GhostItems turns the last
 * item list a client has heard into text and follows it as owners come, leave and start a new
 * round. ChangingSides lets players be killed and then measures by lost health who counts as mate
 * and who as enemy, once without and once with team damage.
 */
#include "character/damage_types.h"
#include "player/player_obj.h"
#include "protocol/arcade.h"
#include "protocol/notices.h"
#include "protocol/throwing.h"
#include "tests/support/played_match.h"

namespace {

struct GhostItems : PlayedMatch {
    /// Player, item and value, of the last list that he has heard.
    static std::string LastList(const MatchClient& player) {
        const auto lists = player.Heard<VolumeItemsNotice>(MSG_SC_GHOSTMODE2_VOLUMEITEM_ADD);
        // An entry reads player:item=tenths, and the cast cuts off what is left: a value of 1.5
        // becomes 15. Without any list the text stays empty.
        std::string text;
        if (!lists.empty())
            for (const VolumeItem& item : lists.back().m_Items)
                text += std::to_string(item.m_nPlayer) + ":" + std::to_string(item.m_nItem) + "=" +
                        std::to_string(static_cast<int>(item.m_fValue * 10)) + " ";
        return text;
    }
};

TEST_F(GhostItems, AreToldToWhoeverComesAndForgottenWithTheirOwner) {
    host::Room room{.gameType = kGameTypeGhostElimination, .winType = kWinGhostVariant11, .rounds = 3};
    room.users = Users({0, 1, 8, 9});
    room.users[8].items = {{.id = 193}, {.id = 191}};
    room.users[1].items = {{.id = 190}};
    // Slot 1 belongs to the room but isn't there at the start. When he enters, those present hear
    // of his item alone, while he hears of everybody's.
    away = {1};
    Begin(room);
    EXPECT_EQ(LastList(At(0)), "");

    ASSERT_TRUE(At(1).Enter());
    Run(1);
    EXPECT_EQ(LastList(At(0)), "1:82=5 ") << "the others know the rest";
    EXPECT_EQ(LastList(At(1)), "1:82=5 8:83=15 8:85=8 ");

    At(8).Leave();
    Run(0.1f);
    EXPECT_EQ(At(0).Heard<PlayerNotice>(MSG_SC_GHOSTMODE2_VOLUMEITEM_DELETE).size(), 1u);
    // Whatever list is heard after this can only come from the new round. Slot 9 is the last of
    // his side once slot 8 has left, so killing him ends the round.
    ForgetMessages();
    Kill(At(0), At(9));
    Run(8);
    EXPECT_EQ(LastList(At(0)), "1:82=5 ") << "each round begins with the list";
}

struct ChangingSides : PlayedMatch, testing::WithParamInterface<bool> {
    void SetUp() override {
        host::Room ordered{
            .gameType = kGameTypeGhostInjection, .winType = kWinGhostVariant12, .rounds = 3, .teamDamage = GetParam()};
        ordered.users = Users({0, 1, 8, 9, 10});
        Begin(ordered);
        Run(4);  // at first nothing hurts
    }
};

TEST_P(ChangingSides, MakesEnemiesOfMatesAndMatesOfEnemies) {
    // Returns the health that one shot of 40 has really cost, so the same call tells mates from
    // enemies.
    const auto shoot = [&](int shooter, int target) {
        const int health = At(target).Character().m_nHealth;
        At(shooter).Shoot(At(target), 40);
        return health - At(target).Character().m_nHealth;
    };
    // With team damage a mate loses a quarter, 10 of 40; without it he loses nothing.
    const int ofMate = GetParam() ? 10 : 0;
    EXPECT_EQ(shoot(8, 9), ofMate);
    EXPECT_EQ(shoot(8, 0), 40);
    // The killed go over to the side of their killer: slot 10 joins slot 1, and slot 0 joins slots
    // 8 and 9. After that slot 8 has a mate in 0 and an enemy in 10.
    Kill(At(0), At(10));
    Kill(At(8), At(0));
    Run(10);
    ASSERT_TRUE(At(0).IsAlive() && At(10).IsAlive());
    EXPECT_EQ(shoot(8, 0), ofMate);
    EXPECT_EQ(shoot(8, 10), 40);
}

TEST_P(ChangingSides, LeavesAGrenadeToThoseForWhomItWasThrown) {
    MatchClient &thrower = At(8), &mate = At(9);
    thrower.TakeWeapon(kTargetSlotThrowable1);
    Run(1);
    const std::uint16_t grenade = thrower.WeaponIn(kTargetSlotThrowable1);
    thrower.Say(MSG_CS_THROWGRENADE, GAMEPROTO_CS_THROWGRENADE{.m_vPosition = thrower.Eyes(), .m_nWeaponId = grenade});
    // Slot 0 strikes the thrower down while his grenade is out. The explosions below still go by
    // the sides at the time of the throw: slot 9 loses 4 as a mate, slot 1 the full 20 as an
    // enemy.
    DamageStruct{.m_fDamageAmount = 200, .m_eDamageType = kDamageMelee}.Send(At(0).Object(), thrower.Object());
    ASSERT_TRUE(thrower.Character().m_bFuryGhost);
    mate.SufferExplosion(mate.Middle(), grenade, thrower.Slot());
    EXPECT_EQ(mate.Character().m_nHealth, 96) << "a fifth of 20";
    MatchClient& enemy = At(1);
    enemy.SufferExplosion(enemy.Middle(), grenade, thrower.Slot());
    EXPECT_EQ(enemy.Character().m_nHealth, 80);
    EXPECT_TRUE(thrower.Character().m_bFuryGhost);
}
INSTANTIATE_TEST_SUITE_P(TeamDamage, ChangingSides, testing::Bool());

}  // namespace
