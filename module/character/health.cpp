// Health, spawn protection and the armour that a character wears.

#include "character/character.h"
#include "equipment/armor.h"

#include <algorithm>
#include <utility>

namespace {

constexpr float kSoon = 0.01f;  // seconds

}  // namespace

void CCharacter::StartSuperMode(std::uint8_t /*slot*/) {
    StartSuperModeFor(GetGameType() == kGameTypeDeathMatch ? 2 : 3);
}

// A new call replaces the time that is left and doesn't add to it.
void CCharacter::StartSuperModeFor(float seconds) {
    m_bSuperMode = true;
    m_fSuperModeTime = seconds;
    if (IsPlayingPerson()) g_pServer->SetNextUpdate(m_hObject, kSoon);  // from now on it is counted often
}

void CCharacter::AddHealth(int health) {
    // The sum is made in 64 bits so that it can't overflow before the cap applies: 90 + 30 with a
    // maximum of 100 gives 100. There is no lower limit here, so a negative amount can lead below
    // 0.
    m_nHealth = static_cast<int>(std::min<std::int64_t>(std::int64_t{m_nHealth} + health, m_nMaxHealth));
}

void CCharacter::SetStateByte(int part, std::uint8_t armorIndex) {
    if (part == 2)
        m_nExtraArmorIndex = armorIndex;
    else if (part == 0 || part == 1)
        m_anArmorIndex[part] = armorIndex;
}

void CCharacter::TakeArmorOff() {
    if (CArmor* const shield = GetArmor(m_nExtraArmorIndex)) shield->DisableExtraArmor();  // a mutant may leave with it
    // Each index is set to 255 before its armour is released, so the character no longer refers to
    // it at that moment.
    for (std::uint8_t* const index : {&m_anArmorIndex[0], &m_anArmorIndex[1], &m_nExtraArmorIndex})
        ReleaseArmor(std::exchange(*index, 255));
}

void CCharacter::ActivateExtraArmor() {
    CArmor* const armor = GetArmor(m_nExtraArmorIndex);
    if (!armor) return;
    m_nAntiNanoShield = 1;
    armor->ClearArmorPoints();
}

void CCharacter::FillExtraArmor() {
    CArmor* const armor = GetArmor(m_nExtraArmorIndex);
    if (!armor) return;
    armor->EnableExtraArmor();
    armor->ClearArmorPoints();
}

void CCharacter::EndExtraArmor() {
    if (CArmor* const armor = GetArmor(m_nExtraArmorIndex)) armor->DisableExtraArmor();
    // The count is sent only if there was one to take away, so a second call in a row sends
    // nothing.
    if (std::exchange(m_nAntiNanoShield, 0) != 0) SendAntiNanoShieldCount();
}
