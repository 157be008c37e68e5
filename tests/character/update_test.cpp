/*
 * Checks what a character tells the clients about its movement and aim, and which landings hurt
 * it. The motion tests call a method and decode the last message that a client heard. The landing
 * test puts a recorder in place of ApplyDamage, so it sees the hits themselves and not their
 * effect on the health.
 */
#include "character/damage_types.h"
#include "data/host_tables.h"
#include "host/host_tables.h"
#include "protocol/player.h"
#include "protocol/player_motion.h"
#include "shell/shell_state.h"
#include "tests/support/fighters.h"

namespace {

struct Motion : FightFixture {
    // The game type is filled in before Read, which is why the message is decoded by hand here. At
    // least one such message must have been sent, because back() has no meaning on an empty list.
    GAMEPROTO_SC_VELOCITY LastVelocity(HCLIENT client) const {
        GAMEPROTO_SC_VELOCITY notice{.m_nGameType = GetGameType()};
        MessageReader heard = Heard(client, MSG_SC_VELOCITY).back();
        EXPECT_TRUE(notice.Read(heard));
        return notice;
    }
};

TEST_F(Motion, TellsOnceThatACharacterHasJustSpawned) {
    StartFight(kGameTypeWave);
    const HCLIENT client = engine.AddClient();
    CCharacter& character = Add(5, 0);
    character.m_bJustSpawned = true;
    // The relay flag is passed as false and still arrives set, because the character has just
    // spawned. That uses the mark up: the next call with false sends false, and the last one gets
    // it by passing true.
    character.SendVelocity({1, 2, 3}, {2500, 0, 0}, false, true, true);
    const GAMEPROTO_SC_VELOCITY first = LastVelocity(client);
    EXPECT_TRUE(first.m_bRelay && first.m_bSpeedCheck && first.m_bHasVelocity && !first.m_bLoaded);
    EXPECT_EQ(first.m_vPosition, (LTVector{1, 2, 3}));
    EXPECT_EQ(LTVector(first.m_Velocity), (LTVector{2500, 0, 0}));
    EXPECT_EQ(first.m_nPlayer, 5);
    character.SendVelocity({}, {}, false, false, true);
    EXPECT_FALSE(LastVelocity(client).m_bRelay);
    character.SendVelocity({}, {}, true, false, false);
    EXPECT_TRUE(LastVelocity(client).m_bRelay);
}

TEST_F(Motion, OnlyAHardLandingHurts) {
    // Collects the hits without taking health, so one character can bear any number of them.
    struct Jumper : CCharacter {
        bool ApplyDamage(HOBJECT, DamageStruct& hit) override {
            m_Hits.push_back(hit);
            return true;
        }
        std::vector<DamageStruct> m_Hits;
    };
    StartFight(kGameTypeTeamMatch);
    auto& jumper = Add<Jumper>(0, 0);
    RunFrames();  // the clients know him from then on
    g_pServer->SetPosition(jumper.m_hObject, {0, 0, 50});
    // A damage of 1 is too small to hurt, yet the call succeeds. NAN must be dropped too, since it
    // fails every comparison and would ruin the health if it got through.
    EXPECT_TRUE(jumper.OnLandingDamage(1, false));
    jumper.OnFallDamage(1);
    jumper.OnFallDamage(NAN);
    EXPECT_TRUE(jumper.m_Hits.empty());
    // These four make the hits 0 to 3 in this order. 1.5 is already enough to hurt, and an
    // infinite damage is cut to a million so that it stays a finite number.
    jumper.OnLandingDamage(20, false);
    jumper.OnLandingDamage(20, true);
    jumper.OnFallDamage(1.5f);
    jumper.OnFallDamage(INFINITY);
    ASSERT_EQ(jumper.m_Hits.size(), 4u);
    EXPECT_EQ(jumper.m_Hits[0].m_eDamageType, kDamageLanding);
    // The character stands at 50 and looks along z, so one unit behind it is 49.
    EXPECT_EQ(jumper.m_Hits[0].m_vSourcePos, (LTVector{0, 0, 49})) << "from behind";
    EXPECT_EQ(jumper.m_Hits[1].m_eDamageType, kDamageFall);
    EXPECT_EQ(jumper.m_Hits[2].m_fDamageAmount, 1.5f);
    EXPECT_EQ(jumper.m_Hits[3].m_fDamageAmount, 1e6f);

    // The hosting server's map forgives it, whatever the module's own table says.
    g_pSShell->m_nMapIndex = 1;
    engine.SetTable(kMapTable, host::ParseHostTable("id:i host_flag_3:i\n1 0\n2 1\n", "1"));
    EXPECT_FALSE(jumper.OnLandingDamage(20, false));
    EXPECT_EQ(jumper.m_Hits.size(), 4u);
    EXPECT_TRUE(jumper.OnLandingDamage(20, true)) << "but no deep water";
    EXPECT_EQ(jumper.m_Hits.size(), 5u);
}

TEST_F(Motion, TheAimOfTheDeadIsntTold) {
    StartFight(kGameTypeTeamMatch);
    const HCLIENT client = engine.AddClient();
    CCharacter& character = Add(0, 0);
    character.SetGunDirection({0.1f, 0.5f, 0});
    EXPECT_EQ(Heard(client, MSG_SC_GUNDIRROT).size(), 1u);
    EXPECT_EQ(character.m_rRotation, RotationFromEuler(0.1f, 0.5f, 0));
    LTRotation body;
    // The pitch of 0.1 belongs to the aim alone. The object in the world gets the yaw of 0.5 and
    // nothing else, or the body would lean with the gun.
    g_pServer->GetRotation(character.m_hObject, body);
    EXPECT_EQ(body, RotationFromEuler(0, 0.5f, 0)) << "he turns, and stays upright";
    character.m_bAlive = false;
    character.SetGunDirection({0, 1, 0});
    // The count is still that of the first call. The new direction is kept on the character
    // without being sent.
    EXPECT_EQ(Heard(client, MSG_SC_GUNDIRROT).size(), 1u);
    EXPECT_EQ(character.m_GunDirection.yaw, 1);
}

}  // namespace
