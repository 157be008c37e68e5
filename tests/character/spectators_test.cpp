#include "protocol/spectators.h"
#include "character/achievements.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "protocol/player_health.h"
#include "tests/support/fighters.h"

namespace {

struct Watchers : FightFixture {
    CPlayerObj& AddPlayer(std::uint8_t slot, CharacterKind kind) {
        auto& player = Add<CPlayerObj>(slot, 0);
        player.m_nCharacterKind = kind;
        player.m_hClient = engine.AddClient();
        return player;
    }
};

TEST_F(Watchers, OfTheSpectatingServerGetACharacterWhole) {
    StartFight(kGameTypeTeamMatch);
    CCharacter& character = Add(6, 0);
    CWeapon& rifle = *GetWeapon(CreateWeapon(1, 6));
    rifle.m_nClip = 12;
    rifle.m_nReserve = 90;
    character.m_pWeapon = &rifle;
    character.m_nHealth = 70;
    character.m_tScore[kScoreKills] = 5;
    character.m_tScore[kScoreDamageGiven] = 1234;
    character.m_nShotCount = 40;
    ForgetMessages();
    character.SendSpectatorSnapshot();
    EXPECT_TRUE(engine.sent.messages.empty()) << "nobody is there";

    engine.SetSpectatorsConnected(true);
    character.SendSpectatorSnapshot();
    std::vector<std::uint32_t> numbers;
    std::vector<MessageReader> bodies;
    for (const SentMessage& message : engine.sent.messages) {
        EXPECT_EQ(message.to, SentMessage::To::Spectators);
        bodies.push_back(message.Reader());
        numbers.push_back(bodies.back().ReadBits(16));
    }
    ASSERT_EQ(numbers, (std::vector<std::uint32_t>{1239, 1240, 1241, 54, 54, 1246, 1243}));
    GAMEPROTO_SBC_SPECTATOR_BASICINFO_SYNC basic;
    ASSERT_TRUE(basic.Read(bodies[0]));
    EXPECT_EQ(basic.m_nPlayer, 6);
    EXPECT_EQ(basic.m_nHealth, 70);
    EXPECT_EQ(basic.m_nKills, 5);
    GAMEPROTO_SBC_SPECTATOR_AMMOINFO_SYNC ammo;
    ASSERT_TRUE(ammo.Read(bodies[1]));
    EXPECT_EQ(ammo.m_nReserve, 90);
    EXPECT_EQ(bodies[2].BitCount(), 16u + 8 + 32 + 8 * 16);
    GAMEPROTO_SBC_SPECTATOR_UPDATETOTALDAMAGE damage;
    ASSERT_TRUE(damage.Read(bodies[6]));
    EXPECT_EQ(damage.m_nDamage, 1234);
    character.m_pWeapon = nullptr;
}

TEST_F(Watchers, WhoAreDeadSeeTheHealthOfTheOneTheyWatch) {
    StartFight(kGameTypeTeamMatch);
    CCharacter& watched = Add(0, 0);
    CPlayerObj& dead = AddPlayer(1, kCharacterHuman);
    CPlayerObj& alive = AddPlayer(2, kCharacterHuman);
    CPlayerObj& elsewhere = AddPlayer(3, kCharacterHuman);
    dead.m_bAlive = elsewhere.m_bAlive = false;
    dead.m_n3rdPlayerIndex = alive.m_n3rdPlayerIndex = 0;
    watched.m_nHealth = 63;
    watched.SendThirdPlayerHpToAll();
    const auto notice = HeardOnce<GAMEPROTO_SC_3RDPLAYER_HP>(dead.m_hClient, MSG_SC_3RDPLAYER_HP);
    EXPECT_EQ(notice.m_nHealth, 63);
    EXPECT_TRUE(Heard(alive.m_hClient, MSG_SC_3RDPLAYER_HP).empty());

    auto& monster = Create<CCharacter>("CCharacter");
    monster.SendThirdPlayerHpToAll();
    EXPECT_TRUE(Heard(elsewhere.m_hClient, MSG_SC_3RDPLAYER_HP).empty()) << "he watches nobody";

    dead.Send3rdPlayerHpTo(alive.m_hClient);
    EXPECT_EQ(Heard(alive.m_hClient, MSG_SC_3RDPLAYER_INDEX_HP).size(), 1u);
    elsewhere.Send3rdPlayerHpTo(alive.m_hClient);
    EXPECT_EQ(Heard(alive.m_hClient, MSG_SC_3RDPLAYER_INDEX_HP).size(), 1u);
}

TEST_F(Watchers, WhoObserveGetAllPlayers) {
    StartFight(kGameTypeTeamMatch);
    const CPlayerObj& observer = AddPlayer(1, kCharacterObserver);
    const CPlayerObj& player = AddPlayer(2, kCharacterHuman);
    CCharacter& character = Add(15, 0);
    character.m_tScore[kScoreKills] = 258;
    ForgetMessages();
    character.SendPlayerInfoToObservers();
    EXPECT_TRUE(Heard(player.m_hClient, MSG_SC_PLAYER_INFO).empty());
    const auto info = HeardOnce<GAMEPROTO_SC_PLAYER_INFO>(observer.m_hClient, MSG_SC_PLAYER_INFO);
    EXPECT_EQ(info.m_Players[15].m_nHealth, 100);
    EXPECT_EQ(info.m_Players[15].m_nKills, 2) << "8 bits travel";
    EXPECT_EQ(info.m_Players[0].m_nHealth, 0);
}

TEST_F(Watchers, APlayerHearsOfAllHisAchievements) {
    StartFight(kGameTypeTeamMatch);
    CPlayerObj& player = AddPlayer(2, kCharacterHuman);
    player.m_pAchieve->AddAchieve({.nMainCode = 11, .nLevel = 12, .nType = 5, .nValue = 13});
    player.SendAchieveInfo();
    const auto info = HeardOnce<GAMEPROTO_SC_ACHIEVE_INFO>(player.m_hClient, MSG_SC_ACHIEVE_INFO);
    const auto& own = info.m_Achievements[4];
    EXPECT_EQ((std::array{own.m_nParam, own.m_nId, own.m_nKey, own.m_nValue}), (std::array{11, 12, 5, 13}));
    const auto& missing = info.m_Achievements[18];
    EXPECT_EQ((std::array{missing.m_nParam, missing.m_nId, missing.m_nKey, missing.m_nValue}),
              (std::array{-1, -1, 19, -1}));
}

}  // namespace
