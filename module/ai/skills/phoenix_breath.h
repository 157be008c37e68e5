// The phoenix breathes fire at the ground, which follows somebody and leaves magma behind.
#pragma once

#include "ai/skills/server_skill.h"

#include <vector>

class CCharacter;

class ServerBossPhoenixBreath : public ServerSkill {
public:
    using ServerSkill::ServerSkill;

    bool Reset() override;
    bool Start(bool announce) override;
    bool End() override;
    void Update() override;
    bool IsReady() override;

    void OnPlayerLeft(HCLIENT client, int slot);

private:
    enum Phase { kIdle, kPrepare, kBreathe, kWindDown };
    struct MagmaZone {
        LTVector m_vPosition;
        std::uint32_t m_nCreated = 0;
    };

    void SetPhase(Phase phase);
    CCharacter* FindTarget() const;    ///< null once he has left
    bool PickTarget(int spared = -1);  ///< anybody but the one in that slot
    void SendTargetInfo() const;
    void ChaseTarget();
    void UpdateMagma();

    float m_fBreathTime = 0;
    float m_fChaseSpeed = 0;  ///< cm a millisecond
    float m_fMagmaDamage = 0;
    float m_fMagmaRange = 0;
    int m_nMagmaLifeTime = 0;
    int m_nMagmaGapTime = 0;

    Phase m_nPhase = kIdle;
    std::uint32_t m_nPhaseStart = 0;
    std::uint32_t m_nLastChase = 0;
    std::uint32_t m_nLastDrop = 0;
    std::uint32_t m_nLastMagma = 0;  ///< when it hurt last
    HOBJECT m_hTarget;
    LTVector m_vBreath;  ///< where it strikes
    std::vector<MagmaZone> m_Zones;
};
