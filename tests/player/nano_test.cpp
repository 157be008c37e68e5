// What mutants ask for, and players in matches with or against monsters.

#include "protocol/nano.h"
#include "character/achievements.h"
#include "data/nano_character_bute.h"
#include "equipment/distribution_box.h"
#include "player/player_obj.h"
#include "protocol/items.h"
#include "protocol/roles.h"
#include "protocol/round.h"
#include "protocol/skills.h"
#include "shell/random.h"
#include "tests/player/life_fixture.h"

namespace {

// One mutant in slot 0 of a nano match. Handlers that take a ready message are called directly,
// those that read bits go through Ask.
struct NanoRequests : LifeFixture {
    NanoRequests() : LifeFixture({""}) {}

    void SetUp() override {
        StartFight(kGameTypeNano);
        player = &AddPlayer(0, 0);
        player->m_bNano = true;
        player->m_nNanoCharacterId = 5;
    }
    template <class Message>
    void Ask(bool (CPlayerObj::*handler)(MessageReader), Message request) {
        // Numbered one after the last sequence the player has noted. The cast to eight bits lets
        // 255 go on to 0.
        request.m_nSequence = static_cast<std::uint8_t>(player->m_nLastSequence + 1);
        MessageWriter message;
        request.Write(message);
        EXPECT_TRUE((player->*handler)(message));
    }

    CPlayerObj* player = nullptr;
};

}  // namespace

TEST_F(NanoRequests, TheDrawnKindKeepsItsGrade) {
    // The kind is drawn at random, so thirty seeds are tried. Kind and flag must be set back in
    // each round, because the first use changes the kind and the skill works once.
    for (int i = 0; i < 30; ++i) {
        SRand(static_cast<std::uint32_t>(i));
        player->m_nNanoCharacterId = 5;
        player->m_bTransformSkill = false;
        Ask(&CPlayerObj::OnNanoTransformVvipSkill, GAMEPROTO_CS_NANO_TRANSFORM_REQ{.m_nNanoKind = 1});
        EXPECT_TRUE(IsOneOf(player->m_nNanoCharacterId, 8, 11, 14, 26)) << player->m_nNanoCharacterId;
    }
    const int kind = player->m_nNanoCharacterId;
    // The flag is still set from the last round of the loop, so this request must leave the kind
    // alone.
    Ask(&CPlayerObj::OnNanoTransformVvipSkill, GAMEPROTO_CS_NANO_TRANSFORM_REQ{.m_nNanoKind = 1});
    EXPECT_EQ(player->m_nNanoCharacterId, kind) << "the skill works once";
}

TEST_F(NanoRequests, AbsorbTheDeadOnce) {
    CPlayerObj& dead = AddPlayer(1, 0);
    dead.m_bNano = true;
    // Gives the number of answers to this one request, as earlier messages are forgotten first.
    const auto absorb = [&] {
        ForgetMessages();
        player->OnAbsorbDeadNanoReq({.m_nPlayer = 1});
        return CountHeard(*player, MSG_SC_ABSORBED_DEAD_NANO_INDEX);
    };
    EXPECT_EQ(absorb(), 0u) << "he lives";
    dead.m_bAlive = false;
    // One unit beyond the reach: 401 is refused here, and 400 is accepted below.
    dead.m_vDeathPlace = player->GetPosition() + LTVector{401, 0, 0};
    EXPECT_EQ(absorb(), 0u) << "he is too far away";
    // Height doesn't count, so 3000 up is still within reach. The distance is taken to the place
    // of death and not to the body's object, which the next line puts 3000 away.
    dead.m_vDeathPlace = player->GetPosition() + LTVector{400, 3000, 0};                   // up there
    g_pServer->SetPosition(dead.m_hObject, player->GetPosition() + LTVector{3000, 0, 0});  // he watches others
    EXPECT_EQ(absorb(), 1u);
    // Nothing about the dead one has changed, but he has been absorbed already.
    EXPECT_EQ(absorb(), 0u);
}

