// The machine-gun drone shoots at whoever comes near and stands free. Times in seconds, ranges in metres. The other one
// flies through the bonus round.

MachinegunDrone_HP <- 120;
MachinegunDrone_MoveSpeed <- 350.0; // cm a second
MachinegunDrone_SearchCharacter <- 0.15; // in hundreds
MachinegunDrone_Fuel <- 8;
MachinegunDrone_CoreDamage <- 1;

MachinegunDrone_Weapon_DamageRange <- 10.0;
MachinegunDrone_Attack1_Interval <- 1.0;
MachinegunDrone_Weapon_Damage1 <- 4;
MachinegunDrone_Weapon_FireRange1 <- 8.0;
MachinegunDrone_Strike_Delay1 <- 0.3;
MachinegunDrone_Attack2_Interval <- 1.5;
MachinegunDrone_Weapon_Damage2 <- 6;
MachinegunDrone_Weapon_FireRange2 <- 8.0;

BonusMachinegunDrone_HP <- 60;
BonusMachinegunDrone_MoveSpeed <- 400.0;
