// What the monsters of the canyon have to destroy: the cores of its walls.
#pragma once

#include "protocol/game_objects.h"
#include "shell/object_list.h"
#include "world/level_object.h"

#include <string>

class AI3DefenseCore : public LevelObject {
public:
    int GetKind() const { return m_nKind; }  ///< kObjectFirstWallCore or kObjectSecondWallCore
    float GetHealth() const { return m_fHealth; }
    float GetMaxHealth() const { return m_fMaxHealth; }
    float GetRadius() const { return m_fRadius; }  ///< how far from its centre it can be reached
    bool HasFallen() const { return m_fMaxHealth > 0 && m_fHealth <= 0; }

    void Restore();           ///< a match begins: it is whole
    void ShowAsLost() const;  ///< the clients see that its wall is given up

protected:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override;
    void OnAllObjectsCreated() override;
    void OnUpdate() override;
    void OnHit(HOBJECT attacker, const DamageStruct& hit) override;

    std::string m_strScriptClass;  ///< has "Health" and "Radius"
    int m_nKind = kObjectFirstWallCore;

private:
    void SetCreateMessage() const;
    void SendHealth() const;

    float m_fMaxHealth = 0;
    float m_fRadius = 0;
    float m_fHealth = 0;
    bool m_bChanged = false;  ///< the clients don't know its health yet

    LevelList<AI3DefenseCore>::Entry m_Entry{*this};
};
