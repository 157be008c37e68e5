// A match as a text file: what the application around a server would say about it. sample/matches/ has examples.
//
//     map     1             # its number in the table of maps
//     game    bomb          # what is played, by name or number
//     rounds  5             # that a team has to win
//     player  Anna 0        # a name and a team
//         weapons 101 102   # numbers of items
//
// The tables in match_file.cpp list all settings, and all that a player can have.
#pragma once

#include "host/server_app.h"

#include <optional>
#include <string_view>

namespace host {

struct MatchDescription {
    std::int16_t map = 0;
    MapOptions mapOptions;
    std::optional<std::int32_t> minimumPlayers;  ///< the match may start with so few
    Room room;
};

/// Of a game type, as match files call it. Empty for an unknown one.
std::string_view NameOfGame(int gameType);

/// Throws TextFileError.
MatchDescription ParseMatch(std::string_view text, std::string_view fileName);

}  // namespace host
