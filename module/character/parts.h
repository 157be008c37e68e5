// Parts of large monsters: objects at a node of the monster's model, each with its own health. What hits a part also
// hurts its owner, or the monster that it is linked to.
#pragma once

#include "world/level_object.h"

#include <cstdint>
#include <optional>
#include <string>

enum PartState : int {
    kPartShown = 1,
    kPartPlain = 2,
    kPartDestroyed = 3,  ///< for good
};

class CParts : public LevelObject {
public:
    CParts();  ///< enters the list of all parts, and leaves it at its end
    ~CParts() override;

    static bool CreateParts(HOBJECT owner, int partKey);  ///< a row of host table 56; false for an unknown key
    static void SendAddPartsToPlayer(HOBJECT owner, HCLIENT client = {});  ///< a null client: all
    /// All of the owner's parts, or those of an id, or only the n-th of these, counted from 1.
    static void SetPartsState(HOBJECT owner, int state, std::optional<int> partId = {},
                              std::optional<int> ordinal = {});
    static int GetPartState(HOBJECT owner, int partId);  ///< of the first one, 0 for none
    static CParts* FindPart(HOBJECT part);
    /// The part itself when it has that id and the monster exists, else null.
    static HOBJECT FindPartObject(HOBJECT part, int partId, int aiIndex);
    static void RemovePartsOfOwner(HOBJECT owner);

    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override;
    bool IsHurtBy(HOBJECT attacker) const override { return true; }
    void SetState(int state);

    HOBJECT m_hOwner;
    HOBJECT m_hLinkedCharacter;  ///< takes the hits in place of the owner
    HOBJECT m_hLinkedObject;
    float m_fDamageFactor = 1;
    int m_nKind = 0;  ///< 2: hits go no further
    int m_nHealth = 0;
    int m_nPartId = 0;
    std::string m_strNodeName;  ///< of the owner's model
    int m_nState = kPartPlain;
    int m_nOwnerBonusDamage = 0;  ///< for the hit that destroys it

private:
    void OnHit(HOBJECT attacker, const DamageStruct& dealt) override;
    void PassToOwner(HOBJECT attacker, DamageStruct& hit, int healthBefore) const;
    void NotifyOwnerDestroyed();
};
