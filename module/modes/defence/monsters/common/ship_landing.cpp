/*
 * Helpers for a monster's jump and its pauses. UpdateShipJump is meant to be called on each frame
 * of a jump: it counts the time left down, plays the falling or landing animation, and reports the
 * landing once the time is below zero.
 */
#include "modes/defence/monsters/common/ship_landing.h"

#include "ai/animation_names.h"
#include "ai/fight_tools.h"
#include "modes/defence/controller.h"
#include "modes/defence/server_object.h"
#include "shell/globals.h"
#include "shell/utils.h"

bool UpdateShipJump(AI2ServerObject& monster, std::string_view falling, std::string_view landing) {
    const AI2ObjectController* const controller = monster.GetAI2Controller();
    if (controller && controller->m_Jump.pending && controller->m_Jump.flightTime == 0) return false;  // not begun yet
    const auto play = [&](std::string_view name, int number) {
        if (!name.empty()) PlayForClients(monster, g_pModel->FindAnimation(monster.m_hObject, name), number);
    };
    // Scaled by the jump's own rate and the object's time factor: with 0.05 left, both at 1 and a
    // frame of 0.1, it reaches -0.05 and lands now. Exactly 0 still counts as falling.
    monster.m_fJumpTimeLeft -=
        monster.m_fJumpTimeRate * g_pServer->FrameTime(monster.m_hObject) * g_pServer->TimeFactor(monster.m_hObject);
    if (monster.m_fJumpTimeLeft >= 0) {
        play(falling, kAnimJump);
        return false;
    }
    monster.m_bWallJumping = false;
    if (monster.m_bBossAnim) monster.m_bBoss = false;
    play(landing, kAnimJumpLand);
    return monster.m_bAlive;
}

void PlayMoveAnimation(AIServerObject& monster) {
    PlayForClients(monster, FindAIAnimation(monster, monster.m_eMoveAnim), monster.m_eMoveAnim);
}

void Halt(AI2ServerObject& monster) {
    monster.StopMoving();
    monster.StopCurrentAttack();
}

void StartSeconds(TimeController& timer, float seconds) { timer.Start(ToMilliseconds(seconds)); }
