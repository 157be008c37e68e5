// The canyon.

class AI3DezivIdovur {
    MaxRound = 1;

    // Loads the scripts of its monsters. There are none yet.
    function LoadAIScripts() {}
}

// What the monsters of the first and third stage go for. The radius is how far from its middle they can reach it, in cm.
class AI3WallCore1 {
    Health = 3000.0;
    Radius = 200.0;
}

class AI3WallCore2 {
    Health = 4000.0;
    Radius = 200.0;
}
