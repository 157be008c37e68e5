// The bonus stage of the tower: the players protect a penguin for some time.
#pragma once

#include "engine/types.h"

#include <cstdint>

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
    void OnLogInClient(HCLIENT client);

    State m_eState = kNone;
    bool m_bSuccess = false;  ///< it has paid a reward

private:
    int m_nPenguinIndex = -1;
};
