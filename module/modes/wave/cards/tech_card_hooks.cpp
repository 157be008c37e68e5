/*
 * Passes game events and client messages on to the tech card of the player concerned. Each hook
 * looks the card up anew and does nothing, or returns 0, when there is none, so callers needn't
 * ask about the mode first. Client messages enter through TechCardHook_OnClientMessage, which
 * picks an answer by number and runs it for the player behind the object. What a client claims
 * about damage to a charge is capped by the strongest hit that the server finds for him.
 */
#include "modes/wave/cards/tech_card_hooks.h"

#include "ai/manager/object_manager.h"
#include "character/character_mgr.h"
#include "character/find_character.h"
#include "character/weapon_steps.h"
#include "cheat/checks.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "modes/wave/cards/card_weapon.h"
#include "modes/wave/cards/card_weapon_ids.h"
#include "modes/wave/cards/tech_card.h"
#include "modes/wave/replication.h"
#include "modes/wave/soldiers/soldier.h"
#include "player/launches.h"
#include "player/player_obj.h"
#include "protocol/damage.h"
#include "protocol/object_messages.h"
#include "protocol/read_request.h"
#include "protocol/wave.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "shell/senders.h"
#include "world/level_object.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr float kRateOfCard = 0.001f;

// Null in gives null out, so the hooks below need a single test for both "no character" and "no
// card".
TechCard* GetCardOf(const CCharacter* character) { return character ? FindTechCard(character->m_hObject) : nullptr; }

bool IsShockCard(const TechCard& card) { return IsOneOf(card.GetCardType(), kCardShock, kCardGoldShock); }

// ---- What clients ask for, from behind the message's number

void AnnounceSoldier(CPlayerObj& player, MessageReader message) {
    AIServerObjectManager* const soldiers = g_pAIServerObjectManager;
    AIServerObjectBase* const soldier =
        soldiers ? soldiers->GetAIObject(static_cast<int>(message.ReadBits(32))) : nullptr;
    // A soldier can only have come from the manager, so `soldiers` isn't null once `soldier` is
    // set.
    if (soldier && player.m_hClient) soldiers->SendAIAdd(soldier, player.m_hClient, true);
}

void SendSoldierPosition(CPlayerObj& player, MessageReader message) {
    AIServerObjectManager* const soldiers = g_pAIServerObjectManager;
    // The cast also gives null for an AI object of another class, and then no answer is sent.
    auto* const soldier = dynamic_cast<AIServerObject_Wave*>(
        soldiers ? soldiers->GetAIObject(static_cast<int>(message.ReadBits(32))) : nullptr);
    if (soldier && player.m_hClient) soldier->SendForcePosition(player.m_hClient);
}

/// Shows his team a place on the radar.
void Ping(CPlayerObj& player, MessageReader message) {
    const auto request = ReadRequest<GAMEPROTO_CS_RADAR_PING_COMMAND>(message);
    if (!g_pRoundMgr || !request) return;
    // The team comes from the sender's own slot and not from the message, so a client chooses just
    // the position and the value.
    const std::uint8_t team = GetTeamOfSlotIndex(player.tCharacterIndex);
    const MessageWriter notice =
        Pack(MSG_SC_RADAR_PING_COMMAND_NOTIFY,
             GAMEPROTO_SC_RADAR_PING_COMMAND{
                 .m_nTeam = team, .m_vPosition = request->m_vPosition, .m_nValue = request->m_nValue});
    for (const CCharacter* const member : g_pCharacterMgr->GetSlots()) {
        const HCLIENT client = GetClientOf(member);
        // `member` is dereferenced only after a client was found for it. The sender belongs to the
        // team too, so he gets his own ping back.
        if (client && GetTeamOfSlotIndex(member->tCharacterIndex) == team) SendToClient(notice, client);
    }
}

void AdhereCharge(CPlayerObj& player, MessageReader message) {
    if (TechCard* const card = FindTechCard(player.m_hObject)) card->OnAdhereRequest(message);
}

