// Weapons that are mounted in a level.
#pragma once

#include "engine/object.h"

#include <cstddef>
#include <cstdint>
#include <span>

class CWeapon;

class CMountedObject : public BaseClass {
public:
    CMountedObject();
    ~CMountedObject() override;

    virtual void SendInit(HCLIENT client);  ///< what a client must know of it; null: all

    std::uint8_t GetUser() const;  ///< the player's slot, kNoPlayer for nobody
    CWeapon* GetWeapon() const;    ///< may be null
    int GetMountedType() const;    ///< its row in host table 48
    bool IsWithinReach(const LTVector& point) const;
};

class CMountedObjectMgr {
public:
    static CMountedObjectMgr& GetInstance();

    std::span<CMountedObject* const> GetMounts() const;
    CMountedObject* GetMount(std::size_t index) const {  ///< null for a bad index
        const std::span mounts = GetMounts();
        return index < mounts.size() ? mounts[index] : nullptr;
    }

    void Clear();                     ///< before a world starts
    void SendInitTo(HCLIENT client);  ///< the disabled mounts, to a client that starts
};
