/*
 * Looks for mistakes in the data folder and the match description and puts them into words, with
 * the file and often the line. FindMistakes runs the checks of one Checker, which all add to the
 * same list, so one run can report many mistakes. CheckWeapons goes first, because the checks of
 * host tables and items look weapons up in what it has gathered. FindLevel and FindObjects stand
 * beside it: they use the same rules to find the level file of a match and the lines where its
 * objects are declared.
 */
#include "host/data_check.h"

#include "data/host_tables.h"
#include "data/map_rule_types.h"
#include "host/data_files.h"
#include "host/host_tables.h"
#include "host/level_file.h"
#include "host/match_file.h"
#include "host/readable_tables.h"
#include "host/text_file.h"
#include "nav/hard_file_names.h"
#include "shell/map_kinds.h"

#include <strings.h>
#include <algorithm>
#include <set>

namespace host {

namespace fs = std::filesystem;

namespace {

constexpr int kCharacterItem = 2;   // "ItemType"
constexpr int kWeaponsOfItems = 3;  // their "ItemButeType"
constexpr int kCalledByEvents = 2;  // "control_type"
constexpr int kEasiest = 5;         // "variant" of a match against monsters
constexpr int kLastBagPlace = 7;    // "TargetSlot" of weapons
constexpr int kHardForm = 7;        // "sub-type" of a match on a defence map

// Either the class or the beginning of the name is enough, and the name may be in capitals or not:
// "c4area_north" counts whatever its class.
bool IsBombSite(const LevelObject& object) {
    return object.className == "C4AreaObject" || strncasecmp(object.info.name.c_str(), "C4Area", 6) == 0;
}

/// Squads of bots go from one to the next.
bool IsFlag(const LevelObject& object) {
    // Here both are needed, the class and the name, so path points with other names don't count as
    // flags.
    return object.className == "AIBotPathPoint" && strncasecmp(object.info.name.c_str(), "Flag", 4) == 0;
}

bool NeedsNavigation(int gameType) {
    return IsAIGameType(gameType) || IsBotGameType(gameType) || gameType == kGameTypeWave;
}

// True when the class declares the property as a reference to an object. Its value is then the
// name of another object, which CheckNames needs to know. A property that isn't declared counts as
// plain data.
bool NamesObject(const ClassDef* objectClass, const std::string& property) {
    const PropertyDef* const declared = FindProperty(objectClass, property);
    return declared && declared->flags & kPropertyObject;
}

int KindOf(const CLTAElement& map) { return static_cast<int>(FieldNumber(map, "MapRuleSubType")); }

// The name comes from the map table, except when game type, map kind and sub-type together ask for
// the hard form; then MakeHardDatFileName changes it in place. CheckLevel and FindLevel both go
// through here, so that they speak of the same file.
std::string LevelFile(const CLTAElement& map, const MatchDescription& match) {
    std::string file = FieldText(map, "MapFileName");
    const bool hasHardForm = match.room.gameType == kGameTypeAI2 && KindOf(map) == kMapKindBrokenStation;
    if (hasHardForm && match.mapOptions.subType == kHardForm) MakeHardDatFileName(file);
    return file;
}

// The result points into `maps`, so the document has to live as long as it is used. It is null
// when no record has the number.
const CLTAElement* FindMap(const CLTADocument& maps, int number) {
    for (const CLTAElement* const map : FindLTALists(maps.Root(), "Map"))
        if (static_cast<int>(FieldNumber(*map, "MapIndex")) == number) return map;
    return nullptr;
}

// Holds what several checks share: the data folder, the known classes and the weapon numbers. The
// classes are only a view, so the list behind them must outlive the checker.
class Checker {
public:
    Checker(const fs::path& data, std::span<const ClassDef* const> classes) : m_Data(data), m_Classes(classes) {}

