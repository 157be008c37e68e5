// A person in kGameTypeZeda4Expansion with its expansion: as a mutant he throws parasites, and may become the
// terminator; as a soldier, the human boss.
#pragma once

#include "modes/nano/expansion_fighter.h"
#include "modes/nano/skill_cool_down.h"
#include "player/player_obj.h"

/// What a mutant's skills have begun. It ends with each life.
struct ExpansionSkills {
    TimeController m_SkillTimer = kReady;  ///< cool-down of the level mutants' skills
    bool m_bParasiteSkillArmed = false;    ///< reported, and its grenade not taken yet

    // Health comes back to who stands still.
    bool m_bRegainRequested = false;
    bool m_bStandsStill = false;
    LTVector m_vStill;
    TimeController m_RegainTimer = kReady;
};

class GamePlayer_Zeda4ModeExpansion : public ExpansionCharacter<CPlayerObj>, private ExpansionSkills {
public:
    void BeginRound();  ///< with all parasites, and no right to be the terminator
    std::uint16_t GetParasitesRemoved() const { return m_nParasitesRemoved; }
    void OnSwitchArchDevilTerminator();

    void OnMessage(HOBJECT sender, MessageReader message) override;
    void InitialUpdate(void* data, float value, bool aiObject) override;
    void Respawn(bool nano, std::uint32_t option, int respawnCode) override;
    bool ResumedRespawn(bool nano) override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
    void OnParasiteRemoved() override;
    void HumanBossRecovery() override;
    void BecomeHumanBoss(int health) override;
    void OnAbsorbDeadNano(bool absorbed, bool byDamage) override;
    void AddNanoModeScore(int event, int userNumber) override;
    bool BooksHitOn(const CCharacter& victim, bool isReported) const override;
    float AdjustReportedDamage(std::uint16_t damage) const override;

    // Skills, the grenade, and health that comes back. Bodies: expansion_skills.cpp

    void OnGrenadeThrown(std::uint16_t weaponId);

    bool SendNanoAbilityAndSkill(int nanoId) override;
    void DrainNanoHealth(int skill) override;
    void OnNanoReportActiveSkill(const GAMEPROTO_CS_NANO_REPORT_ACTIVE_SKILL& report) override;
    bool OnNano3ChangeWeapon(MessageReader message) override;
    bool HandleNanoReportEndSkill(MessageReader message) override;
    bool MayThrowGrenade() override;
    void EndThrowSkill(const WeaponBute& thrown) override;
    bool OnNanoRegainHpStart(MessageReader message) override;
    void SendVelocity(const LTVector& position, const LTVector& velocity, bool flagA, bool flagB,
                      bool hasVelocity) override;

private:
    static void OfferArchDevilTerminator();  ///< to everybody who has a right to it
    bool ThrowsParasites() const;            ///< mutants of the three levels
    bool ThrowsBySkill() const;
    bool StartsSkill(int skill);
    bool TakesSkillWeapon(int skill);
    bool IsSkillReady();
    void WaitToRegain(const LTVector& position);

    int m_nParasitesLeft = 0;
    std::uint16_t m_nParasitesRemoved = 0;  ///< from others, in the match
    int m_nBossHealth = 0;                  ///< the most that a human boss recovers
    bool m_bMayBeTerminator = false;
    bool m_bTerminatorOffered = false;
};
