// Skills of bosses that take, throw or open something: how they go, and what is left when they are broken off.

#include "ai/kinds.h"
#include "ai/level/map_tables.h"
#include "ai/skills/parked_monsters.h"
#include "ai/skills/steered_skills.h"
#include "character/damage_types.h"
#include "character/parts.h"
#include "data/host_tables.h"
#include "data/weapon_ids.h"
#include "player/carry.h"
#include "protocol/boss.h"
#include "protocol/monster_notices.h"
#include "protocol/weapon.h"
#include "tests/ai/skills/skills_fixture.h"

namespace {

constexpr int kThrown = 40;  // type of the monsters that a boss throws

// A test calls Start or StartThrower first, then AddPoints where a skill needs places, then starts
// a skill and lets time run. SendSockets plays the answer of a client, and GetThrowable tells the
// monsters that still wait from those already thrown.
struct BossSkills : SkillsFixture {
    explicit BossSkills(std::initializer_list<std::string_view> weapons = {"", "(AmmoDamage 10)"})
        : SkillsFixture(weapons) {
        m_sPlaces = "SLNode\n    Name Middle\n    Type normal\n    Index 200\n    Pos 0 70 600\n";
    }

    /// The boss, and a row of monsters that he may throw.
    void StartThrower(const std::string& skills) {
        Start(skills);
        SetTable(kAIObjectTypeTable,
                 "id:i ai_kind:i health:i corpse_time:f life_time:f\n10 1 100 5 0\n40 1 50 1 30\n41 1 50 1 0\n");
        GetRoomInfo()->nAILevel = 1;
        for (const int type : {kThrown, kThrown + 1})
            Manager().GetRoundRows(1).push_back(std::make_shared<AICreateRecord>(AICreateRecord{.nControlKey = type,
                                                                                                .nRound = 1,
                                                                                                .nObjectTypeId = type,
                                                                                                .nStatId = 1,
                                                                                                .nAITableIndex = 1,
                                                                                                .nWeaponId = 1,
                                                                                                .nCount = 500,
                                                                                                .nTimeValue = 100000}));
        // Monsters are parked while a skill set is taken up, so it is set once more now that types
        // and round rows are there. ThrowMonstersInBursts finds all six right after this.
        monster->SetSkillSet(1);
    }
    static std::vector<AIServerObject*> GetThrowable(bool parked) {
        std::vector<AIServerObject*> found;
        for (const auto& [index, object] : Manager().m_mapAIObjects) {
            // Objects of another class give null here and are passed over. The dead are left out
            // too, so an empty result means that none is alive, not that the objects are gone.
            auto* const one = dynamic_cast<AIServerObject*>(object);
            if (one && one->m_bAlive && one->GetAIData().nTypeId >= kThrown && IsParked(*one) == parked)
                found.push_back(one);
        }
        return found;
    }
    // Spreads the indices evenly from 610 to 746: three points get 610, 678 and 746, and 137
    // points take each index once. More than 137 would repeat some. The max keeps a single point
    // from dividing by zero.
    void AddPoints(int count) {
        for (int i = 0; i < count; ++i)
            g_pAIRespawnPointManager->AddRespawnPoint(
                610 + i * 136 / std::max(count - 1, 1),
                {.m_vPosition = {static_cast<float>(i % 5) * 100 - 200, 70, static_cast<float>(i / 5) * 100}});
    }
    void Kill(AIServerObject& one) { Slay(one); }
    // Reports every socket at the same place, for the catapult and for the fragments at once, so
    // tests of either skill can use it. Both reports come from the player and name the boss.
    void SendSockets(const LTVector& place) {
        GAMEPROTO_CS_CATAPULT_SOCKET eight{.m_nAIIndex = monster->GetAIIndex()};
        eight.m_vSockets.fill(place);
        Request(*player, &CPlayerObj::OnCatapultSocket, eight, 0);
        GAMEPROTO_CS_FRAGMEN_SOCKET two{.m_nAIIndex = monster->GetAIIndex()};
        two.m_vSockets.fill(place);
        Request(*player, &CPlayerObj::OnFragmenSocket, two, 0);
    }
};

// ---- The grab

constexpr const char* kGrab = "1 45 0 1000 250 0 1000 400 1000 2000\n";

// Follows a grab to its regular end: the line catches the player, the boss carries him at double
// speed, jumps with him, lands and lets go.
TEST_F(BossSkills, CarryAPlayerAway) {
    Start(kGrab);
    AddPoints(3);
    g_pServer->SetPosition(player->m_hObject, {0, 70, 100});
    ASSERT_TRUE(monster->UseSkillById(kSkillGrab));
    const auto& grab = dynamic_cast<const ServerGrabSkill&>(*monster->m_pCurrentSkill);
    Run(1.7f);
    EXPECT_EQ(Heard<GAMEPROTO_SC_GRAB_LINE>(*player, MSG_SC_GRAB_LINE).size(), 1u);
    ASSERT_EQ(grab.GetCaughtSlot(), 8);
    EXPECT_TRUE(player->m_bCarriedByGrab);
    EXPECT_TRUE(IsCarriedAt(*player, monster->GetPosition()));
    EXPECT_FALSE(IsCarriedAt(*player, monster->GetPosition() + LTVector{0, 0, 9000}));
    EXPECT_EQ(monster->m_fMoveSpeedRate, 2);
    Run(1.2f);
    ASSERT_EQ(grab.GetState(), ServerGrabSkill::kToThrow);
    // The throw is begun by hand, so the times below count from this call: about 6000 up after 1
    // s, back at the old height after 3.1 s, and the skill is over by 3.8 s.
    const_cast<ServerGrabSkill&>(grab).BeginThrow();
    const float start = monster->GetPosition().y;
    Run(1);
    EXPECT_NEAR(monster->GetPosition().y, start + 6000, 400);
    EXPECT_TRUE(IsCarriedAt(*player, {0, start, 0})) << "his client sees it a little later";
    Run(2.1f);
    EXPECT_EQ(monster->GetPosition().y, start);
    Run(0.7f);
    std::vector<int> phases;
    for (const auto& notice : Heard<GAMEPROTO_SC_GRAB_CHANGE_PHASE>(*player, MSG_SC_GRAB_CHANGE_PHASE))
        phases.push_back(notice.m_nPhase);
    EXPECT_EQ(phases, (std::vector{2, 6, 8}));
    EXPECT_FALSE(player->m_bCarriedByGrab);
    EXPECT_FALSE(monster->m_pCurrentSkill);
    EXPECT_EQ(monster->m_fMoveSpeedRate, 1);
}

TEST_F(BossSkills, AreStruckByOthersWhileTheyHoldSomebody) {
    Start(kGrab);
    AddPoints(3);
    monster->SetAIKind(kSpecialKind);
    monster->m_nHealth = 10000;
    CPlayerObj& mate = AddPlayer(9, 1);
    // Gives true if the boss lost health. Sender and named player are separate, so a strike can be
    // sent in somebody else's name. Each call lets 0.3 s pass first, which counts in the times
    // below.
    const auto strikes = [&](CPlayerObj& sender, const CPlayerObj& named) {
        const int before = monster->m_nHealth;
        MessageWriter message;
        message.WriteObject(named.m_hObject);
        Run(0.3f);
        sender.OnHoldPunchDamage(message);
        return monster->m_nHealth < before;
    };
    g_pServer->SetPosition(player->m_hObject, {0, 70, 100});
    g_pServer->SetPosition(mate.m_hObject, {0, 70, 1000});
    EXPECT_FALSE(strikes(mate, mate));
    ASSERT_TRUE(monster->UseSkillById(kSkillGrab));
    Run(1.7f);
    ASSERT_TRUE(player->m_bCarriedByGrab);
    EXPECT_FALSE(strikes(mate, *player)) << "in his name";
    EXPECT_TRUE(strikes(mate, mate));
    g_pServer->SetPosition(mate.m_hObject, {0, 70, 9000});
    EXPECT_FALSE(strikes(mate, mate)) << "from afar";
    g_pServer->SetPosition(mate.m_hObject, {0, 70, 1000});
    monster->m_pCurrentSkill->End();
    // This strike comes 0.3 s after the end and still counts. The next one comes 1.6 s after it,
    // 0.3 + 1 + 0.3, and is refused.
    EXPECT_TRUE(strikes(mate, mate)) << "his client hasn't heard of it";
    Run(1);
    EXPECT_FALSE(strikes(mate, mate));
}

TEST_F(BossSkills, BearSensorsInThePlayersOwnNames) {
    Start(kGrab);
    // That makes 200 requests, half of them with slot 9, which isn't the player's. His own 100
    // alone would exceed 32, so the number checked below is a cap, and no entry may bear the 9.
    for (int i = 0; i < 100; ++i)
        for (const std::uint8_t slot : {8, 9})
            player->OnAttachSensor({.m_hTarget = monster->m_hObject, .m_nIndex = slot});
    EXPECT_EQ(monster->m_listSpecialWeapons.size(), 32u);
    for (const auto& sensor : monster->m_listSpecialWeapons) EXPECT_EQ(sensor.kind, 8);
}

TEST_F(BossSkills, LetGoWhenTheGrabIsBrokenOff) {
    Start(kGrab);
    AddPoints(12);
    // The lambdas act on the state of monster and player at the time of the call. Killing the boss
    // stands last, since no pass after it needs him alive.
    const std::function<void()> breaks[] = {[&] { monster->m_pCurrentSkill->End(); }, [&] { monster->SetSkillSet(-1); },
                                            [&] { player->m_bAlive = false; }, [&] { Kill(*monster); }};
    for (const auto& breakOff : breaks) {
        SCOPED_TRACE(&breakOff - breaks);
        Prepare(*monster);
        player->m_bAlive = true;
        g_pServer->SetPosition(player->m_hObject, {0, 70, 100});
        ASSERT_TRUE(monster->UseSkillById(kSkillGrab));
        Run(1.7f);
        ASSERT_TRUE(player->m_bCarriedByGrab);
        breakOff();
        // The player's death is only a flag set from outside, so the skill has to notice it by
        // itself within this tenth of a second.
        Run(0.1f);
        EXPECT_FALSE(player->m_bCarriedByGrab);
        EXPECT_FALSE(monster->m_pCurrentSkill);
    }
}

struct CarriedPlayer : BossSkills {
    CarriedPlayer() : BossSkills({"", "(AmmoDamage 10) (AmmoPerMagazine 30)", GetOtherWeapons(kCarriedWeapon)}) {}

