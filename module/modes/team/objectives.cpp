/*
 * Runs a team match's objectives, each an operation that is started, updated and stopped through
 * one manager. The bomb operation picks a carrier at the start, then compares the bomb's state
 * with what it last saw on each update and passes changes on through callbacks. An exploded bomb
 * is reported as 1 and a defused one as 0.
 */
#include "modes/team/objectives.h"

#include "data/weapon_bute.h"
#include "equipment/explosive.h"
#include "rules/round_end_bomb.h"
#include "shell/random.h"
#include "shell/room_info.h"

namespace TeamMatch {

Operation::~Operation() = default;

// The callback runs before the state changes, so it still sees the operation as it was. Only a
// result above 0 counts as success.
void Operation::ReportResult(std::uint8_t result) {
    if (m_OnResult) m_OnResult(result);
    m_nState = result > 0 ? State::Succeeded : State::Ended;
}

// ---- The bomb

void DemolitionOperation::Start() {
    m_bWasDefusing = false;
    SetState(State::Running);
    if (g_pExplosive) g_pExplosive->Reset();
    constexpr int kWeight = 100;
    // All weigh the same, so the draw is even: with four candidates each has one chance in four.
    // Without any, nobody gets the bomb.
    WeightedVector<std::uint8_t> candidates;
    for (std::uint8_t player = 0; player < kMaxPlayers; ++player) {
        const UserInfo* const user = GetPresentUser(player);
        if (user && user->nTeam == GetRoomInfo()->nBombTeam && MayCarryBomb(player, false))
            candidates.Add(kWeight, player);
    }
    if (!candidates.IsEmpty()) GiveBomb(candidates.Pick());
}

void DemolitionOperation::GiveBomb(std::uint8_t player) {
    UserInfo* const user = GetUserInfoSlot(player);
    const WeaponBute* const bomb = GetWeaponBute(m_nBombWeapon);
    // The configured weapon must really be a bomb for the bomb's slot; otherwise nothing is
    // changed and nobody is told.
    if (!user || !bomb || bomb->TargetSlot != kTargetSlotBomb || bomb->WeaponClass != kWeaponClassBomb) return;
    user->anWeapon.back() = m_nBombWeapon;
    SendCarrierNotice(player);
    if (m_OnBombGiven) m_OnBombGiven(player);
}

void DemolitionOperation::Update(float) {
    if (!IsRunning() || !g_pExplosive) return;
    const BombState state = g_pExplosive->m_nState;
    // Remembering the last state makes each change one event, however many updates it lasts.
    if (state != m_nLastState) {
        if (state == BombState::Planted) OnObjectiveEvent(Event::Planted, g_pExplosive->m_nPlanterUserNumber);
        if (state == BombState::Defused) OnObjectiveEvent(Event::Defused, g_pExplosive->GetDefuserUserNumber());
        m_nLastState = state;
    }
    // Reporting ends the running state, so the next update returns at the top and the result isn't
    // reported twice.
    if (state == BombState::Defused) ReportResult(0);
    if (state == BombState::Exploded) ReportResult(1);
    // Goes on only when a defusal has begun or broken off. Breaking off is told as Planted with
    // kNobody, which sets it apart from the planting itself, where the planter is named.
    if (state != BombState::Planted || g_pExplosive->IsBeingDefused() == m_bWasDefusing) return;
    m_bWasDefusing = !m_bWasDefusing;
    if (m_bWasDefusing)
        OnObjectiveEvent(Event::DefuseStarted, g_pExplosive->GetDefuserUserNumber());
    else
        OnObjectiveEvent(Event::Planted, kNobody);
}

// Only a running operation becomes Ended, so an earlier success is kept. The bomb's slot is
// emptied for all players, as the carrier isn't remembered here.
void DemolitionOperation::Stop() {
    if (IsRunning()) SetState(State::Ended);
    if (IsC4Planted()) g_pExplosive->Reset();
    for (int player = 0; player < kMaxPlayers; ++player) GetUserInfoSlot(player)->anWeapon.back() = kNoWeapon;
}

// Without a callback nobody may carry the bomb, so Start finds no candidates.
bool DemolitionOperation::MayCarryBomb(std::uint8_t player, bool spiesToo) const {
    return m_MayCarry && m_MayCarry(player, spiesToo);
}

void DemolitionOperation::OnObjectiveEvent(Event event, int userNumber) {
    if (m_OnEvent) m_OnEvent(event, userNumber);
}

void DemolitionOperation::SendCarrierNotice(std::uint8_t player) { SendBombCarrier(player); }

// ---- All of them

bool OperationalObjectivesManager::AddOperation(std::uint32_t id, std::shared_ptr<Operation> operation) {
    return operation && m_Operations.emplace(id, std::move(operation)).second;
}

void OperationalObjectivesManager::Start() {
    for (const auto& [id, operation] : m_Operations) operation->Start();
}

void OperationalObjectivesManager::Update(float seconds) {
    for (const auto& [id, operation] : m_Operations) operation->Update(seconds);
}

void OperationalObjectivesManager::Stop() {
    for (const auto& [id, operation] : m_Operations) operation->Stop();
}

}  // namespace TeamMatch
