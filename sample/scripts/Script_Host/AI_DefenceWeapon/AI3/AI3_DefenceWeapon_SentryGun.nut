// The sentry gun of tower and canyon, by grade from 1 to 7. Ranges in metres, times in seconds, the angle in degrees to
// each side. Like all weapons there, it is charged for its cool time before its owner can take it.

AI3_DefenceWeapon_Sentrygun_LimitAngle <- 60.0;

Val_AI3DefenceWeaponSentrygunDamage <- 0.0; // in a second
Val_AI3DefenceWeaponSentrygunRange <- 18.0;
Val_AI3DefenceWeaponSentryDamagePassCount <- 1; // monsters that a shot goes through
Val_AI3DefenceWeaponSentrygunCoolTime <- 30.0;
Val_AI3DefenceWeaponSentrygunAutoDieTime <- 25.0;

function Get_AI3DefenceWeapon_SentrygunData(grade) { ::Val_AI3DefenceWeaponSentrygunDamage = 80.0 + 20 * grade; }
