/*
 * Checks who is told about a character's health, ammunition, score and scope, and what the
 * messages say. The Watchers tests call the sending methods directly and then look up what a
 * certain client, or the spectating server, was sent. The WatchedMatch tests go the whole way:
 * clients send requests, the match handles them, and the notices come back to the dead and to
 * observers. Messages pile up in the fixture, so a test either forgets the earlier ones, takes the
 * last, or counts on the total.
 */
#include "protocol/spectators.h"
#include "character/achievements.h"
#include "data/item_bute.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "protocol/items.h"
#include "protocol/player.h"
#include "protocol/player_health.h"
#include "protocol/presence.h"
#include "protocol/round.h"
#include "protocol/weapon.h"
#include "tests/support/fighters.h"
#include "tests/support/played_match.h"

namespace {

// Gives each player a client of his own, so that a test can tell who heard a message and who
// didn't.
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
    // What the preparations sent would otherwise spoil the check that nothing goes out without a
    // spectating server.
    ForgetMessages();
    character.SendSpectatorSnapshot();
    EXPECT_TRUE(engine.sent.messages.empty()) << "nobody is there";

    engine.SetSpectatorsConnected(true);
    character.SendSpectatorSnapshot();
    std::vector<std::uint32_t> numbers;
    std::vector<MessageReader> bodies;
    // Reading the 16 bits of the number moves the stored reader on to the body, which is where the
    // Read calls below have to begin.
    for (const SentMessage& message : engine.sent.messages) {
        EXPECT_EQ(message.to, SentMessage::To::Spectators);
        bodies.push_back(message.Reader());
        numbers.push_back(bodies.back().ReadBits(16));
    }
    // The order is checked as well as the numbers, and the rest of the test relies on it: it picks
    // the bodies by position, 0 for the basics, 1 for the ammunition and 6 for the damage. The
    // assertion also keeps those positions from lying past the end.
    ASSERT_EQ(numbers, (std::vector<std::uint32_t>{1239, 1240, 1241, 54, 54, 1246, 1243}));
    GAMEPROTO_SBC_SPECTATOR_BASICINFO_SYNC basic;
    ASSERT_TRUE(basic.Read(bodies[0]));
    EXPECT_EQ(basic.m_nPlayer, 6);
    EXPECT_EQ(basic.m_nHealth, 70);
    EXPECT_EQ(basic.m_nKills, 5);
    GAMEPROTO_SBC_SPECTATOR_AMMOINFO_SYNC ammo;
    ASSERT_TRUE(ammo.Read(bodies[1]));
    EXPECT_EQ(ammo.m_nReserve, 90);
    // The count covers the whole message, including the 16 bits already read: 16 + 8 + 32 + 128
    // makes 184.
    EXPECT_EQ(bodies[2].BitCount(), 16u + 8 + 32 + 8 * 16);
    GAMEPROTO_SBC_SPECTATOR_UPDATETOTALDAMAGE damage;
    ASSERT_TRUE(damage.Read(bodies[6]));
    EXPECT_EQ(damage.m_nDamage, 1234);
    // The rifle was put in the hand by its pointer, without a slot, and is taken away again in the
    // same manner.
    character.m_pWeapon = nullptr;
}

