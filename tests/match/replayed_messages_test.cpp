// Matches of the sample in which two clients say again what the others have said: in their own name or in somebody
// else's, with extreme numbers, damaged, and at any time. One of them plays, the other one only watches. The sanitizers
// see what the server makes of it; here stands that nobody else is worse off. Some matches for a moment, or all of them
// to their end:
//
//     REPLAY_ALL=1 MATCH_SEED=7 ./test '*Replayed*'
#include "ai/manager/object_manager.h"
#include "ai/server_object_base.h"
#include "equipment/explosive.h"
#include "modes/arcade/big_head.h"
#include "player/player_obj.h"
#include "rules/round_mgr.h"
#include "tests/match/match_player.h"
#include "tests/support/hostile_messages.h"

#include <bitset>

namespace {

constexpr float kFrames = 30;  // in a second, like the next one
constexpr float kShort = 12, kLongest = 3600;
constexpr int kMessages = 2;          // of each attacker in a frame
constexpr double kMostExpensive = 1;  // seconds of a slow build

/// What clients have said: of each kind the newest.
class Recording {
public:
    void Add(MessageReader message) {
        message.Rewind();
        Letter letter{std::vector<std::byte>((message.BitCount() + 7) / 8), message.BitCount()};
        message.ReadRaw(letter.bytes.data(), letter.bits);
        message.Rewind();
        std::vector<Letter>& kind = m_Kinds[message.ReadBits(16)];
        if (kind.size() < kMost)
            kind.push_back(std::move(letter));
        else
            kind[m_nReplaced++ % kMost] = std::move(letter);
    }
    bool IsEmpty() const { return m_Kinds.empty(); }
    MessageReader Draw(HostileMessages& random) const {
        const auto kind = std::next(m_Kinds.begin(), random.Below(static_cast<std::uint32_t>(m_Kinds.size())));
        const Letter& letter = random.OneOf(kind->second);
        return {letter.bytes.data(), letter.bits};
    }

private:
    static constexpr std::size_t kMost = 40;
    struct Letter {
        std::vector<std::byte> bytes;
        std::size_t bits = 0;
    };
    std::map<std::uint32_t, std::vector<Letter>> m_Kinds;
    std::size_t m_nReplaced = 0;
};

/// What somebody would notice at once.
struct Standing {
    bool isAlive = false, isBeingKicked = false;
    bool isInShowTime = false;  ///< with a melee weapon of the mode; a kill can begin it
    int health = 0, money = 0;
    std::array<std::uint16_t, kWeaponSlots> weapons{};
};
using Standings = std::map<int, Standing>;  // by slot; monsters come behind the players, and the match before them
constexpr int kMatch = -1;

struct Replayed : MatchPlayer, testing::WithParamInterface<std::string> {
    static bool IsLong() { return Setting("REPLAY_ALL", 0) != 0; }
    static std::vector<std::string> ListMatches() {
        if (IsLong()) return ListSample();
        return {"bots-kills", "broken-station", "money", "parasites"};
    }

    void Begin() {
        Describe(GetParam());
        Shorten();
        std::map<int, host::RoomUser>& users = description.room.users;
        std::vector<int> people;
        for (const auto& [slot, user] : users)
            if (!user.isComputer) people.push_back(slot);
        attackers = {messages.OneOf(people)};
        if (people.size() > 1) {
            watcher = FindPlace(people.front() == attackers[0] ? people.back() : people.front());
            users[watcher] = {.id = "watcher", .number = 2001, .isObserver = true, .character = 1};
            users[watcher].team = static_cast<std::int8_t>(TeamOfSlot(watcher));
            attackers.push_back(watcher);
        }
        StartServer(0);
        OrderDescribed();
        engine.onClientMessage = [this](HCLIENT, MessageReader message) {
            if (!isAttacking) recording.Add(message);
        };
    }

    void Step() {
        SRand(++frame + Seed());
        SeedRandom(frame + Seed());
        const double start = CpuSeconds();
        engine.RunFrame(1 / kFrames);
        EXPECT_LT(CpuSeconds() - start, kMostExpensive);
        for (int i = 0; i < kMessages * static_cast<int>(attackers.size()); ++i)
            Attack(attackers[i % attackers.size()]);
        HearServerApp();
        match->Update(1 / kFrames);
        for (const int slot : attackers)
            if (host::MadeUpPlayer& attacker = InSlot(slot); !attacker.IsInside() && hasEntered.test(slot))
                messages.Below(2) == 0 ? attacker.Enter() : attacker.Connect();
    }

