// Shipyard: a party holds one core, then another one, against rounds of monsters and their boss. Times in seconds.
// How long the waits are that all defence maps have stands in AI2BaseData.nut.

Shipyard_AI2_NumofGameClearPoint <- 20; // damage to the core that loses the match

SHIPYARD_AI2_MAXROUND_EASY <- 4;
SHIPYARD_AI2_MAXROUND_NOMAL <- 15;
SHIPYARD_AI2_CHANGE_STAGE <- 3; // before this round the players fall back to the second core

// What everybody earns when a round is won.
function GetShipyardRoundClearPoint(round) {
    ::AI2_RoundClearPoint <- 5 + 3 * round;
}

// What monsters of this map can bear, and how far they see, in metres. The others have it in their own scripts.
Shipyard_Monsters <- {
    KaboomPot = [80, 10], Sprinter = [120, 15], SparkMole = [100, 10], AcidPot = [80, 10], StoneLouser = [200, 15],
    BigCrawler = [200, 12], Crawler = [50, 15], Disaster = [600, 15], Demolisher = [500, 15],
    EnergySpeater = [150, 20], Stagger = [100, 12]
};
function InitializeToAI_ShipYard(name, monster) {
    local kind = name.slice(0, name.find("_"));
    if (!(kind in Shipyard_Monsters)) return;
    monster.HP = Shipyard_Monsters[kind][0];
    monster.SearchRange = Shipyard_Monsters[kind][1];
    if (kind != "EnergySpeater") return; // it has no such values of its own
    monster.Speed = 350.0;               // cm a second
    monster.Fuel = 8;
    monster.CoreDamage = 1;
}
