// Until its object is destroyed, everything that jumps is an offence.
#pragma once

#include "cheat/options.h"

#include <utility>

class StrictWarps {
public:
    StrictWarps() {
        m_Option.m_bActive = m_Option.m_bKickUser = true;
        m_Option.m_nCode = 20;
        m_Option.m_fMaxDistDiff = 300;
    }
    ~StrictWarps() { m_Option = m_Before; }

private:
    CEscapeWarpOption& m_Option = GetCheckOption<CEscapeWarpOption>();
    const CEscapeWarpOption m_Before = std::exchange(m_Option, {});
};
