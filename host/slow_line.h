// The way from the players' clients to the server. What somebody says can take its time, now more and now less, but
// comes in the order in which he has said it: after a pause much arrives at once.
#pragma once

#include "engine/message.h"
#include "engine/types.h"

#include <deque>
#include <map>
#include <random>

class HeadlessEngine;

namespace host {

class SlowLine {
public:
    SlowLine() = default;  ///< one that takes no time
    SlowLine(int least, int most, unsigned seed = 1) : m_nLeast(least), m_nMost(most), m_Random(seed) {}  // ms

    void Send(HeadlessEngine& engine, HCLIENT client, const MessageWriter& message);
    void Deliver(HeadlessEngine& engine, float seconds);  ///< what has arrived since the last time

private:
    struct Letter {
        double arrival = 0;
        MessageWriter message;
    };

    struct Way {
        std::deque<Letter> letters;
        double delay = 0;  ///< seconds
        double nextDelay = 0;
    };

    double Draw(int least, int most);  ///< seconds

    int m_nLeast = 0, m_nMost = 0;
    std::mt19937 m_Random;  ///< of its own: with another line the players still draw the same
    double m_fTime = 0;
    std::map<HCLIENT, Way> m_Ways;
};

}  // namespace host
