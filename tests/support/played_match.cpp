/*
 * Plays a match inside the test's own process: the server is stepped by hand, and clients answer
 * from the log of what it sent. Begin prepares the room, level and clients, then OrderMatch and
 * EnterRound bring them into a running round; Move takes the same two steps again after a
 * handover. Time passes only through Run, which lets Listen pass on new messages after each frame.
 * The log and the mark m_nHeard belong together, so whatever clears the one has to reset the
 * other.
 */
#include "tests/support/played_match.h"

#include "character/character_mgr.h"
#include "data/map_bute.h"
#include "host/mode_play.h"
#include "nav/hard_file_names.h"
#include "player/player_obj.h"
#include "protocol/fire.h"
#include "protocol/round.h"
#include "protocol/running_game.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/random.h"
#include "tests/support/packed_tables.h"
#include "tests/support/reports.h"

#include <stdexcept>
#include <string>

namespace {

constexpr float kFrame = 1.0f / 60;
constexpr float kLongestWait = 40;  // seconds until a round runs, and from its end to the report

/// Two sides 20 m apart, with 16 places each.
std::string MakeField(std::string_view objects) {
    std::string level = "surface 1\nbox -2000 -50 -2000  2000 0 2000\n";
    // Neighbouring numbers face each other: 0 and 1 share x = -1500 at z = -1000 and 1000, and 31
    // ends the second row at x = 1500.
    for (int i = 0; i < 2 * kMaxPlayers; ++i)
        level += "GameStartPoint\n Name GameStartPoint" + std::to_string(i) + "\n Pos " +
                 std::to_string(i / 2 * 200 - 1500) + " 90 " + (i % 2 ? "1000" : "-1000") + "\n";
    return level + std::string(objects);
}

}  // namespace

std::size_t MatchClient::CountHeard(std::uint32_t number) const {
    return FindHeard(m_Ground.engine, Client(), number).size();
}

// The client itself names the hit, its point and its damage, so no aiming is needed. Damage is
// sent in 16 bits; anything above 65535 would wrap.
void MatchClient::Shoot(const MatchClient& target, int damage, std::uint32_t node) {
    GAMEPROTO_CS_CLIENTFIRE fire = Aim(1);
    fire.m_bKnifeAttack = Character().GetCurrentWeaponSlot() == kTargetSlotMelee;
    fire.m_Bullets[0].m_nHitCount = 1;
    fire.m_Bullets[0].m_Hits[0] = {.m_vPoint = target.Middle(),
                                   .m_vDirection = fire.m_vDirection,
                                   .m_hObject = target.Object(),
                                   .m_nDamage = static_cast<std::uint16_t>(damage),
                                   .m_nHitNode = node};
    Say(MSG_CS_CLIENTFIRE, fire);
}

void MatchClient::ShootObject(HOBJECT target, int damage, std::uint32_t node) {
    GAMEPROTO_CS_CLIENTFIRE fire = Aim(1);
    // A point 100 units ahead of the eyes serves for plain objects; for a character it is replaced
    // by his position.
    LTVector point = Eyes() + fire.m_vDirection * 100;
    if (g_pCharacterMgr->GetCharacterByHandle(target)) g_pServer->GetPosition(target, point);
    fire.m_Bullets[0].m_nHitCount = 1;
    fire.m_Bullets[0].m_Hits[0] = {.m_vPoint = point,
                                   .m_vDirection = fire.m_vDirection,
                                   .m_hObject = target,
                                   .m_nDamage = static_cast<std::uint16_t>(damage),
                                   .m_nHitNode = node};
    Say(MSG_CS_CLIENTFIRE, fire);
}

void MatchClient::AskForRope(bool start) {
    Say(MSG_CS_RAPPEL_INTERACTIVE_REQ, GAMEPROTO_CS_RAPPEL_INTERACTIVE_REQ{.m_nPlayer = Slot(), .m_bStart = start});
}

void MatchClient::AskForAmmunition(bool isDone) {
    MessageWriter request = Pack(MSG_CS_USEAMMOSUPPLYSITE_REQ);
    request.WriteBits(isDone, 1);
    Say(request);
}

void MatchClient::Command(std::string_view line) { Say(MSG_CS_CHEAT_CODE, GAMEPROTO_CS_CHEAT_CODE{.m_Command = line}); }

// He must have a character already; one that is no CPlayerObj makes the cast throw std::bad_cast.
CPlayerObj& MatchClient::Character() const { return dynamic_cast<CPlayerObj&>(*g_pCharacterMgr->GetCharacter(Slot())); }

