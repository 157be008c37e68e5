#include "host/animations.h"

#include "host/model_file.h"
#include "host/object_store.h"

#include <cmath>

namespace host {

namespace {

constexpr float kMostRate = 100;  // far above real ones; without a limit a loop could have no end

template <class Object>
auto* FindTracker(Object& object, std::uint8_t number) {
    const auto found = std::find_if(object.trackers.begin(), object.trackers.end(),
                                    [=](const Tracker& tracker) { return tracker.number == number; });
    return found != object.trackers.end() ? &*found : nullptr;
}

}  // namespace

const ModelAnimation* FindAnimation(const GameObject& object, int animation) {
    const auto index = static_cast<std::size_t>(animation);  // -1 is beyond every list
    return object.model && index < object.model->animations.size() ? &object.model->animations[index] : nullptr;
}

void Animations::AddTracker(GameObject& object, std::uint8_t number) {
    if (!FindTracker(object, number)) object.trackers.push_back({number});
}

void Animations::Play(GameObject& object, std::uint8_t number, int animation, bool looping, float rate) {
    Tracker* const tracker = FindTracker(object, number);
    if (!tracker) return;
    *tracker = {number, animation, looping, rate > 0 ? std::min(rate, kMostRate) : tracker->rate, m_Clock.now};
    const ModelAnimation* const playing = FindAnimation(object, tracker->animation);
    if (!playing) {
        tracker->animation = -1;
    } else if (!playing->keys.empty() &&
               std::find(m_Playing.begin(), m_Playing.end(), object.handle) == m_Playing.end()) {
        m_Playing.push_back(object.handle);
    }
}

void Animations::SetRate(GameObject& object, std::uint8_t number, float rate) {
    Tracker* const tracker = FindTracker(object, number);
    if (!tracker || !(rate >= 0)) return;
    tracker->position = PositionOf(object, *tracker);
    tracker->since = m_Clock.now;
    tracker->rate = std::min(rate, kMostRate);
}

double Animations::PositionOf(const GameObject& object, const Tracker& tracker) const {
    const ModelAnimation* const animation = FindAnimation(object, tracker.animation);
    if (!animation) return 0;
    const double position = tracker.position + (m_Clock.now - tracker.since) * 1000 * static_cast<double>(tracker.rate);
    return tracker.looping ? position : std::min<double>(position, animation->length);
}

ILTModel::Playing Animations::NowPlaying(const GameObject& object, std::uint8_t number) const {
    const Tracker* const tracker = FindTracker(object, number);
    const ModelAnimation* const animation = tracker ? FindAnimation(object, tracker->animation) : nullptr;
    if (!animation) return {};
    double position = PositionOf(object, *tracker) + 0.001;
    if (tracker->looping) position = std::fmod(position, animation->length);
    return {tracker->animation, static_cast<std::uint32_t>(position), animation->length};
}

bool Animations::CollectKeys(GameObject& object, std::vector<std::string>& keys) {
    bool goesOn = false;
    for (Tracker& tracker : object.trackers) {
        const ModelAnimation* const animation = FindAnimation(object, tracker.animation);
        if (!animation || animation->keys.empty()) continue;
        const double position = PositionOf(object, tracker);
        const double length = animation->length;
        // Round by round, when it plays in a loop; after a long pause only the newest one.
        const double firstRound =
            std::max(std::floor(std::max(tracker.keysUpTo, 0.0) / length), std::floor(position / length) - 1);
        for (double round = firstRound; round * length <= position; ++round) {
            for (const ModelKey& key : animation->keys) {
                const double time = round * length + key.time;
                if (time > tracker.keysUpTo && time <= position) keys.push_back(key.name);
            }
            if (!tracker.looping) break;
        }
        tracker.keysUpTo = position;
        goesOn = goesOn || tracker.looping || position < length;
    }
    return goesOn;
}

void Animations::RunFrame() {
    const std::vector<HOBJECT> playing = std::exchange(m_Playing, {});
    m_Playing.reserve(playing.capacity());  // now, so that the module's calls take no memory
    for (const HOBJECT handle : playing) {
        GameObject* const object = m_Objects.Find(handle);
        if (!object) continue;
        m_Keys.clear();
        if (CollectKeys(*object, m_Keys)) m_Playing.push_back(handle);
        if (m_Keys.empty()) continue;
        m_Calls.Run([&] { object->instance->EngineMessageFn(EngineMessage::ModelKeys, &m_Keys, 0); });
    }
}

}  // namespace host
