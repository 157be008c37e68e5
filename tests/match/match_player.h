// Whole matches with made-up players, as matchhost plays them, on a map of any kind.
#pragma once

#include "data/map_bute.h"
#include "host/demo_match.h"
#include "host/match_file.h"
#include "protocol/game_end.h"
#include "protocol/running_game.h"
#include "protocol/user_stat.h"
#include "shell/random.h"
#include "tests/server/server_fixture.h"
#include "tests/support/packed_tables.h"
#include "tests/support/read_file.h"
#include "tests/support/reports.h"
#include "tests/support/settings.h"

#include <algorithm>
#include <iterator>
#include <memory>
#include <stdexcept>

class MatchPlayer : public ServerFixture {
public:
    struct Kind {
        int gameType = kGameTypeTeamMatch;
        int mapKind = 0;
        int winType = kWinByRounds;
        int goal = 0;
        int rounds = 1;
        int spectator = -1;  ///< the slot of somebody who only watches
        bool expansion = false;
        bool wireBomb = false;
    };
    static std::string NameOf(const testing::TestParamInfo<Kind>& info) {
        const Kind& kind = info.param;
        return "GameType" + std::to_string(kind.gameType) + "Map" + std::to_string(kind.mapKind) + "Win" +
               std::to_string(kind.winType) + (kind.expansion ? "Expansion" : "") + (kind.wireBomb ? "Wires" : "");
    }

    /// The names of the sample's matches, for a test that plays each.
    static std::vector<std::string> ListSample() {
        std::vector<std::string> names;
        for (const auto& file : std::filesystem::directory_iterator("sample/matches"))
            names.push_back(file.path().stem());
        std::ranges::sort(names);
        return names;
    }
    static std::string NameOfSample(const testing::TestParamInfo<std::string>& info) {
        std::string name = info.param;
        std::erase(name, '-');
        return name;
    }

protected:
    static constexpr float kFrame = 1.0f / 60;

    /// The server waits for them all.
    void Begin(const Kind& kind, int players = 8) {
        StartServer(kind.gameType);
        Order(kind, players);
    }
    static host::MatchDescription ReadMatch(const std::string& name) {
        const std::string file = "sample/matches/" + name + ".txt";
        return host::ParseMatch(ReadFile(file), file);
    }
    /// Takes a match of the sample.
    void Describe(const std::string& name) { description = ReadMatch(name); }
    void BeginSample(const std::string& name) {
        Describe(name);
        StartServer(0);
        OrderDescribed();
    }
    /// One of the sample, at most a quarter of an hour; answers what has happened.
    std::vector<std::string> PlayToEnd(const std::string& name, bool loadsWorld) {
        story.clear();
        Describe(name);
        description.mapOptions.loadWorld = loadsWorld;
        OrderDescribed();
        for (std::uint32_t frame = 0; frame < 900 * 60 && !match->IsOver(); ++frame) {
            SRand(frame);
            SeedRandom(frame);
            RunFrame();
        }
        EXPECT_TRUE(match->IsOver() && match->WentWell());
        match->End();
        engine.RunFrame(kFrame);
        HearServerApp();
        EXPECT_TRUE(reports.empty()) << "it has been reported already";
        ForgetMessages();
        return std::exchange(story, {});
    }
    /// To a goal that is reached soon.
    void Shorten() {
        host::Room& room = description.room;
        room.rounds = std::min(room.rounds, 2);
        room.goal = std::min(room.goal, room.winType == kWinByTime ? 1 : 25);
    }
    /// A slot in somebody's team, or the one that he has.
    int FindPlace(int somebody) const {
        constexpr int kTeam = kMaxPlayers / 2;
        const int first = somebody / kTeam * kTeam;
        for (int slot = first; slot < first + kTeam; ++slot)
            if (!description.room.users.contains(slot)) return slot;
        return somebody;
    }
    void StartServer(int gameType) {
        engine.SetDataFolders({folder, PackedTables(), "sample", "sample/worlds"});
        engine.SetTableFolder("sample/tables");
        ASSERT_EQ(engine.Start(static_cast<std::uint8_t>(gameType)), StartResult::Ok);
        SRand(1);
        SeedRandom(1);
    }
    void Order(const Kind& kind, int players) {
        description.map = FindMap(kind);
        description.room = {.gameType = kind.gameType,
                            .winType = kind.winType,
                            .goal = kind.goal,
                            .rounds = kind.rounds,
                            .respawnTime = 3,
                            .wireBomb = kind.wireBomb,
                            .expansion = kind.expansion};
        for (int i = 0; i < players; ++i) {
            const int slot = i % 2 * 8 + i / 2;
            description.room.users[slot] = {.id = "player" + std::to_string(slot),
                                            .name = "player" + std::to_string(slot),
                                            .number = 100 + slot,
                                            .team = static_cast<std::int8_t>(i % 2),
                                            .character = 1,
                                            .weapons = {101 + i % 2, 108, 110, 112}};
        }
        if (kind.spectator >= 0) description.room.users[kind.spectator].isObserver = true;
        OrderDescribed();
    }
    void OrderDescribed(host::SlowLine line = {}) {
        const auto people = host::OrderMatch(engine, description);
        if (people.empty())
            throw std::runtime_error("Map " + std::to_string(description.map) +
                                     " of sample/butes/bf009-maps.txt can't be played:" + LastLines(log));
        host::Playground ground = host::MakePlayground(engine, "sample", description,
                                                       [this](std::string_view line) { story.emplace_back(line); });
        ground.random.seed(Seed());
        ground.line = std::move(line);
        match = std::make_unique<host::DemoMatch>(std::move(ground), people);
    }

