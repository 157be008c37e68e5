// When a round is over, who has won it, and what it pays: an event for each group of game types. Beside it stand the
// conditions under which the round manager asks.
#pragma once

#include "engine/message.h"
#include "engine/types.h"
#include "rules/round_result.h"

#include <cstdint>
#include <map>
#include <memory>
#include <utility>
#include <vector>

struct RoomInfo;

/// Decides the rounds of a game type. There is one object of each, for the life of the module; they ask the round
/// manager (g_pRoundMgr), and without one no round is over.
class IRoundEndEvent {
public:
    virtual ~IRoundEndEvent();

    virtual void OnRoundStart() { m_Result = {}; }
    virtual bool CheckRoundEnd() = 0;  ///< true when the round is over; the result is complete then
    RoundResult& GetResult() { return m_Result; }
    virtual int GetGameMoney(std::uint8_t team, bool dead) { return 0; }  ///< for each player, at the round's end
    virtual void OnLastTeamStanding(std::uint8_t winner) {}  ///< the round has ended without asking this event
    virtual void OnObjectMessage(HOBJECT sender, MessageReader message) {}  ///< what the round manager was sent

protected:
    RoundResult m_Result;
};

/// Bomb rounds.
class CRoundEndEventC4 : public IRoundEndEvent {
public:
    static CRoundEndEventC4& GetInstance();
    ~CRoundEndEventC4() override;

    void OnRoundStart() override;
    bool CheckRoundEnd() override;
    int GetGameMoney(std::uint8_t team, bool dead) override;
};

/// Bomb rounds of the light team match; its rule chooses this event.
class CRoundEndEventLightTeamMatch : public CRoundEndEventC4 {
public:
    static CRoundEndEventLightTeamMatch& GetInstance();
    ~CRoundEndEventLightTeamMatch() override;

    void OnRoundStart() override;
    bool CheckRoundEnd() override;
};

class CRoundEndEventTeamDeathMatch : public IRoundEndEvent {
public:
    static CRoundEndEventTeamDeathMatch& GetInstance();
    ~CRoundEndEventTeamDeathMatch() override;

    bool CheckRoundEnd() override;
};

/// Everybody for himself. The winner is a position in the list of results, neither slot nor team.
class CRoundEndEventDeathMatch : public IRoundEndEvent {
public:
    static CRoundEndEventDeathMatch& GetInstance();
    ~CRoundEndEventDeathMatch() override;

    bool CheckRoundEnd() override;
};

/// Matches against monsters: their levels are parts of one round.
class RoundEndEventAI : public IRoundEndEvent {
public:
    static RoundEndEventAI& GetInstance();
    ~RoundEndEventAI() override;

    void OnRoundStart() override;
    bool CheckRoundEnd() override;
    void OnObjectMessage(HOBJECT sender, MessageReader message) override;

    bool EndLevel(int level);      ///< begins that level, the next one for 0; true when the round is over
    bool AdvanceLevel(int level);  ///< the same on any kind of map
    int GetCurrentLevel() const;   ///< 0 before the first round
};

/// The event that decides the rounds of a room. Null: its game type keeps the one before.
IRoundEndEvent* FindRoundEndEvent(const RoomInfo& room);

namespace Event {

/// A condition that ends a round, through the round manager.
class RoundEndBase {
public:
    virtual ~RoundEndBase();

    virtual bool Check() { return false; }  ///< true when it has ended the round
};

/// The usual one: asks the round-end event, and ends a round that has only one team left.
class RoundEnd_Default : public RoundEndBase {
public:
    ~RoundEnd_Default() override;

    bool Check() override;
};

/// For teams of players and bots.
class RoundEnd_AIBotMix : public RoundEndBase {
public:
    ~RoundEnd_AIBotMix() override;

    bool Check() override;
};

class EventCheckerBase {
public:
    virtual ~EventCheckerBase();

    virtual bool Check() { return false; }
    virtual void AddCondition(std::unique_ptr<RoundEndBase> condition) {}
};

/// Asks its conditions in order, up to the first that answers true.
class RoundEndChecker : public EventCheckerBase {
public:
    bool Check() override;
    void AddCondition(std::unique_ptr<RoundEndBase> condition) override;

private:
    std::vector<std::unique_ptr<RoundEndBase>> m_Conditions;
};

inline constexpr int kRoundEnd = 0;

/// The round manager's checkers, by what they check.
class EventChecker {
public:
    void Insert(int event, std::unique_ptr<EventCheckerBase> checker) { m_Checkers[event] = std::move(checker); }
    bool Check(int event) {
        auto found = m_Checkers.find(event);
        return found != m_Checkers.end() && found->second && found->second->Check();
    }

private:
    std::map<int, std::unique_ptr<EventCheckerBase>> m_Checkers;
};

}  // namespace Event
