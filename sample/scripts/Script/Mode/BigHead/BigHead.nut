// Big heads: what kills are worth, and a team's show time.

BHMODE_SHOWTIME_POINT <- 60;         // that a team needs for it
BHMODE_SHOWTIME <- 15;               // seconds
BHMODE_WEAPONINDEX <- 11;            // what big heads fight with
BHMODE_BIGHEAD_DAMAGE <- 0.7;        // share of a shot that they don't feel
BHMODE_BIGHEAD_KNIFEDAMAGE <- 0.5;   // the same of a blow
BHMODE_BIGHEAD_SPEED <- 1.2;

// A kill, by the size of the killer's head
BHMODE_POINT_LV1 <- 5;
BHMODE_POINT_LV2 <- 6;
BHMODE_POINT_LV3 <- 7;
BHMODE_POINT_LV4 <- 8;
BHMODE_POINT_LV5 <- 10;

BHMODE_BONUS_KNIFE <- 5;
BHMODE_BONUS_GRANADE <- 3;
BHMODE_BONUS_HEADSHOT <- 2;
BHMODE_BONUS_BIGHEADKILL <- 10;
BHMODE_BONUS_WALLSHOT <- 2;