PlayedMatch::PlayedMatch() {
    engine.SetDataFolders({PackedTables(), "sample"});
    engine.SetTableFolder("sample/tables");
    m_Ground.tell = [](std::string_view) {};
}

// The engine belongs to the base class, so it still exists while the players leave.
PlayedMatch::~PlayedMatch() {
    for (const auto& player : m_Ground.players) player->Leave();
}

void PlayedMatch::Begin(host::Room ordered, std::string_view objects, int map) {
    room = std::move(ordered);
    if (room.users.empty()) room.users = Users({0, 1, 8, 9});
    // Gaps are filled from the slot: an unnamed user in slot 8 becomes "player8" with number 108.
    // The team always follows the slot, whatever the test has ordered.
    for (auto& [slot, user] : room.users) {
        if (user.id.empty()) user.id = "player" + std::to_string(slot);
        if (user.number == -1) user.number = 100 + slot;
        user.team = static_cast<std::int8_t>(TeamOfSlot(slot));
    }
    const auto gameType = static_cast<std::uint8_t>(room.gameType);
    ASSERT_EQ(engine.Start(gameType), StartResult::Ok);
    const ModuleLink module = LinkModule(&SetMasterDatabase, &ObjectDLLSetup);
    // Without a map, the number of the game type serves as the map's number.
    if (map == 0) map = room.gameType;
    const MapBute* const mapRow = GetMapBute(map);
    if (!mapRow) throw std::runtime_error("There is no map " + std::to_string(map) + " in sample/butes/bf009-maps.txt");
    // A copy, because the hard form's name is made in place.
    std::string level(mapRow->MapFileName.View());
    if (subType != 0) MakeHardDatFileName(level);
    // The made-up field takes the name of the map's own file, and must be known before OrderMatch
    // orders that map.
    engine.SetLevel(level, host::ParseLevel(MakeField(objects), "test", module.classes));
    m_nMap = static_cast<std::int16_t>(map);
    m_Ground.gameType = room.gameType;
    m_Ground.mode = std::make_unique<host::ModePlay>(m_Ground);
    for (const auto& [slot, user] : room.users)
        if (!user.isComputer)
            m_Ground.players.push_back(std::make_unique<MatchClient>(
                m_Ground, host::Person{user.id, user.id, static_cast<std::uint8_t>(slot), user.team}));
    OrderMatch();
    EnterRound();
    // Tests begin with an empty log, without the traffic of entering.
    ForgetMessages();
}

void PlayedMatch::OrderMatch() {
    ASSERT_EQ(engine.ReceiveFromServerApp(host::OrderMap(m_nMap, static_cast<std::uint8_t>(room.gameType),
                                                         {.subType = static_cast<std::uint8_t>(subType)})),
              0u);
    // Both random sources start from the same seed before each room order, so that a match can be
    // repeated.
    SRand(1);
    SeedRandom(1);
    engine.ReceiveFromServerApp(host::OrderRoom(room));
}

// Whoever is inside already is passed over, which lets Move bring one player in early. Those in
// `loading` only connect, and those in `away` do nothing; the wait counts on neither.
void PlayedMatch::EnterRound() {
    for (const auto& player : m_Ground.players)
        if (!away.contains(player->Slot()) && !player->IsInside())
            ASSERT_TRUE(loading.contains(player->Slot()) ? player->Connect() : player->Enter());
    const auto isReady = [&] {
        return m_Ground.isRoundRunning && std::ranges::all_of(m_Ground.players, [&](const auto& player) {
                   return player->IsAlive() || loading.contains(player->Slot()) || away.contains(player->Slot()) ||
                          room.users.at(player->Slot()).isObserver ||
                          room.gameType == kGameTypeCaptainMatch;  // where two fight and the others wait
               });
    };
    for (float waited = 0; waited < kLongestWait && !isReady(); waited += kFrame) Run(kFrame);
    ASSERT_TRUE(isReady()) << "the round doesn't begin";
}

void PlayedMatch::Move() {
    // Older messages go first, so that the one running-game state heard below is the answer to the
    // handover.
    ForgetMessages();
    engine.ReceiveFromServerApp(host::OrderHandOver());
    auto state = HeardOnce<GAMEPROTO_SC_GAME_RUNNING_INFO>({}, MSG_SC_GAME_RUNNING_INFO);
    for (const auto& player : m_Ground.players) {
        state.m_Match.tSlot[player->Slot()].position = player->Middle();  // as the clients know it
        player->Leave();
    }
    engine.EndWorld();
    ForgetMessages();
    // Listen clears this flag only at a round's end. Left set, it could make EnterRound take the
    // old round for the new one.
    m_Ground.isRoundRunning = false;
    OrderMatch();
    MessageWriter order = host::OrderResumption();
    // The saved state follows directly behind the order's own header, in the same message.
    state.Write(order);
    engine.ReceiveFromServerApp(order);
    // The first player enters whatever `loading` and `away` say; the second that follows is his
    // lead over the others.
    ASSERT_TRUE(m_Ground.players.front()->Enter());
    Run(1);
    EnterRound();
}

