#include "host/data_check.h"

#include "host/data_files.h"
#include "host/host_tables.h"
#include "host/match_file.h"
#include "host/readable_tables.h"
#include "host/text_file.h"

#include <algorithm>
#include <set>

namespace host {

namespace fs = std::filesystem;

namespace {

constexpr int kWeaponsOfItems = 3;  // their "ItemButeType"

class Checker {
public:
    Checker(const fs::path& data, std::span<const ClassDef* const> classes) : m_Data(data), m_Classes(classes) {}

    void CheckHostTables(const std::map<int, HostTable>& tables) {
        const DataFiles files({m_Data});
        for (const auto& [number, table] : tables) {
            for (int i = 0; i < table.GetRowCount(); ++i) {
                const HostRow row = table.GetRowAt(i);
                const auto complain = [&](const std::string& what) {
                    mistakes.push_back(TableFile(number) + ": row " + std::to_string(i + 1) + ": " + what);
                };
                const std::string& className = row.Text("class_name");
                const auto isIt = [&](const ClassDef* one) { return one->name == className; };
                if (!className.empty() && std::ranges::none_of(m_Classes, isIt))
                    complain("there is no class \"" + className + "\"");
                const std::string& model = row.Text("model");
                if (!model.empty() && !files.ReadDescription(model)) complain("there is no model \"" + model + "\"");
            }
        }
    }

    void CheckWeapons() {
        const fs::path file = Readable("bf005-weapons.txt");
        const CLTADocument table = ReadReadableTable(file);
        for (const CLTAElement* const weapon : CollectLTAChildren(table.Root(), "Weapon")) {
            m_Weapons.insert(static_cast<int>(FieldNumber(*weapon, "WeaponIndex")));
            for (const CLTAElement& field : weapon->Elements())
                if (field.IsList() && field.Key().find("AmmoDamage") != std::string_view::npos &&
                    FieldNumber(*weapon, field.Key()) < 0)
                    Complain(file, field, "\"" + std::string(field.Key()) + "\" can't be negative");
        }
    }

    void CheckItems(const std::map<int, RoomUser>& users) {
        const fs::path file = Readable("bf011-items.txt");
        const CLTADocument table = ReadReadableTable(file);
        std::set<int> items, weapons;
        for (const CLTAElement* const item : CollectLTAChildren(table.Root(), "Item")) {
            items.insert(static_cast<int>(FieldNumber(*item, "ItemIndex")));
            const int weapon = static_cast<int>(FieldNumber(*item, "ItemIndexInBute"));
            if (FieldNumber(*item, "ItemButeType") != kWeaponsOfItems) continue;
            weapons.insert(static_cast<int>(FieldNumber(*item, "ItemIndex")));
            if (!m_Weapons.contains(weapon))
                Complain(file, *item, "there is no weapon " + std::to_string(weapon) + " for this item");
        }
        if (items.empty()) return;
        for (const auto& [slot, user] : users) {
            const std::string who = user.isComputer ? "a computer player" : user.id;
            for (const std::int32_t item : user.weapons)
                if (items.contains(item) && !weapons.contains(item))
                    mistakes.push_back(file.string() + ": item " + std::to_string(item) + " is no weapon, as which " +
                                       who + " should have it");
            std::vector<std::int32_t> owned = user.weapons;
            owned.insert(owned.end(), user.clothes.begin(), user.clothes.end());
            owned.push_back(user.character);
            for (const RoomItem& item : user.items) owned.push_back(item.id);
            for (const std::int32_t item : owned)
                if (item >= 0 && !items.contains(item))
                    mistakes.push_back(file.string() + ": there is no item " + std::to_string(item) + ", which " + who +
                                       " should have");
        }
    }

    void CheckMap(int number) {
        const fs::path file = Readable("bf009-maps.txt");
        const CLTADocument table = ReadReadableTable(file);
        const std::vector<const CLTAElement*> maps = CollectLTAChildren(table.Root(), "Map");
        const auto map = std::ranges::find_if(
            maps, [&](auto* one) { return static_cast<int>(FieldNumber(*one, "MapIndex")) == number; });
        if (maps.empty()) return;
        if (map == maps.end())
            mistakes.push_back(file.string() + ": there is no map " + std::to_string(number));
        else if (FieldNumber(**map, "RevitalizeMap") == 0)
            Complain(file, **map, "map " + std::to_string(number) + " can't be played without (RevitalizeMap 1)");
    }

    std::vector<std::string> mistakes;

private:
    fs::path Readable(std::string_view table) const { return m_Data / "butes" / table; }
    std::string TableFile(int number) const { return FindTableFile(m_Data / "tables", number).string(); }
    void Complain(const fs::path& file, const CLTAElement& where, const std::string& what) {
        mistakes.push_back(AtLine(file.string(), where.Line(), what));
    }

    const fs::path m_Data;
    const std::span<const ClassDef* const> m_Classes;
    std::set<int> m_Weapons;
};

}  // namespace

std::vector<std::string> FindMistakes(const fs::path& data, const std::map<int, HostTable>& tables,
                                      const MatchDescription& match, std::span<const ClassDef* const> classes) {
    Checker checker(data, classes);
    checker.CheckHostTables(tables);
    checker.CheckWeapons();
    checker.CheckItems(match.room.users);
    if (match.map != 0) checker.CheckMap(match.map);
    return std::move(checker.mistakes);
}

}  // namespace host
