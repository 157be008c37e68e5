// When a round of the ghost match with elimination is over.
#pragma once

#include "rules/round_end_event.h"

class CRoundEndEventHidden2Elimination : public IRoundEndEvent {
public:
    bool CheckRoundEnd() override;
    int GetGameMoney(std::uint8_t team, bool dead) override;
};
