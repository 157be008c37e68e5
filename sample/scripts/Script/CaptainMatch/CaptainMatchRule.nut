// Times of the captain match, in seconds unless it says otherwise.

CaptainMatchPlayTime <- 60.0;                   // a fight
CaptainMatchFirstBattleListShowTime <- 8.0;     // before the first fight of a round
CaptainMatchNormalBattleListShowTime <- 5.0;    // before the others
CaptainMatchTagResultShowTime <- 3.0;
CaptainMatchNormalResultShowTime <- 4.0;        // after a fight

CaptainMatchTeamTagCount <- 2;                  // in a round
CaptainMatchTagAcceptTime <- 5000;              // milliseconds
