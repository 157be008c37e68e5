/*
 * Turns the text of a match into a MatchDescription and stops with an error at the first line it
 * can't take. ParseMatch hands the lines to ReadLines, which sends each to ReadSetting or, when it
 * is indented, to ReadBelongings; both look up the first word in a table and call the function in
 * its row. One Draft goes through these calls and holds what they share: the match so far, the
 * keys already used and the user to whom indented lines belong. A people line leads back to
 * ReadLines with another file and the same Draft.
 */
#include "host/match_file.h"

#include "host/text_file.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <set>
#include <span>

namespace host {

namespace {

// Slots below this number are for team 0, the same number from here on for team 1.
constexpr int kSlotsOfTeam = kMaxPlayers / 2;
constexpr int kFirstUserNumber = 1001;

/// A match while its file is read.
struct Draft {
    MatchDescription match;
    RoomUser* user = nullptr;                         ///< whom the line above was about
    // The views point at the keys in the tables below, not at words of a file, so they outlast the
    // TextFile of a people line.
    std::set<std::string_view> settings, belongings;  ///< that have been set: for the match, and for him
    bool isInPeopleFile = false;
};

struct Game {
    std::string_view name;
    int type;
};
// Read in both directions, by FindGame and NameOfGame, and each takes the first row that fits. A
// second row with the same name or type would never be found by it.
constexpr Game kGames[] = {
    {"of-map", kGameTypeOfMap},
    {"bomb", kGameTypeTeamMatch},
    {"team-death-match", kGameTypeTeamDeathMatch},
    {"ghosts", kGameTypeGhostMatch},
    {"free-for-all", kGameTypeDeathMatch},
    {"nano", kGameTypeNano},
    {"limited-weapons", kGameTypeLimitedWeapons},
    {"one-way", kGameTypeOneWay},
    {"money", kGameTypeMoneyMatch},
    {"escape", kGameTypeEscape},
    {"tutorial", kGameTypeTutorial},
    {"monsters", kGameTypeAI},
    {"nano3", kGameTypeNano3},
    {"weapon-training", kGameTypeWeaponTraining},
    {"zeda4-expansion", kGameTypeZeda4Expansion},
    {"wave", kGameTypeWave},
    {"ghost-elimination", kGameTypeGhostElimination},
    {"ghost-injection", kGameTypeGhostInjection},
    {"zeda4", kGameTypeZeda4},
    {"vazu6", kGameTypeVazu6},
    {"super-soldier-kills", kGameTypeSuperSoldierTD},
    {"light-team-match", kGameTypeLightTeamMatch},
    {"spy", kGameTypeSpy},
    {"captain", kGameTypeCaptainMatch},
    {"defence", kGameTypeAI2},
    {"super-soldier-bomb", kGameTypeSuperSoldierTM},
    {"bots-kills", kGameTypeBotDeathMatch},
    {"sheep", kGameTypeSheep},
    {"bots-mixed", kGameTypeBotMixedMatch},
    {"kings", kGameTypeKings},
    {"tagging", kGameTypeTagging},
    {"tower", kGameTypeAI3},
    {"bots-bomb", kGameTypeBotTeamMatch},
    {"coins", kGameTypeCoin},
    {"big-head", kGameTypeBigHead},
    {"escape-team-match", kGameTypeEscapeTeamMatch},
    {"weapon-master", kGameTypeWeaponMaster},
    {"nano-special", kGameTypeNanoSpecial},
};

/// The values of a line behind its key.
class Values {
public:
    // Keeps references only, so file and line must outlive it. It is made for a single call of an
    // apply function.
    Values(const TextFile& file, const TextLine& line) : m_File(file), m_Line(line) {}

    // Index 0 is the first value, since word 0 is the key. Nothing checks the index here: whoever
    // asks must know that the line is long enough.
    const std::string& Text(std::size_t index) const { return m_Line.words[index + 1]; }
    const std::string& FileName() const { return m_File.name; }

    // Both limits are allowed: with 1 and 511, the values 1 and 511 pass, 0 and 512 fail. The
    // narrowing casts in the tables rely on these limits, so a wider range may need a wider
    // member.
    int Number(std::size_t index, int least, int most) const {
        const int value = m_File.Int(m_Line, Text(index));
        if (value < least || value > most)
            Fail(Text(index) + " isn't from " + std::to_string(least) + " to " + std::to_string(most));
        return value;
    }

    std::vector<std::int32_t> Numbers(std::size_t most) const {
        // The key counts as a word too. With a most of 6, "weapons 101 102" has three words and
        // gives {101, 102}, while eight words are one too many.
        if (m_Line.words.size() > most + 1) Fail("there are more than " + std::to_string(most));
        std::vector<std::int32_t> numbers;
        for (const std::string& word : std::span(m_Line.words).subspan(1)) numbers.push_back(m_File.Int(m_Line, word));
        return numbers;
    }

