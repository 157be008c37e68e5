// Numbered points of a level that may follow each other: the ways of movers and lights, and places of attacks.
#pragma once

#include "engine/object.h"

#include <cstdint>
#include <string>

enum SLNodeType : unsigned {
    kSLNodeNormal,
    kSLNodeLight,
    kSLNodeRappel,
    kSLNodeRollingLaser,
    kSLNodeMovingScanner,
    kSLNodeBreathStrip,
    kSLNodeBreathLine,
    kSLNodeTwister,
    kSLNodeTypeCount,
};

class SLNode : public BaseClass {
public:
    SLNode();
    ~SLNode() override;
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override;

    int GetIndex() const { return m_nIndex; }
    LTVector GetPosition() const;
    SLNode* GetNextNode() const;  ///< null at the end. A level can make rings.

private:
    void OnAllObjectsCreated();

    std::int32_t m_nIndex = 0;
    unsigned m_nType = kSLNodeTypeCount;  ///< none: then nobody finds it
    std::string m_sNextNode;
    HOBJECT m_hNextNode;
};

/// The first node of that type and index, null for none.
HOBJECT FindSLNodeHandle(std::int16_t index, unsigned type);
void ClearSLNodeTypeLists();  ///< before a world starts
