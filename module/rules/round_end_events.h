// The round-end events that look at scores, sides and the clock.
#pragma once

#include "rules/round_end_event.h"

// round_end_scores.cpp

/// Everybody for himself. The winner is a slot, as if each player were a team.
class CRoundEndEventDeathMatch : public IRoundEndEvent {
public:
    bool CheckRoundEnd() override;
};

class CRoundEndEventTeamDeathMatch : public IRoundEndEvent {
public:
    bool CheckRoundEnd() override;
};

/// First team 0 has to reach its goal, then team 1. Scores count down what is left.
class RoundEndEventEscape : public IRoundEndEvent {
public:
    bool CheckRoundEnd() override;
};

class CRoundEndEventTutorial : public IRoundEndEvent {
public:
    bool CheckRoundEnd() override;
};

class CRoundEndEventTrainingWeapon : public IRoundEndEvent {
public:
    bool CheckRoundEnd() override;
};

// round_end_sides.cpp

/// Transformation matches: team 0 are the mutants, team 1 the humans.
class CRoundEndEventBoss : public IRoundEndEvent {
public:
    bool CheckRoundEnd() override;
};

/// The ghost match in which the last team wins.
class CRoundEndEventHidden2Elimination : public IRoundEndEvent {
public:
    bool CheckRoundEnd() override;
    int GetGameMoney(std::uint8_t team, bool dead) override;
};

/// The ghost match in which the dead change sides.
class CRoundEndEventHidden2Injection : public IRoundEndEvent {
public:
    void OnRoundStart() override;
    bool CheckRoundEnd() override;
};
