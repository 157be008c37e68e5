// What a monster can do beside its plain attack.
#pragma once

#include "engine/types.h"

class Skill {
public:
    virtual ~Skill();

    /// The monster's animation has reached its "skill" key: the moment of a blow.
    virtual bool OnSkillKey() { return true; }
    virtual void SendUsedSkill(HCLIENT client) {}  ///< to a client that joins while it runs

    bool m_bActive = false;
};
