// Reads the fields of one record, from a list of a table file or from a row of a host table. A table says once for each
// field what it is called in the file and which column holds it:
//
//     void Read(RecordReader& from, DistributionBoxBute& box) override {
//         from.Read(box.BonusType, "BonusType", 1);
//         from.Read(box.NumberOfDistribution, "NumberOfDistribution", 2);
//     }
//
// The type of the field says how a value is read. A list (std::array) takes the values of its key one by one, and a
// list of lists has a numbered key for each: "PerturbMin1", "PerturbMin2" ... What the file doesn't give stays as it
// was.
#pragma once

#include "data/lta.h"
#include "data/record_types.h"
#include "data/text_values.h"
#include "engine/host_table.h"
#include "engine/types.h"

#include <concepts>
#include <set>
#include <string>
#include <string_view>
#include <type_traits>

inline const HostColumn kNoColumn = -1;

/// How a field is read when its name and type don't say it all. Only `lower` matters to host tables.
struct FieldRule {
    const char* key = nullptr;     ///< in place of the field's name
    const char* preset = nullptr;  ///< a key whose values hold where the field's own key has none
    int first = 1;                 ///< number of the first value that is meant
    int needs = 0;                 ///< with fewer values the table has a mistake; those that are there count
    int exactly = 0;               ///< with more or fewer the key doesn't count
    float times = 1;
    bool degrees = false;   ///< the value is in degrees, the field in radians
    bool lower = false;     ///< in lower case
    int counts = 0;         ///< the field holds how many values the key has, up to that many
    bool numbered = false;  ///< each element of the list has a numbered key of its own
    int firstNumber = 1;    ///< of such keys
    bool repeated = false;  ///< each element has a key of its own, and all are called the same
    bool oneCell = false;   ///< a host table holds the whole list in one place, even an empty one
};

template <class Value>
inline constexpr bool kIsList = false;
template <class Value, std::size_t Count>
inline constexpr bool kIsList<std::array<Value, Count>> = true;

/// Tells what is wrong in a table file, by line and field.
class TableReport {
public:
    explicit TableReport(std::string_view file) : m_File(file) {}
    ~TableReport();

    void Complain(int line, std::string_view text);
    void Expect(std::string_view key) {
        if (!m_Keys.contains(key)) m_Keys.emplace(key);
    }
    void ExpectRepeated(std::string_view key) {
        Expect(key);
        if (!m_Repeated.contains(key)) m_Repeated.emplace(key);
    }
    /// Fields that nobody has expected, that stand there twice, or that lack their brackets.
    void FindStrayFields(const CLTAElement& record);

private:
    std::string m_File;
    std::set<std::string, std::less<>> m_Keys, m_Repeated;
    int m_nComplaints = 0;
};

class RecordReader {
public:
    RecordReader(const CLTAElement& record, TableReport& report) : m_pRecord(&record), m_pReport(&report) {}
    explicit RecordReader(HostRow row) : m_Row(row) {}

    HostRow Row() const { return m_Row; }  ///< false when the record comes from a file
    const CLTAElement* Find(std::string_view key);
    std::vector<const CLTAElement*> FindAll(std::string_view key);  ///< all lists of a repeated key

    template <class Value>
    void Read(Value& field, const char* name, const HostColumn& column = kNoColumn, const FieldRule& rule = {}) {
        if (m_Row) {
            ReadRow(field, column, rule);
            return;
        }
        if (rule.preset) ReadKey(field, rule.preset, rule);
        ReadKey(field, rule.key ? rule.key : name, rule);
    }

    /// One value of a list. It says what is wrong with it.
    template <class Value>
    void ReadValue(Value& field, const CLTAElement& list, int number, const FieldRule& rule = {}) {
        const CLTAElement* const value = list.Value(number);
        if (value && !Convert(value->Text(), field, rule)) Complain(list, *value);
    }

    /// Says that a list can't hold that value, which is a text or a list itself.
    void Complain(const CLTAElement& list, const CLTAElement& value);

private:
    bool Suits(const CLTAElement& list, const FieldRule& rule);
    void ComplainOfBlanks(const CLTAElement& list);  ///< of one text that was read as several

