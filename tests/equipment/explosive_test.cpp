/*
 * Takes the one bomb, g_pExplosive, through planting, falling, detection, defusing and explosion,
 * and checks what the clients hear of it. Start must come first in a test, since it begins the
 * fight, adds the listening client and the planter, and resets the bomb. Frames move the fuse on,
 * and m_nState shows how far the bomb has come. The last test also plants through a computer
 * character's fire message, which depends on the state of the round.
 */
#include "equipment/explosive.h"

#include "character/ai_obj.h"
#include "data/weapon_bute.h"
#include "protocol/items.h"
#include "protocol/notices.h"
#include "tests/support/armoury.h"
#include "world/bomb_sites.h"

#include <numbers>

namespace {

struct PlantedBomb : Armoury {
    PlantedBomb() : Armoury({"(WeaponClass 9) (TargetSlot 6) (Range 10) (AmmoDamage 500) (AmmoPerMagazine 1)"}) {}

    void Start(int gameType, host::Level level = {}) {
        StartFight(gameType, std::move(level));
        client = engine.AddClient();
        // The bomb is reached through a global, so one that exists already is used again, and
        // Reset clears what it went through before.
        if (!g_pExplosive) Create<CExplosive>("BaseClass", {.objectType = ObjectType::Model});
        g_pExplosive->m_nWeaponId = 0;
        g_pExplosive->Reset();
        planter = &Add(0, 0);
    }
    // The final true lets the bomb go down without a bomb site. LiesOnItsSiteInFrontOfThePlanter
    // passes false and is refused until a site is set.
    bool Plant(const LTVector& place) { return g_pExplosive->Plant(place, {}, 0, planter->m_nUsn, true); }
    std::vector<GAMEPROTO_SC_SENDC4OBJECT> Notices() const {
        return Heard<GAMEPROTO_SC_SENDC4OBJECT>(client, MSG_SC_SENDC4OBJECT);
    }