    static constexpr std::uint16_t kRifle = 1;
};

TEST_F(CarriedPlayer, HasHisWeaponBackWheneverTheGrabEnds) {
    Start(kGrab);
    AddPoints(12);
    player->m_nBag = 0;
    GetUserInfoSlot(8)->tBag[0].anWeapon = {kRifle, kNoWeapon, kNoWeapon, kNoWeapon, kNoWeapon, kNoWeapon};
    Give(*player, kRifle, 0);
    player->CCharacter::SetCurrentWeapon(kTargetSlotPrimary, {});
    g_pRoundMgr->m_bEverybodyReady = true;
    g_pServer->SetNextUpdate(player->m_hObject, 0.1f);
    const std::function<void()> ends[] = {[&] { monster->m_pCurrentSkill->End(); }, [&] { monster->SetSkillSet(-1); },
                                          [&] {
                                              // With the 1.7 s of the loop this makes 2.9 s, when
                                              // the grab is ready for its throw, as in
                                              // CarryAPlayerAway. The 4 s after it outlast the 3.8
                                              // s that jump and landing take there.
                                              Run(1.2f);
                                              dynamic_cast<ServerGrabSkill&>(*monster->m_pCurrentSkill).BeginThrow();
                                              Run(4);
                                          },
                                          [&] { Kill(*monster); }};
    for (const auto& end : ends) {
        SCOPED_TRACE(&end - ends);
        Prepare(*monster);
        g_pServer->SetPosition(player->m_hObject, {0, 70, 100});
        ASSERT_TRUE(monster->UseSkillById(kSkillGrab));
        Run(1.7f);
        ASSERT_EQ(player->m_pWeapon->m_nWeaponId, kCarriedWeapon);
        end();
        Run(3);
        EXPECT_EQ(player->m_pWeapon->m_nWeaponId, kRifle);
        EXPECT_FALSE(player->m_bModeWeapon);
    }
}

TEST_F(BossSkills, EndTheGrabWithoutALine) {
    // No points are added here. The grab starts all the same but gives up within 0.7 s, while the
    // tests that add points still see it holding the player after 1.7 s.
    Start(kGrab);
    ASSERT_TRUE(monster->UseSkillById(kSkillGrab));
    Run(0.7f);
    EXPECT_FALSE(monster->m_pCurrentSkill);
}

// ---- Extermination and damage from above

TEST_F(BossSkills, GoToThePlaceOfTheExtermination) {
    Start("1 48 0 1000 500 300 400 200 1000\n");
    ASSERT_TRUE(monster->UseSkillById(kSkillExtermination));
    Run(0.5f);
    // The node lies at z 600, so a boss who was simply set down there would fail this. Half a
    // second in, he must still be on his way.
    EXPECT_LT(monster->GetPosition().z, 590) << "it walks";
    Run(7);
    EXPECT_FALSE(monster->m_pCurrentSkill);
    EXPECT_EQ(GetPhases(), (std::vector{1, 2, 4, 5}));
}

TEST_F(BossSkills, LeaveTheDeadWhereTheyFell) {
    Start("1 48 0 1000 500 300 400 200 1000\n");
    ASSERT_TRUE(monster->UseSkillById(kSkillExtermination));
    Run(0.5f);
    Kill(*monster);
    const LTVector place = monster->GetPosition();
    ForgetMessages();
    Run(3);
    EXPECT_EQ(monster->GetPosition(), place);
    EXPECT_EQ(CountHeard(*player, MSG_SC_SKILL_CHANGEPHASE), 0u);
}

TEST_F(BossSkills, HurtAttackersBelow) {
    Start("1 24 0 1000\n");
    monster->m_bHoldPosition = true;
    g_pServer->SetPosition(monster->m_hObject, {0, 500, 0});
    const int health = player->m_nHealth;
    // Takes the player off the list of attackers, so the next 4 s must cost him nothing. Adding
    // him below is what makes him a victim.
    monster->m_listPlayerInfo.clear();
    Run(4);
    EXPECT_EQ(player->m_nHealth, health) << "he has done nothing";
    monster->AddPlayerInfo(player);
    // The first 5 fall within 2.9 s of his being listed, the second 5 between 2.9 and 3.2 s.
    Run(2.9f);
    EXPECT_EQ(player->m_nHealth, health - 5);
    Run(0.3f);
    EXPECT_EQ(player->m_nHealth, health - 10);
}

// ---- Throws

constexpr const char* kCatapult = "1 34 3000 1000 40 100 6 30 60 4\n";

TEST_F(BossSkills, ThrowMonstersInBursts) {
    StartThrower(kCatapult);
    // The 6 in the row of kCatapult is the number to be parked, and the 4 at its end the size of a
    // burst.
    ASSERT_EQ(GetThrowable(true).size(), 6u);
    // Type 40 has a life_time of 30 in the table of StartThrower, so monsters whose time ran while
    // parked would be gone after 31 s.
    Run(31);
    EXPECT_EQ(GetThrowable(true).size(), 6u) << "they don't age";
    SendSockets({0, 100, 0});
    ASSERT_TRUE(monster->UseSkillById(kSkillCatapult));
    SendSockets({0, 100, 9000});
    Run(2.5f);
    EXPECT_EQ(GetThrowable(false).size(), 0u) << "no socket is so far away, and none counts before the skill";
    // The first report that counts arrives 2.5 s into the skill. Four monsters must be out 0.55 s
    // later, the other two half a second after that.
    SendSockets({0, 100, 0});
    Run(0.55f);
    EXPECT_EQ(GetThrowable(false).size(), 4u);
    Run(0.5f);
    std::vector<int> shots;
    for (const auto& notice : Heard<GAMEPROTO_SC_CATAPULT_EFFECT>(*player, MSG_SC_CATAPULT_EFFECT))
        shots.push_back(notice.m_nShot);
    // The number starts again with each burst: six monsters in bursts of four give 0 to 3, then 0
    // and 1.
    EXPECT_EQ(shots, (std::vector{0, 1, 2, 3, 0, 1}));
    Run(2.5f);
    EXPECT_FALSE(monster->m_pCurrentSkill);
    EXPECT_EQ(GetThrowable(true).size(), 6u) << "new ones wait";
    Kill(*monster);
    RunManager(6);
    EXPECT_TRUE(GetThrowable(true).empty());
}

TEST_F(BossSkills, WaitForNoReportLongerThanTheirTime) {
    StartThrower("1 34 3000 1000 40 100 6 30 60 4\n2 43 3000 1000 33 6 10 300\n");
    for (const SkillType type : {kSkillCatapult, kSkillFragmen}) {
        ASSERT_TRUE(monster->UseSkillById(type));
        // Both rows have a duration of 3000, so without a report each skill must still run at 2.8
        // s and be over at 3.2 s. The second starts right after the first has ended.
        Run(2.8f);
        EXPECT_TRUE(monster->m_pCurrentSkill);
        Run(0.4f);
        EXPECT_FALSE(monster->m_pCurrentSkill);
    }
}

TEST_F(BossSkills, ThrowFragmentsThatExplode) {
    StartThrower("1 43 3000 1000 40 6 10 300 0 0 Begin Run RunUntilTheVeryEnd\n");
    AddPoints(137);
    const auto parked = GetThrowable(true).size();  // of eight kinds, the level has two
    GetRoomInfo()->nAILevel = 1;
    // Only two of the eight kinds are there, so a boss may park nobody at all. Each new skill set
    // tries again, and after 100 tries the assertion below fails instead of the test hanging.
    for (int i = 0; i < 100 && GetThrowable(true).empty(); ++i) monster->SetSkillSet(1);
    ASSERT_TRUE(monster->UseSkillById(kSkillFragmen)) << parked;
    Run(0.5f);
    SendSockets({0, 100, 0});
    const auto volleys = Heard<GAMEPROTO_SC_FRAGMEN_CATAPULT>(*player, MSG_SC_FRAGMEN_CATAPULT);
    ASSERT_EQ(volleys.size(), 1u);
    ASSERT_GT(volleys[0].m_nCount, 0);
    EXPECT_EQ(volleys[0].m_nFragments[19], -1);
    const int fragment = volleys[0].m_nFragments[0];
    Request(*player, &CPlayerObj::OnFragmenCatapultBoom,
            GAMEPROTO_CS_FRAGMEN_CATAPULT_BOOM{.m_nAIIndex = monster->GetAIIndex(), .m_nFragment = fragment}, 0);
    const int health = player->m_nHealth;
    // Holds the player at the x and z of the fragment, at height 3000, in steps of 0.05 s until it
    // is dead. The 100 steps end the wait after 5 s if it never dies.
    for (int i = 0; i < 100 && Manager().GetAIObject(fragment)->m_bAlive; ++i) {
        LTVector place = Manager().GetAIObject(fragment)->GetPosition();
        place.y = 3000;
        g_pServer->SetPosition(player->m_hObject, place);
        Run(0.05f);
    }
    EXPECT_EQ(player->m_nHealth, health - 10);
    Run(9);
    EXPECT_FALSE(monster->m_pCurrentSkill);
    EXPECT_TRUE(GetThrowable(false).empty());
}

TEST_F(BossSkills, KeepFragmentsThatNeverFlew) {
    StartThrower("1 43 3000 1000 40 64 10 300\n");  // and the level has no place where they could land
    const auto parked = GetThrowable(true).size();
    ASSERT_GT(parked, 0u);
    ASSERT_TRUE(monster->UseSkillById(kSkillFragmen));
    SendSockets({0, 100, 0});
    for (const AIServerObject* const fragment : GetThrowable(true))
        Request(*player, &CPlayerObj::OnFragmenCatapultBoom,
                GAMEPROTO_CS_FRAGMEN_CATAPULT_BOOM{.m_nAIIndex = monster->GetAIIndex(),
                                                   .m_nFragment = fragment->GetAIIndex()},
                0);
    monster->m_pCurrentSkill->End();
    monster->SetSkillSet(-1);
    EXPECT_TRUE(GetThrowable(true).empty()) << "nobody could ever reach and kill them";
}

TEST_F(BossSkills, TakeTheirFragmentsWithThem) {
    StartThrower("1 43 3000 1000 40 64 10 300\n");
    ASSERT_FALSE(GetThrowable(true).empty());
    monster->SetSkillSet(-1);
    EXPECT_TRUE(GetThrowable(true).empty());
    monster->SetSkillSet(1);
    ASSERT_TRUE(monster->UseSkillById(kSkillFragmen));
    Kill(*monster);
    EXPECT_TRUE(GetThrowable(true).empty());
    EXPECT_GT(CountHeard(*player, MSG_SC_DIEDISAPPERTIME_SET), 0u);
}

TEST_F(BossSkills, ParkNobodyWhenTheyAreParkedThemselves) {
    // A billion are asked for and 64 are parked, so a cap counts here and not the number in the
    // row.
    StartThrower("1 34 3000 1000 40 100 1000000000 30 60 4\n");
    // The round rows use AI data 1, so monsters made from now on get skill set 1 as well, with the
    // catapult in it. If such a one parked others, those would do the same without end.
    SetTable(kAIDataTable, "id:i skill_set:i\n1 1\n");  // those whom he throws could do the same
    monster->SetSkillSet(1);
    ASSERT_EQ(GetThrowable(true).size(), 64u);
    AIServerObject& thrown = *GetThrowable(true).front();
    ASSERT_TRUE(thrown.m_pSkillList->GetSkill(kSkillCatapult));
    thrown.m_pSkillList->GetSkill(kSkillCatapult)->End();
    EXPECT_EQ(GetThrowable(true).size(), 64u);
    thrown.SetSkillSet(1);  // as a new phase does
    EXPECT_EQ(GetThrowable(true).size(), 64u);
}

// ---- Weak points

struct WeakPoints : BossSkills {
    void StartWithParts(const std::string& skills) {
        HostTable table({"id", "kind", "damage_factor", "health", "owner_bonus_damage", "linked_ai"});
        table.AddRow({1, 0, 1.0f, 30, 0, -1});
        table.AddRow({2, 0, 1.0f, 30, 0, -1});
        engine.SetTable(kAIPartTable, std::move(table));
        Start(skills);
        // With 1000 the limits of 90 and 70 in OpenForAWhileOrBreak lie at 900 and 700.
        monster->m_nHealth = monster->m_nMaxHealth = monster->m_AIData.nMaxHealth = 1000;
        for (const int key : {1, 2}) ASSERT_TRUE(CParts::CreateParts(monster->m_hObject, key));
        // Skill 26 shows a part as soon as the set is taken up, so the set has to come after the
        // parts exist.
        monster->SetSkillSet(1);
    }
    /// All of it, at once.
    void BreakPart(int id) {
        // Goes through everything within 1e6 of the origin and hits the parts with this id. 40 is
        // more than the health of 30 in the table, so one blow is enough.
        for (const HOBJECT object : g_pServer->ObjectsInSphere({}, 1e6f, kFindAnything))
            if (const CParts* const part = CParts::FindPart(object); part && part->m_nPartId == id) Hurt(object, 40);
    }
    int StateOf(int part) const { return CParts::GetPartState(monster->m_hObject, part); }
    void Hurt(HOBJECT victim, float amount) {
        DamageStruct{.m_fDamageAmount = amount, .m_tWeaponType = 1, .m_eDamageType = kDamageShot}.Send(
            player->m_hObject, victim, true);
    }
};

TEST_F(WeakPoints, OpenForAWhileOrBreak) {
    StartWithParts(
        "1 16 20000 0 500 0 0 100 50 0 Begin \" Run ,,RunUntilTheVeryEnd,Run\" \"RunUntilTheVeryEnd,Begin\"\n");
    SetTable(kSkillSetTable, std::string(kSetColumns) + "1 1 0 0 0 1 0 0 0 0 0 0 0 90 70\n");
    monster->SetSkillSet(1);
    Run(0.5f);
    EXPECT_FALSE(monster->m_pCurrentSkill);
    monster->m_nHealth = 890;
    Run(0.3f);
    ASSERT_TRUE(monster->m_pCurrentSkill);
    EXPECT_EQ(StateOf(1), kPartShown);
    EXPECT_EQ(monster->m_fMoveSpeedRate, 0);
    Run(3);
    EXPECT_FALSE(monster->m_pCurrentSkill);
    EXPECT_EQ(StateOf(1), kPartPlain);
    EXPECT_EQ(monster->m_fMoveSpeedRate, 1);
    EXPECT_EQ(monster->m_nHealth, 890);

    monster->m_nHealth = 690;
    Run(0.3f);
    EXPECT_EQ(StateOf(2), kPartShown);
    // The row holds 100 and 50: a loss of 101 while the part is open is enough to break it, and
    // the break costs 50 more. So 690 - 101 = 589, and 589 - 50 = 539.
    monster->m_nHealth -= 101;
    Run(0.2f);
    EXPECT_EQ(monster->m_nHealth, 539);
    EXPECT_EQ(StateOf(2), kPartDestroyed);
    Run(1);
    EXPECT_FALSE(monster->m_pCurrentSkill);
    EXPECT_EQ(StateOf(2), kPartDestroyed);
    EXPECT_EQ(CountHeard(*player, MSG_SC_INTERRUPT_SKILL_ACK), 2u);
}

TEST_F(WeakPoints, BreakWhenAClientHasSeenIt) {
    StartWithParts("1 26 0 0 1\n");
    EXPECT_EQ(StateOf(1), kPartShown);
    EXPECT_EQ(StateOf(2), kPartPlain);
    GAMEPROTO_SC_PASSIVEWEAKNESS_DESTORY_REQ request;
    request.m_nAIIndex = monster->GetAIIndex();
    // This report comes while both parts are whole and must change nothing. The same one counts
    // below, once part 1 has lost its health; until then that part still reads as shown.
    Request(*player, &CPlayerObj::OnPassiveWeaknessDestroy, request, 0);
    EXPECT_NE(monster->m_eSkillPhase, kLineDivesDeep) << "nothing is broken";
    BreakPart(1);
    EXPECT_EQ(CountHeard(*player, MSG_SC_PASSIVEWEAK_DESTROY), 1u);
    EXPECT_EQ(StateOf(1), kPartShown);
    Request(*player, &CPlayerObj::OnPassiveWeaknessDestroy, request, 0);
    EXPECT_EQ(StateOf(1), kPartDestroyed);
    EXPECT_EQ(monster->m_eSkillPhase, kLineDivesDeep);
}

TEST_F(WeakPoints, BreakAfterAMinuteWithoutAReport) {
    StartWithParts("1 26 0 0 1\n");
    // The wait ends between 59 and 61 s. The first pass takes a part that he showed himself, the
    // second one that he doesn't, since the row has changed by then.
    for (const int part : {1, 2}) {
        BreakPart(part);
        Run(59);
        EXPECT_NE(StateOf(part), kPartDestroyed);
        Run(2);
        EXPECT_EQ(StateOf(part), kPartDestroyed);
        SetTable(kSkillTable, std::string(kSkillColumns) + "1 26 0 0 0\n");  // he opens none himself
        monster->SetSkillSet(1);
    }
}

}  // namespace
