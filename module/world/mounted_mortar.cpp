/*
 * Hands out the mortar's weapon with a count of shots, which goes back to the full load when the
 * mortar is disabled.
 */
#include "character/character.h"
#include "shell/globals.h"
#include "world/mounted_object.h"

CMountedMortar::CMountedMortar() = default;
CMountedMortar::~CMountedMortar() = default;

void CMountedMortar::SetRotation(const LTRotation& rotation) { g_pServer->SetRotation(m_hObject, rotation); }

bool CMountedMortar::SetMortarValue(std::int16_t shots) {
    m_nShots = shots < 1 ? kFullLoad : shots;
    return shots >= 1;
}

void CMountedMortar::GiveTo(CCharacter& character, const CWeapon& weapon) {
    character.TakeMountedWeapon(m_hObject, weapon, static_cast<std::uint16_t>(m_nShots));
}

void CMountedMortar::Disable() {
    if (!GetWeapon()) return;
    PlaceWeapon(GetPosition(), false);
    m_nShots = kFullLoad;
    // Has to be read before m_bEnabled is cleared; a repeated Disable names the user who still has
    // the slot.
    const std::uint8_t user = m_bEnabled ? kNoPlayer : m_nUser;  // clients take the mortar from him
    m_bEnabled = false;
    SendEnableState({}, user);
}