    void CheckHostTables(const std::map<int, HostTable>& tables) {
        const DataFiles files({m_Data});
        for (const auto& [number, table] : tables) {
            // Tables whose first column isn't "id" count their rows from 1, so the row at index 0
            // is called row 1 in messages, and duplicates can't occur there.
            const bool hasIds = ReadColumnNames(TableFile(number)).front() == "id";
            std::set<int> ids;
            for (int i = 0; i < table.GetRowCount(); ++i) {
                const HostRow row = table.GetRowAt(i);
                const int id = hasIds ? row.Int(0) : i + 1;
                const auto complain = [&](const std::string& what) {
                    mistakes.push_back(TableFile(number) + ": row " + std::to_string(id) + ": " + what);
                };
                if (!ids.insert(id).second) complain("another row has the same id");
                const std::string& className = row.Text("class_name");
                const auto isIt = [&](const ClassDef* one) { return one->name == className; };
                // An empty class name is no mistake; only one that no known class bears is
                // reported.
                if (!className.empty() && std::ranges::none_of(m_Classes, isIt))
                    complain("there is no class \"" + className + "\"");
                const int weapon = number == kAIWeaponTable ? row.Int("weapon") : 0;
                // If CheckWeapons found no weapons at all, nothing is said here, since otherwise
                // each row with a weapon would be reported for the one missing table.
                if (weapon > 0 && !m_Weapons.empty() && !m_Weapons.contains(weapon))
                    complain("there is no weapon " + std::to_string(weapon));
                const std::string& model = row.Text("model");
                // Here too an empty cell is let through, and only a model that is named but not
                // found is reported.
                if (!model.empty() && !files.ReadDescription(model)) complain("there is no model \"" + model + "\"");
            }
        }
    }

    /// A column that nobody reads mostly is one with a wrong letter, and then its values are missing elsewhere.
    void CheckColumns(const fs::path& sample, const std::map<int, HostTable>& tables) {
        std::error_code missing;
        // The overload with an error code returns false for a missing folder instead of throwing.
        // When data and sample are the same folder there is nothing to compare.
        if (fs::equivalent(m_Data, sample, missing)) return;
        for (const auto& [number, table] : tables) {
            const fs::path like = FindTableFile(sample / "tables", number);
            // A table that the sample doesn't have can't be judged, so its columns are left alone.
            if (like.empty()) continue;
            const std::vector<std::string> known = ReadColumnNames(like);
            for (const std::string& name : ReadColumnNames(TableFile(number)))
                if (std::ranges::find(known, name) == known.end())
                    mistakes.push_back(TableFile(number) + ": nobody reads a column \"" + name +
                                       "\"; the right names stand in " + like.string());
        }
    }

    /// The server does without those that are missing, also when only their name is wrong.
    void CheckScripts(const fs::path& sample) {
        const fs::path own = m_Data / "scripts", all = sample / "scripts";
        // Both folders are tested first, because this form of fs::equivalent throws when a path
        // doesn't exist. Data without scripts of its own isn't reported.
        if (!fs::is_directory(own) || !fs::is_directory(all) || fs::equivalent(own, all)) return;
        const DataFiles files({own});
        std::string missing;
        for (const fs::directory_entry& entry : fs::recursive_directory_iterator(all)) {
            // Paths are compared relative to the folder of scripts, so a script has to lie in the
            // same subfolder as in the sample. All that are missing go into a single message.
            const std::string name = fs::relative(entry.path(), all).string();
            if (entry.is_regular_file() && !files.Find(name)) missing += " " + name;
        }
        if (!missing.empty()) mistakes.push_back(own.string() + ": scripts of the sample are missing:" + missing);
    }

    // Besides checking the fields, this fills m_Weapons, on which CheckHostTables and CheckItems
    // rely.
    void CheckWeapons() {
        const fs::path file = Readable("bf005-weapons.txt");
        const CLTADocument table = ReadReadableTable(file);
        for (const CLTAElement* const weapon : FindLTALists(table.Root(), "Weapon")) {
            m_Weapons.insert(static_cast<int>(FieldNumber(*weapon, "WeaponIndex")));
            const float place = FieldNumber(*weapon, "TargetSlot");
            // Both ends are allowed: 0 and 7 pass, -1 and 8 are reported.
            if (place < 0 || place > kLastBagPlace) Complain(file, *weapon, "\"TargetSlot\" is a number from 0 to 7");
            // Only records with "GunAttributes" are held to have a magazine and a range; other
            // weapons may do without.
            if (FindLTAChild(*weapon, "GunAttributes")) {
                if (FieldNumber(*weapon, "AmmoPerMagazine") <= 0)
                    Complain(file, *weapon, "a gun never shoots without \"AmmoPerMagazine\"");
                if (FieldNumber(*weapon, "Range") <= 0) Complain(file, *weapon, "a gun never hits without \"Range\"");
            }
            // The key only has to contain "AmmoDamage", so "KnifeNormalAmmoDamage" is tested as
            // well. The message points at the line of the field, not at that of the weapon.
            for (const CLTAElement& field : weapon->Elements())
                if (field.IsList() && field.Key().find("AmmoDamage") != std::string_view::npos &&
                    FieldNumber(*weapon, field.Key()) < 0)
                    Complain(file, field, "\"" + std::string(field.Key()) + "\" can't be negative");
        }
        m_Weapons.erase(0);  // it only holds the place
    }

