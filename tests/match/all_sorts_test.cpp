// Each match of the sample with people of all sorts: one only watches, one is a computer player, one loads for a long
// time, one comes when the first round is over, and whoever carries something leaves with it.
#include "equipment/explosive.h"
#include "equipment/special_weapons.h"
#include "modes/kings/kings.h"
#include "modes/team/captain/player.h"
#include "modes/team/spy.h"
#include "protocol/match_notices.h"
#include "protocol/player.h"
#include "protocol/presence.h"
#include "protocol/round.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "shell/map_kinds.h"
#include "tests/match/match_player.h"
#include "tests/match/tally.h"

namespace {

constexpr std::uint32_t kFrames = 30;     // in a second
constexpr std::uint32_t kLoading = 40;    // seconds, like the next ones
constexpr std::uint32_t kLatest = 60;     // who comes late no longer waits for the end of a round
constexpr std::uint32_t kPatience = 150;  // in a match that isn't about rounds
constexpr std::uint32_t kLongest = 3600;

/// What makes somebody matter. Whom a question fits first, leaves.
constexpr bool (*kBurdens[])(const CCharacter&) = {
    [](const CCharacter& one) { return one.GetWeaponSlotItem(kTargetSlotBomb) != kNoWeapon; },
    [](const CCharacter& one) {
        return std::ranges::any_of(g_pSpecialWeaponMgr->m_Weapons,
                                   [&](const auto& weapon) { return weapon.second.m_nOwner == one.tCharacterIndex; });
    },
    [](const CCharacter& one) { return one.m_bNano; },
    [](const CCharacter& one) { return IsHiddenSpy(&one); },
    [](const CCharacter& one) { return GetCaptainState(&one) == kCaptainFights; },
    [](const CCharacter& one) { return GetKingsRole(&one) == kKingsCommander; },
};

struct AllSorts : MatchPlayer, testing::WithParamInterface<std::string> {
    void Begin() {
        Describe(GetParam());
        Shorten();
        if (GetParam() == "neck-attack") description.room.goal *= 2;  // a broken neck counts three times
        const bool isForFew = std::ranges::count(description.room.users, false,
                                                 [](const auto& user) { return user.second.isComputer; }) < 3;
        if (!isForFew) Mix();
        StartServer(0);
        OrderDescribed();
        if (isForFew) return;
        loader = &Player(match->Ground().players.size() - 2);  // the observer is the last one
        while (!loader->IsInside() && frame < kLongest * kFrames) Step();
        ASSERT_TRUE(loader->IsInside());
        loader->Leave();  // his game crashes at once, and he loads all anew
        EXPECT_TRUE(loader->Connect());
        loaded = frame / kFrames + kLoading;
    }
    void Mix() {
        std::map<int, host::RoomUser>& users = description.room.users;
        std::vector<int> people;
        for (const auto& [slot, user] : users)
            if (!user.isComputer) people.push_back(slot);
        const int last = people.back();
        observer = FindPlace(people[people.size() - 2]);
        users[observer] = {
            .id = "observer", .number = 2001, .team = users[last].team, .isObserver = true, .character = 1};
        computer = FindPlace(users.begin()->first);
        users[computer] = {.team = static_cast<std::int8_t>(TeamOfSlot(computer)),
                           .isComputer = true,
                           .character = 1,
                           .weapons = {101}};
        for (const auto& [slot, user] : users) slots[user.number] = slot;
        late = users.extract(last);
    }

    void Step() {
        SRand(++frame + Seed());
        SeedRandom(frame + Seed());
        engine.RunFrame(1.0f / kFrames);
        for (const SentMessage& message : engine.sent.messages)
            if (message.to == SentMessage::To::AllClients) HearEverybody(message.Reader());
        HearServerApp();
        // A spy match is decided a frame before everybody hears of it. Who dies then doesn't count any more.
        isDecided = description.room.gameType == kGameTypeSpy && !g_pRoundMgr->IsRoundInProgressForRule();
        match->Update(1.0f / kFrames);
        for (const auto& player : match->Ground().players) hasLived[player->Slot()] |= player->IsAlive();
        if (frame % kFrames == 0) ComeAndGo(frame / kFrames);
    }