TEST_F(Watchers, WhoAreDeadSeeTheHealthOfTheOneTheyWatch) {
    StartFight(kGameTypeTeamMatch);
    CCharacter& watched = Add(0, 0);
    CPlayerObj& dead = AddPlayer(1, kCharacterHuman);
    CPlayerObj& alive = AddPlayer(2, kCharacterHuman);
    CPlayerObj& elsewhere = AddPlayer(3, kCharacterHuman);
    // A notice needs both conditions, a dead player and the right index. One player here has both,
    // one has the index but lives, and one is dead but keeps the index he was created with.
    dead.m_bAlive = elsewhere.m_bAlive = false;
    dead.m_n3rdPlayerIndex = alive.m_n3rdPlayerIndex = 0;
    watched.m_nHealth = 63;
    watched.SendThirdPlayerHpToAll();
    const auto notice = HeardOnce<GAMEPROTO_SC_3RDPLAYER_HP>(dead.m_hClient, MSG_SC_3RDPLAYER_HP);
    EXPECT_EQ(notice.m_nHealth, 63);
    EXPECT_TRUE(Heard(alive.m_hClient, MSG_SC_3RDPLAYER_HP).empty());

    // Made without a slot, unlike the characters from Add. Its index must not be mistaken for that
    // of a dead player who watches nobody, or he would hear of every such monster.
    auto& monster = Create<CCharacter>("CCharacter");
    monster.SendThirdPlayerHpToAll();
    EXPECT_TRUE(Heard(elsewhere.m_hClient, MSG_SC_3RDPLAYER_HP).empty()) << "he watches nobody";

    dead.Send3rdPlayerHpTo(alive.m_hClient);
    EXPECT_EQ(Heard(alive.m_hClient, MSG_SC_3RDPLAYER_INDEX_HP).size(), 1u);
    // The count stays at 1 because this player watches nobody, so there is no health to pass on.
    elsewhere.Send3rdPlayerHpTo(alive.m_hClient);
    EXPECT_EQ(Heard(alive.m_hClient, MSG_SC_3RDPLAYER_INDEX_HP).size(), 1u);
}

TEST_F(Watchers, WhoObserveGetAllPlayers) {
    StartFight(kGameTypeTeamMatch);
    const CPlayerObj& observer = AddPlayer(1, kCharacterObserver);
    const CPlayerObj& player = AddPlayer(2, kCharacterHuman);
    CCharacter& character = Add(15, 0);
    // 258 is 256 + 2, so the lowest 8 bits hold 2.
    character.m_tScore[kScoreKills] = 258;
    ForgetMessages();
    character.SendPlayerInfoToObservers();
    EXPECT_TRUE(Heard(player.m_hClient, MSG_SC_PLAYER_INFO).empty());
    const auto info = HeardOnce<GAMEPROTO_SC_PLAYER_INFO>(observer.m_hClient, MSG_SC_PLAYER_INFO);
    EXPECT_EQ(info.m_Players[15].m_nHealth, 100);
    EXPECT_EQ(info.m_Players[15].m_nKills, 2) << "8 bits travel";
    // Players are listed by slot, and a slot without a character is sent with a health of 0.
    EXPECT_EQ(info.m_Players[0].m_nHealth, 0);
}

struct WatchedMatch : PlayedMatch {
    static void Watch(MatchClient& dead, int slot) {
        dead.Say(MSG_CS_3RDPLAYER_INDEX, GAMEPROTO_CS_3RDPLAYER_INDEX{.m_nPlayer = static_cast<std::uint16_t>(slot)});
    }
    // Takes the latest notice, as there may be several. -1 means that none came, which a health of
    // 0 couldn't tell.
    static int GetSeenHealth(const MatchClient& dead) {
        const auto told = dead.Heard<GAMEPROTO_SC_3RDPLAYER_HP>(MSG_SC_3RDPLAYER_HP);
        return told.empty() ? -1 : told.back().m_nHealth;
    }
};

TEST_F(WatchedMatch, ShowsWhomAKillHeals) {
    constexpr int kFirstAidKit = 140;
    auto users = Users({0, 1, 8, 9});
    users[0].items = {{.id = kFirstAidKit}};
    users[10] = {.isObserver = true, .character = 1};
    Begin({.rounds = 5, .users = users});
    Run(4);
    MatchClient &anna = At(0), &ada = At(1), &ben = At(8);
    // Ada has to die first, because the living aren't told the health of others. She then chooses
    // whom to watch before the kill that heals, so that its notice finds her.
    Kill(ben, ada);
    ben.Shoot(anna, 70);
    Watch(ada, 0);
    Kill(anna, ben);
    // The shot takes Anna from 100 to 30, and the kill gives back 20, a fifth of 100.
    EXPECT_EQ(anna.Character().m_nHealth, 50) << "a fifth of what she has done";
    EXPECT_EQ(GetSeenHealth(ada), 50);
    EXPECT_EQ(At(10).Heard<GAMEPROTO_SC_PLAYER_INFO>(MSG_SC_PLAYER_INFO).back().m_Players[0].m_nHealth, 50);
}

