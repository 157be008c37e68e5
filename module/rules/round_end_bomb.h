// The round-end events of matches with a bomb.
#pragma once

#include "rules/round_end_event.h"

#include <bitset>

/// The first weapon that is a bomb, kNoWeapon without one.
std::uint16_t FindBombWeapon();
/// To everybody.
void SendBombCarrier(std::uint8_t slot);

class CRoundEndEventC4 : public IRoundEndEvent {
public:
    void OnRoundStart() override;
    bool CheckRoundEnd() override;
    int GetGameMoney(std::uint8_t team, bool dead) override;

protected:
    /// Who of the bomb team's players starts with a bomb.
    virtual std::bitset<kMaxPlayers> ChooseCarriers(std::bitset<kMaxPlayers> bombTeam);
    virtual bool MayDecideMatch() const { return true; }

private:
    bool CheckBomb();
    bool CheckSurvivors(bool isPlanted);
    void DecideByClock();
};

/// Every attacker has a bomb.
class CRoundEndEventLightTeamMatch : public CRoundEndEventC4 {
protected:
    std::bitset<kMaxPlayers> ChooseCarriers(std::bitset<kMaxPlayers> bombTeam) override { return bombTeam; }
    bool MayDecideMatch() const override { return false; }
};

/// The tagging mode. Only rounds that count end. Body: round_end_tagging.cpp
class CRoundEndEventTM2 : public CRoundEndEventC4 {
public:
    bool CheckRoundEnd() override;
};
