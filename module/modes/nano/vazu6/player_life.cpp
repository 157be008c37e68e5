// Life and death of a player in a Vazu6 match, what hurts him, and his ammunition.

#include "bots/score_table.h"
#include "character/damage_types.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "modes/nano/vazu6/cutting.h"
#include "modes/nano/vazu6/debuffs.h"
#include "modes/nano/vazu6/player.h"
#include "modes/nano/vazu6/roar.h"
#include "modes/nano/vazu6/stance.h"
#include "protocol/nano.h"
#include "shell/room_info.h"

namespace {

constexpr float kHardSkinFactor = 0.01f;
constexpr std::uint32_t kHardSkinTime = 10000;  // ms

}  // namespace

// ---- Lives

void GamePlayer_Vazu6::ResetForRound() {
    CPlayerObj::ResetForRound();
    // Whoever holds him as a cut target has to let go, or the target would be carried into the new
    // round.
    if (GamePlayer_Vazu6* const boss = Nano::FindCutterOf(*this)) boss->ClearCutTarget();
}

void GamePlayer_Vazu6::Respawn(bool nano, std::uint32_t option, int respawnCode) {
    CPlayerObj::Respawn(nano, option, respawnCode);
    // One who comes back as a mutant keeps his kind, from which his next level is worked out.
    if (!nano) m_nNanoCharacterId = 0;
    // Replaces the whole base part, which destroys stance, roar and cutting together. A part that
    // should end with each life belongs in that struct and then needs no line here.
    static_cast<Vazu6PlayerLife&>(*this) = {};
    m_pDebuffs->Clear();
}

std::uint32_t GamePlayer_Vazu6::ObjectMessageFn(HOBJECT sender, MessageReader message) {
    m_pDebuffs->OnObjectMessage(message);
    return CPlayerObj::ObjectMessageFn(sender, message);
}

// ---- Damage

const FightSteps& GamePlayer_Vazu6::GetFightSteps() const {
    static constexpr FightSteps kSteps{.m_bTimedModifier = true};
    return kSteps;
}

bool GamePlayer_Vazu6::ApplyDamage(HOBJECT attacker, DamageStruct& hit) {
    if (!m_bAlive || m_bSuperMode) return false;
    // Cleared before each hit, so that TellOfDamage doesn't take the loss from an earlier hit for
    // this one's.
    m_nLastDamageTaken = 0;
    return CPlayerObj::ApplyDamage(attacker, hit);
}

bool GamePlayer_Vazu6::ApplyDamageFromAI(HOBJECT attacker, DamageStruct& hit, StrikeKills* /*kills*/) {
    return ApplyDamage(attacker, hit);
}

/// Not of hits that took nothing. His client doesn't learn who it was.
void GamePlayer_Vazu6::TellOfDamage(HOBJECT /*attacker*/, const DamageStruct& hit) {
    // A flash may take no health and still has to be reported, from an amount of 1 on.
    const bool isFlash = hit.m_eDamageType == kDamageFlash && hit.m_fDamageAmount >= 1;
    if (m_nLastDamageTaken != 0 || isFlash) CPlayerObj::TellOfDamage({}, hit);
}

void GamePlayer_Vazu6::StartTimedModifier(int kind) {
    // Other kinds are ignored. Hardening again replaces the running modifier and starts its full
    // time anew.
    if (kind != kHardSkin) return;
    m_tTimedModifier = {.m_bActive = true, .m_fFactor = kHardSkinFactor};
    m_tTimedModifier.m_Timer.Start(kHardSkinTime);
}

// ---- Weapons

int GamePlayer_Vazu6::GetWeaponMaxAmmo(const UserInfo* user, const CWeapon* weapon) {
    const WeaponBute* const record = weapon ? weapon->m_pRecord : nullptr;
    if (!user || !record) return 0;
    const auto [magazines, percent] = weapon->m_anOwnerClassValue;
    // A base of 90, no bonus, clips of 30, 2 extra magazines and 1 from the class value make 180
    // rounds; a share of 25 percent adds 45, in all 225.
    int rounds = GetWeaponBaseReserve(*record, true) + GetItemAmmoBonus(user, *weapon, true);
    // Throwables have no magazines to add, but the percentage still applies to them.
    if (!IsThrowableSlot(*record))
        rounds += weapon->GetMaxClip() * (m_nExtraMagazines + static_cast<std::int32_t>(magazines));
    const auto share = static_cast<std::int32_t>(percent);
    return share > 0 ? rounds + TruncateToInt32(static_cast<float>(share) * 0.01f * static_cast<float>(rounds))
                     : rounds;
}

// The slot makes no difference: all weapons are recharged.
void GamePlayer_Vazu6::RefillWeaponSlot(int /*slot*/) { SendRechargeAllWeapon(true); }

void GamePlayer_Vazu6::TakeSpecialWeapon(HOBJECT lender, const CWeapon& offered) {
    CPlayerObj::TakeSpecialWeapon(lender, offered);
    // Done after the base class has handed him the weapon; only the human boss has a stance to
    // reset.
    if (m_pStance) m_pStance->Reset();
}

// ---- The score board

void GamePlayer_Vazu6::OnScoreInfoOnOff() { RequestScoreTable(this, 6); }
