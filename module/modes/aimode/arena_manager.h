// The monsters of the boss arena: each has the class that its type names, and players throw decoys among them.
#pragma once

#include "ai/manager/object_manager.h"

#include <string>
#include <vector>

class BossAIServerObjectManager : public AIServerObjectManager {
public:
    bool Init() override;
    void Clear() override;
    void OnAIObjectDied(AIServerObjectBase* object) override;  ///< the rule hears of each dead boss
    std::string GetPooledClass(int objectTypeId) const override;

    void AddDecoy(HOBJECT decoy);
    void RemoveDecoy(HOBJECT decoy);
    const std::vector<HOBJECT>& GetDecoys() const { return m_Decoys; }

private:
    std::vector<HOBJECT> m_Decoys;  ///< in the order in which they came
};
