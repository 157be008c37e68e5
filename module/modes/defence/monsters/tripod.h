// The boss of the Shipyard. It rises out of the ground and stands there. By its phase it sweeps a wall of light between
// two nodes of the level, or sends two missiles, whose aims creep toward players until they lock.
#pragma once

#include "ai/life.h"
#include "modes/defence/controller.h"
#include "modes/defence/server_object.h"
#include "shell/timers.h"

#include <array>

class TriPodController : public AI2ObjectController {
public:
    using AI2ObjectController::AI2ObjectController;
    void BuildBehaviorTree() override;
};

struct TriPodLife {
    enum class Entrance { Hidden, Waiting, Risen };
    enum Skill : int { kNoSkill, kLaser, kMissiles };  // as clients know them

    struct Missile {
        LTVector m_vAim;
        HOBJECT m_hTarget;  ///< null for none: it stays where it is
    };

    // From the scripts. Times in ms, ranges in cm.

    int m_nLaserDamage = 0;
    float m_fLaserWidth = 0;  ///< to each side
    float m_fLaserReadyTime = 0;
    float m_fLaserTime = 0;
    float m_fLaserWaitTime = 0;
    int m_nMissileDamage = 0;
    float m_fMissileRange = 0;
    float m_fAimTime = 0;
    float m_fAimSpeed = 0;  ///< cm a second
    float m_fLockRange = 0;
    float m_fLockTime = 0;
    float m_fBoomTime = 0;

    // The same, by phase.

    float m_fSkillCoolTime = 0;
    float m_fLaserRate = 0;  ///< percent
    float m_fMissileRate = 0;

    Entrance m_eEntrance = Entrance::Hidden;
    std::uint32_t m_nEntranceStart = 0;  ///< clock
    LTVector m_vPlace;

    Skill m_eSkill = kNoSkill;
    int m_nStage = 0;  ///< from 1
    TimeController m_StageTimer;
    TimeController m_CoolTimer;

    int m_nLaserPattern = -1;
    LTVector m_vLaserStart, m_vLaserEnd, m_vLaser;
    std::array<std::uint32_t, 5> m_LaserTouch{};  ///< clock of each player's last burn; 0: not touched yet

    std::array<Missile, 2> m_Missiles;
    std::uint32_t m_nLastAim = 0;  ///< clock
};

class TriPod : public WithLife<AI2ServerObject, TriPodLife> {
public:
    TriPod() { m_strTypeName = "TriPod"; }
    const char* GetWeaponClass() const override { return "SprinterWeapon"; }  ///< which it never uses
    std::unique_ptr<AIObjectController> CreateController() override;
    void LoadKindRecord() override;
    void OnSpawn(const LTVector& position, const LTRotation& rotation, int team) override;
    void OnUpdate(float seconds) override;
    void OnPhaseReset() override;
    void OnPhaseChanged(int previous, int current) override;
    void SyncToClient(HCLIENT client) override;
    bool ApplyDamage(HOBJECT attacker, DamageStruct& hit) override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
    void BossCarePayout(PlayerInformation&) override {}
    void UpdateMovement() override {}
    LTVector FindGroundPoint(const LTVector& point, bool objectsFirst, bool* found = nullptr) override;

private:
    void UpdateEntrance();
    void SendOpening(HCLIENT client) const;  ///< null: to all
    void PutAt(const LTVector& place);

    // Skills: tripod_skills.cpp

    void UpdateSkills();
    void ChooseSkill();
    bool PrepareLaser();  ///< false when it can't begin
    bool PrepareMissiles();
    void EnterStage(int stage, float milliseconds);
    void NextStage();
    void UpdateLaser();
    void BurnPlayers();
    void UpdateAims();
    void ExplodeMissiles();
    void SendSkill(HCLIENT client) const;  ///< to somebody who comes during it
    void SendAims(const LTVector& first, const LTVector& second, HCLIENT client = {}) const;  ///< where they move
};
