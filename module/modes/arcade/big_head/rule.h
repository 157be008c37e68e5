// Big heads: a team collects points by its kills. When it has enough, its show time begins: all of it are big heads for
// a while, who fight with a weapon of their own and can take a lot.
#pragma once

#include "protocol/big_head.h"
#include "rules/game_rule.h"

#include <array>

class GamePlayer_BigHead;

struct BigHeadTeam {
    int m_nPoints = 0;
    float m_fShowTime = 0;  ///< seconds that are left, 0 for none

    bool IsInShowTime() const { return m_fShowTime > 0; }
};

/// A show time that is over.
struct BigHeadShow {
    std::array<std::uint8_t, 7> m_nKillers{};  ///< how many slots have killed nobody, one, up to six and more
    std::uint8_t m_nTeam = 0;
    std::array<std::uint8_t, 2> m_nPlayers{};  ///< of each team, at its end
};

struct BigHeadMatch {
    std::array<BigHeadTeam, 2> m_Teams;
    std::array<int, kMaxPlayers> m_nShowKills{};  ///< in the running show time, by slot
    std::vector<BigHeadShow> m_Shows;
    std::array<int, 3> m_nAwards{-1, -1, -1};  ///< user numbers: best scorer, big-head killer and hunter
};

class GameRule_BigHead : public RuleOfMatch<GameRule, BigHeadMatch> {
public:
    static GameRule_BigHead& GetInstance();

    const char* GetPlayerClass() override { return "GamePlayer_BigHead"; }
    void OnPostStartWorld() override;
    void StartMatch() override;
    void Update(float seconds) override;
    void OnRoundEnd(RoundResult& result) override;
    void FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) override;
    void LogInClient(HCLIENT client, std::uint8_t player) override;
    void LogOutClient(HCLIENT client, std::uint8_t player) override;
    void OnWearSack(CPlayerObj* player) override;
    void OnCharacterDamaged(CCharacter* victim, HOBJECT attacker, DamageStruct& hit) override;
    void OnCharacterKilledEx(HOBJECT victim, HOBJECT attacker, float& amount, int health, int damageType) override;
    void OnCharacterKilled(HOBJECT killer, CCharacter* victim, DamageStruct& hit) override;

    bool IsInShowTime(const CCharacter& character) const;
    float GetSpeedFactor() const { return m_Settings.m_fSpeed; }
    int GetWeapon() const { return m_Settings.m_nWeapon; }

private:
    struct Settings {
        float m_fDamage = 0;       ///< share of a hit that a big head doesn't feel
        float m_fKnifeDamage = 0;  ///< the same of a blow
        float m_fSpeed = 1;
        int m_nShowPoints = 0;
        int m_nShowTime = 0;  ///< seconds
        int m_nWeapon = -1;
        std::array<int, 5> m_nKillPoints{};  ///< by the killer's head level
        // What a kill is worth beside them.
        int m_nKnife = 0;
        int m_nGrenade = 0;
        int m_nHeadshot = 0;
        int m_nBigHead = 0;
        int m_nWallShot = 0;
    };

    void ReadScripts();
    bool IsBigHeadsBlow(HOBJECT attacker, int damageType) const;
    int GetKillPoints(const GamePlayer_BigHead& killer, const CCharacter& victim, const DamageStruct& hit) const;
    void AddTeamScore(std::uint8_t team, int points);
    std::span<int> GetShowKills(std::uint8_t team);  ///< of its half of the slots, also those that are free
    void StartShowTime(std::uint8_t team);
    void EndShowTime(std::uint8_t team, bool atRoundEnd);
    void SendTime(std::uint8_t team, HCLIENT client, bool atRoundEnd = false) const;
    void SendShowKills(std::uint8_t team, HCLIENT client) const;

    Settings m_Settings;
};