    // As it never returns, FindGame can end with it and needs no value to return.
    [[noreturn]] void Fail(const std::string& message) const { m_File.Fail(m_Line, message); }

private:
    const TextFile& m_File;
    const TextLine& m_Line;
};

/// The names of a table's entries, for whoever has missed one.
template <class Table, class Entry>
std::string List(const Table& table, std::string_view Entry::*name) {
    // Each name brings its own blank in front, which is why the callers' texts end in "but:"
    // without one.
    std::string names;
    for (const Entry& entry : table) names += " " + std::string(entry.*name);
    return names;
}

int FindGame(const Values& values) {
    // A number is compared as text with the types in the table, so it must be written plainly,
    // without leading zeros, and a type that has no row is refused.
    const auto isIt = [&](const Game& game) {
        return values.Text(0) == game.name || values.Text(0) == std::to_string(game.type);
    };
    const auto game = std::ranges::find_if(kGames, isIt);
    if (game != std::end(kGames)) return game->type;
    values.Fail("there is no game \"" + values.Text(0) + "\", but:" + List(kGames, &Game::name));
}

/// A setting that is on or off.
template <bool Room::*kSetting>
void Switch(Draft& draft, const Values& values) {
    // The member is a template argument because apply is a plain function pointer, which couldn't
    // carry it as a captured value.
    draft.match.room.*kSetting = values.Number(0, 0, 1) != 0;
}

// Wins, kills and minutes come here with 0, 1 and 2, and all write the same two members. They are
// different keys, so a match may have several of them, and the last one read stands. The variant
// setting writes winType too, but leaves the goal alone.
void SetGoal(Room& room, int winType, const Values& values) {
    room.winType = winType;
    room.goal = values.Number(0, 1, 30000);
}

/// Gives the user the next free slot of his team.
void AddUser(Draft& draft, RoomUser user, const Values& values, std::size_t teamIndex) {
    std::map<int, RoomUser>& users = draft.match.room.users;
    const int team = values.Number(teamIndex, 0, 1);
    // Searches only the team's own half. The first user of team 0 gets slot 0 and number 1001, the
    // next one slot 1 and 1002; team 1 begins at kSlotsOfTeam.
    int slot = team * kSlotsOfTeam;
    const int end = slot + kSlotsOfTeam;
    while (slot < end && users.contains(slot)) ++slot;
    if (slot == end) values.Fail("the team is full");
    user.team = static_cast<std::int8_t>(team);
    user.number = kFirstUserNumber + slot;
    // A std::map doesn't move its entries when others are added, so the pointer stays good while
    // more users come.
    draft.user = &users.emplace(slot, std::move(user)).first->second;
    // Without this, the second player's weapons would count as set twice.
    draft.belongings.clear();
}

void AddPlayer(Draft& draft, const Values& values) {
    const std::string& name = values.Text(0);
    if (name.empty() || name.size() > 12) values.Fail("a name has 1 to 12 letters");
    // Looks through both teams, and through those from people files as well, since all are in the
    // same draft.
    for (const auto& [slot, user] : draft.match.room.users)
        if (user.id == name) values.Fail("there are two players \"" + name + "\"");
    AddUser(draft, {.id = name}, values, 1);
}

// Declared ahead because the calls form a ring: ReadLines needs ReadSetting, that needs kSettings,
// and the table names AddPeople, which calls ReadLines.
void ReadLines(const TextFile& file, Draft& draft);

/// From another file, named as it lies from this one.
void AddPeople(Draft& draft, const Values& values) {
    // For a match "matches/a.txt", the value "team.txt" gives "matches/team.txt". An absolute path
    // replaces the folder.
    const std::filesystem::path path = std::filesystem::path(values.FileName()).parent_path() / values.Text(0);
    std::ifstream stream(path);
    // Limits the depth to one, so a file that names itself can't recurse without end.
    if (draft.isInPeopleFile) values.Fail("a file with people can't name another");
    stream.peek();  // folders can be opened, but not read
    // An empty file passes: peek then only notes the end of the file, which doesn't count as a
    // failure here.
    if (!stream) values.Fail("people can't be read from " + path.string() + ": " + std::strerror(errno));
    draft.isInPeopleFile = true;
    // The draft keeps its used keys, so a setting that the match already has can't be set again in
    // the people file, unless its row is repeatable.
    ReadLines(TextFile(std::string(std::istreambuf_iterator<char>(stream), {}), path.string()), draft);
    draft.isInPeopleFile = false;
    // Otherwise an indented line below the people line would go to the last player of that file.
    draft.user = nullptr;
}

/// What the others mean stands at the members that they set: `Room` and `MapOptions` in server_app.h.
struct Setting {
    std::string_view key;
    std::string_view form;  ///< of its values, one word for each
    // Lambdas without captures fit in here. ReadSetting has checked the number of words before the
    // call, so the values that the form names can be read.
    void (*apply)(Draft& draft, const Values& values);
    std::string_view meaning = {};  ///< where the name doesn't say all
    // Lets the key stand on more than one line, as each player needs.
    bool isRepeated = false;
};
// A new row is all that a new setting needs. Its form must have as many words as apply reads
// values, because the length of the line is checked against it.
constexpr Setting kSettings[] = {
    {"map", "NUMBER", [](auto& d, auto& v) { d.match.map = static_cast<std::int16_t>(v.Number(0, 1, 511)); }},
    {"game", "NAME", [](auto& d, auto& v) { d.match.room.gameType = FindGame(v); }},
    {"rounds", "NUMBER", [](auto& d, auto& v) { d.match.room.rounds = v.Number(0, 1, 30000); }},
    {"wins", "NUMBER", [](auto& d, auto& v) { SetGoal(d.match.room, 0, v); },
     "in an escape: people who have to get away"},
    {"kills", "NUMBER", [](auto& d, auto& v) { SetGoal(d.match.room, 1, v); }},
    {"minutes", "NUMBER", [](auto& d, auto& v) { SetGoal(d.match.room, 2, v); }},
    {"respawn", "SECONDS",
     [](auto& d, auto& v) { d.match.room.respawnTime = static_cast<float>(v.Number(0, 0, 600)); }},
    {"minimum", "PLAYERS", [](auto& d, auto& v) { d.match.minimumPlayers = v.Number(0, 1, kMaxPlayers); },
     "enough to begin when the others don't come, also without opponents"},
    {"test-room", "0|1", Switch<&Room::startWithAnyPlayer>},
    {"team-damage", "0|1", Switch<&Room::teamDamage>},
    {"captains", "0|1", Switch<&Room::decidesMatch>, "in a captain match: people hear of the round that decides it"},
    {"tags", "0|1", Switch<&Room::tags>, "in a captain match: fighters can hand their place to a reserve"},
    {"axes", "0|1", Switch<&Room::throwingAxes>},
    {"wire-bomb", "0|1", Switch<&Room::wireBomb>},
    {"expansion", "0|1", Switch<&Room::expansion>},
    {"load-world", "0|1", [](auto& d, auto& v) { d.match.mapOptions.loadWorld = v.Number(0, 0, 1) != 0; }},
    {"sub-type", "NUMBER",
     [](auto& d, auto& v) { d.match.mapOptions.subType = static_cast<std::uint8_t>(v.Number(0, 0, 255)); },
     "7: the hard form of the broken station"},
    {"variant", "NUMBER", [](auto& d, auto& v) { d.match.room.winType = v.Number(0, 0, 255); },
     "monsters and defence 5 easy to 7 hard, tower 16 to 20; ghost-elimination 11, ghost-injection 12; sheep 13 by "
     "points"},
    {"weapon-mode", "NUMBER", [](auto& d, auto& v) { d.match.room.weaponMode = v.Number(0, 0, 5); },
     "0 all, 1 knives, 2 pistols, 3 sniper rifles, 4 no grenades, 5 shotguns; where the map doesn't decide"},
    {"bots", "LEVEL WEAPONS",
     [](auto& d, auto& v) {
         d.match.room.botLevel = v.Number(0, -1, 255);
         d.match.room.botWeaponMode = v.Number(1, -1, 255);
     },
     "a row of tables/091, or 104 for bots-bomb: levels go from 1 to 5, and 0 are all weapons, 5 pistols, 6 knives"},
    {"people", "FILE", AddPeople, {}, true},
    {"player", "NAME TEAM", AddPlayer, {}, true},
    {"computer", "TEAM", [](auto& d, auto& v) { AddUser(d, {.isComputer = true}, v, 0); }, {}, true},
};

/// They stand indented below a player, and have one value or more.
struct Belongings {
    std::string_view key;
    // Gets only the user, so such a line can't change the match or other players.
    void (*apply)(RoomUser& user, const Values& values);
};
// There is no form here: ReadBelongings makes sure of one value, and Numbers sets the upper limit
// where a row calls it.
constexpr Belongings kBelongings[] = {
    {"character", [](auto& u, auto& v) { u.character = v.Numbers(1).front(); }},
    {"clothes", [](auto& u, auto& v) { u.clothes = v.Numbers(7); }},
    {"weapons", [](auto& u, auto& v) { u.weapons = v.Numbers(6); }},
    {"items",
     [](auto& u, auto& v) {
         for (const std::int32_t id : v.Numbers(30)) u.items.push_back({.id = id});
     }},
    {"observer", [](auto& u, auto& v) { u.isObserver = v.Number(0, 0, 1) != 0; }},
    {"tech-card",  // its type, its level, then gems
     [](auto& u, auto& v) {
         // Reads the whole line for its length and the gems; type and level are then read again
         // through Number for their narrower ranges. "tech-card 3 2 501 502" gives type 3, level 2
         // and the gems 501 and 502, and "tech-card 3" leaves level and gems as they were.
         const std::vector<std::int32_t> numbers = v.Numbers(12);
         u.techCard.type = static_cast<std::int8_t>(v.Number(0, 0, 127));
         if (numbers.size() > 1) u.techCard.level = static_cast<std::uint8_t>(v.Number(1, 0, 255));
         if (numbers.size() > 2) u.techCard.gems.assign(numbers.begin() + 2, numbers.end());
     }},
    {"defence-weapon",  // its type and its level
     [](auto& u, auto& v) {
         // Called for the limit of two values and for their count; the level may be left out.
         const bool hasLevel = v.Numbers(2).size() > 1;
         u.defenceWeapon.type = static_cast<std::uint8_t>(v.Number(0, 0, 255));
         if (hasLevel) u.defenceWeapon.level = static_cast<std::uint8_t>(v.Number(1, 0, 255));
     }},
};

void ReadBelongings(const TextFile& file, const TextLine& line, Draft& draft) {
    // The user is null at the start, after any setting that adds nobody, and after a people line.
    if (!draft.user) file.Fail(line, "there is no player above this line: only what belongs to one is indented");
    const auto belongings = std::ranges::find(kBelongings, line.words[0], &Belongings::key);
    if (belongings == std::end(kBelongings))
        file.Fail(line, "a player has no \"" + line.words[0] + "\", but:" + List(kBelongings, &Belongings::key));
    if (line.words.size() < 2) file.Fail(line, "expected: " + line.words[0] + " NUMBER ...");
    // Stores the table's key rather than the word from the line, whose file may be gone before the
    // draft.
    if (!draft.belongings.insert(belongings->key).second) file.Fail(line, "\"" + line.words[0] + "\" is set twice");
    belongings->apply(*draft.user, Values(file, line));
}

void ReadSetting(const TextFile& file, const TextLine& line, Draft& draft) {
    const auto setting = std::ranges::find(kSettings, line.words[0], &Setting::key);
    if (setting == std::end(kSettings))
        file.Fail(line, "there is no setting \"" + line.words[0] + "\", but:" + List(kSettings, &Setting::key));
    // The form is also the count: "LEVEL WEAPONS" has one blank, so two values, and with the key
    // the line must have three words.
    const auto values = static_cast<std::size_t>(std::ranges::count(setting->form, ' ')) + 1;
    std::string form = std::string(setting->key) + " " + std::string(setting->form);
    if (!setting->meaning.empty()) form += "  # " + std::string(setting->meaning);
    file.ExpectWords(line, values + 1, form);
    if (!draft.settings.insert(setting->key).second && !setting->isRepeated)
        file.Fail(line, "\"" + line.words[0] + "\" is set twice");
    // Has to come before apply, since AddUser sets the user anew there.
    draft.user = nullptr;
    setting->apply(draft, Values(file, line));
}

void ReadLines(const TextFile& file, Draft& draft) {
    for (const TextLine& line : file.lines) {
        if (line.indented)
            ReadBelongings(file, line, draft);
        else
            ReadSetting(file, line, draft);
    }
}

}  // namespace

std::string_view NameOfGame(int gameType) {
    // The way back from FindGame. The names are literals, so the view stays valid as long as the
    // program runs.
    const auto game = std::ranges::find(kGames, gameType, &Game::type);
    return game == std::end(kGames) ? std::string_view() : game->name;
}

MatchDescription ParseMatch(std::string_view text, std::string_view fileName) {
    Draft draft;
    ReadLines(TextFile(text, fileName), draft);
    // The map setting takes 1 to 511, so 0 can only mean that it was never set.
    if (draft.match.map == 0) throw TextFileError(fileName, 1, "the match has no map");
    // Also true without any users, so an empty match is refused like one with computers alone.
    if (std::ranges::all_of(draft.match.room.users, [](const auto& user) { return user.second.isComputer; }))
        throw TextFileError(fileName, 1, "the match has no player");
    // A member of a local variable isn't moved by itself on return, so it would be copied without
    // std::move.
    return std::move(draft.match);
}

}  // namespace host
