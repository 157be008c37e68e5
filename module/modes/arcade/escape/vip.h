// The VIP of an escape: team 1 escorts him, team 0 hunts him. The server drives him.
#pragma once

#include "ai/server_object_base.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <vector>

class AIVipStateController;
struct AIModelRow;
struct AIObjectTypeRow;

enum VipMoveMode : int { kVipWalks = 0, kVipEscaped = 1, kVipStill = 2 };

/// Animations, as the clients number them.
enum VipAnimation : int { kVipIdle = 0, kVipWalk = 4, kVipShoot = 8 };

/// What a life changes.
struct VipLife {
    VipMoveMode m_eMoveMode = kVipStill;
    int m_nAnimation = kVipIdle, m_nPreviousAnimation = kVipIdle;
    std::array<int, 2> m_anPlaying{-1, -1};  ///< animations of the model, by tracker
    float m_fShotAnimation = 0;              ///< seconds that are left of it

    HOBJECT m_hTarget;
    int m_nShotsLeft = 0;   ///< of a burst
    float m_fPause = 0;     ///< seconds until the next burst
    float m_fNextShot = 0;  ///< seconds until the next shot of a burst

    LTVector m_vVelocity;
    LTVector m_vCourse;  ///< in which he last walked; he stands for a moment at each corner
    float m_fSpeed = 0;
    std::vector<LTVector> m_Path;
    std::size_t m_nPathIndex = 0;  ///< the point that he walks to
    bool m_bTurning = false;
    float m_fTurnTime = 0;
    LTRotation m_rTurnStart, m_rTurnEnd;
};

class AIVipServerObject : public AIServerObjectBase, private VipLife {
public:
    AIVipServerObject();
    ~AIVipServerObject() override;

    // --- Life: vip.cpp

    void InitialUpdate(void* data, float value, bool aiObject) override;
    void Setup(const AIObjectTypeRow& type, const AIModelRow& model, int weaponId, std::uint8_t team);
    void Respawn(bool nano, std::uint32_t option, int respawnCode) override;  ///< at the level's "GameStartPointAIVip"
    void Update() override;
    void ResetForReuse() override;

    void RequestReadyState();  ///< he gets going
    void OnEscaped();
    bool IsEscaped() const { return m_eMoveMode == kVipEscaped; }
    bool IsControllerIdle() const;  ///< nobody has made him go yet, or he has escaped
    std::uint8_t GetTeam() const { return m_nTeam; }
    void SetAnimation(int animation);
    void ResyncToClients(HCLIENT client);  ///< a null client: all

    // --- Movement: vip_movement.cpp

    bool MoveTo(const LTVector& place, VipMoveMode mode);  ///< from where he stands; false when there is no way
    bool HasPath() const { return !m_Path.empty(); }
    void ResetPath();
    void SetMoveMode(VipMoveMode mode);

    // --- Fights: vip_fight.cpp

    bool HasTarget() const { return static_cast<bool>(m_hTarget); }
    void AcquireTarget();  ///< the nearest enemy whom he sees; computer players don't count
    bool CanSeeTarget(HOBJECT object, float range) const;  ///< range 0: any
    bool ApplyDamage(HOBJECT attacker, DamageStruct& hit) override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
    bool IsOnSideOf(const CCharacter& attacker) const override;

private:
    struct Range {
        int m_nFrom = 0, m_nTo = 0;
        int Roll() const;
    };

    void ReadTuning();
    void TakeWeaponInHand();
    void Play(int animation);
    void UpdateAnimation(float seconds);
    void SendAnimation(HCLIENT client) const;
    void SendHealth(HCLIENT client) const;

    void UpdateMovement(float seconds);
    void Step(float seconds);
    void StandOnGround();
    float GetWalkingSpeed() const;
    void FaceTowards(const LTVector& point);
    void UpdateTurn(float seconds);
    void SendPosVelocity(HCLIENT client) const;

    void UpdateAttack(float seconds);
    bool Fire();
    bool IsShotAccurate(float metres) const;
    int PickHitBox() const;
    void LoseHealth(HOBJECT attacker, DamageStruct& hit, int damage);

    std::unique_ptr<AIVipStateController> m_pController;  ///< null before InitialUpdate
    std::array<int, 3> m_anAnimation{-1, -1, -1};         ///< of his model: to stand, walk and shoot with his weapon
    std::uint8_t m_nTeam = 255;
    float m_fMaxSpeed = 0;
    unsigned m_nNavSlot = 0;
    int m_nWalkAnimation = kVipIdle;

    // Script values.
    float m_fViewRange = 0;
    float m_fViewCosine = 1;
    float m_fAccuracy = 0, m_fAccuracyDistance = 0;
    Range m_BurstLength;
    Range m_BurstPause;                     ///< ms
    std::array<int, 3> m_anHitBoxWeight{};  ///< head, chest and belly
};
