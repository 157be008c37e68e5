// Matches of the sample go on on another server, and still have there what their mode brings.
#include "character/character_mgr.h"
#include "protocol/presence.h"
#include "protocol/weapon_master.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "tests/match/match_player.h"
#include "tests/match/tally.h"

namespace {

// Move plays the first part and hands it over; whatever a test looks at afterwards belongs to the
// resumed match. A test that moves more than once ends the match and the world itself before the
// next Move.
struct MovedMatch : MatchPlayer {
    /// In the first running round after so many seconds. Answers how it stood.
    std::array<ResumedTeam, kMaxPlayers> Move(const std::string& name, float seconds = 25) {
        Describe(name);
        StartServer(0);
        OrderDescribed();
        Run(seconds);
        // The handover needs a running round, so this waits for one, at most 60 seconds. If none
        // came, the check of bRoundInProgress fails.
        for (float waited = 0; waited < 60 && !g_pRoundMgr->m_bRoundStarted; waited += kFrame) RunFrame();
        // Has to come before End, as the state is taken from the match that still runs.
        GAMEPROTO_SC_GAME_RUNNING_INFO state = HandOver();
        EXPECT_TRUE(state.m_Match.bRoundInProgress);
        match->End();
        engine.EndWorld();
        // Messages and story of the first part go, so that what WasTold finds later was told by
        // the resumed match.
        ForgetMessages();
        story.clear();
        OrderDescribed();
        Resume(state);
        return state.m_Match.tTeam;
    }
    /// To its end. Answers how many kills have counted.
    int CountKills() {
        Tally tally;
        for (float seconds = 0; seconds < 400 && !match->IsOver(); seconds += kFrame) {
            engine.RunFrame(kFrame);
            for (const SentMessage& message : engine.sent.messages) {
                // Only what goes to all clients is tallied, so no event counts once per receiver.
                if (message.to != SentMessage::To::AllClients) continue;
                MessageReader reader = message.Reader();
                const std::uint32_t number = reader.ReadBits(16);
                tally.Hear(number, reader, true);
            }
            match->Update(kFrame);
        }
        int kills = 0;
        for (const Deeds& deeds : tally.players) kills += deeds.kills;
        return kills;
    }
};

TEST_F(MovedMatch, KeepsWhatItIsPlayedWith) {
    const std::pair<const char*, const char*> kWanted[] = {{"rockets", "with the Rocket launcher"},
                                                           {"grenades", "throws a Supply grenade"},
                                                           {"super-soldier-kills", " uses the "},
                                                           {"no-death-time", " knocks out "}};
    for (const auto& [name, deed] : kWanted) {
        SCOPED_TRACE(name);
        const auto before = Move(name);
        const int kills = CountKills();
        EXPECT_TRUE(match->IsOver() && match->WentWell());
        EXPECT_TRUE(WasTold(deed)) << LastLines(story);
        const CRoundTeamTable& teams = g_pRoundMgr->m_TeamTable;
        // Without wins before the move the sum below would come out right even if they had been
        // lost.
        EXPECT_GT(before[0].nRoundWins + before[1].nRoundWins, 0);
        // In these modes each counted kill adds one win to the table, so 7 and 5 wins at the move
        // and 20 kills after it must give 32.
        EXPECT_EQ(teams.GetRoundWins(0) + teams.GetRoundWins(1), before[0].nRoundWins + before[1].nRoundWins + kills);
        match->End();
        engine.EndWorld();
    }
}

TEST_F(MovedMatch, OfWeaponMastersGoesOnWithoutASecondOpening) {
    Move("weapon-master");
    int told = 0;
    GAMEPROTO_SC_WEAPONMASTER_PLAYER_SCOREDATA scores;
    for (int frame = 0; frame < 300; ++frame) {
        match->Update(kFrame);
        engine.RunFrame(kFrame);
        for (const auto& player : match->Ground().players) {
            const HCLIENT client = player->Client();
            for (const auto& opening :
                 Heard<GAMEPROTO_SC_WEAPONMASTER_LOGIN_INFO>(client, MSG_SC_WEAPONMASTER_LOGIN_INFO)) {
                EXPECT_EQ(opening.m_nStep, -1);
                ++told;
            }
            EXPECT_TRUE(Heard(client, MSG_SC_COMMON_UI_MODE_COUNT_INFO).empty());
            for (const auto& news :
                 Heard<GAMEPROTO_SC_WEAPONMASTER_PLAYER_SCOREDATA>(client, MSG_SC_WEAPONMASTER_PLAYER_SCOREDATA))
                scores = news;
        }
    }
    // The check of the step in the loop passes idly if no such message ever came.
    EXPECT_GT(told, 0);
    ASSERT_EQ(scores.m_Rows.size(), description.room.users.size());
    for (const auto& row : scores.m_Rows) {
        EXPECT_EQ(row.m_nKills, g_pCharacterMgr->GetCharacter(row.m_nPlayer)->m_tScore[kScoreKills]);
        // Compares two truths: with 0 or 1 kill the level must not be above 1, with 2 or more it
        // must be.
        EXPECT_EQ(row.m_nLevel > 1, row.m_nKills > 1) << "one kill isn't enough";
    }
}

TEST_F(MovedMatch, HasItsSquadsThereToo) {
    Move("bots-bomb", 12);
    Run(3);
    std::map<int, LTVector> places;
    const auto isBot = [](int slot) { return IsLiving(slot) && GetUserInfoSlot(slot)->bComputer; };
    ForEachPlayer(IsLiving, [&](CCharacter& player) { places[player.tCharacterIndex] = player.GetPosition(); });
    std::erase_if(places, [&](const auto& place) { return !isBot(place.first); });
    ASSERT_FALSE(places.empty());
    Run(8);
    // Who died in these 8 seconds drops out, so GetCharacter below is asked only for the living.
    std::erase_if(places, [&](const auto& place) { return !isBot(place.first); });
    // Measures the straight line from the old place, so a bot that went round and came back counts
    // as one that stayed.
    const auto moved = std::ranges::count_if(places, [](const auto& place) {
        return VectorDistance(g_pCharacterMgr->GetCharacter(place.first)->GetPosition(), place.second) > 100;
    });
    // More than half must have moved: 3 of 5, but also 3 of 4, as 2 * 2 isn't greater than 4.
    EXPECT_GT(2 * moved, std::ssize(places)) << "one may plant a bomb";
}

/// What somebody is can't be taken along.
TEST_F(MovedMatch, ChoosesItsMutantsAgainWhenAllAreThere) {
    for (const char* const name : {"nano", "nano3", "parasites", "terminator"}) {
        SCOPED_TRACE(name);
        Move(name);
        const auto isMutant = [](const CCharacter& player) { return player.m_bNano; };
        Run(15);
        // Nobody may be a mutant yet after 15 seconds; the choice must then fall within the next
        // 20, looked at once a second.
        EXPECT_EQ(CountPlayers(IsLiving, isMutant), 0);
        for (int second = 0; second < 20 && CountPlayers(IsLiving, isMutant) == 0; ++second) Run(1);
        EXPECT_GT(CountPlayers(IsLiving, isMutant), 0);
        match->End();
        engine.EndWorld();
    }
}

TEST_F(MovedMatch, LetsInWhoLoadsForLong) {
    Move("rockets");
    auto& players = match->Ground().players;
    // The test owns him from here on. What is left in the list is an empty pointer, which has to
    // go before the match runs on.
    const std::unique_ptr<host::MadeUpPlayer> slow = std::move(players.back());
    players.pop_back();
    ASSERT_TRUE(slow->Connect());
    Run(40);
    ASSERT_TRUE(g_pRoundMgr->m_bRoundStarted);
    // Connected but silent for 40 seconds, he must not be in the fight yet. After his first update
    // he gets up to 100 steps of 0.1 seconds to come alive.
    EXPECT_FALSE(slow->IsAlive());
    slow->Say(MSG_CS_FIRSTUPDATE, GAMEPROTO_CS_FIRSTUPDATE{});
    for (int i = 0; i < 100 && !g_pCharacterMgr->GetCharacter(slow->Slot())->m_bAlive; ++i) Run(0.1f);
    EXPECT_TRUE(g_pCharacterMgr->GetCharacter(slow->Slot())->m_bAlive);
    slow->Leave();
}

}  // namespace
