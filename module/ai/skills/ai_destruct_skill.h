#pragma once

#include "ai/skills/server_skill.h"

/// It explodes after its death. As a skill in use it never ends, and then nothing explodes.
class ServerAIDestructSkill : public ServerSkill {
public:
    using ServerSkill::ServerSkill;

    bool End() override;
    bool DeathBlast(AIServerObject* monster);  ///< when the dead monster's last animation is over

private:
    struct Blast;
    static bool BlastOne(const Blast& blast, AIServerObject& victim);
};
