// A skill of a monster. Each kind has a file of its own, which also makes it known:
//
//     class ServerRoarSkill : public TunedSkill<RoarSkillInfo> {
//     public:
//         using TunedSkill::TunedSkill;
//         void Update() override;
//     };
//     const SkillRegistration<ServerRoarSkill> kRoar{kSkillRoar};
//
// Its type stands in skill.h, its record in skill_info.h. skill_setup.cpp fills the record from the skill's row and
// from the scripts, and has a list that says which type gets which.
//
// Whatever a skill does can kill its monster, and a death can end the level: after a hit, a notice or an end it goes on
// only if HasOwner still says so.
#pragma once

#include "ai/skills/skill.h"
#include "ai/skills/skill_info.h"

#include <initializer_list>
#include <memory>

class AIServerObject;

class ServerSkill : public Skill {
public:
    using Skill::Skill;

    bool Reset() override;
    void Release() override;
    /// False as well when its monster is gone or has ended the skill, once all have been told.
    bool Start(bool announce) override;
    bool End() override;
    bool IsReady() override;
    bool SendUsedSkill(HCLIENT client) override;
    bool SendEndSkill() override;

    virtual void SetOwner(AIServerObject* owner) { m_pOwner = owner; }
    /// The monster lets it go, maybe in the middle. Players, groups and parked monsters that it holds go free here. Not
    /// by End, which may kill the monster or make new ones.
    virtual void GiveBack() {}
    void Forget();                  ///< the rest of that: it no longer has a monster
    virtual void OnOwnerDeath() {}  ///< its monster dies while it uses this skill

    void StartCoolDown();
    AIServerObject* GetOwner() const { return m_pOwner; }

    std::uint32_t m_nCoolDown = 1000;  ///< milliseconds from its end

protected:
    bool HasOwner() const { return m_pOwner != nullptr; }
    /// For skills that wait for what may never come: a minute after the start they end all the same.
    bool HasWaitedTooLong() const;
    void MarkTimeOver();

    AIServerObject* m_pOwner = nullptr;

private:
    TimeController* m_pCoolDownTimer = nullptr;
    bool m_bCooling = false;
};

/// One with a record of its own kind.
template <class Info>
class TunedSkill : public ServerSkill {
public:
    using ServerSkill::ServerSkill;

    bool SetInfo(const SkillInfo& info) override {
        const auto* const own = dynamic_cast<const Info*>(&info);
        if (!own) return false;
        m_Info = *own;
        m_pInfo = &m_Info;
        return true;
    }

protected:
    Info m_Info;
};

// The skill manager makes skills by their type.

using SkillFactory = std::unique_ptr<ServerSkill> (*)(std::uint32_t type);
void RegisterSkill(std::uint32_t type, SkillFactory factory);

template <class T>
struct SkillRegistration {
    SkillRegistration(std::initializer_list<std::uint32_t> types) {
        for (const std::uint32_t type : types)
            RegisterSkill(type, [](std::uint32_t t) -> std::unique_ptr<ServerSkill> { return std::make_unique<T>(t); });
    }
};
