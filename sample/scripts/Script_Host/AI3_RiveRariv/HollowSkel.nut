// A monster of the tower. The server calls "Respawn" with the monster each time it comes, and "Init" with its weapon.

class HollowSkel {
    function Respawn(monster) {
        monster.HP = 400;
        monster.Speed = 350.0;  // cm a second
        monster.SearchInterval = 1.0;
        monster.SearchRange = 30.0;  // metres
        monster.SearchRangeAngle = 360.0;
        monster.SetAgroType(AgroType.NEAR, AgroType.MOST_DAMAGE, true);
        monster.AddWeapon("AI3Weapon", "HollowSkelClaw");
    }
}

class HollowSkelClaw {
    function Init(weapon) {
        weapon.SetFireType(0, WeaponType.INSTANT_FIRE);
        weapon.SetFireInterval(0, 1.5);
        weapon.SetFireAttackDelay(0, 0.4);
        weapon.SetFireDamageAmount(0, 12);
        weapon.SetFireRange(0, 2.0);  // metres
        weapon.SetDamageRange(0, 2.5);
    }
}