    // Sorts the items by what they can be used for, then compares that with what the users of the
    // room wear and carry.
    void CheckItems(const std::map<int, RoomUser>& users) {
        const fs::path file = Readable("bf011-items.txt");
        const CLTADocument table = ReadReadableTable(file);
        std::set<int> items, characters, weapons;
        for (const CLTAElement* const item : FindLTALists(table.Root(), "Item")) {
            const int number = static_cast<int>(FieldNumber(*item, "ItemIndex"));
            items.insert(number);
            if (FieldNumber(*item, "ItemType") == kCharacterItem) characters.insert(number);
            const int weapon = static_cast<int>(FieldNumber(*item, "ItemIndexInBute"));
            // Numbers and characters are noted before this, so that items of other kinds are still
            // known to exist in the checks below.
            if (FieldNumber(*item, "ItemButeType") != kWeaponsOfItems) continue;
            weapons.insert(number);
            if (!m_Weapons.contains(weapon))
                Complain(file, *item, "there is no weapon " + std::to_string(weapon) + " for this item");
        }
        // Without items in the table each thing that a user owns would be reported, so the check
        // ends here.
        if (items.empty()) return;
        for (const auto& [slot, user] : users) {
            const std::string who = user.isComputer ? "a computer player" : user.id;
            const auto expect = [&](const std::set<int>& fitting, std::int32_t item, const char* field,
                                    const char* use) {
                // Speaks only of items that exist but are of the wrong kind; those that don't
                // exist are left to the loop below. So a character that exists but isn't of
                // ItemType 2 gives one message, and one that isn't in the table gives one too.
                if (items.contains(item) && !fitting.contains(item))
                    mistakes.push_back(file.string() + ": item " + std::to_string(item) + " has no (" + field +
                                       "), but " + who + " has it as a " + use);
            };
            expect(characters, user.character, "ItemType 2", "character");
            for (const std::int32_t item : user.weapons) expect(weapons, item, "ItemButeType 3", "weapon");
            // Everything a user has goes into one list, weapons, clothes, character and other
            // items, since the same question is asked of all: is it in the table?
            std::vector<std::int32_t> owned = user.weapons;
            owned.insert(owned.end(), user.clothes.begin(), user.clothes.end());
            owned.push_back(user.character);
            for (const RoomItem& item : user.items) owned.push_back(item.id);
            // Negative numbers stand for no item and are passed over. An item that is listed twice
            // is reported twice.
            for (const std::int32_t item : owned)
                if (item >= 0 && !items.contains(item))
                    mistakes.push_back(file.string() + ": there is no item " + std::to_string(item) + ", which " + who +
                                       " should have");
        }
    }

    void CheckMap(const MatchDescription& match, const std::map<int, HostTable>& tables) {
        const int number = match.map;
        const Room& room = match.room;
        const fs::path file = Readable("bf009-maps.txt");
        const CLTADocument table = ReadReadableTable(file);
        // A table without maps says nothing about this one, so there is no message.
        if (FindLTALists(table.Root(), "Map").empty()) return;
        const CLTAElement* const map = FindMap(table, number);
        // The later checks need the record of the map, so its absence is reported and ends the
        // check.
        if (!map) {
            mistakes.push_back(file.string() + ": there is no map " + std::to_string(number));
            return;
        }
        if (FieldNumber(*map, "RevitalizeMap") == 0)
            Complain(file, *map, "map " + std::to_string(number) + " can't be played without (RevitalizeMap 1)");
        CheckLevel(file, *map, match);
        // The stage counts from 0 while the variants begin at 5: a winType of 5 gives stage 0, and
        // 7 gives stage 2. Maps of another kind aren't checked for monsters.
        if (room.gameType == kGameTypeAI && KindOf(*map) == 0)
            CheckMonsters(file, *map, number, room.winType - kEasiest, tables);
    }

