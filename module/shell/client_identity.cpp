/*
 * Reads a client's name and team from the line the engine holds for it. With "-UserName=Ann
 * -Team=1" the name is Ann and the team 1; without the user name option the whole line is the
 * name.
 */
#include "shell/client_identity.h"

#include "data/text_values.h"
#include "shell/globals.h"

#include <algorithm>

namespace {

constexpr std::size_t kMaxNameLength = 12;

// Letter case counts.
constexpr std::string_view kUserNameOption = "-UserName=";
constexpr std::string_view kTeamOption = "-Team=";

}  // namespace

std::string_view ReadClientOption(std::string_view line, std::string_view key, std::string_view otherwise) {
    const std::size_t place = line.find(key);
    if (place == line.npos) return otherwise;
    line.remove_prefix(place + key.size());
    // Without a further blank the rest of the line is taken.
    return line.substr(0, line.find(' '));
}

ClientIdentity ParseClientUserName(HCLIENT client) {
    const std::string line = g_pServer->ClientName(client);
    ClientIdentity identity{.name = line, .hasUserName = line.find(kUserNameOption) != line.npos};
    if (identity.hasUserName) {
        identity.name = ReadClientOption(line, kUserNameOption, {});
        // A missing team option is read as 255.
        identity.team = static_cast<std::uint8_t>(ParseInt(ReadClientOption(line, kTeamOption, "255")));
    }
    identity.name.resize(std::min(identity.name.size(), kMaxNameLength));
    return identity;
}
