// The bosses of the arena. Each has three phases, by its health.
#pragma once

#include "ai/scripted/server_object_ex.h"

#include <cstdint>

class BossAIServerObject : public AIServerObjectEx {
public:
    BossAIServerObject() { m_strTypeName = "BossAIServerObject"; }

    void OnPhaseReset() override;
    void SetHealth(int health) override { m_nHealth = health; }
    void UpdateMovement() override;  ///< it looks where it walks, unless a skill aims it
    void SetFacing(const LTVector& direction) override;

    BossAIServerObject* GetHost() const;  ///< whose weapon it is; null for all others

protected:
    /// Use rate and cool-down of a skill, from the scripts. What they don't say stays.
    void TuneSkill(std::uint32_t type, const std::string& percentName, const std::string& coolTimeName);

private:
    const void* m_pAimingSkill = nullptr;  ///< the one that has turned it: only compared
};

void ReleaseFromTornadoes(int slot);
void TellBossesOfLeaver(HCLIENT client, int slot);
