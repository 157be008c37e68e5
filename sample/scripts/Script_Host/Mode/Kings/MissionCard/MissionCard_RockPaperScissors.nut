// The mission card with rock, paper and scissors. Times are seconds.

Kings_RockPaperScissorsPosInfo <- "16,17,18";  // the places of the three answers, each of which beats the one before it
Kings_RPS_AnswerRadius <- 200;
Kings_RPS_MaxRound <- 3;
Kings_RPS_DrawDamage <- 30;
Kings_RPS_NoneSelectDamage <- 100;
Kings_RPS_DefeatDamage <- 60;
Kings_RPS_StageTime_None <- 0;
Kings_RPS_StageTime_ChoiceCommander <- 3;
Kings_RPS_StageTime_ChoiceFollower <- 5;
Kings_RPS_StageTime_Result <- 1.5;
