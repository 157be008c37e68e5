/*
 * Drives characters and a monster through the calls the engine makes on them and checks what comes
 * of it. Small subclasses stand where the game would act: they note the keys and blows that reach
 * them, so the tests see which animation keys get through and which are dropped. The other tests
 * look at animations, at what a character reads from a level and at the values it begins with.
 * Those depend on the room and its tables as they are when the character is made, so the settings
 * must come before the character.
 */
#include "ai/server_object.h"
#include "ai/skills/skill.h"
#include "character/damage_types.h"
#include "data/host_tables.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "protocol/player.h"
#include "tests/support/fighters.h"

namespace {

struct Shooter : CCharacter {
    // Only what passes the character's own sorting of keys gets here, so the list shows what was
    // let through and in what order.
    bool OnMsgFire(std::string_view key) override {
        m_Keys.emplace_back(key);
        return true;
    }
    std::vector<std::string> m_Keys;
};

struct Blow : Skill {
    // Counts up before the result turns into a bool, so the first key already answers true.
    bool OnSkillKey() override { return ++m_nKeys; }
    int m_nKeys = 0;
};

struct Beast : AIServerObject {
    // Notes the target before judging the damage type, so a blow of another type would show up in
    // the list as well.
    bool AttackHitTest(AITargetRecord& target, float, float, float, int damageType) override {
        m_Hits.push_back(target.m_hObject);
        return damageType == kDamageMelee;
    }
    std::vector<HOBJECT> m_Hits;
};

// The keys are taken by value and handed on by address; the vector lives just as long as the call.
void ReachKeys(CCharacter& character, std::vector<std::string> keys) {
    character.EngineMessageFn(EngineMessage::ModelKeys, &keys, 0);
}

struct CharacterModel : FightFixture {};

TEST_F(CharacterModel, FiresWhatItsAnimationSays) {
    StartFight(kGameTypeNano3);
    WeaponBute rifle, bomb;
    bomb.TargetSlot = kTargetSlotBomb;
    auto& shooter = Add<Shooter>(0, 0);
    CWeapon &inHand = *GetWeapon(CreateWeapon(1, 0)), &secondPart = *GetWeapon(CreateWeapon(2, 0));
    inHand.m_pRecord = &rifle;
    secondPart.m_pRecord = &bomb;
    // There is no weapon yet, so this key must leave no trace; the single entry expected further
    // down proves it.
    ReachKeys(shooter, {"Shoot"});  // with empty hands
    shooter.m_pWeapon = &inHand;
    shooter.m_pAltWeapon = &secondPart;
    // Of the five keys just "Shoot" gets through with a rifle in hand: "shoot" shows that case
    // matters, and "Plant" isn't for this weapon.
    ReachKeys(shooter, {"shoot", "Plant", "Shoot", "ReloadEnd", "KnifeAttack"});
    EXPECT_EQ(shooter.m_Keys, (std::vector<std::string>{"Shoot"}));
    // With the second part in use, the bomb's record decides, and both "Plant" keys pass: 1 + 2 =
    // 3.
    shooter.m_bAltWeapon = true;
    ReachKeys(shooter, {"Plant", "Plant"});
    EXPECT_EQ(shooter.m_Keys.size(), 3u);
    // Both records are locals of this test, so the character lets go of the weapons pointing to
    // them before they end.
    shooter.m_pWeapon = shooter.m_pAltWeapon = nullptr;
}

TEST_F(CharacterModel, StrikesWithAMonstersBlow) {
    StartFight(kGameTypeAI);
    auto& beast = Create<Beast>("AIServerObject");
    CCharacter& victim = Add(8, 0);
    Blow blow;
    beast.m_bAIObject = beast.m_bAlive = true;
    beast.m_pCurrentSkill = &blow;
    beast.m_ThirdTarget.m_hObject = victim.m_hObject;
    // Two of these strike targets or one strikes both, but the list must end with two entries: the
    // victim and a target with no object.
    ReachKeys(beast, {"KnifeAttack", "SKILL", "Shoot"});
    EXPECT_EQ(beast.m_Hits, (std::vector<HOBJECT>{victim.m_hObject, {}})) << "each target is struck once";
    EXPECT_EQ(blow.m_nKeys, 1);
    beast.m_bAlive = false;
    ReachKeys(beast, {"Shoot"});
    EXPECT_EQ(beast.m_Hits.size(), 2u);
    // The skill is a local, too, and mustn't stay with the monster after the test.
    beast.m_pCurrentSkill = nullptr;
}

TEST_F(CharacterModel, PlaysAndTellsAnimations) {
    StartFight(kGameTypeTeamMatch);
    engine.SetModel("fighter", {.animations = {{"Stand", 1000, {30, 90, 30}, {}}, {"Run", 1000, {40, 80, 40}, {}}}});
    const HCLIENT client = engine.AddClient();
    auto& character = Create<CCharacter>("CCharacter", {.modelFile = "fighter"});
    character.tCharacterIndex = 4;
    character.m_bTallBody = true;

    // The model has the animations 0 and 1, so 2 is refused, and no client may hear of it.
    EXPECT_FALSE(character.StartAnimation(2, 1, false, false, 0, 0, 1));
    EXPECT_TRUE(Heard(client, MSG_SC_ANIM).empty());
    EXPECT_TRUE(character.StartAnimation(1, 2, true, true, 0, 77, 0));
    const auto notice = HeardOnce<GAMEPROTO_SC_ANIM>(client, MSG_SC_ANIM);
    EXPECT_EQ(notice.m_nAnimation, 1);
    // The call ends with a 0, yet clients are told a rate of 1.
    EXPECT_EQ(notice.m_fRate, 1);
    EXPECT_EQ(notice.m_nClientValue, 77);
    EXPECT_TRUE(notice.m_bLooping && notice.m_bInZone);
    EXPECT_EQ(character.m_msgLowerAnim->m_nAnimation, 1);
    // Tracker 2 changes the lower notice alone; the upper one still holds 0xFFFF, no animation.
    EXPECT_EQ(character.m_msgUpperAnim->m_nAnimation, 0xFFFF);
    EXPECT_EQ(g_pModel->NowPlaying(character.m_hObject, 2).animation, 1);

    LTVector dims;
    g_pPhysics->GetDims(character.m_hObject, dims);
    // A tall body stretches the height of "Run" and leaves its width: 80 * 1.35 = 108.
    EXPECT_EQ(dims, (LTVector{40, 108, 40}));
    // An index of -1 counts as success and leaves the running animation as it is.
    EXPECT_TRUE(character.PlayAnimation(-1, 2, false, 1));
    EXPECT_EQ(g_pModel->NowPlaying(character.m_hObject, 2).animation, 1);
}

TEST_F(CharacterModel, ReadsItsNameOnlyInALevel) {
    StartMatch();
    CCharacter character;
    character.m_nDropTotal = 9;
    ObjectCreateInfo info;
    info.properties = {{"Name", "guard"}};
    // Made at run time, the character leaves the name alone although the property is there.
    character.OnPreCreate(info, kCreatedAtRunTime);
    EXPECT_EQ(info.name, "");
    character.OnPreCreate(info, kCreatedFromLevel);
    EXPECT_EQ(info.name, "guard");
    EXPECT_EQ(info.objectType, ObjectType::Model);
    EXPECT_EQ(character.m_nDropTotal, 0);
}

TEST_F(CharacterModel, BeginsWithTheRoomsValues) {
    StartFight(kGameTypeNano3);
    EXPECT_EQ(Add(0, 0).m_nRegainDelayMs, 2000u) << "without the table";
    HostTable settings({"regain_delay"});
    // The table holds seconds and the character milliseconds: 1.5 becomes 1500.
    settings.AddRow({1.5f});
    engine.SetTable(kNano3SettingsTable, settings);
    EXPECT_EQ(Add(0, 0).m_nRegainDelayMs, 1500u);

    GetRoomInfo()->nGameType = kGameTypeMoneyMatch;
    EXPECT_EQ(Add(0, 0).m_nGameMoney, 800) << "the table's";
    // A start value set in the room goes before the table's 800.
    GetRoomInfo()->nStartMoney = 500;
    EXPECT_EQ(Add(0, 0).m_nGameMoney, 500);

    GetRoomInfo()->nGameType = kGameTypeAI;
    GetRoomInfo()->nAILevel = 6;
    const CCharacter& fighter = Add(0, 0);
    EXPECT_EQ(fighter.m_tScore[kScoreAIStartRound], 6);
    EXPECT_EQ(fighter.GetWeaponUse(1, 2).m_nWeaponId, kNoWeapon);
    // The progress points back to its own character, so the pointer has to be set for each new
    // one.
    EXPECT_EQ(fighter.m_tMissionProgress.m_pOwner, &fighter);
}

}  // namespace
