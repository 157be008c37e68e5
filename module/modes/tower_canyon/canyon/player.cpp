/*
 * Looks after one player of the canyon: where he comes back, his flights from jump stands, gas
 * poison and when he can't be hurt. His map point, which only rises within a match, selects the
 * start point for respawns and warps. Flight and poison are timed on the server's clock and
 * checked in OnUpdated; death, respawn and a new match clear them as well. The poison goes through
 * SetGasPoison, so that the client hears of its beginning and end.
 */
#include "modes/tower_canyon/canyon/player.h"

#include "ai/unarmed_hits.h"
#include "character/damage.h"
#include "modes/aimode/ride_tower.h"
#include "modes/tower_canyon/canyon/rule.h"
#include "player/client_talk.h"
#include "protocol/longbill.h"
#include "rules/ai_levels.h"
#include "rules/rule_selector.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/room_info.h"
#include "shell/utils.h"

#include <algorithm>
#include <string>

REGISTER_CLASS(CAI3DezivIdovur_PlayerController);

CAI3DezivIdovur_PlayerController::CAI3DezivIdovur_PlayerController() { m_DefenceSystem.m_nMode = kModeCanyon; }

void CAI3DezivIdovur_PlayerController::ResetAIMode() {
    CAI3Base_PlayerController::ResetAIMode();
    // Assigning a fresh base part puts all fields of the match back to their defaults at once,
    // also any that are added to it later.
    static_cast<CanyonPlayerMatch&>(*this) = {};
}

void CAI3DezivIdovur_PlayerController::OnUpdated() {
    constexpr std::uint32_t kLongestFlight = 10'000;  // ms; clients may keep their landing to themselves
    CAI3Base_PlayerController::OnUpdated();
    if (m_bJumpStandFlight && g_pServer->Milliseconds() - m_nFlightBegin > kLongestFlight) m_bJumpStandFlight = false;
    if (!m_GasTimer.IsRunning()) return;
    m_GasTimer.Update(g_pServer->Milliseconds());
    // Goes through SetGasPoison rather than just stopping the timer, as the client has to be told
    // that he is free.
    if (m_GasTimer.m_bDone) SetGasPoison(false, 0, 0);
}

void CAI3DezivIdovur_PlayerController::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    SetGasPoison(false, 0, 0);
    m_bJumpStandFlight = m_bInGas = false;
    CAI3Base_PlayerController::OnDeath(killer, blow);
}

void CAI3DezivIdovur_PlayerController::Respawn(bool nano, std::uint32_t option, int respawnCode) {
    CAI3Base_PlayerController::Respawn(nano, option, respawnCode);
    m_bJumpStandFlight = false;
    SetGasPoison(false, 0, 0);
}

// Both have to be late: entry 4 is above the limit at level 4, but not at level 3.
bool CAI3DezivIdovur_PlayerController::IsAboveRoomLimit(int entry) const {
    constexpr int kLateLevel = 4;
    return entry >= kLateLevel && GetRoomInfo()->nAILevel >= kLateLevel;
}

// --- Where he is

void CAI3DezivIdovur_PlayerController::SetMapPoint(int point) { m_nMapPoint = std::max(m_nMapPoint, point); }

HOBJECT CAI3DezivIdovur_PlayerController::FindStartPoint() const {
    constexpr int kPointsEach = 5;
    // Each map point owns five numbers in a row, one for each slot. At map point 2 the player with
    // slot offset 2 gets 2 * 5 + 2, so GameStartPoint12. An offset of 5 or more would run into the
    // numbers of the next map point.
    const int number = m_nMapPoint * kPointsEach + tCharacterIndex - kFirstAIModeSlot;
    const std::string name = "GameStartPoint" + std::to_string(number);
    if (const HOBJECT start = FindFirstObject(name)) return start;
    if (CAI3Base_GameRule* const rule = GetAI3Rule()) rule->ReportMissing(name);
    return {};
}

