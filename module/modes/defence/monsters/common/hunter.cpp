/*
 * Builds the common tree of path-following monsters; the fight comes last and is virtual, so a
 * kind can change its attacks and keep the other branches.
 */
#include "modes/defence/monsters/common/hunter.h"

#include "modes/defence/monsters/common/tree.h"

void HunterController::BuildBehaviorTree() {
    MonsterTree tree(*this);
    AddBranches(tree);
}

void HunterController::AddBranches(MonsterTree& tree) {
    tree.Search();
    tree.StrikeBack();
    tree.Jump();
    tree.StopAtNewTarget();
    tree.WalkPath();
    AddFight(tree);
}

void HunterController::AddFight(MonsterTree& tree) { tree.Fight(50, 50); }
