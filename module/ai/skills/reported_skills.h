// Skills of bosses for which a client has to say what it sees: where the model's sockets are, and what has broken.
#pragma once

#include "ai/skills/server_skill.h"

struct GAMEPROTO_CS_CATAPULT_SOCKET;
struct GAMEPROTO_CS_FRAGMEN_SOCKET;

class ServerPassiveWeaknessSkill : public TunedSkill<PWeaknessSkillInfo> {
public:
    using TunedSkill::TunedSkill;

    void OnDestroyRequest();  ///< the weak point is destroyed
};

class ServerCatapultSkill : public TunedSkill<CatapultSkillInfo> {
public:
    using TunedSkill::TunedSkill;

    void SetSockets(const GAMEPROTO_CS_CATAPULT_SOCKET& message);
};

class ServerFragmenSkill : public TunedSkill<FragmentSkillInfo> {
public:
    using TunedSkill::TunedSkill;

    void OnSocketReport(const GAMEPROTO_CS_FRAGMEN_SOCKET& message);
    void OnFragmentBoom(std::uint32_t aiIndex);  ///< of the fragment
    void OnOwnerDeath();                         ///< its fragments disappear
};
