// The common root of all characters that the server itself drives. Monsters (ai/server_object.h), soldiers of the Wave
// mode, server bots and the VIP stand on it.
#pragma once

#include "ai/records.h"
#include "character/character.h"

#include <cstdint>

class AIServerObject;
struct DamageStruct;
struct WeaponBute;

class AIServerObjectBase : public CCharacter {
public:
    AIServerObjectBase();
    ~AIServerObjectBase() override;

    virtual AIServerObject* SelfAsMonster() { return nullptr; }  ///< null for soldiers, bots and the VIP
    virtual int GetAIObjectType() const { return m_eAIObjectType; }
    virtual void ReleaseParts() {}   ///< controller, timers and the like
    virtual void ResetForReuse() {}  ///< the manager takes it back
    virtual int GetMoveType() const { return m_eMoveType; }
    virtual int GetAIKind() const { return m_nAIKind; }
    virtual void SetAIKind(int kind) { m_nAIKind = kind; }
    virtual int GetAIIndex() const { return m_nAIIndex; }
    virtual void SetAIIndex(int index) { m_nAIIndex = index; }
    virtual void SetGridCell(int cell) { m_nGridCell = cell; }
    virtual int GetGridCell() const { return m_nGridCell; }
    virtual int GetAITableIndex() const { return m_nAITableIndex; }
    virtual void SetDeathTime(float roundTime) { m_fDeathTime = roundTime; }
    virtual AIStatRecord& GetAIData() { return m_AIData; }
    virtual bool AddPlayerInfo(CCharacter* character) { return true; }  ///< false when he has a record already
    virtual bool IsReachable(const LTVector& from, const LTVector& to, bool check) { return true; }
    virtual void StartDespawnTimer(std::uint32_t milliseconds) {}
    /// Who stands where this one wants to go; `position` is set to where he stands.
    virtual AIServerObjectBase* FindBlockingAIObject(const LTVector& from, const LTVector& to, LTVector& position);
    virtual void OnBlocked(const LTVector& direction) {}
    virtual void SyncToClient(HCLIENT client) {}  ///< tells a joining client how it stands
    virtual void SendRespawnData() {}             ///< right after the announcement
    virtual void SetFlashBlind(float percent, std::uint32_t milliseconds) {}
    virtual float GetCorpseDelay() const { return 5.0f; }                            ///< seconds
    virtual void ApplySlowEffect(CCharacter* attacker, const WeaponBute* weapon) {}  ///< hurts over time
    /// Causes: 1 its time is over, 3 all are killed. False when it could not be hurt.
    virtual bool Kill(int cause, BaseClass* attacker, int damageType, int weaponId) { return false; }
    virtual void SetSpawned(bool spawned) { m_bSpawned = spawned; }
    virtual bool IsSpawned() const { return m_bSpawned; }
    virtual void SetHoldsGroupPause(bool holds) { m_bHoldsGroupPause = holds; }
    virtual bool GetHoldsGroupPause() const { return m_bHoldsGroupPause; }
    virtual void SetTimedSpeedFactor(float seconds, float factor) {}
    virtual void ApplyHitSlow(const DamageStruct& hit) {}

    int m_eAIObjectType = 0;      ///< 0 monster, 1 soldier of the Wave mode, 2 bot
    int m_nAIKind = -1;           ///< picks class and pool: ai/kinds.h
    int m_nAIIndex = -1;          ///< the manager's key, in every message about this object
    int m_nAITableIndex = 0;      ///< row of host table 29
    int m_nDamageMessageId = -1;  ///< sent to all clients with every hit; -1 none
    AIStatRecord m_AIData;
    int m_eMoveType = 1;       ///< 0 straight to the point, 1 along the path
    int m_nModelType = 0;      ///< for the damage checks of clients
    int m_nStartMoveType = 0;  ///< as the row has it
    int m_nGridCell = -1;
    float m_fDeathTime = 0;  ///< round time
    int m_nOwnerIndex = -1;  ///< control key: number of the row that it came from
    float m_fRespawnDelay = 0;
    int m_eBehaviorState = 52;           ///< state that its controller starts in
    bool m_bAnnouncePhysicsFlag = true;  ///< off until the spawn animation has started
    float m_fBodyRadius = 60.0f;
    AITargetRecord m_Target;
    bool m_nAnimSet = false;  ///< uses the animation names without a weapon
    float m_fScale = 1.0f;    ///< times 140 is its height
    bool m_bWeaponObject = true;
    bool m_bNoKillAll = false;
    bool m_bBossHP = false;  ///< the round manager follows its health
    bool m_bSpawned = false;
    bool m_bHoldsGroupPause = false;
};

/// Null for none, too. The managers ask it of all their objects again and again, and a cast by type takes far longer.
inline AIServerObject* AsMonster(AIServerObjectBase* object) { return object ? object->SelfAsMonster() : nullptr; }
inline const AIServerObject* AsMonster(const AIServerObjectBase* object) {
    return AsMonster(const_cast<AIServerObjectBase*>(object));
}
