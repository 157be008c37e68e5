// What a match against bots is worth less than others.
#pragma once

struct GAMEPROTO_SS_GAMEEND;

/// Experience and game points of the people in the report. Whoever is of a high rank gets all.
void CutBotMatchRewards(GAMEPROTO_SS_GAMEEND& report, double factor);
