// What the teams fight for in a round beside each other's lives. The mode's rule says by callbacks what follows.
#pragma once

#include "shell/numbers.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <unordered_map>

enum class BombState : std::int32_t;

namespace TeamMatch {

class Operation {
public:
    enum class State { Created, Running, Succeeded, Ended };

    virtual ~Operation();
    virtual void Start() {}
    virtual void Stop() {}
    virtual void Update(float seconds) {}
    virtual bool IsRunning() const { return m_nState == State::Running; }

    void SetState(State state) { m_nState = state; }
    void ReportResult(std::uint8_t result);  ///< ends it; 0 is no success

    std::function<void(std::uint8_t result)> m_OnResult;

private:
    State m_nState = State::Created;
};

/// A bomb is planted and explodes, which is result 1, or is defused: result 0.
class DemolitionOperation : public Operation {
public:
    enum class Event { Planted = 2, DefuseStarted = 3, Defused = 4 };
    static constexpr int kNobody = -1;  ///< in place of a user number

    explicit DemolitionOperation(std::uint16_t bombWeapon) : m_nBombWeapon(bombWeapon) {}

    void Start() override;  ///< gives one player of the bomb team the bomb
    void Stop() override;
    void Update(float seconds) override;
    virtual bool MayCarryBomb(std::uint8_t player, bool spiesToo) const;
    virtual void GiveBomb(std::uint8_t player);
    virtual void OnObjectiveEvent(Event event, int userNumber);
    virtual void SendCarrierNotice(std::uint8_t player);

    std::function<bool(std::uint8_t player, bool spiesToo)> m_MayCarry;  ///< without it nobody may
    std::function<void(std::uint8_t player)> m_OnBombGiven;
    std::function<void(Event event, int userNumber)> m_OnEvent;  ///< a defuse that stops is `Planted` by nobody

private:
    std::uint16_t m_nBombWeapon;
    BombState m_nLastState{};
    bool m_bWasDefusing = false;
};

class OperationalObjectivesManager {
public:
    /// False for null, and when the number is taken.
    bool AddOperation(std::uint32_t id, std::shared_ptr<Operation> operation);
    void Start();
    void Update(float seconds);
    void Stop();

private:
    std::unordered_map<std::uint32_t, std::shared_ptr<Operation>> m_Operations;
};

}  // namespace TeamMatch
