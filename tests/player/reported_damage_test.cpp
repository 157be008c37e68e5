/*
 * Checks which damage reports of clients the server believes and whom it credits. Throwing notes a
 * launch; a later report of an explosion is matched with it, limited to what the weapon does, and
 * booked on the target and in the attacker's m_Reports. ReportedDamage sets two opponents against
 * each other in slots 0 and 1, and Kicks adds a kicking weapon, whose reports are checked against
 * place, direction and time. Computer characters are added, and frames run, before a report names
 * them.
 */
#include "character/damage_types.h"
#include "player/launches.h"
#include "player/player_obj.h"
#include "protocol/ai.h"
#include "protocol/cheat.h"
#include "protocol/combat.h"
#include "protocol/damage.h"
#include "protocol/throwing.h"
#include "tests/player/combat_fixture.h"

#include <filesystem>

namespace {

struct ReportedDamage : CombatFixture {
    void SetUp() override {
        StartFight(kGameTypeTeamMatch);
        sender = &AddPlayer(0, 0);
        other = &AddPlayer(1, 1);
        ForgetMessages();
    }
    // Arms the thrower, selects the throwing slot and sends the throw from where he stands. Tests
    // call this before a report that needs a grenade in the air.
    void Throw(Fighter& thrower, std::uint16_t weaponId = kGrenade) {
        Arm(thrower, weaponId);
        thrower.m_nCurrentWeaponSlot = kTargetSlotThrowable1;
        EXPECT_TRUE(Request(thrower, &CPlayerObj::OnMsgThrowGrenade,
                            GAMEPROTO_CS_THROWGRENADE{.m_vPosition = thrower.GetPosition(), .m_nWeaponId = weaponId}));
    }
    Fighter* sender = nullptr;
    Fighter* other = nullptr;
};

// Turns the knife into a kicking weapon with 50 damage, full at the nodes except node 2, which
// takes half.
struct Kicks : ReportedDamage {
    void SetUp() override {
        ReportedDamage::SetUp();
        WeaponBute& boot = Change(kKnife);
        boot.WeaponClass = kWeaponClassSpecialKick;
        boot.AmmoDamage = 50;
        boot.DamageRatioPerNode.fill(1);
        boot.DamageRatioPerNode[2] = 0.5f;
        boot.Range = 600;
        // This value lets the sender kick; BelongToSomeCharactersOnly shows one that doesn't.
        sender->m_nVVIPBuffValue = 1;
    }
    /// Looks along x, where the other one stands.
    GAMEPROTO_CS_SPECIAL_KICK Kick() const {
        // 0.70710678 is the sine and cosine of 45 degrees, so this is a quarter turn around y. The
        // damage of 60 is above the 55 that the weapon is allowed, so an unchanged kick is always
        // cut.
        return {.m_nWeaponId = kKnife,
                .m_rRotation = {0, 0.70710678f, 0, 0.70710678f},
                .m_hTarget = other->m_hObject,
                .m_nDamage = 60,
                .m_nHitNode = 4,
                .m_nHitPart = 4};
    }
};

}  // namespace

TEST_F(ReportedDamage, HurtsOnlyTheSendersOwnPlayer) {
    // The grenade comes first, so the report below can't fail for lack of one.
    Throw(*other);
    GAMEPROTO_CS_DAMAGE report{.m_nWeaponId = kGrenade,
                               .m_nDamage = 40,
                               .m_nDamageType = kDamageExplosion,
                               .m_nAttacker = 1,
                               .m_hTarget = other->m_hObject};
    EXPECT_TRUE(Request(*sender, &CPlayerObj::OnMsgDamage, report));
    EXPECT_EQ(other->m_nHealth, 100) << "each client reports its own wounds";
    EXPECT_EQ(sender->m_nHealth, 100);

    // Now the report is about the sender himself. He goes from 100 to 60, and the thrower is
    // credited with 40.
    report.m_bSelf = true;
    EXPECT_TRUE(Request(*sender, &CPlayerObj::OnMsgDamage, report));
    EXPECT_EQ(sender->m_nHealth, 60);
    ASSERT_EQ(other->m_Reports.size(), 1u);
    EXPECT_EQ(other->m_Reports[0].m_nDamage, 40);
    EXPECT_TRUE(Heard({}, MSG_SC_DAMAGE).empty()) << "its client knows";

    // No player is in slot 7, so the report has no attacker.
    report.m_nAttacker = 7;
    EXPECT_TRUE(Request(*sender, &CPlayerObj::OnMsgDamage, report));
    GetRoomInfo()->nGameType = kGameTypeAI;
    report.m_nAttacker = 1;
    EXPECT_TRUE(Request(*sender, &CPlayerObj::OnMsgDamage, report));
    EXPECT_EQ(sender->m_nHealth, 60) << "nobody did it; not of the kind that counts in the AI modes";
    // In the AI type this kind does count. The test fixes no amount, just that he loses health.
    report.m_nDamageType = kDamageMonsterBlast;
    EXPECT_TRUE(Request(*sender, &CPlayerObj::OnMsgDamage, report));
    EXPECT_LT(sender->m_nHealth, 60);
}