    void HearEverybody(MessageReader message) {
        const std::uint32_t number = message.ReadBits(16);
        if (DoesItCount(number)) tally.Hear(number, message, !match->Ground().IsEverybodyForHimself());
        if (number == MSG_SC_PLAYERDIE || number == MSG_SC_PLAYERNODIE) {
            const auto death = host::Read<GAMEPROTO_SC_PLAYERDIE>(message);
            const int attacker = death.m_nAttacker, victim = death.m_nVictim;
            const bool isEnemy = IsSlot(attacker) && IsSlot(victim) && TeamOfSlot(attacker) != TeamOfSlot(victim);
            if (isEnemy && !tally.isPause) ++kills[TeamOfSlot(attacker)];
        } else if (number == MSG_SC_SOCCER_GOAL_IN) {
            kills.at(host::Read<GAMEPROTO_SC_SOCCER_GOAL_IN>(message).m_nTeam) += 12;  // what it is worth among so many
        } else if (number == MSG_SC_AI2MODE_ENTERFINISHZONE) {
            const std::uint32_t damage = message.ReadBits(32), limit = message.ReadBits(32);
            hasCoreFallen |= damage >= limit;
        } else if (number == MSG_SC_CAPTAIN_MATCH_END_INFO) {
            CountFight(host::Read<GAMEPROTO_SC_CAPTAIN_MATCH_END_INFO>(message));
        } else if (number == MSG_SC_ROUNDEND) {
            hasRoundEnded = true;
            const int winner = host::Read<GAMEPROTO_SC_ROUNDEND>(message).m_nWinner;
            if (winner > 1) return;
            ++rounds[winner];
            EXPECT_FALSE(IsWonByTheLiving() && CountLiving(winner) == 0 && CountLiving(1 - winner) > 0);
        }
    }
    /// When the clock ends it, the better one gets a kill. When neither is better, both have lost.
    void CountFight(const GAMEPROTO_SC_CAPTAIN_MATCH_END_INFO& fight) {
        const auto& fighters = fight.m_nPlayers;
        const bool hasWinner = fight.m_nKind != kTagAccepted && IsOneOf(fight.m_nWinner, 0, 1);
        if (!hasWinner || !IsLiving(fighters[0]) || !IsLiving(fighters[1])) return;
        if (RateFighter(fighters[0]) == RateFighter(fighters[1])) return;
        ++tally.players[fighters[fight.m_nWinner]].kills;
        ++tally.players[fighters[1 - fight.m_nWinner]].deaths;
    }
    /// By the damage that he has done, and then by the health that he has left.
    static std::pair<int, int> RateFighter(int slot) {
        const CCharacter* const fighter = g_pCharacterMgr->GetCharacter(slot);
        return {dynamic_cast<const CaptainMember&>(*fighter).m_nDamageGiven, fighter->m_nHealth};
    }
    bool DoesItCount(std::uint32_t number) const {
        const bool isGathering = IsOneOf(description.room.gameType, kGameTypeSheep, kGameTypeCoin);
        if (number == MSG_SC_ROUNDEND && isGathering) return false;  // the round goes on until the report
        return reports.empty() && !(isDecided && number == MSG_SC_PLAYERDIE);
    }
    bool IsWonByTheLiving() const {
        return IsOneOf(description.room.gameType, kGameTypeTeamMatch, kGameTypeGhostMatch, kGameTypeOneWay,
                       kGameTypeMoneyMatch, kGameTypeLightTeamMatch, kGameTypeSpy, kGameTypeSuperSoldierTM) &&
               g_pExplosive->m_nState <= BombState::Planted && !g_pRoundMgr->m_LastResult.m_bObjective;
    }
    static int CountLiving(int team) {
        return CountPlayers(IsLiving, [=](const CCharacter& one) { return TeamOfSlot(one.tCharacterIndex) == team; });
    }

