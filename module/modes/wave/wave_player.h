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
    void OnDamageAI(const GAMEPROTO_CS_DAMAGE_AI& request) override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;

    // What his client may ask for once each time. False when it had its turn.

    bool TakeDeathExplosion();
    bool TakeJokerShot();

    std::array<std::uint16_t, kBagCount> m_anBagCard{};  ///< super soldiers: the tech cards that he has worn

private:
    bool m_bDeathGrenade = false;  ///< he has died since the last one went off
    bool m_bJokerShot = false;     ///< fired, and nobody reported as hit yet
};
