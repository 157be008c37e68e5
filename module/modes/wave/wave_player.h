// A player of the Wave modes. Only his shots are special: soldiers are hit like things, and structures are guarded.
#pragma once

#include "player/player_obj.h"

#include <boost/container/static_vector.hpp>

#include <array>
#include <cstdint>
#include <vector>

class GamePlayer_Wave : public CPlayerObj {
public:
    static constexpr std::uint16_t kMortarShell = kNoWeapon;  ///< in place of a weapon

    const FightSteps& GetFightSteps() const override;
    void OnMsgClientFire(GAMEPROTO_CS_CLIENTFIRE& fire) override;
    void OnMsgDamage(const GAMEPROTO_CS_DAMAGE& request) override;
    void OnDamageAI(const GAMEPROTO_CS_DAMAGE_AI& request) override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
    void NoteLaunch(std::uint16_t weaponId, float damage);  ///< of what flies and explodes at the clients

    // What his client may ask for once each time. False when it had its turn.

    bool TakeDeathExplosion();
    bool TakeJokerShot();

    std::array<std::uint16_t, kBagCount> m_anBagCard{};  ///< game types 20 and 25: the tech cards that he has worn

private:
    struct Launch {
        std::uint16_t weaponId;
        float damage;        ///< the most that it does
        std::uint32_t time;  ///< clock, ms
        std::vector<HOBJECT> victims;
    };

    void NoteThrows(std::uint16_t weaponId);
    bool TakeLaunchHit(std::uint16_t weaponId, HOBJECT victim, std::uint16_t& damage);

    boost::container::static_vector<Launch, 8> m_Launches;  ///< oldest first
    bool m_bDeathGrenade = false;                           ///< he has died since the last one went off
    bool m_bJokerShot = false;                              ///< fired, and nobody reported as hit yet
};