    template <class Value>
    void ReadKey(Value& field, std::string_view key, const FieldRule& rule) {
        const CLTAElement* const list = Find(key);
        if (!list || !Suits(*list, rule)) return;
        if constexpr (std::integral<Value>) {
            if (rule.counts > 0) {
                field = static_cast<Value>(std::min(list->ValueCount(), rule.counts));
                return;
            }
        }
        const bool isWhole = rule.first == 1 && rule.needs < 2 && rule.exactly == 0;  // others read the rest
        if (!std::is_arithmetic_v<Value> && isWhole && list->ValueCount() > 1) ComplainOfBlanks(*list);
        ReadValue(field, *list, rule.first, rule);
    }

    void ReadKey(LTVector& field, std::string_view key, const FieldRule& rule) {
        std::array<float, 3> values{field.x, field.y, field.z};
        ReadKey(values, key, rule);
        field = {values[0], values[1], values[2]};
    }

    template <class Value, std::size_t Count>
    void ReadKey(std::array<Value, Count>& field, std::string_view key, const FieldRule& rule) {
        if (kIsList<Value> || rule.numbered) {
            for (std::size_t i = 0; i < Count; ++i) {
                ReadKey(field[i], std::string(key) + std::to_string(rule.firstNumber + static_cast<int>(i)), rule);
            }
        } else if constexpr (!kIsList<Value>) {
            if (rule.repeated) {
                const std::vector<const CLTAElement*> lists = FindAll(key);
                for (std::size_t i = 0; i < std::min(Count, lists.size()); ++i) ReadValue(field[i], *lists[i], 1, rule);
            } else if (const CLTAElement* const list = Find(key); list && Suits(*list, rule)) {
                for (std::size_t i = 0; i < Count; ++i) {
                    ReadValue(field[i], *list, rule.first + static_cast<int>(i), rule);
                }
            }
        }
    }

    /// A list fills as many columns, unless one column holds them all.
    template <class Value, std::size_t Count>
    void ReadRow(std::array<Value, Count>& field, const HostColumn& column, const FieldRule& rule) {
        const std::size_t inColumn = std::max(m_Row.Ints(column).size(), m_Row.Texts(column).size());
        for (std::size_t i = 0; i < Count; ++i) {
            if (inColumn == 0 && !rule.oneCell)
                ReadRow(field[i], Next(column, i), rule);
            else if constexpr (!kIsList<Value>)
                ReadRowItem(field[i], column, i, rule);
        }
    }

    template <class Value>
    void ReadRow(Value& field, const HostColumn& column, const FieldRule& rule) {
        if (column.position < 0 && column.name.empty()) return;
        if constexpr (std::same_as<Value, bool>)
            field = m_Row.Bool(column);
        else if constexpr (std::integral<Value>)
            field = static_cast<Value>(m_Row.Int(column));
        else if constexpr (std::floating_point<Value>)
            field = m_Row.Real(column);
        else if constexpr (std::same_as<Value, LTVector>)
            field = {m_Row.Real(column), m_Row.Real(Next(column, 1)), m_Row.Real(Next(column, 2))};
        else
            Convert(m_Row.Text(column), field, rule);
    }

    template <class Value>
    void ReadRowItem(Value& field, const HostColumn& column, std::size_t index, const FieldRule& rule) {
        if constexpr (std::is_arithmetic_v<Value>) {
            if (index < m_Row.Ints(column).size()) field = static_cast<Value>(m_Row.Ints(column)[index]);
        } else {
            if (index < m_Row.Texts(column).size()) Convert(m_Row.Texts(column)[index], field, rule);
        }
    }

    static HostColumn Next(const HostColumn& column, std::size_t distance) {
        return column.position < 0 ? column : HostColumn(column.position + static_cast<int>(distance));
    }

    // They answer whether the text is such a value. The field takes what can be made of it, nevertheless.

    template <std::integral Value>
    static bool Convert(std::string_view text, Value& field, const FieldRule&) {
        const std::int64_t number = ParseWhole(text);
        field = static_cast<Value>(number);
        const std::int64_t limit = std::int64_t{1} << 8 * sizeof(Value);
        return IsNumber(text) && number < limit && number >= -limit / 2;
    }
    static bool Convert(std::string_view text, float& field, const FieldRule& rule);
    template <std::size_t Size, std::size_t Capacity>
    static bool Convert(std::string_view text, FixedText<Size, Capacity>& field, const FieldRule& rule) {
        field = rule.lower ? std::string_view(ToLowerCopy(text)) : text;
        return text.size() <= Capacity;
    }

    const CLTAElement* m_pRecord = nullptr;
    TableReport* m_pReport = nullptr;
    HostRow m_Row;
};
