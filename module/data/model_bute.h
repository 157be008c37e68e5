// The parts of models that can be hit.
#pragma once

#include "data/record_types.h"
#include "engine/types.h"

/// The fields have the names of their keys in the table.
struct ModelNodeBute {
    std::int32_t ModelType = 0;
    FixedText<32> ModelNodeName;
    float DamageFactor = 0;
    LTVector RelativePos;
    float Priority = 0;
    LTVector Dimension;
    std::array<float, 4> ObjectColor{};
    std::int32_t ModelNodeType = 0;
    bool HasExtraName = false;
    FixedText<32> ExtraName;
    FixedText<32> ExtraName2;
    std::uint8_t ExtraValue = 0;
};
static_assert(sizeof(ModelNodeBute) == 156);

inline constexpr int kMaxModelNodes = 1500;

bool LoadModelButeTable();
void ClearModelButeTable();
const ModelNodeBute* GetModelBute(int index);

/// Both ends belong to the range. It begins behind the nodes of the type before it, so all types should have some.
struct ModelNodeRange {
    int m_nFirst = 1;
    int m_nLast = 0;

    bool IsEmpty() const { return m_nLast < m_nFirst; }
};
ModelNodeRange GetModelNodeRange(std::uint8_t modelType);