/// He is hurt all the same.
TEST_F(ReportedDamage, PaysOnlyWhoHasThrownSomething) {
    Fighter& third = AddPlayer(2, 1);
    // Health goes back to 100 before each report, so the result doesn't depend on the calls
    // before.
    const auto suffer = [&](std::uint8_t attacker) {
        sender->m_nHealth = 100;
        Request(*sender, &CPlayerObj::OnMsgDamage,
                GAMEPROTO_CS_DAMAGE{.m_nWeaponId = kGrenade,
                                    .m_nDamage = 40,
                                    .m_nDamageType = kDamageExplosion,
                                    .m_nAttacker = attacker,
                                    .m_bSelf = true});
        return sender->m_nHealth;
    };
    // He has thrown nothing yet: the wound is taken over, but nothing is credited to him.
    EXPECT_EQ(suffer(1), 60);
    EXPECT_TRUE(other->m_Reports.empty());
    Throw(*other);
    // Dying after the throw doesn't cost him the credit.
    other->m_bAlive = false;
    EXPECT_EQ(suffer(1), 60);
    EXPECT_EQ(other->m_Reports.size(), 1u) << "his grenade flies on";
    // The same grenade a second time: the sender is hurt again, but the attacker's list stays at
    // one.
    EXPECT_EQ(suffer(1), 60);
    EXPECT_EQ(other->m_Reports.size(), 1u) << "it hurts everybody once";

    Throw(third);
    // The thrower's object is removed and frames are run. Unlike an attacker who threw nothing,
    // one who is gone causes no wound at all.
    g_pServer->RemoveObject(third.m_hObject);
    RunFrames();
    EXPECT_EQ(suffer(2), 100) << "he has left";
}

TEST_F(ReportedDamage, ToOthersNeedsAGrenade) {
    CCharacter& computer = Add(9, 1);
    computer.m_nCharacterKind = kCharacterComputer;
    // Plenty of health, so the loss can be read off without the target dying.
    computer.m_nHealth = 1000;
    PutAt(computer, {0, 0, 500});
    RunFrames();
    const GAMEPROTO_CS_DAMAGE report{.m_nWeaponId = kGrenade,
                                     .m_nDamage = 60000,
                                     .m_nDamageType = kDamageExplosion,
                                     .m_nAttacker = 0,
                                     .m_hTarget = computer.m_hObject};
    // No grenade is in the air yet, so the report is dropped.
    Request(*sender, &CPlayerObj::OnMsgDamage, report);
    EXPECT_EQ(computer.m_nHealth, 1000);
    Throw(*sender);
    // Of three times 60000 just 130 arrive: the claim is cut to what the grenade does, and the
    // repeats find the target already hurt by it.
    for (int i = 0; i < 3; ++i) Request(*sender, &CPlayerObj::OnMsgDamage, report);
    EXPECT_EQ(computer.m_nHealth, 870) << "what the grenade does, once";
}

