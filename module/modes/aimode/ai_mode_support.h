// Bombs and air strikes of the supply boxes in matches against monsters. The round manager has one for each match.
#pragma once

#include <cstdint>
#include <set>

class CCharacter;

class AIModeSupport {
public:
    void Init();
    void Update();  ///< at every update of the round manager
    void Clear();
    /// At the boss, if there is one.
    void StartAirStrike(CCharacter* owner, int bossDamage, int score);
    std::uint16_t RegisterBombs();  ///< two new ones for a bonus round; answers the id of the first
    int GetBombCount() const;
    void OnBombExploded(std::uint16_t bomb);

private:
    std::set<std::uint16_t> m_Bombs;  ///< those that haven't gone off
    std::uint16_t m_nNextBomb = 0;
};
