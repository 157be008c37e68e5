#include "engine/host_table.h"

#include <algorithm>
#include <array>

namespace {

/// The value when it has that type, else an empty one.
template <class Type>
const Type& ValueOr(const HostValue* value) {
    static const Type none{};
    const Type* const found = value ? std::get_if<Type>(value) : nullptr;
    return found ? *found : none;
}

std::int32_t CutTowardZero(float value) {
    constexpr float limit = 2147483648.0f;
    return value > -limit && value < limit ? static_cast<std::int32_t>(value) : 0;
}

/// The position of the column that was asked for last, and the number of columns when there is none.
std::size_t s_nLastColumn = 0;

/// The same places of the code ask for the same columns again: a guess, which is checked, spares most searches.
[[gnu::noinline]] std::size_t SearchColumn(const std::vector<std::string>& names, std::string_view name) {
    static std::array<std::uint16_t, 512> s_anPositions{};  // by where the name lies in memory
    const auto address = reinterpret_cast<std::uintptr_t>(name.data());
    std::uint16_t& guess = s_anPositions[(address ^ address >> 9) % s_anPositions.size()];
    if (guess >= names.size() || names[guess] != name)
        guess = static_cast<std::uint16_t>(std::ranges::find(names, name) - names.begin());
    return guess;
}

/// Records are mostly read in the order of their columns.
std::size_t FindColumn(const std::vector<std::string>& names, std::string_view name) {
    const std::size_t next = s_nLastColumn + 1;
    return s_nLastColumn = next < names.size() && names[next] == name ? next : SearchColumn(names, name);
}

}  // namespace

const HostValue* HostRow::Find(HostColumn column) const {
    if (!m_pTable) return nullptr;
    const std::size_t position = column.position < 0 ? FindColumn(m_pTable->m_ColumnNames, column.name)
                                                     : static_cast<std::size_t>(column.position);
    const std::vector<HostValue>& values = m_pTable->m_Rows[static_cast<std::size_t>(m_nIndex)];
    return position < values.size() ? &values[position] : nullptr;
}

std::int32_t HostRow::Int(HostColumn column) const {
    const HostValue* const value = Find(column);
    if (value && std::holds_alternative<float>(*value)) return CutTowardZero(std::get<float>(*value));
    return ValueOr<std::int32_t>(value);
}

float HostRow::Real(HostColumn column) const {
    const HostValue* const value = Find(column);
    if (value && std::holds_alternative<std::int32_t>(*value)) {
        return static_cast<float>(std::get<std::int32_t>(*value));
    }
    return ValueOr<float>(value);
}

const std::string& HostRow::Text(HostColumn column) const { return ValueOr<std::string>(Find(column)); }
const std::vector<std::int32_t>& HostRow::Ints(HostColumn column) const {
    return ValueOr<std::vector<std::int32_t>>(Find(column));
}
const std::vector<std::string>& HostRow::Texts(HostColumn column) const {
    return ValueOr<std::vector<std::string>>(Find(column));
}

void HostTable::AddRow(std::vector<HostValue> values) {
    const int index = GetRowCount();
    m_Rows.push_back(std::move(values));
    if (!m_Rows.back().empty() && std::holds_alternative<std::int32_t>(m_Rows.back().front())) {
        m_RowsByKey.emplace(std::get<std::int32_t>(m_Rows.back().front()), index);
    }
}

HostRow HostTable::GetRowAt(int index) const {
    return index >= 0 && index < GetRowCount() ? HostRow{*this, index} : HostRow{};
}

HostRow HostTable::GetRowByKey(std::int32_t key, int which) const {
    auto [row, end] = m_RowsByKey.equal_range(key);
    if (which < 0) return {};
    for (; row != end; ++row) {
        if (which-- == 0) return {*this, row->second};
    }
    return {};
}

HostRow HostTable::FindRowByName(std::string_view name) const {
    return FindRow([=](HostRow row) { return row.Text(0) == name; });
}