    HCLIENT client;
    CCharacter* planter = nullptr;
};

TEST_F(PlantedBomb, GoesOffWhenItsTimeIsOver) {
    Start(kGameTypeTeamMatch);
    CCharacter &near = Add(1, 1), &far = Add(2, 1);
    // With a Range of 10, the character 500 units away dies and the one at 1500 isn't hurt.
    g_pServer->SetPosition(near.m_hObject, {500, 0, 0});
    g_pServer->SetPosition(far.m_hObject, {1500, 0, 0});
    for (CCharacter* const character : {&near, &far}) character->m_nCharacterKind = kCharacterComputer;
    ForgetMessages();
    ASSERT_TRUE(Plant({0, 0, 0}));
    EXPECT_FALSE(Plant({0, 0, 0})) << "there is one already";
    ASSERT_EQ(Notices().size(), 1u);
    EXPECT_EQ(Notices()[0].m_hBomb, g_pExplosive->m_hObject);
    EXPECT_TRUE(Notices()[0].m_bPlanted);

    const auto run = [&](float seconds) {
        // A quarter of a second is exact in a float, so run(39) makes 156 frames with no rounding
        // error.
        for (float time = 0; time < seconds; time += 0.25f) engine.RunFrame(0.25f);
    };
    // The fuse ends between 39 and 41 seconds, so these two runs enclose the moment without
    // depending on the exact frame.
    run(39);
    EXPECT_EQ(g_pExplosive->m_nState, BombState::Planted);
    EXPECT_EQ(near.m_nHealth, 100);
    ForgetMessages();
    run(2);
    EXPECT_EQ(g_pExplosive->m_nState, BombState::Exploded);
    EXPECT_LE(near.m_nHealth, 0);
    EXPECT_EQ(far.m_nHealth, 100);
    EXPECT_EQ(planter->m_tScore[kScoreBombsExploded], 1);
    ASSERT_EQ(Notices().size(), 1u);
    // After the explosion the same message goes out with no bomb, site -1 and a zero position,
    // which tells clients that there is none any more.
    EXPECT_FALSE(Notices()[0].m_hBomb);
    EXPECT_EQ(Notices()[0].m_nSite, -1);
    EXPECT_EQ(Notices()[0].m_vPosition, LTVector());
}

TEST_F(PlantedBomb, OnlyMarksAPlaceInTheTaggingMatch) {
    Start(kGameTypeTagging);
    ASSERT_TRUE(Plant({0, 0, 0}));
    // One second is enough here, against some forty in a team match, and the planter keeps his
    // full health.
    for (int i = 0; i < 4; ++i) engine.RunFrame(0.25f);
    EXPECT_EQ(g_pExplosive->m_nState, BombState::Exploded);
    EXPECT_EQ(planter->m_nHealth, 100);
}

TEST_F(PlantedBomb, FallsButNeverRises) {
    Start(kGameTypeTeamMatch);
    Plant({0, 100, 0});
    // Moves the object as physics would, then lets Update choose. The lowest height so far wins:
    // 150 goes back to 100, 60 is taken over, and a later 100 goes back to 60. The object and
    // m_vPosition must agree after each step.
    const auto getHeightAfter = [](float height) {
        g_pServer->SetPosition(g_pExplosive->m_hObject, {0, height, 0});
        g_pExplosive->Update();
        const LTVector position = PlaceOf(g_pExplosive->m_hObject);
        EXPECT_EQ(position, g_pExplosive->m_vPosition);
        return position.y;
    };
    EXPECT_EQ(getHeightAfter(150), 100);
    EXPECT_EQ(getHeightAfter(60), 60);
    EXPECT_EQ(getHeightAfter(100), 60);
}

TEST_F(PlantedBomb, IsFoundAndDefusedFromNearby) {
    Start(kGameTypeTeamMatch);
    EXPECT_FALSE(g_pExplosive->CheckDetected({})) << "there is none";
    g_pExplosive->DefuseSuccess(100);
    EXPECT_EQ(g_pExplosive->m_nState, BombState::None);
    Plant({0, 0, 0});
    // The limit of 4000 is inclusive, and a bomb is reported as found once, so the same question
    // from closer by gives false.
    EXPECT_FALSE(g_pExplosive->CheckDetected({4001, 0, 0}));
    EXPECT_TRUE(g_pExplosive->CheckDetected({4000, 0, 0}));
    EXPECT_FALSE(g_pExplosive->CheckDetected({0, 0, 0})) << "that isn't news";

    EXPECT_FALSE(g_pExplosive->CanStartDefuse({300, 0, 0}));
    EXPECT_TRUE(g_pExplosive->CanStartDefuse({250, 500, 0})) << "height doesn't count";
    // StartDefuse takes the m_nUsn, whereas the questions below take the number that the planter
    // was added with. While one user defuses, another is turned away.
    EXPECT_TRUE(g_pExplosive->StartDefuse(planter->m_nUsn, {}));
    EXPECT_FALSE(g_pExplosive->StartDefuse(planter->m_nUsn + 1, {})) << "somebody is at it";
    EXPECT_TRUE(g_pExplosive->IsDefusingUser(0));
    EXPECT_FALSE(g_pExplosive->IsDefusingUser(1));
    // Again height is left out, and the limit is exclusive: 99 is still in range, 100 is not. The
    // bomb and the place where defusing began are both the origin here.
    EXPECT_FALSE(g_pExplosive->IsDefuserOutOfRange(0, {99, 500, 0}));
    EXPECT_TRUE(g_pExplosive->IsDefuserOutOfRange(0, {100, 0, 0}));
    g_pExplosive->DefuseSuccess(planter->m_nUsn);
    EXPECT_EQ(g_pExplosive->m_nState, BombState::Defused);
}

TEST_F(PlantedBomb, LiesOnItsSiteInFrontOfThePlanter) {
    // A slope of 30 degrees ahead of him, which is half a metre away at his height, and a wall on his right.
    Start(kGameTypeTeamMatch, {.boxes = {{{50, -100, -100}, {60, 100, 100}}},
                               .triangles = {{{{{-300, -86.6f, -100}, {0, 173.2f, 350}, {300, -86.6f, -100}}}}}});
    const auto plant = [&](float yaw) {
        // Each try needs a Reset, since a planted bomb makes the next Plant fail.
        g_pExplosive->Reset();
        return g_pExplosive->Plant({0, 0, 0}, RotationFromEuler(0.3f, yaw, 0), 0, planter->m_nUsn, false);
    };
    EXPECT_FALSE(plant(0)) << "no site is here";
    EXPECT_EQ(g_pExplosive->m_nState, BombState::None);

    const HOBJECT site = Create<BaseClass>("BaseClass").m_hObject;
    CBombSites::GetInstance().SetSite(1, site, {500, 500, 500});
    ForgetMessages();
    ASSERT_TRUE(plant(0));
    EXPECT_EQ(g_pExplosive->m_nSite, 1);
    // The bomb lies 10 units short of the slope and at the planter's height, although he looks up
    // or down by 0.3.
    EXPECT_LT(VectorDistance(g_pExplosive->m_vPosition, {0, 0, 40}), 0.1f);
    EXPECT_TRUE(planter->m_tMatchRecord.m_bPlantedBomb);
    EXPECT_EQ(Heard(client, MSG_SC_HELPMSG).size(), 1u);
    // A quarter turn makes him face the wall, and the bomb stays at his own place.
    ASSERT_TRUE(plant(std::numbers::pi_v<float> / 2));
    EXPECT_EQ(g_pExplosive->m_vPosition, LTVector());

    g_pExplosive->Reset();
    auto& computer = Add<CAIObj>(2, 0);
    computer.m_hControllerClient = client;
    Give(computer, 0, kTargetSlotBomb);
    computer.SetCurrentWeapon(kTargetSlotBomb, {});
    g_pRoundMgr->m_bRoundStarted = false;
    computer.OnMsgFire("Plant");
    EXPECT_EQ(g_pExplosive->m_nState, BombState::None) << "the round is over";
    g_pRoundMgr->m_bRoundStarted = true;
    ForgetMessages();
    computer.OnMsgFire("Plant");
    EXPECT_EQ(g_pExplosive->m_nState, BombState::Planted);
    EXPECT_EQ(Heard(client, MSG_SC_AI_SET_WEAPONSLOT).size(), 1u) << "his driver learns that he has it no longer";
}

}  // namespace
