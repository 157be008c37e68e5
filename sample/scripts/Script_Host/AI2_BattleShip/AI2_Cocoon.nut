// Cocoons on the monsters' way. Percents, seconds and metres.

Cocoon_Fuel <- 5;
Cocoon_CreateDelayTime <- 20;           // until something hatches
Cocoon_KillAndRespawnAIPercent <- 50;   // a crawler comes for whoever has killed it
Cocoon_RespawnNearLengthCharacter <- 3.0; // who is so near when it appears wakes it at once
Cocoon_RespawnNearLengthWeapon <- 3.0;

Cocoon_Speedilo <- 25;
Cocoon_EnergySpeater <- 25;
Cocoon_BigCrawler <- 25;
Cocoon_BoomCrawler <- 25;

BonusCocoon_HP <- 300;