TEST_F(ReportedDamage, OfAThrownWeaponIsInOnePlace) {
    std::array<CCharacter*, 4> computers{};
    // Two groups on opposite sides, 500 apart within a group and at least 4000 between them. One
    // grenade can reach the members of one group but not both groups.
    const std::array<LTVector, 4> places{{{0, 0, 2000}, {0, 0, 2500}, {0, 0, -2000}, {0, 0, -2500}}};
    for (std::size_t i = 0; i < computers.size(); ++i) {
        computers[i] = &Add(static_cast<std::uint8_t>(9 + i), 1);
        computers[i]->m_nCharacterKind = kCharacterComputer;
        PutAt(*computers[i], places[i]);
    }
    RunFrames();
    using Losses = std::array<int, 4>;
    // Sends reports in the given order and returns what each computer has lost. Health is restored
    // first, but the launches stay, so later calls meet what earlier ones have used up.
    const auto report = [&](const Fighter& reporter, std::uint16_t weapon, const std::vector<std::size_t>& order) {
        for (CCharacter* const computer : computers) computer->m_nHealth = 1000;
        for (const std::size_t i : order)
            Request(const_cast<Fighter&>(reporter), &CPlayerObj::OnMsgDamage,
                    GAMEPROTO_CS_DAMAGE{.m_nWeaponId = weapon,
                                        .m_nDamage = 30,
                                        .m_nDamageType = kDamageExplosion,
                                        .m_nAttacker = 0,
                                        .m_hTarget = computers[i]->m_hObject});
        Losses losses;
        std::ranges::transform(computers, losses.begin(), [](const CCharacter* c) { return 1000 - c->m_nHealth; });
        return losses;
    };
    Change(kRifle).SubWeaponIndex = kGrenade;
    Throw(*sender);
    EXPECT_EQ(report(*other, kGrenade, {2}), (Losses{0, 0, 30, 0}));
    // The other client's report put the grenade at the far side. The sender's own aren't bound by
    // that: the first one settles the place, number 1 is near it, and number 3 is not.
    EXPECT_EQ(report(*sender, kGrenade, {0, 1, 3}), (Losses{30, 30, 0, 0})) << "whatever another client says";
    // The rifle now throws the same grenade, so its name leads to the same launch. Numbers 0 and 1
    // were hurt by that one already, and 3 is still on the wrong side.
    EXPECT_EQ(report(*sender, kRifle, {0, 1, 3}), Losses{}) << "a weapon that throws such grenades";
    Change(kGrenade).AmmoDamage = 20;
    Throw(*sender);
    // The report claims 30 under the rifle's name, but the limit of 20 comes from the grenade.
    EXPECT_EQ(report(*sender, kRifle, {0}), (Losses{20, 0, 0, 0})) << "it is the grenade that hurts";

    // One throw now stands for two grenades, which may go off in different places. The order jumps
    // between the groups to show that each place keeps its own.
    Change(kGrenade).ShotsPerAmmo = 2;
    Throw(*sender);
    EXPECT_EQ(report(*sender, kGrenade, {0, 3, 1, 2}), (Losses{20, 20, 20, 20})) << "two at once";
}

/// The level says when it goes off, and the server tells everybody.
TEST_F(ReportedDamage, ByALentBombWaitsForItsFuse) {
    constexpr std::uint32_t kFuse = 60000;
    CCharacter& computer = Add(9, 1);
    computer.m_nCharacterKind = kCharacterComputer;
    RunFrames();
    // The same throw with an ordinary grenade and with a bomb of type 3. After a minute the first
    // is too old to hurt, and health stays at 100; the second still takes 40.
    for (const int bombType : {0, 3}) {
        Change(kGrenade).SpecialWeaponType = bombType;
        computer.m_nHealth = 100;
        Throw(*sender);
        // The clock is moved between throw and report, so the age of the launch is the one thing
        // that could refuse it.
        engine.SetMilliseconds(g_pServer->Milliseconds() + kFuse);
        Request(*sender, &CPlayerObj::OnMsgDamage,
                GAMEPROTO_CS_DAMAGE{.m_nWeaponId = kGrenade,
                                    .m_nDamage = 40,
                                    .m_nDamageType = kDamageExplosion,
                                    .m_nAttacker = 0,
                                    .m_hTarget = computer.m_hObject});
        EXPECT_EQ(computer.m_nHealth, bombType == 3 ? 60 : 100);
    }
}

TEST_F(ReportedDamage, IsThatOfTheWeaponAmongOthersInTheAir) {
    CCharacter& computer = Add(9, 1);
    computer.m_nCharacterKind = kCharacterComputer;
    RunFrames();
    // Sends the same exaggerated report several times and returns the whole loss, so repeats that
    // are refused add nothing to it.
    const auto lose = [&](int reports) {
        computer.m_nHealth = 1000;
        for (int i = 0; i < reports; ++i)
            Request(*sender, &CPlayerObj::OnMsgDamage,
                    GAMEPROTO_CS_DAMAGE{.m_nWeaponId = kGrenade,
                                        .m_nDamage = 60000,
                                        .m_nDamageType = kDamageExplosion,
                                        .m_nAttacker = 0,
                                        .m_hTarget = computer.m_hObject});
        return 1000 - computer.m_nHealth;
    };
    Change(kRifle).SubWeaponIndex = kGrenade;
    // Noted before the grenade, so a search that took the oldest launch would find the rifle
    // first.
    NoteLaunch(*sender, {.weaponId = kRifle});
    Throw(*sender);
    EXPECT_EQ(lose(1), 130) << "not that of the rifle, which was fired before";
    // The rifle's launch also stands for a grenade, through its SubWeaponIndex. The first of these
    // reports uses that one up, and the other two find nothing more.
    EXPECT_EQ(lose(3), 130) << "the rifle's second part";

    Throw(*sender);
    // A hundred launches of another weapon would push the grenade out if they shared a limited
    // list with it.
    for (int i = 0; i < 100; ++i) NoteLaunch(*sender, {.weaponId = kShotgun});
    EXPECT_EQ(lose(3), 130) << "a fast gun takes no grenade's place";

    // Starts with an empty list, so the loss below comes from the repeating launches alone.
    ClearLaunches();
    for (int i = 0; i < 50; ++i) NoteLaunch(*sender, {.weaponId = kGrenade, .damage = 1, .repeats = true});
    engine.SetMilliseconds(g_pServer->Milliseconds() + 1000);
    // Fifty launches give two hits each, which makes 100, and one second adds 20. With a damage of
    // 1 per hit that is 120, however many of the 900 reports ask for more.
    EXPECT_EQ(lose(900), 120) << "two for each flame, and twenty in a second";
}

