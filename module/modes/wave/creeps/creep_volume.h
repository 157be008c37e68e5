// The places of a level where creeps land. A team wins the creep by standing there.
#pragma once

#include "world/volume.h"

#include <cstdint>
#include <string>

/// What a level designer can ask for (kCreepWeapons).
enum CreepWeapon : int {
    kCreepUnknown = -1,
    kCreepMortar,
    kCreepBuff,
    kCreepArmor,
    kCreepLaptop,
    kCreepMedical,
    kCreepRandom,
};

class CCReepVolume : public WaveVolume {
public:
    enum State : std::int32_t { kInactive, kActive, kCaptured };
    static constexpr int kNoCaptor = -1;

    void SetActive(bool on);
    void SetLinkedActive(bool on);  ///< the weapon that belongs to the volume
    void SetLinkedState(bool on, int team);
    void SetCaptured(int team);
    virtual void OnScoreEnd() {}

    LTVector GetPosition() const;

    int m_nWeaponType = kCreepUnknown;
    bool m_bTowerDestroyed = true;  ///< false while its tower stands: no creep comes
    std::int32_t m_nState = kInactive;
    std::int32_t m_nTeam = kNoCaptor;  ///< that has captured it
    std::int32_t m_nKind = 0;          ///< of its creep

    // For the engine and the base class.

    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override;
    void ReadProp(ObjectCreateInfo& info) override;
    void OnAllObjectsCreated() override;
    bool CanEnter(HOBJECT object) override;
    bool KeepInside(HOBJECT object) override;
    void OnEnter(HOBJECT object, float force) override;
    void OnLeave(HOBJECT object) override;

protected:
    virtual void OnActivated();

    std::string m_LinkedName;
    HOBJECT m_hLinked;

private:
    void RenewCreateMessage() const;

    bool m_bActive = false;  ///< takes characters in
};

/// Its weapon is a mortar.
class CMortarCreepVolume : public CCReepVolume {
public:
    void OnScoreEnd() override;
    void ReadProp(ObjectCreateInfo& info) override;

protected:
    void OnActivated() override {}
};
