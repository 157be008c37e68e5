/*
 * Checks the rules that the AI modes share by calling a rule object directly and then looking at
 * its state and at what clients have heard. Jump stands and parts requests are lists that the rule
 * keeps between calls. Respawning works on the records of the round manager, and the rocket
 * launcher test on a player with a real model and a playing animation. Time is passed in or
 * written into the requests, so no test has to wait for it.
 */
#include "modes/aimode/ai_mode_rule.h"

#include "equipment/weapon.h"
#include "modes/aimode/ai_mode.h"
#include "player/player_obj.h"
#include "protocol/ai.h"
#include "protocol/object_messages.h"
#include "protocol/world_machines.h"
#include "tests/rules/round_fixture.h"
#include "world/jump_stand.h"

namespace {

// Writes down whom the countdown is called for. The base method isn't called, so nothing else
// happens to that player.
struct Rule : CGameRule_AIMode {
    void OnSecondCountdown(std::span<RespawnInfo>, CRoundMgr&, std::uint8_t player) override {
        m_Parked.push_back(player);
    }
    std::vector<int> m_Parked;
};

class AIModeRule : public RoundFixture {
protected:
    // The launcher test looks up these two animations by name, so the model has to be known before
    // a player is created with it.
    void SetUp() override {
        engine.SetModel("player",
                        {.animations = {{"M-shoot-Bazooka-upper", 1000, {}, {}}, {"M-idle-RPG", 1000, {}, {}}}});
        StartFight(kGameTypeAI2);
    }
    Rule m_Rule;
};

TEST_F(AIModeRule, OnlyStandsOfTheLevelAnswer) {
    const HCLIENT client = Join();
    const JumpStand &stand = Create<JumpStand>("BaseClass"), &other = Create<JumpStand>("BaseClass");
    // The same stand reports twice and is kept once. The other one never reports, so the rule
    // doesn't know it.
    for (int i = 0; i < 2; ++i) m_Rule.OnRoundMgrMessage(stand.m_hObject, Pack(kObjectMessageJumpStandAdded));
    EXPECT_EQ(m_Rule.m_JumpStands.size(), 1u);
    const auto land = [&](const JumpStand& on) {
        // Clears what was heard before, so that the size returned below counts the answers to this
        // one landing.
        ForgetMessages();
        m_Rule.OnClientMessage(client,
                               Pack(MSG_CS_JUMPSTAND_END, GAMEPROTO_CS_JUMPSTAND_END{.m_hStand = on.m_hObject}));
        return Heard(client, MSG_SC_JUMPSTAND_END).size();
    };
    EXPECT_EQ(land(stand), 1u);
    EXPECT_EQ(land(other), 0u);
    m_Rule.ReleaseMatchObjects();
    // Releasing the objects of a match leaves the list of stands alone.
    EXPECT_EQ(land(stand), 1u) << "the next match has them too";

    ForgetMessages();
    m_Rule.OnClientMessage(client,
                           Pack(MSG_CS_JUMPSTAND_TRY_USE, GAMEPROTO_CS_JUMPSTAND_TRY_USE{.m_hStand = stand.m_hObject}));
    EXPECT_TRUE(Heard(client, MSG_SC_JUMPSTAND_USE).empty()) << "he doesn't stand on it";
}

TEST_F(AIModeRule, PartsAreToldAfterASecondAndOnce) {
    const std::uint32_t now = g_pServer->Milliseconds();
    // A request is due at an age of exactly 1000 milliseconds. The second one is a millisecond
    // short and has to stay in the list.
    m_Rule.m_PartsRequests = {{.m_nPartId = 3, .m_nAIIndex = 7, .m_hPart = {55}, .m_nArrival = now - 1000},
                              {.m_hPart = {56}, .m_nArrival = now - 999}};
    ForgetMessages();
    m_Rule.ProcessPartsRequests();
    const auto notice = HeardOnce<GAMEPROTO_SC_ADD_PARTS_ACK>({}, MSG_SC_PARTS_ADD_ACK);
    EXPECT_EQ(notice.m_hPart, HOBJECT{55});
    EXPECT_EQ(notice.m_nAIIndex, 7);
    EXPECT_EQ(notice.m_nPartId, 3);
    EXPECT_EQ(m_Rule.m_PartsRequests.size(), 1u);
}

TEST_F(AIModeRule, PlayersComeBackAsLongAsTheyHaveLives) {
    CCharacter &first = Enter(8, 1), &second = Enter(9, 1);
    auto& records = g_pRoundMgr->m_RespawnInfo;
    for (const int slot : {8, 9}) {
        records[slot].m_bDead = true;
        g_pCharacterMgr->GetCharacter(slot)->m_bAlive = false;
    }
    // Slot 8 comes back by the clock. Slot 9 has no time to come back at and goes through the
    // revive countdown instead.
    records[8].m_fTimeToRespawn = 1;
    records[9].m_fTimeToRespawn = kNoRespawn;
    records[9].m_fReviveCountdown = 10;
    first.m_nMaxBaseLife = 3;
    first.m_nBaseLife = 9;

    m_Rule.UpdatePlayerRespawn(records, *g_pRoundMgr, 0.5f);
    EXPECT_FALSE(first.m_bAlive);
    // The first update already cuts his 9 lives down to 5, while he is still dead.
    EXPECT_EQ(first.m_nBaseLife, 5);
    // The two halves add up to the one second that he had to wait.
    m_Rule.UpdatePlayerRespawn(records, *g_pRoundMgr, 0.5f);
    EXPECT_TRUE(first.m_bAlive);
    EXPECT_FALSE(records[8].m_bDead);
    EXPECT_FALSE(second.m_bAlive) << "only the mode brings him back";
    // Each of the two updates calls the countdown for slot 9, and none does for slot 8.
    EXPECT_EQ(m_Rule.m_Parked, (std::vector{9, 9}));
    // 10 less twice 0.5.
    EXPECT_EQ(records[9].m_fReviveCountdown, 9);
}

TEST_F(AIModeRule, TheRocketLauncherIsThrownAwayWhenItIsEmpty) {
    auto& player = Create<CPlayerObj>("CCharacter", {.objectType = ObjectType::Model, .modelFile = "player"});
    g_pCharacterMgr->SetCharacter(&player, 8);
    player.tCharacterIndex = 8;
    player.m_bAlive = true;
    const std::uint16_t handle = CreateWeapon(1, 8);
    CWeapon& launcher = *GetWeapon(handle);
    player.SetWeaponSlotItem(kTargetSlotPrimary, handle);
    player.m_pWeapon = &launcher;
    launcher.SetClipAmmo(1);
    constexpr std::uint8_t kTracker = ILTModel::kMainTracker;
    const int shoot = g_pModel->FindAnimation(player.m_hObject, "M-shoot-Bazooka-upper");
    const int idle = g_pModel->FindAnimation(player.m_hObject, "M-idle-RPG");
    ASSERT_NE(shoot, -1);
    // Played once and not looped. The checks below ask whether the idle animation may replace it
    // while it runs.
    g_pModel->Play(player.m_hObject, kTracker, shoot, false, 1);

    EXPECT_TRUE(m_Rule.SelectAnimation(&player, idle, kTracker)) << "with any other weapon";
    // From here on his weapon counts as the launcher, and the shot may no longer be cut short by
    // idling.
    g_nSpecialRpgKnifeWeapon = launcher.m_nWeaponId;
    EXPECT_TRUE(m_Rule.SelectAnimation(&player, shoot, kTracker));
    // With a rocket left he is refused the idle animation but keeps the weapon.
    EXPECT_FALSE(m_Rule.SelectAnimation(&player, idle, kTracker));
    EXPECT_EQ(player.GetWeaponSlotItem(kTargetSlotPrimary), handle);
    launcher.SetClipAmmo(0);
    // The same request with an empty clip is refused too, and it also takes the weapon out of his
    // slot.
    EXPECT_FALSE(m_Rule.SelectAnimation(&player, idle, kTracker));
    EXPECT_EQ(player.GetWeaponSlotItem(kTargetSlotPrimary), kNoWeapon);
    // A global outlives the test, so it is put back for those that follow. The one assertion that
    // could end the test early stands before it is changed.
    g_nSpecialRpgKnifeWeapon = kNoWeapon;
}

}  // namespace
