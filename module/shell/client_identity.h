// Who a client says it is.
#pragma once

#include "engine/types.h"
#include "shell/numbers.h"

#include <string>
#include <string_view>

/// Test clients name user and team in a line of options.
struct ClientIdentity {
    std::string name;  ///< at most 12 characters
    bool hasUserName = false;
    std::uint8_t team = kNoTeam;
};
ClientIdentity ParseClientUserName(HCLIENT client);

/// The text behind a key in such a line, up to the next blank; `otherwise` when the key is missing.
std::string_view ReadClientOption(std::string_view line, std::string_view key, std::string_view otherwise);
