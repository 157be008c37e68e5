#include "world/character_box.h"

#include "character/character_mgr.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"

#include <algorithm>

bool IsObjectInBox(HOBJECT object, const Box& box) {
    LTVector position, dims;
    return g_pServer->GetPosition(object, position) && g_pPhysics->GetDims(object, dims) &&
           IsPointInsideBox(position, {box.minimum - dims, box.maximum + dims});
}

bool IsCharacterInBox(const Box& box, std::uint8_t team) {
    return std::ranges::any_of(g_pCharacterMgr->GetSlots(), [&](const CCharacter* character) {
        LTVector dims;
        if (!character || !g_pPhysics->GetDims(character->m_hObject, dims)) return false;
        if (team != kNoTeam &&
            (!g_pRoundMgr || g_pRoundMgr->m_TeamTable.GetTeamOfPlayer(character->tCharacterIndex) != team))
            return false;
        return BoxesOverlap(BoxAround(character->m_vReportedPos, dims), box);
    });
}
