// What a match against bots is worth less than others, for whom of a low rank it is. Whoever is of a high one gets all.
#pragma once

struct GAMEPROTO_SS_GAMEEND;

/// Experience and game points of the people in the report.
void CutBotMatchRewards(GAMEPROTO_SS_GAMEEND& report, double factor);
