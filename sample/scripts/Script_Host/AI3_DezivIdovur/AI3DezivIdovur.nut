// The canyon.

class AI3DezivIdovur {
    MaxRound = 1;

    // Loads the scripts of its monsters. There are none yet.
    function LoadAIScripts() {}
}
