// A player of an escape.
#pragma once

#include "player/findable_player.h"

struct GAMEPROTO_CS_ESCAPE_TEAMMATCH_AIVIP_ADD_REQ;

// What isn't overridden here behaves as for a FindablePlayer.
class GamePlayer_EscapeTeamMatch : public FindablePlayer {
public:
    void OnMessage(HOBJECT sender, MessageReader message) override;
    void OnVipAddReq(const GAMEPROTO_CS_ESCAPE_TEAMMATCH_AIVIP_ADD_REQ& request);
    void Respawn(bool nano, std::uint32_t option, int respawnCode) override;
    // The steps are the same for all players of this mode.
    const FightSteps& GetFightSteps() const override;
    bool RefusesHit(HOBJECT attacker, const DamageStruct& hit) override;
    // May return the VIP, so callers can't take the result for a player.
    CCharacter* FindAttacker(HOBJECT attacker) override;
    void DescribeDeath(const CCharacter* killer, GAMEPROTO_SC_PLAYERDIE& notice) override;
    void TellMonsterHealth(const CCharacter& attacker, GAMEPROTO_SC_HPINFO_AI& notice) override;

    bool HasEscaped() const { return m_bEscaped; }
    void SetEscaped() { m_bEscaped = true; }  ///< until his next life neither shots nor explosions hurt him

private:
    // Set through SetEscaped, read by RefusesHit and cleared in Respawn.
    bool m_bEscaped = false;
};