/// Of any weapon that he carries, or has just thrown.
float GetStrongestHit(CPlayerObj& player) {
    // An upper bound, not the damage of one particular shot: whatever could have caused the hit
    // must be counted here, or DamageCharge will cut honest reports down.
    float strongest = TechCardHook_GetShotDamage(&player);
    for (const int warhead : {kCardWeaponBlaster, kCardWeaponGoldBlaster, kCardWeaponPanther})
        strongest = std::max(strongest, GetLaunchedDamage(player, warhead));  // which may outlive its card
    const auto add = [&](const WeaponBute* weapon) {
        if (!weapon) return;
        // Takes the highest entry of both knife tables as well, since the report doesn't say which
        // kind of blow it was.
        strongest =
            std::max({strongest, GetWeaponDamageForRoom(weapon), std::ranges::max(weapon->KnifeNormalAmmoDamage),
                      std::ranges::max(weapon->KnifeBigshotAmmoDamage)});
    };
    for (int slot = 0; slot < kWeaponSlots; ++slot) {
        const CWeapon* const weapon = GetWeapon(player.GetWeaponSlotItem(slot));
        if (!weapon || !weapon->m_pRecord) continue;
        add(weapon->m_pRecord);
        // A weapon's second weapon counts too. Where the index names none, `add` skips the null
        // record.
        add(GetWeaponBute(weapon->m_pRecord->SubWeaponIndex));
    }
    // The bag's weapons count even when they aren't in his slots at the moment.
    if (const WeaponBag* const bag = GetWornBag(player))
        for (const std::uint16_t weaponId : bag->anWeapon) add(GetWeaponBute(weaponId));
    return strongest;
}

void DamageCharge(CPlayerObj& player, MessageReader message) {
    // The slot names the owner of the charge, while `player` is the one who hits it. Slot and
    // amount must be read in this order.
    const CCharacter* const owner = GetCharacterInSlot(static_cast<int>(message.ReadBits(8)));
    const float amount = message.ReadFloat();
    TechCard* const card = GetCardOf(owner);
    // If the client reports 500 and his strongest hit is 120, the card gets 120. Zero, negative,
    // infinite and NaN amounts are dropped.
    if (card && player.IsAlive() && std::isfinite(amount) && amount > 0)
        card->OnC4Damage(player.m_hObject, std::min(amount, GetStrongestHit(player)));
}

void RequestWarhead(CPlayerObj& player, MessageReader message) {
    const auto type = static_cast<std::uint16_t>(message.ReadBits(16));
    TechCard* const card = FindTechCard(player.m_hObject);
    if (!card) return;
    // Only this type has a float behind it in the message. The charge goes to the card before the
    // request does, so that it is known when the request is handled.
    if (type == kCardPanther) {
        const float charge = message.ReadFloat();
        if (!std::isfinite(charge)) return;
        card->SetWarheadExtra(charge);
    }
    card->RequestWarheadFire(type, player.m_hClient);
}

void FireWarhead(CPlayerObj& player, MessageReader message) {
    TechCard* const card = FindTechCard(player.m_hObject);
    if (CanFireCardWeapon(&player) && !card->IsCoolingDown()) card->OnFireWarhead(message);
}

}  // namespace

float TechCardHook_GetShotDamage(CCharacter* player) {
    const TechCard* const card = GetCardOf(player);
    return card ? card->GetShotDamage() : 0;
}

float TechCardHook_GetMoveSpeedRate(CCharacter* player) {
    const TechCard* const card = GetCardOf(player);
    // Both are parts of the usual speed and simply add up: 0.1 from the card and 0.05 from its
    // gems make 0.15.
    return card ? card->GetMoveSpeedRate() + card->GetGems().m_fMoveSpeedBonus : 0;
}

void TechCardHook_OnAmmoReload(CPlayerObj* player, CWeapon* weapon) {
    if (TechCard* const card = GetCardOf(player)) card->OnAmmoReload(player, weapon);
}

void TechCardHook_OnReloadFinish(CPlayerObj* player, CWeapon* weapon) {
    if (TechCard* const card = GetCardOf(player)) card->OnReloadFinish(player, weapon);
}

void TechCardHook_OnMountWeapon(HOBJECT player) {
    TechCard* const card = FindTechCard(player);
    if (!card) return;
    card->OnMountWeapon();
    // For this card OnOwnerRespawn also runs in the middle of a life, here and in the rappel hook,
    // so a change to that handler must suit these calls as well.
    if (card->GetCardType() == kCardShield) card->OnOwnerRespawn();  // he can't hide there
}

void TechCardHook_OnReleaseMountedWeapon(HOBJECT player) {
    if (TechCard* const card = FindTechCard(player)) card->OnDismount();
}

void TechCardHook_OnRappelInteract(HOBJECT player) {
    TechCard* const card = FindTechCard(player);
    if (!card) return;
    // For the two shock cards a rappel counts as leaving a mounted weapon. Other cards get no
    // OnDismount from here.
    if (IsShockCard(*card)) card->OnDismount();
    if (card->GetCardType() == kCardShield) card->OnOwnerRespawn();
}

