// Less damage for a while, and always more health.

#include "character/damage.h"
#include "character/damage_types.h"
#include "modes/wave/cards/card_weapon.h"
#include "modes/wave/cards/card_weapon_ids.h"
#include "modes/wave/cards/tech_card.h"
#include "player/player_obj.h"
#include "script/script_host.h"

#include <cstdint>

namespace {

// Lowers the damage its player takes for a limited time and raises his maximum health for as long
// as he has the card. Activate starts the timed part, and while m_bContinuous is set
// GetDefenceRate returns the reduction; GetMaxHealth doesn't depend on it. The numbers come from
// the scripts, and the notices about start and end carry the owner, with the look of the effect
// added at the start.
constexpr std::uint16_t kJuggernautPlate = 808;

class JuggernautTech : public TechCard {
public:
    explicit JuggernautTech(CPlayerObj& owner) : TechCard(owner, kCardJuggernaut, kJuggernautPlate) {}

    void ReadCardScriptData() override;

    void Activate() override {
        BeginContinuous(m_fHoldingTime, true);
        TechCard::Activate();
        GiveCardWeapon(GetOwner(), m_wCardWeapon);
    }
    // The effect's own time is added to the wait: 10 seconds of holding and 30 of cooling give 40.
    void SetCoolTimeAndBase(float seconds) override { TechCard::SetCoolTimeAndBase(m_fHoldingTime + seconds); }
    void WriteContinuousOn(MessageWriter& message) override {
        TechCard::WriteContinuousOn(message);
        WriteOwner(message);
        message.WriteBits(static_cast<std::uint32_t>(s_nEffectType), 32);
        message.WriteFloat(s_fEffectTime);
    }
    void WriteContinuousOff(MessageWriter& message, std::uint8_t reason) override {
        TechCard::WriteContinuousOff(message, reason);
        WriteOwner(message);
    }

    float GetDefenceRate(const DamageStruct& hit) const override {
        constexpr float kAgainstCharges = 0.4f;
        // Tower shots hurt in full even during the effect.
        if (!m_bContinuous || hit.m_eDamageType == kDamageTowerShot) return 0;
        // Against the charge weapon just 0.4 of the reduction counts: -0.5 becomes -0.2.
        return hit.m_tWeaponType == kCardWeaponCharge ? m_fDamageReduce * kAgainstCharges : m_fDamageReduce;
    }

private:
    int GetMaxHealth(int levelHealth) const override {
        // The added part is cut to whole points: 1001 with 0.25 gives 250.25, so 1251 in all.
        return levelHealth + TruncateToInt32(double{m_fIncreaseHP} * levelHealth);
    }

    // What clients show, for all these cards alike.
    static inline int s_nEffectType = 0;
    static inline float s_fEffectTime = 0;

    float m_fHoldingTime = 0;
    float m_fDamageReduce = 0;  ///< what it adds to the damage, as a part: below 0
    float m_fIncreaseHP = 0;    ///< a part too
};

void JuggernautTech::ReadCardScriptData() {
    ReadActiveData("Juggernaut", {{"CoolTime_Juggernaut", &m_fBaseCoolTime},
                                  {"HoldingTime_Juggernaut", &m_fHoldingTime},
                                  {"DamageReduce_Juggernaut", &m_fDamageReduce}});
    // The last two entries go into statics, so each read replaces them for all cards of this
    // class.
    ReadPassiveData("Juggernaut", {{"IncreaseHP_Juggernaut", &m_fIncreaseHP},
                                   {"JuggernautEffectType", &s_nEffectType},
                                   {"JuggernautEffectTime", &s_fEffectTime}});
}

REGISTER_TECH_CARD(kCardJuggernaut, JuggernautTech, JuggernautTech);

}  // namespace
