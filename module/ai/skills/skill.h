// What a monster can do beside its plain attack.
#pragma once

#include "engine/types.h"

#include <cstdint>

enum SkillType : std::uint32_t {
    kSkillPassiveWeakness = 26,
    kSkillCatapult = 34,
    kSkillFragmen = 43,
    kSkillGrab = 45,
};

class Skill {
public:
    virtual ~Skill();

    virtual bool End() { return true; }  ///< breaks it off

    /// The monster's animation has reached its "skill" key: the moment of a blow.
    virtual bool OnSkillKey() { return true; }

    virtual void SendUsedSkill(HCLIENT client) {}  ///< to a client that joins while it runs

    std::uint32_t m_nType = 0;  ///< a SkillType
    bool m_bActive = false;
};
