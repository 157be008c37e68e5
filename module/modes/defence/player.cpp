/*
 * Keeps what a player of the defence maps has at hand: a fuel area, a defence tower, an attack
 * bonus, kills and a rank. Level objects tell him through object messages where he stands and
 * which tower holds him. His client's requests are then checked against those handles and passed
 * on to the structure or tower. Fuel is deducted only when the structure's reply arrives.
 */
#include "modes/defence/player.h"

#include "character/find_character.h"
#include "player/dispatch.h"
#include "protocol/object_messages.h"
#include "rules/respawn_info.h"
#include "rules/rule_selector.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/map_kinds.h"
#include "shell/math.h"
#include "shell/numbers.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <algorithm>

REGISTER_CLASS(CAI2PlayerController);

CAI2PlayerController::CAI2PlayerController() {
    m_DefenceSystem.m_nMode = kModeBrokenStation;
    m_fEndGameCountdown = kNoRespawn;
}

void CAI2PlayerController::ResetAIMode() {
    m_nRank = m_nComboKills = 0;
    m_AttackBonus = {};
    CAIModePlayerControllerEx::ResetAIMode();
}

bool CAI2PlayerController::OnComboKill() {
    ++m_nComboKills;
    return true;
}

// Asking takes the turn: a true answer starts the next 2 s, so call it only when the heal will
// follow. The unsigned difference stays right when the clock wraps, and m_bHealed lets the first
// heal through even if the clock is still below 2000.
bool CAI2PlayerController::CanBeHealed() {
    constexpr std::uint32_t kWait = 2000;  // ms
    const std::uint32_t now = g_pServer->Milliseconds();
    if (m_bHealed && now - m_nLastHeal < kWait) return false;
    m_bHealed = true;
    m_nLastHeal = now;
    return true;
}

int CAI2PlayerController::GetRank(int seconds, int reward) {
    // Whole minutes, rounded down, except that a started first minute counts: 45 s give 1, 119 s
    // give 1, and 0 s stay 0.
    const int minutes = seconds > 0 && seconds < 60 ? 1 : seconds / 60;
    // The script leaves its result in a variable that is read back next. For the name "AI2" that
    // is GetAI2Rank and then AI2_Rank.
    CallScriptFunction("Get" + GetRankName() + "Rank", m_tScore[kScoreAIKillScore], reward, minutes);
    ReadScriptValues({{GetRankName() + "_Rank", &m_nRank}});
    return m_nRank;
}

// --- The attack bonus

float CAI2PlayerController::GetAttackMultiplier() const {
    // The elapsed time is checked as well, so the ratio stops counting at the end of the duration
    // even if the timer is still marked as running.
    const bool isOn =
        m_AttackBonus.IsRunning() && g_pServer->Milliseconds() - m_AttackBonus.m_nStart < m_AttackBonus.m_nDuration;
    return isOn ? m_fAttackRatio : 1;
}

void CAI2PlayerController::SetAttackBonus(bool on, float seconds, float ratio) {
    if (on) {
        // Fractions are dropped, so 7.9 s run for 7000 ms. The upper bound keeps the product at
        // 1,000,000,000, which fits into 32 bits.
        m_AttackBonus.Start(static_cast<std::uint32_t>(std::clamp(TruncateToInt32(seconds), 0, 1'000'000)) * 1000);
        m_fAttackRatio = ratio;
    }
    if (!m_hClient) return;
    MessageWriter gauge = Pack(MSG_SC_AI2MODE_SHIPYARD_PLAYER_ATTACKGUAGE);
    gauge.WriteBits(on, 1);
    for (const float value : {seconds, seconds, ratio}) gauge.WriteFloat(value);
    SendToClient(gauge, m_hClient);
}

// --- Fuel areas and the defence tower

void CAI2PlayerController::LeaveDefenceTower() {
    // m_hTower stays set here; it is cleared when the tower reports that he has left.
    if (m_hTower) g_pServer->SendToObject(Pack(kObjectMessageLeaveTower), m_hObject, m_hTower);
}

void CAI2PlayerController::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    LeaveDefenceTower();
    CAIModePlayerControllerEx::OnDeath(killer, blow);
}

std::uint32_t CAI2PlayerController::ObjectMessageFn(HOBJECT sender, MessageReader message) {
    // Reads from a copy, so that the base class below gets the message from its beginning.
    MessageReader body = message;
    switch (body.ReadBits(32)) {
        case kObjectMessageTakeTower: m_hTower = sender; break;
        case kObjectMessageTowerLeft:
            // A late goodbye from an earlier tower must not clear the one that holds him now.
            if (sender == m_hTower) m_hTower = {};
            break;
        case kObjectMessageNotice:
            switch (body.ReadBits(32)) {
                case kNoticeFuelReply: {
                    const auto reply = Unpack<FuelReplyNotice>(body);
                    OnFuelReply(reply.m_nFuel, reply.m_bAccepted);
                    break;
                }
                case kNoticeFuelAreaEntered:
                    m_hFuelArea = sender;
                    m_hFuelStructure = Unpack<FuelAreaEnteredNotice>(body).m_hStructure;
                    break;
                case kNoticeFuelAreaLeft:  // he may be in the next one already
                    if (sender == m_hFuelArea) m_hFuelArea = m_hFuelStructure = {};
                    break;
                default: break;
            }
            break;
        default: break;
    }
    return CAIModePlayerControllerEx::ObjectMessageFn(sender, message);
}

void CAI2PlayerController::OnFuelReply(int amount, bool isAccepted) {
    // A refused offer costs nothing, but the client still gets its answer below.
    if (isAccepted && amount > 0) AddFuel(-amount);
    if (!m_hClient) return;
    MessageWriter answer = Pack(MSG_SC_AI2MODE_FUEL_CHARGE_ACK);
    answer.WriteBits(isAccepted, 1);
    SendToClient(answer, m_hClient);
}

void CAI2PlayerController::OnMessage(HOBJECT player, MessageReader message) {
    MessageReader body = message;
    switch (body.ReadBits(16)) {
        case MSG_CS_AI2MODE_FUEL_CHARGE: {
            if (!m_hFuelStructure || !m_bAlive) return;
            g_pServer->SendToObject(Pack(FuelOfferNotice{.m_nFuel = GetFuel()}), m_hObject, m_hFuelStructure);
            return;
        }
        case MSG_CS_AI2MODE_DEFENCETOWER_FIRE_REQ: {
            const LTVector point = body.ReadPosition();
            // Without a tower or on another map the request goes on to the base class; a malformed
            // point, in contrast, is dropped.
            if (!m_hTower || GetCurrentMapKind() != kMapKindBrokenStation) break;
            if (!IsFinite(point) || body.IsPastEnd()) return;
            g_pServer->SendToObject(Pack(FireTowerMessage{.m_vPoint = point}), m_hObject, m_hTower);
            return;
        }
        default: break;
    }
    CAIModePlayerControllerEx::OnMessage(player, message);
}
