// A player of the defence maps.
#pragma once

#include "modes/aimode/ai_mode_player_ex.h"

#include <string>

class CAI2PlayerController : public CAIModePlayerControllerEx {
public:
    CAI2PlayerController();
    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override;
    void OnMessage(HOBJECT player, MessageReader message) override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
    void ResetAIMode() override;
    bool CanBeHealed() override;  ///< at most once in 2 s

    virtual bool OnComboKill();                    ///< he has killed a monster; true when it counts
    virtual float GetAttackMultiplier() const;     ///< on his hits on monsters
    virtual int GetRank(int seconds, int reward);  ///< for the match report; no seconds when the core is lost
    void LeaveDefenceTower();                      ///< the tower answers when he is out of it
    /// What a bonus round has brought him: ready, or on from now on for whole seconds.
    void SetAttackBonus(bool on, float seconds, float ratio);

    HOBJECT m_hFuelArea;  ///< where he stands, and the structure that it feeds
    HOBJECT m_hFuelStructure;
    HOBJECT m_hTower;              ///< the defence tower that has taken him
    bool m_bLightningRod = false;  ///< he has thrown one, and may say once where it strikes
    int m_nRank = 0;
    int m_nComboKills = 0;

protected:
    virtual std::string GetRankName() const { return "AI2"; }  ///< of the map, in script names

private:
    TimeController m_AttackBonus;
    float m_fAttackRatio = 1;

    void OnFuelReply(int amount, bool isAccepted);

    std::uint32_t m_nLastHeal = 0;  ///< clock, ms
    bool m_bHealed = false;
};
