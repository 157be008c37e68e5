/*
 * Weakly returns value-initialised Wave team scores.
 */
#include "modes/wave/team_scores.h"

[[gnu::weak]] WaveTeamScores GetWaveTeamScores() { return {}; }
