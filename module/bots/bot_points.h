// Places that mean something to the squads of the bot team match. Most are path points of the level: their names, the
// map's script and a host table say what for. They keep the path point's number, for the level may go before them.
#pragma once

#include "engine/types.h"

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <utility>
#include <vector>

enum BotPointKind : int { kBotPointFlag = 2, kBotPointCover = 8, kBotPointPlant = 32 };

/// What a squad does at a flag point.
enum BotPointAction : int {
    kBotActionSpecialZone = 0,
    kBotActionStandBy = 2,
    kBotActionMove = 3,
    kBotActionNextStep = 5,
};

class AIBotPointEx {
public:
    AIBotPointEx(BotPointKind pointKind, int pointId) : kind(pointKind), id(pointId) {}
    virtual ~AIBotPointEx() = default;

    virtual LTVector GetPosition() const;  ///< zero when the level is gone
    virtual LTRotation GetRotation() const;

    const BotPointKind kind;
    const int id;  ///< of the path point, or the bomb site
};

/// A place to hide, or to shoot from.
class AIBotPointCover : public AIBotPointEx {
public:
    explicit AIBotPointCover(int pointId) : AIBotPointEx(kBotPointCover, pointId) {}

    bool crouch = false;
};

/// Above a bomb site.
class AIBotPointPlant : public AIBotPointEx {
public:
    AIBotPointPlant(int site, const LTVector& place) : AIBotPointEx(kBotPointPlant, site), m_vPlace(place) {}

    LTVector GetPosition() const override;
    LTRotation GetRotation() const override { return {}; }

private:
    LTVector m_vPlace;
};

/// Where a squad stops and decides what to do next. Jump points, which a way leads through, are of this class, too.
class AIBotPointFlag : public AIBotPointEx {
public:
    static constexpr int kChances = 6;
    static constexpr int kStandByChance = 0;
    static constexpr int kGrenadeChance = 4;  ///< of team 0; that of team 1 follows
    static constexpr int kTeams = 2, kPhases = 5, kColumns = 4;

    explicit AIBotPointFlag(int pointId) : AIBotPointEx(kBotPointFlag, pointId) {}

    // In percent. Whatever lies outside of the tables reads as 0 and isn't stored.

    int GetChance(int index) const;
    void SetChance(int index, std::uint8_t value);
    /// The phase is the squad's bot kind. Columns: stand by, special zone, next step, move.
    void SetPhaseChance(int team, int phase, int column, int value);

    BotPointAction ChooseAction(int team, int phase, int roll, int candidate) const;  ///< the roll is 0 to 100
    int GetMoveWeight(int candidate) const;
    bool IsMoveTarget(int pointId) const;

    std::vector<AIBotPointCover*> coverLinks;
    AIBotPointPlant* plantLink = nullptr;  ///< of the flag point nearest to a bomb site
    std::vector<int> moveTargets;
    bool isHidden = false;  ///< from below

private:
    std::array<std::uint8_t, kChances> m_Chances{};
    std::array<std::array<std::array<std::uint8_t, kColumns>, kPhases>, kTeams> m_PhaseChances{};
};

class AIBotPointManagerEx {
public:
    using FlagGroup = std::vector<std::vector<AIBotPointFlag*>>;  ///< several lists to choose from
    static constexpr int kFlagGroups = 10;

    static AIBotPointManagerEx& GetInstance();

    void Load();  ///< for the current map, after its meshes, in place of all others
    void Clear();

    // Points. Null for none.

    AIBotPointFlag* FindFlagPoint(int id);
    AIBotPointFlag* FindJumpPoint(int id);
    AIBotPointCover* FindCoverPoint(int id);
    AIBotPointFlag* FindNearestFlagPoint(const LTVector& place);  ///< with no long way round
    AIBotPointFlag* FindNearestJumpPoint(const LTVector& place);
    AIBotPointFlag* FindNearestPoint(const LTVector& place);  ///< of both
    /// Adds the flag points at bomb sites; there is no list of any other kind.
    void CollectPlantFlags(BotPointKind kind, std::vector<AIBotPointFlag*>& out);
    int GetFlagPointCount() const { return static_cast<int>(m_FlagPoints.size()); }

    const FlagGroup& GetFlagGroup(int group) const;  ///< empty for an unknown one

    // Ways from one flag point to another, as ids.

    const std::vector<int>* GetJumpRoute(int from, int to) const;      ///< null for none
    bool CopyFlagPath(int from, int to, std::vector<int>& out) const;  ///< as the script has it
    bool GetFlagRoute(int from, int to, std::vector<int>& out) const;  ///< or straight on; false when it stays
    /// With all jumps on the way. It leaves out the start, unless it begins with a jump. False when a point is missing.
    bool GetFlagRoutePositions(int from, int to, std::vector<LTVector>& out);

private:
    // The steps of `Load`. Names in scripts begin with that of the map.
    void LoadFlagPoints(const std::string& mapName);
    void LoadPlantPoints();
    void LoadCoverPoints(const std::string& mapName);
    void LoadSniperPoints(const std::string& mapName);
    void LoadLinkedPoints(const char* pointName, const std::string& key, const char* link);
    void LoadJumpPoints(const std::string& mapName);
    void LoadHiddenFlags(const std::string& mapName);
    void LoadFlagGroups(const std::string& mapName);

    std::map<int, AIBotPointFlag> m_FlagPoints, m_JumpPoints;
    std::map<int, AIBotPointCover> m_CoverPoints;  ///< and those for snipers
    std::map<int, AIBotPointPlant> m_PlantPoints;
    std::map<std::pair<int, int>, std::vector<int>> m_FlagPaths;
    std::map<std::string, std::vector<int>> m_JumpRoutes;  ///< "3_7" leads from 3 to 7
    std::array<FlagGroup, kFlagGroups> m_FlagGroups;
};
