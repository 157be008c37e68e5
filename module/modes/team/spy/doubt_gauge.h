// How much the others doubt a spy. It grows while he is near them or holds his knife, and when he shoots or strikes;
// when it is full, he is exposed.
#pragma once

#include <cstdint>

class SpyPlayerCtrlr;

namespace Spy {

enum class DoubtEvent { GunShot, GunKnife, Knife, KnifeBigShot };

class SpyDoubtCtrlr {
public:
    explicit SpyDoubtCtrlr(SpyPlayerCtrlr& owner);  ///< reads its script anew

    void SetActive(bool active) { m_bActive = active; }  ///< it moves and is told only then
    void Update(float seconds);
    void OnDoubtEvent(DoubtEvent event);

private:
    void Add(float amount);  ///< may expose the owner
    float MeasureCompany(float seconds);
    bool HoldsMelee() const;

    SpyPlayerCtrlr& m_Owner;
    bool m_bActive = false;
    float m_fGainFactor = 1;  ///< an achievement makes it less
    float m_fGauge = 0;       ///< 0 to 100
    float m_fSendTimer = 0;   ///< seconds since the last notice
    std::uint64_t m_nReasons = 0;
};

}  // namespace Spy
