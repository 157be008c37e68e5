/*
 * Items that vanish when a follower takes them and return after a time. OnUpdate does both: it
 * runs the timer while the item is gone, and looks for a taker while it is there. The taker is
 * kept until GiveTaker fetches him or the item returns, so a mission has to ask within that time.
 */
#include "modes/kings/objects/mission_item.h"

#include "character/character.h"
#include "modes/kings/kings.h"
#include "modes/kings/objects/zone.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"

#include <algorithm>
#include <utility>

REGISTER_CLASS(CKingsServerObjectGetItem);
REGISTER_CLASS(CKingsServerObjectDeathJump);

CKingsServerObjectGetItem::CKingsServerObjectGetItem() : MissionItem(75, kFlagVisible) {}
CKingsServerObjectDeathJump::CKingsServerObjectDeathJump() : MissionItem(150, kFlagVisible | kFlagSolid) {}

// Sets all state anew, because an item from the pool may still be taken, with its timer running.
void MissionItem::Place(const LTVector& position, std::uint32_t regenTime) {
    SetPosition(position);
    SetRotation({});
    m_bAvailable = true;
    m_hTaker = {};
    m_Regen = {};
    m_nRegenTime = regenTime;
    g_pServer->SetNextUpdate(m_hObject, kMissionObjectInterval);
}

// Reading clears the taker, so each taking is reported once.
HOBJECT MissionItem::GiveTaker() { return std::exchange(m_hTaker, {}); }

void MissionItem::Show(bool shown) const {
    g_pCommon->SetFlags(m_hObject, FlagWord::Main, shown ? m_nShownFlags : 0, m_nShownFlags);
}

/// Whoever stands nearest takes it; one who isn't to have it keeps the others away.
void MissionItem::OnUpdate() {
    if (!m_bAvailable) {
        m_Regen.Update(g_pServer->Milliseconds());
        if (m_Regen.m_bDone) {
            m_bAvailable = true;
            // A taker whom nobody has fetched by now is dropped; otherwise he would keep the next
            // one from being noted.
            m_hTaker = {};
            Show(true);
        }
    }
    if (m_bAvailable && !m_hTaker) {
        const LTVector place = GetPosition();
        const std::vector<CCharacter*> around = FindPlayersAround(place, m_fReach);
        // Squared distances give the same order without a root. With nobody around the result is
        // the end, which has to be tested before it is read.
        const auto nearest = std::ranges::min_element(
            around, {}, [&](CCharacter* character) { return VectorDistanceSqr(character->GetPosition(), place); });
        if (nearest != around.end() && GetKingsRole(*nearest) == kKingsFollower) {
            m_hTaker = (*nearest)->m_hObject;
            m_bAvailable = false;
            Show(false);
            m_Regen.Start(m_nRegenTime);
        }
    }
    g_pServer->SetNextUpdate(m_hObject, kMissionObjectInterval);
}
