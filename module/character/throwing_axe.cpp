// The room of the throwing axes: who dies often gets into a rage, which ends with some kills.

#include "character/character.h"
#include "data/map_bute.h"
#include "data/weapon_bute.h"
#include "protocol/player_motion.h"
#include "protocol/throwing.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/utils.h"

namespace {

constexpr int kRageUses = 5;       // kills that a rage lasts
constexpr int kDeathsForRage = 5;  // every fifth death brings it

// Needs the room, a record for the current map and its flag; a missing record means no rage.
bool IsRageAllowed() {
    const MapBute* const map = GetMapBute(GetCurrentMapIndex());
    return IsThrowingAxeRoom() && map && map->HostFlag4;
}

}  // namespace

// Clears the state and the count, then reads the rates from the script before the notice is
// packed, since two of them travel in it. The rate for damage isn't sent: the server applies it.
void CCharacter::InitRageState() {
    m_bRageState = false;
    GetScriptFloat("RageStateMoveSpeedRate", m_fRageStateMoveSpeedRate);
    GetScriptFloat("RageStateAttackSpeedRate", m_fRageStateAttackSpeedRate);
    GetScriptFloat("RageStateDecreaseDamageRate", m_fRageStateDecreaseDamageRate);
    m_nRageUses = 0;
    GAMEPROTO_SC_THROWAXE_MATCH notice{.m_bOn = true,
                                       .m_fMoveSpeedRate = m_fRageStateMoveSpeedRate,
                                       .m_fAttackSpeedRate = m_fRageStateAttackSpeedRate,
                                       .m_nPlayer = tCharacterIndex};
    g_pServer->SendToAllClients(Pack(MSG_SC_THROWAXE_MATCH, notice), Delivery::Guaranteed);
}

void CCharacter::UpdateThrowAxeRage() {
    m_nRageUses = 0;  // a death may have ended the last one
    if (!IsRageAllowed()) return;
    const std::int32_t deaths = m_tScore[kScoreDeaths];
    // Assigned both ways: the fifth and tenth deaths switch rage on, the sixth switches it off
    // even with kills left. Zero deaths are excluded, as 0 % 5 is 0 too.
    m_bRageState = deaths > 0 && deaths % kDeathsForRage == 0;
}

void CCharacter::CountThrowAxeRage() {
    // Nothing is counted outside a rage. Within one, the first four calls only raise the count and
    // the fifth goes on to end it.
    if (!m_bRageState || ++m_nRageUses < kRageUses) return;
    m_bRageState = false;
    m_nRageUses = 0;  // for the next one
    g_pServer->SendToAllClients(Pack(MSG_SC_THROWAXE_MATCH_SET_RAGE_STATE,
                                     GAMEPROTO_SC_THROWAXE_MATCH_SET_RAGE_STATE{.m_nPlayer = tCharacterIndex}),
                                Delivery::Guaranteed);
}

// Changes the damage in place, and only for throwing axes. At a rate of 0.5, 75 becomes 37,
// because the fraction is cut off.
void CCharacter::ApplyRageDamageRate(std::uint16_t weaponId, int& damage) {
    if (!m_bRageState) return;
    const WeaponBute* const weapon = GetWeaponBute(weaponId);
    if (weapon && weapon->SubType == kThrowingAxe)
        damage = TruncateToInt32(static_cast<double>(damage) * m_fRageStateDecreaseDamageRate);
}
