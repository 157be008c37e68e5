// One shot of a player, from his client's report to what everybody sees of it. The client has found out itself what the
// bullets hit; nothing of that is believed that can be checked. Bodies: shot.cpp, shot_hits.cpp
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

    void Handle();

private:
    enum class Hit {
        Shown,      ///< goes into the broadcast
        Left,       ///< doesn't, but the bullet flies on
        EndsBullet  ///< whatever else the bullet has hit is ignored
    };

    // What is refused costs nothing, and is answered by nothing.

    bool IsCharged() const { return m_Fire.m_nChargeShotId != kNoWeapon; }
    void RepairVectors();
    CWeapon* ChooseWeapon() const;  ///< null when the player has no such weapon
    bool IsAllowed();

    void LoadSpecialBullet();
    void CountRounds() const;
    bool IsMuzzleNear();
    void Fire();
    void FillDamage();
    void FillBroadcast();
    void ReportMultiKill() const;
    void Broadcast();
    void FinishShot() const;
    void FinishMessage() const;

    void FlyBullet(int bullet);
    void MeasureDamage(const ClientHit& hit);
    Hit HitCharacter(ClientHit& hit, bool isFirst);
    Hit HitOther(const ClientHit& hit, bool isFirst);
    bool IsInReach(const ClientHit& hit, const LTVector& target, bool isFirst);
    bool IsTooFast();
    bool HasClearLine(const ClientHit& hit) const;
    bool IsAimPlausible() const;
    bool IsDamagePlausible(const ClientHit& hit, int targetModel);

    CPlayerObj& m_Shooter;
    GAMEPROTO_CS_CLIENTFIRE& m_Fire;
    CWeapon* m_pWeapon = nullptr;
    const WeaponBute* m_pRecord = nullptr;
    LTVector m_vShooter;
    bool m_bCounted = false;        ///< the round counts for the match
    std::optional<bool> m_TooFast;  ///< judged at the first hit, and the same for all others
    DamageStruct m_Damage;          ///< of one hit after the other
    GAMEPROTO_SC_FIRE m_Broadcast;

    boost::container::static_vector<HOBJECT, 4> m_Victims;
    bool m_bFirstHitMarked = false;
    bool m_bHitCharacter = false;
    bool m_bCheated = false;  ///< the rule doesn't hear of the shot's end
};
