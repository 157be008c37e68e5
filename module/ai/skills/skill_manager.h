// All skills of the monsters. They are pooled, and updated together.
#pragma once

#include <cstdint>
#include <memory>

class Skill;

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

    /// A monster's skill of that type, running or not; null for none.
    Skill* FindActiveSkill(std::uint32_t type, std::uint32_t aiIndex);

private:
    std::unique_ptr<SkillCreator> m_pCreator;
};
