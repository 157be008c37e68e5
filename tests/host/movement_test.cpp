/*
 * Tests how objects fall, touch and block each other, and how rays, searches and walking players
 * find their way through a level. The fixture starts each test in the small room that Room builds.
 * Tests then place boxes, run frames and look at positions or at the notes that the probes leave
 * in a shared list. Sizes of objects are half sizes, measured from the centre.
 */
#include "host/walking_map.h"
#include "tests/host/probe.h"

#include <random>

namespace {

/// A floor at height 0 that two triangles make, and a wall of 20 cm at x = 500.
host::Level Room() {
    host::Level level;
    // The triangles share the diagonal from (-1000, -1000) to (1000, 1000), an edge that moving
    // objects must not get caught on. 3 is the surface of the floor and 7 that of the wall, which
    // the rays below ask for.
    level.triangles = {{{{{-1000, 0, -1000}, {-1000, 0, 1000}, {1000, 0, 1000}}}, 3},
                       {{{{-1000, 0, -1000}, {1000, 0, 1000}, {1000, 0, -1000}}}, 3}};
    level.boxes = {{{500, 0, -1000}, {520, 300, 1000}, 7}};
    return level;
}

struct Movement : EngineTest {
    // A test that wants another level has to call EndWorld before it starts that one.
    void SetUp() override { StartLevel(Room()); }
    void Run(int frames) {
        for (int i = 0; i < frames; ++i) engine->RunFrame();
    }
};

TEST_F(Movement, FallsAndThenKeepsItsPlace) {
    server.Physics()->SetGlobalForce({0, -1700, 0});
    const HOBJECT object = Make(Body("a", {-700, 300, -700}, kFlagSolid | kFlagGravity | kFlagTouch), {10, 20, 10});
    server.Physics()->SetVelocity(object, {100, 0, 0});
    Run(10);
    EXPECT_FALSE(server.Physics()->IsOnGround(object));
    Run(110);
    const LTVector rest = PositionOf(object);
    // The half height is 20, so the centre comes to rest 20 above the floor.
    EXPECT_NEAR(rest.y, 20, 0.2f);
    EXPECT_GT(rest.x, -670);
    EXPECT_TRUE(server.Physics()->IsOnGround(object));
    // It stands on the level itself, which doesn't count as an object that carries it.
    EXPECT_FALSE(server.Physics()->StandsOn(object));
    // Drops the notes of the landing, so that only touches while at rest are counted below.
    TakeNotes();
    Run(600);
    // Compared exactly: an object at rest must not creep, even by a rounding error per frame.
    EXPECT_EQ(PositionOf(object), rest);
    EXPECT_EQ(std::count(Probe::s_Notes.begin(), Probe::s_Notes.end(), "a touch"), 0);
}

TEST_F(Movement, FallsWhenWhatCarriesItGoes) {
    server.Physics()->SetGlobalForce({0, -1700, 0});
    const HOBJECT box = Make(Body("box", {0, 50, 0}), {50, 50, 50});
    const HOBJECT object = Make(Body("a", {0, 130, 0}, kFlagSolid | kFlagGravity), {10, 20, 10});
    Run(60);
    // The top of the box is at 100, and the half height of the object adds 20.
    EXPECT_NEAR(PositionOf(object).y, 120, 0.2f);
    EXPECT_EQ(server.Physics()->StandsOn(object), box);
    // The object has been at rest, so it must notice by itself that its support is gone.
    server.RemoveObject(box);
    Run(60);
    EXPECT_NEAR(PositionOf(object).y, 20, 0.2f);
}

TEST_F(Movement, BouncesByWhatTheObjectMakesOfATouch) {
    const HOBJECT ball = Make(Body("ball", {400, 100, 0}, kFlagTouch), {5, 5, 5});
    server.Physics()->SetVelocity(ball, {600, 0, 60});
    Probe::s_Reaction = [&](Probe& probe, EngineMessage message, void* data) {
        // Only a Touch carries a Contact, so the kind of message is checked before the cast.
        if (message != EngineMessage::Touch) return;
        const Contact& contact = *static_cast<Contact*>(data);
        EXPECT_TRUE(server.Physics()->IsWorldObject(contact.object));
        EXPECT_EQ(contact.normal, (LTVector{-1, 0, 0}));
        // The engine adds stopVelocity after the reaction, so it is subtracted here. If it were
        // -600, say, 300 would be set, and 300 - 600 leaves the -300 expected below.
        server.Physics()->SetVelocity(probe.m_hObject, {-300 - contact.stopVelocity.x, 0, 30});
    };
    Run(30);
    LTVector velocity;
    server.Physics()->GetVelocity(ball, velocity);
    EXPECT_EQ(velocity, (LTVector{-300, 0, 30}));
    EXPECT_LT(PositionOf(ball).x, 480);
}

TEST_F(Movement, BothHearOfATouchWhenOneIsPlaced) {
    const HOBJECT zone = Make(Body("zone", {0, 50, 0}, kFlagTouch), {50, 50, 50});
    const HOBJECT walker = Make(Body("walker", {200, 50, 0}), {10, 20, 10});
    Make(Body("bystander", {0, 50, 0}, 0), {5, 5, 5});
    Run(1);
    TakeNotes();
    // The zone reaches to x = 50, and so does the side of the walker (60 - 10).
    server.SetPosition(walker, {60, 50, 0});  // only just
    Run(2);
    // Two frames but one touch: it is told when it begins, not in each frame. The bystander stays
    // silent although it is inside the zone.
    EXPECT_EQ(TakeNotes(), (Notes{"shell update", "zone touch", "shell update"}));
    // An inactive zone hears nothing, even with the walker in its middle.
    server.SetActive(zone, false);
    server.SetPosition(walker, {0, 50, 0});
    Run(1);
    EXPECT_EQ(TakeNotes(), (Notes{"shell update"}));
}

TEST_F(Movement, PathsAreBlockedByWhatIsInTheWayAlone) {
    const HOBJECT walker = Make(Body("walker", {0, 90, 0}), {30, 90, 30});  // its feet are on the floor
    Make(Body("other", {0, 90, 200}), {30, 90, 30});
    const auto isBlocked = [&](LTVector to) { return server.Physics()->IsPathBlocked(walker, {0, 90, 0}, to); };
    EXPECT_FALSE(isBlocked({-900, 90, -300}));  // across the edge between the triangles of the floor
    // The half width is 30, so at 470 the walker just meets the wall at 500. Meeting it is
    // allowed, and 471 is one too far.
    EXPECT_FALSE(isBlocked({470, 90, 0}));      // up to the wall
    EXPECT_TRUE(isBlocked({471, 90, 0}));
    EXPECT_TRUE(isBlocked({900, 90, 0}));
    EXPECT_TRUE(isBlocked({0, 90, 300}));
    // Passes the other with a gap of 1: the walker ends at z = 169 and the other begins at 170.
    EXPECT_FALSE(isBlocked({61, 90, 139}));
    // Downwards into the floor is blocked, while standing on it, as in the next line, is not.
    EXPECT_TRUE(isBlocked({0, 80, 0}));
    EXPECT_FALSE(isBlocked({0, 90, 0}));

    const HOBJECT probe = Make(Body("probe", {0, 90, 0}, 0), {10, 10, 10});  // not solid: only the level stops it
    EXPECT_FALSE(server.Physics()->IsPathBlocked(probe, {0, 90, 0}, {0, 90, 300}));
    EXPECT_TRUE(server.Physics()->IsPathBlocked(probe, {0, 90, 0}, {900, 90, 0}));
}

TEST_F(Movement, NothingIsTooFarOrTooFast) {
    const HOBJECT walker = Make(Body("walker", {0, 90, 0}), {30, 90, 30});
    // From -3e38 to 3e38 is 6e38, more than a float can hold, so the length becomes infinite. The
    // answer must still be a plain no.
    EXPECT_FALSE(server.Physics()->IsPathBlocked(walker, {0, -3e38f, 0}, {0, 3e38f, 0}));
    EXPECT_FALSE(server.Physics()->IsPathBlocked(walker, {0, 0, 0}, {3e38f, 3e38f, 0}));
    EXPECT_FALSE(server.CastSegment({0, -3e38f, 0}, {0, 3e38f, 0}, kCastObjects));
    server.Physics()->SetVelocity(walker, {0, 3e38f, 3e38f});
    Run(200);
    EXPECT_TRUE(vectors::IsFinite(PositionOf(walker)));
}

TEST_F(Movement, PlayersFindTheirWayInAbsurdLevels) {
    host::Level level = Room();
    // A box so far away that a map with cells of a fixed size could never cover the whole level.
    level.boxes.push_back({{1e20f, 0, 1e20f}, {2e20f, 10, 2e20f}, 1});
    engine->EndWorld();
    StartLevel(std::move(level));
    host::WalkingMap map(*engine, {0, 0, 0});
    EXPECT_TRUE(vectors::IsFinite(map.NextStep({0, 0, 0}, {1e20f, 0, 1e20f})));
}

TEST_F(Movement, PlayersDontWalkThroughBars) {
    host::Level level = Room();
    level.boxes.clear();
    // Bars 10 wide with gaps of 50 between them, in place of the wall.
    for (float z = -1000; z < 1000; z += 60) level.boxes.push_back({{500, 0, z}, {510, 130, z + 10}, 1});
    engine->EndWorld();
    StartLevel(std::move(level));
    host::WalkingMap map(*engine, {0, 0, 0});
    // The starting points cover 60 units, a whole bar and gap, so each position relative to the
    // bars is tried. The step must end before the bars at x = 500.
    for (float z = 0; z < 60; ++z) EXPECT_LT(map.NextStep({460, 0, z}, {560, 0, z + 10}).x, 500) << z;
}

TEST_F(Movement, RaysMeetTheNearestThatStopsThem) {
    const HOBJECT glass = Make(Body("glass", {200, 100, 0}, 0), {10, 50, 50});
    const HOBJECT door = Make(Body("door", {300, 100, 0}), {10, 50, 50});
    const LTVector eye{0, 100, 0}, goal{900, 100, 0};
    const auto cast = [&](std::uint32_t flags, const ObjectFilter& stops = {}) {
        // A miss becomes an empty hit, which fails the comparisons below instead of reading an
        // empty optional.
        return server.CastSegment(eye, goal, flags, stops).value_or(CastHit{});
    };
    EXPECT_EQ(cast(kCastObjects).object, glass);
    EXPECT_EQ(cast(kCastObjects | kCastIgnoreNonSolid).object, door);
    EXPECT_EQ(cast(kCastObjects | kCastIgnoreNonSolid).point, (LTVector{290, 100, 0}));
    // The door reaches from 290 to 310, and this flag asks for the side where the ray leaves it.
    EXPECT_EQ(cast(kCastObjects | kCastIgnoreNonSolid | kCastFarSide).point, (LTVector{310, 100, 0}));
    const CastHit wall = cast(0);
    EXPECT_TRUE(server.Physics()->IsWorldObject(wall.object));
    EXPECT_EQ(wall.surface, 7u);
    EXPECT_EQ(wall.normal, (LTVector{-1, 0, 0}));

    std::vector<HOBJECT> asked;
    const auto pass = [&](HOBJECT object) {
        asked.push_back(object);
        // There are far fewer than 10 objects, so the filter refuses everything, and the ray goes
        // on to the next. The search inside must not disturb the one that is under way.
        return server.ObjectsInSphere({}, 100, 0).size() > 10;  // the filter may search as well
    };
    EXPECT_FALSE(server.CastSegment(goal, eye, kCastObjects, pass));
    // Seen from the goal, the nearest comes first. The level is offered to the filter as well.
    EXPECT_EQ(asked, (std::vector<HOBJECT>{wall.object, door, glass}));

    EXPECT_EQ(server.CastRay({200, 100, 0}, {0, -1, 0}, kCastObjects)->surface, 3u);       // not what it starts in
    EXPECT_EQ(server.CastRay({200, -10, 0}, {0, 1, 0}, 0)->normal, (LTVector{0, -1, 0}));  // from below
    EXPECT_FALSE(server.CastRay({0, 100, 0}, {0, 1, 0}, kCastObjects));
    // A direction that is no number must give no hit.
    EXPECT_FALSE(server.CastRay({0, 100, 0}, {0, std::nanf(""), 0}, kCastObjects));
}

TEST_F(Movement, SearchesFindWhatAWalkThroughAllObjectsFinds) {
    std::mt19937 random(3);
    // The vectors below use braces, which evaluate from left to right. With the fixed seed, the
    // numbers come in the same order each time.
    const auto within = [&](float reach) { return std::uniform_real_distribution<float>(-reach, reach)(random); };
    struct Placed {
        HOBJECT handle;
        LTVector position, dims;
    };
    std::vector<Placed> all;
    for (int i = 0; i < 300; ++i) {
        const LTVector dims{std::abs(within(80)), std::abs(within(80)), std::abs(within(80))};
        const HOBJECT object = Make(Body("x", {}, kFlagSolid), dims);
        server.Common()->SetFlags(object, FlagWord::Kind, i % 2 ? kKindMonster : kKindPlayer, ~0u);
        all.push_back({object, {within(1500), within(300), within(1500)}, dims});  // some lie outside the level
        // Objects are made at the origin and moved afterwards, so the searches have to keep up
        // with SetPosition.
        server.SetPosition(object, all.back().position);
    }
    for (int i = 0; i < 200; ++i) {
        const LTVector centre{within(1500), within(300), within(1500)};
        const LTVector end{within(1500), within(300), within(1500)};
        const float radius = std::abs(within(500));
        std::vector<HOBJECT> near;
        std::optional<float> nearest;
        for (const Placed& one : all) {
            const auto gap = [&](float LTVector::*axis) {
                // How far the centre lies outside the box along one axis, and 0 within it: for a
                // centre at 100 and a box at 40 with half size 25 it is 60 - 25 = 35.
                return std::max(std::abs(centre.*axis - one.position.*axis) - one.dims.*axis, 0.0f);
            };
            const float distance = std::hypot(gap(&LTVector::x), gap(&LTVector::y), gap(&LTVector::z));
            if (distance <= radius && server.Common()->Flags(one.handle, FlagWord::Kind) == kKindMonster) {
                near.push_back(one.handle);
            }
            const auto meeting = host::MeetBox(centre, {end.x - centre.x, end.y - centre.y, end.z - centre.z},
                                               vectors::Box::Around(one.position, one.dims));
            // enter is a fraction of the way from centre to end, so 2 is greater than any real
            // meeting.
            if (meeting) nearest = std::min(nearest.value_or(2), meeting->enter);
        }
        // The lists are compared with their order, so the search must return objects in the order
        // they were made.
        EXPECT_EQ(server.ObjectsInSphere(centre, radius, kFindMonsters), near);
        // The filter lets rays through the level, because the plain walk above knows only the
        // objects.
        const auto hit = server.CastSegment(centre, end, kCastObjects,
                                            [&](HOBJECT object) { return !server.Physics()->IsWorldObject(object); });
        // Stops the test on a difference, because nearest is read below whenever there is a hit.
        ASSERT_EQ(hit.has_value(), nearest.has_value());
        if (hit) {
            EXPECT_NEAR(hit->point.x, centre.x + (end.x - centre.x) * *nearest, 0.1f);
        }
    }
}

}  // namespace
