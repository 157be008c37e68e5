// What players get points for when a boss of the tower dies, and the points that each rank takes.

RiveRariv_Difficulty_RankPoint_Easy <- 0;
RiveRariv_Difficulty_RankPoint_Normal <- 5;
RiveRariv_Difficulty_RankPoint_Hard <- 10;
RiveRariv_Difficulty_RankPoint_Asceticism <- 15;
RiveRariv_Difficulty_RankPoint_Nightmare <- 20;

// By the damage in the match.
RiveRariv_DamageRank_RankPoint_First <- 20;
RiveRariv_DamageRank_RankPoint_Second <- 15;
RiveRariv_DamageRank_RankPoint_Third <- 10;
RiveRariv_DamageRank_RankPoint_Fourth <- 5;
RiveRariv_DamageRank_RankPoint_Fifth <- 0;

// One for so much damage to the boss.
RiveRariv_Damage_RankPoint_Division <- 200;
RiveRariv_Damage_RankPoint_Max <- 40;

RiveRariv_Boss_RankPoint_Clear <- 10; // for the living
RiveRariv_Boss_RankPoint_ClearFail <- 0;
RiveRariv_LowLevelParty_RankPoint_HighLevelUser <- 10;
RiveRariv_LowLevelParty_RankPoint_LowLevelUser <- 0;

RiveRariv_Grade_RankPoint_B <- 0;
RiveRariv_Grade_RankPoint_A <- 20;
RiveRariv_Grade_RankPoint_AA <- 35;
RiveRariv_Grade_RankPoint_S <- 50;
RiveRariv_Grade_RankPoint_SS <- 65;

// Percent on the special boxes, by rank.
RiveRariv_SpecialClearBox_Buff_B <- 0;
RiveRariv_SpecialClearBox_Buff_A <- 1;
RiveRariv_SpecialClearBox_Buff_AA <- 2;
RiveRariv_SpecialClearBox_Buff_S <- 4;
RiveRariv_SpecialClearBox_Buff_SS <- 8;