/// Where the dead change sides, killer and victim are on one side by then.
TEST_F(ReportedDamage, ThatKillsIsBookedAmongGhosts) {
    GetRoomInfo()->nGameType = kGameTypeGhostInjection;
    GetRoomInfo()->nWinType = kWinGhostVariant12;
    other->m_bFuryGhost = true;
    Throw(*other);
    // 100 damage is the whole health, so this report kills. He becomes a ghost in the same call,
    // and the kill must still be booked for the ghost who did it.
    EXPECT_TRUE(Request(*sender, &CPlayerObj::OnMsgDamage,
                        GAMEPROTO_CS_DAMAGE{.m_nWeaponId = kGrenade,
                                            .m_nDamage = 100,
                                            .m_nDamageType = kDamageExplosion,
                                            .m_nAttacker = 1,
                                            .m_bSelf = true}));
    EXPECT_TRUE(sender->m_bFuryGhost);
    ASSERT_EQ(other->m_Reports.size(), 1u);
    EXPECT_TRUE(other->m_Reports[0].m_bKilled);
}

TEST_F(ReportedDamage, ToMonstersIsReadToItsEnd) {
    GetRoomInfo()->nGameType = kGameTypeAI;
    // Written bit by bit to give the list 127 entries, more than the 50 that the answer names.
    MessageWriter hostile;
    hostile.WriteBits(0, 5 + 8);  // header
    hostile.WriteBits(0, 8);
    hostile.WriteBits(127, 8);
    // The comma joins two writes, so each entry is an object id of 32 bits followed by a damage of
    // 16. All name the same player.
    for (int i = 0; i < 127; ++i) hostile.WriteBits(other->m_hObject.id, 32), hostile.WriteBits(60000, 16);
    hostile.WriteBits(0, 8);
    // The weapon comes after the list. It is read from the right place only if all 127 entries
    // have been read, including those that aren't used.
    hostile.WriteBits(kRifle, 16);
    hostile.WriteDirection({});
    hostile.WriteBits(0, 8);
    Answer<&CPlayerObj::OnDamageAI>(*sender, hostile, 0);
    EXPECT_EQ(HeardOnce<GAMEPROTO_SC_HPINFO_AI>({}, MSG_SC_HP_INFO_AI).m_Targets.size(), 50u);
    EXPECT_EQ(other->m_nHealth, 100) << "he is no monster";

    ForgetMessages();
    // An unknown weapon: the request is handled, but no health is sent out.
    GAMEPROTO_CS_DAMAGE_AI unknown{.m_nAttacker = 0, .m_nWeaponId = 9999};
    unknown.m_Targets.resize(1);
    EXPECT_TRUE(Request(*sender, &CPlayerObj::OnDamageAI, unknown));
    EXPECT_TRUE(Heard({}, MSG_SC_HP_INFO_AI).empty());
}

TEST_F(ReportedDamage, IsComparedWithTheServers) {
    // Kept so the last line can go back to it. The checks between are EXPECTs, which go on after a
    // failure, so that line is still reached; an ASSERT would skip it.
    const std::filesystem::path folder = std::filesystem::current_path();
    std::filesystem::current_path(std::filesystem::temp_directory_path());  // the log is written there
    // The server's own values. A report may be 3 below them, as with 97 and 47, but 46 against 50
    // counts as a miss.
    other->m_DamageValues = {{100, 50}};
    // The second number is a running total, not the misses of that row: the last row is empty and
    // leaves it at 2. A row of zeros adds none either.
    for (const auto& [values, misses] : std::vector<std::pair<DamageValues, int>>{
             {{{97, 47}, {0, 0, 0, 0}}, 0}, {{{96, 0}}, 1}, {{{100, 46, 0, 0}}, 2}, {{}, 2}}) {
        GAMEPROTO_CS_DAMAGE_CALCULATION_RESULT result{.m_nPlayer = 1, .m_Entries = values};
        sender->OnDamageCalculationResult(result);
        EXPECT_EQ(other->m_nInvalidDamage, misses);
    }
    std::filesystem::current_path(folder);
}

