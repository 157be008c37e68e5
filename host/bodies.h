// Where objects are, what they meet, and how those move that the engine drives.
#pragma once

#include "host/box_grid.h"
#include "host/game_object.h"
#include "host/level_geometry.h"
#include "host/module_calls.h"

#include <optional>
#include <span>

namespace host {

class ObjectStore;

inline constexpr float kSkin =
    0.1f;  ///< cm: bodies are swept that much smaller, so that they glide along what they touch

class Bodies {
public:
    Bodies(const MatchClock& clock, ModuleCalls& calls, ObjectStore& objects)
        : m_Clock(clock), m_Calls(calls), m_Objects(objects) {}

    LTVector globalForce;

    /// The level's fixed geometry and the object that stands for it.
    void SetLevel(const Level& level, HOBJECT world);
    HOBJECT World() const { return m_hWorld; }
    const vectors::Box& WorldBounds() const { return m_Level.Bounds(); }

    void Add(GameObject& object);
    void Remove(GameObject& object);
    void Place(GameObject& object, const LTVector& position);
    void SetDims(GameObject& object, const LTVector& dims);
    void SetVelocity(GameObject& object, const LTVector& velocity);
    void FlagsChanged(GameObject& object);

    /// All in order of creation.
    std::vector<HOBJECT> InSphere(const LTVector& centre, float radius, std::uint32_t mask);
    std::vector<HOBJECT> InBox(const vectors::Box& box);
    std::array<HOBJECT, 5> ContainersOf(const GameObject& object);

    std::optional<CastHit> Cast(const LTVector& from, const LTVector& way, std::uint32_t flags,
                                const ObjectFilter& stops);
    bool IsPathBlocked(const GameObject& object, const LTVector& from, const LTVector& to);

    /// What carries the object, within a few centimetres of its feet: null when it is in the air. The level's fixed
    /// geometry answers as its world object.
    HOBJECT GroundOf(const GameObject& object);

    void RunFrame();  ///< movement and touches

private:
    struct Obstacle {
        float time = 0;
        LTVector normal;
        HOBJECT object;
    };

    void Update(GameObject& object);  ///< its place in the grid, after a change
    /// The box of an object along a way. The level means fixed and moving geometry.
    std::optional<Obstacle> Sweep(const GameObject& object, const LTVector& from, const LTVector& way,
                                  bool levelOnly = false);
    HOBJECT GroundBelow(const GameObject& object, float above, float below);

    bool IsAtRest(GameObject& object);
    void Move(GameObject& object);
    void MoveAlong(HOBJECT handle);
    void ReportOverlaps(HOBJECT handle, bool alsoSolid);
    void ReportTouch(HOBJECT receiver, Contact& contact, float force);

    const MatchClock& m_Clock;
    ModuleCalls& m_Calls;
    ObjectStore& m_Objects;
    LevelGeometry m_Level;
    HOBJECT m_hWorld;
    BoxGrid m_Grid;
    std::vector<GameObject*> m_ByNumber;  ///< by GameObject::body
    std::vector<std::uint32_t> m_FreeNumbers;
    std::vector<HOBJECT> m_Driven, m_Placed;
};

}  // namespace host
