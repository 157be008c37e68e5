// An air strike whose blasts lie on a ring around the target.
#include "character/lookups.h"
#include "modes/defence/air_strike.h"
#include "protocol/air_strike.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>

namespace {

// A plain air strike that also carries its ring. Both messages send the ring along with the base
// class's data, and the manager below reads it to place the damage.
class CAI2DefenceWeapon_MultipleAirStrike : public CAI2DefenceWeapon_AirStrike {
public:
    void Announce() const override {
        SendToClient(Pack(MSG_SC_AI2MODE_DEFENCEWEAPON_MULTIPLE_AIRSTRIKE_FIRE_ACK,
                          GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_MULTIPLE_AIRSTRIKE_FIRE_ACK{.m_Strike = GetAnnouncement(),
                                                                                         .m_Ring = m_Ring}),
                     {});
    }
    void Attack() const override {
        SendToClient(Pack(MSG_SC_AI2MODE_DEFENCEWEAPON_MULTIPLE_AIRSTRIKEBOMB_ATTACK,
                          GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_MULTIPLE_AIRSTRIKEBOMB_ATTACK{.m_Strike = GetAttack(),
                                                                                           .m_Ring = m_Ring}),
                     {});
    }
    void LoadTuning() override {
        constexpr int kMaxBlasts = 32;
        // The base class goes first: the damage range it holds is scaled later for each blast, and
        // the damage time set at the end must replace its own.
        CAI2DefenceWeapon_AirStrike::LoadTuning();
        std::int32_t blasts = 0;
        float damageTime = 0;
        ReadScriptValues({{"MultipleAirStrike_ScatterDistance", &m_Ring.m_fDistance, 8, kCentimetres},
                          {"MultipleAirStrike_Figure", &blasts, 8},
                          {"MultipleAirStrike_ScatterRangeRatio", &m_Ring.m_fRangeRatio, 0.75},
                          {"MultipleAirStrike_DamageRatio", &m_fDamageRatio, 0.5},
                          {"MultipleAirStrike_DamageTime", &damageTime, 2}});
        // Clamped while still 32 bits wide, as the count is stored in 8: 300 would otherwise
        // become 44. Zero or less gives one blast, more than 32 gives 32.
        m_Ring.m_nBlasts = static_cast<std::uint8_t>(std::clamp(blasts, 1, kMaxBlasts));
        m_nDamageTime = ToMilliseconds(damageTime);
    }

    AirStrikeRing m_Ring;
    float m_fDamageRatio = 0.5f;  ///< of each blast
};

class CAI2DefenceWeapon_MultipleAirStrikeManager : public CAI2DefenceWeapon_AirStrikeManager {
    int GetItemId() const override { return 1387; }
    void Launch(const CCharacter& player, const LTVector& target) override {
        // Hands the new strike over to Start; the type chosen here is what MakeAreaDamage counts
        // on.
        Start(std::make_unique<CAI2DefenceWeapon_MultipleAirStrike>(), player, target);
    }
    std::vector<AreaDamage> MakeAreaDamage(const CAI2DefenceWeapon_AirStrike& strike) const override {
        // A cast to a reference throws for any other kind of strike, so this manager may only
        // start the kind that Launch makes.
        const auto& multiple = dynamic_cast<const CAI2DefenceWeapon_MultipleAirStrike&>(strike);
        const AirStrikeRing& ring = multiple.m_Ring;
        std::vector<LTVector> centres;
        MakeRingPoints(centres, strike.m_vTarget, ring.m_fDistance, ring.m_nBlasts);
        std::vector<AreaDamage> blasts;
        // One entry for each point of the ring, and none for the target itself. A damage range of
        // 1000 and a ratio of 0.75 give a radius of 750, which doesn't reach the middle from a
        // ring 800 away. With the default damage ratio each blast counts half.
        for (const LTVector& centre : centres)
            blasts.push_back({.m_hAttacker = strike.m_hOwner,
                              .m_vCenter = centre,
                              .m_fRadius = ring.m_fRangeRatio * strike.m_fDamageRange,
                              .m_fRatio = multiple.m_fDamageRatio});
        return blasts;
    }
};
REGISTER_CLASS(CAI2DefenceWeapon_MultipleAirStrikeManager);

}  // namespace
