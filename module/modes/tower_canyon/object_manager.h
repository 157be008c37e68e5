// The manager of the monsters of tower and canyon.
#pragma once

#include "ai/scripted/object_manager_ex.h"

#include <vector>

class AI3ServerObject;

class AI3ServerObjectManager : public AIServerObjectManagerEx {
public:
    void Clear() override;
    void PrepareMatch() override;
    void Update(float seconds) override;
    void KillAllAIObjects(BaseClass* attacker, bool includeBoss) override;
    void QueuePendingAdd(AIServerObjectBase* object) override;  ///< once, however often it is called
    bool SendAIAdd(AIServerObjectBase* object, HCLIENT client, bool catchUp) override;

    // Where a monster that CreateAI3Object has made begins its life. The clients hear of it with the next update.

    void PlaceAt(AIServerObjectEx& monster, const LTVector& position, const LTRotation& rotation);
    void PlaceAtRespawnPoint(AIServerObjectEx& monster, int point);  ///< point 0 where the level doesn't have that one

    /// For so long it hurts players who come near the place where the monster is now.
    void AddDamageArea(const AIServerObjectBase& monster, float seconds, float damage);

    AI3ServerObject* GetBonusObject();  ///< the living penguin; null for none

private:
    struct DamageArea {
        float m_fTimeLeft = 0;  ///< seconds
        float m_fDamage = 0;
        LTVector m_vPosition;
    };

    void UpdateDamageAreas(float seconds);

    int m_nBonusObject = -1;       ///< AI index
    bool m_bToldOfPoints = false;  ///< the log has named the missing ones
    float m_fDamageTick = 0;       ///< seconds
    std::vector<DamageArea> m_DamageAreas;
};

AI3ServerObjectManager* GetAI3Manager();  ///< null outside tower and canyon
