/*
 * Adds up what several senders impose on one character, by kind of debuff. SendDebuff() posts a
 * message to the victim, whose OnObjectMessage() raises or lowers the sum, and each change is
 * announced with the new sum or an end. An entry exists only while its debuff lasts. A sender has
 * to take back the same value that he added, or the sum won't return to zero.
 */
#include "modes/nano/vazu6/debuffs.h"

#include "character/find_character.h"
#include "character/weapon_steps.h"
#include "protocol/message_class.h"
#include "protocol/object_messages.h"
#include "shell/globals.h"
#include "shell/senders.h"

namespace Nano {

void DebuffManager::OnObjectMessage(MessageReader message) {
    if (message.ReadBits(32) != kObjectMessageDebuff) return;
    const auto debuff = Unpack<DebuffMessage>(message);
    if (debuff.m_bOn)
        Add(debuff.m_nKind, debuff.m_fValue);
    else
        Reduce(debuff.m_nKind, debuff.m_fValue);
}

void DebuffManager::Add(int kind, float value) {
    // A new kind starts at 0. The whole sum is sent and not the increase: 0.25 upon 0.5 announces
    // 0.75.
    const float sum = m_Values[kind] += value;
    SendStart(kind, sum);
    if (kind == kDebuffDisarm) TakePrimaryWeapon();
}

void DebuffManager::TakePrimaryWeapon() {
    m_Owner.ReturnSpecialWeapon();
    // Only a primary weapon in his hand is dropped; the melee weapon then takes its place.
    if (!m_Owner.GetActiveWeapon() || m_Owner.GetCurrentWeaponSlot() != kTargetSlotPrimary) return;
    m_Owner.DropWeapon(kTargetSlotPrimary);
    m_Owner.SetCurrentWeapon(kTargetSlotMelee, kNewWeapon);
    m_Owner.SendWeaponSlotInfoToClient(0);
}

void DebuffManager::Reduce(int kind, float value) {
    constexpr float kRoundingError = 1e-4f;  // of the value; sums that were taken back in another order leave a rest
    const auto entry = m_Values.find(kind);
    // Taken back after Clear(), a debuff has no entry any more; going on would start a negative
    // sum.
    if (entry == m_Values.end()) return;
    entry->second -= value;
    // For a value of 0.5 the limit is 0.00005: a rest of 0.00000003 ends the debuff, while another
    // sender's 0.25 keeps it going.
    if (entry->second > kRoundingError * value) return SendStart(kind, entry->second);

    m_Values.erase(entry);
    SendEnd(kind);
    const int slot = m_Owner.GetCurrentWeaponSlot();
    if (kind == kDebuffDisarm && slot != kTargetSlotSecondary) m_Owner.SetCurrentWeapon(slot, {.m_bHideOld = true});
}

void DebuffManager::Clear() {
    // The ends are sent while the kinds are still known. Unlike Reduce(), this leaves the weapon
    // in his hand alone.
    for (const auto& [kind, value] : m_Values) SendEnd(kind);
    m_Values.clear();
}

void DebuffManager::SendStart(int kind, float value) const {
    MessageWriter notice = Pack(MSG_SC_BUFF_START);
    notice.WriteObject(m_Owner.m_hObject);
    notice.WriteBits(static_cast<std::uint32_t>(kind), 16);
    notice.WriteFloat(value);
    SendToClient(notice, {});
}

void DebuffManager::SendEnd(int kind) const {
    MessageWriter notice = Pack(MSG_SC_BUFF_END);
    notice.WriteObject(m_Owner.m_hObject);
    notice.WriteBits(static_cast<std::uint32_t>(kind), 16);
    SendToClient(notice, {});
}

void SendDebuff(HOBJECT sender, HOBJECT victim, bool apply, int kind, float value) {
    if (!FindCharacterById(victim) || (apply && !FindCharacterById(sender))) return;
    g_pServer->SendToObject(
        Pack(DebuffMessage{.m_bOn = apply, .m_nKind = static_cast<std::uint16_t>(kind), .m_fValue = value}), sender,
        victim);
}

}  // namespace Nano
