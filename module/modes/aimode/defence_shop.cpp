// The requests about defence weapons: choose and pay, place, pick up.

#include "character/character.h"
#include "modes/aimode/ai_mode_player_ex.h"
#include "modes/aimode/ai_mode_rule_ex.h"
#include "modes/aimode/defence_codes.h"
#include "protocol/defence_weapons.h"
#include "protocol/message_class.h"
#include "protocol/read_request.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <limits>

namespace {

void Answer(HCLIENT client, MessageNumber number, int code) {
    MessageWriter answer = Pack(number);
    answer.WriteBits(static_cast<std::uint32_t>(code), 32);
    g_pServer->SendToClient(answer, client, Delivery::Guaranteed);
}

}  // namespace

bool CGameRule_AIModeEx::IsBuyingCategory(int category) {
    // For the categories left out, OnDefenceWeaponChoice neither asks whether the player can hold
    // an item nor gives him one.
    return !IsShopUpgrade(category) && category != kShopRideTower;
}

int CGameRule_AIModeEx::GetPurchaseGroup(int kind) {
    constexpr int kNotCounted = 14;
    if (kind >= kDefenceSentryGun && kind <= kDefencePlasmaShocker) return kind;
    // These two don't keep their own numbers: kind 4 becomes group 5, and kind 6 becomes group 4.
    return kind == kDefenceHealingBase ? 5 : kind == kDefenceLightningRod ? 4 : kNotCounted;
}

void CGameRule_AIModeEx::OnAIModePlayerInit(int kind) {
    const auto group = static_cast<std::size_t>(GetPurchaseGroup(kind));
    // Groups beyond the array aren't counted, and a full counter stays at 255 instead of wrapping
    // to 0.
    if (group < m_anPurchases.size() && m_anPurchases[group] < std::numeric_limits<std::uint8_t>::max())
        ++m_anPurchases[group];
}

void CGameRule_AIModeEx::AnswerDefenceWeaponChoice(HCLIENT client, int result) {
    Answer(client, MSG_SC_AI2MODE_DEFENCEWEAPON_CHOICE_ACK, result);
}

/// Whoever gets no item for his fuel has it back.
void CGameRule_AIModeEx::OnDefenceWeaponChoice(HCLIENT client, MessageReader message) {
    const auto request = ReadRequest<GAMEPROTO_CS_AI2MODE_DEFENCEWEAPON_CHOICE>(message);
    if (!request) return AnswerDefenceWeaponChoice(client, kChoiceRefused);
    const int kind = static_cast<std::uint8_t>(request->m_nKind);
    const int category = request->m_nCategory;
    CAIModePlayerControllerEx* const player = GetAIModePlayerEx(client);
    const bool buys = IsBuyingCategory(category);
    // Refusal is the starting value, so an unknown client or a buyer who can't hold an item gets
    // it without a branch of his own.
    int result = kChoiceRefused;
    if (player && buys && player->HasSpecialWeapon()) {
        result = kChoiceHasSpecialWeapon;
    } else if (player && (player->CanHoldItem() || !buys)) {
        // Read before ChooseDefenceWeapon takes the price, because the refund is the difference:
        // with 500 before and 380 after, 120 goes back, whatever the price was.
        const int fuel = player->GetFuel();
        if (player->ChooseDefenceWeapon(kind, category, result)) {
            player->RestoreSlotWeapon();
            if (buys && !player->m_DefenceSystem.GiveHeldItem(*player)) {
                player->AddFuel(fuel - player->GetFuel());
                result = kChoiceRefused;
            } else {
                // Upgrades count as well; a refunded purchase doesn't.
                player->CountDefenceWeapon(kind);
            }
        }
    }
    AnswerDefenceWeaponChoice(client, result);
}

void CGameRule_AIModeEx::OnDefenceWeaponUse(HCLIENT client) {
    CAIModePlayerControllerEx* const player = GetAIModePlayerEx(client);
    // Goes out unchanged when the client has no player.
    int code = 1;
    // Success sends no answer from here. The item may be put away only after UseSelected has
    // placed the weapon, because TakeItemBack requests the removal of the player's own weapon if
    // it still finds it picked up.
    if (player && player->m_DefenceSystem.UseSelected(*player, code))
        player->PutItemAway();
    else
        Answer(client, MSG_SC_AI2MODE_DEFENCEWEAPON_USE_ACK, code);
}

void CGameRule_AIModeEx::OnDefenceWeaponPickUp(HCLIENT client, MessageReader message) {
    const auto request = ReadRequest<GAMEPROTO_CS_AI2MODE_DEFENCEWEAPON_PICKUP>(message);
    CAIModePlayerControllerEx* const player = GetAIModePlayerEx(client);
    // CanHoldItem and the rappel are also conditions of TakeItemInHand. Testing them before PickUp
    // avoids taking up a weapon whose item he couldn't hold. A request that fails here gets no
    // answer.
    if (!request || !player || !player->CanHoldItem() || player->m_bOnRappel || player->HasSpecialWeapon() ||
        player->HoldsSpecialItem())
        return;
    if (!IsOneOf(request->m_nKind, kDefenceSentryGun, kDefenceAutoClaymore, kDefencePlasmaShocker)) return;
    if (!player->m_DefenceSystem.PickUp(*player, request->m_nKind, request->m_hWeapon, false)) return;
    MessageWriter notice = Pack(MSG_SC_AI2MODE_DEFENCEWEAPON_PICKUP_ACK);
    notice.WriteObject(request->m_hWeapon);
    SendToClient(notice, {});
    player->m_DefenceSystem.GiveHeldItem(*player);
}

void CGameRule_AIModeEx::OnDefenceWeaponSocket(HCLIENT client, MessageReader message) {
    const auto report = ReadRequest<GAMEPROTO_CS_AIMODE_DEFENCEWEAPON_SOCKETINFO>(message);
    CAIModePlayerControllerEx* const player = GetAIModePlayerEx(client);
    // A report that can't be read, or one from a client without a player, is dropped silently.
    if (report && player)
        player->m_DefenceSystem.ForwardSocket(report->m_hWeapon, report->m_nKind, report->m_vPosition,
                                              report->m_rRotation);
}
