// The kings mode: what earns points.

Kings_GoalKingPoint <- 60;               // for whoever wants to become king

Kings_Point_None <- 0;
Kings_Point_SelectionCommander <- 10;
Kings_Point_UserKill <- 10;
Kings_Point_MissionSuccess <- 15;        // these two until a mission begins, which has its own
Kings_Point_MissionFail <- 0;
Kings_Point_BlockSuccess <- 5;           // to the commander, for each follower who has failed
Kings_Point_FreeKill <- 5;
Kings_Point_BlockKingCandidate <- 20;
Kings_Point_KingUserKill <- 20;
Kings_Point_FollowerAttacked <- 0;

Kings_Point_LimitedPoint <- 30;          // the most for those who have failed
Kings_Point_RandomMissionRatio <- 1.5;   // on everything in a mission that chance has chosen
