// The built-in log texts. log_messages.inc lists them.
#pragma once

#include "shell/log.h"

enum LogMessage : int {
    kNoLogMessage = 99,  ///< the first one has number 100
#define LOG_MESSAGE(name, level, text) name,
#include "shell/log_messages.inc"
#undef LOG_MESSAGE
};

const char* GetLogMsgFormat(int number);  ///< with places for values; empty for an unknown number
PrintLevel GetLogMsgLevel(int number);

/// Prints a text with its values, at its own level.
template <class... Args>
void PrintLogMsg(LogMessage message, const Args&... values) {
    PrintLogText(GetLogMsgLevel(message), GetLogMsgFormat(message), {ToLogValue(values)...});
}
