// A player of the Wave modes. Only his shots are special: soldiers are hit like things, and structures are guarded.
#pragma once

#include "player/player_obj.h"

#include <array>
#include <cstdint>

class GamePlayer_Wave : public CPlayerObj {
public:
    const FightSteps& GetFightSteps() const override;
    void OnMsgClientFire(GAMEPROTO_CS_CLIENTFIRE& fire) override;
    void OnMsgDamage(const GAMEPROTO_CS_DAMAGE& request) override;

    // What his client may ask for once each time. False when it had its turn.

    bool TakeDeathExplosion();
    bool TakeJokerShot();

    std::array<std::uint16_t, kBagCount> m_anBagCard{};  ///< game types 20 and 25: the tech cards that he has worn

private:
    std::uint32_t m_nExplodedLife = 0;  ///< the last one whose end has set off an explosion, counted from 1
    bool m_bJokerShot = false;          ///< fired, and nobody reported as hit yet
};
