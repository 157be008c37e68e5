// Objects of a level that the rule collects, and that are found by their kind.
#pragma once

#include "world/level_object.h"

#include <string_view>

class ActObject : public LevelObject {
public:
    ActObject() = default;

    /// Exactly this kind: derived ones don't count.
    bool IsType(std::string_view kind) const { return m_sKind == kind; }

protected:
    explicit ActObject(std::string_view kind) : m_sKind(kind) {}
    void OnAllObjectsCreated() override;  ///< tells the rule

private:
    std::string_view m_sKind = "ActObject";
};
