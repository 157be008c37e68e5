// The weapon in hand: how it changes, what it does at the fire key, and how much it may hold.

#include "character/senders.h"
#include "character/weapon_steps.h"
#include "data/item_abilities.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "modes/wave/cards/tech_card_hooks.h"
#include "player/item_ability.h"
#include "player/player_obj.h"
#include "protocol/player.h"
#include "protocol/throwing.h"
#include "rules/player_records.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/log_messages.h"
#include "shell/senders.h"

#include <algorithm>
#include <numbers>

namespace {

// Takes weapons into a character's hand, answers the fire key, works out how many rounds a weapon
// may hold and rolls chance effects. SetCurrentWeapon and SwitchWeaponSlot both run
// TakeSlotInHand, which empties the hand, readies the weapon in the new slot, attaches its model,
// stores it in m_pWeapon and then tells the clients. OnMsgFire depends on that pointer and does
// nothing while it is null. The user's bag supplies the scope settings, and the weapon's record
// supplies sounds, sizes and limits.
constexpr float kScopeStep = 0.1f;

// ---- Changing it

/// The user has brought along how he had set the scope of his rifle. It counts once.
void RestoreScope(const CCharacter& character, CWeapon& weapon) {
    WeaponBag* const bag = character.m_bAIObject ? nullptr : GetWornBag(character);
    // With another weapon in hand the flag stays set, so the setting waits until the bag's primary
    // weapon is taken.
    if (!bag || !bag->bCarriedAmmo || bag->anWeapon[kTargetSlotPrimary] != weapon.m_nWeaponId) return;
    // Cleared before use, so a later change can't overwrite what the player has set since. The bag
    // holds whole steps: a carried 15 becomes a scope value of 1.5.
    bag->bCarriedAmmo = false;
    for (int kind = 1; kind <= 2; ++kind)
        weapon.SetScopeValue(kind, static_cast<float>(bag->anCarriedAmmo[kind - 1]) * kScopeStep);
}

void PlayChangeSound(CCharacter& character, const CWeapon& weapon, const WeaponSwitch& how) {
    const WeaponBute* const record = weapon.m_pRecord;
    // Slots beyond the knife make no sound, nor do weapons with SelectKnifeAttack set.
    if (!record || record->TargetSlot > kTargetSlotMelee || record->SelectKnifeAttack) return;
    if (how.m_bSilent || how.m_bNoSound) return;
    SendPlaySoundAt(record->ReloadSoundName, how.m_bAtSpawnPoint ? character.m_vRespawnPos : character.GetPosition(),
                    character.tCharacterIndex);
}

// True only when a weapon was found and the change was not silent. An empty slot is still taken:
// the slot numbers change and the hand stays empty.
bool TakeSlotInHand(CCharacter& character, int slot, const WeaponSwitch& how) {
    if (slot < 0 || slot >= kWeaponSlots) return false;
    character.m_nPrevWeaponSlot = std::exchange(character.m_nCurrentWeaponSlot, slot);
    // Has to come before the new weapon is attached, because it detaches m_hWeaponModel and clears
    // m_pWeapon, which are both filled again below.
    PutOldWeaponAway(character, how.m_bHideOld);

    CWeapon* const weapon = GetWeapon(character.GetWeaponSlotItem(slot));
    if (weapon) {
        if (how.m_bResetModes) {
            // A weapon whose DMZType is not 0 starts with its dual magazine on; one without a
            // record starts with it off.
            weapon->m_bDualMag = weapon->m_pRecord && weapon->m_pRecord->DMZType != 0;
            weapon->m_bSpecialBullet = false;
        }
        // Modes and scope must be settled before AnnounceWeapon, which sends them to the clients
        // as they stand at that moment.
        RestoreScope(character, *weapon);
        PlayChangeSound(character, *weapon, how);
        AttachToHand(character, *weapon);
        character.m_pWeapon = weapon;
        if (!how.m_bSilent) {
            AnnounceWeapon(character, *weapon);
            TechCardHook_OnSetCurrentWeapon(&character, weapon->m_nWeaponId);
        }
    }

    // The second part stays in use only if it belongs to the weapon now in hand. The null test
    // matters: a missing m_pAltWeapon would otherwise equal a missing second part and leave the
    // flag set.
    if (!weapon || !character.m_pAltWeapon || character.m_pAltWeapon != weapon->GetSecondPart())
        character.m_bAltWeapon = false;
    // This looks at the slot, not the hand, so it is true with a knife drawn while a primary
    // weapon is carried. It is sent after silent changes too.
    character.m_bFirstSlotHeld = character.GetWeaponSlotItem(kTargetSlotPrimary) != kNoWeapon;
    SendToClient(Pack(MSG_SC_CHECK_FIRSTSLOT_WEAPON,
                      GAMEPROTO_SC_CHECK_FIRSTSLOT_WEAPON{.m_bHasWeapon = character.m_bFirstSlotHeld,
                                                          .m_nPlayer = character.tCharacterIndex}),
                 {});
    return weapon && !how.m_bSilent;
}

// ---- Firing it

void Throw(CCharacter& thrower, const CWeapon& grenade) {
    const LTVector right = GetRotationRight(thrower.m_rRotation);
    LTRotation aim = thrower.m_rRotation;
    // The axis is taken from the untilted rotation. A sixteenth of pi is 11.25 degrees.
    RotateAroundAxis(aim, right, -std::numbers::pi_v<float> / 16);  // a little upwards
    LTVector velocity;
    g_pPhysics->GetVelocity(thrower.m_hObject, velocity);
    // The grenade inherits the thrower's full sideways motion but a fifth of his vertical motion:
    // falling at 500 adds 100 downwards.
    velocity.y *= 0.2f;

    // The start point is 22 to the right, 50 ahead and 100 straight up from his position. Only the
    // flight uses the tilted aim.
    const LTVector hand = 22 * right + LTVector{0, 100, 0} + 50 * GetRotationForward(thrower.m_rRotation);
    SendToClient(
        Pack(MSG_SC_THROWGRENADE, GAMEPROTO_SC_THROWGRENADE{.m_vPosition = thrower.GetPosition() + hand,
                                                            .m_vVelocity = velocity + 2300 * GetRotationForward(aim),
                                                            .m_nWeaponId = grenade.m_nWeaponId,
                                                            .m_nPlayer = thrower.tCharacterIndex}),
        {});
}

}  // namespace

