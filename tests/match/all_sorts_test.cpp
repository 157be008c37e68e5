// Each match of the sample with people of all sorts: one only watches, one is a computer player, one loads for a long
// time, one comes when the first round is over, and whoever carries something leaves with it.
#include "equipment/explosive.h"
#include "equipment/special_weapons.h"
#include "modes/kings/kings.h"
#include "modes/team/captain_match.h"
#include "modes/team/spy.h"
#include "protocol/player.h"
#include "protocol/presence.h"
#include "protocol/round.h"
#include "rules/participants.h"
#include "tests/match/match_player.h"

namespace {

constexpr std::uint32_t kFrames = 30;  // in a second
constexpr std::uint32_t kLoading = 40, kLatest = 60, kPatience = 150, kLongest = 900;  // seconds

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

int TeamOf(int slot) { return slot / (kMaxPlayers / 2); }

struct AllSorts : MatchPlayer, testing::WithParamInterface<std::string> {
    using Users = std::map<int, host::RoomUser>;

    /// Beside somebody, or in his place.
    int FindPlace(int somebody) const {
        int slot = TeamOf(somebody) * kMaxPlayers / 2;
        const int end = slot + kMaxPlayers / 2;
        while (slot < end && description.room.users.contains(slot)) ++slot;
        return slot < end ? slot : somebody;
    }
    void Mix() {
        Users& users = description.room.users;
        if (std::ranges::count(users, false, [](const auto& user) { return user.second.isComputer; }) < 2) return;
        const int last = users.rbegin()->first;
        observer = FindPlace(std::prev(users.end(), 2)->first);
        users[observer] = {
            .id = "observer", .number = 2001, .team = users[last].team, .isObserver = true, .character = 1};
        computer = FindPlace(users.begin()->first);
        users[computer] = {
            .team = static_cast<std::int8_t>(TeamOf(computer)), .isComputer = true, .character = 1, .weapons = {101}};
        late = users.extract(last);
    }

    void Step() {
        SRand(++frame + Seed());  // rounds begin with the time of day
        SeedRandom(frame + Seed());
        engine.RunFrame(1.0f / kFrames);
        HearServerApp();
        for (const SentMessage& message : engine.sent.messages)
            if (message.to == SentMessage::To::AllClients) HearEverybody(message.Reader());
        match->Update(1.0f / kFrames);
        for (const auto& player : match->Ground().players) hasLived[player->Slot()] |= player->IsAlive();
        if (frame % kFrames == 0) ComeAndGo();
    }

    void HearEverybody(MessageReader message) {
        const std::uint32_t number = message.ReadBits(16);
        if (number == MSG_SC_PLAYERDIE || number == MSG_SC_PLAYERNODIE) {
            const auto death = host::Read<GAMEPROTO_SC_PLAYERDIE>(message);
            if (IsSlot(death.m_nAttacker) && IsSlot(death.m_nVictim)) ++kills[1 - TeamOf(death.m_nVictim)];
        } else if (number == MSG_SC_ROUNDEND) {
            const int winner = host::Read<GAMEPROTO_SC_ROUNDEND>(message).m_nWinner;
            ++ended;
            if (winner > 1) return;
            ++rounds[winner];
            if (!IsWonByTheLiving() || g_pExplosive->m_nState >= BombState::Defused) return;
            const auto countLiving = [](int team) {
                return CountPlayers(IsLiving, [=](const CCharacter& one) { return TeamOf(one.tCharacterIndex) == team; });
            };
            EXPECT_TRUE(countLiving(winner) > 0 || countLiving(1 - winner) == 0) << "the dead have won";
        }
    }
    bool IsWonByTheLiving() const {
        return IsOneOf(description.room.gameType, kGameTypeTeamMatch, kGameTypeGhostMatch, kGameTypeOneWay,
                       kGameTypeMoneyMatch, kGameTypeLightTeamMatch, kGameTypeSpy, kGameTypeSuperSoldierTM);
    }

