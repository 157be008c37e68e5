// Start points: where players are placed. The shell has one object that hands out the places, which a mode may replace
// by one of a derived class. Placed objects of this class only mark spots.
#pragma once

#include "engine/object.h"
#include "shell/numbers.h"

#include <array>
#include <bitset>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct StartPlace {
    LTVector m_vPosition;
    LTRotation m_rRotation;
};
/// Of the first object of that name, if the level has any.
std::optional<StartPlace> FindObjectPlace(std::string_view name);

class GameStartPoint;
/// The shell's, or another one that the mode puts in its place. Null without a server.
GameStartPoint* GetGameStartPoint();

/// What a place is wanted for.
struct StartPointQuery {
    int m_nTeam = 0;
    bool m_bEscape = false;
    bool m_bSidesChanged = false;
    bool m_bNano = false;
    std::optional<LTVector> m_vNear;  ///< the nearest place to this one
};

/// The places that tables and levels name: start_places.cpp
class GameStartPoint : public BaseClass {
public:
    static constexpr int kMaxPlaces = 48;
    // Names of the places in the map's two tables, before their number.
    static constexpr std::string_view kPlacePrefix = "DGameStartPoint";
    static constexpr std::string_view kNanoPrefix = "NanoStartPoint";

    GameStartPoint();
    ~GameStartPoint() override;
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override;

    // What modes replace. No result: there is no place for the player.

    virtual std::optional<StartPlace> GetStartPoint(std::uint8_t slot, const StartPointQuery& query = {});
    virtual std::optional<StartPlace> GetRespawnPoint(std::uint8_t slot);    ///< slots 8 to 15 in the tutorial
    virtual std::uint8_t ClaimStartSlot(std::uint8_t slot, bool perPlayer);  ///< index of the claim, 255 for none
    virtual void ShuffleStartSlots();                                        ///< at each round start
    virtual bool LoadMapStartPoints();
    virtual bool LoadNanoStartPoints();

    /// For whom there is no other place: one of the level's "GameStartPoint%d", whoever may own it.
    std::optional<StartPlace> GetAnyStart(std::uint8_t slot);

    void Reset();                                                           ///< once for a new room
    void ReportMissing(std::uint8_t number);                                ///< once for each number
    int LoadPlaceTable(const std::string& table, std::string_view prefix);  ///< once, however many players come
    void ReleaseSlot(std::uint8_t slot);
    void PlaceStartPoints();
    void LoadActiveStartPoints();
    int PickActiveStartPoint(std::uint8_t slot);
    std::optional<StartPlace> DrawStartPoint();
    std::optional<StartPlace> FindNearestStartPoint(const LTVector& position, int count, std::string_view prefix) const;

    // For an object that marks a spot: does a supply box stand on it.
    bool IsBoxOccupied() const { return m_bBoxOccupied; }
    void SetBoxOccupied(bool on) { m_bBoxOccupied = on; }

    struct Claim {
        std::uint8_t m_nOwner = kNoPlayer;
        std::uint8_t m_nTeam = 0;
    };
    struct Place : StartPlace {
        bool m_bUsed = false;
    };
    /// A player's own set of starts, which he gets in turn.
    struct PlayerStarts : Claim {
        std::array<int, 3> m_anStart{};
        int m_nNext = 0;
    };

    /// Hands out numbers in turn, from a random one on. The next map may have fewer numbers.
    class Turn {
    public:
        int Next(int count);

    private:
        int m_nNext = -1;
    };

    /// Those of g_pGameStartPoint serve for all: they go on from match to match, for as long as the server runs.
    Turn m_PlaceTurn, m_NanoTurn;

    std::array<Claim, kMaxPlayers> m_Claims;
    std::array<std::uint8_t, kMaxPlayers> m_anOrder{};  ///< start number of each claim
    std::array<Place, kMaxPlaces> m_Places;
    std::array<PlayerStarts, kMaxPlayers> m_PlayerStarts;
    bool m_bNeedsPlacing = true;
    bool m_bRandomRespawn = false;  ///< the map's "RandomRespawnTeamDeathMatch"
    bool m_bPerPlayer = false;      ///< the players' own sets are in use
    bool m_bActivePlaces = false;   ///< the places are the level's "ActiveStartPoint%d"
    int m_nPlaceCount = 0;  ///< of the map's table, or of the active ones. The table may have more than kMaxPlaces
    int m_nNanoCount = 0;
    std::vector<std::uint16_t> m_Bag;     ///< numbers that DrawStartPoint hasn't used up
    std::vector<std::uint16_t> m_Recent;  ///< the last ones it drew, at most 16

private:
    std::optional<StartPlace> GetFreePlace(std::uint8_t slot, const StartPointQuery& query);
    std::optional<StartPlace> GetNanoPlace(const StartPointQuery& query) const;
    std::optional<StartPlace> GetPlaceFrom(int index) const;  ///< or from the next one that is used
    std::optional<StartPlace> GetOwnStart(std::uint8_t slot);
    std::optional<StartPlace> GetClaimedStart(std::uint8_t slot, const StartPointQuery& query);

    bool m_bBoxOccupied = false;
    bool m_bMissingStartLogged = false;
    std::bitset<256> m_MissingNumbers;  ///< that have been logged
    std::string m_PlaceTable, m_NanoTable;
    int m_nTablePlaces = 0;
};
