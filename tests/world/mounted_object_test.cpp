/*
 * Lets characters take and give back mounted weapons and mortars, and checks who holds them, what
 * clients are told and whether the weapon is seen at its place. A use is granted only if the mount
 * knows its two places and its weapon and the user stands in the first place. The table of weapons
 * has to be set before the level starts, since the mounts look up their MountedType there. Later
 * tests go through a client's request instead of an object message, and use the sample level.
 */
#include "world/mounted_object.h"
#include "cheat/options.h"
#include "data/host_tables.h"
#include "equipment/weapon.h"
#include "host/data_files.h"
#include "host/host_tables.h"
#include "player/player_obj.h"
#include "protocol/object_messages.h"
#include "protocol/weapon.h"
#include "protocol/world.h"
#include "protocol/world_machines.h"
#include "rules/player_records.h"
#include "tests/support/gun_field.h"
#include "tests/support/played_match.h"
#include "tests/world/level_fixture.h"

namespace {

class Mounts : public LevelFixture {
protected:
    // Place is where the user has to stand, around the origin. Room is where the weapon is, far
    // enough off that nobody stands in it by chance.
    static constexpr std::string_view kPlaces = R"(
WorldModel
    Name             Place
    Dims             50 50 50
WorldModel
    Name             Room
    Pos              500 0 0
    Dims             10 10 10
)";

    Mounts() {
        // One row only: MountedType 1 gives weapon 7, so any other type is unknown.
        engine.SetTable(kMountedWeaponTable, host::ParseHostTable("id:i weapon:i angle_1..2:f\n1 7 1 1\n", "mounts"));
    }

    /// Answers who has the weapon now, as everybody is told.
    int Use(const CCharacter& character, std::string_view mount) {
        // Only the answer to this use may be left, as heard[0] is taken for it.
        ForgetMessages();
        Send(character, mount, kObjectMessageUse, 1);
        auto heard = Heard({}, MSG_SC_USE_MOUNTED_WEAPON_ACK);
        // No answer at all is -1, which differs from a refusal: that one is sent and names
        // kNoPlayer.
        if (heard.empty()) return -1;
        GAMEPROTO_SC_MOUNTED_WEAPON_SITE_ACK ack;
        ack.Read(heard[0]);
        EXPECT_EQ(ack.m_bGranted, ack.m_nPlayer != kNoPlayer);
        EXPECT_EQ(ack.m_nIndex, Find<CMountedObject>(mount).GetIndex());
        return ack.m_nPlayer;
    }
    // Packs the number in 32 bits and the value in 16, the layout that the mounts read. In this
    // class it hides the fixture's Send for clients.
    static void Send(const CCharacter& sender, std::string_view mount, std::uint32_t number, std::uint32_t value = 0) {
        MessageWriter message;
        message.WriteBits(number, 32);
        message.WriteBits(value, 16);
        g_pServer->SendToObject(message, sender.m_hObject, Find(mount));
    }
    static bool IsShown(const CMountedObject& mount) {
        return g_pCommon->Flags(mount.GetWeapon()->m_hWorldObject, FlagWord::Main) & kFlagVisible;
    }
    // Counts since the last ForgetMessages. Use forgets too, so count before the next use.
    std::size_t CountReleases() const { return Heard({}, MSG_SC_RELEASE_MOUNTED_WEAPON_ACK).size(); }
};

