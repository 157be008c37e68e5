// A shot that takes the card of whom it hits, for one use. Where its player dies, a grenade falls.

#include "character/character.h"
#include "character/damage.h"
#include "character/damage_types.h"
#include "modes/wave/cards/card_blast.h"
#include "modes/wave/cards/card_weapon.h"
#include "modes/wave/cards/tech_card.h"
#include "player/player_obj.h"
#include "script/script_host.h"

#include <cstdint>

namespace {

constexpr std::uint16_t kJokerPistol = 1309;

class JokerTech : public TechCard {
public:
    explicit JokerTech(CPlayerObj& owner) : TechCard(owner, kCardJoker, kJokerPistol) {}

    void ReadCardScriptData() override {
        ReadActiveData(
            "Joker",
            {{"CoolTime_Joker", &m_fBaseCoolTime}, {"Duration_Joker", &m_fDuration}, {"Damage_Joker", &m_fDamage}});
    }

    void SendActiveBegin() override {
        TechCard::SendActiveBegin();
        m_bCoolingDown = false;
    }
    void Activate() override { GiveWeapon(); }
    void OnActiveStop() override { CancelActive(); }  ///< he puts the pistol away
    void EndContinuous(std::uint8_t reason) override {
        if (m_bCoolTimeDirty) return;
        SetCoolTime(m_fCoolTime);
        if (IsActiveUnlocked() && HoldsCardWeapon(GetOwner())) OnActiveStop();  // else he only shows it
        TechCard::EndContinuous(reason);
    }
    void WriteContinuousOn(MessageWriter& message) override {
        TechCard::WriteContinuousOn(message);
        WriteOwner(message);
    }

    void OnPlayerFire(CCharacter* player, DamageStruct& hit) override {
        if (!HoldsCardWeapon(player)) return;
        hit.m_eDamageType = kDamageJoker;
        hit.m_fDamageAmount = m_fDamage;
    }
    void OnPlayerShot(CCharacter* attacker, DamageStruct& hit, HOBJECT target, const LTVector& /*point*/,
                      const LTRotation& /*rotation*/, int /*entry*/, int /*index*/) override {
        if (target && hit.m_eDamageType == kDamageJoker && HoldsCardWeapon(attacker)) hit.m_fDamageAmount = m_fDamage;
    }
    void OnDestinyExplosion(CCharacter* player, MessageReader message) override;
    float GetJokerDuration() const override { return m_fDuration; }

private:
    float m_fDuration = 0;  ///< how long an enemy can't use his card
    float m_fDamage = 0;
};

/// The same grenade as the Demolition card's.
void JokerTech::OnDestinyExplosion(CCharacter* player, MessageReader message) {
    CallScriptFunction("PassiveData_Demolition", m_nGrade, m_fEnchantFactor);
    DeathExplosion explosion;
    ReadScriptValues(
        {{"Radius_Demolition", &explosion.m_fRadius, {}, kCentimetres}, {"Damage_Demolition", &explosion.m_fDamage}});
    explosion.Explode(*this, player, message);
}

REGISTER_TECH_CARD(kCardJoker, JokerTech, JokerTech);

}  // namespace
