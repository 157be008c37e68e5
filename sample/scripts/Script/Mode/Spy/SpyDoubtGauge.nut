// How fast a hidden spy is doubted. Full is 100.

function InitSpyDoubtGauge() {
    ::DETECT_DISTANCE <- 500.0;             // centimetres; who is farther away sees nothing
    ::INCREASE_FROM_NEAR_ALLY <- 8.0;       // a second, for each player near him
    ::INCREASE_FROM_NEAR_ENEMY <- 4.0;
    ::INCREASE_PER_SECOND <- 5.0;           // with his knife in hand
    ::DECREASE_PER_SECOND <- 5.0;           // while nothing raises it

    ::ADD_GAUGE_GUN_SHOT <- 15.0;
    ::ADD_GAUGE_GUN_KNIFE <- 45.0;          // a blow with the gun
    ::ADD_GAUGE_KNIFE_NORMAL <- 30.0;
    ::ADD_GAUGE_KNIFE_BIGSHOT <- 45.0;

    ::PACKET_SEND_COUNT_PER_SECOND <- 5;    // how often he hears of it
}
