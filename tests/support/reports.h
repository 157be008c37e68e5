// What a test's server has reported to the hosting application.
#pragma once

#include "host/headless_engine.h"
#include "protocol/server_app.h"

#include <algorithm>
#include <vector>

inline bool IsNotice(const SentMessage& message, AppNotice notice) {
    return message.to == SentMessage::To::ServerApp &&
           message.Reader().ReadBits(8) == static_cast<std::uint32_t>(notice);
}

/// Since the log was cleared.
inline std::size_t CountNotices(const HeadlessEngine& engine, AppNotice notice) {
    const auto isMeant = [=](const SentMessage& message) { return IsNotice(message, notice); };
    return static_cast<std::size_t>(std::ranges::count_if(engine.sent.messages, isMeant));
}

/// All of a kind since the log was cleared, each the image of a record.
template <class Image>
std::vector<Image> ReadReports(const HeadlessEngine& engine, AppNotice notice) {
    std::vector<Image> reports;
    for (const SentMessage& message : engine.sent.messages) {
        if (!IsNotice(message, notice)) continue;
        MessageReader reader = message.Reader();
        reader.ReadBits(8);
        reader.ReadRaw(&reports.emplace_back(), sizeof(Image) * 8);
    }
    return reports;
}