void TechCardHook_OnWeaponSlotChange(CCharacter* character, int slot) {
    TechCard* const card = GetCardOf(character);
    if (!card) return;
    // Tests the slot that the character has now, not the `slot` argument. The weapon is removed
    // before the card hears of the change.
    if (character->m_nCurrentWeaponSlot == kTargetSlotThrowableC4 && character->m_pWeapon)
        RemoveCardWeapon(character, character->m_pWeapon->m_nWeaponId);
    card->OnWeaponSlotChange(slot);
}

void TechCardHook_OnWeaponSlotSelect(CCharacter* character, int slot) {
    if (TechCard* const card = GetCardOf(character)) card->OnWeaponSlotSelect(slot);
}

void TechCardHook_OnPickUpWeapon(CCharacter* character, int targetSlot) {
    if (TechCard* const card = GetCardOf(character)) card->OnPickUpWeapon(targetSlot);
}

void TechCardHook_OnSetCurrentWeapon(CCharacter* character, std::uint16_t weaponId) {
    TechCard* const card = GetCardOf(character);
    if (!card) return;
    card->OnSetCurrentWeapon(weaponId);
    // Goes out only for players with a card, and after the card has handled the change itself.
    TellRule(Pack(WeaponInHandMessage{.m_nPlayer = character->tCharacterIndex, .m_nWeaponId = weaponId}),
             character->m_hObject);
}

void TechCardHook_OnDamageAI(CCharacter* attacker, const GAMEPROTO_CS_DAMAGE_AI& hits) {
    TechCard* const card = GetCardOf(attacker);
    if (!card || !IsOneOf(hits.m_nWeaponId, kCardWeaponBlaster, kCardWeaponGoldBlaster) || !g_pAIServerObjectManager)
        return;
    const auto kills = std::ranges::count_if(hits.m_Targets, [](const GAMEPROTO_CS_DAMAGE_AI::Target& target) {
        const AIServerObjectBase* const soldier = g_pAIServerObjectManager->GetAIObjectByHandle(target.m_hObject);
        // Damage of 50 kills a soldier with 50 health, but not one with 51. This needs the health
        // from before the hits, so the hook has to run before they are subtracted.
        return soldier && soldier->m_nHealth <= target.m_nDamage;
    });
    // Also called with 0, when none of the targets dies.
    card->AddStacks(static_cast<int>(kills));
}

void TechCardHook_OnClientMessage(int number, HOBJECT object, MessageReader message) {
    using Answer = void (*)(CPlayerObj&, MessageReader);
    Answer answer = nullptr;
    switch (number) {
        case MSG_CS_WAVE_AI_ADD_REQ: answer = AnnounceSoldier; break;
        case MSG_CS_WAVE_AIPOSVELOCITY_REQ: answer = SendSoldierPosition; break;
        case MSG_CS_RADAR_PING_COMMAND_REQ: answer = Ping; break;
        case MSG_CS_TECHCARD_ACTIVE_DEMOLITION_ADHERE: answer = AdhereCharge; break;
        case MSG_CS_TECHCARD_ACTIVE_DEMOLITION_DAMAGE: answer = DamageCharge; break;
        case MSG_CS_REQ_FIRE_TECHCARDWARHEAD: answer = RequestWarhead; break;
        case MSG_CS_FIRE_TECHCARDWARHEAD: answer = FireWarhead; break;
        // Other numbers end here, before the object is looked up.
        default: return;
    }
    // An object that isn't a player gets no answer. The reader is handed on by value, so each
    // answer starts reading at the first field.
    if (auto* const player = FindObject<CPlayerObj>(object)) answer(*player, message);
}

float GetWaveAmmoRate(const CWeapon& weapon, const CCharacter* character) {
    // Without a character, in this game type or without a record `info` stays null, and the rate
    // is 0.
    const PlayerReplicationInfo* const info = character && GetGameType() != kGameTypeSuperSoldierTM
                                                  ? FindPlayerReplicationInfo(character->m_hObject)
                                                  : nullptr;
    if (!info) return 0;
    // Must come before the read below: the script works out AmmoRate for the level given here.
    CallScriptFunction("SetAmmoRate", info->m_Level);
    float rate = 0;
    GetScriptFloat("AmmoRate", rate);
    // Weapons of this class get nothing at all, neither the level's rate nor the gems' bonus.
    if (weapon.m_pRecord && weapon.m_pRecord->WeaponClass == kWeaponClassWithoutRate) return 0;
    const TechCard* const card = GetCardOf(character);
    // With a level rate of 0.2 and gems worth 0.05 a card's owner gets 0.251, and a player without
    // a card 0.2.
    return card ? card->GetGems().m_fAmmoBonus + rate + kRateOfCard : rate;
}
