/*
 * Lends skills to monsters from one pool per type and updates those on loan every frame.
 * CreateSkill reuses a free entry or asks the creator for a new object; Update later takes back
 * the ones marked for release. Init has to run first, because without its timers CreateSkill
 * returns null.
 */
#include "ai/skills/skill_manager.h"

#include "ai/server_object.h"
#include "ai/skills/server_skill.h"
#include "ai/skills/skill_list.h"
#include "shell/log.h"

#include <algorithm>

namespace {

std::array<SkillFactory, kSkillTypeCount>& GetFactories() {
    // Made on the first call, so RegisterSkill also works from static initialisers in other files,
    // whatever their order.
    static std::array<SkillFactory, kSkillTypeCount> s_Factories{};
    return s_Factories;
}

}  // namespace

// The type must be below kSkillTypeCount, as it is used unchecked. A second registration replaces
// the first.
void RegisterSkill(std::uint32_t type, SkillFactory factory) { GetFactories()[type] = factory; }

std::unique_ptr<ServerSkill> SkillCreator::Create(std::uint32_t /*type*/) { return nullptr; }

std::unique_ptr<ServerSkill> ServerSkillCreator::Create(std::uint32_t type) {
    const SkillFactory factory = type < kSkillTypeCount ? GetFactories()[type] : nullptr;
    return factory ? factory(type) : nullptr;
}

SkillManager::SkillManager(std::unique_ptr<SkillCreator> creator) : m_pCreator(std::move(creator)) {}

SkillManager::~SkillManager() { Clear(); }

bool SkillManager::Init() {
    Clear();
    m_pTimers = std::make_unique<TimeControllerManager>();
    return true;
}

void SkillManager::Clear() {
    // The owners must drop their pointers while the skills still exist; clearing the pools
    // destroys them.
    for (const ServerSkill* const skill : m_vecInUse)
        if (AIServerObject* const owner = skill->GetOwner()) owner->m_pSkillList->Forget();
    m_vecInUse.clear();
    for (std::vector<Entry>& pool : m_Pools) pool.clear();
    m_Reported.clear();
}

void SkillManager::Shutdown() {
    Clear();
    m_pCreator.reset();
    m_pTimers.reset();
}

ServerSkill* SkillManager::CreateSkill(std::uint32_t type) {
    ServerSkill* const skill = m_pTimers ? Acquire(type) : nullptr;
    if (!skill) return nullptr;
    skill->m_pTimers = m_pTimers.get();
    // A reused skill still carries its last monster's state, so it is reset before anybody sees
    // it.
    skill->Reset();
    m_vecInUse.push_back(skill);
    return skill;
}

ServerSkill* SkillManager::Acquire(std::uint32_t type) {
    if (type >= m_Pools.size()) return nullptr;
    std::vector<Entry>& pool = m_Pools[type];
    const auto free = std::ranges::find(pool, false, &Entry::inUse);
    if (free != pool.end()) {
        free->inUse = true;
        return free->skill.get();
    }
    std::unique_ptr<ServerSkill> skill = m_pCreator ? m_pCreator->Create(type) : nullptr;
    // The pool may move its entries as it grows, but the skills stay where they are, so pointers
    // handed out remain valid.
    return skill ? pool.emplace_back(true, std::move(skill)).skill.get() : nullptr;
}

void SkillManager::FreeEntry(const ServerSkill& skill) {
    for (Entry& entry : m_Pools[skill.m_nType])
        if (entry.skill.get() == &skill) entry.inUse = false;
}

void SkillManager::Update() {
    for (std::size_t i = 0; i < m_vecInUse.size();) {  // a skill may make monsters, which get theirs meanwhile
        ServerSkill& skill = *m_vecInUse[i];
        if (!skill.m_bReleasePending) {
            // A skill marked during its own update is released on the next frame.
            skill.Update();
            ++i;
            continue;
        }
        skill.Release();
        FreeEntry(skill);
        // The index stays, since the next skill has moved into this place.
        m_vecInUse.erase(m_vecInUse.begin() + static_cast<std::ptrdiff_t>(i));
    }
    if (m_pTimers) m_pTimers->Update();
}

Skill* SkillManager::FindActiveSkill(std::uint32_t type, std::uint32_t aiIndex) {
    if (type >= m_Pools.size()) return nullptr;
    for (const Entry& entry : m_Pools[type]) {
        const AIServerObject* const owner = entry.inUse ? entry.skill->GetOwner() : nullptr;
        if (owner && static_cast<std::uint32_t>(owner->GetAIIndex()) == aiIndex) return entry.skill.get();
    }
    return nullptr;
}

void SkillManager::ReportOnce(std::string_view fault) {
    // Clear empties this set, so a fault can be logged again after a new Init.
    if (m_Reported.contains(fault)) return;
    m_Reported.emplace(fault);
    PrintLog(PrintLevel::Error, "%s", fault);
}
