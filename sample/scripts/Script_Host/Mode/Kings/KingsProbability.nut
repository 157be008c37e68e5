// The kings mode: how often something is drawn, in percent.

Kings_Probability_MissionCard_RandomCard_Chance <- 20;  // an offer has the card that becomes another one
Kings_Probability_MissionCard_Normal_Chance <- 50;      // from the fourth offer on
Kings_Probability_MissionCard_VeryHard_Chance <- 30;    // from the sixth offer on
