// What a monster can do beside its plain attack.
#pragma once

class Skill {
public:
    virtual ~Skill();

    /// The monster's animation has reached its "skill" key: the moment of a blow.
    virtual bool OnSkillKey() { return true; }
};
