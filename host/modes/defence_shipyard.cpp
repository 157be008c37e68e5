// The Shipyard map: the players fall back to another core, ride its tower, and shoot drones in a bonus round.
#include "host/modes/defence.h"
#include "modes/aimode/defence_codes.h"
#include "shell/map_kinds.h"

#include <string>

namespace host {

namespace {

// The tower comes second, so he saves up to 100 fuel for it before he buys a claymore. Like the
// upgrade it is nothing to place, and the wish moves on as soon as the purchase is confirmed.
constexpr Offer kOffers[] = {{kDefenceSentryGun, kShopSentryGun, 40},     {kDefenceRideTower, kShopRideTower, 100},
                             {kDefenceAutoClaymore, kShopClaymore, 50},   {kDefencePlasmaShocker, kShopShocker, 50},
                             {kDefenceSentryGun, kShopSentryUpgrade, 60}, {kDefenceHealingBase, kShopHealingBase, 70}};

class Shipyard : public Defence {
public:
    using Defence::Defence;

    void HearEverybody(std::uint32_t number, MessageReader message) override {
        switch (number) {
            case MSG_SC_AI2MODE_SHIPYARD_CHANGEDEFENCECORE:
                // Defence asks for the name whenever it looks for the core, so errands and steps
                // back lead to the new one from the next call on.
                m_strCore = "SecondCore";
                return m_Ground.tell("From now on the players hold the second core.");
            case MSG_SC_AI2MODE_SHIPYARD_AIRBOMB: return m_Ground.tell("Bombers fly over the boss.");
            default: return Defence::HearEverybody(number, message);
        }
    }

private:
    std::span<const Offer> GetOffers() const override { return kOffers; }
    // A view into the member: use it at once, since changing the core may invalidate it.
    std::string_view GetCoreName() const override { return m_strCore; }

    std::string m_strCore = "Core";
};

const ModeFor<Shipyard> kShipyard({}, {kMapKindShipyard});

}  // namespace

}  // namespace host
