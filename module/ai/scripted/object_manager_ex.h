// The manager of the monsters that scripts describe.
#pragma once

#include "ai/manager/object_manager.h"

#include <string_view>

class AIServerObjectEx;

class AIServerObjectManagerEx : public AIServerObjectManager {
public:
    ~AIServerObjectManagerEx() override;

    void TellOfMonsters(CPlayerObj& player) override;

    /// One monster with its kind record, not placed yet; null for an unknown kind or class.
    AIServerObjectEx* CreateAI3Object(int kindId, std::string_view className, std::string_view scriptClass);
    void NotifyTargetLost(HOBJECT target, int reason);
};
