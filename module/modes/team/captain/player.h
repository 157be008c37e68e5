// Who takes part in a captain match. Only the two who fight can hurt each other; the others watch.
#pragma once

#include "character/ai_obj.h"
#include "modes/team/captain/match.h"
#include "modes/team/captain_match.h"
#include "player/player_obj.h"

/// What people and computer players have in common.
struct CaptainMember {
    bool CanBeHurtBy(HOBJECT attacker) const;  ///< while both fight

    CaptainState m_nState = kCaptainNone;
    int m_nDamageGiven = 0;  ///< in this fight
};

class GamePlayer_CaptainMatch : public CPlayerObj, public CaptainMember {
public:
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
    void Respawn(bool nano, std::uint32_t option, int respawnCode) override;  ///< heals him, and lets him watch
    void OnCaptainRespawn();                                                  ///< into a fight
    bool ApplyDamage(HOBJECT attacker, DamageStruct& hit) override;
    void AddTotalKillScoreFromGivenDamage(int damage, bool toMonster, bool earnsPoints) override;
    void SendPlayerInfoToObservers() override;

    // Battle points. They are collected as events, and count once a fight has a result. Bodies: results.cpp

    void AddBattlePointEvent(BattleEvent event);
    void OnFightResult(int kind, std::uint8_t winner, bool isDraw);  ///< kind: a CaptainResult
    void SettleBattlePoints();

    std::vector<BattleEvent> m_BattleEvents;
    int m_nBattlePoints = 0;  ///< of the match
    int m_nRoundPoints = 0;
    int m_nFightWins = 0;    ///< of the round
    int m_nStreakCount = 0;  ///< won fights after another one in the same round
    HOBJECT m_hLastKiller;
    bool m_bTaggedIn = false;      ///< and hasn't won yet
    bool m_bFreshRespawn = false;  ///< hasn't fought in this round
    std::array<std::int16_t, 4> m_nValues{};

private:
    void SendHealthToObservers() const;
    void CountFightWin();
};

class GameAIObj_CaptainMatch : public CAIObj, public CaptainMember {
public:
    void Respawn(bool nano, std::uint32_t option, int respawnCode) override;
    void RespawnAsFighter();
    bool ApplyDamage(HOBJECT attacker, DamageStruct& hit) override;
    void AddTotalKillScoreFromGivenDamage(int damage, bool toMonster, bool earnsPoints) override;
};