    void ComeAndGo(std::uint32_t second) {
        if (second == loaded) loader->Say(MSG_CS_FIRSTUPDATE, GAMEPROTO_CS_FIRSTUPDATE{});
        if (late && (hasRoundEnded || second == kLatest)) {
            AddLate(late.key(), late.mapped());
            if (match->Ground().mapKind == kMapKindRacing) tooLate = late.key();
            late = {};
        }
        ShowComputer();
        if (match->Ground().isRoundRunning) LeaveWithBurdens();
        if (second == kPatience && !hasRoundEnded && HasTeams()) {
            for (const auto& player : match->Ground().players) {  // a team of bots stays
                if (player->Who().team != 1 || player->Slot() == observer) continue;
                hasGivenUp = true;
                player->Leave();
            }
        }
    }
    /// The others only shoot at whom they know. Against monsters he is on their side, and they would flock around him.
    void ShowComputer() {
        if (IsAIGameType(description.room.gameType)) return;
        const CCharacter* const character = g_pCharacterMgr->GetCharacter(computer);
        if (!character) return;
        match->Ground().ForgetMonster(character->m_hObject);
        if (IsLiving(computer)) match->Ground().monsters.push_back({character->m_hObject, TeamOfSlot(computer)});
    }
    void LeaveWithBurdens() {
        for (const auto& player : match->Ground().players) {
            if (!player->IsAlive() || CountPlayers(IsLiving) < 3) continue;
            const CCharacter& character = *g_pCharacterMgr->GetCharacter(player->Slot());
            for (std::size_t i = 0; i < std::size(kBurdens) && player->IsInside(); ++i)
                if (!hasLeft[i] && kBurdens[i](character)) hasLeft[i] = true, player->Leave();
        }
    }
    bool HasTeams() const {
        const int gameType = description.room.gameType;
        return observer >= 0 && !match->Ground().IsEverybodyForHimself() && !IsAIGameType(gameType) &&
               !HasMutants(gameType);
    }

    /// By what everybody has heard.
    int FindWinner() const {
        if (match->Ground().IsEverybodyForHimself()) return kNoTeam;
        if (hasGivenUp) return isAnybodyThere ? 0 : kNoTeam;
        if (description.room.gameType == kGameTypeGhostInjection) return kNoTeam;  // who is killed changes sides
        if (description.room.gameType == kGameTypeAI2) return hasCoreFallen || !isAnybodyThere ? 0 : 1;
        const bool isAboutKills = IsOneOf(description.room.winType, kWinByKills, kWinByTime);
        auto points = isAboutKills ? kills : rounds;
        for (int slot = 0; isAboutKills && slot < kMaxPlayers; ++slot)
            points[TeamOfSlot(slot)] += 2 * reports[0].m_nTripleKills[slot];  // a broken neck counts three times
        return points[0] == points[1] ? kNoTeam : points[0] > points[1] ? 0 : 1;
    }

    /// What the match's report and those of the leavers say is what everybody has heard.
    void ExpectDeeds(const GameEndImage& report) {
        std::array<Deeds, kMaxPlayers> told;
        for (int slot = 0; slot < kMaxPlayers; ++slot)
            if (report.m_nTeam[slot] != kNoTeam)  // who has left last is also in his own
                told[slot] = {report.m_nKills[slot] - 2 * report.m_nTripleKills[slot], report.m_nDeaths[slot],
                              report.m_nAssists[slot], report.m_nRoundsWon[slot]};
        for (const UserStatImage& leaver : leavers) {
            Deeds& deeds = told[slots.at(leaver.m_nUserNumber)];
            deeds.kills += leaver.m_nKills - 2 * leaver.m_nTripleKills;
            deeds.deaths += leaver.m_nDeaths;
            deeds.rounds += leaver.m_nRoundsWon;
            deeds.assists = tally.players[slots.at(leaver.m_nUserNumber)].assists;  // only the match's report has them
        }
        for (int slot = 0; slot < kMaxPlayers; ++slot) {
            Deeds heard = tally.players[slot];
            if (HasOtherKills()) heard.kills = told[slot].kills;
            if (HasOtherDeaths()) heard.deaths = told[slot].deaths;
            if (IsBotGameType(description.room.gameType)) heard.assists = told[slot].assists;  // nobody hears of bots'
            if (!CountsRoundsOfPlayers()) heard.rounds = told[slot].rounds;
            EXPECT_EQ(told[slot], heard) << slot;
        }
        if (CountsRoundsOfPlayers())
            for (const int team : {0, 1}) EXPECT_EQ(report.m_nWins[team], rounds[team]);
    }
    // Than those that clients hear of.

