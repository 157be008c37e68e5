// Somebody joins a running match and comes back whenever something lies, ticks or has just ended. Some seconds later he
// knows what somebody knows who was there from the start. Some matches of the sample, or all of them to their end:
//
//     NEWCOMERS_ALL=1 ./test 'Matches/Newcomers*'
#include "equipment/explosive.h"
#include "equipment/weapon.h"
#include "rules/round_mgr.h"
#include "shell/map_kinds.h"
#include "tests/match/match_player.h"
#include "tests/match/picture.h"

#include <set>

namespace {

constexpr std::uint32_t kFrames = 30;  // in a second
constexpr std::uint32_t kStay = 5, kShort = 110, kLongest = 900;
constexpr float kLastMinute = 55;

// Two pictures grow side by side: witnessed from what the first player hears from the start, heard
// from what the newcomer hears during his visits. At the end of a visit they must agree. Step has
// to run before ComeAndGo, since a visit is judged with the messages of the frame just done.
struct Newcomers : MatchPlayer, testing::WithParamInterface<std::string> {
    static bool IsLong() { return Setting("NEWCOMERS_ALL", 0) != 0; }
    static std::vector<std::string> ListMatches() {
        if (IsLong()) return ListSample();
        return {"bomb", "bots-bomb", "broken-station", "coins", "escape"};
    }

    void Begin() {
        Describe(GetParam());
        Shorten();
        std::map<int, host::RoomUser>& users = description.room.users;
        int last = 0;
        for (const auto& [slot, user] : users)
            if (!user.isComputer) last = slot;
        // Copied before the erase below can remove the original. The newcomer keeps the other
        // settings of this user and gets a name and number of his own.
        late = users[last];
        slot = FindPlace(last);
        if (slot == last) users.erase(last);
        late.id = late.name = "newcomer";
        late.number = 2001;
        StartServer(0);
        OrderDescribed();
    }

    void Step() {
        // Seeding by frame makes the numbers drawn in a frame independent of how many the earlier
        // frames used, so a visit doesn't shift the chances of all that follows.
        SRand(++frame + Seed());
        SeedRandom(frame + Seed());
        engine.RunFrame(1.0f / kFrames);
        HearServerApp();
        for (const SentMessage& message : engine.sent.messages) {
            Draw(witnessed, Player(0), message);
            if (newcomer) Draw(heard, *newcomer, message);
        }
        match->Update(1.0f / kFrames);
    }
    static void Draw(Picture& picture, const host::MadeUpPlayer& player, const SentMessage& message) {
        const bool isForHim = message.to == SentMessage::To::Client && message.client == player.Client();
        if (!player.IsInside() || (!isForHim && message.to != SentMessage::To::AllClients)) return;
        MessageReader reader = message.Reader();
        const std::uint32_t number = reader.ReadBits(16);
        picture.Hear(number, reader);
    }

    /// Empty when nothing is special.
    std::string FindMoment() const {
        constexpr std::uint32_t kPart = 50 * kFrames;
        if (g_pRoundMgr->IsGameOver() || g_pRoundMgr->GetMatchTime() <= 0) return "";
        // The first condition that holds gives the name, so a moment has just one: a bomb that is
        // planted in the last minute counts as ticking.
        if (!match->Ground().isRoundRunning) return "between two rounds";
        if (g_pExplosive->m_nState == BombState::Planted) return "while a bomb ticks";
        if (FindDroppedBombPosition()) return "while a bomb lies";
        if (g_pRoundMgr->m_fRoundTimeLeft < kLastMinute) return "in the last minute";
        // A part is 1500 frames: frame 1499 still has no name, frame 3100 lies in part 2.
        return frame < kPart ? "" : "in part " + std::to_string(frame / kPart);
    }
    void ComeAndGo() {
        if (newcomer && newcomer->IsInside()) {
            if (frame < leaves) return;
            if (match->Ground().mapKind != kMapKindRacing) {  // there he is sent away
                EXPECT_EQ(witnessed.Compare(heard, slot), "") << moment << ", second " << frame / kFrames;
                ++comparisons;
            }
            newcomer->Leave();
            heard.Leave();
            return;
        }
        moment = FindMoment();
        // Each moment is used once in a match, even if it comes again in a later round.
        if (moment.empty() || !moments.insert(moment).second) return;
        // At 30 frames a second he stays for 150: who enters at frame 1500 is compared from frame
        // 1650 on.
        leaves = frame + kStay * kFrames;
        if (newcomer) {
            EXPECT_TRUE(newcomer->Enter());
            return;
        }
        AddLate(slot, late);
        // AddLate puts him at the end of the ground's players, which own him. Later visits use the
        // same object again through Enter.
        newcomer = match->Ground().players.back().get();
    }

    std::uint32_t frame = 0, leaves = 0;
    int comparisons = 0;
    host::RoomUser late;
    int slot = -1;  ///< his
    host::MadeUpPlayer* newcomer = nullptr;
    Picture witnessed, heard;
    std::string moment;
    std::set<std::string> moments;
};

TEST_P(Newcomers, KnowWhatTheOthersKnow) {
    Begin();
    const std::uint32_t seconds = IsLong() ? kLongest : kShort;
    while (reports.empty() && frame < seconds * kFrames) {
        Step();
        // Asked again, because the step itself may have brought a report, and then nobody comes or
        // is compared any more.
        if (reports.empty()) ComeAndGo();
    }
    if (!IsLong()) EXPECT_GT(comparisons, 0);
    match->End();
}
INSTANTIATE_TEST_SUITE_P(Matches, Newcomers, testing::ValuesIn(Newcomers::ListMatches()), Newcomers::NameOfSample);

}  // namespace
