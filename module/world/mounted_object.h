// Weapons that are mounted in a level.
#pragma once

#include "engine/object.h"

#include <cstdint>
#include <span>

class CWeapon;

class CMountedObject : public BaseClass {
public:
    std::uint8_t GetUser() const;  ///< the player's slot, kNoPlayer for nobody
    CWeapon* GetWeapon() const;    ///< may be null
    int GetMountedType() const;    ///< its row in host table 48
    bool IsWithinReach(const LTVector& point) const;
};

class CMountedObjectMgr {
public:
    static CMountedObjectMgr& GetInstance();

    std::span<CMountedObject* const> GetMounts() const;

    void Clear();                     ///< before a world starts
    void SendInitTo(HCLIENT client);  ///< the disabled mounts, to a client that starts
};