void PutOldWeaponAway(CCharacter& character, bool hide) {
    // The handle is cleared as it is read, so a second call has nothing to detach.
    if (character.m_hWeaponModel) g_pServer->Detach(std::exchange(character.m_hWeaponModel, {}));
    const WeaponInHand old = std::exchange(character.m_pWeapon, nullptr);
    if (!old || !hide) return;
    // The object is kept, only moved away and made invisible, so the same weapon can be taken in
    // hand again.
    g_pServer->SetPosition(old->m_hWorldObject, kInvalidVector);
    g_pCommon->SetFlags(old->m_hWorldObject, FlagWord::Main, 0, kFlagVisible);
}

void AttachToHand(CCharacter& character, const CWeapon& weapon) {
    LTVector offset;
    bool hasCustomColors = false;
    if (const WeaponBute* const record = weapon.m_pRecord) {
        const float scale = RuleHook_GetRacingFactor62();  // size of weapon models
        // The record's own scale applies to the model alone: GVModelScale 1.5 with a factor of 2
        // gives size 3, while the hand offset is just doubled.
        const float size = record->GVModelScale * scale;
        g_pServer->SetScale(weapon.m_hWorldObject, {size, size, size});
        offset = LTVector{record->PosOffset[0], record->PosOffset[1], record->PosOffset[2]} * scale;
        // A name of a single character counts as no custom colours, just like an empty one.
        hasCustomColors = record->CustomColorStandardName.View().size() > 1;
    }
    character.m_hWeaponModel =
        g_pServer->Attach(character.m_hObject, weapon.m_hWorldObject, "righthand-weapo", offset, {}, hasCustomColors);
    if (!character.m_hWeaponModel && !character.HasSpecialDress()) PrintLogMsg(kLogWeaponNotAttached);
    // The weapon is made active even if attaching it has failed.
    g_pServer->SetActive(weapon.m_hWorldObject, true);
}

void AnnounceWeapon(CCharacter& character, const CWeapon& weapon) {
    // Only a CPlayerObj has a bag number; for other characters the message carries 0.
    const auto* const player = dynamic_cast<const CPlayerObj*>(&character);
    SendToClient(Pack(MSG_SC_SETCURWEAPON,
                      GAMEPROTO_SC_SETCURWEAPON{.m_nPlayer = character.tCharacterIndex,
                                                .m_hPlayer = character.m_hObject,
                                                .m_hWeapon = weapon.m_hWorldObject,
                                                .m_nWeaponId = weapon.m_nWeaponId,
                                                .m_nItemAmmoKind = static_cast<std::int16_t>(character.m_nItemAmmoKind),
                                                .m_bDualMag = weapon.m_bDualMag,
                                                .m_bSpecialBullet = weapon.m_bSpecialBullet,
                                                .m_afScope = weapon.m_afScope,
                                                .m_nLoadout = player ? player->m_nBag : std::int8_t{0},
                                                .m_anLoadout = weapon.m_anLoadout}),
                 {});
}

WeaponBag* GetWornBag(const CCharacter& character) {
    UserInfo* const user = GetUserInfoSlot(character.tCharacterIndex);
    if (!user) return nullptr;
    const auto* const player = dynamic_cast<const CPlayerObj*>(&character);
    // A negative bag number means none is chosen, and the weapon slot set decides instead. The
    // result points into the user's own data, so changes through it last.
    return &user->tBag[player && player->m_nBag >= 0 ? player->m_nBag : character.m_nWeaponSlotSet];
}

