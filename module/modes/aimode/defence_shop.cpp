// The requests about defence weapons: choose and pay, place, pick up.

#include "character/character.h"
#include "modes/aimode/ai_mode_player_ex.h"
#include "modes/aimode/ai_mode_rule_ex.h"
#include "protocol/message_class.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/senders.h"

#include <cmath>
#include <limits>

namespace {

void Answer(HCLIENT client, MessageNumber number, int code) {
    MessageWriter answer = Pack(number);
    answer.WriteBits(static_cast<std::uint32_t>(code), 32);
    g_pServer->SendToClient(answer, client, Delivery::Guaranteed);
}

}  // namespace

bool CGameRule_AIModeEx::IsBuyingCategory(int category) {
    return !(category >= 7 && category <= 13) && !IsOneOf(category, 19, 20, 21, 23);
}

int CGameRule_AIModeEx::GetPurchaseGroup(int kind) {
    constexpr int kNotCounted = 14;
    if (kind >= 0 && kind <= 3) return kind;
    return kind == 4 ? 5 : kind == 6 ? 4 : kNotCounted;
}

void CGameRule_AIModeEx::OnAIModePlayerInit(int kind) {
    const auto group = static_cast<std::size_t>(GetPurchaseGroup(kind));
    if (group < m_anPurchases.size() && m_anPurchases[group] < std::numeric_limits<std::uint8_t>::max())
        ++m_anPurchases[group];
}

/// Whoever gets no item for his fuel has it back.
void CGameRule_AIModeEx::OnDefenceWeaponChoice(HCLIENT client, MessageReader message) {
    const int kind = static_cast<std::uint8_t>(message.ReadBits(32));
    const auto category = static_cast<std::int32_t>(message.ReadBits(32));
    CAIModePlayerControllerEx* const player = GetAIModePlayerEx(client);
    const bool buys = IsBuyingCategory(category);
    int result = kChoiceRefused;
    if (player && buys && player->HasSpecialWeapon()) {
        result = kChoiceHasSpecialWeapon;
    } else if (player && !message.IsPastEnd() && (player->CanHoldItem() || !buys)) {
        const int fuel = player->GetFuel();
        if (player->ChooseDefenceWeapon(kind, category, result)) {
            player->RestoreSlotWeapon();
            if (buys && !player->m_DefenceSystem.GiveHeldItem(*player)) {
                player->AddFuel(fuel - player->GetFuel());
                result = kChoiceRefused;
            }
        }
    }
    Answer(client, MSG_SC_AI2MODE_DEFENCEWEAPON_CHOICE_ACK, result);
}

void CGameRule_AIModeEx::OnDefenceWeaponUse(HCLIENT client) {
    CAIModePlayerControllerEx* const player = GetAIModePlayerEx(client);
    int code = 1;
    if (player && player->m_DefenceSystem.UseSelected(*player, code))
        player->PutItemAway();
    else
        Answer(client, MSG_SC_AI2MODE_DEFENCEWEAPON_USE_ACK, code);
}

void CGameRule_AIModeEx::OnDefenceWeaponPickUp(HCLIENT client, MessageReader message) {
    const auto kind = static_cast<std::int32_t>(message.ReadBits(32));
    const HOBJECT weapon = message.ReadObject();
    CAIModePlayerControllerEx* const player = GetAIModePlayerEx(client);
    if (!player || !player->CanHoldItem() || player->HasSpecialWeapon() || player->HoldsSpecialItem()) return;
    if (!IsOneOf(kind, kDefenceSentryGun, kDefenceAutoClaymore, kDefencePlasmaShocker)) return;
    if (!player->m_DefenceSystem.PickUp(*player, kind, weapon, false)) return;
    MessageWriter notice = Pack(MSG_SC_AI2MODE_DEFENCEWEAPON_PICKUP_ACK);
    notice.WriteObject(weapon);
    SendToClient(notice, {});
    player->m_DefenceSystem.GiveHeldItem(*player);
}

/// Where the client has seen the muzzle of a weapon.
void CGameRule_AIModeEx::OnDefenceWeaponSocket(HCLIENT client, MessageReader message) {
    const HOBJECT weapon = message.ReadObject();
    const auto kind = static_cast<std::int32_t>(message.ReadBits(32));
    const LTVector position = message.ReadPosition();
    const LTRotation rotation = message.ReadRotation();
    const bool isNumber =
        IsFinite(position) && IsFinite({rotation.x, rotation.y, rotation.z}) && std::isfinite(rotation.w);
    CAIModePlayerControllerEx* const player = GetAIModePlayerEx(client);
    if (player && isNumber && !message.IsPastEnd())
        player->m_DefenceSystem.ForwardSocket(weapon, kind, position, rotation);
}