    // Asks whether enough monsters come in each round of the stage to fill its kill_quota. The
    // control table says who comes and the level table how many have to be killed; without the
    // first nothing is checked, without the second only that some row names the map.
    void CheckMonsters(const fs::path& maps, const CLTAElement& map, int number, int stage,
                       const std::map<int, HostTable>& tables) {
        if (FieldNumber(map, "MapRuleType") != int{kMapRuleMonsters})
            Complain(maps, map, "no monster comes to map " + std::to_string(number) + " without (MapRuleType 12)");
        const auto rows = tables.find(kAIControlTable), levels = tables.find(kAILevelTable);
        if (rows == tables.end()) return;
        const std::string table = TableFile(kAIControlTable) + ": ";
        const std::string noRow = table + "no row lets monsters come to map " + std::to_string(number);
        // This looks for rows of the map in whatever control set, so the shorter message means
        // that the map is missing altogether.
        if (!rows->second.FindRow([=](HostRow row) { return row.Int("map") == number; }))
            return mistakes.push_back(noRow);
        for (int i = 0; levels != tables.end() && i < levels->second.GetRowCount(); ++i) {
            const HostRow level = levels->second.GetRowAt(i);
            // Rows of other maps and stages, and rounds without a quota, ask for nothing.
            if (level.Int("map") != number || level.Int("stage") != stage || level.Int("kill_quota") <= 0) continue;
            const int round = level.Int("level");
            const std::string where = "control_set " + std::to_string(stage) + " in round " + std::to_string(round);
            bool isCalled = false;  // by events, in any round and as often as they like
            int coming = 0;
            for (int j = 0; j < rows->second.GetRowCount(); ++j) {
                const HostRow row = rows->second.GetRowAt(j);
                if (row.Int("map") != number || row.Int("control_set") != stage) continue;
                // Looked for in all rounds of the set, before the test of the round, because such
                // monsters may appear in a round other than their own.
                isCalled |= row.Int("control_type") >= kCalledByEvents;
                // Counts below 0 add nothing, so they can't use up the monsters of other rows.
                if (row.Int("round") == round) coming += std::max(row.Int("count"), 0);
            }
            // Called monsters come in numbers that the table doesn't tell, so no sum can be held
            // against a quota. They belong to the whole set, which is why this ends the check and
            // not only the round.
            if (isCalled) return;
            if (coming == 0) return mistakes.push_back(noRow + " with " + where);
            // Rows with counts of 10 and 5 against a quota of 20 give 15 and are reported. The
            // loop then goes on to the next round, whereas a round without monsters ends the check
            // above.
            if (coming < level.Int("kill_quota"))
                mistakes.push_back(table + "only " + std::to_string(coming) + " monsters come to map " +
                                   std::to_string(number) + " with " + where + ", but its kill_quota is " +
                                   std::to_string(level.Int("kill_quota")));
        }
    }

    void CheckLevel(const fs::path& maps, const CLTAElement& map, const MatchDescription& match) {
        const DataFiles files({m_Data / "worlds", m_Data});
        // Points at the line of the field when the map has it, otherwise at the map's own record.
        const auto complain = [&](const char* field, const std::string& what) {
            const CLTAElement* const line = FindLTAChild(map, field);
            Complain(maps, line ? *line : map, what);
        };
        const std::string navigation = FieldText(map, "MapNaviFileName");
        // The name is looked up without its ending, from the first dot on. One without a dot stays
        // whole, because find then gives npos and substr takes everything.
        if (!navigation.empty() && !files.ReadDescription(navigation.substr(0, navigation.find('.'))))
            complain("MapNaviFileName",
                     "\"" + navigation + "\" is made of no level in " + (m_Data / "worlds").string());
        // Races are let off: no navigation is asked of them, whatever the game type.
        const bool isRace = KindOf(map) == kMapKindRacing;
        if (navigation.empty() && !isRace && NeedsNavigation(match.room.gameType))
            Complain(maps, map, "monsters and bots can't walk there without \"MapNaviFileName\"");
        const std::string name = LevelFile(map, match);
        const std::optional<NamedText> level = files.ReadDescription(name);
        // Nothing below can run without the text of the level, so this message is the last one for
        // the map.
        if (!level)
            return complain("MapFileName", "there is no level \"" + name + "\" in " + (m_Data / "worlds").string());
        try {
            const std::vector<LevelObject> objects = ParseLevel(level->text, level->file, m_Classes).objects;
            CheckNames(level->file, objects);
            const float deadly = FieldNumber(map, "HellPosY");
            const auto isDeadly = [=](const LevelObject& object) {
                // Only a start strictly below the height is reported; one exactly at "HellPosY"
                // passes.
                return object.className == "GameStartPoint" && object.info.position.y < deadly;
            };
            // Names only the first such start, so after it is moved another may be reported.
            if (const auto start = std::ranges::find_if(objects, isDeadly); start != objects.end())
                complain("HellPosY", "who starts at " + start->info.name + " dies at once: it lies below \"HellPosY\"");
            CheckPlacesToWin(level->file, objects, match.room.gameType, KindOf(map));
        } catch (const TextFileError&) {
            // The engine says it when it loads the level.
        }
    }

