// The mounted weapons and doors of a level in a Kings match.

#include "modes/kings/player.h"
#include "modes/kings/rule.h"
#include "protocol/object_messages.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/utils.h"
#include "world/mounted_object.h"

namespace {

constexpr const char* kGate = "Door2";  // of the arena

// Switches of a card.
constexpr int kMountedWeapons = 0, kSecondParts = 1;

void TellDoors(bool isGate, MessageReader message) {
    if (!g_pRoundMgr) return;
    // Works on a copy, so the loop doesn't depend on the manager's list staying unchanged while
    // messages go out.
    const std::vector<HOBJECT> objects = g_pRoundMgr->m_RoundStartObjects;
    for (const HOBJECT object : objects)
        if (IsDoorObject(object) && (g_pServer->ObjectName(object) == kGate) == isGate)
            g_pServer->SendToObject(message, {}, object);
}

}  // namespace

// The gate and the other doors are moved by separate calls: true reaches only the gate, false
// every door but it.
void GameRule_KingsMode::MoveDoors(bool isGate, std::uint8_t state) const {
    MessageWriter message = Pack(kObjectMessageUse);
    message.WriteBits(state, 8);
    TellDoors(isGate, message);
}

void GameRule_KingsMode::ResetGate() const {
    MessageWriter message = Pack(kObjectMessageSnapDoor);
    message.WriteBits(1, 1);
    TellDoors(true, message);
}

void GameRule_KingsMode::SetMountedWeapons(bool on, int cardId) {
    // In the penalty stage the mounted weapons are on whatever the card says, and second parts are
    // off. Otherwise the card's two switches decide.
    const bool isHunt = on && m_nStage == kKingsPenalty;
    const bool isEnabled = isHunt || (on && m_Cards.GetCardSwitchOf(cardId, kMountedWeapons));
    const bool hasSecondParts = !isHunt && m_Cards.GetCardSwitchOf(cardId, kSecondParts);
    // Counters are refilled only when the weapons are about to be enabled, not when they are
    // switched off.
    if (isEnabled)
        for (GamePlayer_KingsMode* const player : GetKingsPlayers()) player->RefillCounters();
    const MessageWriter message = Pack(isEnabled ? kObjectMessageEnable : kObjectMessageDisable);
    for (const CMountedObject* const mount : CMountedObjectMgr::GetInstance().GetMounts())
        g_pServer->SendToObject(message, {}, mount->m_hObject);
    // This runs in either case: the permission for second parts is set anew each time, while
    // special weapons are taken back only on switching off.
    for (GamePlayer_KingsMode* const player : GetKingsPlayers()) {
        player->m_bMayUseSecondParts = hasSecondParts;
        if (!on) player->ReturnSpecialWeapon();
    }
}

// During preparation the answer comes from the card behind the chosen offer, during the mission
// from the current card, and no card means no. In the penalty and its result no card is asked.
bool GameRule_KingsMode::CanCommanderUseMountedWeapon(const CCharacter& character) {
    if (GetKingsRole(&character) != kKingsCommander) return false;
    switch (m_nStage) {
        case kKingsPreparation:
            return m_Cards.GetCardSwitchOf(m_Cards.GetOfferedCardId(m_nChosenOffer), kMountedWeapons);
        case kKingsMission: return GetCurrentCard() && GetCurrentCard()->GetSwitch(kMountedWeapons);
        default: return IsOneOf(m_nStage, kKingsPenalty, kKingsPenaltyResult);
    }
}
