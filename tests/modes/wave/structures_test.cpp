/*
 * Plays Wave matches with towers, camps, shelters and war heads, and checks who can hurt what,
 * when, and what clients hear of it. BeginWith starts the match with a small tower table, waits
 * until players can be hurt, and drops the messages heard so far; Find and TowerOf then lead to
 * the live objects. Damage comes in two ways: Hit sends it straight to the victim, while Shoot and
 * the reports sent with Say pass through the server's checks of what a client claims. Results are
 * read from health and from messages, so it matters when these are forgotten. The strict options
 * and the weapon records are shared by the whole process, and a test that changes them has to put
 * them back.
 */
#include "character/damage_types.h"
#include "cheat/checks.h"
#include "cheat/options.h"
#include "data/host_tables.h"
#include "data/weapon_bute.h"
#include "data/weapon_ids.h"
#include "equipment/weapon.h"
#include "host/host_tables.h"
#include "modes/wave/replication.h"
#include "modes/wave/soldiers/soldier.h"
#include "modes/wave/strikes/war_head.h"
#include "modes/wave/structures/base_camp.h"
#include "modes/wave/structures/tower.h"
#include "modes/wave/structures/tower_factory.h"
#include "modes/wave/target_rules.h"
#include "modes/wave/wave_rule.h"
#include "player/player_obj.h"
#include "protocol/damage.h"
#include "protocol/fire.h"
#include "protocol/object_messages.h"
#include "protocol/presence.h"
#include "protocol/throwing.h"
#include "protocol/weapon.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/utils.h"
#include "tests/support/played_match.h"

namespace {

constexpr std::uint16_t kRifle = 101;
// Both repeat the first row of the table in BeginWith, damage 30 and health 1000, and have to
// change with it.
constexpr int kShotDamage = 30, kTowerHealth = 1000;

/// Players 0 and 1 against 8 and 9, all far away from the middle.
class Structures : public PlayedMatch {
protected:
    // The table goes in before Begin, because the factories build their towers from it as the
    // match starts. Only the game type and the table are forced; whatever else the caller has
    // ordered for the room stays.
    void BeginWith(std::string_view objects, host::Room ordered = {}) {
        ordered.gameType = kGameTypeWave;
        // Group 0 has a tower that shoots every 500 ms for 30 and gives 5 health at a time. Group
        // 2 has health but no attack. There is no row for any other group, and
        // FactoriesBuildWhatTheyDescribe needs that gap.
        engine.SetTable(kWaveTowerTable, host::ParseHostTable("map:i group:i attack_range:f damage:f ai_damage:f "
                                                              "attack_interval:f health:f recovery:f\n"
                                                              "15 0 600 30 10 500 1000 5\n"
                                                              "15 2 0 0 0 0 1000 0",
                                                              "test"));
        Begin(std::move(ordered), objects);
        Run(4);  // nobody is protected any more
        ForgetMessages();
    }

    // Takes the first object of that name. Both at() and the cast to a reference throw, so a
    // missing object or one of another class ends the test here and not at some later use.
    template <class Object>
    Object& Find(std::string_view name) {
        return dynamic_cast<Object&>(*g_pServer->ObjectOf(g_pServer->FindObjects(name).at(0)));
    }
    // A tower is reached through the handle that its factory keeps, as the level text names the
    // factory only.
    Wave_Tower& TowerOf(std::string_view factory) {
        return dynamic_cast<Wave_Tower&>(*g_pServer->ObjectOf(Find<WaveTowerFactory>(factory).m_hTower));
    }

    // This goes past the checks on client reports, so it shows what the victim's own rules allow.
    // The attacker needn't carry the weapon named here.
    static void Hit(const MatchClient& attacker, HOBJECT victim, float amount, int type = kDamageShot,
                    std::uint16_t weapon = kRifle) {
        const DamageStruct hit{.m_fDamageAmount = amount, .m_tWeaponType = weapon, .m_eDamageType = type};
        hit.Send(attacker.Object(), victim);
    }

