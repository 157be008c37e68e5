// The spies of the round: who they are, when they may act, and what gives them away.

#include "character/character_mgr.h"
#include "character/clear_damage.h"
#include "character/damage_types.h"
#include "modes/team/spy/rule.h"
#include "protocol/record_image.h"
#include "protocol/server_app.h"
#include "protocol/spy.h"
#include "rules/player_records.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/room_info.h"
#include "shell/senders.h"

namespace Spy {

void GameRule_Spy::DecideSpy(std::uint8_t player, bool isSpy, std::uint8_t partner) {
    // Gives null for an empty slot and for a character of another class. Such a player is skipped,
    // and such a partner leaves the spy with his own looks.
    const auto find = [](int slot) { return dynamic_cast<SpyPlayerCtrlr*>(g_pCharacterMgr->GetCharacter(slot)); };
    SpyPlayerCtrlr* const character = find(player);
    if (!character) return;
    // SetPartner sends his looks by the state he still has, and an exposed player is sent with his
    // own. So a spy's state mustn't still be Exposed from before when this is reached.
    character->SetPartner(isSpy ? find(partner) : nullptr);
    character->ChangeSpyState(isSpy ? SpyState::Hidden : SpyState::Regular, SpyReason::None);
    if (!isSpy) return;
    m_bHasSpies = true;
    if (const UserInfo* const user = GetPresentUser(player))
        PrintLog(PrintLevel::Information, "[SPY DECIDE] Current Round Second : %d, Character Index : %d, USN : %u",
                 m_nRound, player, user->nUserNumber);
}

void GameRule_Spy::OnSpyStateChanged(std::uint8_t player, SpyState state) {
    SpyUserInfo* const user = FindUser(player);
    if (!user) return;
    // Stored before the report, because ReportSpies asks the user records who is exposed.
    user->SetSpyState(state);
    if (state == SpyState::Exposed) ReportSpies();
}

/// To the server application.
void GameRule_Spy::ReportSpies() const {
    GAMEPROTO_SC_SPY_CHANGE report;
    for (const auto& user : m_Users) {
        const UserInfo* const slot = user && user->IsSpy() ? GetPresentUser(user->m_nPlayer) : nullptr;
        // The report has one place for each team. Users whose team number lies beyond it are left
        // out, and of two spies in one team the later would overwrite the earlier.
        if (!slot || user->m_nTeam >= report.m_nSpies.size()) continue;
        report.m_nSpies[user->m_nTeam] = slot->nUserNumber;
        if (user->IsExposed()) report.m_nExposedSpies[user->m_nTeam] = slot->nUserNumber;
    }
    g_pServer->SendToServerApp(PackImage(AppNotice::Spies, report));
    g_pServer->SetServerState(ServerState::RoundRunning, 0);
}

// ---- Their activity

void GameRule_Spy::UpdateActivity(float seconds) {
    // The countdown runs only while there are spies and the activity hasn't begun, so the part
    // after it happens once.
    if (m_bActivityBegun || !m_bHasSpies) return;
    m_fActivityTime -= seconds;
    if (m_fActivityTime > 0) return;
    // The last step may go below zero, say from 0.05 to -0.05, and SendActivityInfo sends this
    // value to the clients.
    m_fActivityTime = 0;
    m_bActivityBegun = true;
    for (const auto& user : m_Users)
        if (SpyPlayerCtrlr* const spy = user && user->IsSpy() ? user->GetPlayer() : nullptr; spy && spy->m_bAlive)
            spy->StartActivity();
    SendActivityInfo({});
}

void GameRule_Spy::SendActivityInfo(HCLIENT client) const {
    if (!m_bHasSpies) return;
    SendToClient(Pack(MSG_SC_SPY_ACTIVITY_INFO,
                      GAMEPROTO_SC_SPY_ACTIVITY_INFO{.m_bBegun = m_bActivityBegun, .m_fTimeLeft = m_fActivityTime}),
                 client);
}

// ---- What exposes them

void GameRule_Spy::ExposeLastPlayers() {
    for (const auto& user : m_Users) {
        SpyPlayerCtrlr* const spy = user && user->IsSpy() ? user->GetPlayer() : nullptr;
        // The check also keeps the index 1 - m_nTeam below within the two teams.
        if (!spy || !spy->m_bAlive || user->m_nTeam >= m_Living.size()) continue;
        const auto expose = [&](bool applies, SpyReason reason) {
            // The state is read again for each reason: if both apply, the first exposes him and
            // the second does nothing, so he isn't exposed twice.
            if (applies && spy->m_nSpyState != SpyState::Exposed) spy->ChangeSpyState(SpyState::Exposed, reason);
        };
        expose(m_Living[user->m_nTeam].m_nRegulars == 0, SpyReason::NoTeamMates);
        // Exactly one: an enemy team with nobody alive doesn't count as this case.
        expose(m_Living[1 - user->m_nTeam].GetCount() == 1, SpyReason::OneEnemyLeft);
    }
}

/// Who attacks gives himself away. Regular players can't hurt a hidden spy, but for explosions among enemies.
void GameRule_Spy::OnCharacterDamaged(CCharacter* victim, HOBJECT attacker, DamageStruct& hit) {
    constexpr float kSpyProtection = 5;
    if (m_nState != RuleState::Round || !victim || !attacker) return;
    const SpyUserInfo* const shooter = FindUser(attacker);
    if (!shooter) return;
    // Whoever the victim is, damage above zero exposes a spy who was still hidden. A hit that does
    // none leaves him as he is.
    if (SpyPlayerCtrlr* const spy = shooter->IsSpy() ? shooter->GetPlayer() : nullptr;
        spy && spy->m_nSpyState != SpyState::Exposed && hit.m_fDamageAmount > 0)
        spy->ChangeSpyState(SpyState::Exposed, SpyReason::HasHurt);

    const SpyUserInfo* const target = FindUser(victim->m_hObject);
    // Only a regular player's hit on an unexposed spy goes on from here. Spies hurt each other
    // with full damage.
    if (!target || !target->IsSpy() || target->IsExposed() || shooter->IsSpy()) return;
    // Anything but an explosion is cancelled. A blast from the other team does a fifth, so 100
    // becomes 20; one from the spy's own team isn't changed here.
    if (hit.m_eDamageType != kDamageExplosion)
        ClearDamage(hit);
    else if (GetTeamRecordOfCharacter(victim) != GetTeamOfCharacterHandle(attacker))
        hit.m_fDamageAmount /= kSpyProtection;
}

void GameRule_Spy::OnCharacterKilled(HOBJECT killer, CCharacter* victim, DamageStruct& hit) {
    if (m_nState != RuleState::Round) return;
    const SpyUserInfo* const user = FindUser(killer);
    // A killer without a user record is passed on as null, so the quests still hear of the death.
    Quest::InGameQuestManager::GetInstance().OnKill(user ? user->GetCharacter() : nullptr, victim, hit);
}

}  // namespace Spy