    bool HasOtherDeaths() const {  // infections; who falls before he dies
        return HasMutants(description.room.gameType) || description.room.gameType == kGameTypeTagging;
    }
    bool HasOtherKills() const {
        const host::Room& room = description.room;
        return HasMutants(room.gameType) || match->Ground().mapKind == kMapKindSoccer ||  // infections, goals
               IsOneOf(room.gameType, kGameTypeEscape, kGameTypeSpy,                      // escapes, tasks
                       kGameTypeGhostInjection, kGameTypeTagging,  // who changes sides; who only falls
                       kGameTypeEscapeTeamMatch);                  // the VIP is told as if he was a player
    }
    /// Elsewhere nobody's own ones are counted, or they are won otherwise.
    bool CountsRoundsOfPlayers() const {
        return description.room.winType == kWinByRounds && description.room.gameType != kGameTypeSpy &&
               IsOneOf(description.room.gameType, kGameTypeTeamMatch, kGameTypeGhostMatch, kGameTypeOneWay,
                       kGameTypeMoneyMatch, kGameTypeLightTeamMatch, kGameTypeSuperSoldierTM, kGameTypeBotTeamMatch);
    }

    /// In defence matches, whoever has no life left leaves.
    bool IsAnybodyThere() const {
        return std::ranges::any_of(match->Ground().players, [this](const auto& player) {
            return player->IsInside() && player->Slot() != observer;
        });
    }

    std::uint32_t frame = 0;
    std::uint32_t loaded = 0;  ///< second
    host::MadeUpPlayer* loader = nullptr;
    int observer = -1, computer = -1;  ///< their slots
    int tooLate = -1;                  ///< for a race
    std::map<int, host::RoomUser>::node_type late;
    bool hasRoundEnded = false, hasGivenUp = false, hasCoreFallen = false, isAnybodyThere = true;
    bool isDecided = false;
    std::array<int, 2> rounds{}, kills{};  ///< of each team
    Tally tally;
    std::map<int, int> slots;  ///< by user number
    std::array<bool, kMaxPlayers> hasLived{};
    std::array<bool, std::size(kBurdens)> hasLeft{};
};

TEST_P(AllSorts, EndOnceWithTheRightWinner) {
    Begin();
    while (reports.empty() && frame < kLongest * kFrames) Step();
    for (std::uint32_t i = 0; i < 3 * kFrames; ++i) Step();
    isAnybodyThere = IsAnybodyThere();
    match->End();
    engine.RunFrame();
    HearServerApp();
    ASSERT_EQ(reports.size(), 1u) << LastLines(story);
    EXPECT_TRUE(match->WentWell()) << LastLines(story);
    if (observer < 0) return;

    const GameEndImage& report = reports[0];
    ExpectDeeds(report);
    const bool namesOutcome = description.room.gameType == kGameTypeAI3;  // and nobody else
    EXPECT_EQ(namesOutcome ? report.m_nOutcome : report.m_nWinner, FindWinner()) << LastLines(story);
    if (description.room.gameType == kGameTypeCaptainMatch) return;  // where two fight, and he is a reserve
    for (const auto& player : match->Ground().players)
        EXPECT_TRUE(hasLived[player->Slot()] != IsOneOf(player->Slot(), observer, tooLate) || hasGivenUp)
            << player->Who().name;
    EXPECT_EQ(report.m_nEP[observer], 0);
    EXPECT_EQ(report.m_nGP[observer], 0);
    EXPECT_EQ(report.m_nBasicEP[observer], 0);
    EXPECT_EQ(report.m_nKills[observer], 0);
    EXPECT_EQ(report.m_nRoundsWon[observer], 0);
    EXPECT_EQ(report.m_nRoundsSurvived[observer], 0);
}
INSTANTIATE_TEST_SUITE_P(Matches, AllSorts, testing::ValuesIn(AllSorts::ListSample()), AllSorts::NameOfSample);

}  // namespace