    void ComeAndGo() {
        if (frame == kFrames * (loaded / kFrames)) loader->Say(MSG_CS_FIRSTUPDATE, GAMEPROTO_CS_FIRSTUPDATE{});
        if (late && (ended > 0 || frame > kLatest * kFrames)) {
            const auto slot = static_cast<std::uint8_t>(late.key());
            const host::RoomUser& user = late.mapped();
            engine.ReceiveFromServerApp(host::OrderLateUser(description.room, slot, user));
            match->Add({user.id, user.id, slot, user.team});
            late = {};
        }
        ShowComputer();
        if (!match->Ground().isRoundRunning) return;
        for (const auto& player : match->Ground().players) {
            if (!player->IsAlive() || CountPlayers(IsLiving) < 3) continue;
            const CCharacter& character = *g_pCharacterMgr->GetCharacter(player->Slot());
            for (std::size_t i = 0; i < std::size(kBurdens) && player->IsInside(); ++i)
                if (!hasLeft[i] && kBurdens[i](character)) hasLeft[i] = true, player->Leave();
        }
        const int gameType = description.room.gameType;
        hasGivenUp = frame >= kPatience * kFrames && ended == 0 && !match->Ground().IsEverybodyForHimself() && !IsAIGameType(gameType) && !HasMutants(gameType);
        if (hasGivenUp)
            for (const auto& player : match->Ground().players)
                if (player->Who().team == 1 && player->Slot() != observer) player->Leave();
    }
    /// The others only fight whom they know.
    void ShowComputer() {
        const CCharacter* const character = g_pCharacterMgr->GetCharacter(computer);
        if (!character) return;
        match->Ground().ForgetMonster(character->m_hObject);
        if (IsLiving(computer)) match->Ground().monsters.push_back({character->m_hObject, TeamOf(computer)});
    }

    int FindWinner() const {
        if (match->Ground().IsEverybodyForHimself()) return kNoTeam;
        if (hasGivenUp) return 0;
        const bool isByKills = IsOneOf(description.room.winType, kWinByKills, kWinByTime);
        const auto& points = isByKills ? kills : rounds;
        return points[0] == points[1] ? kNoTeam : points[0] > points[1] ? 0 : 1;
    }

    std::uint32_t frame = 0, loaded = 0;
    host::MadeUpPlayer* loader = nullptr;
    int observer = -1, computer = -1, ended = 0;
    Users::node_type late;
    bool hasGivenUp = false;
    std::array<int, 2> rounds{}, kills{};  ///< won by each team
    std::array<bool, kMaxPlayers> hasLived{};
    std::array<bool, std::size(kBurdens)> hasLeft{};
};

TEST_P(AllSorts, EndOnceWithTheRightWinner) {
    Describe(GetParam());
    Shorten();
    Mix();
    StartServer(0);
    OrderDescribed();
    if (observer >= 0) {
        loader = &Player(match->Ground().players.size() - 2);
        while (!loader->IsInside()) Step();
        loader->Leave();  // his game crashes at once, and he loads all anew
        EXPECT_TRUE(loader->Connect());
        loaded = frame + kLoading * kFrames;
    }
    while (reports.empty() && frame < kLongest * kFrames) Step();
    std::printf("%s: time %u gave up %d late %d\n", GetParam().c_str(), frame / kFrames, hasGivenUp, !!late);
    for (const auto& p : match->Ground().players)
        if (!hasLived[p->Slot()]) std::printf("  %s has not lived\n", p->Who().name.c_str());
    for (auto& l : leavers) std::printf("  left %d ep %d gp %d\n", l.m_nUserNumber, l.m_nEP, l.m_nGP);
    for (std::uint32_t i = 0; i < 5 * kFrames; ++i) Step();
    match->End();
    engine.RunFrame();
    HearServerApp();
    ASSERT_EQ(reports.size(), 1u) << testing::PrintToString(story);
    EXPECT_TRUE(match->WentWell()) << testing::PrintToString(story);
    const GameEndImage& report = reports[0];
    if (observer < 0) return;
    EXPECT_EQ(report.m_nWinner, FindWinner()) << testing::PrintToString(story);
    if (description.room.gameType == kGameTypeCaptainMatch) return;  // he is a reserve
    EXPECT_FALSE(hasLived[observer]);
    EXPECT_EQ(report.m_nEP[observer], 0);
    EXPECT_EQ(report.m_nGP[observer], 0);
    EXPECT_EQ(report.m_nBasicEP[observer], 0);
    EXPECT_EQ(report.m_nRoundsWon[observer], 0);
    EXPECT_EQ(report.m_nRoundsSurvived[observer], 0);
    EXPECT_EQ(report.m_nKills[observer], 0);
}
INSTANTIATE_TEST_SUITE_P(Matches, AllSorts, testing::ValuesIn(AllSorts::ListSample()), AllSorts::NameOfSample);

}  // namespace
