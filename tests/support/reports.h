// What a test's server has reported to the hosting application.
#pragma once

#include "host/headless_engine.h"

#include <vector>

inline constexpr std::uint32_t kLeaverReport = 11;

/// All with that number since the log was cleared, each the image of a record.
template <class Image>
std::vector<Image> ReadReports(const HeadlessEngine& engine, std::uint32_t number) {
    std::vector<Image> reports;
    for (const SentMessage& message : engine.sent.messages) {
        MessageReader reader = message.Reader();
        if (message.to == SentMessage::To::ServerApp && reader.ReadBits(8) == number)
            reader.ReadRaw(&reports.emplace_back(), sizeof(Image) * 8);
    }
    return reports;
}
