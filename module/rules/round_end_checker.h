// The conditions that end a round. The round manager runs them after everything that may end one. A condition that
// finds the round over ends it before it answers.
#pragma once

#include <map>
#include <memory>
#include <vector>

namespace Event {

class RoundEndBase {
public:
    virtual ~RoundEndBase() = default;
    virtual bool Check() { return false; }
};

/// What most game types use: asks the active round-end event, or ends a round that has no opponents left.
class RoundEnd_Default : public RoundEndBase {
public:
    ~RoundEnd_Default() override;
    bool Check() override;
};

/// For mixed teams of players and bots.
class RoundEnd_AIBotMix : public RoundEndBase {
public:
    ~RoundEnd_AIBotMix() override;
    bool Check() override;
};

class EventCheckerBase {
public:
    virtual ~EventCheckerBase() = default;
    virtual bool Check() { return false; }
    virtual void AddCondition(std::unique_ptr<RoundEndBase> condition) {}
};

class RoundEndChecker : public EventCheckerBase {
public:
    ~RoundEndChecker() override;
    bool Check() override;  ///< true at the first condition that is met
    void AddCondition(std::unique_ptr<RoundEndBase> condition) override;

private:
    std::vector<std::unique_ptr<RoundEndBase>> m_Conditions;
};

/// Checkers by event number. The room's round-end checker has number 0. Hold a copy of the pointer while one runs: a
/// condition can lead to the set-up of the next match.
class EventChecker {
public:
    static constexpr int kRoundEnd = 0;

    std::map<int, std::shared_ptr<EventCheckerBase>> m_Checkers;
};

}  // namespace Event
