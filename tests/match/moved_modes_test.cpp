// Matches of the sample go on on another server, and still have there what their mode brings.
#include "character/character_mgr.h"
#include "protocol/presence.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "tests/match/match_player.h"

namespace {

struct MovedMatch : MatchPlayer {
    void Move(const std::string& name) {
        Describe(name);
        StartServer(0);
        OrderDescribed();
        Run(25);
        GAMEPROTO_SC_GAME_RUNNING_INFO state = HandOver();
        ASSERT_TRUE(state.m_Match.bRoundInProgress);
        match->End();
        engine.EndWorld();
        ForgetMessages();
        story.clear();
        OrderDescribed();
        Resume(state);
    }
};

TEST_F(MovedMatch, KeepsWhatItIsPlayedWith) {
    const std::pair<const char*, const char*> kWanted[] = {{"rockets", "with the Rocket launcher"},
                                                           {"grenades", "throws a Supply grenade"},
                                                           {"super-soldier-kills", " uses the "},
                                                           {"no-death-time", " knocks out "}};
    for (const auto& [name, deed] : kWanted) {
        SCOPED_TRACE(name);
        Move(name);
        EXPECT_TRUE(RunToEnd(400));
        EXPECT_TRUE(match->WentWell());
        EXPECT_TRUE(WasTold(deed)) << testing::PrintToString(story);
        match->End();
        engine.EndWorld();
    }
}

TEST_F(MovedMatch, LetsInWhoLoadsForLong) {
    Move("rockets");
    auto& players = match->Ground().players;
    const std::unique_ptr<host::MadeUpPlayer> slow = std::move(players.back());
    players.pop_back();
    ASSERT_TRUE(slow->Connect());
    Run(40);
    ASSERT_TRUE(g_pRoundMgr->m_bRoundStarted);
    EXPECT_FALSE(slow->IsAlive());
    slow->Say(MSG_CS_FIRSTUPDATE, GAMEPROTO_CS_FIRSTUPDATE{});
    for (int i = 0; i < 100 && !g_pCharacterMgr->GetCharacter(slow->Slot())->m_bAlive; ++i) Run(0.1f);
    EXPECT_TRUE(g_pCharacterMgr->GetCharacter(slow->Slot())->m_bAlive);
    slow->Leave();
}

}  // namespace
