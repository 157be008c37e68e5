/*
 * Turns a player's request into lightning on a monster or a place, and hurts the monsters around
 * it. OnClientMessage checks the request, uses up the player's throw and calls Strike; OnUpdate
 * calls the same Strike every half second for each field in m_Fields. Both rely on the damage and
 * range that OnAllObjectsCreated reads from the scripts.
 */
#include "modes/defence/weapons/lightning_rod.h"

#include "ai/manager/object_manager.h"
#include "ai/server_object_base.h"
#include "character/damage.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "character/lookups.h"
#include "modes/defence/defence_weapon.h"
#include "modes/defence/player.h"
#include "player/launches.h"
#include "protocol/air_strike.h"
#include "protocol/read_request.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <utility>

REGISTER_CLASS(CAI2DefenceWeapon_LightningRodManager);

namespace {

int GetRodId() { return GetSpecialItemId(kDefenceLightningRod, 1); }

void Hit(HOBJECT owner, HOBJECT monster, float damage) {
    // Only whole points are dealt: 30.9 becomes 30. If the thrower is gone, the hit goes out
    // without an attacker.
    DamageStruct{.m_fDamageAmount = static_cast<float>(TruncateToInt32(damage)),
                 .m_tWeaponType = static_cast<std::uint16_t>(GetRodId()),
                 .m_eDamageType = kDamageLightning}
        .Send(FindCharacterById(owner) ? owner : HOBJECT{}, monster, true);
}

}  // namespace

void CAI2DefenceWeapon_LightningRodManager::OnAllObjectsCreated() {
    ReadScriptValues({{"LightningRod_TargetHitDamage", &m_fTargetDamage, 1000},
                      {"LightningRod_TargetAroundDamage", &m_fAroundDamage, 30},
                      {"LightningRod_DamageRange", &m_fRange, 800, kCentimetres}});
}

void CAI2DefenceWeapon_LightningRodManager::OnClientMessage(std::uint32_t number, HCLIENT client,
                                                            MessageReader message) {
    if (number != MSG_CS_AI2MODE_LIGHTNINGROD_FIRE) return;
    const auto request = ReadRequest<GAMEPROTO_CS_AI2MODE_LIGHTNINGROD_FIRE>(message);
    auto* const player = dynamic_cast<CAI2PlayerController*>(g_pCharacterMgr->GetCharacterByClient(client));
    // The exchange stands last, so an unreadable request doesn't use up the throw. Once past it
    // the throw is spent, even if a check below fails, and a second request ends here.
    if (!request || !player || !std::exchange(player->m_bLightningRod, false)) return;
    const HOBJECT thrower = player->m_hObject;
    AIServerObjectBase* const monster = request->m_nTarget < 0 ? nullptr : FindAIObject(request->m_nTarget);
    // A target below 0 means a place. A monster that was named but can't be found ends the
    // request, rather than turning it into a strike on the point.
    if (!monster && request->m_nTarget >= 0) return;
    const LTVector position = monster ? monster->GetPosition() : request->m_vPoint;
    if (!TakeLanding(*player, GetRodId(), position)) return;
    // Strike doesn't leave the target out: if it lives on within range, it takes both damages, by
    // default 1000 and then 30.
    if (monster && monster->IsAlive()) Hit(thrower, monster->m_hObject, m_fTargetDamage);
    Strike(thrower, position);
}

/// Each is looked up at its turn: one before it may take it along.
void CAI2DefenceWeapon_LightningRodManager::Strike(HOBJECT owner, const LTVector& position) const {
    constexpr std::uint32_t kEffectFlags = kClientFXPlaced | 0x400;
    for (const HOBJECT monster : g_pServer->ObjectsInSphere(position, m_fRange, kFindMonsters)) {
        if (!FindLivingMonster(monster)) continue;
        SendClientFXSimple("ai2_bs_lightningrod_ai_hit_elec", monster, nullptr, nullptr, kEffectFlags);
        Hit(owner, monster, m_fAroundDamage);
    }
}

void CAI2DefenceWeapon_LightningRodManager::OnUpdate() {
    constexpr float kPulseInterval = 0.5f;
    const float seconds = g_pServer->FrameTime(m_hObject);
    std::vector<Field> pulses;
    for (Field& field : m_Fields) {
        field.m_fSecondsLeft -= seconds;
        field.m_fNextPulse -= seconds;
        if (!(field.m_fSecondsLeft > 0) || field.m_fNextPulse > 0) continue;
        // Added rather than set, which keeps the rhythm: a pulse 0.1 late is followed by one in
        // 0.4 seconds. After a long frame the missed pulses come one per update.
        field.m_fNextPulse += kPulseInterval;
        pulses.push_back(field);
    }
    // The list is finished before anything is struck; the loop below works on copies, so it
    // doesn't matter what the hits do to m_Fields.
    std::erase_if(m_Fields, [](const Field& field) { return !(field.m_fSecondsLeft > 0); });
    g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
    for (const Field& field : pulses) Strike(field.m_hOwner, field.m_vPosition);
}
