// It hangs from the ceiling, and hurts those of its attackers who are below it.

#include "ai/server_object.h"
#include "ai/skills/server_skill.h"
#include "character/damage.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "shell/globals.h"

#include <algorithm>
#include <array>

namespace {

class ServerSpiderDamagerZoneSkill : public TunedSkill<SpiderDamagerZoneInfo> {
public:
    using TunedSkill::TunedSkill;

    bool Reset() override;
    bool Start(bool announce) override;
    void Update() override;

private:
    struct Hit {
        HOBJECT victim;
        float time = 0;  ///< engine seconds
    };
    Hit* FindDue();  ///< null when nobody is

    std::array<Hit, 16> m_LastHits;  ///< by slot
};

bool ServerSpiderDamagerZoneSkill::Reset() {
    m_LastHits = {};
    return ServerSkill::Reset();
}

bool ServerSpiderDamagerZoneSkill::Start(bool announce) {
    return ServerSkill::Start(announce) && m_pOwner->m_nHealth > 0;
}

ServerSpiderDamagerZoneSkill::Hit* ServerSpiderDamagerZoneSkill::FindDue() {
    constexpr float kInterval = 3;
    const float height = m_pOwner->GetPosition().y;
    for (const PlayerInformation& attacker : m_pOwner->m_listPlayerInfo) {
        CCharacter* const victim = FindCharacterById(attacker.hCharacter);
        if (!victim || victim->tCharacterIndex >= m_LastHits.size() || !(height > victim->GetPosition().y)) continue;
        Hit& last = m_LastHits[victim->tCharacterIndex];
        if (last.victim != victim->m_hObject) last = {victim->m_hObject, 0};
        if (last.time + kInterval < g_pServer->GameTime()) return &last;
    }
    return nullptr;
}

/// Whether it is in use or not. A hit can change the list of attackers, so each one looks through it anew.
void ServerSpiderDamagerZoneSkill::Update() {
    constexpr float kDamage = 5;
    while (HasOwner() && m_pOwner->m_bAlive) {
        Hit* const due = FindDue();
        if (!due) return;
        due->time = g_pServer->GameTime();
        DamageStruct{.m_fDamageAmount = kDamage, .m_eDamageType = kDamageSpiderZone}.Send(m_pOwner->m_hObject,
                                                                                          due->victim);
    }
}

const SkillRegistration<ServerSpiderDamagerZoneSkill> kSpiderDamagerZone{kSkillSpiderDamagerZone};

}  // namespace
