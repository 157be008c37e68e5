// Cocoons lie on the monsters' way. After a while, or at once when somebody is near, something hatches. Who kills one
// before may have a crawler after him.
#pragma once

#include "modes/defence/controller.h"
#include "modes/defence/server_object.h"
#include "shell/timers.h"

#include <array>

struct CocoonLife {
    TimeController m_HatchTimer;
    bool m_bHasLookedAround = false;  ///< only once: who comes later doesn't matter
};

class Cocoon : public WithLife<AI2ServerObject, CocoonLife> {
public:
    Cocoon() { m_strTypeName = "Cocoon"; }
    std::unique_ptr<AIObjectController> CreateController() override;
    void LoadKindRecord() override;
    void OnSpawn(const LTVector& position, const LTRotation& rotation, int team) override;
    void OnUpdate(float seconds) override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;

protected:
    virtual bool AreHatchlingsCounted() const { return true; }  ///< as monsters of the round

private:
    bool IsAnybodyNear();
    void Hatch();
    const char* PickHatchling() const;  ///< null for none

    std::array<int, 4> m_anPercent{};  ///< of each hatchling
    int m_nCrawlerPercent = 0;
    std::uint32_t m_nDelay = 0;  ///< ms
    float m_fCharacterRadius = 0, m_fWeaponRadius = 0;
};
