// What the application around a server orders: the map, the room with its users, who has to go. Each function makes one
// message for HeadlessEngine::ReceiveFromServerApp.
#pragma once

#include "engine/message.h"
#include "shell/numbers.h"

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace host {

struct RoomItem {
    std::int32_t id = -1;
    std::uint16_t count = 1;
    std::uint64_t serial = 0;
};

/// The tech card of a bag.
struct TechCard {
    std::int8_t type = -1;  ///< -1: none
    std::uint8_t level = 0;
    std::vector<std::int32_t> gems;  ///< items, at most 10
};

/// In the tower modes.
struct DefenceWeapon {
    std::uint8_t type = 0;
    std::uint8_t level = 0;
};

struct RoomUser {
    std::string id;            ///< the login name by which the user's client is known; at most 12 letters
    std::string name;          ///< what the others see; at most 13 letters
    std::int32_t number = -1;  ///< of his account
    std::int8_t team = 0;
    bool isComputer = false;
    bool isObserver = false;
    std::int32_t character = -1;  ///< an item, like his clothes
    std::vector<std::int32_t> clothes;
    std::vector<RoomItem> items;        ///< what he owns, at most 30
    std::vector<std::int32_t> weapons;  ///< items of his first bag, at most 6
    TechCard techCard;                  ///< of the same bag
    DefenceWeapon defenceWeapon;
};

/// A match and its rules. Users have a slot each, from 0 to 15: in team matches the first eight for team 0.
struct Room {
    int gameType = kGameTypeTeamMatch;  ///< with 0 the map decides, which must not be one for training or bots
    int winType = 0;                    ///< 0 rounds, 1 kills, 2 minutes; in some modes a difficulty or a variant
    int goal = 0;                       ///< how many of them
    int rounds = -1;                    ///< to be won by a team, or played where teams win none; -1: no limit
    float respawnTime = 0;              ///< seconds
    bool teamDamage = false;
    bool startWithAnyPlayer = false;
    bool decidesMatch = false;  ///< a captain match
    bool tags = false;          ///< of a captain match
    bool throwingAxes = false;
    bool wireBomb = false;
    bool expansion = false;
    int weaponMode = 0;      ///< 0 all; where the map doesn't decide
    int botLevel = -1;       ///< 1 to 5; -1 in matches without bots
    int botWeaponMode = -1;  ///< as the tables of bot sets have it, with that level
    std::map<int, RoomUser> users;
};

struct MapOptions {
    std::uint8_t hostSlot = kNoPlayer;
    std::uint8_t subType = 0;  ///< of the rule: 7 for the hard variant of a defence map
    bool loadWorld = true;     ///< otherwise the match takes place in the world that is there
};

MessageWriter OrderMap(std::int16_t map, std::uint8_t gameType = 0, const MapOptions& options = {});
MessageWriter OrderRoom(const Room& room);
MessageWriter OrderLateUser(const Room& room, std::uint8_t slot, const RoomUser& user);
MessageWriter OrderKickAll();
MessageWriter OrderKick(std::int32_t userNumber);
MessageWriter OrderMinimumPlayers(std::int32_t count);  ///< the match may start with so few
MessageWriter OrderHandOver();    ///< the module describes the match in a GAMEPROTO_SC_GAME_RUNNING_INFO
MessageWriter OrderResumption();  ///< follows the room; who orders it writes that message behind it

}  // namespace host