    /// The rule limits what one hit does.
    static void Destroy(const MatchClient& attacker, const WaveObject& structure) {
        // A tower of 1000 takes at least ten such hits. The limit of 100 ends the loop if the
        // structure can't be hurt at all.
        for (int hits = 0; hits < 100 && structure.m_nHealth > 0; ++hits) Hit(attacker, structure.m_hObject, 100);
    }

    /// With what he has in that slot. Answers what it has done.
    static int Shoot(MatchClient& attacker, const Wave_Tower& tower, int slot, std::uint16_t damage,
                     bool isBlow = false) {
        // The answer is the health lost, so 0 means that the shot was refused.
        const int health = tower.m_nHealth;
        GAMEPROTO_CS_CLIENTFIRE fire{.m_nBulletCount = 1,
                                     .m_nWeaponId = attacker.WeaponIn(slot),
                                     .m_vPosition = attacker.Eyes(),
                                     .m_bKnifeAttack = isBlow};
        // One bullet with one hit, right at the tower's place. The damage is the client's claim,
        // which the server may take or refuse.
        fire.m_Bullets[0].m_nHitCount = 1;
        fire.m_Bullets[0].m_Hits[0] = {.m_vPoint = PlaceOf(tower), .m_hObject = tower.m_hObject, .m_nDamage = damage};
        attacker.Say(MSG_CS_CLIENTFIRE, fire);
        return health - tower.m_nHealth;
    }

    /// What the clients were told of a tower's phases.
    std::vector<int> HeardPhases() const {
        std::vector<int> phases;
        for (MessageReader message : Heard(At(0).Client(), MSG_SC_WAVEOBJECT_MESSAGE)) {
            // The fields have to be read in the order they were written: the object, 16 bits for
            // the kind, and for kind 2 the phase in 8 bits. Other kinds are skipped.
            message.ReadObject();
            if (message.ReadBits(16) == 2) phases.push_back(static_cast<int>(message.ReadBits(8)));
        }
        return phases;
    }
    /// Whom towers have shot since the last call.
    std::vector<HOBJECT> TakeShots() {
        std::vector<HOBJECT> victims;
        for (MessageReader message : Heard(At(0).Client(), MSG_SC_WAVE_TOWER_FIRE)) {
            // The tower itself comes first in the message and is of no interest here; the victim
            // follows.
            message.ReadObject();
            victims.push_back(message.ReadObject());
        }
        // This drops every message, not just the shots, so HeardPhases starts from nothing after
        // it.
        ForgetMessages();
        return victims;
    }
};

// The volume reaches 400 to each side. Someone at 390 is inside and someone at 1000 is out. No
// team is given, and the tower then sides with players 0 and 1.
constexpr std::string_view kTower = R"(
WaveTowerFactory
    Name    Tower
    Volume  Ground
CTurretVolume
    Name    Ground
    Pos     0 100 0
    Dims    400 100 400
)";

