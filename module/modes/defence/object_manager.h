// The manager of the monsters of the defence maps.
#pragma once

#include "ai/scripted/object_manager_ex.h"

#include <set>
#include <string>

class AI2ServerObject;

class AI2ServerObjectManager : public AIServerObjectManagerEx {
public:
    bool SendAIAdd(AIServerObjectBase* object, HCLIENT client, bool catchUp) override;

    /// From the pool, with nothing but its class; null for an unknown kind or class, which is named once.
    AI2ServerObject* CreateAI2Object(int kind, const std::string& className);
    int CountOfKind(int aiKind) const;

    bool m_bRemovingAll = false;

private:
    std::set<std::string> m_MissingKinds;  ///< the log has named them
};
