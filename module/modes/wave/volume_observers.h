// Volumes that keep lists of who is inside, and have to forget what is taken out of the world.
#pragma once

#include "engine/types.h"

#include <cstdint>
#include <map>

class VolumeObserver {
public:
    virtual ~VolumeObserver();  ///< leaves the registry

    virtual void OnObjectRemoved(HOBJECT object) {}
    virtual std::uint32_t GetKey() const { return 0; }
};

class VolumeObserverRegistry {
public:
    static VolumeObserverRegistry& GetInstance();

    void Register(VolumeObserver& observer);  ///< the first one with its key stays
    void Unregister(const VolumeObserver& observer);
    void NotifyObjectRemoved(HOBJECT object);

private:
    friend VolumeObserver;
    std::map<std::uint32_t, VolumeObserver*> m_Observers;
};
