/*
 * Runs air strikes with this mode's own script values and its own choice of victims. Launch starts
 * a strike for a player at a point, and ApplyAreaDamage deals out the harm, with one amount for
 * computer characters and another for human players.
 */
#include "modes/kings/air_strike.h"

#include "character/character.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "shell/class_registration.h"

REGISTER_CLASS(CKingsMode_AirStrikeManager);

namespace {

// Differs from its base in the script names from which it takes its times.
class CKingsMode_AirStrike : public CAI2DefenceWeapon_AirStrike {
    void LoadTuning() override { ReadTimes("Kings_AirStrike"); }
};

}  // namespace

void CKingsMode_AirStrikeManager::Launch(const CCharacter& player, const LTVector& target) {
    Start(std::make_unique<CKingsMode_AirStrike>(), player, target);
}

/// Everybody but its owner. Once he has left it hurts nobody.
void CKingsMode_AirStrikeManager::ApplyAreaDamage(const AreaDamage& area) {
    if (!FindCharacterById(area.m_hAttacker)) return;
    for (const HOBJECT object : FindLiving(area)) {
        const CCharacter* const victim = FindCharacterById(object);
        if (!victim || object == area.m_hAttacker) continue;
        // Decides both the amount of damage and the last argument of Send.
        const bool isComputer = victim->m_bAIObject || victim->IsComputerPlayer();
        const DamageStruct hit{.m_fDamageAmount = static_cast<float>(isComputer ? m_nDamageToAI : m_nDamageToPlayer),
                               .m_tWeaponType = kAirStrikeDesignator,
                               .m_eDamageType = kDamageAirStrike};
        hit.Send(area.m_hAttacker, object, isComputer);
    }
}
