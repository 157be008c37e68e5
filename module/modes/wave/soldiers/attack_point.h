// A place where a soldier can take cover and fire. One soldier at a time holds it.
#pragma once

#include "engine/object.h"

class AIAttackPoint : public BaseClass {
public:
    /// How a soldier fires from there.
    enum Side : int { kNoSide = 0, kLeft = 1, kRight = 2, kStand = 3 };

    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override;

    bool IsFree() const;             ///< also when whoever held it is dead or gone
    bool IsForTeam(int team) const;  ///< some serve both
    HOBJECT SetOccupant(HOBJECT soldier) { return m_hOccupant = soldier; }
    void Release() { m_hOccupant = {}; }
    Side GetAttackSide() const { return m_eSide; }

private:
    HOBJECT m_hOccupant;
    Side m_eSide = kNoSide;
    int m_nTeam = -1;
};
