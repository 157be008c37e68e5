// The mission card with a bomb that goes from hand to hand.

Kings_ThrowBomb_BombTime <- 12.0;        // seconds that the fuse burns
Kings_ThrowBomb_BombDistance <- 400.0;   // cm
Kings_ThrowBomb_BombPower <- 200.0;
Kings_ThrowBomb_BombWeaponType <- 1538;
Kings_ThrowBomb_DamageRatio <- 0.5;      // of what the commander does to whoever has it
