/*
 * Makes CGameRule_AIMode a kind of GameRule, to be used through that base.
 */
#pragma once

#include "rules/game_rule.h"

class CGameRule_AIMode : public GameRule {};
