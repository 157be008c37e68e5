// BattleShip: a party holds its deck against rounds of monsters and three bosses. Times in seconds. How many rounds there
// are, and the waits that all defence maps have, stand in AI2BaseData.nut.

AI2BattleShip_NumofGameClearPoint <- 12; // damage to the core that loses the match

// Only if AI2BaseData.nut doesn't say it.
BATTLESHIP_AI2_MAXROUND_EASY <- 3;
BATTLESHIP_AI2_MAXROUND_NOMAL <- 15;

// What everybody earns when a round is won.
function GetBattleShipRoundClearPoint(round) {
    ::AI2_RoundClearPoint <- 5 + 3 * round;
}

// What monsters of this map can bear, and how far they see, in metres. Those without a speed of their own have three more
// values: it, in cm a second, the fuel that they leave, and the damage that they do to the core.
BattleShip_Monsters <- {
    BigCrawler = [200, 12], CocoonBigCrawler = [200, 12], Crawler = [50, 15], CocoonCrawler = [50, 15],
    Cocoon = [150, 0], BossChildCocoon = [150, 0],
    EnergySpeater = [150, 20, 350.0, 8, 1], CocoonEnergySpeater = [150, 20, 350.0, 8, 1],
    BattleShipHarpoonDrone = [100, 0, 450.0, 5, 1], MortarBot = [200, 20, 250.0, 10, 1],
    JetPackTrooper = [150, 15, 400.0, 8, 1], NormalJetPackTrooper = [150, 15, 400.0, 8, 1],
    ForceFieldTrooper = [250, 15, 350.0, 12, 1]
};
function InitializeToAI_BattleShip(name, monster) {
    local kind = name.slice(0, name.find("_"));
    if (!(kind in BattleShip_Monsters)) return;
    local values = BattleShip_Monsters[kind];
    monster.HP = values[0];
    monster.SearchRange = values[1];
    if (values.len() < 3) return;
    monster.Speed = values[2];
    monster.Fuel = values[3];
    monster.CoreDamage = values[4];
}

// How much faster monsters leap than a fall: on their arrival, out of the sky, and later.
AI2BattleShip_RespawnHighJump_AddSpeed <- 1.0;
AI2BattleShip_RespawnAirDrop_AddSpeed <- 3.0;
AI2BattleShip_NormalJump_AddSpeed <- 0.5;

// A boss pays fuel for so much damage.
AI2BattleShip_BossCareSystem_Damage <- 1000;
AI2BattleShip_BossCareSystem_AddFuel <- 20;

// When the last boss dies, the map goes on in slow motion: how long, and the factors for all, for players and for sounds.
RB_BulletTime_TimeAugment <- 3.0;
RB_BulletTime_GlobalFactor <- 0.3;
RB_BulletTime_PlayerFactor <- 0.5;
RB_BulletTime_SoundFactor <- 0.5;