    // Reports a level that lacks the object its game is won with. What is needed follows partly
    // from the game type and partly from the kind of map, so one level can fail more than one of
    // these tests.
    void CheckPlacesToWin(const std::string& file, std::span<const LevelObject> objects, int gameType, int kind) {
        const auto expect = [&](bool isNeeded, auto isIt, const char* without) {
            // The objects are searched only when the game needs them, and a single match is
            // enough.
            if (isNeeded && std::ranges::none_of(objects, isIt)) mistakes.push_back(file + ": " + without);
        };
        const auto isOf = [](const char* name) {
            return [=](const LevelObject& object) { return object.className == name; };
        };
        // A plain team match needs a bomb site only on maps of kind 0, while the other three game
        // types need one on every kind.
        const bool isBombGame =
            (gameType == kGameTypeTeamMatch && kind == 0) ||  // other kinds may need no bomb
            IsOneOf(gameType, kGameTypeBotTeamMatch, kGameTypeSuperSoldierTM, kGameTypeCaptainMatch);
        expect(isBombGame, IsBombSite, "nobody can plant a bomb without a C4AreaObject");
        expect(gameType == kGameTypeBotTeamMatch, IsFlag,
               "bots have nowhere to go without an AIBotPathPoint whose name begins with \"Flag\"");
        expect(kind == kMapKindSoccer, isOf("CSoccerGoalZone"), "nobody can score without a CSoccerGoalZone");
        expect(gameType == kGameTypeWave, isOf("WaveTowerFactory"), "nobody can win without a WaveTowerFactory");
    }

    /// Several objects may have one name, but who asks for it gets one of them.
    void CheckNames(const std::string& file, std::span<const LevelObject> objects) {
        std::set<std::string> wanted, taken;
        // A first pass gathers the names that are asked for, since an object may be named by one
        // that stands further down. Start and respawn points count as asked for by their own
        // names.
        for (const LevelObject& object : objects) {
            if (object.className == "GameStartPoint" || object.className == "AIRespawnPoint")
                wanted.insert(object.info.name);
            for (const auto& [property, value] : object.info.properties)
                if (NamesObject(object.info.objectClass, property)) wanted.insert(value);
        }
        for (const LevelObject& object : objects) {
            const std::string& name = object.info.name;
            // The insert has to run for each named object, so it stands before the question
            // whether the name is wanted. The first bearer of a name passes and each later one is
            // reported at its own line. Doubles that nobody asks for are left alone.
            if (!name.empty() && !taken.insert(name).second && wanted.contains(name))
                mistakes.push_back(
                    AtLine(file, object.line,
                           "another object above is also called \"" + name + "\": only one of them is found"));
        }
    }

    // Warns of users marked as computer players in a game that doesn't drive them. Besides the
    // games of bots, three further types are let through.
    void CheckComputerPlayers(const Room& room) {
        const auto isComputer = [](const auto& user) { return user.second.isComputer; };
        const bool hasThem = IsBotGameType(room.gameType) ||
                             IsOneOf(room.gameType, kGameTypeOfMap, kGameTypeTutorial, kGameTypeWeaponTraining);
        if (hasThem || std::ranges::none_of(room.users, isComputer)) return;
        mistakes.push_back("\"game " + std::string(NameOfGame(room.gameType)) +
                           "\" has no computer players, they only stand there. Games with them begin with \"bots-\"");
    }

    /// What ends other games doesn't end this one, which then goes on for ever.
    void CheckGoal(const Room& room) {
        const auto has = [&](GameTypeTrait trait) { return HasTrait(room.gameType, trait); };
        const std::string game = "\"game " + std::string(NameOfGame(room.gameType)) + "\" ends by ";
        const bool hasGoal = room.goal > 0, hasRounds = room.rounds > 0;
        // Gathers the games that are decided by rounds: those that score rounds without ending
        // them themselves, those that transform players, and some single types. Limited weapons
        // belong here only while winType is 0.
        const bool isOfRounds = (has(kScoresRounds) && !has(kEndsItsRounds)) || has(kTransforms) ||
                                IsOneOf(room.gameType, kGameTypeSpy, kGameTypeSuperSoldierTD) ||
                                (room.gameType == kGameTypeLimitedWeapons && room.winType == 0);
        // Speaks up only when the match file gives some goal or rounds but winType is still 0. A
        // file that names neither isn't reported.
        if (has(kHasGoal) && room.winType == 0 && (hasGoal || hasRounds))
            mistakes.push_back(game + "\"kills\" or \"minutes\", which the match file doesn't have");
        // A goal of 40 without rounds is reported here; with 10 rounds beside it, the game has its
        // end and nothing is said.
        if (isOfRounds && hasGoal && !hasRounds)
            mistakes.push_back(game + "\"rounds\", which the match file doesn't have");
    }

