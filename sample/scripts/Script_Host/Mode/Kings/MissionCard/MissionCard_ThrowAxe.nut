// The mission card with throwing axes. Where one lands, everybody near it is hurt.

Kings_ThrowingAxe_BombDamage <- 60.0;
Kings_ThrowingAxe_BombRange <- 200.0;  // cm
