// A launcher with one warhead. Kills of soldiers make the next ones stronger.

#include "character/damage.h"
#include "data/map_bute.h"
#include "data/map_rule_types.h"
#include "modes/wave/cards/card_weapon_ids.h"
#include "modes/wave/cards/tech_card.h"
#include "script/script_host.h"
#include "shell/utils.h"

#include <algorithm>
#include <array>
#include <cstdint>

namespace {

// Activate just hands out the launcher. The base class's Activate waits until the warhead has been
// fired, and then the launcher is taken back.
class BlasterTech : public TechCard {
public:
    explicit BlasterTech(CPlayerObj& owner) : BlasterTech(owner, kCardBlaster, kCardWeaponBlaster) {}

    void Init() override {
        m_nStacks = 0;
        TechCard::Init();
    }
    void ReadCardScriptData() override;

    void Activate() override { GiveWeapon(); }
    void OnWarheadFired() override {
        TechCard::Activate();
        TakeWeaponBack();
    }
    float GetShotDamage() const override {
        // With a damage of 1000, an increase of 0.1 and 3 stacks the shot does 1300. Stacks add up
        // and don't multiply one another.
        return m_nStacks > 0 ? m_fDamage * (1 + m_fIncreaseDamage * static_cast<float>(m_nStacks)) : m_fDamage;
    }
    // Fills the first two places; the other two stay as the caller left them.
    void FillWarheadParams(std::array<float, 4>& out) override {
        out[0] = GetShotDamage();
        out[1] = m_fRadius;
    }

    void OnOwnerRespawn() override { m_nStacks = 0; }
    // A hit adds its stack for the shots whose damage is worked out after it. On other maps this
    // adds nothing, and stacks come through AddStacks alone.
    void OnDamageDealt(DamageStruct& hit, CCharacter* /*victim*/) override {
        if (hit.m_tWeaponType == m_wCardWeapon && IsSuperSoldierMap()) AddStacks(1);
    }
    // With a limit of 5, 4 stacks and 3 more make 5. Before the script data is read the limit is
    // 0, so none can gather.
    void AddStacks(int count) override { m_nStacks = std::min(m_nStacks + count, m_nMaxStack); }

protected:
    BlasterTech(CPlayerObj& owner, TechCardType type, std::uint16_t launcher) : TechCard(owner, type, launcher) {}

private:
    /// Without soldiers hits count.
    static bool IsSuperSoldierMap() {
        // A map without a record counts as an ordinary one.
        const MapBute* const map = GetMapBute(GetCurrentMapIndex());
        return map && IsOneOf(map->MapRuleType, kMapRuleSuperSoldierTD, kMapRuleSuperSoldierTM);
    }

    float m_fDamage = 0;
    float m_fRadius = 0;          ///< cm
    float m_fIncreaseDamage = 0;  ///< for each stack, as a part
    int m_nMaxStack = 0;
    int m_nStacks = 0;
};

// The gold card inherits this and so reads the same Blaster values. The radius is converted on
// reading, which keeps the field in centimetres.
void BlasterTech::ReadCardScriptData() {
    ReadActiveData("Blaster", {{"CoolTime_Blaster", &m_fBaseCoolTime},
                               {"Damage_Blaster", &m_fDamage},
                               {"Radius_Blaster", &m_fRadius, {}, kCentimetres}});
    ReadPassiveData("Blaster", {{"IncreaseDamage_Blaster", &m_fIncreaseDamage}, {"MaxStack_Blaster", &m_nMaxStack}});
}

// Differs in the card's type and its weapon; stacks, damage and script values come from
// BlasterTech.
class GoldBlasterTech : public BlasterTech {
public:
    explicit GoldBlasterTech(CPlayerObj& owner) : BlasterTech(owner, kCardGoldBlaster, kCardWeaponGoldBlaster) {}
};

REGISTER_TECH_CARD(kCardBlaster, BlasterTech, BlasterTech);
REGISTER_TECH_CARD(kCardGoldBlaster, GoldBlasterTech, GoldBlasterTech);

}  // namespace
