/*
 * Takes position and half size of an object from the engine and compares them with a part of the
 * level; an object for which either is missing counts as outside.
 */
#include "world/character_box.h"

#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"

bool IsObjectInBox(HOBJECT object, const Box& box) {
    LTVector position, dims;
    // Growing the box by the object's dims leaves a point to test: with dims of 10, a box from 0
    // to 100 takes positions between -10 and 110.
    return g_pServer->GetPosition(object, position) && g_pPhysics->GetDims(object, dims) &&
           IsPointInsideBox(position, {box.minimum - dims, box.maximum + dims});
}

bool IsObjectInSphere(HOBJECT object, const LTVector& centre, float radius) {
    LTVector position, dims;
    return g_pServer->GetPosition(object, position) && g_pPhysics->GetDims(object, dims) &&
           TouchesSphere(BoxAround(position, dims), centre, radius);
}

bool IsCharacterInBox(const Box& box, std::uint8_t team) {
    const auto isInside = [&](CCharacter& character) {
        LTVector dims;
        return (team == kNoTeam || g_pRoundMgr->m_TeamTable.GetTeamOfPlayer(character.tCharacterIndex) == team) &&
               g_pPhysics->GetDims(character.m_hObject, dims) &&
               BoxesOverlap(BoxAround(character.GetPosition(), dims), box);
    };
    return CountPlayers(IsLiving, isInside) > 0;
}
