/*
 * Turns a message number into text for log lines, with a table built from message_list.inc. The
 * number itself is the index, so compilation fails unless the list counts up from 0 without gaps.
 */
#include "protocol/message_numbers.h"

#include <array>
#include <cstddef>

namespace {

constexpr const char* kNames[] = {
#define MESSAGE(number, name) #name,
#include "protocol/message_list.inc"
#undef MESSAGE
    "MESSAGE_ID_NUM",
};

consteval bool IsListInOrder() {
    int expected = 0;
    for (const int number : {
#define MESSAGE(number, name) number,
#include "protocol/message_list.inc"
#undef MESSAGE
         }) {
        if (number != expected++) return false;
    }
    return true;
}
static_assert(IsListInOrder(), "the names are found by their place");

}  // namespace

const char* GetMessageName(int number) {
    // The last entry answers for MESSAGE_ID_NUM itself; anything above gets the fallback text.
    return number >= 0 && static_cast<std::size_t>(number) < std::size(kNames) ? kNames[number] : "unknown message";
}