    /// Of the sample, which has one for each game type and for each kind.
    static std::int16_t FindMap(const Kind& kind) {
        std::int16_t map = 1;
        while (kind.mapKind != 0 && GetMapBute(map) && GetMapBute(map)->MapRuleSubType != kind.mapKind) ++map;
        return kind.mapKind != 0 ? map : static_cast<std::int16_t>(kind.gameType);
    }

    /// MATCH_SEED=7 ./test 'WholeMatch*' plays other matches.
    static unsigned Seed() { return static_cast<unsigned>(Setting("MATCH_SEED", 1)); }

    /// Somebody for whom the application asks while the match runs. He does nothing.
    HCLIENT JoinLate() {
        host::RoomUser late{.id = "late", .name = "late", .number = 500, .team = 1, .character = 1, .weapons = {101}};
        engine.ReceiveFromServerApp(host::OrderLateUser(description.room, 15, late));
        const HCLIENT client = engine.AddClient("late");
        EXPECT_TRUE(engine.EnterWorld(client));
        return client;
    }

    void RunFrame() {
        engine.RunFrame(frameTime);
        match->Update(frameTime);
    }
    /// Between a frame and what the players make of it: afterwards the messages are gone.
    void HearServerApp() {
        std::ranges::copy(ReadReports<GameEndImage>(engine, AppNotice::MatchReport), std::back_inserter(reports));
        std::ranges::copy(ReadReports<UserStatImage>(engine, AppNotice::UserReport), std::back_inserter(leavers));
    }
    /// The application asks for somebody while the match runs.
    void OrderLate(int slot, const host::RoomUser& user) {
        engine.ReceiveFromServerApp(host::OrderLateUser(description.room, static_cast<std::uint8_t>(slot), user));
    }
    /// Somebody who comes when the match runs.
    void AddLate(int slot, const host::RoomUser& user) {
        OrderLate(slot, user);
        match->Add({user.id, user.id, static_cast<std::uint8_t>(slot), user.team});
    }
    /// Answers whether it has come to its end within so many seconds.
    bool RunToEnd(float seconds) {
        for (; seconds > 0 && !match->IsOver(); seconds -= frameTime) RunFrame();
        return match->IsOver();
    }
    void Run(float seconds) {
        for (; seconds > 0; seconds -= frameTime) RunFrame();
    }
    /// What a failure shows of a story or a log, for matches go wrong at their end.
    static std::string LastLines(const std::vector<std::string>& lines) {
        constexpr std::size_t kShown = 40;
        std::string text;
        for (std::size_t i = lines.size() - std::min(lines.size(), kShown); i < lines.size(); ++i)
            text += "\n" + lines[i];
        return text;
    }
    /// Of matches that have to go the same way.
    static void ExpectSameStory(const std::vector<std::string>& story, const std::vector<std::string>& first) {
        const auto [now, then] = std::ranges::mismatch(story, first);
        EXPECT_TRUE(now == story.end() && then == first.end())
            << "line " << now - story.begin() << " of " << story.size() << ": " << (now == story.end() ? "" : *now)
            << " | " << (then == first.end() ? "" : *then);
    }
    /// The match stops here. Answers what another server needs to go on with it; where everybody is, only the clients
    /// know.
    GAMEPROTO_SC_GAME_RUNNING_INFO HandOver() {
        GAMEPROTO_SC_GAME_RUNNING_INFO state;
        engine.ReceiveFromServerApp(host::OrderHandOver());
        EXPECT_TRUE(state.Read(Heard({}, MSG_SC_GAME_RUNNING_INFO).at(0)));
        for (const auto& player : match->Ground().players)
            state.m_Match.tSlot[player->Who().slot].position = player->Middle();
        return state;
    }
    /// On that other server, once it has its room.
    void Resume(GAMEPROTO_SC_GAME_RUNNING_INFO& state) {
        MessageWriter order = host::OrderResumption();
        state.Write(order);
        engine.ReceiveFromServerApp(order);
    }
    bool WasTold(std::string_view part) const {
        return std::ranges::any_of(story, [=](const std::string& line) { return line.find(part) != line.npos; });
    }
    /// The table of results says "kills", too.
    static bool IsHit(const std::string& line) {
        constexpr std::string_view kHits[] = {" with the ", " becomes a mutant", " dies."};
        return std::ranges::any_of(kHits, [&](std::string_view part) { return line.find(part) != line.npos; });
    }
    bool WasAnybodyHit() const { return std::ranges::any_of(story, IsHit); }
    host::MadeUpPlayer& Player(std::size_t index) const { return *match->Ground().players[index]; }

    float frameTime = kFrame;  ///< longer ones make a long match cheaper
    host::MatchDescription description;
    std::unique_ptr<host::DemoMatch> match;
    std::vector<std::string> story;
    std::vector<GameEndImage> reports;  ///< as HearServerApp has heard them, like the next
    std::vector<UserStatImage> leavers;
};
