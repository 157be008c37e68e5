// The sentry gun of the defence maps. Ranges in metres, angles in degrees, times in seconds.

// Nobody else may stand so near to a place where something is put up, in centimetres.
AI2_DefenceWeapon_CheckCharacter_For_Create <- 60.0;

AI2_DefenceWeapon_Sentrygun_OneCycleTime <- 4.0; // from one side to the other
AI2_DefenceWeapon_Sentrygun_LimitAngle <- 45.0; // to each side, like the next one
AI2_DefenceWeapon_Sentrygun_LimitAttackAngle <- 30.0;
AI2_DefenceWeapon_Sentrygun_PickupRange <- 1.5;
AI2_DefenceWeapon_Sentrygun_ViewHostRot <- 0; // 1: clients see how the server has turned it

AI2_DefenceWeapon_Sentrygun_Range <- 15.0;
Val_AI2DefenceWeaponSentrygunDamage <- 0.0; // in a second
Val_AI2DefenceWeaponSentrygunHP <- 0;
Val_AI2DefenceWeaponSentrygunCoolTime <- 0.0;

// By grade, from 1 to 7.
AI2_Sentrygun_Damage <- [100.0, 150.0, 200.0, 250.0, 300.0, 350.0, 400.0];
AI2_Sentrygun_HP <- [300, 400, 500, 600, 700, 800, 900];
AI2_Sentrygun_Range <- [15.0, 16.0, 17.0, 18.0, 19.0, 20.0, 21.0];

function Get_AI2DefenceWeapon_SentrygunData(grade) {
    local place = grade < 1 ? 0 : grade > 7 ? 6 : grade - 1;
    ::Val_AI2DefenceWeaponSentrygunDamage = ::AI2_Sentrygun_Damage[place];
    ::Val_AI2DefenceWeaponSentrygunHP = ::AI2_Sentrygun_HP[place];
    ::AI2_DefenceWeapon_Sentrygun_Range = ::AI2_Sentrygun_Range[place];
}
