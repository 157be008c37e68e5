// Numbered points of a level, of eight types. Each may name the next one, so that they form a way.
#pragma once

#include "engine/object.h"

#include <cstdint>
#include <string>
#include <vector>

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
    ~SLNode() override;
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override;

    int GetIndex() const { return m_nIndex; }
    LTVector GetPosition() const;
    SLNode* GetNextNode() const;  ///< null at the end
    /// Itself, then all that follow. A ring ends where it would begin again.
    std::vector<const SLNode*> GetWayFromHere() const;

private:
    void ReadProperties(const ObjectCreateInfo& info);
    void OnAllObjectsCreated();

    int m_nIndex = 0;
    unsigned m_nType = kSLNodeTypeCount;  ///< none: found by no search
    std::string m_sNextNode;
    HOBJECT m_hNextNode;
};

// Searches among the nodes of one type. Null for none, and for an unknown type.

HOBJECT FindSLNodeHandle(std::int16_t index, unsigned type);
/// The nearest to `target` of those around `centre`, where height doesn't count.
SLNode* FindNearestSLNode(unsigned type, const LTVector& target, const LTVector& centre, float radius);
SLNode* FindRandomSLNodeInRadius(unsigned type, const LTVector& point, float radius);
/// Adds them to the list, which is then sorted by the distance from the point if asked for.
void CollectSLNodesInRadius(std::vector<SLNode*>& nodes, unsigned type, const LTVector& point, float radius, bool sort);
