// How bodies move that the engine drives, and who hears of a touch.
#include "host/bodies.h"
#include "host/object_store.h"

#include <boost/container/small_vector.hpp>

using namespace vectors;

namespace host {

namespace {

constexpr float kContact = 0.5f;    // cm between a body and the ground that still carries it
constexpr int kMostCollisions = 4;  // of a body in one frame

}  // namespace

// Moves the driven bodies first and reports the overlaps of placed ones afterwards, when the
// others stand where this frame leaves them. Both lists are swapped out before the loops, so what
// the module's touch calls add goes into the new lists and waits for the next frame.
void Bodies::RunFrame() {
    const std::vector<HOBJECT> placed = std::exchange(m_Placed, {});
    const std::vector<HOBJECT> driven = std::exchange(m_Driven, {});
    m_Placed.reserve(placed.capacity());  // now, so that the module's calls take no memory
    m_Driven.reserve(driven.capacity());
    for (const HOBJECT handle : driven) {
        GameObject* const object = m_Objects.Find(handle);
        if (!object) continue;
        if (object->velocity == LTVector{} && !object->Has(kFlagGravity)) {
            // With neither velocity nor gravity the body drops out of the list. One that is
            // inactive, a client's or at rest stays in it and is looked at again next frame.
            object->isDriven = false;
            continue;
        }
        m_Driven.push_back(handle);
        if (object->active && !object->isClient && !IsAtRest(*object)) Move(*object);
    }
    for (const HOBJECT handle : placed) {
        if (GameObject* const object = m_Objects.Find(handle)) {
            // Cleared only now, because IsAtRest and Move above ask for it, and before the report,
            // so that a mark set by a touch call survives.
            object->isPlaced = false;
            ReportOverlaps(handle, true);
        }
    }
}

// Spares a body the search for ground while nothing has changed. It holds only as long as the
// ground still exists and has the bodyChanges noted when the body came to rest; otherwise Move
// looks again.
bool Bodies::IsAtRest(GameObject& object) {
    if (!object.restsOn || object.velocity != LTVector{} || object.isPlaced) return false;
    const GameObject* const ground = m_Objects.Find(object.restsOn);
    return ground && ground->bodyChanges == object.restsOnChanges;
}

void Bodies::Move(GameObject& object) {
    const HOBJECT handle = object.handle;
    const float seconds = m_Clock.frameSeconds;
    object.restsOn = {};
    if (object.Has(kFlagGravity)) {
        const float pull = Length(globalForce) * seconds;
        // Whatever rises faster than one frame of gravity can stop isn't held by the ground, or a
        // jump would end where it begins.
        const HOBJECT ground = object.velocity.y < pull ? GroundBelow(object, 0, kContact) : HOBJECT{};
        if (!ground) {
            // Whoever places an object in every frame carries it.
            if (!object.isPlaced) object.velocity = object.velocity + globalForce * seconds;
        } else {
            // The ground takes the fall, and rubbing on it the rest.
            object.velocity.y = 0;
            // Rubbing takes as much speed as gravity gives in a frame. With a pull of 100, a speed
            // of 300 is scaled by 1 - 100 / 300 to 200, then to 100, and then becomes exactly
            // zero, which the test for rest needs.
            const float speed = Length(object.velocity);
            object.velocity = speed <= pull ? LTVector{} : object.velocity * (1 - pull / speed);
            if (object.velocity == LTVector{}) {
                object.restsOn = ground;
                object.restsOnChanges = m_Objects.Find(ground)->bodyChanges;
                return;
            }
        }
    }
    MoveAlong(handle);
    // Looked up again by handle, since touches in MoveAlong may have removed the object. A placed
    // one is left to RunFrame, which reports its overlaps with solid objects too.
    const GameObject* const still = m_Objects.Find(handle);
    if (still && !still->isPlaced) ReportOverlaps(handle, false);
}

// Goes up to the first obstacle, reports the touch, takes away the speed into it and spends the
// remaining time on what velocity is left, so a body slides along walls. After kMostCollisions the
// rest of the frame's way is dropped. The object is fetched anew in each round because a touch may
// remove, stop or deactivate it.
void Bodies::MoveAlong(HOBJECT handle) {
    float seconds = m_Clock.frameSeconds;
    for (int collisions = 0; collisions < kMostCollisions && seconds > 0; ++collisions) {
        GameObject* const object = m_Objects.Find(handle);
        if (!object || !object->active || object->velocity == LTVector{}) return;
        const LTVector way = object->velocity * seconds;
        const auto obstacle = Sweep(*object, object->position, way);
        if (!obstacle) {
            if (IsFinite(object->position + way)) object->position = object->position + way;
            Update(*object);
            return;
        }
        // The small step along the normal keeps the body off the surface, so that the next sweep
        // doesn't start in contact with it.
        object->position = object->position + way * obstacle->time + obstacle->normal * kSkin;
        Update(*object);
        // The obstacle's time is a share of the way: hit at 0.25 of 0.1 seconds, 0.075 seconds are
        // left.
        seconds *= 1 - obstacle->time;

        // The speed straight into the obstacle. A velocity of (100, -50, 0) on a floor with the
        // normal (0, 1, 0) gives 50 and a stopVelocity of (0, 50, 0), which leaves (100, 0, 0).
        const float speed = -Dot(object->velocity, obstacle->normal);
        const float force = speed * object->mass;
        Contact contact{obstacle->object, obstacle->normal, obstacle->normal * speed};
        Contact others{handle, -obstacle->normal, {}};
        ReportTouch(handle, contact, force);
        ReportTouch(obstacle->object, others, force);
        // Added after both touches, to the velocity that they have left. The receiver gets the
        // contact itself, so a stopVelocity that it changes counts here.
        if (GameObject* const still = m_Objects.Find(handle)) still->velocity = still->velocity + contact.stopVelocity;
    }
}

void Bodies::ReportTouch(HOBJECT receiver, Contact& contact, float force) {
    GameObject* const object = m_Objects.Find(receiver);
    if (!object || !object->instance || !object->active || !object->Has(kFlagTouch)) return;
    m_Calls.Run([&] { object->instance->EngineMessageFn(EngineMessage::Touch, &contact, force); });
}

void Bodies::ReportOverlaps(HOBJECT handle, bool alsoSolid) {
    GameObject& object = *m_Objects.Find(handle);
    if (!object.HasBody()) return;
    // Marks the object as done for this frame. When two overlapping objects both get a report, the
    // second one skips the first, and the pair hears of the touch once.
    object.touchedInFrame = m_Clock.frame;
    const Box box = Box::Around(object.position, object.dims);
    boost::container::small_vector<Contact, 16> contacts;  // collected first: touches move and remove objects
    if (alsoSolid && object.Has(kFlagTouch)) {
        if (const auto normal = m_Level.Touch(box)) contacts.push_back({m_hWorld, *normal, {}});
    }
    for (const std::uint32_t body : m_Grid.InBox(box)) {
        const GameObject& other = *m_ByNumber[body];
        if (&other == &object || !other.HasBody() || other.touchedInFrame == m_Clock.frame) continue;
        if (!object.Has(kFlagTouch) && !other.Has(kFlagTouch)) continue;
        if (!alsoSolid && other.Has(kFlagSolid)) continue;  // it has stopped the object, or is only beside it
        contacts.push_back({other.handle, ContactNormal(box, Box::Around(other.position, other.dims)), {}});
    }
    // In order of handles, so that the order of the calls doesn't depend on how the grid lists its
    // bodies.
    std::sort(contacts.begin(), contacts.end(), [](const Contact& a, const Contact& b) { return a.object < b.object; });
    for (Contact& contact : contacts) {
        Contact others{handle, -contact.normal, {}};
        const HOBJECT other = contact.object;
        // Asked before both calls, since the first touch may already remove either of the two.
        if (m_Objects.Find(handle) && m_Objects.Find(other)) ReportTouch(handle, contact, 0);
        if (m_Objects.Find(handle) && m_Objects.Find(other)) ReportTouch(other, others, 0);
    }
}

}  // namespace host