TEST_F(Structures, ATowerWarnsBeforeItAttacksAndRestsAfterwards) {
    BeginWith(kTower);
    Wave_Tower& tower = TowerOf("Tower");
    const auto isHurtBy = [&](int type, std::uint16_t weapon) {
        const int health = tower.m_nHealth;
        Hit(At(9), tower.m_hObject, 10, type, weapon);
        return tower.m_nHealth < health;
    };
    // At rest the tower yields to mortars and not to the tower breaker. Once it warns, it is the
    // other way round, and while it attacks, even a rifle hurts it.
    EXPECT_TRUE(isHurtBy(kDamageMortar, kRifle));
    EXPECT_FALSE(isHurtBy(kDamageShot, kTowerBreaker));
    // The sender is player 8 each time, whatever attacker the report names. It claims the tower's
    // whole health, so a report that got through couldn't be missed.
    const auto reportHit = [&](std::uint8_t attacker, std::uint8_t type) {
        At(8).Say(MSG_CS_DAMAGE, GAMEPROTO_CS_DAMAGE{.m_nWeaponId = kRifle,
                                                     .m_nDamage = kTowerHealth,
                                                     .m_nDamageType = type,
                                                     .m_nAttacker = attacker,
                                                     .m_hTarget = tower.m_hObject});
    };
    const int left = tower.m_nHealth;
    reportHit(8, kDamageMortar);
    EXPECT_EQ(tower.m_nHealth, left) << "he has no mortar";

    MatchClient& enemy = At(8);
    const int health = enemy.Character().m_nHealth;
    // A friend and an enemy in the volume wake the tower. After 0.5 seconds it is in phase 2,
    // where it warns and doesn't shoot yet.
    At(0).StandAt({100, 0, 0});
    enemy.StandAt({0, 0, 400});
    Run(0.5f);
    EXPECT_EQ(HeardPhases(), std::vector{2});
    EXPECT_FALSE(isHurtBy(kDamageMortar, kRifle));
    EXPECT_TRUE(isHurtBy(kDamageShot, kTowerBreaker));
    EXPECT_EQ(enemy.Character().m_nHealth, health);

    // Now 1.4 seconds have passed. The tower is in phase 3 and has fired just once.
    Run(0.9f);
    EXPECT_EQ(HeardPhases(), (std::vector{2, 3}));
    EXPECT_TRUE(isHurtBy(kDamageShot, kRifle));
    const int attacked = tower.m_nHealth;
    reportHit(9, kDamageExplosion);
    EXPECT_EQ(tower.m_nHealth, attacked) << "he reports the hit of another one";
    reportHit(8, kDamageExplosion);
    EXPECT_EQ(tower.m_nHealth, attacked) << "he has thrown nothing";
    // Taking the shots also forgets phases 2 and 3, which is why the next lists begin with 4.
    EXPECT_EQ(TakeShots(), std::vector{enemy.Object()});
    EXPECT_EQ(enemy.Character().m_nHealth, health - kShotDamage);
    // The enemy stands in the direction of +z, so a tower that has turned to him looks along it.
    EXPECT_GT(GetRotationForward(tower.GetRotation()).z, 0.99f);

    // Out of the volume, he ends the attack: first comes phase 4, and within two seconds the tower
    // is back in phase 1.
    enemy.StandAt({0, 0, 1000});
    Run(0.5f);
    EXPECT_EQ(HeardPhases(), std::vector{4});
    Run(1.5f);
    EXPECT_EQ(HeardPhases(), (std::vector{4, 1}));
}

TEST_F(Structures, ATowerShootsAtTwoWhoStandInOnePlace) {
    BeginWith(kTower);
    MatchClient &first = At(8), &second = At(9);
    first.StandAt({0, 0, 390});
    Run(1.5f);
    TakeShots();
    // He stands two units nearer on the same line, so a shot meant for the first one meets him on
    // its way.
    second.StandAt({0, 0, 388});
    // With one shot each 500 ms, this is time for a single one.
    Run(0.6f);
    EXPECT_EQ(TakeShots(), std::vector{second.Object()}) << "he covers the other one";
}

TEST_F(Structures, AGrenadeHurtsATowerOnce) {
    BeginWith(kTower);
    const Wave_Tower& tower = TowerOf("Tower");
    MatchClient& enemy = At(8);
    At(0).StandAt({100, 0, 0});
    enemy.StandAt({0, 0, 400});
    Run(1.4f);  // now it attacks, and can be hurt
    // The id is read before the throw, while the slot is sure to hold the grenade.
    const std::uint16_t grenade = enemy.WeaponIn(kTargetSlotThrowable1);
    enemy.TakeWeapon(kTargetSlotThrowable1);
    enemy.Say(MSG_CS_THROWGRENADE, GAMEPROTO_CS_THROWGRENADE{.m_vPosition = enemy.Eyes(), .m_nWeaponId = grenade});
    // One throw pays for one report. The first is cut from 1000 to what the grenade can do, and
    // after the second the total is still the same.
    for (int reports = 0; reports < 2; ++reports) {
        enemy.Say(MSG_CS_DAMAGE, GAMEPROTO_CS_DAMAGE{.m_nWeaponId = grenade,
                                                     .m_nDamage = kTowerHealth,
                                                     .m_nDamageType = kDamageExplosion,
                                                     .m_nAttacker = enemy.Slot(),
                                                     .m_hTarget = tower.m_hObject});
        EXPECT_EQ(kTowerHealth - tower.m_nHealth, GetWeaponDamageForRoom(GetWeaponBute(grenade)));
    }
}

