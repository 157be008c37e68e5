/*
 * Looks up what is added to a jump's speed, anew for each jump. Asking uses up m_bFirst, so an
 * arrival value is given once and later jumps get the normal one.
 */
#include "modes/defence/monsters/common/ship_jumps.h"

#include "ai/scripted/server_object_ex.h"
#include "script/script_host.h"

#include <utility>

float ShipJumps::TakeAddSpeed(AIServerObjectEx& monster, bool fromAir) {
    constexpr float kHighAbove = 16000;
    const char* name = "AI2BattleShip_NormalJump_AddSpeed";
    if (std::exchange(m_bFirst, false))
        name = fromAir && monster.GetPosition().y > kHighAbove ? "AI2BattleShip_RespawnAirDrop_AddSpeed"
                                                               : "AI2BattleShip_RespawnHighJump_AddSpeed";
    float speed = 0;
    ReadScriptValues({{name, &speed, 0}});
    return speed;
}
