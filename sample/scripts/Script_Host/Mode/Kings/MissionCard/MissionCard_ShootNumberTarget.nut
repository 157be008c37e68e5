// The mission card with numbered targets, of which some are to be left alone.

NumberIgnoreCountMax <- 2;
NumberFontMoveTime <- 3.0;  // seconds that the numbers are shown before it counts
