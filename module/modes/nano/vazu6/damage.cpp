// What a hit does in a Vazu6 match: nobody hurts his own side, and a mutant's blow infects.

#include "character/clear_damage.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "data/vazu6_rule.h"
#include "data/weapon_bute.h"
#include "data/weapon_ids.h"
#include "modes/nano/vazu6/cutting.h"
#include "modes/nano/vazu6/player.h"
#include "modes/nano/vazu6/rule.h"
#include "shell/globals.h"
#include "shell/math.h"

#include <cmath>

namespace {

/// While the human boss holds somebody, nobody else touches the two.
bool IsInCut(const CCharacter& character) {
    const auto* const player = dynamic_cast<const GamePlayer_Vazu6*>(&character);
    return player && (player->HasCutTarget() || (player->m_bNano && Nano::FindCutterOf(character)));
}

bool IsThrownWeapon(std::uint16_t weaponId) {
    constexpr int kThrownSubType = 6;
    const WeaponBute* const weapon = GetWeaponBute(weaponId);
    return weapon && weapon->WeaponClass == kWeaponClassGrenade && weapon->SubType == kThrownSubType;
}

/// False when his shield wards it off. Whether he becomes a mutant is up to the rule.
bool TryInfect(CCharacter& victim, const CCharacter* infector) {
    auto* const player = dynamic_cast<GamePlayer_Vazu6*>(&victim);
    if (player && player->SpendInfectionShield(infector)) return false;
    GameRule_Vazu6::GetInstance().Infect(&victim, infector);
    return true;
}

/// The human boss turns away the blow of whom he looks in the face.
bool Parries(CCharacter& victim, const CCharacter& attacker) {
    auto* const boss = dynamic_cast<GamePlayer_Vazu6*>(&victim);
    if (!boss || !boss->IsDefending()) return false;
    const auto getForward = [](const CCharacter& character) {
        LTRotation rotation;
        g_pServer->GetRotation(character.m_hObject, rotation);
        return GetRotationForward(rotation);
    };
    const LTVector blow = getForward(attacker);
    const float facing = DotProduct3(getForward(victim), blow);
    if (facing >= std::cos(GetVazu6Rule().Real("defence_angle")) - 1) return false;
    return boss->TryBladeDefence(blow);
}

}  // namespace

void GameRule_Vazu6::OnCharacterDamaged(CCharacter* victim, HOBJECT attacker, DamageStruct& hit) {
    if (!victim) return;
    if (m_nState != Vazu6State::Round || (hit.m_tWeaponType == kAntiNanoWeapon && !victim->m_bNano) || IsInCut(*victim))
        return ClearDamage(hit);
    const Controller taker = FindController(victim), dealer = FindController(attacker);
    if (!taker || !dealer) return;
    hit.m_fDamageAmount =
        dealer->ModifyDamage(hit.m_fDamageAmount, hit.m_tWeaponType, hit.m_eDamageType, hit.m_nAttackKind);
    if (m_pMutator) m_pMutator->OnCharacterDamaged(victim, attacker, hit);
    if (hit.m_eDamageType == 0) return;
    taker->InterruptAbilities();
    if (dealer != taker) dealer->OnDamageDealt(*taker, hit.m_eDamageType, hit.m_fDamageAmount);
}

namespace Nano {

void GameRuleMutator_Vazu6::OnCharacterDamaged(CCharacter* victim, HOBJECT attacker, DamageStruct& hit) {
    CCharacter* const dealer = FindCharacterById(attacker);
    if (!victim || !dealer) return;
    if (!dealer->m_bNano) {
        if (!victim->m_bNano) ClearDamage(hit);
        return;
    }
    if (hit.m_eDamageType == kDamageExplosion) {
        if (!IsThrownWeapon(hit.m_tWeaponType)) ClearDamage(hit);
        return;
    }
    if (victim->m_bNano) return ClearDamage(hit);

    victim->CountWeaponHit(dealer);
    if (!TryInfect(*victim, dealer) || victim->m_bNano)
        hit.m_fDamageAmount = 0;
    else if (Parries(*victim, *dealer))  // the human boss: nobody infects him
        ClearDamage(hit);
}

void GameRuleMutator_Vazu6::OnCharacterKilled(HOBJECT killer, CCharacter* victim, DamageStruct&) {
    if (victim && !victim->m_bNano) TryInfect(*victim, FindCharacterById(killer));
}

}  // namespace Nano