TEST_F(Structures, StrictServersLetKnivesStrikeATower) {
    BeginWith(kTower);
    CDamageHackOption& option = GetCheckOption<CDamageHackOption>();
    option.m_bActive = true;
    const Wave_Tower& tower = TowerOf("Tower");
    MatchClient& enemy = At(8);
    At(0).StandAt({100, 0, 0});
    enemy.StandAt({0, 0, 100});
    enemy.TakeWeapon(kTargetSlotMelee);
    Run(1.4f);  // now it attacks, and can be hurt
    // A claim within what the knife can do counts in full. One of 500 is refused outright, not cut
    // down, so it does nothing.
    EXPECT_EQ(Shoot(enemy, tower, kTargetSlotMelee, 35, true), 35);
    EXPECT_EQ(Shoot(enemy, tower, kTargetSlotMelee, 500, true), 0);
    // Left on, the option would hold for the tests that follow.
    option.m_bActive = false;
}

TEST_F(Structures, StrictServersLetAGrenadeHurtATowerFarAway) {
    BeginWith(kTower);
    CDamageHackOption& option = GetCheckOption<CDamageHackOption>();
    // With a limit of one, the first report held against him would already count. The tower is
    // 1900 away from him and the limit is 500, so his own distance mustn't be what is measured.
    option.m_bActive = option.m_bKickUser = true;
    option.m_fMaxDist = 500;
    option.m_nMaxHUMANCount = 1;
    const Wave_Tower& tower = TowerOf("Tower");
    MatchClient& enemy = At(8);
    At(0).StandAt({100, 0, 0});
    // The thrower is outside the volume, so somebody else has to keep the tower attacking;
    // otherwise it couldn't be hurt.
    At(9).StandAt({0, 0, 300});
    enemy.StandAt({0, 0, 1900});
    Run(1.4f);  // now it attacks, and can be hurt
    const std::uint16_t grenade = enemy.WeaponIn(kTargetSlotThrowable1);
    enemy.TakeWeapon(kTargetSlotThrowable1);
    enemy.Say(MSG_CS_THROWGRENADE, GAMEPROTO_CS_THROWGRENADE{.m_vPosition = enemy.Eyes(), .m_nWeaponId = grenade});
    // The grenade needs time to fly before its hit is reported.
    Run(1);
    enemy.Say(MSG_CS_DAMAGE, GAMEPROTO_CS_DAMAGE{.m_nWeaponId = grenade,
                                                 .m_nDamage = 20,
                                                 .m_nDamageType = kDamageExplosion,
                                                 .m_nAttacker = enemy.Slot(),
                                                 .m_hTarget = tower.m_hObject,
                                                 .m_vSourcePos = PlaceOf(tower)});
    EXPECT_EQ(tower.m_nHealth, kTowerHealth - 20);
    EXPECT_FALSE(enemy.Character().m_bHackReported);
    option = {};
}

