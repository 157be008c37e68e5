/*
 * Holds a player's role in the spy match and decides what each client learns of it. ChangeSpyState
 * is the centre: it stores the state, tells the rule and the replication agent, makes, starts or
 * stops the doubt gauge, counts the reason and sends each client its own view. StartActivity turns
 * a hidden spy into an active one, and a full gauge is one of the ways to Exposed. Until then the
 * other clients are told that he is regular, and he wears the looks of his partner, if he has one.
 */
#include "modes/team/spy/player.h"

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "modes/team/spy.h"
#include "modes/team/spy/doubt_gauge.h"
#include "modes/team/spy/replication.h"
#include "modes/team/spy/rule.h"
#include "protocol/spy.h"
#include "rules/rule_hooks.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/map_kinds.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <algorithm>

REGISTER_CLASS(SpyPlayerCtrlr);

// Both are defined here and not in the header, because the unique_ptr to the gauge needs its
// complete type, which only doubt_gauge.h gives.
SpyPlayerCtrlr::SpyPlayerCtrlr() = default;
SpyPlayerCtrlr::~SpyPlayerCtrlr() = default;

void SpyPlayerCtrlr::SetCharacterIndex(std::uint8_t slot) {
    CPlayerObj::SetCharacterIndex(slot);
    SpyReplicationServerAgent::GetInstance().AddRecord(slot);
}

// ---- His state

void SpyPlayerCtrlr::ChangeSpyState(SpyState state, SpyReason reason) {
    // Stored first, since SendCharacterChange, SendSpyState and the checks for a hidden spy read
    // it during the steps below.
    m_nSpyState = state;
    Spy::GameRule_Spy::GetInstance().OnSpyStateChanged(tCharacterIndex, state);
    SpyReplicationServerAgent::GetInstance().SetState(tCharacterIndex, state);
    switch (state) {
        case SpyState::Regular: m_pDoubt.reset(); break;
        // A new gauge starts at 0 and inactive. It moves only after the change to Active.
        case SpyState::Hidden: m_pDoubt = std::make_unique<Spy::SpyDoubtCtrlr>(*this); break;
        case SpyState::Active:
            if (m_pDoubt) m_pDoubt->SetActive(true);
            break;
        case SpyState::Exposed:
            // Switched off but not destroyed: this can run inside the gauge's own Add, by way of
            // OnDoubtGaugeFull.
            if (m_pDoubt) m_pDoubt->SetActive(false);
            // Sends all clients his own looks again.
            SetPartner(nullptr);
            break;
    }
    CountStateChange(reason);
    // Sent to one client after another, not to all at once, because a hidden spy's own client gets
    // the true state and the others don't.
    for (const CCharacter* const character : g_pCharacterMgr->GetSlots())
        if (const HCLIENT client = GetClientOf(character)) SendSpyState(client, reason);
}

void SpyPlayerCtrlr::StartActivity() {
    if (m_nSpyState == SpyState::Hidden) ChangeSpyState(SpyState::Active, SpyReason::None);
}

void SpyPlayerCtrlr::OnDoubtGaugeFull() {
    if (IsHiddenSpy()) ChangeSpyState(SpyState::Exposed, SpyReason::Doubt);
}

// The 14 places are seven for reasons, four for times and three for deaths, which CreditKiller
// counts. A reason that isn't in the list, such as OneEnemyLeft, is counted only by its time.
void SpyPlayerCtrlr::CountStateChange(SpyReason reason) {
    // The first places of the statistics, then those for the time at which it happened.
    constexpr SpyReason kReasons[] = {SpyReason::HasHurt, SpyReason::Doubt,   SpyReason::NoTeamMates,
                                      SpyReason::Plants,  SpyReason::Defuses, SpyReason::RoundEnd,
                                      SpyReason::Died};
    constexpr float kTimes[] = {60, 90, 120};  // seconds of the round

    if (reason == SpyReason::None) return;
    const auto place = std::ranges::find(kReasons, reason) - kReasons;
    if (place < std::ssize(kReasons)) ++m_nSpyStatistics[place];
    // The times start at place 7. At 75 s one limit has passed, which gives place 8; exactly 60 s
    // gives 8 as well, and 120 s or more gives 10.
    ++m_nSpyStatistics[std::size(kReasons) + (std::ranges::upper_bound(kTimes, RuleHook_GetSpyRate()) - kTimes)];
}

// ---- What the others know

void SpyPlayerCtrlr::SetPartner(const SpyPlayerCtrlr* partner) {
    // Kept as a handle that GetPartner looks up each time, so no pointer to another character is
    // stored.
    m_hPartner = partner ? partner->m_hObject : HOBJECT{};
    SendCharacterChange({});
}

const SpyPlayerCtrlr* SpyPlayerCtrlr::GetPartner() const {
    return m_hPartner ? dynamic_cast<SpyPlayerCtrlr*>(g_pCharacterMgr->GetCharacterByHandle(m_hPartner)) : nullptr;
}

std::uint8_t SpyPlayerCtrlr::GetPartnerIndex() const {
    const SpyPlayerCtrlr* const partner = GetPartner();
    return partner ? partner->tCharacterIndex : kNoPlayer;
}

void SpyPlayerCtrlr::SendSpyState(HCLIENT client, SpyReason reason) const {
    // A message to all would have to hide the active state from his own client too, so none is
    // sent.
    if (!client && m_nSpyState == SpyState::Active) return;
    // For a message to all the secret is kept as well, since the others get it too.
    const bool isSecret = IsHiddenSpy() && (!client || client != m_hClient);
    SendToClient(Pack(MSG_SC_SET_SPYSTATE, GAMEPROTO_SC_SET_SPYSTATE{.m_nPlayer = tCharacterIndex,
                                                                     .m_nState = static_cast<std::int32_t>(
                                                                         isSecret ? SpyState::Regular : m_nSpyState),
                                                                     .m_nReason = static_cast<std::int32_t>(reason)}),
                 client);
}

void SpyPlayerCtrlr::SendCharacterChange(HCLIENT client) const {
    // The message names his own slot but carries the character and clothes of the partner. If the
    // partner can't be found, his own are sent.
    const SpyPlayerCtrlr* const partner = m_nSpyState == SpyState::Exposed ? nullptr : GetPartner();
    const UserInfo* const looks = GetPresentUser((partner ? partner : this)->tCharacterIndex);
    if (!looks) return;
    SendToClient(
        Pack(MSG_SC_CHARACTER_CHANGE, GAMEPROTO_SC_CHARACTER_CHANGE{.m_nPlayer = tCharacterIndex,
                                                                    .m_nCharacterKind = looks->tCharItemInfoIndex,
                                                                    .m_nDressItems = looks->aDressItemInfoIndex}),
        client);
}

// ---- For everybody outside the mode

bool IsHiddenSpy(const CCharacter* character) {
    const auto* const player = dynamic_cast<const SpyPlayerCtrlr*>(character);
    return player && player->IsHiddenSpy();
}

bool IsSpyMatch() {
    const RoomInfo& room = *GetRoomInfo();
    return room.nGameType == kGameTypeSpy && room.nMapKind == kMapKindSpy;
}
