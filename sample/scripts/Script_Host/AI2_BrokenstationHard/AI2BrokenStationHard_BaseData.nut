// BrokenStation in its hard form. Times in seconds.

AI2BH_NumofGameClearPoint <- 20; // damage to the core that loses the match
AI2BH_LevelBreakTime <- 5.0;     // between two rounds
AI2BH_WaitGameEndTime <- 3.0;

AI2_MAXROUND_HARD <- 6;

// The share of the core's limit that comes back after each round.
AI2BH_RoundRecoveryRate1 <- 0.05;
AI2BH_RoundRecoveryRate2 <- 0.05;
AI2BH_RoundRecoveryRate3 <- 0.1;
AI2BH_RoundRecoveryRate4 <- 0.1;
AI2BH_RoundRecoveryRate5 <- 0.15;

// What everybody earns when a round is won.
AI2BH_RoundClearPoint <- 0;
function GetDefenceRoundClearPoint_AI2BH(round) {
    AI2BH_RoundClearPoint <- 10 + 3 * round;
}

// From 1, the best, to 5. A lost core leaves no minutes.
AI2BH_Rank <- 0;
function GetAI2BHRank(score, reward, minutes) {
    local worth = minutes > 0 ? reward + score / minutes : 0;
    AI2BH_Rank <- worth >= 1500 ? 1 : worth >= 800 ? 2 : worth >= 400 ? 3 : worth >= 100 ? 4 : 5;
}

// Where the way parts: the next point and how often it is taken, in turn.
AI2BrokenHard_MAP_WayData20 <- "1,1, 3,1";

// The start points from which each kind comes, where no row says it. Those of team 3 lie behind the door.
KaboomPot_BrokenHard_TeamIndex <- 1;
Sprinter_BrokenHard_TeamIndex <- 1;
SparkMole_BrokenHard_TeamIndex <- 2;
AcidPot_BrokenHard_TeamIndex <- 1;
StoneLouser_BrokenHard_TeamIndex <- 2;
BigCrawler_BrokenHard_TeamIndex <- 1;
Crawler_BrokenHard_TeamIndex <- 1;
Disaster_BrokenHard_TeamIndex <- 2;
Demolisher_BrokenHard_TeamIndex <- 2;
EnergySpeater_BrokenHard_TeamIndex <- 2;
Stagger_BrokenHard_TeamIndex <- 1;
EliteStagger_BrokenHard_TeamIndex <- 1;
EliteSparkMole_BrokenHard_TeamIndex <- 2;
EliteEnergySpeater_BrokenHard_TeamIndex <- 2;
EliteBigCrawler_BrokenHard_TeamIndex <- 1;
EliteCrawler_BrokenHard_TeamIndex <- 1;
EliteDemolisher_BrokenHard_TeamIndex <- 2;
EliteDisaster_BrokenHard_TeamIndex <- 2;

// What monsters of this map can bear, and how far they see, in metres.
BrokenStationHard_Monsters <- {
    KaboomPot = [100, 10], Sprinter = [150, 15], SparkMole = [120, 10], AcidPot = [100, 10], StoneLouser = [240, 15],
    BigCrawler = [240, 12], Crawler = [60, 15], Disaster = [700, 15], Demolisher = [600, 15],
    EnergySpeater = [180, 20], Stagger = [120, 12],
    EliteStagger = [250, 15], EliteSparkMole = [250, 12], EliteEnergySpeater = [300, 25], EliteBigCrawler = [400, 15],
    EliteCrawler = [100, 20], EliteDemolisher = [900, 20], EliteDisaster = [1100, 20]
};
function InitializeToAI_BrokenStationHard(name, monster) {
    local kind = name.slice(0, name.find("_"));
    local values = BrokenStationHard_Monsters[kind];
    monster.HP = values[0];
    monster.SearchRange = values[1];
    if (kind != "EnergySpeater" && kind != "EliteEnergySpeater") return; // they have no such values of their own
    monster.Speed = 350.0;                                               // cm a second
    monster.Fuel = kind == "EnergySpeater" ? 8 : 20;
    monster.CoreDamage = kind == "EnergySpeater" ? 1 : 2;
}
