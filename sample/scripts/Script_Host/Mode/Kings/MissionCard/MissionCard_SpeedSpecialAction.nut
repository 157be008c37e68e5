// The mission card with orders for everybody at once. All times are in ms.

Kings_SpeedSpecial_ActionTime <- 4000;      // for the first order
Kings_SpeedSpecial_ActionReduceTime <- 250; // less for each further one
Kings_SpeedSpecial_ActionLeastTime <- 1500; // but never less than this
Kings_SpeedSpecial_ActionWaitTime <- 1000;  // between two orders
