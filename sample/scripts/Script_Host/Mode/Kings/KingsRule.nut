// The kings mode: where its players stand when it begins anew. The numbers are those of the level's KingsMapPoints.

Kings_CommanderRespawnInfo <- 100;
Kings_KingRespawnInfo <- 101;
Kings_CenterRespawnInfo <- 102;          // everybody looks there before a fight
Kings_FollowerRespawnInfo <- "1,2,3,4,5,6,7,8,9,10,11,12,13,14,15";
