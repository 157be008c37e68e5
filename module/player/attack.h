// What a player's shots, throws and kicks have in common, and the damage that his client reports.
#pragma once

#include "engine/types.h"
#include "player/hit_record.h"

#include <cstdint>

class AIServerObjectBase;
class CCharacter;
class CPlayerObj;
struct ClientHit;
struct DamageStruct;
struct GAMEPROTO_SC_HPINFO_AI;
struct WeaponBute;

// What a client says of places may differ so much from what the server knows, in squared units.
inline constexpr float kMuzzleDistanceSqr = 250 * 250;  // between an attacker and the start of his attack
inline constexpr float kHitDistanceSqr = 300 * 300;     // between a hit and the middle of who is hit

/// A character that is about to be hit. Afterwards it tells what the hit has done.
class HitVictim {
public:
    /// Monsters and other objects aren't followed. Forgets what the character has taken before.
    explicit HitVictim(HOBJECT object);

    explicit operator bool() const { return m_pCharacter != nullptr; }
    HitReport Describe(const DamageStruct& hit) const;
    void Book(CPlayerObj& attacker, const DamageStruct& hit) const;  ///< for the attacker, if it was an enemy
    void Record(CPlayerObj& attacker, const HitReport& hit) const;   ///< the same in any case

private:
    CCharacter* m_pCharacter = nullptr;
    bool m_bWasAlive = false;
    bool m_bWasMutant = false;
    std::uint32_t m_nDeaths = 0;
};

/// Marks the first damaging hit of a shot whose item effect applied; `shared` lasts for the shot.
void MarkFirstShot(DamageStruct& hit, bool& shared);

/// Nobody hurts anybody outside rounds that count, while the sides change, or while the host leaves.
bool IsDamageOn();

void HideHit(ClientHit& hit);  ///< the other clients show it nowhere

AIServerObjectBase* FindMonster(HOBJECT object);  ///< null for none
bool MeetsMonsters(const CPlayerObj& player);     ///< in a match against them, or in a mode that has some

bool IsThrower(const WeaponBute& weapon);                        ///< a special weapon that throws grenades
void CountBagAttack(const CPlayerObj& player);                   ///< one more with the worn bag
float ScaleOwnDamage(const CPlayerObj& attacker, float damage);  ///< what the mode makes of it
/// The most that a client may claim for a hit on a part of the body: a tenth more than the weapon does there.
double GetDamageLimit(const WeaponBute& weapon, std::uint32_t hitPart);

/// What a client calls the damage, unless only the server deals such: it changes what a death counts.
std::int32_t GetClaimedDamageType(std::int32_t type);

void HurtMonster(const CCharacter& attacker, AIServerObjectBase& monster, DamageStruct& hit);
