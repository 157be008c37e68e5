// Players fight bots that the server drives beside each other. The server also works out what grenades do, once a
// client has said where one went off.
#pragma once

#include "host/mode_play.h"

#include <cstdint>

namespace host {

class Bots {
public:
    explicit Bots(Playground& ground) : m_Ground(ground) {}

    void HearEverybody(std::uint32_t number, MessageReader message);
    void Explode(const LTVector& place, std::uint16_t weapon, std::uint8_t thrower);

private:
    Playground& m_Ground;
    std::uint32_t m_nGrenades = 0;  ///< that have gone off
};

template <class Mode>
class WithBots : public Mode {
public:
    explicit WithBots(Playground& ground) : Mode(ground), m_Bots(ground) {}

    void HearEverybody(std::uint32_t number, MessageReader message) override {
        m_Bots.HearEverybody(number, message);
        Mode::HearEverybody(number, message);
    }
    void Explode(const LTVector& place, std::uint16_t weapon, std::uint8_t thrower) override {
        m_Bots.Explode(place, weapon, thrower);
    }

private:
    Bots m_Bots;
};

}  // namespace host