    void Attack(int slot) {
        const host::MadeUpPlayer& attacker = InSlot(slot);
        if (!attacker.IsInside() || attacker.WasThrownOut()) return;
        hasEntered.set(slot);
        const HostileSender known = GetKnowledge(static_cast<std::uint8_t>(slot));
        const MessageReader message =
            messages.Below(3) == 0 ? messages.Next(known) : messages.Repeat(recording.Draw(messages), known);
        const Standings before = LookAround();
        const double start = CpuSeconds();
        isAttacking = true;
        engine.ReceiveFromClient(attacker.Client(), message);
        isAttacking = false;
        SCOPED_TRACE(GetMessageName(messages.LastNumber()));
        EXPECT_LT(CpuSeconds() - start, kMostExpensive);
        if (slot == watcher)
            ExpectNoChange(before);
        else
            ExpectNoRobbery(before);
        if (auto* const player = dynamic_cast<CPlayerObj*>(g_pCharacterMgr->GetCharacter(slot))) {
            player->m_nLastSequence = static_cast<std::uint8_t>(known.sequence - 1);  // his client counts on from there
            if (messages.Below(1000) != 0) player->m_fKickTimer = 0;                  // mostly nobody notices him
        }
    }

    /// He who plays may hurt others. But whoever lives keeps what he has.
    void ExpectNoRobbery(const Standings& before) const {
        const Standings now = LookAround();
        for (const auto& [slot, then] : before) {
            const auto found = now.find(slot);
            if (found == now.end() || !found->second.isAlive || slot == kMatch) continue;
            EXPECT_EQ(found->second.isBeingKicked, then.isBeingKicked) << slot;
            if (found->second.isInShowTime == then.isInShowTime) EXPECT_EQ(found->second.weapons, then.weapons) << slot;
            EXPECT_GE(found->second.money, then.money) << slot;
        }
    }

    /// Whatever he says who only watches.
    void ExpectNoChange(const Standings& before) const {
        const Standings now = LookAround();
        EXPECT_EQ(now.size(), before.size());
        for (const auto& [slot, then] : before) {
            const auto found = now.find(slot);
            ASSERT_NE(found, now.end()) << slot;
            EXPECT_EQ(found->second.isAlive, then.isAlive) << slot;
            EXPECT_EQ(found->second.health, then.health) << slot;
            EXPECT_EQ(found->second.isBeingKicked, then.isBeingKicked) << slot;
            EXPECT_EQ(found->second.weapons, then.weapons) << slot;
            EXPECT_EQ(found->second.money, then.money) << slot;
        }
    }

    /// At everybody but the attackers.
    Standings LookAround() const {
        Standings standings;
        for (int slot = 0; slot < kMaxPlayers; ++slot) {
            const CCharacter* const character = g_pCharacterMgr->GetCharacter(slot);
            if (!character || std::ranges::count(attackers, slot) > 0) continue;
            Standing& standing = standings[slot];
            standing = {
                .isAlive = character->m_bAlive, .health = character->m_nHealth, .money = character->m_nGameMoney};
            if (const auto* const player = dynamic_cast<const CPlayerObj*>(character)) {
                standing.isBeingKicked = player->IsBeingKicked();
                standing.isInShowTime = IsTeamInShowTime(player);
            }
            for (int i = 0; i < kWeaponSlots; ++i) standing.weapons[i] = character->GetWeaponSlotItem(i);
        }
        const CRoundTeamTable& teams = g_pRoundMgr->m_TeamTable;
        standings[kMatch] = {.isAlive = g_pRoundMgr->m_bRoundStarted,
                             .health = static_cast<int>(g_pExplosive->m_nState),
                             .money = teams.GetRoundWins(0) + 1000 * teams.GetRoundWins(1)};
        if (g_pAIServerObjectManager)
            for (const auto& [index, monster] : g_pAIServerObjectManager->m_mapAIObjects)
                standings[kMaxPlayers + index] = {.isAlive = monster->m_bAlive, .health = monster->m_nHealth};
        return standings;
    }

    host::MadeUpPlayer& InSlot(int slot) const {
        return const_cast<host::MadeUpPlayer&>(*match->Ground().InSlot(slot));
    }

    HostileMessages messages{Seed()};
    Recording recording;
    std::vector<int> attackers;  ///< their slots
    int watcher = -1;            ///< one of them
    std::bitset<kMaxPlayers> hasEntered;
    bool isAttacking = false;
    std::uint32_t frame = 0;
};

TEST_P(Replayed, MessagesDoNobodyElseHarm) {
    Begin();
    const float seconds = IsLong() ? kLongest : kShort;
    while (reports.empty() && static_cast<float>(frame) < seconds * kFrames && !HasFailure()) Step();
    for (int i = 0; i < 3 * kFrames; ++i) Step();
    for (const auto& player : match->Ground().players)
        EXPECT_TRUE(player->IsInside() || std::ranges::count(attackers, player->Slot()) > 0) << player->Who().name;
    EXPECT_EQ(reports.size(), IsLong() ? 1u : 0u) << LastLines(story);
    match->End();
}
INSTANTIATE_TEST_SUITE_P(Matches, Replayed, testing::ValuesIn(Replayed::ListMatches()), Replayed::NameOfSample);

}  // namespace
