// The mine of the defence maps that goes off when a monster comes. Ranges in metres, the angle in degrees to each side.

AI2_DefenceWeapon_AutoClaymore_Angle <- 60.0;
AI2_DefenceWeapon_AutoClaymore_VerticalLimitPosY <- 150.0; // cm

Val_AI2DefenceWeaponAutoClaymoreDamage <- 0.0;
Val_AI2DefenceWeaponAutoClaymoreRange <- 0.0;
Val_AI2DefenceWeaponAutoClaymoreSearchRange <- 0.0;
Val_AI2DefenceWeaponAutoClaymoreCoolTime <- 0.0;

// It has one grade.
function Get_AI2DefenceWeapon_AutoClaymoreData(grade) {
    ::Val_AI2DefenceWeaponAutoClaymoreDamage = 500.0;
    ::Val_AI2DefenceWeaponAutoClaymoreRange = 6.0;
    ::Val_AI2DefenceWeaponAutoClaymoreSearchRange = 4.0;
}
