/*
 * Loads the hit nodes of models from a table file or a host table and tells which stretch of them
 * belongs to a model type. After loading, AfterLoading notes the last node of each type, and
 * GetRange works out both ends from these notes alone. That needs the nodes to be sorted by type.
 */
#include "data/model_bute.h"

#include "data/data_table.h"
#include "data/host_tables.h"

namespace {

constexpr std::size_t kModelTypes = 150;

class ModelNodeTable : public DataTable<ModelNodeBute> {
public:
    ModelNodeTable()
        : DataTable({.name = "CModelButeMgr",
                     .file = "rez\\butes\\bf006.ltc",
                     .key = "ModelNode",
                     .failure = "MODELNODE_BUTE_FILE Loading Failed",
                     .hostTable = kModelNodeTable,
                     .slots = kMaxModelNodes}) {}

    void Read(RecordReader& from, ModelNodeBute& node) override {
        from.Read(node.ModelType, "ModelType", 0);
        from.Read(node.ModelNodeName, "ModelNodeName", 1);
        from.Read(node.DamageFactor, "DamageFactor", 2);
        from.Read(node.Priority, "Priority", 3);
        // A single Radius gives all three sides, so 5 becomes {5, 5, 5}. Dimension is read
        // afterwards and wins if it has exactly three values. For a host row Find gives null, and
        // this step is skipped.
        if (from.Find("Radius")) {
            float radius = 0;
            from.Read(radius, "Radius");
            node.Dimension = {radius, radius, radius};
        }
        from.Read(node.Dimension, "Dimension", 4, {.exactly = 3});
        from.Read(node.ObjectColor, "ObjectColor", 7, {.exactly = 4});
        from.Read(node.RelativePos, "RelativePos", 11, {.exactly = 3});
        from.Read(node.ModelNodeType, "ModelNodeType", 14);
        if (from.Row()) ReadHostFields(from, node);
    }

    void AfterLoading(TableSource) override {
        // Forgets the nodes of an earlier load, or types that have none now would keep their old
        // ends.
        m_Last = {};
        for (int i = 0; const ModelNodeBute& node : Records()) {
            // A negative type turns into a huge number here, so the one comparison below keeps out
            // both ends.
            const std::size_t type = static_cast<std::size_t>(node.ModelType);
            if (type < m_Last.size()) m_Last[type] = i;
            ++i;
        }
    }

    // With nodes of types 0, 0, 1, 1, 1 the last ones are 1 and 4, so type 1 gets 2 to 4. From
    // type 1 on, a type without nodes ends at 0 but begins at 1 or later, which IsEmpty
    // recognises.
    ModelNodeRange GetRange(std::size_t type) const {
        if (type >= m_Last.size()) return {};
        return {type == 0 ? 0 : m_Last[type - 1] + 1, m_Last[type]};
    }

private:
    // These fields have columns but no names in the file, so Read calls this for host rows only.
    static void ReadHostFields(RecordReader& from, ModelNodeBute& node) {
        from.Read(node.HasExtraName, "", 15);
        if (node.HasExtraName) from.Read(node.ExtraName, "", 16);
        from.Read(node.ExtraName2, "", 17);
        from.Read(node.ExtraValue, "", 18);
    }

    std::array<int, kModelTypes> m_Last{};  ///< node of each model type, 0 for those without any
} g_Nodes;

}  // namespace

bool LoadModelButeTable() { return g_Nodes.Load(); }
void ClearModelButeTable() { g_Nodes.Clear(); }
const ModelNodeBute* GetModelBute(int index) { return g_Nodes.Get(index); }
ModelNodeRange GetModelNodeRange(std::uint8_t modelType) { return g_Nodes.GetRange(modelType); }
