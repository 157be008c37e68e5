// What made-up players do in a mode beside walking and fighting. Each mode has a file of its own in host/modes/, which
// nobody else has to name:
//
//     class Coins : public ModePlay {
//         using ModePlay::ModePlay;
//         void HearEverybody(std::uint32_t number, MessageReader message) override {
//             if (number == MSG_SC_COIN_RESPAWN) m_Coins = Read<GAMEPROTO_SC_COIN_RESPAWN>(message).m_vPositions;
//         }
//         std::optional<Errand> ChooseErrand(MadeUpPlayer& player) override {
//             return Errand{m_Coins[player.Slot() % 5]};
//         }
//         std::array<LTVector, 5> m_Coins;
//     };
//     const ModeFor<Coins> kCoins({kGameTypeCoin});
//
// What a player's client asks the server for: player.Say(MSG_CS_DEFUSEC4_SUCCESS, GAMEPROTO_CS_DEFUSEC4_SUCCESS{});
#pragma once

#include "host/made_up_player.h"

#include <initializer_list>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct GAMEPROTO_SC_PLAYERDIE;

namespace host {

struct GameObject;

/// Where a player has to go.
struct Errand {
    LTVector place;
    bool isUrgent = true;  ///< he goes on with enemies before him
};

/// One object plays for everybody in a match. What it keeps for each player is an array by slot.
class ModePlay {
public:
    explicit ModePlay(Playground& ground) : m_Ground(ground) {}
    virtual ~ModePlay() = default;

    /// What the server tells all clients, once, before each of them hears it.
    virtual void HearEverybody(std::uint32_t number, MessageReader message) {}
    /// What a player's client is told, alone or with the others.
    virtual void Hear(MadeUpPlayer& player, std::uint32_t number, MessageReader message) {}

    // Asked of the living, many times a second.

    virtual bool Act(MadeUpPlayer& player) { return false; }  ///< true: he is busy, and neither walks nor fights
    virtual std::optional<Errand> ChooseErrand(MadeUpPlayer& player) { return {}; }
    /// So many of a hundred times, somebody without an errand looks for an enemy instead of any place.
    virtual int GetEagerness(const MadeUpPlayer& player) { return 50; }
    virtual bool OnlyStrikes(const MadeUpPlayer& player) { return false; }  ///< with his knife or claws
    virtual bool AreEnemies(const MadeUpPlayer& player, const MadeUpPlayer& other);
    virtual std::string NameKiller(const GAMEPROTO_SC_PLAYERDIE& death);  ///< empty for a death without one

    /// A grenade goes off: everybody's client says what it does to him.
    virtual void Explode(const LTVector& place, std::uint16_t weapon, std::uint8_t thrower);

    static bool IsNear(const MadeUpPlayer& player, const LTVector& place, float distance = 110);  ///< at any height

protected:
    const GameObject* FindObject(std::string_view name) const;       ///< of the level; null when there is none
    std::optional<LTVector> FindPlace(std::string_view name) const;  ///< of such an object

    Playground& m_Ground;
};

/// Makes a mode known, by the game types that are played so, or by kinds of maps, which go first.
class ModeEntry {
public:
    using Make = std::unique_ptr<ModePlay> (*)(Playground&);
    ModeEntry(Make make, std::initializer_list<int> gameTypes, std::initializer_list<int> mapKinds);

    static std::unique_ptr<ModePlay> MakeFor(Playground& ground);

private:
    const Make m_Make;
    const std::vector<int> m_GameTypes, m_MapKinds;
};

template <class Mode>
struct ModeFor : ModeEntry {
    ModeFor(std::initializer_list<int> gameTypes, std::initializer_list<int> mapKinds = {})
        : ModeEntry([](Playground& ground) -> std::unique_ptr<ModePlay> { return std::make_unique<Mode>(ground); },
                    gameTypes, mapKinds) {}
};

}  // namespace host
