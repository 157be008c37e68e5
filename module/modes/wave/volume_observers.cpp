/*
 * Holds plain pointers to volumes by key and tells each of them when an object leaves the world.
 */
#include "modes/wave/volume_observers.h"

VolumeObserver::~VolumeObserver() {
    // Looks for the pointer, not the key: the derived part is already gone, and GetKey would
    // answer the base's 0.
    std::erase_if(VolumeObserverRegistry::GetInstance().m_Observers,
                  [this](const auto& entry) { return entry.second == this; });
}

VolumeObserverRegistry& VolumeObserverRegistry::GetInstance() {
    static VolumeObserverRegistry registry;
    return registry;
}

void VolumeObserverRegistry::Register(VolumeObserver& observer) { m_Observers.emplace(observer.GetKey(), &observer); }

void VolumeObserverRegistry::Unregister(const VolumeObserver& observer) { m_Observers.erase(observer.GetKey()); }

void VolumeObserverRegistry::NotifyObjectRemoved(HOBJECT object) {
    for (const auto& [key, observer] : std::map(m_Observers))  // one that is told may leave
        if (m_Observers.contains(key)) observer->OnObjectRemoved(object);
}