/// Whatever the weapon in hand fires, or does beside it.
TEST_F(Structures, StrictServersKnowWhatAShotAtATowerCanDo) {
    BeginWith(kTower);
    CDamageHackOption& option = GetCheckOption<CDamageHackOption>();
    option.m_bActive = true;
    const Wave_Tower& tower = TowerOf("Tower");
    MatchClient& enemy = At(8);
    At(0).StandAt({100, 0, 0});
    enemy.StandAt({0, 0, 300});
    Run(1.4f);
    // This is the shared record of the weapon, not a copy, so each change holds for everyone with
    // that rifle. The copy below brings it back at the end.
    auto& rifle = const_cast<WeaponBute&>(*enemy.Character().m_pWeapon->m_pRecord);
    const WeaponBute before = rifle;
    constexpr int kSniper = 4;
    // If the other rounds did 60 or less, the last claim of 60 would prove nothing.
    ASSERT_GT(GetWeaponDamageForRoom(GetWeaponBute(kSniper)), 60);
    rifle.SubWeaponIndex = kSniper;
    rifle.HaveKnife = 1;
    rifle.GunKnifeAmmoDamage = 50;
    // Without variation 30 passes and 35 doesn't. A variation of 0.2 lifts the limit above 35 but
    // not to 60, and only the switch to the other rounds lets 60 pass.
    EXPECT_EQ(Shoot(enemy, tower, kTargetSlotPrimary, 30), 30);
    EXPECT_EQ(Shoot(enemy, tower, kTargetSlotPrimary, 35), 0);
    rifle.DamageVariantionFactor = 0.2f;
    EXPECT_EQ(Shoot(enemy, tower, kTargetSlotPrimary, 35), 35) << "not each shot does the same";
    EXPECT_EQ(Shoot(enemy, tower, kTargetSlotPrimary, 60), 0);
    enemy.Say(MSG_CS_REQ_CHANGEBULLET, GAMEPROTO_CS_REQ_CHANGEBULLET{{.m_bOn = true}});
    EXPECT_EQ(Shoot(enemy, tower, kTargetSlotPrimary, 60), 60) << "with its other rounds";

    CAnimHackOption& anim = GetCheckOption<CAnimHackOption>();
    anim.m_bActive = true;
    // Loading takes 2.5 seconds and no time passes after this, so both attacks below fall into it.
    enemy.Say(MSG_CS_AMMORELOAD, GAMEPROTO_CS_AMMORELOAD{.m_nValue = 2500});
    EXPECT_EQ(Shoot(enemy, tower, kTargetSlotPrimary, 30), 0);
    EXPECT_EQ(Shoot(enemy, tower, kTargetSlotPrimary, 50, true), 50) << "nobody has to load a bayonet";
    anim.m_bActive = false;
    rifle = before;
    option = {};
}

TEST_F(Structures, ATowerIsSafeUntilBothTeamsAreThere) {
    // The match starts with a single player, so team 1 has a tower but nobody to defend it.
    BeginWith("WaveTowerFactory\n Name Tower\n Team 1\n",
              {.startWithAnyPlayer = true, .users = {{0, {.character = 1, .weapons = {101}}}}});
    Wave_Tower& tower = TowerOf("Tower");
    Hit(At(0), tower.m_hObject, 10, kDamageMortar);
    EXPECT_EQ(tower.m_nHealth, kTowerHealth);

    host::RoomUser late{.id = "late", .name = "late", .number = 500, .team = 1, .character = 1, .weapons = {101}};
    // A late player takes the whole way in: the order for slot 8, a client with the same id, the
    // world, and his first update. Only then is his team there.
    engine.ReceiveFromServerApp(host::OrderLateUser(room, 8, late));
    const HCLIENT client = engine.AddClient("late");
    ASSERT_TRUE(engine.EnterWorld(client));
    Send(client, Pack(MSG_CS_FIRSTUPDATE, GAMEPROTO_CS_FIRSTUPDATE{}));
    Run(1);
    // The same hit as before now counts, so it was the empty team that kept the tower whole.
    Hit(At(0), tower.m_hObject, 10, kDamageMortar);
    EXPECT_EQ(tower.m_nHealth, kTowerHealth - 10);
}

