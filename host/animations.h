// The trackers of models: which animation each plays, and the keys that it reaches.
#pragma once

#include "host/game_object.h"
#include "host/module_calls.h"

namespace host {

class ObjectStore;
struct ModelAnimation;

/// Null when the object's model has no such animation.
const ModelAnimation* FindAnimation(const GameObject& object, int animation);

class Animations {
public:
    Animations(const MatchClock& clock, ModuleCalls& calls, ObjectStore& objects)
        : m_Clock(clock), m_Calls(calls), m_Objects(objects) {}

    void AddTracker(GameObject& object, std::uint8_t number);
    void Play(GameObject& object, std::uint8_t number, int animation, bool looping, float rate);
    void SetRate(GameObject& object, std::uint8_t number, float rate);
    ILTModel::Playing NowPlaying(const GameObject& object, std::uint8_t number) const;

    void RunFrame();  ///< tells the objects of their keys

private:
    double PositionOf(const GameObject& object, const Tracker& tracker) const;  ///< milliseconds, without the loops
    bool CollectKeys(GameObject& object, std::vector<std::string>& keys);

    const MatchClock& m_Clock;
    ModuleCalls& m_Calls;
    ObjectStore& m_Objects;
    std::vector<HOBJECT> m_Playing;  ///< those that may reach a key
    std::vector<std::string> m_Keys;  ///< of the object whose turn it is: steps take no memory
};

}  // namespace host
