// Turns what a player of a Vazu6 match does into points, by the prices of his side.
#pragma once

namespace Nano {

class GamePlayerController_Vazu6;
class PlayerScore_Vazu6;

class ScoreCollector_Vazu6 {
public:
    explicit ScoreCollector_Vazu6(GamePlayerController_Vazu6& controller);
    virtual ~ScoreCollector_Vazu6() = default;

    virtual void OnRoundWin() = 0;
    virtual void OnDamageDealt(int damage) = 0;
    virtual void OnKill(bool topLevel) = 0;  ///< was the victim armoured, or the human boss
    virtual void OnInfect() {}
    virtual void OnDeath() = 0;

protected:
    GamePlayerController_Vazu6& m_Controller;
    PlayerScore_Vazu6& m_Score;
};

class NanoScoreCollector_Vazu6 : public ScoreCollector_Vazu6 {
public:
    using ScoreCollector_Vazu6::ScoreCollector_Vazu6;

    void OnRoundWin() override;
    void OnDamageDealt(int damage) override;
    void OnKill(bool topLevel) override;
    void OnInfect() override;
    void OnDeath() override;
};

class SoldierScoreCollector_Vazu6 : public ScoreCollector_Vazu6 {
public:
    using ScoreCollector_Vazu6::ScoreCollector_Vazu6;
    ~SoldierScoreCollector_Vazu6() override;

    void Start();  ///< from now on he also earns something for his cuts

    void OnRoundWin() override;
    void OnDamageDealt(int damage) override;
    void OnKill(bool topLevel) override;
    void OnDeath() override;

private:
    int m_nDamage = 0;  ///< that hasn't been paid yet
};

}  // namespace Nano