TEST_F(ReportedDamage, IsToldToWhoTakesIt) {
    // Gives him a client of his own, so the notice can be looked for at that one address.
    other->m_hClient = engine.AddClient();
    Hit(*sender, *other, 30);
    const auto notice = HeardOnce<GAMEPROTO_SC_DAMAGE>(other->m_hClient, MSG_SC_DAMAGE);
    EXPECT_EQ(notice.m_nAttacker, 0);
    EXPECT_EQ(notice.m_nDamage, 30);

    // Without this flag the second hit would bring him from 70 to 40.
    other->m_bRoundKick = true;
    Hit(*sender, *other, 30);
    EXPECT_EQ(other->m_nHealth, 70) << "nothing hurts during a round kick";
}

TEST_F(Kicks, HurtAsTheWeaponAllows) {
    struct Case {
        const char* what;
        int health;
        std::function<void(GAMEPROTO_CS_SPECIAL_KICK&)> change;
    };
    // An unchanged kick does 55, a tenth above the weapon's 50. An unknown node or part is counted
    // at half, and the 27.5 that result become 27, which leaves 73. Turning y around makes the
    // kicker look the other way, and 250 along x is too far from where the server has him.
    const Case cases[] = {
        {"too much is cut", 45, [](auto&) {}},
        {"less than the most", 60, [](auto& kick) { kick.m_nDamage = 40; }},
        {"an unknown node", 73, [](auto& kick) { kick.m_nHitNode = 30; }},
        {"an unknown part", 73, [](auto& kick) { kick.m_nHitPart = 4000000000u; }},
        {"behind the kicker", 100, [](auto& kick) { kick.m_rRotation.y = -kick.m_rRotation.y; }},
        {"from elsewhere", 100, [](auto& kick) { kick.m_vPosition.x = 250; }},
        {"nobody", 100, [](auto& kick) { kick.m_hTarget = {}; }},
        {"another weapon", 100, [](auto& kick) { kick.m_nWeaponId = kRifle; }},
    };
    for (const Case& test : cases) {
        other->m_nHealth = 100;
        // Half a second passes between the cases, as kicks that come too fast are refused and
        // would spoil the next row.
        engine.RunFrame(0.5f);
        GAMEPROTO_CS_SPECIAL_KICK kick = Kick();
        test.change(kick);
        EXPECT_TRUE(Request(*sender, &CPlayerObj::OnSpecialKick, kick));
        EXPECT_EQ(other->m_nHealth, test.health) << test.what;
    }
    // The four that hurt somebody and the one without a target. Those refused for direction, place
    // or weapon are shown to nobody.
    EXPECT_EQ(Heard({}, MSG_SC_SPECIAL_KICK).size(), 5u) << "also the one that hit nobody";
    EXPECT_EQ(sender->m_Reports.size(), 4u);
}

TEST_F(Kicks, TakeTheirTime) {
    other->m_nHealth = 1000;
    // A kick takes 55, so the loss divided by that is the number of kicks that counted.
    const auto kick = [&](int times) {
        const int before = other->m_nHealth;
        for (int i = 0; i < times; ++i) Request(*sender, &CPlayerObj::OnSpecialKick, Kick());
        return (before - other->m_nHealth) / 55;
    };
    EXPECT_EQ(kick(12), 2) << "a slow line may have held one back";
    engine.RunFrame(0.5f);
    // Half a second gives back one kick and not two, so the extra one at the start isn't renewed
    // that quickly.
    EXPECT_EQ(kick(12), 1);
}

TEST_F(Kicks, BelongToSomeCharactersOnly) {
    sender->m_nVVIPBuffValue = 65535;
    EXPECT_TRUE(Request(*sender, &CPlayerObj::OnSpecialKick, Kick()));
    // The value is put right again, so the second refusal is due to the game type alone.
    sender->m_nVVIPBuffValue = 1;
    GetRoomInfo()->nGameType = kGameTypeWeaponMaster;
    EXPECT_TRUE(Request(*sender, &CPlayerObj::OnSpecialKick, Kick()));
    // Checked after both kicks: the requests were handled, but neither hurt him nor was shown.
    EXPECT_EQ(other->m_nHealth, 100);
    EXPECT_TRUE(Heard({}, MSG_SC_SPECIAL_KICK).empty());
}
