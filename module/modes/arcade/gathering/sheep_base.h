// What lies in the level and follows whoever picks it up: sheep, and the coins of the coin mode.
#pragma once

#include "shell/numbers.h"
#include "shell/object_list.h"
#include "world/level_object.h"

#include <cstdint>
#include <vector>

class CSheepBase;
struct DamageStruct;

/// Players of both modes have this as a base.
class SheepCarrier {
public:
    virtual ~SheepCarrier() = default;

    /// It has joined the chain. `isFirstTake`: it had no carrier before.
    virtual void OnFollowerAdded(CSheepBase& sheep, bool isFirstTake) = 0;

    /// In the order in which they came. What happens to one may change the chain: this is a copy.
    std::vector<CSheepBase*> GetCarried() const;
    CSheepBase* FindCarriedKind(int kind) const;            ///< the first one; null for none
    CSheepBase* FindBefore(const CSheepBase& sheep) const;  ///< the one that it follows; null: the carrier himself

private:
    friend CSheepBase;

    std::vector<HOBJECT> m_Chain;  ///< some may be gone
};

/// `LevelList<CSheepBase>` keeps all that there are.
class CSheepBase : public LevelObject {
public:
    virtual int GetKind() const = 0;
    virtual void ReadTuning() {}                     ///< of its kind, once
    virtual void OnTaken() {}                        ///< by the carrier that it has now
    virtual void OnReleased() {}                     ///< while it still has him
    virtual void ModifyDamage(DamageStruct& hit) {}  ///< that its carrier takes

    /// It leaves the chain that it is in and joins that of the new carrier. Null: it stays where it is, free. False for
    /// somebody who can't have any.
    bool SetOwner(HOBJECT carrier);
    HOBJECT GetOwner() const { return m_hCarrier; }
    std::uint8_t GetOwnerSlot() const { return m_nCarrier; }
    bool IsFree() const { return !m_hCarrier; }

    LTVector m_vSpawnPosition;    ///< where it lay last
    LTVector m_vCurrentPosition;  ///< where it is on its carrier's heels
    int m_nPoint = -1;            ///< of CSheepRespawnPoint; -1 for none
    int m_nPointsPerSecond = 0;
    int m_nTakeBonus = 0;

protected:
    void OnAllObjectsCreated() override;
    void OnUpdate() override;

private:
    void Follow();

    HOBJECT m_hCarrier;
    std::uint8_t m_nCarrier = kNoPlayer;
    LevelList<CSheepBase>::Entry m_Entry{*this};
};

CSheepBase* FindSheep(HOBJECT object);  ///< null for anything else

// Messages of both modes. A null client: to everybody.

void SendSheepCreate(const CSheepBase& sheep, HCLIENT client);
void SendSheepDelete(const std::vector<HOBJECT>& sheep, HCLIENT client);
