/*
 * Sums up the effects of each user's accessories by slot and applies them when characters are hit
 * or killed. LoadSlot fills the values; OnHit and OnKill then sort out weapons that don't count
 * and branch by game type. In AI games a hit may be reflected at the monster and a kill may heal;
 * elsewhere the victim's client can be told who attacked. Main functions aren't summed:
 * HasMainFunction looks them up in the user's records at each call.
 */
#include "character/accessory_effects.h"

#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "character/damage.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "character/lookups.h"
#include "data/weapon_bute.h"
#include "modes/wave/cards/tech_card.h"
#include "player/player_obj.h"
#include "protocol/hit_notices.h"
#include "shell/globals.h"
#include "shell/random.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

constexpr int kHealChance = 5;  // percent

/// Game types in which players don't fight as equals: most main functions are off there.
constexpr bool IsUnequalGameType(int type) {
    return IsAIGameType(type) || IsWaveGameType(type) || IsTransformationGameType(type) || IsGhostGameType(type) ||
           IsOneOf(type, kGameTypeGhostMatch, kGameTypeVazu6);
}

// Kind 3 is off in deathmatch alone, while 1, 2 and 4 are off wherever the sides are unequal.
// Kinds not named here work in every game type.
constexpr bool IsMainFunctionOff(int kind, int type) {
    switch (kind) {
        case 1:
        case 2: return IsUnequalGameType(type);
        case 3: return type == kGameTypeDeathMatch;
        case 4: return IsUnequalGameType(type) || type == kGameTypeKings;
        default: return false;
    }
}

/// Null unless a person with a client plays that character.
CPlayerObj* FindWearer(CCharacter* character) {
    auto* const player = dynamic_cast<CPlayerObj*>(character);
    return player && player->m_hClient && player->IsPlayingPerson() ? player : nullptr;
}

/// Null for those that accessories don't touch.
AIServerObject* FindMonster(HOBJECT object) {
    if (!g_pAIServerObjectManager) return nullptr;
    auto* const monster = AsMonster(g_pAIServerObjectManager->GetAIObjectByHandle(object));
    return monster && !monster->m_bNoKillAll ? monster : nullptr;
}

// Decides whether the attacker may be shown a hit. Damage of 0, the listed damage types and the
// listed weapon classes don't count; a weapon without data does.
bool IsConfirmedHit(const DamageStruct& hit) {
    if (hit.m_bNoHitEffects || hit.m_fDamageAmount == 0) return false;
    if (IsOneOf(hit.m_eDamageType, kDamageExplosion, kDamageCardShot, kDamageBody, kDamageDeadlyBody, kDamageReflected))
        return false;
    const WeaponBute* const weapon = GetWeaponBute(hit.m_tWeaponType);
    return !weapon || !IsOneOf(weapon->WeaponClass, kWeaponClassGrenade, 8, kWeaponClassBomb, kWeaponClassLauncher, 11);
}

void SendMainFunction(const CPlayerObj& wearer, GAMEPROTO_SC_ACCESSORY_MAIN_FUN notice) {
    SendToClient(Pack(MSG_SC_ACCESSORY_MAIN_FUN, notice), wearer.m_hClient);
}

}  // namespace

void AccessoryEffects::Clear() {
    for (auto& values : m_Values) values.clear();
}

void AccessoryEffects::LoadSlot(int slot) {
    const UserInfo* const user = GetUserInfoSlot(slot);
    if (!user) return;
    // Values are added up below, so loading a slot again without this would double them. It also
    // drops what AddValue put there in the meantime.
    m_Values[slot].clear();
    for (const AccessoryRecord& accessory : user->tAccessory) {
        if (accessory.nState == 2) continue;
        // The same effect on several accessories adds up: values 3 and 4 give 7.
        for (const AccessoryEffect& effect : accessory.tEffect)
            AddValue(slot, effect.nId, static_cast<int>(effect.nValue));
    }
}

void AccessoryEffects::AddValue(int slot, int effect, int value) {
    // The index creates a missing effect with 0, so the first value needs no special case.
    if (IsSlot(slot)) m_Values[slot][effect] += value;
}

int AccessoryEffects::GetValue(int slot, int effect) const {
    if (slot < 0 || slot >= kMaxPlayers) return 0;
    const auto value = m_Values[slot].find(effect);
    return value != m_Values[slot].end() ? value->second : 0;
}

int AccessoryEffects::GetValueByHandle(HOBJECT character, int effect) const {
    const CCharacter* const wearer = FindCharacterById(character);
    return wearer ? GetValue(wearer->tCharacterIndex, effect) : 0;
}

// The accessory must be active and the user present, and the game type must allow the kind.
bool AccessoryEffects::HasMainFunction(int slot, int kind) const {
    const UserInfo* const user = GetPresentUser(slot);
    if (!user || IsMainFunctionOff(kind, GetGameType())) return false;
    return std::ranges::any_of(user->tAccessory, [=](const AccessoryRecord& accessory) {
        return accessory.bActive && accessory.nMainFunction == kind;
    });
}