int GetNextSlot(CCharacter& character, int except) {
    for (const int slot : {kTargetSlotPrimary, kTargetSlotSecondary})
        if (slot != except && character.GetWeaponSlotItem(slot) != kNoWeapon) return slot;
    // The fallback is not checked for a weapon. Leaving out the primary slot while the secondary
    // is empty gives the knife slot.
    return kTargetSlotMelee;
}

bool CCharacter::SetCurrentWeapon(int slot, const WeaponSwitch& how) { return TakeSlotInHand(*this, slot, how); }
bool CCharacter::SwitchWeaponSlot(int slot, const WeaponSwitch& how) { return TakeSlotInHand(*this, slot, how); }

bool CCharacter::OnMsgFire(std::string_view key) {
    // Happens before the checks, so pressing fire with an empty magazine also starts the count
    // again.
    m_nKillsSinceFire = 0;
    // In these modes the active weapon is judged, which can differ from m_pWeapon; elsewhere it is
    // m_pWeapon itself.
    const bool usesSecondPart = IsAIGameType(GetGameType()) || GetGameType() == kGameTypeNano3;
    const CWeapon* const weapon = usesSecondPart ? GetActiveWeapon() : m_pWeapon;
    if (!m_pWeapon || !weapon || !weapon->m_pRecord) return false;
    if (!weapon->HasClipAmmoForShot() && weapon->m_pRecord->UnlimitedAmmo == 0) return false;

    if (IsThrowableSlot(*weapon->m_pRecord)) Throw(*this, *weapon);
    // Any other key with the bomb in hand plants nothing, yet the call still returns true.
    if (weapon->m_pRecord->TargetSlot == kTargetSlotBomb && key == "Plant") PlantBomb(*this);
    return true;
}

int CCharacter::GetWeaponMaxAmmo(const UserInfo* user, const CWeapon* weapon) {
    const WeaponBute* const record = weapon ? weapon->m_pRecord : nullptr;
    if (!user || !record) return 0;
    const int gameType = GetGameType();
    const auto [extraMagazines, percent] = weapon->m_anOwnerClassValue;

    // Counted in 64 bits, so the multiplications below have room before the result is narrowed to
    // int.
    std::int64_t rounds =
        IsTransformationGameType(gameType) ? record->NanoMaxAmmo : GetWeaponModeValuePair(record, gameType).m_nMaximum;
    rounds += GetItemAmmoBonus(user, *weapon, true);
    if (IsWeaponUsableHere(*weapon)) {
        // The rate comes before the extra magazines, which are therefore not scaled. 90 rounds at
        // rate 2 are 180, and two extra magazines of 30 make 240.
        if (IsAIGameType(gameType) && record->WeaponClass != kWeaponClassKnife)
            rounds = TruncateToInt32(double{GetRoomInfo()->fAIAmmoRate} * static_cast<double>(rounds));
        if (extraMagazines != 0)
            rounds += std::int64_t{weapon->GetMaxClip()} * static_cast<std::int32_t>(extraMagazines);
    }
    // Applies to the sum so far, and even to a weapon not usable here. Fractions are dropped: 10
    // percent of 95 adds 9.
    if (static_cast<std::int32_t>(percent) > 0) rounds += rounds * static_cast<std::int32_t>(percent) / 100;
    // The cap comes last, so no bonus can lift the count above it.
    if (gameType == kGameTypeNano3 && m_pAltWeapon && record->SubType == kGrenadeRifle)
        rounds = std::min<std::int64_t>(rounds, 25);
    return static_cast<int>(rounds);
}

bool CCharacter::RollItemEffect(CCharacter& target, int kind, bool enabled) {
    // Reset before any test, so a failed or disabled roll leaves no effect from an earlier one.
    target.m_fVVIPCriticalRate = 1;
    target.m_nVVIPHeal = 0;
    const CWeapon* const weapon = GetActiveWeapon();
    const WeaponBute* const record = weapon ? weapon->m_pRecord : nullptr;
    const int level = target.GetItemEffectValue(kind, kAnyWeaponClass);
    // Without an item level the roll goes on only if the weapon's record names a buff of its own.
    if (!enabled || (level < 1 && (!record || record->XuanYuanBuffName[0].empty()))) return false;

    const bool hasOwnEffect = record && RollWeaponAnimBuff(target, *record);
    if (kind != kAbilityShotEffect) return hasOwnEffect;
    const HostRow row = GetItemAbility(kind, level);
    // With value_1 at 0.25 the limit is 25: a draw of 24 succeeds and a draw of 25 fails, which
    // makes a chance of 25 in 100.
    if (!row || row.Real("value_1") * 100 <= static_cast<float>(m_tRandom.Next() % 100)) return hasOwnEffect;
    // Added to the 1 set above, so a value_2 of 0.5 gives a rate of 1.5.
    target.m_fVVIPCriticalRate += row.Real("value_2");
    target.m_nVVIPHeal += TruncateToInt32(row.Real("value_3"));
    return true;
}
