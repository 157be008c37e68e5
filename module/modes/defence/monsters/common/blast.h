// A monster that bursts hurts all around it.
#pragma once

#include "shell/numbers.h"

class AI2ServerObject;
class CCharacter;
struct LTVector;

struct MonsterBlast {
    struct Hit {
        float damage = 0;
        std::uint16_t weapon = kNoWeapon;
        int type = 0;
    };

    float radius = 0;  ///< cm
    Hit monsters;      ///< count for whoever has killed it, if anybody
    Hit players;       ///< come from the monster itself
    Hit weapons;       ///< placed ones: from nobody
};

/// For OnDeath, before the base's. Others may burst with it. False when that has ended its time in the match: then the
/// caller has nothing more to do.
bool Burst(AI2ServerObject& monster, const LTVector& centre, const MonsterBlast& blast, const CCharacter* killer);
