// The boss in the middle of the canyon.
#pragma once

#include "modes/ai3/server_object.h"

class WesleyLongbill : public AI3ServerObject {
public:
    WesleyLongbill();

    // What players do to the explosive that he has planted. Nothing for a null player.

    void StartBreakupSettingC4(CCharacter* player);
    void StopBreakupSettingC4(CCharacter* player);
    void BreakupSettingC4(CCharacter* player);  ///< when he has worked on it long enough
};