TEST_F(Structures, ATowerTurnsAgainstWhoeverHurtsItsPlayers) {
    BeginWith(kTower);
    MatchClient &friendly = At(0), &first = At(8), &second = At(9);
    friendly.StandAt({300, 0, 0});
    first.StandAt({0, 0, 300});
    Run(1.5f);
    second.StandAt({0, 0, -300});
    // The first one leaves the volume, and the tower turns to the second. Coming back doesn't win
    // its attention again, so the next shot still goes to the second.
    first.StandAt({0, 0, 1000});
    Run(0.5f);
    first.StandAt({-200, 0, 300});
    TakeShots();
    Run(0.6f);
    EXPECT_EQ(TakeShots(), std::vector{second.Object()});

    // Even 5 points of damage to a friend outweigh the target that it already has.
    Hit(first, friendly.Object(), 5);
    Run(0.7f);
    EXPECT_EQ(TakeShots(), std::vector{first.Object()});
}

TEST_F(Structures, ATowerHelpsItsPlayersUntilItFalls) {
    BeginWith(kTower);
    Wave_Tower& tower = TowerOf("Tower");
    const HOBJECT handle = tower.m_hObject;
    MatchClient &friendly = At(1), &enemy = At(8);
    friendly.StandAt({200, 0, 0});
    enemy.StandAt({0, 0, 390});
    Run(1.5f);
    EXPECT_EQ(Heard(enemy.Client(), MSG_SC_VOLUME_RECOVERERY_START).size(), 1u);
    Hit(enemy, friendly.Object(), 20);
    const int health = friendly.Character().m_nHealth;
    Run(1);
    // One second brings one portion, the 5 from the table's recovery column.
    EXPECT_EQ(friendly.Character().m_nHealth, health + 5);

    Hit(friendly, handle, 100);
    EXPECT_EQ(tower.m_nHealth, kTowerHealth);
    ForgetMessages();
    // Messages were just forgotten, so the one that is counted comes from this hit and not from
    // the friend's, which did nothing.
    Hit(enemy, handle, 100);
    EXPECT_EQ(Heard(friendly.Client(), MSG_SC_SYNC_WAVE_OBJECT_INFO).size(), 1u);
    Destroy(enemy, tower);
    // The object is still there after its fall and can be asked; it isn't removed at once as a
    // camp is.
    EXPECT_TRUE(tower.IsDestroyed());
    Run(0.5f);

    const std::vector<MessageReader> told = Heard(friendly.Client(), MSG_SC_WAVEOBJECT_DESTROY);
    ASSERT_EQ(told.size(), 1u);
    MessageReader message = told[0];
    EXPECT_EQ(message.ReadObject(), handle);
    // After the tower come 8 bits that are 0 here, and then the slot of the one who destroyed it.
    EXPECT_EQ(message.ReadBits(8), 0u);
    EXPECT_EQ(message.ReadBits(8), enemy.Slot());
    // The hit of 100 and those from Destroy add up to just the tower's health. What a last hit
    // does beyond that isn't counted.
    EXPECT_EQ(enemy.Character().m_WaveStats.m_nDmgToBD, static_cast<std::uint32_t>(kTowerHealth));
    EXPECT_EQ(FindPlayerReplicationInfo(enemy.Object())->m_nTurrets, 1);
    EXPECT_EQ(Heard(enemy.Client(), MSG_SC_VOLUME_RECOVERERY_END).size(), 1u);
    // The volume goes with its tower, so nobody is healed on that ground any more.
    EXPECT_TRUE(g_pServer->FindObjects("Ground").empty());
    // The wreck is a new object, and the message that creates it starts with its id in 16 bits.
    EXPECT_TRUE(std::ranges::any_of(engine.sent.creationMessages, [](const auto& creation) {
        return creation.Reader().ReadBits(16) == MSG_SC_WAVEOBJECT_BROKEN_TOWER;
    }));
}

