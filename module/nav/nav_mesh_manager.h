// The navigation meshes of the current map, in slots from 0 to 7.
#pragma once

#include "engine/types.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class DataStream;
class NavMesh;
class NavMeshTesterTool;

/// The mesh of a slot, as the last query has left it.
class Sample_SoloMeshSimple {
public:
    /// Without a mesh, all queries fail.
    Sample_SoloMeshSimple(std::unique_ptr<NavMesh> mesh, std::uint32_t loadNumber);
    ~Sample_SoloMeshSimple();

    int GetPathPointCount() const;
    bool IsGroupUsable(int pointIndex) const;  ///< false for a point on a wall link

    NavMeshTesterTool& Tool() { return *m_pTool; }
    const std::uint32_t generation;  ///< the manager's when this mesh was loaded

private:
    std::unique_ptr<NavMeshTesterTool> m_pTool;
};

class NavMeshManager {
public:
    static constexpr unsigned kSlots = 8;
    static constexpr int kWallMesh = 4;  ///< the slot of monsters that also walk on walls

    NavMeshManager();
    ~NavMeshManager();

    void ReleaseAll();  ///< empties all slots: before a map's meshes are loaded, never after

    // Each load answers false for a file or a slot that it can't take. `problem` says what is wrong with a file, also
    // when the rest of it could be used; it is empty for a sound one.

    bool LoadNavMesh(DataStream& file, float scale, unsigned slot);
    bool LoadPolygonGroups(DataStream& file, unsigned slot);
    void SetWorldOffset(const LTVector& offset);  ///< each mesh sets it to 0
    bool ApplyGroupCommand(std::span<const std::byte> wallFile, unsigned slot);
    std::string problem;
    std::uint32_t filledSlots = 0;  ///< by the last mesh file: a bit for each

    /// The way through a door or a broken wall; -1 for none. Slot 0 stands for all.
    void OpenPolygonGroup(int group, unsigned slot);
    void ClosePolygonGroup(int group, unsigned slot);

    // Queries. A false answer leaves no path.

    /// The last three belong to the path that the monster is on; 1 and two empty lists for none.
    bool FindStraightPath(const LTVector& from, const LTVector& to, unsigned slot, int currentIndex,
                          std::span<const std::uint32_t> flags, std::span<const int> keys);
    bool FindPathPoints(const LTVector& from, const LTVector& to, unsigned slot);  ///< or the nearest wall
    bool HasPath(const LTVector& from, const LTVector& to, unsigned slot);
    bool FindNearestPoly(const LTVector& point, unsigned slot);  ///< there is ground at this point
    bool IsPointBlocked(const LTVector& point, unsigned slot);   ///< it lies in a closed group
    /// The jump between two link keys; false for none.
    bool GetLinkInfo(int keyA, int keyB, float& speed, float& gravity, float& angle, float& time, float& rate,
                     unsigned slot);
    /// `mode` is one of NavMeshTesterTool. Whoever changes it sets kStraightPath again.
    void SetToolMode(unsigned mode, unsigned slot);
    void SetWallSearchRadius(float radius, unsigned slot);
    bool IsGroupFlagSet(int pointIndex, unsigned slot);  ///< the point of the last path lies off the mesh
    bool GetSearchFlagA(unsigned slot);                  ///< the goal was reached
    bool GetSearchFlagB(unsigned slot);                  ///< a closed group was met
    bool GetSearchFlagC(unsigned slot);                  ///< the start lies in a closed group
    Sample_SoloMeshSimple* GetSample(unsigned slot);     ///< null for an empty slot

    // What the last query has found.

    std::vector<LTVector> resultPoints;     ///< the next three run beside it
    std::vector<std::uint32_t> pointFlags;  ///< 4 off the mesh, 8 wall link
    std::vector<LTVector> linkVectors;
    std::vector<int> linkKeys;         ///< -1 for a plain point
    std::optional<LTVector> hitPoint;  ///< the nearest wall

    std::uint32_t generation = 0;  ///< goes up by one before a map's meshes are loaded

private:
    NavMeshTesterTool* ToolOf(unsigned slot) const;  ///< null for an empty slot
    LTVector ToMesh(const LTVector& point) const;
    LTVector ToWorld(const LTVector& point) const;
    bool TakeRoute(NavMeshTesterTool& tool);
    template <class Change>
    void ChangeGroups(unsigned slot, Change change);

    std::array<std::unique_ptr<Sample_SoloMeshSimple>, kSlots> m_Slots;
    float m_fScale = 0;
    LTVector m_vOffset;
};

/// The file of polygon groups, which all meshes of a map share.
std::string MakeRefFileName(std::string_view meshFile);

NavMeshManager* GetNavigationManager();  ///< null without a server
/// All navigation files of the current map, into empty slots.
void LoadMapNavigation();
