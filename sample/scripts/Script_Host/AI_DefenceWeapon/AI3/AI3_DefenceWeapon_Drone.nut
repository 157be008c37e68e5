// The drones of tower and canyon fly before their owner and shoot what they see, by grade from 1 to 7. Ranges in
// metres, times in seconds, angles in degrees to each side. Speeds are centimetres from one update to the next, ten of
// which come in a second.

Drone_PlayerGapDistance <- 3.0;
Drone_PlayerGap_MaxHeight <- 1.4;

Drone_MoveUp_Acceleration <- 1000.0;
Drone_MoveUp_MaxSpeed <- 20.0;
Drone_MoveUp_BreakGapPoint <- 0.5;
Drone_MoveForward_Acceleration <- 2000.0;
Drone_MoveForward_MaxSpeed <- 60.0;
Drone_MoveForward_BreakGapPoint <- 1.0;
Drone_TraceOwner_Acceleration <- 2000.0;
Drone_TraceOwner_MaxSpeed <- 80.0;
Drone_TraceOwner_BreakGapPoint <- 1.0;

Drone_Search_TraceOwner_ChangeDelayTime <- 1.0;
Drone_SearchState_MaxAngle <- 50.0;
Drone_Searchtate_IdleTime <- 4.0; // from one side to the other

Drone_Attack_Interval <- 0.4;
Drone_Attack_MinRange <- 1.0;
Drone_Attack_SideAngle <- 45.0;

Val_AI3DefenceWeaponDroneDamage <- 0.0; // in a second; it shoots faster when it has a target
Val_AI3DefenceWeaponDroneRange <- 15.0;
Val_AI3DefenceWeaponDroneCoolTime <- 30.0;
Val_AI3DefenceWeaponDroneAutoDieTime <- 30.0;
AI3_DroneDamageRate <- 1.0;

function Get_AI3DefenceWeapon_DroneData(grade) { ::Val_AI3DefenceWeaponDroneDamage = 50.0 + 15 * grade; }

// Bosses of the tower take less from the drone that nobody pays for.
function Get_AI3DefenceWeapon_DroneDamageRate(kind) { ::AI3_DroneDamageRate = kind >= 221 && kind <= 225 ? 0.7 : 1.0; }