    void CheckVariant(const Room& room) {
        const bool isTower = room.gameType == kGameTypeAI3;
        // Variants begin at 16 for the tower and at 5 for the other games against monsters, so a
        // winType of 7 passes there but is reported for the tower.
        if (!IsAIGameType(room.gameType) || room.winType >= (isTower ? 16 : kEasiest)) return;
        mistakes.push_back("\"game " + std::string(NameOfGame(room.gameType)) +
                           "\" needs a variant in the match file: " +
                           (isTower ? "16 easy to 20, the hardest" : "5 easy, 6 normal, 7 hard") +
                           (room.goal > 0 ? ". \"kills\", \"minutes\" and \"wins\" take its place" : ""));
    }

    // Open to FindMistakes, which moves the list out at the end. Messages stand in the order in
    // which the checks ran.
    std::vector<std::string> mistakes;

private:
    fs::path Readable(std::string_view table) const { return m_Data / "butes" / table; }
    std::string TableFile(int number) const { return FindTableFile(m_Data / "tables", number).string(); }
    // For mistakes in readable tables, whose elements know their line. Those in host tables are
    // told by row instead.
    void Complain(const fs::path& file, const CLTAElement& where, const std::string& what) {
        mistakes.push_back(AtLine(file.string(), where.Line(), what));
    }

    const fs::path m_Data;
    const std::span<const ClassDef* const> m_Classes;
    // The weapon numbers found by CheckWeapons, without 0. Empty before it has run, and also when
    // the table has none.
    std::set<int> m_Weapons;
};

}  // namespace

// Gives nothing both when the map isn't in the table and when its level isn't found, so the caller
// can't tell the two apart. For a match in the hard form it is the hard level that is read.
std::optional<NamedText> FindLevel(const fs::path& data, const MatchDescription& match) {
    const CLTADocument maps = ReadReadableTable(data / "butes" / "bf009-maps.txt");
    const CLTAElement* const found = FindMap(maps, match.map);
    return found ? DataFiles({data / "worlds"}).ReadDescription(LevelFile(*found, match)) : std::nullopt;
}

ObjectPlaces FindObjects(const NamedText& level) {
    ObjectPlaces places;
    try {
        // Parsed without classes, because only names and lines are wanted here.
        for (const LevelObject& object : ParseLevel(level.text, level.file, {}).objects) {
            const auto [place, isNew] = places.emplace(object.info.name, AtLine(level.file, object.line, ""));
            // A name that occurs twice keeps only the file: its entry loses the line, as either
            // object could be meant. A third one changes nothing more.
            if (!isNew) place->second = level.file + ": ";  // it may be either
        }
    } catch (const TextFileError&) {
        // The engine says it when it loads the level.
    }
    // A level that can't be parsed gives an empty map, since the error comes before the first
    // object is entered.
    return places;
}

std::vector<std::string> FindMistakes(const fs::path& data, const fs::path& sample,
                                      const std::map<int, HostTable>& tables, const MatchDescription& match,
                                      std::span<const ClassDef* const> classes) {
    // The checker lives for this call only, so no weapon numbers or messages are carried over to
    // the next.
    Checker checker(data, classes);
    checker.CheckWeapons();
    checker.CheckColumns(sample, tables);
    checker.CheckHostTables(tables);
    checker.CheckScripts(sample);
    checker.CheckItems(match.room.users);
    // Map 0 means that the match names none, and there is no level to look at.
    if (match.map != 0) checker.CheckMap(match, tables);
    checker.CheckComputerPlayers(match.room);
    checker.CheckGoal(match.room);
    checker.CheckVariant(match.room);
    // A member of a local object isn't moved by a plain return, so std::move spares a copy of all
    // messages. The checker isn't used after it.
    return std::move(checker.mistakes);
}

}  // namespace host
