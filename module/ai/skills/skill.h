// What a monster can do beside its plain attack.
#pragma once

#include "engine/types.h"
#include "protocol/skills.h"
#include "shell/numbers.h"
#include "shell/timers.h"

#include <array>
#include <cstdint>
#include <string>

/// A monster stands while it uses a skill, and plays its first animation. These see to both by themselves.
constexpr bool MovesByItself(std::uint32_t type) {
    return IsOneOf(static_cast<int>(type), kSkillDash, kSkillSpeed, kSkillCharge, kSkillBurrowRespawn,
                   kSkillJumaBackStep, kSkillSpiderDamagerZone, kSkillCharge2, kSkillCatapult, kSkillSpinAttackTwohand,
                   kSkillSpinAttackOnehand, kSkillAssassinCutNeck);
}

/// The attribute that a skill gives to a monster in a chain; 0 for the other skills.
constexpr int JumaSkillToAttribute(std::uint32_t type) {
    if (type >= kSkillJumaRangeBoom && type <= kSkillJumaGroupBoom)
        return static_cast<int>(type - kSkillJumaRangeBoom) + 1;
    return type == kSkillJumaNone ? 5 : 0;
}
constexpr std::uint32_t JumaAttributeToSkill(int attribute) {
    constexpr std::uint32_t kNoSkill = 78;
    if (attribute < 1 || attribute > 5) return kNoSkill;
    return attribute == 5 ? kSkillJumaNone : kSkillJumaRangeBoom + static_cast<std::uint32_t>(attribute) - 1;
}

/// What the table says about a skill. Kinds of skills add their own values.
struct SkillInfo {
    virtual ~SkillInfo() = default;

    bool m_bUsableInAction = false;           ///< it and an attack may go on together
    std::array<std::string, 4> m_Animations;  ///< the first one plays when it starts
    bool m_bExtraFlag = false;
};

class Skill {
public:
    explicit Skill(std::uint32_t type = 0) : m_nType(type) {}
    virtual ~Skill();

    virtual bool Reset();    ///< fresh, for the next monster
    virtual void Release();  ///< gives all timers back, and does no more: its monster may be another one by now
    virtual bool Start(bool announce);
    virtual bool End() { return true; }  ///< breaks it off, too
    virtual void Update();               ///< every frame, running or not

    /// The monster's animation has reached its "skill" key: the moment of a blow.
    virtual bool OnSkillKey() { return true; }

    virtual bool SetInfo(const SkillInfo& info);  ///< keeps a copy; false for a record of another kind
    virtual bool IsReady() { return true; }
    virtual bool SendUsedSkill(HCLIENT client) { return true; }  ///< null: all; else it joins while the skill runs
    virtual bool SendEndSkill() { return true; }

    std::uint32_t m_nType = 0;     ///< a SkillType
    std::uint32_t m_nSkillId = 0;  ///< row in host table 32
    std::uint32_t m_nAIIndex = 0;  ///< of its monster, when the clients were last told of the skill
    bool m_bActive = false;
    bool m_bReleasePending = false;  ///< the monster has let it go
    bool m_bPhaseFlag = false;
    const SkillInfo* m_pInfo = nullptr;
    std::uint32_t m_nDuration = 0;               ///< milliseconds
    TimeControllerManager* m_pTimers = nullptr;  ///< of all skills

protected:
    void TakeTimer(TimeController*& timer);  ///< a new one that doesn't run; one that it had goes back
    void ReturnTimer(TimeController*& timer);

    TimeController* m_pDurationTimer = nullptr;

private:
    SkillInfo m_BaseInfo;
};
