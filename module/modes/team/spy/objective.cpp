// The bomb of the spy match.

#include "character/character_mgr.h"
#include "modes/team/spy/rule.h"
#include "rules/participants.h"
#include "shell/globals.h"
#include "shell/room_info.h"

namespace Spy {

void GameRule_Spy::CreateObjectives() {
    // The former operation has to go first: AddOperation refuses a number that is taken, and the
    // bomb uses 0 each time.
    m_Objectives = {};
    if (m_Settings.m_nBombWeapon == kNoWeapon) return;
    auto bomb = std::make_shared<TeamMatch::DemolitionOperation>(m_Settings.m_nBombWeapon);
    // The callbacks keep a pointer to the rule, so it has to outlive the operation.
    bomb->m_MayCarry = [this](std::uint8_t player, bool spiesToo) {
        const SpyUserInfo* const user = FindUser(player);
        return user && IsLiving(player) && (spiesToo || !user->IsSpy());
    };
    bomb->m_OnBombGiven = [this](std::uint8_t player) {
        const SpyUserInfo* const user = FindUser(player);
        if (!user || !user->HasLiveCharacter()) return;
        user->GetCharacter()->GiveFifthWeapon();
        user->GetCharacter()->SendWeaponSlotInfoToClient(0);
    };
    bomb->m_OnEvent = [this](auto event, int userNumber) { OnBombEvent(event, userNumber); };
    // Either result ends the round. Only 1, the explosion, makes m_bExploded true; a defusal
    // reports 0.
    bomb->m_OnResult = [this](std::uint8_t result) {
        m_nState = RuleState::RoundOver;
        m_bExploded = result == 1;
    };
    m_Objectives.AddOperation(0, std::move(bomb));
}

/// Also when nobody has done it, or he has left since.
void GameRule_Spy::OnBombEvent(TeamMatch::DemolitionOperation::Event event, int userNumber) {
    using Event = TeamMatch::DemolitionOperation::Event;
    // Cleared for everybody at each event, and only DefuseStarted names a new actor. A defuse that
    // stops arrives as Planted by nobody, so it leaves no actor behind.
    for (CCharacter* const character : g_pCharacterMgr->GetSlots())
        if (auto* const player = dynamic_cast<SpyPlayerCtrlr*>(character)) player->m_bBombActor = false;

    const int slot = userNumber == TeamMatch::DemolitionOperation::kNobody ? -1 : FindUserSlot(userNumber);
    // A slot of -1 becomes 255 in the cast, which is no player's slot, so the event has no actor.
    const SpyUserInfo* const actor = FindUser(static_cast<std::uint8_t>(slot));
    if (event == Event::Planted) m_bBombPlanted = true;
    if (SpyPlayerCtrlr* const player = actor ? actor->GetPlayer() : nullptr; player && event == Event::DefuseStarted) {
        player->m_bBombActor = true;
        if (player->IsHiddenSpy()) player->ChangeSpyState(SpyState::Exposed, SpyReason::Defuses);
    }
    // Converted by number, so 2, 3 and 4 must mean the same in both enums.
    Quest::InGameQuestManager::GetInstance().OnObjectiveEvent(actor ? actor->m_hCharacter : HOBJECT{},
                                                              static_cast<Quest::ObjectiveEvent>(event));
}

}  // namespace Spy
