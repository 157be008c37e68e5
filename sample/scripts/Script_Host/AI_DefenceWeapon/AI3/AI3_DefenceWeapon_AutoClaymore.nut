// The mine of tower and canyon that goes off when a monster comes. Ranges in metres, times in seconds.

Val_AI3DefenceWeaponAutoClaymoreDamage <- 0.0;
Val_AI3DefenceWeaponAutoClaymoreRange <- 6.0;
Val_AI3DefenceWeaponAutoClaymoreSearchRange <- 4.0;
Val_AI3DefenceWeaponAutoClaymoreCoolTime <- 20.0;
Val_AI3DefenceWeaponAutoClaymoreAutoDieTime <- 60.0;

function Get_AI3DefenceWeapon_AutoClaymoreData(grade) { ::Val_AI3DefenceWeaponAutoClaymoreDamage = 400.0 + 100 * grade; }
