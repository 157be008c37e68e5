/*
 * Keeps the hit points and the grade of a placed weapon and tells clients and the rule when they
 * matter to them. TakeDamage lowers the hit points, Upgrade fills them up, and both refresh the
 * creation message so that it carries the present state. Upgrade and SetPickedUp call the derived
 * class's ApplyGradeTuning, which supplies m_nMaxHP.
 */
#include "modes/defence/weapons/repairable_weapon.h"

#include "character/find_character.h"
#include "modes/aimode/ai_mode_player_ex.h"
#include "protocol/defence_weapons.h"
#include "protocol/object_messages.h"
#include "shell/globals.h"
#include "shell/senders.h"

void RepairableWeapon::OnAllObjectsCreated() {
    g_pCommon->SetFlags(m_hObject, FlagWord::Kind, kKindPlacedWeapon, kKindPlacedWeapon);
    m_nHP = m_nMaxHP;
    CAI2DefenceWeapon::OnAllObjectsCreated();
}

bool RepairableWeapon::Upgrade(int& code) {
    if (!IsActive()) return false;
    // At the highest grade an upgrade turns into a repair, which is refused when nothing is
    // missing. An inactive weapon is refused as well, but leaves code untouched.
    const bool isRepair = m_nGrade >= m_nMaxGrade;
    if (isRepair && m_nMaxHP <= m_nHP) {
        code = kChoiceAtMaximum;
        return false;
    }
    if (!isRepair) {
        ++m_nGrade;
        // Must come before the hit points are filled, as it can raise m_nMaxHP: a weapon with 300
        // of 500 whose next grade has 700 ends with 700.
        ApplyGradeTuning();
        SendUpgrade();
    }
    const bool isHurt = m_nHP != m_nMaxHP;
    m_nHP = m_nMaxHP;
    if (isHurt && !isRepair) SendHPToOwner();
    // Everybody hears of a repair, while new hit points from an upgrade go to the owner alone.
    if (isHurt && isRepair) SendHP(true, {});
    RefreshCreationMessage();
    return true;
}

void RepairableWeapon::TakeDamage(float amount) {
    const int before = m_nHP;
    CAI2DefenceWeapon::TakeDamage(amount);
    SendHPToOwner();
    if (m_nHP != before) RefreshCreationMessage();
}

// The rule hears of both, so that the monsters look for another target.

void RepairableWeapon::SetPickedUp(bool pickedUp) {
    // Sent before the base changes the weapon's state.
    if (pickedUp) TellRule(Pack(kNoticePlacedWeaponPickedUp), m_hObject);
    CAI2DefenceWeapon::SetPickedUp(pickedUp);
    if (pickedUp) return;
    ApplyGradeTuning();
    RefreshCreationMessage();  // it stands elsewhere
}

void RepairableWeapon::SetRemoveRequested(bool requested) {
    if (requested) TellRule(Pack(kNoticePlacedWeaponHidden), m_hObject);
    CAI2DefenceWeapon::SetRemoveRequested(requested);
}

void RepairableWeapon::SendHP(bool repaired, HCLIENT client) const {
    SendToClient(
        Pack(GetHPMessage(), GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_HP{.m_hWeapon = m_hObject,
                                                                   .m_nOwner = static_cast<std::uint8_t>(m_nOwnerIndex),
                                                                   .m_nHP = m_nHP,
                                                                   .m_nMaxHP = m_nMaxHP,
                                                                   .m_bRepaired = repaired}),
        client);
}

void RepairableWeapon::SendHPToOwner() const {
    // An empty client would mean everybody in SendHP, so an owner without one gets nothing.
    if (const HCLIENT client = GetClientOf(GetOwner())) SendHP(false, client);
}
