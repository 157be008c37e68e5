// The rule of kGameTypeZeda4Expansion with its expansion: mutants throw parasites, a soldier can become the human boss,
// and then one mutant the terminator.
#pragma once

#include "rules/game_rule.h"
#include "shell/numbers.h"

#include <array>
#include <cstdint>
#include <vector>

/// What the match's report counts.
enum class ExpansionStat {
    InfectionsStarted,
    InfectionsCompleted,
    GrenadesThrown,
    InfectionsInTime,  ///< while the window was open that each grenade opens for everybody
    WindowsMissed,
    Terminators,
    TerminatorOffers,
    kCount
};

/// From the scripts; 0 where they say nothing.
struct ExpansionTuning {
    int m_nMaxInfections = 0;          ///< of one grenade
    int m_nTerminatorPlayers = 0;      ///< in play, before a terminator may appear
    int m_nTerminatorHealth = 0;       ///< the least that he begins with
    int m_nBossRecovery = 0;           ///< health that the human boss gets for a kill
    int m_nGrenadeTime = 0;            ///< seconds in which a grenade can infect
    int m_nParasiteHealth = 0;         ///< soldiers shoot it out of its carrier
    float m_fInfectionTime = 0;        ///< seconds until the carrier is a mutant
    int m_nParasitesPerRound = 0;      ///< of each mutant
    int m_nParasiteSkillHealth = 500;  ///< what the skill costs
};

struct ExpansionMatch {
    /// At most one for each thrower.
    struct Grenade {
        std::uint8_t m_nThrower = kNoPlayer;
        int m_nInfectionsLeft = 0;
        float m_fTimeLeft = 0;  ///< seconds
    };

    bool m_bTerminatorDecided = false;
    bool m_bHumanBoss = false;  ///< there is one, or was in this round
    int m_nInPlay = 0;          ///< characters, when the first mutants were chosen
    std::vector<Grenade> m_Grenades;
    std::array<std::uint16_t, static_cast<int>(ExpansionStat::kCount)> m_anStat{};
    float m_fWindowLeft = 0;  ///< seconds; 0: closed
};

class GameRule_Zeda4ModeExpansion : public RuleOfMatch<GameRule, ExpansionMatch> {
public:
    static GameRule_Zeda4ModeExpansion& GetInstance();

    const char* GetPlayerClass() override;
    const char* GetAIClass() override;
    void OnRoomInfoSet(CRoundMgr& roundMgr, std::span<UserInfo> users) override;
    void ReleaseMatchObjects() override { m_Grenades.clear(); }
    void StartMatch() override;
    void LogInClient(HCLIENT client, std::uint8_t player) override;
    void Update(float seconds) override;
    void OnRoundEnd(RoundResult& result) override;
    void FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) override;
    void OnNanoHPTable() override;
    void OnThrowGrenade(CCharacter* thrower, const GAMEPROTO_SC_THROWGRENADE& grenade) override;

    const ExpansionTuning& Tuning() const { return m_Tuning; }
    bool CanActivateArchDevilTerminator() const;
    void AddExpansionStat(ExpansionStat stat);
    void AddParasiteGrenade(std::uint8_t thrower);
    bool UseParasiteGrenadeInfection(std::uint8_t thrower);  ///< false when his grenade infects nobody any more

private:
    ExpansionTuning m_Tuning;
};
