// A player of the tagging mode. What would kill him brings him down: he can do nothing until somebody has helped him
// up, and dies when nobody does in time.
#pragma once

#include "character/damage.h"
#include "player/player_obj.h"

#include <bitset>
#include <optional>

struct GAMEPROTO_CS_SAFE_PICKUPWEAPONREQ;

/// While he is down. It ends with his life.
struct TaggingPlayerLife {
    struct Groggy {
        TimeController m_Timer;
        HOBJECT m_hAttacker;
        DeathBlow m_Blow;  ///< that he will have died of
    };
    struct Tag {
        TimeController m_Timer;
        HOBJECT m_hRescuer;
    };
    std::optional<Groggy> m_Groggy;
    std::optional<Tag> m_Tag;
};

class GamePlayer_TM2 : public CPlayerObj, private TaggingPlayerLife {
public:
    void OnMessage(HOBJECT sender, MessageReader message) override;
    void Update() override;
    void ResetForRound() override;
    void Respawn(bool nano, std::uint32_t option, int respawnCode) override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
    bool ApplyDamage(HOBJECT attacker, DamageStruct& hit) override;
    void OnScoreInfoOnOff() override;
    void SendStartSetupC4(std::uint8_t player, float setupTime) override;

    // What he can't do while he is down.
    void OnReqDropWeapon(const GAMEPROTO_CS_REQ_DROPWEAPON& request) override;
    void OnMsgWearSackReq(const GAMEPROTO_CS_WEAR_SACK_REQ& request) override;
    void OnMsgClientFire(GAMEPROTO_CS_CLIENTFIRE& fire) override;
    void OnSpecialKick(const GAMEPROTO_CS_SPECIAL_KICK& request) override;
    bool OnMsgFire(std::string_view key) override { return !IsDown() && CPlayerObj::OnMsgFire(key); }
    bool IsAlwaysFalse189() override { return IsDown(); }

    void OnSafePickUp(const GAMEPROTO_CS_SAFE_PICKUPWEAPONREQ& request);
    void OnDefuseRequest(const GAMEPROTO_CS_REQ_CANDEFUSEC4& request);
    void OnTagRequest(GamePlayer_TM2& rescuer, bool isByRescuer, std::uint32_t value);

    bool IsDown() const { return m_bAlive && m_Groggy; }
    /// He dies with his next update, unless somebody is at it already.
    bool IsTimeOver() const { return m_Groggy && m_Groggy->m_Timer.m_bDone; }
    void SendGroggy(HCLIENT client) const;
    void EndRound();
    void BookGps();  ///< once a round

private:
    /// Whom he has met in this round.
    struct Round {
        std::bitset<kMaxPlayers> m_KnockedDown;
        std::bitset<kMaxPlayers> m_Rescued;
        bool m_bGpsBooked = false;
    };

    void FallDown(CCharacter* attacker, const DeathBlow& blow);
    void DieFromGroggy(int damageType);
    void StandUp();
    void CancelTag();
    bool CanBeHelpedBy(GamePlayer_TM2& rescuer);
    bool GoesOn(const Tag& tag);
    void Book(std::bitset<kMaxPlayers>& known, const CCharacter& other, int event);
    void LookForGps();

    Round m_Round;
};