TEST_F(NanoRequests, HardSkinIsForThoseWhoHaveIt) {
    const auto harden = [&] {
        GAMEPROTO_CS_NANO_REPORT_ACTIVE_SKILL report;
        report.m_nSkill = kHardSkin;
        ForgetMessages();
        player->OnNanoReportActiveSkill(report);
        return CountHeard(*player, MSG_SC_USED_SKILL);
    };
    player->m_nNanoCharacterId = kNanoUsual;
    EXPECT_EQ(harden(), 0u);
    // The getter hands out a const record of the table. It is changed in place, so the handler
    // finds the skill when it looks the character up.
    const_cast<NanoCharacterBute&>(*GetNanoCharacterBute(kNanoUsual)).NanoSkill = kHardSkin;
    EXPECT_EQ(harden(), 1u);
    // His character still has the skill, but he is no longer a mutant.
    player->m_bNano = false;
    EXPECT_EQ(harden(), 0u);
}

TEST_F(NanoRequests, WrongClaimsAreReportedInTheEnd) {
    g_pRoundMgr->m_fNanoCountdown = -1;
    // He is a mutant, so these claims are wrong. Three of them are borne and the fourth starts the
    // kick timer. The right claim in between doesn't start it, nor does it wipe out the three
    // before.
    for (int i = 0; i < 3; ++i) player->OnGameRuleCheck({.m_nGameType = kGameTypeNano, .m_bMutant = false});
    EXPECT_EQ(player->m_fKickTimer, 0);
    player->OnGameRuleCheck({.m_nGameType = kGameTypeNano, .m_bMutant = true});
    EXPECT_EQ(player->m_fKickTimer, 0) << "that was right";
    player->OnGameRuleCheck({.m_nGameType = kGameTypeNano, .m_bMutant = false});
    EXPECT_GT(player->m_fKickTimer, 0);
}

TEST_F(NanoRequests, BoostSkillsNeedPoints) {
    GetRoomInfo()->nGameType = kGameTypeAI;
    player->m_bNano = false;
    // One point short of the price: the weapon skill starts all the same, but without the boost.
    player->m_Boost.m_nPoints = 8999;
    GAMEPROTO_CS_NANO_REPORT_ACTIVE_SKILL report;
    report.m_nSkill = kWeaponSkill;
    player->OnNanoReportActiveSkill(report);
    EXPECT_TRUE(player->m_bSkillWeapon);
    EXPECT_FALSE(player->m_Boost.m_bActive);
    player->m_Boost.m_nPoints = 9000;
    player->OnNanoReportActiveSkill(report);
    EXPECT_TRUE(player->m_Boost.m_bActive);
    // The boost takes the 9000 points and lasts 15000 ms.
    EXPECT_EQ(player->m_Boost.m_nPoints, 0);
    EXPECT_EQ(player->m_Boost.m_Timer.m_nDuration, 15000u);
    // Both reports were answered, the one without a boost too. No messages were forgotten in
    // between.
    EXPECT_EQ(CountHeard(*player, MSG_SC_USED_SKILL), 2u);

    GAMEPROTO_CS_NANO_REPORT_END_SKILL end;
    end.m_nSkill = kWeaponSkill;
    Ask(&CPlayerObj::OnNanoReportEndSkill, end);
    EXPECT_FALSE(player->m_bSkillWeapon);
}

TEST_F(NanoRequests, OnlyTheLivingHumansTakeSupplyBoxes) {
    CDistributionBoxMgr& boxes = CDistributionBoxMgr::Instance();
    // The manager is a single instance that outlives a test, so boxes left by others are cleared
    // first. The one spawned next is then the only one in the map, and its id can be read from the
    // front.
    boxes.Reset();
    boxes.SpawnBoxAt(0, {}, {});
    const int id = boxes.m_Boxes.begin()->first;
    // Tells whether the box is gone. The two refusals must leave it there, or the last touch would
    // have nothing to take.
    const auto touch = [&] {
        Ask(&CPlayerObj::OnTouchDistributionBox, GAMEPROTO_CS_TOUCH_DISTRIBUTIONBOX{.m_nBoxId = id});
        return boxes.m_Boxes.empty();
    };
    EXPECT_FALSE(touch()) << "a mutant";
    player->m_bNano = false;
    player->m_bAlive = false;
    EXPECT_FALSE(touch());
    player->m_bAlive = true;
    EXPECT_TRUE(touch());
}