// In the two AI types named here, special items don't count. In wave games it is the weapon of the
// attacker's own tech card; an attacker without a card has all weapons counted.
bool AccessoryEffects::IsCountedWeapon(HOBJECT attacker, std::uint16_t weaponId) const {
    const int type = GetGameType();
    if (IsOneOf(type, kGameTypeAI2, kGameTypeAI3)) return !IsSpecialItem(weaponId);
    if (!IsWaveGameType(type)) return true;
    const TechCard* const card = FindTechCard(attacker);
    return !card || card->m_wCardWeapon != weaponId;
}

void AccessoryEffects::NotifyMainFunction2(int slot) {
    const auto* const player = dynamic_cast<CPlayerObj*>(GetCharacterInSlot(slot));
    if (player && player->m_hClient && HasMainFunction(slot, kAccessoryEntry))
        SendMainFunction(*player, {.m_nFunction = kAccessoryEntry});
}

void AccessoryEffects::OnHit(HOBJECT victim, HOBJECT attacker, int damageTaken, const DamageStruct& hit) {
    if (!IsCountedWeapon(attacker, hit.m_tWeaponType)) return;
    if (IsAIGameType(GetGameType()))
        Reflect(victim, attacker, damageTaken);
    else if (victim != attacker && !hit.m_bNoHitEffects)
        NotifyAttackerToVictim(victim, attacker);
    // This comes on top of either branch above. Reflected damage is no confirmed hit, so it brings
    // the wearer no hit notice.
    if (victim != attacker && IsConfirmedHit(hit)) NotifyHitToAttacker(attacker, damageTaken);
}

void AccessoryEffects::OnKill(HOBJECT victim, HOBJECT attacker, int /*damageTaken*/, const DamageStruct& hit) {
    if (!IsCountedWeapon(attacker, hit.m_tWeaponType) || !IsAIGameType(GetGameType())) return;
    const AIServerObject* const monster = FindMonster(victim);
    // The range test relies on the order of the damage types: those from kDamageShot up to
    // kDamageFlash can heal, so one that is inserted between them would heal as well.
    if (monster && monster->m_nHealth <= 0 && hit.m_eDamageType >= kDamageShot && hit.m_eDamageType <= kDamageFlash)
        HealOnAIKill(attacker);
}

void AccessoryEffects::NotifyHitToAttacker(HOBJECT attacker, int damageTaken) {
    const CPlayerObj* const wearer = FindWearer(FindCharacterById(attacker));
    // A hit without damage is passed over unless the attacker is in the m_bNano state, where it is
    // still shown.
    if (!wearer || (damageTaken == 0 && !wearer->m_bNano)) return;
    if (HasMainFunction(wearer->tCharacterIndex, kAccessoryShowHit))
        SendMainFunction(*wearer, {.m_nFunction = kAccessoryShowHit});
}

void AccessoryEffects::NotifyAttackerToVictim(HOBJECT victim, HOBJECT attacker) {
    const CPlayerObj* const wearer = FindWearer(FindCharacterById(victim));
    const CCharacter* const other = FindCharacterById(attacker);
    if (wearer && other && HasMainFunction(wearer->tCharacterIndex, kAccessoryShowAttacker))
        SendMainFunction(*wearer, {.m_nFunction = kAccessoryShowAttacker, .m_nAttacker = other->tCharacterIndex});
}

void AccessoryEffects::Reflect(HOBJECT victim, HOBJECT attacker, int damageTaken) {
    const CCharacter* const wearer = FindCharacterById(victim);
    if (!wearer || !wearer->IsPlayingPerson()) return;
    // The value is a chance in percent: 30 lets the draws 0 to 29 through, 0 lets none through,
    // and 100 all.
    if (GetValue(wearer->tCharacterIndex, kAccessoryReflect) <= Rand() % 100) return;
    const AIServerObject* const monster = FindMonster(attacker);
    // Only a monster that still lives gets damage back; an attacker that is no monster ends here
    // too.
    if (!monster || !monster->m_bAlive || monster->m_nHealth <= 0) return;

    DamageStruct hit;
    // The hit carries the full damage that the wearer took; the effect's value sets only the
    // chance.
    hit.m_fDamageAmount = static_cast<float>(damageTaken);
    hit.m_eDamageType = kDamageReflected;
    hit.m_tWeaponType = 0;
    hit.Send(victim, attacker, true);
}

void AccessoryEffects::HealOnAIKill(HOBJECT killer) {
    auto* const player = dynamic_cast<CPlayerObj*>(FindCharacterById(killer));
    // Draws 0 to 4 of 100 go on, whatever the accessory's value is. That value is the amount of
    // health.
    if (!player || !player->IsPlayingPerson() || Rand() % 100 >= kHealChance) return;
    const int health = GetValue(player->tCharacterIndex, kAccessoryHeal);
    // The order matters: health is added before the client is checked, so a player without one is
    // still healed. Score and notice follow only when AddHealthCapped answers true.
    if (health <= 0 || !player->AddHealthCapped(health) || !player->m_hClient) return;
    player->SendAIScore();
    SendToClient(
        Pack(MSG_SC_ACCESSORY_SUB_FUN, GAMEPROTO_SC_ACCESSORY_SUB_FUN{.m_nEffect = kAccessoryHeal,
                                                                      .m_nValue = static_cast<std::int16_t>(health)}),
        player->m_hClient);
}
