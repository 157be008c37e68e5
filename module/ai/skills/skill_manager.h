// All skills of the monsters. They are pooled, and updated together.
#pragma once

#include "ai/skills/skill.h"
#include "shell/timers.h"

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

class ServerSkill;

/// Makes skills by their type; null for an unknown one.
class SkillCreator {
public:
    virtual ~SkillCreator() = default;
    virtual std::unique_ptr<ServerSkill> Create(std::uint32_t type);
};

/// All that have been registered: server_skill.h.
class ServerSkillCreator : public SkillCreator {
public:
    std::unique_ptr<ServerSkill> Create(std::uint32_t type) override;
};

class SkillManager {
public:
    explicit SkillManager(std::unique_ptr<SkillCreator> creator);
    ~SkillManager();

    bool Init();
    void Update();    ///< every frame
    void Shutdown();  ///< monsters that are still on their way out forget their skills

    /// A fresh one, until its monster lets it go. Null for an unknown type.
    ServerSkill* CreateSkill(std::uint32_t type);
    /// A monster's skill of that type, running or not; null for none.
    Skill* FindActiveSkill(std::uint32_t type, std::uint32_t aiIndex);

    void ReportOnce(std::string_view fault);

private:
    struct Entry {
        bool inUse = false;
        std::unique_ptr<ServerSkill> skill;
    };

    ServerSkill* Acquire(std::uint32_t type);
    void FreeEntry(const ServerSkill& skill);
    void Clear();

    std::vector<ServerSkill*> m_vecInUse;  ///< in the order in which they were handed out
    std::array<std::vector<Entry>, kSkillTypeCount> m_Pools;
    std::unique_ptr<TimeControllerManager> m_pTimers;
    std::unique_ptr<SkillCreator> m_pCreator;
    std::set<std::string, std::less<>> m_Reported;
};
