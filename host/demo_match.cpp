/*
 * Plays a match with made-up players against the server module and tells its course in lines of
 * text. OrderMatch has to come first, as it orders the map and the room and gives the people to
 * play; MakePlayground gathers what a DemoMatch then shares with its players and its mode. Each
 * Update lets the messages that the engine has collected be heard, and then lets the players act,
 * whose answers are heard in the next Update. The score is kept here from those messages, while
 * the final table comes from the reports that the server sends to its server app.
 */
#include "host/demo_match.h"

#include "character/damage_types.h"
#include "host/headless_engine.h"
#include "host/match_file.h"
#include "host/server_app.h"
#include "host/walking_map.h"
#include "protocol/damage.h"
#include "protocol/game_end.h"
#include "protocol/match_notices.h"
#include "protocol/player.h"
#include "protocol/round.h"
#include "protocol/server_app.h"
#include "protocol/throwing.h"
#include "protocol/user_stat.h"

#include <malloc.h>

#include <algorithm>
#include <cstdio>

namespace host {

namespace {

// The players enter one after another, by their place in the list: the first at 0, the third at
// 0.4 seconds.
constexpr double kJoinInterval = 0.2;  // seconds
constexpr double kFuse = 2.5;
constexpr std::size_t kMessagesOfFrame = 400;
constexpr int kHeapRoom = 1'500'000;  // bytes; matches take up to a million

/// The system hands out memory page by page, and each new page would stop a frame for longer than a player costs. What
/// the match will need is fetched before it begins, and freed memory is kept.
void FetchMemory() {
    constexpr std::size_t kBlock = 50'000;  // the compiler would leave out a single piece that nobody reads
    // With these two limits the heap gives nothing back before 6,000,000 bytes lie free at its
    // end, and pieces below 1,500,000 bytes come from the heap instead of getting a mapping of
    // their own, which would be returned when freed.
    mallopt(M_TRIM_THRESHOLD, 4 * kHeapRoom);
    mallopt(M_MMAP_THRESHOLD, kHeapRoom);
    // 30 blocks of 50,000 bytes. The vectors fill them with zeros, and this writing is what makes
    // the system supply the pages. The blocks are freed on return, but their pages stay with the
    // heap.
    const std::vector<std::vector<std::byte>> room(kHeapRoom / kBlock, std::vector<std::byte>(kBlock));
}

std::string Format(const char* format, auto... values) {
    char text[200];
    // Longer texts are cut after 199 characters.
    std::snprintf(text, sizeof text, format, values...);
    return text;
}

std::string Capital(std::string text) {
    if (!text.empty() && text.front() >= 'a' && text.front() <= 'z')
        text.front() = static_cast<char>(text.front() - 'a' + 'A');
    return text;
}

// Decides what the score means: where this is true, deaths add to it and the ends of rounds don't.
bool CountsKills(const Room& room) {
    if (room.gameType == kGameTypeLimitedWeapons) return room.winType != 0;
    return HasTrait(room.gameType, kScoresTeamKills);
}

/// Whoever has won. Where some become mutants, the sides have nothing to do with the teams of the match file.
std::string NameWinner(int gameType, int winner) {
    if (IsAIGameType(gameType) && winner == 0) return "The monsters have won";
    if (!HasMutants(gameType)) return Format("Team %d has won", winner);
    return winner == 0 ? "The mutants have won" : "The soldiers have won";
}

/// Each player is reported when he leaves. The report of a match that everybody has left knows the computer players.
void TakeResults(const SentMessage& message, int leaver, GameEndImage& results) {
    if (message.to != SentMessage::To::ServerApp) return;
    MessageReader reader = message.Reader();
    const auto notice = static_cast<AppNotice>(reader.ReadBits(8));
    if (notice == AppNotice::UserReport) {
        UserStatImage user;
        reader.ReadRaw(&user, sizeof user * 8);
        results.m_nUserNumber[leaver] = user.m_nUserNumber;
        results.m_nTeam[leaver] = user.m_nTeam;
        results.m_nKills[leaver] = user.m_nKills;
        results.m_nDeaths[leaver] = user.m_nDeaths;
        // Adds to what is there, so the results have to start at zero, as those that End makes do.
        for (const std::uint16_t kills : user.m_nGroupHeadKills) results.m_nHeadKills[leaver] += kills;
        results.m_nEP[leaver] = static_cast<std::int16_t>(user.m_nEP);
    } else if (notice == AppNotice::MatchReport) {
        const auto match = std::make_unique<GameEndImage>();
        reader.ReadRaw(match.get(), sizeof *match * 8);
        for (int slot = 0; slot < kMaxPlayers; ++slot) {
            // Who has reported for himself keeps those numbers. The report of the match fills only
            // slots that still have the -1 that End has put there.
            if (results.m_nUserNumber[slot] != -1) continue;
            results.m_nUserNumber[slot] = match->m_nUserNumber[slot];
            results.m_nTeam[slot] = match->m_nTeam[slot];
            results.m_nKills[slot] = match->m_nKills[slot];
            results.m_nDeaths[slot] = match->m_nDeaths[slot];
            results.m_nHeadKills[slot] = match->m_nHeadKills[slot];
            results.m_nEP[slot] = match->m_nEP[slot];
        }
    }
}

}  // namespace

std::vector<Person> OrderMatch(HeadlessEngine& engine, const MatchDescription& match) {
    std::vector<Person> people;
    engine.sent.isOn = true;  // clients also hear what the level says of its objects
    const auto gameType = static_cast<std::uint8_t>(match.room.gameType);
    // Without its map there is no match: the room isn't ordered, and the empty list tells the
    // caller.
    if (engine.ReceiveFromServerApp(OrderMap(match.map, gameType, match.mapOptions)) != 0) return people;
    engine.ReceiveFromServerApp(OrderRoom(match.room));
    if (match.minimumPlayers) engine.ReceiveFromServerApp(OrderMinimumPlayers(*match.minimumPlayers));
    // Computer players get no made-up player, so the list can be empty even when the map was
    // taken.
    for (const auto& [slot, user] : match.room.users)
        if (!user.isComputer)
            people.push_back({user.id, user.id, static_cast<std::uint8_t>(slot), user.team, user.weapons.empty()});
    return people;
}

// The mode is still missing in what this returns. DemoMatch makes it when the playground has moved
// into its member.
Playground MakePlayground(HeadlessEngine& engine, const std::filesystem::path& sample, const MatchDescription& match,
                          std::function<void(std::string_view)> tell) {
    return {.engine = engine,
            .weapons = ReadClientWeapons(sample),
            .monsterNames = IsAIGameType(match.room.gameType) ? ReadMonsterNames(sample) : std::map<int, std::string>(),
            .gameType = match.room.gameType,
            .mapKind = ReadMapKind(sample, match.map),
            .countsKills = CountsKills(match.room),
            .tell = std::move(tell)};
}

DemoMatch::DemoMatch(Playground ground, const std::vector<Person>& players) : m_Ground(std::move(ground)) {
    // Has to come before HearOfTheWorld, which already hands messages to the mode.
    m_Ground.mode = ModeEntry::MakeFor(m_Ground);
    // Both lists get room for a busy frame now, or the frames of the module would pay for it when they grow. More would
    // only push out of the cache what the first frame needs.
    for (std::vector<SentMessage>* const list : {&m_Heard, &m_Ground.engine.sent.messages}) {
        const std::size_t sent = list->size();
        // Growing and shrinking again keeps the messages that are there, while the capacity stays.
        // Both lists need it because Listen swaps them.
        list->resize(sent + kMessagesOfFrame);
        list->resize(sent);
    }
    FetchMemory();
    HearOfTheWorld();
    for (const Person& person : players) Add(person);
}

void DemoMatch::Add(const Person& person) {
    // The player is only put on the list here. Update lets him enter when his turn comes.
    m_Ground.players.push_back(std::make_unique<MadeUpPlayer>(m_Ground, person));
}

std::string DemoMatch::Score() const { return Format("%d : %d", m_nScore[0], m_nScore[1]); }

void DemoMatch::Update(float seconds) {
    m_fTime += seconds;
    // The order within a frame matters: what is on the line is delivered first, then the server's
    // messages are heard, and only then do players act on them.
    m_Ground.line.Deliver(m_Ground.engine, seconds);
    Listen();
    // At most one player enters in a frame, even after a long one. m_nEntered also counts those
    // who could not enter, so nobody is tried twice.
    if (m_nEntered < m_Ground.players.size() && m_fTime >= static_cast<double>(m_nEntered) * kJoinInterval) {
        MadeUpPlayer& player = *m_Ground.players[m_nEntered++];
        const bool entered = player.Enter();
        m_Ground.tell(player.Who().name + (entered ? " enters." : " could not enter."));
        m_bWentWell &= entered;
    }
    for (const auto& player : m_Ground.players) {
        if (player->WasThrownOut()) {
            m_Ground.tell(player->Who().name + " was thrown out.");
            player->Leave();
            m_bWentWell = false;
        }
        player->Play(seconds);
        HintAtUnarmed(*player, seconds);
    }
    for (std::size_t i = 0; i < m_Grenades.size(); ++i) {
        if (m_Grenades[i].time > m_fTime) continue;
        m_Ground.mode->Explode(m_Grenades[i].position, m_Grenades[i].weapon, m_Grenades[i].thrower);
        // The index goes back by one because the next grenade moves into the gap. At 0 it wraps
        // around, which is defined for unsigned numbers, and the loop's increment brings it back
        // to 0.
        m_Grenades.erase(m_Grenades.begin() + static_cast<std::ptrdiff_t>(i--));
    }
}

/// Who has no weapons in the match file gets some in a few modes only.
void DemoMatch::HintAtUnarmed(const MadeUpPlayer& player, float seconds) {
    constexpr float kPatience = 2;  // a life's weapons come a moment after it
    if (!player.Who().lacksWeapons) return;
    float& time = m_Unarmed[player.Slot()];
    // A time beyond the limit is never set back here, so each slot gets the hint once.
    if (time > kPatience) return;
    const bool isArmed =  // a bomb is no weapon
        player.HasAnyWeapon({kTargetSlotPrimary, kTargetSlotSecondary, kTargetSlotMelee, kTargetSlotThrowable1,
                             kTargetSlotThrowable2, kTargetSlotThrowable3, kTargetSlotThrowableC4});
    // Only an unbroken time counts: a weapon, a death or a pause between rounds starts it again at
    // 0. With frames of half a second the hint comes in the fifth, at 2.5, since 2.0 is not yet
    // more than the limit.
    time = m_Ground.isRoundRunning && player.IsAlive() && !isArmed ? time + seconds : 0;
    if (time > kPatience)
        m_Ground.tell(player.Who().name +
                      " is unarmed: the match file has no \"weapons\" for this player (-1 if that is meant so).");
}

void DemoMatch::End() {
    const auto results = std::make_unique<GameEndImage>();
    // -1 marks a slot that nobody has reported on. TakeResults and TellResults both depend on it.
    results->m_nUserNumber.fill(-1);
    std::vector<SentMessage>& sent = m_Ground.engine.sent.messages;
    for (const auto& player : m_Ground.players) {
        if (player->IsInside() && !m_bOver) m_Ground.tell(player->Who().name + " leaves.");
        // Only what is sent during this player's Leave can be his report. An index is kept rather
        // than an iterator, because the list may move in memory as it grows.
        const std::size_t before = sent.size();
        player->Leave();
        for (std::size_t i = before; i < sent.size(); ++i) TakeResults(sent[i], player->Slot(), *results);
    }
    // The table was already told when the report of the match was heard. The players had to leave
    // all the same.
    if (m_bOver) return;
    m_Ground.tell("The match was ended early.");
    if (std::ranges::any_of(results->m_nUserNumber, [](int number) { return number != -1; })) TellResults(*results);
}

// ---- What the server says

/// Of objects that were there before this match. What the new ones say is on its way.
void DemoMatch::HearOfTheWorld() {
    for (const HOBJECT object : m_Ground.engine.objects.All()) {
        const GameObject* const known = m_Ground.engine.objects.Find(object);
        if (!known || !known->creation) continue;
        MessageReader reader = known->creation->Reader();
        // The number comes first in the message, so the reader then stands at the content that the
        // mode expects.
        const std::uint32_t number = reader.ReadBits(16);
        m_Ground.mode->HearEverybody(number, reader);
    }
}

void DemoMatch::Listen() {
    // Players answer at once, and what the server says then is heard next time.
    m_Heard.swap(m_Ground.engine.sent.messages);
    // New objects are made known to the mode before the other messages, which may speak of them.
    for (const SentMessage& creation : m_Ground.engine.sent.creationMessages) {
        MessageReader reader = creation.Reader();
        const std::uint32_t number = reader.ReadBits(16);
        m_Ground.mode->HearEverybody(number, reader);
    }
    // Has to happen before the loop below. Afterwards it would also throw away what the server has
    // said in answer to the players.
    m_Ground.engine.sent.Clear();
    // The list stays complete until all have been served, because NameMonsterThatKilled searches
    // it again while a death is told.
    for (const SentMessage& message : m_Heard) {
        MessageReader reader = message.Reader();
        // Messages to the server app begin with a notice of 8 bits instead of a number of 16, so
        // they must be sorted out before the number is read.
        if (message.to == SentMessage::To::ServerApp) {
            HearServerApp(reader);
            continue;
        }
        const std::uint32_t number = reader.ReadBits(16);
        const bool isForAll = message.to == SentMessage::To::AllClients;
        if (isForAll) {
            HearEverybody(number, reader);
            m_Ground.mode->HearEverybody(number, reader);
        }
        for (const auto& player : m_Ground.players)
            if (player->IsInside() && (isForAll || message.client == player->Client())) player->Hear(number, reader);
    }
    m_Heard.clear();
}

// The reader is taken by value: what is read here doesn't move that of Listen, which goes on to
// the mode and the players.
void DemoMatch::HearEverybody(std::uint32_t number, MessageReader message) {
    switch (number) {
        case MSG_SC_ROUNDSTART:
            if (!Read<GAMEPROTO_SC_ROUNDSTART>(message).m_bStarts) break;
            // Grenades still in flight belong to the round before and must not explode in this
            // one.
            m_Grenades.clear();
            m_Ground.tell(Format("Round %d begins.", ++m_nRound));
            break;
        case MSG_SC_ROUNDEND: {
            m_Ground.isRoundRunning = false;
            const int winner = Read<GAMEPROTO_SC_ROUNDEND>(message).m_nWinner;
            // Only 0 and 1 are sides. This check also keeps other winners from being used as an
            // index into the score below.
            if (m_Ground.IsEverybodyForHimself() || winner > 1) {
                m_Ground.tell("The round is over.");
                break;
            }
            const std::string news = NameWinner(m_Ground.gameType, winner) + " the round.";
            if (m_Ground.gameType == kGameTypeWave) {  // which has told its points
                m_Ground.tell(news);
                break;
            }
            if (!m_Ground.countsKills) ++m_nScore[winner];
            m_Ground.tell(news + " It stands " + Score() + ".");
            break;
        }
        case MSG_SC_PLAYERDIE: TellOfDeath(message, "kills", "dies"); break;
        case MSG_SC_PLAYERNODIE: TellOfDeath(message, "knocks out", "is knocked out"); break;  // counts as much
        case MSG_SC_SOCCER_GOAL_IN: {  // counts as kills: five and one for each other player of the team, or three
            const auto goal = Read<GAMEPROTO_SC_SOCCER_GOAL_IN>(message);
            const int team = goal.m_nTeam;
            const auto count = [this](auto plays) {
                return static_cast<int>(std::ranges::count_if(m_Ground.players, plays));
            };
            const int all = count([](const auto& player) { return player->IsInside(); });
            // The one who shot the goal is taken off. When at least half of kMaxPlayers are
            // inside, a team of four gets 5 + 3 = 8 points; with fewer inside it gets 3.
            const int mates =
                count([=](const auto& player) { return player->IsInside() && player->Who().team == team; }) - 1;
            if (team < 2) m_nScore[team] += all >= kMaxPlayers / 2 ? 5 + mates : 3;
            m_Ground.tell(m_Ground.NameOf(goal.m_nPlayer) + " shoots a goal. " + Score());
            break;
        }
        case MSG_SC_THROWGRENADE: {
            const auto grenade = Read<GAMEPROTO_SC_THROWGRENADE>(message);
            // The place of the explosion is an estimate: the start plus one second of flight at
            // the horizontal speed, with the height left as it was. Thrown melee weapons are told
            // of but never explode.
            const LTVector way{grenade.m_vVelocity.x, 0, grenade.m_vVelocity.z};
            if (!m_Ground.Weapon(grenade.m_nWeaponId).isMelee)
                m_Grenades.push_back(
                    {m_fTime + kFuse, grenade.m_vPosition + way, grenade.m_nWeaponId, grenade.m_nPlayer});
            m_Ground.tell(Capital(m_Ground.NameOf(grenade.m_nPlayer)) + " throws " +
                          WithArticle(m_Ground.Weapon(grenade.m_nWeaponId).name) + ".");
            break;
        }
    }
}

/// Of a monster the server tells its victim alone, and only from where the last hit has come.
std::string DemoMatch::NameMonsterThatKilled(int slot) const {
    constexpr float kReach = 500;
    const MadeUpPlayer* const victim = m_Ground.InSlot(slot);
    std::string name;
    for (const SentMessage& message : m_Heard) {
        MessageReader reader = message.Reader();
        // The order of these conditions counts: the victim is tested before use, and the 16 bits
        // are read only from messages that went to this client.
        if (!victim || message.to != SentMessage::To::Client || message.client != victim->Client() ||
            reader.ReadBits(16) != MSG_SC_DAMAGE)
            continue;
        const LTVector source = Read<GAMEPROTO_SC_DAMAGE>(reader).m_vSourcePos;
        // Starts anew for each hit, so that a later one with a monster in reach replaces the name
        // found before. Within one hit the nearest monster wins. The result is empty if none was
        // closer than 500.
        float least = kReach;
        for (const Monster& monster : m_Ground.monsters) {
            const auto middle = m_Ground.MiddleOf(monster.object);
            if (!middle || vectors::Length(*middle - source) >= least) continue;
            least = vectors::Length(*middle - source);
            name = monster.name;
        }
    }
    return name;
}

void DemoMatch::TellOfDeath(MessageReader message, const char* kills, const char* dies) {
    const auto death = Read<GAMEPROTO_SC_PLAYERDIE>(message);
    const auto monster = std::ranges::find(m_Ground.monsters, death.m_nAIIndex, &Monster::aiIndex);
    // A negative index means that a player has died. Otherwise it is a monster, which may be
    // missing from the list of known ones.
    const std::string victim = death.m_nAIIndex < 0                 ? m_Ground.NameOf(death.m_nVictim)
                               : monster == m_Ground.monsters.end() ? "a monster"
                                                                    : monster->name;
    // The mode is asked first. The search by distance is only a guess for deaths that it can't
    // explain.
    std::string killer = m_Ground.mode->NameKiller(death);
    if (killer.empty()) killer = NameMonsterThatKilled(death.m_nVictim);
    // What players never fought, like the penguin of the tower, is only cleared away.
    if (killer.empty() && death.m_nAIIndex >= 0 && monster == m_Ground.monsters.end()) return;
    if (killer.empty()) return m_Ground.tell(Capital(victim) + " " + dies + ".");
    const bool isHeadshot = death.m_nHitNode == 1 || death.m_nHitNode == 2;
    const bool isNeck = death.m_nDamageType == kDamageBrokenNeck;
    std::string line = Capital(killer) + " " + (isNeck ? "breaks the neck of" : kills) + " " + victim;
    // Blasts and skills of monsters have none, and that of soldiers is only a number.
    const bool hasWeapon = m_Ground.weapons.contains(death.m_nWeaponId) && death.m_nDamageType != kDamageSoldierShot;
    if (hasWeapon) line += " with the " + m_Ground.Weapon(death.m_nWeaponId).name;
    line += isHeadshot ? ", in the head." : ".";
    if (m_Ground.countsKills) {
        const int team = TeamOfSlot(death.m_nAttacker);
        // Deaths of monsters and kills within a team leave the score as it is.
        if (IsSlot(death.m_nAttacker) && IsSlot(death.m_nVictim) && team != TeamOfSlot(death.m_nVictim)) {
            const bool wasNeck = m_BrokeNeck[death.m_nAttacker];
            const int streak = death.m_nKillStreak;  // of necks, only the first one counts three times
            // A broken neck gives 3 points at a streak below 2. At 2 it does so only if the
            // killer's last counted kill was no broken neck, and from 3 on it gives 1, like other
            // kills.
            m_nScore[team] += isNeck && (streak < 2 || (streak == 2 && !wasNeck)) ? 3 : 1;
            m_BrokeNeck[death.m_nAttacker] = isNeck;
        }
        line += " " + Score();
    }
    m_Ground.tell(line);
}

void DemoMatch::HearServerApp(MessageReader message) {
    const auto notice = static_cast<AppNotice>(message.ReadBits(8));
    if (notice == AppNotice::MatchMayStart) m_Ground.tell("The match may start.");
    if (notice != AppNotice::MatchReport) return;
    GameEndImage report;
    message.ReadRaw(&report, sizeof report * 8);
    // From now on End lets the players leave without telling of it.
    m_bOver = true;
    const auto isSomebody = [](std::int32_t userNumber) { return userNumber > 0; };
    if (std::ranges::none_of(report.m_nUserNumber, isSomebody))
        return m_Ground.tell("The match is over. It has no results.");
    TellWinner(report);
    TellResults(report);
}

void DemoMatch::TellWinner(const GameEndImage& report) {
    std::string end = "The match is over.";
    const int winner = m_Ground.gameType == kGameTypeAI3 ? report.m_nOutcome : report.m_nWinner;  // tower, canyon
    if (winner <= 1) {
        // The score is told in the order of the sides, but a wave match reports it by winner and
        // loser. If side 1 wins by 900 to 400, the places are swapped and the line says "400 :
        // 900".
        int score[] = {report.m_nWins[0], report.m_nWins[1]};
        if (m_Ground.gameType == kGameTypeWave) {  // by points, without rounds
            score[winner] = static_cast<int>(report.m_nWinnerScore);
            score[1 - winner] = static_cast<int>(report.m_nLoserScore);
        }
        end += " " + NameWinner(m_Ground.gameType, winner);
        if (score[0] + score[1] > 0) end += Format(", %d : %d", score[0], score[1]);  // not every mode counts rounds
        end += ".";
    }
    m_Ground.tell(end);
}

void DemoMatch::TellResults(const GameEndImage& report) {
    std::vector<int> slots;
    for (int slot = 0; slot < kMaxPlayers; ++slot)
        if (report.m_nUserNumber[slot] != -1) slots.push_back(slot);
    // The most kills come first. The sort is stable, so players with equal kills stay in the order
    // of their slots.
    std::ranges::stable_sort(slots, std::greater(), [&](int slot) { return report.m_nKills[slot]; });
    m_Ground.tell("  player         team  kills  deaths  headshots  points");
    for (const int slot : slots) {
        const bool hasTeam = !m_Ground.IsEverybodyForHimself() && !HasMutants(m_Ground.gameType);
        const std::string team = hasTeam ? std::to_string(report.m_nTeam[slot]) : "-";
        // Nobody counts those of monsters.
        const std::string headshots = IsAIGameType(m_Ground.gameType) ? "-" : std::to_string(report.m_nHeadKills[slot]);
        // The widths match the heading above: a name gets 14 characters, and a longer one pushes
        // the rest of its line to the right.
        m_Ground.tell(Format("  %-14s %4s %6d %7d %10s %7d", m_Ground.NameOf(slot).c_str(), team.c_str(),
                             report.m_nKills[slot], report.m_nDeaths[slot], headshots.c_str(), report.m_nEP[slot]));
    }
}

}  // namespace host