TEST_F(WatchedMatch, ShowsWhomACapsuleHeals) {
    constexpr int kCapsule = 142;
    auto users = Users({8, 9});
    users[8].items = {{.id = kCapsule}};
    Begin({.gameType = kGameTypeAI, .winType = 5, .users = users});
    Run(4);
    MatchClient &ben = At(8), &dan = At(9);
    // The two users are on the same side, so landings do the harm. 1000 kills Dan, who can then
    // watch, while 60 leaves Ben alive with room for 20 more.
    dan.Say(MSG_CS_LANDINGSTATE, GAMEPROTO_CS_LANDINGSTATE{.m_fValue = 1000});
    ben.Say(MSG_CS_LANDINGSTATE, GAMEPROTO_CS_LANDINGSTATE{.m_fValue = 60});
    ASSERT_FALSE(dan.Character().m_bAlive);
    Watch(dan, 8);
    // Has to be read between the landing and the healing: the request below carries it as the
    // health before the change, and the expected result is counted from it.
    const int hurt = ben.Character().m_nHealth;
    ben.Say(MSG_CS_USEFUNCITEM_REQ, GAMEPROTO_CS_USEFUNCITEM_REQ{.m_nItemId = kCapsule});
    ben.Say(MSG_CS_APPLY_FUNCITEMEFFECT_REQ,
            GAMEPROTO_CS_APPLY_FUNCITEMEFFECT_REQ{
                .m_nUseKind = kUseHeal, .m_fAmount = 20, .m_nCheckValue = static_cast<std::uint16_t>(hurt)});
    EXPECT_EQ(ben.Character().m_nHealth, hurt + 20);
    EXPECT_EQ(GetSeenHealth(dan), hurt + 20);
}

TEST_F(WatchedMatch, ShowsNobodyAtAScopeThatHeHadInHisLastLife) {
    Begin({.gameType = kGameTypeDeathMatch, .winType = kWinByKills, .goal = 30, .respawnTime = 1});
    Run(4);
    MatchClient &anna = At(0), &ben = At(8), &newcomer = At(9);
    // Somebody who enters is told about the players already there, so leaving and entering again
    // shows what the server remembers of Anna now. Older messages are forgotten in between, and -1
    // means that she wasn't mentioned.
    const auto getTold = [&] {
        newcomer.Leave();
        ForgetMessages();
        EXPECT_TRUE(newcomer.Enter());
        for (const auto& player : newcomer.Heard<GAMEPROTO_SC_PLAYERIN>(MSG_SC_PLAYERIN))
            if (player.m_nPlayer == anna.Slot()) return int{player.m_nSniperZoom};
        return -1;
    };
    anna.Say(MSG_CS_SNIPER_ZOOMIN, GAMEPROTO_CS_SNIPER_ZOOMIN{.m_nZoom = 2});
    EXPECT_EQ(getTold(), 2);
    Kill(ben, anna);
    // The scope is put down while Anna is dead. After her respawn a newcomer must hear 0 and not
    // the 2 of her earlier life.
    anna.Say(MSG_CS_SNIPER_ZOOMIN, GAMEPROTO_CS_SNIPER_ZOOMIN{});
    RunUntil([&] { return anna.Character().m_bAlive; });
    EXPECT_EQ(getTold(), 0);
}

TEST_F(Watchers, APlayerHearsOfAllHisAchievements) {
    StartFight(kGameTypeTeamMatch);
    CPlayerObj& player = AddPlayer(2, kCharacterHuman);
    player.m_pAchieve->AddAchieve({.nMainCode = 11, .nLevel = 12, .nType = 5, .nValue = 13});
    player.SendAchieveInfo();
    const auto info = HeardOnce<GAMEPROTO_SC_ACHIEVE_INFO>(player.m_hClient, MSG_SC_ACHIEVE_INFO);
    // The place in the list is the type less one, so type 5 lies at 4. A place without an
    // achievement still carries its type, as 18 does with 19, and has -1 for the rest.
    const auto& own = info.m_Achievements[4];
    EXPECT_EQ((std::array{own.m_nParam, own.m_nId, own.m_nKey, own.m_nValue}), (std::array{11, 12, 5, 13}));
    const auto& missing = info.m_Achievements[18];
    EXPECT_EQ((std::array{missing.m_nParam, missing.m_nId, missing.m_nKey, missing.m_nValue}),
              (std::array{-1, -1, 19, -1}));
}

}  // namespace
