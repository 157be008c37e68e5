// The shock: it slows down its target, less and less.
#pragma once

#include "modes/wave/buffs/buff_manager.h"

class CDeBuff_Shock : public CBuffBase {
public:
    using CBuffBase::CBuffBase;
    void SetParams(const void* parameters) override;
    bool Update(float seconds) override;
    bool Start() override;
    bool Run() override;

    float m_fStrength = 0;
    float m_fCurrentStrength = 0;  ///< what is left of it
};
