// BrokenStation: a party holds its core against rounds of monsters. Times in seconds.

AI2_NumofGameClearPoint <- 12;   // damage to the core that loses the match
AI2_WaitGameStartTime <- 3;      // before the first round
AI2_LevelBreakTime <- 5.0;       // between two rounds
AI2_WaitGameEndTime <- 3.0;

AI2_MAXROUND_EASY <- 3;
AI2_MAXROUND_NOMAL <- 15;

// What everybody earns when a round is won.
AI2_RoundClearPoint <- 0;
function GetDefenceRoundClearPoint(round) {
    AI2_RoundClearPoint <- 5 + 2 * round;
}

// From 1, the best, to 5. A lost core leaves no minutes.
AI2_Rank <- 0;
function GetAI2Rank(score, reward, minutes) {
    local worth = minutes > 0 ? reward + score / minutes : 0;
    AI2_Rank <- worth >= 1000 ? 1 : worth >= 500 ? 2 : worth >= 200 ? 3 : worth >= 50 ? 4 : 5;
}

// Way points lead to their NextIndex in the level. Those here have a choice: the next one and how often it is taken,
// in turn.
AI2_MAP_WayData20 <- "1,1, 3,1";

// The start points from which each kind comes, where no row below says it.
KaboomPot_TeamIndex <- 1;
Sprinter_TeamIndex <- 1;
SparkMole_TeamIndex <- 2;
AcidPot_TeamIndex <- 1;
StoneLouser_TeamIndex <- 2;
BigCrawler_TeamIndex <- 1;
Crawler_TeamIndex <- 1;
Disaster_TeamIndex <- 2;
Demolisher_TeamIndex <- 2;
GhostRunner_TeamIndex <- 1;
EnergySpeater_TeamIndex <- 2;
Stagger_TeamIndex <- 1;

// What monsters of this map can bear, and how far they see, in metres.
BrokenStation_Monsters <- {
    KaboomPot = [80, 10], Sprinter = [120, 15], SparkMole = [100, 10], AcidPot = [80, 10], StoneLouser = [200, 15],
    BigCrawler = [200, 12], Crawler = [50, 15], Disaster = [600, 15], Demolisher = [500, 15], GhostRunner = [100, 10],
    EnergySpeater = [150, 20], Stagger = [100, 12]
};
function InitializeToAI_BrokenStation(name, monster) {
    local values = BrokenStation_Monsters[name.slice(0, name.find("_"))];
    monster.HP = values[0];
    monster.SearchRange = values[1];
    if (name != "EnergySpeater_BrokenStation") return; // it has no such values of its own
    monster.Speed = 350.0;                             // cm a second
    monster.Fuel = 8;
    monster.CoreDamage = 1;
}
