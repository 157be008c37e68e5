// What fights in a Wave match without being a character: towers, armoured cars, camps, and what explodes.
#pragma once

#include "protocol/wave.h"
#include "world/level_object.h"

#include <cstdint>
#include <string_view>

class WaveObject : public LevelObject {
public:
    bool IsHurtBy(HOBJECT attacker) const override { return true; }

    using LevelObject::GetPosition;
    using LevelObject::GetRotation;
    virtual LTVector GetFirePosition() const { return {}; }  ///< where it shoots from, and where soldiers aim

    bool IsTeam(int team) const { return m_nTeam == team; }
    /// The attacker need not be a character. A fatal hit takes the object out of the world.
    virtual void TakeDamage(HOBJECT attacker, DamageStruct& hit);

    int m_nKind = kWaveNoStructure;
    std::int32_t m_nHealth = 0;
    std::int32_t m_nMaxHealth = 0;
    std::uint8_t m_nTeam = 0xFF;  ///< 0, 1 or kNoTeam

protected:
    void OnAllObjectsCreated() override;
    void OnHit(HOBJECT attacker, const DamageStruct& dealt) override;
    virtual void OnDestroyed(HOBJECT attacker, const DamageStruct& hit);

    /// Nothing when the model has none of that name.
    void SetDimsFromAnimation(std::string_view animation, float factor) const;
    void SendPointsToRoundMgr(int team, int points) const;
    int GetOtherTeam() const { return m_nTeam == 0 ? 1 : 0; }

private:
    void SetCreateMessage() const;  ///< what clients learn when they come to know of it
    void SendSyncInfo(HOBJECT attacker) const;
    void SendDestroyMessage(HOBJECT attacker, const DamageStruct& hit) const;
};

/// How far below an object of the level its structure may stand.
LTVector FindStructureGround(const LTVector& position);

/// The side for which somebody hurts structures: a player's, a soldier's, or kNoTeam.
std::uint8_t GetAttackerTeam(HOBJECT attacker);
