// The healing base of tower and canyon. Ranges in metres, times in seconds.

Val_AI3DefenceWeaponRecoveryHPBaseRange <- 4.0;
Val_AI3DefenceWeaponRecoveryHPBaseHealValue <- 0.0; // in a second
Val_AI3DefenceWeaponRecoveryHPBaseCoolTime <- 40.0;
Val_AI3DefenceWeaponRecoveryHPBaseAutoDieTime <- 20.0;

function Get_AI3DefenceWeapon_RecoveryHPBaseData(grade) { ::Val_AI3DefenceWeaponRecoveryHPBaseHealValue = 4.0 + grade; }
