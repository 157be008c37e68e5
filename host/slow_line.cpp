/*
 * Holds each client's messages back for a drawn time before the engine gets them. Send puts them
 * into the client's queue, and Deliver, which alone moves the clock on, takes out what is due.
 * With a longest delay of 0 they go straight to the engine.
 */
#include "host/slow_line.h"

#include "host/headless_engine.h"

#include <algorithm>
#include <utility>

namespace host {

constexpr int kLongestSteadyTime = 1000;  // ms

double SlowLine::Draw(int least, int most) {
    return (least + static_cast<int>(m_Random() % static_cast<unsigned>(most - least + 1))) / 1000.0;
}

void SlowLine::Send(HeadlessEngine& engine, HCLIENT client, const MessageWriter& message) {
    if (m_nMost == 0) return engine.ReceiveFromClient(client, message);
    Way& way = m_Ways[client];
    if (m_fTime >= way.nextDelay) {
        way.delay = Draw(m_nLeast, m_nMost);
        way.nextDelay = m_fTime + Draw(0, kLongestSteadyTime);
    }
    const double arrival = m_fTime + way.delay;
    // Keeps the order when the delay drops: a message sent at 1.0 with delay 0.3 arrives at 1.3,
    // and one sent at 1.1 with 0.05 waits until 1.3 too.
    way.letters.push_back({way.letters.empty() ? arrival : std::max(arrival, way.letters.back().arrival), message});
}

void SlowLine::Deliver(HeadlessEngine& engine, float seconds) {
    m_fTime += seconds;
    std::erase_if(m_Ways, [&](const auto& way) { return !engine.IsConnected(way.first); });
    for (auto& [client, way] : m_Ways) {
        while (!way.letters.empty() && way.letters.front().arrival <= m_fTime) {
            const Letter letter = std::move(way.letters.front());
            way.letters.pop_front();
            engine.ReceiveFromClient(client, letter.message);
        }
    }
}

}  // namespace host