TEST_F(Structures, FactoriesBuildWhatTheyDescribe) {
    struct Case {
        const char *group, *mapKind, *className;
        int tier;
    };
    // The group is read without regard to case, but the map kind isn't: "oneway" gives the usual
    // tower where "OneWay" gives the other class.
    constexpr Case kCases[] = {
        {"normal_group1", "Nangpa_La", "Wave_Tower", 1}, {"Normal_Group2", "OneWay", "Wave_OneWayTower", 2},
        {"Hummer", "None", "Wave_HummerTower", 3},       {"Hummer", "OneWay", "Wave_OneWayHummerTower", 3},
        {"Hummer", "oneway", "Wave_HummerTower", 3},
    };
    std::string objects;
    for (int i = 0; const Case& row : kCases) {
        // Each factory asks for a health of 700. Groups with a row in the table get 1000 all the
        // same, and only those of tier 3 keep the 700.
        objects += "WaveTowerFactory\n Name Factory" + std::to_string(i) + "\n Pos " + std::to_string(400 * i - 800) +
                   " 40 0\n TurreType " + row.group + "\n MapKind " + row.mapKind + "\n Health 700\n AttackRange 1\n";
        ++i;
    }
    BeginWith(objects);
    for (int i = 0; const Case& row : kCases) {
        const Wave_Tower& tower = TowerOf("Factory" + std::to_string(i++));
        EXPECT_STREQ(g_pServer->ClassOf(tower.m_hObject)->name, row.className);
        EXPECT_EQ(tower.m_nTier, row.tier);
        EXPECT_EQ(tower.m_nMaxHealth, row.tier == 3 ? 700 : kTowerHealth);  // the table has no row for cars
    }
}

TEST_F(Structures, ACampIsHurtByTheOtherTeamOnceItIsOpen) {
    std::string log;
    // The function writes into a local string, so it is taken away again right after the start,
    // before that string can go.
    engine.onPrint = [&](PrintLevel, std::string_view text) { log += text; };
    BeginWith("Wave_BaseCamp\n Name Camp\n Pos 0 -400 0\n Team BL_TEAM\n");
    engine.onPrint = {};
    // BL_TEAM is team 0, so the log complains of team 1 only.
    EXPECT_EQ(log.find("has no camp of team 0"), std::string::npos);
    EXPECT_NE(log.find("has no camp of team 1"), std::string::npos);
    Wave_BaseCamp& camp = Find<Wave_BaseCamp>("Camp");
    // The level puts it 400 below the ground, and it has to come up to the surface.
    EXPECT_EQ(camp.GetPosition(), LTVector{});
    EXPECT_FALSE(IsWallBetween({0, 90, 500}, camp.GetPosition())) << "the ground that it stands on hides it";
    const auto open = [&](std::uint32_t team) {
        MessageWriter message = Pack(kObjectMessageOpenCamp);
        message.WriteBits(team, 8);
        g_pServer->SendToObject(message, {}, camp.m_hObject);
    };
    // The message names a team, and a camp opens only for its own. After the wrong one it still
    // can't be hurt.
    open(1);
    Hit(At(8), camp.m_hObject, 100);
    EXPECT_EQ(camp.m_nHealth, kTowerHealth);
    open(0);
    Hit(At(0), camp.m_hObject, 100);
    EXPECT_EQ(camp.m_nHealth, kTowerHealth);
    Hit(At(8), camp.m_hObject, 100);
    EXPECT_EQ(camp.m_nHealth, kTowerHealth - 100);

    // The camp is removed as it falls, and the reference is no good after that, so the handle is
    // kept.
    const HOBJECT handle = camp.m_hObject;
    // The amount is far beyond what an int can hold. It still has to bring the camp down and give
    // team 1 a single point.
    Hit(At(8), camp.m_hObject, 1e30f, kDamageExplosion);
    EXPECT_EQ(g_pServer->ObjectOf(handle), nullptr);
    EXPECT_EQ(GetWaveRule()->m_nTeamPoints, (std::array{0, 1}));
}

