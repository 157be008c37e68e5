/*
 * Reads tables from text files in which the first line names and types the columns. TableParser
 * builds a row of empty values from that line, and each table row starts as a copy of it, filled
 * by position or by column name. ReadHostTables picks the files of a folder by the number at the
 * start of their names and collects the parsed tables under it. What is wrong in a file ends the
 * reading with a TextFileError.
 */
#include "host/host_tables.h"

#include "host/data_files.h"
#include "host/text_file.h"

#include <algorithm>
#include <set>

namespace host {

namespace fs = std::filesystem;

namespace {

// The empty value does two jobs: it is what a column holds when a row doesn't set it, and its type
// decides how words for that column are read.
struct ColumnType {
    std::string_view name;
    HostValue empty;
};

const ColumnType kColumnTypes[] = {
    {"i", std::int32_t{}},
    {"f", 0.0f},
    {"t", std::string()},
    {"i[]", std::vector<std::int32_t>()},
    {"t[]", std::vector<std::string>()},
};

// Splits at each comma and keeps empty items: "1,2," gives "1", "2" and "", while an empty word
// gives no items at all.
std::vector<std::string> SplitList(std::string_view word) {
    std::vector<std::string> items;
    while (!word.empty()) {
        const std::size_t comma = word.find(',');
        items.emplace_back(word.substr(0, comma));
        if (comma == word.npos) break;
        word.remove_prefix(comma + 1);
        // The loop ends on an empty rest, so the item behind a last comma is added here.
        if (word.empty()) items.emplace_back();
    }
    return items;
}

class TableParser {
public:
    TableParser(std::string_view text, std::string_view fileName) : m_File(text, fileName) {}

    HostTable Parse() {
        // Must come first, since it fills m_Names and m_EmptyRow, which the table and its rows are
        // made from.
        auto line = ParseColumns();
        const auto end = m_File.lines.cend();
        HostTable table(m_Names);
        while (line != end) {
            // A line that isn't indented begins a row, and indented ones continue it. With the
            // columns id:i name:t hp:f speed:f, "7 guard" leaves next at 2, so an indented "100
            // 1.5" sets hp and speed, just as "hp 100 speed 1.5" would.
            std::vector<HostValue> row = m_EmptyRow;
            std::size_t next = SetInOrder(*line, row, 0);
            while (++line != end && line->indented) {
                // The first word decides for the whole line. Setting by name doesn't move next, so
                // a later line of numbers goes on where the last values in order ended.
                if (IsNumber(line->words[0]))
                    next = SetInOrder(*line, row, next);
                else
                    SetByName(*line, row);
            }
            while (row.size() > 1 && row.back() == m_EmptyRow[row.size() - 1]) row.pop_back();  // it reads the same
            // Popping leaves the capacity of a full row, and moving the row into the table would
            // keep it.
            row.shrink_to_fit();
            table.AddRow(std::move(row));
        }
        return table;
    }

    /// Answers the line behind them.
    std::vector<TextLine>::const_iterator ParseColumns() {
        auto line = m_File.lines.cbegin();
        // A file that can't be read ends up here too, because the callers pass an empty text for
        // it.
        if (line == m_File.lines.cend()) throw TextFileError(m_File.name, 1, "the line of column names is missing");
        do {
            for (const std::string& word : line->words) AddColumns(*line, word);
        } while (++line != m_File.lines.cend() && line->indented);
        return line;
    }
    const std::vector<std::string>& ColumnNames() const { return m_Names; }

private:
    /// "name:type", or "name_1..3:type" for three of them.
    void AddColumns(const TextLine& line, const std::string& word) {
        // Without a colon the type name stays empty, which matches no column type and so leads to
        // the message below.
        const std::size_t colon = word.rfind(':');
        const std::string name = word.substr(0, colon);
        const std::string_view typeName =
            colon == word.npos ? std::string_view() : std::string_view(word).substr(colon + 1);
        const auto type = std::ranges::find(kColumnTypes, typeName, &ColumnType::name);
        if (type == std::end(kColumnTypes)) {
            m_File.Fail(line, "column \"" + word + "\" needs a type: NAME:i, :f, :t, :i[] or :t[]");
        }

        const std::size_t dots = name.find("..");
        if (dots == name.npos) return AddColumn(line, name, type->empty);
        const std::string_view start = std::string_view(name).substr(0, dots);
        // Finds where the number at the end of the start begins. For "slot_1..3" the start is
        // "slot_1" and the stem 5 letters long, which gives slot_1, slot_2 and slot_3. If the
        // start is all digits, npos + 1 wraps to 0 and the names are bare numbers.
        const std::size_t stem = start.find_last_not_of("0123456789") + 1;
        const std::int32_t first = m_File.Int(line, start.substr(stem));
        const std::int32_t last = m_File.Int(line, std::string_view(name).substr(dots + 2));
        // At most 1000 columns, such as 0..999. The first number has no sign and the order is
        // checked before, so the subtraction can't overflow.
        if (last < first || last - first >= 1000) m_File.Fail(line, "\"" + name + "\" is no range of columns");
        for (std::int32_t i = first; i <= last; ++i) {
            AddColumn(line, name.substr(0, stem) + std::to_string(i), type->empty);
        }
    }