// A slot that is named twice still gives one user.
std::map<int, host::RoomUser> PlayedMatch::Users(std::initializer_list<int> slots) {
    std::map<int, host::RoomUser> users;
    for (const int slot : slots) users[slot] = {.character = 1, .weapons = {101, 108, 110, 112}};
    return users;
}

void PlayedMatch::Kill(MatchClient& killer, MatchClient& victim) {
    // At most 15 shots, 0.2 seconds apart: with 100 health and full damage, the fourth is deadly.
    // The pause gives the server frames in which to act on each.
    for (int shots = 0; shots < 15 && victim.Character().m_bAlive; ++shots) killer.Shoot(victim, 30), Run(0.2f);
    ASSERT_FALSE(victim.Character().m_bAlive) << victim.Who().name;
}

void PlayedMatch::Run(float seconds) {
    // Half a frame of tolerance keeps rounding errors from adding a frame: 0.2 seconds are 12
    // frames, not 13. Less than half a frame runs nothing.
    for (; seconds > kFrame / 2; seconds -= kFrame) {
        engine.RunFrame(kFrame);
        Listen();
    }
}

// The condition is asked before each step of 0.1 seconds and once more at the end, so it must bear
// being asked repeatedly.
void PlayedMatch::RunUntil(const std::function<bool()>& isDone, float seconds, std::source_location where) {
    for (float time = 0; time < seconds && !isDone(); time += 0.1f) Run(0.1f);
    ASSERT_TRUE(isDone()) << "awaited in " << where.file_name() << ":" << where.line();
}

/// Clients answer at once; what the server says then is heard next time.
void PlayedMatch::Listen() {
    const std::vector<SentMessage>& sent = engine.sent.messages;
    // A log shorter than the mark has been cleared meanwhile, so hearing starts from its
    // beginning.
    if (m_nHeard > sent.size()) m_nHeard = 0;
    // A copy, since answers given in the loop can make the log grow and move its messages.
    const std::vector<SentMessage> news(sent.begin() + static_cast<std::ptrdiff_t>(m_nHeard), sent.end());
    m_nHeard = sent.size();
    for (const SentMessage& message : news) {
        if (message.to != SentMessage::To::Client && message.to != SentMessage::To::AllClients) continue;
        MessageReader reader = message.Reader();
        const std::uint32_t number = reader.ReadBits(16);
        if (number == MSG_SC_ROUNDEND) m_Ground.isRoundRunning = false;
        // A message that names no client is for everybody inside.
        for (const auto& player : m_Ground.players)
            if (player->IsInside() && (!message.client || message.client == player->Client()))
                player->Hear(number, reader);
    }
}

// Listens until no answer brings further messages, and only then clears; otherwise clients would
// miss what they still have to answer.
void PlayedMatch::ForgetMessages() {
    while (m_nHeard != engine.sent.messages.size()) Listen();
    MatchFixture::ForgetMessages();
    // The check in Listen wouldn't notice a cleared log that has grown past the old mark again.
    m_nHeard = 0;
}

GameEndImage PlayedMatch::RunToReport() {
    const auto isReport = [](const SentMessage& message) { return IsNotice(message, AppNotice::MatchReport); };
    const auto& sent = engine.sent.messages;
    for (float waited = 0; waited < kLongestWait && std::ranges::none_of(sent, isReport); waited += 1) Run(1);
    // One more second, in which a surplus report would show up in the count.
    Run(1);
    EXPECT_EQ(std::ranges::count_if(sent, isReport), 1);
    GameEndImage report;
    if (const auto found = std::ranges::find_if(sent, isReport); found != sent.end()) {
        MessageReader reader = found->Reader();
        // Skips the notice's number, the 8 bits that IsNotice compares; the rest is the plain
        // image of the record.
        reader.ReadBits(8);
        reader.ReadRaw(&report, sizeof report * 8);
    }
    return report;
}

// The cast holds because Begin fills the players with MatchClients only. Slots of bots have none,
// so they can't be asked for here.
MatchClient& PlayedMatch::At(int slot) const {
    return static_cast<MatchClient&>(const_cast<host::MadeUpPlayer&>(*m_Ground.InSlot(slot)));
}
