// What made-up players do in a single mission of a Kings match. Each kind that asks for something says so itself:
//
//     const KingsMissionFor<Axes> kAxes{kCardThrowAxe};
#pragma once

#include "host/mode_play.h"
#include "protocol/kings_numbers.h"

#include <array>
#include <memory>
#include <vector>

namespace host {

using KingsRoles = std::array<int, kMaxPlayers>;  ///< by slot

/// The commander fights his followers.
class KingsMission : public ModePlay {
public:
    KingsMission(Playground& ground, const KingsRoles& roles) : ModePlay(ground), m_Roles(roles) {}

    void HearEverybody(std::uint32_t number, MessageReader message) override;
    bool AreEnemies(const MadeUpPlayer& player, const MadeUpPlayer&) override { return IsCommander(player); }

protected:
    /// What the level has for the mission.
    struct Thing {
        int id = 0;
        int kind = 0;
        HOBJECT object;
        LTVector place;
    };

    bool IsCommander(const MadeUpPlayer& player) const { return m_Roles[player.Slot()] == kKingsCommander; }
    bool IsFollower(const MadeUpPlayer& player) const { return m_Roles[player.Slot()] == kKingsFollower; }
    const MadeUpPlayer* AnyFollowerBut(const MadeUpPlayer& player) const;  ///< null when there is nobody else
    double Seconds(double least, double most);
    LTVector PlaceBeside(const MadeUpPlayer& player, int distance);
    bool IsThere(HOBJECT object) const;
    void ForgetWhatIsGone();

    std::vector<Thing> m_Things;

private:
    const KingsRoles& m_Roles;
};

/// Any number will do as the kind.
std::unique_ptr<ModePlay> MakeKingsMission(int kind, Playground& ground, const KingsRoles& roles);

struct KingsMissionEntry {
    using Make = std::unique_ptr<ModePlay> (*)(Playground&, const KingsRoles&);
    KingsMissionEntry(Make make, std::initializer_list<int> kinds);
};

template <class Mission>
struct KingsMissionFor : KingsMissionEntry {
    template <class... Kinds>
    explicit KingsMissionFor(Kinds... kinds)
        : KingsMissionEntry(
              [](Playground& ground, const KingsRoles& roles) -> std::unique_ptr<ModePlay> {
                  return std::make_unique<Mission>(ground, roles);
              },
              {kinds...}) {}
};

}  // namespace host