TEST_F(Mounts, AreForOneWhoStandsThere) {
    StartLevel(std::string(kPlaces) + R"(
CMountedObject
    Name             Gun
    MountedType      1
    LocationTrigger  Place
    LocationWeapon   Room
CMountedObject
    Name             Second
    MountedType      1
    LocationTrigger  Place
    LocationWeapon   Room
CMountedObject
    Name             Lost
    MountedType      1
    LocationTrigger  Nowhere
    LocationWeapon   Room
CMountedObject
    Name             Unarmed
    MountedType      9
    LocationTrigger  Place
    LocationWeapon   Room
)");
    CCharacter& player = Add(0, 0);
    CCharacter& other = Add(1, 0);
    auto& gun = Find<CMountedObject>("Gun");
    // Clients hear of each mount, even of one that can't be used.
    EXPECT_EQ(GetCreated(MSG_SC_MOUNTED_WEAPON_SITE).size(), 4u);
    // A mount without its place still answers and refuses. One without a weapon keeps silent, and
    // the log tells why.
    EXPECT_EQ(Use(player, "Lost"), kNoPlayer);
    EXPECT_EQ(Use(player, "Unarmed"), -1);
    EXPECT_NE(m_Log.find("Unarmed: there is no MountedType 9"), std::string::npos);

    // The box reaches 50 from the origin and the body 50 from its middle, so at 100 they meet
    // without overlapping. At 99 they overlap, and that is needed.
    g_pServer->SetPosition(player.m_hObject, {100, 0, 0});
    EXPECT_EQ(Use(player, "Gun"), kNoPlayer) << "he only touches the box";
    g_pServer->SetPosition(player.m_hObject, {99, 0, 0});
    player.m_bNano = true;
    EXPECT_EQ(Use(player, "Gun"), kNoPlayer) << "claws can't hold it";
    player.m_bNano = false;
    EXPECT_TRUE(IsShown(gun));
    EXPECT_EQ(Use(player, "Gun"), 0);
    // The weapon in the level is hidden while somebody holds it, and it is shown again when he
    // gives it back.
    EXPECT_FALSE(IsShown(gun));
    ASSERT_TRUE(player.m_pWeapon);
    EXPECT_EQ(player.m_pWeapon->m_nWeaponId, 7);
    EXPECT_EQ(Use(player, "Second"), -1) << "he has one already";
    EXPECT_EQ(Use(other, "Gun"), kNoPlayer);

    ForgetMessages();
    // A release by somebody else is answered as well, but the user stays. With the real release
    // that makes two answers.
    Send(other, "Gun", kObjectMessageRelease, 5);
    EXPECT_EQ(gun.GetUser(), 0);
    player.ReturnSpecialWeapon();
    EXPECT_EQ(CountReleases(), 2u);
    EXPECT_EQ(gun.GetUser(), kNoPlayer);
    EXPECT_TRUE(IsShown(gun));

    EXPECT_EQ(Use(player, "Gun"), 0);
    // The user leaves without a release. The mount has to notice by itself that slot 0 is empty.
    g_pCharacterMgr->DeleteCharacter(0);
    CCharacter& third = Add(2, 0);
    g_pServer->SetPosition(third.m_hObject, {500, 0, 0});
    // Third stands in Room, where the weapon would be, so even a free gun is refused until he
    // moves away.
    EXPECT_EQ(Use(other, "Gun"), kNoPlayer) << "somebody stands at the gun";
    g_pServer->SetPosition(third.m_hObject, {});
    EXPECT_EQ(Use(other, "Gun"), 1) << "its user has gone";
}

TEST_F(Mounts, OfMortarsHaveFewShots) {
    StartLevel(std::string(kPlaces) + R"(
CMountedMortar
    Name             Mortar
    Pos              500 0 0
    MountedType      1
    LocationTrigger  Place
    LocationWeapon   Room
)");
    const CCharacter& player = Add(0, 0);
    auto& mortar = Find<CMountedMortar>("Mortar");
    EXPECT_FALSE(IsShown(mortar));
    EXPECT_TRUE(mortar.SetMortarValue(5));
    EXPECT_EQ(Use(player, "Mortar"), kNoPlayer) << "nobody has won it";
    // The value is the team that may use the mortar. Before this message it is hidden and refuses
    // everybody.
    Send(player, "Mortar", kObjectMessageEnable, GetTeamRecordOfCharacter(&player));
    EXPECT_EQ(Use(player, "Mortar"), 0);
    // The shots are those set by SetMortarValue while nobody had the mortar.
    EXPECT_EQ(player.m_pWeapon->m_nClip, 5);
    EXPECT_EQ(CMountedObjectMgr::GetInstance().FindMortarByUser(0), &mortar);
    EXPECT_FALSE(mortar.SetMortarValue(-2));

    ForgetMessages();
    // The mount doesn't look at the bits above the lowest eight, so this is still the enabling
    // message.
    Send(player, "Mortar", 0x100 + kObjectMessageEnable);
    Send(player, "Mortar", kObjectMessageDisable);
    const auto heard = Heard<GAMEPROTO_SC_ENABLE_MOUNTED_WEAPON>({}, MSG_SC_ENABLE_MOUNTED_WEAPON);
    ASSERT_EQ(heard.size(), 2u);
    EXPECT_TRUE(heard[0].m_bEnabled);
    EXPECT_EQ(heard[0].m_nPlayer, 0);
    EXPECT_FALSE(heard[1].m_bEnabled);
    EXPECT_EQ(heard[1].m_nPlayer, kNoPlayer);

    // The gun answers a stranger's release, but the mortar must stay silent.
    Send(Add(1, 0), "Mortar", kObjectMessageRelease);
    EXPECT_EQ(CountReleases(), 0u) << "a mortar doesn't answer others";
}

