// A sub-system of the defence rules. It hears what the rule tells all of them, and works in every frame.
#pragma once

#include "rules/game_rule.h"

#include <cstdint>

class AI2SubSystem : public CGameRuleSubSystem {
public:
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override;
    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override;

protected:
    virtual void OnNotice(std::uint32_t code, MessageReader notice) {}  ///< a Notice; read behind its code
    virtual void Update(float seconds) {}
};
