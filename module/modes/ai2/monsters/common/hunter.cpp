/*
 * Builds the behaviour tree from shared branches, with the fight added last through AddFight,
 * which derived controllers can replace.
 */
#include "modes/ai2/monsters/common/hunter.h"

#include "modes/ai2/monsters/common/tree.h"

void HunterController::BuildBehaviorTree() {
    MonsterTree tree(*this);
    tree.Search();
    tree.StrikeBack();
    tree.Jump();
    tree.StopAtNewTarget();
    tree.WalkPath();
    AddFight(tree);
}

void HunterController::AddFight(MonsterTree& tree) { tree.Fight(50, 50); }