TEST_F(Mounts, KeepTheirIndicesWhenOneGoes) {
    StartLevel(R"(
CMountedObject
    Name  First
CMountedObject
    Name  Second
)");
    CMountedObjectMgr& mounts = CMountedObjectMgr::GetInstance();
    CMountedObject* const second = mounts.GetMount(1);
    g_pServer->RemoveObject(Find("First"));
    // Gives the server time to take the removed object away before the mounts are read.
    RunFrames(2);
    EXPECT_EQ(mounts.GetMount(0), nullptr);
    EXPECT_EQ(mounts.GetMount(1), second);
    // The count shrinks, but the indices keep their gaps: here index 1 is in use with a count of
    // 1. So the count is no bound for GetMount.
    EXPECT_EQ(mounts.GetMounts().size(), 1u);
}

TEST_F(Mounts, AreTakenByTheRequestOfTheirUser) {
    StartLevel(host::DataFiles({"sample"}).ReadText("worlds/arena.txt").value());
    const HCLIENT client = Join(), other = Join();
    const HOBJECT player = g_pServer->ClientObject(client)->m_hObject, gun = Find("CrateGun");
    g_pServer->SetPosition(player, {1400, 290, -640});
    // A client that has just joined may not be alive yet, and the dead can't take a weapon.
    g_pCharacterMgr->GetCharacterByClient(client)->m_bAlive = true;
    const auto request = [&](HCLIENT sender, HOBJECT weapon) {
        // The class has its own Send for object messages, so the one for clients must be named in
        // full.
        MatchFixture::Send(sender, Pack(MSG_CS_USE_MOUNTED_WEAPON_REQ,
                                        GAMEPROTO_CS_MOUNTED_WEAPON_SITE_REQ{.m_hUser = player, .m_hWeapon = weapon}));
        return Find<CMountedObject>("CrateGun").GetUser();
    };
    // The request names the first client's character but comes from the second, so it is refused.
    EXPECT_EQ(request(other, gun), kNoPlayer) << "it isn't his character";
    // The handle comes from the client and may be of any object. Passing the use on to a door
    // would open it.
    request(client, Find("ShedDoor"));
    RunFrames(1);
    EXPECT_EQ(Heard({}, MSG_SC_DOOR_STATE).size(), 0u) << "a door is no weapon";
    EXPECT_EQ(request(client, gun), g_pCharacterMgr->GetCharacterByClient(client)->tCharacterIndex);
}

struct MountOnStrictServer : PlayedMatch {};

TEST_F(MountOnStrictServer, FiresForNobodyWhoDoesNotSitThere) {
    engine.SetTable(kMountedWeaponTable, host::ParseHostTable("id:i weapon:i angle_1..2:f\n1 1 1 1\n", "mounts"));
    Begin({}, GunField::kObjects);
    Run(3);  // nobody is protected any more
    CWallHackOption& option = GetCheckOption<CWallHackOption>();
    for (const bool isActive : {false, true}) {
        option.m_bActive = isActive;
        At(0).Shoot(At(8), 40);
        // The health has to be 60 after both passes: the first shot takes its 40, and with the
        // option on the second takes nothing more.
        EXPECT_EQ(At(8).Character().m_nHealth, 60);
    }
    // The option is a reference to a setting outside this test, so it must not stay on for the
    // next one.
    option = {};
}

TEST_F(Mounts, OfTheSampleLevelAreWithinReach) {
    StartLevel(host::DataFiles({"sample"}).ReadText("worlds/arena.txt").value());
    CCharacter& player = Add(0, 0);
    // The body has the size of a standing player, since the height decides here: the gun is
    // reached at 290 and not at 90.
    g_pPhysics->SetDims(player.m_hObject, {20, 90, 20});
    g_pServer->SetPosition(player.m_hObject, {1400, 90, -800});
    EXPECT_EQ(Use(player, "CrateGun"), kNoPlayer) << "he stands below";
    g_pServer->SetPosition(player.m_hObject, {1400, 290, -640});
    EXPECT_EQ(Use(player, "CrateGun"), 0);
    EXPECT_TRUE(Find<CMountedObject>("CrateGun").IsWithinReach({1400, 290, -540}));
    EXPECT_FALSE(Find<CMountedObject>("CrateGun").IsWithinReach({1400, 90, -800}));
}

}  // namespace
