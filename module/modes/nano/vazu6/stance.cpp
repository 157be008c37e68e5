/*
 * Keeps the stance, dash and defence of one player and tells the clients about them. The owner's
 * client hears that the change of stance is ready when the object is made, and that it no longer
 * is when the object goes. Toggle turns the stance over and takes the weapon's mode along; Dash
 * needs the stance, while TryDefend depends only on what SetDefending has set.
 */
#include "modes/nano/vazu6/stance.h"

#include "character/senders.h"
#include "data/vazu6_rule.h"
#include "data/weapon_bute.h"
#include "player/carry.h"
#include "player/player_obj.h"
#include "protocol/match_notices.h"
#include "protocol/nano.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/senders.h"

#include <cmath>

namespace Nano {

namespace {

// Modes of the weapon that go with the stance.
constexpr std::uint8_t kModeInStance = 33, kModeOutside = 34;

/// A longer one would carry him off on everybody's screen.
bool IsRotation(const LTRotation& r) {
    // A rotation has a squared length of 1, so 1.1 leaves room for rounding. A NaN in any part
    // makes the comparison false and is refused as well.
    constexpr float kLongest = 1.1f;  // squared
    return r.x * r.x + r.y * r.y + r.z * r.z + r.w * r.w <= kLongest;
}

LTVector GetDashVector(std::int16_t direction, const LTRotation& rotation) {
    const LTVector forward = GetRotationForward(rotation);
    const LTVector right = GetRotationRight(rotation);
    switch (direction) {
        case 0: return forward;
        // Forward and right are at right angles, so their plain sum would be about 1.41 long;
        // normalizing keeps a slanting dash as long as a straight one.
        case 1: return Normalized(forward - right);
        case 2: return Normalized(forward + right);
        case 3: return -forward;
        case 4: return Normalized(-forward - right);
        case 5: return Normalized(right - forward);
        case 6: return -right;
        case 7: return right;
        default: return {};
    }
}

}  // namespace

PlayerStanceChanger::PlayerStanceChanger(CPlayerObj& owner) : m_Owner(owner), m_hOwner(owner.m_hObject) {
    SendReady(true);
}

// Reads the client from m_Owner, so the owner must still exist at this point.
PlayerStanceChanger::~PlayerStanceChanger() { SendReady(false); }

void PlayerStanceChanger::SendReady(bool ready) const {
    g_pServer->SendToClient(
        Pack(MSG_SC_STANCE_CHANGE_READY,
             GAMEPROTO_SC_STANCE_CHANGE_READY{.m_hObject = m_hOwner, .m_bEnabled = ready, .m_bReady = ready}),
        m_Owner.m_hClient, Delivery::Guaranteed);
}

void PlayerStanceChanger::SendStanceTo(HCLIENT client) const {
    SendToClient(Pack(MSG_SC_STANCE_CHANGE_ACTIVATE,
                      GAMEPROTO_SC_STANCE_CHANGE_ACTIVATE{.m_hObject = m_hOwner, .m_bOn = m_bStance}),
                 client);
}

void PlayerStanceChanger::Toggle() {
    m_bStance = !m_bStance;
    ChangeWeaponPart();
    SendStanceTo({});
}

void PlayerStanceChanger::ChangeWeaponPart() {
    // Reset clears the stance but leaves the weapon alone, so the hand may already match the new
    // stance; then nothing is switched.
    if (m_bStance != m_Owner.IsAltWeaponInHand())
        m_Owner.ActivateLinkedWeapon(kTargetSlotMelee, m_bStance ? kModeInStance : kModeOutside);
}

void PlayerStanceChanger::Reset() {
    m_bStance = m_bDefending = false;
    SendStanceTo({});
}

void PlayerStanceChanger::Dash(std::int16_t direction, const LTRotation& rotation) {
    if (!m_bStance || m_bDashing || !IsRotation(rotation)) return;
    m_bDashing = true;
    m_nDashBegin = g_pServer->Milliseconds();
    const HostRow rule = GetVazu6Rule();
    SendToClient(
        Pack(MSG_SC_MOVE_DASH, GAMEPROTO_SC_MOVE_DASH{.m_hObject = m_hOwner,
                                                      .m_nDirection = direction,
                                                      .m_vDash = GetDashVector(direction, rotation),
                                                      .m_fValues = {rule.Real("dash_1"), rule.Real("dash_2")}}),
        {});
    SendPlaySound("GhostBladeDefense_Dash", m_hOwner);
}

bool PlayerStanceChanger::IsDashing() const {
    constexpr std::uint32_t kLongestDash = 3000;  // ms
    // After 2999 ms the dash still counts, at 3000 it no longer does, even if EndDash was never
    // called.
    return m_bDashing && g_pServer->Milliseconds() - m_nDashBegin < kLongestDash;
}

bool PlayerStanceChanger::TryDefend(const LTVector& attackDirection) {
    constexpr LTVector kAside{500, 500, 500};  // cm that he may walk meanwhile
    if (!m_bDefending) return false;
    const LTVector place = m_Owner.GetPosition(), push = attackDirection * GetVazu6Rule().Real("push_back_scale");
    SendToClient(Pack(MSG_SC_DEFENSE_SUCCESS, GAMEPROTO_SC_DEFENSE_SUCCESS{.m_hPlayer = m_hOwner, .m_vPushBack = push}),
                 {});
    // The absolute values keep a push in a negative direction from shrinking the box: a push of
    // (-300, 0, 40) gives a reach of 800, 500 and 540.
    const LTVector reach = kAside + LTVector{std::abs(push.x), std::abs(push.y), std::abs(push.z)};
    BeginPush(m_Owner, BoxAround(place, reach));
    return true;
}

}  // namespace Nano
