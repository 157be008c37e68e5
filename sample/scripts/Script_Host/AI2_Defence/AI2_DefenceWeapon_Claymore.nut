// A mine that goes off when its owner dies. The range in metres, the angle in degrees to each side.

AI2_DefenceWeapon_Claymore_Angle <- 60.0;

Val_AI2DefenceWeaponClaymoreDamage <- 0.0;
Val_AI2DefenceWeaponClaymoreRange <- 0.0;

// It has one grade.
function Get_AI2DefenceWeapon_ClaymoreData(grade) {
    ::Val_AI2DefenceWeaponClaymoreDamage = 500.0;
    ::Val_AI2DefenceWeaponClaymoreRange = 6.0;
}
