// The server's log. It goes out through the engine.
#pragma once

#include "engine/server.h"
#include "engine/types.h"

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>

/// A value in a log line. Clients and objects show their number.
using LogValue = std::variant<std::int64_t, double, std::string_view>;

template <class T>
LogValue ToLogValue(const T& value) {
    if constexpr (std::same_as<T, HOBJECT> || std::same_as<T, HCLIENT>)
        return std::int64_t{value.id};
    else if constexpr (std::integral<T> || std::is_enum_v<T>)
        return static_cast<std::int64_t>(value);
    else if constexpr (std::floating_point<T>)
        return static_cast<double>(value);
    else
        return std::string_view(value);
}

/// Values that are missing, or of another kind than their place, do no harm.
std::string FormatLogText(std::string_view format, std::initializer_list<LogValue> values);

void PrintLogText(PrintLevel level, std::string_view format, std::initializer_list<LogValue> values);

/// Prints a text with its values; log_messages.h has the built-in ones.
template <class... Args>
void PrintLog(PrintLevel level, std::string_view format, const Args&... values) {
    PrintLogText(level, format, {ToLogValue(values)...});
}

/// The log texts of the server application, shared with the other servers of the machine.
bool InitLogger();
void TermLogger();
