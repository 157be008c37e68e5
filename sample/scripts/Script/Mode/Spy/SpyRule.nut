// The spy match. The server calls the function with the map's number, then reads the values. Times are seconds.

RoundPlayTime <- 0.0;
RoundWaitTime <- 0.0;
SpyActivityWaitTime <- 0.0;     // spies have no tasks before
SendStatsWaitTime <- 0.0;       // from the end of a round until the statistics are shown
BombWeaponIndex <- 65535;       // 65535: rounds without a bomb

function InitSpyModeRule(map) {
    RoundPlayTime = 120.0;
    RoundWaitTime = 5.0;
    SpyActivityWaitTime = 10.0;
    SendStatsWaitTime = 1.0;
    BombWeaponIndex = 15;
}
