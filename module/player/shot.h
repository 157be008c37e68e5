// One shot of a player, from his client's report to what everybody sees of it. The client has found out itself what the
// bullets hit; nothing of that is believed that can be checked. Bodies: shot.cpp, shot_hits.cpp
//
// What can refuse the whole shot stands in Handle and IsAllowed, what can refuse a hit in HitCharacter, and in HitOther
// for things. A new check belongs there; what it measures goes into cheat/checks.h. What explosions do is reported by
// other messages: damage_reports.cpp.
//
// A mode with shots of its own derives from this, and its player hands them over:
//
//     void GamePlayer_Mode::OnMsgClientFire(GAMEPROTO_CS_CLIENTFIRE& fire) { ModeShot(*this, fire).Handle(); }
#pragma once

#include "character/damage.h"
#include "protocol/fire.h"

#include <boost/container/static_vector.hpp>

#include <optional>

class CPlayerObj;
class CWeapon;
struct WeaponBute;

class PlayerShot {
public:
    PlayerShot(CPlayerObj& shooter, GAMEPROTO_CS_CLIENTFIRE& fire);
    virtual ~PlayerShot() = default;

    void Handle();

protected:
    virtual void Fire();  ///< nothing has stopped it: the bullets fly, and everybody sees it
    virtual bool CountsForMatch() const { return m_bCounted; }  ///< asked once the shot is over
    virtual bool IsHitOnCharacter(HOBJECT object) const;        ///< else it is a thing, and no place is checked
    virtual bool IsGuarded(HOBJECT) const { return false; }     ///< a thing that is worth cheating for
    /// The last check of a hit on a character. A shot with `m_bCheated` doesn't count for the rule.
    virtual bool IsDamagePlausible(const ClientHit& hit, int targetModel);

    bool IsCharged() const { return m_Fire.m_nChargeShotId != kNoWeapon; }

    CPlayerObj& m_Shooter;
    GAMEPROTO_CS_CLIENTFIRE& m_Fire;
    CWeapon* m_pWeapon = nullptr;
    const WeaponBute* m_pRecord = nullptr;
    bool m_bCheated = false;

private:
    enum class Hit {
        Shown,      ///< goes into the broadcast
        Harmed,     ///< does so, too, and has taken the damage
        Left,       ///< doesn't, but the bullet flies on
        EndsBullet  ///< whatever else the bullet has hit is ignored
    };

    // What is refused costs nothing, and is answered by nothing.

    void RepairVectors();
    CWeapon* ChooseWeapon() const;  ///< null when the player has no such weapon
    bool IsAllowed();

    void LoadSpecialBullet();
    void CountRounds() const;
    bool IsMuzzleNear();
    void FillDamage();
    void FillBroadcast();
    void ReportMultiKill() const;
    void Broadcast();
    void FinishShot() const;
    void FinishMessage() const;

    void FlyBullet(int bullet);
    void MeasureDamage(const ClientHit& hit);
    Hit HitCharacter(ClientHit& hit);
    Hit HitOther(const ClientHit& hit);
    bool IsInReach(const LTVector& target);
    bool IsTooFast();
    bool IsTooEarly() const;
    bool HasClearLine(const ClientHit& hit) const;
    bool IsAimPlausible() const;

    LTVector m_vShooter;
    bool m_bCounted = false;        ///< the round counts for the match
    std::optional<bool> m_TooFast;  ///< judged at the first hit, and the same for all others
    DamageStruct m_Damage;          ///< of one hit after the other
    GAMEPROTO_SC_FIRE m_Broadcast;

    boost::container::static_vector<HOBJECT, 4> m_Victims;
    bool m_bFirstHitMarked = false;
    bool m_bHitCharacter = false;
};
