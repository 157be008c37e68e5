// Nodes, points and regions that designers place for monsters. Each puts a record into its table and does nothing more.
// Where it stands is known only after it has been created.

#include "ai/level/map_tables.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "world/level_object.h"
#include "world/object_property.h"

namespace {

// A node without a next index gets -1 and so ends its chain.
constexpr PropertyDef kNodeProperties[] = {
    LongInt("Index", -1), LongInt("NdexIndex", -1),  // levels have it so
};
constexpr PropertyDef kPointProperties[] = {
    Text("Index", "", kPropertyFile),  // only shown: the number stands in the name
};
constexpr PropertyDef kLimitProperties[] = {
    LongInt("Index"),
};
constexpr PropertyDef kRegionProperties[] = {
    Vector("Dims", {}, kPropertyBox),
};

// The second half of each entry: the record was added at precreation without a place, and this
// fills it in. Without a table, or without a record of the index, nothing happens.
template <class Table>
void StorePosition(Table* table, int index, const LTVector& position) {
    if (auto* const record = table ? table->Find(index) : nullptr) record->m_vPosition = position;
}

}  // namespace

// Enters the table in two steps, with the index kept in between to find the record again. The
// links are readable from precreation on, the position only after the initial update.
class AIMapNode : public LevelObject {
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        info.objectType = ObjectType::Plain;
        // Nodes created during play stay out of the table, as do all nodes in game types without
        // one.
        if (!isFromLevel || !g_pAIMapNodeManager) return;
        AIMapNodeInfo node;
        info.Read("Index", node.m_nIndex);
        info.Read("NdexIndex", node.m_nNextIndex);
        g_pAIMapNodeManager->Add(m_nIndex = node.m_nIndex, node);
    }
    void OnInitialUpdate() override { StorePosition(g_pAIMapNodeManager, m_nIndex, GetPosition()); }

    int m_nIndex = -1;
};
REGISTER_CLASS(AIMapNode, kNodeProperties);

class AIMapPoint : public LevelObject {
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        info.objectType = ObjectType::Plain;
        if (!isFromLevel || !g_pAIMapPointManager) return;
        // The index is taken from the object's name; the property of that name isn't read.
        m_nIndex = ReadNumberInName(info);
        g_pAIMapPointManager->Add(m_nIndex, {.m_nIndex = m_nIndex});
    }
    void OnInitialUpdate() override { StorePosition(g_pAIMapPointManager, m_nIndex, GetPosition()); }

    int m_nIndex = 0;
};
REGISTER_CLASS(AIMapPoint, kPointProperties);

// Works like AIMapPoint but with a table of its own and an index from a property, so the same
// number may stand in both tables.
class MoveLimitPoint : public LevelObject {
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        info.objectType = ObjectType::Plain;
        if (!isFromLevel || !g_pMoveLimitPointManager) return;
        info.Read("Index", m_nIndex);
        g_pMoveLimitPointManager->Add(m_nIndex, {.m_nIndex = m_nIndex});
    }
    void OnInitialUpdate() override { StorePosition(g_pMoveLimitPointManager, m_nIndex, GetPosition()); }

    int m_nIndex = 0;
};
REGISTER_CLASS(MoveLimitPoint, kLimitProperties);

// Enters in one step, unlike the points, because its corners depend on the position. A region's
// number is its place in the list, so it follows the order of the initial updates.
class AIMapRegion : public LevelObject {
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        info.objectType = ObjectType::Plain;
        info.containerCode = 0;
        info.flags = kBodilessFlags;
        // Read even without a manager; OnInitialUpdate checks for that.
        if (isFromLevel) info.Read("Dims", m_vDims);
    }
    void OnInitialUpdate() override {
        if (!g_pAIMapRegionManager) return;
        const LTVector position = GetPosition();
        // Dims are half extents: a position of 100 and a size of 40 give a region from 60 to 140
        // on that axis.
        g_pAIMapRegionManager->Add({.m_strName = g_pServer->ObjectName(m_hObject),
                                    .m_vPosition = position,
                                    .m_vMinimum = position - m_vDims,
                                    .m_vMaximum = position + m_vDims});
    }

    LTVector m_vDims;
};
REGISTER_CLASS(AIMapRegion, kRegionProperties);
