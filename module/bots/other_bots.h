// What a bot asks of the others in its match, and what reaches all of them.
#pragma once

#include "bots/bot_state.h"
#include "engine/types.h"
#include "shell/numbers.h"

#include <boost/container/static_vector.hpp>

class AIServerObject_Bot;

/// The first living one that would touch `bot` if it stood at that place. Null for none.
AIServerObject_Bot* FindBotAt(const LTVector& place, const AIServerObject_Bot& bot);
int CountBotsWithOwnLists(int team);  ///< that walk the routes of their weapon's class
bool IsListIndexTakenByOtherBot(int slot, int team, int listIndex);
/// The living of the other teams whom a sphere around the bot touches. The nearest come first; heights don't count
/// there.
boost::container::static_vector<HOBJECT, kMaxPlayers> FindEnemiesAround(const AIServerObject_Bot& bot, float radius);
void NotifyNoise(HOBJECT source, BotNoise kind);  ///< to the bots of the other team
