// What the players of the Wave modes earn experience for. Map kind 7 is the one-way map.

KillPlayer_DamageDistribute_Time <- 10.0; // seconds in which a hit counts for a kill
KillAI_DamageDistribute_Time <- 10.0;

function GetKillPlayer_Exp(victimLevel) {
    ::KillExp <- 40 + 10 * victimLevel;
}

function GetKillAI_Exp(mapKind) {
    ::KillExp <- mapKind == 7 ? 12 : 10;
}

// Tier 1 and 2 are towers, 3 an armoured car. Each player of the other team gets it.
function GetKillTurret_Exp(tier, mapKind) {
    ::KillExp <- 50 * tier;
}

// Everybody gets a bonus from time to time, which grows.

function GetBonusTime_Gap(mapKind) {
    ::TimeGap <- 30.0; // seconds
}

function GetTimeBonus_Exp(mapKind, lastBonus) {
    ::ExpResult <- lastBonus < 10.0 ? 10.0 : lastBonus + 1.0;
}
