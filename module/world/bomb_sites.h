// Where a bomb may be planted, and where ammunition is refilled.
#pragma once

#include "engine/object.h"

#include <array>
#include <cstdint>

class CBombSites {
public:
    static constexpr int kMaxSites = 5;
    static constexpr std::uint16_t kNoSite = 0xFFFF;

    static CBombSites& GetInstance();

    void Clear();  ///< before a world starts
    bool SetSite(int index, HOBJECT object, const LTVector& halfExtents);
    void FillDefaultSites();
    bool GetSitePosition(int index, LTVector& position) const;
    std::uint16_t FindSiteAt(const LTVector& point) const;  ///< kNoSite for none
    int GetNearestSiteIndex(const LTVector& point) const;
    void SendToClient(HCLIENT client);

    struct Site {
        HOBJECT m_hObject;  ///< null while it is not in use
        LTVector m_vDims;
        LTVector m_vPosition;
    };

    std::array<Site, kMaxSites> m_Sites;
    int m_nCount = 0;  ///< sites that the clients hear of
};

/// The round manager has a list of them, which they enter by themselves.
class AmmoSupplySite : public BaseClass {
public:
    AmmoSupplySite();
    ~AmmoSupplySite() override;
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override;

    bool IsInside(HOBJECT object) const;  ///< nobody is while it is off
    void SetActive(bool on) { m_bActive = on; }
    int GetIndex() const { return m_nIndex; }

private:
    enum class Shape { Sphere, Box };

    Shape m_nShape = Shape::Sphere;
    LTVector m_vDims;
    LTVector m_vPosition;
    int m_nIndex = 0;
    bool m_bActive = true;
};
