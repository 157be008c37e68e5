// What most kinds do when they are hurt.
#pragma once

#include "ai/life.h"
#include "modes/defence/server_object.h"

/// It strikes back at whoever hurts it, or at his placed weapon, and stays with the first one. The trees of most kinds
/// take him with `MonsterTree::StrikeBack`.
class Avenger : public AI2ServerObject {
public:
    HOBJECT ResolveTarget(HOBJECT attacker, const DamageStruct& hit) override;
};
