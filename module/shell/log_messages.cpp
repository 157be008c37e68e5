/*
 * Looks up built-in log texts by number. The table and the enum come from the same list, so their
 * order agrees.
 */
#include "shell/log_messages.h"

#include <iterator>

namespace {

struct LogText {
    PrintLevel level;
    const char* format;
};

constexpr LogText kTexts[] = {
    {PrintLevel::Information, ""},  // kNoLogMessage
#define LOG_MESSAGE(name, level, text) {PrintLevel::level, text},
#include "shell/log_messages.inc"
#undef LOG_MESSAGE
};

const LogText& FindText(int number) {
    // 99 gives row 0 and 100 row 1; numbers outside the table also get the empty row 0.
    const int index = number - kNoLogMessage;
    return kTexts[index > 0 && index < static_cast<int>(std::size(kTexts)) ? index : 0];
}

}  // namespace

const char* GetLogMsgFormat(int number) { return FindText(number).format; }
PrintLevel GetLogMsgLevel(int number) { return FindText(number).level; }
