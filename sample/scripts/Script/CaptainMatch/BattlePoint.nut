// Points of the captain match.

Observer <- 1;
Loser <- 5;
Winner <- 20;
WinningStreak <- 10;        // more than one fight won in a round
GameWinningStreak <- 30;    // four or more
Revenge <- 10;
FastWin <- 10;
BlockWinningStreak <- 10;
FinalWin <- 30;             // as the last one of the team
TeamRoundWin <- 15;
TagAfterWin <- 10;          // by somebody who has come in by a tag
TagSuccess <- 5;
EnemyTag <- 5;
