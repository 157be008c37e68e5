// What the engine objects of monsters are created with, for each AI model.
#pragma once

#include "engine/object.h"

#include <cstdint>
#include <vector>

struct AICreateData {
    ObjectCreateInfo m_CreateInfo;
    std::uint8_t m_nValue1 = 0;
    float m_fValue2 = 0;
    std::uint8_t m_nValue3 = 0;
    std::uint32_t m_nValue4 = 0;
};

class AICreateDataManager {
public:
    AICreateDataManager();
    virtual ~AICreateDataManager();

    bool Load();
    void Clear();
    const AICreateData* Get(int index) const;  ///< AI model id - 1

private:
    std::vector<AICreateData> m_Models;
};

/// False when there is no AI model of that id.
bool FillAIModelCreateData(AICreateData& data, int id);

/// Turns a monster's "AttributeType" into 1, 2, 3 or 11; no map is involved.
int MapKindCode(int attributeType);