HOBJECT CAI3DezivIdovur_PlayerController::SelectRespawnPoint(LTVector& position, LTRotation& rotation, bool nano,
                                                             std::uint32_t option) {
    const HOBJECT start = FindStartPoint();
    if (!start) return CAI3Base_PlayerController::SelectRespawnPoint(position, rotation, nano, option);
    g_pServer->GetPosition(start, position);
    g_pServer->GetRotation(start, rotation);
    return start;
}

void CAI3DezivIdovur_PlayerController::WarpToMapPoint(int point) {
    constexpr float kSafeTime = 3;  // seconds
    // A point beyond the last leaves the map point as it is, and a lower one can't take him back;
    // he then goes to the start of the point that he has.
    if (point <= CAI3DezivIdovur_GameRule::kLastMapPoint) SetMapPoint(point);
    m_bJumpStandFlight = false;
    StartSuperModeFor(kSafeTime);
    const HOBJECT start = FindStartPoint();
    LTVector position;
    LTRotation rotation;
    // Without a readable place he isn't moved, though his flight has ended and his protection has
    // begun by then.
    if (!g_pServer->GetPosition(start, position) || !g_pServer->GetRotation(start, rotation)) return;
    MessageWriter notice = Pack(MSG_SC_PLAYER_WARP_ROT);
    for (const float coordinate : {position.x, position.y, position.z}) notice.WriteFloat(coordinate);
    // The size is given in bits, hence the 8.
    notice.WriteRaw(&rotation, 8 * sizeof rotation);
    g_pServer->SendToClient(notice, m_hClient, Delivery::Guaranteed);
    g_pServer->SetPosition(m_hObject, position);
    g_pServer->SetRotation(m_hObject, rotation);
    // The server has moved him by itself, so the arrival is announced with the same position that
    // the client was sent.
    ExpectArrival(*this, position);
    const EulerAngles view = QuaternionToEuler(rotation);
    SetAutoAimRotation(view.yaw, view.pitch);
}

void CAI3DezivIdovur_PlayerController::BeginFlight() {
    m_bJumpStandFlight = true;
    m_nFlightBegin = g_pServer->Milliseconds();
}

// --- What hurts him

void CAI3DezivIdovur_PlayerController::SetGasPoison(bool on, std::uint32_t duration, float value) {
    // A new poison replaces the old one instead of adding to it: with 2000 ms left, another of
    // 3000 ends after 3000. Switching it off sends the message even when he wasn't poisoned.
    m_GasTimer = {};
    if (on) m_GasTimer.Start(duration);
    g_pServer->SendToClient(
        Pack(MSG_SC_AIMODE_WESLEYLONGBILL_GASSMOKE_POISON,
             GAMEPROTO_SC_AIMODE_WESLEYLONGBILL_GASSMOKE_POISON{.m_bPoisoned = on, .m_fSpeedRate = value}),
        m_hClient, Delivery::Guaranteed);
}

/// After the last boss nobody dies any more.
bool CAI3DezivIdovur_PlayerController::IsSafe() const {
    const auto* const rule = dynamic_cast<const CAI3DezivIdovur_GameRule*>(GetGameRule());
    // Whoever sits in a ride tower is spared as well. Under another kind of rule the cast gives
    // null and only the tower counts.
    return FindRideTowerOf(tCharacterIndex) || (rule && rule->IsWon());
}

bool CAI3DezivIdovur_PlayerController::ApplyDamage(HOBJECT attacker, DamageStruct& hit) {
    constexpr std::uint16_t kUnnamedWeapon = 64536;
    // The base class never sees such a hit, so it costs no health, yet the caller gets true.
    if (IsSafe()) return true;
    // Has to come before the base call, which then works with the replaced type. The hit is a
    // reference, so the caller sees the change, too.
    if (hit.m_tWeaponType == kUnnamedWeapon) hit.m_tWeaponType = kFollowUpWeapon;
    return CAI3Base_PlayerController::ApplyDamage(attacker, hit);
}
