// Nodes of the ways that monsters fly. Walls that players slide down have them as well.
#pragma once

#include "engine/object.h"

#include <cstdint>

/// Enters the AIFlyNodeManager, in game types that have one.
class AIFlyNode : public BaseClass {
public:
    AIFlyNode();
    ~AIFlyNode() override;
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override;

    int GetIndex() const { return m_nIndex; }
    int GetNextIndex() const { return m_nNextIndex; }
    const LTVector& GetPosition() const { return m_vPosition; }
    const LTRotation& GetRotation() const { return m_rRotation; }

private:
    std::int32_t m_nIndex = 0;
    std::int32_t m_nNextIndex = 0;
    LTVector m_vPosition;
    LTRotation m_rRotation;
};
