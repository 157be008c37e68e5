// A party holds its core against monsters. For the fuel that monsters leave, players buy weapons, place them in front
// of the core, and feed its defences. They also take the care packages that fall, and what is in them. Maps in which
// they do more derive from this.
#pragma once

#include "host/modes/care_packages.h"
#include "host/modes/monsters.h"
#include "shell/numbers.h"

#include <array>
#include <cstddef>
#include <optional>
#include <span>
#include <string_view>

namespace host {

/// What the shop sells: the kind of weapon, and the category that says whether it is a new one or a better one.
struct Offer {
    int kind;
    int category;
    int price;  ///< fuel
};

class Defence : public Monsters {
public:
    using Monsters::Monsters;

    void HearEverybody(std::uint32_t number, MessageReader message) override;
    void Hear(MadeUpPlayer& player, std::uint32_t number, MessageReader message) override;
    /// Whoever has bought a weapon places it before he does anything else.
    bool Act(MadeUpPlayer& player) override;
    /// With his knife, once he has fired all that he had.
    bool OnlyStrikes(const MadeUpPlayer& player) override;
    /// To the monster that is nearest to the core. Some wait there until it comes, the others go out to it.
    std::optional<Errand> ChooseErrand(MadeUpPlayer& player) override;

protected:
    virtual std::span<const Offer> GetOffers() const;  ///< in the order in which they are bought
    virtual std::string_view GetCoreName() const { return "Core"; }

private:
    struct Defender {
        int fuel = 0;
        std::size_t wish = 0;
        bool holds = false, placing = false;
        double next = 0;                ///< when he buys or places again
        double nextCharge = 0;          ///< when he pays for a defence again
        bool rides = false;             ///< in a tower
        int reloads = 0;                ///< in this life
        bool hasSpecialWeapon = false;  ///< then he can take no box
        bool hasClaw = false;           ///< as such a weapon
        double nextClaw = 0;
    };

    std::string TellCore() const;
    bool Feeds(const MadeUpPlayer& player) const;
    const Offer& WishOf(const Defender& defender) const;
    void FireTower(MadeUpPlayer& player) const;
    void StepBack(MadeUpPlayer& player);
    void UseClaw(MadeUpPlayer& player);

    std::array<Defender, kMaxPlayers> m_Defenders;
    CarePackages m_CarePackages{m_Ground};
    int m_nCoreDamage = 0, m_nCoreLimit = 0;
    bool m_bOver = false;  ///< for all; before that, for somebody without a life
};

}  // namespace host
