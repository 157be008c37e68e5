// A blow of a monster: it is begun in `range`, lands `delay` after that, and `number` is the animation that clients show.

function AI3_SetUpBlow(weapon, attack, number, damage, range, delay, interval) {
    weapon.SetFireType(attack, WeaponType.CUSTOM_FIRE);
    weapon.SetFireAnimIndex(attack, number);
    weapon.SetFireModeAnimName(attack, "M-combo" + (attack + 1) + "_Claws");
    weapon.SetFireDamageAmount(attack, damage);
    weapon.SetFireDamageType(attack, 2);
    weapon.SetFireRange(attack, range);
    weapon.SetDamageRange(attack, range + 1.0);
    weapon.SetFireAttackDelay(attack, delay);
    weapon.SetFireInterval(attack, interval);
}

// A throw hurts all in `radius` around the place where it comes down.
function AI3_SetUpThrow(weapon, attack, number, damage, range, radius, delay, interval) {
    AI3_SetUpBlow(weapon, attack, number, damage, range, delay, interval);
    weapon.SetFireType(attack, WeaponType.PROJECTILE_FIRE);
    weapon.SetFireModeAnimName(attack, "M-bigshot_Claws");
    weapon.SetDamageRange(attack, radius);
}

// The base of the weapons' classes. "OnFired" hears of each shot.
class AI3_Claws {
    function OnFired(weapon, attack, type) {}
}
