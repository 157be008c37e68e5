// All skills of the monsters. They are pooled, and updated together.
#pragma once

#include <memory>

/// Makes skills by their type.
class SkillCreator {
public:
    virtual ~SkillCreator() = default;
};

class ServerSkillCreator : public SkillCreator {};

class SkillManager {
public:
    explicit SkillManager(std::unique_ptr<SkillCreator> creator);
    ~SkillManager();

    bool Init();
    void Update();    ///< every frame
    void Shutdown();  ///< after the monsters are gone

private:
    std::unique_ptr<SkillCreator> m_pCreator;
};