    void AddColumn(const TextLine& line, const std::string& name, const HostValue& empty) {
        // Names must be unique because SetByName takes the first match.
        if (name.empty() || std::ranges::count(m_Names, name)) {
            m_File.Fail(line, "column name \"" + name + "\" is empty or used twice");
        }
        // Both lists grow together: a column has the same index in the names, the empty row and
        // each row being filled.
        m_Names.push_back(name);
        m_EmptyRow.push_back(empty);
    }

    static bool IsNumber(std::string_view word) {
        // A loose test by characters, so that a list such as "1,2,3" also counts. "1e5" doesn't,
        // and would be taken for a column name.
        return !word.empty() && word.find_first_not_of("0123456789.,-") == word.npos;
    }

    /// Answers which column is the next one.
    std::size_t SetInOrder(const TextLine& line, std::vector<HostValue>& row, std::size_t first) const {
        const std::size_t end = first + line.words.size();
        // Checked for the whole line before the first value is set: two words from column 3 on
        // need 5 columns.
        if (end > row.size()) {
            m_File.Fail(line, "the row has " + std::to_string(end) + " values, the table only " +
                                  std::to_string(row.size()) + " columns");
        }
        for (std::size_t i = first; i < end; ++i) Set(line, i, line.words[i - first], row);
        return end;
    }

    void SetByName(const TextLine& line, std::vector<HostValue>& row) const {
        // Words come in pairs of name and value. A column that was set before is overwritten.
        for (std::size_t i = 0; i < line.words.size(); i += 2) {
            const auto name = std::ranges::find(m_Names, line.words[i]);
            if (name == m_Names.end()) m_File.Fail(line, "the table has no column \"" + line.words[i] + "\"");
            if (i + 1 == line.words.size()) m_File.Fail(line, "column \"" + *name + "\" gets no value");
            Set(line, static_cast<std::size_t>(name - m_Names.begin()), line.words[i + 1], row);
        }
    }

    void Set(const TextLine& line, std::size_t column, const std::string& word, std::vector<HostValue>& row) const {
        try {
            // The value already in the row picks the Read overload, so a column keeps its type in
            // every row.
            std::visit([&](auto& value) { Read(line, word, value); }, row[column]);
        } catch (const TextFileError&) {
            // Replaces the reader's own error with one that names the column and the whole word,
            // not just one item of a list.
            m_File.Fail(line, "column \"" + m_Names[column] + "\" can't hold \"" + word + "\"");
        }
    }

    void Read(const TextLine& line, const std::string& word, std::int32_t& out) const { out = m_File.Int(line, word); }
    void Read(const TextLine& line, const std::string& word, float& out) const { out = m_File.Real(line, word); }
    void Read(const TextLine&, const std::string& word, std::string& out) const { out = word; }
    void Read(const TextLine&, const std::string& word, std::vector<std::string>& out) const { out = SplitList(word); }
    void Read(const TextLine& line, const std::string& word, std::vector<std::int32_t>& out) const {
        // An earlier line of the same row may have filled the list already; the new value replaces
        // it.
        out.clear();
        for (const std::string& item : SplitList(word)) out.push_back(m_File.Int(line, item));
    }

    TextFile m_File;
    std::vector<std::string> m_Names;
    std::vector<HostValue> m_EmptyRow;
};

}  // namespace

std::vector<std::string> ReadColumnNames(const fs::path& file) {
    const std::string text = ReadFile(file).value_or("");
    TableParser parser(text, file.string());
    parser.ParseColumns();
    return parser.ColumnNames();
}

// "012_guns.txt" gives 12, while "guns.txt", "12.csv" and "12345.txt" give nothing. The limit of
// four digits also keeps stoi within range.
std::optional<int> TableNumber(const fs::path& path) {
    const std::string name = path.filename().string();
    const std::size_t digits = std::min(name.find_first_not_of("0123456789"), name.size());
    if (path.extension() != ".txt" || digits == 0 || digits > 4) return {};
    return std::stoi(name.substr(0, digits));
}

fs::path FindTableFile(const fs::path& folder, int number) {
    // With an error code, a folder that can't be opened looks empty instead of throwing, and the
    // answer is an empty path.
    std::error_code missing;
    for (const fs::directory_entry& entry : fs::directory_iterator(folder, missing))
        if (TableNumber(entry.path()) == number) return entry.path();
    return {};
}

HostTable ParseHostTable(std::string_view text, std::string_view fileName) {
    return TableParser(text, fileName).Parse();
}

std::map<int, HostTable> ReadHostTables(const fs::path& folder) {
    std::map<int, HostTable> tables;
    // Kept apart from the tables, because a table without rows isn't stored, yet a second file
    // with its number must still be refused.
    std::set<int> numbers;
    std::error_code error;
    for (const fs::directory_entry& entry : fs::directory_iterator(folder, error)) {
        const std::optional<int> number = TableNumber(entry.path());
        if (!number) continue;
        const std::string file = entry.path().string();
        if (!numbers.insert(*number).second) {
            throw TextFileError(file, 1, "another file also holds table " + std::to_string(*number));
        }
        HostTable table = ParseHostTable(ReadFile(entry.path()).value_or(""), file);
        if (table.GetRowCount() > 0) tables.emplace(*number, std::move(table));
    }
    return tables;
}

}  // namespace host
