// The electric fence of the defence maps.

AI2_DefenceFence_FuelRequirement <- 60;
AI2_DefenceFence_OperatingTime <- 20.0; // seconds
