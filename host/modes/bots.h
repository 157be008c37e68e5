// Players fight bots that the server drives beside each other. The server also works out what grenades do, once a
// client has said where one went off.
#pragma once

#include "host/mode_play.h"

#include <cstdint>

namespace host {

class Bots : public ModePlay {
public:
    using ModePlay::ModePlay;

    void HearEverybody(std::uint32_t number, MessageReader message) override;
    void Explode(const LTVector& place, std::uint16_t weapon, std::uint8_t thrower) override;

private:
    std::uint32_t m_nGrenades = 0;  ///< that have gone off
};

}  // namespace host
