// The bonus stage of the tower: the players protect a penguin for some time. The better it has fared, the more they
// get.
#pragma once

#include "engine/types.h"

class Penguin;

class CAI3RiveRariv_BonusStageSystem {
public:
    enum State : int {
        kNone = 0,
        kBeforeClearDelay = 1,
        kOpen = 2,
        kCountDown = 3,
        kProgressing = 4,
        kResult = 5,
        kClose = 6,
    };

    void ReadScriptValues();
    bool IsActive() const { return m_eState != kNone && m_eState != kClose; }
    bool IsBonusRoundLevel(int level) const;   ///< it is played after this level, and hasn't been yet
    bool IsClearRoundNumber(int level) const;  ///< it is or was
    void SetPenguinIndex(int index) { m_nPenguinIndex = index; }
    void ChangeState(State state);
    void Update(float seconds);
    void EndProgress();  ///< once: time is up, or the penguin has died
    void OnLogInClient(HCLIENT client) const;

    State m_eState = kNone;
    bool m_bSuccess = false;  ///< it has paid a reward

private:
    Penguin* FindPenguin() const;  ///< null when it is dead
    void ShowResult();
    bool GiveRewards(float healthShare);
    void DecidePenguinOutcome();
    void KillPenguin(bool removeAtOnce);
    void SendProgress(float secondsLeft, HCLIENT client) const;

    int m_nPenguinIndex = -1;      ///< AI index
    int m_nClearRoundNumber = 0;   ///< the level after which it is played; 0: never
    float m_fRandomBoxHPRate = 0;  ///< share of the penguin's health that brings boxes, or heals the players
    float m_fRecoveryHPRate = 0;
    float m_fBonusRoundTime = 0;  ///< seconds, like the next ones
    float m_fElapsed = 0;         ///< in this state
    float m_fDuration = 0;        ///< of this state
    bool m_bPenguinOutcomeDone = false;
    bool m_bProgressEnded = false;
};
