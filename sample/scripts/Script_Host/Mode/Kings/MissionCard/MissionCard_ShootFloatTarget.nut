// The mission card with targets in the air.

Kings_ShootFloat_ShootCountDownTime <- 3000;  // ms until a wave; from the second one on 5 s more
Kings_ShootFloat_ShootPowerMin <- 700;        // speed upwards, cm/s
Kings_ShootFloat_ShootPowerMax <- 1000;
Kings_ShootFloat_ShootSpreadDegree <- 30;
Kings_ShootFloat_VelocityRatioMin <- 0.15;    // how much of all speeds they have
Kings_ShootFloat_VelocityRatioMax <- 0.25;