TEST_F(Structures, AShelterKeepsAirStrikesOff) {
    BeginWith("CBomberDamageVolume\n Name Shelter\n Pos 0 100 0\n Dims 300 100 300\n");
    MatchClient& player = At(0);
    player.StandAt({0, 0, 0});
    Run(0.5f);
    const auto hurt = [&](int type) {
        const int health = player.Character().m_nHealth;
        Hit(At(8), player.Object(), 20, type);
        return health - player.Character().m_nHealth;
    };
    EXPECT_EQ(hurt(kDamageAirStrike), 0);
    EXPECT_GT(hurt(kDamageMortar), 0);

    // The shelter goes while he is still in it, so he never walks out. The protection has to end
    // all the same.
    g_pServer->RemoveObject(g_pServer->FindObjects("Shelter").at(0));
    Run(0.1f);
    EXPECT_GT(hurt(kDamageAirStrike), 0);
}

// It has a leader and a way of looking but no soldiers that walk, so each rule of
// CanSquadAttackTarget can be tried alone. The leader can be taken away.
struct Squad : WaveSquadSight {
    AIServerObject_Wave* GetLeader() const override { return leader.get(); }
    std::unique_ptr<AIServerObject_Wave> leader = std::make_unique<AIServerObject_Wave>();  // at the origin
};

TEST_F(Structures, SquadsLeaveAloneWhomTheyDoNotSee) {
    BeginWith("");
    CCharacter &friendly = At(0).Character(), &enemy = At(8).Character();
    At(8).StandAt({0, 0, 500});
    Squad squad;
    const auto attacks = [&](const CCharacter& player) {
        return CanSquadAttackTarget(player.m_hObject, kTargetPlayer, squad);
    };
    EXPECT_TRUE(attacks(enemy));
    EXPECT_FALSE(attacks(friendly));

    enemy.m_bInSmoke = true;
    EXPECT_FALSE(attacks(enemy));
    enemy.m_bInSmoke = false;

    // The leader passes over whoever is in the area named as his exception. With another name
    // there, the same player is a target again.
    enemy.m_strMidAttackVolume = "Camp";
    squad.leader->m_strExceptVolume = "Camp";
    EXPECT_FALSE(attacks(enemy));
    squad.leader->m_strExceptVolume = "Lane";
    EXPECT_TRUE(attacks(enemy));

    squad.m_nViewMode = WaveSquadSight::kViewCone;
    squad.m_fConeAngle = 45;
    // The player is at +z from the leader. Facing that way he is straight ahead; facing +x he is
    // 90 degrees off, outside the cone.
    squad.m_vFacing = {0, 0, 1};
    EXPECT_TRUE(attacks(enemy));
    squad.m_vFacing = {1, 0, 0};
    EXPECT_FALSE(attacks(enemy));

    // The cone is switched off first. It already hides the enemy, and the check for a missing
    // leader would pass for the wrong reason.
    squad.m_nViewMode = 0;
    squad.leader.reset();
    EXPECT_FALSE(attacks(enemy));
}

TEST_F(Structures, AWarHeadHurtsTheOtherTeam) {
    BeginWith("");
    At(0).StandAt({100, 0, 0});
    At(8).StandAt({-100, 0, 0});
    const int health = At(8).Character().m_nHealth;
    auto& warHead = dynamic_cast<WaveWarHead&>(
        *g_pServer->CreateObject(g_pServer->FindClass("WaveWarHead"), {.position = {0, 900, 0}}));
    // It falls straight from 900 to below the ground within its second of life, and both players
    // stand 100 from where it lands, well within the radius.
    warHead.m_Path.Build({{0, 900, 0}, {0, -100, 0}}, true, false);
    warHead.m_Life.Start(1000);
    // The owner is in the team of player 0, which is why only player 8 pays.
    warHead.m_hOwner = At(1).Object();
    warHead.m_fDamage = 25;
    warHead.m_fRadius = 300;
    const HOBJECT handle = warHead.m_hObject;
    Run(1.5f);
    EXPECT_EQ(g_pServer->ObjectOf(handle), nullptr);
    EXPECT_EQ(At(8).Character().m_nHealth, health - 25);
    EXPECT_EQ(At(0).Character().m_nHealth, health);
}

}  // namespace
