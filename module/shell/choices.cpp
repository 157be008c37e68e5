/*
 * Turns a text into its place in a list of choices; the first entry of equal length and letters
 * wins.
 */
#include "shell/choices.h"

#include <strings.h>

int FindChoice(std::span<const char* const> choices, std::string_view text) {
    for (std::size_t i = 0; i < choices.size(); ++i) {
        const std::string_view choice = choices[i];
        if (choice.size() == text.size() && strncasecmp(choice.data(), text.data(), text.size()) == 0)
            return static_cast<int>(i);
    }
    return -1;
}
