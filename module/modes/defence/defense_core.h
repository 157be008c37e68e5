// What a party of the defence maps has to hold. Monsters that come through hurt it; the rule counts how much it bears.
#pragma once

#include "engine/object.h"

#include <memory>

class DefenceTowerCycle;

class DefenseCore : public BaseClass {
public:
    DefenseCore();
    ~DefenseCore() override;
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override;
    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override;

    int m_nState = 0;  ///< a CoreState

private:
    void OnAllObjectsCreated();

    std::unique_ptr<DefenceTowerCycle> m_pTower;  ///< on the Shipyard map
};
