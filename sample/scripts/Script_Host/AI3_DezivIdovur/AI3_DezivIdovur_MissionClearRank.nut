// What players get points for in a mission of the canyon, and the points that each rank takes.

DezivIdovur_Difficulty_RankPoint_Easy <- 0;
DezivIdovur_Difficulty_RankPoint_Normal <- 5;
DezivIdovur_Difficulty_RankPoint_Hard <- 10;
DezivIdovur_Difficulty_RankPoint_Asceticism <- 15;
DezivIdovur_Difficulty_RankPoint_Nightmare <- 20;

// By the damage in the match.
DezivIdovur_DamageRank_RankPoint_First <- 20;
DezivIdovur_DamageRank_RankPoint_Second <- 15;
DezivIdovur_DamageRank_RankPoint_Third <- 10;
DezivIdovur_DamageRank_RankPoint_Fourth <- 5;
DezivIdovur_DamageRank_RankPoint_Fifth <- 0;

// One for so much damage in the mission.
DezivIdovur_Damage_RankPoint_Division <- 200;
DezivIdovur_Damage_RankPoint_Max <- 40;

DezivIdovur_Boss_RankPoint_Clear <- 10; // for the living
DezivIdovur_Boss_RankPoint_ClearFail <- 0;
DezivIdovur_LowLevelParty_RankPoint_HighLevelUser <- 10;
DezivIdovur_LowLevelParty_RankPoint_LowLevelUser <- 0;

DezivIdovur_Grade_RankPoint_B <- 0;
DezivIdovur_Grade_RankPoint_A <- 20;
DezivIdovur_Grade_RankPoint_AA <- 35;
DezivIdovur_Grade_RankPoint_S <- 50;
DezivIdovur_Grade_RankPoint_SS <- 65;

// Percent on the special boxes, by rank.
DezivIdovur_SpecialClearBox_Buff_B <- 0;
DezivIdovur_SpecialClearBox_Buff_A <- 1;
DezivIdovur_SpecialClearBox_Buff_AA <- 2;
DezivIdovur_SpecialClearBox_Buff_S <- 4;
DezivIdovur_SpecialClearBox_Buff_SS <- 8;
